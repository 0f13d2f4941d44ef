// The plan that cosine transforms read.
#pragma once

#include "core/complex.h"
#include "fft/dft.h"
#include "zols/transform.h"

namespace dct {

// How n numbers are transformed, by n alone.
enum class Method { straight, sums, fft, points, samples };
constexpr Method methodOf(int n) {
    bool powerOfTwo = (n & (n - 1)) == 0;
    return powerOfTwo && n <= 8 ? Method::straight
           : n < 16             ? Method::sums
           : powerOfTwo         ? Method::fft      // of n/2 points
           : n % 2 == 0         ? Method::points   // the same, any number of them
                                : Method::samples;
}

// Other lengths than powers of two up to here have plans without room for much, no buffer for Init, and one for n
// numbers: what they need besides lies on the stack.
template <class T> inline constexpr int largestFew = sizeof(T) == 4 ? 35 : 45;

template <class Real> struct Plan {
    using T = Real;
    uint32_t id;        // of its kind; written last, so that memory of a failed Init is no plan
    int32_t n;
    bool needsBuffer;
    T first, gain;      // 1/sqrt(n), sqrt(2/n)
    const T* table;     // of cosines, or of factors for bins
    // One of them, by the method:
    const typename Fft<ComplexOf<T>>::Plan* fft;
    const dft::Transform<T>* points;
    const dft::RealTransform<T>* samples;
};

}  // namespace dct

struct DCTFwdPlan_32f : dct::Plan<float> { static constexpr uint32_t kind = 23; };
struct DCTInvPlan_32f : dct::Plan<float> { static constexpr uint32_t kind = 24; };
struct DCTFwdPlan_64f : dct::Plan<double> { static constexpr uint32_t kind = 25; };
struct DCTInvPlan_64f : dct::Plan<double> { static constexpr uint32_t kind = 26; };
