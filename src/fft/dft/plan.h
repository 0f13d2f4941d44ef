// The plan that exported transforms read.
#pragma once

#include "core/checks.h"
#include "fft/dft/real.h"
#include "fft/dft/sizes.h"

template <class Real, class Way> struct DftPlan {
    using T = Real;
    uint32_t id;       // of its kind; written last, so that memory of a failed Init is no plan
    int32_t n;
    bool needsBuffer;  // by contract, which may ask for more than the method
    T scale[2];        // forward and inverse; 0: none
    void* fft;         // powers of two: an FFT plan of the same kind of data, which does everything
    Way longer;        // all other lengths but the shortest
};

struct DFTPlan_C_32fc : DftPlan<float, dft::Transform<float>> {};
struct DFTPlan_C_64fc : DftPlan<double, dft::Transform<double>> {};
struct DFTPlan_C_32f : DftPlan<float, dft::Transform<float>> {};
struct DFTPlan_C_64f : DftPlan<double, dft::Transform<double>> {};
struct DFTPlan_R_32f : DftPlan<float, dft::RealTransform<float>> {};
struct DFTPlan_R_64f : DftPlan<double, dft::RealTransform<double>> {};

namespace dft {

template <class T> constexpr uint32_t idOf(Data data) { return (sizeof(T) == 4 ? 15 : 18) + uint32_t(data); }

// What every transform checks first, in the order of the contract; plan: where it stands.
template <Data data, class Plan, class... Arrays>
ZolResult check(const Plan* plan, const uint8_t* buffer, const Arrays*... arrays) {
    if (!plan) return zolErrNullPointer;
    return firstError(require(plan->id == idOf<typename Plan::T>(data), zolErrWrongObject), pointers(arrays...),
                      require(buffer || !plan->needsBuffer, zolErrNullPointer));
}

// Short lengths that aren't powers of two have butterflies of their own.
inline constexpr Radix few[] = {{3}, {5}, {6}, {7}, {9}, {10}, {11}, {12}, {13}, {14}, {15}};

// So have real data of up to 30 samples.
inline constexpr Radix fewSamples[] = {{3},  {5},  {6},  {7},  {9},  {10}, {11}, {12}, {13},
                                       {14}, {15}, {18}, {20}, {22}, {24}, {26}, {28}, {30}};
inline bool isFewSamples(int n) { return n < 16 || (n <= 30 && n % 2 == 0); }

}  // namespace dft
