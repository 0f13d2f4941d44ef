// What exported transforms share: the plans that they read, and the checks that come first.
#pragma once

#include "core/checks.h"
#include "fft/dft/real_transform.h"
#include "fft/dft/sizes.h"

template <class Real, class Longer> struct DftPlan {
    using T = Real;
    Identity id;       // written last, so that a failed Init leaves no plan
    int32_t n;
    dft::Method method;
    bool needsBuffer;  // by contract, which may ask for more than the method
    T scale[2];        // forward and inverse; 0: none
    void* fft;         // of the same kind of data, or
    Longer longer;     // what takes neither an FFT plan nor one butterfly
};

struct DFTPlan_C_32fc : DftPlan<float, dft::Transform<float>> {};
struct DFTPlan_C_64fc : DftPlan<double, dft::Transform<double>> {};
struct DFTPlan_C_32f : DftPlan<float, dft::Transform<float>> {};
struct DFTPlan_C_64f : DftPlan<double, dft::Transform<double>> {};
struct DFTPlan_R_32f : DftPlan<float, dft::RealTransform<float>> {};
struct DFTPlan_R_64f : DftPlan<double, dft::RealTransform<double>> {};

namespace dft {

// What such sizes leave to the tables and the work of `longer`. 64 bytes are for alignment.
template <class Plan> Room roomOf(const Sizes& sizes) {
    return {sizes.plan - 64 - roundedUp(sizeof(Plan), 64), sizes.work - 64, sizes.init - 64};
}

template <class T> constexpr uint32_t idOf(FftData data) { return (sizeof(T) == 4 ? 15 : 18) + uint32_t(data); }

// What every transform checks first, in the order of the contract; plan: where it stands.
template <FftData data, class Plan, class... Arrays>
ZolResult check(const Plan* plan, const uint8_t* buffer, const Arrays*... arrays) {
    if (!plan) return zolErrNullPointer;
    return firstError(require(isKind(idOf<typename Plan::T>(data), plan), zolErrWrongObject), pointers(arrays...),
                      require(buffer || !plan->needsBuffer, zolErrNullPointer));
}

}  // namespace dft
