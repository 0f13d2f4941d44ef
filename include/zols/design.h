// Filter design. Frequencies are relative to the sample rate and lie between 0 and 0.5.
//
//     // Nothing above 1000 Hz of 48,000: 24 dB less an octave, with feedback.
//     double taps[2 * 4 + 2];
//     int size;
//     zolsIIRGenGetBufferSize(4, &size);
//     zolsIIRGenLowpass_64f(1000 / 48000., 0, 4, taps, designButterworth, zolsMalloc_8u(size));
//     IIRState64f_32f* state;                                       // iir.h
//     zolsIIRGetStateSize64f_32f(4, &size);
//     zolsIIRInit64f_32f(&state, taps, 4, NULL, zolsMalloc_8u(size));
//     float block[4800], phase = 0, peak;
//     zolsTone_32f(block, 4800, 0.5f, 2000 / 48000.f, &phase, hintNone);
//     zolsIIR64f_32f(block, block, 4800, state);                    // block after block
//     zolsMax_32f(block + 2400, 2400, &peak);
//     printf("%.2f\n", peak);                                       // prints 0.03
//
//     // Without feedback, for zolsFIRSRInit_32f (fir.h).
//     double taps[101];
//     float narrow[101];
//     int size;
//     zolsFIRGenGetBufferSize(101, &size);
//     zolsFIRGenLowpass_64f(1000 / 48000., taps, 101, winHamming, 1, zolsMalloc_8u(size));
//     zolsConvert_64f32f(taps, narrow, 101);
//     printf("%.3f\n", narrow[50]);                                 // prints 0.042
#ifndef ZOLS_DESIGN_H
#define ZOLS_DESIGN_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef int32_t IIRDesignType;
enum {
    designButterworth = 0,  // maximally flat
    designChebyshev1 = 1    // steeper, with an equiripple passband
};

typedef int32_t WinType;
enum { winBartlett = 0, winBlackmanOpt = 1, winHamming = 2, winHann = 3 };

// Bytes of the buffer that a design works in. Returns -8 for a null pointer, -206 for an order below 1 or above 12,
// -6 for fewer than 5 taps, -4 for a buffer of more than 2^31 - 1 bytes.
ZolResult zolsIIRGenGetBufferSize(int order, int* pBufferSize);
ZolResult zolsFIRGenGetBufferSize(int tapsLen, int* pBufferSize);

// IIR filters, as zolsIIRInit_64f and zolsIIRInit64f_32f take them: a single filter, not sections (BiQuad), with
// 2 * order + 2 taps b0 ... bn, a0 ... an and a0 = 1. rp is the ripple of Chebyshev filters in decibels, up to 29;
// others ignore it. rFreq is where Butterworth filters are 3 dB down and where the ripple of Chebyshev filters ends.
// High orders with rFreq near 0 or 0.5 need more precision than taps have (iir.h says where): every call succeeds, but
// the output may run away to infinity. Use sections there. Sections and IIR band-pass filters have to be designed
// elsewhere; each row of SciPy's sos is a section. Returns -8 for a null pointer, -208 for a frequency, -206 for an
// order, -209 for a ripple out of range, -5 for an unknown type.
ZolResult zolsIIRGenLowpass_64f(double rFreq, double rp, int order, double* pTaps, IIRDesignType designType,
                                uint8_t* pBuffer);
ZolResult zolsIIRGenHighpass_64f(double rFreq, double rp, int order, double* pTaps, IIRDesignType designType,
                                 uint8_t* pBuffer);

// Linear-phase FIR filters of tapsLen taps: the ideal impulse response, truncated and windowed. Taps are symmetric,
// those of a high-pass filter of even length antisymmetric. A nonzero doNormal scales the gain to exactly 1 at
// frequency 0 (low-pass, band-stop), at 0.5 (high-pass) or in the middle of the band. An unknown winType means no
// window. Returns -8 for a null pointer, -6 for fewer than 5 taps or frequencies out of range or out of order.
ZolResult zolsFIRGenLowpass_64f(double rFreq, double* pTaps, int tapsLen, WinType winType, int doNormal,
                                uint8_t* pBuffer);
ZolResult zolsFIRGenHighpass_64f(double rFreq, double* pTaps, int tapsLen, WinType winType, int doNormal,
                                 uint8_t* pBuffer);
ZolResult zolsFIRGenBandpass_64f(double rLowFreq, double rHighFreq, double* pTaps, int tapsLen, WinType winType,
                                 int doNormal, uint8_t* pBuffer);
ZolResult zolsFIRGenBandstop_64f(double rLowFreq, double rHighFreq, double* pTaps, int tapsLen, WinType winType,
                                 int doNormal, uint8_t* pBuffer);

#ifdef __cplusplus
}
#endif

#endif
