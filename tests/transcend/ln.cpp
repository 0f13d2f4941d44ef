/*
 * Holds the natural logarithm to fixed results. Ordinary arguments are compared with constants for
 * each accuracy, in double only, while one template runs the float and double tables through the
 * values on which all flavours must agree, first singly and then inside a longer array.
 */
#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "support/fenced.h"
#include "transcend/vector_math.h"

namespace {

TEST(LnDouble, KnownResults) {
    double x[] = {2, 1.5, 0x1p-1022, std::numeric_limits<double>::max(), 1 + 0x1p-11, 1 - 0x1p-11, 0x1p-1074};
    std::array<double, 7> y;
    EXPECT_EQ(q5_zolsLn_64f_A53(x, y.data(), 7), 0);
    EXPECT_EQ(y, (std::array{0.6931471805599453, 0.4054651081081644, -708.3964185322641, 709.782712893384,
                             0.0004881620795013512, -0.0004884004981088745, -744.4400719213812}));
    EXPECT_EQ(own_zols_dLn_Q5_ttab[flavourEP](x, y.data(), 7), 0);
    // Next to 1, EP gives just the first two terms of the series: for d = 2^-11, d - d*d/2 is
    // 2^-11 - 2^-23.
    EXPECT_EQ(y, (std::array{0.6931471805598903, 0.40546510810810943, -708.3964185322079, 709.7827128933277,
                             0x1p-11 - 0x1p-23, -0x1p-11 - 0x1p-23, -744.440071921325}));
}

// The results that are the same at every accuracy: at and next to 1, at 2, and all special values.
template <class T> void expectSpecialValues(const FlavourTable<MathOfOne<T>>& table) {
    using Limits = std::numeric_limits<T>;
    constexpr T inf = INFINITY, step = Limits::epsilon(), tiny = Limits::denorm_min(), quiet = -NAN;
    // Just above 1 the second term still fits, as doubles are twice as dense below a power of two.
    // Just below 1 it is too small and rounds away.
    struct { T x, result; ZolResult code; } cases[] = {
        {1, 0, 0}, {1 + step, step - step * step / 2, 0}, {1 - step / 2, -step / 2, 0}, {inf, inf, 0}, {NAN, NAN, 0},
        {quiet, quiet, 0},
        {0, -inf, mathErrSingularity}, {T(-0.0), -inf, mathErrSingularity},
        {-1, quiet, mathErrDomain}, {-tiny, quiet, mathErrDomain}, {-inf, quiet, mathErrDomain},
    };
    for (auto kernel : table) {
        for (auto [x, result, code] : cases) {
            T y;
            EXPECT_EQ(kernel(&x, &y, 1), code) << x;
            EXPECT_TRUE(sameBits(y, result)) << x << " gives " << y;
        }
        T x[40], y[40];
        // Two bad elements in one array show which code is returned. After the swap the negative
        // number comes last, and the code changes with it.
        std::fill_n(x, 40, T(2)), x[9] = -1, x[17] = 0;
        EXPECT_EQ(kernel(x, y, 40), mathErrSingularity) << "the last one's code";
        std::swap(x[9], x[17]);
        EXPECT_EQ(kernel(x, y, 40), mathErrDomain);
        // Elements beside the bad ones must still equal the first, an ordinary ln 2.
        EXPECT_TRUE(y[9] == -inf && std::isnan(y[17]) && y[8] == y[0] && y[39] == y[0]);
    }
}

TEST(LnFloat, SpecialValues) { expectSpecialValues(own_zols_sLn_Q5_ttab); }
TEST(LnDouble, SpecialValues) { expectSpecialValues(own_zols_dLn_Q5_ttab); }

}  // namespace
