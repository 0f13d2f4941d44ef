// Products, element by element.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1. A destination may be
// one of the sources; vectors may start at any address.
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
// saturated. A NaN gives 32767.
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
// saturated to the type. Every scale factor is allowed.

// pSrcDst[i] = pSrcDst[i] * val. Any length but 0 is allowed. From a scale factor of 65 on, only the 64
// bits that follow the result take part in the rounding. An infinite val counts as 2^1024, a NaN as
// a number between -2^1024 and -2^1025.
ZolResult zolsMulC_64s_ISfs(int64_t val, int64_t* pSrcDst, uint32_t len, int scaleFactor);
ZolResult zolsMulC_64f64s_ISfs(double val, int64_t* pSrcDst, uint32_t len, int scaleFactor);

#ifdef __cplusplus
}
#endif

#endif
