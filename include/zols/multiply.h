// Products, element by element.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1. A destination may be a
// source of its own type, but not a narrower one; vectors may start at any address.
#ifndef ZOLS_MULTIPLY_H
#define ZOLS_MULTIPLY_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- Floating-point data. Every product is rounded on its own, in the caller's rounding mode; a
// complex one is (ar br - ai bi, ai br + ar bi), each part rounded once more. Nothing is fused.

// pDst[i] = pSrc1[i] * pSrc2[i].
ZolResult zolsMul_32f(const float* pSrc1, const float* pSrc2, float* pDst, int len);
ZolResult zolsMul_64f(const double* pSrc1, const double* pSrc2, double* pDst, int len);
ZolResult zolsMul_32fc(const Cplx32f* pSrc1, const Cplx32f* pSrc2, Cplx32f* pDst, int len);
ZolResult zolsMul_64fc(const Cplx64f* pSrc1, const Cplx64f* pSrc2, Cplx64f* pDst, int len);
ZolResult zolsMul_32f32fc(const float* pSrc1, const Cplx32f* pSrc2, Cplx32f* pDst, int len);

// pSrcDst[i] = pSrc[i] * pSrcDst[i].
ZolResult zolsMul_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsMul_64f_I(const double* pSrc, double* pSrcDst, int len);
ZolResult zolsMul_32fc_I(const Cplx32f* pSrc, Cplx32f* pSrcDst, int len);
ZolResult zolsMul_64fc_I(const Cplx64f* pSrc, Cplx64f* pSrcDst, int len);
ZolResult zolsMul_32f32fc_I(const float* pSrc, Cplx32f* pSrcDst, int len);

// pDst[i] = pSrc[i] * val. A real val of 1 copies the source, bit for bit; a real val of +0 or -0
// gives +0 everywhere, whatever the source holds.
ZolResult zolsMulC_32f(const float* pSrc, float val, float* pDst, int len);
ZolResult zolsMulC_64f(const double* pSrc, double val, double* pDst, int len);
ZolResult zolsMulC_32fc(const Cplx32f* pSrc, Cplx32f val, Cplx32f* pDst, int len);
ZolResult zolsMulC_64fc(const Cplx64f* pSrc, Cplx64f val, Cplx64f* pDst, int len);

// pSrcDst[i] = pSrcDst[i] * val, likewise.
ZolResult zolsMulC_32f_I(float val, float* pSrcDst, int len);
ZolResult zolsMulC_64f_I(double val, double* pSrcDst, int len);
ZolResult zolsMulC_32fc_I(Cplx32f val, Cplx32f* pSrcDst, int len);
ZolResult zolsMulC_64fc_I(Cplx64f val, Cplx64f* pSrcDst, int len);

// --- Between integers and floats.

// pDst[i] = pSrc1[i] * pSrc2[i], the exact product rounded to a float.
ZolResult zolsMul_16s32f(const int16_t* pSrc1, const int16_t* pSrc2, float* pDst, int len);

// pDst[i] = pSrc[i] * val * 2^-scaleFactor, a float product, rounded to nearest with ties to even and
// saturated. A NaN gives 32767. Scale factors are clamped to -127 … 126.
ZolResult zolsMulC_32f16s_Sfs(const float* pSrc, float val, int16_t* pDst, int len, int scaleFactor);

// pDst[i] = pSrc[i] * val, rounded in the caller's rounding mode and saturated; but products of 2^31 and
// more, +infinity and NaN give -32768.
ZolResult zolsMulC_Low_32f16s(const float* pSrc, float val, int16_t* pDst, int len);

// --- Spectra of real signals in packed form, len reals each: bin by bin. The bins 0 and len/2 are
// real, the others complex.

// pDst = pSrc1 * pSrc2 in Perm form: R0 R(len/2) R1 I1 R2 I2 ...
ZolResult zolsMulPerm_32f(const float* pSrc1, const float* pSrc2, float* pDst, int len);
ZolResult zolsMulPerm_64f(const double* pSrc1, const double* pSrc2, double* pDst, int len);

// pSrcDst = pSrc * pSrcDst in Perm form.
ZolResult zolsMulPerm_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsMulPerm_64f_I(const double* pSrc, double* pSrcDst, int len);

// pDst = pSrc1 * pSrc2 in Pack form: R0 R1 I1 R2 I2 ... R(len/2)
ZolResult zolsMulPack_32f(const float* pSrc1, const float* pSrc2, float* pDst, int len);
ZolResult zolsMulPack_64f(const double* pSrc1, const double* pSrc2, double* pDst, int len);

// pSrcDst = pSrc * pSrcDst in Pack form.
ZolResult zolsMulPack_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsMulPack_64f_I(const double* pSrc, double* pSrcDst, int len);

// pSrcDst = pSrc * conjugate of pSrcDst in Pack form.
ZolResult zolsMulPackConj_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsMulPackConj_64f_I(const double* pSrc, double* pSrcDst, int len);

// --- Integers: the exact result times 2^-scaleFactor, rounded to nearest with ties to even, then
// saturated to the type. Every scale factor is allowed; functions without one only saturate. The parts
// of complex products are treated one by one.

// pDst[i] = pSrc1[i] * pSrc2[i]. Products of two 32s vectors are rounded to 53 bits before they are
// scaled: from a scale factor of 23 on, a result may be off by 1.
ZolResult zolsMul_8u_Sfs(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsMul_16u_Sfs(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsMul_16s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsMul_32s_Sfs(const int32_t* pSrc1, const int32_t* pSrc2, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsMul_16sc_Sfs(const Cplx16s* pSrc1, const Cplx16s* pSrc2, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsMul_32sc_Sfs(const Cplx32s* pSrc1, const Cplx32s* pSrc2, Cplx32s* pDst, int len, int scaleFactor);
ZolResult zolsMul_16s(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len);

// pSrcDst[i] = pSrc[i] * pSrcDst[i], likewise.
ZolResult zolsMul_8u_ISfs(const uint8_t* pSrc, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsMul_16u_ISfs(const uint16_t* pSrc, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsMul_16s_ISfs(const int16_t* pSrc, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsMul_32s_ISfs(const int32_t* pSrc, int32_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsMul_16sc_ISfs(const Cplx16s* pSrc, Cplx16s* pSrcDst, int len, int scaleFactor);
ZolResult zolsMul_32sc_ISfs(const Cplx32s* pSrc, Cplx32s* pSrcDst, int len, int scaleFactor);
ZolResult zolsMul_16s_I(const int16_t* pSrc, int16_t* pSrcDst, int len);

// pDst[i] = pSrc[i] * val, and pSrcDst[i] = pSrcDst[i] * val. Exact for 32s too.
ZolResult zolsMulC_8u_Sfs(const uint8_t* pSrc, uint8_t val, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsMulC_16u_Sfs(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsMulC_16s_Sfs(const int16_t* pSrc, int16_t val, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsMulC_32s_Sfs(const int32_t* pSrc, int32_t val, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsMulC_16sc_Sfs(const Cplx16s* pSrc, Cplx16s val, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsMulC_32sc_Sfs(const Cplx32s* pSrc, Cplx32s val, Cplx32s* pDst, int len, int scaleFactor);
ZolResult zolsMulC_8u_ISfs(uint8_t val, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsMulC_16u_ISfs(uint16_t val, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsMulC_16s_ISfs(int16_t val, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsMulC_32s_ISfs(int32_t val, int32_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsMulC_16sc_ISfs(Cplx16s val, Cplx16s* pSrcDst, int len, int scaleFactor);
ZolResult zolsMulC_32sc_ISfs(Cplx32s val, Cplx32s* pSrcDst, int len, int scaleFactor);
ZolResult zolsMulC_16s_I(int16_t val, int16_t* pSrcDst, int len);

// pDst[i] = pSrc1[i] * pSrc2[i] in another type.
ZolResult zolsMul_16s32s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsMul_16u16s_Sfs(const uint16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsMul_8u16u(const uint8_t* pSrc1, const uint8_t* pSrc2, uint16_t* pDst, int len);

// pSrcDst[i] = pSrcDst[i] * val in 64 bits. Any length but 0 is allowed. From a scale factor of 65 on, only the 64
// bits that follow the result take part in the rounding. An infinite val counts as 2^1024, a NaN as
// a number between -2^1024 and -2^1025.
ZolResult zolsMulC_64s_ISfs(int64_t val, int64_t* pSrcDst, uint32_t len, int scaleFactor);
ZolResult zolsMulC_64f64s_ISfs(double val, int64_t* pSrcDst, uint32_t len, int scaleFactor);

#ifdef __cplusplus
}
#endif

#endif
