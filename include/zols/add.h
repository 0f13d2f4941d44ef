// Sums and differences, element by element.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1; where both sources
// and the destination are complex vectors, the length is tested first. A destination may be a source
// of its own type, but not a narrower one; vectors may start at any address. Differences of two complex
// vectors also refuse lengths of 2^30 and more with -6.
#ifndef ZOLS_ADD_H
#define ZOLS_ADD_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- Floating-point data: one IEEE operation per component, in the caller's rounding mode.

// pDst[i] = pSrc1[i] + pSrc2[i].
ZolResult zolsAdd_32f(const float* pSrc1, const float* pSrc2, float* pDst, int len);
ZolResult zolsAdd_64f(const double* pSrc1, const double* pSrc2, double* pDst, int len);
ZolResult zolsAdd_32fc(const Cplx32f* pSrc1, const Cplx32f* pSrc2, Cplx32f* pDst, int len);
ZolResult zolsAdd_64fc(const Cplx64f* pSrc1, const Cplx64f* pSrc2, Cplx64f* pDst, int len);

// pSrcDst[i] = pSrc[i] + pSrcDst[i].
ZolResult zolsAdd_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsAdd_64f_I(const double* pSrc, double* pSrcDst, int len);
ZolResult zolsAdd_32fc_I(const Cplx32f* pSrc, Cplx32f* pSrcDst, int len);
ZolResult zolsAdd_64fc_I(const Cplx64f* pSrc, Cplx64f* pSrcDst, int len);

// pDst[i] = pSrc[i] + val. A real val of +0 or -0 copies the source, bit for bit.
ZolResult zolsAddC_32f(const float* pSrc, float val, float* pDst, int len);
ZolResult zolsAddC_64f(const double* pSrc, double val, double* pDst, int len);
ZolResult zolsAddC_32fc(const Cplx32f* pSrc, Cplx32f val, Cplx32f* pDst, int len);
ZolResult zolsAddC_64fc(const Cplx64f* pSrc, Cplx64f val, Cplx64f* pDst, int len);

// pSrcDst[i] = pSrcDst[i] + val.
ZolResult zolsAddC_32f_I(float val, float* pSrcDst, int len);
ZolResult zolsAddC_64f_I(double val, double* pSrcDst, int len);
ZolResult zolsAddC_32fc_I(Cplx32f val, Cplx32f* pSrcDst, int len);
ZolResult zolsAddC_64fc_I(Cplx64f val, Cplx64f* pSrcDst, int len);

// pDst[i] = pSrc2[i] - pSrc1[i]: the first source is subtracted from the second.
ZolResult zolsSub_32f(const float* pSrc1, const float* pSrc2, float* pDst, int len);
ZolResult zolsSub_64f(const double* pSrc1, const double* pSrc2, double* pDst, int len);
ZolResult zolsSub_32fc(const Cplx32f* pSrc1, const Cplx32f* pSrc2, Cplx32f* pDst, int len);
ZolResult zolsSub_64fc(const Cplx64f* pSrc1, const Cplx64f* pSrc2, Cplx64f* pDst, int len);

// pSrcDst[i] = pSrcDst[i] - pSrc[i].
ZolResult zolsSub_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsSub_64f_I(const double* pSrc, double* pSrcDst, int len);
ZolResult zolsSub_32fc_I(const Cplx32f* pSrc, Cplx32f* pSrcDst, int len);
ZolResult zolsSub_64fc_I(const Cplx64f* pSrc, Cplx64f* pSrcDst, int len);

// pDst[i] = pSrc[i] - val. A real val of +0 or -0 copies the source, bit for bit.
ZolResult zolsSubC_32f(const float* pSrc, float val, float* pDst, int len);
ZolResult zolsSubC_64f(const double* pSrc, double val, double* pDst, int len);
ZolResult zolsSubC_32fc(const Cplx32f* pSrc, Cplx32f val, Cplx32f* pDst, int len);
ZolResult zolsSubC_64fc(const Cplx64f* pSrc, Cplx64f val, Cplx64f* pDst, int len);

// pSrcDst[i] = pSrcDst[i] - val.
ZolResult zolsSubC_32f_I(float val, float* pSrcDst, int len);
ZolResult zolsSubC_64f_I(double val, double* pSrcDst, int len);
ZolResult zolsSubC_32fc_I(Cplx32f val, Cplx32f* pSrcDst, int len);
ZolResult zolsSubC_64fc_I(Cplx64f val, Cplx64f* pSrcDst, int len);

// pDst[i] = val - pSrc[i].
ZolResult zolsSubCRev_32f(const float* pSrc, float val, float* pDst, int len);
ZolResult zolsSubCRev_64f(const double* pSrc, double val, double* pDst, int len);
ZolResult zolsSubCRev_32fc(const Cplx32f* pSrc, Cplx32f val, Cplx32f* pDst, int len);
ZolResult zolsSubCRev_64fc(const Cplx64f* pSrc, Cplx64f val, Cplx64f* pDst, int len);

// pSrcDst[i] = val - pSrcDst[i].
ZolResult zolsSubCRev_32f_I(float val, float* pSrcDst, int len);
ZolResult zolsSubCRev_64f_I(double val, double* pSrcDst, int len);
ZolResult zolsSubCRev_32fc_I(Cplx32f val, Cplx32f* pSrcDst, int len);
ZolResult zolsSubCRev_64fc_I(Cplx64f val, Cplx64f* pSrcDst, int len);

// --- Integers: the exact result times 2^-scaleFactor, rounded to nearest with ties to even, then
// saturated to the type. Every scale factor is allowed; functions without one only saturate. Complex
// data are treated part by part.

// pDst[i] = pSrc1[i] + pSrc2[i].
ZolResult zolsAdd_8u_Sfs(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsAdd_16u_Sfs(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsAdd_16s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsAdd_32s_Sfs(const int32_t* pSrc1, const int32_t* pSrc2, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsAdd_16sc_Sfs(const Cplx16s* pSrc1, const Cplx16s* pSrc2, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsAdd_32sc_Sfs(const Cplx32s* pSrc1, const Cplx32s* pSrc2, Cplx32s* pDst, int len, int scaleFactor);
ZolResult zolsAdd_16u(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len);
ZolResult zolsAdd_16s(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len);
ZolResult zolsAdd_32u(const uint32_t* pSrc1, const uint32_t* pSrc2, uint32_t* pDst, int len);

// pSrcDst[i] = pSrc[i] + pSrcDst[i].
ZolResult zolsAdd_8u_ISfs(const uint8_t* pSrc, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsAdd_16u_ISfs(const uint16_t* pSrc, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsAdd_16s_ISfs(const int16_t* pSrc, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsAdd_32s_ISfs(const int32_t* pSrc, int32_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsAdd_16sc_ISfs(const Cplx16s* pSrc, Cplx16s* pSrcDst, int len, int scaleFactor);
ZolResult zolsAdd_32sc_ISfs(const Cplx32s* pSrc, Cplx32s* pSrcDst, int len, int scaleFactor);
ZolResult zolsAdd_16s_I(const int16_t* pSrc, int16_t* pSrcDst, int len);
ZolResult zolsAdd_32u_I(const uint32_t* pSrc, uint32_t* pSrcDst, int len);

// pDst[i] = pSrc[i] + val, and pSrcDst[i] = pSrcDst[i] + val.
ZolResult zolsAddC_8u_Sfs(const uint8_t* pSrc, uint8_t val, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsAddC_16u_Sfs(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsAddC_16s_Sfs(const int16_t* pSrc, int16_t val, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsAddC_32s_Sfs(const int32_t* pSrc, int32_t val, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsAddC_16sc_Sfs(const Cplx16s* pSrc, Cplx16s val, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsAddC_32sc_Sfs(const Cplx32s* pSrc, Cplx32s val, Cplx32s* pDst, int len, int scaleFactor);
ZolResult zolsAddC_8u_ISfs(uint8_t val, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsAddC_16u_ISfs(uint16_t val, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsAddC_16s_ISfs(int16_t val, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsAddC_32s_ISfs(int32_t val, int32_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsAddC_16sc_ISfs(Cplx16s val, Cplx16s* pSrcDst, int len, int scaleFactor);
ZolResult zolsAddC_32sc_ISfs(Cplx32s val, Cplx32s* pSrcDst, int len, int scaleFactor);
ZolResult zolsAddC_16s_I(int16_t val, int16_t* pSrcDst, int len);

// pDst[i] = pSrc2[i] - pSrc1[i]: the first source is subtracted from the second.
ZolResult zolsSub_8u_Sfs(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsSub_16u_Sfs(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsSub_16s_Sfs(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsSub_32s_Sfs(const int32_t* pSrc1, const int32_t* pSrc2, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsSub_16sc_Sfs(const Cplx16s* pSrc1, const Cplx16s* pSrc2, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsSub_32sc_Sfs(const Cplx32s* pSrc1, const Cplx32s* pSrc2, Cplx32s* pDst, int len, int scaleFactor);
ZolResult zolsSub_16s(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len);

// pSrcDst[i] = pSrcDst[i] - pSrc[i].
ZolResult zolsSub_8u_ISfs(const uint8_t* pSrc, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSub_16u_ISfs(const uint16_t* pSrc, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSub_16s_ISfs(const int16_t* pSrc, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSub_32s_ISfs(const int32_t* pSrc, int32_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSub_16sc_ISfs(const Cplx16s* pSrc, Cplx16s* pSrcDst, int len, int scaleFactor);
ZolResult zolsSub_32sc_ISfs(const Cplx32s* pSrc, Cplx32s* pSrcDst, int len, int scaleFactor);
ZolResult zolsSub_16s_I(const int16_t* pSrc, int16_t* pSrcDst, int len);

// pDst[i] = pSrc[i] - val, and pSrcDst[i] = pSrcDst[i] - val.
ZolResult zolsSubC_8u_Sfs(const uint8_t* pSrc, uint8_t val, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsSubC_16u_Sfs(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsSubC_16s_Sfs(const int16_t* pSrc, int16_t val, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsSubC_32s_Sfs(const int32_t* pSrc, int32_t val, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsSubC_16sc_Sfs(const Cplx16s* pSrc, Cplx16s val, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsSubC_32sc_Sfs(const Cplx32s* pSrc, Cplx32s val, Cplx32s* pDst, int len, int scaleFactor);
ZolResult zolsSubC_8u_ISfs(uint8_t val, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubC_16u_ISfs(uint16_t val, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubC_16s_ISfs(int16_t val, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubC_32s_ISfs(int32_t val, int32_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubC_16sc_ISfs(Cplx16s val, Cplx16s* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubC_32sc_ISfs(Cplx32s val, Cplx32s* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubC_16s_I(int16_t val, int16_t* pSrcDst, int len);

// pDst[i] = val - pSrc[i], and pSrcDst[i] = val - pSrcDst[i].
ZolResult zolsSubCRev_8u_Sfs(const uint8_t* pSrc, uint8_t val, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsSubCRev_16u_Sfs(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len, int scaleFactor);
ZolResult zolsSubCRev_16s_Sfs(const int16_t* pSrc, int16_t val, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsSubCRev_32s_Sfs(const int32_t* pSrc, int32_t val, int32_t* pDst, int len, int scaleFactor);
ZolResult zolsSubCRev_16sc_Sfs(const Cplx16s* pSrc, Cplx16s val, Cplx16s* pDst, int len, int scaleFactor);
ZolResult zolsSubCRev_32sc_Sfs(const Cplx32s* pSrc, Cplx32s val, Cplx32s* pDst, int len, int scaleFactor);
ZolResult zolsSubCRev_8u_ISfs(uint8_t val, uint8_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubCRev_16u_ISfs(uint16_t val, uint16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubCRev_16s_ISfs(int16_t val, int16_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubCRev_32s_ISfs(int32_t val, int32_t* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubCRev_16sc_ISfs(Cplx16s val, Cplx16s* pSrcDst, int len, int scaleFactor);
ZolResult zolsSubCRev_32sc_ISfs(Cplx32s val, Cplx32s* pSrcDst, int len, int scaleFactor);

// --- 64-bit integers, exact and saturated like the shorter ones. The sum of two vectors is 0 from a
// scale factor of 64 on. Sums with a constant are rounded as rnd says: towards zero, or to nearest with
// ties to even or away from zero; any other value means ties to even at a scale factor of 1 and away from
// zero above. Of unsigned lengths only 0 is refused.

// pDst[i] = pSrc1[i] + pSrc2[i].
ZolResult zolsAdd_64s_Sfs(const int64_t* pSrc1, const int64_t* pSrc2, int64_t* pDst, int len, int scaleFactor);

// pDst[i] = pSrc[i] + val.
ZolResult zolsAddC_64s_Sfs(const int64_t* pSrc, int64_t val, int64_t* pDst, uint32_t len, int scaleFactor,
                           RoundMode rnd);
ZolResult zolsAddC_64u_Sfs(const uint64_t* pSrc, uint64_t val, uint64_t* pDst, uint32_t len, int scaleFactor,
                           RoundMode rnd);

// --- In a wider type, where nothing is lost.

// pDst[i] = pSrc1[i] + pSrc2[i].
ZolResult zolsAdd_8u16u(const uint8_t* pSrc1, const uint8_t* pSrc2, uint16_t* pDst, int len);
ZolResult zolsAdd_16s32f(const int16_t* pSrc1, const int16_t* pSrc2, float* pDst, int len);

// pDst[i] = pSrc2[i] - pSrc1[i].
ZolResult zolsSub_16s32f(const int16_t* pSrc1, const int16_t* pSrc2, float* pDst, int len);

// pSrcDst[i] = pSrc[i] + pSrcDst[i], saturated.
ZolResult zolsAdd_16s32s_I(const int16_t* pSrc, int32_t* pSrcDst, int len);

#ifdef __cplusplus
}
#endif

#endif
