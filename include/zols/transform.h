// Cosine transforms, single values of a spectrum, and Haar wavelets.
//
// Data may start at any address.
#ifndef ZOLS_TRANSFORM_H
#define ZOLS_TRANSFORM_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct DCTFwdPlan_32f DCTFwdPlan_32f;
typedef struct DCTFwdPlan_64f DCTFwdPlan_64f;
typedef struct DCTInvPlan_32f DCTInvPlan_32f;
typedef struct DCTInvPlan_64f DCTInvPlan_64f;

// --- The cosine transform of n numbers, for any n. With g = sqrt(2/n), but 1/sqrt(n) for k = 0:
//     forward   X[k] = g sum over j of x[j] cos(pi (2j + 1) k / 2n)
//     inverse   x[j] = sum over k of g X[k] cos(pi (2j + 1) k / 2n)
// Either gives back what the other has taken.
//
// Bytes for a plan, for the buffer that only Init uses, and for the buffer that every transform uses; a buffer of 0
// bytes may be null. Returns -6 for a length below 1 or too large, then -8 for a null pointer. Powers of two may be
// as large as 2^27 (double: 2^26), other lengths 2^25 - 1 (double: 2^24 - 1). hint has no effect.
ZolResult zolsDCTFwdGetSize_64f(int len, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDCTInvGetSize_64f(int len, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDCTFwdGetSize_32f(int len, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDCTInvGetSize_32f(int len, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);

// Builds a plan in pSpecMem and puts its address in *ppPlan. Returns -6 for a length that has no size, -8 for a null
// ppPlan or pSpecMem, or a null pInitBuf where its size isn't 0; then the memory holds no plan.
ZolResult zolsDCTFwdInit_64f(DCTFwdPlan_64f** ppPlan, int len, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDCTInvInit_64f(DCTInvPlan_64f** ppPlan, int len, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDCTFwdInit_32f(DCTFwdPlan_32f** ppPlan, int len, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDCTInvInit_32f(DCTInvPlan_32f** ppPlan, int len, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);

// Returns -8 for a null pointer, -13 for memory that holds no plan of this kind, -8 for a null pBuffer where its size
// isn't 0. pDst may be pSrc.
ZolResult zolsDCTFwd_64f(const double* pSrc, double* pDst, const DCTFwdPlan_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTFwd_64f_I(double* pSrcDst, const DCTFwdPlan_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTInv_64f(const double* pSrc, double* pDst, const DCTInvPlan_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTInv_64f_I(double* pSrcDst, const DCTInvPlan_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTFwd_32f(const float* pSrc, float* pDst, const DCTFwdPlan_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTFwd_32f_I(float* pSrcDst, const DCTFwdPlan_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTInv_32f(const float* pSrc, float* pDst, const DCTInvPlan_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTInv_32f_I(float* pSrcDst, const DCTInvPlan_32f* pPlan, uint8_t* pBuffer);

// --- One value of the spectrum of len samples, at any frequency rFreq from 0 to below 1, in turns a sample: the sum
// of x[n] exp(-2 pi i rFreq n).
//
// The double forms multiply it by exp(2 pi i rFreq len), which is 1 where rFreq is a multiple of 1/len;
// zolsGoertz_32f takes 1e-7 for the imaginary part of its samples, but for the first of an odd number. Returns -8 for
// a null pointer, -6 for a length below 1, -27 for another frequency; a NaN gives NaN.
ZolResult zolsGoertz_64f(const double* pSrc, int len, Cplx64f* pVal, double rFreq);
ZolResult zolsGoertz_64fc(const Cplx64f* pSrc, int len, Cplx64f* pVal, double rFreq);
ZolResult zolsGoertz_32f(const float* pSrc, int len, Cplx32f* pVal, float rFreq);
ZolResult zolsGoertz_32fc(const Cplx32f* pSrc, int len, Cplx32f* pVal, float rFreq);

// The same times 2^-scaleFactor, rounded and saturated. A frequency that is a NaN gives 0.
ZolResult zolsGoertz_16s_Sfs(const int16_t* pSrc, int len, Cplx16s* pVal, float rFreq, int scaleFactor);
ZolResult zolsGoertz_16sc_Sfs(const Cplx16s* pSrc, int len, Cplx16s* pVal, float rFreq, int scaleFactor);

// --- Haar wavelets: len samples to the means of pairs and half their differences (the second less the first). The
// last one of an odd number goes to the low band as it is, which holds (len + 1)/2 elements, the high band len/2.
// pDstLow may be pSrc. Returns -8 for a null pointer, -6 for a length below 1.
ZolResult zolsWTHaarFwd_32f(const float* pSrc, int len, float* pDstLow, float* pDstHigh);
ZolResult zolsWTHaarFwd_64f(const double* pSrc, int len, double* pDstLow, double* pDstHigh);

// And back: len is the number of samples.
ZolResult zolsWTHaarInv_32f(const float* pSrcLow, const float* pSrcHigh, float* pDst, int len);
ZolResult zolsWTHaarInv_64f(const double* pSrcLow, const double* pSrcHigh, double* pDst, int len);

// The same results times 2^-scaleFactor, rounded once and saturated.
ZolResult zolsWTHaarFwd_16s_Sfs(const int16_t* pSrc, int len, int16_t* pDstLow, int16_t* pDstHigh, int scaleFactor);
ZolResult zolsWTHaarInv_16s_Sfs(const int16_t* pSrcLow, const int16_t* pSrcHigh, int16_t* pDst, int len,
                                int scaleFactor);

#ifdef __cplusplus
}
#endif

#endif
