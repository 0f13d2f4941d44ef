// Conversions between element types.
//
// Every function returns -8 for a null pointer, then -6 for a length below 1 (where len is unsigned, only for 0).
// Source and destination are separate vectors; only a destination whose elements are no wider than the source's may
// start at the same address. Vectors may start at any address.
//
// Functions ending in _Sfs convert pSrc[i] · 2^-scaleFactor; every scale factor is allowed, but with
// 64f sources it is clamped to -1008 … 1022. Integer results are exact: rounded once and saturated. The
// caller's floating-point mode is restored.
#ifndef ZOLS_CONVERT_H
#define ZOLS_CONVERT_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// Floating point to integers, rounded as rnd says; any value without a name means roundFin. What a NaN
// gives:                  roundZero  roundNearest  roundFin  roundFin with a scale factor
//     32f to 8s, 8u, 16s          0             0   highest     highest
//     32f to 16u                  0             0         0           0
//     32f to 32s                  0             0   by its sign, lowest or highest
//     64f to 8s, 8u, 16u          0             0         0     highest
//     64f to 16s             lowest        lowest   highest     highest
//     64f to 32s                  0             0   highest     highest
ZolResult zolsConvert_32f8s_Sfs(const float* pSrc, int8_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_32f8u_Sfs(const float* pSrc, uint8_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_32f16s_Sfs(const float* pSrc, int16_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_32f16u_Sfs(const float* pSrc, uint16_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_32f32s_Sfs(const float* pSrc, int32_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_64f8s_Sfs(const double* pSrc, int8_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_64f8u_Sfs(const double* pSrc, uint8_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_64f16s_Sfs(const double* pSrc, int16_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_64f16u_Sfs(const double* pSrc, uint16_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_64f32s_Sfs(const double* pSrc, int32_t* pDst, int len, RoundMode rnd, int scaleFactor);
// The same, but a NaN gives the lowest value in every mode, and a rnd without a name is refused with -14.
ZolResult zolsConvert_64f64s_Sfs(const double* pSrc, int64_t* pDst, uint32_t len, RoundMode rnd, int scaleFactor);

// Integers to floating point. 32s32f and 64s64f round in the caller's mode, the others are exact.
ZolResult zolsConvert_8s32f(const int8_t* pSrc, float* pDst, int len);
ZolResult zolsConvert_8u32f(const uint8_t* pSrc, float* pDst, int len);
ZolResult zolsConvert_16s32f(const int16_t* pSrc, float* pDst, int len);
ZolResult zolsConvert_16u32f(const uint16_t* pSrc, float* pDst, int len);
ZolResult zolsConvert_32s32f(const int32_t* pSrc, float* pDst, int len);
ZolResult zolsConvert_32s64f(const int32_t* pSrc, double* pDst, int len);
ZolResult zolsConvert_64s64f(const int64_t* pSrc, double* pDst, uint32_t len);

// The same times 2^-scaleFactor. Results stay finite and normal: scale factors are clamped to
// -112 … 126 (16s32f), -96 … 126 (32s32f), -1008 … 1022 (16s64f) or -992 … 1022 (32s64f).
ZolResult zolsConvert_16s32f_Sfs(const int16_t* pSrc, float* pDst, int len, int scaleFactor);
ZolResult zolsConvert_16s64f_Sfs(const int16_t* pSrc, double* pDst, int len, int scaleFactor);
ZolResult zolsConvert_32s32f_Sfs(const int32_t* pSrc, float* pDst, int len, int scaleFactor);
ZolResult zolsConvert_32s64f_Sfs(const int32_t* pSrc, double* pDst, int len, int scaleFactor);

// Float to double, exactly, and double to float in the caller's rounding mode. Doubles from the largest float on,
// infinities included, become that float, or the one next to it if the mode rounds them towards zero, and keep their
// sign; a NaN counts as positive infinity.
ZolResult zolsConvert_32f64f(const float* pSrc, double* pDst, int len);
ZolResult zolsConvert_64f32f(const double* pSrc, float* pDst, int len);

// Between integer widths. Functions with a rnd round as it says; any value without a name means roundFin.
// 32s16s_Sfs rounds to nearest, ties to even. Scale factors of 32s above 31 act as 31, of 64s above 63 as 63.
ZolResult zolsConvert_8s16s(const int8_t* pSrc, int16_t* pDst, int len);
ZolResult zolsConvert_16s32s(const int16_t* pSrc, int32_t* pDst, int len);
ZolResult zolsConvert_32s16s(const int32_t* pSrc, int16_t* pDst, int len);
ZolResult zolsConvert_8s8u(const int8_t* pSrc, uint8_t* pDst, int len);
ZolResult zolsConvert_8u8s_Sfs(const uint8_t* pSrc, int8_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_16s8s_Sfs(const int16_t* pSrc, int8_t* pDst, int len, RoundMode rnd, int scaleFactor);
ZolResult zolsConvert_32s16s_Sfs(const int32_t* pSrc, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsConvert_64s32s_Sfs(const int64_t* pSrc, int32_t* pDst, int len, RoundMode rnd, int scaleFactor);

// Packed samples of 24 bits: three bytes each, least significant first; len counts samples. To 24 bits
// results are rounded to nearest, ties to even. Scale factors for 32s and 32u beyond ±31 act as ±31; for
// 32f those below -127 act as -127, and from 127 on every finite number gives 0. A NaN gives the lowest value.
ZolResult zolsConvert_24s32s(const uint8_t* pSrc, int32_t* pDst, int len);
ZolResult zolsConvert_24u32u(const uint8_t* pSrc, uint32_t* pDst, int len);
ZolResult zolsConvert_24s32f(const uint8_t* pSrc, float* pDst, int len);
ZolResult zolsConvert_24u32f(const uint8_t* pSrc, float* pDst, int len);
ZolResult zolsConvert_32s24s_Sfs(const int32_t* pSrc, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsConvert_32u24u_Sfs(const uint32_t* pSrc, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsConvert_32f24s_Sfs(const float* pSrc, uint8_t* pDst, int len, int scaleFactor);
ZolResult zolsConvert_32f24u_Sfs(const float* pSrc, uint8_t* pDst, int len, int scaleFactor);

// IEEE half precision (16f), held as its bits. rnd: roundNearest rounds to nearest, roundFin is refused with -213, any
// other value rounds towards zero.
// To half: from 65520 on, rounding to nearest gives infinity, rounding towards zero the largest half, 65504; magnitudes
// below 2^-14 are rounded twice. An infinity stays one, and so does a NaN. 16f32f is exact, but reads subnormal halves
// as zeros in the caller's denormals-are-zero mode. To 16s: a NaN gives 0.
ZolResult zolsConvert_32f16f(const float* pSrc, uint16_t* pDst, int len, RoundMode rnd);
ZolResult zolsConvert_16f32f(const uint16_t* pSrc, float* pDst, int len);
ZolResult zolsConvert_16s16f(const int16_t* pSrc, uint16_t* pDst, int len, RoundMode rnd);
ZolResult zolsConvert_16f16s_Sfs(const uint16_t* pSrc, int16_t* pDst, int len, RoundMode rnd, int scaleFactor);

#ifdef __cplusplus
}
#endif

#endif
