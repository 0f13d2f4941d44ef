/*
 * Runs integer square root, square, cube root, exponential, logarithm and phase functions whose
 * results are divided by two to the power of a scale factor and saturated to the output type.
 * Inputs are all 8-bit or 16-bit values, or chosen 32-bit ones near places where rounding turns.
 * expectAll feeds such a list through a function at each scale factor and compares with a long
 * double reference; other tests use tables of worked results. Where one table row serves both
 * forms, the in-place call comes last because it overwrites its input.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <complex>

#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

// Signed types wrap, so int16_t runs from 0 to 32767 and then from -32768 to -1. The logarithm
// test relies on zero coming first.
template <class T> std::vector<T> every() {
    std::vector<T> x(size_t(1) << 8 * sizeof(T));
    for (size_t i = 0; i < x.size(); ++i) x[i] = T(i);
    return x;
}
std::vector<int32_t> wide() {
    std::vector<int32_t> x = {INT32_MIN, -5, -1, INT32_MAX, INT32_MAX - 1};
    // The step of 7 lands exactly on 46340, the largest number whose square fits an int. Around a
    // square the root is just below, on or just above a whole number.
    for (int i = 0; i < 46341; i += 7)
        for (int near : {-1, 0, 1}) x.push_back(i * i + near);
    for (int i = 1; i < 31; ++i)
        for (int near : {-1, 0, 1}) x.push_back((1 << i) + near);
    return x;
}
constexpr int factors[] = {INT_MIN, -130, -33, -32, -17, -16, -15, -14, -11, -9, -8, -7, -4, -3, -2, -1,
                           0, 1, 2, 3, 4, 7, 8, 9, 15, 16, 17, 18, 31, 32, 127, INT_MAX};

// Clamps first, because converting a floating-point value outside D's range is undefined. The
// conversion cuts off fractions, so callers round beforehand.
template <class D> D saturated(long double x) {
    return D(std::clamp<long double>(x, std::numeric_limits<D>::min(), std::numeric_limits<D>::max()));
}
// Gives x / 2^s. The clamp lets INT_MIN be negated, and 2^5000 is still far more than saturation
// of these non-zero values needs.
long double scaledBy(long double x, int s) { return std::scalbn(x, -std::clamp(s, -5000, 5000)); }

// Every x at every scale factor against want(x, s).
template <class S, class D, class Want>
void expectAll(const std::vector<S>& x, ZolResult (*function)(const S*, D*, int, int), ZolResult warning, Want want,
               ZolResult (*inPlace)(D*, int, int) = nullptr) {
    std::vector<D> y(x.size());
    for (int s : factors) {
        ASSERT_EQ(function(x.data(), y.data(), int(x.size()), s), warning) << s;
        for (size_t i = 0; i < x.size(); ++i)
            ASSERT_EQ(y[i], D(want(x[i], s))) << "of " << int64_t(x[i]) << " at " << s;
        if (!inPlace) continue;
        std::vector<D> z(x.begin(), x.end());
        ASSERT_EQ(inPlace(z.data(), int(z.size()), s), warning) << s;
        ASSERT_EQ(z, y) << "in place at " << s;
    }
}

TEST(IntegerFunctions, SquareRootsAreExact) {
    auto root = [](auto most) {
        return [most](auto x, int s) {
            long double y = x <= 0 ? 0 : std::nearbyint(scaledBy(std::sqrt((long double)x), s));
            return decltype(most)(std::min<long double>(y, most));
        };
    };
    expectAll(every<uint8_t>(), zolsSqrt_8u_Sfs, zolOk, root(uint8_t(255)), zolsSqrt_8u_ISfs);
    expectAll(every<uint16_t>(), zolsSqrt_16u_Sfs, zolOk, root(uint16_t(65535)), zolsSqrt_16u_ISfs);
    expectAll(every<int16_t>(), zolsSqrt_16s_Sfs, zolWarnNegativeSqrtInput, root(int16_t(32767)), zolsSqrt_16s_ISfs);
    expectAll(wide(), zolsSqrt_32s16s_Sfs, zolWarnNegativeSqrtInput, root(int16_t(32767)));
    inEveryFloatMode([&] { expectAll(every<uint16_t>(), zolsSqrt_16u_Sfs, zolOk, [&](uint16_t x, int s) {
        // nearbyint would follow the mode under test, so this adds a half and cuts off, which
        // sends ties up; the return line moves odd results back to even. For x = 1 and s = 1, q is
        // 0.5 + 0.5 = 1, middle is 0.5 * 2 = 1 and its square equals x, so the answer is 0. From s
        // = 9 on, roots below 256 give less than a half, so no ties remain.
        uint64_t q = uint64_t(scaledBy(std::sqrt((long double)x), std::max(s, -17)) + 0.5L);  // no ties but these
        long double middle = std::scalbn(q - 0.5L, s);
        return s > 0 && s < 9 && q % 2 && middle * middle == x ? q - 1 : std::min<uint64_t>(q, 65535);
    }); });
}

TEST(IntegerFunctions, ComplexSquareRootsAreExact) {
    struct { int s; Cplx16s z, root; } rows[] = {
        {0, {3, 4}, {2, 1}},     {0, {3, -4}, {2, -1}},  {0, {-3, 4}, {1, 2}},   {0, {-3, 0}, {0, 2}},
        {0, {0, -1}, {1, -1}},   {0, {1, 1}, {1, 0}},    {0, {0, 0}, {0, 0}},    {0, {-32768, -32768}, {82, -199}},
        {1, {9, 0}, {2, 0}},     {9, {-32768, 32767}, {0, 0}},                   {-9, {0, 32767}, {32767, 32767}},
        {-9, {0, -32767}, {32767, -32768}},              {-24, {4, 0}, {32767, 0}},
        {-24, {-4, 0}, {0, 32767}},                      {INT_MIN, {0, -4}, {32767, -32768}},
    };
    for (auto& row : rows) {
        // The tested value stands at places 1 and 4 of five, so neither place nor neighbours may
        // change its root.
        Cplx16s z[5] = {{100, 7}, row.z, {0, 0}, {-1, -1}, row.z};
        ASSERT_EQ(zolsSqrt_16sc_ISfs(z, 5, row.s), zolOk);
        EXPECT_TRUE(sameBits(z[1], row.root)) << row.z.re << " " << row.z.im << " at " << row.s;
        EXPECT_TRUE(sameBits(z[4], row.root));
    }
    std::vector<Cplx16s> z, root;
    for (int x = -32768; x <= 32767; x += 1361)
        for (int y = -32768; y <= 32767; y += 5) z.push_back({int16_t(x), int16_t(y)});
    root.resize(z.size());
    for (int s : {-3, 0, 2, 8}) {
        ASSERT_EQ(zolsSqrt_16sc_Sfs(z.data(), root.data(), int(z.size()), s), zolOk);
        for (size_t i = 0; i < z.size(); ++i) {
            auto exact = std::sqrt(std::complex<double>(z[i].re, z[i].im));
            ASSERT_EQ(root[i].re, std::nearbyint(std::ldexp(exact.real(), -s))) << z[i].re << " " << z[i].im;
            ASSERT_EQ(root[i].im, std::nearbyint(std::ldexp(exact.imag(), -s))) << z[i].re << " " << z[i].im;
        }
    }
}

TEST(IntegerFunctions, SquaresAreExact) {
    // Widening x before it is multiplied matters: 65535 squared doesn't fit an int.
    auto square = []<class T>(T x, int s) { return saturated<T>(std::nearbyint(scaledBy((long double)x * x, s))); };
    expectAll(every<uint8_t>(), zolsSqr_8u_Sfs, zolOk, square, zolsSqr_8u_ISfs);
    expectAll(every<uint16_t>(), zolsSqr_16u_Sfs, zolOk, square, zolsSqr_16u_ISfs);
    expectAll(every<int16_t>(), zolsSqr_16s_Sfs, zolOk, square, zolsSqr_16s_ISfs);
    struct { int s; Cplx16s z, square; } rows[] = {
        {0, {-32768, -32768}, {0, 32767}}, {31, {-32768, -32768}, {0, 1}}, {2, {3, 1}, {2, 2}},
        {-1, {100, -50}, {15000, -20000}}, {-15, {3, -3}, {0, -32768}},    {-15, {1, 2}, {-32768, 32767}},
    };
    for (auto& row : rows) {
        Cplx16s out;
        ASSERT_EQ(zolsSqr_16sc_Sfs(&row.z, &out, 1, row.s), zolOk);
        EXPECT_TRUE(sameBits(out, row.square)) << out.re << " " << out.im;
        ASSERT_EQ(zolsSqr_16sc_ISfs(&row.z, 1, row.s), zolOk);
        EXPECT_TRUE(sameBits(row.z, row.square)) << "in place";
    }
}

TEST(IntegerFunctions, CubeRootsAreExact) {
    auto x = wide();
    // 1290 is the last whole number whose cube fits. Cubes of halves mark where the rounded root
    // steps: 1.5 cubed is 3.375, so 3 gives 1 and 4 gives 2.
    for (int i = -1290; i <= 1290; ++i)
        for (int near : {-1, 0, 1}) x.push_back(i * i * i + near), x.push_back(int32_t(std::pow(i / 2.0, 3)) + near);
    auto cubeRoot = [](int32_t x, int s) {
        // cbrt needn't be exact, so perfect cubes take their whole root. Otherwise 125 at s = 1
        // could land just above 2.5 and round to 3 instead of the even 2.
        long double root = std::cbrt((long double)x), whole = std::round(root);
        return saturated<int16_t>(std::nearbyint(scaledBy(whole * whole * whole == x ? whole : root, s)));
    };
    expectAll(x, zolsCubrt_32s16s_Sfs, zolOk, cubeRoot);
}

TEST(IntegerFunctions, ExponentialsRoundHalvesUp) {
    auto exponential = [](auto x, int s) {
        using T = decltype(x);
        // Taking s * ln 2 off the exponent divides by 2^s. Adding a half and cutting off sends
        // ties up: x = 0 at s = 1 is 0.5 and gives 1, where rounding to even would give 0.
        long double y = std::exp((long double)x - std::max(s, -100000) * std::log(2.0L)) + 0.5L;
        return y >= std::numeric_limits<T>::max() ? std::numeric_limits<T>::max() : T(y);
    };
    expectAll(every<int16_t>(), zolsExp_16s_Sfs, zolOk, exponential, zolsExp_16s_ISfs);
    std::vector<int32_t> x = {INT32_MIN, -30000, INT32_MAX};
    for (int i = -150; i < 150; ++i) x.push_back(i);
    expectAll(x, zolsExp_32s_Sfs, zolOk, exponential, zolsExp_32s_ISfs);
}

TEST(IntegerFunctions, LogarithmsAreRounded) {
    auto x = every<int16_t>();
    std::vector<int16_t> y(x.size());
    for (int s : factors) {
        ASSERT_EQ(zolsLn_16s_Sfs(x.data(), y.data(), int(x.size()), s), zolWarnLogOfZero) << "x[0] is 0";
        for (size_t i = 0; i < x.size(); ++i) {
            long double exact = x[i] > 0 ? std::nearbyint(scaledBy(std::log((long double)x[i]), s)) : INT16_MIN;
            ASSERT_EQ(y[i], saturated<int16_t>(exact)) << x[i] << " at " << s;
        }
    }
    // With positive factors the values fit a logarithm rounded to a whole number first and then
    // divided, dropping the fraction: ln 30 = 3.40 becomes 3 and then 1, though 1.70 would round
    // to 2. Saturated rows expect 2147483520, which is 2^31 - 128, not INT32_MAX.
    struct { int s; int32_t x, ln; } rows[] = {
        {0, 1, 0},            {0, 4, 1},            {0, 5, 2},  {0, INT32_MAX, 21}, {0, 799902177, 20},
        {0, 799902178, 21},   {1, 30, 1},           {4, INT32_MAX, 1},              {5, INT32_MAX, 0},
        {40, 1000, 0},        {-1, 2, 1},           {-1, 3, 2}, {-1, INT32_MAX, 43}, {-13, 2, 5678},
        {-27, INT32_MAX, 2147483520}, {-33, 1, 0},  {INT_MIN, 2, 2147483520},       {INT_MIN, 1, 0},
    };
    // The flag is sticky, so one raised by earlier arithmetic would fail the check after the loop.
    _mm_setcsr(_mm_getcsr() & ~_MM_EXCEPT_OVERFLOW);
    for (auto& row : rows) {
        int32_t ln = -1;
        EXPECT_EQ(zolsLn_32s_Sfs(&row.x, &ln, 1, row.s), zolOk);
        EXPECT_EQ(ln, row.ln) << row.x << " at " << row.s;
        EXPECT_EQ(zolsLn_32s_ISfs(&row.x, 1, row.s), zolOk);
        EXPECT_EQ(row.x, row.ln) << "in place at " << row.s;
    }
    EXPECT_FALSE(_mm_getcsr() & _MM_EXCEPT_OVERFLOW) << "callers may trap it";
    for (int k = 0; k < 21; ++k) {
        // The first integer whose logarithm rounds to k + 1. For k = 0, e^0.5 is 1.65, so above is
        // 2. For k = 21 it would exceed INT32_MAX.
        const int32_t above = int32_t(std::exp(k + 0.5L)) + 1;
        int32_t ln[] = {above - 1, above};
        EXPECT_EQ(zolsLn_32s_ISfs(ln, 2, 0), zolOk);
        EXPECT_TRUE(ln[0] == k && ln[1] == k + 1) << "around " << above;
    }
    for (int s : {0, 1, -1}) {  // the first one decides, however far behind
        std::vector<int32_t> many(300, 1);
        many[270] = -5, many[280] = 0;
        EXPECT_EQ(zolsLn_32s_ISfs(many.data(), 300, s), zolWarnLogOfNegative);
        EXPECT_EQ(many[280], INT32_MIN);
        many.assign(300, 1), many[1] = 0, many[2] = -1;
        EXPECT_EQ(zolsLn_32s_ISfs(many.data(), 300, s), zolWarnLogOfZero);
    }
}

TEST(IntegerFunctions, FarScaleFactorsGiveTheSameInEveryRoundingMode) {
    inEveryFloatMode([] {
        for (int s : {9, 20, INT_MAX}) {
            // The largest part of these roots is 198.88 in size, and 198.88 / 512 is 0.39: zero
            // when rounded to nearest, but 1 or -1 when rounded outward.
            Cplx16s root[] = {{5, 5}, {-32768, -32768}};
            ASSERT_EQ(zolsSqrt_16sc_ISfs(root, 2, s), zolOk);
            for (Cplx16s z : root) EXPECT_TRUE(sameBits(z, Cplx16s{0, 0})) << z.re << " " << z.im << " at " << s;
        }
        // Declared inside the lambda because the in-place calls overwrite x, and the next mode
        // needs the original input.
        struct { int s; int16_t x, ln; } rows[] = {{-14, 3, 18000}, {-14, 7, 31882}, {-15, 2, 22713}, {5, 32767, 0}};
        for (auto& row : rows) {
            EXPECT_EQ(zolsLn_16s_ISfs(&row.x, 1, row.s), zolOk);
            EXPECT_EQ(row.x, row.ln) << "at " << row.s;
        }
        Cplx16s z[] = {{32767, 1}, {32767, -1}, {20000, 1}, {-1, 0}};
        int16_t angles[4];
        ASSERT_EQ(zolsPhase_16sc_Sfs(z, angles, 4, -29), zolOk);
        EXPECT_EQ(angles[0], 16385) << "a half, away from zero";
        EXPECT_EQ(angles[1], -16385);
        EXPECT_EQ(angles[2], 26844);
        ASSERT_EQ(zolsPhase_16sc_Sfs(z, angles, 4, 3), zolOk);
        EXPECT_EQ(angles[3], 0);
    });
}

}  // namespace
