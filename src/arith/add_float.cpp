// Sums and differences of floating-point vectors.
#include "arith/combine.h"
#include "core/entry.h"

// Generates the entry points that add and subtract float and double vectors, real and complex.
// Each hands its operation as a type to combine or combineConstant, which check the arguments and
// run the loop. The in-place forms pass the shared vector as second source and as destination.
// Minus takes its first operand from its second, so a vector difference is pSrc2 - pSrc1, or
// pSrcDst - pSrc in place; with constants Minus gives x - val and ReverseMinus val - x.
#define VECTORS(name, inPlace, T, Op) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return combine<Op>(pSrc1, pSrc2, pDst, len); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len) { return combine<Op>(pSrc, pSrcDst, pSrcDst, len); }
// With pSrc1 = 3 and pSrc2 = 10, Plus stores 13 and Minus 7.
VECTORS(zolsAdd_32f, zolsAdd_32f_I, float, Plus)
VECTORS(zolsAdd_64f, zolsAdd_64f_I, double, Plus)
VECTORS(zolsAdd_32fc, zolsAdd_32fc_I, Cplx32f, Plus)
VECTORS(zolsAdd_64fc, zolsAdd_64fc_I, Cplx64f, Plus)
VECTORS(zolsSub_32f, zolsSub_32f_I, float, Minus)
VECTORS(zolsSub_64f, zolsSub_64f_I, double, Minus)
VECTORS(zolsSub_32fc, zolsSub_32fc_I, Cplx32f, Minus)
VECTORS(zolsSub_64fc, zolsSub_64fc_I, Cplx64f, Minus)

#define CONSTANT(name, inPlace, T, Op) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len) { \
        return combineConstant<Op>(val, pSrc, pDst, len); \
    } \
    ENTRY(ZolResult, inPlace)(T val, T* pSrcDst, int len) { return combineConstant<Op>(val, pSrcDst, pSrcDst, len); }
CONSTANT(zolsAddC_32f, zolsAddC_32f_I, float, Plus)
CONSTANT(zolsAddC_64f, zolsAddC_64f_I, double, Plus)
CONSTANT(zolsAddC_32fc, zolsAddC_32fc_I, Cplx32f, Plus)
CONSTANT(zolsAddC_64fc, zolsAddC_64fc_I, Cplx64f, Plus)
CONSTANT(zolsSubC_32f, zolsSubC_32f_I, float, Minus)
CONSTANT(zolsSubC_64f, zolsSubC_64f_I, double, Minus)
CONSTANT(zolsSubC_32fc, zolsSubC_32fc_I, Cplx32f, Minus)
CONSTANT(zolsSubC_64fc, zolsSubC_64fc_I, Cplx64f, Minus)
CONSTANT(zolsSubCRev_32f, zolsSubCRev_32f_I, float, ReverseMinus)
CONSTANT(zolsSubCRev_64f, zolsSubCRev_64f_I, double, ReverseMinus)
CONSTANT(zolsSubCRev_32fc, zolsSubCRev_32fc_I, Cplx32f, ReverseMinus)
CONSTANT(zolsSubCRev_64fc, zolsSubCRev_64fc_I, Cplx64f, ReverseMinus)
