// What every transform does first: checks in the order of the contract, and the caller's buffer.
#pragma once

#include "core/checks.h"
#include "fft/plan.h"
#include "fft/points.h"

template <FftData data, class T, class... Arrays>
ZolResult checkTransform(const FftPlan<T>* plan, const uint8_t* buffer, const Arrays*... arrays) {
    if (!plan) return zolErrNullPointer;
    return firstError(require(isKind(planId<T>(data), plan), zolErrWrongObject), pointers(arrays...),
                      require(buffer || !plan->bufferBytes, zolErrNullPointer));
}

template <class T> Blocks<T> workArea(uint8_t* buffer) { return {aligned64<T>(buffer)}; }
