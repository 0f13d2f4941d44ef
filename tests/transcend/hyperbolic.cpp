#include <gtest/gtest.h>

#include "support/accuracy.h"
#include "transcend/vector_math.h"

namespace {

auto sinhOf = [](auto x) { return std::sinh(x); };
auto coshOf = [](auto x) { return std::cosh(x); };

TEST(Hyperbolic, IsAccurate) {
    for (auto& x : {dense(-710.475, 710.475), dense(-2., 2.), everySize(1e-310, 1e-3), everySize(1e-3, 710.)})
        for (auto [flavour, units] : {std::pair{flavourLA, 4.0}, {flavourHA, 0.6}}) {
            auto sinh = worstCase(x, own_zols_dSinh_Q5_ttab[flavour], sinhOf);
            auto cosh = worstCase(x, own_zols_dCosh_Q5_ttab[flavour], coshOf);
            EXPECT_LT(sinh.units, units) << "sinh, flavour " << flavour << " at " << sinh.at;
            EXPECT_LT(cosh.units, units) << "cosh, flavour " << flavour << " at " << cosh.at;
        }
}

TEST(Hyperbolic, SpecialValues) {
    constexpr double inf = INFINITY, tiny = 5e-324, edge = 710.475860073944;
    struct { double x, sinh, cosh; ZolResult code; } cases[] = {
        {0, 0, 1, 0}, {tiny, tiny, 1, 0}, {inf, inf, inf, 0}, {NAN, NAN, NAN, 0},
        {707.71, 1.1311437288464915e307, 1.1311437288464915e307, 0},
        {710.4758, 1.7975851435895588e308, 1.7975851435895588e308, 0},
        {std::nextafter(edge, 0), 1.7976931348621744e308, 1.7976931348621744e308, 0},
        {edge, inf, inf, mathErrOverflow},
    };
    for (int flavour = 0; flavour < 3; ++flavour)
        for (auto [x, sinh, cosh, code] : cases)
            for (double sign : {1, -1}) {
                double signedX = sign * x, s, c;
                EXPECT_EQ(own_zols_dSinh_Q5_ttab[flavour](&signedX, &s, 1), code) << signedX;
                EXPECT_EQ(own_zols_dCosh_Q5_ttab[flavour](&signedX, &c, 1), code) << signedX;
                EXPECT_TRUE(std::isnan(x) ? std::isnan(s) : s == sign * sinh && std::signbit(s) == (sign < 0))
                    << signedX << " " << s;
                EXPECT_TRUE(std::isnan(x) ? std::isnan(c) : c == cosh) << signedX << " " << c;
            }
}

}  // namespace
