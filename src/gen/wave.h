// The oscillator behind tones, cosine windows and filter designs.
#pragma once

#include "core/convert.h"
#include "gen/turns.h"

// cos(2 pi t) and sin(2 pi t) for |t| <= 1/2, within two units in the last place of 1.
struct OnCircle {
    Vec<double> re, im;

    explicit OnCircle(Vec<double> t) {
        using V = Vec<double>;
        V a = abs(t);
        re = sine(V(0.25) - a), im = sine(copySign(min(a, V(0.5) - a), t));
    }

private:
    static Vec<double> sine(Vec<double> t) {  // up to a quarter turn, where it is exactly 1
        constexpr double c[] = {0.10089695501646812, -0.7177337921413454, 3.8199280942271643,
                                -15.0946416761179,   42.058693925428685,  -76.70585975282492,
                                81.60524927607362,   -41.341702240399755, 6.283185307179586};
        using V = Vec<double>;
        // The small terms side by side, the large ones last.
        const V s = t * t, s2 = s * s;
        auto two = [&](int k) { return V(c[k]) * s + V(c[k + 1]); };
        const V small = (V(c[0]) * s2 + two(1)) * (s2 * s2) + (two(3) * s2 + two(5));
        return ((small * s + V(c[7])) * s + V(c[8])) * t;
    }
};

// A point that goes round a circle, f turns a sample. It comes in stretches: their first places from the index, the
// others turned from there by angles from a table. So errors don't add up, whatever the length. For results in single
// precision or less, the first places are turned on from one stretch to the next, in double: a billion samples lose
// less than a float can tell.
template <class T, bool single = sizeof(T) == 4> class Wave {
    using V = Vec<double>;
    static constexpr size_t stretch = 64;

    Turns turns;
    Cplx64f next;  // by a whole stretch
    alignas(16) T re[stretch], im[stretch];

public:
    static constexpr size_t N = 64 / sizeof(T);  // a cache line
    struct Points { Block<T, N> re, im; };

    // For up to n samples.
    Wave(double f, size_t n) : turns(f) {
        double x[stretch], y[stretch], cos[4], sin[4];  // the first four places, then doubled by turns of 4, 8, 16, 32
#pragma GCC unroll 2
        for (int k = 0; k < 4; k += 2) {
            OnCircle place(turns.after(V(k, k + 1))), by(turns.after(V(4 << k, 8 << k)));
            place.re.store(x + k), place.im.store(y + k), by.re.store(cos + k), by.im.store(sin + k);
        }
        next = {cos[3] * cos[3] - sin[3] * sin[3], 2 * cos[3] * sin[3]};
        for (size_t j = 0; j < 4; ++j) re[j] = T(x[j]), im[j] = T(y[j]);
#pragma GCC unroll 4
        for (size_t m = 4, k = 0; m < stretch; m *= 2, ++k) {
            if (m >= std::max(n, N)) break;
            const double c = cos[k], s = sin[k];
#pragma GCC ivdep
            for (size_t j = 0; j < m; ++j) {
                re[m + j] = T(x[m + j] = x[j] * c - y[j] * s);
                im[m + j] = T(y[m + j] = x[j] * s + y[j] * c);
            }
        }
    }

    // op(i, points, count) for samples i to i + count - 1: N at a time, fewer at the end. Sample 0 stands at `first`.
    template <class Op> [[gnu::always_inline]] void run(Cplx64f first, size_t n, Op op) const {
        auto across = [&](size_t i, Vec<T> x, Vec<T> y) __attribute__((always_inline)) {
            auto points = [&](size_t j) __attribute__((always_inline)) {
                Points p;
#pragma GCC unroll 8
                for (size_t r = 0; r < p.re.registers; ++r, j += Vec<T>::lanes) {
                    Vec<T> c = Vec<T>::load(re + j), s = Vec<T>::load(im + j);
                    p.re[r] = x * c - y * s, p.im[r] = x * s + y * c;
                }
                return p;
            };
            const size_t count = std::min(stretch, n - i), whole = count - count % N;
            for (size_t j = 0; j < whole; j += N) op(i + j, points(j), N);
            if (whole < count) op(i + whole, points(whole), count - whole);
        };
        if constexpr (single) {
            for (size_t i = 0; i < n; i += stretch) {
                across(i, T(first.re), T(first.im));
                first = {first.re * next.re - first.im * next.im, first.re * next.im + first.im * next.re};
            }
        } else {
            T x[8], y[8];
            for (size_t i = 0, k = 0; i < n; i += stretch, k = (k + 1) % 8) {
                if (k == 0) {
#pragma GCC unroll 4
                    for (size_t j = 0; j < 8; j += 2) {
                        OnCircle by(turns.after(V(double(i + j * stretch), double(i + (j + 1) * stretch))));
                        (V(first.re) * by.re - V(first.im) * by.im).store(x + j);
                        (V(first.re) * by.im + V(first.im) * by.re).store(y + j);
                    }
                }
                across(i, x[k], y[k]);
            }
        }
    }
};
