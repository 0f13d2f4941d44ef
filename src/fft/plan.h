// The plan that transforms read, and what differs between its kinds.
#pragma once

#include "fft/real_bins.h"
#include "fft/signals.h"
#include "fft/sweeps.h"
#include "zols/fft.h"

// The first multiple of 64 from p on, where plans, tables and work areas begin.
template <class T> T* aligned64(void* p) {
    return reinterpret_cast<T*>((reinterpret_cast<uintptr_t>(p) + 63) & -uintptr_t(64));
}

enum class FftData { complex, split, real };

template <class T> struct FftPlan {
    uint32_t id;  // of its kind; written last, so that memory of a failed Init is no plan
    int32_t order;
    int32_t bufferBytes;  // used from the buffer's first multiple of 64 on; 0: none needed
    T scale[2];           // forward and inverse; 0: none
    SignalTables<T> signals;
    // Or for a complex transform, of half the points for real data, one of them:
    PassTables<T> passes;
    const SweepTables<T>* sweeps;
    BinFactors<T> bins;  // for real data
};

struct FFTPlan_C_32fc : FftPlan<float> {};
struct FFTPlan_C_64fc : FftPlan<double> {};
struct FFTPlan_C_32f : FftPlan<float> {};
struct FFTPlan_C_64f : FftPlan<double> {};
struct FFTPlan_R_32f : FftPlan<float> {};
struct FFTPlan_R_64f : FftPlan<double> {};

struct FftLimits {
    uint32_t firstId;     // of complex, split and real plans, one after the other
    int largestOrder;     // complex; real plans take one more
    int firstLargeOrder;  // complex transforms from here on work in blocks
    int smallRealOrder;   // real transforms up to here need no tables
    int firstSplitBins;   // from here on their plans have no room for a factor a bin
};
template <class T> inline constexpr FftLimits fftLimits = {};
template <> inline constexpr FftLimits fftLimits<float> = {
    .firstId = 5, .largestOrder = 28, .firstLargeOrder = 18, .smallRealOrder = 4, .firstSplitBins = 21};
template <> inline constexpr FftLimits fftLimits<double> = {
    .firstId = 8, .largestOrder = 27, .firstLargeOrder = 17, .smallRealOrder = 5, .firstSplitBins = 19};

// Complex transforms from here on sweep over the memory.
inline constexpr int sweepsFrom = 12;

inline constexpr int smallOrder = 5;  // complex transforms up to here need no tables

// log2 of the registers that hold 2^order points or samples.
template <class T, bool real> constexpr int registerBits(int order) { return order - real - (sizeof(T) == 4); }
// Whether transforms work on real signals: few registers without tables, up to 1024 in two passes.
template <class T, bool real> constexpr bool ofSignals(int order) {
    return (real || sizeof(T) == 8) && registerBits<T, real>(order) <= 10;
}

constexpr bool isFlag(int flag) {
    return flag == scaleFwdByN || flag == scaleInvByN || flag == scaleBySqrtN || flag == scaleNone;
}

template <class T> constexpr uint32_t planId(FftData data) { return fftLimits<T>.firstId + uint32_t(data); }
