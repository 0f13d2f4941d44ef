// Absolute values, squares, roots, exponentials, logarithms and arctangents, element by element.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1. pDst may be pSrc, and
// the forms with _I or _ISfs work in place; vectors may start at any address. Results of the forms
// with a scale factor are the exact ones times 2^-scaleFactor, rounded to nearest with ties to even
// and saturated, unless said otherwise. Positive results are warnings: everything was written.
//
// Floating-point results are within 3 units in the last place (parts of complex squares: in that of the magnitude),
// logarithms of floats within 4.
#ifndef ZOLS_FUNCTIONS_H
#define ZOLS_FUNCTIONS_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// Absolute values. The most negative integer gives the largest; of a NaN only the sign goes.
ZolResult zolsAbs_16s(const int16_t* pSrc, int16_t* pDst, int len);
ZolResult zolsAbs_32s(const int32_t* pSrc, int32_t* pDst, int len);
ZolResult zolsAbs_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsAbs_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsAbs_16s_I(int16_t* pSrcDst, int len);
ZolResult zolsAbs_32s_I(int32_t* pSrcDst, int len);
ZolResult zolsAbs_32f_I(float* pSrcDst, int len);
ZolResult zolsAbs_64f_I(double* pSrcDst, int len);

// Squares; of complex numbers (re re - im im, 2 re im).
ZolResult zolsSqr_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsSqr_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsSqr_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsSqr_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);
ZolResult zolsSqr_32f_I(float* pSrcDst, int len);
ZolResult zolsSqr_64f_I(double* pSrcDst, int len);
ZolResult zolsSqr_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsSqr_64fc_I(Cplx64f* pSrcDst, int len);
ZolResult zolsSqr_8u_Sfs(const uint8_t* pSrc, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsSqr_16u_Sfs(const uint16_t* pSrc, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsSqr_16s_Sfs(const int16_t* pSrc, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsSqr_16sc_Sfs(const Cplx16s* pSrc, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsSqr_8u_ISfs(uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSqr_16u_ISfs(uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSqr_16s_ISfs(int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSqr_16sc_ISfs(Cplx16s* pSrcDst, int len, int scaleFactor);

// Square roots. Those of floats are within 1 unit in the last place, those of doubles exact to the
// last bit. 3 if an element is below zero: it gives NaN. Of complex numbers the root whose real
// part isn't negative, without a warning.
ZolResult zolsSqrt_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsSqrt_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsSqrt_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsSqrt_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);
ZolResult zolsSqrt_32f_I(float* pSrcDst, int len);
ZolResult zolsSqrt_64f_I(double* pSrcDst, int len);
ZolResult zolsSqrt_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsSqrt_64fc_I(Cplx64f* pSrcDst, int len);

// The same for integers. 3 if an element is below zero: it gives 0. Parts of complex roots are
// rounded in the caller's rounding mode, with a scaleFactor of 0 only if that is to nearest; above 8
// all are 0.
ZolResult zolsSqrt_8u_Sfs(const uint8_t* pSrc, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsSqrt_16u_Sfs(const uint16_t* pSrc, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsSqrt_16s_Sfs(const int16_t* pSrc, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsSqrt_16sc_Sfs(const Cplx16s* pSrc, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsSqrt_8u_ISfs(uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSqrt_16u_ISfs(uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSqrt_16s_ISfs(int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSqrt_16sc_ISfs(Cplx16s* pSrcDst, int len, int scaleFactor);
ZolResult zolsSqrt_32s16s_Sfs(const int32_t* pSrc, int16_t* pDst, int len, int scaleFactor);

// Cube roots, of either sign.
ZolResult zolsCubrt_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsCubrt_32s16s_Sfs(const int32_t* pSrc, int16_t* pDst, int len, int scaleFactor);

// e to the power of each element. 12 or 17 if the last result that doesn't fit is too large (infinity)
// or too small (subnormal or zero).
ZolResult zolsExp_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsExp_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsExp_32f_I(float* pSrcDst, int len);
ZolResult zolsExp_64f_I(double* pSrcDst, int len);

// The same for integers; halves are rounded up, and what is too large gives the largest number.
ZolResult zolsExp_16s_Sfs(const int16_t* pSrc, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsExp_32s_Sfs(const int32_t* pSrc, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsExp_16s_ISfs(int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsExp_32s_ISfs(int32_t* pSrcDst, int len, int scaleFactor);

// Natural logarithms. 0 gives -infinity, a number below it NaN; the last of them decides: 7 for a
// zero, 8 for a negative number.
ZolResult zolsLn_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsLn_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsLn_32f_I(float* pSrcDst, int len);
ZolResult zolsLn_64f_I(double* pSrcDst, int len);

// The same for integers: the first element that is 0 (7) or negative (8) decides, and all of them
// give the most negative number. With a negative scaleFactor results are rounded in the caller's
// rounding mode, but 16-bit ones below -13 to nearest. Results of 32 bits are rounded first and then
// shifted right by a positive scaleFactor; with a negative one they come from single precision: they
// go up to 2147483520 and may be one off next to a half, far below 0 more.
ZolResult zolsLn_16s_Sfs(const int16_t* pSrc, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsLn_32s_Sfs(const int32_t* pSrc, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsLn_16s_ISfs(int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsLn_32s_ISfs(int32_t* pSrcDst, int len, int scaleFactor);

// Arctangents, from -pi/2 to pi/2.
ZolResult zolsArctan_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsArctan_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsArctan_32f_I(float* pSrcDst, int len);
ZolResult zolsArctan_64f_I(double* pSrcDst, int len);

#ifdef __cplusplus
}
#endif

#endif
