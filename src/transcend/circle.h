// The circle in 512 rows: sines and cosines at multiples of pi/256 to more than the precision of
// a double, and the way from any angle to its nearest row.
#pragma once

#include <bit>
#include <cstdint>
#include <cstring>
#include <iterator>

#include "core/vec.h"
#include "transcend/float128.h"

namespace circle {

// 1/(2 pi), times 2^1216, from its last 64 bits to its first ones: enough to tell where in its turn
// any double lies.
//     python3 -c 'from mpmath import *; mp.prec = 1300; print(hex(int(2**1216 / (2 * pi))))'
inline constexpr uint64_t turnsPerRadian[] = {
    0x1580cc11bf1edaea, 0x9afed7ec47e35742, 0xcf41ce7de294a4ba, 0x5d49eeb1faf97c5e, 0xd3d18fd9a797fa8b,
    0xdb4d9fb3c9f2c26d, 0xfbcbc462d6829b47, 0xc7fe25fff7816603, 0x272117e2ef7e4a0e, 0x4e64758e60d4ce7d,
    0x3a671c09ad17df90, 0xba208d7d4baed121, 0x3f877ac72c4a69cf, 0x01924bba82746487, 0x6dc91b8e909374b8,
    0x7f9458eaf7aef158, 0x36d8a5664f10e410, 0x7f09d5f47d4d3770, 0x28be60db9391054a, 0};

// Sine and cosine at one angle, as sums. The head of the cosine is a power of two (or zero), so
// that its product with anything is exact.
struct Row { double cosineRest, cosineHead, sine, sineRest; };

// sin(k pi/256), from the series for the first quarter of the circle.
constexpr Float128 sine(int k) {
    k &= 511;
    if (k > 256) return -sine(k - 256);
    if (k > 128) return sine(256 - k);
    Float128 digits = 0;
    for (int i = 16; i < 19; ++i) digits = (digits + turnsPerRadian[i]) / 0x1p64;
    Float128 x = k / (512 * digits), sum = 0;
    for (int n = 35; n > 1; n -= 2) sum = (1 - sum) * x * x / (n * (n - 1));
    return x * (1 - sum);
}

constexpr double firstBits(Float128 x, int bits) {
    return std::bit_cast<double>(std::bit_cast<uint64_t>(double(x)) >> (53 - bits) << (53 - bits));
}

alignas(64) inline constexpr auto rows = tabulate<512>([](int k) {
    Float128 sin = sine(k), cos = sine(k + 128);
    double head = firstBits(cos * 4 / 3, 1);
    return Row{double(cos - head), head, double(sin), firstBits(sin - double(sin), 24)};
});

// Two angles, each by the nearest row of the circle and the rest, which is a sum.
struct Angles {
    int64_t row[2];
    Vec<double> rest, tail;

    // Their sines, or those of the angles some rows further on.
    Vec<double> sines(int further = 0) const;
};
inline constexpr int quarterTurn = 128;

// For 0 <= a <= 65536.
inline Angles near(Vec<double> a) {
    using V = Vec<double>;
    constexpr double shifter = 0x1.8p52;  // leaves no room for a fraction
    V shifted = a * 81.48733086305042 + shifter, n = shifted - shifter;
    V less = a - n * 0.012271846302610356, second = n * 4.747734770549973e-13, rest = less - second;
    auto row = as<int64_t>(shifted);
    return {{row[0], row[1]}, rest, ((less - rest) - second) - n * 1.5798955068718364e-23};
}

// For any a >= 1. Infinities and NaNs get a place too.
inline Angles exact(Vec<double> a) {
    using V = Vec<double>;
    using U = Vec<uint64_t>;
    auto pair = [](uint64_t low, uint64_t high) { return U(_mm_set_epi64x(int64_t(high), int64_t(low))); };

    // a = m 2^e: the point of its product with 1/(2 pi) stands e bits further on, behind whole turns. Of
    // the fraction, 128 bits.
    auto turn = [&](size_t i) {
        uint64_t bits = std::bit_cast<uint64_t>(a[i]), e = (bits >> 52) + 64 - 1075, digits[3];
        std::memcpy(digits, reinterpret_cast<const char*>(std::end(turnsPerRadian) - 3) - e / 8, sizeof digits);
        unsigned __int128 m = ((bits & (~0ull >> 12)) | 1ull << 52) << e % 8;
        return (m * digits[2] << 64) + m * digits[1] + (m * digits[0] >> 64);
    };
    auto first = turn(0), second = turn(1);
    U head = pair(uint64_t(first >> 64), uint64_t(second >> 64)), tail = pair(uint64_t(first), uint64_t(second));

    // As three doubles of 52, 52 and 24 bits, the first less the nearest row.
    auto fraction = [](U bits, double unit) { return as<double>(bits | U(std::bit_cast<uint64_t>(unit))); };
    V x = fraction(head >> 12, 1), shifted = x + 0x1.8p43;
    x = x - (shifted - 0x1.8p43);
    V y = fraction(((head & U(0xFFF)) << 40) | (tail >> 24), 0x1p-52) - 0x1p-52;
    V z = fraction((tail & U(0xFFFFFF)) << 28, 0x1p-104) - 0x1p-104;
    V sum = x + y, less = z + (y + (x - sum));

    // Times 2 pi. The product of the heads is exact.
    constexpr double twoPi = 6.283185307179586, twoPiHead = 6.283185303211212, twoPiTail = 3.968374318722162e-09;
    V sumHead = as<double>(as<uint64_t>(sum) & U(~0ull << 27)), sumTail = sum - sumHead, product = sumHead * twoPiHead;
    V small = (sumTail * twoPiHead + sumHead * twoPiTail) + (less * twoPi + sumTail * twoPiTail);
    V rest = small + product;
    auto row = as<int64_t>(shifted);
    return {{row[0], row[1]}, rest, small + (product - rest)};
}

inline Vec<double> Angles::sines(int further) const {
    using V = Vec<double>;
    auto load = [](const double* p) { return V(_mm_load_pd(p)); };
    const Row &a = rows[size_t(row[0] + further) % 512], &b = rows[size_t(row[1] + further) % 512];
    V cosineA = load(&a.cosineRest), cosineB = load(&b.cosineRest), sineA = load(&a.sine), sineB = load(&b.sine);
    V cosineRest = evens(cosineA, cosineB), cosineHead = odds(cosineA, cosineB);
    V sine = evens(sineA, sineB), sineRest = odds(sineA, sineB);

    // sin row + rest cos row, and what the two sums lose
    V byHead = cosineHead * rest, byRest = cosineRest * rest;
    V first = sine + byHead, sum = first + byRest;
    V lost = (byHead + (sine - first)) + (byRest + (first - sum));
    // sin rest - rest and cos rest - 1
    V square = rest * rest, cosine = cosineHead + cosineRest;
    V sineLess = ((square * 0.008333322932609515 + -0.1666666666665455) * square) * rest;
    V cosineLess = square * ((square * -0.0013888875887985619 + 0.041666666666651524) * square + -0.5);
    V small = (lost + sineLess * cosine) + cosineLess * sine;
    return sum + (small + (sineRest + tail * (cosine - sine * rest)));
}

}  // namespace circle
