// Which method takes each length.
#pragma once

#include <bit>

#include "fft/dft/passes.h"

namespace dft {

// The first of these that takes n complex points or real samples:
enum class Method : uint8_t {
    fft,          // powers of two: an FFT plan does everything
    atOnce,       // 3 to 15, and even numbers of samples to 30: one butterfly, in registers (at_once.h)
    points,       // even numbers of samples: two make a point, and the bins are recombined (fft/half_spectrum.h)
    rows,         // odd numbers of samples: butterflies down the columns, then points along each row (rows.h)
    passes,       // products of primes to 149, and the smaller primes: a pass for every few factors (passes.h)
    convolution,  // all others: the larger primes, and their products (convolution.h)
};
// `points` and `rows` then have complex points to transform, by one of the last two.

// The rows of an odd number of samples; 0 where nothing up to 149 divides it.
inline int rowsOf(int n) {
    for (int r : {15, 13, 11, 9, 7, 5, 3})
        if (n % r == 0 && n / r >= 5) return r;
    for (int r = 17; r <= largestPrime && r < n; r += 2)
        if (n % r == 0) return r;
    return 0;
}
template <class T> Method methodOf(int n, FftData data) {
    const bool real = data == FftData::real, even = n % 2 == 0;
    return std::has_single_bit(unsigned(n))      ? Method::fft
           : n < 16 || (real && even && n <= 30) ? Method::atOnce
           : real && even                        ? Method::points
           : real && rowsOf(n)                   ? Method::rows
           : hasPasses<T>(n)                     ? Method::passes
                                                 : Method::convolution;
}

}  // namespace dft
