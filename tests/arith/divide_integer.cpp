/*
 * Tests scaled integer division with saturation, for vectors and constants, real and complex. The
 * function quotient computes the reference in 64-bit integers with a chosen rounding; forms that
 * are expected to round more than once get references in float or double instead. Bytes are tried
 * in every pair, 16-bit dividends in full over selected divisors, and other forms through sweep.
 * The tests near the end change the processor's control register, so they save it first and
 * restore it last.
 */
#include <xmmintrin.h>

#include <climits>
#include <cmath>
#include <numeric>
#include <vector>

#include "support/sweep.h"

namespace {

// The exact quotient n 2^-s / d, rounded once and saturated; over 0, the end of the range that n points to.
template <class T> Warned<T> quotient(int64_t n, int64_t d, int s, RoundMode mode = roundNearest) {
    using Limits = std::numeric_limits<T>;
    // The scale factor plays no part over 0: 5 gives the maximum, -5 the minimum and 0 gives 0.
    // For an unsigned T the minimum is 0 as well.
    if (d == 0) return {n > 0 ? Limits::max() : n < 0 ? Limits::min() : T(0), zolWarnZeroDivisor};
    s = std::clamp(s, -32, 32);  // no result changes beyond, and nothing overflows
    // Works on magnitudes; a negative s enlarges the dividend and a positive one the divisor. Both
    // must be at most 2^31 in size, so that a shift by 32 stays within 64 bits.
    uint64_t num = uint64_t(std::abs(n)) << std::max(-s, 0), den = uint64_t(std::abs(d)) << std::max(s, 0);
    // Twice the remainder is compared with the divisor, which spares fractions.
    uint64_t q = num / den, rest = 2 * (num % den);
    // A half goes to the even neighbour: 3 / 2 has q = 1 and rest = 2, equal to den, and becomes
    // 2; 5 / 2 has q = 2 and stays 2.
    if (mode == roundNearest) q += rest > den || (rest == den && q % 2);
    // A half goes away from zero, since the sign is applied later: 5 / 2 gives 3 and -5 / 2 gives
    // -3. With roundZero neither line applies and the fraction is dropped.
    if (mode == roundFin) q += rest >= den;
    // q can reach 2^63, which int64_t can't hold. 2^40 is still beyond a 32-bit range, so the
    // clamp below saturates as before.
    int64_t size = int64_t(std::min(q, uint64_t(1) << 40));
    return {T(std::clamp<int64_t>((n < 0) != (d < 0) ? -size : size, Limits::min(), Limits::max())), zolOk};
}

TEST(DivideInteger, EveryPairOfBytesAtEveryScale) {
    std::vector<uint8_t> n(256), d(256), out(256);
    std::iota(n.begin(), n.end(), uint8_t(0));
    // The scales reach past both ends: at 10 even 255 / 1 becomes 255 / 1024 and rounds to 0, and
    // at -18 even 1 / 255 becomes about 1028 and saturates.
    for (int s = -18; s <= 10; ++s)
        for (int divisor = 0; divisor < 256; ++divisor) {
            std::fill(d.begin(), d.end(), uint8_t(divisor));
            auto expect = [&](ZolResult result, RoundMode mode) {
                SCOPED_TRACE(testing::Message() << "/ " << divisor << " scale " << s << " mode " << mode);
                ASSERT_EQ(result, divisor ? zolOk : zolWarnZeroDivisor);
                for (int i = 0; i < 256; ++i) ASSERT_EQ(out[i], quotient<uint8_t>(i, divisor, s, mode).value) << i;
            };
            // The division runs as an argument, so out is already filled when the body of expect
            // reads it.
            expect(zolsDiv_8u_Sfs(d.data(), n.data(), out.data(), 256, s), roundNearest);
            for (RoundMode mode : {roundZero, roundNearest, roundFin})
                expect(zolsDiv_Round_8u_Sfs(d.data(), n.data(), out.data(), 256, mode, s), mode);
            // A zero constant is an error rather than a warning, so it is left out here.
            if (divisor) expect(zolsDivC_8u_Sfs(n.data(), uint8_t(divisor), out.data(), 256, s), roundNearest);
        }
}

// Every dividend over divisors of all sizes, at scales around every change of method.
template <class T, class Div, class DivRound> void everyDividend(Div divide, DivRound divideRounded) {
    // Either 0 or -32768. Starting there, the 65536 elements of n take each value of T once, and a
    // dividend i has the index i - lowest.
    constexpr int lowest = std::numeric_limits<T>::min();
    std::vector<T> n(65536), d(65536), out(65536);
    std::iota(n.begin(), n.end(), T(lowest));
    for (int s : {-32, -31, -17, -8, -5, -4, -1, 0, 1, 15, 16, 17})
        for (int divisor : {1, 2, 3, 14, 255, 4096, 21845, 32767, lowest + 65535, lowest ? lowest : 65534}) {
            std::fill(d.begin(), d.end(), T(divisor));
            auto expect = [&](RoundMode mode) {
                SCOPED_TRACE(testing::Message() << "/ " << divisor << " scale " << s << " mode " << mode);
                for (int i = lowest; i < lowest + 65536; ++i)
                    ASSERT_EQ(out[i - lowest], quotient<T>(i, divisor, s, mode).value) << i;
            };
            ASSERT_EQ(divide(d.data(), n.data(), out.data(), 65536, s), zolOk);
            expect(roundNearest);
            for (RoundMode mode : {roundZero, roundNearest, roundFin}) {
                ASSERT_EQ(divideRounded(d.data(), n.data(), out.data(), 65536, mode, s), zolOk);
                expect(mode);
            }
        }
}

TEST(DivideInteger, EveryDividendOf16Bits) {
    everyDividend<uint16_t>(zolsDiv_16u_Sfs, zolsDiv_Round_16u_Sfs);
    everyDividend<int16_t>(zolsDiv_16s_Sfs, zolsDiv_Round_16s_Sfs);
}

TEST(DivideInteger, EveryFormAtEveryLengthAndScale) {
    for (int s : {0, 1, 8, 40, INT_MAX, -3, -10, -40, INT_MIN}) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        // Arguments arrive with the divisor first, but quotient wants the dividend first.
        auto exact = [=]<class T>(T d, T n) { return quotient<T>(n, d, s); };
        sweep(zolsDiv_8u_Sfs, exact, s), sweep(zolsDiv_8u_ISfs, exact, s);
        sweep(zolsDiv_16u_Sfs, exact, s), sweep(zolsDiv_16u_ISfs, exact, s);
        sweep(zolsDiv_16s_Sfs, exact, s), sweep(zolsDiv_16s_ISfs, exact, s);
        // The operands differ in type here, so exact, which deduces one T from both, can't be
        // used.
        sweep(zolsDiv_32s16s_Sfs, [=](int16_t d, int32_t n) { return quotient<int16_t>(n, d, s); }, s);
        sweep(zolsDiv_Round_8u_ISfs, exact, roundNearest, s);
        sweep(zolsDiv_Round_16u_ISfs, exact, roundNearest, s);
        sweep(zolsDiv_Round_16s_ISfs, exact, roundNearest, s);
        // Just the value is returned, because the constants below aren't 0 and no warning can
        // arise.
        auto byConstant = [=]<class T>(T x, T val) { return quotient<T>(x, val, s).value; };
        sweep(zolsDivC_8u_Sfs, 14, byConstant, s), sweep(zolsDivC_8u_ISfs, 14, byConstant, s);
        sweep(zolsDivC_16u_Sfs, 14, byConstant, s), sweep(zolsDivC_16u_ISfs, 14, byConstant, s);

        // One rounded division in doubles; one rounded reciprocal in floats.
        auto bounded = std::clamp(s, -70, 70);
        auto inDoubles = [=](int32_t d, int32_t n) {
            if (d == 0) return quotient<int32_t>(n, 0, 0);
            // Scaling by a power of two is exact, so the division rounds once and nearbyint once
            // more. The clamp has to precede the cast, which is undefined for a double outside the
            // range of int32_t.
            double q = std::nearbyint(std::ldexp(double(n), -bounded) / d);
            return Warned<int32_t>{int32_t(std::clamp(q, -2147483648.0, 2147483647.0)), zolOk};
        };
        sweep(zolsDiv_32s_Sfs, inDoubles, s), sweep(zolsDiv_32s_ISfs, inDoubles, s);
        auto byReciprocal = [=](int16_t x, int16_t val) {
            // The scale goes into the reciprocal, which is rounded to a float before it meets x.
            // The result may thus differ from the exact quotient, which is why byConstant doesn't
            // serve here.
            float r = std::ldexp(1.0f, -bounded) / float(val);
            return int16_t(std::clamp(std::nearbyint(float(x) * r), -32768.0f, 32767.0f));
        };
        sweep(zolsDivC_16s_Sfs, 14, byReciprocal, s), sweep(zolsDivC_16s_ISfs, -3, byReciprocal, s);
    }
    // The constant is the dividend, so zeros among the elements are divisors and can cause a
    // warning.
    for (uint16_t val : {0, 1, 30000, 65535}) {
        sweep(zolsDivCRev_16u, val, [](uint16_t x, uint16_t val) { return quotient<uint16_t>(val, x, 0); });
        sweep(zolsDivCRev_16u_I, val, [](uint16_t x, uint16_t val) { return quotient<uint16_t>(val, x, 0); });
    }
}

TEST(DivideInteger, Complex) {
    for (int s : {0, 1, 15, 16, 33, INT_MAX, -3, -16, -17, -33, -46, INT_MIN}) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        auto part = [](double x) { return int16_t(std::clamp(std::nearbyint(x), -32768.0, 32767.0)); };
        auto definition = [=](Cplx16s d, Cplx16s n) -> Warned<Cplx16s> {
            double a = d.re, b = d.im, x = n.re, y = n.im, m = a * a + b * b;
            // The squared size m is at most 2^31 and exact in a double, as are the sums below, so
            // rounding starts with this reciprocal. For m = 0 it is infinite, but the next line
            // returns without using it.
            double r = std::ldexp(1.0, -std::clamp(s, -70, 70)) / m;
            if (m == 0) return {{0, 0}, zolWarnZeroDivisor};
            return {{part((x * a + y * b) * r), part((y * a - x * b) * r)}, zolOk};
        };
        sweep(zolsDiv_16sc_Sfs, definition, s), sweep(zolsDiv_16sc_ISfs, definition, s);
        // The squared sizes are 1, 13225 and 2^31; the last is one more than a signed 32-bit
        // integer holds.
        for (Cplx16s val : {Cplx16s{1, 0}, {-69, 92}, {-32768, -32768}}) {
            sweep(zolsDivC_16sc_Sfs, val, [=](Cplx16s x, Cplx16s val) { return definition(val, x).value; }, s);
            sweep(zolsDivC_16sc_ISfs, val, [=](Cplx16s x, Cplx16s val) { return definition(val, x).value; }, s);
        }
    }
    Cplx16s d = {32767, 32766}, n = {1, -1}, q;
    ASSERT_EQ(zolsDiv_16sc_Sfs(&d, &n, &q, 1, -33), zolOk);
    // One part stays small while its neighbour saturates, so each needs its own clamp.
    EXPECT_TRUE(sameBits(q, {4, -32768})) << "1 2^33 / 2147352545 and -65533 2^33 / 2147352545";
}

TEST(DivideInteger, SixtyFourBitsByAConstant) {
    constexpr int64_t most = INT64_MAX, least = INT64_MIN, large = most - 263;
    // Each row has the dividend, the divisor, the scale factor and the wanted result. These aren't
    // always the nearest integers: 9 / 6 and 21 / 14 are both 1.5 but give 1 and 2, and large / 7
    // leaves a remainder of 3, less than half, yet is wanted one higher.
    struct { int64_t x, val; int scaleFactor; int64_t want; } cases[] = {
        {3, 2, 0, 2}, {5, 2, 0, 2}, {-3, 2, 0, -2}, {7, 7, 0, 1}, {1, 3, 0, 0}, {2, 3, 0, 1}, {100, -7, 0, -14},
        // Halves go as the reciprocal rounds.
        {9, 6, 0, 1}, {15, 6, 0, 2}, {3, 6, 0, 0}, {21, 14, 0, 2}, {35, 14, 0, 3}, {-35, 14, 0, -3},
        {-large, 7, 0, -(large / 7 + 1)}, {most, most, 0, 1}, {least, least, 0, 1},
        {least, 1, 0, least}, {least, -1, 0, most}, {5, -1, 0, -5},
        {5, 3, 1, 1}, {1, 3, -2, 1}, {most, 2, -1, most}, {1, 2, 64, 0}, {most, 1, 63, 1},
        {5, 7, -200, most}, {1, most, -200, most}, {-5, 7, INT_MIN, least}, {0, 7, INT_MIN, 0}, {most, 7, INT_MAX, 0},
    };
    for (auto c : cases) {
        int64_t x = c.x;
        ASSERT_EQ(zolsDivC_64s_ISfs(c.val, &x, 1, c.scaleFactor), zolOk);
        EXPECT_EQ(x, c.want) << c.x << " / " << c.val << " scale " << c.scaleFactor;
    }
    int64_t x[] = {5, -5, 0};
    // A zero constant is just a warning in this function, and the elements go to the end of the
    // range on their side, as with a vector of divisors.
    ASSERT_EQ(zolsDivC_64s_ISfs(0, x, 3, 99), zolWarnZeroDivisor);
    EXPECT_TRUE(x[0] == most && x[1] == least && x[2] == 0);
    EXPECT_EQ(zolsDivC_64s_ISfs(0, nullptr, 0, 0), zolErrNullPointer);
    EXPECT_EQ(zolsDivC_64s_ISfs(0, x, 0, 0), zolErrBadLength);
}

TEST(DivideInteger, RoundingModeOfTheCaller) {
    unsigned mode = _mm_getcsr();
    // The bits are merely added, which gives rounding up if the mode was to nearest before.
    _mm_setcsr(mode | _MM_ROUND_UP);
    int16_t d[] = {3, 3, 2, 7}, n[] = {1, -4, 3, 7}, q[4];
    ASSERT_EQ(zolsDiv_Round_16s_Sfs(d, n, q, 4, roundNearest, 0), zolOk);
    // The quotients are 1/3, -4/3, 3/2 and 1. The functions with a mode argument obey it and
    // ignore the processor's mode.
    EXPECT_TRUE(q[0] == 0 && q[1] == -1 && q[2] == 2 && q[3] == 1);
    ASSERT_EQ(zolsDiv_Round_16s_Sfs(d, n, q, 4, roundZero, 0), zolOk);
    EXPECT_TRUE(q[0] == 0 && q[1] == -1 && q[2] == 1 && q[3] == 1);
    ASSERT_EQ(zolsDiv_16s_Sfs(d, n, q, 4, 0), zolOk);
    // Without a mode argument the caller's rounding applies: 1/3 goes up to 1 and -4/3 goes up to
    // -1.
    EXPECT_TRUE(q[0] == 1 && q[1] == -1 && q[2] == 2 && q[3] == 1);
    ASSERT_EQ(zolsDiv_16s_Sfs(d, n, q, 4, 15), zolOk);
    // Scaled by 2^-15 the quotients are tiny, but rounding up still makes 1 of the positive ones
    // and 0 of the negative one.
    EXPECT_TRUE(q[0] == 1 && q[1] == 0 && q[2] == 1 && q[3] == 1);
    ASSERT_EQ(zolsDivC_16s_Sfs(n, 5, q, 4, 15), zolOk);
    EXPECT_TRUE(q[0] == 1 && q[1] == 0 && q[2] == 1 && q[3] == 1);
    ASSERT_EQ(zolsDiv_16s_Sfs(d, n, q, 4, 16), zolOk);
    // From 16 on the result is 0 in every rounding mode, although rounding up would give 1 here.
    EXPECT_TRUE(!q[0] && !q[1] && !q[2] && !q[3]) << "scaled to nothing";
    ASSERT_EQ(zolsDivC_16s_Sfs(n, 5, q, 4, 16), zolOk);
    EXPECT_TRUE(!q[0] && !q[1] && !q[2] && !q[3]);
    EXPECT_EQ(_mm_getcsr() & _MM_ROUND_MASK, unsigned(_MM_ROUND_UP));
    _mm_setcsr(mode);
}

TEST(DivideInteger, SaturatesWithoutAnException) {  // callers may trap invalid operations
    // Holds quotients at the edge of the range, such as -32768 / 1, and dividends over 0.
    // Converting a float that is too large to an integer sets the invalid flag on this processor,
    // so the functions have to limit it beforehand.
    int16_t d[] = {0, 1, -1, 0}, n[] = {-1, -32768, 32767, -32768}, q[4];
    int32_t divisors[] = {0, 1, -1, 0}, dividends[] = {-1, INT_MIN, INT_MAX, INT_MIN}, quotients[4];
    const unsigned mode = _mm_getcsr();
    for (unsigned rounding : {_MM_ROUND_NEAREST, _MM_ROUND_DOWN})
        for (int s : {0, -4, -16, -31, INT_MIN}) {
            // The flag stays set until it is cleared, so it is reset for each round, and one check
            // after the six calls covers them together.
            _mm_setcsr((mode & ~_MM_EXCEPT_INVALID) | rounding);
            zolsDiv_16s_Sfs(d, n, q, 4, s);
            zolsDiv_Round_16s_Sfs(d, n, q, 4, roundFin, s);
            zolsDiv_32s_Sfs(divisors, dividends, quotients, 4, s);
            zolsDiv_32s16s_Sfs(d, dividends, q, 4, s);
            zolsDivC_16s_Sfs(n, 1, q, 4, s);
            // The four 16-bit numbers are read as two complex ones, hence the length 2.
            zolsDivC_16sc_Sfs(reinterpret_cast<Cplx16s*>(n), {1, 0}, reinterpret_cast<Cplx16s*>(q), 2, s);
            EXPECT_FALSE(_mm_getcsr() & _MM_EXCEPT_INVALID) << "scale factor " << s << " rounding " << rounding;
        }
    _mm_setcsr(mode);
}

TEST(DivideInteger, ChecksBeforeItWrites) {
    int16_t i = 3;
    uint16_t u = 7;
    Cplx16s c = {1, 2};
    // Three arguments are bad here and the null pointer is reported; the next call shows the
    // length coming before the rounding mode.
    EXPECT_EQ(zolsDiv_Round_16s_Sfs(&i, nullptr, &i, 0, 3, 0), zolErrNullPointer);
    EXPECT_EQ(zolsDiv_Round_16s_ISfs(&i, &i, 0, 3, 0), zolErrBadLength);
    EXPECT_EQ(zolsDiv_Round_16s_ISfs(&i, &i, 1, 3, 0), zolErrRoundModeUnsupported);
    EXPECT_EQ(zolsDiv_Round_16s_ISfs(&i, &i, 1, -1, 0), zolErrRoundModeUnsupported);
    // The length is checked before the zero divisor, which the next call reports as an error.
    EXPECT_EQ(zolsDivC_16u_Sfs(&u, 0, &u, 0, 20), zolErrBadLength);
    EXPECT_EQ(zolsDivC_16u_ISfs(0, &u, 1, 20), zolErrZeroDivisor);
    EXPECT_EQ(zolsDivC_16sc_ISfs({0, 0}, &c, 1, 0), zolErrZeroDivisor);
    EXPECT_EQ(zolsDivCRev_16u(nullptr, 0, &u, 0), zolErrNullPointer);
    EXPECT_EQ(i, 3);
    EXPECT_EQ(u, 7);
}

}  // namespace
