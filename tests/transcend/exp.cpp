#include <gtest/gtest.h>

#include "support/accuracy.h"
#include "transcend/vector_math.h"

namespace {

TEST(ExpFloat, IsAccurate) {
    auto samples = {dense(-87.f, 88.7f), dense(-1.f, 1.f), dense(-104.f, -87.f), everySize(1e-38f, 1.f)};
    for (auto [flavour, units] : {std::pair{flavourLA, 4.0}, {flavourHA, 0.6}, {flavourEP, 0x1p12}})
        for (auto& x : samples) {
            auto worst = worstCase(x, own_zols_sExp_Q5_ttab[flavour], [](double x) { return std::exp(x); });
            EXPECT_LT(worst.units, units) << "flavour " << flavour << " at " << worst.at;
        }
}

TEST(ExpFloat, SpecialValues) {
    float inf = INFINITY;
    struct { float x, result; ZolResult code; } cases[] = {
        {0, 1, 0}, {-0.0f, 1, 0}, {inf, inf, 0}, {-inf, 0, 0}, {NAN, NAN, 0},
        {std::nextafter(88.7228317f, inf), inf, mathErrOverflow}, {100, inf, mathErrOverflow},
        {-103.972076f, 1e-45f, mathErrUnderflow}, {-104, 0, mathErrUnderflow},
    };
    for (auto kernel : own_zols_sExp_Q5_ttab) {
        for (auto [x, result, code] : cases) {
            float y;
            EXPECT_EQ(kernel(&x, &y, 1), code) << x;
            EXPECT_TRUE(std::isnan(result) ? std::isnan(y) : y == result && !std::signbit(y)) << x << " gives " << y;
        }
        float x = 88.7228317f, y;
        EXPECT_EQ(kernel(&x, &y, 1), 0);
        EXPECT_TRUE(std::isfinite(y));
    }
}

}  // namespace
