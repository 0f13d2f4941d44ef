#include <gtest/gtest.h>

#include <array>

#include "support/accuracy.h"
#include "support/fenced.h"
#include "transcend/vector_math.h"

namespace {

TEST(LnFloat, IsAccurate) {
    auto samples = {everySize(1.2e-38f, 3.4e38f), dense(0.6f, 1.5f), dense(0.999f, 1.001f),
                    everySize(1.5e-45f, 1.1e-38f)};
    for (auto [flavour, units] : {std::pair{flavourLA, 4.0}, {flavourHA, 1.0}, {flavourEP, 0x1p12}})
        for (auto& x : samples) {
            auto worst = worstCase(x, own_zols_sLn_Q5_ttab[flavour], [](double x) { return std::log(x); });
            EXPECT_LT(worst.units, units) << "flavour " << flavour << " at " << worst.at;
        }
}

TEST(LnDouble, IsAccurate) {
    auto exact = [](long double x) { return std::log(x); };
    for (auto& x : {everySize(2.3e-308, 1.7e308), dense(0.6, 1.5), dense(0.999, 1.001), everySize(5e-324, 2.2e-308)}) {
        auto worst = worstCase(x, q5_zolsLn_64f_A53, exact);
        EXPECT_LT(worst.units, 0.6) << worst.at;
    }
    for (auto& x : {everySize(2.3e-308, 0.9), dense(1.1, 10.), everySize(5e-324, 2.2e-308)}) {
        auto worst = worstCase(x, own_zols_dLn_Q5_ttab[flavourEP], exact);
        EXPECT_GT(worst.bits(), 26) << worst.at;
    }
    EXPECT_EQ(own_zols_dLn_Q5_ttab[flavourLA], own_zols_dLn_Q5_ttab[flavourHA]);
}

TEST(LnDouble, KnownResults) {
    double x[] = {2, 1.5, 0x1p-1022, std::numeric_limits<double>::max(), 1 + 0x1p-11, 1 - 0x1p-11, 0x1p-1074};
    std::array<double, 7> y;
    EXPECT_EQ(q5_zolsLn_64f_A53(x, y.data(), 7), 0);
    EXPECT_EQ(y, (std::array{0.6931471805599453, 0.4054651081081644, -708.3964185322641, 709.782712893384,
                             0.0004881620795013512, -0.0004884004981088745, -744.4400719213812}));
    EXPECT_EQ(own_zols_dLn_Q5_ttab[flavourEP](x, y.data(), 7), 0);
    EXPECT_EQ(y, (std::array{0.6931471805598903, 0.40546510810810943, -708.3964185322079, 709.7827128933277,
                             0x1p-11 - 0x1p-23, -0x1p-11 - 0x1p-23, -744.440071921325}));
}

// The results that are the same at every accuracy: at and next to 1, at 2, and all special values.
template <class T> void expectSpecialValues(const FlavourTable<MathOfOne<T>>& table) {
    using Limits = std::numeric_limits<T>;
    constexpr T inf = INFINITY, step = Limits::epsilon(), tiny = Limits::denorm_min(), quiet = -NAN;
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
        std::fill_n(x, 40, T(2)), x[9] = -1, x[17] = 0;
        EXPECT_EQ(kernel(x, y, 40), mathErrSingularity) << "the last one's code";
        std::swap(x[9], x[17]);
        EXPECT_EQ(kernel(x, y, 40), mathErrDomain);
        EXPECT_TRUE(y[9] == -inf && std::isnan(y[17]) && y[8] == y[0] && y[39] == y[0]);
    }
}

TEST(LnFloat, SpecialValues) { expectSpecialValues(own_zols_sLn_Q5_ttab); }
TEST(LnDouble, SpecialValues) { expectSpecialValues(own_zols_dLn_Q5_ttab); }

}  // namespace
