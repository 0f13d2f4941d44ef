// Windows: dst[k] = src[k] w(k) for k = 0 to n - 1. They are symmetric; if n is odd, the middle sample stays as it is.
// A periodic window of n samples is a symmetric one of n + 1 without the last. Complex samples have both parts
// weighted. Integers are rounded in the caller's rounding mode and saturated.
//
// In place (_I) or out of place, where pDst may be pSrc. All return -8 for a null pointer, then -6 for fewer than
// three samples. Where the outermost weight is 0, exactly three samples give +0 at both ends, except with
// zolsWinHann_64f and _64fc.
#ifndef ZOLS_WINDOW_H
#define ZOLS_WINDOW_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// w(k) = 1 - |2k/(n-1) - 1|, a triangle.
ZolResult zolsWinBartlett_16s(const int16_t* pSrc, int16_t* pDst, int len);
ZolResult zolsWinBartlett_16s_I(int16_t* pSrcDst, int len);
ZolResult zolsWinBartlett_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsWinBartlett_16sc_I(Cplx16s* pSrcDst, int len);
ZolResult zolsWinBartlett_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsWinBartlett_32f_I(float* pSrcDst, int len);
ZolResult zolsWinBartlett_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsWinBartlett_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsWinBartlett_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsWinBartlett_64f_I(double* pSrcDst, int len);
ZolResult zolsWinBartlett_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);
ZolResult zolsWinBartlett_64fc_I(Cplx64f* pSrcDst, int len);

// w(k) = 0.5 - 0.5 cos(2 pi k/(n-1)).
ZolResult zolsWinHann_16s(const int16_t* pSrc, int16_t* pDst, int len);
ZolResult zolsWinHann_16s_I(int16_t* pSrcDst, int len);
ZolResult zolsWinHann_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsWinHann_16sc_I(Cplx16s* pSrcDst, int len);
ZolResult zolsWinHann_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsWinHann_32f_I(float* pSrcDst, int len);
ZolResult zolsWinHann_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsWinHann_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsWinHann_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsWinHann_64f_I(double* pSrcDst, int len);
ZolResult zolsWinHann_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);
ZolResult zolsWinHann_64fc_I(Cplx64f* pSrcDst, int len);

// w(k) = 0.54 - 0.46 cos(2 pi k/(n-1)). With integers, the two end samples are truncated, not rounded.
ZolResult zolsWinHamming_16s(const int16_t* pSrc, int16_t* pDst, int len);
ZolResult zolsWinHamming_16s_I(int16_t* pSrcDst, int len);
ZolResult zolsWinHamming_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsWinHamming_16sc_I(Cplx16s* pSrcDst, int len);
ZolResult zolsWinHamming_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsWinHamming_32f_I(float* pSrcDst, int len);
ZolResult zolsWinHamming_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsWinHamming_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsWinHamming_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsWinHamming_64f_I(double* pSrcDst, int len);
ZolResult zolsWinHamming_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);
ZolResult zolsWinHamming_64fc_I(Cplx64f* pSrcDst, int len);

// w(k) = (alpha + 1)/2 - cos(2 pi k/(n-1))/2 - alpha/2 cos(4 pi k/(n-1)), for any alpha.
ZolResult zolsWinBlackman_16s(const int16_t* pSrc, int16_t* pDst, int len, float alpha);
ZolResult zolsWinBlackman_16s_I(int16_t* pSrcDst, int len, float alpha);
ZolResult zolsWinBlackman_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len, float alpha);
ZolResult zolsWinBlackman_16sc_I(Cplx16s* pSrcDst, int len, float alpha);
ZolResult zolsWinBlackman_32f(const float* pSrc, float* pDst, int len, float alpha);
ZolResult zolsWinBlackman_32f_I(float* pSrcDst, int len, float alpha);
ZolResult zolsWinBlackman_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, float alpha);
ZolResult zolsWinBlackman_32fc_I(Cplx32f* pSrcDst, int len, float alpha);
ZolResult zolsWinBlackman_64f(const double* pSrc, double* pDst, int len, double alpha);
ZolResult zolsWinBlackman_64f_I(double* pSrcDst, int len, double alpha);
ZolResult zolsWinBlackman_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, double alpha);
ZolResult zolsWinBlackman_64fc_I(Cplx64f* pSrcDst, int len, double alpha);

// The same with alpha = -0.16, the classic one.
ZolResult zolsWinBlackmanStd_16s(const int16_t* pSrc, int16_t* pDst, int len);
ZolResult zolsWinBlackmanStd_16s_I(int16_t* pSrcDst, int len);
ZolResult zolsWinBlackmanStd_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsWinBlackmanStd_16sc_I(Cplx16s* pSrcDst, int len);
ZolResult zolsWinBlackmanStd_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsWinBlackmanStd_32f_I(float* pSrcDst, int len);
ZolResult zolsWinBlackmanStd_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsWinBlackmanStd_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsWinBlackmanStd_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsWinBlackmanStd_64f_I(double* pSrcDst, int len);
ZolResult zolsWinBlackmanStd_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);
ZolResult zolsWinBlackmanStd_64fc_I(Cplx64f* pSrcDst, int len);

// The same with alpha = -0.25/cos(pi/(n-1))^2, for at least four samples; fewer are refused before a pointer is
// looked at.
ZolResult zolsWinBlackmanOpt_16s(const int16_t* pSrc, int16_t* pDst, int len);
ZolResult zolsWinBlackmanOpt_16s_I(int16_t* pSrcDst, int len);
ZolResult zolsWinBlackmanOpt_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsWinBlackmanOpt_16sc_I(Cplx16s* pSrcDst, int len);
ZolResult zolsWinBlackmanOpt_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsWinBlackmanOpt_32f_I(float* pSrcDst, int len);
ZolResult zolsWinBlackmanOpt_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsWinBlackmanOpt_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsWinBlackmanOpt_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsWinBlackmanOpt_64f_I(double* pSrcDst, int len);
ZolResult zolsWinBlackmanOpt_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);
ZolResult zolsWinBlackmanOpt_64fc_I(Cplx64f* pSrcDst, int len);

// The Kaiser window, w(k) = I0(|alpha| sqrt(k (n-1-k))) / I0(beta), beta = |alpha| (n-1)/2, I0 being the modified
// Bessel function of order 0. Takes one sample or more. Returns -39 for a beta above 38 (32f, 32fc) or 308 (all
// others).
ZolResult zolsWinKaiser_16s(const int16_t* pSrc, int16_t* pDst, int len, float alpha);
ZolResult zolsWinKaiser_16s_I(int16_t* pSrcDst, int len, float alpha);
ZolResult zolsWinKaiser_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len, float alpha);
ZolResult zolsWinKaiser_16sc_I(Cplx16s* pSrcDst, int len, float alpha);
ZolResult zolsWinKaiser_32f(const float* pSrc, float* pDst, int len, float alpha);
ZolResult zolsWinKaiser_32f_I(float* pSrcDst, int len, float alpha);
ZolResult zolsWinKaiser_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, float alpha);
ZolResult zolsWinKaiser_32fc_I(Cplx32f* pSrcDst, int len, float alpha);
ZolResult zolsWinKaiser_64f(const double* pSrc, double* pDst, int len, double alpha);
ZolResult zolsWinKaiser_64f_I(double* pSrcDst, int len, double alpha);
ZolResult zolsWinKaiser_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, double alpha);
ZolResult zolsWinKaiser_64fc_I(Cplx64f* pSrcDst, int len, double alpha);

#ifdef __cplusplus
}
#endif

#endif
