// Arithmetic for tables, done by the compiler: a number as the sum of two quadruples, some 220
// bits. Heads and tails of doubles need more than the 113 bits of one.
#pragma once

#include <bit>
#include <cstdint>
#include <type_traits>

using Quad = __float128;

struct Wide {
    Quad hi, lo = 0;  // hi is the sum of both, rounded

    constexpr Wide(Quad hi, Quad lo = 0) : hi(hi), lo(lo) {}

    static constexpr Wide sum(Quad a, Quad b) {
        Quad s = a + b, fromB = s - a;
        return {s, (a - (s - fromB)) + (b - fromB)};
    }
    static constexpr Wide product(Quad a, Quad b) {
        auto head = [](Quad x) { Quad t = x * Quad((uint64_t(1) << 57) + 1); return t - (t - x); };
        Quad p = a * b, ah = head(a), al = a - ah, bh = head(b), bl = b - bh;
        return {p, ((ah * bh - p) + ah * bl + al * bh) + al * bl};
    }

    friend constexpr Wide operator+(Wide a, Wide b) {
        Wide s = sum(a.hi, b.hi);
        return sum(s.hi, s.lo + (a.lo + b.lo));
    }
    friend constexpr Wide operator-(Wide a) { return {-a.hi, -a.lo}; }
    friend constexpr Wide operator-(Wide a, Wide b) { return a + -b; }
    friend constexpr Wide operator*(Wide a, Wide b) {
        Wide p = product(a.hi, b.hi);
        return sum(p.hi, p.lo + (a.hi * b.lo + a.lo * b.hi));
    }
    friend constexpr Wide operator/(Wide a, Wide b) {
        Quad q = a.hi / b.hi;
        return sum(q, (a - Wide(q) * b).hi / b.hi);
    }
};

constexpr Wide power(Wide x, int n) {
    Wide p = 1;
    for (; n > 0; --n) p = p * x;
    return p;
}

// The n-th root of x, for x from 1/8 to 8.
constexpr Wide root(Wide x, int n) {
    Quad y = 1;
    for (int step = 0; step < 12; ++step) {
        Quad p = 1;
        for (int i = 1; i < n; ++i) p *= y;
        y -= (y - x.hi / p) / n;
    }
    Wide p = power(y, n - 1);
    return Wide(y) - (p * y - x) / (p * n);
}

// The natural logarithm of x, for x from 1/2 to 2, to the precision of a quadruple.
constexpr Quad ln(Quad x) {
    Quad z = (x - 1) / (x + 1), z2 = z * z, sum = 0;
    for (int k = 71; k > 0; k -= 2) sum = sum * z2 + Quad(1) / k;
    return 2 * z * sum;
}

// As T, to nearest or towards zero.
template <class T> constexpr T nearest(Wide x) { return T(x.hi); }
template <class T> constexpr T truncated(Wide x) {
    using Bits = std::conditional_t<sizeof(T) == 4, uint32_t, uint64_t>;
    T t = T(x.hi);
    Wide over = Wide(t) - x;
    bool away = over.hi != 0 && (over.hi > 0) == (t > 0);
    return away ? std::bit_cast<T>(Bits(std::bit_cast<Bits>(t) - 1)) : t;
}

// A number in two parts, each a T.
template <class T> struct Split { T head, tail; };
