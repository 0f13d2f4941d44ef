// FIR filters for streams: with fixed taps, between sampling rates, with few taps far apart, and adaptive ones.
#ifndef ZOLS_FIR_H
#define ZOLS_FIR_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// States live in memory of the caller, of the size that the size query tells.
typedef struct FIRLMSState_32f FIRLMSState_32f;
typedef struct FIRLMSState32f_16s FIRLMSState32f_16s;

// --- Adaptive filters: after each output y their taps move by 2 mu (pRef[i] - y) times the sample that each of them
// met, so that the outputs come closer to pRef.
//
// Bytes of a state; dlyIndex isn't read. Returns -8 for a null pointer, -26 for a tap count below 1, -232 for more
// than 2^31 - 1 bytes.
ZolResult zolsFIRLMSGetStateSize_32f(int tapsLen, int dlyIndex, int* pSize);
ZolResult zolsFIRLMSGetStateSize32f_16s(int tapsLen, int dlyIndex, int* pSize);

// Builds a state in pBuffer and stores its address in *ppState. pTaps and pDlyLine may be null for zeros. Returns -8
// for another null pointer, -26 and -232 like the size query.
ZolResult zolsFIRLMSInit_32f(FIRLMSState_32f** ppState, const float* pTaps, int tapsLen, const float* pDlyLine,
                             int dlyIndex, uint8_t* pBuffer);
ZolResult zolsFIRLMSInit32f_16s(FIRLMSState32f_16s** ppState, const float* pTaps, int tapsLen, const int16_t* pDlyLine,
                                int dlyIndex, uint8_t* pBuffer);

// The taps as they are now, in the order of Init. Returns -8 for a null pointer, -13 for memory that holds no state
// of the kind.
ZolResult zolsFIRLMSGetTaps_32f(const FIRLMSState_32f* pState, float* pOutTaps);
ZolResult zolsFIRLMSGetTaps32f_16s(const FIRLMSState32f_16s* pState, float* pOutTaps);

// The delay line: the last tapsLen samples, the oldest one at dlyIndex, and after the last element the first one
// follows. After a call that filters, dlyIndex is 0. SetDlyLine takes null for zeros. Returns -8 for another null
// pointer, -13 for memory that holds no state of the kind.
ZolResult zolsFIRLMSGetDlyLine_32f(const FIRLMSState_32f* pState, float* pDlyLine, int* pDlyIndex);
ZolResult zolsFIRLMSSetDlyLine_32f(FIRLMSState_32f* pState, const float* pDlyLine, int dlyIndex);
ZolResult zolsFIRLMSGetDlyLine32f_16s(const FIRLMSState32f_16s* pState, int16_t* pDlyLine, int* pDlyIndex);
ZolResult zolsFIRLMSSetDlyLine32f_16s(FIRLMSState32f_16s* pState, const int16_t* pDlyLine, int dlyIndex);

// pDst overlaps neither source. Integers are rounded in the caller's rounding mode and saturated, while the filter
// itself goes on with the exact output; a NaN becomes -32768. Returns -8 for a null pointer, -6 for a length below 1,
// -13 for memory that holds no state of the kind.
ZolResult zolsFIRLMS_32f(const float* pSrc, const float* pRef, float* pDst, int len, FIRLMSState_32f* pState, float mu);
ZolResult zolsFIRLMS32f_16s(const int16_t* pSrc, const int16_t* pRef, int16_t* pDst, int len,
                            FIRLMSState32f_16s* pState, float mu);

#ifdef __cplusplus
}
#endif

#endif
