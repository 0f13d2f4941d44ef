/*
 * Checks conversions from float and double to integers with rounding mode and scale factor.
 * `exact` takes the hand-picked numbers of `interesting` through many modes and factors, with NaN
 * results listed for each function. `everywhere` keeps one mode and factor and varies length,
 * address and the distance between numbers that don't fit, also writing over the source. The last
 * tests cover vectors beyond 5 MiB and the order in which arguments are checked.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "support/fenced.h"
#include "support/float_modes.h"
#include "support/rounded.h"
#include "zols.h"

namespace {

// What a NaN gives: rounded to zero or to nearest; half away from zero; the latter with a scale factor.
template <class D> struct NaNs { D plain, away, awayScaled; };

template <class S> std::vector<S> interesting() {
    using L = std::numeric_limits<S>;
    // Includes the number just below 0.5, which rounding by adding 0.5 could push up to 1, and the
    // ties 0.5, 1.5 and 2.5.
    std::vector<S> all = {0, L::denorm_min(), L::min(), L::min() * S(0x1p20), S(0.4), std::nextafter(S(0.5), S(0)), 0.5,
                          1, 1.5, 2.5, 8388609, S(1e10), S(1e30), L::max(), L::infinity()};
    // The bounds of the integer types, each with ties and quarters around it. In float some fall
    // together: 2147483647 becomes 2147483648.
    for (double bound : {127.0, 128.0, 255.0, 32767.0, 32768.0, 65535.0, 2147483647.0, 2147483648.0,
                         0x1p52 + 1, 0x1p63 - 1024, 0x1p63})
        for (double away : {-0.5, -0.25, 0.0, 0.25, 0.5, 1.0}) all.push_back(S(bound + away));
    // `n` is read once, since the loop appends to the vector it walks and would not end otherwise.
    for (size_t i = 0, n = all.size(); i < n; ++i) all.push_back(-all[i]);
    return all;
}

template <class S, class D> using Convert = ZolResult (*)(const S*, D*, int, RoundMode, int);

// Every value, mode and scale factor, whatever mode the caller computes in.
template <class S, class D> void exact(Convert<S, D> convert, NaNs<D> nan) {
    std::vector<S> src = interesting<S>();
    for (RoundMode rnd : {0, 1, 2, 3, -1})
        for (int s : {0, 1, 3, -2, -31, 126, 127, 128, 150, 200, -126, -127, -128, -149, -170, INT_MAX, INT_MIN}) {
            SCOPED_TRACE(testing::Message() << "rnd " << rnd << " scale " << s);
            // Two places more than `src`, for the positive and the negative NaN added to `all`.
            std::vector<D> out(src.size() + 2), want;
            // Conversions from double treat factors beyond these limits as the limits; those from
            // float are compared unlimited.
            int within = sizeof(S) == 8 ? std::clamp(s, -1008, 1022) : s;
            for (S x : src) want.push_back(rounded<D>(x, rnd, within));
            // Modes 0 and 1 share one NaN result. The other modes have their own, which may change
            // once a scale factor is given.
            D forNaN = rnd == roundZero || rnd == roundNearest ? nan.plain : s == 0 ? nan.away : nan.awayScaled;
            // Only from float to 32 bits does a NaN's sign count: ~INT32_MAX is INT32_MIN, so a
            // negative NaN saturates downwards. A result of 0 stays 0 for both signs.
            bool bySign = std::is_same_v<S, float> && sizeof(D) == 4 && forNaN;
            want.push_back(forNaN), want.push_back(bySign ? ~forNaN : forNaN);
            auto all = src;
            all.push_back(std::numeric_limits<S>::quiet_NaN()), all.push_back(-std::numeric_limits<S>::quiet_NaN());
            inEveryFloatMode([&] {
                ASSERT_EQ(convert(all.data(), out.data(), int(all.size()), rnd, s), zolOk);
            });
            for (size_t i = 0; i < all.size(); ++i) ASSERT_EQ(out[i], want[i]) << all[i];
        }
}

TEST(ConvertToInt, RoundsAndSaturatesEveryValue) {
    // The three numbers are in the order of `NaNs`. From double to int8_t, for example, a NaN
    // gives 127 only when rounding away from zero with a factor other than 0.
    exact<float, int8_t>(zolsConvert_32f8s_Sfs, {0, 127, 127});
    exact<float, uint8_t>(zolsConvert_32f8u_Sfs, {0, 255, 255});
    exact<float, int16_t>(zolsConvert_32f16s_Sfs, {0, 32767, 32767});
    exact<float, uint16_t>(zolsConvert_32f16u_Sfs, {0, 0, 0});
    exact<float, int32_t>(zolsConvert_32f32s_Sfs, {0, INT32_MAX, INT32_MAX});
    exact<double, int8_t>(zolsConvert_64f8s_Sfs, {0, 0, 127});
    exact<double, uint8_t>(zolsConvert_64f8u_Sfs, {0, 0, 255});
    exact<double, int16_t>(zolsConvert_64f16s_Sfs, {-32768, 32767, 32767});
    exact<double, uint16_t>(zolsConvert_64f16u_Sfs, {0, 0, 65535});
    exact<double, int32_t>(zolsConvert_64f32s_Sfs, {0, INT32_MAX, INT32_MAX});
    // This function has an unsigned length and refuses mode 3, so modes 3 and -1 are passed on as
    // roundFin.
    exact<double, int64_t>([](const double* src, int64_t* dst, int len, RoundMode rnd, int s) {
        return zolsConvert_64f64s_Sfs(src, dst, uint32_t(len), rnd == 3 || rnd == -1 ? roundFin : rnd, s);
    }, {INT64_MIN, INT64_MIN, INT64_MIN});
}

// A few numbers that don't fit among many that do, at every length, address and distance.
template <class S, class D> void everywhere(Convert<S, D> convert) {
    for (size_t len : {1, 3, 15, 16, 17, 67, 255, 256, 1000})
        for (size_t shift : {0, 1, 4})
            for (size_t every : {5, 333, 5000}) {
                SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift << " every " << every);
                Fenced<S> src(len, shift);
                Fenced<D> out(len, shift);
                for (size_t i = 0; i < len; ++i)
                    if (i % every == every - 1) src.set(i, i % 2 ? std::numeric_limits<S>::quiet_NaN() : S(1e20));
                // Takes a getter, because the same expectations serve the separate output and the
                // one written over the source.
                auto check = [&](auto get) {
                    for (size_t i = 0; i < len; ++i) {
                        // A NaN counts as 0 here, so only functions whose `plain` result is 0 can
                        // be tested this way. The factor -3 multiplies by 8.
                        D want = std::isnan(src.get(i)) ? D(0) : rounded<D>(src.get(i), roundNearest, -3);
                        ASSERT_EQ(get(i), want) << i;
                    }
                };
                ASSERT_EQ(convert(src, out, int(len), roundNearest, -3), zolOk);
                check([&](size_t i) { return out.get(i); });
                Fenced<S> both(len, shift);
                both.copyFrom(src);
                // Works in place because D is no wider than S: going forward, result i never
                // reaches past source i. `src` stays intact for the check.
                ASSERT_EQ(convert(both, reinterpret_cast<D*>(both.data()), int(len), roundNearest, -3), zolOk);
                // The results lie densely from the start of the buffer, at i * sizeof(D), not at
                // the places of the S they came from. memcpy reads them without breaking the
                // aliasing rules.
                check([&, at = reinterpret_cast<char*>(both.data())](size_t i) {
                    D d;
                    memcpy(&d, at + i * sizeof d, sizeof d);
                    return d;
                });
            }
}

TEST(ConvertToInt, ConvertsEveryElementAlsoInPlace) {
    everywhere(zolsConvert_32f8u_Sfs);
    everywhere(zolsConvert_32f16s_Sfs);
    everywhere(zolsConvert_32f32s_Sfs);
    everywhere(zolsConvert_64f8s_Sfs);
    everywhere(zolsConvert_64f32s_Sfs);
}

TEST(ConvertToInt, LargeVectorsAreWhole) {
    // 2621443 results, 6 bytes more than 5 MiB of output.
    constexpr size_t len = (5 << 20) / sizeof(int16_t) + 3;
    for (size_t shift : {0, 2, 4})
        for (bool withNaN : {false, true}) {
            Fenced<float> src(len);
            Fenced<int16_t> out(len, shift);
            // A single NaN in the middle, so that nearly all of the vector is ordinary and the one
            // exception must still be handled.
            if (withNaN) src.set(len / 2, NAN);
            ASSERT_EQ(zolsConvert_32f16s_Sfs(src, out, int(len), roundNearest, -4), zolOk);
            for (size_t i = 0; i < len; ++i) {
                float x = src.get(i);
                // The factor -4 multiplies by 16. The expectation doesn't saturate, so the source
                // must stay within about 2047 either way.
                ASSERT_EQ(out.get(i), std::isnan(x) ? 0 : std::nearbyint(x * 16)) << shift << " " << i;
            }
        }
}

TEST(ConvertToInt, ChecksBeforeItWrites) {
    float x = 1;
    int16_t out = 5;
    // Null pointer and length 0 together: the pointer is reported.
    EXPECT_EQ(zolsConvert_32f16s_Sfs(nullptr, &out, 0, roundNearest, 0), zolErrNullPointer);
    EXPECT_EQ(zolsConvert_32f16s_Sfs(&x, nullptr, 1, roundNearest, 0), zolErrNullPointer);
    EXPECT_EQ(zolsConvert_32f16s_Sfs(&x, &out, 0, roundNearest, 0), zolErrBadLength);
    double y = 1;
    int64_t wide = 5;
    // Mode 3 is bad as well, but the length is checked first; the next call has only the mode
    // wrong.
    EXPECT_EQ(zolsConvert_64f64s_Sfs(&y, &wide, 0, 3, 0), zolErrBadLength);
    EXPECT_EQ(zolsConvert_64f64s_Sfs(&y, &wide, 1, 3, 0), zolErrBadRoundMode);
    EXPECT_EQ(out, 5);
    EXPECT_EQ(wide, 5);
}

}  // namespace
