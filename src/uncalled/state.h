// Single-rate filters that keep a delay line of their own.
#pragma once

#include "filter/fft_filter.h"

// Taps for direct sums at any lane of a register, and for long ones their transform. T: float or double.
template <class T> struct FIRState {
    static constexpr size_t lanes = 16 / sizeof(T);

    uint32_t id;
    T* shifted;  // the taps, oldest sample first, once for each lane that they can start in
    T* line;     // the last tapsLen samples, the oldest one first
    int32_t tapsLen, padded;
    typename Fft<T>::Plan* plan;  // null, and fftLen -1, below 64 taps
    T* spectrum;
    int32_t fftLen;
    int32_t index;  // where the next sample enters the line
    T* taps;        // each of them in all lanes
    uint8_t* work;  // of the transforms; null if they need none
    int32_t workSize;
    T *block, *staged[2];  // room for fftLen samples, and twice 8 KiB
};
struct FIRState_32f : FIRState<float> {};
struct FIRState_64f : FIRState<double> {};

// Bytes of a state. -8 for a null pointer, -26 for a tap count below 1, -232 for more than 2^31 - 1 bytes.
ZolResult q5_zolsFIRGetStateSize_32f(int tapsLen, int* pSize);
ZolResult q5_zolsFIRGetStateSize_64f(int tapsLen, int* pSize);

// Builds a state in pMem. pDlyLine holds tapsLen samples, the newest one first; null for zeros. -8 for another null
// pointer, -26 and -232 like the size query.
ZolResult q5_zolsFIRInit_32f(FIRState_32f** ppState, const float* pTaps, int tapsLen, const float* pDlyLine,
                             uint8_t* pMem);
ZolResult q5_zolsFIRInit_64f(FIRState_64f** ppState, const double* pTaps, int tapsLen, const double* pDlyLine,
                             uint8_t* pMem);

// The same for states with other identifiers than 0x46493031: their delay line holds 16-bit integers.
ZolResult q5_ownsFIRGetStateSize_32f(int tapsLen, int* pSize);
ZolResult q5_ownsFIRInit_32f(FIRState_32f** ppState, const float* pTaps, int tapsLen, const void* pDlyLine,
                             uint8_t* pMem, uint32_t id);
