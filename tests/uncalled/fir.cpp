// Filters that the library keeps for itself: states with a delay line of their own, and one sample at a time.
#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "support/fenced.h"
#include "uncalled/one_sample.h"
#include "uncalled/wide.h"

namespace {

// Builds a state and compares every form of the taps in it with the source. The argument without
// is the expected size in bytes before the parts that only the Fourier transform needs.
template <class State, class T, class Size, class Init>
void checkState(int taps, int without, Size getSize, Init init) {
    SCOPED_TRACE(testing::Message() << taps << " taps of " << sizeof(T) << " bytes");
    // A vector of 16 bytes holds 4 floats or 2 doubles. States get a spectrum from 64 taps on,
    // here always of length 256; a length of 0 stands for none.
    const size_t n = size_t(taps), lanes = 16 / sizeof(T), length = taps < 64 ? 0 : 256;
    int size, plan = 0, scratch = 0, work = 0;
    ASSERT_EQ(getSize(taps, &size), zolOk);
    // Order 8 means 2^8 = 256 points. Scaling the inverse by the length lets the taps come back
    // below in their own size.
    if (length) Fft<T>::getSize(8, scaleInvByN, hintNone, &plan, &scratch, &work);
    EXPECT_EQ(size, without + plan + scratch + work + int(2 * length * sizeof(T)));

    Fenced<T> h(n, 1), past(n, 3);
    Fenced<uint8_t> memory(size_t(size), 1);
    State* state;
    ASSERT_EQ(init(&state, h, taps, past, memory), zolOk);
    // The taps plus up to lanes - 1 places of shift, rounded up to whole vectors: 63 floats need
    // 66 places and get 68.
    const size_t room = (n + 2 * lanes - 2) / lanes * lanes;
    for (size_t i = 0; i < n; ++i) {
        // The delay line is stored in reverse of the order in which it was passed.
        EXPECT_EQ(state->line[i], past.get(n - 1 - i));
        for (size_t c = 0; c < lanes; ++c) {
            // There is one reversed copy of the taps per lane, and copy c starts c places into its
            // room.
            EXPECT_EQ(state->shifted[c * room + c + i], h.get(n - 1 - i));
            // Each tap is also stored once per lane, in its original order.
            EXPECT_EQ(state->taps[lanes * i + c], h.get(i));
        }
    }
    EXPECT_EQ(state->fftLen, length ? int(length) : -1);
    if (!length) return;
    std::vector<T> back(length);
    ASSERT_EQ(Fft<T>::inverse(state->spectrum, back.data(), state->plan, state->work), zolOk);
    // The spectrum is checked by its inverse, which must give the taps followed by zeros up to
    // 256.
    for (size_t i = 0; i < length; ++i) EXPECT_NEAR(back[i], i < n ? h.get(i) : 0, 1e-5);
}

TEST(FIRState, HoldsTapsInEveryFormThatFiltersRead) {
    // 63 and 64 taps lie on either side of the length from which a state holds a spectrum.
    const struct { int taps, floats, doubles; } cases[] = {
        {1, 32 + 64 + 80 + 16576, 64 + 64 + 33024},
        {63, 784 + 1088 + 1280 + 16576, 1568 + 2048 + 33024},
        {64, 784 + 1088 + 1280 + 16576, 1568 + 2112 + 33024},
    };
    for (auto& c : cases) {
        checkState<FIRState_32f, float>(c.taps, c.floats, q5_zolsFIRGetStateSize_32f, q5_zolsFIRInit_32f);
        checkState<FIRState_64f, double>(c.taps, c.doubles, q5_zolsFIRGetStateSize_64f, q5_zolsFIRInit_64f);
    }

    int size = 0;
    // Pointers are judged before the tap count, as a count of 0 is wrong here too.
    EXPECT_EQ(q5_zolsFIRGetStateSize_32f(0, nullptr), zolErrNullPointer);
    EXPECT_EQ(q5_zolsFIRGetStateSize_64f(0, &size), zolErrBadTapCount);
    EXPECT_EQ(q5_zolsFIRGetStateSize_64f(INT32_MAX, &size), zolErrStateTooLarge);
    const float h[] = {1, 2};
    const int16_t past[] = {-7, 9};
    Fenced<uint8_t> memory(17000);
    FIRState_32f* state;
    EXPECT_EQ(q5_zolsFIRInit_32f(&state, h, 0, nullptr, nullptr), zolErrNullPointer);
    EXPECT_EQ(q5_zolsFIRInit_32f(&state, h, 0, nullptr, memory), zolErrBadTapCount);
    ASSERT_EQ(q5_ownsFIRInit_32f(&state, h, 2, past, memory, 0x46493032), zolOk);
    EXPECT_TRUE(state->line[0] == 9 && state->line[1] == -7);
    // The same memory has just held 9 and -7, so this also shows that a missing past clears the
    // delay line.
    ASSERT_EQ(q5_zolsFIRInit_32f(&state, h, 2, nullptr, memory), zolOk);
    EXPECT_TRUE(state->line[0] == 0 && state->line[1] == 0);
}

// Small integers, so that sums are exact.
TEST(FIRWide, SumsIntegersWithComplexTapsAtOnceAndSampleBySample) {
    for (size_t taps : {1, 2, 5}) {
        const size_t n = 12;
        std::vector<WideTap> h(taps);
        std::vector<Cplx64f> tap(taps), y(n), line(2 * taps), one(1);
        // The taps are 1+3i, 2+i, 3-i and so on.
        for (size_t j = 0; j < taps; ++j) h[j] = WideTap::of(tap[j] = {double(j) + 1, 3 - 2 * double(j)});
        // Every output needs taps inputs, so n outputs take n + taps - 1.
        Fenced<Cplx16s> x(n + taps - 1, 1);
        q5_ownFIRSR64fc_16sc(h.data(), x, y.data(), n, int(taps));
        FIRState_64f state = {};
        // The state is filled by hand with just the fields set here. The delay line has room for
        // twice the taps.
        state.tapsLen = int(taps), state.line = parts(line.data()), state.taps = h[0].re;
        for (size_t i = 0; i < n + taps - 1; ++i) {
            const Cplx64f sample = {double(x.get(i).re), double(x.get(i).im)};
            ASSERT_EQ(q5_ownFIRSROne_64fc(&state, &sample, one.data()), zolOk);
            // Until the line has filled, the result has no counterpart in the block filter. With 5
            // taps the first one compared is i = 4, against y[0].
            if (i + 1 < taps) continue;
            Cplx64f sum = {};
            for (size_t j = 0; j < taps; ++j) {
                const Cplx16s s = x.get(i - j);
                sum.re += tap[j].re * s.re - tap[j].im * s.im, sum.im += tap[j].re * s.im + tap[j].im * s.re;
            }
            EXPECT_TRUE(sameBits(sum, y[i - taps + 1]) && sameBits(sum, one[0])) << taps << " " << i;
        }
    }
}

TEST(FIRWide, OutputsBecomeIntegersByTheNearestSaturated) {
    // Values are divided by 2 to the scale, then rounded with ties to even, then limited: 3 at
    // scale 1 is 1.5 and gives 2, and 1.25 at scale -1 is 2.5 and also gives 2. NaN ends at the
    // lower limit.
    const struct { double x; int scale; int16_t want; } cases[] = {
        {0.5, 0, 0}, {1.5, 0, 2}, {2.5, 0, 2}, {-2.5, 0, -2}, {40000, 0, 32767}, {-1e10, 0, -32768},
        {INFINITY, 0, 32767}, {-INFINITY, 0, -32768}, {NAN, 0, -32768}, {3, 1, 2}, {1.25, -1, 2},
        {1e300, 1022, 0}, {1, -1023, 32767}, {1, INT32_MIN, 32767}};
    for (auto& c : cases) {
        Fenced<double> x(11, 1);
        Fenced<int16_t> y(11, 1);
        // Zeros between the values show that each element is converted by itself, and a length of
        // 11 leaves a rest after whole vectors.
        for (size_t i = 0; i < 11; ++i) x.set(i, i % 3 ? c.x : 0);
        q5_ownsConvert_64f16s_Sfs(x, y, 11, c.scale);
        for (size_t i = 0; i < 11; ++i) EXPECT_EQ(y.get(i), i % 3 ? c.want : 0) << c.x << " " << c.scale;
    }
}

// Runs the filter next to a plain model in double: h are the weights and s the last samples,
// oldest first. Both start from the same weights and an empty line.
template <class T, class Filter> void checkLms(size_t taps, Filter filter) {
    // Enough samples for the index of the delay line to wrap round three times.
    const size_t n = 3 * taps + 2;
    const float mu = 0.005f / float(taps);
    std::vector<double> h(taps), s(taps);
    Fenced<float> w(taps, 0);
    Fenced<T> line(2 * taps);
    for (size_t i = 0; i < taps; ++i) w.set(i, h[i] = 0.125f * float(i % 5));
    for (size_t i = 0; i < 2 * taps; ++i) line.set(i, 0);
    int index = 0;
    for (size_t k = 0; k < n; ++k) {
        const T x = T(k * 37 % 11), reference = T(k % 3);
        T out;
        filter(&x, &reference, w, int(taps), line, &index, &mu, &out);
        s.erase(s.begin()), s.push_back(x);
        double y = 0;
        for (size_t i = 0; i < taps; ++i) y += h[i] * s[i];
        // The weights move only after the output has been computed from their old values.
        for (size_t i = 0; i < taps; ++i) h[i] += 2 * double(mu) * (reference - y) * s[i];
        // Integer outputs are rounded, which alone may put them 0.5 away from the model.
        EXPECT_NEAR(out, y, sizeof(T) == 2 ? 0.501 : 1e-4) << taps << " " << k;
        EXPECT_EQ(index, int((k + 1) % taps));
    }
    for (size_t i = 0; i < taps; ++i) EXPECT_NEAR(w.get(i), h[i], 1e-4);
}

TEST(FIRLMSOne, FollowsTheRecursionSampleBySample) {
    for (size_t taps : {1, 3, 8, 21, 70})
        checkLms<float>(taps, q5_ownLMSOne_32f_J4), checkLms<int16_t>(taps, q5_ownLMSOne32f_16s_J4);
}

TEST(FIRLMSOne, StepsByTheEnergyOfTheSamples) {
    // Taps are fixed-point numbers with 15 bits after the point.
    int32_t taps[] = {1 << 15, 3 << 14};  // 1 and 1.5
    int16_t line[4] = {}, y = 5, x = 0, reference = 100;
    int index = 1;
    auto filter = [&] { q5_ownLMSOneQ15_16s_64t_J4(&x, &reference, taps, 2, line, &index, 1 << 14, &y, nullptr); };
    filter();
    // The error is 100, but samples of zero have no energy to divide by, so the taps must stay.
    EXPECT_TRUE(y == 0 && index == 0 && taps[0] == 1 << 15 && taps[1] == 3 << 14) << "silence changes nothing";
    x = 4;
    filter();
    // 4 times the newest sample's tap of 1.5 is 6. The other tap meets a sample of 0 and does not
    // move.
    EXPECT_TRUE(y == 6 && index == 1 && taps[0] == 1 << 15);
    // The error is 100 - 6 = 94 and the energy 4 * 4 = 16, so the step of 1 << 14 is multiplied by
    // 94 * 4 / 16 = 94 / 4.
    EXPECT_EQ(taps[1], (3 << 14) + (1 << 14) * 94 / 4);

    for (int32_t bound : {INT32_MAX, INT32_MIN}) {
        // The reference is the opposite end of the range from the saturated output. With the
        // negative step below, the error pushes the tap further past its bound, so both output and
        // tap must saturate and not wrap.
        const int16_t one = 1, most = bound < 0 ? -32768 : 32767, away = int16_t(-1 - most);
        int32_t tap = bound;
        q5_ownLMSOneQ15_16s_64t_J4(&one, &away, &tap, 1, line, &(index = 0), -(1 << 14), &y, nullptr);
        EXPECT_TRUE(y == most && tap == bound) << y << " " << tap;
    }
}

}  // namespace
