/*
 * Checks integer conversions with and without a scale factor, and 24-bit samples packed into three
 * bytes each. The expected values come from `rounded`, given the scale factor limited to the range
 * in which the function still tells factors apart. `sweep` and `sweeps::lengthsAndAddresses`
 * supply the inputs, to which hand-picked ties, bounds and NaNs are added. Packed output is read
 * back through `sample` before it is compared.
 */
#include <gtest/gtest.h>

#include <climits>
#include <span>

#include "support/float_modes.h"
#include "support/rounded.h"
#include "support/sweep.h"

namespace {

constexpr RoundMode everyMode[] = {0, 1, 2, 3, -1};
// Gathers around 8, 16, 32 and 64, where shifts by a type's width change behaviour, and ends with
// the extremes of int.
constexpr int scales[] = {0, 1, 2, 7, 8, 9, 15, 16, 17, 18, 22, 30, 31, 32, 33, 62, 63, 64, INT_MAX,
                          -1, -6, -7, -8, -22, -23, -30, -31, -32, INT_MIN};

template <class S, class D> using Convert = ZolResult (*)(const S*, D*, int, RoundMode, int);

// Every scale factor around those that still leave something; beyond `last` they act as it. Then the
// values beside ties, which random ones miss.
template <class S, class D> void scaled(Convert<S, D> convert, int last, std::span<const RoundMode> modes = everyMode) {
    for (RoundMode rnd : modes) {
        for (int s : scales) {
            SCOPED_TRACE(testing::Message() << "rnd " << rnd << " scale " << s);
            // The function gets `s` itself, only the expectation is limited: with `last` 63,
            // factors 64 and INT_MAX must give what 63 gives.
            sweep(convert, [=](S x, D) { return rounded<D>(x, rnd, std::min(s, last)); }, rnd, s);
        }
        for (int s = 1; s < int(sizeof(S)) * 8; ++s) {
            std::vector<S> src;
            // (2k + 1) * 2^(s-1) divided by 2^s is k + 0.5. For k = 2 and s = 3 that is 20 / 8 =
            // 2.5, and its neighbours 19 and 21 round to 2 and 3. With k = 126 and 127 the results
            // reach the bound of int8_t. Products too large for S are cut by the cast, which does
            // no harm, since the expectation starts from the stored value.
            for (uint64_t k : {0, 1, 2, 3, 126, 127})
                for (int beside : {-1, 0, 1})
                    for (int sign : {1, -1}) src.push_back(S(sign * int64_t(((2 * k + 1) << (s - 1)) + beside)));
            std::vector<D> out(src.size());
            ASSERT_EQ(convert(src.data(), out.data(), int(src.size()), rnd, s), zolOk);
            for (size_t i = 0; i < src.size(); ++i)
                ASSERT_EQ(out[i], rounded<D>(src[i], rnd, s)) << int64_t(src[i]) << " " << rnd << " " << s;
        }
    }
}

TEST(ConvertIntegers, ScalesRoundsAndSaturates) {
    constexpr RoundMode nearest[] = {roundNearest};
    scaled(zolsConvert_8u8s_Sfs, INT_MAX);
    scaled(zolsConvert_16s8s_Sfs, INT_MAX);
    scaled(zolsConvert_64s32s_Sfs, 63);
    // This function takes no rounding mode, so the lambda drops it and only the nearest mode is
    // tried.
    scaled<int32_t, int16_t>([](auto* src, auto* dst, int len, RoundMode, int s) {
        return zolsConvert_32s16s_Sfs(src, dst, len, s);
    }, 31, nearest);
}

TEST(ConvertIntegers, ChangesTheWidth) {
    sweep(zolsConvert_8s16s, [](int8_t x, int16_t) { return x; });
    sweep(zolsConvert_16s32s, [](int16_t x, int32_t) { return x; });
    // Narrowing needs `rounded`: returning x as in the lines above would keep just its low 16
    // bits.
    sweep(zolsConvert_32s16s, [](int32_t x, int16_t) { return rounded<int16_t>(x, roundZero, 0); });
    sweep(zolsConvert_8s8u, [](int8_t x, uint8_t) { return rounded<uint8_t>(x, roundZero, 0); });
}

// Sample i of packed ones, with or without a sign.
int32_t sample(Fenced<uint8_t>& packed, size_t i, bool sign) {
    // The lowest byte comes first.
    uint32_t x = uint32_t(packed.get(3 * i) | packed.get(3 * i + 1) << 8 | packed.get(3 * i + 2) << 16);
    // Moves bit 23 up to the sign and shifts back arithmetically: 0xFFFFFF becomes 0xFFFFFF00,
    // then -1.
    return sign ? int32_t(x << 8) >> 8 : int32_t(x);
}

// One integer expectation serves integer and float outputs, because a float holds 24 bits exactly.
template <class D> void fromPacked(ZolResult (*convert)(const uint8_t*, D*, int), bool sign) {
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<uint8_t> src(3 * len, shift);
        Fenced<D> out(len, shift);
        ASSERT_EQ(convert(src, out, int(len)), zolOk);
        sweeps::expectEach(out, [&](size_t i) { return sample(src, i, sign); });
    });
}

TEST(Convert24Bits, UnpacksSamples) {
    fromPacked(zolsConvert_24s32s, true);
    fromPacked(zolsConvert_24u32u, false);
    fromPacked(zolsConvert_24s32f, true);
    fromPacked(zolsConvert_24u32f, false);
}

template <class S> void toPacked(ZolResult (*convert)(const S*, uint8_t*, int, int), bool sign, int first, int last) {
    // The bounds are those of 24 bits, not of a C++ type, so they are handed to `rounded`.
    const int32_t least = sign ? -0x800000 : 0, most = sign ? 0x7FFFFF : 0xFFFFFF;
    for (int s : scales) {
        SCOPED_TRACE(s);
        // Factors outside `first` to `last` must act as the nearer limit, though the function is
        // called with `s` unchanged.
        int within = std::clamp(s, first, last);
        sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
            Fenced<S> src(len, shift);
            Fenced<uint8_t> out(3 * len, shift);
            ASSERT_EQ(convert(src, out, int(len), s), zolOk);
            for (size_t i = 0; i < len; ++i)
                ASSERT_EQ(sample(out, i, sign), rounded(src.get(i), roundNearest, within, least, most)) << src.get(i);
        });
    }
}

TEST(Convert24Bits, PacksScaledSamples) {
    toPacked(zolsConvert_32s24s_Sfs, true, -31, 31);
    toPacked(zolsConvert_32u24u_Sfs, false, -31, 31);
    // From floats, only the lower end is limited; INT_MAX as `last` leaves large factors as they
    // are.
    toPacked(zolsConvert_32f24s_Sfs, true, -127, INT_MAX);
    toPacked(zolsConvert_32f24u_Sfs, false, -127, INT_MAX);
}

TEST(Convert24Bits, PacksEveryFloat) {
    float src[] = {2.5f, 3.5f, -2.5f, -0.0f, 8388606.5f, 8388607.5f, 9e6f, 16777216, -16777216, 3e38f,
                   INFINITY, -INFINITY, NAN};
    // Ties go to even: 2.5 gives 2 and 3.5 gives 4. Values out of range saturate, and a NaN gives
    // the least value, here -8388608.
    int32_t withSign[] = {2, 4, -2, 0, 8388606, 8388607, 8388607, 8388607, -8388608, 8388607,
                          8388607, -8388608, -8388608};
    // 8388607.5 fits without a sign and rounds to the even 8388608. Negative numbers and the NaN
    // give 0.
    int32_t without[] = {2, 4, 0, 0, 8388606, 8388608, 9000000, 16777215, 0, 16777215, 16777215, 0, 0};
    constexpr int len = std::size(src);
    Fenced<uint8_t> out(3 * len);
    inEveryFloatMode([&] {
        ASSERT_EQ(zolsConvert_32f24s_Sfs(src, out, len, 0), zolOk);
        for (int i = 0; i < len; ++i) ASSERT_EQ(sample(out, i, true), withSign[i]) << src[i];
        ASSERT_EQ(zolsConvert_32f24u_Sfs(src, out, len, 0), zolOk);
        for (int i = 0; i < len; ++i) ASSERT_EQ(sample(out, i, false), without[i]) << src[i];
        // At 127 all finite inputs must give 0, even 3e38, whose quotient would be about 1.76. The
        // infinities and the NaN keep the results they had unscaled.
        ASSERT_EQ(zolsConvert_32f24s_Sfs(src, out, len, 127), zolOk);  // only infinities are left
        for (int i = 0; i < len; ++i)
            ASSERT_EQ(sample(out, i, true), std::isfinite(src[i]) ? 0 : withSign[i]) << src[i];
        // One factor less and finite numbers count again: 3e38 / 2^126 is about 3.53, rounded to
        // 4.
        ASSERT_EQ(zolsConvert_32f24s_Sfs(src, out, len, 126), zolOk);
        ASSERT_EQ(sample(out, 9, true), 4) << "3e38 / 2^126";
    });
}

}  // namespace
