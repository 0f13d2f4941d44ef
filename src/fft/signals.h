// Transforms of 128 to 1024 points of doubles, in two passes. Their real and imaginary parts, or for real data
// the samples of even and those of odd numbers, are two real signals, one in each lane of a register.
//
// The n points are a matrix of `rows` rows. The first pass transforms its columns, the second joins their bins.
// Between the passes, the real parts of bin f of column c lie at place f + c·rows, its imaginary parts at n minus
// that.
#pragma once

#include "fft/real_bins.h"
#include "fft/real_butterfly.h"

template <int rows, int columns, class Source> FLATTEN void columnsOfSignals(Source src, Interleaved<double> work) {
    Strides in(columns * src.bytes);
    Interleaved<double> up = work, down = work + rows * columns;
    for (int c = 0; c < columns; ++c, src = src + 1, up = up + rows, down = down + -rows)
        realButterfly<rows, Points<double>>(
            [&](int j) { return (src + columns * (j & ~15))(in, j & 15).loadJoined(); },
            [&](Vec<double> first, Vec<double> half) { up.storeJoined(first), (up + rows / 2).storeJoined(half); },
            [&](int f, Points<double> bin) { (up + f).storeJoined(bin.re), (down + -f).storeJoined(bin.im); });
}

// turns: exp(-2πi cf/n), c = 1 to columns - 1, for each of the bins f that columns have. Calls bins.ends(bin 0,
// bin n/2) and, for the others, bins.from(f)(k, bin f + k) with f < rows.
template <int rows, int columns, class Bins> FLATTEN void joinSignals(Interleaved<double> work, const Point<double>* turns, Bins bins) {
    using V = Vec<double>;
    using P = Points<double>;
    V first[columns], half[columns];  // these bins are real
    for (int c = 0; c < columns; ++c) first[c] = (work + c * rows).loadJoined(), half[c] = (work + (c * rows + rows / 2)).loadJoined();
    auto put = bins.from(0);
    realButterfly<columns, P>([&](int c) { return first[c]; }, [&](V a, V b) { bins.ends(a, b); }, [&](int k, P z) { put(k * rows, z); });
    oddBins<columns, P>([&](int c) { return half[c]; }, [&](int k, P z) { put(k * (rows / 2), z); });
    for (int k = 1; k < rows / 2; ++k, turns += columns - 1) {
        int f = givenBin(k, rows);
        Interleaved<double> up = work + f, down = work + (rows * columns - f);
        auto put = bins.from(f);
        butterfly<columns>([&](int c) {
            P z = {(up + c * rows).loadJoined(), (down + -c * rows).loadJoined()};
            return c ? z * P{turns[c - 1].re, turns[c - 1].im} : z;
        }, [&](int m, P z) { put(m * rows, z); });
    }
}

// Results of complex data: of the signals' bins a and b, a + ib.
template <int n, bool scaled, class Destination> struct BinsOfPoints {
    using V = Vec<double>;
    Destination dst;
    V scale;

    void put(Destination to, V z) const { to.storeJoined(scaled ? z * scale : z); }
    void ends(V first, V half) const { put(dst, first), put(dst + n / 2, half); }
    auto from(int f) const {
        constexpr int forwards = dst.isSwapped ? -1 : 1;
        Destination up = dst + (dst.isSwapped ? n - f : f), down = dst + (dst.isSwapped ? f : n - f);
        return [=, this](int k, Points<double> bin) {
            V im = swapPairs(bin.im);
            put(up + forwards * k, subAdd(bin.re, im)), put(down + -forwards * k, bin.re + (im ^ V(_mm_setr_pd(0, -0.))));
        };
    }
};

// Results of 2n real samples in perm form: with w = exp(-πi f/n), a + wb, and the conjugate of a - wb at n - f.
template <int n, bool scaled> struct BinsOfReals {
    using V = Vec<double>;
    double* dst;
    V scale;
    const double* factors;  // exp(-πi f/n) for f = 1 to n/2, in blocks

    void put(double* to, V z) const { (scaled ? z * scale : z).store(to); }
    V conjugate(V z) const { return z ^ V(_mm_setr_pd(0, -0.)); }
    void ends(V first, V half) const {
        put(dst, lowHalves(first, first) + conjugate(highHalves(first, first))), put(dst + n, conjugate(half));
    }
    auto from(int f) const {
        auto factor = [this](int i) { return factors + (i & ~1) * 2 + (i & 1); };
        double *up = dst + 2 * f, *down = dst + 2 * (n - f);
        const double *w = factor(f - 1), *wDown = factor(n - f - 1);
        return [=, this](int k, Points<double> bin) {
            V a = lowHalves(bin.re, bin.im), b = highHalves(bin.re, bin.im);
            if (k < n / 2) {
                b = subAdd(b * V(w[2 * k]), swapPairs(b) * V(w[2 * k + 2]));
                put(up + 2 * k, a + b), put(down - 2 * k, conjugate(a - b));
            } else {
                b = b * V(wDown[-2 * k]) + conjugate(swapPairs(b) * V(wDown[2 - 2 * k]));
                put(down - 2 * k, conjugate(a + b)), put(up + 2 * k, a - b);
            }
        };
    }
};

// Calls body(rows, columns) with the compile-time matrix for 2^order points.
template <class Body> void matrixOfSignals(int order, Body body) {
    auto call = [&]<int rows, int columns>() { body(std::integral_constant<int, rows>(), std::integral_constant<int, columns>()); };
    switch (order) {
        case 7: return call.template operator()<16, 8>();
        case 8: return call.template operator()<32, 8>();
        case 9: return call.template operator()<32, 16>();
        default: return call.template operator()<64, 16>();
    }
}
