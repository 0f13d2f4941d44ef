// The first sweep of a large transform from a half spectrum to 2m real samples: it makes the m points from pairs of
// bins on its way, bit for bit as binsOfPoints() would. Bins k and m - k stand in columns c and `columns` - c, which
// are taken together. Columns 0 and `columns`/2 mirror themselves.
#pragma once

#include "fft/half_spectrum.h"
#include "fft/sweeps.h"

// exp(-πi k/m) for the bins that a register holds from k on.
template <class T> Vec<T> factorOfBins(const BinFactors<T>& factors, size_t k) {
    using V = Vec<T>;
    if (k == 0) return reversedPoints(factorOfBins(factors, 1));  // bin 0 has no use for one
    Interleaved<const T> fine{parts(factors.fine)};
    if (!factors.coarse) return (fine + (k - 1)).loadJoined();
    auto product = [&](size_t i, size_t stretch) {
        V f = (fine + i).loadJoined();
        Point<T> w = factors.coarse[stretch];
        return realParts(f) * repeated(w) + imagParts(f) * repeated(Point<T>{-w.im, w.re});
    };
    size_t i = (k - 1) % binsInTable, stretch = (k - 1) / binsInTable;
    if (sizeof(T) == 8 || i < binsInTable - 1) return product(i, stretch);
    return lowHalves(reversedPoints(product(i - 1, stretch)), product(0, stretch + 1));
}

inline Vec<double> withFirst(Point<double> z, Vec<double>) { return repeated(z); }
inline Vec<float> withFirst(Point<float> z, Vec<float> a) { return _mm_blend_ps(a, repeated(z), 3); }

// The first pass of `width` columns from `column` on, and of those that mirror them, to rows of work. `first` is the
// point that bins 0 and m make.
template <int width, class T>
FLATTEN void firstPassOfPairs(const SweepTables<T>& tables, const T* src, size_t column, const BinFactors<T>& factors,
                              Point<T> first, Blocks<T> work) {
    using V = Vec<T>;
    using P = Joined<T, true>;
    constexpr int points = V::lanes / 2;
    size_t columns = size_t(1) << tables.shape.columnBits, rows = size_t(1) << tables.shape.rowBits;
    size_t m = rows * columns, eighth = rows / 8;
    bool ahead = sizeof(T) == 4 && m >= 1 << 20;  // prefetch: elsewhere lines would be evicted before their use
    Interleaved<const T> from{src};
    for (size_t row = 0; row < eighth; ++row)
        for (size_t c = column; c < column + width; c += points) {
            P up[8], down[8];
            // Factors belong to the bin below m/2: the one in column c of the first four rows.
            auto take = [&](int i, auto isBelow) {
                size_t k = (row + size_t(i) * eighth) * columns + c, mirrored = m - k - (points - 1);
                if (ahead && c % line<T> == 0) (from + (k + width)).prefetch(), (from + (mirrored - width)).prefetch();
                bool zero = isBelow && k == 0;  // what mirrors it isn't there
                V a = zero ? reversedPoints((from + 1).loadJoined()) : (from + k).loadJoined();
                V b = zero ? (from + (m - points)).loadJoined() : reversedPoints((from + mirrored).loadJoined());
                if (isBelow) {
                    V w = factorOfBins(factors, k);
                    b = conjugate(b), partBins(a, b, realParts(w), imagParts(w)), b = conjugate(b);
                    if (zero) a = withFirst(first, a);
                } else {
                    V w = reversedPoints(factorOfBins(factors, mirrored));
                    a = conjugate(a), partBins(b, a, realParts(w), imagParts(w)), a = conjugate(a);
                }
                up[i] = {a}, down[7 - i] = {b};
            };
            unrolled<4>([&](auto i) { take(i, std::true_type()), take(i + 4, std::false_type()); });
            auto give = [&](const P* from, size_t place, auto rowOf) {
                P results[8];
                butterfly<8>([&](int j) { return from[j]; }, [&](int k, P z) { results[k] = z; });
                unrolled<8 / V::lanes>([&](auto part) {
                    Points<T> of[points];
                    transpose(results + part * V::lanes, of);
                    Blocks<T> to = work + (place + part * V::lanes);
                    unrolled<points>([&](auto i) { (to + rowOf(i) * rows).store(of[i]); });
                });
            };
            give(up, tables.down.places[row], [&](size_t i) { return c + i; });
            // Nothing mirrors column 0: what comes of it goes where the column in the middle will be.
            give(down, tables.down.places[eighth - 1 - row],
                 [&](size_t i) { return c + i ? columns - c - i : columns / 2; });
        }
}

template <class T>
void sweepPairsDown(const SweepTables<T>& tables, const T* src, Point<T> first, const BinFactors<T>& factors,
                    Blocks<T> work) {
    constexpr int width = line<T>;
    size_t columns = size_t(1) << tables.shape.columnBits, rows = size_t(1) << tables.shape.rowBits, half = columns / 2;
    auto finish = [&](size_t column) { laterPasses(tables.down, work + column * rows, work + column * rows, T(0)); };
    for (size_t column = 0; column < half; column += width) {
        firstPassOfPairs<width>(tables, src, column, factors, first, work);
        if (column + width == half) firstPassOfPairs<Vec<T>::lanes / 2>(tables, src, half, factors, first, work);
        for (size_t c = column; c < column + width; ++c) {
            finish(c);
            if (c) finish(columns - c);
        }
    }
    finish(half);
}
