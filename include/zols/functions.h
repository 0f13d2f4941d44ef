// Absolute values, squares, roots, exponentials, logarithms and arctangents, element by element.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1. pDst may be pSrc, and
// the forms with _I or _ISfs work in place; vectors may start at any address. Results of the forms
// with a scale factor are the exact ones times 2^-scaleFactor, rounded to nearest with ties to even
// and saturated, unless said otherwise. Positive return values are warnings: everything was written.
//
// Rounding to nearest, floating-point results are within 4 units in the last place (parts of complex squares: in the
// last place of the magnitude).
#ifndef ZOLS_FUNCTIONS_H
#define ZOLS_FUNCTIONS_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// Absolute values. The most negative integer gives the largest; a NaN only loses its sign.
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
// last bit. An element below zero gives NaN and the warning 3. Complex numbers give the root whose real
// part isn't negative, without a warning.
ZolResult zolsSqrt_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsSqrt_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsSqrt_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsSqrt_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);
ZolResult zolsSqrt_32f_I(float* pSrcDst, int len);
ZolResult zolsSqrt_64f_I(double* pSrcDst, int len);
ZolResult zolsSqrt_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsSqrt_64fc_I(Cplx64f* pSrcDst, int len);

// The same for integers. An element below zero gives 0 and the warning 3. Parts of complex roots are
// rounded in the caller's rounding mode; unless that is to nearest, they can be off by one with a
// scaleFactor of 0. With one above 8 they are all 0.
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

// e to the power of each element. The last result out of range decides the warning: 12 if it overflows
// (infinity), 17 if it underflows (subnormal or zero).
ZolResult zolsExp_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsExp_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsExp_32f_I(float* pSrcDst, int len);
ZolResult zolsExp_64f_I(double* pSrcDst, int len);

// The same for integers; ties are rounded up, and results that are too large become the largest number.
ZolResult zolsExp_16s_Sfs(const int16_t* pSrc, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsExp_32s_Sfs(const int32_t* pSrc, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsExp_16s_ISfs(int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsExp_32s_ISfs(int32_t* pSrcDst, int len, int scaleFactor);

// Natural logarithms. 0 gives -infinity, a negative number NaN; the last such element decides the warning:
// 7 for zero, 8 for a negative number.
ZolResult zolsLn_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsLn_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsLn_32f_I(float* pSrcDst, int len);
ZolResult zolsLn_64f_I(double* pSrcDst, int len);

// The same for integers, but the first element that is 0 (7) or negative (8) decides, and all such elements
// give the most negative number. With a negative scaleFactor results are rounded in the caller's rounding
// mode, but 16-bit ones with a scaleFactor below -13 to nearest. Results of 32 bits are rounded first and then
// shifted right by a positive scaleFactor; with a negative one they are computed in single precision, reach at
// most 2147483520 and may be off by one next to a half, by more if scaleFactor is far below 0.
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
