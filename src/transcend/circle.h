// The circle in 512 rows: sines and cosines at multiples of pi/256 to more than the precision of
// a double, and the way from any angle to its nearest row.
#pragma once

#include <array>
#include <bit>
#include <cstdint>

#include "core/vec.h"

namespace circle {

// The first 1216 bits of 1/(2 pi) behind 64 zeros, which decide where in its turn any double lies.
//     python3 -c 'from mpmath import *; mp.prec = 1300; print(hex(int(2**1216 / (2 * pi))))'
inline constexpr uint64_t turnsPerRadian[] = {
    0,
    0x28be60db9391054a, 0x7f09d5f47d4d3770, 0x36d8a5664f10e410, 0x7f9458eaf7aef158, 0x6dc91b8e909374b8,
    0x01924bba82746487, 0x3f877ac72c4a69cf, 0xba208d7d4baed121, 0x3a671c09ad17df90, 0x4e64758e60d4ce7d,
    0x272117e2ef7e4a0e, 0xc7fe25fff7816603, 0xfbcbc462d6829b47, 0xdb4d9fb3c9f2c26d, 0xd3d18fd9a797fa8b,
    0x5d49eeb1faf97c5e, 0xcf41ce7de294a4ba, 0x9afed7ec47e35742, 0x1580cc11bf1edaea};

// Sine and cosine at one angle, as sums. The head of the cosine is a power of two (or zero), so
// that its product with anything is exact.
struct Row { double cosineRest, cosineHead, sine, sineRest; };

namespace table {

using Quad = __float128;

// sin(k pi/256), from the series for the first quarter of the circle.
constexpr Quad sine(int k) {
    k &= 511;
    if (k > 256) return -sine(k - 256);
    if (k > 128) return sine(256 - k);
    Quad digits = 0;
    for (int i = 3; i > 0; --i) digits = (digits + turnsPerRadian[i]) / 0x1p64;
    Quad x = k / (512 * digits), sum = 0;
    for (int n = 35; n > 1; n -= 2) sum = (1 - sum) * x * x / (n * (n - 1));
    return x * (1 - sum);
}

constexpr double firstBits(Quad x, int bits) {
    return std::bit_cast<double>(std::bit_cast<uint64_t>(double(x)) >> (53 - bits) << (53 - bits));
}

constexpr std::array<Row, 512> rows() {
    std::array<Row, 512> all = {};
    for (int k = 0; k < 512; ++k) {
        Quad sin = sine(k), cos = sine(k + 128);
        double head = firstBits(cos * 4 / 3, 1);
        all[size_t(k)] = {double(cos - head), head, double(sin), firstBits(sin - double(sin), 24)};
    }
    return all;
}

}  // namespace table

alignas(64) inline constexpr std::array<Row, 512> rows = table::rows();

// Where an angle lies: how far from a row of the circle, as a sum.
struct Place {
    int row;
    double rest, tail;
};

// For any finite a >= 0, with both parts right. Slow.
inline Place place(double a) {
    using Wide = unsigned __int128;
    // a = m 2^e, so that its place in the turn begins e bits behind the point of m/(2 pi).
    uint64_t bits = std::bit_cast<uint64_t>(a), m = (bits & (~0ull >> 12)) | 1ull << 52;
    unsigned from = unsigned(bits >> 52) + 64 - 1075, shift = from % 64;
    const uint64_t* digits = turnsPerRadian + from / 64;
    auto word = [&](int i) { return digits[i] << shift | digits[i + 1] >> 1 >> (63 - shift); };
    Wide turn = (Wide(m * word(0)) << 64) + Wide(m) * word(1) + (Wide(m) * word(2) >> 64);  // times 2^-128

    constexpr Wide halfRow = Wide(1) << 118;
    turn += halfRow;
    __int128 rest = __int128(turn & (2 * halfRow - 1)) - __int128(halfRow);

    // Times 2 pi. The product of the heads is exact.
    constexpr double twoPi = 0x1.921fb54442d18p-126, head = 0x1.921fb54p-126, tail = 0x1.10b4611a62633p-156;
    double high = double(rest), low = double(rest - __int128(high));
    double highHead = std::bit_cast<double>(std::bit_cast<uint64_t>(high) & ~0ull << 27), highTail = high - highHead;
    double product = head * highHead;
    double small = (head * highTail + highHead * tail) + (low * twoPi + highTail * tail);
    double sum = small + product;
    return {int(turn >> 119), sum, small + (product - sum)};
}

// The row of each lane.
struct Rows {
    Vec<double> cosineRest, cosineHead, sine, sineRest;
    Rows(int64_t low, int64_t high) {
        using V = Vec<double>;
        auto load = [](const double* p) { return V(_mm_load_pd(p)); };
        const Row &a = rows[size_t(low) % 512], &b = rows[size_t(high) % 512];
        V cosineA = load(&a.cosineRest), cosineB = load(&b.cosineRest), sineA = load(&a.sine), sineB = load(&b.sine);
        cosineRest = evens(cosineA, cosineB), cosineHead = odds(cosineA, cosineB);
        sine = evens(sineA, sineB), sineRest = odds(sineA, sineB);
    }
};

// The sine at rest + tail from the angle of a row, |rest| <= pi/512.
inline Vec<double> sine(Rows at, Vec<double> rest, Vec<double> tail) {
    using V = Vec<double>;
    // sin row + rest cos row, and what the two sums lose
    V byHead = at.cosineHead * rest, byRest = at.cosineRest * rest;
    V first = at.sine + byHead, sum = first + byRest;
    V lost = (byHead + (at.sine - first)) + (byRest + (first - sum));
    V square = rest * rest, cosine = at.cosineHead + at.cosineRest;
    // sin rest - rest and cos rest - 1
    V sineLess = ((square * 0.008333322932609515 + -0.1666666666665455) * square) * rest;
    V cosineLess = square * ((square * -0.0013888875887985619 + 0.041666666666651524) * square + -0.5);
    V small = (lost + sineLess * cosine) + cosineLess * at.sine;
    return sum + (small + (at.sineRest + tail * (cosine - at.sine * rest)));
}

}  // namespace circle
