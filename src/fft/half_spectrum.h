// The spectrum of n = 2m real samples and that of the m complex points that two samples each make:
// from one to the other and back, bins 1 to m - 1. Bins k and m - k belong together: with Z for those of the points and
// Q = Z[m - k] conjugated, X[k] = (Z[k] + Q)/2 - i exp(-2πi k/n) (Z[k] - Q)/2.
#pragma once

#include "core/loops.h"
#include "fft/points.h"

// What pairs of bins are joined with, for k = 1 to m/2. Where plans have no room for that: exp(-2πi k/n) for the first
// `binsInTable` of them, and for the multiples k of that number.
template <class T> struct BinFactors {
    const Point<T>*fine, *coarse;  // or null
};
inline constexpr size_t binsInTable = 1024;

// The points of a register in reverse order.
inline Vec<double> reversedPoints(Vec<double> z) { return z; }
inline Vec<float> reversedPoints(Vec<float> z) { return as<float>(swapPairs(as<double>(z))); }

// Calls join(bins at k, conjugated bins at m - k, re, im) for k = 1 to m/2; it changes the first two to the new bin k
// and the conjugate of the new bin m - k. With w = exp(-2πi k/n), re is a.re + b.re w.re and im is a.im + b.im w.im.
template <class T, class Join>
void eachPairOfBins(const T* src, T* dst, size_t m, const BinFactors<T>& factors, Point<T> a, Point<T> b, Join join) {
    constexpr size_t points = Vec<T>::lanes / 2;
    Interleaved<const T> from{src}, fine{parts(factors.fine)};
    Interleaved<T> to{dst};
    auto pair = [&](size_t k, Vec<T> re, Vec<T> im) {
        size_t mirrored = m - k - (points - 1);
        Vec<T> p = (from + k).loadJoined(), q = conjugate(reversedPoints((from + mirrored).loadJoined()));
        join(p, q, re, im);
        (to + k).storeJoined(p);
        (to + mirrored).storeJoined(reversedPoints(conjugate(q)));  // at m/2 the same value again
    };
    if (!factors.coarse) {
        size_t k = 0;
        for (; k + points <= m / 2; k += points) {
            if constexpr (sizeof(T) == 8) pair(k + 1, factors.fine[k].re, factors.fine[k].im);
            else pair(k + 1, realParts((fine + k).loadJoined()), imagParts((fine + k).loadJoined()));
        }
        if (k++ < m / 2) {  // half a register is left
            Vec<T> p = repeated((from + k).loadOne()), q = conjugate(repeated((from + (m - k)).loadOne()));
            join(p, q, factors.fine[k - 1].re, factors.fine[k - 1].im);
            (to + k).storeOne({p[0], p[1]}), (to + (m - k)).storeOne({q[0], -q[1]});
        }
        return;
    }
    for (size_t stretch = 0; stretch < m / 2; stretch += binsInTable) {
        Point<T> w = factors.coarse[stretch / binsInTable];
        Vec<T> forRe = repeated(Point<T>{b.re * w.re, b.im * w.im});
        Vec<T> forIm = repeated(Point<T>{-b.re * w.im, b.im * w.re});
        for (size_t k = 0; k < binsInTable; k += points) {
            Vec<T> f = (fine + k).loadJoined(), factor = realParts(f) * forRe + imagParts(f) * forIm + repeated(a);
            pair(stretch + k + 1, realParts(factor), imagParts(factor));
        }
    }
}

// From points to samples: with x = -re/2 and y = (1 + im)/2 of w = exp(-2πi k/n), which tables without stretches hold.
template <class T> constexpr Point<T> binFactor(Point<T> w) { return {w.re * T(-0.5), w.im * T(0.5) + T(0.5)}; }
template <bool inverse, class T> void binsOfSamples(const T* src, T* dst, size_t m, const BinFactors<T>& factors) {
    using V = Vec<T>;
    eachPairOfBins(src, dst, m, factors, {0, T(0.5)}, {T(-0.5), T(0.5)}, [](V& p, V& q, V x, V y) {
        V d = p - q, t = subAdd(y * d, (inverse ? -x : x) * swapPairs(d)), sum = q + t;
        q = p - t, p = sum;
    });
}

// And back: binsOfSamples<true>() gives the bins of the points, by the same factors; binsOfPoints() gives twice these,
// by exp(-2πi k/n).
template <class V> void partBins(V& p, V& q, V re, V im) {
    V s = p + q, d = p - q, u = subAdd(im * d, re * swapPairs(d));
    p = s + u, q = s - u;
}
template <class T> void binsOfPoints(const T* src, T* dst, size_t m, const BinFactors<T>& factors) {
    using V = Vec<T>;
    eachPairOfBins(src, dst, m, factors, {0, 0}, {1, 1}, [](V& p, V& q, V re, V im) { partBins(p, q, re, im); });
}
