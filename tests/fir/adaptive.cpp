// Adaptive filters against the recursion that defines them, in memory of the size that they ask for.
#include <gtest/gtest.h>

#include <climits>
#include <cmath>
#include <random>
#include <vector>

#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/fir.h"

namespace {

// Runs the float and the 16-bit adaptive filter through one table of functions, so that a single
// check serves both. That check follows the recursion in double precision, then filters the same
// stream once whole and once in random pieces; outputs, taps and delay line must agree bit for bit
// between the two runs and closely with the recursion. The other tests cover state sizes, what a
// state returns of what it was given, the order of refusals, and rounding to integers.
template <class State, class D> struct Functions {
    ZolResult (*size)(int, int, int*);
    ZolResult (*init)(State**, const float*, int, const D*, int, uint8_t*);
    ZolResult (*taps)(const State*, float*);
    ZolResult (*getPast)(const State*, D*, int*);
    ZolResult (*setPast)(State*, const D*, int);
    ZolResult (*filter)(const D*, const D*, D*, int, State*, float);
};
const Functions<FIRLMSState_32f, float> floats = {
    zolsFIRLMSGetStateSize_32f, zolsFIRLMSInit_32f,       zolsFIRLMSGetTaps_32f,
    zolsFIRLMSGetDlyLine_32f,   zolsFIRLMSSetDlyLine_32f, zolsFIRLMS_32f};
const Functions<FIRLMSState32f_16s, int16_t> integers = {
    zolsFIRLMSGetStateSize32f_16s, zolsFIRLMSInit32f_16s,       zolsFIRLMSGetTaps32f_16s,
    zolsFIRLMSGetDlyLine32f_16s,   zolsFIRLMSSetDlyLine32f_16s, zolsFIRLMS32f_16s};

// A stream whole and cut: the same bits, and close to the recursion in double precision.
template <class State, class D> void check(const Functions<State, D>& f, size_t taps, size_t n) {
    SCOPED_TRACE(testing::Message() << (sizeof(D) == 4 ? "float, " : "16 bits, ") << taps << " taps, " << n);
    std::mt19937 random{unsigned(taps)};
    // 3000 leaves the 16-bit outputs far from saturation, which the recursion below doesn't model.
    const double scale = sizeof(D) == 4 ? 1 : 3000;
    auto number = [&] { return double(random()) / 0x1p31 - 1; };
    const int index = int(taps / 3);
    // Divided by the number of taps and the power of the samples, which keeps the adaptation
    // stable: 100 float taps get 0.002.
    const float mu = float(0.2 / (double(taps) * scale * scale));
    Fenced<float> weights(taps, 1);
    // The fence stands before x for odd numbers of taps and behind it for even ones, so reads past
    // either end are caught.
    Fenced<D> past(taps, 1), x(n, 1, taps % 2 ? Fence::before : Fence::behind), reference(n, 3);
    for (size_t i = 0; i < taps; ++i)
        weights.set(i, float(number() / std::sqrt(double(taps)))), past.set(i, D(scale * number()));
    for (size_t i = 0; i < n; ++i) x.set(i, D(scale * number())), reference.set(i, D(scale * number()));

    std::vector<double> h, s, y;
    // Unrolls the circular delay line from index on: with 4 taps and index 1, s begins with
    // past[1], past[2], past[3], past[0]. The new samples follow, so x[k] is s[taps + k]. The
    // oldest entry, s[0], is never multiplied, as the first sample pushes it out.
    for (size_t i = 0; i < taps; ++i) h.push_back(weights.get(i)), s.push_back(past.get((size_t(index) + i) % taps));
    for (size_t k = 0; k < n; ++k) {
        s.push_back(x.get(k)), y.push_back(0);
        for (size_t j = 0; j < taps; ++j) y[k] += h[j] * s[taps + k - j];
        // The error uses y[k] from the taps before this update, so the sum must be complete before
        // any tap changes.
        for (size_t j = 0; j < taps; ++j) h[j] += 2 * double(mu) * (reference.get(k) - y[k]) * s[taps + k - j];
    }

    int size = 0;
    ASSERT_EQ(f.size(int(taps), 0, &size), zolOk);
    Fenced<D> dst[2] = {Fenced<D>(n, 1), Fenced<D>(n, 1)}, line[2] = {Fenced<D>(taps, 1), Fenced<D>(taps, 1)};
    Fenced<float> moved[2] = {Fenced<float>(taps, 1), Fenced<float>(taps, 1)};
    for (bool cut : {false, true}) {
        Fenced<uint8_t> memory(size_t(size), cut);
        State* state;
        int at = -1;
        // The whole run hands its past to Init; the cut one starts empty and gets it from setPast.
        // There the index is negative, such as 33 - 100 = -67, and must mean the same place modulo
        // taps.
        ASSERT_EQ(f.init(&state, weights, int(taps), cut ? nullptr : past.data(), index, memory), zolOk);
        if (cut) {
            ASSERT_EQ(f.setPast(state, past, index - int(taps)), zolOk);
        }
        for (size_t i = 0, part; i < n; i += part) {
            // Pieces of 1 to taps + 5 samples, so some are shorter than the delay line and some
            // longer.
            part = cut ? std::min(n - i, 1 + random() % (taps + 5)) : n;
            ASSERT_EQ(f.filter(x.data() + i, reference.data() + i, dst[cut].data() + i, int(part), state, mu), zolOk);
        }
        ASSERT_EQ(f.taps(state, moved[cut]), zolOk);
        ASSERT_EQ(f.getPast(state, line[cut], &at), zolOk);
        EXPECT_EQ(at, 0);
    }
    EXPECT_TRUE(dst[0] == dst[1] && moved[0] == moved[1] && line[0] == line[1]) << "however the stream is cut";
    double error = 0, change = 0;
    for (size_t i = 0; i < n; ++i) error = std::max(error, std::abs(double(dst[0].get(i)) - y[i]));
    for (size_t i = 0; i < taps; ++i) {
        change = std::max(change, std::abs(moved[0].get(i) - h[i]));
        // After filtering the line is in order, oldest first, with index 0. If n is less than
        // taps, its front still comes from the past.
        EXPECT_EQ(double(line[0].get(i)), s[n + i]);
    }
    // Rounding to an integer adds up to 0.5.
    EXPECT_LE(error, 1e-5 * scale + (sizeof(D) == 2 ? 0.5 : 0));
    EXPECT_LE(change, 1e-5);
}

TEST(FIRLMS, FollowsTheRecursionHoweverTheStreamIsCut) {
    const NoFloatExceptions expected;
    for (size_t taps : {1, 2, 3, 4, 5, 7, 8, 9, 12, 16, 17, 31, 32, 33, 100})
        for (size_t n : {1, 6, 500}) check(floats, taps, n), check(integers, taps, n);
    check(integers, 32, 5000);
    check(integers, 3000, 2500);  // a block that still reaches back into the delay line
}

TEST(FIRLMS, StatesKeepWhatTheyAreGiven) {
    struct { int taps, bytes, bytes16s;
    } sizes[] = {{1, 256, 16528},    {7, 464, 16640},      {8, 464, 16656},
                 {100, 3776, 18496}, {1020, 36896, 36896}, {2000, 72176, 72176}};
    int size = 0, index;
    for (auto& s : sizes) {
        EXPECT_TRUE(zolsFIRLMSGetStateSize_32f(s.taps, 0, &size) == zolOk && size == s.bytes) << size;
        EXPECT_TRUE(zolsFIRLMSGetStateSize32f_16s(s.taps, 0, &size) == zolOk && size == s.bytes16s) << size;
    }
    EXPECT_EQ(zolsFIRLMSGetStateSize_32f(0, 0, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsFIRLMSGetStateSize_32f(0, 0, &size), zolErrBadTapCount);
    // The larger sizes grow by (72176 - 36896) / 980 = 36 bytes a tap. 59652318 taps take 36 *
    // 59652318 = 2147483448 and a small fixed part, the last count whose size fits an int.
    EXPECT_EQ(zolsFIRLMSGetStateSize_32f(59652319, 0, &size), zolErrStateTooLarge);
    // Left over from the last row of the table: refusals don't write the size.
    EXPECT_EQ(size, 72176);
    EXPECT_EQ(zolsFIRLMSGetStateSize_32f(59652318, 0, &size), zolOk);

    Fenced<uint8_t> memory(16640);
    FIRLMSState32f_16s* state;
    const float h[] = {1, 2, 3};
    const int16_t past[] = {-32768, 32767, 5};
    float taps[3];
    int16_t line[3];
    // An index beyond the 3 taps is kept and returned as given, not reduced.
    ASSERT_EQ(zolsFIRLMSInit32f_16s(&state, h, 3, past, 7, memory), zolOk);
    ASSERT_EQ(zolsFIRLMSGetTaps32f_16s(state, taps), zolOk);
    EXPECT_TRUE(std::equal(h, h + 3, taps));
    ASSERT_EQ(zolsFIRLMSGetDlyLine32f_16s(state, line, &index), zolOk);
    EXPECT_TRUE(std::equal(past, past + 3, line) && index == 7);
    ASSERT_EQ(zolsFIRLMSSetDlyLine32f_16s(state, nullptr, INT_MIN), zolOk);
    ASSERT_EQ(zolsFIRLMSGetDlyLine32f_16s(state, line, &index), zolOk);
    EXPECT_TRUE(!line[0] && !line[1] && !line[2] && index == INT_MIN);
    ASSERT_EQ(zolsFIRLMSInit32f_16s(&state, nullptr, 3, nullptr, 0, memory), zolOk);
    ASSERT_EQ(zolsFIRLMSGetTaps32f_16s(state, taps), zolOk);
    EXPECT_TRUE(!taps[0] && !taps[1] && !taps[2]);

    auto other = reinterpret_cast<FIRLMSState_32f*>(state);
    float x = 1;
    // The same memory seen as a float state. Null pointers are refused first, then the length,
    // then the wrong kind of state.
    EXPECT_EQ(zolsFIRLMS_32f(&x, &x, taps, 1, other, 0), zolErrWrongObject);
    EXPECT_EQ(zolsFIRLMS_32f(&x, &x, taps, 0, other, 0), zolErrBadLength);
    EXPECT_EQ(zolsFIRLMS_32f(&x, nullptr, taps, 0, other, 0), zolErrNullPointer);
    EXPECT_EQ(zolsFIRLMSGetTaps_32f(other, taps), zolErrWrongObject);
    EXPECT_EQ(zolsFIRLMSSetDlyLine_32f(other, nullptr, 0), zolErrWrongObject);
}

TEST(FIRLMS, IntegersAreRoundedInTheCallersModeAndSaturated) {
    Fenced<uint8_t> memory(16528);
    FIRLMSState32f_16s* state;
    const int16_t x[] = {1, 3, 32767, -32768}, reference[4] = {};
    // With one tap and a step of 0 each output is tap * x: 0.5 gives 0.5, 1.5, 16383.5 and -16384,
    // and ties go to even or up. SSE converts 1e30 to INT_MIN, which would saturate to -32768, so
    // the wanted 32767 needs a limit taken before the conversion.
    struct { float tap; unsigned mode; int16_t want[4]; } cases[] = {
        {0.5f, _MM_ROUND_NEAREST, {0, 2, 16384, -16384}},
        {0.5f, _MM_ROUND_UP, {1, 2, 16384, -16384}},
        {1e30f, _MM_ROUND_NEAREST, {32767, 32767, 32767, -32768}},
        {NAN, _MM_ROUND_NEAREST, {-32768, -32768, -32768, -32768}},
    };
    for (auto& c : cases) {
        int16_t dst[4];
        ASSERT_EQ(zolsFIRLMSInit32f_16s(&state, &c.tap, 1, nullptr, 0, memory), zolOk);
        _MM_SET_ROUNDING_MODE(c.mode);
        ZolResult result = zolsFIRLMS32f_16s(x, reference, dst, 4, state, 0);
        // Set back before the expectations, so that only the filter runs in the other mode.
        _MM_SET_ROUNDING_MODE(_MM_ROUND_NEAREST);
        EXPECT_EQ(result, zolOk);
        for (int i = 0; i < 4; ++i) EXPECT_EQ(dst[i], c.want[i]) << c.tap << " " << i;
    }
}

}  // namespace
