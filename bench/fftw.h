// FFTW as a rival of transforms.
#pragma once

#include <fftw3.h>

#include "bench.h"

// Both flags make FFTW time real transforms in the given arrays, which overwrites them. The
// patient search tries many more plans and gets slow for long transforms, so 4096 points still
// have it and 16384 don't.
inline unsigned effort(size_t n) { return n <= 4096 ? FFTW_PATIENT : FFTW_MEASURE; }

// The argument types pick the transform: complex pointers give complex to complex, real ones real
// to complex, and a further kind real to real. For real to complex, y must have room for n / 2 + 1
// complex numbers. fftwBackwards works in place.
#define FFTW(prefix, T, C)                                                                              \
    inline prefix##_plan fftwPlan(size_t n, C* x, C* y) {                                               \
        auto points = [](C* z) { return reinterpret_cast<prefix##_complex*>(z); };                      \
        return prefix##_plan_dft_1d(int(n), points(x), points(y), FFTW_FORWARD, effort(n));             \
    }                                                                                                   \
    inline prefix##_plan fftwPlan(size_t n, T* x, T* y) {                                               \
        return prefix##_plan_dft_r2c_1d(int(n), x, reinterpret_cast<prefix##_complex*>(y), effort(n));  \
    }                                                                                                   \
    inline prefix##_plan fftwBackwards(size_t n, C* x) {                                                \
        auto points = reinterpret_cast<prefix##_complex*>(x);                                           \
        return prefix##_plan_dft_1d(int(n), points, points, FFTW_BACKWARD, effort(n));                  \
    }                                                                                                   \
    inline prefix##_plan fftwPlan(size_t n, T* x, T* y, fftw_r2r_kind kind) {                           \
        return prefix##_plan_r2r_1d(int(n), x, y, kind, effort(n));                                     \
    }                                                                                                   \
    inline void run(prefix##_plan plan) { prefix##_execute(plan); }
FFTW(fftwf, float, Cplx32f)
FFTW(fftw, double, Cplx64f)

template <class X, class... Kind> Call fftw(size_t n, X* x, X* y, Kind... kind) {
    std::vector<X> signal(x, x + n);  // planning writes over the data
    auto plan = fftwPlan(n, x, y, kind...);
    // Puts the samples back, so that whoever shares x finds them unchanged by the planning.
    std::copy(signal.begin(), signal.end(), x);
    // The plan remembers x and y, so both arrays must stay where they are for as long as the call
    // is used.
    return [=] { run(plan); };
}
