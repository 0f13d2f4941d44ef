// The spectrum of n = 2m real samples and that of the m complex points that two samples each make:
// from one to the other and back, bins 1 to m - 1. Bins k and m - k belong together.
#pragma once

#include "fft/points.h"

// exp(-2πi k/n) for the Points at k = 1, 1 + V, … up to m/2, or for the first `binsInTable` of them and
// a factor for each further stretch of as many.
template <class T> struct BinFactors {
    Blocks<const T> fine;
    const Point<T>* coarse;  // or null
};
inline constexpr size_t binsInTable = 1024;

template <class T> Points<T> reversed(Points<T> z) { return {reverse(z.re), reverse(z.im)}; }

// Calls join(bins at k, conjugated bins at m - k, factors) for k = 1 to m/2; it changes the first two to
// the new bin k and the conjugate of the new bin m - k.
template <class T, class Join>
void pairsOfBins(const T* src, T* dst, size_t m, const BinFactors<T>& factors, Join join) {
    constexpr size_t V = Vec<T>::lanes;
    Interleaved<const T> from{src};
    Interleaved<T> to{dst};
    auto pair = [&](size_t k, Points<T> factor) {
        size_t mirrored = m - k - (V - 1);
        Points<T> p = (from + k).load(), q = reversed((from + mirrored).load());
        q.im = -q.im;
        join(p, q, factor);
        q.im = -q.im;
        (to + k).store(p);
        (to + mirrored).store(reversed(q));  // at m/2 the same value again
    };
    if (!factors.coarse) {
        for (size_t k = 0; k < m / 2; k += V) pair(k + 1, (factors.fine + k).load());
    } else {
        for (size_t stretch = 0; stretch < m / 2; stretch += binsInTable) {
            Point<T> w = factors.coarse[stretch / binsInTable];
            for (size_t k = 0; k < binsInTable; k += V)
                pair(stretch + k + 1, (factors.fine + k).load() * Points<T>{w.re, w.im});
        }
    }
}

template <class T> void binsOfReals(T* data, size_t m, const BinFactors<T>& factors) {
    pairsOfBins(data, data, m, factors, [](Points<T>& p, Points<T>& q, Points<T> w) {
        Vec<T> half = T(0.5), x = w.re * half, y = w.im * half + half;
        Points<T> d = p - q, t = {y * d.re + x * d.im, y * d.im - x * d.re}, sum = q + t;
        q = p - t, p = sum;
    });
}

template <class T> void binsOfPairs(const T* src, T* dst, size_t m, const BinFactors<T>& factors) {
    pairsOfBins(src, dst, m, factors, [](Points<T>& p, Points<T>& q, Points<T> w) {
        Points<T> s = p + q, d = p - q, u = {w.im * d.re - w.re * d.im, w.im * d.im + w.re * d.re};
        p = s + u, q = s - u;
    });
}
