// Sums of a window that moves along. In integers, so that silence after a loud passage is 0.
#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"

namespace {

// Stores for each of n positions the sum of the width elements that start there, and so reads n +
// width - 1 elements of src. One running integer sum gains the element that enters and loses the
// one that leaves; it becomes a float only when stored. Narrow windows go through vectors first,
// and the scalar loop carries on from the same sum.
template <class S> void movingSums(size_t n, size_t width, float* dst, const S* src) {
    constexpr size_t N = 16 / sizeof(S);
    int64_t sum = 0;
    size_t i = 0;
    for (size_t k = 0; k < width; ++k) sum += anywhere(src)[k];
    // For uint8_t up to 2^23 elements of at most 255, for int16_t up to 32768 of magnitude 32768
    // or less: both stay below 2^31.
    if (width <= (size_t(1) << 31) / (size_t(1) << 8 * sizeof(S))) {  // every sum has 32 bits: four at a time
        // With i + N == n the load of the entering elements would reach one past the last window.
        for (Vec<int32_t> before = int32_t(sum); i + N < n; i += N, sum = before[0]) {
            auto in = widened<int32_t>(Block<S, N>::load(src + i + width));
            auto out = widened<int32_t>(Block<S, N>::load(src + i));
#pragma GCC unroll 8
            for (size_t r = 0; r < in.registers; ++r) {
                Vec<int32_t> x = in[r] - out[r];
                // Turns four differences a, b, c, d into the running sums a, a+b, a+b+c, a+b+c+d.
                x = x + bytesUp<4>(x), x = x + bytesUp<8>(x);
                // Moved up a lane, so that the first sum stored is the one before any of these
                // differences.
                toFloat(before + bytesUp<4>(x)).store(dst + i + 4 * r);
                // Copies the top lane, the total of all four, to every lane.
                before = before + shuffleBytes(x, as<int8_t>(Vec<int32_t>(0x0F0E0D0C)));
            }
        }
    }
    for (; i < n; ++i) {
        anywhere(dst)[i] = float(sum);
        // The last sum has no successor, and the element to enter for it may lie outside src.
        if (i + 1 < n) sum += anywhere(src)[i + width] - anywhere(src)[i];
    }
}

template <class S> ZolResult sumWindow(const S* pSrc, float* pDst, int len, int maskSize) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), require(maskSize > 0, zolErrBadMaskSize)))
        return bad;
    movingSums(size_t(len), size_t(maskSize), pDst, pSrc);
    return zolOk;
}

}  // namespace

ENTRY(ZolResult, zolsSumWindow_8u32f)(const uint8_t* pSrc, float* pDst, int len, int maskSize) {
    return sumWindow(pSrc, pDst, len, maskSize);
}
ENTRY(ZolResult, zolsSumWindow_16s32f)(const int16_t* pSrc, float* pDst, int len, int maskSize) {
    return sumWindow(pSrc, pDst, len, maskSize);
}
