// From one sampling rate to another.
#ifndef ZOLS_RESAMPLE_H
#define ZOLS_RESAMPLE_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- By whole factors, without a filter. *pDstLen receives the number of samples written, *pPhase is kept from block
// to block, 0 <= *pPhase < factor. All return -8 for a null pointer, -6 for a length below 1, -31 for a factor below
// 1, -30 for a phase out of range.
//
// Sample k stands at k factor + *pPhase, zeros elsewhere. Also returns -4 for more than 2^31 - 1 samples.
ZolResult zolsSampleUp_16s(const int16_t* pSrc, int len, int16_t* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleUp_16sc(const Cplx16s* pSrc, int len, Cplx16s* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleUp_32f(const float* pSrc, int len, float* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleUp_32fc(const Cplx32f* pSrc, int len, Cplx32f* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleUp_64f(const double* pSrc, int len, double* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleUp_64fc(const Cplx64f* pSrc, int len, Cplx64f* pDst, int* pDstLen, int factor, int* pPhase);

// Every factor-th sample, the first one at *pPhase, which then tells where in the next block the next one lies.
ZolResult zolsSampleDown_16s(const int16_t* pSrc, int len, int16_t* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleDown_16sc(const Cplx16s* pSrc, int len, Cplx16s* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleDown_32f(const float* pSrc, int len, float* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleDown_32fc(const Cplx32f* pSrc, int len, Cplx32f* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleDown_64f(const double* pSrc, int len, double* pDst, int* pDstLen, int factor, int* pPhase);
ZolResult zolsSampleDown_64fc(const Cplx64f* pSrc, int len, Cplx64f* pDst, int* pDstLen, int factor, int* pPhase);

#ifdef __cplusplus
}
#endif

#endif
