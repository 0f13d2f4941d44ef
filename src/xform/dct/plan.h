// The plan that cosine transforms read.
#pragma once

#include "core/checks.h"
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

// Up to here, lengths other than powers of two have small plans, no buffer for Init, and a work buffer of only n
// numbers: what else they need lies on the stack.
template <class T> inline constexpr int largestFew = sizeof(T) == 4 ? 35 : 45;
template <class T> inline constexpr size_t scratchOfFew = 2 * largestFew<T>;
template <class T> inline constexpr size_t workOfFew = 4 * largestFew<T>;

template <class Real> struct Plan {
    using T = Real;
    Identity id;        // written last, so that a failed Init leaves no plan
    int32_t n;
    bool needsBuffer;
    T first, gain;      // 1/sqrt(n), sqrt(2/n)
    T* table;           // of cosines, or of factors for bins
    // One of them, by the method:
    typename Fft<ComplexOf<T>>::Plan* fft;
    dft::Transform<T>* points;
    dft::RealTransform<T>* samples;
};

// The byte counts that size queries report, which are part of the interface. They follow rules of their own, and plans
// hold less.
struct Sizes { int64_t plan, init, work; };
template <class T> ZolResult sizesOf(int n, Sizes& sizes);  // -6 for a length that is too large

// What they leave to the transform within: of the memory behind the plan, of the buffer besides the data, and of that
// for Init. 64 bytes are for alignment.
template <class T> dft::Room roomOf(int n, const Sizes& sizes) {
    const uint64_t tables = uint64_t(sizes.plan) - 64 - roundedUp(sizeof(Plan<T>), 64);
    const uint64_t data = size_t(n + 1) * sizeof(T);
    if (n <= largestFew<T>) return {tables, workOfFew<T> * sizeof(T) - data, scratchOfFew<T> * sizeof(T)};
    return {tables, uint64_t(sizes.work) - 64 - data, uint64_t(sizes.init) - 64};
}

// Takes memory behind the plan for what it points to, all but empty so far, and returns what follows.
template <class T> Memory layOut(Plan<T>& plan, const dft::Room& room);

}  // namespace dct

struct DCTFwdPlan_32f : dct::Plan<float> { static constexpr uint32_t kind = 23; };
struct DCTInvPlan_32f : dct::Plan<float> { static constexpr uint32_t kind = 24; };
struct DCTFwdPlan_64f : dct::Plan<double> { static constexpr uint32_t kind = 25; };
struct DCTInvPlan_64f : dct::Plan<double> { static constexpr uint32_t kind = 26; };
