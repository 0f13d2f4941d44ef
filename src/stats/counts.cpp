// Counts: sums of masks, whose set lanes are -1.
#include "core/checks.h"
#include "core/entry.h"
#include "stats/sums.h"

ENTRY(ZolResult, zolsCountInRange_32s)(const int32_t* pSrc, int len, int* pCounts, int32_t lowerBound,
                                       int32_t upperBound) {
    if (ZolResult bad = firstError(pointers(pSrc, pCounts), length(len))) return bad;
    auto within = [lower = Vec<int32_t>(lowerBound), upper = Vec<int32_t>(upperBound)](Vec<int32_t> x) {
        return (x > lower) & (x < upper);
    };
    // The lower bound stands for what is missing in the last block: it doesn't count.
    *pCounts = int(-flat(sumOfBlocks<4>(size_t(len), inLanes<int32_t>(within), lowerBound, pSrc)));
    return zolOk;
}

namespace {

// Pairs of neighbours between which the sign changes; twice as many by its level, where a step onto or off 0 is half a
// change.
template <CrossingKind kind, class T> int64_t changes(size_t n, const T* x) {
    using Mask = Vec<typename Vec<T>::Int>;
    auto change = [](Vec<T> a, Vec<T> b) -> Mask {
        Vec<T> zero = T(0);
        if constexpr (kind == crossingSignBit) return as<typename Mask::Lane>(a ^ b) < Mask(0);
        else if constexpr (kind == crossingSignLevel) return ((a < zero) ^ (b < zero)) + ((a > zero) ^ (b > zero));
        else if constexpr (std::is_floating_point_v<T>) return a * b < zero;
        else return ((a < zero) & (b > zero)) | ((a > zero) & (b < zero));
    };
    return -flat(sumOf<T>(n - 1, change, x, x + 1));
}

template <class T> ZolResult zeroCrossing(const T* pSrc, int len, float* pResult, CrossingKind kind) {
    if (ZolResult bad = firstError(pointers(pSrc, pResult), require(len != 0, zolErrBadLength),
                                   require(kind >= crossingProduct && kind <= crossingSignLevel,
                                           zolErrBadCrossingKind)))
        return bad;
    const size_t n = size_t(len);
    if (len < 2) *pResult = 0;
    else if (kind == crossingProduct) *pResult = float(changes<crossingProduct>(n, pSrc));
    else if (kind == crossingSignBit) *pResult = float(changes<crossingSignBit>(n, pSrc));
    else if (std::is_integral_v<T>) *pResult = float(changes<crossingSignLevel>(n, pSrc) / 2);
    else *pResult = float(changes<crossingSignLevel>(n, pSrc)) * 0.5f;
    return zolOk;
}

}  // namespace

ENTRY(ZolResult, zolsZeroCrossing_16s32f)(const int16_t* pSrc, int len, float* pResult, CrossingKind kind) {
    return zeroCrossing(pSrc, len, pResult, kind);
}
ENTRY(ZolResult, zolsZeroCrossing_32f)(const float* pSrc, int len, float* pResult, CrossingKind kind) {
    return zeroCrossing(pSrc, len, pResult, kind);
}
