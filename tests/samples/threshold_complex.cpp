// Thresholds of complex magnitudes, and reciprocals.
#include <gtest/gtest.h>
#include <xmmintrin.h>

#include <cmath>
#include <cstdlib>

#include "support/fenced.h"
#include "zols.h"

namespace {

using Wide = long double;
// hypot does not overflow or underflow on the way as squaring could, and gives infinity when
// either part is infinite, even beside a NaN.
template <class C> Wide size(C z) { return std::hypot(Wide(z.re), Wide(z.im)); }
template <class C> bool isNan(C z) { return std::isnan(z.re) && std::isnan(z.im); }

// Within a few units in the last place, or the same special value.
template <class T> bool near(T got, Wide expected) {
    // NaN equals nothing, itself included, so it needs its own test.
    if (std::isnan(expected)) return std::isnan(got);
    // Settles infinities, whose difference would be NaN, and expected values that overflow once
    // rounded to T.
    if (T(expected) == got) return true;
    using L = std::numeric_limits<T>;
    // The relative tolerance shrinks to nothing near zero, so one smallest denormal is added.
    return std::abs(got - expected) <= 4 * L::epsilon() * std::abs(expected) + L::denorm_min();
}

// Samples of every size and direction, zeros, infinities and NaN among ordinary ones.
template <class C> C sample() {
    using T = Part<C>;
    // Floating parts are multiples of 1/8 from -12.5 to 12.375; for integers the division
    // truncates, giving -12 to 12.
    auto part = [] { return T(T(rand() % 200 - 100) / 8); };
    if constexpr (std::is_integral_v<T>) {
        // {3, -4} has a size of exactly 5 and so sits on a level that the tests use. Parts of
        // -32768 give sizes beyond any int16_t level.
        switch (rand() % 8) {
            case 0: return {0, 0};
            case 1: return {-32768, T(rand() % 2 ? -32768 : part())};
            case 2: return {3, -4};
            case 3: return {T(rand()), T(rand())};
            default: return {part(), part()};
        }
    } else {
        // For float this gives exponents from -127 to 126, so scale runs from a denormal to near
        // the largest value. The factor part() / 16 used with it stays below 1, which keeps the
        // products finite.
        int widest = std::numeric_limits<T>::max_exponent - 1;
        T scale = std::ldexp(T(1), rand() % (2 * widest) - widest);
        switch (rand() % 16) {
            case 0: return {part() < 0 ? -T(0) : T(0), part() < 0 ? -T(0) : T(0)};
            case 1: return {std::numeric_limits<T>::quiet_NaN(), part()};
            case 2: return {-std::numeric_limits<T>::infinity(), part()};
            case 3: return {3, -4};
            case 4: case 5: case 6: return {part() / 16 * scale, part() / 16 * scale};
            default: return {part(), part()};
        }
    }
}

// Runs one threshold in both forms on random samples. expect receives a source sample and its
// result and decides whether they fit; status is the result code wanted from both calls.
template <class C, class Out, class In, class Expect, class... Args>
void sweep(ZolResult status, Out outOfPlace, In inPlace, Expect expect, Part<C> level, Args... args) {
    for (size_t len : {1, 2, 3, 4, 5, 7, 8, 9, 17, 33, 203})
        for (size_t shift : {0, 1, 8}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift << " level " << level);
            Fenced<C> src(len), out(len, shift);
            for (size_t i = 0; i < len; ++i) src.set(i, sample<C>());
            // The one status other than zolOk passed here is the warning about zeros, and random
            // samples may contain none, so one is planted.
            if (status) src.set(len / 2, {0, 0});
            ASSERT_EQ(outOfPlace(src, out, int(len), level, args...), status);
            for (size_t i = 0; i < len; ++i)
                ASSERT_TRUE(expect(src.get(i), out.get(i))) << src.get(i).re << " " << src.get(i).im << " gives "
                                                            << out.get(i).re << " " << out.get(i).im << " at " << i;
            // Overwrites src, so it follows the checks that compare against the source.
            ASSERT_EQ(inPlace(src, int(len), level, args...), status);
            ASSERT_TRUE(src == out);
        }
}

// Moving a sample to the level: its direction stays.
template <class C> bool isMoved(C z, C got, Wide level) {
    // Zero has no direction: it goes to the level along the positive real axis and keeps the sign
    // of its zero imaginary part.
    if (z.re == 0 && z.im == 0) return sameBits(got, C{Part<C>(level), z.im});
    Wide re = z.re, im = z.im;
    // An infinite real part outweighs the other one, so the direction becomes purely real and the
    // result is plus or minus the level, with no NaN from infinity over infinity.
    if (std::isinf(re)) re = std::copysign(1, re), im = std::copysign(0, im);
    // For (3, 4) and level 10 the factor is 2, giving (6, 8).
    Wide factor = level / std::hypot(re, im);
    return near(got.re, re * factor) && near(got.im, im * factor);
}

template <class C, class O, class I> void moves(O out, I in) {
    using T = Part<C>;
    using L = std::numeric_limits<T>;
    // 5 is hit exactly by (3, -4). The last two levels have squares that overflow or underflow in
    // T, so a method that merely squares would fail on them.
    for (T level : {T(5), T(1e-4), L::max() / 3, L::min() * 3}) {
        // When raising, a sample whose size is NaN must become NaN in both parts; when lowering,
        // as below, it stays bit for bit.
        sweep<C>(zolOk, out, in, [=](C z, C got) {
            if (std::isnan(size(z))) return isNan(got);
            return size(z) < level ? isMoved(z, got, level) : sameBits(z, got);
        }, level, cmpLess);
        sweep<C>(zolOk, out, in, [=](C z, C got) {
            return size(z) > level ? isMoved(z, got, level) : sameBits(z, got);
        }, level, cmpGreater);
    }
    // Limits of the rule: no size is below zero, so raising to -0.0 changes nothing, not even NaN
    // samples, and the negative zero is accepted as a level.
    sweep<C>(zolOk, out, in, [=](C z, C got) { return sameBits(z, got); }, T(-0.0), cmpLess);
    // Lowering to zero clears every sample, NaN and infinities included, to positive zeros.
    sweep<C>(zolOk, out, in, [=](C, C got) { return sameBits(got, C{0, 0}); }, T(0), cmpGreater);
    // A NaN level turns everything into NaN when raising but leaves everything alone when
    // lowering.
    sweep<C>(zolOk, out, in, [=](C, C got) { return isNan(got); }, L::quiet_NaN(), cmpLess);
    sweep<C>(zolOk, out, in, [=](C z, C got) { return sameBits(z, got); }, L::quiet_NaN(), cmpGreater);
}

TEST(ThresholdComplex, MovesSamplesToTheLevel) {
    moves<Cplx32f>(zolsThreshold_32fc, zolsThreshold_32fc_I);
    moves<Cplx64f>(zolsThreshold_64fc, zolsThreshold_64fc_I);
}

TEST(ThresholdComplex, MovesIntegersExactlyInEveryRoundingMode) {
    // These are the four settings of the rounding bits in the control register: nearest, down, up
    // and toward zero.
    for (unsigned rounding : {0x0000u, 0x2000u, 0x4000u, 0x6000u})
        for (int level : {1, 5, 100, 12345, 32767}) {
            unsigned before = _mm_getcsr();
            // The largest size within p * level / |z|, or the smallest beyond it.
            auto part = [=](Cplx16s z, int p, bool up) {
                // Works on the magnitude and restores the sign at the end, so up means away from
                // zero. For (1, 1) and level 5 the exact part is about 3.54, giving 4 when raising
                // and 3 when lowering by the same factor.
                Wide exact = std::abs(p) * (level / size(z)), whole = std::nearbyint(exact);
                // A rounded value within 1e-10 of the product is taken as exact, since size(z)
                // itself carries a rounding error.
                if (std::abs(exact - whole) > 1e-10) whole = up ? std::ceil(exact) : std::floor(exact);
                return int16_t(p < 0 ? -whole : whole);
            };
            // Only the two rounding bits change. The whole register is put back at the end of each
            // pass, so before is the same for every level.
            _mm_setcsr((before & ~0x6000u) | rounding);
            sweep<Cplx16s>(zolOk, zolsThreshold_16sc, zolsThreshold_16sc_I, [=](Cplx16s z, Cplx16s got) {
                if (size(z) >= level) return sameBits(z, got);
                if (size(z) == 0) return got.re == level && got.im == 0;
                return sameBits(got, {part(z, z.re, true), part(z, z.im, true)});
            }, int16_t(level), cmpLess);
            // Parts round toward zero here, so the moved sample does not exceed the level; raising
            // rounds away from zero so that it does not fall short.
            sweep<Cplx16s>(zolOk, zolsThreshold_16sc, zolsThreshold_16sc_I, [=](Cplx16s z, Cplx16s got) {
                return sameBits(got, size(z) <= level ? z : Cplx16s{part(z, z.re, false), part(z, z.im, false)});
            }, int16_t(level), cmpGreater);
            // The routine must leave the caller's rounding mode as it found it.
            EXPECT_EQ(_mm_getcsr() & 0x6000, rounding);
            _mm_setcsr(before);
        }
}

// Only sizes strictly below the level are replaced. A NaN size fails the comparison and stays.
template <class C, class O, class I> void valueBelow(O out, I in, std::initializer_list<Part<C>> levels) {
    constexpr C value = {99, -98};
    for (auto level : levels)
        sweep<C>(zolOk, out, in, [=](C z, C got) { return sameBits(got, size(z) < level ? value : z); }, level, value);
}
// Sizes equal to the level stay, but the test is turned round so that a NaN size is replaced,
// unlike in valueBelow.
template <class C, class O, class I> void valueAbove(O out, I in, std::initializer_list<Part<C>> levels) {
    constexpr C value = {99, -98};
    for (auto level : levels)
        sweep<C>(zolOk, out, in, [=](C z, C got) { return sameBits(got, size(z) <= level ? z : value); }, level, value);
}

TEST(ThresholdComplex, WritesValues) {
    valueBelow<Cplx16s>(zolsThreshold_LTVal_16sc, zolsThreshold_LTVal_16sc_I, {0, 5, 32767});
    // Squares of 1e30f overflow float and those of 1e-42f vanish, so sizes must be compared
    // without relying on plain squares; the double levels do the same for their type.
    valueBelow<Cplx32f>(zolsThreshold_LTVal_32fc, zolsThreshold_LTVal_32fc_I, {0, 5, 1e30f, 1e-42f});
    valueBelow<Cplx64f>(zolsThreshold_LTVal_64fc, zolsThreshold_LTVal_64fc_I, {0, 5, 1e200, 1e-310});
    valueAbove<Cplx16s>(zolsThreshold_GTVal_16sc, zolsThreshold_GTVal_16sc_I, {0, 5, 32767});
    valueAbove<Cplx32f>(zolsThreshold_GTVal_32fc, zolsThreshold_GTVal_32fc_I, {0, 5, 1e30f, 1e-42f});
    valueAbove<Cplx64f>(zolsThreshold_GTVal_64fc, zolsThreshold_GTVal_64fc_I, {0, 5, 1e200, 1e-310});
}

// The array goes full circle: (3, 4) is raised to (6, 8) and lowered back to (3, 4), ready for the
// second pass. The zero becomes (10, 0), then (5, 0), which the second pass can raise again.
template <class C, class Out, class In> void directions(Out lower, Out upper, In lowerInPlace, In upperInPlace) {
    C z[2] = {{3, 4}, {0, 0}};
    for (bool inPlace : {false, true}) {
        ASSERT_EQ(inPlace ? lowerInPlace(z, 2, 10) : lower(z, z, 2, 10), zolOk);
        EXPECT_TRUE(z[0].re == 6 && z[0].im == 8 && z[1].re == 10);
        ASSERT_EQ(inPlace ? upperInPlace(z, 2, 5) : upper(z, z, 2, 5), zolOk);
        EXPECT_TRUE(z[0].re == 3 && z[0].im == 4 && z[1].re == 5);
    }
}

TEST(ThresholdComplex, HasAFormForEachDirection) {
    directions<Cplx16s>(zolsThreshold_LT_16sc, zolsThreshold_GT_16sc, zolsThreshold_LT_16sc_I, zolsThreshold_GT_16sc_I);
    directions<Cplx32f>(zolsThreshold_LT_32fc, zolsThreshold_GT_32fc, zolsThreshold_LT_32fc_I, zolsThreshold_GT_32fc_I);
    directions<Cplx64f>(zolsThreshold_LT_64fc, zolsThreshold_GT_64fc, zolsThreshold_LT_64fc_I, zolsThreshold_GT_64fc_I);
}

// The order is missing pointer, bad length, unknown relation, negative level; each line mends the
// argument reported by the one before.
TEST(ThresholdComplex, ChecksBeforeItWrites) {
    Cplx32f z = {1, 2}, out = {5, 6};
    EXPECT_EQ(zolsThreshold_32fc(&z, nullptr, 0, -1, 2), zolErrNullPointer);
    EXPECT_EQ(zolsThreshold_32fc(&z, &out, 0, -1, 2), zolErrBadLength);
    EXPECT_EQ(zolsThreshold_32fc(&z, &out, 1, -1, 2), zolErrBadArgument);
    EXPECT_EQ(zolsThreshold_32fc(&z, &out, 1, -1, cmpLess), zolErrNegativeLevel);
    EXPECT_EQ(zolsThreshold_GTVal_32fc_I(&out, 1, -1, z), zolErrNegativeLevel);
    EXPECT_EQ(zolsThreshold_LTInv_32fc(&z, &out, 0, -1), zolErrBadLength);
    EXPECT_EQ(zolsThreshold_LTInv_32fc_I(&out, 1, -1), zolErrNegativeLevel);
    EXPECT_TRUE(sameBits(out, {5, 6}));
}

// Moved out to the level, then inverted.
template <class C, class O, class I> void invertsComplex(O out, I in) {
    using T = Part<C>;
    for (T level : {T(0), T(5), T(0.1), std::numeric_limits<T>::max() / 3, std::numeric_limits<T>::min() * 3})
        sweep<C>(level == 0 ? zolWarnZeroReciprocal : zolOk, out, in, [=](C z, C got) {
            if (std::isnan(size(z))) return isNan(got);
            if (size(z) == 0) {
                // A zero sample gives the reciprocal of the level. For float it takes the sign of
                // the real part; for double it does so only at level 0, where the result is
                // infinite, and is positive otherwise.
                T size = std::is_same_v<T, float> || level == 0 ? std::copysign(1 / level, z.re) : 1 / level;
                return sameBits(got, C{size, 0});
            }
            if (std::isinf(size(z))) return got.re == 0 && got.im == 0 && std::signbit(got.re) == std::signbit(z.re);
            // The reciprocal of a moved sample is its conjugate over size times the larger of size
            // and level. For (3, 4) and level 10 the factor is 1/50, giving (0.06, -0.08), the
            // inverse of (6, 8). Dividing twice avoids forming a product that could overflow.
            Wide factor = 1 / size(z) / std::max(size(z), Wide(level));
            return near(got.re, z.re * factor) && (z.im == 0 ? sameBits(got.im, T(0)) : near(got.im, -z.im * factor));
        }, level);
}

template <class T, class O, class I> void invertsReal(O outOfPlace, I inPlace) {
    using L = std::numeric_limits<T>;
    // least lies below the smallest normal number, so it tests denormal input.
    const T inf = L::infinity(), nan = L::quiet_NaN(), least = L::min() / 8;
    for (size_t len : {1, 3, 4, 5, 8, 17, 35})
        for (T level : {T(0), T(2)}) {
            Fenced<T> src(len), out(len, 1);
            // Eleven values, so only lengths 17 and 35 see them all. The first is zero, which
            // makes every buffer at level 0 earn the warning.
            const T special[] = {0, -T(0), T(0.5), -T(0.5), 3, inf, -inf, nan, -nan, least, 1 / least / 8};
            for (size_t i = 0; i < len; ++i) src.set(i, special[i % std::size(special)]);
            ASSERT_EQ(outOfPlace(src, out, int(len), level), level == 0 ? zolWarnZeroReciprocal : zolOk);
            for (size_t i = 0; i < len; ++i) {
                // A sample within the level moves out to it with its sign kept: at level 2, -0.5
                // becomes -2 and yields -0.5. NaN fails the comparison and is treated as the
                // signed level, so it yields 0.5 or -0.5.
                T x = src.get(i), bounded = std::abs(x) > level ? x : std::copysign(level, x);
                // At level 0 NaN is not replaced by the level but stays NaN; its exact bits are
                // left open.
                if (level == 0 && std::isnan(x)) ASSERT_TRUE(std::isnan(out.get(i)));
                else ASSERT_TRUE(sameBits(out.get(i), 1 / bounded)) << x << " gives " << out.get(i);
            }
            ASSERT_EQ(inPlace(src, int(len), level), level == 0 ? zolWarnZeroReciprocal : zolOk);
            ASSERT_TRUE(src == out);
        }
}

TEST(ThresholdInverse, InvertsWhatReachesTheLevel) {
    invertsReal<float>(zolsThreshold_LTInv_32f, zolsThreshold_LTInv_32f_I);
    invertsReal<double>(zolsThreshold_LTInv_64f, zolsThreshold_LTInv_64f_I);
    invertsComplex<Cplx32f>(zolsThreshold_LTInv_32fc, zolsThreshold_LTInv_32fc_I);
    invertsComplex<Cplx64f>(zolsThreshold_LTInv_64fc, zolsThreshold_LTInv_64fc_I);
    std::vector<Cplx32f> many(300000, {1, 0});  // more than one piece
    many.back() = {4, 0};
    // With no zero among the samples even level 0 must report zolOk, and the last sample shows
    // that the work reached the end.
    EXPECT_EQ(zolsThreshold_LTInv_32fc_I(many.data(), int(many.size()), 0), zolOk);
    EXPECT_EQ(many.back().re, 0.25f);
}

TEST(ThresholdInverse, TakesALevelThatIsNotANumber) {
    float f[] = {0, 2};
    double d[] = {0, 2};
    Cplx32f fc[] = {{0, 0}, {2, 0}};
    Cplx64f dc[] = {{0, 0}, {2, 0}};
    // In single precision a NaN level spreads to every result without a warning. In double
    // precision it acts like level 0, so the zero gives infinity with a warning and 2 gives 0.5.
    EXPECT_EQ(zolsThreshold_LTInv_32f_I(f, 2, NAN), zolOk);
    EXPECT_TRUE(std::isnan(f[0]) && std::isnan(f[1]));
    EXPECT_EQ(zolsThreshold_LTInv_32fc_I(fc, 2, NAN), zolOk);
    EXPECT_TRUE(isNan(fc[0]) && isNan(fc[1]));
    EXPECT_EQ(zolsThreshold_LTInv_64f_I(d, 2, NAN), zolWarnZeroReciprocal) << "counts as zero";
    EXPECT_TRUE(d[0] == INFINITY && d[1] == 0.5);
    EXPECT_EQ(zolsThreshold_LTInv_64fc_I(dc, 2, NAN), zolWarnZeroReciprocal);
    EXPECT_TRUE(dc[0].re == INFINITY && dc[0].im == 0 && dc[1].re == 0.5);
}

TEST(ThresholdComplex, GivesBackTheFloatingPointModeWithItsFlags) {
    unsigned before = _mm_getcsr();
    // Clears the mask of the division by zero exception and the four lowest status flags, then
    // sets rounding bits, so the mode differs from the usual one and lost or added flags show.
    _mm_setcsr((before & ~0x20Fu) | 0x4000);  // division by zero would trap
    unsigned mode = _mm_getcsr();
    Cplx32f z[] = {{0, 0}, {3, 1e-30f}};
    // Treats the two complex samples as four floats. The zeros become infinities, so the complex
    // call that follows meets no zero sample and returns zolOk.
    EXPECT_EQ(zolsThreshold_LTInv_32f_I(&z[0].re, 4, 0), zolWarnZeroReciprocal);
    EXPECT_EQ(zolsThreshold_LTInv_32fc_I(z, 2, 0), zolOk);
    Cplx16s silence = {0, 0};
    EXPECT_EQ(zolsThreshold_LT_16sc_I(&silence, 1, 5), zolOk);
    // Read before the old mode is restored, but compared afterwards, so the check itself runs in
    // the normal mode.
    unsigned after = _mm_getcsr();
    _mm_setcsr(before);
    EXPECT_EQ(after, mode);
}

}  // namespace
