// Exported transforms of complex data.
#pragma once

#include "core/element.h"
#include "core/entry.h"
#include "fft/dft/at_once.h"
#include "fft/dft/exported.h"

namespace dft {

// Runs a transform by the method its plan holds: the FFT's own function, one butterfly for a short
// length, or the plan's passes or convolution. The short lengths go through tables indexed by
// plan->n, so a plan with Method::atOnce must have one of the lengths listed here. The scale is a
// compile-time choice for the butterflies, so that unscaled ones contain no multiplication by it.
inline constexpr Radix shortLengths[] = {{3}, {5}, {6}, {7}, {9}, {10}, {11}, {12}, {13}, {14}, {15}};
template <bool inverse, bool scaled, class T>
void pointsAtOnce(int n, Interleaved<const T> src, Interleaved<T> dst, T factor) {
    // With a length as first template argument, the name means the butterfly of at_once.h, not
    // this function.
    static constexpr auto table = tableOf<shortLengths>([](auto n) { return &pointsAtOnce<n, inverse, scaled, T>; });
    table[size_t(n)](src, dst, factor);
}
template <bool scaled, class T> void partsAtOnce(int n, TwoArrays<const T> src, TwoArrays<T> dst, T factor) {
    static constexpr auto table = tableOf<shortLengths>([](auto n) { return &partsAtOnce<n, scaled, T>; });
    table[size_t(n)](src, dst, factor);
}

template <bool inverse, class C, class Plan, class Fft>
ZolResult interleaved(const C* from, C* to, const Plan* plan, uint8_t* buffer,
                      ZolResult (*fft)(const C*, C*, const Fft*, uint8_t*)) {
    using T = Part<C>;
    // Comes first, because the check and all later reads of the plan need the aligned address.
    plan = aligned64<const Plan>(plan);
    if (ZolResult bad = check<FftData::complex>(plan, buffer, from, to)) return bad;
    // plan->scale isn't passed on, so it has no effect on this path; the FFT uses the scale in its
    // own plan.
    if (plan->method == Method::fft) return fft(from, to, static_cast<const Fft*>(plan->fft), buffer);
    T factor = plan->scale[inverse];
    Interleaved<const T> src{parts(from)};
    Interleaved<T> dst{parts(to)};
    if (plan->method == Method::atOnce) {
        // A factor of 0 stands for no scaling, not for results of 0.
        if (factor) pointsAtOnce<inverse, true>(plan->n, src, dst, factor);
        else pointsAtOnce<inverse, false>(plan->n, src, dst, factor);
    } else if (factor) {
        // Only the second argument carries the factor. The third, for results between passes, is
        // the plain destination, so that the factor isn't applied more than once.
        plan->longer.template run<inverse>(src, Scaled<Interleaved<T>>{dst, factor}, dst, aligned64<T>(buffer));
    } else {
        plan->longer.template run<inverse>(src, dst, dst, aligned64<T>(buffer));
    }
    return zolOk;
}

// Passes always write split data times a factor, if only 1: that halves the number of passes to compile.
template <bool inverse, class T, class Plan, class Fft>
ZolResult split(const T* fromRe, const T* fromIm, T* toRe, T* toIm, const Plan* plan, uint8_t* buffer,
                ZolResult (*fft)(const T*, const T*, T*, T*, const Fft*, uint8_t*)) {
    plan = aligned64<const Plan>(plan);
    if (ZolResult bad = check<FftData::split>(plan, buffer, fromRe, fromIm, toRe, toIm)) return bad;
    if (plan->method == Method::fft) return fft(fromRe, fromIm, toRe, toIm, static_cast<const Fft*>(plan->fft), buffer);
    T factor = plan->scale[inverse];
    TwoArrays<const T> src{fromRe, fromIm};
    TwoArrays<T> dst{toRe, toIm};
    if (plan->method == Method::atOnce) {
        // An inverse transform is a forward one with the parts exchanged on both sides.
        if (inverse) std::swap(src.re, src.im), std::swap(dst.re, dst.im);
        if (factor) partsAtOnce<true>(plan->n, src, dst, factor);
        else partsAtOnce<false>(plan->n, src, dst, factor);
    } else {
        // Both have the same type, as only one kind of pass is compiled. A factor of 0 has to
        // become 1 here, since this path always multiplies: 0.25 gives 1 between passes and 0.25
        // at the end, 0 gives 1 and 1.
        Scaled<TwoArrays<T>> between{dst, 1}, scaled{dst, factor ? factor : 1};
        // The direction goes in as a template argument, so the parts must not be exchanged as
        // well: the two would cancel.
        plan->longer.template run<inverse>(src, scaled, between, aligned64<T>(buffer));
    }
    return zolOk;
}

}  // namespace dft

// The type of the FFT's plan is deduced from fft, whose direction has to agree with inverse, as
// powers of two depend on it alone.
#define INTERLEAVED(name, C, Plan, inverse, fft)                                                     \
    ENTRY_WITH_CALLS(ZolResult, name)(const C* pSrc, C* pDst, const Plan* pPlan, uint8_t* pBuffer) { \
        return dft::interleaved<inverse>(pSrc, pDst, pPlan, pBuffer, fft);                           \
    }

#define SPLIT(name, T, Plan, inverse, fft)                                                                       \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrcRe, const T* pSrcIm, T* pDstRe, T* pDstIm, const Plan* pPlan, \
                                      uint8_t* pBuffer) {                                                        \
        return dft::split<inverse>(pSrcRe, pSrcIm, pDstRe, pDstIm, pPlan, pBuffer, fft);                         \
    }
