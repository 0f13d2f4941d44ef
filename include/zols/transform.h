// Cosine, Hilbert and Goertzel transforms, and Haar wavelets.
//
//     // The envelope of a tone.
//     float signal[480], envelope[480], phase = 0;
//     Cplx32f analytic[480];
//     int planSize, bufferSize;
//     zolsTone_32f(signal, 480, 0.5f, 1000 / 48000.f, &phase, hintNone);
//     zolsHilbertGetSize_32f32fc(480, hintNone, &planSize, &bufferSize);
//     HilbertPlan_32f32fc* plan = (HilbertPlan_32f32fc*)zolsMalloc_8u(planSize);
//     uint8_t* buffer = zolsMalloc_8u(bufferSize);
//     zolsHilbertInit_32f32fc(480, hintNone, plan, buffer);
//     zolsHilbert_32f32fc(signal, analytic, plan, buffer);          // as often as you like
//     zolsMagnitude_32fc(analytic, envelope, 480);
//     printf("%.2f %.2f\n", envelope[10], envelope[100]);           // prints 0.50 0.50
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
typedef struct HilbertPlan_32f32fc HilbertPlan_32f32fc;
typedef struct HilbertPlan_64f64fc HilbertPlan_64f64fc;

// --- The cosine transform of n numbers, for any n. With g = sqrt(2/n), but 1/sqrt(n) for k = 0:
//     forward   X[k] = g sum over j of x[j] cos(pi (2j + 1) k / 2n)
//     inverse   x[j] = sum over k of g X[k] cos(pi (2j + 1) k / 2n)
// Each undoes the other.
//
// Bytes for a plan, for the buffer that only Init uses, and for the buffer that every transform uses; a buffer of 0
// bytes may be null, as zolsMalloc_8u(0) is. Returns -6 for a length below 1, -8 for a null pointer, -6 for a length
// too large. Powers of two may be as large as 2^27 (double: 2^26), other lengths 2^25 - 1 (double: 2^24 - 1). hint has
// no effect.
ZolResult zolsDCTFwdGetSize_64f(int len, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDCTInvGetSize_64f(int len, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDCTFwdGetSize_32f(int len, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDCTInvGetSize_32f(int len, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);

// Builds a plan in pSpecMem and puts its address in *ppPlan. Returns -6 for a length below 1 and -8 for a null ppPlan
// or pSpecMem, having written nothing; -6 for a length too large and -8 for a null pInitBuf unless its size is 0:
// then the memory holds no plan.
ZolResult zolsDCTFwdInit_64f(DCTFwdPlan_64f** ppPlan, int len, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDCTInvInit_64f(DCTInvPlan_64f** ppPlan, int len, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDCTFwdInit_32f(DCTFwdPlan_32f** ppPlan, int len, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDCTInvInit_32f(DCTInvPlan_32f** ppPlan, int len, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);

// Returns -8 for a null pointer, -13 for memory that holds no plan of this kind, -8 for a null pBuffer unless its size
// is 0. pDst may be pSrc.
ZolResult zolsDCTFwd_64f(const double* pSrc, double* pDst, const DCTFwdPlan_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTFwd_64f_I(double* pSrcDst, const DCTFwdPlan_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTInv_64f(const double* pSrc, double* pDst, const DCTInvPlan_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTInv_64f_I(double* pSrcDst, const DCTInvPlan_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTFwd_32f(const float* pSrc, float* pDst, const DCTFwdPlan_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTFwd_32f_I(float* pSrcDst, const DCTFwdPlan_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTInv_32f(const float* pSrc, float* pDst, const DCTInvPlan_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDCTInv_32f_I(float* pSrcDst, const DCTInvPlan_32f* pPlan, uint8_t* pBuffer);

// --- The analytic signal of n real samples: these are its real parts, and its imaginary parts are their Hilbert
// transform, which turns cosines into sines. So its spectrum is that of the samples, with bins 1 to below n/2 doubled
// and those above n/2 empty. The magnitude is the signal's envelope, the phase its instantaneous phase.
//
// Bytes for a plan, and for the buffer that Init and every transform use. Returns -8 for a null pointer, -6 for a
// length below 1 or that the discrete Fourier transform doesn't take (-17 if it is a power of two), -4 for sizes that
// an int can't hold. hint has no effect.
ZolResult zolsHilbertGetSize_32f32fc(int len, AlgHint hint, int* pSpecSize, int* pWorkBufSize);
ZolResult zolsHilbertGetSize_64f64fc(int len, AlgHint hint, int* pSpecSize, int* pWorkBufSize);

// Builds a plan in the memory at pPlan, where it must stay. Returns the errors above, having written nothing.
ZolResult zolsHilbertInit_32f32fc(int len, AlgHint hint, HilbertPlan_32f32fc* pPlan, uint8_t* pBuffer);
ZolResult zolsHilbertInit_64f64fc(int len, AlgHint hint, HilbertPlan_64f64fc* pPlan, uint8_t* pBuffer);

// Returns -8 for a null pointer, -13 for memory that holds no plan of this kind. pDst may begin where pSrc does.
ZolResult zolsHilbert_32f32fc(const float* pSrc, Cplx32f* pDst, const HilbertPlan_32f32fc* pPlan, uint8_t* pBuffer);
ZolResult zolsHilbert_64f64fc(const double* pSrc, Cplx64f* pDst, const HilbertPlan_64f64fc* pPlan, uint8_t* pBuffer);

// --- Goertzel: one value of the spectrum of len samples, at any frequency rFreq from 0 to below 1, in cycles per
// sample: the sum of x[n] exp(-2 pi i rFreq n).
//
// The double forms multiply it by exp(2 pi i rFreq len), which is 1 where rFreq is a multiple of 1/len; zolsGoertz_32f
// takes 1e-7 for the imaginary part of its samples, except for the first one if len is odd. Returns -8 for a null
// pointer, -6 for a length below 1, -27 for any other frequency; a NaN gives NaN.
ZolResult zolsGoertz_64f(const double* pSrc, int len, Cplx64f* pVal, double rFreq);
ZolResult zolsGoertz_64fc(const Cplx64f* pSrc, int len, Cplx64f* pVal, double rFreq);
ZolResult zolsGoertz_32f(const float* pSrc, int len, Cplx32f* pVal, float rFreq);
ZolResult zolsGoertz_32fc(const Cplx32f* pSrc, int len, Cplx32f* pVal, float rFreq);

// The same times 2^-scaleFactor, rounded and saturated. A frequency that is a NaN gives 0.
ZolResult zolsGoertz_16s_Sfs(const int16_t* pSrc, int len, Cplx16s* pVal, float rFreq, int scaleFactor);
ZolResult zolsGoertz_16sc_Sfs(const Cplx16s* pSrc, int len, Cplx16s* pVal, float rFreq, int scaleFactor);

// --- Haar wavelets: len samples to the means of pairs and half their differences (the second less the first). If len
// is odd, the last sample goes to the low band as it is. This band holds (len + 1)/2 elements, the high one len/2.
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
