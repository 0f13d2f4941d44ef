/*
 * Checks products that change between 16-bit integers and floats: first against short reference
 * formulas, then at the edges of range, rounding mode and exponent. Several checks change the
 * processor's floating-point control register, so `mode` keeps the initial setting, which is put
 * back after each group.
 */
#include <xmmintrin.h>

#include <cmath>

#include "support/sweep.h"

namespace {

TEST(MultiplyMixed, MatchesTheDefinition) {
    sweep(zolsMul_16s32f, [](int16_t a, int16_t b) { return float(a * b); });
    // The clamp has to come before the cast, because converting a float outside the range of
    // int16_t is undefined.
    auto rounded = [](float x) { return int16_t(std::clamp(std::nearbyint(x), -32768.0f, 32767.0f)); };
    sweep(zolsMulC_Low_32f16s, 1.7e4f, [=](float a, float val) { return rounded(a * val); });
    for (int s : {0, 1, 5, -3, -20})
        sweep(zolsMulC_32f16s_Sfs, 1.7e4f, [=](float a, float val) { return rounded(a * std::ldexp(val, -s)); }, s);
}

TEST(MultiplyMixed, FarOutOfRangeAndInOtherRoundingModes) {
    float src[] = {2.5f, 3.5f, -2.5f, 40000, 3e9f, NAN, INFINITY, -INFINITY};
    // The scaled function rounds to nearest in any mode and saturates by sign, with NaN going to
    // 32767.
    int16_t out[8], scaled[] = {2, 4, -2, 32767, 32767, 32767, 32767, -32768};
    // The Low function acts like a conversion through int32_t: 40000 fits there and saturates to
    // 32767, but 3e9, NaN and the infinities become INT32_MIN and so end at -32768.
    int16_t low[] = {2, 4, -2, 32767, -32768, -32768, -32768, -32768};
    // It also follows the current rounding mode: truncation turns 3.5 into 3, where the scaled
    // function still gives 4.
    int16_t truncated[] = {2, 3, -2, 32767, -32768, -32768, -32768, -32768};
    unsigned mode = _mm_getcsr();
    ASSERT_EQ(zolsMulC_Low_32f16s(src, 1, out, 8), zolOk);
    EXPECT_FALSE(memcmp(out, low, sizeof out));
    _mm_setcsr(mode | _MM_ROUND_TOWARD_ZERO);
    ASSERT_EQ(zolsMulC_32f16s_Sfs(src, 1, out, 8, 0), zolOk);
    EXPECT_FALSE(memcmp(out, scaled, sizeof out));
    ASSERT_EQ(zolsMulC_Low_32f16s(src, 1, out, 8), zolOk);
    EXPECT_FALSE(memcmp(out, truncated, sizeof out));
    EXPECT_EQ(_mm_getcsr() & _MM_ROUND_MASK, unsigned(_MM_ROUND_TOWARD_ZERO));
    _mm_setcsr(mode);

    float large = 0x1p126f, one = 1, negative = -3e9f;
    // The exception flags are sticky, so the flag is cleared first. Converting -3e9 to int32_t
    // unclamped would set it again.
    _mm_setcsr(mode & ~_MM_EXCEPT_INVALID);
    ASSERT_EQ(zolsMulC_32f16s_Sfs(&negative, 1, out, 1, 0), zolOk);
    EXPECT_EQ(out[0], -32768);
    EXPECT_FALSE(_mm_getcsr() & _MM_EXCEPT_INVALID) << "callers may trap invalid operations";
    ASSERT_EQ(zolsMulC_32f16s_Sfs(&large, 1, out, 1, INT_MAX), zolOk);
    EXPECT_EQ(out[0], 1) << "scale factors above 126 act as 126";
    ASSERT_EQ(zolsMulC_32f16s_Sfs(&one, 0x1p-127f, out, 1, INT_MIN), zolOk);
    EXPECT_EQ(out[0], 1) << "and those below -127 as -127";
    // The whole factor is 2^100 * 2^40 = 2^140, which as a float would be infinity and turn the 0
    // into NaN. The others give 2^-140 * 2^140 = 1, -1.5 * 2^2 = -6 and saturation.
    float quiet[] = {0, 0x1p-140f, -0x1.8p-138f, 1};
    ASSERT_EQ(zolsMulC_32f16s_Sfs(quiet, 0x1p100f, out, 4, -40), zolOk);
    EXPECT_TRUE(out[0] == 0 && out[1] == 1 && out[2] == -6 && out[3] == 32767) << "by a factor beyond the floats";
    // The factor 2^-186 underflows to 0 as a float. A plain product would be NaN and give 32767,
    // but the sign of the infinity has to win.
    ASSERT_EQ(zolsMulC_32f16s_Sfs(src + 7, 0x1p-60f, out, 1, 126), zolOk);
    EXPECT_EQ(out[0], -32768) << "-infinity, by a factor of 0";
    large = 0x1p127f;
    _mm_setcsr(mode | _MM_FLUSH_ZERO_ON);
    ASSERT_EQ(zolsMulC_32f16s_Sfs(&large, 0x1p-127f, out, 1, 0), zolOk);
    _mm_setcsr(mode);
    EXPECT_EQ(out[0], 1) << "a subnormal constant isn't flushed";
}

TEST(MultiplyMixed, ChecksBeforeItWrites) {
    float f = 1, out = 5;
    int16_t i = 3;
    EXPECT_EQ(zolsMul_16s32f(&i, nullptr, &out, 0), zolErrNullPointer);
    EXPECT_EQ(zolsMul_16s32f(&i, &i, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsMulC_32f16s_Sfs(&f, 1, nullptr, 0, 0), zolErrNullPointer);
    EXPECT_EQ(zolsMulC_Low_32f16s(&f, 1, &i, 0), zolErrBadLength);
    EXPECT_EQ(out, 5);
    EXPECT_EQ(i, 3);
}

}  // namespace
