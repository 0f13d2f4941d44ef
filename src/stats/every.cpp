// The larger or the smaller of two elements, one by one.
#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

// Compares two vectors element by element and stores the larger or the smaller of each pair. The
// macros define one entry per element type, which hands its pointers, its length and one rule to
// the shared function; that returns on a bad argument before anything is stored. The in-place
// entries pass their second vector as source and destination both. The length is 64 bits wide, so
// that an unsigned one of 2^31 or more doesn't turn negative.
template <class T, class Op> ZolResult every(const T* pSrc1, const T* pSrc2, T* pDst, int64_t len, Op op) {
    if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDst), length(len))) return bad;
    eachVec(size_t(len), op, pDst, pSrc1, pSrc2);
    return zolOk;
}
// The operands keep their order: max and min of vectors give the second one at a NaN, so one in
// pSrc1 is passed over.
constexpr auto larger = [](auto a, auto b) { return max(a, b); };
constexpr auto smaller = [](auto a, auto b) { return min(a, b); };

}  // namespace

#define VECTORS(name, T, op) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, uint32_t len) { \
        return every(pSrc1, pSrc2, pDst, len, op); \
    }
VECTORS(zolsMaxEvery_8u, uint8_t, larger)
VECTORS(zolsMaxEvery_16u, uint16_t, larger)
VECTORS(zolsMaxEvery_32f, float, larger)
VECTORS(zolsMaxEvery_64f, double, larger)
VECTORS(zolsMinEvery_8u, uint8_t, smaller)
VECTORS(zolsMinEvery_16u, uint16_t, smaller)
VECTORS(zolsMinEvery_32f, float, smaller)
VECTORS(zolsMinEvery_64f, double, smaller)

#define IN_PLACE(name, T, Length, op) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pSrcDst, Length len) { return every(pSrc, pSrcDst, pSrcDst, len, op); }
IN_PLACE(zolsMaxEvery_8u_I, uint8_t, int, larger)
IN_PLACE(zolsMaxEvery_16u_I, uint16_t, int, larger)
IN_PLACE(zolsMaxEvery_16s_I, int16_t, int, larger)
IN_PLACE(zolsMaxEvery_32s_I, int32_t, int, larger)
IN_PLACE(zolsMaxEvery_32f_I, float, int, larger)
IN_PLACE(zolsMaxEvery_64f_I, double, uint32_t, larger)
IN_PLACE(zolsMinEvery_8u_I, uint8_t, int, smaller)
IN_PLACE(zolsMinEvery_16u_I, uint16_t, int, smaller)
IN_PLACE(zolsMinEvery_16s_I, int16_t, int, smaller)
IN_PLACE(zolsMinEvery_32s_I, int32_t, int, smaller)
IN_PLACE(zolsMinEvery_32f_I, float, int, smaller)
IN_PLACE(zolsMinEvery_64f_I, double, uint32_t, smaller)
