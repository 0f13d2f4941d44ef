#include <gtest/gtest.h>

#include "support/accuracy.h"
#include "transcend/vector_math.h"

namespace {

auto exact = [](auto x) { return std::exp(x); };

// The largest errors of LA, HA and EP in units in the last place.
template <class T>
void expectAccuracy(const FlavourTable<MathOfOne<T>>& table, const double (&units)[3],
                    std::initializer_list<std::vector<T>> samples) {
    for (int flavour = 0; flavour < 3; ++flavour)
        for (auto& x : samples) {
            auto worst = worstCase(x, table[flavour], exact);
            EXPECT_LT(worst.units, units[flavour]) << "flavour " << flavour << " at " << worst.at;
        }
}

TEST(Exp, IsAccurate) {
    expectAccuracy<float>(own_zols_sExp_Q5_ttab, {4, 0.6, 0x1p12},
                          {dense(-87.f, 88.7f), dense(-1.f, 1.f), dense(-104.f, -87.f), everySize(1e-38f, 1.f)});
    expectAccuracy<double>(own_zols_dExp_Q5_ttab, {4, 0.6, 0x1p26},
                           {dense(-708., 709.7), dense(-1., 1.), dense(-745.2, -708.), everySize(1e-300, 1.)});
}

TEST(Exp, SpecialValues) {
    auto expectAll = []<class T>(const FlavourTable<MathOfOne<T>>& table, T largest, T smallest) {
        T inf = INFINITY, tiny = std::numeric_limits<T>::denorm_min();
        struct { T x, result; ZolResult code; } cases[] = {
            {0, 1, 0}, {T(-0.0), 1, 0}, {inf, inf, 0}, {-inf, 0, 0}, {NAN, NAN, 0},
            {std::nextafter(largest, inf), inf, mathErrOverflow}, {2000, inf, mathErrOverflow},
            {smallest, tiny, mathErrUnderflow}, {std::nextafter(smallest, -inf), 0, mathErrUnderflow},
        };
        for (auto kernel : table) {
            T y;
            for (auto [x, result, code] : cases) {
                EXPECT_EQ(kernel(&x, &y, 1), code) << x;
                EXPECT_TRUE(std::isnan(result) ? std::isnan(y) : y == result && !std::signbit(y))
                    << x << " gives " << y;
            }
            EXPECT_EQ(kernel(&largest, &y, 1), 0);
            EXPECT_TRUE(std::isfinite(y));
        }
    };
    expectAll(own_zols_sExp_Q5_ttab, 88.7228317f, -103.972076f);
    expectAll(own_zols_dExp_Q5_ttab, 709.78271289338397, -745.13321910194111);
}

}  // namespace
