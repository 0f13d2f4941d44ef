// Complex filters in double precision, and their outputs as 16-bit integers.
#pragma once

#include "core/loops.h"

// A complex tap ready for a register: its parts, each for both parts of a sample.
struct WideTap {
    double re[2], im[2];  // {re, re}, {-im, im}
    static WideTap of(Cplx64f h) { return {{h.re, h.re}, {-h.im, h.im}}; }
};

inline Vec<double> wideSample(const Cplx64f* x) { return Vec<double>::load(parts(x)); }
inline Vec<double> wideSample(const Cplx16s* x) {
    const Cplx16s sample = anywhere(x)[0];
    return _mm_setr_pd(sample.re, sample.im);
}
// The sum of taps[j] x[count - 1 - j], from +0, the oldest sample first.
template <class T> Vec<double> wideOutput(const WideTap* taps, size_t count, const T* x) {
    Vec<double> sum = 0.0;
    for (; count-- > 0; ++x) {
        const Vec<double> sample = wideSample(x), re = Vec<double>::load(taps[count].re);
        sum = sum + (re * sample + Vec<double>::load(taps[count].im) * swapPairs(sample));
    }
    return sum;
}

// len outputs for the samples from pSrc on, of which the first output's oldest one is pSrc[0].
void q5_ownFIRSR64fc_16sc(const WideTap* pTaps, const Cplx16s* pSrc, Cplx64f* pDst, size_t len, int tapsLen);

// pDst[i] = pSrc[i] 2^-scaleFactor, rounded in the caller's mode and saturated; a NaN becomes -32768.
void q5_ownsConvert_64f16s_Sfs(const double* pSrc, int16_t* pDst, size_t len, int scaleFactor);
