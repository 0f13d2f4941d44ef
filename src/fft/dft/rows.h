// What real transforms of odd n do besides complex ones.
#pragma once

#include "fft/dft/passes.h"

namespace dft {

// --- Odd n = r·m: r-point transforms of the columns, of which rows 0 to r/2 are kept, then one of m points for each
// row. Two columns at a time take the places of real and imaginary parts. m from 5 on.

// exp(-2πi kc/n)/2 for rows k = 1 to r/2 of each register of columns c.
template <class T> size_t rowFactorsOf(size_t r, size_t m) {  // in elements
    constexpr size_t V = Vec<T>::lanes;
    return 2 * (r / 2) * ((m + V - 1) & -V);
}
template <class T> void makeRowFactors(size_t r, size_t m, T* at, Roots<T> root) {
    constexpr size_t V = Vec<T>::lanes;
    for (size_t c = 0, step = (m - 1) % V + 1; c < m; c += step, step = V)
        for (size_t k = 1; k <= r / 2; ++k)
            for (size_t l = 0; l < V; ++l, at += 2) {
                Point<T> w = root(k * (c + l) % (r * m));
                at[0] = w.re / 2, at[1] = w.im / 2;
            }
}

// Butterflies of r points, a compile-time number or a prime with its table.
template <class T, class Load, class Store, int r>
void column(std::integral_constant<int, r>, const T*, Load load, Store store) { butterfly<r>(load, store); }
template <class T, class Load, class Store> void column(int r, const T* table, Load load, Store store) {
    primeButterfly<false>(r, table, load, store);
}
template <int count, class Body> void forEach(std::integral_constant<int, count>, Body body) { unrolled<count>(body); }
template <class Body> void forEach(int count, Body body) {
    for (int i = 0; i < count; ++i) body(i);
}
template <int r> constexpr std::integral_constant<int, r / 2> halfOf(std::integral_constant<int, r>) { return {}; }
inline int halfOf(int r) { return r / 2; }
template <class R> inline constexpr int largestRows = largestPrime;
template <int r> inline constexpr int largestRows<std::integral_constant<int, r>> = r;

template <class R, class T>
FLATTEN void rowsOfReals(R r, const T* table, const T* src, T* rows, size_t m, const T* w) {
    using P = Joined<T>;
    constexpr size_t V = Vec<T>::lanes;
    size_t in = m * sizeof(T), out = 2 * m * sizeof(T);
    for (size_t c = 0, step = (m - 1) % V + 1; c < m; c += step, src += step, rows += 2 * step, step = V) {
        P z[largestRows<R>];
        column(r, table, [&](int j) { return P{held(Vec<T>::load(shifted(src, size_t(j) * in)))}; },
               [&](int k, P result) { z[k] = result; });
        interleaveLow(z[0].v, Vec<T>(T(0))).store(rows), interleaveHigh(z[0].v, Vec<T>(T(0))).store(rows + V);
        forEach(halfOf(r), [&](auto i) {
            P p = z[i + 1], q = {conjugate(z[r - 1 - i].v)}, sum = p + q, rest = timesMinusI(p - q);
            Vec<T> a = sum.v, b = rest.v;
            T* row = shifted(rows, size_t(i + 1) * out);
            if constexpr (V == 4) a = lowHalves(sum.v, rest.v), b = highHalves(sum.v, rest.v);
            times(a, w).store(row), times(b, w + V).store(row + V);
            w += 2 * V;
        });
    }
}
// Back: rows hold conjugated points; the result is half as large as it should be.
template <class R, class T>
FLATTEN void realsOfRows(R r, const T* table, const T* rows, T* dst, size_t m, const T* w, T factor) {
    using P = Joined<T>;
    constexpr size_t V = Vec<T>::lanes;
    size_t in = 2 * m * sizeof(T), out = m * sizeof(T);
    Vec<T> twice = 2 * factor;
    for (size_t c = 0, step = (m - 1) % V + 1; c < m; c += step, dst += step, rows += 2 * step, step = V) {
        P z[largestRows<R>];
        z[0] = {evens(Vec<T>::load(rows), Vec<T>::load(rows + V)) * Vec<T>(T(0.5))};
        forEach(halfOf(r), [&](auto i) {
            const T* row = shifted(rows, size_t(i + 1) * in);
            Vec<T> a = times(held(Vec<T>::load(row)), w), b = times(held(Vec<T>::load(row + V)), w + V);
            if constexpr (V == 4) {
                Vec<T> even = lowHalves(a, b);
                b = highHalves(a, b), a = even;
            }
            z[i + 1] = plusI(P{a}, P{b}), z[r - 1 - i] = {conjugate(minusI(P{a}, P{b}).v)};
            w += 2 * V;
        });
        column(r, table, [&](int j) { return z[j]; },
               [&](int k, P result) { (result.v * twice).store(shifted(dst, size_t(k) * out)); });
    }
}
// Calls body(bin, l, conjugated) for each point l of row k: where it stands in the spectrum.
template <class Body> void placesOfRow(size_t k, size_t r, size_t m, Body body) {
    size_t l = 0, bin = k, n = r * m;
    for (; bin <= n / 2; ++l, bin += r) body(bin, l, false);
    if (k)
        for (bin = n - bin; l < m; ++l, bin -= r) body(bin, l, true);
}

}  // namespace dft
