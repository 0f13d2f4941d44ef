// Functions of 113 bits for the tables that the compiler computes. Never used at run time.
//     constexpr auto powers = tabulate<64>([](int j) { return Pair<double>(exp(ln2 * j / 64)); });
#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <type_traits>

using Float128 = __float128;

// For x from -1 to 1,
constexpr Float128 exp(Float128 x) {
    Float128 sum = 1;
    for (int n = 30; n > 0; --n) sum = sum * x / n + 1;
    return sum;
}
// and x from 1/2 to 2.
constexpr Float128 log(Float128 x) {
    Float128 z = (x - 1) / (x + 1), sum = 0;
    for (int n = 71; n > 0; n -= 2) sum = sum * (z * z) + 1.0Q / n;
    return 2 * z * sum;
}
inline constexpr Float128 ln2 = log(Float128(2));

constexpr Float128 power(Float128 x, int n) {
    Float128 p = 1;
    for (; n > 0; --n) p = p * x;
    return p;
}

// The n-th root: Newton's steps come down to it until rounding ends them.
constexpr Float128 root(Float128 x, int n) {
    Float128 y = x > 1 ? x : 1;
    for (;;) {
        Float128 next = y - (y - x / power(y, n - 1)) / n;
        if (!(next < y)) return y;
        y = next;
    }
}

// x is halved as an angle until a short series does.
constexpr Float128 atan(Float128 x) {
    constexpr int halvings = 4;
    for (int i = 0; i < halvings; ++i) x = x / (root(x * x + 1, 2) + 1);
    Float128 square = x * x, sum = 0;
    for (int n = 61; n > 0; n -= 2) sum = Float128(1) / n - sum * square;
    return sum * x * (1 << halvings);
}

// The nearest T towards zero.
template <class T> constexpr T truncated(Float128 x) {
    using Bits = std::conditional_t<sizeof(T) == 4, int32_t, int64_t>;
    T t = T(x), inwards = std::bit_cast<T>(Bits(std::bit_cast<Bits>(t) - 1));
    Float128 over = Float128(t) - x;
    return over != 0 && (over > 0) == (t > 0) ? inwards : t;
}

// A number as two of type T: the nearest, and the nearest to the rest.
template <class T> struct Pair {
    T hi, lo;
    constexpr Pair() = default;
    constexpr Pair(T hi, T lo) : hi(hi), lo(lo) {}
    explicit constexpr Pair(Float128 x) : hi(T(x)), lo(T(x - hi)) {}
};

template <size_t n, class F> constexpr auto tabulate(F f) {
    std::array<decltype(f(0)), n> table{};
    for (size_t i = 0; i < n; ++i) table[i] = f(int(i));
    return table;
}
