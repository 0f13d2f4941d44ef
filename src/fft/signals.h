// Transforms of real signals, side by side in the lanes of n registers that hold the data as they lie in memory:
// the real and the imaginary parts of double points, or every second of real doubles, every fourth of real floats.
// Nothing has to change lanes before the bins of the signals are joined to the bins of the data.
//
// Bins of n real numbers are conjugates, f and n - f: one of each pair is formed, and both are written.
#pragma once

#include <cmath>

#include "fft/real_butterfly.h"

// The n numbers between two passes.
template <class T> struct Registers {
    T* at;
    Registers operator+(ptrdiff_t k) const { return {at + k * ptrdiff_t(Vec<T>::lanes)}; }
    Vec<T> load() const { return Vec<T>::load(at); }
    void store(Vec<T> v) const { v.store(at); }
};

// 8 bytes in both halves.
template <class T> Vec<T> repeated(const T* p) {
    double bytes;
    std::memcpy(&bytes, p, 8);
    return as<T>(Vec<double>(bytes));
}

// --- Between the bins of the signals and those of the data. Results are points, or the bins of real data in perm
// form, which lie like points.

// exp(-2πi f/(2n)), or for floats exp(-2πi jf/(4n)) with j = 0 to 3, first all real parts; root(k) is exp(-2πi k/2n or 4n).
template <class T> inline constexpr int factorSize = sizeof(T) == 8 ? 2 : 8;
template <class T, class Root> constexpr void putFactor(T* to, int f, Root root) {
    if constexpr (sizeof(T) == 8) to[0] = root(f).re, to[1] = root(f).im;
    else for (int j = 0; j < 4; ++j) to[j] = root(j * f).re, to[4 + j] = root(j * f).im;
}

inline Vec<double> conjugate(Vec<double> z) { return z ^ Vec<double>(_mm_setr_pd(0, -0.)); }
inline Vec<float> conjugate(Vec<float> z) { return z ^ Vec<float>(_mm_setr_ps(0, -0.f, 0, -0.f)); }
inline Vec<float> exchangeSecond(Vec<float> z) { return _mm_shuffle_ps(z, z, 0xB4); }  // the parts of the second point

// Two points, each at an address of its own.
inline Vec<float> load(Interleaved<const float> low, Interleaved<const float> high) {
    double a, b;
    std::memcpy(&a, low.at, 8), std::memcpy(&b, high.at, 8);
    return as<float>(Vec<double>(_mm_setr_pd(a, b)));
}
inline void store(Vec<float> z, Interleaved<float> low, Interleaved<float> high) {
    double a = as<double>(z)[0], b = as<double>(z)[1];
    std::memcpy(low.at, &a, 8), std::memcpy(high.at, &b, 8);
}

template <int n, bool scaled, class Destination> struct ToPoints {
    using V = Vec<double>;
    static constexpr int step = 0;  // needs no factors
    Destination dst;
    V scale;

    void put(V z, Destination to) const { to.storeJoined(scaled ? z * scale : z); }
    void ends(V first, V half) const { put(first, dst), put(half, dst + n / 2); }
    // Takes bin f + k. Inverse transforms have the same results in reverse order.
    auto from(int f, const double*) const {
        constexpr int forwards = Destination::isSwapped ? -1 : 1;
        return [=, this, up = dst + (forwards > 0 ? f : n - f), down = dst + (forwards > 0 ? n - f : f)](int k, Points<double> z, int) {
            V turned = swapPairs(z.im);
            put(subAdd(z.re, turned), up + forwards * k), put(z.re + conjugate(turned), down + -forwards * k);
        };
    }
};

template <class T, int n, bool scaled> struct ToBins {
    using V = Vec<T>;
    static constexpr int step = factorSize<T>;
    Interleaved<T> dst;
    V scale;

    V times(V z) const { return scaled ? z * scale : z; }
    void ends(V first, V half) const {
        if constexpr (sizeof(T) == 8) {
            dst.storeJoined(times(lowHalves(first, first) + conjugate(highHalves(first, first)))), (dst + n / 2).storeJoined(times(conjugate(half)));
        } else {
            T even = first[0] + first[2], odd = first[1] + first[3];
            T p = (half[1] - half[3]) * sqrtHalf<T>, q = (half[1] + half[3]) * sqrtHalf<T>;
            store(times(_mm_setr_ps(even + odd, even - odd, first[0] - first[2], first[3] - first[1])), dst, dst + n);
            store(times(_mm_setr_ps(half[0] + p, -half[2] - q, half[0] - p, half[2] - q)), dst + n / 2, dst + 3 * n / 2);
        }
    }
    auto from(int f, const T* factors) const {
        return [=, this, up = dst + f, down = dst + (n - f)](int k, Points<T> z, int slot) {
            const T* w = factors + slot * step;
            if constexpr (sizeof(T) == 8) {
                V a = lowHalves(z.re, z.im), b = highHalves(z.re, z.im);
                b = subAdd(b * V(w[0]), swapPairs(b) * V(w[1]));
                (up + k).storeJoined(times(a + b)), (down + -k).storeJoined(times(conjugate(a - b)));
            } else {
                z = z * Points<T>{V::load(w), V::load(w + 4)};
                V low = interleaveLow(z.re, z.im), high = interleaveHigh(z.re, z.im), sums = low + high, differences = low - high;
                V a = lowHalves(sums, differences), b = exchangeSecond(highHalves(sums, differences)) ^ V(_mm_setr_ps(0, 0, 0, -0.f));
                store(times(a + b), up + k, up + (n + k)), store(times(conjugate(a - b)), down + (n - k), down + -k);
            }
        };
    }
};

// The way back. Bins 0 and the last are given apart from the others.
template <class T, int n> struct FromBins {
    using V = Vec<T>;
    static constexpr int step = factorSize<T>;
    Interleaved<const T> src;
    T first, last, scale;

    std::pair<V, V> ends() const {
        T sum = first + last, difference = first - last, twice = scale + scale;
        Point<T> h = (src + n / 2).loadOne();
        if constexpr (sizeof(T) == 8) {
            return {V(_mm_setr_pd(sum, difference)) * V(scale), V(_mm_setr_pd(h.re, -h.im)) * V(twice)};
        } else {
            constexpr T half = sqrtHalf<T>;
            Point<T> m = (src + n).loadOne(), g = (src + 3 * n / 2).loadOne();
            m = m + m;
            return {V(_mm_setr_ps(sum + m.re, difference - m.im, sum - m.re, difference + m.im)) * V(scale),
                    V(_mm_setr_ps(h.re + g.re, (h.re - g.re - (h.im + g.im)) * half, g.im - h.im, (g.re - h.re - (g.im + h.im)) * half)) * V(twice)};
        }
    }
    // Twice the signals' bin f + k.
    auto from(int f, const T* factors) const {
        return [=, up = src + f, down = src + (n - f), twice = V(scale + scale)](int k, int slot) -> Points<T> {
            const T* w = factors + slot * step;
            if constexpr (sizeof(T) == 8) {
                V a = (up + k).loadJoined() * twice, b = conjugate((down + -k).loadJoined()) * twice, sum = a + b, z = a - b;
                z = subAdd(z * V(w[0]), swapPairs(z) * V(-w[1]));
                return {lowHalves(sum, z), highHalves(sum, z)};
            } else {
                V a = load(up + k, up + (n + k)) * twice, b = conjugate(load(down + (n - k), down + -k)) * twice, sums = a + b, differences = a - b;
                a = lowHalves(sums, differences), b = exchangeSecond(highHalves(sums, differences)) ^ V(_mm_setr_ps(0, 0, -0.f, 0));
                V low = a + b, high = a - b;
                return swapped(Points<T>{odds(low, high), evens(low, high)} * Points<T>{V::load(w), V::load(w + 4)});
            }
        };
    }
};

// --- Up to 64 registers at once. dst may be src.

template <class T, int n> struct FewFactors {
    alignas(16) T table[n * factorSize<T>] = {};
    constexpr FewFactors() {
        constexpr int length = n * int(Vec<T>::lanes);
        auto root = [](int k) { return Point<T>{T(cosineOf(k, length)), T(-cosineOf(4 * k - length, 4 * length))}; };
        for (int f = 0; f < n; ++f) putFactor(table + f * factorSize<T>, f, root);
    }
};
template <class T, int n> constexpr FewFactors<T, n> fewFactors;

template <int n, class T, class Source, class Results> FLATTEN void fewSignals(Source src, const Results& results) {
    constexpr int points = Vec<T>::lanes / 2;
    auto give = results.from(0, fewFactors<T, n>.table);
    realButterfly<n, Points<T>>([&](int j) { return (src + points * j).loadJoined(); }, [&](Vec<T> a, Vec<T> b) { results.ends(a, b); },
                                [&](int f, Points<T> z) { give(f, z, f); });
}
template <int n, class T> FLATTEN void fewSignalsBack(const FromBins<T, n>& bins, Interleaved<T> dst) {
    constexpr int points = Vec<T>::lanes / 2;
    auto take = bins.from(0, fewFactors<T, n>.table);
    auto [first, half] = bins.ends();
    realInverse<n, Points<T>>(first, half, [&](int f) { return take(f, f); }, [&](int j, Vec<T> v) { (dst + points * j).storeJoined(v); });
}

// --- 128 to 1024 registers in two passes: a matrix whose columns are transformed, and their bins joined. Between
// the passes, the real parts of bin f of column c lie at place f + c·rows, its imaginary parts at n minus that.

// Calls body(rows, columns) with the compile-time matrix for 2^order registers.
template <class Body> void matrixOfSignals(int order, Body body) {
    auto call = [&]<int rows, int columns>() { body(std::integral_constant<int, rows>(), std::integral_constant<int, columns>()); };
    switch (order) {
        case 7: return call.template operator()<16, 8>();
        case 8: return call.template operator()<32, 8>();
        case 9: return call.template operator()<32, 16>();
        default: return call.template operator()<64, 16>();
    }
}

// Which bin stands in a slot of those that the columns' bins k are joined to; for k = 0, their bins 0 and rows/2.
constexpr int joinedBin(int k, int slot, int rows, int columns) {
    if (k) return givenBin(k, rows) + slot * rows;
    return slot < columns / 2 ? givenBin(slot, columns) * rows : (3 + 4 * (slot - columns / 2)) * (rows / 2);
}
constexpr int slotOfFirst(int k, int columns) { return k < columns / 2 ? k : columns - k; }
constexpr int slotOfHalf(int k, int columns) { return columns / 2 + k / 4; }

template <class T> struct SignalTables {
    const T* turns;    // exp(-2πi c joinedBin(k, 0)/n) for k = 1 to rows/2 - 1, c = 1 to columns - 1, each part as 8 bytes
    const T* factors;  // for all joined bins of real data
};
template <class T> Points<T> turnOf(const T* turns, int c) {
    constexpr int V = Vec<T>::lanes;
    return {repeated(turns + (c - 1) * V), repeated(turns + (c - 1) * V + V / 2)};
}

template <int rows, int columns, class Source, class T> FLATTEN void columnsOfSignals(Source src, Registers<T> work) {
    constexpr int points = Vec<T>::lanes / 2;
    Strides in(columns * points * src.bytes);
    Registers<T> up = work, down = work + rows * columns;
    for (int c = 0; c < columns; ++c, src = src + points, up = up + rows, down = down + -rows)
        realButterfly<rows, Points<T>>(
            [&](int j) { return (src + columns * points * (j & ~15))(in, j & 15).loadJoined(); },
            [&](Vec<T> first, Vec<T> half) { up.store(first), (up + rows / 2).store(half); },
            [&](int f, Points<T> bin) { (up + f).store(bin.re), (down + -f).store(bin.im); });
}

template <int rows, int columns, class T, class Results> FLATTEN void joinSignals(Registers<T> work, const SignalTables<T>& tables, const Results& results) {
    using V = Vec<T>;
    using P = Points<T>;
    V first[columns], half[columns];
    for (int c = 0; c < columns; ++c) first[c] = (work + c * rows).load(), half[c] = (work + (c * rows + rows / 2)).load();
    auto give = results.from(0, tables.factors);
    realButterfly<columns, P>([&](int c) { return first[c]; }, [&](V a, V b) { results.ends(a, b); },
                              [&](int k, P z) { give(k * rows, z, slotOfFirst(k, columns)); });
    oddBins<columns, P>([&](int c) { return half[c]; }, [&](int k, P z) { give(k * (rows / 2), z, slotOfHalf(k, columns)); });
    const T* turns = tables.turns;
    for (int k = 1; k < rows / 2; ++k, turns += (columns - 1) * int(V::lanes)) {
        int f = givenBin(k, rows);
        Registers<T> up = work + f, down = work + (rows * columns - f);
        auto give = results.from(f, tables.factors + k * columns * results.step);
        butterfly<columns>([&](int c) {
            P z = {(up + c * rows).load(), (down + -c * rows).load()};
            return c ? z * turnOf(turns, c) : z;
        }, [&](int m, P z) { give(m * rows, z, m); });
    }
}

// And back.
template <int rows, int columns, class T> FLATTEN void splitSignals(const FromBins<T, rows * columns>& bins, const SignalTables<T>& tables, Registers<T> work) {
    using V = Vec<T>;
    using P = Points<T>;
    auto take = bins.from(0, tables.factors);
    auto [first, half] = bins.ends();
    realInverse<columns, P>(first, half, [&](int k) { return take(k * rows, slotOfFirst(k, columns)); },
                            [&](int c, V v) { (work + c * rows).store(v); });
    fromOddBins<columns, P>([&](int k) { return take(k * (rows / 2), slotOfHalf(k, columns)); },
                            [&](int c, V v) { (work + (c * rows + rows / 2)).store(v); });
    const T* turns = tables.turns;
    for (int k = 1; k < rows / 2; ++k, turns += (columns - 1) * int(V::lanes)) {
        int f = givenBin(k, rows);
        Registers<T> up = work + f, down = work + (rows * columns - f);
        auto take = bins.from(f, tables.factors + k * columns * bins.step);
        butterfly<columns>([&](int m) { return swapped(take(m * rows, m)); }, [&](int c, P z) {
            if (c) z = z * turnOf(turns, c);
            (up + c * rows).store(z.im), (down + -c * rows).store(z.re);
        });
    }
}
template <int rows, int columns, class T> FLATTEN void columnsOfBins(Registers<T> work, Interleaved<T> dst) {
    constexpr int points = Vec<T>::lanes / 2;
    Strides out(columns * points * dst.bytes);
    Registers<T> up = work, down = work + rows * columns;
    for (int c = 0; c < columns; ++c, dst = dst + points, up = up + rows, down = down + -rows)
        realInverse<rows, Points<T>>(
            up.load(), (up + rows / 2).load(), [&](int f) { return Points<T>{(up + f).load(), (down + -f).load()}; },
            [&](int j, Vec<T> v) { (dst + columns * points * (j & ~15))(out, j & 15).storeJoined(v); });
}
