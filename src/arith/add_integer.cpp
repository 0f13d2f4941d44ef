// Sums and differences of integer vectors, scaled and saturated.
#include "arith/combine.h"
#include "core/entry.h"

// Generates the entry points that add and subtract integer vectors, real and complex, through
// combine and combineConstant. Those check the arguments, form each result wider than its
// operands, divide it by 2^scaleFactor and saturate it to the element type. In-place forms call
// the plain ones with one vector as source and destination. As for floats, Minus gives pSrc2 -
// pSrc1 and x - val, ReverseMinus val - x. The forms without a scale factor rely on its default of
// 0.
#define VECTORS(name, inPlace, T, Op) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len, int scaleFactor) { \
        return combine<Op>(pSrc1, pSrc2, pDst, len, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len, int scaleFactor) { \
        return name(pSrc, pSrcDst, pSrcDst, len, scaleFactor); \
    }
// For uint8_t, 200 + 100 is stored as 255 with a scale factor of 0 and as 150 with 1: scaling
// comes before saturation. With pSrc1 = 10 and pSrc2 = 3, Minus finds -7 and stores 0.
VECTORS(zolsAdd_8u_Sfs, zolsAdd_8u_ISfs, uint8_t, Plus)
VECTORS(zolsAdd_16u_Sfs, zolsAdd_16u_ISfs, uint16_t, Plus)
VECTORS(zolsAdd_16s_Sfs, zolsAdd_16s_ISfs, int16_t, Plus)
VECTORS(zolsAdd_32s_Sfs, zolsAdd_32s_ISfs, int32_t, Plus)
VECTORS(zolsAdd_16sc_Sfs, zolsAdd_16sc_ISfs, Cplx16s, Plus)
VECTORS(zolsAdd_32sc_Sfs, zolsAdd_32sc_ISfs, Cplx32s, Plus)
VECTORS(zolsSub_8u_Sfs, zolsSub_8u_ISfs, uint8_t, Minus)
VECTORS(zolsSub_16u_Sfs, zolsSub_16u_ISfs, uint16_t, Minus)
VECTORS(zolsSub_16s_Sfs, zolsSub_16s_ISfs, int16_t, Minus)
VECTORS(zolsSub_32s_Sfs, zolsSub_32s_ISfs, int32_t, Minus)
VECTORS(zolsSub_16sc_Sfs, zolsSub_16sc_ISfs, Cplx16s, Minus)
VECTORS(zolsSub_32sc_Sfs, zolsSub_32sc_ISfs, Cplx32s, Minus)

#define CONSTANT(name, inPlace, T, Op) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len, int scaleFactor) { \
        return combineConstant<Op>(val, pSrc, pDst, len, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(T val, T* pSrcDst, int len, int scaleFactor) { \
        return name(pSrcDst, val, pSrcDst, len, scaleFactor); \
    }
CONSTANT(zolsAddC_8u_Sfs, zolsAddC_8u_ISfs, uint8_t, Plus)
CONSTANT(zolsAddC_16u_Sfs, zolsAddC_16u_ISfs, uint16_t, Plus)
CONSTANT(zolsAddC_16s_Sfs, zolsAddC_16s_ISfs, int16_t, Plus)
CONSTANT(zolsAddC_32s_Sfs, zolsAddC_32s_ISfs, int32_t, Plus)
CONSTANT(zolsAddC_16sc_Sfs, zolsAddC_16sc_ISfs, Cplx16s, Plus)
CONSTANT(zolsAddC_32sc_Sfs, zolsAddC_32sc_ISfs, Cplx32s, Plus)
CONSTANT(zolsSubC_8u_Sfs, zolsSubC_8u_ISfs, uint8_t, Minus)
CONSTANT(zolsSubC_16u_Sfs, zolsSubC_16u_ISfs, uint16_t, Minus)
CONSTANT(zolsSubC_16s_Sfs, zolsSubC_16s_ISfs, int16_t, Minus)
CONSTANT(zolsSubC_32s_Sfs, zolsSubC_32s_ISfs, int32_t, Minus)
CONSTANT(zolsSubC_16sc_Sfs, zolsSubC_16sc_ISfs, Cplx16s, Minus)
CONSTANT(zolsSubC_32sc_Sfs, zolsSubC_32sc_ISfs, Cplx32s, Minus)
CONSTANT(zolsSubCRev_8u_Sfs, zolsSubCRev_8u_ISfs, uint8_t, ReverseMinus)
CONSTANT(zolsSubCRev_16u_Sfs, zolsSubCRev_16u_ISfs, uint16_t, ReverseMinus)
CONSTANT(zolsSubCRev_16s_Sfs, zolsSubCRev_16s_ISfs, int16_t, ReverseMinus)
CONSTANT(zolsSubCRev_32s_Sfs, zolsSubCRev_32s_ISfs, int32_t, ReverseMinus)
CONSTANT(zolsSubCRev_16sc_Sfs, zolsSubCRev_16sc_ISfs, Cplx16s, ReverseMinus)
CONSTANT(zolsSubCRev_32sc_Sfs, zolsSubCRev_32sc_ISfs, Cplx32s, ReverseMinus)

// Without a scale factor.
#define UNSCALED(name, inPlace, T, Op) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return combine<Op>(pSrc1, pSrc2, pDst, len); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len) { return name(pSrc, pSrcDst, pSrcDst, len); }
UNSCALED(zolsAdd_16s, zolsAdd_16s_I, int16_t, Plus)
UNSCALED(zolsAdd_32u, zolsAdd_32u_I, uint32_t, Plus)
UNSCALED(zolsSub_16s, zolsSub_16s_I, int16_t, Minus)

ENTRY(ZolResult, zolsAdd_16u)(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len) {
    // The scale factor is left at its default of 0, so sums above 65535 saturate.
    return combine<Plus>(pSrc1, pSrc2, pDst, len);
}
ENTRY(ZolResult, zolsAddC_16s_I)(int16_t val, int16_t* pSrcDst, int len) {
    // A val of 0 copies the vector onto itself, but only after the pointer and the length have
    // passed their checks.
    return combineConstant<Plus>(val, pSrcDst, pSrcDst, len);
}
ENTRY(ZolResult, zolsSubC_16s_I)(int16_t val, int16_t* pSrcDst, int len) {
    // Becomes a sum with -val, except for val = -32768, whose negative doesn't fit in 16 bits;
    // that one takes the true difference, so 1 - (-32768) saturates to 32767.
    return combineConstant<Minus>(val, pSrcDst, pSrcDst, len);
}
