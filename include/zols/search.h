// Counts and searches.
//
// Returns -8 for a null pointer, -6 for a length below 1.
#ifndef ZOLS_SEARCH_H
#define ZOLS_SEARCH_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// How zero crossings are counted. crossingProduct: neighbours whose product is negative. crossingSignBit: neighbours
// with different signs, -0 counting as negative. crossingSignLevel: half the change of the sign, which is -1, 0 or 1;
// for 16-bit data the total is rounded down.
typedef int32_t CrossingKind;
enum { crossingProduct = 0, crossingSignBit = 1, crossingSignLevel = 2 };

// *pCounts = how many elements lie between the bounds, both excluded.
ZolResult zolsCountInRange_32s(const int32_t* pSrc, int len, int* pCounts, int32_t lowerBound, int32_t upperBound);

// *pResult = how often the sign changes from one element to the next. Returns -6 for a length of 0 (a negative one
// counts nothing), then -7 for an unknown kind.
ZolResult zolsZeroCrossing_16s32f(const int16_t* pSrc, int len, float* pResult, CrossingKind kind);
ZolResult zolsZeroCrossing_32f(const float* pSrc, int len, float* pResult, CrossingKind kind);

// The entry of an ascending table that is nearest to a value, and its index; of two equally near the lower one.
ZolResult zolsFindNearestOne_16u(uint16_t inpVal, uint16_t* pOutVal, int* pOutIndex, const uint16_t* pTable,
                                 int tblLen);
ZolResult zolsFindNearest_16u(const uint16_t* pVals, uint16_t* pOutVals, int* pOutIndexes, int len,
                              const uint16_t* pTable, int tblLen);

// --- Hamming distances: in how many bits each row of bytes differs from each pattern.
//
//     const uint8_t rows[3] = {0x00, 0x0f, 0xff}, pattern[1] = {0x07};
//     uint16_t bits[3];
//     int size;
//     zolsPatternMatchGetBufferSize(3, 1, 1, hintNone, &size);
//     zolsPatternMatch_8u16u(rows, 1, 3, pattern, 1, 1, 1, bits, hintNone, zolsMalloc_8u(size));
//     printf("%d %d %d\n", bits[0], bits[1], bits[2]);              // prints 3 1 5
//
// Bytes of the buffer, the same for every hint. Returns -8 for a null pointer, -6 for a count below 1 or a size
// outside 1 … 65535, -5 for an unknown hint.
ZolResult zolsPatternMatchGetBufferSize(int srcLen, int patternLen, int patternSize, AlgHint hint, int* pBufferSize);

// pDst[p * srcLen + s] = the number of bits in which row s, s * srcStep bytes after pSrc, differs from pattern p, both
// of patternSize bytes; 65535 stands for more. Returns -8 for a null pointer, -16 for a step below 1, then as above.
ZolResult zolsPatternMatch_8u16u(const uint8_t* pSrc, int srcStep, int srcLen, const uint8_t* pPattern, int patternStep,
                                 int patternLen, int patternSize, uint16_t* pDst, AlgHint hint, uint8_t* pBuffer);

#ifdef __cplusplus
}
#endif

#endif
