// A tone that went from one sampling rate to another: what is left of it, and what came with it.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <vector>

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
        const double left = x[i] - a * std::cos(turn * double(i)) - b * std::sin(turn * double(i));
        rest += left * left;
    }
    return {10 * std::log10((a * a + b * b) / (amplitude * amplitude)),
            10 * std::log10(rest / double(n) / ((a * a + b * b) / 2))};
}

// 1000 Hz at 44,100 samples a second.
template <class T> std::vector<T> toneAt44100(double amplitude) {
    std::vector<T> x(20000);
    const double turn = 2 * std::acos(-1.0) * 1000 / 44100;
    for (size_t i = 0; i < x.size(); ++i) x[i] = T(amplitude * std::sin(turn * double(i)));
    return x;
}
template <class T> void expectToneAt44100(const std::vector<T>& x, double amplitude, double rest) {
    const ToneQuality quality = toneQuality(x.data(), x.size(), 1000 / 44100.0, amplitude);
    EXPECT_NEAR(quality.level, 0, 0.1);
    EXPECT_LT(quality.rest, rest);
}

// A signal in blocks of these lengths, again and again, as the interface shows: resample(src, len, dst, time, count).
template <class T, class Resample>
std::vector<T> inCalls(const std::vector<T>& x, double factor, const std::vector<int>& lengths, Resample resample) {
    std::vector<T> y(size_t(double(x.size()) * factor) + 2);
    const int margin = 50;  // the samples that an output reaches beyond its own
    double time = 0;
    size_t written = 0, call = 0;
    for (int at = margin, end = int(x.size()) - margin; at < end; ++call) {
        const int len = std::min(lengths[call % lengths.size()], end - at);
        int count = 0;
        if (time < len) {
            EXPECT_EQ(resample(&x[size_t(at)], len - int(time), &y[written], &time, &count), 0);
        }
        written += size_t(count), at += len, time -= len;
    }
    y.resize(written);
    return y;
}
