// Test signals: every sample against its formula, and no seam between calls.
#include <gtest/gtest.h>

#include <cfenv>
#include <cmath>
#include <limits>

#include "core/element.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/generate.h"

namespace {

using Long = long double;
const Long pi = std::acos(-1.0L);
const float nan = NAN;

// Real types have no imaginary part and ignore the flag, so one checking loop serves both kinds.
// It runs over {false, isComplex<D>}, which merely repeats the same check for a real type.
template <class T> Long part(T x, bool imaginary) {
    if constexpr (isComplex<T>) return imaginary ? x.im : x.re;
    else return x;
}

// A wave that repeats every turn, written by one long call and by many short ones.
template <class D, class P, class Call, class Wave>
void follows(const char* name, double magn, double tolerance, Call call, Wave wave) {
    // A million samples give a drifting phase time to show: an error of one part in a billion per
    // sample would grow to a thousandth of a turn by the end.
    const size_t n = 1000003;
    Fenced<D> whole(n, 1), cut(n);
    // Frequencies are in turns per sample. They run from a standing wave to just under 0.5, which
    // the real tones and the triangles refuse.
    for (P f : {P(0), P(0.1234567891), P(1e-5), P(1. / 3), P(0.4999999)}) {
        // Both start equal, but phase serves the single long call while at is handed from each
        // short call to the next. A seam would show as cut differing from whole.
        P phase = P(1.3), at = phase;
        ASSERT_EQ(call(whole.data(), int(n), f, &phase), zolOk);
        // The lengths go 1, 8, 57, 400, 783 and so on, up to 1009. i moves on before the new
        // length is cut to what remains, so the length reaches 0 only when i is n and the loop
        // ends before making an empty call.
        for (size_t i = 0, len = 1; i < n; i += len, len = std::min(n - i, len * 7 % 1009 + 1))
            ASSERT_EQ(call(cut.data() + i, int(len), f, &at), zolOk);
        // The first and last 200 or so samples are checked one by one, those between in steps of
        // 97. Starts, tails and the far end of the phase are thus covered without the cost of a
        // million quad precision checks.
        for (size_t i = 0; i < n; i += i > 200 && i < n - 200 ? 97 : 1) {
            // Quad precision holds i * f without rounding. The frequency and P(1.3) enter as
            // already rounded to P, because those are the values the library is given.
            const __float128 turns = __float128(i) * f + __float128(P(1.3)) / (2 * pi);
            // Whole turns go before the narrowing to long double, so its bits are spent on the
            // fraction. Nothing here is negative, so truncation works as a floor and t lies
            // between 0 and 1.
            const Long t = Long(turns - __float128((long long)turns));
            for (bool imaginary : {false, isComplex<D>}) {
                // The tolerance is relative to the magnitude: 0.52 / 32767 at magnitude 32767
                // allows an error of 0.52 of an integer step.
                ASSERT_NEAR(double(part(whole.get(i), imaginary)), double(wave(t, imaginary)), magn * tolerance)
                    << name << " " << double(f) << " " << i;
                // Phases in single precision are rounded between calls.
                ASSERT_NEAR(double(part(cut.get(i), imaginary)), double(part(whole.get(i), imaginary)),
                            magn * (tolerance + (sizeof(P) == 4 ? 1e-3 : 1e-11)))
                    << name << " " << double(f) << " " << i;
            }
        }
    }
}

TEST(Tone, IsExactOverAnyLength) {
    auto wave = [](double magn) {
        return [=](Long t, bool imaginary) { return magn * (imaginary ? std::sin(2 * pi * t) : std::cos(2 * pi * t)); };
    };
// The magnitude and hint are pasted into the lambda as text. It therefore captures nothing and can
// pass them on as if written in the call.
#define TONE(D, P, types, magn, hint, tolerance) \
    follows<D, P>( \
        #types, magn, tolerance, \
        [](D* dst, int len, P f, P* phase) { return zolsTone_##types(dst, len, magn, f, phase, hint); }, wave(magn))
    TONE(float, float, 32f, 3, hintFast, 5e-7);
    TONE(float, float, 32f, 3, hintNone, 1e-7);
    TONE(double, double, 64f, 3, hintFast, 3e-15);
    // With hintFast the 16-bit result has to be the nearest integer, give or take 0.02. The
    // hintNone line below allows an error of about one whole step.
    TONE(int16_t, float, 16s, 32767, hintFast, 0.52 / 32767);
    TONE(int16_t, float, 16s, 32767, hintNone, 1.01 / 32767);
    TONE(Cplx32f, float, 32fc, 3, hintFast, 5e-7);
    TONE(Cplx64f, double, 64fc, 3, hintNone, 3e-15);
    TONE(Cplx16s, float, 16sc, 32767, hintFast, 0.52 / 32767);

    // This is the largest float below a full turn, about 6.28318501. Adding 4.3e-8 turns, or
    // 2.7e-7 radians, gives 6.28318528, still short of a turn, but the nearest float is
    // 6.28318548, beyond it. The phase handed back must then be 0.
    float x, phase = std::nextafter(float(2 * pi), 0.0f);
    ASSERT_EQ(zolsTone_32f(&x, 1, 1, 4.3e-8f, &phase, hintNone), zolOk);
    EXPECT_EQ(phase, 0) << "what rounds to a whole turn is none: the next call would refuse it";
    Cplx64f z[2];
    double turn = 0;
    ASSERT_EQ(zolsTone_64fc(z, 2, 1, 0.75, &turn, hintNone), zolOk) << "complex ones turn both ways";
    // Three quarters of a turn forward is a quarter backward, so the second sample is -i.
    EXPECT_NEAR(z[1].im, -1, 1e-15);
}

TEST(Triangle, IsExactOverAnyLength) {
    const NoFloatExceptions expected;
    auto wave = [](double magn, double asym) {
        return [=](Long t, bool imaginary) {
            // The share of a turn spent falling: one half when asym is 0, and (3.1416 + 0.7) /
            // 6.2832, about 0.611, for the 0.7 used below.
            const Long fall = (pi + asym) / (2 * pi);
            // The shift starts the imaginary part halfway up its rise, at zero, whatever the
            // asymmetry. With asym 0 it is three quarters of a turn, which puts the imaginary part
            // where a sine would be.
            if (imaginary) t += 0.5L + fall / 2;
            // The shifted t can pass 1, and the formula below holds for a single turn only.
            t -= std::floor(t);
            // The wave falls from magn at t = 0 to -magn at t = fall, then climbs back to magn at
            // t = 1.
            return t <= fall ? magn - 2 * magn * t / fall : 2 * magn * (t - fall) / (1 - fall) - magn;
        };
    };
#define TRIANGLE(D, P, types, magn, tolerance) \
    follows<D, P>( \
        #types, magn, tolerance, \
        [](D* dst, int len, P f, P* phase) { return zolsTriangle_##types(dst, len, magn, f, P(0.7), phase); }, \
        wave(magn, P(0.7)))
    // 3e38 is close to the largest float, about 3.4e38, so computing 2 * magn in single precision
    // would overflow.
    TRIANGLE(float, float, 32f, 3e38f, 2e-7);
    TRIANGLE(double, double, 64f, 3, 3e-15);
    TRIANGLE(int16_t, float, 16s, 32767, 1.01 / 32767);
    TRIANGLE(Cplx32f, float, 32fc, 3, 2e-7);
    TRIANGLE(Cplx64f, double, 64fc, 3, 3e-15);
    TRIANGLE(Cplx16s, float, 16sc, 32767, 1.01 / 32767);

    // An asymmetry of -pi leaves no falling part, so the wave jumps to -1 and climbs. Four samples
    // of a quarter turn make one whole turn, and the phase must come back as 0, from which the
    // second pass also starts.
    double saw[4], phase = 0;
    for (int mode : {FE_TONEAREST, FE_DOWNWARD}) {
        fesetround(mode);
        const ZolResult result = zolsTriangle_64f(saw, 4, 1, 0.25, -double(pi), &phase);
        // Rounding is restored before anything is asserted, since a failed ASSERT returns at once
        // and would leave the changed mode to later tests.
        fesetround(FE_TONEAREST);
        ASSERT_EQ(result, zolOk) << "nothing falls";
        EXPECT_TRUE(saw[0] == -1 && saw[1] == -0.5 && saw[2] == 0 && saw[3] == 0.5 && phase == 0) << mode;
    }
    // The range of asym is open at the top: -pi was accepted above, pi is refused.
    EXPECT_EQ(zolsTriangle_64f(saw, 4, 1, 0.25, double(pi), &phase), zolErrBadTriangleAsym);
    // Twice 0x1p1023 is beyond the doubles, so the peaks come out right only if no step forms that
    // product.
    ASSERT_EQ(zolsTriangle_64f(saw, 4, 0x1p1023, 0.25, 0, &phase), zolOk);
    EXPECT_TRUE(saw[0] == 0x1p1023 && saw[1] == 0 && saw[2] == -0x1p1023 && saw[3] == 0);
}

TEST(Generate, RefusesInTheOrderOfTheContract) {
    // 6.3 is just over a full turn, about 6.2832, and so is refused as a phase.
    float x[3] = {7}, phase = 0, bad = 6.3f;
    int16_t s[3] = {7, 7, 7};
    // Nearly all arguments are wrong at first and are put right one at a time, so each line shows
    // which check comes next. For tones the order is phase pointer, magnitude, frequency, phase
    // value, destination and last the length.
    EXPECT_EQ(zolsTone_32f(nullptr, 0, 0, 0.5f, nullptr, hintNone), zolErrNullPointer);
    EXPECT_EQ(zolsTone_32f(nullptr, 0, 0, 0.5f, &bad, hintNone), zolErrBadToneMagn);
    EXPECT_EQ(zolsTone_32f(nullptr, 0, 1, 0.5f, &bad, hintNone), zolErrBadToneFreq);
    EXPECT_EQ(zolsTone_32f(nullptr, 0, 1, 0.4f, &bad, hintNone), zolErrBadTonePhase);
    EXPECT_EQ(zolsTone_32f(nullptr, 0, 1, 0.4f, &phase, hintNone), zolErrNullPointer);
    EXPECT_EQ(zolsTone_32f(x, 0, 1, 0.4f, &phase, hintNone), zolErrBadLength);
    // The triangles check the asymmetry between frequency and phase; 4 is more than pi.
    EXPECT_EQ(zolsTriangle_32f(nullptr, 0, 0, 0.5f, 4, &bad), zolErrBadTriangleMagn);
    EXPECT_EQ(zolsTriangle_32f(nullptr, 0, 1, 0.5f, 4, &bad), zolErrBadTriangleFreq);
    EXPECT_EQ(zolsTriangle_32f(nullptr, 0, 1, 0.4f, 4, &bad), zolErrBadTriangleAsym);
    EXPECT_EQ(zolsTriangle_32f(nullptr, 0, 1, 0.4f, 0, &bad), zolErrBadTrianglePhase);
    // Refused calls must leave the output and the caller's phase as they were.
    EXPECT_TRUE(x[0] == 7 && phase == 0);
    // NaN is not refused. It spreads to the float samples and to the phase, which is why phase is
    // set to 0 again before the next calls; integer samples become 0.
    ASSERT_EQ(zolsTone_32f(x, 3, 1, nan, &phase, hintNone), zolOk);
    EXPECT_TRUE(std::isnan(x[1]) && std::isnan(phase));
    phase = 0;
    ASSERT_EQ(zolsTone_16s(s, 3, 1, nan, &phase, hintNone), zolOk);
    EXPECT_TRUE(s[0] == 0 && s[2] == 0);
    phase = 0;
    ASSERT_EQ(zolsTriangle_16s(s, 3, 1, nan, 0, &phase), zolOk);
    EXPECT_TRUE(s[0] == 0 && s[2] == 0);
    phase = 0;
    ASSERT_EQ(zolsTone_32f(x, 3, nan, 0.1f, &phase, hintNone), zolOk);
    // A NaN magnitude spoils the samples but not the phase, which still moves on by three times
    // 0.1 turn.
    EXPECT_TRUE(std::isnan(x[1]) && phase > 0);
}

template <class D, class T> void slope(ZolResult (*line)(D*, int, T, T), T offset, T rise, int n = 3001) {
    Fenced<D> dst(size_t(n), 1);
    ASSERT_EQ(line(dst, n, offset, rise), zolOk);
    for (int i = 0; i < n; ++i) {
        // Each value comes from its index and not from the one before, so rounding errors do not
        // add up along the line.
        double want = double(offset) + i * double(rise);
        // Rounding comes first and clamping second, which keeps the conversion to D below in
        // range; out of range it would be undefined.
        if constexpr (std::is_integral_v<D>)
            want = std::clamp(std::nearbyint(want), double(std::numeric_limits<D>::min()),
                              double(std::numeric_limits<D>::max()));
        ASSERT_EQ(double(dst.get(size_t(i))), double(D(want))) << i;
    }
}
TEST(VectorSlope, IsStraightAndSaturates) {
    // This line starts below 0 and leaves above 255, so both ends saturate: sample 10 is -0.4 and
    // gives 0, sample 11 is 0.6 and gives 1.
    slope<uint8_t, float>(zolsVectorSlope_8u, -10.4f, 1);
    slope<uint8_t, float>(zolsVectorSlope_8u, 300, 1);
    slope<uint16_t, float>(zolsVectorSlope_16u, 70000, -33.3f);
    slope<int16_t, float>(zolsVectorSlope_16s, -1e9f, 0.001f);
    // The line passes the largest uint32_t, 4294967295, at about sample 500.
    slope<uint32_t, double>(zolsVectorSlope_32u, 4294967290.0, 0.01);
    // In single precision the second value, 1.4999999999, would become 1.5 and round to 2 instead
    // of 1.
    slope<uint32_t, double>(zolsVectorSlope_32u, 0.4999999999, 1);
    slope<int32_t, double>(zolsVectorSlope_32s, -2147483649.0, 0.01);
    slope<float, float>(zolsVectorSlope_32f, 0.1f, 0.1f, 1000001);
    slope<double, double>(zolsVectorSlope_64f, 1, -0.1);
    int16_t x[2];
    inEveryFloatMode([&] {
        // A rise of 0 follows its own rule for halves: 2.5 gives 3, where the nearbyint used in
        // slope would give 2 in the default mode.
        ASSERT_EQ(zolsVectorSlope_16s(x, 2, 2.5f, 0), zolOk);
        EXPECT_EQ(x[1], 3) << "constants: halves away from zero";
        ASSERT_EQ(zolsVectorSlope_16s(x, 2, -2.5f, 0), zolOk);
        EXPECT_EQ(x[1], -3);
    });
    ASSERT_EQ(zolsVectorSlope_16s(x, 2, -1e9f, 0), zolOk);
    EXPECT_EQ(x[1], -32768);
    uint32_t u[2];
    ASSERT_EQ(zolsVectorSlope_32u(u, 2, 1e20, 0), zolOk);
    EXPECT_EQ(u[1], UINT32_MAX);
}

template <class D> void chirp(ZolResult (*generate)(D*, int, D), D magn, double tolerance) {
    for (int n : {2, 3, 511, 513, 1000003}) {
        Fenced<D> dst(size_t(n), 1);
        ASSERT_EQ(generate(dst, n, magn), zolOk);
        for (size_t i = 0; i < size_t(n); i += i > 2000 && i < size_t(n) - 2000 ? 61 : 1) {
            // The sine repeats when i * i grows by 4n, so the square is reduced in integers,
            // without rounding. For n = 513 and i = 100, 10000 leaves 1792, an angle of about
            // 5.49. The largest square, near 1e12, fits 64 bits.
            const Long angle = pi / 2 * Long(uint64_t(i) * i % (4 * uint64_t(n))) / n;
            // Unsigned types carry the wave lifted by magn. 16 bits hold twice 32767, but 8 bits
            // do not hold twice 200, hence the clamp at 255 below.
            double want = double(std::sin(angle) * magn) + (std::is_unsigned_v<D> ? magn : 0);
            if (std::is_same_v<D, uint8_t>) want = std::min(want, 255.0);
            ASSERT_NEAR(double(dst.get(i)), want, tolerance) << n << " " << i;
        }
    }
    // A single sample is 0 even for unsigned types, where the formula above would give magn.
    D one = 9;
    ASSERT_EQ(generate(&one, 1, magn), zolOk);
    EXPECT_EQ(one, 0);
    if (std::is_signed_v<D>) {
        EXPECT_EQ(generate(&one, 1, D(-1)), zolErrBadJaehneMagnitude);
    }
}
TEST(VectorJaehne, IsExactOverAnyLength) {
    chirp<double>(zolsVectorJaehne_64f, 3, 3e-15);
    chirp<float>(zolsVectorJaehne_32f, 3, 1e-6);
    chirp<int32_t>(zolsVectorJaehne_32s, 2000000000, 0.52);
    chirp<int16_t>(zolsVectorJaehne_16s, 32767, 0.52);
    chirp<uint16_t>(zolsVectorJaehne_16u, 32767, 0.52);
    chirp<uint8_t>(zolsVectorJaehne_8u, 200, 0.52);
}

// --- Random numbers.

TEST(Random, UniformSequencesAreFixed) {
    // 80 bytes is the largest uniform state in the table of sizes below, so the same memory serves
    // one type after another.
    Fenced<uint8_t> memory(80, 1);
    auto* bytes = reinterpret_cast<RandUniState_8u*>(memory.data());
    const uint8_t wanted[] = {77, 238, 131, 231, 217, 240, 210};
    // The same seven numbers are drawn in one call, then as four and three. The second call is
    // skipped when nothing remains, because a length of 0 is an error.
    for (int first : {7, 4}) {
        uint8_t x[7];
        ASSERT_EQ(zolsRandUniformInit_8u(bytes, 0, 255, 12345), zolOk);
        ASSERT_EQ(zolsRandUniform_8u(x, first, bytes), zolOk);
        if (first < 7) {
            ASSERT_EQ(zolsRandUniform_8u(x + first, 7 - first, bytes), zolOk);
        }
        EXPECT_TRUE(std::equal(x, x + 7, wanted));
    }
    float f[200];  // in the last numbers one wrong bit of the state has become many
    auto* floats = reinterpret_cast<RandUniState_32f*>(memory.data());
    ASSERT_EQ(zolsRandUniformInit_32f(floats, 0, 1, 12345), zolOk);
    for (int i : {0, 100}) ASSERT_EQ(zolsRandUniform_32f(f + i, 100, floats), zolOk);
    EXPECT_TRUE(f[0] == 0.301623255f && f[1] == 0.931637585f && f[2] == 0.512370408f && f[3] == 0.903987229f &&
                f[4] == 0.852132618f && f[199] == 0.430348605f);
    double d[200];
    auto* doubles = reinterpret_cast<RandUniState_64f*>(memory.data());
    ASSERT_EQ(zolsRandUniformInit_64f(doubles, 0, 1, 12345), zolOk);
    for (int i : {0, 100}) ASSERT_EQ(zolsRandUniform_64f(d + i, 100, doubles), zolOk);
    EXPECT_TRUE(d[0] == 0.21988101186258424 && d[1] == 0.736884703773846 && d[2] == 0.8057527679980865 &&
                d[3] == 0.187339254770526 && d[199] == 0.79337965337397787);

    EXPECT_EQ(zolsRandUniform_8u(nullptr, 0, nullptr), zolErrNullPointer);
    uint8_t x;
    EXPECT_EQ(zolsRandUniform_8u(&x, 0, bytes), zolErrBadLength);
    // The memory was last initialised for doubles, so the 8-bit generator has to notice that the
    // state is not its own.
    EXPECT_EQ(zolsRandUniform_8u(&x, 1, bytes), zolErrWrongObject);
    auto* words = reinterpret_cast<RandUniState_16s*>(memory.data());
    for (auto [low, high] : {std::pair(-32768, 32767), {20000, 30000}}) {  // sums and differences beyond 16 bits
        int16_t s[1000];
        ASSERT_EQ(zolsRandUniformInit_16s(words, int16_t(low), int16_t(high), 1), zolOk);
        for (int i : {0, 500}) ASSERT_EQ(zolsRandUniform_16s(s + i, 500, words), zolOk);
        EXPECT_FALSE(std::equal(s, s + 500, s + 500)) << "a sequence goes on";
        auto [least, most] = std::minmax_element(s, s + 1000);
        // With a thousand draws both extremes should come within 1000 of their bounds. The seed is
        // fixed, so the outcome does not vary between runs.
        EXPECT_TRUE(*least >= low && *least < low + 1000) << *least;
        EXPECT_TRUE(*most <= high && *most > high - 1000) << *most;
    }
    const float most = std::numeric_limits<float>::max();
    // From -most to most the width is twice the largest float; from most / 2 to most the sum of
    // the bounds is one and a half times it.
    for (float low : {-most, most / 2}) {
        ASSERT_EQ(zolsRandUniformInit_32f(floats, low, most, 1), zolOk);
        ASSERT_EQ(zolsRandUniform_32f(f, 200, floats), zolOk);
        for (float v : f) EXPECT_TRUE(std::isfinite(v)) << "differences and sums beyond the floats";
    }
    struct { ZolResult (*get)(int*); int bytes; } sizes[] = {
        {zolsRandUniformGetSize_8u, 56}, {zolsRandUniformGetSize_16s, 56}, {zolsRandUniformGetSize_32f, 56},
        {zolsRandUniformGetSize_64f, 80}, {zolsRandGaussGetSize_8u, 64}, {zolsRandGaussGetSize_16s, 64},
        {zolsRandGaussGetSize_32f, 72}, {zolsRandGaussGetSize_64f, 80}};
    for (auto [get, bytes] : sizes) {
        int size = -1;
        EXPECT_TRUE(get(&size) == zolOk && size == bytes) << size;
        EXPECT_EQ(get(nullptr), zolErrNullPointer);
    }
}

template <class T, class State> void gaussian(ZolResult (*size)(int*), ZolResult (*init)(State*, T, T, uint32_t),
                                              ZolResult (*generate)(T*, int, State*)) {
    int bytes = 0;
    ASSERT_EQ(size(&bytes), zolOk);
    // The state gets just the number of bytes its size function reported, not a generous buffer.
    Fenced<uint8_t> memory(size_t(bytes), 1);
    auto* state = reinterpret_cast<State*>(memory.data());
    const int n = 100001;
    Fenced<T> whole(n, 1), cut(n);
    ASSERT_EQ(init(state, 100, 15, 3), zolOk);
    ASSERT_EQ(generate(whole, n, state), zolOk);
    // The same seed starts the sequence again, so the short calls must reproduce the long one.
    ASSERT_EQ(init(state, 100, 15, 3), zolOk);
    for (int i = 0, len = 1; i < n; i += len, len = std::min(n - i, len * 7 % 509 + 1))
        ASSERT_EQ(generate(cut.data() + i, len, state), zolOk);
    EXPECT_TRUE(whole == cut) << "however the sequence is cut";
    // A normal distribution has moments 0, 1, 0 and 3 once mean and deviation are taken out, with
    // 68.27% of it within one deviation. Rounding to integers leaves 86 to 114 inside, about
    // 66.6%, which the tolerance of 0.02 still admits.
    double moments[4] = {}, within = 0;
    for (int i = 0; i < n; ++i) {
        const double x = (double(whole.get(size_t(i))) - 100) / 15;
        moments[0] += x / n, moments[1] += x * x / n, moments[2] += x * x * x / n, moments[3] += x * x * x * x / n;
        within += (std::fabs(x) < 1) / double(n);
    }
    EXPECT_NEAR(moments[0], 0, 0.02);
    EXPECT_NEAR(moments[1], 1, 0.02);
    EXPECT_NEAR(moments[2], 0, 0.04);
    EXPECT_NEAR(moments[3], 3, 0.1);
    EXPECT_NEAR(within, 0.6827, 0.02);
    T x[3];
    // Without deviation each sample is the mean itself.
    ASSERT_EQ(init(state, 42, 0, 3), zolOk);
    ASSERT_EQ(generate(x, 3, state), zolOk);
    EXPECT_TRUE(x[0] == 42 && x[1] == 42 && x[2] == 42);
    if constexpr (std::is_integral_v<T>) {
        const T most = std::numeric_limits<T>::max();
        // With the mean at the type's maximum about half the numbers would overflow. A wrapped one
        // would land far below most - 100, which is more than six deviations down.
        ASSERT_EQ(init(state, most, 15, 3), zolOk);
        ASSERT_EQ(generate(whole, 1000, state), zolOk);
        for (size_t i = 0; i < 1000; ++i) ASSERT_GT(whole.get(i), most - 100) << "saturated, not wrapped";
    }
}
TEST(Random, GaussianSequencesAreFixed) {
    Fenced<uint8_t> memory(64, 1);
    auto* state = reinterpret_cast<RandGaussState_16s*>(memory.data());
    int16_t x[4];
    const int16_t wanted[] = {411, -189, 922, 28};
    ASSERT_EQ(zolsRandGaussInit_16s(state, 0, 1000, 12345), zolOk);
    ASSERT_EQ(zolsRandGauss_16s(x, 4, state), zolOk);
    EXPECT_TRUE(std::equal(x, x + 4, wanted));
    float f;
    // The memory holds a 16-bit state, and the float generator must refuse it.
    EXPECT_EQ(zolsRandGauss_32f(&f, 1, reinterpret_cast<RandGaussState_32f*>(state)), zolErrWrongObject);
}
TEST(Random, GaussianNumbersAreNormal) {
    gaussian(zolsRandGaussGetSize_8u, zolsRandGaussInit_8u, zolsRandGauss_8u);
    gaussian(zolsRandGaussGetSize_16s, zolsRandGaussInit_16s, zolsRandGauss_16s);
    gaussian(zolsRandGaussGetSize_32f, zolsRandGaussInit_32f, zolsRandGauss_32f);
    gaussian(zolsRandGaussGetSize_64f, zolsRandGaussInit_64f, zolsRandGauss_64f);
}

}  // namespace
