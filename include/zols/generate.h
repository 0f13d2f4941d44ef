// Test signals: tones, triangles, lines, chirps and random numbers.
//
//     float phase = 0, block[256];
//     zolsTone_32f(block, 256, 0.5f, 1000.f / 48000, &phase, hintFast);  // again and again: the tone goes on
//     printf("%g %g\n", block[0], block[24]);                       // prints 0.5 -0.5
//
// Tones and triangles write their phase back, ready for the next call. Every sample is computed from its index: a
// signal of ten million samples is as accurate at its end as at its start. A single-precision phase is rounded after
// each call, by up to 2.4e-7: after hours of small blocks, only 64f tones are still in step.
#ifndef ZOLS_GENERATE_H
#define ZOLS_GENERATE_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct RandUniState_8u RandUniState_8u;
typedef struct RandUniState_16s RandUniState_16s;
typedef struct RandUniState_32f RandUniState_32f;
typedef struct RandUniState_64f RandUniState_64f;
typedef struct RandGaussState_8u RandGaussState_8u;
typedef struct RandGaussState_16s RandGaussState_16s;
typedef struct RandGaussState_32f RandGaussState_32f;
typedef struct RandGaussState_64f RandGaussState_64f;

// --- Tones: magn cos(*pPhase + 2 pi rFreq i), complex ones with the sine as imaginary part. rFreq is relative to the
// sample rate: from 0 to below 0.5, complex to below 1. hintFast computes the samples of all but doubles in single
// precision, which loses at most three units in the last place of the magnitude, and rounds integers; otherwise they
// are truncated. Returns, in this order: -8 for a null pPhase, -46 for a magnitude of 0 or less, -45 for the frequency,
// -44 for a phase outside [0, 2 pi), -8 for a null pDst, -6 for a length below 1.
ZolResult zolsTone_64f(double* pDst, int len, double magn, double rFreq, double* pPhase, AlgHint hint);
ZolResult zolsTone_32f(float* pDst, int len, float magn, float rFreq, float* pPhase, AlgHint hint);
ZolResult zolsTone_16s(int16_t* pDst, int len, int16_t magn, float rFreq, float* pPhase, AlgHint hint);
ZolResult zolsTone_64fc(Cplx64f* pDst, int len, double magn, double rFreq, double* pPhase, AlgHint hint);
ZolResult zolsTone_32fc(Cplx32f* pDst, int len, float magn, float rFreq, float* pPhase, AlgHint hint);
ZolResult zolsTone_16sc(Cplx16s* pDst, int len, int16_t magn, float rFreq, float* pPhase, AlgHint hint);

// --- Triangle waves: from magn at phase 0 straight down to -magn at phase pi + asym, and up again until 2 pi. The
// imaginary part of complex ones is the same wave, 0 and rising at phase 0. rFreq is from 0 to below 0.5. Integers
// are truncated. Returns, in this order: -8 for a null pPhase, -43 for a magnitude of 0 or less, -42 for the frequency,
// -40 for an asym outside [-pi, pi), -41 for a phase outside [0, 2 pi), -8 for a null pDst, -6 for a length below 1.
ZolResult zolsTriangle_64f(double* pDst, int len, double magn, double rFreq, double asym, double* pPhase);
ZolResult zolsTriangle_32f(float* pDst, int len, float magn, float rFreq, float asym, float* pPhase);
ZolResult zolsTriangle_16s(int16_t* pDst, int len, int16_t magn, float rFreq, float asym, float* pPhase);
ZolResult zolsTriangle_64fc(Cplx64f* pDst, int len, double magn, double rFreq, double asym, double* pPhase);
ZolResult zolsTriangle_32fc(Cplx32f* pDst, int len, float magn, float rFreq, float asym, float* pPhase);
ZolResult zolsTriangle_16sc(Cplx16s* pDst, int len, int16_t magn, float rFreq, float asym, float* pPhase);

// --- A straight line: offset + slope i. Integers are rounded in the caller's mode (a slope of 0: halves away from
// zero) and saturated. Returns -8 for a null pointer, -6 for a length below 1.
ZolResult zolsVectorSlope_8u(uint8_t* pDst, int len, float offset, float slope);
ZolResult zolsVectorSlope_16u(uint16_t* pDst, int len, float offset, float slope);
ZolResult zolsVectorSlope_16s(int16_t* pDst, int len, float offset, float slope);
ZolResult zolsVectorSlope_32f(float* pDst, int len, float offset, float slope);
ZolResult zolsVectorSlope_32u(uint32_t* pDst, int len, double offset, double slope);
ZolResult zolsVectorSlope_32s(int32_t* pDst, int len, double offset, double slope);
ZolResult zolsVectorSlope_64f(double* pDst, int len, double offset, double slope);

// --- A chirp from frequency 0 to half the sample rate: magn sin(pi/2 i^2/len), for unsigned integers centred on
// magn. Integers are rounded to nearest and saturated. A single sample is 0. Returns -8 for a null pointer, -6 for a
// length below 1, -38 for a negative magnitude.
ZolResult zolsVectorJaehne_64f(double* pDst, int len, double magn);
ZolResult zolsVectorJaehne_32f(float* pDst, int len, float magn);
ZolResult zolsVectorJaehne_32s(int32_t* pDst, int len, int32_t magn);
ZolResult zolsVectorJaehne_16s(int16_t* pDst, int len, int16_t magn);
ZolResult zolsVectorJaehne_16u(uint16_t* pDst, int len, uint16_t magn);
ZolResult zolsVectorJaehne_8u(uint8_t* pDst, int len, uint8_t magn);

// --- Random numbers, from a state in the caller's memory that starts anywhere and may be copied. The same seed gives
// the same numbers, however they are cut into calls. Bytes for a state; returns -8 for a null pointer.
//
//     float noise[256], deviation;
//     int size;
//     zolsRandGaussGetSize_32f(&size);
//     RandGaussState_32f* state = (RandGaussState_32f*)zolsMalloc_8u(size);
//     zolsRandGaussInit_32f(state, 0, 0.1f, 1);                     // mean, standard deviation, seed
//     zolsRandGauss_32f(noise, 256, state);
//     zolsStdDev_32f(noise, 256, &deviation, hintNone);
//     printf("%.1f\n", deviation);                                  // prints 0.1
ZolResult zolsRandUniformGetSize_8u(int* pSize);
ZolResult zolsRandUniformGetSize_16s(int* pSize);
ZolResult zolsRandUniformGetSize_32f(int* pSize);
ZolResult zolsRandUniformGetSize_64f(int* pSize);
ZolResult zolsRandGaussGetSize_8u(int* pSize);
ZolResult zolsRandGaussGetSize_16s(int* pSize);
ZolResult zolsRandGaussGetSize_32f(int* pSize);
ZolResult zolsRandGaussGetSize_64f(int* pSize);

// Uniformly distributed from low to high. Integers are rounded, so low and high are half as likely as values between.
ZolResult zolsRandUniformInit_8u(RandUniState_8u* pState, uint8_t low, uint8_t high, uint32_t seed);
ZolResult zolsRandUniformInit_16s(RandUniState_16s* pState, int16_t low, int16_t high, uint32_t seed);
ZolResult zolsRandUniformInit_32f(RandUniState_32f* pState, float low, float high, uint32_t seed);
ZolResult zolsRandUniformInit_64f(RandUniState_64f* pState, double low, double high, uint32_t seed);

// Normally distributed.
ZolResult zolsRandGaussInit_8u(RandGaussState_8u* pState, uint8_t mean, uint8_t stdDev, uint32_t seed);
ZolResult zolsRandGaussInit_16s(RandGaussState_16s* pState, int16_t mean, int16_t stdDev, uint32_t seed);
ZolResult zolsRandGaussInit_32f(RandGaussState_32f* pState, float mean, float stdDev, uint32_t seed);
ZolResult zolsRandGaussInit_64f(RandGaussState_64f* pState, double mean, double stdDev, uint32_t seed);

// The next numbers. Integers are rounded in the caller's mode and saturated. Returns -8 for a null pointer, -6 for a
// length below 1, -13 for memory that holds no state of this kind.
ZolResult zolsRandUniform_8u(uint8_t* pDst, int len, RandUniState_8u* pState);
ZolResult zolsRandUniform_16s(int16_t* pDst, int len, RandUniState_16s* pState);
ZolResult zolsRandUniform_32f(float* pDst, int len, RandUniState_32f* pState);
ZolResult zolsRandUniform_64f(double* pDst, int len, RandUniState_64f* pState);
ZolResult zolsRandGauss_8u(uint8_t* pDst, int len, RandGaussState_8u* pState);
ZolResult zolsRandGauss_16s(int16_t* pDst, int len, RandGaussState_16s* pState);
ZolResult zolsRandGauss_32f(float* pDst, int len, RandGaussState_32f* pState);
ZolResult zolsRandGauss_64f(double* pDst, int len, RandGaussState_64f* pState);

#ifdef __cplusplus
}
#endif

#endif
