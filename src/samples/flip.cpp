/*
 * Writes vectors in reverse order, to another buffer or in place, with both kinds of export going
 * through one checked template.
 */
#include "core/flip.h"

#include "core/checks.h"
#include "core/entry.h"

namespace {

template <class T> ZolResult checkedFlip(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    // Equal pointers choose the in-place flip, however the call came in. The other form takes a
    // function for the elements, here one that changes nothing.
    if (src == dst) flip(dst, size_t(len));
    else flip(src, dst, size_t(len), [](auto v) { return v; });
    return zolOk;
}

}  // namespace

#define FLIP(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return checkedFlip(pSrc, pDst, len); } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len) { return checkedFlip(pSrcDst, pSrcDst, len); }
FLIP(zolsFlip_8u, zolsFlip_8u_I, uint8_t)
FLIP(zolsFlip_16u, zolsFlip_16u_I, uint16_t)
FLIP(zolsFlip_32f, zolsFlip_32f_I, float)
FLIP(zolsFlip_64f, zolsFlip_64f_I, double)
FLIP(zolsFlip_32fc, zolsFlip_32fc_I, Cplx32f)
FLIP(zolsFlip_64fc, zolsFlip_64fc_I, Cplx64f)
