// The oscillator under tones, cosine windows and filter designs.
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
        Vec<double> square = t * t, sum = c[0];
#pragma GCC unroll 8
        for (int k = 1; k < 9; ++k) sum = sum * square + Vec<double>(c[k]);
        return sum * t;
    }
};

// A point that goes round a circle, f turns a sample. It comes in stretches: their first places from the index, the
// others turned from there by angles from a table. So nothing adds up, whatever the length.
template <class T> class Wave {
    using V = Vec<double>;
    static constexpr size_t stretch = 64;

    Turns turns;
    alignas(16) T re[stretch], im[stretch];

public:
    static constexpr size_t N = 8;
    struct Points { Block<T, N> re, im; };

    // For up to n samples.
    Wave(double f, size_t n) : turns(f) {
        double x[stretch], y[stretch], cos[6], sin[6];
#pragma GCC unroll 3
        for (int k = 0; k < 6; k += 2) {
            OnCircle by(turns.after(V(1 << k, 2 << k)));
            by.re.store(cos + k), by.im.store(sin + k);
        }
        x[0] = re[0] = 1, y[0] = im[0] = 0;
        for (size_t m = 1, k = 0; m < std::min(stretch, n); m *= 2, ++k) {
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
        T x[8], y[8];
        for (size_t i = 0, k = 0; i < n; i += stretch, k = (k + 1) % 8) {
            if (k == 0) {
#pragma GCC unroll 4
                for (size_t j = 0; j < 8; j += 2) {
                    OnCircle by(turns.after(V(double(i + j * stretch), double(i + (j + 1) * stretch))));
                    V a = V(first.re) * by.re - V(first.im) * by.im, b = V(first.re) * by.im + V(first.im) * by.re;
                    x[j] = T(a[0]), x[j + 1] = T(a[1]), y[j] = T(b[0]), y[j + 1] = T(b[1]);
                }
            }
            auto points = [&, x = Vec<T>(x[k]), y = Vec<T>(y[k])](size_t j) __attribute__((always_inline)) {
                Points p;
#pragma GCC unroll 8
                for (size_t r = 0; r < p.re.registers; ++r, j += Vec<T>::lanes) {
                    Vec<T> c = Vec<T>::load(re + j), s = Vec<T>::load(im + j);
                    p.re[r] = x * c - y * s, p.im[r] = x * s + y * c;
                }
                return p;
            };
            if (i + stretch <= n) {
#pragma GCC unroll 8
                for (size_t j = 0; j < stretch; j += N) op(i + j, points(j), N);
            } else {
                for (size_t j = 0; i + j < n; j += N) op(i + j, points(j), std::min(N, n - i - j));
            }
        }
    }
};
