// Cosine transforms of a few numbers.
#pragma once

#include "core/element.h"

namespace dct {

// Straight-line code for 1, 2, 4 and 8 numbers; src may be dst.
template <bool inverse, size_t n, class T> void straight(const T* src, T* dst) {
    constexpr T half = T(0.7071067811865476);                              // sqrt(1/2)
    constexpr T a1 = T(0.6532814824381883), a3 = T(0.2705980500730985);    // cos(π/8) and cos(3π/8), times sqrt(1/2)
    constexpr T c0 = T(0.3535533905932738), root = T(1.4142135623730951);  // sqrt(1/8) and sqrt(2)
    constexpr T c1 = T(0.46193976625564337), c2 = T(0.1913417161825449);   // cos(π/8)/2 and sin(π/8)/2
    constexpr T k1 = T(0.3467599613305369), k7 = T(0.06897484482073576);   // cos(π/16) and sin(π/16), times sqrt(1/8)
    constexpr T k3 = T(0.2939689006048397), k5 = T(0.1964237395967756);    // the same of 3π/16
    auto to = anywhere(dst);
    T x[n];
    for (size_t i = 0; i < n; ++i) x[i] = anywhere(src)[i];
    if constexpr (n == 1) {
        to[0] = x[0];
    } else if constexpr (n == 2) {
        T a = x[0] * half, b = x[1] * half;
        to[0] = a + b, to[1] = a - b;
    } else if constexpr (n == 4 && !inverse) {
        T s = x[0] + x[3], t = x[1] + x[2], d = x[0] - x[3], e = x[1] - x[2];
        to[0] = (s + t) * T(0.5), to[2] = (s - t) * T(0.5);
        to[1] = a1 * d + a3 * e, to[3] = d * a3 - e * a1;
    } else if constexpr (n == 4) {
        T p = a1 * x[1] + a3 * x[3], q = x[1] * a3 - a1 * x[3], u = (x[0] + x[2]) * T(0.5), v = (x[0] - x[2]) * T(0.5);
        to[0] = p + u, to[3] = u - p, to[1] = q + v, to[2] = v - q;
    } else if constexpr (!inverse) {
        T a = x[0] + x[7], b = x[3] + x[4], e = (x[1] + x[6]) + (x[2] + x[5]), f = (x[1] + x[6]) - (x[2] + x[5]);
        to[0] = (a + b + e) * c0, to[4] = c0 * (a + b - e);
        to[2] = c1 * (a - b) + c2 * f, to[6] = (a - b) * c2 - c1 * f;
        T g = (x[2] - x[5]) + (x[1] - x[6]), m = (x[1] - x[6]) - (x[2] - x[5]);
        T u = (x[3] - x[4]) * root, w = (x[0] - x[7]) * root;
        T p = m + u, q = u - m, r = g + w, s = w - g;
        to[1] = k1 * r + k7 * p, to[7] = r * k7 - k1 * p;
        to[5] = k5 * s + k3 * q, to[3] = s * k3 - k5 * q;
    } else {
        T p = k1 * x[1] + k7 * x[7], q = x[1] * k7 - k1 * x[7], s = k5 * x[5] + k3 * x[3], t = x[5] * k3 - k5 * x[3];
        T m = p - s, r = q - t, a = (p + s) * root, b = (q + t) * root;
        T e = c1 * x[2] + c2 * x[6], o = x[2] * c2 - c1 * x[6], u = (x[0] + x[4]) * c0, v = (x[0] - x[4]) * c0;
        T t0 = e + u, t3 = u - e, t1 = o + v, t2 = v - o;
        to[0] = t0 + a, to[7] = t0 - a, to[1] = (m + r) + t1, to[6] = t1 - (m + r);
        to[2] = (m - r) + t2, to[5] = t2 - (m - r), to[3] = t3 + b, to[4] = t3 - b;
    }
}

// Other lengths up to 15: sums over pairs of numbers at equal distances from both ends; the middle one of an odd number
// is its own partner. table[i] = cos(2πi/4n), i < 4n, its zeros exact.
template <bool inverse, class T> void sums(size_t n, const T* src, T* dst, const T* table, T first, T gain) {
    const size_t pairs = (n + 1) / 2, turn = 4 * n;
    auto from = anywhere(src);
    auto to = anywhere(dst);
    T x[2][8];
    auto sum = [=](const T* x, size_t count, size_t at, size_t step) {
        T total = 0;
        for (size_t i = 0; i < count; ++i) {
            total += x[i] * table[at];
            if ((at += step) >= turn) [[unlikely]] at -= turn;  // a branch: well predicted, and off the critical path
        }
        return total;
    };
    if constexpr (inverse) {
        for (size_t k = 0; k < n; ++k) x[k % 2][k / 2] = from[k] * (k ? gain : first);
        for (size_t i = 0; i < pairs; ++i) {
            size_t step = 2 * i + 1;
            T even = sum(x[0], pairs, 0, 2 * step), odd = sum(x[1], n / 2, step, 2 * step);
            to[i] = even + odd, to[n - 1 - i] = even - odd;
        }
    } else {
        for (size_t i = 0; i < pairs; ++i) {
            T a = from[i], b = from[n - 1 - i];
            x[0][i] = i == n - 1 - i ? a : a + b, x[1][i] = a - b;
        }
        for (size_t k = 0; k < n; ++k) to[k] = sum(x[k % 2], pairs, k, 2 * k) * (k ? gain : first);
    }
}

}  // namespace dct
