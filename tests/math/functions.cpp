/*
 * Tests the elementwise functions on vectors. sweepAlone() compares whole calls with calls for
 * single elements, so a result can't depend on position, length or neighbours. The accuracy tests
 * then measure float results against the double functions of the standard library, and complex
 * roots against roots in long double. The remaining tests cover the returned warnings, signed
 * zeros, NaN and the order in which arguments are checked. Several of them repeat their calls
 * through inEveryFloatMode(), as callers may have set the processor to other floating-point modes.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <complex>

#include "support/accuracy.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

// Every length and address, out of place and in: element i must be what the function gives for it alone.
template <class T>
void sweepAlone(ZolResult (*function)(const T*, T*, int), ZolResult (*inPlace)(T*, int), auto prepare) {
    for (size_t len : {1, 2, 3, 5, 8, 15, 16, 17, 33, 67})
        for (size_t shift : {0, 1, 4}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            Fenced<T> src(len, shift), out(len, shift), alone(len);
            // prepare receives the value already there and its index, so a test can put special
            // values at fixed places among ordinary ones.
            for (size_t i = 0; i < len; ++i) src.set(i, prepare(src.get(i), i));
            for (size_t i = 0; i < len; ++i) {
                T x = src.get(i), y;
                // Any result that isn't negative passes, not zolOk alone, since the contents
                // aren't chosen to suit each function.
                ASSERT_GE(function(&x, &y, 1), 0);
                alone.set(i, y);
            }
            ASSERT_GE(function(src, out, int(len)), 0);
            ASSERT_TRUE(out == alone);
            // out serves again as both source and destination, and must end up the same as out of
            // place.
            out.copyFrom(src);
            ASSERT_GE(inPlace(out, int(len)), 0);
            ASSERT_TRUE(out == alone);
        }
}

TEST(Functions, ResultsDependOnTheElementAlone) {
    auto same = [](auto x, size_t) { return x; };
    // Zeros at 3, 10, 17 … and infinities at 5, 16, 27 … stand among ordinary numbers; the
    // magnitude keeps negative roots out.
    auto mixed = [](auto x, size_t i) {
        return i % 7 == 3 ? decltype(x)(0) : i % 11 == 5 ? decltype(x)(INFINITY) : std::abs(x);
    };
    // Elements 0, 5, 10 … get a real part that is too large to be squared in a float, while their
    // neighbours stay ordinary. If one element made a whole group take another path, the
    // neighbours would show it.
    auto someLarge = [](Cplx32f z, size_t i) { return i % 5 ? z : Cplx32f{z.re * 1e30f, z.im}; };
    // Here every fifth element is tiny and real, the opposite end of the range.
    auto someSmall = [](Cplx64f z, size_t i) { return i % 5 ? z : Cplx64f{z.re * 1e-300, 0}; };
    sweepAlone<float>(zolsAbs_32f, zolsAbs_32f_I, same);
    sweepAlone<double>(zolsAbs_64f, zolsAbs_64f_I, same);
    sweepAlone<int16_t>(zolsAbs_16s, zolsAbs_16s_I, same);
    sweepAlone<int32_t>(zolsAbs_32s, zolsAbs_32s_I, same);
    sweepAlone<float>(zolsSqr_32f, zolsSqr_32f_I, same);
    sweepAlone<double>(zolsSqr_64f, zolsSqr_64f_I, same);
    sweepAlone<Cplx32f>(zolsSqr_32fc, zolsSqr_32fc_I, same);
    sweepAlone<Cplx64f>(zolsSqr_64fc, zolsSqr_64fc_I, same);
    sweepAlone<float>(zolsSqrt_32f, zolsSqrt_32f_I, mixed);
    sweepAlone<double>(zolsSqrt_64f, zolsSqrt_64f_I, mixed);
    sweepAlone<Cplx32f>(zolsSqrt_32fc, zolsSqrt_32fc_I, someLarge);
    sweepAlone<Cplx64f>(zolsSqrt_64fc, zolsSqrt_64fc_I, someSmall);
    sweepAlone<float>(zolsExp_32f, zolsExp_32f_I, same);
    sweepAlone<double>(zolsExp_64f, zolsExp_64f_I, same);
    sweepAlone<float>(zolsLn_32f, zolsLn_32f_I, same);
    sweepAlone<double>(zolsLn_64f, zolsLn_64f_I, same);
    sweepAlone<float>(zolsArctan_32f, zolsArctan_32f_I, same);
    sweepAlone<double>(zolsArctan_64f, zolsArctan_64f_I, same);
}

TEST(Functions, AreAsExactAsPromised) {
    struct {
        const char* name;
        ZolResult (*call)(const float*, float*, int);
        double (*exact)(double);
        std::vector<float> x;
        // The largest error accepted, in the units that worstCase() reports. For squares it is
        // 0.5, which only a correctly rounded result can meet.
        double units;
    } rows[] = {
        {"Sqr", zolsSqr_32f, [](double x) { return x * x; }, dense(-9.f, 9.f), 0.5},
        {"Sqrt", zolsSqrt_32f, std::sqrt, everySize(1e-37f, 3e38f), 1},
        {"Exp", zolsExp_32f, std::exp, dense(-80.f, 80.f), 4},
        {"Ln", zolsLn_32f, std::log, everySize(1e-37f, 3e38f), 4},
        {"Arctan", zolsArctan_32f, std::atan, everySize(1e-9f, 1e9f), 4},
        {"Cubrt", zolsCubrt_32f, std::cbrt, everySize(1e-37f, 3e38f), 4},
    };
    for (auto& row : rows) {
        auto worst = worstCase(row.x, row.call, row.exact);
        EXPECT_LE(worst.units, row.units) << row.name << " of " << worst.at;
    }
}

template <class C> void checkRoot(ZolResult (*function)(const C*, C*, int), C z, double units) {
    C root;
    ASSERT_EQ(function(&z, &root, 1), zolOk);
    // An imaginary part of -0 is made +0, because std::sqrt would otherwise choose the root below
    // the real axis, which the functions don't do.
    auto exact = std::sqrt(std::complex<long double>(z.re, z.im == 0 ? 0 : z.im));
    double size = double(std::abs(exact)), eps = std::numeric_limits<Part<C>>::epsilon();
    // The error is measured against the magnitude of the root, not for each part, so a part that
    // is much smaller than the other may be less exact.
    EXPECT_LE(std::abs(exact - std::complex<long double>(root.re, root.im)), units * eps * size) << z.re << " " << z.im;
}

TEST(Functions, ComplexRootsCoverTheWholeRange) {
    // The sizes go from the smallest subnormal float to almost the largest one. Squares of the
    // parts underflow at 1e-30 and overflow at 4e19, so a magnitude computed directly in float
    // would fail at both ends.
    for (double size : {1e-45, 1e-44, 1e-30, 1e-18, 1.0, 1e18, 4e19, 3e38})
        for (double x : {-1.0, -0.6, 0.0, 0.8, 1.0})
            for (double y : {-1.0, -1e-6, 0.0, 0.5})
                checkRoot<Cplx32f>(zolsSqrt_32fc, {float(size * x), float(size * y)}, 4);
    // The same for doubles: 1e-320 is subnormal, and the square of 1e160 overflows.
    for (double size : {1e-320, 1e-300, 1e-160, 1.0, 1e160, 1e308})
        for (double x : {-1.0, 0.0, 0.8})
            for (double y : {-1.0, 0.0, 1e-9}) checkRoot<Cplx64f>(zolsSqrt_64fc, {size * x, size * y}, 4);

    Cplx64f axis[] = {{-4, 0}, {-4, -0.0}, {0, 0}, {-3, -4}}, root[4];
    ASSERT_EQ(zolsSqrt_64fc(axis, root, 4), zolOk);
    EXPECT_EQ(root[0].im, 2);
    EXPECT_EQ(root[1].im, 2) << "-0 is no lower half plane";
    EXPECT_TRUE(sameBits(root[2], Cplx64f{0, 0}));
    // The square of 1 - 2i is -3 - 4i, and this root must be exact to the last bit.
    EXPECT_TRUE(sameBits(root[3], Cplx64f{1, -2}));
    inEveryFloatMode([] {
        Cplx32f far = {-3e38f, 0};
        ASSERT_EQ(zolsSqrt_32fc_I(&far, 1), zolOk);
        EXPECT_FLOAT_EQ(far.im, 1.7320508e19f);
    });
}

// Each row gives the expected result and the first output. Where two kinds of special elements
// meet, the later one decides the warning: {-1, 0} reports the zero, {0, -1} the negative number,
// and 1000 followed by -2000 the underflow. NaN and the root of -0 cause none.
TEST(Functions, WarnOfSpecialElements) {
    struct {
        ZolResult (*call)(const double*, double*, int);
        std::vector<double> x;
        ZolResult result;
        double first;
    } rows[] = {
        {zolsSqrt_64f, {4, -1, 1}, zolWarnNegativeSqrtInput, 2}, {zolsSqrt_64f, {4, -0.0, NAN}, zolOk, 2},
        {zolsLn_64f, {-1, 0}, zolWarnLogOfZero, NAN},            {zolsLn_64f, {0, -1}, zolWarnLogOfNegative, -INFINITY},
        {zolsLn_64f, {1, NAN}, zolOk, 0},                        {zolsExp_64f, {1000, 0}, zolWarnOverflow, INFINITY},
        {zolsExp_64f, {1000, -2000}, zolWarnUnderflow, INFINITY}, {zolsArctan_64f, {0, NAN}, zolOk, 0},
    };
    for (auto& row : rows) {
        std::vector<double> y(row.x.size());
        inEveryFloatMode([&] {
            EXPECT_EQ(row.call(row.x.data(), y.data(), int(y.size())), row.result) << row.x[0] << " " << row.x[1];
        });
        // NaN equals nothing, itself included, so it needs a comparison of its own.
        EXPECT_TRUE(y[0] == row.first || (std::isnan(y[0]) && std::isnan(row.first))) << y[0];
    }
    float x[20], y[20];
    std::fill(x, x + 20, 4.0f);
    // The second value is subnormal; it still counts as negative and must not be taken for zero.
    for (float negative : {-1.0f, -1e-40f}) {
        x[3] = negative;
        EXPECT_EQ(zolsSqrt_32f(x, y, 20), zolWarnNegativeSqrtInput);
        EXPECT_TRUE(std::isnan(y[3]));
    }
    x[3] = -0.0f;
    EXPECT_EQ(zolsSqrt_32f(x, y, 20), zolOk);
    // The root of -0 is -0, so the sign has to survive.
    EXPECT_TRUE(std::signbit(y[3]));
    inEveryFloatMode([&] {  // estimates of small numbers lose nothing where the caller's mode would flush the rest
        float small = 0x1.8p-120f, root;
        EXPECT_EQ(zolsSqrt_32f(&small, &root, 1), zolOk);
        EXPECT_FLOAT_EQ(root, 0x1.3988e2p-60f);
    });
    // 32768 doesn't fit into 16 bits, so the magnitude saturates.
    int16_t low = INT16_MIN;
    zolsAbs_16s_I(&low, 1);
    EXPECT_EQ(low, INT16_MAX);
}

TEST(Functions, CheckPointersThenLength) {
    double x = 1;
    for (auto function : {zolsAbs_64f, zolsSqr_64f, zolsSqrt_64f, zolsExp_64f, zolsLn_64f, zolsArctan_64f}) {
        // Both arguments are wrong here, and the null pointer has to be the one reported.
        EXPECT_EQ(function(&x, nullptr, 0), zolErrNullPointer);
        EXPECT_EQ(function(&x, &x, 0), zolErrBadLength);
    }
}

}  // namespace
