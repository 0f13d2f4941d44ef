// What both resamplers share: the design of their filter, and 16-bit results.
#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/bessel.h"
#include "core/convert.h"
#include "transcend/vector_math.h"

// Four numbers as samples: floats, or 16-bit integers in lanes of 32, rounded to nearest, halves away from zero, and
// saturated; a NaN becomes the upper bound.
template <class S> auto toSamples(const Block<double, 4>& x) {
    if constexpr (std::is_same_v<S, float>) return toFloat(x.v[0], x.v[1]);
    else {
        auto y = mapped(x, [](Vec<double> v) {
            v = max(min(v, Vec<double>(32767.)), Vec<double>(-32768.));
            return v + copySign(Vec<double>(belowHalf<double>), v);
        });
        return truncate(y[0], y[1]);
    }
}
template <class S> S toSample(double x) { return S(toSamples<S>({x, x})[0]); }

// The weights of a Kaiser window with this parameter.
inline BesselRatio kaiser(float alpha) { return BesselRatio(alpha, 0x1p-60); }

inline bool canDesign(float rollOff, float alpha, const BesselRatio& window) {
    return rollOff > 0 && rollOff <= 1 && alpha >= 1 && window.isFinite();
}

// The right half of a low-pass, its middle included, at `perSample` points a sample: a sinc that ends at rollOff times
// half the sampling rate, under a window that ends with the last tap. The taps at whole samples add up to 1.
inline void design(double* half, size_t taps, size_t perSample, double rollOff, const BesselRatio& window) {
    const double turn = std::numbers::pi / double(perSample), last = double(taps - 1);
    for (size_t k = 0; k < taps; ++k) half[k] = rollOff * turn * double(k);
    q5_zolsSin_64f_A53(half, half, int(taps));
    half[0] = rollOff;
    for (size_t k = 1; k < taps; ++k) half[k] /= turn * double(k);
    for (size_t k = 0; k < taps; k += 8) {
        Block<double, 8> z;
        for (size_t r = 0; r < 4; ++r) {
            const Vec<double> x = Vec<double>(double(k + 2 * r), double(k + 2 * r + 1)) / Vec<double>(last);
            z[r] = Vec<double>(1.) - x * x;
        }
        double weights[8];
        window(z).store(weights);
        for (size_t i = 0; i < std::min<size_t>(8, taps - k); ++i) half[k + i] *= weights[i];
    }
    double sum = 0;
    for (size_t k = perSample; k < taps; k += perSample) sum += half[k];
    const double scale = 1 / (half[0] + 2 * sum);
    for (size_t k = 0; k < taps; ++k) half[k] *= scale;
}
