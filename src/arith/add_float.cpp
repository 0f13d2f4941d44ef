// Sums and differences of floating-point vectors.
#include "arith/combine.h"
#include "core/entry.h"

#define VECTORS(name, T, Op) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return combine<Op>(pSrc1, pSrc2, pDst, len); \
    } \
    ENTRY(ZolResult, name##_I)(const T* pSrc, T* pSrcDst, int len) { return combine<Op>(pSrc, pSrcDst, pSrcDst, len); }
VECTORS(zolsAdd_32f, float, Plus)
VECTORS(zolsAdd_64f, double, Plus)
VECTORS(zolsAdd_32fc, Cplx32f, Plus)
VECTORS(zolsAdd_64fc, Cplx64f, Plus)
VECTORS(zolsSub_32f, float, Minus)
VECTORS(zolsSub_64f, double, Minus)
VECTORS(zolsSub_32fc, Cplx32f, Minus)
VECTORS(zolsSub_64fc, Cplx64f, Minus)

#define CONSTANT(name, T, Op) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len) { \
        return combineConstant<Op>(val, pSrc, pDst, len); \
    } \
    ENTRY(ZolResult, name##_I)(T val, T* pSrcDst, int len) { return combineConstant<Op>(val, pSrcDst, pSrcDst, len); }
CONSTANT(zolsAddC_32f, float, Plus)
CONSTANT(zolsAddC_64f, double, Plus)
CONSTANT(zolsAddC_32fc, Cplx32f, Plus)
CONSTANT(zolsAddC_64fc, Cplx64f, Plus)
CONSTANT(zolsSubC_32f, float, Minus)
CONSTANT(zolsSubC_64f, double, Minus)
CONSTANT(zolsSubC_32fc, Cplx32f, Minus)
CONSTANT(zolsSubC_64fc, Cplx64f, Minus)
CONSTANT(zolsSubCRev_32f, float, ReverseMinus)
CONSTANT(zolsSubCRev_64f, double, ReverseMinus)
CONSTANT(zolsSubCRev_32fc, Cplx32f, ReverseMinus)
CONSTANT(zolsSubCRev_64fc, Cplx64f, ReverseMinus)
