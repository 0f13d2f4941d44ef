// How transforms of each length work, and the plan that they read.
#pragma once

#include <bit>

#include "core/checks.h"
#include "fft/dft/real_transform.h"
#include "fft/dft/sizes.h"

namespace dft {

// The first of these that takes n complex points or real samples:
enum class Way {
    fft,          // powers of two: an FFT plan does everything
    butterfly,    // 3 to 15, and even numbers of samples to 30: all at once in registers (short.h)
    halves,       // even numbers of samples: half as many points, whose bins are put right (fft/half_spectrum.h)
    rows,         // odd numbers of samples: butterflies down a few rows, then points along each row (real_steps.h)
    passes,       // products of primes to 149, and the smaller primes: a pass for every few factors (composite.h)
    convolution,  // all others: the larger primes, and their products (convolution.h)
};
// Points of halves and rows find their own way among the last two.

// The rows of an odd number of samples; 0 where nothing up to 149 divides it.
inline int rowsOf(int n) {
    for (int r : {15, 13, 11, 9, 7, 5, 3})
        if (n % r == 0 && n / r >= 5) return r;
    for (int r = 17; r <= largestPrime && r < n; r += 2)
        if (n % r == 0) return r;
    return 0;
}
template <class T> Way wayOf(int n, Data data) {
    const bool real = data == Data::real, even = n % 2 == 0;
    return std::has_single_bit(unsigned(n))      ? Way::fft
           : n < 16 || (real && even && n <= 30) ? Way::butterfly
           : real && even                        ? Way::halves
           : real && rowsOf(n)                   ? Way::rows
           : hasPasses<T>(n)                     ? Way::passes
                                                 : Way::convolution;
}

}  // namespace dft

template <class Real, class Longer> struct DftPlan {
    using T = Real;
    uint32_t id;       // of its kind; written last, so that memory of a failed Init is no plan
    int32_t n;
    dft::Way way;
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

template <class T> constexpr uint32_t idOf(Data data) { return (sizeof(T) == 4 ? 15 : 18) + uint32_t(data); }

// What every transform checks first, in the order of the contract; plan: where it stands.
template <Data data, class Plan, class... Arrays>
ZolResult check(const Plan* plan, const uint8_t* buffer, const Arrays*... arrays) {
    if (!plan) return zolErrNullPointer;
    return firstError(require(plan->id == idOf<typename Plan::T>(data), zolErrWrongObject), pointers(arrays...),
                      require(buffer || !plan->needsBuffer, zolErrNullPointer));
}

}  // namespace dft
