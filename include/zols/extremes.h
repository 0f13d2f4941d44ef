// The largest and the smallest elements.
//
// NaNs are passed over; where there is nothing else, the result is NaN with the index 0. Returns -8 for a null
// pointer, -6 for a length below 1.
#ifndef ZOLS_EXTREMES_H
#define ZOLS_EXTREMES_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- Values. pMin and pMax may be the same pointer: it then receives the minimum (32u: the maximum).
ZolResult zolsMax_16s(const int16_t* pSrc, int len, int16_t* pMax);
ZolResult zolsMax_32s(const int32_t* pSrc, int len, int32_t* pMax);
ZolResult zolsMax_32f(const float* pSrc, int len, float* pMax);
ZolResult zolsMax_64f(const double* pSrc, int len, double* pMax);
ZolResult zolsMin_16s(const int16_t* pSrc, int len, int16_t* pMin);
ZolResult zolsMin_32s(const int32_t* pSrc, int len, int32_t* pMin);
ZolResult zolsMin_32f(const float* pSrc, int len, float* pMin);
ZolResult zolsMin_64f(const double* pSrc, int len, double* pMin);
ZolResult zolsMinMax_8u(const uint8_t* pSrc, int len, uint8_t* pMin, uint8_t* pMax);
ZolResult zolsMinMax_16u(const uint16_t* pSrc, int len, uint16_t* pMin, uint16_t* pMax);
ZolResult zolsMinMax_16s(const int16_t* pSrc, int len, int16_t* pMin, int16_t* pMax);
ZolResult zolsMinMax_32u(const uint32_t* pSrc, int len, uint32_t* pMin, uint32_t* pMax);
ZolResult zolsMinMax_32s(const int32_t* pSrc, int len, int32_t* pMin, int32_t* pMax);
ZolResult zolsMinMax_32f(const float* pSrc, int len, float* pMin, float* pMax);
ZolResult zolsMinMax_64f(const double* pSrc, int len, double* pMin, double* pMax);

// With their places: the lowest index that has the value. pIndx may be null.
ZolResult zolsMaxIndx_16s(const int16_t* pSrc, int len, int16_t* pMax, int* pIndx);
ZolResult zolsMaxIndx_32s(const int32_t* pSrc, int len, int32_t* pMax, int* pIndx);
ZolResult zolsMaxIndx_32f(const float* pSrc, int len, float* pMax, int* pIndx);
ZolResult zolsMaxIndx_64f(const double* pSrc, int len, double* pMax, int* pIndx);
ZolResult zolsMinIndx_16s(const int16_t* pSrc, int len, int16_t* pMin, int* pIndx);
ZolResult zolsMinIndx_32s(const int32_t* pSrc, int len, int32_t* pMin, int* pIndx);
ZolResult zolsMinIndx_32f(const float* pSrc, int len, float* pMin, int* pIndx);
ZolResult zolsMinIndx_64f(const double* pSrc, int len, double* pMin, int* pIndx);

// No pointer may be null here.
ZolResult zolsMinMaxIndx_8u(const uint8_t* pSrc, int len, uint8_t* pMin, int* pMinIndx, uint8_t* pMax, int* pMaxIndx);
ZolResult zolsMinMaxIndx_16u(const uint16_t* pSrc, int len, uint16_t* pMin, int* pMinIndx, uint16_t* pMax,
                             int* pMaxIndx);
ZolResult zolsMinMaxIndx_16s(const int16_t* pSrc, int len, int16_t* pMin, int* pMinIndx, int16_t* pMax, int* pMaxIndx);
ZolResult zolsMinMaxIndx_32u(const uint32_t* pSrc, int len, uint32_t* pMin, int* pMinIndx, uint32_t* pMax,
                             int* pMaxIndx);
ZolResult zolsMinMaxIndx_32s(const int32_t* pSrc, int len, int32_t* pMin, int* pMinIndx, int32_t* pMax, int* pMaxIndx);
ZolResult zolsMinMaxIndx_32f(const float* pSrc, int len, float* pMin, int* pMinIndx, float* pMax, int* pMaxIndx);
ZolResult zolsMinMaxIndx_64f(const double* pSrc, int len, double* pMin, int* pMinIndx, double* pMax, int* pMaxIndx);

// --- Magnitudes. The magnitude of the lowest integer saturates. pIndx may be null.
ZolResult zolsMaxAbs_16s(const int16_t* pSrc, int len, int16_t* pMaxAbs);
ZolResult zolsMaxAbs_32s(const int32_t* pSrc, int len, int32_t* pMaxAbs);
ZolResult zolsMaxAbs_32f(const float* pSrc, int len, float* pMaxAbs);
ZolResult zolsMaxAbs_64f(const double* pSrc, int len, double* pMaxAbs);
ZolResult zolsMinAbs_16s(const int16_t* pSrc, int len, int16_t* pMinAbs);
ZolResult zolsMinAbs_32s(const int32_t* pSrc, int len, int32_t* pMinAbs);
ZolResult zolsMinAbs_32f(const float* pSrc, int len, float* pMinAbs);
ZolResult zolsMinAbs_64f(const double* pSrc, int len, double* pMinAbs);
ZolResult zolsMaxAbsIndx_16s(const int16_t* pSrc, int len, int16_t* pMaxAbs, int* pIndx);
ZolResult zolsMaxAbsIndx_32s(const int32_t* pSrc, int len, int32_t* pMaxAbs, int* pIndx);
ZolResult zolsMaxAbsIndx_32f(const float* pSrc, int len, float* pMaxAbs, int* pIndx);
ZolResult zolsMaxAbsIndx_64f(const double* pSrc, int len, double* pMaxAbs, int* pIndx);
ZolResult zolsMinAbsIndx_16s(const int16_t* pSrc, int len, int16_t* pMinAbs, int* pIndx);
ZolResult zolsMinAbsIndx_32s(const int32_t* pSrc, int len, int32_t* pMinAbs, int* pIndx);
ZolResult zolsMinAbsIndx_32f(const float* pSrc, int len, float* pMinAbs, int* pIndx);
ZolResult zolsMinAbsIndx_64f(const double* pSrc, int len, double* pMinAbs, int* pIndx);

// --- How many bits the largest magnitude takes: *pOrder = e with 2^(e-1) <= magnitude < 2^e, or 0 if all are 0.
// Subnormal numbers have the order of their exponent, 1 less than that of the smallest normal one; the smallest doubles
// have 0. Infinities and NaNs are passed over with the warning 9. Returns -6 before -8.
ZolResult zolsMaxOrder_16s(const int16_t* pSrc, int len, int* pOrder);
ZolResult zolsMaxOrder_32s(const int32_t* pSrc, int len, int* pOrder);
ZolResult zolsMaxOrder_32f(const float* pSrc, int len, int* pOrder);
ZolResult zolsMaxOrder_64f(const double* pSrc, int len, int* pOrder);

// --- pDst[i] = the larger or the smaller of pSrc1[i] and pSrc2[i], or pSrc2[i] where neither is: with zeros of both
// signs and with NaNs. Where len is unsigned, only 0 is refused.
ZolResult zolsMaxEvery_8u(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, uint32_t len);
ZolResult zolsMaxEvery_16u(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, uint32_t len);
ZolResult zolsMaxEvery_32f(const float* pSrc1, const float* pSrc2, float* pDst, uint32_t len);
ZolResult zolsMaxEvery_64f(const double* pSrc1, const double* pSrc2, double* pDst, uint32_t len);
ZolResult zolsMinEvery_8u(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, uint32_t len);
ZolResult zolsMinEvery_16u(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, uint32_t len);
ZolResult zolsMinEvery_32f(const float* pSrc1, const float* pSrc2, float* pDst, uint32_t len);
ZolResult zolsMinEvery_64f(const double* pSrc1, const double* pSrc2, double* pDst, uint32_t len);

// The same of pSrc[i] and pSrcDst[i], in place.
ZolResult zolsMaxEvery_8u_I(const uint8_t* pSrc, uint8_t* pSrcDst, int len);
ZolResult zolsMaxEvery_16u_I(const uint16_t* pSrc, uint16_t* pSrcDst, int len);
ZolResult zolsMaxEvery_16s_I(const int16_t* pSrc, int16_t* pSrcDst, int len);
ZolResult zolsMaxEvery_32s_I(const int32_t* pSrc, int32_t* pSrcDst, int len);
ZolResult zolsMaxEvery_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsMaxEvery_64f_I(const double* pSrc, double* pSrcDst, uint32_t len);
ZolResult zolsMinEvery_8u_I(const uint8_t* pSrc, uint8_t* pSrcDst, int len);
ZolResult zolsMinEvery_16u_I(const uint16_t* pSrc, uint16_t* pSrcDst, int len);
ZolResult zolsMinEvery_16s_I(const int16_t* pSrc, int16_t* pSrcDst, int len);
ZolResult zolsMinEvery_32s_I(const int32_t* pSrc, int32_t* pSrcDst, int len);
ZolResult zolsMinEvery_32f_I(const float* pSrc, float* pSrcDst, int len);
ZolResult zolsMinEvery_64f_I(const double* pSrc, double* pSrcDst, uint32_t len);

#ifdef __cplusplus
}
#endif

#endif
