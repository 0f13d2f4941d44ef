// Filters with fixed taps against their definition, in memory of the size that they ask for.
#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "support/exact.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/fft.h"
#include "zols/fir.h"

namespace {

// Holds fixed-tap filters to the sum that defines them, for several pairings of tap and sample
// types. A Filter gathers the size, init and run calls of one pairing, so that the templates below
// can treat them alike. Built makes these calls in the order they need: sizes first, then a plan
// in memory of that size, then runs that borrow a work buffer. The check template compares outputs
// and the history handed on, while the later tests pin down method thresholds, sizes, refusals,
// rounding and the spread of an infinite sample.
template <class Tap, class T, class Plan> struct Filter {
    ZolResult (*size)(int taps, int* plan, int* buffer);
    ZolResult (*init)(const Tap*, int, FilterMethod, uint8_t*);
    ZolResult (*run)(const T*, T*, int, const Plan*, const T*, T*, uint8_t*);
    int fromTaps, fromLength;  // where methodAuto goes over to transforms
};
// Binds the data type, so that the general size call gets the same signature as the one for real
// taps on complex samples, which takes no type.
template <DataType type> ZolResult sizeFor(int taps, int* plan, int* buffer) {
    return zolsFIRSRGetSize(taps, type, plan, buffer);
}
const int never = INT32_MAX;
const Filter<float, float, FIRSRPlan_32f> f32{sizeFor<dt32f>, zolsFIRSRInit_32f, zolsFIRSR_32f, 64, 128};
const Filter<double, double, FIRSRPlan_64f> f64{sizeFor<dt64f>, zolsFIRSRInit_64f, zolsFIRSR_64f, 38, 128};
const Filter<Cplx32f, Cplx32f, FIRSRPlan_32fc> c32{sizeFor<dt32fc>, zolsFIRSRInit_32fc, zolsFIRSR_32fc, 18, 256};
const Filter<Cplx64f, Cplx64f, FIRSRPlan_64fc> c64{sizeFor<dt64fc>, zolsFIRSRInit_64fc, zolsFIRSR_64fc, 18, 256};
const Filter<float, Cplx32f, FIRSRPlan32f_32fc> mixed{zolsFIRSRGetSize32f_32fc, zolsFIRSRInit32f_32fc,
                                                      zolsFIRSR32f_32fc, 64, 256};
// The integer filters share the float plans, with the same size and init calls; only run differs.
const Filter<float, int16_t, FIRSRPlan_32f> s16{sizeFor<dt32f>, zolsFIRSRInit_32f, zolsFIRSR_16s, never, never};
const Filter<Cplx32f, Cplx16s, FIRSRPlan_32fc> c16{sizeFor<dt32fc>, zolsFIRSRInit_32fc, zolsFIRSR_16sc, never, never};

// Leaves out s16 and c16: their thresholds are INT32_MAX, and the threshold test doubles these
// numbers, which would overflow an int.
template <class Body> void eachKind(Body body) { body(f32), body(f64), body(c32), body(c64), body(mixed); }

// A filter in memory of exactly its size, at odd addresses.
template <class Tap, class T, class Plan> struct Built {
    const Filter<Tap, T, Plan>& filter;
    // Must stay declared after filter and before plan and buffer: members are initialised in this
    // order, sizes() reads filter, and both allocations read bytes.
    std::pair<int, int> bytes;
    Fenced<uint8_t> plan, buffer;

    Built(const Filter<Tap, T, Plan>& f, Fenced<Tap>& taps, FilterMethod method)
        : filter(f), bytes(sizes(int(taps.length()))), plan(size_t(bytes.first), 1), buffer(size_t(bytes.second), 1) {
        // EXPECT rather than ASSERT, because a fatal assertion returns from its function, which a
        // constructor does not allow.
        EXPECT_EQ(f.init(taps, int(taps.length()), method, plan), zolOk);
    }
    std::pair<int, int> sizes(int taps) const {
        std::pair<int, int> sizes;
        EXPECT_EQ(filter.size(taps, &sizes.first, &sizes.second), zolOk);
        return sizes;
    }
    void run(const T* x, T* y, size_t n, const T* past, T* next) {
        ASSERT_EQ(filter.run(x, y, int(n), reinterpret_cast<const Plan*>(plan.data()), past, next, buffer), zolOk);
    }
};

// All methods, with history and without, each destination that may be an input too, and the stream cut.
template <class Tap, class T, class Plan> void check(const Filter<Tap, T, Plan>& f, size_t taps, size_t n) {
    SCOPED_TRACE(testing::Message() << typeid(Tap).name() << " " << typeid(T).name() << ", " << taps << " taps, " << n);
    constexpr bool integers = std::is_integral_v<Part<T>>;
    // An output needs the taps - 1 samples before it. With one tap this is 0 and the history
    // arrays are empty.
    const size_t reach = taps - 1;
    Fenced<Tap> h(taps, 1);
    // In turn, other holds reach samples of history and n samples of the stream, so it needs room
    // for the longer of the two.
    Fenced<T> x(n, 1), past(reach, 1), y(n, 1), next(reach, 1), other(std::max(n, reach), 1);
    h.randomize(2), past.randomize(3);
    for (bool withPast : {true, false}) {
        // Reads the stream by position, with negative positions in the history, oldest sample
        // first. With 5 taps reach is 4, so at(-1) is past[3] and at(-4) is past[0].
        auto at = [&](ptrdiff_t i) {
            if (i >= 0) return exact(x.get(size_t(i)));
            return withPast ? exact(past.get(size_t(i + ptrdiff_t(reach)))) : Exact();
        };
        std::vector<Exact> want(n);
        for (size_t i = 0; i < n; ++i)
            for (size_t j = 0; j < taps; ++j) want[i] += exact(h.get(j)) * at(ptrdiff_t(i) - ptrdiff_t(j));
        // The history handed on is the last reach samples of old history and input together. With
        // reach 4 and n = 3 it covers positions -1 to 2, so one old sample has to survive a short
        // block.
        auto expectHistory = [&](Fenced<T>& line) {
            for (size_t i = 0; i < reach; ++i) ASSERT_EQ(exact(line.get(i)), at(ptrdiff_t(n + i) - ptrdiff_t(reach)));
        };
        for (FilterMethod method : {methodDirect, methodAuto, methodFFT}) {
            SCOPED_TRACE(testing::Message() << "method " << method << (withPast ? "" : " without history"));
            Built built(f, h, method);
            // Fresh contents keep a line left by the previous method from passing as one that this
            // run wrote.
            next.randomize(4);
            built.run(x, y, n, withPast ? past.data() : nullptr, next);
            for (size_t i = 0; i < n; ++i) {
                Exact got = exact(y.get(i)), wanted = want[i];
                if constexpr (integers) {
                    // The exact sum is clamped but not rounded. Clamping can't move two values
                    // further apart, so the tolerance below still holds at the limits.
                    auto saturated = [](long double v) { return std::clamp(v, -32768.L, 32767.L); };
                    wanted = {saturated(wanted.real()), saturated(wanted.imag())};
                }
                // Rounding moves each part by up to 0.5, so a complex value by up to sqrt(0.5),
                // just under 0.71. Each tap adds 0.01 for float arithmetic: 17 taps allow 0.88,
                // 1500 taps 15.71.
                ASSERT_LE(std::abs(got - wanted), integers ? 0.71 + double(taps) * 0.01 : roundingOf<T>(taps)) << i;
            }
            expectHistory(next);
            // Stricter than the comparison with the definition: where the arrays lie must not
            // change a single bit of the output.
            auto same = [&](const char* how) {
                for (size_t i = 0; i < n; ++i) ASSERT_TRUE(sameBits(other.get(i), y.get(i))) << how << " " << i;
            };
            if (withPast) {  // the destination where the history stands, and a line that moves on in place
                std::memcpy(other.data(), past.data(), reach * sizeof(T));
                // The outputs overwrite the history that they are computed from, so the filter has
                // to take in those samples before it stores over them.
                built.run(x, other, n, other, nullptr);
                same("over the history");
            }
            std::memcpy(other.data(), x.data(), n * sizeof(T));
            next.copyFrom(past);
            // Here next is both the old and the new history and can't be null, so the missing
            // history is spelled out as zeros, which must give the same bits as a null pointer
            // did.
            if (!withPast) std::memset(static_cast<void*>(next.data()), 0, reach * sizeof(T));
            built.run(other, other, n, next, next);
            same("in place");
            expectHistory(next);
            // Only the direct method gives the same bits for any cut. Pieces of at most 50 samples
            // would put methodAuto below its length threshold, and transforms round differently.
            if (method != methodDirect) continue;
            next.copyFrom(past);
            if (!withPast) std::memset(static_cast<void*>(next.data()), 0, reach * sizeof(T));
            for (size_t i = 0, part; i < n; i += part) {
                // Uneven pieces, starting with 1, 8, 14 and 12 samples, limited to what is left.
                // Each call reads next as its history and leaves there the history for the
                // following piece.
                part = std::min(n - i, 1 + i * 7 % 50);
                built.run(x.data() + i, other.data() + i, part, next, next);
            }
            same("cut");
            expectHistory(next);
        }
    }
}

TEST(FIR, IsItsDefinitionByAllMethodsWhereverTheArraysLie) {
    const NoFloatExceptions expected;
    // The counts 18, 38 and 64 are the tap thresholds above. Of the lengths, 129 is past the
    // threshold of 128 but short of 256, and 600 is past both.
    for (size_t taps : {1, 2, 3, 4, 5, 17, 18, 38, 64, 65, 130})
        for (size_t n : {1, 3, 30, 129, 600}) {
            eachKind([=](auto& f) { check(f, taps, n); });
            if (taps < 20) check(s16, taps, n), check(c16, taps, n);
        }
    check(s16, 1500, 3000), check(c16, 1500, 3000);
}

// The methods differ in their last bits, which tell which one ran.
TEST(FIR, TransformsTakeOverAtTheirThresholds) {
    eachKind([]<class Tap, class T, class Plan>(const Filter<Tap, T, Plan>& f) {
        auto runs = [&](int taps, int n, FilterMethod method) {
            Fenced<Tap> h{size_t(taps)};
            Fenced<T> x{size_t(n)}, y(x.length()), direct(x.length());
            // The temporary Built lives to the end of the statement, so its plan and buffer
            // outlast the run.
            Built(f, h, method).run(x, y, x.length(), nullptr, nullptr);
            Built(f, h, methodDirect).run(x, direct, x.length(), nullptr, nullptr);
            return !(y == direct);
        };
        // Both thresholds have to be met. For f32, 64 taps on 128 samples go over to transforms,
        // while 63 taps on 256 samples and 128 taps on 127 samples stay direct.
        EXPECT_TRUE(runs(f.fromTaps, f.fromLength, methodAuto));
        EXPECT_FALSE(runs(f.fromTaps - 1, 2 * f.fromLength, methodAuto));
        EXPECT_FALSE(runs(2 * f.fromTaps, f.fromLength - 1, methodAuto));
        // An explicit methodFFT is obeyed even for 8 samples, far below the length threshold.
        EXPECT_TRUE(runs(f.fromTaps, 8, methodFFT));
    });
}

TEST(FIR, SizesArePartOfTheInterface) {
    struct { DataType type; int taps, order; int64_t taken, buffer; } cases[] = {
        {dt32f, 1, 2, 191 + 64 + 16, 64 + 0 + 32768 + 16},
        {dt32f, 64, 8, 191 + 16 * 68 + 1024, 512 + 512 + 32768 + 1024},
        {dt64f, 9, 5, 191 + 192 + 256, 192 + 128 + 32768 + 256},
        {dt64f, 4, 4, 191 + 128 + 128, 64 + 64 + 32768 + 128},
        {dt32fc, 5, 4, 191 + 192 + 128, 128 + 64 + 32768 + 128},
        {dt64fc, 5, 4, 191 + 192 + 256, 192 + 128 + 32768 + 256},
        {0, 64, 9, 191 + 16 * 68 + 2048, 1024 + 1024 + 32768 + 2048},  // real taps on complex samples
    };
    for (auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "type " << c.type << ", " << c.taps);
        // The transform's own sizes are asked for, not written down. Type 0 marks real taps on
        // complex samples and falls through to the real float transform.
        auto transform = c.type == dt64f    ? zolsFFTGetSize_R_64f
                         : c.type == dt32fc ? zolsFFTGetSize_C_32fc
                         : c.type == dt64fc ? zolsFFTGetSize_C_64fc
                                            : zolsFFTGetSize_R_32f;
        int plan, buffer, fftPlan, scratch, work;
        ASSERT_EQ(transform(c.order, scaleInvByN, hintNone, &fftPlan, &scratch, &work), zolOk);
        ASSERT_EQ(c.type ? zolsFIRSRGetSize(c.taps, c.type, &plan, &buffer)
                         : zolsFIRSRGetSize32f_32fc(c.taps, &plan, &buffer), zolOk);
        // The plan counts the larger of scratch and work once, not their sum; the buffer counts
        // work alone.
        EXPECT_EQ(plan, c.taken + fftPlan + std::max(scratch, work));
        EXPECT_EQ(buffer, c.buffer + work);
    }
}

TEST(FIR, RefusesInOrderAndWritesNothing) {
    int plan = 7, buffer = 7;
    // Each call has several faults, and the code returned shows which is looked for first: length,
    // then type, then null pointers, then size.
    EXPECT_EQ(zolsFIRSRGetSize(0, 0, nullptr, nullptr), zolErrBadLength);
    EXPECT_EQ(zolsFIRSRGetSize(1, dt16s, nullptr, nullptr), zolErrBadDataType);
    EXPECT_EQ(zolsFIRSRGetSize(INT32_MAX, dt32f, &plan, nullptr), zolErrNullPointer);
    for (DataType type : {dt32f, dt64f, dt32fc, dt64fc})
        for (int taps : {1 << 26, 1 << 29, INT32_MAX})
            EXPECT_EQ(zolsFIRSRGetSize(taps, type, &plan, &buffer), zolErrStateTooLarge) << type << " " << taps;
    EXPECT_EQ(zolsFIRSRGetSize32f_32fc(0, nullptr, nullptr), zolErrBadLength);
    EXPECT_EQ(zolsFIRSRGetSize32f_32fc(1, &plan, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsFIRSRGetSize32f_32fc(INT32_MAX, &plan, &buffer), zolErrStateTooLarge);
    EXPECT_TRUE(plan == 7 && buffer == 7);

    Fenced<uint8_t> memory(4096), before(4096), work(40000);
    before.copyFrom(memory);
    const float taps[] = {1, 2};
    EXPECT_EQ(zolsFIRSRInit_32f(nullptr, 0, 3, nullptr), zolErrBadLength);
    EXPECT_EQ(zolsFIRSRInit_32f(taps, 2, 3, nullptr), zolErrNullPointer);
    // 0x100 has a zero low byte, so a check of that byte alone could mistake it for another
    // method.
    for (FilterMethod method : {-1, 3, 0x100}) EXPECT_EQ(zolsFIRSRInit_32f(taps, 2, method, memory), zolErrBadMethod);
    // The array holds two taps, so this count has to be refused before the taps are read.
    EXPECT_EQ(zolsFIRSRInit_32f(taps, INT32_MAX, methodDirect, memory), zolErrStateTooLarge);
    EXPECT_TRUE(memory == before);

    float x[3] = {1, 2, 3}, y[3] = {9, 9, 9};
    // The argument only lends its type: the result is the same memory, seen as that kind of plan.
    auto of = [&](auto* plan) { return reinterpret_cast<decltype(plan)>(memory.data()); };
    ASSERT_EQ(zolsFIRSRInit_32f(taps, 2, methodAuto, memory), zolOk);
    EXPECT_EQ(zolsFIRSR_32f(x, y, 0, of((FIRSRPlan_32f*)nullptr), x, nullptr, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsFIRSR_32f(x, y, 0, of((FIRSRPlan_32f*)nullptr), x, nullptr, work), zolErrBadLength);
    // A float plan handed to the double filter is recognised and refused.
    EXPECT_EQ(zolsFIRSR_64f((double*)x, (double*)y, 1, of((FIRSRPlan_64f*)nullptr), nullptr, nullptr, work),
              zolErrWrongObject);
    for (float value : y) EXPECT_EQ(value, 9);
}

TEST(FIR, IntegersAreRoundedToNearestAndSaturated) {
    Fenced<uint8_t> plan(8192), work(65536);
    const int16_t x[] = {1, 3, 5, 32767, -32768, 0};
    // Ties go to the even neighbour: 1, 3 and 5 times 0.5 are 0.5, 1.5 and 2.5 and give 0, 2 and
    // 2. Doubling 32767 and -32768 stops at the limits, and a NaN tap gives zeros.
    struct { float tap; int16_t want[6]; } cases[] = {
        {0.5f, {0, 2, 2, 16384, -16384, 0}}, {2, {2, 6, 10, 32767, -32768, 0}}, {NAN, {}}};
    for (auto& c : cases) {
        int16_t y[6];
        ASSERT_EQ(zolsFIRSRInit_32f(&c.tap, 1, methodFFT, plan), zolOk);
        inEveryFloatMode([&] {
            zolsFIRSR_16s(x, y, 6, reinterpret_cast<FIRSRPlan_32f*>(plan.data()), nullptr, nullptr, work);
            for (int i = 0; i < 6; ++i) EXPECT_EQ(y[i], c.want[i]) << c.tap << " " << i;
        });
    }
}

TEST(FIR, AnInfiniteSampleReachesOnlyItsOutputs) {
    Fenced<float> h(40), x(200), y(200);
    x.set(70, INFINITY);
    Built(f32, h, methodDirect).run(x, y, 200, nullptr, nullptr);
    // With 40 taps, sample 70 enters outputs 70 to 109. The direct method is asked for because a
    // transform would spread the infinity over its whole block.
    for (size_t i = 0; i < 200; ++i) EXPECT_EQ(std::isfinite(y.get(i)), i < 70 || i >= 110) << i;
}

}  // namespace
