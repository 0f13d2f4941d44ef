// Multiply-accumulate: products added to what the destination holds.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1. A source of the
// destination's type may be the destination itself; vectors may start at any address.
#ifndef ZOLS_ADD_PRODUCT_H
#define ZOLS_ADD_PRODUCT_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// pSrcDst[i] = pSrc1[i] * pSrc2[i] + pSrcDst[i]: the product is rounded, then the sum; nothing is fused.
// Complex data: re = ((ar br) + dr) - (ai bi), im = ((ai br) + di) + (ar bi).
ZolResult zolsAddProduct_32f(const float* pSrc1, const float* pSrc2, float* pSrcDst, int len);
ZolResult zolsAddProduct_64f(const double* pSrc1, const double* pSrc2, double* pSrcDst, int len);
ZolResult zolsAddProduct_32fc(const Cplx32f* pSrc1, const Cplx32f* pSrc2, Cplx32f* pSrcDst, int len);
ZolResult zolsAddProduct_64fc(const Cplx64f* pSrc1, const Cplx64f* pSrc2, Cplx64f* pSrcDst, int len);

// pSrcDst[i] = pSrc[i] * val + pSrcDst[i].
ZolResult zolsAddProductC_32f(const float* pSrc, float val, float* pSrcDst, int len);
ZolResult zolsAddProductC_64f(const double* pSrc, double val, double* pSrcDst, int len);

// pSrcDst[i] = (pSrc1[i] * pSrc2[i] + pSrcDst[i]) * 2^-scaleFactor, rounded to nearest with ties to even,
// saturated. The sum is exact, except that with a scaleFactor above 0 products of 32-bit data beyond 2^53
// are rounded to 53 bits first: the result may then be off by one.
ZolResult zolsAddProduct_16s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pSrcDst, int len,
                                 int scaleFactor);
ZolResult zolsAddProduct_16s32s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int32_t* pSrcDst, int len,
                                    int scaleFactor);
ZolResult zolsAddProduct_32s_Sfs(const int32_t* pSrc1, const int32_t* pSrc2, int32_t* pSrcDst, int len,
                                 int scaleFactor);

#ifdef __cplusplus
}
#endif

#endif
