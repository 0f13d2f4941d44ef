// Quotients, element by element.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1, then -213 for a rounding
// mode that doesn't exist or -10 for a constant divisor of 0. A divisor of 0 inside a vector gives the
// warning 2; all elements are written. A destination may be one of the sources; vectors may start at
// any address.
#ifndef ZOLS_DIVIDE_H
#define ZOLS_DIVIDE_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- Floating-point data.

// pDst[i] = pSrc2[i] / pSrc1[i]: pSrc1 holds the divisors. Real quotients are one IEEE division; over 0
// of either sign, a positive number gives +infinity, a negative one -infinity, 0 and NaN a NaN. Rounding to
// nearest, complex quotients are off by less than 3 FLT_EPSILON (DBL_EPSILON) of their magnitude. No step on the way
// overflows; a divisor counts as 0, and gives NaNs, when re^2 + im^2 in its own precision is 0.
ZolResult zolsDiv_32f(const float* pSrc1, const float* pSrc2, float* pDst, int len);
ZolResult zolsDiv_64f(const double* pSrc1, const double* pSrc2, double* pDst, int len);
ZolResult zolsDiv_32fc(const Cplx32f* pSrc1, const Cplx32f* pSrc2, Cplx32f* pDst, int len);
ZolResult zolsDiv_64fc(const Cplx64f* pSrc1, const Cplx64f* pSrc2, Cplx64f* pDst, int len);

// pSrcDst[i] = pSrcDst[i] / pSrc[i].
ZolResult zolsDiv_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsDiv_64f_I(const double* pSrc, double* pSrcDst, int len);
ZolResult zolsDiv_32fc_I(const Cplx32f* pSrc, Cplx32f* pSrcDst, int len);
ZolResult zolsDiv_64fc_I(const Cplx64f* pSrc, Cplx64f* pSrcDst, int len);

// pDst[i] = pSrc[i] / val, as the product with val's rounded reciprocal: a real val of 1 copies the source, an
// infinite one gives +0 everywhere. Where the reciprocal is beyond the range of normal numbers, true division.
ZolResult zolsDivC_32f(const float* pSrc, float val, float* pDst, int len);
ZolResult zolsDivC_64f(const double* pSrc, double val, double* pDst, int len);
ZolResult zolsDivC_32fc(const Cplx32f* pSrc, Cplx32f val, Cplx32f* pDst, int len);
ZolResult zolsDivC_64fc(const Cplx64f* pSrc, Cplx64f val, Cplx64f* pDst, int len);

// pSrcDst[i] = pSrcDst[i] / val, likewise.
ZolResult zolsDivC_32f_I(float val, float* pSrcDst, int len);
ZolResult zolsDivC_64f_I(double val, double* pSrcDst, int len);
ZolResult zolsDivC_32fc_I(Cplx32f val, Cplx32f* pSrcDst, int len);
ZolResult zolsDivC_64fc_I(Cplx64f val, Cplx64f* pSrcDst, int len);

// pDst[i] = val / pSrc[i] and pSrcDst[i] = val / pSrcDst[i].
ZolResult zolsDivCRev_32f(const float* pSrc, float val, float* pDst, int len);
ZolResult zolsDivCRev_32f_I(float val, float* pSrcDst, int len);

// --- Integers: the exact quotient times 2^-scaleFactor, rounded to nearest with ties to even (or in
// the caller's rounding mode, if that is another: then whole quotients may be off by 1 where this is said of ties,
// and scale factors that leave nothing above 1/2 may give 0), saturated. A divisor of 0 gives the type's largest
// value for a positive dividend, the smallest for a negative one, 0 for 0; a complex one gives (0, 0).

// pDst[i] = pSrc2[i] / pSrc1[i]: pSrc1 holds the divisors. Some results may be off by 1: ties of 16sc data,
// which are multiplied by a rounded reciprocal, and 32s data from a scale factor of -21 down, whose quotients
// are rounded to 53 bits first.
ZolResult zolsDiv_8u_Sfs(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsDiv_16u_Sfs(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsDiv_16s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsDiv_32s_Sfs(const int32_t* pSrc1, const int32_t* pSrc2, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsDiv_16sc_Sfs(const Cplx16s* pSrc1, const Cplx16s* pSrc2, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsDiv_32s16s_Sfs(const int16_t* pSrc1, const int32_t* pSrc2, int16_t* pDst, int len, int scaleFactor);

// pSrcDst[i] = pSrcDst[i] / pSrc[i].
ZolResult zolsDiv_8u_ISfs(const uint8_t* pSrc, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsDiv_16u_ISfs(const uint16_t* pSrc, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsDiv_16s_ISfs(const int16_t* pSrc, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsDiv_32s_ISfs(const int32_t* pSrc, int32_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsDiv_16sc_ISfs(const Cplx16s* pSrc, Cplx16s* pSrcDst, int len, int scaleFactor);

// pDst[i] = pSrc[i] / val. 16s and 16sc data are multiplied by a rounded reciprocal, which can misround ties: 315 / 14
// gives 23. With scale factors of -8 and below, 16s quotients next to a tie can be off by one, too.
ZolResult zolsDivC_8u_Sfs(const uint8_t* pSrc, uint8_t val, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsDivC_16u_Sfs(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsDivC_16s_Sfs(const int16_t* pSrc, int16_t val, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsDivC_16sc_Sfs(const Cplx16s* pSrc, Cplx16s val, Cplx16s* pDst, int len, int scaleFactor);

// pSrcDst[i] = pSrcDst[i] / val, likewise.
ZolResult zolsDivC_8u_ISfs(uint8_t val, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsDivC_16u_ISfs(uint16_t val, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsDivC_16s_ISfs(int16_t val, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsDivC_16sc_ISfs(Cplx16s val, Cplx16s* pSrcDst, int len, int scaleFactor);

// pSrcDst[i] = pSrcDst[i] / val, rounded to nearest in every mode, with a reciprocal of 63 bits: ties can be off
// by one, and so can all quotients if the element, shifted left by a negative scaleFactor, is beyond 2^61. A val of 0
// isn't an error: positive elements become the largest value, negative ones the smallest, 0 stays 0, and the
// call returns the warning 2. Of lengths, only 0 is refused.
ZolResult zolsDivC_64s_ISfs(int64_t val, int64_t* pSrcDst, uint32_t len, int scaleFactor);

// pDst[i] = val / pSrc[i] and pSrcDst[i] = val / pSrcDst[i], without a scale factor.
ZolResult zolsDivCRev_16u(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len);
ZolResult zolsDivCRev_16u_I(uint16_t val, uint16_t* pSrcDst, int len);

// pDst[i] = pSrc2[i] / pSrc1[i] and pSrcDst[i] = pSrcDst[i] / pSrc[i], rounded as rndMode says.
ZolResult zolsDiv_Round_8u_Sfs(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, int len,
                               RoundMode rndMode, int scaleFactor);
ZolResult zolsDiv_Round_16u_Sfs(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len,
                                RoundMode rndMode, int scaleFactor);
ZolResult zolsDiv_Round_16s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len,
                                RoundMode rndMode, int scaleFactor);
ZolResult zolsDiv_Round_8u_ISfs(const uint8_t* pSrc, uint8_t* pSrcDst, int len, RoundMode rndMode, int scaleFactor);
ZolResult zolsDiv_Round_16u_ISfs(const uint16_t* pSrc, uint16_t* pSrcDst, int len, RoundMode rndMode, int scaleFactor);
ZolResult zolsDiv_Round_16s_ISfs(const int16_t* pSrc, int16_t* pSrcDst, int len, RoundMode rndMode, int scaleFactor);

#ifdef __cplusplus
}
#endif

#endif
