// Exact square roots of integers in lanes, from 0 to 2^31 (which stands as INT32_MIN), times 2^-scaleFactor,
// rounded to nearest with ties to even.
//
// An estimate is rounded down; one comparison with the square of the middle between it and the next number
// settles the rest. All differences fit 32 bits wherever the result isn't too large.
#pragma once

#include <algorithm>
#include <cmath>

#include "core/vec.h"

// At scale factors up to 0. What is above `largest` only needs saturating.
class EnlargedRoot {
public:
    EnlargedRoot(int scaleFactor, int largest)
        : bits(-std::max(scaleFactor, -16)), factor(std::ldexp(1.0f, bits)), largest(float(largest)) {}

    Vec<int32_t> operator()(Vec<int32_t> x) const {
        Vec<int32_t> q = truncate(min(sqrt(abs(toFloat(x))) * factor, largest));
        return q - ((x << 2 * bits) - q * (q + 1) > 0);
    }

private:
    int bits;
    Vec<float> factor, largest;
};

// Above 0.
class ReducedRoot {
public:
    explicit ReducedRoot(int scaleFactor)
        : s(std::min(scaleFactor, 16)), factor(std::ldexp(1.0f, -s)), kept(scaleFactor > 16 ? 0 : -1) {}

    Vec<int32_t> operator()(Vec<int32_t> x) const {
        Vec<int32_t> q = truncate(sqrt(abs(toFloat(x))) * factor), middle = (q << s) + (1 << (s - 1));
        return (q - (x + (q & 1) - middle * middle > 0)) & kept;
    }

private:
    int s;
    Vec<float> factor;
    Vec<int32_t> kept;  // nothing, if reduced so far
};

// Calls loop(root) with the one that scaleFactor asks for, so that the loop itself has no branch.
template <class Loop> auto withRoot(int scaleFactor, int largest, Loop loop) {
    return scaleFactor > 0 ? loop(ReducedRoot(scaleFactor)) : loop(EnlargedRoot(scaleFactor, largest));
}
