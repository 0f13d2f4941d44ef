// Discrete Fourier transforms of any length.
//
//     enum { n = 1000 };
//     Cplx32f signal[n], spectrum[n];
//     float phase = 0;
//     zolsTone_32fc(signal, n, 1, 100.f / n, &phase, hintNone);     // 100 turns
//     int planSize, initSize, bufferSize;
//     zolsDFTGetSize_C_32fc(n, scaleFwdByN, hintNone, &planSize, &initSize, &bufferSize);
//     uint8_t* memory = zolsMalloc_8u_L((int64_t)planSize + initSize + bufferSize);
//     uint8_t* buffer = memory + planSize + initSize;
//     zolsDFTInit_C_32fc(n, scaleFwdByN, hintNone, memory, memory + planSize);
//     const DFTPlan_C_32fc* plan = (const DFTPlan_C_32fc*)memory;
//     zolsDFTFwd_CToC_32fc(signal, spectrum, plan, buffer);         // as often as you like
//     printf("%.2f\n", spectrum[100].re);                           // prints 1.00
//
// Memory comes from the caller and may start at any address. A plan is valid where it was built; it is only read by
// the transforms, so threads may share it, each with a buffer of its own.
//
// Forward: X[k] = s sum of x[j] exp(-2 pi i jk/n). Inverse: the same with +2 pi i. The factor s follows from the
// plan's flag, a ScaleFlag. Data may start at any address. Each destination array must be the matching source array
// or overlap no source.
#ifndef ZOLS_DFT_H
#define ZOLS_DFT_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct DFTPlan_C_32fc DFTPlan_C_32fc;  // complex data, interleaved
typedef struct DFTPlan_C_64fc DFTPlan_C_64fc;
typedef struct DFTPlan_C_32f DFTPlan_C_32f;    // complex data, real and imaginary parts in arrays of their own
typedef struct DFTPlan_C_64f DFTPlan_C_64f;
typedef struct DFTPlan_R_32f DFTPlan_R_32f;    // real data
typedef struct DFTPlan_R_64f DFTPlan_R_64f;

// Bytes for a plan, for the buffer that only Init uses, and for the buffer that every transform uses; a buffer of 0
// bytes may be null, as zolsMalloc_8u(0) is. Returns -8 for a null pointer, -6 for a length below 1, -18 for an unknown
// flag, -6 for a length that is too large, -17 if it is a power of two. Powers of two may be as large as for the FFT,
// others with small prime factors up to 2^27 - 1 (double: 2^26 - 1), all others as long as their sizes fit an int: to
// 66,796,792 (double: 33,402,676), real ones of even length to 2^26 (double: 2^25). hint has no effect.
ZolResult zolsDFTGetSize_C_32fc(int len, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDFTGetSize_C_64fc(int len, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDFTGetSize_C_32f(int len, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDFTGetSize_C_64f(int len, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDFTGetSize_R_32f(int len, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);
ZolResult zolsDFTGetSize_R_64f(int len, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize);

// Builds a plan in pSpecMem, whose address the transforms take. Returns -8 for a null pSpecMem, then as above; -8 also
// for a null pInitBuf unless its size is 0. After an error, a plan that the memory held may be gone.
ZolResult zolsDFTInit_C_32fc(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDFTInit_C_64fc(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDFTInit_C_32f(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDFTInit_C_64f(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDFTInit_R_32f(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDFTInit_R_64f(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);

// --- Transforms return -8 for a null plan, -13 for memory that holds no plan of their kind, -8 for a null data
// pointer, -8 for a null pBuffer unless its size is 0.

// Complex to complex.
ZolResult zolsDFTFwd_CToC_32fc(const Cplx32f* pSrc, Cplx32f* pDst, const DFTPlan_C_32fc* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_CToC_32fc(const Cplx32f* pSrc, Cplx32f* pDst, const DFTPlan_C_32fc* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTFwd_CToC_64fc(const Cplx64f* pSrc, Cplx64f* pDst, const DFTPlan_C_64fc* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_CToC_64fc(const Cplx64f* pSrc, Cplx64f* pDst, const DFTPlan_C_64fc* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTFwd_CToC_32f(const float* pSrcRe, const float* pSrcIm, float* pDstRe, float* pDstIm,
                              const DFTPlan_C_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_CToC_32f(const float* pSrcRe, const float* pSrcIm, float* pDstRe, float* pDstIm,
                              const DFTPlan_C_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTFwd_CToC_64f(const double* pSrcRe, const double* pSrcIm, double* pDstRe, double* pDstIm,
                              const DFTPlan_C_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_CToC_64f(const double* pSrcRe, const double* pSrcIm, double* pDstRe, double* pDstIm,
                              const DFTPlan_C_64f* pPlan, uint8_t* pBuffer);

// n real samples to their spectrum, bins 0 to n/2 in one of three packed forms. With Rk and Ik for the parts of bin k:
//              even n                                   odd n
//     Perm     R0 R(n/2) R1 I1 R2 I2 ...                R0 R1 I1 R2 I2 ...
//     Pack     R0 R1 I1 R2 I2 ... R(n/2)                the same
//     CCS      R0 0 R1 I1 R2 I2 ... R(n/2) 0            R0 0 R1 I1 R2 I2 ...
// Perm and Pack take n numbers, CCS n + 2 (odd n: n + 1).
ZolResult zolsDFTFwd_RToPerm_32f(const float* pSrc, float* pDst, const DFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTFwd_RToPerm_64f(const double* pSrc, double* pDst, const DFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTFwd_RToPack_32f(const float* pSrc, float* pDst, const DFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTFwd_RToPack_64f(const double* pSrc, double* pDst, const DFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTFwd_RToCCS_32f(const float* pSrc, float* pDst, const DFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTFwd_RToCCS_64f(const double* pSrc, double* pDst, const DFTPlan_R_64f* pPlan, uint8_t* pBuffer);

// And back. The imaginary parts of bins 0 and n/2 in CCS are not read.
ZolResult zolsDFTInv_PermToR_32f(const float* pSrc, float* pDst, const DFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_PermToR_64f(const double* pSrc, double* pDst, const DFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_PackToR_32f(const float* pSrc, float* pDst, const DFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_PackToR_64f(const double* pSrc, double* pDst, const DFTPlan_R_64f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_CCSToR_32f(const float* pSrc, float* pDst, const DFTPlan_R_32f* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_CCSToR_64f(const double* pSrc, double* pDst, const DFTPlan_R_64f* pPlan, uint8_t* pBuffer);

// --- Half precision: points of two halves, real part first, transformed as floats. Contracts as above, but pBuffer is
// always needed, and lengths go up to 89,478,400 (longer ones: -6 or -17). Results are rounded to nearest; beyond 65504
// they are infinite.

typedef struct DFTPlan_C_16fc DFTPlan_C_16fc;

ZolResult zolsDFTGetSize_C_16fc(int len, int flag, AlgHint hint, int* pSpecSize, int* pInitSize, int* pWorkBufSize);
ZolResult zolsDFTInit_C_16fc(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf);
ZolResult zolsDFTFwd_CToC_16fc(const uint16_t* pSrc, uint16_t* pDst, const DFTPlan_C_16fc* pPlan, uint8_t* pBuffer);
ZolResult zolsDFTInv_CToC_16fc(const uint16_t* pSrc, uint16_t* pDst, const DFTPlan_C_16fc* pPlan, uint8_t* pBuffer);

// Without a plan or scaling, for 58 lengths from 4 to 4096: 4, 8, 12, 16, 24, 32, 36, 48, 60, 64, 72, 96, 108, 120,
// 128, 144, 180, 192, 216, 240, 256, 288, 300, 324, 360, 384, 432, 480, 512, 540, 576, 600, 648, 720, 768, 864, 900,
// 960, 972, 1024, 1080, 1152, 1200, 1296, 1440, 1500, 1536, 1620, 1920, 1944, 2048, 2160, 2400, 2700, 2916, 3000, 3240,
// 4096. Returns -8 for a null pointer, -6 for any other length. Each call builds a plan, in about 100 KB of the stack:
// for several transforms of one length, a plan of your own is faster.
ZolResult zolsDFTFwd_Direct_CToC_16fc(const uint16_t* pSrc, uint16_t* pDst, int len);
ZolResult zolsDFTInv_Direct_CToC_16fc(const uint16_t* pSrc, uint16_t* pDst, int len);

#ifdef __cplusplus
}
#endif

#endif
