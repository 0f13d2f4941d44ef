// Complex vectors: conjugated, built from real vectors and taken apart, completed from half a
// spectrum. Nothing is computed but the signs of imaginary parts: floating-point samples travel as
// bits, NaN and zero change their sign too, and -32768 becomes 32767.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1. Vectors may start at
// any address.
#ifndef ZOLS_LAYOUT_H
#define ZOLS_LAYOUT_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// pDst[i] = conj(pSrc[i]). pDst may be pSrc.
ZolResult zolsConj_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsConj_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsConj_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);

// pSrcDst[i] = conj(pSrcDst[i]).
ZolResult zolsConj_16sc_I(Cplx16s* pSrcDst, int len);
ZolResult zolsConj_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsConj_64fc_I(Cplx64f* pSrcDst, int len);

// pDst[i] = conj(pSrc[len - 1 - i]). The vectors must not overlap.
ZolResult zolsConjFlip_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsConjFlip_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsConjFlip_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);

// The whole spectrum of a real signal of len points from its packed half: len bins, where
// pDst[len - k] = conj(pDst[k]). The packed forms are, with Rk and Ik for the parts of bin k,
//     Perm   R0 R(len/2) R1 I1 R2 I2 ...        odd len: R0 R1 I1 R2 I2 ...
//     Pack   R0 R1 I1 R2 I2 ... R(len/2)        odd len: R0 R1 I1 R2 I2 ...
//     Ccs    R0 I0 R1 I1 R2 I2 ... R(len/2) I(len/2)        odd len: R0 I0 R1 I1 R2 I2 ...
// pDst may be pSrc.
ZolResult zolsConjPack_32fc(const float* pSrc, Cplx32f* pDst, int len);
ZolResult zolsConjPack_64fc(const double* pSrc, Cplx64f* pDst, int len);
ZolResult zolsConjPerm_32fc(const float* pSrc, Cplx32f* pDst, int len);
ZolResult zolsConjPerm_64fc(const double* pSrc, Cplx64f* pDst, int len);
ZolResult zolsConjCcs_32fc(const float* pSrc, Cplx32f* pDst, int len);
ZolResult zolsConjCcs_64fc(const double* pSrc, Cplx64f* pDst, int len);

// The same with the packed half at the start of pSrcDst, which has room for len bins.
ZolResult zolsConjPack_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsConjPack_64fc_I(Cplx64f* pSrcDst, int len);
ZolResult zolsConjPerm_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsConjPerm_64fc_I(Cplx64f* pSrcDst, int len);
ZolResult zolsConjCcs_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsConjCcs_64fc_I(Cplx64f* pSrcDst, int len);

// pDst[i] = (pSrcRe[i], pSrcIm[i]). Either source may be null and counts as zeros: -8 for a null
// pDst, then -6, then -8 when both are null.
ZolResult zolsRealToCplx_16s(const int16_t* pSrcRe, const int16_t* pSrcIm, Cplx16s* pDst, int len);
ZolResult zolsRealToCplx_32f(const float* pSrcRe, const float* pSrcIm, Cplx32f* pDst, int len);
ZolResult zolsRealToCplx_64f(const double* pSrcRe, const double* pSrcIm, Cplx64f* pDst, int len);

// pDstRe[i] = real part, pDstIm[i] = imaginary part of pSrc[i]. The vectors must not overlap.
ZolResult zolsCplxToReal_16sc(const Cplx16s* pSrc, int16_t* pDstRe, int16_t* pDstIm, int len);
ZolResult zolsCplxToReal_32fc(const Cplx32f* pSrc, float* pDstRe, float* pDstIm, int len);
ZolResult zolsCplxToReal_64fc(const Cplx64f* pSrc, double* pDstRe, double* pDstIm, int len);

// One of the two parts alone.
ZolResult zolsReal_16sc(const Cplx16s* pSrc, int16_t* pDstRe, int len);
ZolResult zolsImag_16sc(const Cplx16s* pSrc, int16_t* pDstIm, int len);
ZolResult zolsReal_32fc(const Cplx32f* pSrc, float* pDstRe, int len);
ZolResult zolsImag_32fc(const Cplx32f* pSrc, float* pDstIm, int len);
ZolResult zolsReal_64fc(const Cplx64f* pSrc, double* pDstRe, int len);
ZolResult zolsImag_64fc(const Cplx64f* pSrc, double* pDstIm, int len);

#ifdef __cplusplus
}
#endif

#endif
