// The definition of every conversion to an integer: x · 2^-s, rounded, then saturated.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include "zols/types.h"

template <class D, class L = std::numeric_limits<D>>
D rounded(long double x, RoundMode rnd, int s, D least = L::min(), D most = L::max()) {
    long double y = std::scalbn(x, -std::clamp(s, -2000, 2000));  // exact: 64 bits, and a wide exponent
    y = rnd == roundNearest ? std::nearbyint(y) : rnd == roundZero ? std::trunc(y) : std::round(y);
    return D(std::clamp<long double>(y, least, most));
}
