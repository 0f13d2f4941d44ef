// One level of a wavelet transform: a low-pass and a high-pass filter split a signal into two bands at half its rate,
// and two other filters join them again.
//
//     const float low[2] = {0.5f, 0.5f}, high[2] = {0.5f, -0.5f};   // the mean of a pair and half its difference
//     int size;
//     zolsWTFwdGetSize(dt32f, 2, -1, 2, -1, &size);
//     WTFwdState_32f* state = (WTFwdState_32f*)zolsMalloc_8u(size);
//     zolsWTFwdInit_32f(state, low, 2, -1, high, 2, -1);
//     float signal[4] = {1, 3, 6, 2}, trend[2], detail[2];
//     zolsWTFwd_32f(signal, trend, detail, 2, state);               // block after block: the state remembers
//     printf("%g %g, %g %g\n", trend[0], trend[1], detail[0], detail[1]);  // prints 2 4, 1 -2
//     const float sum[2] = {1, 1}, difference[2] = {-1, 1};         // and back
//     zolsWTInvGetSize(dt32f, 2, 0, 2, 0, &size);
//     WTInvState_32f* back = (WTInvState_32f*)zolsMalloc_8u(size);
//     zolsWTInvInit_32f(back, sum, 2, 0, difference, 2, 0);
//     zolsWTInv_32f(trend, detail, 2, signal, back);
//     printf("%g %g %g %g\n", signal[0], signal[1], signal[2], signal[3]);  // prints 1 3 6 2
//
// With offsets of -1 for analysis and 0 for synthesis, as here, filters of n taps return the signal delayed by n - 2
// samples; PyWavelets' dec_lo, dec_hi, rec_lo and rec_hi serve as they are. A signal that ends, such as a row of an
// image, begins with a new state and takes n - 2 more samples, mirrored at its end; the first n - 2 outputs are
// dropped. For more levels, split the low band again; it comes back late, so delay the high band by as many samples
// before joining the two. The bands of this example can also be had without taps and states: zolsWTHaarFwd_32f
// (transform.h).
//
// A stream gives the same output however it is cut into calls. Sums are computed in single precision, the oldest sample
// first. Memory comes from the caller and may start at any address; a state is valid where it was built, and serves one
// call at a time. Destinations must not overlap sources.
#ifndef ZOLS_WAVELET_H
#define ZOLS_WAVELET_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct WTFwdState_32f WTFwdState_32f;
typedef struct WTFwdState_8u32f WTFwdState_8u32f;
typedef struct WTFwdState_16u32f WTFwdState_16u32f;
typedef struct WTFwdState_16s32f WTFwdState_16s32f;
typedef struct WTInvState_32f WTInvState_32f;
typedef struct WTInvState_32f8u WTInvState_32f8u;
typedef struct WTInvState_32f16u WTInvState_32f16u;
typedef struct WTInvState_32f16s WTInvState_32f16s;

// --- Analysis: pDstLow[m] and pDstHigh[m] are the sums of taps[k] x[2 m - offset - k], where x is the stream, with
// x[0] = pSrc[0], and the taps and offset are those of the channel. The delay line of a channel is the max(0, taps +
// offset - 1) samples before the next call, oldest first.
//
// Bytes for a state of dt32f, dt8u, dt16u or dt16s samples. Returns -8 for a null pointer, -59 for another type, -6
// for a number of taps below 1, -35 for an offset below -1, -4 for a state of more than 2^31 - 1 bytes. With -6 and
// -35 *pSize gets the bytes of a state without channels.
ZolResult zolsWTFwdGetSize(DataType dataType, int lenLow, int offsLow, int lenHigh, int offsHigh, int* pSize);

// Builds a state at pState, with zeros in its delay lines. Returns -8, -6, -35 and -4 like the size query. After
// -6 or -35, pState holds a state that every other function refuses.
ZolResult zolsWTFwdInit_32f(WTFwdState_32f* pState, const float* pTapsLow, int lenLow, int offsLow,
                            const float* pTapsHigh, int lenHigh, int offsHigh);
ZolResult zolsWTFwdInit_8u32f(WTFwdState_8u32f* pState, const float* pTapsLow, int lenLow, int offsLow,
                              const float* pTapsHigh, int lenHigh, int offsHigh);
ZolResult zolsWTFwdInit_16u32f(WTFwdState_16u32f* pState, const float* pTapsLow, int lenLow, int offsLow,
                               const float* pTapsHigh, int lenHigh, int offsHigh);
ZolResult zolsWTFwdInit_16s32f(WTFwdState_16s32f* pState, const float* pTapsLow, int lenLow, int offsLow,
                               const float* pTapsHigh, int lenHigh, int offsHigh);

// The delay lines, read or replaced. Return -8 for a null pState, -13 for what isn't a state of this type, -8 for
// any other null pointer.
ZolResult zolsWTFwdGetDlyLine_32f(const WTFwdState_32f* pState, float* pDlyLow, float* pDlyHigh);
ZolResult zolsWTFwdSetDlyLine_32f(WTFwdState_32f* pState, const float* pDlyLow, const float* pDlyHigh);
ZolResult zolsWTFwdGetDlyLine_8u32f(const WTFwdState_8u32f* pState, float* pDlyLow, float* pDlyHigh);
ZolResult zolsWTFwdSetDlyLine_8u32f(WTFwdState_8u32f* pState, const float* pDlyLow, const float* pDlyHigh);
ZolResult zolsWTFwdGetDlyLine_16u32f(const WTFwdState_16u32f* pState, float* pDlyLow, float* pDlyHigh);
ZolResult zolsWTFwdSetDlyLine_16u32f(WTFwdState_16u32f* pState, const float* pDlyLow, const float* pDlyHigh);
ZolResult zolsWTFwdGetDlyLine_16s32f(const WTFwdState_16s32f* pState, float* pDlyLow, float* pDlyHigh);
ZolResult zolsWTFwdSetDlyLine_16s32f(WTFwdState_16s32f* pState, const float* pDlyLow, const float* pDlyHigh);

// The next 2 len samples give len numbers of each channel. Returns -8 for a null pointer, -13 for what isn't a state
// of this type, -6 for a length below 1.
ZolResult zolsWTFwd_32f(const float* pSrc, float* pDstLow, float* pDstHigh, int len, WTFwdState_32f* pState);
ZolResult zolsWTFwd_8u32f(const uint8_t* pSrc, float* pDstLow, float* pDstHigh, int len, WTFwdState_8u32f* pState);
ZolResult zolsWTFwd_16u32f(const uint16_t* pSrc, float* pDstLow, float* pDstHigh, int len, WTFwdState_16u32f* pState);
ZolResult zolsWTFwd_16s32f(const int16_t* pSrc, float* pDstLow, float* pDstHigh, int len, WTFwdState_16s32f* pState);

// --- Synthesis: pDst[i] is the sum of low(i) and high(i), where a channel gives the sum of taps[k] x[(i - offset -
// k) / 2] over the k for which that is a whole number; x is the channel's stream, with x[0] = pSrcLow[0] or
// pSrcHigh[0]. An offset of -1 counts as 1. The delay line of a channel is the (taps + offset - 1) / 2 samples before
// the next call, rounded down, oldest first.
//
// Bytes for a state whose transform writes dt32f, dt8u, dt16u or dt16s samples. Returns the same as zolsWTFwdGetSize.
ZolResult zolsWTInvGetSize(DataType dataType, int lenLow, int offsLow, int lenHigh, int offsHigh, int* pSize);

// Like those of the analysis.
ZolResult zolsWTInvInit_32f(WTInvState_32f* pState, const float* pTapsLow, int lenLow, int offsLow,
                            const float* pTapsHigh, int lenHigh, int offsHigh);
ZolResult zolsWTInvInit_32f8u(WTInvState_32f8u* pState, const float* pTapsLow, int lenLow, int offsLow,
                              const float* pTapsHigh, int lenHigh, int offsHigh);
ZolResult zolsWTInvInit_32f16u(WTInvState_32f16u* pState, const float* pTapsLow, int lenLow, int offsLow,
                               const float* pTapsHigh, int lenHigh, int offsHigh);
ZolResult zolsWTInvInit_32f16s(WTInvState_32f16s* pState, const float* pTapsLow, int lenLow, int offsLow,
                               const float* pTapsHigh, int lenHigh, int offsHigh);
ZolResult zolsWTInvGetDlyLine_32f(const WTInvState_32f* pState, float* pDlyLow, float* pDlyHigh);
ZolResult zolsWTInvSetDlyLine_32f(WTInvState_32f* pState, const float* pDlyLow, const float* pDlyHigh);
ZolResult zolsWTInvGetDlyLine_32f8u(const WTInvState_32f8u* pState, float* pDlyLow, float* pDlyHigh);
ZolResult zolsWTInvSetDlyLine_32f8u(WTInvState_32f8u* pState, const float* pDlyLow, const float* pDlyHigh);
ZolResult zolsWTInvGetDlyLine_32f16u(const WTInvState_32f16u* pState, float* pDlyLow, float* pDlyHigh);
ZolResult zolsWTInvSetDlyLine_32f16u(WTInvState_32f16u* pState, const float* pDlyLow, const float* pDlyHigh);
ZolResult zolsWTInvGetDlyLine_32f16s(const WTInvState_32f16s* pState, float* pDlyLow, float* pDlyHigh);
ZolResult zolsWTInvSetDlyLine_32f16s(WTInvState_32f16s* pState, const float* pDlyLow, const float* pDlyHigh);

// The next len numbers of each channel give 2 len samples, as integers rounded to nearest with ties to even and
// saturated; a NaN gives 0. Returns the same as zolsWTFwd_32f.
ZolResult zolsWTInv_32f(const float* pSrcLow, const float* pSrcHigh, int len, float* pDst, WTInvState_32f* pState);
ZolResult zolsWTInv_32f8u(const float* pSrcLow, const float* pSrcHigh, int len, uint8_t* pDst,
                          WTInvState_32f8u* pState);
ZolResult zolsWTInv_32f16u(const float* pSrcLow, const float* pSrcHigh, int len, uint16_t* pDst,
                           WTInvState_32f16u* pState);
ZolResult zolsWTInv_32f16s(const float* pSrcLow, const float* pSrcHigh, int len, int16_t* pDst,
                           WTInvState_32f16s* pState);

#ifdef __cplusplus
}
#endif

#endif
