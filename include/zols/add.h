// Sums and differences, element by element.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1; where both sources
// and the destination are complex vectors, the length is tested first. A destination may be one
// of the sources; vectors may start at any address. Differences of two complex vectors also refuse
// lengths of 2^30 and more with -6.
#ifndef ZOLS_ADD_H
#define ZOLS_ADD_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- Floating-point data: one IEEE operation a component, in the caller's rounding mode.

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

#ifdef __cplusplus
}
#endif

#endif
