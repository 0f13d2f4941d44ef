// Sorting, the largest values of a stream, and the median filter.
//
// Floating-point numbers are sorted by value, -0 before +0; NaNs come after all numbers, or before them if their sign
// bit is set. Descending sorts give the reverse order.
#ifndef ZOLS_SORT_H
#define ZOLS_SORT_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- By comparison, in place and without a buffer. Returns -8 for a null pointer, -6 for a length below 1.
ZolResult zolsSortAscend_8u_I(uint8_t* pSrcDst, int len);
ZolResult zolsSortAscend_16s_I(int16_t* pSrcDst, int len);
ZolResult zolsSortAscend_16u_I(uint16_t* pSrcDst, int len);
ZolResult zolsSortAscend_32s_I(int32_t* pSrcDst, int len);
ZolResult zolsSortAscend_32f_I(float* pSrcDst, int len);
ZolResult zolsSortAscend_64f_I(double* pSrcDst, int len);
ZolResult zolsSortDescend_8u_I(uint8_t* pSrcDst, int len);
ZolResult zolsSortDescend_16s_I(int16_t* pSrcDst, int len);
ZolResult zolsSortDescend_16u_I(uint16_t* pSrcDst, int len);
ZolResult zolsSortDescend_32s_I(int32_t* pSrcDst, int len);
ZolResult zolsSortDescend_32f_I(float* pSrcDst, int len);
ZolResult zolsSortDescend_64f_I(double* pSrcDst, int len);

// The same, and pDstIdx[k] is the original index of the element now at k. The sort isn't stable: equal elements come
// out in a fixed order, but not in that of the source; -0 and +0 are equal here.
ZolResult zolsSortIndexAscend_8u_I(uint8_t* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexAscend_16s_I(int16_t* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexAscend_16u_I(uint16_t* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexAscend_32s_I(int32_t* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexAscend_32f_I(float* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexAscend_64f_I(double* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexDescend_8u_I(uint8_t* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexDescend_16s_I(int16_t* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexDescend_16u_I(uint16_t* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexDescend_32s_I(int32_t* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexDescend_32f_I(float* pSrcDst, int* pDstIdx, int len);
ZolResult zolsSortIndexDescend_64f_I(double* pSrcDst, int* pDstIdx, int len);

// --- Radix sorts: faster for many elements, but they need a buffer.
//
// Bytes of the buffer, for values or for indexes of a type. _L: for the sorts with 64-bit lengths. Returns -8 for a
// null pointer, -6 for a length below 1, -59 with a size of 0 for a type that has no such sort, -4 for a size beyond
// 2^31 - 1 (_L: 2^63).
ZolResult zolsSortRadixGetBufferSize(int len, DataType dataType, int* pBufferSize);
ZolResult zolsSortRadixIndexGetBufferSize(int len, DataType dataType, int* pBufferSize);
ZolResult zolsSortRadixGetBufferSize_L(int64_t len, DataType dataType, uint64_t* pBufferSize);
ZolResult zolsSortRadixIndexGetBufferSize_L(int64_t len, DataType dataType, uint64_t* pBufferSize);

// Values, in place. Returns -8 for a null pointer, -6 for a length below 1.
ZolResult zolsSortRadixAscend_8u_I(uint8_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_8u_I(uint8_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_16u_I(uint16_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_16u_I(uint16_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_16s_I(int16_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_16s_I(int16_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_32u_I(uint32_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_32u_I(uint32_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_32s_I(int32_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_32s_I(int32_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_32f_I(float* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_32f_I(float* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_64f_I(double* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_64f_I(double* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_32s_I_L(int32_t* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_32s_I_L(int32_t* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_32f_I_L(float* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_32f_I_L(float* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_64f_I_L(double* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_64f_I_L(double* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_64u_I_L(uint64_t* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_64u_I_L(uint64_t* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_64s_I_L(int64_t* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_64s_I_L(int64_t* pSrcDst, int64_t len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_64u_I(uint64_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_64u_I(uint64_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixAscend_64s_I(int64_t* pSrcDst, int len, uint8_t* pBuffer);
ZolResult zolsSortRadixDescend_64s_I(int64_t* pSrcDst, int len, uint8_t* pBuffer);

// pDstIndex[k] = the index of the element that would be sorted to k; equal ones keep the order of the source. Element i
// lies i * srcStrideBytes bytes after pSrc; the stride may be negative. Returns -8 for a null pointer, -6 for a length
// below 1 or a stride shorter than an element.
ZolResult zolsSortRadixIndexAscend_8u(const uint8_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                      uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_8u(const uint8_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_16u(const uint16_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_16u(const uint16_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                        uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_16s(const int16_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_16s(const int16_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                        uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_32u(const uint32_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_32u(const uint32_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                        uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_32s(const int32_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_32s(const int32_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                        uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_32f(const float* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_32f(const float* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                        uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_64f(const double* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_64f(const double* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                        uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_64u(const uint64_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_64u(const uint64_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                        uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_64s(const int64_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                       uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_64s(const int64_t* pSrc, int srcStrideBytes, int* pDstIndex, int len,
                                        uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_64u_L(const uint64_t* pSrc, int64_t srcStrideBytes, int64_t* pDstIndex, int64_t len,
                                         uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_64u_L(const uint64_t* pSrc, int64_t srcStrideBytes, int64_t* pDstIndex, int64_t len,
                                          uint8_t* pBuffer);
ZolResult zolsSortRadixIndexAscend_64s_L(const int64_t* pSrc, int64_t srcStrideBytes, int64_t* pDstIndex, int64_t len,
                                         uint8_t* pBuffer);
ZolResult zolsSortRadixIndexDescend_64s_L(const int64_t* pSrc, int64_t srcStrideBytes, int64_t* pDstIndex, int64_t len,
                                          uint8_t* pBuffer);

// --- The largest values of a stream with their places in it, the greatest first: a list of dstLen entries that every
// call brings up to date.
//
// Bytes of the buffer for a block of srcLen elements. mode: 0 or 1; 2, which takes far more, only to order floats by
// their bits. Returns -6 for a srcLen below 1, -8 for a null pointer, -6 for a dstLen below 1, -59 for a type other
// than dt32s and dt32f, -5 for an unknown mode, -4 for a size beyond 64 bits.
ZolResult zolsTopKGetBufferSize(int64_t srcLen, int64_t dstLen, DataType dataType, int mode, int64_t* pBufferSize);

// An empty list: places of -1, and the lowest finite values there are; only greater ones are ever listed. Returns -8
// for a null pointer, -6 for a length below 1.
ZolResult zolsTopKInit_32s(int32_t* pDstValue, int64_t* pDstIndex, int64_t dstLen);
ZolResult zolsTopKInit_32f(float* pDstValue, int64_t* pDstIndex, int64_t dstLen);

// Element i of the block lies i * srcStride bytes after pSrc and has the place srcIndex + i. Of equal values the
// earlier one stays ahead. Mode 2 orders floating-point numbers by their bits, NaNs too; the others never list a NaN,
// and take -0 and +0 as equal. Returns -8 for a null pointer, -6 for a length or stride below 1, -5 for an unknown
// mode.
ZolResult zolsTopK_32s(const int32_t* pSrc, int64_t srcIndex, int64_t srcStride, int64_t srcLen, int32_t* pDstValue,
                       int64_t* pDstIndex, int64_t dstLen, int mode, uint8_t* pBuffer);
ZolResult zolsTopK_32f(const float* pSrc, int64_t srcIndex, int64_t srcStride, int64_t srcLen, float* pDstValue,
                       int64_t* pDstIndex, int64_t dstLen, int mode, uint8_t* pBuffer);

// --- The median filter: pDst[i] is the median of the maskSize samples up to pSrc[i].
//
//     // Clicks of up to two samples go; the output comes two samples late.
//     float x[8] = {1, 2, 3, 99, 5, 6, 7, 8}, y[8], past[4] = {0};  // the last samples before each block
//     int size;
//     zolsFilterMedianGetBufferSize(5, dt32f, &size);
//     zolsFilterMedian_32f(x, y, 8, 5, past, past, zolsMalloc_8u(size));
//     printf("%g %g %g %g\n", y[4], y[5], y[6], y[7]);              // prints 3 5 6 7
//
// Bytes of the buffer. Returns -8 for a null pointer, -33 for a mask below 1, -59 for a type that has no filter, -4
// for a size beyond 2^31 - 1. Even masks count as one less, with the warning 5.
ZolResult zolsFilterMedianGetBufferSize(int maskSize, DataType dataType, int* pBufferSize);

// pDlySrc holds the maskSize - 1 samples before pSrc, the oldest first; null stands for the first sample, repeated.
// pDlyDst receives the last maskSize - 1 samples of all, ready for the next call, unless it is null; it may be pDlySrc.
// pDst may be pSrc. NaNs count as the largest or, with the sign bit set, as the smallest numbers (masks up to 9: any
// sample of the window may come out). Returns -8 for a null source or destination, -6 for a length below 1, -33 for a
// mask below 1, -8 for a null pBuffer, and the warning 5 for an even mask.
ZolResult zolsFilterMedian_8u(const uint8_t* pSrc, uint8_t* pDst, int len, int maskSize, const uint8_t* pDlySrc,
                              uint8_t* pDlyDst, uint8_t* pBuffer);
ZolResult zolsFilterMedian_8u_I(uint8_t* pSrcDst, int len, int maskSize, const uint8_t* pDlySrc, uint8_t* pDlyDst,
                                uint8_t* pBuffer);
ZolResult zolsFilterMedian_16s(const int16_t* pSrc, int16_t* pDst, int len, int maskSize, const int16_t* pDlySrc,
                               int16_t* pDlyDst, uint8_t* pBuffer);
ZolResult zolsFilterMedian_16s_I(int16_t* pSrcDst, int len, int maskSize, const int16_t* pDlySrc, int16_t* pDlyDst,
                                 uint8_t* pBuffer);
ZolResult zolsFilterMedian_32s(const int32_t* pSrc, int32_t* pDst, int len, int maskSize, const int32_t* pDlySrc,
                               int32_t* pDlyDst, uint8_t* pBuffer);
ZolResult zolsFilterMedian_32s_I(int32_t* pSrcDst, int len, int maskSize, const int32_t* pDlySrc, int32_t* pDlyDst,
                                 uint8_t* pBuffer);
ZolResult zolsFilterMedian_32f(const float* pSrc, float* pDst, int len, int maskSize, const float* pDlySrc,
                               float* pDlyDst, uint8_t* pBuffer);
ZolResult zolsFilterMedian_32f_I(float* pSrcDst, int len, int maskSize, const float* pDlySrc, float* pDlyDst,
                                 uint8_t* pBuffer);
ZolResult zolsFilterMedian_64f(const double* pSrc, double* pDst, int len, int maskSize, const double* pDlySrc,
                               double* pDlyDst, uint8_t* pBuffer);
ZolResult zolsFilterMedian_64f_I(double* pSrcDst, int len, int maskSize, const double* pDlySrc, double* pDlyDst,
                                 uint8_t* pBuffer);

#ifdef __cplusplus
}
#endif

#endif
