// Filters between two rates against their definition, in memory of the size that they ask for.
#include <gtest/gtest.h>

#include <cfenv>
#include <cmath>
#include <vector>

#include "support/exact.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/fir.h"

namespace {

// Checks filters that turn each group of "down" samples into "up" outputs. One template runs all
// combinations of tap and sample types through a table of functions and compares them with the
// defining sum; it then repeats the stream over its own history, in place and in pieces, where the
// bits must stay the same. The delay line links the calls: what one call writes as its next
// history, the following call reads as its past. The remaining tests pin down sizes, the order of
// refusals and the reach of an infinite sample.
struct Rates { int taps, up, upPhase, down, downPhase; };

template <class Tap, class T, class Plan> struct Filter {
    ZolResult (*size)(int taps, int up, int down, int* plan, int* buffer);
    ZolResult (*init)(const Tap*, int, int, int, int, int, uint8_t*);
    ZolResult (*run)(const T*, T*, int, const Plan*, const T*, T*, uint8_t*);
};
// Fixes the data type at compile time, so that the general size function gets the same signature
// as the one for real taps on complex samples.
template <DataType type> ZolResult sizeFor(int taps, int up, int down, int* plan, int* buffer) {
    return zolsFIRMRGetSize(taps, up, down, type, plan, buffer);
}
const Filter<float, float, FIRMRPlan_32f> f32{sizeFor<dt32f>, zolsFIRMRInit_32f, zolsFIRMR_32f};
const Filter<double, double, FIRMRPlan_64f> f64{sizeFor<dt64f>, zolsFIRMRInit_64f, zolsFIRMR_64f};
const Filter<Cplx32f, Cplx32f, FIRMRPlan_32fc> c32{sizeFor<dt32fc>, zolsFIRMRInit_32fc, zolsFIRMR_32fc};
const Filter<Cplx64f, Cplx64f, FIRMRPlan_64fc> c64{sizeFor<dt64fc>, zolsFIRMRInit_64fc, zolsFIRMR_64fc};
const Filter<float, Cplx32f, FIRMRPlan32f_32fc> mixed{zolsFIRMRGetSize32f_32fc, zolsFIRMRInit32f_32fc,
                                                      zolsFIRMR32f_32fc};
// Integer samples have no plan of their own: they run on the float plan, with float taps.
const Filter<float, int16_t, FIRMRPlan_32f> s16{sizeFor<dt32f>, zolsFIRMRInit_32f, zolsFIRMR_16s};
const Filter<Cplx32f, Cplx16s, FIRMRPlan_32fc> c16{sizeFor<dt32fc>, zolsFIRMRInit_32fc, zolsFIRMR_16sc};

template <class Tap, class T, class Plan> void check(const Filter<Tap, T, Plan>& f, Rates r, size_t iterations) {
    SCOPED_TRACE(testing::Message() << typeid(Tap).name() << " " << typeid(T).name() << ", " << r.taps << " taps, "
                                    << r.up << ":" << r.down << ", " << iterations << " iterations");
    constexpr bool integers = std::is_integral_v<Part<T>>;
    const size_t up = size_t(r.up), down = size_t(r.down), n = iterations * down, outputs = iterations * up;
    // Taps over up, rounded up, since only each up-th tap meets a sample: 10 taps at up = 3 need 4
    // past samples.
    const size_t history = (size_t(r.taps) + up - 1) / up;
    Fenced<Tap> h(size_t(r.taps), 1);
    // other serves in turn as output, as history and as input, so it has to hold the longest of
    // them.
    Fenced<T> x(n, 1), past(history, 1), y(outputs, 1), next(history, 1), other(std::max({n, outputs, history}), 1);
    h.randomize(2), past.randomize(3);

    int planBytes, bufferBytes;
    ASSERT_EQ(f.size(r.taps, r.up, r.down, &planBytes, &bufferBytes), zolOk);
    Fenced<uint8_t> memory(size_t(planBytes), 1), buffer(size_t(bufferBytes), 1), built(size_t(planBytes), 1);
    ASSERT_EQ(f.init(h, r.taps, r.up, r.upPhase, r.down, r.downPhase, memory), zolOk);
    built.copyFrom(memory);
    auto run = [&](const T* from, T* to, size_t count, const T* before, T* after) {
        auto plan = reinterpret_cast<const Plan*>(memory.data());
        // As a float, four such bytes are about 3.4e38, so a leftover that slips into a sum spoils
        // the result or raises the overflow flag tested below.
        std::memset(buffer.data(), 0x7F, buffer.length());  // large numbers, which belong to no sum
        std::feclearexcept(FE_ALL_EXCEPT);
        ASSERT_EQ(f.run(from, to, int(count), plan, before, after, buffer), zolOk);
        ASSERT_FALSE(std::fetestexcept(FE_INVALID | FE_OVERFLOW));
    };
    for (bool withPast : {true, false}) {
        SCOPED_TRACE(withPast ? "with history" : "without history");
        // Sample i of the endless stream: below 0 it comes from the history, whose last entry is
        // sample -1, or is zero if there is none.
        auto at = [&](ptrdiff_t i) {
            if (i >= 0) return exact(x.get(size_t(i)));
            return withPast ? exact(past.get(size_t(i + ptrdiff_t(history)))) : Exact();
        };
        // Filled with other numbers, so that entries the filter fails to write can't pass for
        // right ones.
        next.randomize(4);
        run(x, y, iterations, withPast ? past.data() : nullptr, next);
        for (size_t m = 0; m < outputs; ++m) {
            Exact want;
            // Sample i stands at i * up + upPhase and output m at m * down + downPhase. With 10
            // taps, up 3, down 8 and phases 2 and 5, output 1 has place 8 + 5 - 2 = 11: taps 2, 5
            // and 8 meet samples 3, 2 and 1.
            const ptrdiff_t place = ptrdiff_t(m * down) + r.downPhase - r.upPhase;  // among samples and zeros
            // % keeps the sign of a negative place, hence the second step: at up 3, place -2 gives
            // k = 1 and sample (-2 - 1) / 3 = -1. place - k is a multiple of up, so the division
            // is exact on both sides of zero.
            ptrdiff_t k = ((place % r.up) + r.up) % r.up;
            for (; k < r.taps; k += r.up) want += exact(h.get(size_t(k))) * at((place - k) / r.up);
            if constexpr (integers) {
                auto saturated = [](long double v) { return std::clamp(v, -32768.L, 32767.L); };
                want = {saturated(want.real()), saturated(want.imag())};
            }
            // Rounding moves each part of an integer result by up to 0.5, so a complex one by up
            // to 0.7071; the rest allows for the float sum.
            const double error = double(std::abs(exact(y.get(m)) - want));
            ASSERT_LE(error, integers ? 0.71 + double(history) * 0.01 : roundingOf<T>(history)) << m;
        }
        // At 1:1 the history has as many entries as there are taps, but an output needs only taps
        // - 1 past samples.
        const bool same = r.up * r.down == 1;  // the first sample of the line stands for nothing then
        auto expectHistory = [&](Fenced<T>& line) {
            // Entry i is sample n + i - history. In streams shorter than the history, the first
            // entries still come from the old past.
            for (size_t i = same; i < history; ++i)
                ASSERT_EQ(exact(line.get(i)), at(ptrdiff_t(n + i) - ptrdiff_t(history))) << i;
            if (same && history > 1) {
                ASSERT_EQ(exact(line.get(0)), exact(line.get(1)));
            }
        };
        expectHistory(next);

        auto expectSame = [&](const char* how) {
            for (size_t i = 0; i < outputs; ++i) ASSERT_TRUE(sameBits(other.get(i), y.get(i))) << how << " " << i;
        };
        // Without a past, next is cleared: explicit zeros must give the same bits as the null
        // pointer did.
        auto restart = [&] {
            next.copyFrom(past);
            if (!withPast) std::memset(static_cast<void*>(next.data()), 0, history * sizeof(T));
        };
        if (withPast) {
            // The outputs overwrite the history they depend on, so the filter has to read it
            // before it writes there.
            std::memcpy(static_cast<void*>(other.data()), past.data(), history * sizeof(T));
            run(x, other, iterations, other, nullptr);
            expectSame("over the history");
        }
        std::memcpy(static_cast<void*>(other.data()), x.data(), n * sizeof(T));
        restart();
        // Input and output share their start, as do both histories. At up 3 and down 1 the outputs
        // run ahead of the samples, which must not be overwritten unread.
        run(other, other, iterations, next, next);
        expectSame("in place");
        expectHistory(next);
        restart();
        for (size_t i = 0, part; i < iterations; i += part) {
            // Uneven pieces: i = 0 gives 1 iteration, i = 1 gives 8, i = 9 gives 14.
            part = std::min(iterations - i, 1 + i * 7 % 50);
            run(x.data() + i * down, other.data() + i * up, part, next, next);
        }
        expectSame("cut");
        expectHistory(next);
    }
    EXPECT_TRUE(memory == built) << "filters only read their plan";
}

TEST(FIRMultiRate, IsItsDefinitionHoweverTheStreamIsCut) {
    const NoFloatExceptions expected;
    auto all = [](Rates r, size_t iterations) {
        check(f32, r, iterations), check(f64, r, iterations), check(mixed, r, iterations);
        check(c32, r, iterations), check(c64, r, iterations);
        check(s16, r, iterations), check(c16, r, iterations);
    };
    // Among these are more steps up than taps: at 8:5 with 3 taps, five of every eight outputs
    // meet no tap and must be zero.
    for (Rates r : {Rates{1, 3, 0, 1, 0}, {1, 1, 0, 3, 2}, {10, 3, 0, 8, 0}, {10, 3, 2, 8, 5}, {7, 3, 0, 2, 1},
                    {9, 2, 1, 7, 6}, {32, 4, 3, 1, 0}, {17, 1, 0, 2, 1}, {16, 1, 0, 4, 0}, {40, 5, 4, 3, 0},
                    {3, 8, 7, 5, 2}, {5, 1, 0, 1, 0}, {1, 1, 0, 1, 0}, {2, 2, 0, 2, 1}})
        for (size_t iterations : {1, 2, 7, 150}) all(r, iterations);
    for (Rates r : {Rates{1500, 160, 3, 147, 100}, {300, 147, 146, 160, 159}, {3000, 3, 1, 2, 0}, {400, 1, 0, 3, 1}})
        all(r, 70);
    for (Rates r : {Rates{9, 4999, 4998, 1, 0}, {9000, 5000, 7, 4999, 4998}, {6, 1, 0, 5001, 5000}}) all(r, 4);
    for (size_t iterations : {300, 5000})  // which reach back into every stream
        check(f32, {12, 3, 0, 2, 0}, iterations), check(s16, {12, 2, 0, 3, 0}, iterations);
}

TEST(FIRMultiRate, SizesArePartOfTheInterface) {
    struct { Rates rates; DataType type; int plan, buffer; } cases[] = {
        {{10, 3, 0, 8, 0}, dt32f, 17791, 66751}, {{10, 3, 0, 8, 0}, dt64f, 35071, 66751},
        {{7, 3, 0, 2, 0}, dt32f, 17215, 66047},  {{10, 1, 0, 4, 0}, dt32f, 17407, 66495},
        {{100, 2, 0, 1, 0}, dt64fc, 84159, 68991}, {{10, 3, 0, 8, 0}, 0, 35839, 66751},  // real taps on complex samples
        {{9, 8, 0, 7, 0}, dt32f, 17663, 66623}, {{9, 8, 0, 7, 0}, dt64f, 35007, 66623},  // next to 0.3
    };
    int plan = 7, buffer = 7;
    // Type 0 stands for real taps on complex samples, which have a size function of their own.
    auto ask = [&](int taps, int up, int down, DataType type) {
        return type ? zolsFIRMRGetSize(taps, up, down, type, &plan, &buffer)
                    : zolsFIRMRGetSize32f_32fc(taps, up, down, &plan, &buffer);
    };
    for (auto& c : cases) {
        ASSERT_EQ(ask(c.rates.taps, c.rates.up, c.rates.down, c.type), zolOk);
        EXPECT_TRUE(plan == c.plan && buffer == c.buffer) << plan << " " << buffer;
    }
    int64_t all = 0;  // so that a change at any of these shows
    // 1:1 is left out of the sum, as it has to match the single-rate sizes compared at the end.
    for (int up = 1; up < 12; ++up)
        for (int down = up == 1 ? 2 : 1; down < 12; ++down)
            for (int taps : {1, 2, 9, 16, 30, 100, 999, 5000})
                for (DataType type : std::initializer_list<DataType>{dt32f, dt64f, dt32fc, dt64fc, 0}) {
                    ASSERT_EQ(ask(taps, up, down, type), zolOk);
                    all += plan + buffer;
                }
    EXPECT_EQ(all, 931382272);
    int same, sameBuffer;
    EXPECT_EQ(zolsFIRMRGetSize(77, 1, 1, dt32fc, &plan, &buffer), zolOk);
    EXPECT_EQ(zolsFIRSRGetSize(77, dt32fc, &same, &sameBuffer), zolOk);
    EXPECT_TRUE(plan == same && buffer == sameBuffer);
}

TEST(FIRMultiRate, RefusesInOrderAndWritesNothing) {
    int plan = 7, buffer = 7;
    // Each row is wrong in one way or more, and the result shows which check comes first: the
    // number of taps, negative factors, null pointers, the type, factors of zero, and last the
    // size. The rows with INT32_MAX must be refused as too large, not wrap round to a small size.
    struct { Rates rates; DataType type; ZolResult want; } sizes[] = {
        {{0, -1, 0, 1, 0}, 0, zolErrBadTapCount},
        {{1, 1, 0, -1, 0}, 0, zolErrBadRateFactor},
        {{1, 0, 0, 1, 0}, dt16s, zolErrBadDataType},
        {{1, 0, 0, 1, 0}, dt32f, zolErrBadRateFactor},
        {{INT32_MAX, 1, 0, 1, 0}, dt32f, zolErrStateTooLarge},
        {{INT32_MAX, 2, 0, 1, 0}, dt32f, zolErrStateTooLarge},
        {{5, INT32_MAX, 0, 1, 0}, dt64f, zolErrStateTooLarge},
        {{5, 1, 0, INT32_MAX, 0}, dt64fc, zolErrStateTooLarge},
        {{INT32_MAX, INT32_MAX, 0, INT32_MAX, 0}, dt32fc, zolErrStateTooLarge},
    };
    for (auto& c : sizes)
        EXPECT_EQ(zolsFIRMRGetSize(c.rates.taps, c.rates.up, c.rates.down, c.type, &plan, &buffer), c.want);
    EXPECT_EQ(zolsFIRMRGetSize(1, -1, 1, 0, nullptr, nullptr), zolErrBadRateFactor);
    EXPECT_EQ(zolsFIRMRGetSize(1, 0, 1, 0, &plan, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsFIRMRGetSize32f_32fc(1, 1, 0, &plan, &buffer), zolErrBadRateFactor);
    EXPECT_TRUE(plan == 7 && buffer == 7);

    Fenced<uint8_t> memory(70000), before(70000);
    before.copyFrom(memory);
    const float taps[] = {1, 2};
    // A phase has to lie from 0 to below its factor, so a factor of 0 is refused here as a bad
    // phase, while a negative one is still a bad factor.
    struct { Rates rates; ZolResult want; } plans[] = {
        {{0, -1, 0, 1, 0}, zolErrBadTapCount},        {{2, -1, 0, 1, 0}, zolErrBadRateFactor},
        {{2, 0, 0, 1, 0}, zolErrBadRatePhase},        {{2, 3, 3, 1, 0}, zolErrBadRatePhase},
        {{2, 3, 0, 2, -1}, zolErrBadRatePhase},       {{2, 20001, 0, 26842, 16279}, zolErrTableOffsetOverflow},  // by 1
        {{2, 1, 0, 1 << 28, 0}, zolErrStateTooLarge}, {{2, INT_MAX, 0, INT_MAX, 0}, zolErrTableOffsetOverflow},
    };
    for (auto& c : plans) {
        Rates r = c.rates;
        EXPECT_EQ(zolsFIRMRInit_32f(taps, r.taps, r.up, r.upPhase, r.down, r.downPhase, memory), c.want);
    }
    // The phase is checked before the pointers.
    EXPECT_EQ(zolsFIRMRInit_32f(taps, 2, 2, 2, 1, 0, nullptr), zolErrBadRatePhase);
    EXPECT_EQ(zolsFIRMRInit_32f(nullptr, 2, 2, 1, 1, 0, memory), zolErrNullPointer);
    EXPECT_TRUE(memory == before);

    // Memory without a plan, and with one for other samples.
    float x[] = {1, 2, 3, 4}, y[] = {9, 9, 9, 9};
    std::vector<uint8_t> empty(70000), work(70000);
    // y also takes the next history, so the last check covers both kinds of output.
    auto run = [&](uint8_t* plan, int n) {
        return zolsFIRMR_32f(x, y, n, reinterpret_cast<FIRMRPlan_32f*>(plan), nullptr, y, work.data());
    };
    // Null pointers are refused first, then the length, and the plan is looked into last.
    EXPECT_EQ(run(nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(run(empty.data(), 0), zolErrBadLength);
    EXPECT_EQ(run(empty.data(), 1), zolErrWrongObject);
    ASSERT_EQ(zolsFIRMRInit32f_32fc(taps, 2, 2, 0, 1, 0, memory), zolOk);
    EXPECT_EQ(run(memory, 1), zolErrWrongObject);
    for (float value : y) EXPECT_EQ(value, 9);
}

TEST(FIRMultiRate, AnInfiniteSampleReachesOnlyItsOutputs) {
    // Enough for 7 taps at 3:2, which need 17215 and 66047 bytes by the table of sizes.
    Fenced<uint8_t> plan(20000), work(70000);
    Fenced<float> h(7), x(60), y(90);
    x.set(30, INFINITY);
    ASSERT_EQ(zolsFIRMRInit_32f(h, 7, 3, 0, 2, 0, plan), zolOk);
    ASSERT_EQ(zolsFIRMR_32f(x, y, 30, reinterpret_cast<FIRMRPlan_32f*>(plan.data()), nullptr, nullptr, work), zolOk);
    // Output m stands at 2 * m, and 7 taps reach from 90 to 96, so only outputs 45 to 48 may be
    // infinite or NaN. Work in blocks must not carry the infinity to their neighbours.
    for (int m = 0; m < 90; ++m)
        EXPECT_EQ(std::isfinite(y.get(size_t(m))), 2 * m < 90 || 2 * m >= 97) << m;  // sample 30 stands at 90
}

}  // namespace
