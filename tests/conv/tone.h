// A tone that went from one sampling rate to another: what is left of it, and what came with it.
#pragma once

#include <cmath>
#include <cstddef>

struct ToneQuality {
    double level, rest;  // in decibels: of the tone against `amplitude`, of all else against the tone
};

// x[i] should be a tone of this frequency, relative to the sampling rate.
template <class T> ToneQuality toneQuality(const T* x, size_t n, double frequency, double amplitude) {
    // The nearest a cos + b sin, by least squares.
    const double turn = 2 * std::acos(-1.0) * frequency;
    double cc = 0, cs = 0, ss = 0, xc = 0, xs = 0, rest = 0;
    for (size_t i = 0; i < n; ++i) {
        const double c = std::cos(turn * double(i)), s = std::sin(turn * double(i));
        cc += c * c, cs += c * s, ss += s * s, xc += x[i] * c, xs += x[i] * s;
    }
    const double d = cc * ss - cs * cs, a = (xc * ss - xs * cs) / d, b = (xs * cc - xc * cs) / d;
    for (size_t i = 0; i < n; ++i) {
        const double left =
            x[i] - a * std::cos(turn * double(i)) - b * std::sin(turn * double(i));
        rest += left * left;
    }
    return {10 * std::log10((a * a + b * b) / (amplitude * amplitude)),
            10 * std::log10(rest / double(n) / ((a * a + b * b) / 2))};
}
