// Butterflies of 2 to 64 real numbers, or of real signals side by side in the lanes of a vector.
#pragma once

#include "fft/butterfly.h"

// The bins k and n - k of real numbers are conjugates of each other, so only one is given: this one, 3 or 7 or 11 …
// times a power of two. Of 16 numbers these are the bins 3, 6, 7, 11, 12, 14 and 15.
constexpr int givenBin(int k, int n) { return k & (k & -k) << 1 ? k : n - k; }

// The odd bins of 2n numbers x, from the differences x[j] - x[j + n].
template <int n, class P, class Load, class Give> void oddBins(Load load, Give give) {
    P z[n / 2];
    unrolled<n / 2>([&](auto j) { z[j] = turned<3 * j, 2 * n>(P{load(j), load(j + n / 2)}); });
    if constexpr (n == 2) give(3, z[0]);
    else butterfly<n / 2>([&](int j) { return z[j]; }, [&](int k, P bin) { give(3 + 4 * k, bin); });
}

// Calls ends(bin 0, bin n/2), which are real, and give(k, bin k) for the others. P is a complex number of two
// numbers.
template <int n, class P, class Load, class Ends, class Give> void realButterfly(Load load, Ends ends, Give give) {
    using V = decltype(P::re);
    if constexpr (n == 2) {
        V a = load(0), b = load(1);
        ends(a + b, a - b);
    } else if constexpr (n <= 16) {
        V sums[n / 2], differences[n / 2];
        unrolled<n / 2>([&](auto j) {
            V a = load(j), b = load(j + n / 2);
            sums[j] = a + b, differences[j] = a - b;
        });
        realButterfly<n / 2, P>([&](int j) { return sums[j]; }, ends, [&](int k, P z) { give(2 * k, z); });
        oddBins<n / 2, P>([&](int j) { return differences[j]; }, give);
    } else {
        constexpr int rows = n / 4;
        V firsts[4], halves[4];
        P others[rows][4];
        unrolled<4>([&](auto j) {
            realButterfly<rows, P>([&](int i) { return load(j + 4 * i); },
                                   [&](V a, V b) { firsts[j] = a, halves[j] = b; },
                                   [&](int k, P z) { others[k][j] = z; });
        });
        realButterfly<4, P>([&](int j) { return firsts[j]; }, ends, [&](int k, P z) { give(rows * k, z); });
        oddBins<4, P>([&](int j) { return halves[j]; }, [&](int k, P z) { give(rows / 2 * k, z); });
        unrolled<rows / 2 - 1>([&](auto i) {
            constexpr int k = givenBin(i + 1, rows);
            P* row = others[k];
            P z[4] = {row[0], turned<k, n>(row[1]), turned<2 * k, n>(row[2]), turned<3 * k, n>(row[3])};
            butterfly<4>([&](int j) { return z[j]; }, [&](int m, P bin) { give(k + rows * m, bin); });
        });
    }
}

// --- And back, without the factor 1/n.

template <class P> P swapped(P z) { return {z.im, z.re}; }  // turns a forward transform into an inverse one

// What the odd bins of 2n numbers add to the first n of them; the others get the negative. load(k) is twice the bin.
template <int n, class P, class Load, class Give> void fromOddBins(Load load, Give give) {
    P z[n / 2];
    if constexpr (n == 2) z[0] = swapped(load(3));
    else butterfly<n / 2>([&](int k) { return swapped(load(3 + 4 * k)); }, [&](int j, P sum) { z[j] = sum; });
    unrolled<n / 2>([&](auto j) {
        P sum = turned<3 * j, 2 * n>(z[j]);
        give(j, sum.im), give(j + n / 2, sum.re);
    });
}

// Calls give(j, number j). first and half are the bins 0 and n/2, load(k) is twice the bin k.
template <int n, class P, class V, class Load, class Give> void realInverse(V first, V half, Load load, Give give) {
    if constexpr (n == 2) {
        give(0, first + half), give(1, first - half);
    } else if constexpr (n <= 16) {
        V even[n / 2], odd[n / 2];
        realInverse<n / 2, P>(first, half, [&](int k) { return load(2 * k); }, [&](int j, V sum) { even[j] = sum; });
        fromOddBins<n / 2, P>(load, [&](int j, V sum) { odd[j] = sum; });
        unrolled<n / 2>([&](auto j) { give(j, even[j] + odd[j]), give(j + n / 2, even[j] - odd[j]); });
    } else {
        constexpr int rows = n / 4;
        V firsts[4], halves[4];
        P others[rows][4];
        realInverse<4, P>(first, half, [&](int k) { return load(rows * k); }, [&](int j, V sum) { firsts[j] = sum; });
        fromOddBins<4, P>([&](int k) { return load(rows / 2 * k); }, [&](int j, V sum) { halves[j] = sum; });
        unrolled<rows / 2 - 1>([&](auto i) {
            constexpr int k = givenBin(i + 1, rows);
            P z[4];
            butterfly<4>([&](int m) { return swapped(load(k + rows * m)); }, [&](int j, P sum) { z[j] = sum; });
            unrolled<4>([&](auto j) { others[k][j] = swapped(turned<k * j, n>(z[j])); });
        });
        unrolled<4>([&](auto j) {
            realInverse<rows, P>(firsts[j], halves[j], [&](int k) { return others[k][j]; },
                                 [&](int i, V sum) { give(j + 4 * i, sum); });
        });
    }
}
