// Sums and differences in a wider type.
#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

// Widens both sources before op sees them. One register of T gives two of D, so op runs once for
// the low half of the lanes and once for the high half.
template <class T, class D, class Op>
ZolResult combineWidened(const T* a, const T* b, D* dst, int len, Op op) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    constexpr size_t N = Vec<T>::lanes;
    eachBlock<N>(size_t(len), [op](Block<T, N> x, Block<T, N> y) {
        return Block<D, N>{op(widenLow(x[0]), widenLow(y[0])), op(widenHigh(x[0]), widenHigh(y[0]))};
    }, dst, a, b);
    return zolOk;
}

}  // namespace

ENTRY(ZolResult, zolsAdd_8u16u)(const uint8_t* pSrc1, const uint8_t* pSrc2, uint16_t* pDst, int len) {
    // No saturation is needed: 255 + 255 = 510.
    return combineWidened(pSrc1, pSrc2, pDst, len, [](auto a, auto b) { return as<uint16_t>(a + b); });
}
ENTRY(ZolResult, zolsAdd_16s32f)(const int16_t* pSrc1, const int16_t* pSrc2, float* pDst, int len) {
    // Added as integers, then converted: at most 17 bits, which a float holds exactly.
    return combineWidened(pSrc1, pSrc2, pDst, len, [](auto a, auto b) { return toFloat(a + b); });
}
ENTRY(ZolResult, zolsSub_16s32f)(const int16_t* pSrc1, const int16_t* pSrc2, float* pDst, int len) {
    // The first source is subtracted from the second.
    return combineWidened(pSrc1, pSrc2, pDst, len, [](auto a, auto b) { return toFloat(b - a); });
}
ENTRY(ZolResult, zolsAdd_16s32s_I)(const int16_t* pSrc, int32_t* pSrcDst, int len) {
    if (ZolResult bad = firstError(pointers(pSrc, pSrcDst), length(len))) return bad;
    eachBlock<8>(size_t(len), [](Block<int16_t, 8> x, Block<int32_t, 8> sums) {
        // Sums can leave the range here, unlike those above: 2147483647 + 1 stays 2147483647.
        return Block<int32_t, 8>{addSaturated(sums[0], widenLow(x[0])), addSaturated(sums[1], widenHigh(x[0]))};
    }, pSrcDst, pSrc, pSrcDst);
    return zolOk;
}
