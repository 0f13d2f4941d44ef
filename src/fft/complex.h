// Transforms of complex data.
#pragma once

#include "core/element.h"
#include "core/entry.h"
#include "fft/entry.h"
#include "fft/transform.h"

// Each export checks its arguments, wraps the caller's pointers in a view (Interleaved or
// TwoArrays) and passes them to transform, with work memory from buffer and the plan's scale for
// the direction: scale[0] forward, scale[1] inverse. Both directions run the same code:
// interleaved data carries the direction in the type of its views, split data gets its pointers
// exchanged. The in-place exports pass the same memory as source and destination.
template <bool inverse, class T, class C>
static ZolResult interleaved(const C* src, C* dst, const FftPlan<T>* plan, uint8_t* buffer) {
    // Has to come before the plan is dereferenced and the buffer divided; a nonzero result is
    // returned as it is, before transform runs.
    if (ZolResult bad = checkTransform<FftData::complex>(plan, buffer, src, dst)) return bad;
    return transform<FftData::complex>(*plan, Interleaved<const T, inverse>{parts(src)},
                                       Interleaved<T, inverse>{parts(dst)}, workArea<T>(buffer), plan->scale[inverse]);
}

// An inverse transform is a forward one with the parts exchanged on both sides.
template <bool inverse, class T>
static ZolResult split(const T* srcRe, const T* srcIm, T* dstRe, T* dstIm, const FftPlan<T>* plan, uint8_t* buffer) {
    if (ZolResult bad = checkTransform<FftData::split>(plan, buffer, srcRe, srcIm, dstRe, dstIm)) return bad;
    // For example, a factor of -i: 1 = (1, 0) becomes (0, 1), times -i gives (1, 0), and exchanged
    // back that is (0, 1) = i, so the point was multiplied by +i. In place, both pairs are
    // exchanged alike and source and destination still coincide.
    if (inverse) std::swap(srcRe, srcIm), std::swap(dstRe, dstIm);
    return transform<FftData::split>(*plan, TwoArrays<const T>{srcRe, srcIm}, TwoArrays<T>{dstRe, dstIm},
                                     workArea<T>(buffer), plan->scale[inverse]);
}

// T is deduced from the plan and C from the data, so Plan must be an FftPlan of the type that C's
// parts have.
#define INTERLEAVED(name, inPlace, C, Plan, inverse)                                                 \
    ENTRY_WITH_CALLS(ZolResult, name)(const C* pSrc, C* pDst, const Plan* pPlan, uint8_t* pBuffer) { \
        return interleaved<inverse>(pSrc, pDst, pPlan, pBuffer);                                     \
    }                                                                                                \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(C* pSrcDst, const Plan* pPlan, uint8_t* pBuffer) {          \
        return interleaved<inverse>(pSrcDst, pSrcDst, pPlan, pBuffer);                               \
    }

#define SPLIT(name, inPlace, T, Plan, inverse)                                                                   \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrcRe, const T* pSrcIm, T* pDstRe, T* pDstIm, const Plan* pPlan, \
                                      uint8_t* pBuffer) {                                                        \
        return split<inverse>(pSrcRe, pSrcIm, pDstRe, pDstIm, pPlan, pBuffer);                                   \
    }                                                                                                            \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(T* pSrcDstRe, T* pSrcDstIm, const Plan* pPlan, uint8_t* pBuffer) {      \
        return split<inverse>(pSrcDstRe, pSrcDstIm, pSrcDstRe, pSrcDstIm, pPlan, pBuffer);                       \
    }
