// Small dense matrices of doubles, for filter design. Row after row unless steps say otherwise.
#pragma once

#include "zols/types.h"

// The inverse: cofactors over the determinant. Steps from row to row and from element to element are in bytes,
// multiples of 8; pBuffer holds order² numbers. Returns -8 for a null pointer, -6 for an order below 1, -182 for a
// bad step, -195 where elimination meets only numbers up to 2^-52 (an absolute limit) or ends in such a determinant;
// then pDst is as it was.
ZolResult q5_ownInvert_Matrx_64f(const double* pSrc, int srcStride1, int srcStride2, double* pBuffer, double* pDst,
                                 int dstStride1, int dstStride2, int order);

// All eigenvalues, in no particular order; of a conjugate pair, the one above the real axis stands second. Destroys the
// matrix. Where the iteration finds no value in 30 steps, NaNs stand for those that are missing.
int q5_ownEigenVal_64f(double* pMatrix, int order, double* pRe, double* pIm);

// The state matrix of a cascade of sections with the given poles: conjugate pairs, and one real pole where the order
// is odd. Its eigenvalues are the poles. Sorts the poles: pairs by ascending real part, the lower one first, then the
// real one.
void q5_State_Space_Transform(Cplx64f* pPoles, double* pA, int order);

// (I - A/(2 fs))^-1 (I + A/(2 fs)): from continuous time to samples.
void q5_Bilinear_Transform(double* pA, int order, double fs);

inline constexpr int largestDesign = 12;  // the highest order that the last two take
