// One level of a wavelet transform against the sums that define it, in memory of the size that it asks for.
#include <gtest/gtest.h>

#include <climits>
#include <cmath>
#include <random>
#include <string>
#include <vector>

#include "core/float_mode.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/wavelet.h"

namespace {

// The functions of one type of samples, without the transform.
using GetSize = ZolResult (*)(DataType, int, int, int, int, int*);
// Tests one level of a wavelet transform, with analysis and synthesis each run over a whole stream
// and again over random pieces of it. Family gathers the functions of one sample type so that the
// same templates serve all of them, and Built owns a state made from two filters. wholeAndInPieces
// drives the runs and checks the delay lines, which have to carry everything that one call hands
// to the next. The outputs are then compared with plain sums over the taps. Later tests cover
// rounding, reconstruction, sizes and refusals.
template <class State, class D> struct Family {
    DataType type;
    GetSize getSize;
    ZolResult (*init)(State*, const float*, int, int, const float*, int, int);
    ZolResult (*getDelays)(const State*, float*, float*);
    ZolResult (*setDelays)(State*, const float*, const float*);
};
// Joins way and types into the names of the functions, so a family can't mix functions of
// different directions or types by mistake.
#define FAMILY(way, types, D, type) \
    Family<WT##way##State_##types, D>{type, zolsWT##way##GetSize, zolsWT##way##Init_##types, \
                                      zolsWT##way##GetDlyLine_##types, zolsWT##way##SetDlyLine_##types}

struct Filter {
    std::vector<float> taps;
    // Extra delay of the filter in samples. Analysis uses its sign, while synthesis takes the
    // absolute value.
    int offset;
    int count() const { return int(taps.size()); }
};

// All tests draw from this one generator, so the numbers that a test gets depend on what ran
// before it.
std::mt19937 source{1};
// From 0 to n - 1; n must not be 0.
size_t below(size_t n) { return source() % n; }
std::vector<float> numbers(size_t n, double most = 0.5) {
    std::vector<float> x(n);
    // The generator's 32 bits divided by 2^31 give 0 to 2, and less 1 then -1 to 1, scaled by
    // most.
    for (float& v : x) v = float(most * (double(source()) / 0x1p31 - 1));
    return x;
}
std::vector<std::pair<Filter, Filter>> filters() {
    std::vector<std::pair<Filter, Filter>> all;
    for (int taps : {1, 2, 3, 4, 5, 9, 24})
        for (int offset : {-1, 0, 1, 2, 7, 300})
            all.push_back({{numbers(size_t(taps)), offset}, {numbers(1 + below(12)), int(below(9)) - 1}});
    // 700 taps reach back over more than the longest piece, which is 300 outputs or 600 samples,
    // so one call can't refill the delay line.
    all.push_back({{numbers(700), 3}, {numbers(1), 0}});
    return all;
}

// A state in memory of its own, at an odd address.
template <class State, class D> struct Built {
    const Family<State, D> family;
    Fenced<uint8_t> memory;
    // Members are initialized in the order of their declaration, so memory has to stand before
    // state.
    State* state = reinterpret_cast<State*>(memory.data());

    // Static, because the constructor calls it to size memory before the object is complete.
    static size_t bytes(const Family<State, D>& family, const Filter& low, const Filter& high) {
        int size = 0;
        EXPECT_EQ(family.getSize(family.type, low.count(), low.offset, high.count(), high.offset, &size), zolOk);
        return size_t(size);
    }
    Built(const Family<State, D>& f, const Filter& low, const Filter& high)
        : family(f), memory(bytes(f, low, high), 1) {
        EXPECT_EQ(f.init(state, low.taps.data(), low.count(), low.offset, high.taps.data(), high.count(), high.offset),
                  zolOk);
    }
};

// Delay lines are the last samples of each channel: `sample` gives those of a channel so many samples ago.
template <class State, class D, class Sample>
void checkDelays(const Built<State, D>& built, const size_t (&delays)[2], Sample sample) {
    Fenced<float> lines[2] = {Fenced<float>(delays[0], 1), Fenced<float>(delays[1])};
    ASSERT_EQ(built.family.getDelays(built.state, lines[0], lines[1]), zolOk);
    for (int c = 0; c < 2; ++c)
        for (size_t i = 0; i < delays[c]; ++i)
            ASSERT_EQ(lines[c].get(delays[c] - 1 - i), sample(c, i)) << "channel " << c << ", " << i << " ago";
}

// Outputs per channel in analysis and inputs per channel in synthesis, with twice as many samples
// on the other side. It's far more than the longest delay line, 702 samples, so the streams run
// well past their start.
constexpr size_t steps = 1100;

// A transform at once, and again in pieces of any size, where another state now and then goes on from the delay lines
// of the one before: run(pieces, from, n, state).
template <class State, class D, class Run, class Sample>
void wholeAndInPieces(const Family<State, D>& family, const Filter& low, const Filter& high, const size_t (&delays)[2],
                      Run run, Sample sample) {
    // All three states have the same filters, as delay lines only fit a state with lines of equal
    // length.
    Built<State, D> whole(family, low, high), one(family, low, high), other(family, low, high);
    // A new state starts from silence.
    checkDelays(whole, delays, [](int, size_t) { return 0.f; });
    ASSERT_EQ(run(false, 0, steps, whole.state), zolOk);
    checkDelays(whole, delays, sample);
    auto *now = &one, *next = &other;
    for (size_t from = 0, n; from < steps; from += n) {
        // Two pieces of three have 1 to 9 steps and the others up to 300, so both the short and
        // the long paths of a transform meet many different starts.
        n = std::min(steps - from, 1 + below(below(3) ? 9 : 300));
        ASSERT_EQ(run(true, from, n, now->state), zolOk);
        // About one piece in four ends with a move to the other state.
        if (below(4)) continue;
        Fenced<float> lines[2] = {Fenced<float>(delays[0]), Fenced<float>(delays[1], 1)};
        ASSERT_EQ(family.getDelays(now->state, lines[0], lines[1]), zolOk);
        // next may still hold lines from an earlier turn. Setting both replaces them, and any
        // other history in a state would show up as a difference.
        ASSERT_EQ(family.setDelays(next->state, lines[0], lines[1]), zolOk);
        std::swap(now, next);
    }
    checkDelays(*now, delays, sample);
}

std::string named(const Filter& low, const Filter& high) {
    auto text = [](const Filter& f) { return std::to_string(f.count()) + " taps, offset " + std::to_string(f.offset); };
    return text(low) + "; " + text(high);
}

template <class State, class D>
void analysis(const Family<State, D>& family, ZolResult (*transform)(const D*, float*, float*, int, State*)) {
    for (auto& [low, high] : filters()) {
        SCOPED_TRACE(named(low, high));
        Fenced<D> x(2 * steps, 1);
        // The first index is 0 for the whole run and 1 for the pieces, the second is the channel.
        Fenced<float> y[2][2] = {{Fenced<float>(steps, 1), Fenced<float>(steps)},
                                 {Fenced<float>(steps), Fenced<float>(steps, 3)}};
        // After the last output the next one reaches back count + offset - 1 samples: 3 for four
        // taps at offset 0. One tap at offset -1 would give -1, so the length stops at 0.
        auto line = [](const Filter& f) { return size_t(std::max(0, f.count() + f.offset - 1)); };
        wholeAndInPieces(family, low, high, {line(low), line(high)},
            [&](bool pieces, size_t from, size_t n, State* state) {
                auto& [yLow, yHigh] = y[pieces];
                return transform(x.data() + 2 * from, yLow.data() + from, yHigh.data() + from, int(n), state);
            },
            [&](int, size_t ago) { return ago < 2 * steps ? float(x.get(2 * steps - 1 - ago)) : 0.f; });
        // Equality is exact, so rounding must not depend on where a piece begins.
        EXPECT_TRUE(y[0][0] == y[1][0] && y[0][1] == y[1][1]) << "however the stream is cut";

        for (int c = 0; c < 2; ++c) {
            const Filter& f = c ? high : low;
            for (ptrdiff_t m = 0; m < ptrdiff_t(steps); ++m) {
                long double sum = 0, size = 0;
                for (ptrdiff_t k = 0; k < f.count(); ++k)
                    if (ptrdiff_t at = 2 * m - f.offset - k; at >= 0) {
                        long double product = (long double)(f.taps[size_t(k)]) * x.get(size_t(at));
                        sum += product, size += std::abs(product);
                    }
                // The tolerance follows the sum of the products' sizes, as the sum itself may
                // cancel to almost nothing.
                ASSERT_NEAR(y[0][c].get(size_t(m)), sum, size * 1e-6L) << "channel " << c << ", output " << m;
            }
        }
    }
}

TEST(Wavelet, AnalysisIsAFilterAndEverySecondOutput) {
    const NoFloatExceptions expected;
    analysis(FAMILY(Fwd, 32f, float, dt32f), zolsWTFwd_32f);
    analysis(FAMILY(Fwd, 8u32f, uint8_t, dt8u), zolsWTFwd_8u32f);
    analysis(FAMILY(Fwd, 16u32f, uint16_t, dt16u), zolsWTFwd_16u32f);
    analysis(FAMILY(Fwd, 16s32f, int16_t, dt16s), zolsWTFwd_16s32f);
}

// `most`: the size of the signals, so that some samples leave the range of D.
template <class State, class D>
void synthesis(const Family<State, D>& family, ZolResult (*transform)(const float*, const float*, int, D*, State*),
               double most) {
    for (auto& [low, high] : filters()) {
        SCOPED_TRACE(named(low, high));
        Fenced<float> x[2] = {Fenced<float>(steps, 1), Fenced<float>(steps)};
        for (auto& signal : x)
            for (size_t i = 0; i < steps; ++i) signal.set(i, numbers(1, most)[0]);
        Fenced<D> y[2] = {Fenced<D>(2 * steps, 1), Fenced<D>(2 * steps)};
        // Only every second place holds a number, so half the reach is enough: four taps at offset
        // 0 need (4 - 1) / 2 = 1 number of the channel.
        auto line = [](const Filter& f) { return size_t(f.count() + std::abs(f.offset) - 1) / 2; };
        wholeAndInPieces(family, low, high, {line(low), line(high)},
            [&](bool pieces, size_t from, size_t n, State* state) {
                // Each step takes one number from each channel and gives two samples, hence 2 *
                // from in the output.
                return transform(x[0].data() + from, x[1].data() + from, int(n), y[pieces].data() + 2 * from, state);
            },
            [&](int c, size_t ago) { return ago < steps ? x[c].get(steps - 1 - ago) : 0.f; });
        EXPECT_TRUE(y[0] == y[1]) << "however the stream is cut";

        for (ptrdiff_t i = 0; i < ptrdiff_t(2 * steps); ++i) {
            long double sum = 0, size = 0;
            for (int c = 0; c < 2; ++c) {
                const Filter& f = c ? high : low;
                for (ptrdiff_t k = 0; k < f.count(); ++k)
                    if (ptrdiff_t at = i - std::abs(f.offset) - k; at >= 0 && at % 2 == 0) {
                        long double product = (long double)(f.taps[size_t(k)]) * x[c].get(size_t(at / 2));
                        sum += product, size += std::abs(product);
                    }
            }
            long double error = size * 1e-6L;
            if constexpr (!std::is_same_v<D, float>) {
                using Limits = std::numeric_limits<D>;
                // Integer outputs saturate, so the exact sum is clamped before the comparison, and
                // rounding to a whole number may add up to one half of error.
                sum = std::clamp<long double>(sum, Limits::min(), Limits::max()), error += 0.5L;
            }
            ASSERT_NEAR(y[0].get(size_t(i)), sum, error) << "output " << i;
        }
    }
}

TEST(Wavelet, SynthesisFiltersBothChannelsWithZerosBetweenTheirNumbers) {
    const NoFloatExceptions expected;
    synthesis(FAMILY(Inv, 32f, float, dt32f), zolsWTInv_32f, 1);
    // With taps of up to 0.5, signals of up to 1000 send part of the sums below 0 and above 255.
    synthesis(FAMILY(Inv, 32f8u, uint8_t, dt8u), zolsWTInv_32f8u, 1000);
    synthesis(FAMILY(Inv, 32f16u, uint16_t, dt16u), zolsWTInv_32f16u, 200000);
    synthesis(FAMILY(Inv, 32f16s, int16_t, dt16s), zolsWTInv_32f16s, 100000);
}

TEST(Wavelet, SynthesisRoundsTiesToEvenInEveryMode) {
    const float one = 1, none = 0, x[] = {0.5f, 1.5f, 2.5f, -0.5f, 255.5f, NAN, -INFINITY, INFINITY}, zeros[8] = {};
    // One low tap of 1 and a high tap of 0 copy each number to an even output and leave 0 at the
    // odd ones, so only the conversion is tested.
    Built built(FAMILY(Inv, 32f8u, uint8_t, dt8u), {{one}, 0}, {{none}, 0});
    // The ties 0.5 and 2.5 go to the even 0 and 2, and 1.5 goes up to 2. 255.5 would round to 256
    // and saturates, and NaN becomes 0.
    const uint8_t want[] = {0, 2, 2, 0, 255, 0, 0, 255};
    // The four settings of the rounding bits in MXCSR: to nearest, down, up and toward zero.
    for (uint32_t rounding : {0, 0x2000, 0x4000, 0x6000}) {
        uint8_t y[16];
        FloatMode mode(FloatMode::masks | rounding);
        ASSERT_EQ(zolsWTInv_32f8u(x, zeros, 8, y, built.state), zolOk);
        // The transform has to round its own way and still leave the caller's rounding mode in
        // place.
        EXPECT_EQ(_mm_getcsr() & FloatMode::rounding, rounding);
        for (int i = 0; i < 8; ++i) EXPECT_TRUE(y[2 * i] == want[i] && y[2 * i + 1] == 0) << rounding << " " << i;
    }
}

// Filters that fit together give the signal back, a few samples later.
TEST(Wavelet, SynthesisUndoesAnalysis) {
    // In both banks the sums of the low taps there and back multiply to 2: sqrt(2) twice in the
    // first, 1 and 2 in the second. That makes up for the zeros which synthesis puts between the
    // numbers.
    const double r = std::sqrt(3.), q = 4 * std::sqrt(2.);
    struct Bank { const char* name; std::vector<double> low, high, lowBack, highBack; int delay; } banks[] = {
        {"orthogonal, four taps", {(1 + r) / q, (3 + r) / q, (3 - r) / q, (1 - r) / q},
         {(1 - r) / q, (r - 3) / q, (3 + r) / q, (-1 - r) / q}, {(1 - r) / q, (3 - r) / q, (3 + r) / q, (1 + r) / q},
         {(-1 - r) / q, (3 + r) / q, (r - 3) / q, (1 - r) / q}, 3},
        {"five and three taps", {-0.125, 0.25, 0.75, 0.25, -0.125}, {-0.5, 1, -0.5}, {0.5, 1, 0.5},
         {-0.125, -0.25, 0.75, -0.25, -0.125}, 3},
    };
    for (auto& bank : banks) {
        auto filter = [](const std::vector<double>& taps, int offset) {
            return Filter{std::vector<float>(taps.begin(), taps.end()), offset};
        };
        Built there(FAMILY(Fwd, 32f, float, dt32f), filter(bank.low, 0), filter(bank.high, 0));
        Built back(FAMILY(Inv, 32f, float, dt32f), filter(bank.lowBack, 0), filter(bank.highBack, 0));
        std::vector<float> x = numbers(2000, 1), low(1000), high(1000), y(2000);
        ASSERT_EQ(zolsWTFwd_32f(x.data(), low.data(), high.data(), 1000, there.state), zolOk);
        ASSERT_EQ(zolsWTInv_32f(low.data(), high.data(), 1000, y.data(), back.state), zolOk);
        // The first outputs stem from the zeros in the new delay lines and have no sample of x to
        // match, so the comparison starts after the delay.
        for (size_t i = size_t(bank.delay); i < 2000; ++i)
            ASSERT_NEAR(y[i], x[i - size_t(bank.delay)], 1e-6) << bank.name << " " << i;
    }
}

TEST(Wavelet, SizesArePartOfTheInterface) {
    // A size of -1 means that the call left the variable alone, as it starts with that value. Bad
    // lengths and offsets still store a size, while bad types and overflows don't. A bad length is
    // reported ahead of a bad offset and of an overflow. The largest size here, 2147483584, is the
    // last multiple of 64 that an int can hold, and one more tap is refused.
    struct { GetSize get; DataType type; int taps[2], offsets[2]; ZolResult result; int size; } cases[] = {
        {zolsWTFwdGetSize, dt32f, {4, 4}, {0, 0}, zolOk, 576},
        {zolsWTFwdGetSize, dt8u, {4, 4}, {0, -1}, zolOk, 4672},
        {zolsWTFwdGetSize, dt16s, {5, 9}, {1, 7}, zolOk, 4992},
        {zolsWTInvGetSize, dt32f, {4, 4}, {0, 0}, zolOk, 704},
        {zolsWTInvGetSize, dt16u, {1, 9}, {-1, 5}, zolOk, 4928},
        {zolsWTFwdGetSize, dt32f, {0, 4}, {-2, 0}, zolErrBadLength, 64},
        {zolsWTInvGetSize, dt16s, {4, 0}, {0, 0}, zolErrBadLength, 4160},
        {zolsWTInvGetSize, dt32f, {4, 4}, {0, -2}, zolErrBadWaveletOffset, 64},
        {zolsWTFwdGetSize, dt16u, {4, 4}, {-2, 0}, zolErrBadWaveletOffset, 4160},
        {zolsWTFwdGetSize, dt32fc, {0, 4}, {0, 0}, zolErrBadDataType, -1},
        {zolsWTInvGetSize, dt32s, {4, 4}, {0, 0}, zolErrBadDataType, -1},
        {zolsWTFwdGetSize, dt32f, {89478464, 1}, {0, 0}, zolOk, 2147483584},
        {zolsWTFwdGetSize, dt32f, {89478465, 1}, {0, 0}, zolErrSizeOverflow, -1},
        {zolsWTFwdGetSize, dt32f, {INT_MAX, 4}, {0, 0}, zolErrSizeOverflow, -1},
        {zolsWTInvGetSize, dt32f, {4, 4}, {0, INT_MAX}, zolErrSizeOverflow, -1},
        {zolsWTFwdGetSize, dt32f, {INT_MAX, 0}, {0, 0}, zolErrBadLength, 64},
    };
    for (auto& c : cases) {
        int size = -1;
        EXPECT_EQ(c.get(c.type, c.taps[0], c.offsets[0], c.taps[1], c.offsets[1], &size), c.result) << &c - cases;
        EXPECT_EQ(size, c.size) << &c - cases;
        // A null pointer is reported ahead of every other fault in the table.
        EXPECT_EQ(c.get(c.type, c.taps[0], c.offsets[0], c.taps[1], c.offsets[1], nullptr), zolErrNullPointer);
    }
    for (auto [get, want] : {std::pair(&zolsWTFwdGetSize, 1661568), {zolsWTInvGetSize, 1745408}}) {
        int all = 0, size;  // so that a change at any of these shows
        for (DataType type : {dt32f, dt16s})
            for (int taps = 1; taps < 40; ++taps)
                for (int offset : {-1, 0, 1, 2, 7, 30}) {
                    ASSERT_EQ(get(type, taps, offset, 40 - taps, 3, &size), zolOk);
                    all += size;
                }
        EXPECT_EQ(all, want);
    }
}

TEST(Wavelet, RefusesWhatIsNoStateOfItsOwn) {
    const float taps[] = {1, 2, 3, 4};
    float x[4] = {1, 2, 3, 4}, low[2], high[2];
    Fenced<uint8_t> memory(5000), before(5000);
    before.copyFrom(memory);
    auto* state = reinterpret_cast<WTFwdState_32f*>(memory.data());
    // Null taps and sizes that overflow are refused before anything is written, which the
    // comparison with the copy shows.
    EXPECT_EQ(zolsWTFwdInit_32f(state, taps, 4, 0, nullptr, 0, 0), zolErrNullPointer);
    EXPECT_EQ(zolsWTFwdInit_32f(state, taps, INT_MAX, 0, taps, 4, 0), zolErrSizeOverflow);
    EXPECT_TRUE(memory == before);

    // A refused Init leaves the type in the first word, but nothing that could be followed.
    EXPECT_EQ(zolsWTFwdInit_32f(state, taps, 0, 0, taps, 4, -2), zolErrBadLength);
    EXPECT_EQ(zolsWTFwd_32f(x, low, high, 2, state), zolErrWrongObject);
    EXPECT_EQ(zolsWTFwdInit_32f(state, taps, 4, 0, taps, 4, -2), zolErrBadWaveletOffset);
    // The type is there although Init failed, so it alone can't be what marks a state as usable.
    EXPECT_EQ(memory.get(0), 45);
    // The state is checked before the null pointers for the lines.
    EXPECT_EQ(zolsWTFwdGetDlyLine_32f(state, nullptr, nullptr), zolErrWrongObject);

    // The memory of a refused state can be used again for a good one.
    ASSERT_EQ(zolsWTFwdInit_32f(state, taps, 4, 0, taps, 4, 0), zolOk);
    // Null pointers come before the length, and the length of 0 is reported only when all of them
    // are there.
    EXPECT_EQ(zolsWTFwd_32f(x, low, nullptr, 0, state), zolErrNullPointer);
    EXPECT_EQ(zolsWTFwd_32f(x, low, high, 0, state), zolErrBadLength);
    EXPECT_EQ(zolsWTFwdSetDlyLine_32f(state, x, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsWTFwdSetDlyLine_32f(nullptr, x, x), zolErrNullPointer);
    const uint8_t bytes[4] = {};
    // The length is 0 here too, but the wrong kind of state is reported first.
    EXPECT_EQ(zolsWTFwd_8u32f(bytes, low, high, 0, reinterpret_cast<WTFwdState_8u32f*>(state)), zolErrWrongObject);
    EXPECT_EQ(zolsWTInv_32f(x, x, 1, low, reinterpret_cast<WTInvState_32f*>(state)), zolErrWrongObject);
    ASSERT_EQ(zolsWTFwd_32f(x, low, high, 2, state), zolOk);
    // The lines still hold zeros, so low[0] is just 1 * 1. low[1] is 1 * 3 + 2 * 2 + 3 * 1 = 10,
    // with the fourth tap on a zero from before the start.
    EXPECT_TRUE(low[0] == 1 && low[1] == 3 + 2 * 2 + 3) << "refused calls left the delay lines alone";
}

}  // namespace
