// Norms of a vector, and of the difference of two: the same formulas on x[i] or on x[i] - y[i].
#include <cmath>

#include "core/checks.h"
#include "core/complex.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "stats/dot.h"
#include "stats/extremes.h"
#include "stats/scaled.h"

namespace {

// Computes the largest magnitude, the sum of magnitudes, the root of the sum of squares and, for
// 16-bit integers, that sum itself. Each formula takes one vector or two and leaves it to element
// or magnitude to use x or x - y, so that a norm and the norm of a difference share their code.
// Complex numbers go by their squared magnitudes or, for the root of the sum, as twice as many
// reals. The macros at the end add the checks and the conversion to the type of the result.
struct {
    template <class V> V operator()(V x) const { return x; }
    template <class V> V operator()(V x, V y) const { return x - y; }
} constexpr element;
struct {  // without a sign, also where it has a bit more than its lane
    template <class V> auto operator()(V x) const { return abs(x); }
    template <class V> auto operator()(V x, V y) const { return abs(x - y); }
    // The subtraction may wrap in 16 signed bits, but read as unsigned its bits are right: 32767
    // and -32768 give 65535.
    Vec<uint16_t> operator()(Vec<int16_t> x, Vec<int16_t> y) const { return as<uint16_t>(max(x, y) - min(x, y)); }
} constexpr magnitude;

// Floats are added up in short parts, which loses least.
template <class T> constexpr size_t room = std::is_same_v<T, float> ? 1024 : 32768;

// --- Each takes one vector or two.
constexpr auto largest = [](size_t n, const auto* x, const auto*... y) {
    // The type of the result follows magnitude, not the source, so a difference of 65535 between
    // 16-bit integers gets through whole.
    return extremes<false, Larger>(n, magnitude, x, y...)[0].value;
};
// Integers take a way of their own, as their magnitudes need more than 16 bits once two are added.
constexpr auto sum = []<class T>(size_t n, const T* x, const auto*... y) {
    if constexpr (std::is_same_v<T, int16_t>)
        return flat(sumOf<T>(n, [](auto... x) {
            // Views two neighbouring 16-bit magnitudes as one 32-bit lane and adds its lower half
            // to its upper one. That is at most 2 * 65535 = 131070, far from the sign bit of the
            // lane.
            auto pairs = as<uint32_t>(magnitude(x...));
            return as<int32_t>((pairs & 0xFFFF) + (pairs >> 16));
        }, x, y...));
    else return flat(sumOf<T, 4 * room<T>>(n, magnitude, x, y...));  // so fast that shorter parts would cost a sixth
};
// Floating-point squares are summed in floating point, 16-bit ones in 64-bit integers, and
// overloads pick the way. The root is left to length2, since one entry wants the plain sum.
struct {
    template <class T> double operator()(size_t n, const T* x, const auto*... y) const {
        auto sum = [=] {
            return flat(sumOf<T, room<T>>(n, [](auto... x) { return element(x...) * element(x...); }, x, y...));
        };
        const double all = sum();
        // An ordinary sum, a NaN or an infinity is final. The negated comparison lets NaN out
        // here, as it fails every comparison. What remains is a finite sum at or above the largest
        // T, where rounding may have hidden an overflow, and only that is worth a second pass.
        if (!(all >= std::numeric_limits<T>::max()) || std::isinf(all)) return all;
        const RoundsToNearest mode;  // towards zero, an overflow isn't infinite
        const volatile double again = sum();  // stored, and so complete before the mode changes back
        return again;
    }
    int64_t operator()(size_t n, const int16_t* x) const { return dot16(n, x, x); }
    int64_t operator()(size_t n, const int16_t* x, const int16_t* y) const {
        // The square of a 16-bit difference needs 32 unsigned bits: 65535 squared is 4294836225,
        // just below 2^32. So the lower and upper halves of the products are computed apart and
        // interleaved: 300 squared is 90000, with 24464 below and 1 above. Sums that took these
        // lanes as signed would go wrong from 2^31 on.
        return flat(sumOf<int16_t>(n, [](Vec<int16_t> x, Vec<int16_t> y) {
            Vec<uint16_t> d = magnitude(x, y), low = d * d, top = productTop(d, d);
            return unsignedSums(as<uint32_t>(interleaveLow(low, top))) +
                   unsignedSums(as<uint32_t>(interleaveHigh(low, top)));
        }, x, y));
    }
} constexpr squares;
// The only root is taken at the end, in double, whatever the type of the elements.
constexpr auto length2 = [](size_t n, const auto*... x) { return std::sqrt(double(squares(n, x...))); };

// Complex numbers: as many squared magnitudes as fill a register.
constexpr auto squaresOfBlock = []<class C, size_t N>(const Block<C, N>& x, const auto&... y) {
    // The difference is taken while real and imaginary parts are still interleaved, as it works
    // part by part. Split then separates them: 3+4i becomes 3 and 4, and its square 25.
    Split<C> z(Block<C, N>{element(x.v[0], y.v[0]...), element(x.v[1], y.v[1]...)});
    return z.re * z.re + z.im * z.im;
};
// Compares squared magnitudes and takes one root at the end, as the root keeps their order: 3+4i
// and 1+0i give 25 and 1, so the result is 5.
constexpr auto largestComplex = []<class C>(size_t n, const C* x, const auto*... y) {
    using Most = Ahead<Part<C>, Larger>;
    auto all = reduce<Split<C>::N>(
        n, Most(), [](const auto&... x) { return Most{squaresOfBlock(x...)}; }, Again(), x, y...);
    // NaN if there is nothing else: -infinity has no root. The library's own root leaves errno alone then.
    return RootOfSquares<Part<C>>()(aheadOfAll<Larger>(all.x[0]))[0];
};
// Here each element needs its own root before the addition: 3+4i and 6+8i give 5 + 10 = 15, while
// the root of the added squares would be about 11.2.
constexpr auto sumComplex = []<class C>(size_t n, const C* x, const auto*... y) {
    auto sizes = [root = RootOfSquares<Part<C>>()](const auto&... x) { return root(squaresOfBlock(x...)); };
    return flat(sumOfBlocks<Split<C>::N, room<Part<C>>>(n, sizes, 0, x, y...));
};
// The squared magnitude of a complex number is the sum of the squares of its parts, so n of them
// are treated as 2 * n reals.
constexpr auto length2Complex = [](size_t n, const auto*... x) { return length2(2 * n, parts(x)...); };

}  // namespace

// Calls the same norm with one source and with two, so a norm listed below has to accept both. It
// is computed in its own type and converted to D just once, when stored.
#define NORMS(name, ofDifference, T, D, norm) \
    ENTRY(ZolResult, name)(const T* pSrc, int len, D* pNorm) { \
        if (ZolResult bad = firstError(pointers(pSrc, pNorm), length(len))) return bad; \
        *pNorm = D(norm(size_t(len), pSrc)); \
        return zolOk; \
    } \
    ENTRY(ZolResult, ofDifference)(const T* pSrc1, const T* pSrc2, int len, D* pNorm) { \
        if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pNorm), length(len))) return bad; \
        *pNorm = D(norm(size_t(len), pSrc1, pSrc2)); \
        return zolOk; \
    }
// For 16-bit sources the largest magnitude is at most 65535, which a float holds exactly.
NORMS(zolsNorm_Inf_32f, zolsNormDiff_Inf_32f, float, float, largest)
NORMS(zolsNorm_Inf_64f, zolsNormDiff_Inf_64f, double, double, largest)
NORMS(zolsNorm_Inf_16s32f, zolsNormDiff_Inf_16s32f, int16_t, float, largest)
NORMS(zolsNorm_Inf_32fc32f, zolsNormDiff_Inf_32fc32f, Cplx32f, float, largestComplex)
NORMS(zolsNorm_Inf_64fc64f, zolsNormDiff_Inf_64fc64f, Cplx64f, double, largestComplex)
NORMS(zolsNorm_L1_32f, zolsNormDiff_L1_32f, float, float, sum)
NORMS(zolsNorm_L1_64f, zolsNormDiff_L1_64f, double, double, sum)
NORMS(zolsNorm_L1_16s32f, zolsNormDiff_L1_16s32f, int16_t, float, sum)
NORMS(zolsNorm_L1_32fc64f, zolsNormDiff_L1_32fc64f, Cplx32f, double, sumComplex)
NORMS(zolsNorm_L1_64fc64f, zolsNormDiff_L1_64fc64f, Cplx64f, double, sumComplex)
NORMS(zolsNorm_L2_32f, zolsNormDiff_L2_32f, float, float, length2)
NORMS(zolsNorm_L2_64f, zolsNormDiff_L2_64f, double, double, length2)
NORMS(zolsNorm_L2_16s32f, zolsNormDiff_L2_16s32f, int16_t, float, length2)
NORMS(zolsNorm_L2_32fc64f, zolsNormDiff_L2_32fc64f, Cplx32f, double, length2Complex)
NORMS(zolsNorm_L2_64fc64f, zolsNormDiff_L2_64fc64f, Cplx64f, double, length2Complex)

// --- Scaled ones are truncated.
#define SCALED(name, ofDifference, D, norm) \
    ENTRY(ZolResult, name)(const int16_t* pSrc, int len, D* pNorm, int scaleFactor) { \
        if (ZolResult bad = firstError(pointers(pSrc, pNorm), length(len))) return bad; \
        *pNorm = cutOff<D>(norm(size_t(len), pSrc), scaleFactor); \
        return zolOk; \
    } \
    ENTRY(ZolResult, ofDifference) \
    (const int16_t* pSrc1, const int16_t* pSrc2, int len, D* pNorm, int scaleFactor) { \
        if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pNorm), length(len))) return bad; \
        *pNorm = cutOff<D>(norm(size_t(len), pSrc1, pSrc2), scaleFactor); \
        return zolOk; \
    }
SCALED(zolsNorm_Inf_16s32s_Sfs, zolsNormDiff_Inf_16s32s_Sfs, int32_t, largest)
SCALED(zolsNorm_L1_16s32s_Sfs, zolsNormDiff_L1_16s32s_Sfs, int32_t, sum)
SCALED(zolsNorm_L1_16s64s_Sfs, zolsNormDiff_L1_16s64s_Sfs, int64_t, sum)
SCALED(zolsNorm_L2_16s32s_Sfs, zolsNormDiff_L2_16s32s_Sfs, int32_t, length2)
SCALED(zolsNorm_L2Sqr_16s64s_Sfs, zolsNormDiff_L2Sqr_16s64s_Sfs, int64_t, squares)
