/*
 * Checks the arguments, then reverses a vector, by swapping from both ends if source and
 * destination are the same, else by copying.
 */
#include "core/flip.h"

#include "core/checks.h"
#include "core/entry.h"

namespace {

template <class T> ZolResult checkedFlip(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    // The in-place entries pass one pointer twice to get here; the copying loop would read
    // elements it had already overwritten.
    if (src == dst) flip(dst, size_t(len));
    else flip(src, dst, size_t(len), [](auto v) { return v; });
    return zolOk;
}

}  // namespace

#define FLIP(name, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return checkedFlip(pSrc, pDst, len); } \
    ENTRY(ZolResult, name##_I)(T* pSrcDst, int len) { return checkedFlip(pSrcDst, pSrcDst, len); }
FLIP(zolsFlip_8u, uint8_t)
FLIP(zolsFlip_16u, uint16_t)
FLIP(zolsFlip_32f, float)
FLIP(zolsFlip_64f, double)
FLIP(zolsFlip_32fc, Cplx32f)
FLIP(zolsFlip_64fc, Cplx64f)
