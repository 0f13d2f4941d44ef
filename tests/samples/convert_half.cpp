/*
 * Checks conversions between 16-bit halves, floats and 16-bit integers. `valueOf` decodes a half
 * by plain arithmetic and is the reference for widening, for the inputs of the narrowing test and
 * for conversion to integers. Integers to halves are instead compared with the way through floats,
 * so that test leans on the narrowing one. As there are just 65536 halves and as many integers,
 * these loops can afford to try them all.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "support/float_modes.h"
#include "support/sweep.h"

namespace {

float valueOf(int half) {
    int exponent = half >> 10 & 31, fraction = half & 0x3FF;
    // Exponent 31 is infinity or, with a fraction, a NaN whose fraction moves up 13 bits to the
    // float's place. Other exponents add the hidden bit: 0x3C00 has exponent 15, so 1024 * 2^-10 =
    // 1. Exponent 0 has no hidden bit and counts in steps of 2^-24.
    float size = exponent == 31 ? (fraction ? std::bit_cast<float>(0x7FC00000 | fraction << 13) : INFINITY)
               : exponent       ? std::ldexp(float(fraction | 0x400), exponent - 25)
                                : std::ldexp(float(fraction), -24);
    return half & 0x8000 ? -size : size;
}

TEST(ConvertHalf, WidensEveryHalf) {
    std::vector<uint16_t> halves(65536);
    std::vector<float> out(65536);
    for (int i = 0; i < 65536; ++i) halves[i] = uint16_t(i);
    ASSERT_EQ(zolsConvert_16f32f(halves.data(), out.data(), 65536), zolOk);
    for (int i = 0; i < 65536; ++i) ASSERT_TRUE(sameBits(out[i], valueOf(i))) << i;
    sweep(zolsConvert_16f32f, [](uint16_t x, float) { return valueOf(x); });
}

// Between two neighbouring halves: the midpoint, and what is a little below and above it.
TEST(ConvertHalf, RoundsBetweenAllNeighbours) {
    std::vector<float> in;
    std::vector<uint16_t> nearest, towardsZero;
    // Each value is also added negated, with the same results plus the sign bit: both roundings
    // treat the signs alike.
    auto add = [&](float x, int toNearest, int toZero) {
        in.push_back(x), nearest.push_back(uint16_t(toNearest)), towardsZero.push_back(uint16_t(toZero));
        in.push_back(-x);
        nearest.push_back(uint16_t(toNearest | 0x8000)), towardsZero.push_back(uint16_t(toZero | 0x8000));
    };
    for (int h = 0; h < 0x7C00; ++h) {
        // 0x7BFF is the largest finite half, 65504. Its successor decodes as infinity, which has
        // no midpoint, so 65520 stands in, halfway to 65536.
        float low = valueOf(h), middle = h == 0x7BFF ? 65520 : (low + valueOf(h + 1)) / 2;
        add(low, h, h);
        // A factor this close to 1 stays between the neighbours even where they are relatively
        // closest: 2047.5 becomes about 2047.0001, still above 2047.
        add(middle * (1 - 0x1p-12f), h, h);
        // A tie goes to the even neighbour: h = 1 gives 2, h = 2 stays. From 0x7BFF it goes to
        // 0x7C00, infinity.
        add(middle, h + (h & 1), h);
        add(middle * (1 + 0x1p-12f), h + 1, h < 0x7BFF ? h : 0x7BFF);
    }
    // Too large a number becomes infinity to nearest but the largest finite half towards zero;
    // infinity itself stays in both.
    add(1e10f, 0x7C00, 0x7BFF);
    add(INFINITY, 0x7C00, 0x7C00);
    // Quiet or signalling, a NaN loses its payload, and the result depends on the rounding mode.
    add(std::bit_cast<float>(0x7FC00000), 0x7FFF, 0x7E00);
    add(std::bit_cast<float>(0x7F800001), 0x7FFF, 0x7E00);
    add(2.9802326e-8f, 0, 0);  // just above the midpoint, rounded to a tie first
    std::vector<uint16_t> out(in.size());
    for (RoundMode rnd : {1, 0, 3, -1})
        inEveryFloatMode([&] {
            ASSERT_EQ(zolsConvert_32f16f(in.data(), out.data(), int(in.size()), rnd), zolOk);
            const auto& want = rnd == 1 ? nearest : towardsZero;
            for (size_t i = 0; i < in.size(); ++i) ASSERT_EQ(out[i], want[i]) << in[i] << " " << rnd;
        });
}

TEST(ConvertHalf, ConvertsIntegers) {
    std::vector<int16_t> in(65536);
    std::vector<uint16_t> out(65536), want(65536);
    std::vector<float> floats(65536);
    for (int i = 0; i < 65536; ++i) in[i] = int16_t(i), floats[i] = in[i];
    for (RoundMode rnd : {1, 0}) {
        ASSERT_EQ(zolsConvert_16s16f(in.data(), out.data(), 65536, rnd), zolOk);
        // Floats hold all 16-bit integers exactly, so the detour rounds only once, in the
        // narrowing.
        ASSERT_EQ(zolsConvert_32f16f(floats.data(), want.data(), 65536, rnd), zolOk);
        ASSERT_EQ(out, want);
    }
    // `out` still holds the last mode, towards zero: 32767 drops to 2047 * 16 = 32752. Index 32768
    // holds -32768, a power of two and exact.
    EXPECT_EQ(out[32767], 0x77FF);
    EXPECT_EQ(out[32768], 0xF800);
}

TEST(ConvertHalf, RoundsAndSaturatesToIntegers) {
    std::vector<uint16_t> in(65536);
    std::vector<int16_t> out(65536);
    for (int i = 0; i < 65536; ++i) in[i] = uint16_t(i);
    for (RoundMode rnd : {1, 0})
        for (int s : {0, 1, 13, 16, 17, -1, -14, -16, -24, -40, INT_MAX, INT_MIN})
            inEveryFloatMode([&] {
                ASSERT_EQ(zolsConvert_16f16s_Sfs(in.data(), out.data(), 65536, rnd, s), zolOk);
                for (int i = 0; i < 65536; ++i) {
                    // Halves span 2^-24 to below 2^16, so beyond 99 either way nothing but zeros
                    // or saturated values is left. The clamp also keeps the negation of INT_MIN
                    // from overflowing.
                    long double y = std::scalbn((long double)(valueOf(i)), -std::clamp(s, -99, 99));
                    y = std::isnan(y) ? 0 : rnd ? std::nearbyint(y) : std::trunc(y);
                    ASSERT_EQ(out[i], std::clamp<long double>(y, -32768, 32767)) << i << " " << rnd << " " << s;
                }
            });
}

TEST(ConvertHalf, RefusesRoundingAwayFromZero) {
    float x = 1;
    int16_t i = 5;
    uint16_t half = 5;
    EXPECT_EQ(zolsConvert_32f16f(&x, &half, 1, roundFin), zolErrRoundModeUnsupported);
    EXPECT_EQ(zolsConvert_16s16f(&i, &half, 1, roundFin), zolErrRoundModeUnsupported);
    EXPECT_EQ(zolsConvert_16f16s_Sfs(&half, &i, 1, roundFin, 0), zolErrRoundModeUnsupported);
    // With both arguments bad, the length is reported before the mode.
    EXPECT_EQ(zolsConvert_16f16s_Sfs(&half, &i, 0, roundFin, 0), zolErrBadLength);
    EXPECT_EQ(half, 5);
    EXPECT_EQ(i, 5);
    half = 0x3E00;  // 1.5
    EXPECT_EQ(zolsConvert_16f16s_Sfs(&half, &i, 1, 3, 0), zolOk);
    EXPECT_EQ(i, 1) << "unknown modes: towards zero";
}

}  // namespace
