// How a transform is planned: which way each length goes.
#pragma once

#include <bit>

#include "fft/dft/passes.h"

namespace dft {

enum class Data { complex, split, real };

// The first of these that takes n complex points or real samples:
enum class Way {
    fft,          // powers of two: an FFT plan does everything
    butterfly,    // 3 to 15, and even numbers of samples to 30: all at once in registers (short.h)
    halves,       // even numbers of samples: half as many points, whose bins are put right (fft/half_spectrum.h)
    rows,         // odd numbers of samples: butterflies down a few rows, then points along each row (rows.h)
    passes,       // products of primes to 149, and the smaller primes: a pass for every few factors (passes.h)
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
