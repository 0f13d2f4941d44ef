// Filters that take one sample a call. Their delay lines have room for 2 tapsLen samples and hold the last tapsLen ones
// twice, so that these always stand in one run: the oldest one at the index, which each call moves on.
#pragma once

#include "uncalled/state.h"

// Complex taps in double precision: pState->taps are WideTap, pState->line is Cplx64f, of room for twice the samples.
ZolResult q5_ownFIRSROne_64fc(FIRState_64f* pState, const Cplx64f* pSrc, Cplx64f* pDst);

// Adaptive filters: *pDst is the output, then the taps move towards *pRef by *pMu, as in zolsFIRLMS_32f. The first tap
// is that of the oldest sample.
void q5_ownLMSOne_32f_J4(const float* pSrc, const float* pRef, float* pTaps, int tapsLen, float* pDlyLine,
                         int* pDlyIndex, const float* pMu, float* pDst);
void q5_ownLMSOne32f_16s_J4(const int16_t* pSrc, const int16_t* pRef, float* pTaps, int tapsLen, int16_t* pDlyLine,
                            int* pDlyIndex, const float* pMu, int16_t* pDst);

// The same with taps and mu in units of 2^-15, and steps divided by the energy of the samples that the taps meet; if
// there is none, the taps stay. Outputs and taps are rounded in the caller's mode and saturated. pBuffer isn't used.
void q5_ownLMSOneQ15_16s_64t_J4(const int16_t* pSrc, const int16_t* pRef, int32_t* pTaps, int tapsLen,
                                int16_t* pDlyLine, int* pDlyIndex, int mu, int16_t* pDst, uint8_t* pBuffer);
