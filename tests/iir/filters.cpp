// Filters with feedback against the recursion that defines them, in memory of the size that they ask for.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <limits>
#include <random>
#include <vector>

#include "support/exact.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/design.h"
#include "zols/iir.h"

namespace {

// A whole number in the tap type; a complex one gets it as its real part, with 0 as the imaginary
// part.
template <class T> T exactly(int x) {
    if constexpr (isComplex<T>) return {Part<T>(x), 0};
    else return T(x);
}

// The functions of one pair of tap and data type.
template <class State, class T, class D> struct Family {
    // This array and the next are indexed by the flag that check() and large() call sections: [0]
    // takes an order, [1] a number of sections.
    ZolResult (*sizes[2])(int, int*);  // of any order, of sections
    ZolResult (*inits[2])(State**, const T*, int, const T*, uint8_t*);
    // One setter and one getter serve both kinds of state, so they aren't arrays.
    ZolResult (*setDelays)(State*, const T*);
    ZolResult (*getDelays)(const State*, T*);
    // The scale factor is part of each call, so that check() can treat all data types alike;
    // unscaled() drops it for functions that take none.
    std::function<ZolResult(const D*, D*, int, State*, int scaleFactor)> filter;
    std::function<ZolResult(D*, int, State*, int scaleFactor)> inPlace;
};
// Wraps a filter without scale factor into the signature that Family wants; whether the overload
// here or the one for in-place functions is taken follows from the parameters of f.
template <class D, class State> auto unscaled(ZolResult (*f)(const D*, D*, int, State*)) {
    return [f](const D* src, D* dst, int len, State* state, int) { return f(src, dst, len, state); };
}
template <class D, class State> auto unscaled(ZolResult (*f)(D*, int, State*)) {
    return [f](D* srcDst, int len, State* state, int) { return f(srcDst, len, state); };
}

template <class T> class Filters {
    // The fixed seed makes runs repeatable: a failure for some order or section count comes back
    // with the same taps and the same cuts.
    std::mt19937 random{1};

public:
    // The generator gives 32 bits, so the quotient lies in [0, 2) and the result in [-most, most).
    // With an integer type the conversion cuts off the fraction, and a complex number draws its
    // two parts one after the other.
    T number(double most) {
        auto part = [&] { return Part<T>(most * (double(random()) / 0x1p31 - 1)); };
        if constexpr (isComplex<T>) return {part(), part()};
        else return part();
    }
    size_t below(size_t n) { return random() % n; }
    // b0 … bn, a0 … an of a filter that amplifies ten times at most.
    std::vector<T> taps(size_t order) {
        std::vector<T> all;
        for (size_t i = 0; i <= order; ++i) all.push_back(number(1));
        // a0 ends up with a real part between 1.3 and 1.7, so it is never near 0 and division by
        // it is harmless.
        all.push_back(T(number(0.2)));
        if constexpr (isComplex<T>) all.back().re += 1.5f;
        else all.back() += T(1.5);
        // The magnitudes of a1 … an add up to 0.8 at most, or 1.14 for complex taps, which is less
        // than that of a0. This keeps all poles within the unit circle, whatever the order, and
        // the signal can't grow without bound.
        for (size_t i = 1; i <= order; ++i) all.push_back(number(0.8 / double(order)));
        return all;
    }
};

// The reference for all comparisons: y[t] = (b0 x[t] + … + bn x[t-n] - a1 y[t-1] - … - an y[t-n])
// / a0, straight from the definition. The order follows from the number of taps: 6 taps are 3 of
// each kind, thus order 2.
std::vector<Exact> recursion(const std::vector<Exact>& taps, const std::vector<Exact>& x) {
    const size_t order = taps.size() / 2 - 1;
    std::vector<Exact> y(x.size());
    for (size_t t = 0; t < x.size(); ++t) {
        // Terms from before the start are left out, which equals a delay line of zeros. For k = 0
        // nothing is fed back, as y[t] is just being summed.
        for (size_t k = 0; k <= order && k <= t; ++k)
            y[t] += taps[k] * x[t - k] - (k ? taps[order + 1 + k] * y[t - k] : 0);
        y[t] /= taps[order + 1];
    }
    return y;
}

// Hundreds of poles or sections, in just the memory that they ask for.
template <class State, class T, class D> void large(const Family<State, T, D>& family) {
    constexpr int count = 300, n = 1100;
    for (bool sections : {false, true}) {
        std::vector<T> taps(sections ? 6 * count : 2 * count + 2);  // y = x
        // Sets b0 and a0 alone. A section has its b0 at 0 and its a0 at 3 of 6 taps, hence the
        // step of 3; a filter of order 300 has them at 0 and 301.
        for (size_t i = 0; i < taps.size(); i += sections ? 3 : count + 1) taps[i] = exactly<T>(1);
        int size;
        ASSERT_EQ(family.sizes[sections](count, &size), zolOk);
        Fenced<uint8_t> memory(size_t(size), 1);
        Fenced<D> x(n), y(n);
        State* state;
        ASSERT_EQ(family.inits[sections](&state, taps.data(), count, nullptr, memory), zolOk);
        ASSERT_EQ(family.filter(x, y, n, state, 0), zolOk);
        // Equality may be exact here, since every operation multiplies by 1 or adds 0.
        EXPECT_TRUE(x == y);
    }
}

template <class State, class T, class D> void check(const Family<State, T, D>& family, const char* name) {
    large(family);
    constexpr bool integers = std::is_integral_v<Part<D>>;
    constexpr size_t n = 2600;
    Filters<T> random;
    Filters<D> signals;
    for (int count : {1, 2, 3, 4, 5, 8, 9, 20})
        for (bool sections : {false, true}) {
            SCOPED_TRACE(testing::Message() << name << (sections ? ", sections: " : ", order: ") << count);
            // The reference treats a cascade as separate filters of order 2, while the functions
            // under test get all taps in one array.
            std::vector<std::vector<T>> filters;  // one after the other
            for (int i = 0; i < (sections ? count : 1); ++i)
                filters.push_back(random.taps(sections ? 2 : size_t(count)));
            Fenced<T> taps(filters.size() * filters[0].size(), 1);
            // With sections of 6 taps, tap 8 of the array is tap 2 of filter 1.
            for (size_t i = 0; i < taps.length(); ++i)
                taps.set(i, filters[i / filters[0].size()][i % filters[0].size()]);
            Fenced<D> x(n, 1), whole(n, 3), cut(n, 1);
            std::vector<Exact> y;
            // y starts as the exact input; below it is replaced by the output of one filter after
            // the other.
            for (size_t i = 0; i < n; ++i) x.set(i, signals.number(integers ? 1000 : 1)), y.push_back(exact(x.get(i)));
            cut.copyFrom(x);

            // Integer data runs through the scale factors -1 to 3: a count of 5 gives -1, a count
            // of 4 gives 3.
            int size = 0, scaleFactor = integers ? count % 5 - 1 : 0;
            ASSERT_EQ(family.sizes[sections](count, &size), zolOk);
            const size_t delays = size_t(sections ? 2 * count : count);
            Fenced<T> lines[2] = {Fenced<T>(delays, 1), Fenced<T>(delays)};
            // The first pass filters everything in one call out of place, the second in pieces and
            // in place. Both start from a fresh state with the same taps, so signal and final
            // delay line have to agree.
            for (bool inPieces : {false, true}) {
                Fenced<uint8_t> memory(size_t(size), inPieces);
                State* state;
                ASSERT_EQ(family.inits[sections](&state, taps, count, nullptr, memory), zolOk);
                if (!inPieces) {
                    ASSERT_EQ(family.filter(x, whole, int(n), state, scaleFactor), zolOk);
                }
                // part gets its value in the body before the increment reads it. The first pass
                // skips the loop altogether.
                for (size_t i = 0, part; inPieces && i < n; i += part) {
                    // Three of four pieces have 1 to 60 elements, the others 1200, so short and
                    // long calls follow each other on one state; the last piece is whatever
                    // remains.
                    part = std::min(n - i, random.below(4) ? 1 + random.below(60) : 1200);
                    ASSERT_EQ(family.inPlace(cut.data() + i, int(part), state, scaleFactor), zolOk);
                    // Cascades alone hold their delay line in the type of their taps, and don't look ahead.
                    if (!sections || count == 1 || random.below(8)) continue;
                    // After about one piece in eight the delay line is read, the state is spoilt
                    // with 9 foreign elements and the line is put back. If the line were not the
                    // complete memory of the cascade, the rest of the signal would differ from the
                    // uncut one.
                    Fenced<T> line(delays);
                    ASSERT_EQ(family.getDelays(state, line), zolOk);
                    ASSERT_EQ(family.inPlace(Fenced<D>(9), 9, state, scaleFactor), zolOk);  // which is to be forgotten
                    ASSERT_EQ(family.setDelays(state, line), zolOk);
                }
                ASSERT_EQ(family.getDelays(state, lines[inPieces]), zolOk);
            }
            EXPECT_TRUE(whole == cut) << "however the signal is cut";
            EXPECT_TRUE(lines[0] == lines[1]);

            // The output of each section is the input of the next; a filter given by its order
            // goes through this loop once.
            for (auto& filter : filters) {
                std::vector<Exact> numbers;
                for (T tap : filter) numbers.push_back(exact(tap));
                y = recursion(numbers, y);
            }
            long double largest = 0, error = 0;
            // Results are divided by 2^scaleFactor, so an exact 1000 at scale factor 3 counts as
            // 125. The largest value is taken before saturation.
            for (Exact v : y) largest = std::max(largest, std::abs(v) * std::pow(2.l, -scaleFactor));
            auto compare = [&](long double want, long double got) {
                want *= std::pow(2.l, -scaleFactor);
                using Limits = std::numeric_limits<Part<D>>;
                // Only integers saturate. For floating-point types min() is the smallest positive
                // normal number, so clamping would destroy all negative values.
                if (integers) want = std::clamp<long double>(want, Limits::min(), Limits::max());
                error = std::max(error, std::abs(want - got));
            };
            for (size_t i = 0; i < n; ++i) {
                Exact got = exact(whole.get(i));
                compare(y[i].real(), got.real()), compare(y[i].imag(), got.imag());
            }
            // A float on either side, taps or data, limits the precision that can be asked for.
            const bool floats = std::is_same_v<Part<T>, float> || std::is_same_v<Part<D>, float>;
            // The error is measured against the largest output, as feedback spreads rounding
            // errors over later elements. Integers may be off by another 0.5 from rounding to the
            // nearest.
            EXPECT_LE(error, largest * (floats ? 1e-5 : 1e-14) + (integers ? 0.5 : 0)) << largest;
        }
}

// Fills the first four members of Family in their order. The delay line functions come from the
// types alone, since sections share them.
#define SIZES_AND_DELAYS(types, sections) \
    {zolsIIRGetStateSize##types, zolsIIRGetStateSize##sections}, {zolsIIRInit##types, zolsIIRInit##sections}, \
        zolsIIRSetDlyLine##types, zolsIIRGetDlyLine##types
// An underscore leads the types where taps and data have the same one, as in _32f, and is missing
// in pairs such as 64f_32f; the names are pasted together, so it must be given exactly so.
#define CHECK(State, T, D, types, sections) \
    check(Family<State, T, D>{SIZES_AND_DELAYS(types, sections), unscaled(zolsIIR##types), \
                              unscaled(zolsIIR##types##_I)}, \
          #State)
// These functions take the scale factor themselves and need no wrapper.
#define CHECK_SCALED(State, T, D, types, sections) \
    check(Family<State, T, D>{SIZES_AND_DELAYS(types, sections), zolsIIR##types##_Sfs, zolsIIR##types##_ISfs}, #State)

TEST(IIR, FollowsTheRecursionHoweverTheSignalIsCut) {
    const NoFloatExceptions expected;
    CHECK(IIRState_32f, float, float, _32f, _BiQuad_32f);
    CHECK(IIRState_64f, double, double, _64f, _BiQuad_64f);
    CHECK(IIRState64f_32f, double, float, 64f_32f, 64f_BiQuad_32f);
    CHECK_SCALED(IIRState32f_16s, float, int16_t, 32f_16s, 32f_BiQuad_16s);
    CHECK_SCALED(IIRState64f_16s, double, int16_t, 64f_16s, 64f_BiQuad_16s);
    CHECK_SCALED(IIRState64f_32s, double, int32_t, 64f_32s, 64f_BiQuad_32s);
}
TEST(IIR, FollowsTheComplexRecursionHoweverTheSignalIsCut) {
    const NoFloatExceptions expected;
    CHECK(IIRState_32fc, Cplx32f, Cplx32f, _32fc, _BiQuad_32fc);
    CHECK(IIRState_64fc, Cplx64f, Cplx64f, _64fc, _BiQuad_64fc);
    CHECK(IIRState64fc_32fc, Cplx64f, Cplx32f, 64fc_32fc, 64fc_BiQuad_32fc);
    CHECK_SCALED(IIRState32fc_16sc, Cplx32f, Cplx16s, 32fc_16sc, 32fc_BiQuad_16sc);
    CHECK_SCALED(IIRState64fc_16sc, Cplx64f, Cplx16s, 64fc_16sc, 64fc_BiQuad_16sc);
    CHECK_SCALED(IIRState64fc_32sc, Cplx64f, Cplx32s, 64fc_32sc, 64fc_BiQuad_32sc);
}

// Runs the same sections through the two kinds of state, one in a single call and the other in
// pieces. They round differently, so the results are only close.
TEST(IIR, BothFormsOfACascadeGiveTheSameSignal) {
    Filters<float> random;
    for (int count : {1, 2, 3, 8}) {
        std::vector<float> taps, x(1000), y(x), cut;
        for (int i = 0; i < count; ++i)
            for (float tap : random.taps(2)) taps.push_back(tap);
        for (float& v : x) v = random.number(1);
        cut = x;
        int size;
        ASSERT_EQ(zolsIIRGetStateSize_BiQuad_DF1_32f(count, &size), zolOk);
        Fenced<uint8_t> memory(20000), memoryOfOne(size_t(size), 1);
        IIRState_32f* state;
        ASSERT_EQ(zolsIIRInit_BiQuad_32f(&state, taps.data(), count, nullptr, memory), zolOk);
        ASSERT_EQ(zolsIIR_32f(x.data(), y.data(), 1000, state), zolOk);
        ASSERT_EQ(zolsIIRInit_BiQuad_DF1_32f(&state, taps.data(), count, nullptr, memoryOfOne), zolOk);
        // The lengths run 1, 8, 57, 40, 41 and so on. i is advanced before the new length is
        // limited by 1000 - i, so the last piece ends exactly at 1000.
        for (int i = 0, part = 1; i < 1000; i += part, part = std::min(1000 - i, part * 7 % 60 + 1))
            ASSERT_EQ(zolsIIR_32f_I(cut.data() + i, part, state), zolOk);
        const float largest = std::abs(*std::max_element(y.begin(), y.end()));
        for (size_t i = 0; i < x.size(); ++i) ASSERT_NEAR(cut[i], y[i], 1e-5 * largest) << count << " " << i;
    }
}

// A Chebyshev low-pass of order 8 at 1/20 of the sampling rate. In single precision a constant would wander by half.
TEST(IIR, FiltersOfHigherOrderComputeInDoubles) {
    constexpr int order = 8, n = 3000;
    Fenced<uint8_t> memory(20000);
    // 9 taps b0 … b8, followed by a0 … a8.
    double design[2 * order + 2];
    ASSERT_EQ(zolsIIRGenLowpass_64f(0.05, 0.1, order, design, designChebyshev1, memory), zolOk);
    std::vector<float> taps(design, std::end(design)), x(n, 1);
    std::vector<Cplx32f> complexTaps, z(n, {1, -1});
    std::vector<Exact> exactTaps;
    // The reference uses the taps after rounding to float. What is compared is then the error of
    // the computation alone, not that of the rounded design.
    for (float tap : taps) complexTaps.push_back({tap, 0}), exactTaps.push_back(exact(tap));
    const std::vector<Exact> y = recursion(exactTaps, std::vector<Exact>(n, 1));

    IIRState_32f* state;
    ASSERT_EQ(zolsIIRInit_32f(&state, taps.data(), order, nullptr, memory), zolOk);
    ASSERT_EQ(zolsIIR_32f_I(x.data(), n, state), zolOk);
    IIRState_32fc* complexState;
    // The complex state overwrites the real one in the same memory, so the real signal has to be
    // filtered before this.
    ASSERT_EQ(zolsIIRInit_32fc(&complexState, complexTaps.data(), order, nullptr, memory), zolOk);
    ASSERT_EQ(zolsIIR_32fc_I(z.data(), n, complexState), zolOk);
    for (size_t i = 0; i < n; ++i) {
        const double want = double(y[i].real());
        ASSERT_NEAR(x[i], want, 1e-6) << i;
        ASSERT_NEAR(z[i].re, want, 1e-6) << i;
        // The taps are real and the input is 1 - i, so the imaginary part must mirror the real
        // one.
        ASSERT_NEAR(z[i].im, -want, 1e-6) << i;
    }
}

}  // namespace
