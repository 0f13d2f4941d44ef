// Sums, means, deviations, dot products and norms of whole vectors.
//
// The same elements give the same result at every address. Returns -8 for a null pointer, -6 for a length below 1.
// _Sfs: the result times 2^-scaleFactor, saturated.
#ifndef ZOLS_STATISTICS_H
#define ZOLS_STATISTICS_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- Sums and means. Floating-point elements are added up in double precision, floats with hintFast in single.
// Scaled results of 16-bit data are rounded in the caller's rounding mode, those of 32-bit data to nearest with ties to
// even. The mean of 32-bit data is rounded twice when scaled down; scaled up by 2^31 at most, it keeps its fractional
// bits if the sum fits 32 bits.
ZolResult zolsSum_32f(const float* pSrc, int len, float* pSum, AlgHint hint);
ZolResult zolsSum_32fc(const Cplx32f* pSrc, int len, Cplx32f* pSum, AlgHint hint);
ZolResult zolsSum_64f(const double* pSrc, int len, double* pSum);
ZolResult zolsSum_64fc(const Cplx64f* pSrc, int len, Cplx64f* pSum);
ZolResult zolsSum_16s_Sfs(const int16_t* pSrc, int len, int16_t* pSum, int scaleFactor);
ZolResult zolsSum_16s32s_Sfs(const int16_t* pSrc, int len, int32_t* pSum, int scaleFactor);
ZolResult zolsSum_16sc_Sfs(const Cplx16s* pSrc, int len, Cplx16s* pSum, int scaleFactor);
ZolResult zolsSum_16sc32sc_Sfs(const Cplx16s* pSrc, int len, Cplx32s* pSum, int scaleFactor);
ZolResult zolsSum_32s_Sfs(const int32_t* pSrc, int len, int32_t* pSum, int scaleFactor);
ZolResult zolsMean_32f(const float* pSrc, int len, float* pMean, AlgHint hint);
ZolResult zolsMean_32fc(const Cplx32f* pSrc, int len, Cplx32f* pMean, AlgHint hint);
ZolResult zolsMean_64f(const double* pSrc, int len, double* pMean);
ZolResult zolsMean_64fc(const Cplx64f* pSrc, int len, Cplx64f* pMean);
ZolResult zolsMean_16s_Sfs(const int16_t* pSrc, int len, int16_t* pMean, int scaleFactor);
ZolResult zolsMean_16sc_Sfs(const Cplx16s* pSrc, int len, Cplx16s* pMean, int scaleFactor);
ZolResult zolsMean_32s_Sfs(const int32_t* pSrc, int len, int32_t* pMean, int scaleFactor);

// --- The standard deviation sqrt(Σ (x[i] - mean)² / (len - 1)). NaN, if an element is infinite or a NaN. Returns -6
// for a length below 2. Scaled results are rounded in the caller's rounding mode.
ZolResult zolsStdDev_32f(const float* pSrc, int len, float* pStdDev, AlgHint hint);
ZolResult zolsStdDev_64f(const double* pSrc, int len, double* pStdDev);
ZolResult zolsStdDev_16s32s_Sfs(const int16_t* pSrc, int len, int32_t* pStdDev, int scaleFactor);
ZolResult zolsStdDev_16s_Sfs(const int16_t* pSrc, int len, int16_t* pStdDev, int scaleFactor);
ZolResult zolsMeanStdDev_32f(const float* pSrc, int len, float* pMean, float* pStdDev);
ZolResult zolsMeanStdDev_64f(const double* pSrc, int len, double* pMean, double* pStdDev);
ZolResult zolsMeanStdDev_16s32s_Sfs(const int16_t* pSrc, int len, int32_t* pMean, int32_t* pStdDev, int scaleFactor);
ZolResult zolsMeanStdDev_16s_Sfs(const int16_t* pSrc, int len, int16_t* pMean, int16_t* pStdDev, int scaleFactor);

// --- Dot products Σ pSrc1[i] pSrc2[i]; no factor is conjugated. Added up in the precision of the result: 64f and
// 64fc take double.
ZolResult zolsDotProd_32f(const float* pSrc1, const float* pSrc2, int len, float* pDp);
ZolResult zolsDotProd_32fc(const Cplx32f* pSrc1, const Cplx32f* pSrc2, int len, Cplx32f* pDp);
ZolResult zolsDotProd_32f32fc(const float* pSrc1, const Cplx32f* pSrc2, int len, Cplx32f* pDp);
ZolResult zolsDotProd_32f64f(const float* pSrc1, const float* pSrc2, int len, double* pDp);
ZolResult zolsDotProd_32fc64fc(const Cplx32f* pSrc1, const Cplx32f* pSrc2, int len, Cplx64f* pDp);
ZolResult zolsDotProd_32f32fc64fc(const float* pSrc1, const Cplx32f* pSrc2, int len, Cplx64f* pDp);
ZolResult zolsDotProd_64f(const double* pSrc1, const double* pSrc2, int len, double* pDp);
ZolResult zolsDotProd_64fc(const Cplx64f* pSrc1, const Cplx64f* pSrc2, int len, Cplx64f* pDp);
ZolResult zolsDotProd_64f64fc(const double* pSrc1, const Cplx64f* pSrc2, int len, Cplx64f* pDp);

// Of integers: exact, then rounded once. Those with 32-bit factors are added up in double precision, exact up to
// 2^53.
ZolResult zolsDotProd_16s64s(const int16_t* pSrc1, const int16_t* pSrc2, int len, int64_t* pDp);
ZolResult zolsDotProd_16s32f(const int16_t* pSrc1, const int16_t* pSrc2, int len, float* pDp);
ZolResult zolsDotProd_16s32s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int len, int32_t* pDp, int scaleFactor);
ZolResult zolsDotProd_16s16sc64sc(const int16_t* pSrc1, const Cplx16s* pSrc2, int len, Cplx64s* pDp);
ZolResult zolsDotProd_16sc64sc(const Cplx16s* pSrc1, const Cplx16s* pSrc2, int len, Cplx64s* pDp);
ZolResult zolsDotProd_16s32s32s_Sfs(const int16_t* pSrc1, const int32_t* pSrc2, int len, int32_t* pDp, int scaleFactor);
ZolResult zolsDotProd_32s_Sfs(const int32_t* pSrc1, const int32_t* pSrc2, int len, int32_t* pDp, int scaleFactor);

// --- Norms: the largest magnitude (Inf), the sum of magnitudes (L1), the root of the sum of squares (L2), that sum
// itself (L2Sqr). Scaled results are truncated. The largest magnitude passes over NaNs, like the extremes. Squares that
// overflow make L2 infinite, and with complex elements every norm; those that underflow count as 0. Floats are summed
// in single precision, in short parts.
ZolResult zolsNorm_Inf_32f(const float* pSrc, int len, float* pNorm);
ZolResult zolsNorm_L1_32f(const float* pSrc, int len, float* pNorm);
ZolResult zolsNorm_L2_32f(const float* pSrc, int len, float* pNorm);
ZolResult zolsNorm_Inf_64f(const double* pSrc, int len, double* pNorm);
ZolResult zolsNorm_L1_64f(const double* pSrc, int len, double* pNorm);
ZolResult zolsNorm_L2_64f(const double* pSrc, int len, double* pNorm);
ZolResult zolsNorm_Inf_16s32f(const int16_t* pSrc, int len, float* pNorm);
ZolResult zolsNorm_L1_16s32f(const int16_t* pSrc, int len, float* pNorm);
ZolResult zolsNorm_L2_16s32f(const int16_t* pSrc, int len, float* pNorm);
ZolResult zolsNorm_Inf_16s32s_Sfs(const int16_t* pSrc, int len, int32_t* pNorm, int scaleFactor);
ZolResult zolsNorm_L1_16s32s_Sfs(const int16_t* pSrc, int len, int32_t* pNorm, int scaleFactor);
ZolResult zolsNorm_L2_16s32s_Sfs(const int16_t* pSrc, int len, int32_t* pNorm, int scaleFactor);
ZolResult zolsNorm_L1_16s64s_Sfs(const int16_t* pSrc, int len, int64_t* pNorm, int scaleFactor);
ZolResult zolsNorm_L2Sqr_16s64s_Sfs(const int16_t* pSrc, int len, int64_t* pNorm, int scaleFactor);
ZolResult zolsNorm_Inf_32fc32f(const Cplx32f* pSrc, int len, float* pNorm);
ZolResult zolsNorm_L1_32fc64f(const Cplx32f* pSrc, int len, double* pNorm);
ZolResult zolsNorm_L2_32fc64f(const Cplx32f* pSrc, int len, double* pNorm);
ZolResult zolsNorm_Inf_64fc64f(const Cplx64f* pSrc, int len, double* pNorm);
ZolResult zolsNorm_L1_64fc64f(const Cplx64f* pSrc, int len, double* pNorm);
ZolResult zolsNorm_L2_64fc64f(const Cplx64f* pSrc, int len, double* pNorm);

// The same of the difference pSrc1 - pSrc2.
ZolResult zolsNormDiff_Inf_32f(const float* pSrc1, const float* pSrc2, int len, float* pNorm);
ZolResult zolsNormDiff_L1_32f(const float* pSrc1, const float* pSrc2, int len, float* pNorm);
ZolResult zolsNormDiff_L2_32f(const float* pSrc1, const float* pSrc2, int len, float* pNorm);
ZolResult zolsNormDiff_Inf_64f(const double* pSrc1, const double* pSrc2, int len, double* pNorm);
ZolResult zolsNormDiff_L1_64f(const double* pSrc1, const double* pSrc2, int len, double* pNorm);
ZolResult zolsNormDiff_L2_64f(const double* pSrc1, const double* pSrc2, int len, double* pNorm);
ZolResult zolsNormDiff_Inf_16s32f(const int16_t* pSrc1, const int16_t* pSrc2, int len, float* pNorm);
ZolResult zolsNormDiff_L1_16s32f(const int16_t* pSrc1, const int16_t* pSrc2, int len, float* pNorm);
ZolResult zolsNormDiff_L2_16s32f(const int16_t* pSrc1, const int16_t* pSrc2, int len, float* pNorm);
ZolResult zolsNormDiff_Inf_16s32s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int len, int32_t* pNorm,
                                      int scaleFactor);
ZolResult zolsNormDiff_L1_16s32s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int len, int32_t* pNorm,
                                     int scaleFactor);
ZolResult zolsNormDiff_L2_16s32s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int len, int32_t* pNorm,
                                     int scaleFactor);
ZolResult zolsNormDiff_L1_16s64s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int len, int64_t* pNorm,
                                     int scaleFactor);
ZolResult zolsNormDiff_L2Sqr_16s64s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int len, int64_t* pNorm,
                                        int scaleFactor);
ZolResult zolsNormDiff_Inf_32fc32f(const Cplx32f* pSrc1, const Cplx32f* pSrc2, int len, float* pNorm);
ZolResult zolsNormDiff_L1_32fc64f(const Cplx32f* pSrc1, const Cplx32f* pSrc2, int len, double* pNorm);
ZolResult zolsNormDiff_L2_32fc64f(const Cplx32f* pSrc1, const Cplx32f* pSrc2, int len, double* pNorm);
ZolResult zolsNormDiff_Inf_64fc64f(const Cplx64f* pSrc1, const Cplx64f* pSrc2, int len, double* pNorm);
ZolResult zolsNormDiff_L1_64fc64f(const Cplx64f* pSrc1, const Cplx64f* pSrc2, int len, double* pNorm);
ZolResult zolsNormDiff_L2_64fc64f(const Cplx64f* pSrc1, const Cplx64f* pSrc2, int len, double* pNorm);

// --- pDst[i] = (pSrc[i] - vSub) / vDiv, computed with the reciprocal of vDiv. Integers are computed in
// single precision and rounded to nearest: next to a half they may be off by one. Returns -10 for a divisor that is 0
// or, with floating-point elements, subnormal.
ZolResult zolsNormalize_32f(const float* pSrc, float* pDst, int len, float vSub, float vDiv);
ZolResult zolsNormalize_32f_I(float* pSrcDst, int len, float vSub, float vDiv);
ZolResult zolsNormalize_64f(const double* pSrc, double* pDst, int len, double vSub, double vDiv);
ZolResult zolsNormalize_64f_I(double* pSrcDst, int len, double vSub, double vDiv);
ZolResult zolsNormalize_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, Cplx32f vSub, float vDiv);
ZolResult zolsNormalize_32fc_I(Cplx32f* pSrcDst, int len, Cplx32f vSub, float vDiv);
ZolResult zolsNormalize_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, Cplx64f vSub, double vDiv);
ZolResult zolsNormalize_64fc_I(Cplx64f* pSrcDst, int len, Cplx64f vSub, double vDiv);
ZolResult zolsNormalize_16s_Sfs(const int16_t* pSrc, int16_t* pDst, int len, int16_t vSub, int vDiv, int scaleFactor);
ZolResult zolsNormalize_16s_ISfs(int16_t* pSrcDst, int len, int16_t vSub, int vDiv, int scaleFactor);
ZolResult zolsNormalize_16sc_Sfs(const Cplx16s* pSrc, Cplx16s* pDst, int len, Cplx16s vSub, int vDiv, int scaleFactor);
ZolResult zolsNormalize_16sc_ISfs(Cplx16s* pSrcDst, int len, Cplx16s vSub, int vDiv, int scaleFactor);

// --- Σ ln pSrc[i]. The first element that is 0, negative or a NaN decides: 0 gives -infinity and the warning 7, a
// negative one NaN and the warning 8. Whatever has its sign bit set counts as negative, even -0 and NaNs.
ZolResult zolsSumLn_32f(const float* pSrc, int len, float* pSum);
ZolResult zolsSumLn_32f64f(const float* pSrc, int len, double* pSum);
ZolResult zolsSumLn_64f(const double* pSrc, int len, double* pSum);
ZolResult zolsSumLn_16s32f(const int16_t* pSrc, int len, float* pSum);

// --- pDst[i] = pSrc[i] + … + pSrc[i + maskSize - 1] for i < len: pSrc holds len + maskSize - 1 elements. Returns -33
// for a mask below 1.
ZolResult zolsSumWindow_8u32f(const uint8_t* pSrc, float* pDst, int len, int maskSize);
ZolResult zolsSumWindow_16s32f(const int16_t* pSrc, float* pDst, int len, int maskSize);

#ifdef __cplusplus
}
#endif

#endif
