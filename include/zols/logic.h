// Bitwise operations and shifts of integer vectors.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1, having written nothing.
// pDst may be a source; the forms ending in _I work in place. Vectors may start at any address.
#ifndef ZOLS_LOGIC_H
#define ZOLS_LOGIC_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// pDst[i] = pSrc1[i] & pSrc2[i], pSrcDst[i] = pSrc[i] & pSrcDst[i].
ZolResult zolsAnd_8u(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, int len);
ZolResult zolsAnd_16u(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len);
ZolResult zolsAnd_32u(const uint32_t* pSrc1, const uint32_t* pSrc2, uint32_t* pDst, int len);
ZolResult zolsAnd_8u_I(const uint8_t* pSrc, uint8_t* pSrcDst, int len);
ZolResult zolsAnd_16u_I(const uint16_t* pSrc, uint16_t* pSrcDst, int len);
ZolResult zolsAnd_32u_I(const uint32_t* pSrc, uint32_t* pSrcDst, int len);

// The same with |.
ZolResult zolsOr_8u(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, int len);
ZolResult zolsOr_16u(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len);
ZolResult zolsOr_32u(const uint32_t* pSrc1, const uint32_t* pSrc2, uint32_t* pDst, int len);
ZolResult zolsOr_8u_I(const uint8_t* pSrc, uint8_t* pSrcDst, int len);
ZolResult zolsOr_16u_I(const uint16_t* pSrc, uint16_t* pSrcDst, int len);
ZolResult zolsOr_32u_I(const uint32_t* pSrc, uint32_t* pSrcDst, int len);

// The same with ^.
ZolResult zolsXor_8u(const uint8_t* pSrc1, const uint8_t* pSrc2, uint8_t* pDst, int len);
ZolResult zolsXor_16u(const uint16_t* pSrc1, const uint16_t* pSrc2, uint16_t* pDst, int len);
ZolResult zolsXor_32u(const uint32_t* pSrc1, const uint32_t* pSrc2, uint32_t* pDst, int len);
ZolResult zolsXor_8u_I(const uint8_t* pSrc, uint8_t* pSrcDst, int len);
ZolResult zolsXor_16u_I(const uint16_t* pSrc, uint16_t* pSrcDst, int len);
ZolResult zolsXor_32u_I(const uint32_t* pSrc, uint32_t* pSrcDst, int len);

// pDst[i] = pSrc[i] & val.
ZolResult zolsAndC_8u(const uint8_t* pSrc, uint8_t val, uint8_t* pDst, int len);
ZolResult zolsAndC_16u(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len);
ZolResult zolsAndC_32u(const uint32_t* pSrc, uint32_t val, uint32_t* pDst, int len);
ZolResult zolsAndC_8u_I(uint8_t val, uint8_t* pSrcDst, int len);
ZolResult zolsAndC_16u_I(uint16_t val, uint16_t* pSrcDst, int len);
ZolResult zolsAndC_32u_I(uint32_t val, uint32_t* pSrcDst, int len);

// pDst[i] = pSrc[i] | val.
ZolResult zolsOrC_8u(const uint8_t* pSrc, uint8_t val, uint8_t* pDst, int len);
ZolResult zolsOrC_16u(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len);
ZolResult zolsOrC_32u(const uint32_t* pSrc, uint32_t val, uint32_t* pDst, int len);
ZolResult zolsOrC_8u_I(uint8_t val, uint8_t* pSrcDst, int len);
ZolResult zolsOrC_16u_I(uint16_t val, uint16_t* pSrcDst, int len);
ZolResult zolsOrC_32u_I(uint32_t val, uint32_t* pSrcDst, int len);

// pDst[i] = pSrc[i] ^ val.
ZolResult zolsXorC_8u(const uint8_t* pSrc, uint8_t val, uint8_t* pDst, int len);
ZolResult zolsXorC_16u(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len);
ZolResult zolsXorC_32u(const uint32_t* pSrc, uint32_t val, uint32_t* pDst, int len);
ZolResult zolsXorC_8u_I(uint8_t val, uint8_t* pSrcDst, int len);
ZolResult zolsXorC_16u_I(uint16_t val, uint16_t* pSrcDst, int len);
ZolResult zolsXorC_32u_I(uint32_t val, uint32_t* pSrcDst, int len);

// pDst[i] = ~pSrc[i].
ZolResult zolsNot_8u(const uint8_t* pSrc, uint8_t* pDst, int len);
ZolResult zolsNot_16u(const uint16_t* pSrc, uint16_t* pDst, int len);
ZolResult zolsNot_32u(const uint32_t* pSrc, uint32_t* pDst, int len);
ZolResult zolsNot_8u_I(uint8_t* pSrcDst, int len);
ZolResult zolsNot_16u_I(uint16_t* pSrcDst, int len);
ZolResult zolsNot_32u_I(uint32_t* pSrcDst, int len);

// pDst[i] = pSrc[i] << val. Bits shifted out are lost, even the sign. Counts of the element's
// width and above give zeros; -32: a negative count.
ZolResult zolsLShiftC_8u(const uint8_t* pSrc, int val, uint8_t* pDst, int len);
ZolResult zolsLShiftC_16u(const uint16_t* pSrc, int val, uint16_t* pDst, int len);
ZolResult zolsLShiftC_16s(const int16_t* pSrc, int val, int16_t* pDst, int len);
ZolResult zolsLShiftC_32s(const int32_t* pSrc, int val, int32_t* pDst, int len);
ZolResult zolsLShiftC_8u_I(int val, uint8_t* pSrcDst, int len);
ZolResult zolsLShiftC_16u_I(int val, uint16_t* pSrcDst, int len);
ZolResult zolsLShiftC_16s_I(int val, int16_t* pSrcDst, int len);
ZolResult zolsLShiftC_32s_I(int val, int32_t* pSrcDst, int len);

// pDst[i] = pSrc[i] >> val, rounding down. Counts of the element's width and above give 0, or -1 for
// negative elements; -32: a negative count.
ZolResult zolsRShiftC_8u(const uint8_t* pSrc, int val, uint8_t* pDst, int len);
ZolResult zolsRShiftC_16u(const uint16_t* pSrc, int val, uint16_t* pDst, int len);
ZolResult zolsRShiftC_16s(const int16_t* pSrc, int val, int16_t* pDst, int len);
ZolResult zolsRShiftC_32s(const int32_t* pSrc, int val, int32_t* pDst, int len);
ZolResult zolsRShiftC_8u_I(int val, uint8_t* pSrcDst, int len);
ZolResult zolsRShiftC_16u_I(int val, uint16_t* pSrcDst, int len);
ZolResult zolsRShiftC_16s_I(int val, int16_t* pSrcDst, int len);
ZolResult zolsRShiftC_32s_I(int val, int32_t* pSrcDst, int len);

#ifdef __cplusplus
}
#endif

#endif
