// Transforms of a few points in registers, for every number of points that passes need and for short lengths. As in
// fft/butterfly.h, which they extend:
//     butterfly<15>([&](int j) { return source[j]; }, [&](int k, auto z) { result[k] = z; });
// computes result[k] = sum of source[j] exp(-2πi jk/15). Multiplications occur only in the butterflies of odd primes,
// whose constants include the signs of -i, and between the two stages of powers of a prime.
#pragma once

#include <algorithm>

#include "fft/butterfly.h"

namespace dft {

// Cosines and sines of 2πk/p for k = 1 to p/2. Some differ in the last digit from the nearest numbers, and stay so:
// results of short lengths are fixed to the last bit.
template <int p> struct Turns { double cosine[p / 2], sine[p / 2]; };
template <int p> inline constexpr Turns<p> turns = {};
template <> inline constexpr Turns<3> turns<3> = {{-0.5}, {0.8660254037844386}};
template <> inline constexpr Turns<5> turns<5> = {{0.30901699437494745, -0.8090169943749473},
                                                  {0.9510565162951535, 0.5877852522924732}};
template <> inline constexpr Turns<7> turns<7> = {{0.6234898018587336, -0.22252093395631434, -0.900968867902419},
                                                  {0.7818314824680298, 0.9749279121818236, 0.43388373911755823}};
template <> inline constexpr Turns<11> turns<11> = {
    {0.8412535328311812, 0.41541501300188644, -0.142314838273285, -0.654860733945285, -0.9594929736144974},
    {0.5406408174555976, 0.9096319953545183, 0.9898214418809328, 0.7557495743542583, 0.28173255684142967}};
template <> inline constexpr Turns<13> turns<13> = {
    {0.8854560256532099, 0.5680647467311559, 0.120536680255323, -0.35460488704253545, -0.7485107481711012,
     -0.970941817426052},
    {0.4647231720437685, 0.8229838658936564, 0.992708874098054, 0.9350162426854148, 0.6631226582407952,
     0.23931566428755768}};
template <int p> constexpr double cosine(int k) {
    k %= p;
    return turns<p>.cosine[std::min(k, p - k) - 1];
}
template <int p> constexpr double sine(int k) {
    k %= p;
    return 2 * k < p ? turns<p>.sine[k - 1] : -turns<p>.sine[p - k - 1];
}

// In which order a butterfly adds, and what it does on the way. Short lengths have orders of their own (at_once.h).
struct Fastest {
    static constexpr bool isFixed = false, firstComesLast = false;
    // Results are real: of nine points, the third column is the second conjugated.
    static constexpr bool isMirrored = false;
    template <class P> P first(P z) const { return z; }    // each first sum and difference, and points without one
    template <class P> P between(P z) const { return z; }  // each result of the first of two stages
};

// p odd and prime.
template <int p, class Load, class Store, class Order> void oddButterfly(Load load, Store store, Order order) {
    using P = decltype(load(0));
    using T = typename P::Real;
    constexpr int h = p / 2;
    if constexpr (p == 5 && !Order::isFixed) {  // fewer products
        P x1 = load(1), x4 = load(4), s1 = x1 + x4, x2 = load(2), x3 = load(3), s2 = x2 + x3;
        Sideways d1(x1 - x4), d2(x2 - x3);
        P s = s1 + s2, u = (s1 - s2) * Vec<T>(T(0.559016994374947424102293417182819L)), x0 = load(0);
        P t = x0 - s * Vec<T>(T(0.25));
        store(0, x0 + s);
        P a1 = t + u, b1 = d1 * T(sine<5>(1)) + d2 * T(sine<5>(2)), a2 = t - u;
        P b2 = d1 * T(sine<5>(2)) - d2 * T(sine<5>(1));
        store(1, a1 + b1), store(4, a1 - b1), store(2, a2 + b2), store(3, a2 - b2);
    } else {
        P x0, sum, s[h], d[h];
        if constexpr (!Order::firstComesLast) sum = x0 = order.first(load(0));
        unrolled<h>([&](auto j) {
            P a = load(j + 1), b = load(p - 1 - j);
            s[j] = order.first(a + b), d[j] = order.first(a - b);
            sum = Order::firstComesLast && j == 0 ? s[j] : sum + s[j];
        });
        if constexpr (Order::firstComesLast) x0 = order.first(load(0)), sum = sum + x0;
        store(0, sum);
        unrolled<h>([&](auto i) {
            constexpr int k = i + 1;
            P a = s[0] * Vec<T>(T(cosine<p>(k))), b = Sideways(d[0]) * T(sine<p>(k));
            if constexpr (!Order::firstComesLast) a = x0 + a;
            unrolled<h - 1>([&](auto j) {
                a = a + s[j + 1] * Vec<T>(T(cosine<p>((j + 2) * k)));
                b = b + Sideways(d[j + 1]) * T(sine<p>((j + 2) * k));
            });
            if constexpr (Order::firstComesLast) a = a + x0;
            store(k, a + b), store(p - k, a - b);
        });
    }
}

// For n = a·b: the b of the first stage, and whether a and b have a common factor, so that twiddles are needed.
struct Division { int b; bool turns; };
constexpr Division divisionOf(int n) {
    if (n == 9 || n == 27) return {n / 3, true};
    if (n == 25) return {5, true};
    if (n == 32) return {8, true};
    if (n == 15) return {5, false};
    for (int p : {9, 3, 5, 7, 11, 13})
        if (n % p == 0) return {p, false};
    return {n, false};
}
constexpr int inverseOf(int a, int n) {
    for (int i = 1; i < n; ++i)
        if (a * i % n == 1) return i;
    return 0;
}

template <int n, class Load, class Store, class Order = Fastest>
void butterfly(Load load, Store store, Order order = {}) {
    using P = decltype(load(0));
    constexpr Division division = divisionOf(n);
    constexpr int b = division.b, a = n / b;
    if constexpr (n == 2 || n == 4 || n == 8 || n == 16) {
        ::butterfly<n>(load, store);
    } else if constexpr (a == 1) {
        oddButterfly<n>(load, store, order);
    } else if constexpr (division.turns) {
        P rows[b][a];
        unrolled<a>([&](auto i) {
            dft::butterfly<b>([&](int j) { return load(a * j + i); }, [&](int k, P z) { rows[k][i] = z; }, order);
        });
        unrolled<b>([&](auto k) {
            P row[a];
            unrolled<a>([&](auto i) { row[i] = turned<i * k, n>(rows[k][i]); });
            if constexpr (Order::isMirrored && n == 9) row[2] = {conjugate(row[1].v)};
            dft::butterfly<a>([&](int j) { return row[j]; }, [&](int m, P z) { store(k + b * m, z); });
        });
    } else {
        P rows[b][a];
        unrolled<a>([&](auto i) {
            dft::butterfly<b>([&](int j) { return load((a * j + b * i) % n); },
                              [&](int k, P z) { rows[k][i] = order.between(z); }, order);
        });
        constexpr int ea = b * inverseOf(b % a, a), eb = a * inverseOf(a % b, b);  // Chinese remainders
        unrolled<b>([&](auto k) {
            dft::butterfly<a>([&](int j) { return rows[k][j]; }, [&](int m, P z) { store((ea * m + eb * k) % n, z); });
        });
    }
}

}  // namespace dft
