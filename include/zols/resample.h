// Sample rate conversion.
//
//     enum { len = 4410, half = 32 };                               // the filter reaches 32 samples to either side
//     int size, taps, rows, count;
//     zolsResamplePolyphaseFixedGetSize_32f(44100, 48000, 2 * half, &size, &taps, &rows);
//     ResamplePolyphaseFixedPlan_32f* plan = (ResamplePolyphaseFixedPlan_32f*)zolsMalloc_8u(size);
//     zolsResamplePolyphaseFixedInit_32f(44100, 48000, 2 * half, 0.95f, 9, plan, hintNone);
//     float x[half + len + half] = {0}, out[4803], phase = 0;
//     double time = 0;                                              // or half: then nothing comes late
//     for (int block = 0; block < 10; ++block) {                    // a stream, whose output comes half samples late
//         zolsTone_32f(x + 2 * half, len, 0.5f, 1000 / 44100.f, &phase, hintNone);
//         zolsResamplePolyphaseFixed_32f(x + half, len - (int)time, out, 1, &time, &count, plan);
//         time -= len;
//         zolsMove_32f(x + len, x, 2 * half);                       // the neighbours of the next block
//     }
//     printf("%d: %.2f %.2f %.2f\n", count, out[0], out[24], out[48]);  // prints 4800: -0.08 0.08 -0.08
//
// Plans hold no addresses: they may start anywhere and be copied. Calls can't detect memory that holds no plan.
//
// Time counts input samples from pSrc[0]. A call gives the outputs from *pTime up to, but not at, (int)*pTime + len;
// then *pTime is the time of the next output, and *pOutlen the number of those written. pDst needs room for
// (len + 2) * factor + 1 of them, where factor is output rate / input rate. For a block, pass its end - (int)*pTime as
// len, as in the example: the next output may lie before or after the start of the block, and calls of a fixed length
// would drift away from their blocks. Where len would be below 1, the block gives no output: skip the call. The filter
// also reads samples before and after the block, as far as it reaches: keep them there. All outputs are multiplied by
// norm; those of 16 bits are rounded to nearest, ties away from zero, and saturated.
#ifndef ZOLS_RESAMPLE_H
#define ZOLS_RESAMPLE_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct ResamplePolyphasePlan_32f ResamplePolyphasePlan_32f;
typedef struct ResamplePolyphasePlan_16s ResamplePolyphasePlan_16s;
typedef struct ResamplePolyphaseFixedPlan_32f ResamplePolyphaseFixedPlan_32f;
typedef struct ResamplePolyphaseFixedPlan_16s ResamplePolyphaseFixedPlan_16s;

// --- By any factor.
//
// Bytes of a plan. The filter is tabulated at nStep points per sample and interpolated between them: with an nStep of
// 16 errors lie at least 50 dB below a tone, and 12 dB deeper with each doubling, until the filter itself is the limit.
// With an alpha of 9 more than 256 gain little, and with 16-bit taps more than 64. The filter reaches less than
// window / 2 + 1 / nStep samples to either side, divided by the factor if that is below 1. hint: as for Init. Returns
// -8 for a null pointer, -6 for an nStep below 1, -5 for a window that is NaN or below 2 / nStep, or a plan of more
// than 2^31 - 1 bytes.
ZolResult zolsResamplePolyphaseGetSize_32f(float window, int nStep, int* pSize);
ZolResult zolsResamplePolyphaseGetSize_16s(float window, int nStep, int* pSize, AlgHint hint);

// Designs the filter of a plan: an ideal low-pass at rollf times half the lower of the two rates, 0 < rollf <= 1, under
// a Kaiser window of parameter alpha, 1 <= alpha < 714. The taps for 16-bit samples have 16 bits too, or single
// precision with hintAccurate. Returns -8, -6 and -5 like the size query, and -5 for a rollf or alpha out of range.
ZolResult zolsResamplePolyphaseInit_32f(float window, int nStep, float rollf, float alpha,
                                        ResamplePolyphasePlan_32f* pSpec, AlgHint hint);
ZolResult zolsResamplePolyphaseInit_16s(float window, int nStep, float rollf, float alpha,
                                        ResamplePolyphasePlan_16s* pSpec, AlgHint hint);

// factor: output rate / input rate. Returns -8 for a null pointer, -6 for a length below 1, a time that is NaN or
// beyond 32 bits, and a factor that is not positive, too large for the time to advance, below 2^-32 / nStep, or that
// could give more than 2^31 - 1 samples.
ZolResult zolsResamplePolyphase_32f(const float* pSrc, int len, float* pDst, double factor, float norm, double* pTime,
                                    int* pOutlen, const ResamplePolyphasePlan_32f* pSpec);
ZolResult zolsResamplePolyphase_16s(const int16_t* pSrc, int len, int16_t* pDst, double factor, float norm,
                                    double* pTime, int* pOutlen, const ResamplePolyphasePlan_16s* pSpec);

// --- By a fixed ratio of two integer rates: a polyphase filter, with a row of taps for each position between two
// samples where an output can lie. If *pTime begins beside these positions, outputs are those of the nearest ones.
// Faster, and a stream gives the same samples however it is cut.
//
// Bytes of a plan; len, the length of the filter in input samples, half of it to either side, rounded up to a multiple
// of 4; and the number of rows, outRate divided by its greatest common divisor with inRate. Returns -8 for a null
// pointer, -6 for a rate or length below 1, -5 for a plan of more than 2^31 - 2 bytes.
//
// When downsampling, this filter isn't stretched as the one for any factor is: make it inRate / outRate times as long.
// With an alpha of 9 it falls by 87 dB over a transition band of 5.7 / len of the input rate, half of it on either side
// of rollf: a len of 64 serves from 44,100 to 48,000, 192 from 48,000 to 16,000.
ZolResult zolsResamplePolyphaseFixedGetSize_32f(int inRate, int outRate, int len, int* pSize, int* pLen, int* pHeight);
ZolResult zolsResamplePolyphaseFixedGetSize_16s(int inRate, int outRate, int len, int* pSize, int* pLen, int* pHeight,
                                                AlgHint hint);

// Designs the filter of a plan, as for any factor. With hintAccurate single-precision samples are added up in double
// precision, and the taps for 16-bit samples have single precision. Returns -8, -6 and -5 like the size query, and -5
// for a rollf or alpha out of range.
ZolResult zolsResamplePolyphaseFixedInit_32f(int inRate, int outRate, int len, float rollf, float alpha,
                                             ResamplePolyphaseFixedPlan_32f* pSpec, AlgHint hint);
ZolResult zolsResamplePolyphaseFixedInit_16s(int inRate, int outRate, int len, float rollf, float alpha,
                                             ResamplePolyphaseFixedPlan_16s* pSpec, AlgHint hint);

// Returns -8 for a null pointer, -6 for a length below 1, a time that is NaN or beyond 32 bits, or more than 2^31 - 1
// samples to come.
ZolResult zolsResamplePolyphaseFixed_32f(const float* pSrc, int len, float* pDst, float norm, double* pTime,
                                         int* pOutlen, const ResamplePolyphaseFixedPlan_32f* pSpec);
ZolResult zolsResamplePolyphaseFixed_16s(const int16_t* pSrc, int len, int16_t* pDst, float norm, double* pTime,
                                         int* pOutlen, const ResamplePolyphaseFixedPlan_16s* pSpec);

// The taps of the first `height` rows, to read or to replace them. When downsampling, outputs are also multiplied by
// outRate / inRate: the taps of a row add up to inRate / outRate then, otherwise to 1. Row k serves the outputs that
// lie k / rows after a sample. With l for the length that the size query gave: row 0 has l + 1 taps, for the samples
// from l / 2 before an output to l / 2 after it; all others have l, the first for the sample l / 2 - 1 before. Row 0
// lies at the start of the caller's table, row k at k * step + 1; or at k * step, if step is that of the plan itself,
// l + 4 (16-bit taps: l + 8, rounded down to a multiple of 8). Where step leaves room, a few unused places after the
// taps of a row are copied with them; the table needs room for step * height + 1. 16-bit taps are 16384 times the true
// ones. Returns -8 for a null pointer, -6 for a step or height below 1 or more rows than the plan has, -13 where a plan
// for 16-bit samples holds taps of single precision.
ZolResult zolsResamplePolyphaseGetFixedFilter_32f(float* pDst, int step, int height,
                                                  const ResamplePolyphaseFixedPlan_32f* pSpec);
ZolResult zolsResamplePolyphaseSetFixedFilter_32f(const float* pSrc, int step, int height,
                                                  ResamplePolyphaseFixedPlan_32f* pSpec);
ZolResult zolsResamplePolyphaseGetFixedFilter_16s(int16_t* pDst, int step, int height,
                                                  const ResamplePolyphaseFixedPlan_16s* pSpec);
ZolResult zolsResamplePolyphaseSetFixedFilter_16s(const int16_t* pSrc, int step, int height,
                                                  ResamplePolyphaseFixedPlan_16s* pSpec);

// --- By whole factors, without a filter. *pDstLen receives the number of samples written, *pPhase is kept from block
// to block, 0 <= *pPhase < factor. All return -8 for a null pointer, -6 for a length below 1, -31 for a factor below
// 1, -30 for a phase out of range.
//
// Sample k goes to k * factor + *pPhase, zeros elsewhere. Also returns -4 for more than 2^31 - 1 samples.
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
