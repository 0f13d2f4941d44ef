// Single values of a spectrum, and Haar wavelets.
//
// Data may start at any address.
#ifndef ZOLS_TRANSFORM_H
#define ZOLS_TRANSFORM_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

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
