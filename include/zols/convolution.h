// Convolution and correlation of finite signals.
//
//     const float signal[5] = {1, 0, 0, 2, 0}, response[3] = {1, 0.5f, 0.25f};
//     float result[5 + 3 - 1];
//     int size;
//     zolsConvolveGetBufferSize(5, 3, dt32f, methodAuto, &size);
//     zolsConvolve_32f(signal, 5, response, 3, result, methodAuto, zolsMalloc_8u(size));
//     printf("%g %g %g\n", result[1], result[3], result[5]);        // prints 0.5 2 0.5
//
// algType is a FilterMethod, for correlation with a CorrNorm added; other bits have no effect. With the direct method
// an output depends on its own samples alone and has the same bits wherever they lie. Buffers hold nothing between
// calls and may start at any address. A destination must not overlap a source.
//
// methodAuto goes by lengths alone. From 50 to some hundreds of lags of a long signal it takes the direct method,
// although methodFFT is up to 20 times as fast: ask for methodFFT there.
#ifndef ZOLS_CONVOLUTION_H
#define ZOLS_CONVOLUTION_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- Convolution: pDst[n] = sum of pSrc1[k] pSrc2[n-k], src1Len + src2Len - 1 outputs.
//
// Bytes of the buffer for samples of type dt32f or dt64f. Returns -8 for a null pointer, -6 for a length below 1 or
// more than 2^31 - 1 outputs, -228 for an unknown method; and with a size of 0, -59 for any other type, -17 for signals
// too long for the FFT, -4 for more than 2^31 - 1 bytes.
ZolResult zolsConvolveGetBufferSize(int src1Len, int src2Len, DataType dataType, int algType, int* pBufferSize);

// Returns -8 for a null pointer, whatever the method, then the same errors.
ZolResult zolsConvolve_32f(const float* pSrc1, int src1Len, const float* pSrc2, int src2Len, float* pDst, int algType,
                           uint8_t* pBuffer);
ZolResult zolsConvolve_64f(const double* pSrc1, int src1Len, const double* pSrc2, int src2Len, double* pDst,
                           int algType, uint8_t* pBuffer);

// dstLen outputs of the convolution of pSrc1 with a signal of src2Len samples, from output `bias` on. pSrc2 points to
// sample number `bias` of that signal, even if it has no such sample. Always direct. Here pDst may overlap the sources:
// each output is then computed from what the earlier ones have left there. Returns -8 for a null pointer, -6 for a
// length below 1.
ZolResult zolsConvBiased_32f(const float* pSrc1, int src1Len, const float* pSrc2, int src2Len, float* pDst, int dstLen,
                             int bias);

// --- Autocorrelation: pDst[k] = sum of conj(pSrc[n]) pSrc[n+k], for lags 0 to dstLen - 1. The sums have srcLen - k
// products; normBiased divides them all by srcLen. Lags from srcLen on give 0.
//
// Bytes of the buffer for samples of type dt32f, dt64f, dt32fc or dt64fc. Returns -8 for a null pointer, -6 for a
// length below 1, -228 for an unknown normalisation or method; and with a size of 0, -59 for any other type, -17 for a
// signal too long for the FFT, -4 for more than 2^31 - 1 bytes.
ZolResult zolsAutoCorrNormGetBufferSize(int srcLen, int dstLen, DataType dataType, int algType, int* pBufferSize);

// Returns -8 for a null pointer, whatever the method, -6 for a length below 1, -228 for an unknown method, -17 or -4
// for a signal too long. An unknown normalisation is refused last: -228, and pDst holds the plain sums.
ZolResult zolsAutoCorrNorm_32f(const float* pSrc, int srcLen, float* pDst, int dstLen, int algType, uint8_t* pBuffer);
ZolResult zolsAutoCorrNorm_64f(const double* pSrc, int srcLen, double* pDst, int dstLen, int algType, uint8_t* pBuffer);
ZolResult zolsAutoCorrNorm_32fc(const Cplx32f* pSrc, int srcLen, Cplx32f* pDst, int dstLen, int algType,
                                uint8_t* pBuffer);
ZolResult zolsAutoCorrNorm_64fc(const Cplx64f* pSrc, int srcLen, Cplx64f* pDst, int dstLen, int algType,
                                uint8_t* pBuffer);

// --- Cross-correlation: pDst[i] = sum of conj(pSrc1[m]) pSrc2[m + lowLag + i]. The signals overlap at lags from
// 1 - src1Len to src2Len - 1; all others give 0. normBiased divides by the length of the shorter signal.
//
//     // How much later the second recording is.
//     enum { len = 8, lowest = 1 - len, lags = 2 * len - 1 };       // from 7 samples earlier to 7 later
//     const float first[len] = {0, 1, 5, 2}, second[len] = {0, 0, 0, 0, 1, 5, 2};
//     float corr[lags], peak;
//     int size, index;
//     zolsCrossCorrNormGetBufferSize(len, len, lags, lowest, dt32f, methodAuto, &size);
//     zolsCrossCorrNorm_32f(first, len, second, len, corr, lags, lowest, methodAuto, zolsMalloc_8u(size));
//     zolsMaxIndx_32f(corr, lags, &peak, &index);
//     printf("%d\n", lowest + index);                               // prints 3
//
// Bytes of the buffer, 0 where the direct method runs: it needs none. Types and errors as for AutoCorrNorm; also -6
// for signals that meet at more than 2^31 - 1 lags.
ZolResult zolsCrossCorrNormGetBufferSize(int src1Len, int src2Len, int dstLen, int lowLag, DataType dataType,
                                         int algType, int* pBufferSize);

// Returns -8 for a null pointer, -6 for a length below 1 or too many lags, -228 for an unknown method. Then lags
// without overlap are set to 0; only if there are others can these errors follow: -17 or -4 for signals too long, -8
// for a null pBuffer that the FFT needs; and last, with the plain sums in pDst, -228 for an unknown normalisation.
ZolResult zolsCrossCorrNorm_32f(const float* pSrc1, int src1Len, const float* pSrc2, int src2Len, float* pDst,
                                int dstLen, int lowLag, int algType, uint8_t* pBuffer);
ZolResult zolsCrossCorrNorm_64f(const double* pSrc1, int src1Len, const double* pSrc2, int src2Len, double* pDst,
                                int dstLen, int lowLag, int algType, uint8_t* pBuffer);
ZolResult zolsCrossCorrNorm_32fc(const Cplx32f* pSrc1, int src1Len, const Cplx32f* pSrc2, int src2Len, Cplx32f* pDst,
                                 int dstLen, int lowLag, int algType, uint8_t* pBuffer);
ZolResult zolsCrossCorrNorm_64fc(const Cplx64f* pSrc1, int src1Len, const Cplx64f* pSrc2, int src2Len, Cplx64f* pDst,
                                 int dstLen, int lowLag, int algType, uint8_t* pBuffer);

#ifdef __cplusplus
}
#endif

#endif
