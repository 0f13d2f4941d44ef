// IIR filters: y[t] = (b0 x[t] + ... + bn x[t-n] - a1 y[t-1] - ... - an y[t-n]) / a0.
//
//     // One section: 6 dB more around 1000 Hz of 48,000.
//     const double taps[] = {1.043953, -1.895321, 0.867722, 1, -1.895321, 0.911675};
//     int size;
//     zolsIIRGetStateSize64f_BiQuad_32f(1, &size);
//     IIRState64f_32f* state;                                       // lies in memory of that size
//     zolsIIRInit64f_BiQuad_32f(&state, taps, 1, NULL, zolsMalloc_8u(size));
//     float block[4800], phase = 0, peak;
//     zolsTone_32f(block, 4800, 0.25f, 1000 / 48000.f, &phase, hintNone);
//     zolsIIR64f_32f(block, block, 4800, state);                    // block after block: the state remembers
//     zolsMax_32f(block + 2400, 2400, &peak);
//     printf("%.2f\n", peak);                                       // prints 0.50
//
// For a filter from design.h, of any order and not in sections, leave out "BiQuad_" and give its order.
//
// In 64f_32f, the type before the underscore is that of taps and delay line, the one after it that of data. A signal
// gives the same output however it is cut into calls. Memory comes from the caller and may start at any address; a
// state is valid where it was built, and serves one call at a time. A destination is its source or doesn't overlap it.
//
// The taps of a filter of any order n are b0 ... bn, a0 ... an; those of a cascade of sections (BiQuad) are b0, b1, b2,
// a0, a1, a2 for each section (a row of SciPy's sos). All are divided by their a0.
//
// Rounding the taps changes the filter: with 32f taps, a high-pass of order 4 at 80 Hz of 48,000 runs away to NaN. Let
// n be the order and f the distance of the cut-off from 0 or 0.5, whichever is nearer, where 1 is the sample rate: 32f
// taps are enough where (2 f)^n is above 1e-5, 64f taps where it is above 1e-14; below, use second-order sections.
// Filters of any order compute in double precision, cascades at least in that of their taps. Narrow notches need 64f
// taps in sections too: with 32f taps, one 1.7 Hz wide at 50 Hz of 48,000 leaves 2 to 6 % of the hum.
//
// Outputs close to the largest number may already be infinite; from then on, infinities may appear as NaNs and vice
// versa. In silence a state decays into denormal numbers and stays there, which can make filters several times slower;
// zolSetFlushToZero and zolSetDenormAreZeros (zolcore.h) prevent it.
#ifndef ZOLS_IIR_H
#define ZOLS_IIR_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct IIRState_32f IIRState_32f;
typedef struct IIRState32f_16s IIRState32f_16s;
typedef struct IIRState_32fc IIRState_32fc;
typedef struct IIRState32fc_16sc IIRState32fc_16sc;
typedef struct IIRIIRState_32f IIRIIRState_32f;
typedef struct IIRIIRState_64f IIRIIRState_64f;
typedef struct IIRIIRState64f_32f IIRIIRState64f_32f;
typedef struct IIRState_64f IIRState_64f;
typedef struct IIRState64f_32f IIRState64f_32f;
typedef struct IIRState64f_32s IIRState64f_32s;
typedef struct IIRState64f_16s IIRState64f_16s;
typedef struct IIRState_64fc IIRState_64fc;
typedef struct IIRState64fc_32fc IIRState64fc_32fc;
typedef struct IIRState64fc_32sc IIRState64fc_32sc;
typedef struct IIRState64fc_16sc IIRState64fc_16sc;

// Bytes for a state. Returns -8 for a null pointer, -25 for an order or a number of sections below 1, -232 for a state
// of more than 2^31 - 1 bytes.
ZolResult zolsIIRGetStateSize_32f(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize_BiQuad_32f(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize_BiQuad_DF1_32f(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize32f_16s(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize32f_BiQuad_16s(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize_32fc(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize_BiQuad_32fc(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize32fc_16sc(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize32fc_BiQuad_16sc(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize_64f(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize_BiQuad_64f(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize64f_32f(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize64f_BiQuad_32f(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize64f_32s(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize64f_BiQuad_32s(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize64f_BiQuad_DF1_32s(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize64f_16s(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize64f_BiQuad_16s(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize_64fc(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize_BiQuad_64fc(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize64fc_32fc(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize64fc_BiQuad_32fc(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize64fc_32sc(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize64fc_BiQuad_32sc(int numBq, int* pBufferSize);
ZolResult zolsIIRGetStateSize64fc_16sc(int order, int* pBufferSize);
ZolResult zolsIIRGetStateSize64fc_BiQuad_16sc(int numBq, int* pBufferSize);

// Builds a state in pBuf and stores its address in *ppState. pDlyLine is the delay line to begin with, or null for
// zeros. Returns -8 for any other null pointer, -25 and -232 like the size query, -10 for an a0 of 0, or a b0 of 0 in a
// section (in zolsIIRInit_BiQuad_DF1_32f b0 may be 0), having written nothing.
ZolResult zolsIIRInit_32f(IIRState_32f** ppState, const float* pTaps, int order, const float* pDlyLine, uint8_t* pBuf);
ZolResult zolsIIRInit_BiQuad_32f(IIRState_32f** ppState, const float* pTaps, int numBq, const float* pDlyLine,
                                 uint8_t* pBuf);
ZolResult zolsIIRInit_BiQuad_DF1_32f(IIRState_32f** ppState, const float* pTaps, int numBq, const float* pDlyLine,
                                     uint8_t* pBuf);
ZolResult zolsIIRInit32f_16s(IIRState32f_16s** ppState, const float* pTaps, int order, const float* pDlyLine,
                             uint8_t* pBuf);
ZolResult zolsIIRInit32f_BiQuad_16s(IIRState32f_16s** ppState, const float* pTaps, int numBq, const float* pDlyLine,
                                    uint8_t* pBuf);
ZolResult zolsIIRInit_32fc(IIRState_32fc** ppState, const Cplx32f* pTaps, int order, const Cplx32f* pDlyLine,
                           uint8_t* pBuf);
ZolResult zolsIIRInit_BiQuad_32fc(IIRState_32fc** ppState, const Cplx32f* pTaps, int numBq, const Cplx32f* pDlyLine,
                                  uint8_t* pBuf);
ZolResult zolsIIRInit32fc_16sc(IIRState32fc_16sc** ppState, const Cplx32f* pTaps, int order, const Cplx32f* pDlyLine,
                               uint8_t* pBuf);
ZolResult zolsIIRInit32fc_BiQuad_16sc(IIRState32fc_16sc** ppState, const Cplx32f* pTaps, int numBq,
                                      const Cplx32f* pDlyLine, uint8_t* pBuf);
ZolResult zolsIIRInit_64f(IIRState_64f** ppState, const double* pTaps, int order, const double* pDlyLine,
                          uint8_t* pBuf);
ZolResult zolsIIRInit_BiQuad_64f(IIRState_64f** ppState, const double* pTaps, int numBq, const double* pDlyLine,
                                 uint8_t* pBuf);
ZolResult zolsIIRInit64f_32f(IIRState64f_32f** ppState, const double* pTaps, int order, const double* pDlyLine,
                             uint8_t* pBuf);
ZolResult zolsIIRInit64f_BiQuad_32f(IIRState64f_32f** ppState, const double* pTaps, int numBq, const double* pDlyLine,
                                    uint8_t* pBuf);
ZolResult zolsIIRInit64f_32s(IIRState64f_32s** ppState, const double* pTaps, int order, const double* pDlyLine,
                             uint8_t* pBuf);
ZolResult zolsIIRInit64f_BiQuad_32s(IIRState64f_32s** ppState, const double* pTaps, int numBq, const double* pDlyLine,
                                    uint8_t* pBuf);
ZolResult zolsIIRInit64f_BiQuad_DF1_32s(IIRState64f_32s** ppState, const double* pTaps, int numBq,
                                        const int32_t* pDlyLine, uint8_t* pBuf);
ZolResult zolsIIRInit64f_16s(IIRState64f_16s** ppState, const double* pTaps, int order, const double* pDlyLine,
                             uint8_t* pBuf);
ZolResult zolsIIRInit64f_BiQuad_16s(IIRState64f_16s** ppState, const double* pTaps, int numBq, const double* pDlyLine,
                                    uint8_t* pBuf);
ZolResult zolsIIRInit_64fc(IIRState_64fc** ppState, const Cplx64f* pTaps, int order, const Cplx64f* pDlyLine,
                           uint8_t* pBuf);
ZolResult zolsIIRInit_BiQuad_64fc(IIRState_64fc** ppState, const Cplx64f* pTaps, int numBq, const Cplx64f* pDlyLine,
                                  uint8_t* pBuf);
ZolResult zolsIIRInit64fc_32fc(IIRState64fc_32fc** ppState, const Cplx64f* pTaps, int order, const Cplx64f* pDlyLine,
                               uint8_t* pBuf);
ZolResult zolsIIRInit64fc_BiQuad_32fc(IIRState64fc_32fc** ppState, const Cplx64f* pTaps, int numBq,
                                      const Cplx64f* pDlyLine, uint8_t* pBuf);
ZolResult zolsIIRInit64fc_32sc(IIRState64fc_32sc** ppState, const Cplx64f* pTaps, int order, const Cplx64f* pDlyLine,
                               uint8_t* pBuf);
ZolResult zolsIIRInit64fc_BiQuad_32sc(IIRState64fc_32sc** ppState, const Cplx64f* pTaps, int numBq,
                                      const Cplx64f* pDlyLine, uint8_t* pBuf);
ZolResult zolsIIRInit64fc_16sc(IIRState64fc_16sc** ppState, const Cplx64f* pTaps, int order, const Cplx64f* pDlyLine,
                               uint8_t* pBuf);
ZolResult zolsIIRInit64fc_BiQuad_16sc(IIRState64fc_16sc** ppState, const Cplx64f* pTaps, int numBq,
                                      const Cplx64f* pDlyLine, uint8_t* pBuf);

// --- The delay line, to save it or to resume from it; null stands for zeros. A filter of order n has n numbers, a
// cascade two for each section: d0 and d1 of y = b0 x + d0, d0 = b1 x - a1 y + d1, d1 = b2 x - a2 y (and so on up to
// the order). In direct form I (DF1) each section has four: x[t-2], x[t-1], y[t-2], y[t-1]. Scale factors don't affect
// them. A stream resumed from a saved delay line is the same except for rounding. Returns -8 for a null pointer, -13
// for memory that holds no state of this kind.
ZolResult zolsIIRSetDlyLine_32f(IIRState_32f* pState, const float* pDlyLine);
ZolResult zolsIIRGetDlyLine_32f(const IIRState_32f* pState, float* pDlyLine);
ZolResult zolsIIRSetDlyLine32f_16s(IIRState32f_16s* pState, const float* pDlyLine);
ZolResult zolsIIRGetDlyLine32f_16s(const IIRState32f_16s* pState, float* pDlyLine);
ZolResult zolsIIRSetDlyLine_32fc(IIRState_32fc* pState, const Cplx32f* pDlyLine);
ZolResult zolsIIRGetDlyLine_32fc(const IIRState_32fc* pState, Cplx32f* pDlyLine);
ZolResult zolsIIRSetDlyLine32fc_16sc(IIRState32fc_16sc* pState, const Cplx32f* pDlyLine);
ZolResult zolsIIRGetDlyLine32fc_16sc(const IIRState32fc_16sc* pState, Cplx32f* pDlyLine);
ZolResult zolsIIRSetDlyLine_64f(IIRState_64f* pState, const double* pDlyLine);
ZolResult zolsIIRGetDlyLine_64f(const IIRState_64f* pState, double* pDlyLine);
ZolResult zolsIIRSetDlyLine64f_32f(IIRState64f_32f* pState, const double* pDlyLine);
ZolResult zolsIIRGetDlyLine64f_32f(const IIRState64f_32f* pState, double* pDlyLine);
ZolResult zolsIIRSetDlyLine64f_32s(IIRState64f_32s* pState, const double* pDlyLine);
ZolResult zolsIIRGetDlyLine64f_32s(const IIRState64f_32s* pState, double* pDlyLine);
ZolResult zolsIIRSetDlyLine64f_DF1_32s(IIRState64f_32s* pState, const int32_t* pDlyLine);
ZolResult zolsIIRGetDlyLine64f_DF1_32s(const IIRState64f_32s* pState, int32_t* pDlyLine);
ZolResult zolsIIRSetDlyLine64f_16s(IIRState64f_16s* pState, const double* pDlyLine);
ZolResult zolsIIRGetDlyLine64f_16s(const IIRState64f_16s* pState, double* pDlyLine);
ZolResult zolsIIRSetDlyLine_64fc(IIRState_64fc* pState, const Cplx64f* pDlyLine);
ZolResult zolsIIRGetDlyLine_64fc(const IIRState_64fc* pState, Cplx64f* pDlyLine);
ZolResult zolsIIRSetDlyLine64fc_32fc(IIRState64fc_32fc* pState, const Cplx64f* pDlyLine);
ZolResult zolsIIRGetDlyLine64fc_32fc(const IIRState64fc_32fc* pState, Cplx64f* pDlyLine);
ZolResult zolsIIRSetDlyLine64fc_32sc(IIRState64fc_32sc* pState, const Cplx64f* pDlyLine);
ZolResult zolsIIRGetDlyLine64fc_32sc(const IIRState64fc_32sc* pState, Cplx64f* pDlyLine);
ZolResult zolsIIRSetDlyLine64fc_16sc(IIRState64fc_16sc* pState, const Cplx64f* pDlyLine);
ZolResult zolsIIRGetDlyLine64fc_16sc(const IIRState64fc_16sc* pState, Cplx64f* pDlyLine);

// --- Filtering returns -8 for a null pointer, -6 for a length below 1, -13 for memory without a state of this kind.
ZolResult zolsIIR_32f(const float* pSrc, float* pDst, int len, IIRState_32f* pState);
ZolResult zolsIIR_32f_I(float* pSrcDst, int len, IIRState_32f* pState);
ZolResult zolsIIR_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, IIRState_32fc* pState);
ZolResult zolsIIR_32fc_I(Cplx32f* pSrcDst, int len, IIRState_32fc* pState);
ZolResult zolsIIR_64f(const double* pSrc, double* pDst, int len, IIRState_64f* pState);
ZolResult zolsIIR_64f_I(double* pSrcDst, int len, IIRState_64f* pState);
ZolResult zolsIIR64f_32f(const float* pSrc, float* pDst, int len, IIRState64f_32f* pState);
ZolResult zolsIIR64f_32f_I(float* pSrcDst, int len, IIRState64f_32f* pState);
ZolResult zolsIIR_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, IIRState_64fc* pState);
ZolResult zolsIIR_64fc_I(Cplx64f* pSrcDst, int len, IIRState_64fc* pState);
ZolResult zolsIIR64fc_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, IIRState64fc_32fc* pState);
ZolResult zolsIIR64fc_32fc_I(Cplx32f* pSrcDst, int len, IIRState64fc_32fc* pState);

// The same for integers: outputs times 2^-scaleFactor, rounded in the caller's rounding mode and saturated. The filter
// itself goes on with the exact ones.
ZolResult zolsIIR32f_16s_Sfs(const int16_t* pSrc, int16_t* pDst, int len, IIRState32f_16s* pState, int scaleFactor);
ZolResult zolsIIR32f_16s_ISfs(int16_t* pSrcDst, int len, IIRState32f_16s* pState, int scaleFactor);
ZolResult zolsIIR32fc_16sc_Sfs(const Cplx16s* pSrc, Cplx16s* pDst, int len, IIRState32fc_16sc* pState, int scaleFactor);
ZolResult zolsIIR32fc_16sc_ISfs(Cplx16s* pSrcDst, int len, IIRState32fc_16sc* pState, int scaleFactor);
ZolResult zolsIIR64f_32s_Sfs(const int32_t* pSrc, int32_t* pDst, int len, IIRState64f_32s* pState, int scaleFactor);
ZolResult zolsIIR64f_32s_ISfs(int32_t* pSrcDst, int len, IIRState64f_32s* pState, int scaleFactor);
ZolResult zolsIIR64f_16s_Sfs(const int16_t* pSrc, int16_t* pDst, int len, IIRState64f_16s* pState, int scaleFactor);
ZolResult zolsIIR64f_16s_ISfs(int16_t* pSrcDst, int len, IIRState64f_16s* pState, int scaleFactor);
ZolResult zolsIIR64fc_32sc_Sfs(const Cplx32s* pSrc, Cplx32s* pDst, int len, IIRState64fc_32sc* pState, int scaleFactor);
ZolResult zolsIIR64fc_32sc_ISfs(Cplx32s* pSrcDst, int len, IIRState64fc_32sc* pState, int scaleFactor);
ZolResult zolsIIR64fc_16sc_Sfs(const Cplx16s* pSrc, Cplx16s* pDst, int len, IIRState64fc_16sc* pState, int scaleFactor);
ZolResult zolsIIR64fc_16sc_ISfs(Cplx16s* pSrcDst, int len, IIRState64fc_16sc* pState, int scaleFactor);

// Several channels, each with a source, a destination and a state of its own; all states have the same form, and those
// of 32f data are cascades. Returns -53 (32s: -47) for fewer than one channel. A channel that is refused ends the call;
// those before it are filtered by then.
ZolResult zolsIIR_32f_P(const float** ppSrc, float** ppDst, int len, int numChannels, IIRState_32f** ppStates);
ZolResult zolsIIR_32f_IP(float** ppSrcDst, int len, int numChannels, IIRState_32f** ppStates);
ZolResult zolsIIR64f_32s_PSfs(const int32_t** ppSrc, int32_t** ppDst, int len, int numChannels,
                              IIRState64f_32s** ppStates, int* pScaleFactor);
ZolResult zolsIIR64f_32s_IPSfs(int32_t** ppSrcDst, int len, int numChannels, IIRState64f_32s** ppStates,
                               int* pScaleFactor);

// --- Zero-phase filtering: a whole signal runs forwards, then backwards through a filter of any order, which squares
// its magnitude response and leaves no delay. Both ends are extended by 3 * order samples, an odd reflection about the
// end sample (SciPy's filtfilt with padlen = 3 * order). Signals no longer than that return -234; other statuses are
// those above. Calls are independent of each other: a delay line that was set serves only the next call, on its way
// forwards, multiplied by the first sample of the extension. The default, also for a null pDlyLine, is that of a
// constant signal.
ZolResult zolsIIRIIRGetStateSize_32f(int order, int* pBufferSize);
ZolResult zolsIIRIIRInit_32f(IIRIIRState_32f** ppState, const float* pTaps, int order, const float* pDlyLine,
                             uint8_t* pBuf);
ZolResult zolsIIRIIRSetDlyLine_32f(IIRIIRState_32f* pState, const float* pDlyLine);
ZolResult zolsIIRIIRGetDlyLine_32f(const IIRIIRState_32f* pState, float* pDlyLine);
ZolResult zolsIIRIIR_32f(const float* pSrc, float* pDst, int len, IIRIIRState_32f* pState);
ZolResult zolsIIRIIR_32f_I(float* pSrcDst, int len, IIRIIRState_32f* pState);
ZolResult zolsIIRIIRGetStateSize_64f(int order, int* pBufferSize);
ZolResult zolsIIRIIRInit_64f(IIRIIRState_64f** ppState, const double* pTaps, int order, const double* pDlyLine,
                             uint8_t* pBuf);
ZolResult zolsIIRIIRSetDlyLine_64f(IIRIIRState_64f* pState, const double* pDlyLine);
ZolResult zolsIIRIIRGetDlyLine_64f(const IIRIIRState_64f* pState, double* pDlyLine);
ZolResult zolsIIRIIR_64f(const double* pSrc, double* pDst, int len, IIRIIRState_64f* pState);
ZolResult zolsIIRIIR_64f_I(double* pSrcDst, int len, IIRIIRState_64f* pState);
ZolResult zolsIIRIIRGetStateSize64f_32f(int order, int* pBufferSize);
ZolResult zolsIIRIIRInit64f_32f(IIRIIRState64f_32f** ppState, const double* pTaps, int order, const double* pDlyLine,
                                uint8_t* pBuf);
ZolResult zolsIIRIIRSetDlyLine64f_32f(IIRIIRState64f_32f* pState, const double* pDlyLine);
ZolResult zolsIIRIIRGetDlyLine64f_32f(const IIRIIRState64f_32f* pState, double* pDlyLine);
ZolResult zolsIIRIIR64f_32f(const float* pSrc, float* pDst, int len, IIRIIRState64f_32f* pState);
ZolResult zolsIIRIIR64f_32f_I(float* pSrcDst, int len, IIRIIRState64f_32f* pState);

#ifdef __cplusplus
}
#endif

#endif
