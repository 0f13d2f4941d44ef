// Scaled integer functions against their definition, judged in 128 bits: all pairs of 8-bit values and
// the edges of wider types, at scale factors of every kind.
//     expectScaled([](Wide a, Wide b) { return a + b; }, zolsAdd_16s_Sfs, zolsAdd_16s_ISfs);
// A definition for complex data takes and gives CplxOf<Wide>.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <climits>
#include <vector>

#include "support/fenced.h"
#include "zols.h"

using Wide = __int128;
// Has no operators, so a definition for complex data works on re and im itself.
template <class T> struct CplxOf { T re, im; };

// Widening comes before the definition's arithmetic, so -32768 * -32768 of 16-bit values is the
// exact 2^30 and the only loss is in scaledTo().
template <class T> auto widened(T x) {
    if constexpr (isComplex<T>) return CplxOf<Wide>{x.re, x.im};
    else return Wide(x);
}

// x * 2^-scaleFactor, rounded, saturated.
template <class D> D scaledTo(Wide x, int scaleFactor, RoundMode rnd = roundNearest) {
    constexpr Wide least = std::numeric_limits<D>::min(), most = std::numeric_limits<D>::max();
    // A negative factor shifts left in steps of at most 32 bits, clamping before and after each:
    // even 2^64 then grows only to 2^96, where one step of 64 would overflow 128 bits. The limit
    // of -64 comes before the minus sign because -INT_MIN doesn't exist. For int16_t, 3 at factor
    // -14 becomes 49152, is held at 32768 and ends as 32767.
    for (int up = -std::max(scaleFactor, -64); up > 0; up -= 32)
        x = std::clamp(std::clamp(x, least, most + 1) * (Wide(1) << std::min(up, 32)), least, most + 1);
    // Leaves before the unit is formed, as 2^127 doesn't fit a signed 128-bit number.
    if (scaleFactor > 126) return 0;
    if (scaleFactor > 0) {
        // The shift rounds down for negative numbers too, so the rest is never negative and
        // rounding can only add 0 or 1. With x = -5 and factor 1, the quotient is -3 and twiceRest
        // equals the unit, 2: a tie.
        Wide quotient = x >> scaleFactor, unit = Wide(1) << scaleFactor, twiceRest = (x - quotient * unit) * 2;
        // For roundFin a tie goes away from zero, where a negative quotient already is: -5 / 2
        // stays -3. Otherwise an odd quotient moves up to the even one, here -2.
        bool tieUp = rnd == roundFin ? x > 0 : quotient % 2 != 0;
        x = quotient + (rnd == roundZero ? x < 0 && twiceRest != 0 : twiceRest > unit || (twiceRest == unit && tieUp));
    }
    return D(std::clamp(x, least, most));
}
// Each part is rounded and saturated by itself; one that saturates leaves the other as it is.
template <class D> requires isComplex<D> D scaledTo(CplxOf<Wide> x, int scaleFactor, RoundMode rnd = roundNearest) {
    return {scaledTo<Part<D>>(x.re, scaleFactor, rnd), scaledTo<Part<D>>(x.im, scaleFactor, rnd)};
}

// The same for elements as the functions take them: what sweep() compares with.
template <class Definition> auto scaledBy(int scaleFactor, Definition definition) {
    // The result type is that of the second operand, so this suits functions whose destination has
    // the type of b or of the constant. Rounding is to nearest.
    return [=]<class A, class B>(A a, B b) { return scaledTo<B>(definition(widened(a), widened(b)), scaleFactor); };
}

namespace scaledTests {

// Clusters lie around the widths of elements and registers' lanes, where a shift count may need
// another path; INT_MAX and INT_MIN are there because negating or adding to them can overflow.
inline constexpr int factors[] = {
    0, 1, 2, 3, 7, 8, 9, 10, 14, 15, 16, 17, 18, 24, 30, 31, 32, 33, 34, 61, 62, 63, 64, 65, 66, 126, INT_MAX,
    -1, -2, -7, -8, -9, -14, -15, -16, -17, -30, -31, -32, -33, -61, -62, -63, -64, INT_MIN,
};

// Values may occur twice. Since pairs() combines two of these lists, their lengths multiply: 256
// values of one byte make 65536 pairs, 48 complex ones 2304.
template <class T> std::vector<T> edges() {
    std::vector<T> values;
    if constexpr (isComplex<T>) {
        using P = Part<T>;
        constexpr P least = std::numeric_limits<P>::min(), most = std::numeric_limits<P>::max();
        for (P re : {least, P(least + 1), P(-3), P(0), P(1), P(6), P(most / 2 + 1), most})
            for (P im : {least, P(-1), P(0), P(5), P(most - 1), most}) values.push_back({re, im});
    } else if constexpr (sizeof(T) == 1) {
        for (int x = 0; x < 256; ++x) values.push_back(T(x));
    } else {
        // Computed in Wide and then cut to T, so the bit just past the type is allowed: for
        // int16_t, bit 15 gives -32768 and 32767, and bit 16 wraps to 0, 1 and -1.
        for (int bit = 0; bit <= int(sizeof(T)) * CHAR_BIT; ++bit)  // around every power of two, and their negatives
            for (int near : {-1, 0, 1})
                for (int sign : {-1, 1}) values.push_back(T(sign * ((Wide(1) << bit) + near)));
        for (T x : {T(12345), T(0x5555555555555555), T(0x9E3779B97F4A7C15)}) values.push_back(x);
    }
    return values;
}

// Runs call(out, scaleFactor) and compares with the definition for a[i], b[i].
template <RoundMode rnd, class A, class B, class D, class Definition, class Call>
void compare(const std::vector<A>& a, const std::vector<B>& b, const std::vector<D>& before, Definition definition,
             Call call) {
    std::vector<D> out;
    for (int s : factors) {
        // Filled anew for each factor, because an in-place call has overwritten its operand.
        out = before;
        // Saturation isn't reported: the result must be zolOk even where values are clamped.
        ASSERT_EQ(call(out.data(), s), zolOk);
        for (size_t i = 0; i < out.size(); ++i) {
            D want = scaledTo<D>(definition(widened(a[i]), widened(b[i])), s, rnd);
            auto shown = [](auto x) { return testing::PrintToString(x); };
            ASSERT_TRUE(sameBits(out[i], want)) << shown(a[i]) << " and " << shown(b[i]) << ", scale factor " << s
                                                << ": got " << shown(out[i]) << ", want " << shown(want);
        }
    }
}

// Two parallel vectors of equal length, with the second value changing fastest, so neighbouring
// elements differ in b.
template <class A, class B> std::pair<std::vector<A>, std::vector<B>> pairs() {
    std::pair<std::vector<A>, std::vector<B>> both;
    for (A a : edges<A>())
        for (B b : edges<B>()) both.first.push_back(a), both.second.push_back(b);
    return both;
}

template <RoundMode rnd, class A, class B, class D, class Definition>
void expect(ZolResult (*function)(const A*, const B*, D*, int, int), Definition definition) {
    // The four overloads are told apart by the function's signature alone. Here the destination is
    // separate and begins as zeros.
    auto [a, b] = pairs<A, B>();
    compare<rnd>(a, b, std::vector<D>(a.size()), definition,
            [&, &a = a, &b = b](D* out, int s) { return function(a.data(), b.data(), out, int(a.size()), s); });
}
template <RoundMode rnd, class A, class D, class Definition>
void expect(ZolResult (*function)(const A*, D*, int, int), Definition definition) {
    // The destination is the second source as well, so b serves both as operand and as its
    // contents before the call.
    auto [a, b] = pairs<A, D>();
    compare<rnd>(a, b, b, definition, [&, &a = a](D* out, int s) { return function(a.data(), out, int(a.size()), s); });
}
// With a constant, which the definition gets second.
template <RoundMode rnd, class T, class Definition>
void expect(ZolResult (*function)(const T*, T, T*, int, int), Definition definition) {
    // One run over all edges for each constant, which is repeated in a vector so that compare()
    // can treat it as b.
    auto src = edges<T>();
    for (T val : src)
        compare<rnd>(src, std::vector<T>(src.size(), val), std::vector<T>(src.size()), definition,
                [&](T* out, int s) { return function(src.data(), val, out, int(src.size()), s); });
}
template <RoundMode rnd, class T, class Definition>
void expect(ZolResult (*function)(T, T*, int, int), Definition definition) {
    // The vector is source and destination here, and is still the definition's first operand; the
    // constant comes second.
    auto src = edges<T>();
    for (T val : src)
        compare<rnd>(src, std::vector<T>(src.size(), val), src, definition,
                [&](T* out, int s) { return function(val, out, int(src.size()), s); });
}

}  // namespace scaledTests

template <RoundMode rnd = roundNearest, class Definition, class... Functions>
void expectScaled(Definition definition, Functions... functions) {
    int which = 0;
    // The comma fold runs from left to right, so the number in the trace is the function's place
    // among the arguments.
    auto expectOne = [&](auto function) {
        SCOPED_TRACE(testing::Message() << "function " << ++which << " of the line");
        scaledTests::expect<rnd>(function, definition);
    };
    (expectOne(functions), ...);
}
