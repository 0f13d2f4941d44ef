/*
 * Checks conversions to float and double from integers and between the two float types. `exact`
 * compares with a C++ cast, `scaled` with `ldexp` and a limited factor. Separate tests cover what
 * those can't show: that rounding follows the caller's mode, and that doubles too large for a
 * float become the largest one without a trap.
 */
#include <gtest/gtest.h>

#include <cfenv>
#include <cmath>

#include "support/sweep.h"

namespace {

template <class S, class D> void exact(ZolResult (*convert)(const S*, D*, int)) {
    sweep(convert, [](S x, D) { return D(x); });
}

// Scale factors beyond the limits act as the limits.
template <class S, class D> void scaled(ZolResult (*convert)(const S*, D*, int, int), int least, int most) {
    // Tries both limits, their neighbours on either side and the extremes of int.
    for (int s : {0, 1, -2, least + 1, least, least - 1, INT_MIN, most - 1, most, most + 1, INT_MAX}) {
        SCOPED_TRACE(s);
        // A factor s divides by 2^s. Limiting it first also keeps -s from overflowing at INT_MIN.
        sweep(convert, [=](S x, D) { return std::ldexp(D(x), -std::clamp(s, least, most)); }, s);
    }
}

TEST(ConvertToFloat, ConvertsEveryInteger) {
    exact(zolsConvert_8s32f);
    exact(zolsConvert_8u32f);
    exact(zolsConvert_16s32f);
    exact(zolsConvert_16u32f);
    exact(zolsConvert_32s32f);
    exact(zolsConvert_32s64f);
    exact(zolsConvert_32f64f);
    scaled(zolsConvert_16s32f_Sfs, -112, 126);
    scaled(zolsConvert_32s32f_Sfs, -96, 126);
    scaled(zolsConvert_16s64f_Sfs, -1008, 1022);
    scaled(zolsConvert_32s64f_Sfs, -992, 1022);
    // INT64_MIN is a power of two and exact. 2^53 + 1 lies midway between two doubles and goes to
    // the even one, 2^53.
    int64_t wide[] = {INT64_MIN, (1LL << 53) + 1, -3};
    double out[3];
    ASSERT_EQ(zolsConvert_64s64f(wide, out, 3), zolOk);
    EXPECT_EQ(out[0], -0x1p63);
    EXPECT_EQ(out[1], 0x1p53);
    EXPECT_EQ(out[2], -3);
    EXPECT_EQ(zolsConvert_64s64f(wide, out, 0), zolErrBadLength);
}

TEST(ConvertToFloat, RoundsInTheCallersMode) {
    // 2^24 + 1 is the first integer a float can't hold, as 2^53 + 1 is for double. Upward, both
    // must go to the next even number.
    int32_t odd[] = {(1 << 24) + 1};
    int64_t wide[] = {(1LL << 53) + 1};
    double fraction[] = {0.7}, toDouble;
    float toFloat, narrowed;
    fesetround(FE_UPWARD);
    zolsConvert_32s32f(odd, &toFloat, 1);
    zolsConvert_64s64f(wide, &toDouble, 1);
    zolsConvert_64f32f(fraction, &narrowed, 1);
    double beyond[] = {1e39, -INFINITY, -NAN, 0.7};
    float inside[4];
    fesetround(FE_TOWARDZERO);
    zolsConvert_64f32f(beyond, inside, 4);
    // Back to the default before the checks, so that neither they nor later tests run in another
    // mode.
    fesetround(FE_TONEAREST);
    EXPECT_EQ(inside[0], 0x1.fffffcp127f);  // the bound is no float: it rounds like every number
    EXPECT_EQ(inside[1], -0x1.fffffcp127f);
    EXPECT_EQ(inside[2], 0x1.fffffcp127f);
    EXPECT_EQ(toFloat, 0x1p24f + 2);
    EXPECT_EQ(toDouble, 0x1p53 + 2);
    EXPECT_EQ(narrowed, std::nextafter(0.7f, 1.0f));
}

TEST(ConvertToFloat, DoublesBeyondFloatBecomeTheLargest) {
    const double in[] = {1e39, INFINITY, NAN, -NAN, -INFINITY, 1e-50, 0.1, -0.0};
    const float most = 3.4028234663852886e38f, want[] = {most, most, most, most, -most, 0, 0.1f, -0.0f};
    float out[8];
    feclearexcept(FE_ALL_EXCEPT);  // what earlier tests raised would trap as well
    // From here an overflow or invalid operation stops the program, so the conversion has to bound
    // its input before it narrows.
    feenableexcept(FE_OVERFLOW | FE_INVALID);
    ZolResult result = zolsConvert_64f32f(in, out, 8);
    // Returns the traps enabled until now, which shows that the call left them as they were.
    EXPECT_EQ(fedisableexcept(FE_ALL_EXCEPT), FE_OVERFLOW | FE_INVALID);
    ASSERT_EQ(result, zolOk);
    for (int i = 0; i < 8; ++i) EXPECT_TRUE(sameBits(out[i], want[i])) << in[i];
    sweep(zolsConvert_64f32f, [](double x, float) { return float(x); });
}

}  // namespace
