// The spectrum of n = 2m real samples and that of the m complex points that two samples each make:
// from one to the other and back, bins 1 to m - 1. Bins k and m - k belong together.
//
// Factors stand for each Points at k = 1, 1 + V, … up to m/2, with a = 2πk/n: (cos a)/2 and
// (1 - sin a)/2 for the forward direction, cos a and -sin a for the inverse one.
#pragma once

#include "fft/points.h"

inline Points<float> reversed(Points<float> z) { return {reverse(z.re), reverse(z.im)}; }
inline Points<double> reversed(Points<double> z) { return {reverse(z.re), reverse(z.im)}; }

// Calls join(bins at k, conjugated bins at m - k, factors) for k = 1 to m/2; it changes the first two to
// the new bin k and the conjugate of the new bin m - k.
template <class T, class Join> void pairsOfBins(const T* src, T* dst, size_t m, const T* factors, Join join) {
    constexpr size_t V = Vec<T>::lanes;
    Interleaved<const T> from{src};
    Interleaved<T> to{dst};
    for (size_t k = 1; k < m / 2; k += V, factors += 2 * V) {
        size_t mirrored = m - k - (V - 1);
        Points<T> p = (from + k).load(), q = reversed((from + mirrored).load());
        q.im = -q.im;
        join(p, q, Blocks<const T>{factors}.load());
        q.im = -q.im;
        (to + k).store(p);
        (to + mirrored).store(reversed(q));  // at m/2 the same value again
    }
}

template <class T> void binsOfReals(T* data, size_t m, const T* factors) {
    pairsOfBins(data, data, m, factors, [](Points<T>& p, Points<T>& q, Points<T> w) {
        Points<T> d = p - q, t = {w.im * d.re + w.re * d.im, w.im * d.im - w.re * d.re}, sum = q + t;
        q = p - t, p = sum;
    });
}

template <class T> void binsOfPairs(const T* src, T* dst, size_t m, const T* factors) {
    pairsOfBins(src, dst, m, factors, [](Points<T>& p, Points<T>& q, Points<T> w) {
        Points<T> s = p + q, d = p - q, u = {w.im * d.re - w.re * d.im, w.im * d.im + w.re * d.re};
        p = s + u, q = s - u;
    });
}
