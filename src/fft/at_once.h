// Transforms all at once in registers, without tables. src and dst may be the same data: everything is read before the
// first result is written. With `scaled`, the results are multiplied by scale.
//
// Of floats, the order of operations and the place of the scale differ for interleaved and split data. Double results
// are the same for both.
#pragma once

#include "fft/halves.h"

// --- Floats: four or eight points lie two in a register, as the caller's interleaved data.

template <int n, bool scaled, class Source, class Destination>
void joinedFloats(Source src, Destination dst, Vec<float> scale) {
    constexpr bool swapped = Source::isSwapped;
    auto turnBoth = [](Vec<float> z) { return timesMinusI(Joined<float, swapped>{z}).v; };
    auto times = [&](Vec<float> z, bool here) { return scaled && here ? z * scale : z; };
    auto load = [&](int j) { return (src + 2 * j).loadJoined(); };
    auto put = [&](int k, Vec<float> z) { (dst + k).storeJoined(times(z, n == 8 || !isSplit<Destination>)); };
    if constexpr (n == 4) {
        Vec<float> x0 = load(0), x2 = load(1);
        Vec<float> sums = times(x0 + x2, isSplit<Destination>), differences = times(x0 - x2, isSplit<Destination>);
        Vec<float> a = lowHalves(sums, differences), b = turnSecond<swapped>(highHalves(sums, differences));
        put(0, a + b), put(2, a - b);
    } else {
        // Results 0 to 3 of the even and of the odd points, then eighth turns of the odd ones.
        Vec<float> x0 = load(0), x2 = load(1), x4 = load(2), x6 = load(3);
        Vec<float> a = x0 + x4, b = x0 - x4, c = x2 + x6, d = turnBoth(x2 - x6);
        Vec<float> y0 = a + c, y1 = b + d, y2 = a - c, y3 = b - d;
        constexpr float h = sqrtHalf<float>;
        Vec<float> even = turnSecond<swapped>(highHalves(y0, y2)), odd = highHalves(y1, y3);
        Vec<float> oddTurned = turnBoth(odd) ^ Vec<float>(_mm_setr_ps(0, 0, -0.f, -0.f));
        odd = (odd + oddTurned) * Vec<float>(_mm_setr_ps(h, h, -h, -h));
        Vec<float> low = lowHalves(y0, y1), addLow = lowHalves(even, odd);
        Vec<float> high = lowHalves(y2, y3), addHigh = highHalves(even, odd);
        put(0, low + addLow), put(2, high + addHigh), put(4, low - addLow), put(6, high - addHigh);
    }
}

// The eight points of each quarter of a 32-point transform of interleaved data. The odd results come from
// sums of the differences instead of eighth turns.
template <class Load, class Store> void butterfly8OfInterleaved(Load load, Store store) {
    using P = Points<float>;
    P z[8];
    for (int j = 0; j < 8; ++j) z[j] = load(j);
    butterfly<4>([&](int j) { return z[j] + z[j + 4]; }, [&](int k, P y) { store(2 * k, y); });
    constexpr float half = sqrtHalf<float>;
    P d = z[0] - z[4], g = z[6] - z[2], a = (z[1] - z[5]) * half, b = (z[7] - z[3]) * half;
    P u = a + b, v = b - a, plus = d + u, minus = d - u, w1 = g + v, w3 = v - g;
    store(1, plusI(plus, w1)), store(7, minusI(plus, w1));
    store(3, plusI(minus, w3)), store(5, minusI(minus, w3));
}

// The cosines and sines of 2πjk/n for the columns j = 0 to n/4 - 1 of each row k.
template <int n> struct RowTurns {
    alignas(16) float cosine[4][n / 4] = {}, sine[4][n / 4] = {};
    constexpr RowTurns() {
        for (int k = 0; k < 4; ++k)
            for (int j = 0; j < n / 4; ++j)
                cosine[k][j] = float(cosineOf(j * k, n)), sine[k][j] = float(sineOf(j * k, n));
    }
};
template <int n> constexpr RowTurns<n> rowTurns;

// 16 or 32 points as four rows: columns first, four at a time, then the results of each of them.
template <int n, bool scaled, class Source, class Destination>
void rowsOfFloats(Source src, Destination dst, Vec<float> scale) {
    using P = Points<float>;
    constexpr int columns = n / 4;
    P z[columns];
    for (int c = 0; c < columns; c += 4) {
        P rows[4];
        butterfly<4>([&](int i) { return (src + (c + columns * i)).load(); }, [&](int k, P y) { rows[k] = y; });
        for (int k = 1; k < 4; ++k) {
            P y = rows[k];
            auto cosine = Vec<float>::load(rowTurns<n>.cosine[k] + c), sine = Vec<float>::load(rowTurns<n>.sine[k] + c);
            rows[k] = {y.re * cosine + y.im * sine, y.im * cosine - y.re * sine};
            // The first column isn't rotated, which could turn -0 into 0.
            if (c == 0) rows[k] = {_mm_blend_ps(rows[k].re, y.re, 1), _mm_blend_ps(rows[k].im, y.im, 1)};
        }
        transpose(rows, z + c);
    }
    auto load = [&](int j) { return z[j]; };
    auto times = [&](P y) { return scaled ? y * scale : y; };
    auto put = [&](int m, P y) { (dst + 4 * m).store(times(y)); };
    if constexpr (isSplit<Destination>) butterfly<columns>(load, put);
    else if constexpr (n == 16) butterfly4(load, [&](int m, P y) { (dst + 4 * m).store(y); }, times);
    else butterfly8OfInterleaved(load, put);
}

template <int n, bool scaled, class Source, class Destination, class T = typename Source::T>
FLATTEN void fftAtOnce(Source src, Destination dst, T scale) {
    if constexpr (n <= 2) {
        Point<T> a = src.loadOne(), b = n == 1 ? a : (src + 1).loadOne();
        auto put = [&](int k, Point<T> z) { (dst + k).storeOne(scaled ? z * scale : z); };
        if constexpr (n == 1) put(0, a);
        else put(0, a + b), put(1, a - b);
    }
    else if constexpr (sizeof(T) == 8) signalsAtOnce<n>(src, ToPoints<T, n, scaled, Destination>{dst, scale});
    else if constexpr (n > 32) halvesAtOnce<n / 2>(src, ToPoints<T, n / 2, scaled, Destination>{dst, scale});
    else if constexpr (n <= 8) joinedFloats<n, scaled>(src, dst, scale);
    else rowsOfFloats<n, scaled>(src, dst, scale);
}
