// Resampling by any factor.
#include <gtest/gtest.h>

#include <cfenv>
#include <cmath>
#include <vector>

#include "resample/tone.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/resample.h"

namespace {

const double pi = std::acos(-1.0), inf = INFINITY;

// Half the filter as the header says, and an output as the sum of all that it reaches.
struct Reference {
    // Taps lie nStep to a sample, so taps[i] belongs to the distance i / nStep. One side is enough
    // because the filter is symmetric. gain stays 1 unless the taps are rounded to integers.
    double nStep, gain = 1;
    std::vector<double> taps;

    // Modified Bessel function of order zero by its power series: each term is the one before
    // times x² / 4k². Terms may grow at first, so the loop ends by their share of the sum. At x =
    // 700 the result is about 1.5e302 and still fits a double.
    static double bessel(double x) {
        double term = 1, sum = 1;
        for (int k = 1; term > sum * 1e-20; ++k) sum += term *= x * x / (4.0 * k * k);
        return sum;
    }
    Reference(float window, int nStep, float rollOff, float alpha, bool shortTaps) : nStep(nStep) {
        const int last = int(window / 2 * float(nStep));
        double sum = 0, most = 0;
        for (int i = 0; i <= last; ++i) {
            const double d = double(i) / nStep, x = double(i) / last;
            // A sinc cut off at rollOff, whose limit at distance 0 is rollOff itself, under a
            // Kaiser window that falls from 1 to 1 / bessel(alpha) at the last tap.
            taps.push_back((i ? std::sin(pi * rollOff * d) / (pi * d) : rollOff) *
                           bessel(alpha * std::sqrt(1 - x * x)) / bessel(alpha));
            // Adds up the taps that an output exactly on a sample would use, those off the centre
            // twice for both sides. Dividing by the sum lets a constant through unchanged at such
            // times.
            if (i % nStep == 0) sum += i ? 2 * taps.back() : taps.back();
        }
        for (double& tap : taps) tap /= sum, most = std::max(most, std::fabs(tap));
        if (shortTaps) {
            // Scales the largest tap to 16383 and rounds them all; output multiplies gain back in.
            gain = most / 16383;
            for (double& tap : taps) tap = std::round(tap / gain);
        }
        // Repeats the last tap so that interpolation may read taps[j + 1] at the last place. The
        // filter thus runs flat for one more step, up to the end that output works out.
        taps.push_back(taps.back());
    }
    template <class T> double output(const Fenced<T>& x, ptrdiff_t zero, double t, double factor) const {
        // Below a factor of 1 the filter is stretched and its sum scaled down to match. At factor
        // 0.5 with nStep 64, a sample 3 away uses tap 3 * 64 * 0.5 = 96.
        const double slower = std::min(factor, 1.0), end = double(taps.size() - 1) - 0.00001;
        double sum = 0;
        for (size_t i = 0; i < x.length(); ++i) {
            const double p = std::fabs(t - double(ptrdiff_t(i) - zero)) * nStep * slower;
            if (p < end) {
                const size_t j = size_t(p);
                sum += double(x.get(i)) * (taps[j] + (p - double(j)) * (taps[j + 1] - taps[j]));
            }
        }
        return sum * gain * slower;
    }
};

template <class T> struct Resampler;
template <> struct Resampler<float> {
    using Plan = ResamplePolyphasePlan_32f;
    // Takes a hint and drops it, so that Planned can call both specializations alike.
    static ZolResult getSize(float window, int nStep, int* size, AlgHint) {
        return zolsResamplePolyphaseGetSize_32f(window, nStep, size);
    }
    static constexpr auto init = zolsResamplePolyphaseInit_32f;
    static constexpr auto run = zolsResamplePolyphase_32f;
};
template <> struct Resampler<int16_t> {
    using Plan = ResamplePolyphasePlan_16s;
    static constexpr auto getSize = zolsResamplePolyphaseGetSize_16s;
    static constexpr auto init = zolsResamplePolyphaseInit_16s;
    static constexpr auto run = zolsResamplePolyphase_16s;
};

// A plan in memory of exactly its size, at an odd address; copied there from where it was built.
template <class T> struct Planned : Fenced<uint8_t> {
    static size_t bytes(float window, int nStep, AlgHint hint) {
        int size = 0;
        EXPECT_EQ(Resampler<T>::getSize(window, nStep, &size, hint), zolOk);
        return size_t(size);
    }
    Planned(float window, int nStep, float rollOff, float alpha, AlgHint hint)
        : Fenced(bytes(window, nStep, hint), window > 3) {
        Fenced<uint8_t> first(length());
        auto plan = reinterpret_cast<typename Resampler<T>::Plan*>(first.data());
        EXPECT_EQ(Resampler<T>::init(window, nStep, rollOff, alpha, plan, hint), zolOk);
        copyFrom(first);
    }
    typename Resampler<T>::Plan* plan() { return reinterpret_cast<typename Resampler<T>::Plan*>(data()); }
};

// One block against the definition. Its samples end where the filter's reach does, at an unreadable page.
template <class T>
void compareBlock(const Reference& reference, typename Resampler<T>::Plan* plan, double factor, double begin, int len) {
    const double taps = double(reference.taps.size() - 1);
    // Exactly the samples the filter can touch. Window 20 with nStep 64 has 641 steps a side, so
    // reach is 11; from begin 0 with len 40 the samples run from -10 to 50. Subtracting first from
    // the data pointer below makes index 0 the sample at time 0.
    const ptrdiff_t reach = ptrdiff_t(std::ceil(taps / (reference.nStep * std::min(factor, 1.0)))),
                    first = ptrdiff_t(std::floor(begin)) - reach + 1, end = len + ptrdiff_t(begin) + reach;
    Fenced<T> src(size_t(end - first), sizeof(T) - 1), front(size_t(end - first), sizeof(T) - 1, Fence::before);
    if constexpr (std::is_integral_v<T>)
        for (size_t i = 0; i < src.length(); ++i) src.set(i, T(src.get(i) / 2));
    front.copyFrom(src);
    // Built by repeated addition because the returned time is compared exactly, and start + i /
    // factor could differ in the last bits. The final entry lies past the block: it isn't an
    // output but the time at which the next block starts.
    std::vector<double> times = {begin};
    while (times.back() < len + std::trunc(begin)) times.push_back(times.back() + 1 / factor);
    const size_t count = times.size() - 1;
    Fenced<T> dst(count, 1), same(count);
    // The second run reads the same samples with the fence in front of them, so reads off either
    // end are caught. Both results must be identical.
    for (bool again : {false, true}) {
        int written = -1;
        double time = begin;
        ASSERT_EQ(Resampler<T>::run((again ? front : src).data() - first, len, again ? same : dst, factor, 0.5f, &time,
                                    &written, plan), zolOk);
        ASSERT_TRUE(size_t(written) == count && time == times.back());
    }
    ASSERT_TRUE(dst == same);
    for (size_t i = 0; i < count; ++i) {
        const double want = 0.5 * reference.output(src, -first, times[i], factor);
        if constexpr (std::is_integral_v<T>) ASSERT_NEAR(dst.get(i), std::clamp(want, -32768.0, 32767.0), 0.5001) << i;
        else ASSERT_NEAR(dst.get(i), want, 2e-6) << i;
    }
}

template <class T> void compare(AlgHint hint) {
    struct { float window, rollOff, alpha; int nStep; } filters[] = {
        {20, 0.9f, 9, 64}, {7.3f, 0.5f, 5, 10}, {2, 1, 1, 1}, {1, 0.7f, 2, 8}, {64, 0.95f, 700, 256},
        {150, 0.95f, 9, 16}};
    for (auto& f : filters) {
        Planned<T> planned(f.window, f.nStep, f.rollOff, f.alpha, hint);
        // Only int16_t without a hint uses taps rounded to integers; the reference has to follow,
        // or it would miss the tolerance.
        const Reference reference(f.window, f.nStep, f.rollOff, f.alpha, std::is_same_v<T, int16_t> && !hint);
        // Starting at -1e-20 is a corner of its own: floor gives -1 but truncation gives 0, so
        // first and end are derived from different whole numbers.
        for (double factor : {1.0, 48.0 / 44.1, 7.5, 0.9999, 1 / 3.0, 0.11})
            for (double begin : {0.0, 0.75, -2.25, -1e-20, 1234.5}) {
                SCOPED_TRACE(testing::Message() << f.window << " samples, by " << factor << " from " << begin);
                compareBlock<T>(reference, planned.plan(), factor, begin, 40);
            }
    }
}

TEST(ResampleAny, EveryOutputIsTheFilteredSignalAtItsTime) {
    const NoFloatExceptions expected;
    compare<float>(hintNone);
    compare<int16_t>(hintNone);
    compare<int16_t>(hintAccurate);
}

// Long blocks are worked off in parts, and outputs that lie whole samples apart together.
template <class T> void compareLong(AlgHint hint) {
    Planned<T> planned(9, 32, 0.9f, 6, hint);
    const Reference reference(9, 32, 0.9f, 6, std::is_same_v<T, int16_t> && !hint);
    for (double factor : {0.7071, 0.77, 1.0, 1.4142, 2.0}) {
        SCOPED_TRACE(factor);
        compareBlock<T>(reference, planned.plan(), factor, 0.25, 1500);
    }
}
TEST(ResampleAny, LongBlocksToo) {
    compareLong<float>(hintNone);
    compareLong<int16_t>(hintNone);
    compareLong<int16_t>(hintAccurate);
}

// From 44,100 to 48,000 samples a second and back. A signal in blocks gives the same as all at once, within rounding.
template <class T> void thereAndBack(AlgHint hint, double amplitude, double rest) {
    Planned<T> planned(64, 256, 0.95f, 9, hint);
    std::vector<T> x = toneAt44100<T>(amplitude);
    for (double factor : {48.0 / 44.1, 44.1 / 48}) {
        auto resample = [&](const T* src, int len, T* dst, double* time, int* count) {
            return Resampler<T>::run(src, len, dst, factor, 1, time, count, planned.plan());
        };
        // Uneven calls, one of a single sample, check that time carries over between blocks. The
        // next factor starts from the pieced output, so the tone check covers it too.
        auto whole = inCalls(x, factor, {20000}, resample), parts = inCalls(x, factor, {1, 999, 17, 2500}, resample);
        EXPECT_NEAR(double(whole.size()), double(parts.size()), 1) << "an output at the very end may count or not";
        for (size_t i = 0; i < std::min(whole.size(), parts.size()); ++i)
            EXPECT_NEAR(whole[i], parts[i], std::is_integral_v<T> ? 1 : 1e-6) << i;
        x = parts;
    }
    expectToneAt44100(x, amplitude, rest);
}

TEST(ResampleAny, ATonePassesThereAndBack) {
    thereAndBack<float>(hintNone, 1, -80);
    thereAndBack<int16_t>(hintAccurate, 30000, -80);
    thereAndBack<int16_t>(hintNone, 30000, -70);
}

// Hours after its start a signal is as good as at the beginning.
TEST(ResampleAny, LongSignalsDontDrift) {
    Planned<float> planned(64, 256, 0.95f, 9, hintNone);
    const std::vector<float> x = toneAt44100<float>(1);
    // Shifting both the pointer and the time by 2^30 addresses the same samples. Doubles there are
    // 2^-22 apart, so stepping an absolute time for each output would build up errors, yet the
    // outputs must match bit for bit. Only the returned time gets a tolerance.
    const ptrdiff_t start = ptrdiff_t(1) << 30;
    for (double factor : {0.7071, 44.1 / 48, 1.00002}) {
        std::vector<float> early(20000), late(20000);
        double time = 0.25, lateTime = double(start) + 0.25;
        int count, lateCount;
        ASSERT_EQ(zolsResamplePolyphase_32f(&x[100], 19800, early.data(), factor, 1, &time, &count, planned.plan()),
                  zolOk);
        ASSERT_EQ(zolsResamplePolyphase_32f(&x[100] - start, 19800, late.data(), factor, 1, &lateTime, &lateCount,
                                            planned.plan()), zolOk);
        EXPECT_EQ(count, lateCount);
        EXPECT_TRUE(early == late);
        EXPECT_NEAR(lateTime - double(start), time, 1e-6);
    }
}

TEST(ResampleAny, SizesArePartOfTheInterface) {
    // Callers allocate by these byte counts, so a change in a plan's layout shows up here. wide
    // holds for float and for int16_t with hintAccurate, narrow for int16_t without a hint. The
    // last row comes close to the largest int.
    struct { float window; int nStep, wide, narrow;
    } cases[] = {{2, 1, 192, 192},
                 {64, 256, 98496, 82112},
                 {28, 1, 256, 256},
                 {30, 1, 384, 320},
                 {357913888, 1, 2147483520, 1789569600}};
    for (auto& c : cases) {
        int size = -1;
        EXPECT_EQ(zolsResamplePolyphaseGetSize_32f(c.window, c.nStep, &size), zolOk);
        EXPECT_EQ(size, c.wide);
        EXPECT_EQ(zolsResamplePolyphaseGetSize_16s(c.window, c.nStep, &size, hintAccurate), zolOk);
        EXPECT_EQ(size, c.wide);
        EXPECT_EQ(zolsResamplePolyphaseGetSize_16s(c.window, c.nStep, &size, hintNone), zolOk);
        EXPECT_EQ(size, c.narrow);
    }
}

TEST(ResampleAny, RefusedCallsWriteNothing) {
    // The limits lie just inside these values: rollOff 1 and alpha 1 are accepted elsewhere in
    // this file, 1.0001 and 0.9999 refused. At alpha 714 the window's Bessel function passes the
    // largest double.
    struct { float window; int nStep; float rollOff, alpha; ZolResult want; } plans[] = {
        {64, 0, 1, 9, zolErrBadLength},           {0.49f, 4, 1, 9, zolErrBadArgument},
        {NAN, 4, 1, 9, zolErrBadArgument},        {INFINITY, 4, 1, 9, zolErrBadArgument},
        {1e9f, 100, 1, 9, zolErrBadArgument},     {4.3e8f, 1, 1, 9, zolErrBadArgument},
        {64, 4, 0, 9, zolErrBadArgument},         {64, 4, 1.0001f, 9, zolErrBadArgument},
        {64, 4, NAN, 9, zolErrBadArgument},       {64, 4, 1, 0.9999f, zolErrBadArgument},
        {64, 4, 1, NAN, zolErrBadArgument},       {64, 4, 1, 714, zolErrBadArgument},
        {64, 4, 1, 1000, zolErrBadArgument},
    };
    Fenced<uint8_t> memory(4096), before(4096);
    before.copyFrom(memory);
    auto plan = reinterpret_cast<ResamplePolyphasePlan_32f*>(memory.data());
    auto shortPlan = reinterpret_cast<ResamplePolyphasePlan_16s*>(memory.data());
    for (auto& p : plans) {
        int size = -1;
        // GetSize sees only window and nStep, so rows that are wrong in rollOff or alpha get a
        // size and are refused by Init alone.
        const bool design = p.window == 64 && p.nStep;
        EXPECT_EQ(zolsResamplePolyphaseGetSize_32f(p.window, p.nStep, &size), design ? zolOk : p.want);
        EXPECT_EQ(size == -1, !design);
        EXPECT_EQ(zolsResamplePolyphaseInit_32f(p.window, p.nStep, p.rollOff, p.alpha, plan, hintNone), p.want);
        EXPECT_EQ(zolsResamplePolyphaseInit_16s(p.window, p.nStep, p.rollOff, p.alpha, shortPlan, hintNone), p.want);
    }
    EXPECT_EQ(zolsResamplePolyphaseInit_32f(64, 0, 1, 9, nullptr, hintNone), zolErrNullPointer);
    EXPECT_TRUE(memory == before);

    ASSERT_EQ(zolsResamplePolyphaseInit_32f(2, 4, 1, 9, plan, hintNone), zolOk);
    float src[8] = {}, dst = 5;
    int count = -1;
    struct { double factor, time;
    } calls[] = {{0, 0},      {-1, 0},  {NAN, 0}, {inf, 0},    {1e300, 0},     {1e17, 0},   {0x1.8p-35, 0},
                 {1e-320, 0}, {1, NAN}, {1, inf}, {1, 0x1p31}, {1, -0x1.1p31}, {1e11, -2.0}, {1073741823.75, 0},
                 {1e7, 2e9},  {0x1p33 / 8.45, -1048570.1}};  // the last one only by its rounded steps
    for (auto& c : calls)
        inEveryFloatMode([&] {
            double time = c.time;
            EXPECT_EQ(zolsResamplePolyphase_32f(src, 2, &dst, c.factor, 1, &time, &count, plan), zolErrBadLength)
                << c.factor;
            // Compares bits because a NaN time would never equal itself.
            EXPECT_TRUE(sameBits(time, c.time));
        }, 0xFFC0);
    double time = 0;
    EXPECT_EQ(zolsResamplePolyphase_32f(src, 0, &dst, 1, 1, &time, &count, plan), zolErrBadLength);
    EXPECT_EQ(zolsResamplePolyphase_32f(src, 0, &dst, 0, 1, nullptr, &count, plan), zolErrNullPointer);
    EXPECT_TRUE(dst == 5 && count == -1);
}

TEST(ResampleAny, AnInfiniteSampleReachesOnlyItsOutputs) {
    Planned<float> planned(16, 32, 0.9f, 6, hintNone);
    std::vector<float> x(100, 1), y(80);
    x[50] = INFINITY;
    for (double factor : {1.0, 1.6, 0.7, 1.4142, 0.9001}) {
        double time = 0;
        int count;
        // x[50] is sample 20 of the block, and 257 / 32 is 8.03 samples. Within reach the output
        // must be infinite and beyond it finite; NaN fails both.
        const double reach = 8.03 / std::min(factor, 1.0);  // the last of the 257 taps counts up to the next place
        ASSERT_EQ(zolsResamplePolyphase_32f(&x[30], 40, y.data(), factor, 1, &time, &count, planned.plan()), zolOk);
        for (int i = 0; i < count; ++i) {
            const bool reached = std::fabs(i / factor - 20) < reach;
            EXPECT_TRUE(reached ? std::isinf(y[size_t(i)]) : std::isfinite(y[size_t(i)])) << i << " by " << factor;
        }
    }
}

// Lower rates add up more than one sample before they scale the sum, which single precision can't always hold.
TEST(ResampleAny, TheLargestSamplesDontOverflowOnTheWay) {
    Planned<float> planned(16, 32, 0.9f, 6, hintNone);
    const std::vector<float> ones(400, 1), large(400, 3e38f);
    // At 0.1 the unscaled sum is about ten times a sample, 3e39, far beyond the largest float,
    // while the result at norm 0.9 is only 2.7e38. The outputs for ones, made by the same call,
    // serve as the reference.
    for (double factor : {0.1, 0.0707}) {
        float want[40], y[40];
        int count;
        for (auto [x, dst] : {std::pair(&ones, want), {&large, y}}) {
            double time = 0.25;
            ASSERT_EQ(zolsResamplePolyphase_32f(&(*x)[150], 100, dst, factor, 0.9f, &time, &count, planned.plan()),
                      zolOk);
        }
        for (int i = 0; i < count; ++i) EXPECT_NEAR(y[i] / 3e38, want[i], 1e-6) << i << " by " << factor;
    }
}

// Halves go away from zero, whatever the caller's mode; this filter reaches no second sample.
TEST(ResampleAny, IntegersAreRoundedAndSaturated) {
    // Three taps reach 0, 0.25 and 0.5 samples, so at factor 1 each output is its own sample times
    // norm: 5 * 0.5 = 2.5 gives 3, and -5 gives -3. A NaN norm is expected to give 32767.
    Planned<int16_t> planned(1, 4, 1, 1, hintAccurate);
    const int16_t src[] = {0, 0, 5, -5, 4, -7, 32767, -32768, 0, 0};
    int16_t dst[6];
    int count;
    for (int mode : {FE_TONEAREST, FE_UPWARD, FE_DOWNWARD, FE_TOWARDZERO})
        for (float norm : {0.5f, 2.0f, NAN}) {
            double time = 0;
            // The mode is set for the call alone, so that the checks run in the default one.
            fesetround(mode);
            const ZolResult result = zolsResamplePolyphase_16s(src + 2, 6, dst, 1, norm, &time, &count, planned.plan());
            fesetround(FE_TONEAREST);
            ASSERT_EQ(result, zolOk);
            for (int i = 0; i < 6; ++i)
                EXPECT_EQ(dst[i], norm == norm ? std::clamp(std::round(double(src[i + 2]) * norm), -32768.0, 32767.0)
                                               : 32767) << mode;
        }
}

// The taps of a low cut-off are all large: their sums with such samples need more than 32 bits.
TEST(ResampleAny, ALoudConstantPassesANarrowFilter) {
    // Five samples of 32000 under taps near 16383 already add up to 2.6e9, more than a signed
    // 32-bit sum holds. The tolerance of 50 leaves room for the rounded taps.
    Planned<int16_t> planned(64, 32, 0.2f, 6, hintNone);
    std::vector<int16_t> x(400, 32000), y(400);
    for (double factor : {0.9, 1.0, 1.7}) {
        double time = 0;
        int count;
        ASSERT_EQ(zolsResamplePolyphase_16s(&x[100], 200, y.data(), factor, 1, &time, &count, planned.plan()), zolOk);
        for (int i = 0; i < count; ++i) ASSERT_NEAR(y[size_t(i)], 32000, 50) << i << " by " << factor;
    }
}

}  // namespace
