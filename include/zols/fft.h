// Fast Fourier transforms of n = 2^order points, 0 <= order.
//
//     enum { order = 10, n = 1 << order };
//     float signal[n], spectrum[n + 2], phase = 0;
//     zolsTone_32f(signal, n, 1, 100.f / n, &phase, hintNone);      // 100 periods
//     int planSize, initSize, bufferSize;
//     zolsFFTGetSize_R_32f(order, scaleFwdByN, hintNone, &planSize, &initSize, &bufferSize);
//     uint8_t* memory = zolsMalloc_8u(planSize + initSize + bufferSize);
//     uint8_t* buffer = memory + planSize + initSize;
//     FFTPlan_R_32f* plan;                                          // lies in the memory
//     zolsFFTInit_R_32f(&plan, order, scaleFwdByN, hintNone, memory, memory + planSize);
//     zolsFFTFwd_RToCCS_32f(signal, spectrum, plan, buffer);        // as often as you like
//     printf("%.2f\n", spectrum[2 * 100]);                          // prints 0.50
//
// Memory comes from the caller and may start at any address. A plan is valid where it was built; it
// is only read by the transforms, so threads may share it, each with a buffer of its own.
//
// Forward: X[k] = s sum of x[j] exp(-2 pi i jk/n). Inverse: the same with +2 pi i. The factor s
// follows from the plan's flag, a ScaleFlag. Data may start at any address. Each destination array must be the
// matching source array (pSrcRe for pDstRe, pSrcIm for pDstIm) or overlap no source.
#ifndef ZOLS_FFT_H
#define ZOLS_FFT_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct FFTPlan_C_32fc FFTPlan_C_32fc;  // complex data, interleaved
typedef struct FFTPlan_C_64fc FFTPlan_C_64fc;
typedef struct FFTPlan_C_32f FFTPlan_C_32f;    // complex data, real and imaginary parts in arrays of their own
typedef struct FFTPlan_C_64f FFTPlan_C_64f;
typedef struct FFTPlan_R_32f FFTPlan_R_32f;    // real data
typedef struct FFTPlan_R_64f FFTPlan_R_64f;

// Bytes for a plan, for the buffer that only Init uses, and for the buffer that every transform uses;
// a buffer of 0 bytes may be null, as zolsMalloc_8u(0) is. Complex float plans take orders up to 28,
// double ones up to 27, real ones one more. Returns -17 for an order below 0 or above 30, -8 for a null
// pointer, -18 for an unknown flag, -17 for an order beyond the plan's. hint has no effect.
ZolResult zolsFFTGetSize_C_32fc(int order, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize,
                                int* pWorkBufSize);
ZolResult zolsFFTGetSize_C_64fc(int order, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize,
                                int* pWorkBufSize);
ZolResult zolsFFTGetSize_C_32f(int order, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsFFTGetSize_C_64f(int order, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsFFTGetSize_R_32f(int order, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsFFTGetSize_R_64f(int order, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);

// Builds a plan in pSpecMem and stores its address in *ppPlan. Returns -8 for a null ppPlan, -17 for a
// bad order, -8 for a null pSpecMem, -18 for an unknown flag, -8 for a null pInitBuf unless its size
// is 0. After an error, *ppPlan keeps its value, but a plan that the memory held may be gone.
ZolResult zolsFFTInit_C_32fc(FFTPlan_C_32fc** ppPlan, int order, int flag, AlgHint hint, uint8_t* pSpecMem,
                             uint8_t* pInitBuf);
ZolResult zolsFFTInit_C_64fc(FFTPlan_C_64fc** ppPlan, int order, int flag, AlgHint hint, uint8_t* pSpecMem,
                             uint8_t* pInitBuf);
ZolResult zolsFFTInit_C_32f(FFTPlan_C_32f** ppPlan, int order, int flag, AlgHint hint, uint8_t* pSpecMem,
                            uint8_t* pInitBuf);
ZolResult zolsFFTInit_C_64f(FFTPlan_C_64f** ppPlan, int order, int flag, AlgHint hint, uint8_t* pSpecMem,
                            uint8_t* pInitBuf);
ZolResult zolsFFTInit_R_32f(FFTPlan_R_32f** ppPlan, int order, int flag, AlgHint hint, uint8_t* pSpecMem,
                            uint8_t* pInitBuf);
ZolResult zolsFFTInit_R_64f(FFTPlan_R_64f** ppPlan, int order, int flag, AlgHint hint, uint8_t* pSpecMem,
                            uint8_t* pInitBuf);

// --- Transforms return -8 for a null plan, -13 for memory that holds no plan of their kind, -8 for a
// null data pointer, -8 for a null pBuffer unless its size is 0.

// Complex to complex.
ZolResult zolsFFTFwd_CToC_32fc(const Cplx32f* pSrc, Cplx32f* pDst, const FFTPlan_C_32fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_32fc(const Cplx32f* pSrc, Cplx32f* pDst, const FFTPlan_C_32fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_CToC_64fc(const Cplx64f* pSrc, Cplx64f* pDst, const FFTPlan_C_64fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_64fc(const Cplx64f* pSrc, Cplx64f* pDst, const FFTPlan_C_64fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_CToC_32f(const float* pSrcRe, const float* pSrcIm, float* pDstRe, float* pDstIm,
                              const FFTPlan_C_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_32f(const float* pSrcRe, const float* pSrcIm, float* pDstRe, float* pDstIm,
                              const FFTPlan_C_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_CToC_64f(const double* pSrcRe, const double* pSrcIm, double* pDstRe, double* pDstIm,
                              const FFTPlan_C_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_64f(const double* pSrcRe, const double* pSrcIm, double* pDstRe, double* pDstIm,
                              const FFTPlan_C_64f* pPlan, uint8_t* pBuffer);

// The same in place.
ZolResult zolsFFTFwd_CToC_32fc_I(Cplx32f* pSrcDst, const FFTPlan_C_32fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_32fc_I(Cplx32f* pSrcDst, const FFTPlan_C_32fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_CToC_64fc_I(Cplx64f* pSrcDst, const FFTPlan_C_64fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_64fc_I(Cplx64f* pSrcDst, const FFTPlan_C_64fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_CToC_32f_I(float* pSrcDstRe, float* pSrcDstIm, const FFTPlan_C_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_32f_I(float* pSrcDstRe, float* pSrcDstIm, const FFTPlan_C_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_CToC_64f_I(double* pSrcDstRe, double* pSrcDstIm, const FFTPlan_C_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_64f_I(double* pSrcDstRe, double* pSrcDstIm, const FFTPlan_C_64f* pPlan, uint8_t* pBuffer);

// n real samples to their spectrum, n/2 + 1 bins in one of three packed forms. With Rk and Ik for the
// parts of bin k:
//     Perm   R0 R(n/2) R1 I1 R2 I2 ...
//     Pack   R0 R1 I1 R2 I2 ... R(n/2)
//     CCS    R0 0 R1 I1 R2 I2 ... R(n/2) 0      n + 2 numbers (n = 1: R0 0)
ZolResult zolsFFTFwd_RToPerm_32f(const float* pSrc, float* pDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToPerm_64f(const double* pSrc, double* pDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToPack_32f(const float* pSrc, float* pDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToPack_64f(const double* pSrc, double* pDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToCCS_32f(const float* pSrc, float* pDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToCCS_64f(const double* pSrc, double* pDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);

// And back. The imaginary parts of bins 0 and n/2 in CCS are not read.
ZolResult zolsFFTInv_PermToR_32f(const float* pSrc, float* pDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_PermToR_64f(const double* pSrc, double* pDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_PackToR_32f(const float* pSrc, float* pDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_PackToR_64f(const double* pSrc, double* pDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CCSToR_32f(const float* pSrc, float* pDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CCSToR_64f(const double* pSrc, double* pDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);

// The same in place; for CCS, pSrcDst has room for n + 2 numbers.
ZolResult zolsFFTFwd_RToPerm_32f_I(float* pSrcDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToPerm_64f_I(double* pSrcDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToPack_32f_I(float* pSrcDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToPack_64f_I(double* pSrcDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToCCS_32f_I(float* pSrcDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTFwd_RToCCS_64f_I(double* pSrcDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_PermToR_32f_I(float* pSrcDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_PermToR_64f_I(double* pSrcDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_PackToR_32f_I(float* pSrcDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_PackToR_64f_I(double* pSrcDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CCSToR_32f_I(float* pSrcDst, const FFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CCSToR_64f_I(double* pSrcDst, const FFTPlan_R_64f* pPlan, uint8_t* pBuffer);

// --- Half precision: points of two halves, real part first, transformed as floats. Contracts as above, but
// the highest order is 27, and null pointers are refused before bad orders (pInitBuf last).

typedef struct FFTPlan_C_16fc FFTPlan_C_16fc;

ZolResult zolsFFTGetSize_C_16fc(int order, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize,
                                int* pWorkBufSize);

// Switches the calling thread's flush-to-zero and denormals-are-zero modes on for good, even if it then
// refuses an order of 28 to 30 or a null pInitBuf.
ZolResult zolsFFTInit_C_16fc(FFTPlan_C_16fc** ppPlan, int order, int flag, AlgHint hint, uint8_t* pSpecMem,
                             uint8_t* pInitBuf);

// pBuffer is needed at every order. Results are rounded to nearest; beyond 65504 they are infinite.
ZolResult zolsFFTFwd_CToC_16fc(const uint16_t* pSrc, uint16_t* pDst, const FFTPlan_C_16fc* pPlan, uint8_t* pBuffer);
ZolResult zolsFFTInv_CToC_16fc(const uint16_t* pSrc, uint16_t* pDst, const FFTPlan_C_16fc* pPlan, uint8_t* pBuffer);

#ifdef __cplusplus
}
#endif

#endif
