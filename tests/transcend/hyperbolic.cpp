/*
 * Calls the sinh and cosh kernels of all three flavours on one element at a time and checks value,
 * sign and returned code at zero, the smallest subnormal, infinity, NaN and both sides of the
 * overflow threshold.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "transcend/vector_math.h"

namespace {

TEST(Hyperbolic, SpecialValues) {
    // The first argument whose results overflow; the double just below it still gives finite ones.
    constexpr double inf = INFINITY, tiny = 5e-324, edge = 710.475860073944;
    struct { double x, sinh, cosh; ZolResult code; } cases[] = {
        {0, 0, 1, 0}, {tiny, tiny, 1, 0}, {inf, inf, inf, 0}, {NAN, NAN, NAN, 0},
        {std::nextafter(edge, 0), 1.7976931348621744e308, 1.7976931348621744e308, 0},
        {edge, inf, inf, mathErrOverflow},
    };
    // Equality comes first because infinities and zeros would make the quotient NaN.
    auto near = [](double x, double wanted) { return x == wanted || std::fabs(x / wanted - 1) < 5e-16; };
    for (int flavour = 0; flavour < 3; ++flavour)
        for (auto [x, sinh, cosh, code] : cases)
            for (double sign : {1, -1}) {
                double signedX = sign * x, s, c;
                EXPECT_EQ(own_zols_dSinh_Q5_ttab[flavour](&signedX, &s, 1), code) << signedX;
                EXPECT_EQ(own_zols_dCosh_Q5_ttab[flavour](&signedX, &c, 1), code) << signedX;
                // Sinh is odd, and only signbit tells -0 from 0.
                EXPECT_TRUE(std::isnan(x) ? std::isnan(s) : near(s, sign * sinh) && std::signbit(s) == (sign < 0))
                    << signedX << " " << s;
                EXPECT_TRUE(std::isnan(x) ? std::isnan(c) : near(c, cosh)) << signedX << " " << c;
            }
}

}  // namespace
