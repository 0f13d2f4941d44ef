// Exported transforms of real data.
#pragma once

#include "core/copy.h"
#include "core/entry.h"
#include "fft/dft/at_once.h"
#include "fft/dft/exported.h"

namespace dft {

// Must hold each length for which methodOf() gives atOnce with real data: 3 to 15 without the
// powers of two, then even ones to 30. The tables below are indexed by n with no check, so a
// length missing here would have no function to call.
inline constexpr Radix shortRealLengths[] = {{3},  {5},  {6},  {7},  {9},  {10}, {11}, {12}, {13},
                                             {14}, {15}, {18}, {20}, {22}, {24}, {26}, {28}, {30}};
// Turns the length known at run time into a template argument by a look-up, one table for each T
// and `scaled`.
template <bool scaled, class T> void samplesAtOnce(int n, const T* src, T* dst, const PackedSpectrum& at, T factor) {
    static constexpr auto table = tableOf<shortRealLengths>([](auto n) { return &samplesAtOnce<n, scaled, T>; });
    table[size_t(n)](src, dst, at, factor);
}
template <bool scaled, class T> void binsAtOnce(int n, const T* src, T* dst, const PackedSpectrum& at, T factor) {
    static constexpr auto table = tableOf<shortRealLengths>([](auto n) { return &binsAtOnce<n, scaled, T>; });
    table[size_t(n)](src, dst, at, factor);
}

// Checks the arguments, hands powers of two to `fft`, and otherwise lets the plan's method compute
// the bins, which are then put where `form` wants them.
template <Packing form, class T, class Plan, class Fft>
ZolResult forward(const T* src, T* dst, const Plan* plan, uint8_t* buffer,
                  ZolResult (*fft)(const T*, T*, const Fft*, uint8_t*)) {
    plan = aligned64<const Plan>(plan);
    if (ZolResult bad = check<FftData::real>(plan, buffer, src, dst)) return bad;
    if (plan->method == Method::fft) return fft(src, dst, static_cast<const Fft*>(plan->fft), buffer);
    size_t n = size_t(plan->n);
    bool even = n % 2 == 0;
    PackedSpectrum at = packedSpectrum(form, n);
    auto to = anywhere(dst);
    // A scale of 0 stands for no scaling.
    T factor = plan->scale[0] ? plan->scale[0] : 1;
    if (plan->method == Method::atOnce) {
        if (plan->scale[0]) samplesAtOnce<true>(plan->n, src, dst, at, factor);
        else samplesAtOnce<false>(plan->n, src, dst, at, factor);
    } else if (even) {
        RealBins<T> bins = plan->longer.forward(src, dst, factor, aligned64<T>(buffer));
        // The pairs come out from dst + 2 on. With n = 34 and firstPair 1, elements 2 to 33 move
        // to 1 to 32. The two real bins are stored afterwards, since element 33 is still to be
        // read by the move.
        if (at.firstPair == 1) move(dst + 2, dst + 1, n - 2);
        to[0] = bins.first, to[at.half] = bins.half;
    } else {
        // Odd lengths need no move: `pairs` is offset so that bin 1 lands on dst + firstPair at
        // once, and nothing before pairs + 2 is written.
        to[0] = plan->longer.forward(src, dst + at.firstPair - 2, factor, aligned64<T>(buffer)).first;
    }
    if (form == Packing::ccs) {
        // Here bins 0 and n/2 are stored as full points, whose imaginary parts are zero.
        to[1] = 0;
        if (even) to[n + 1] = 0;
    }
    return zolOk;
}

// The way back, with the same choice of method and scale[1] as factor.
template <Packing form, class T, class Plan, class Fft>
ZolResult inverse(const T* src, T* dst, const Plan* plan, uint8_t* buffer,
                  ZolResult (*fft)(const T*, T*, const Fft*, uint8_t*)) {
    plan = aligned64<const Plan>(plan);
    if (ZolResult bad = check<FftData::real>(plan, buffer, src, dst)) return bad;
    if (plan->method == Method::fft) return fft(src, dst, static_cast<const Fft*>(plan->fft), buffer);
    size_t n = size_t(plan->n);
    PackedSpectrum at = packedSpectrum(form, n);
    T factor = plan->scale[1] ? plan->scale[1] : 1;
    if (plan->method == Method::atOnce) {
        if (plan->scale[1]) binsAtOnce<true>(plan->n, src, dst, at, factor);
        else binsAtOnce<false>(plan->n, src, dst, at, factor);
    } else if (n % 2) {
        plan->longer.inverse(src + at.firstPair - 2, {*anywhere(src), 0}, dst, factor, aligned64<T>(buffer));
    } else {
        // Both real bins are read before the move, which writes elements 2 to n - 1 of dst and so
        // may overwrite them when dst is src. After it the pairs are taken from dst.
        RealBins<T> bins = {*anywhere(src), anywhere(src)[at.half]};
        if (at.firstPair == 1) move(src + 1, dst + 2, n - 2), src = dst;
        plan->longer.inverse(src, bins, dst, factor, aligned64<T>(buffer));
    }
    return zolOk;
}

}  // namespace dft

// The packing becomes a template argument, so its branches are settled at compile time.
#define REAL(name, T, Plan, direction, form, fft)                                                    \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, T* pDst, const Plan* pPlan, uint8_t* pBuffer) { \
        return dft::direction<form>(pSrc, pDst, pPlan, pBuffer, fft);                                \
    }
