// Transforms of 1 to 32 points without tables. src and dst may be the same data: everything is read
// before the first result is written. With `scaled`, the results are multiplied by scale.
//
// Float results are fixed to the last bit: the order of the operations and the place of the scale
// are part of the contract, and differ for interleaved and split data. Double results are the same for both.
#pragma once

#include "fft/butterfly.h"

template <class P> inline constexpr bool isSplit = false;
template <class P> inline constexpr bool isSplit<Split<P>> = true;

// The eight points of each quarter of a 32-point transform, but for split floats. The odd results come from
// sums of the differences instead of eighth turns.
template <class Load, class Store> void butterfly8OfQuarter(Load load, Store store) {
    using P = decltype(load(0));
    P z[8];
    for (int j = 0; j < 8; ++j) z[j] = load(j);
    butterfly<4>([&](int j) { return z[j] + z[j + 4]; }, [&](int k, P y) { store(2 * k, y); });
    constexpr auto half = sqrtHalf<typename P::Real>;
    P d = z[0] - z[4], g = z[6] - z[2], a = (z[1] - z[5]) * half, b = (z[7] - z[3]) * half;
    P u = a + b, v = b - a, plus = d + u, minus = d - u, w1 = g + v, w3 = v - g;
    store(1, plusI(plus, w1)), store(7, minusI(plus, w1));
    store(3, plusI(minus, w3)), store(5, minusI(minus, w3));
}

template <int n, bool scaled, class Source, class Destination, class T = typename Source::T>
FLATTEN void smallFft(Source src, Destination dst, T scale) {
    using P = Point<T>;
    auto load = [&](int j) { return (src + j).loadOne(); };
    auto put = [&](int k, P z) { (dst + k).storeOne(scaled ? z * scale : z); };
    auto times = [&](P z) { return scaled ? z * scale : z; };
    if constexpr (n == 1) {
        put(0, load(0));
    } else if constexpr (n == 4 && isSplit<Destination>) {
        P x[4] = {load(0), load(1), load(2), load(3)};
        butterfly4([&](int j) { return x[j]; }, [&](int k, P z) { (dst + k).storeOne(z); }, times);
    } else if constexpr (n <= 8) {
        P x[n], y[n];
        for (int j = 0; j < n; ++j) x[j] = load(j);
        butterfly<n>([&](int j) { return x[j]; }, [&](int k, P z) { y[k] = z; });
        for (int k = 0; k < n; ++k) put(k, y[k]);
    } else {
        constexpr int columns = n / 4;
        P rows[4][columns];
        unrolled<columns>([&](auto j) {
            butterfly<4>([&](int i) { return load(j + columns * i); }, [&](int k, P z) { rows[k][j] = z; });
            rows[1][j] = rotated<j, n>(rows[1][j]), rows[2][j] = rotated<2 * j, n>(rows[2][j]), rows[3][j] = rotated<3 * j, n>(rows[3][j]);
        });
        for (int k = 0; k < 4; ++k) {
            auto row = [&](int j) { return rows[k][j]; };
            if constexpr (n == 16 && !isSplit<Destination>) butterfly4(row, [&](int m, P z) { (dst + (k + 4 * m)).storeOne(z); }, times);
            else if constexpr (n == 32 && !(isSplit<Destination> && sizeof(T) == 4)) butterfly8OfQuarter(row, [&](int m, P z) { put(k + 4 * m, z); });
            else butterfly<columns>(row, [&](int m, P z) { put(k + 4 * m, z); });
        }
    }
}
