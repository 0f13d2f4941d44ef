// Arithmetic of some 220 bits for the tables that the compiler computes: enough for a pair of
// doubles that add up to 106 correct bits. Never used at run time.
//     constexpr auto roots = tabulate<64>([](int j) { return Pair<double>(exp(ln2 * j / 64)); });
#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <type_traits>

// A number as the sum of two, the second below half a unit in the last place of the first.
struct Wide {
    __float128 hi, lo;

    constexpr Wide(__float128 hi = 0, __float128 lo = 0) : hi(hi), lo(lo) {}

    // a + b and a * b together with what their rounding loses.
    static constexpr Wide sum(__float128 a, __float128 b) {
        __float128 s = a + b, bAdded = s - a;
        return {s, (a - (s - bAdded)) + (b - bAdded)};
    }
    static constexpr Wide product(__float128 a, __float128 b) {
        auto upperHalf = [](__float128 x) { return x * 0x1p57Q + x - x * 0x1p57Q; };
        __float128 p = a * b, a1 = upperHalf(a), a2 = a - a1, b1 = upperHalf(b), b2 = b - b1;
        return {p, ((a1 * b1 - p) + a1 * b2 + a2 * b1) + a2 * b2};
    }

    friend constexpr Wide operator+(Wide a, Wide b) {
        Wide high = sum(a.hi, b.hi), low = sum(a.lo, b.lo);
        high = sum(high.hi, high.lo + low.hi);
        return sum(high.hi, high.lo + low.lo);
    }
    friend constexpr Wide operator*(Wide a, Wide b) {
        Wide p = product(a.hi, b.hi);
        return sum(p.hi, p.lo + (a.hi * b.lo + a.lo * b.hi));
    }
    friend constexpr Wide operator-(Wide a) { return {-a.hi, -a.lo}; }
    friend constexpr Wide operator-(Wide a, Wide b) { return a + -b; }
    friend constexpr Wide operator/(Wide a, Wide b) {
        __float128 first = a.hi / b.hi;
        Wide rest = a - b * first;
        __float128 second = rest.hi / b.hi;
        rest = rest - b * second;
        return Wide(first) + second + rest.hi / b.hi;
    }
};

constexpr Wide exp(Wide x) {
    constexpr int halvings = 8;
    Wide part = x * (1.0Q / (1 << halvings)), result = 1;
    for (int n = 24; n > 0; --n) result = result * part / n + 1;
    for (int i = 0; i < halvings; ++i) result = result * result;
    return result;
}

// Steps of third order, for x from 1/8 to 8.
constexpr Wide log(Wide x) {
    Wide y = 0;
    for (int i = 0; i < 6; ++i) {
        Wide e = exp(y);
        y = y + (x - e) / (x + e) * 2;
    }
    return y;
}

inline constexpr Wide ln2 = log(Wide(2));

// To 113 bits and much faster, for long tables: x from -1 to 1,
constexpr __float128 exp(__float128 x) {
    __float128 sum = 1;
    for (int n = 30; n > 0; --n) sum = sum * x / n + 1;
    return sum;
}
// and x from 1/2 to 2.
constexpr __float128 log(__float128 x) {
    __float128 z = (x - 1) / (x + 1), sum = 0;
    for (int n = 71; n > 0; n -= 2) sum = sum * (z * z) + 1.0Q / n;
    return 2 * z * sum;
}

constexpr Wide power(Wide x, int n) {
    Wide p = 1;
    for (; n > 0; --n) p = p * x;
    return p;
}

// The n-th root by Newton's steps, the last two in full precision.
constexpr Wide root(Wide x, int n) {
    long double start = x.hi > 1 ? x.hi : 1;
    for (int i = 0; i < 64; ++i) {
        long double p = 1;
        for (int j = 1; j < n; ++j) p *= start;
        start -= (p * start - (long double)(x.hi)) / (p * n);
    }
    Wide y = start;
    for (int i = 0; i < 2; ++i) {
        Wide p = power(y, n - 1);
        y = y - (p * y - x) / (p * n);
    }
    return y;
}

// x is halved as an angle until a short series does.
constexpr Wide atan(Wide x) {
    constexpr int halvings = 4;
    for (int i = 0; i < halvings; ++i) x = x / (root(x * x + 1, 2) + 1);
    Wide square = x * x, sum = 0;
    for (int n = 61; n > 0; n -= 2) sum = Wide(1) / n - sum * square;
    return sum * x * (1 << halvings);
}

// The nearest T, and the nearest one towards zero.
template <class T> constexpr T nearest(Wide x) { return T(x.hi); }
template <class T> constexpr T truncated(Wide x) {
    using Bits = std::conditional_t<sizeof(T) == 4, int32_t, int64_t>;
    T t = T(x.hi), inwards = std::bit_cast<T>(Bits(std::bit_cast<Bits>(t) - 1));
    Wide over = Wide(t) - x;
    return over.hi != 0 && (over.hi > 0) == (t > 0) ? inwards : t;
}

// A number as two of type T: the nearest, and the nearest to the rest.
template <class T> struct Pair {
    T hi, lo;
    constexpr Pair() = default;
    explicit constexpr Pair(Wide x) : Pair(nearest<T>(x), x) {}
    constexpr Pair(T hi, Wide x) : hi(hi), lo(nearest<T>(x - hi)) {}
};

template <size_t n, class F> constexpr auto tabulate(F f) {
    std::array<decltype(f(0)), n> table{};
    for (size_t i = 0; i < n; ++i) table[i] = f(int(i));
    return table;
}
