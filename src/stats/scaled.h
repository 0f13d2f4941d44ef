// Scaled results of whole vectors: limited to the range of their type, never wrapped.
#pragma once

#include "core/scalar.h"
#include "core/scale.h"

// x 2^-scaleFactor, rounded as the caller rounds.
template <class D> D limited(double x, int scaleFactor) {
    using Limits = std::numeric_limits<D>;
    if (scaleFactor > 1022) return 0;
    x = x * powerOfTwo<double>(std::clamp(-int64_t(scaleFactor), int64_t(-128), int64_t(128)));
    return D(toInt(std::clamp<double>(x, Limits::min(), Limits::max()), 0.)[0]);
}

// A magnitude times 2^-scaleFactor, truncated.
template <class D, std::integral X> D cutOff(X size, int scaleFactor) {
    const int64_t x = int64_t(size);
    constexpr D most = std::numeric_limits<D>::max();
    if (scaleFactor > 0) return D(std::min<int64_t>(x >> std::min(scaleFactor, 63), most));
    int up = -std::max(scaleFactor, -63);
    return x > most >> std::min(up, int(sizeof(D)) * 8 - 1) ? most : D(x << up);
}
template <class D> D cutOff(double x, int scaleFactor) {
    return D(
        std::min<double>(x * powerOfTwo<double>(-std::clamp(scaleFactor, -128, 128)), std::numeric_limits<D>::max()));
}
