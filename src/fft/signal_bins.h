// Between the bins of signals that lie side by side in the lanes of n registers and those of the data: points, or real
// data in perm form, whose bins lie like points. Real signals have the same bins at f and n - f, except for the sign of
// the imaginary part: only one of the two is passed.
//
//     to.ends(bin 0, bin n/2)              from.ends() gives them
//     to.at(f, factors)(k, bin f + k, i)   from.at(f, factors)(k, i) gives twice that bin; it takes factor i
#pragma once

#include "fft/real_butterfly.h"

// exp(-2πi f/2n), or for floats exp(-2πi jf/4n) with j = 0 to 3, first their real parts. root(k) is exp(-2πi k/2n) or
// exp(-2πi k/4n).
template <class T> inline constexpr int factorSize = sizeof(T) == 8 ? 2 : 8;
template <class T, class Root> constexpr void putFactor(T* to, int f, Root root) {
    constexpr int count = factorSize<T> / 2;
    for (int j = 0; j < count; ++j) {
        const Point<T> w = root(count == 1 ? f : j * f);
        to[j] = w.re, to[count + j] = w.im;
    }
}

// Two points, the second one times -i or i.
template <bool inverse> Vec<float> turnSecond(Vec<float> z) {
    constexpr float re = inverse ? -0.f : 0, im = inverse ? 0 : -0.f;
    return Vec<float>(_mm_shuffle_ps(z, z, 0xB4)) ^ Vec<float>(_mm_setr_ps(0, 0, re, im));
}

// Two points, each at a place of its own.
inline Vec<float> load(Interleaved<const float> low, Interleaved<const float> high) {
    double a, b;
    std::memcpy(&a, low.at, 8), std::memcpy(&b, high.at, 8);
    return as<float>(Vec<double>(_mm_setr_pd(a, b)));
}
inline void store(Vec<float> z, Interleaved<float> low, Interleaved<float> high) {
    double a = as<double>(z)[0], b = as<double>(z)[1];
    std::memcpy(low.at, &a, 8), std::memcpy(high.at, &b, 8);
}

// To points, whose parts are two signals with the bins a and b: a + ib. Floats have two of them in a register, with the
// even and the odd results. Inverse transforms have the same results in reverse order.
template <class T, int n, bool scaled, class Destination> struct ToPoints {
    using V = Vec<T>;
    static constexpr int step = 0, points = V::lanes / 2;
    Destination dst;
    V scale;

    void put(V z, Destination to) const { to.storeJoined(scaled ? z * scale : z); }
    void ends(V first, V half) const { put(first, dst), put(half, dst + n / 2 * points); }
    auto at(int f, const T*) const {
        return [=, this, up = dst + f * points, down = dst + (n - f) * points](int k, Points<T> z, int) {
            V turned = swapPairs(z.im), a = subAdd(z.re, turned), b = z.re + conjugate(turned);
            if (Destination::isSwapped) std::swap(a, b);
            put(a, up + k * points), put(b, down + -k * points);
        };
    }
};

// To the bins X of real data. Two signals of every second double have the bins a and b; with w = exp(-2πi f/2n)
// X[f] = a + wb, and X[n - f] is a - wb conjugated. Four of every fourth float are turned likewise, and a butterfly of
// the four gives X[f], X[n + f] and, conjugated, X[2n - f] and X[n - f].
template <class T, int n, bool scaled> struct ToBins {
    using V = Vec<T>;
    static constexpr int step = factorSize<T>;
    Interleaved<T> dst;
    V scale;

    V times(V z) const { return scaled ? z * scale : z; }
    void ends(V first, V half) const {
        if constexpr (sizeof(T) == 8) {
            dst.storeJoined(times(lowHalves(first, first) + conjugate(highHalves(first, first))));
            (dst + n / 2).storeJoined(times(conjugate(half)));
        } else {
            T even = first[0] + first[2], odd = first[1] + first[3];
            T p = (half[1] - half[3]) * sqrtHalf<T>, q = (half[1] + half[3]) * sqrtHalf<T>;
            V a = _mm_setr_ps(even + odd, even - odd, first[0] - first[2], first[3] - first[1]);
            V b = _mm_setr_ps(half[0] + p, -half[2] - q, half[0] - p, half[2] - q);
            store(times(a), dst, dst + n), store(times(b), dst + n / 2, dst + 3 * n / 2);
        }
    }
    auto at(int f, const T* factors) const {
        return [=, this, up = dst + f, down = dst + (n - f)](int k, Points<T> z, int i) {
            const T* w = factors + i * step;
            if constexpr (sizeof(T) == 8) {
                V a = lowHalves(z.re, z.im), b = highHalves(z.re, z.im);
                b = subAdd(b * V(w[0]), swapPairs(b) * V(w[1]));
                (up + k).storeJoined(times(a + b)), (down + -k).storeJoined(times(conjugate(a - b)));
            } else {
                z = z * Points<T>{V::load(w), V::load(w + 4)};
                V low = interleaveLow(z.re, z.im), high = interleaveHigh(z.re, z.im);
                V sums = low + high, differences = low - high;
                V a = lowHalves(sums, differences), b = turnSecond<false>(highHalves(sums, differences));
                store(times(a + b), up + k, up + (n + k));
                store(times(conjugate(a - b)), down + (n - k), down + -k);
            }
        };
    }
};

// And back. The first and the last bin of the data are given apart from the others.
template <class T, int n> struct FromBins {
    using V = Vec<T>;
    static constexpr int step = factorSize<T>;
    Interleaved<const T> src;
    T first, last, scale;

    std::pair<V, V> ends() const {
        T sum = first + last, difference = first - last;
        Point<T> h = (src + n / 2).loadOne();
        V twice = scale + scale;
        if constexpr (sizeof(T) == 8) {
            return {V(_mm_setr_pd(sum, difference)) * V(scale), V(_mm_setr_pd(h.re, -h.im)) * twice};
        } else {
            Point<T> m = (src + n).loadOne(), g = (src + 3 * n / 2).loadOne(), plus = h + g, minus = h - g;
            m = m + m;
            V a = _mm_setr_ps(sum + m.re, difference - m.im, sum - m.re, difference + m.im);
            T y1 = (minus.re - plus.im) * sqrtHalf<T>, y3 = (minus.re + plus.im) * -sqrtHalf<T>;
            V b = _mm_setr_ps(plus.re, y1, -minus.im, y3);
            return {a * V(scale), b * twice};
        }
    }
    auto at(int f, const T* factors) const {
        return [=, up = src + f, down = src + (n - f), twice = V(scale + scale)](int k, int i) -> Points<T> {
            const T* w = factors + i * step;
            if constexpr (sizeof(T) == 8) {
                V a = (up + k).loadJoined() * twice, b = conjugate((down + -k).loadJoined()) * twice;
                V even = a + b, odd = a - b;
                odd = subAdd(odd * V(w[0]), swapPairs(odd) * V(-w[1]));
                return {lowHalves(even, odd), highHalves(even, odd)};
            } else {
                V a = load(up + k, up + (n + k)) * twice, b = conjugate(load(down + (n - k), down + -k)) * twice;
                V sums = a + b, differences = a - b;
                a = lowHalves(sums, differences), b = turnSecond<true>(highHalves(sums, differences));
                Points<T> z = {evens(a + b, a - b), odds(a + b, a - b)};
                return swapped(swapped(z) * Points<T>{V::load(w), V::load(w + 4)});
            }
        };
    }
};
