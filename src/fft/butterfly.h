// Butterflies: transforms of 2, 4, 8 or 16 points, in every lane of Points<T> at once (or of single Points, or of
// Joined ones). They fetch their inputs with load(j) and give their results to store(k, z), both in the order that
// keeps register pressure lowest:
//     butterfly<8>([&](int j) { return source[j]; }, [&](int k, auto z) { result[k] = z; });
// computes result[k] = sum of source[j] exp(-2πi jk/8). Mark the function around it FLATTEN.
#pragma once

#include <numbers>

#include "core/flatten.h"
#include "fft/points.h"

// Calls body(0) to body(count - 1) with compile-time numbers.
template <int count, class Body> void unrolled(Body body) {
    [&]<int... i>(std::integer_sequence<int, i...>) {
        (body(std::integral_constant<int, i>()), ...);
    }(std::make_integer_sequence<int, count>());
}

template <class T> inline constexpr T sqrtHalf = T(std::numbers::sqrt2_v<long double> / 2);

// The cosine (first = 0) or sine (first = 1) of |x| <= pi/4 by its series, as not every compiler has constexpr ones.
constexpr long double seriesFrom(int first, long double x) {
    long double sum = 1;
    for (int i = first + 22; i > first; i -= 2) sum = 1 - sum * x * x / (i * (i - 1));
    return first ? sum * x : sum;
}
// cos(2πk/n), exactly 0 where it should be.
constexpr long double cosineOf(int k, int n) {
    constexpr long double turn = 2 * std::numbers::pi_v<long double>;
    k = (k < 0 ? -k : k) % n;
    if (2 * k > n) k = n - k;
    if (4 * k > n) return -cosineOf(n - 2 * k, 2 * n);
    return 8 * k > n ? seriesFrom(1, turn * (n - 4 * k) / (4 * n)) : seriesFrom(0, turn * k / n);
}
constexpr long double sineOf(int k, int n) { return cosineOf(4 * k - n, 4 * n); }
// z exp(-2πi k/n) for compile-time k and n, as a full product.
template <int k, int n, class P> P rotated(P z) {
    if constexpr (k == 0) return z;
    constexpr typename P::Real cosine(cosineOf(k, n)), sine(sineOf(k, n));
    return rotated(z, cosine, sine);
}
// The same with fewer operations where the angle allows.
template <int k, int n, class P> P turned(P z) {
    constexpr auto half = sqrtHalf<typename P::Real>;
    if constexpr (k == 0) return z;
    else if constexpr (8 * k == n) return minusI(z, z) * half;
    else if constexpr (4 * k == n) return timesMinusI(z);
    else if constexpr (8 * k == 3 * n) return plusI(z, z) * -half;
    else return rotated<k, n>(z);
}

// Four points, with an operation on the sums and differences between the two stages.
template <class Load, class Store, class Between> void butterfly4(Load load, Store store, Between between) {
    auto x0 = load(0), x2 = load(2), a = between(x0 + x2), b = between(x0 - x2);
    auto x1 = load(1), x3 = load(3), c = between(x1 + x3), d = between(x1 - x3);
    store(0, a + c), store(1, minusI(b, d)), store(2, a - c), store(3, plusI(b, d));
}

template <int radix, class Load, class Store> void butterfly(Load load, Store store) {
    using P = decltype(load(0));
    if constexpr (radix == 2) {
        P a = load(0), b = load(1);
        store(0, a + b), store(1, a - b);
    } else if constexpr (radix == 4) {
        butterfly4(load, store, [](P z) { return z; });
    } else if constexpr (radix == 8) {
        P even[4], odd[4];
        butterfly<4>([&](int j) { return load(2 * j); }, [&](int k, P z) { even[k] = z; });
        butterfly<4>([&](int j) { return load(2 * j + 1); }, [&](int k, P z) { odd[k] = z; });
        store(0, even[0] + odd[0]), store(4, even[0] - odd[0]);
        P p = turned<1, 8>(odd[1]), q = turned<3, 8>(odd[3]);
        store(1, even[1] + p), store(5, even[1] - p);
        store(2, minusI(even[2], odd[2])), store(6, plusI(even[2], odd[2]));
        store(3, even[3] + q), store(7, even[3] - q);
    } else {
        static_assert(radix == 16);
        P rows[4][4];
        unrolled<4>([&](auto j) {
            butterfly<4>([&](int i) { return load(j + 4 * i); }, [&](int k, P z) { rows[k][j] = z; });
        });
        unrolled<4>([&](auto k) {
            P* row = rows[k];
            P turns[4] = {row[0], turned<k, 16>(row[1]), turned<2 * k, 16>(row[2]), turned<3 * k, 16>(row[3])};
            butterfly<4>([&](int j) { return turns[j]; }, [&](int m, P z) { store(k + 4 * m, z); });
        });
    }
}
