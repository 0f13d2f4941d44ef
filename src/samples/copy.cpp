// Copies, moves, constants and zeros as exports.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"

namespace {

// `len` counts elements, not bytes: 10 of Cplx16s are 40 bytes. It is cast to size_t only after
// the check, since a negative one would turn into a huge count.
template <class T> ZolResult checkedCopy(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    copy(src, dst, size_t(len));
    return zolOk;
}
// The same checks as in checkedCopy, but by way of move. The two families of exports differ in
// nothing else, so a change to the checks of one belongs in the other too.
template <class T> ZolResult checkedMove(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    move(src, dst, size_t(len));
    return zolOk;
}
// There is no source to check, just the destination. The value comes as a whole element, so for
// complex types its two parts are repeated together.
template <class T> ZolResult checkedFill(T value, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(dst), length(len))) return bad;
    fill(value, dst, size_t(len));
    return zolOk;
}
// Needs no value from the caller, so one template serves integers, floating-point numbers and
// complex ones alike.
template <class T> ZolResult checkedZero(T* dst, int len) {
    if (ZolResult bad = firstError(pointers(dst), length(len))) return bad;
    zero(dst, size_t(len));
    return zolOk;
}

}  // namespace

// T is given once and fixes both the signature and, by deduction from the pointers, the template
// behind it. The macros below work the same way.
#define COPY(name, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return checkedCopy(pSrc, pDst, len); }
COPY(zolsCopy_8u, uint8_t)
COPY(zolsCopy_16s, int16_t)
COPY(zolsCopy_32s, int32_t)
COPY(zolsCopy_64s, int64_t)
COPY(zolsCopy_32f, float)
COPY(zolsCopy_64f, double)
COPY(zolsCopy_16sc, Cplx16s)
COPY(zolsCopy_32sc, Cplx32s)
COPY(zolsCopy_64sc, Cplx64s)
COPY(zolsCopy_32fc, Cplx32f)
COPY(zolsCopy_64fc, Cplx64f)

#define MOVE(name, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return checkedMove(pSrc, pDst, len); }
MOVE(zolsMove_8u, uint8_t)
MOVE(zolsMove_16s, int16_t)
MOVE(zolsMove_32s, int32_t)
MOVE(zolsMove_64s, int64_t)
MOVE(zolsMove_32f, float)
MOVE(zolsMove_64f, double)
MOVE(zolsMove_16sc, Cplx16s)
MOVE(zolsMove_32sc, Cplx32s)
MOVE(zolsMove_64sc, Cplx64s)
MOVE(zolsMove_32fc, Cplx32f)
MOVE(zolsMove_64fc, Cplx64f)

#define SET(name, T) \
    ENTRY(ZolResult, name)(T val, T* pDst, int len) { return checkedFill(val, pDst, len); }
SET(zolsSet_8u, uint8_t)
SET(zolsSet_16s, int16_t)
SET(zolsSet_32s, int32_t)
SET(zolsSet_64s, int64_t)
SET(zolsSet_32f, float)
SET(zolsSet_64f, double)
SET(zolsSet_16sc, Cplx16s)
SET(zolsSet_32sc, Cplx32s)
SET(zolsSet_64sc, Cplx64s)
SET(zolsSet_32fc, Cplx32f)
SET(zolsSet_64fc, Cplx64f)

#define ZERO(name, T) \
    ENTRY(ZolResult, name)(T* pDst, int len) { return checkedZero(pDst, len); }
ZERO(zolsZero_8u, uint8_t)
ZERO(zolsZero_16s, int16_t)
ZERO(zolsZero_32s, int32_t)
ZERO(zolsZero_64s, int64_t)
ZERO(zolsZero_32f, float)
ZERO(zolsZero_64f, double)
ZERO(zolsZero_16sc, Cplx16s)
ZERO(zolsZero_32sc, Cplx32s)
ZERO(zolsZero_64sc, Cplx64s)
ZERO(zolsZero_32fc, Cplx32f)
ZERO(zolsZero_64fc, Cplx64f)
