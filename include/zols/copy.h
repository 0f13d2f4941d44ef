// Copying, moving, filling, zeroing and reversing vectors. Samples travel as bits: NaN payloads and
// the sign of zero survive. Vectors may start at any address.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1.
#ifndef ZOLS_COPY_H
#define ZOLS_COPY_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// pDst[i] = pSrc[i]. pDst may be pSrc; for vectors that overlap otherwise use zolsMove.
ZolResult zolsCopy_8u(const uint8_t* pSrc, uint8_t* pDst, int len);
ZolResult zolsCopy_16s(const int16_t* pSrc, int16_t* pDst, int len);
ZolResult zolsCopy_32s(const int32_t* pSrc, int32_t* pDst, int len);
ZolResult zolsCopy_64s(const int64_t* pSrc, int64_t* pDst, int len);
ZolResult zolsCopy_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsCopy_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsCopy_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsCopy_32sc(const Cplx32s* pSrc, Cplx32s* pDst, int len);
ZolResult zolsCopy_64sc(const Cplx64s* pSrc, Cplx64s* pDst, int len);
ZolResult zolsCopy_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsCopy_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);

// pDst[i] = pSrc[i], whatever the overlap.
ZolResult zolsMove_8u(const uint8_t* pSrc, uint8_t* pDst, int len);
ZolResult zolsMove_16s(const int16_t* pSrc, int16_t* pDst, int len);
ZolResult zolsMove_32s(const int32_t* pSrc, int32_t* pDst, int len);
ZolResult zolsMove_64s(const int64_t* pSrc, int64_t* pDst, int len);
ZolResult zolsMove_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsMove_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsMove_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len);
ZolResult zolsMove_32sc(const Cplx32s* pSrc, Cplx32s* pDst, int len);
ZolResult zolsMove_64sc(const Cplx64s* pSrc, Cplx64s* pDst, int len);
ZolResult zolsMove_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsMove_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);

// pDst[i] = val.
ZolResult zolsSet_8u(uint8_t val, uint8_t* pDst, int len);
ZolResult zolsSet_16s(int16_t val, int16_t* pDst, int len);
ZolResult zolsSet_32s(int32_t val, int32_t* pDst, int len);
ZolResult zolsSet_64s(int64_t val, int64_t* pDst, int len);
ZolResult zolsSet_32f(float val, float* pDst, int len);
ZolResult zolsSet_64f(double val, double* pDst, int len);
ZolResult zolsSet_16sc(Cplx16s val, Cplx16s* pDst, int len);
ZolResult zolsSet_32sc(Cplx32s val, Cplx32s* pDst, int len);
ZolResult zolsSet_64sc(Cplx64s val, Cplx64s* pDst, int len);
ZolResult zolsSet_32fc(Cplx32f val, Cplx32f* pDst, int len);
ZolResult zolsSet_64fc(Cplx64f val, Cplx64f* pDst, int len);

// pDst[i] = 0.
ZolResult zolsZero_8u(uint8_t* pDst, int len);
ZolResult zolsZero_16s(int16_t* pDst, int len);
ZolResult zolsZero_32s(int32_t* pDst, int len);
ZolResult zolsZero_64s(int64_t* pDst, int len);
ZolResult zolsZero_32f(float* pDst, int len);
ZolResult zolsZero_64f(double* pDst, int len);
ZolResult zolsZero_16sc(Cplx16s* pDst, int len);
ZolResult zolsZero_32sc(Cplx32s* pDst, int len);
ZolResult zolsZero_64sc(Cplx64s* pDst, int len);
ZolResult zolsZero_32fc(Cplx32f* pDst, int len);
ZolResult zolsZero_64fc(Cplx64f* pDst, int len);

// pDst[i] = pSrc[len - 1 - i]; complex samples keep the order of their parts. pDst may be pSrc.
ZolResult zolsFlip_8u(const uint8_t* pSrc, uint8_t* pDst, int len);
ZolResult zolsFlip_16u(const uint16_t* pSrc, uint16_t* pDst, int len);
ZolResult zolsFlip_32f(const float* pSrc, float* pDst, int len);
ZolResult zolsFlip_64f(const double* pSrc, double* pDst, int len);
ZolResult zolsFlip_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len);
ZolResult zolsFlip_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len);

// The same in place.
ZolResult zolsFlip_8u_I(uint8_t* pSrcDst, int len);
ZolResult zolsFlip_16u_I(uint16_t* pSrcDst, int len);
ZolResult zolsFlip_32f_I(float* pSrcDst, int len);
ZolResult zolsFlip_64f_I(double* pSrcDst, int len);
ZolResult zolsFlip_32fc_I(Cplx32f* pSrcDst, int len);
ZolResult zolsFlip_64fc_I(Cplx64f* pSrcDst, int len);

// The bytes of every element in reverse order, from little-endian to big-endian or back. Elements of
// 24 bits take three bytes each. pDst may be pSrc.
ZolResult zolsSwapBytes_16u(const uint16_t* pSrc, uint16_t* pDst, int len);
ZolResult zolsSwapBytes_24u(const uint8_t* pSrc, uint8_t* pDst, int len);
ZolResult zolsSwapBytes_32u(const uint32_t* pSrc, uint32_t* pDst, int len);
ZolResult zolsSwapBytes_64u(const uint64_t* pSrc, uint64_t* pDst, int len);

// The same in place.
ZolResult zolsSwapBytes_16u_I(uint16_t* pSrcDst, int len);
ZolResult zolsSwapBytes_24u_I(uint8_t* pSrcDst, int len);
ZolResult zolsSwapBytes_32u_I(uint32_t* pSrcDst, int len);
ZolResult zolsSwapBytes_64u_I(uint64_t* pSrcDst, int len);

// Copies len bits, read from bit srcBitOffset % 8 of the first source byte on and written from bit
// dstBitOffset % 8 of the first destination byte on; all other bits stay. BE counts the bits of a byte from
// the lowest one, LE from the highest. -6 also for a negative offset. The two runs must not overlap.
ZolResult zolsCopyBE_1u(const uint8_t* pSrc, int srcBitOffset, uint8_t* pDst, int dstBitOffset, int len);
ZolResult zolsCopyLE_1u(const uint8_t* pSrc, int srcBitOffset, uint8_t* pDst, int dstBitOffset, int len);

#ifdef __cplusplus
}
#endif

#endif
