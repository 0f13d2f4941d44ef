// Sums and means.
#include "stats/sums.h"

#include "core/checks.h"
#include "core/entry.h"
#include "stats/scaled.h"

namespace {

constexpr auto itself = [](auto x) { return x; };

// Totals of floating-point elements, added up in lanes of A, and exact ones of integers.
template <class A, class T> auto total(size_t n, const T* x) {
    if constexpr (isComplex<T>) {
        // A complex vector is added up as 2n plain numbers. Emptying narrow lanes keeps even and
        // odd ones apart, so the two lanes left are the real and the imaginary sum.
        auto sum = sumOf<A>(2 * n, itself, parts(x));
        return Cplx64f{sum[0], sum[1]};
    } else {
        return flat(sumOf<A>(n, itself, x));
    }
}
// Neighbours are added into 32-bit lanes. These can't overflow before they are emptied: 32768
// elements of at most 2^15 in size make 2^30 at most.
int64_t total(size_t n, const int16_t* x) {
    // Held, or g++ 14 would copy each x first.
    auto pairs = [](Vec<int16_t> x) { return held(multiplyAddPairs(x, Vec<int16_t>(1))); };
    return flat(sumOfBlocks<16>(n, inLanes<int16_t>(pairs), 0, x));
}
int64_t total(size_t n, const int32_t* x) {
    // The low sum may wrap, and the sum of upper halves restores what is lost. Twice 2^31 - 1
    // leaves -2 in low and 65534 in top; wide() finds 131070 for the lower halves, and 65534 *
    // 65536 + 131070 is 4294967294.
    return flat(sumOf<int32_t>(n, [](Vec<int32_t> x) { return Sum32{x, x >> 16}; }, x));
}
Cplx64s total(size_t n, const Cplx16s* x) {
    auto s = sumOf<int16_t>(2 * n, [](Vec<int16_t> x) {
        // As 16-bit lanes these read 1, 0 and 0, 1, so each pairwise sum keeps one part and
        // cancels the other.
        Vec<int16_t> even = as<int16_t>(Vec<int32_t>(1)), odd = as<int16_t>(Vec<int32_t>(0x10000));
        return Two{multiplyAddPairs(x, even), multiplyAddPairs(x, odd)};
    }, parts(x));
    return {flat(s.a), flat(s.b)};
}
template <class T> auto totalFor(AlgHint hint, size_t n, const T* x) {
    // Every hint but hintFast adds in double. Float lanes are emptied into double ones every 32768
    // elements, so both branches return the same type.
    return hint == hintFast ? total<float>(n, x) : total<double>(n, x);
}

template <class D> D divided(int64_t total, size_t n, int scaleFactor) {
    // The conversion is exact for 16-bit sources: fewer than 2^31 elements stay below 2^46 in sum,
    // and a double holds integers up to 2^53.
    return limited<D>(double(total) / double(n), scaleFactor);
}
// Each part is scaled and limited by itself, so one at its limit leaves the other as it is.
template <class D> D divided(Cplx64s total, size_t n, int scaleFactor) {
    return {divided<Part<D>>(total.re, n, scaleFactor), divided<Part<D>>(total.im, n, scaleFactor)};
}

// a / b, ties to even.
int64_t quotient(int64_t a, int64_t b) {
    // Works on magnitudes, so that negative numbers round like positive ones; b must be positive.
    int64_t size = a < 0 ? -a : a, q = size / b, rest = size % b;
    // Comparing with b - rest avoids doubling rest, which could overflow. 7 / 2 leaves a tie at an
    // odd 3 and gives 4; 5 / 2 stays at 2.
    q += rest > b - rest || (rest == b - rest && q % 2);
    return a < 0 ? -q : q;
}

}  // namespace

// --- Sums.
#define HINTED(name, T, D) \
    ENTRY(ZolResult, name)(const T* pSrc, int len, T* pSum, AlgHint hint) { \
        if (ZolResult bad = firstError(pointers(pSrc, pSum), length(len))) return bad; \
        auto sum = totalFor(hint, size_t(len), pSrc); \
        *pSum = D; \
        return zolOk; \
    }
HINTED(zolsSum_32f, float, float(sum))
HINTED(zolsSum_32fc, Cplx32f, (Cplx32f{float(sum.re), float(sum.im)}))

#define DOUBLE(name, T) \
    ENTRY(ZolResult, name)(const T* pSrc, int len, T* pSum) { \
        if (ZolResult bad = firstError(pointers(pSrc, pSum), length(len))) return bad; \
        *pSum = total<double>(size_t(len), pSrc); \
        return zolOk; \
    }
DOUBLE(zolsSum_64f, double)
DOUBLE(zolsSum_64fc, Cplx64f)

#define SCALED(name, T, D, divisor) \
    ENTRY(ZolResult, name)(const T* pSrc, int len, D* pResult, int scaleFactor) { \
        if (ZolResult bad = firstError(pointers(pSrc, pResult), length(len))) return bad; \
        *pResult = divided<D>(total(size_t(len), pSrc), divisor, scaleFactor); \
        return zolOk; \
    }
SCALED(zolsSum_16s_Sfs, int16_t, int16_t, 1)
SCALED(zolsSum_16s32s_Sfs, int16_t, int32_t, 1)
SCALED(zolsSum_16sc_Sfs, Cplx16s, Cplx16s, 1)
SCALED(zolsSum_16sc32sc_Sfs, Cplx16s, Cplx32s, 1)
ENTRY(ZolResult, zolsSum_32s_Sfs)(const int32_t* pSrc, int len, int32_t* pSum, int scaleFactor) {
    // This total can come near 2^62, beyond what a double holds exactly, so it is scaled as an
    // integer and not through divided().
    if (ZolResult bad = firstError(pointers(pSrc, pSum), length(len))) return bad;
    *pSum = scaled<int32_t>(total(size_t(len), pSrc), scaleFactor);
    return zolOk;
}

// --- Means.
HINTED(zolsMean_32f, float, float(sum / len))
HINTED(zolsMean_32fc, Cplx32f, (Cplx32f{float(sum.re / len), float(sum.im / len)}))
SCALED(zolsMean_16s_Sfs, int16_t, int16_t, size_t(len))
SCALED(zolsMean_16sc_Sfs, Cplx16s, Cplx16s, size_t(len))

ENTRY(ZolResult, zolsMean_64f)(const double* pSrc, int len, double* pMean) {
    if (ZolResult bad = firstError(pointers(pSrc, pMean), length(len))) return bad;
    *pMean = total<double>(size_t(len), pSrc) / len;
    return zolOk;
}
ENTRY(ZolResult, zolsMean_64fc)(const Cplx64f* pSrc, int len, Cplx64f* pMean) {
    if (ZolResult bad = firstError(pointers(pSrc, pMean), length(len))) return bad;
    Cplx64f sum = total<double>(size_t(len), pSrc);
    // One division serves both parts, but the product is rounded again: a sum of 49 over 49
    // elements gives just under 1, where zolsMean_64f gives 1.
    double part = 1. / len;
    *pMean = {sum.re * part, sum.im * part};
    return zolOk;
}
// A mean scaled down is rounded twice. One scaled up by 2^31 at most keeps its fraction if the sum fits 32 bits.
ENTRY(ZolResult, zolsMean_32s_Sfs)(const int32_t* pSrc, int len, int32_t* pMean, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrc, pMean), length(len))) return bad;
    int64_t sum = total(size_t(len), pSrc), mean = quotient(sum, len);
    // The limits keep the product within 2^31 * 2^31 = 2^62. Scaling before dividing matters: a
    // sum of 7 over 2 elements at scaleFactor -1 gives 14 / 2 = 7, while the rounded mean 4 would
    // give 8.
    if (scaleFactor < 0 && scaleFactor >= -31 && sum == int32_t(sum))
        *pMean = saturate<int32_t>(quotient(sum * (int64_t(1) << -scaleFactor), len));
    else
        *pMean = scaled<int32_t>(mean, scaleFactor);
    return zolOk;
}
