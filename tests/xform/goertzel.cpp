// Single values of a spectrum against the sum that defines them.
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <vector>

#include "support/exact.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/transform.h"

namespace {

// Compares single spectrum values with the directly summed definition, for real and complex
// samples. The phase is reduced to a fraction of a turn before it becomes an angle, which keeps it
// precise even after millions of samples. definition adds what sets the variants apart, and check
// holds the floating-point functions to it, with their limits on arguments. Integer variants are
// tested apart, on constant signals whose scaled sums are known.
Exact turn(double f, size_t n) {  // exp(-2πi f n)
    long double turns = (long double)(f) * n;
    return std::polar<long double>(1, -2 * std::numbers::pi_v<long double> * (turns - std::floor(turns)));
}

// How the functions differ: the double ones rotate the result, that for real floats adds an offset to the samples.
template <class S, class D> Exact definition(Fenced<S>& x, double f) {
    const size_t n = x.length();
    // With odd n the first sample gets no offset: 1001 zeros collect 1000 offsets of 1e-7, which
    // is the 1e-4 that the test of silence expects.
    Exact sum = 0;
    for (size_t i = 0; i < n; ++i)
        sum += (exact(x.get(i)) + (std::is_same_v<S, float> && i >= n % 2 ? Exact(0, 1e-7f) : 0)) * turn(f, i);
    return std::is_same_v<D, Cplx64f> ? sum * std::conj(turn(f, n)) : sum;
}

template <class S, class D, class F> void check(ZolResult (*value)(const S*, int, D*, F)) {
    for (size_t n : {1, 2, 3, 4, 5, 7, 20, 63, 64, 65, 129, 1000, 9001})
        for (F f : {F(0), F(0.25), F(0.3), F(0.123456789), F(1e-4), F(0.99999)}) {
            SCOPED_TRACE(testing::Message() << n << " samples at " << f);
            Fenced<S> x(n, n % 2);
            Fenced<D> result(1, 1);
            ASSERT_EQ(value(x, int(n), result, f), zolOk);
            long double squares = 0;
            for (size_t i = 0; i < n; ++i) squares += std::norm(exact(x.get(i)));
            // The turns' own errors count for some units each, and only noise remains of their sum.
            double error = double(std::abs(exact(result.get(0)) - definition<S, D>(x, f)) / std::sqrt(squares));
            // The error is relative to the root of the signal's energy and not to the result,
            // which may be close to zero.
            ASSERT_LE(error, 20 * std::numeric_limits<Part<D>>::epsilon());
        }
    Fenced<S> x(1);
    D result;
    // Each call has several faults or just one, which fixes the order: null pointers, then the
    // length, then the frequency.
    EXPECT_EQ(value(nullptr, 0, &result, F(2)), zolErrNullPointer);
    EXPECT_EQ(value(x, 1, nullptr, F(0)), zolErrNullPointer);
    EXPECT_EQ(value(x, 0, &result, F(2)), zolErrBadLength);
    // Frequencies are fractions of the sampling rate from 0 up to but not including 1.
    EXPECT_EQ(value(x, 1, &result, F(1)), zolErrBadRelFrequency);
    EXPECT_EQ(value(x, 1, &result, F(-1e-9)), zolErrBadRelFrequency);
    // NaN isn't refused as a frequency but passes through to both parts of the result.
    EXPECT_EQ(value(x, 1, &result, F(NAN)), zolOk);
    EXPECT_TRUE(std::isnan(result.re) && std::isnan(result.im));
}

TEST(Goertzel, IsTheSpectrumAtOneFrequency) {
    check(zolsGoertz_32f);
    check(zolsGoertz_32fc);
    check(zolsGoertz_64f);
    check(zolsGoertz_64fc);
    const float silence[1001] = {};  // in louder signals the offset is lost among rounding errors
    Cplx32f result;
    ASSERT_EQ(zolsGoertz_32f(silence, 1001, &result, 0), zolOk);
    EXPECT_NEAR(result.im, 1e-4, 1e-10);
}

TEST(Goertzel, LongTonesKeepTheirAmplitude) {
    const int n = 3'000'000;
    const float f = 0.1234567f;
    std::vector<float> x(n);
    // turn gets the same rounded float f as the function under test, so tone and analysis match
    // exactly.
    for (int i = 0; i < n; ++i) x[size_t(i)] = float(turn(f, size_t(i)).real());
    Cplx32f result;
    ASSERT_EQ(zolsGoertz_32f(x.data(), n, &result, f), zolOk);
    // Half of a cosine lies at f and adds up to n/2. The half at -f sums to at most about 0.7, or
    // 5e-7 of n/2, which the tolerance just allows.
    EXPECT_NEAR(result.re / (n / 2), 1, 1e-6);
    EXPECT_NEAR(result.im / (n / 2), 0, 1e-6);
}

template <class S> void checkScaled(ZolResult (*value)(const S*, int, Cplx16s*, float, int), S sample, int im) {
    const std::vector<S> x(100, sample), silence(1000);
    Cplx16s y;
    auto at = [&](const std::vector<S>& signal, float f, int scaleFactor) {
        EXPECT_EQ(value(signal.data(), int(signal.size()), &y, f, scaleFactor), zolOk);
        return std::pair<int, int>(y.re, y.im);
    };
    using Parts = std::pair<int, int>;
    inEveryFloatMode([&] {
        // 100 samples of 1000 sum to 100000; a scale factor of 2 divides by 4 and gives 25000,
        // while 0 leaves too much for 16 bits and saturates.
        EXPECT_EQ(at(x, 0, 2), Parts(25000, im * 25));
        EXPECT_EQ(at(x, 0, 0), Parts(32767, im * 100));
        EXPECT_EQ(at(x, 0, 5), Parts(3125, im * 100 / 32));
        // At a quarter of the rate, 100 samples are 25 full turns that cancel.
        EXPECT_EQ(at(x, 0.25f, 0), Parts(0, 0));
        EXPECT_EQ(at(x, 0, 40), Parts(0, 0));
        // Multiplying by 2^200 would drive even a tiny offset into saturation, so the integer
        // functions can't add one.
        EXPECT_EQ(at(silence, 0.3f, -200), Parts(0, 0)) << "silence stays silent";
    });
    EXPECT_EQ(at(x, NAN, 0), Parts(0, 0));
    EXPECT_EQ(value(x.data(), 100, &y, 1, 0), zolErrBadRelFrequency);
}

TEST(Goertzel, IntegersAreScaledAndSaturated) {
    checkScaled<int16_t>(zolsGoertz_16s_Sfs, 1000, 0);
    checkScaled<Cplx16s>(zolsGoertz_16sc_Sfs, {1000, -8}, -8);
}

}  // namespace
