// Exact square roots of integers in lanes.
#pragma once

#include <algorithm>
#include <cmath>

#include "core/vec.h"

// Roots of integers from 0 to 2^31 (which stands as INT32_MIN), times 2^-scaleFactor, rounded to
// nearest with ties to even. What is above `largest` only needs saturating.
class IntegerRoot {
public:
    IntegerRoot(int scaleFactor, int largest)
        : s(std::clamp(scaleFactor, -16, 16)), factor(std::ldexp(1.0f, -s)), largest(float(largest)),
          kept(scaleFactor > 16 ? 0 : -1) {}

    // A rounded-down estimate, then one exact comparison with the square of the middle between it
    // and the next number. All differences fit 32 bits wherever the result isn't too large.
    Vec<int32_t> operator()(Vec<int32_t> x) const {
        Vec<int32_t> q = truncate(min(sqrt(abs(toFloat(x))) * factor, largest)), beyond;
        if (s > 0) {
            Vec<int32_t> middle = (q << s) + (1 << (s - 1));
            beyond = x + (q & 1) - middle * middle;
        } else {
            beyond = _mm_slli_epi32(x, -2 * s) - q * (q + 1);
        }
        return (q - (beyond > 0)) & kept;
    }

private:
    int s;
    Vec<float> factor, largest;
    Vec<int32_t> kept;  // nothing, if scaled down so far
};
