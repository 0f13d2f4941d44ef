// Which method takes each order, the plan that it reads, and what differs between the kinds of plans.
#pragma once

#include <algorithm>
#include <array>

#include "core/checks.h"
#include "core/memory.h"
#include "fft/half_spectrum.h"
#include "fft/scaling.h"
#include "fft/signals.h"
#include "fft/sweeps.h"
#include "zols/fft.h"

enum class Method { atOnce, signals, passes, sweeps };  // fft.h tells how they run

// The largest orders that each of them takes; sweeps take the rest.
struct LargestOrders { int atOnce, signals, passes; };
template <class T> inline constexpr LargestOrders largestOrders[3] = {};
template <> inline constexpr LargestOrders largestOrders<float>[3] = {
    {7, 9, 17},   // complex
    {5, 5, 11},   // split: never as signals
    {8, 13, 18},  // real
};
template <> inline constexpr LargestOrders largestOrders<double>[3] = {
    {7, 11, 16},  // complex
    {7, 11, 11},  // split: passes would read and write twice as many rows, which compete for the same cache sets
    {7, 12, 17},  // real
};
template <class T, FftData data> constexpr Method methodOf(int order) {
    constexpr LargestOrders largest = largestOrders<T>[int(data)];
    return order <= largest.atOnce    ? Method::atOnce
           : order <= largest.signals ? Method::signals
           : order <= largest.passes  ? Method::passes
                                      : Method::sweeps;
}

// The functions for each order from 0 on, functionOf(order as a compile-time number); the last one for all orders from
// there on. Exports end with a jump to theirs: a call, or a stack frame large enough for every order, would slow the
// smallest transforms down by a quarter.
template <class T, FftData data, class FunctionOf> constexpr auto byOrder(FunctionOf functionOf) {
    return [&]<int... order>(std::integer_sequence<int, order...>) {
        return std::array{functionOf(std::integral_constant<int, order>())...};
    }(std::make_integer_sequence<int, largestOrders<T>[int(data)].signals + 2>());
}
template <class Table> auto functionFor(int order, const Table& table) {
    return table[std::min(size_t(order), table.size() - 1)];
}

// log2 of the registers that hold the data.
template <class T, FftData data> constexpr int registerBits(int order) {
    return order - (data == FftData::real) - (sizeof(T) == 4);
}
// The first pass of complex floats takes two columns at a time.
template <class T, FftData data> constexpr Matrix matrixOfSignals(int order) {
    constexpr Matrix matrices[] = {{16, 1, 8}, {32, 1, 8}, {8, 8, 8}, {16, 8, 8}, {32, 8, 8}};  // 128 to 2048 registers
    int bits = registerBits<T, data>(order);
    return sizeof(T) == 4 && data == FftData::complex && bits == 8 ? Matrix{16, 1, 16} : matrices[bits - 7];
}

template <class T> struct FftPlan {
    Identity id;  // written last, so that a failed Init leaves no plan
    int32_t order;
    int32_t bufferBytes;  // used from the buffer's first multiple of 64 on; 0: none needed
    T scale[2];           // forward and inverse; 0: none
    SignalTables<T> signals;
    // Or for a complex transform, of half the points for real data, one of them:
    PassTables<T> passes;
    const SweepTables<T>* sweeps;
    BinFactors<T> bins[2];  // for real data, forward and inverse
};

struct FFTPlan_C_32fc : FftPlan<float> {};
struct FFTPlan_C_64fc : FftPlan<double> {};
struct FFTPlan_C_32f : FftPlan<float> {};
struct FFTPlan_C_64f : FftPlan<double> {};
struct FFTPlan_R_32f : FftPlan<float> {};
struct FFTPlan_R_64f : FftPlan<double> {};

// What the reported sizes leave room for.
struct FftLimits {
    uint32_t firstId;       // of complex, split and real plans, one after the other
    int largestOrder;       // complex; real plans take one more
    int firstLargeOrder;    // from here on the buffer holds less than all points of a complex transform
    int smallRealOrder;     // plans of real transforms up to here have no room for tables
    int firstComposedBins;  // from here on no room for a factor per bin: each is the product of two
};
template <class T> inline constexpr FftLimits fftLimits = {};
template <> inline constexpr FftLimits fftLimits<float> = {
    .firstId = 5, .largestOrder = 28, .firstLargeOrder = 18, .smallRealOrder = 4, .firstComposedBins = 21};
template <> inline constexpr FftLimits fftLimits<double> = {
    .firstId = 8, .largestOrder = 27, .firstLargeOrder = 17, .smallRealOrder = 5, .firstComposedBins = 19};

inline constexpr int smallOrder = 5;  // complex transforms up to here have room for neither tables nor a buffer

template <class T> constexpr uint32_t planId(FftData data) { return fftLimits<T>.firstId + uint32_t(data); }
