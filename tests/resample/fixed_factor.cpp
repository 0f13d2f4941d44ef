// Resampling by a fixed ratio of two rates.
#include <gtest/gtest.h>

#include <cfenv>
#include <climits>
#include <cmath>
#include <numeric>
#include <vector>

#include "resample/tone.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/resample.h"

namespace {

// Checks fixed-ratio resampling, in floats and 16-bit integers, against a slow reference worked
// out in doubles. Fixed picks the library functions for a sample type, Planned builds a plan with
// them, and halfFilter computes the taps that plan should hold. compareBlock then sums samples
// times taps directly and expects the same outputs from the library. Other tests send a tone
// through streams cut into blocks, read and replace the taps of a plan, and pass arguments that
// must be refused. Throughout, a position in time counts input samples, and the caller carries it
// from one call to the next.
const double pi = std::acos(-1.0);

// Maps a sample type to its plan type and functions, so that the templates below serve both types.
template <class T> struct Fixed;
template <> struct Fixed<float> {
    using Plan = ResamplePolyphaseFixedPlan_32f;
    // The float version takes no hint, so this wrapper accepts and drops one to give both types
    // the same signature.
    static ZolResult getSize(int in, int out, int len, int* size, int* taps, int* rows, AlgHint) {
        return zolsResamplePolyphaseFixedGetSize_32f(in, out, len, size, taps, rows);
    }
    static constexpr auto init = zolsResamplePolyphaseFixedInit_32f;
    static constexpr auto run = zolsResamplePolyphaseFixed_32f;
};
template <> struct Fixed<int16_t> {
    using Plan = ResamplePolyphaseFixedPlan_16s;
    static constexpr auto getSize = zolsResamplePolyphaseFixedGetSize_16s;
    static constexpr auto init = zolsResamplePolyphaseFixedInit_16s;
    static constexpr auto run = zolsResamplePolyphaseFixed_16s;
};

// A plan in memory of exactly its size, at an odd address; copied there from where it was built.
template <class T> struct Planned : Fenced<uint8_t> {
    // Asks the library for the plan size and checks the two other results on the way: the length
    // rounds up to a multiple of four, so 5 gives 8 taps, and the rows are the output rate in
    // lowest terms, so 44100 to 48000 gives 160.
    static size_t bytes(int in, int out, int len, AlgHint hint) {
        int size = 0, taps = 0, rows = 0;
        EXPECT_EQ(Fixed<T>::getSize(in, out, len, &size, &taps, &rows, hint), zolOk);
        EXPECT_TRUE(taps == (len + 3) / 4 * 4 && rows == out / std::gcd(in, out));
        return size_t(size);
    }
    Planned(int in, int out, int len, float rollOff, float alpha, AlgHint hint)
        : Fenced(bytes(in, out, len, hint), size_t(len % 2)) {
        // Init fills a temporary buffer that is gone once the constructor ends. The copy must work
        // from its new place, so a plan cannot depend on its own address.
        Fenced<uint8_t> first(length());
        auto plan = reinterpret_cast<typename Fixed<T>::Plan*>(first.data());
        EXPECT_EQ(Fixed<T>::init(in, out, len, rollOff, alpha, plan, hint), zolOk);
        copyFrom(first);
    }
    typename Fixed<T>::Plan* plan() { return reinterpret_cast<typename Fixed<T>::Plan*>(data()); }
};

// Half the filter as the header says, `out` points to an input sample.
std::vector<double> halfFilter(int in, int out, int half, float rollOff, float alpha) {
    // The modified Bessel function of order zero as a power series: each term is the last one
    // times x * x / (4 k k). It stops when a term no longer matters to the sum; for x = 0 that is
    // after one step.
    auto bessel = [](double x) {
        double term = 1, sum = 1;
        for (int k = 1; term > sum * 1e-20; ++k) sum += term *= x * x / (4.0 * k * k);
        return sum;
    };
    // One step is 1/out of an input sample, so an input period has `out` steps and an output
    // period `in` steps. The larger of the two is the period of the slower rate, which sets the
    // cutoff.
    const int last = half * out, slower = std::max(in, out);
    std::vector<double> h;
    double sum = 0;
    for (int k = 0; k <= last; ++k) {
        const double d = double(k) / slower, x = double(k) / last;
        // A sinc under a Kaiser window. At k = 0 the quotient would be 0/0, so its limit, rollOff,
        // stands in.
        h.push_back((k ? std::sin(pi * rollOff * d) / (pi * d) : rollOff) * bessel(alpha * std::sqrt(1 - x * x)) /
                    bessel(alpha));
        // Adds up the taps one slower period apart on both sides, with the middle one counted
        // once. Dividing by this sum makes them add up to one.
        if (k % slower == 0) sum += k ? 2 * h.back() : h.back();
    }
    for (double& tap : h) tap /= sum;
    return h;
}

// One block against the definition, its samples between unreadable pages; and the same bits when it is cut in two.
template <class T> void compareBlock(int in, int out, int half, const std::vector<double>& h,
                                     typename Fixed<T>::Plan* plan, double begin) {
    const int len = 30;
    // The block ends `len` samples after the integer part of the time, which is cut towards zero,
    // while the position itself needs the floor. For -0.7 the floor is -1 but the end stays 30.
    const ptrdiff_t whole = ptrdiff_t(std::floor(begin)), end = len + ptrdiff_t(begin);
    // The nearest row of the filter, halves going up. It can come out as `out`, which means row 0
    // of the next sample: 0.9999 * 160 + 0.5 gives 160.
    ptrdiff_t at = ptrdiff_t((begin - double(whole)) * out + 0.5);
    // The earliest sample the first output may touch. On a sample, the filter spans half samples
    // to both sides and the middle, 2 * half + 1 in all; between samples it has one fewer and
    // starts one later.
    const ptrdiff_t first = whole + (at == out) - half + (at % out != 0);
    at += whole * out;
    // Holds just the samples from `first` to end + half - 1, the furthest that an output before
    // `end` can reach.
    Fenced<T> src(size_t(end + half - first), sizeof(T) - 1), front(src.length(), 0, Fence::before);
    if constexpr (std::is_integral_v<T>)
        for (size_t i = 0; i < src.length(); ++i) src.set(i, T(src.get(i) / 2));
    front.copyFrom(src);
    std::vector<double> want;
    // Positions stay integers in steps of 1/out, so no error builds up. From 147 to 160, 30
    // samples from time 0 give the positions 0, 147, ... below 4800, which is 33 outputs.
    for (; at < end * out; at += in) {
        double sum = 0;
        for (size_t i = 0; i < src.length(); ++i) {
            // The filter is symmetric, so the distance in steps is the index into its half;
            // samples beyond its end add nothing.
            const size_t distance = size_t(std::abs(at - (ptrdiff_t(i) + first) * out));
            if (distance < h.size()) sum += double(src.get(i)) * h[distance];
        }
        // 0.5 is the norm passed to the calls below. Downwards more input samples fall under the
        // longer filter, so the sum is scaled by out / in, for 7 to 1 by 1/7.
        want.push_back(0.5 * sum * std::min(1.0, double(out) / in));
    }
    Fenced<T> dst(want.size(), 1), cut(want.size(), 1);
    int count = -1, more = -1;
    double time = begin;
    // Subtracting `first` makes index 0 the sample at time 0, so samples before it are read at
    // negative indices.
    ASSERT_EQ(Fixed<T>::run(src.data() - first, len, dst, 0.5f, &time, &count, plan), zolOk);
    ASSERT_EQ(size_t(count), want.size());
    // The time moves on from the exact begin, not from the row it was rounded to, and the call
    // leaves the block length in it for the caller to subtract.
    ASSERT_NEAR(time, begin + double(count) * in / out, 1e-9);
    for (size_t i = 0; i < want.size(); ++i) {
        if constexpr (std::is_integral_v<T>)
            ASSERT_NEAR(dst.get(i), std::clamp(want[i], -32768.0, 32767.0), 0.5001) << i;
        else ASSERT_NEAR(dst.get(i), want[i], 4e-6) << i;
    }
    if (begin < 0) return;  // the parts would end elsewhere
    time = begin;
    ASSERT_EQ(Fixed<T>::run(front.data() - first, 7, cut, 0.5f, &time, &count, plan), zolOk);
    time -= 7;
    // The second length is chosen so that both parts end where the whole block did. For 7 to 1
    // from 3.9999, the first part gives one output and the time 10.9999, which becomes 3.9999, and
    // 30 - 7 + 3 - 3 = 23 samples remain.
    ASSERT_EQ(Fixed<T>::run(front.data() - first + 7, len - 7 + int(begin) - int(time), cut + count, 0.5f, &time, &more,
                            plan),
              zolOk);
    ASSERT_TRUE(cut == dst);
}

template <class T> void compare(AlgHint hint) {
    struct { int in, out, len; float rollOff, alpha; } filters[] = {
        {147, 160, 12, 0.9f, 9}, {480, 441, 5, 0.95f, 6}, {6, 4, 8, 0.8f, 3}, {1, 1, 1, 1, 1}, {7, 1, 33, 0.9f, 5},
        {1, 5, 64, 0.9f, 9}};
    // The plan gets the rates as given and the reference gets them in lowest terms, so 6 to 4 must
    // behave as 3 to 2. `half` is half the rounded length: 5 becomes 8 taps and a half of 4.
    for (auto& f : filters) {
        Planned<T> planned(f.in, f.out, f.len, f.rollOff, f.alpha, hint);
        const int common = std::gcd(f.in, f.out), in = f.in / common, out = f.out / common, half = (f.len + 3) / 4 * 2;
        std::vector<double> h = halfFilter(in, out, half, f.rollOff, f.alpha);
        // Without a hint the integer plan keeps its taps as multiples of 1/16384, so the reference
        // must round the same way before comparing. With hintAccurate the reference stays
        // unrounded.
        if (std::is_same_v<T, int16_t> && !hint) for (double& tap : h) tap = std::round(tap * 16384) / 16384;
        // On a sample, between two, so close to the next that it rounds onto it, and two starts
        // before time 0.
        for (double begin : {0.0, 0.4, 3.9999, -2.0, -0.7}) {
            SCOPED_TRACE(testing::Message() << f.in << " to " << f.out << " from " << begin);
            compareBlock<T>(in, out, half, h, planned.plan(), begin);
        }
    }
}

TEST(ResampleFixed, EveryOutputIsTheFilteredSignalAtItsTime) {
    const NoFloatExceptions expected;
    compare<float>(hintNone);
    compare<float>(hintAccurate);
    compare<int16_t>(hintNone);
    compare<int16_t>(hintAccurate);
}

// From 44,100 to 48,000 samples a second and back. A signal in blocks gives the same bits as all at once.
template <class T> void thereAndBack(AlgHint hint, double amplitude, double rest) {
    std::vector<T> x = toneAt44100<T>(amplitude);
    // The second round takes the output of the first, so the tone ends at its old rate and both
    // directions count in the result.
    for (auto [in, out] : {std::pair{44100, 48000}, {48000, 44100}}) {
        Planned<T> planned(in, out, 64, 0.95f, 9, hint);
        auto resample = [&](const T* src, int len, T* dst, double* time, int* count) {
            return Fixed<T>::run(src, len, dst, 1, time, count, planned.plan());
        };
        const double factor = double(out) / in;
        const std::vector<T> whole = inCalls(x, factor, {20000}, resample);
        // The lengths repeat in turn, so blocks shorter than the filter occur too. The comparison
        // is exact: the cuts may not change a single bit.
        EXPECT_EQ(whole, inCalls(x, factor, {1, 999, 17, 2500}, resample));
        x = whole;
    }
    expectToneAt44100(x, amplitude, rest);
}

TEST(ResampleFixed, ATonePassesThereAndBack) {
    thereAndBack<float>(hintNone, 1, -80);
    thereAndBack<int16_t>(hintAccurate, 30000, -80);
    // Taps rounded to 16 bits leave more noise, hence the looser limit of -70 dB.
    thereAndBack<int16_t>(hintNone, 30000, -70);
}

// Downwards the next output may lie behind the whole block that follows. No call may run ahead for that.
TEST(ResampleFixed, AStreamKeepsToItsBlocks) {
    const std::vector<float> x = toneAt44100<float>(1);
    // With 40 to 1, a block of 1 gives an output and leaves the time at 39. The block of 441 then
    // gives 11 and leaves 38, beyond the 17 and the 2 that follow; inCalls makes no call for those
    // and only lowers the time.
    for (int in : {2, 3, 40}) {
        Planned<float> planned(in, 1, 64, 0.95f, 9, hintNone);
        auto resample = [&](const float* src, int len, float* dst, double* time, int* count) {
            return Fixed<float>::run(src, len, dst, 1, time, count, planned.plan());
        };
        EXPECT_EQ(inCalls(x, 1.0 / in, {20000}, resample), inCalls(x, 1.0 / in, {1, 441, 17, 2}, resample)) << in;
    }
}

TEST(ResampleFixed, SizesArePartOfTheInterface) {
    // The sums are byte counts: 264 and 260 for the first case, 86168 and 75940 for the second.
    // The first also covers reducing 6 to 4 and rounding 5 taps up to 8.
    struct { int in, out, len, wide, narrow;
    } cases[] = {
        {6, 4, 5, 16 + 4 * 2 * 12 + 48 + 8 * (4 + 9), 16 + 8 * 4 + 8 * 9 + 58 + 2 * (2 * 16 + 9)},
        {44100, 48000, 64, 320 + 4 * 160 * 68 + 48 + 8 * (164 + 5121),
         320 + 8 * 164 + 8 * 5121 + 58 + 2 * (160 * 72 + 5121)},
    };
    for (auto& c : cases) {
        int size = -1, taps, rows;
        EXPECT_EQ(zolsResamplePolyphaseFixedGetSize_32f(c.in, c.out, c.len, &size, &taps, &rows), zolOk);
        EXPECT_EQ(size, c.wide);
        // With hintAccurate a 16-bit plan is as large as the float plan; only the fast one has a
        // size of its own.
        EXPECT_EQ(zolsResamplePolyphaseFixedGetSize_16s(c.in, c.out, c.len, &size, &taps, &rows, hintAccurate), zolOk);
        EXPECT_EQ(size, c.wide);
        EXPECT_EQ(zolsResamplePolyphaseFixedGetSize_16s(c.in, c.out, c.len, &size, &taps, &rows, hintFast), zolOk);
        EXPECT_EQ(size, c.narrow);
    }
}

TEST(ResampleFixed, RefusedCallsWriteNothing) {
    // Zero and negative values are bad lengths. Values that are valid alone but lead to sizes
    // beyond an int are bad arguments, as are a roll-off or alpha out of range or NaN.
    struct { int in, out, len; float rollOff, alpha; ZolResult want; } plans[] = {
        {0, 1, 8, 1, 9, zolErrBadLength},          {1, 0, 8, 1, 9, zolErrBadLength},
        {0, 0, 8, 1, 9, zolErrBadLength},          {1, INT_MIN, 8, 1, 9, zolErrBadLength},
        {1, 1, 0, 1, 9, zolErrBadLength},          {INT_MAX - 1, INT_MAX, INT_MAX, 1, 9, zolErrBadArgument},
        {1, 1, INT_MAX, 1, 9, zolErrBadArgument},  {1, INT_MAX, 1, 1, 9, zolErrBadArgument},
        {2, 1, 8, 0, 9, zolErrBadArgument},        {2, 1, 8, 1.01f, 9, zolErrBadArgument},
        {2, 1, 8, NAN, 9, zolErrBadArgument},      {2, 1, 8, 1, 0.9f, zolErrBadArgument},
        {2, 1, 8, 1, NAN, zolErrBadArgument},      {2, 1, 8, 1, 714, zolErrBadArgument},
    };
    Fenced<uint8_t> memory(1000), before(1000);
    before.copyFrom(memory);
    auto plan = reinterpret_cast<ResamplePolyphaseFixedPlan_32f*>(memory.data());
    auto shortPlan = reinterpret_cast<ResamplePolyphaseFixedPlan_16s*>(memory.data());
    for (auto& p : plans) {
        int size = -1, taps = -1, rows = -1;
        // The entries with in == 2 are wrong only in roll-off or alpha, which GetSize never sees,
        // so it must accept them while Init refuses.
        const ZolResult want = p.in == 2 ? zolOk : p.want;
        EXPECT_EQ(zolsResamplePolyphaseFixedGetSize_32f(p.in, p.out, p.len, &size, &taps, &rows), want);
        EXPECT_EQ(size == -1 && taps == -1 && rows == -1, want != zolOk);
        EXPECT_EQ(zolsResamplePolyphaseFixedInit_32f(p.in, p.out, p.len, p.rollOff, p.alpha, plan, hintNone), p.want);
        EXPECT_EQ(zolsResamplePolyphaseFixedInit_16s(p.in, p.out, p.len, p.rollOff, p.alpha, shortPlan, hintNone),
                  p.want);
    }
    // The rate is wrong too, so this also fixes the order: null pointers are reported first.
    EXPECT_EQ(zolsResamplePolyphaseFixedInit_32f(0, 1, 8, 1, 9, nullptr, hintNone), zolErrNullPointer);
    EXPECT_TRUE(memory == before);

    ASSERT_EQ(zolsResamplePolyphaseFixedInit_32f(1, 2, 4, 1, 9, plan, hintNone), zolOk);
    float src[8] = {}, dst = 5;
    int count = -1;
    // None of these times fits an int: NaN, infinity, 2^31, which is one above INT_MAX, and a
    // value below INT_MIN.
    for (double time : {double(NAN), double(INFINITY), 0x1p31, -0x1.1p31})
        EXPECT_EQ(zolsResamplePolyphaseFixed_32f(src, 1, &dst, 1, &time, &count, plan), zolErrBadLength);
    double time = 0;
    EXPECT_EQ(zolsResamplePolyphaseFixed_32f(src, 0, &dst, 1, &time, &count, plan), zolErrBadLength);
    // At 1 to 2, 2^30 samples would give 2^31 outputs, one more than the count can hold.
    EXPECT_EQ(zolsResamplePolyphaseFixed_32f(src, 1 << 30, &dst, 1, &time, &count, plan), zolErrBadLength);
    EXPECT_EQ(zolsResamplePolyphaseFixed_32f(src, 0, &dst, 1, nullptr, &count, plan), zolErrNullPointer);
    EXPECT_TRUE(dst == 5 && count == -1 && time == 0);
}

// Tables of every row step: as in the plan, packed, wider, cut short.
TEST(ResampleFixed, FiltersComeOutAndGoIn) {
    const int in = 2, out = 3, half = 4, taps = 2 * half;
    const std::vector<double> h = halfFilter(in, out, half, 0.9f, 9);
    Planned<float> planned(in, out, taps, 0.9f, 9, hintNone);
    Planned<int16_t> shortTaps(in, out, taps, 0.9f, 9, hintNone), accurate(in, out, taps, 0.9f, 9, hintAccurate);
    // The tap expected at place t of a row. Row 0 lies on a sample and starts `half` samples
    // before it; the other rows lie behind the sample and start one later. Row 0, t = 0 gives
    // h[12], the last tap; row 1, t = 0 gives |3 * -3 - 1| = 10.
    auto tap = [&](int row, int t) { return h[size_t(std::abs(out * (t + (row > 0) - half) - row))]; };
    for (int step : {taps + 4, taps + 8, taps, taps + 1, 20, 5})
        for (int rows = 1; rows <= out; ++rows) {
            // The one place more is for row 0, which has nine taps where the others have eight.
            Fenced<float> table(size_t(step * rows + 1));
            Fenced<int16_t> shorts(size_t(step * rows + 1)), untouched(shorts.length());
            untouched.copyFrom(shorts);
            ASSERT_EQ(zolsResamplePolyphaseGetFixedFilter_32f(table, step, rows, planned.plan()), zolOk);
            ASSERT_EQ(zolsResamplePolyphaseGetFixedFilter_16s(shorts, step, rows, shortTaps.plan()), zolOk);
            for (int row = 0; row < rows; ++row)
                for (int t = 0; t < std::min(taps, step) + (row == 0); ++t) {
                    const size_t at = size_t(row * step + t);
                    // Row 0 pushes the later rows one place on: packed with step 8, row 1 starts
                    // at 9. Only at the plan's own step, taps + 4 for floats and taps + 8 for
                    // shorts, do rows start at a multiple of the step.
                    ASSERT_NEAR(table[at + (row && step != taps + 4)], tap(row, t), 1e-7)
                        << step << " " << row << " " << t;
                    ASSERT_EQ(shorts[at + (row && step != taps + 8)], std::round(16384 * tap(row, t)));
                }
            for (int row = 0; row < rows && step > taps + 8; ++row) {
                // A later row has its taps at places 1 to 8 of its step, so four more end at 12
                // and place 13 must be as before.
                const size_t behind = size_t(row * step + taps + 5);
                ASSERT_EQ(shorts[behind], untouched[behind]) << "no more than four places behind the taps";
            }
            // Other taps change these rows alone, and the old ones bring the plan back.
            Fenced<uint8_t> before(planned.length());
            before.copyFrom(planned);
            Fenced<float> others(table.length()), all(size_t((taps + 4) * out + 1)), now(all.length());
            // Both tables start alike, so a place that the getter leaves alone cannot make them
            // differ below.
            now.copyFrom(all);
            ASSERT_EQ(zolsResamplePolyphaseGetFixedFilter_32f(all, taps + 4, out, planned.plan()), zolOk);
            ASSERT_EQ(zolsResamplePolyphaseSetFixedFilter_32f(others, step, rows, planned.plan()), zolOk);
            ASSERT_EQ(zolsResamplePolyphaseGetFixedFilter_32f(now, taps + 4, out, planned.plan()), zolOk);
            EXPECT_EQ(now[0], others[0]);
            // Rows from `rows` on were not set and must read as before.
            for (size_t i = size_t((taps + 4) * rows); i < all.length(); ++i)
                EXPECT_EQ(now[i], all[i]) << step << " " << i;
            ASSERT_EQ(zolsResamplePolyphaseSetFixedFilter_32f(table, step, rows, planned.plan()), zolOk);
            // Compares the plan byte for byte, so taps must survive the way out and back without
            // loss.
            EXPECT_TRUE(planned == before);
        }
    float x = 0;
    int16_t y = 0;
    EXPECT_EQ(zolsResamplePolyphaseGetFixedFilter_32f(&x, 1, out + 1, planned.plan()), zolErrBadLength);
    EXPECT_EQ(zolsResamplePolyphaseSetFixedFilter_32f(&x, 0, 1, planned.plan()), zolErrBadLength);
    EXPECT_EQ(zolsResamplePolyphaseSetFixedFilter_32f(nullptr, 0, 1, planned.plan()), zolErrNullPointer);
    // An accurate plan refuses both 16-bit filter calls, although its type is the same as that of
    // shortTaps.
    EXPECT_EQ(zolsResamplePolyphaseGetFixedFilter_16s(&y, 1, 1, accurate.plan()), zolErrWrongObject);
    EXPECT_EQ(zolsResamplePolyphaseSetFixedFilter_16s(&y, 1, 1, accurate.plan()), zolErrWrongObject);
}

// With taps of its own a plan is a plain dot product: exact, halves away from zero, saturated.
TEST(ResampleFixed, IntegersAreExactRoundedAndSaturated) {
    Planned<int16_t> planned(1, 1, 8, 1, 1, hintNone);
    int16_t taps[9], src[9], dst;
    // Sets the nine taps of the single row, then computes one output with src[4] under the middle
    // tap.
    auto output = [&](float norm) {
        double time = 0;
        int count;
        EXPECT_EQ(zolsResamplePolyphaseSetFixedFilter_16s(taps, 8, 1, planned.plan()), zolOk);
        EXPECT_EQ(zolsResamplePolyphaseFixed_16s(src + 4, 1, &dst, norm, &time, &count, planned.plan()), zolOk);
        return int(dst);
    };
    std::fill_n(src, 9, INT16_MIN);
    for (int n : {2, 9}) {  // the first sums that need more than 32 bits, and the largest
        std::fill_n(taps, n, INT16_MIN), std::fill(taps + n, taps + 9, int16_t(0));
        // Each product is 2^30. The taps count in 1/16384 and the norm divides by 2^14 again, so n
        // products give n * 2^30 / 2^28 = 4n, that is 8 and 36.
        EXPECT_EQ(output(0x1p-14f), n * 4);
    }
    // The taps of the last round are still set: 9 * 2^30 / 2^14 = 589824, far beyond 16 bits on
    // either side.
    EXPECT_EQ(output(1), 32767);
    EXPECT_EQ(output(-1), -32768);
    // 8192 is one half, so odd samples land exactly between two integers: 5 gives 2.5 and must
    // become 3, and -5 must become -3.
    std::fill_n(taps, 9, int16_t(0)), taps[4] = 8192;
    for (int mode : {FE_TONEAREST, FE_UPWARD, FE_DOWNWARD, FE_TOWARDZERO})
        for (int x : {5, -5, 6, 1, -1}) {
            src[4] = int16_t(x);
            fesetround(mode);
            const int y = output(1);
            // Back to the default before the check, so that only the library runs under the other
            // modes.
            fesetround(FE_TONEAREST);
            EXPECT_EQ(y, std::round(x / 2.0)) << mode;
        }
}

}  // namespace
