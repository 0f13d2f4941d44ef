/*
 * Checks magnitudes, power spectra, angles and conversions between polar and Cartesian form, for
 * points stored interleaved and as two separate vectors. Floating-point sweeps allow a stated
 * number of units from a reference computed in a wider type, while scaled integer results must
 * match exactly. Conversions are also run there and back, and in place with the output over the
 * input. Tables pin down infinities, NaN, signed zeros, saturation and which argument error is
 * reported first.
 */
#include <gtest/gtest.h>

#include <cerrno>
#include <cmath>

#include "support/accuracy.h"
#include "support/float_modes.h"
#include "support/sweep.h"
#include "zols.h"

namespace {

constexpr double pi = M_PI;

template <class C, class T> void split(Fenced<C>& z, Fenced<T>& re, Fenced<T>& im) {
    for (size_t i = 0; i < z.length(); ++i) re.set(i, z.get(i).re), im.set(i, z.get(i).im);
}

// Interleaved and in two vectors, at every length and at odd addresses: within so many units of the exact value.
template <class C, class T, class D>
void sweepParts(ZolResult (*interleaved)(const C*, D*, int), ZolResult (*apart)(const T*, const T*, D*, int),
                double units, auto exact) {
    // z, im and the first output move with shift while re and the second output stay put, so one
    // call sees pointers of differing alignment. The two forms are each held to the bound, not to
    // each other.
    for (size_t len : {1, 2, 3, 4, 5, 7, 8, 9, 16, 17, 31, 33, 300})
        for (size_t shift : {0, 1, 4}) {
            Fenced<C> z(len, shift);
            Fenced<T> re(len), im(len, shift);
            Fenced<D> first(len, shift), second(len);
            split(z, re, im);
            ASSERT_EQ(interleaved(z, first, int(len)), zolOk);
            ASSERT_EQ(apart(re, im, second, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) {
                auto want = exact(Wider<D>(re.get(i)), Wider<D>(im.get(i)));
                ASSERT_LE(unitsOff(first.get(i), want), units) << i << " of " << len << ": " << first.get(i);
                ASSERT_LE(unitsOff(second.get(i), want), units) << i << " of " << len << ": " << second.get(i);
            }
        }
}

TEST(Polar, MagnitudesPowersAndAnglesAreExactEnough) {
    auto magnitude = [](auto x, auto y) { return std::hypot(x, y); };
    auto power = [](auto x, auto y) { return x * x + y * y; };
    auto angle = [](auto x, auto y) { return std::atan2(y, x); };
    sweepParts(zolsMagnitude_32fc, zolsMagnitude_32f, 3.1, magnitude);
    sweepParts(zolsMagnitude_64fc, zolsMagnitude_64f, 4, magnitude);
    sweepParts(zolsMagnitude_16sc32f, zolsMagnitude_16s32f, 3.1, magnitude);
    sweepParts(zolsPowerSpectr_32fc, zolsPowerSpectr_32f, 1.5, power);
    sweepParts(zolsPowerSpectr_64fc, zolsPowerSpectr_64f, 1.5, power);
    // Half a unit is the most that a single rounding to nearest can lose. The exact sum can reach
    // 2^31, more bits than a float holds, so that one rounding can't be avoided.
    sweepParts(zolsPowerSpectr_16sc32f, zolsPowerSpectr_16s32f, 0.5, power);
    sweepParts(zolsPhase_32fc, zolsPhase_32f, 4, angle);
    sweepParts(zolsPhase_64fc, zolsPhase_64f, 4, angle);
    sweepParts(zolsPhase_16sc32f, zolsPhase_16s32f, 8, angle);
}

TEST(Polar, MagnitudesBeyondTheSquaresAreInfiniteOrWhole) {
    Cplx32f z[9] = {{3e19f, 4e19f}, {0, 0}, {1e-30f, 0}, {INFINITY, 1}, {3, 4}, {3, 4}, {NAN, 0}, {-0.0f, 0}, {3, 4}};
    float m[9], re = 3e19f, im = 4e19f, turn;
    double wide[] = {3e200, 4e200}, wideSize;
    // Infinity is required in each mode, although IEEE arithmetic that rounds toward zero turns an
    // overflow into the largest finite number. 3e19 squared is 9e38 and overflows a float, even
    // though the magnitude 5e19 would fit. The checks on m further down read what the last mode
    // left there.
    inEveryFloatMode([&] {
        EXPECT_TRUE(zolsMagnitude_32f(&re, &im, m, 1) == zolOk && m[0] == INFINITY);
        EXPECT_TRUE(zolsMagnitude_64f(wide, wide + 1, &wideSize, 1) == zolOk && wideSize == INFINITY);
        EXPECT_TRUE(zolsCartToPolar_32fc(z, m, &turn, 1) == zolOk && m[0] == INFINITY);
        ASSERT_EQ(zolsMagnitude_32fc(z, m, 9), zolOk);
        EXPECT_EQ(m[0], INFINITY);
    });
    // The squares are 2^128 - 2^105 + 2^80 and 2^104. Their sum rounds to 2^128 - 2^104, the
    // largest float, so any larger sum risks infinity. Its root lies just under halfway between re
    // and 2^64, hence re.
    const Cplx32f largest = {0x1.fffffep63f, 0x1p52f};  // whose squares just fit
    EXPECT_TRUE(zolsMagnitude_32fc(&largest, &turn, 1) == zolOk && turn == largest.re);
    EXPECT_TRUE(sameBits(m[1], 0.0f));
    EXPECT_EQ(m[3], INFINITY);
    EXPECT_TRUE(std::isnan(m[6]));
    EXPECT_TRUE(sameBits(m[4], m[8]));
    // The same point gave infinity through the two-vector function above. The interleaved forms
    // must return the finite 5e200, within a relative 2e-16.
    Cplx64f large = {3e200, 4e200};
    double size, angle;
    ASSERT_EQ(zolsMagnitude_64fc(&large, &size, 1), zolOk);
    EXPECT_NEAR(size, 5e200, 1e185);
    ASSERT_EQ(zolsCartToPolar_64fc(&large, &size, &angle, 1), zolOk);
    EXPECT_NEAR(size, 5e200, 1e185);
}

TEST(Polar, AnglesOfSpecialPoints) {
    // Some rows differ from std::atan2: {0, -0.0} and {INFINITY, -2} expect +0 instead of -0, and
    // {-0.0, -0.0} expects +0 instead of -pi. {1, -0.0} does keep its negative zero.
    struct { double re, im, angle; } rows[] = {
        {0, -0.0, 0}, {-0.0, -0.0, 0}, {0, 5, pi / 2}, {-0.0, -5, -pi / 2}, {-1, 0, pi}, {-1, -0.0, -pi},
        {1, -0.0, -0.0},
        {INFINITY, -INFINITY, -pi / 4}, {-INFINITY, INFINITY, 3 * pi / 4}, {INFINITY, -2, 0}, {-INFINITY, -2, -pi},
        {3, INFINITY, pi / 2}, {3, NAN, NAN}, {NAN, 0, NAN}, {INFINITY, NAN, NAN}, {5e-324, 5e-324, pi / 4},
    };
    for (auto& row : rows) {
        Cplx64f z[3] = {{1, 1}, {row.re, row.im}, {row.re, row.im}};
        double angle[3];
        ASSERT_EQ(zolsPhase_64fc(z, angle, 3), zolOk);
        EXPECT_NEAR(angle[0], pi / 4, 1e-14);
        for (int i : {1, 2}) {
            if (std::isnan(row.angle)) EXPECT_TRUE(std::isnan(angle[i])) << row.re << " " << row.im;
            else EXPECT_NEAR(angle[i], row.angle, 1e-14) << row.re << " " << row.im;
            // EXPECT_NEAR can't tell -0 from +0, so the sign bit is compared as well. The sign of
            // a NaN result is ignored.
            bool negative = std::signbit(angle[i]) && !std::isnan(row.angle);
            EXPECT_EQ(negative, std::signbit(row.angle)) << row.re << " " << row.im;
        }
    }
}

TEST(Polar, FloatAnglesHeedTheSignsOfZeros) {
    // Here the zeros do follow std::atan2, unlike in the table for interleaved doubles: {0, -0.0f}
    // gives -0 and {-0.0f, -0.0f} gives -pi.
    struct { float re, im, angle; } rows[] = {
        {0, 0, 0}, {0, -0.0f, -0.0f}, {-0.0f, 0, float(pi)}, {-0.0f, -0.0f, float(-pi)}, {INFINITY, -2, -0.0f},
        {0, 1e-45f, float(pi / 2)}, {-1e-45f, 1e-45f, float(3 * pi / 4)}, {3e38f, -3e38f, float(-pi / 4)},
        {2, NAN, NAN},
    };
    for (auto& row : rows) {
        float angle;
        ASSERT_EQ(zolsPhase_32f(&row.re, &row.im, &angle, 1), zolOk);
        if (std::isnan(row.angle)) EXPECT_TRUE(std::isnan(angle));
        else EXPECT_NEAR(angle, row.angle, 3e-7) << row.re << " " << row.im;
        EXPECT_EQ(std::signbit(angle) && !std::isnan(angle), std::signbit(row.angle)) << row.re << " " << row.im;
    }
}

constexpr int16_t low = -32768, high = 32767;

TEST(Polar, ScaledMagnitudesAndPowersAreExact) {
    std::vector<Cplx16s> z;
    for (int x : {-32768, -32767, -16385, -300, -3, -1, 0, 1, 2, 5, 7, 181, 16384, 23170, 32767})
        for (int y = -32768; y <= 32767; y += 255) z.push_back({int16_t(x), int16_t(y)});
    // The grid's y values nearest zero are -128 and 127, so points on or beside the axis have to
    // be added by hand.
    for (int16_t x : {0, 1, 3}) z.push_back({x, 0}), z.push_back({x, 1});
    std::vector<int16_t> re, im, out(z.size()), apart(z.size());
    for (Cplx16s x : z) re.push_back(x.re), im.push_back(x.im);
    for (int s : {INT_MIN, -16, -15, -14, -8, -7, -1, 0, 1, 2, 7, 14, 15, 16, 17, 31, 32, INT_MAX}) {
        ASSERT_EQ(zolsMagnitude_16sc_Sfs(z.data(), out.data(), int(z.size()), s), zolOk);
        for (size_t i = 0; i < z.size(); ++i) {
            long double sum = (long double)(z[i].re) * z[i].re + (long double)(z[i].im) * z[i].im;
            // Magnitudes round to nearest with halves to even, whereas the powers below are cut
            // off: {7, 127} has the power 16178, and at s = 14 that is 0.987 and gives 0.
            long double want = std::nearbyint(std::scalbn(std::sqrt(sum), -std::clamp(s, -99, 99)));
            ASSERT_EQ(out[i], std::min<long double>(want, high)) << z[i].re << " " << z[i].im << " at " << s;
        }
        ASSERT_EQ(zolsMagnitude_16s_Sfs(re.data(), im.data(), apart.data(), int(z.size()), s), zolOk);
        ASSERT_EQ(apart, out);
        ASSERT_EQ(zolsPowerSpectr_16sc_Sfs(z.data(), out.data(), int(z.size()), s), zolOk);
        for (size_t i = 0; i < z.size(); ++i) {
            long double sum = (long double)(z[i].re) * z[i].re + (long double)(z[i].im) * z[i].im;
            long double want = std::floor(std::scalbn(sum, -std::clamp(s, -99, 99)));
            ASSERT_EQ(out[i], std::min<long double>(want, high)) << z[i].re << " " << z[i].im << " at " << s;
        }
        ASSERT_EQ(zolsPowerSpectr_16s_Sfs(re.data(), im.data(), apart.data(), int(z.size()), s), zolOk);
        ASSERT_EQ(apart, out);
    }
    // INT32_MIN in both parts has the magnitude 3037000499.98, which saturates at s = 0, gives
    // 1518500250 at s = 1 and 1 at s = 32. With one part zero, s = 32 makes exactly a half, which
    // goes to the even 0.
    struct { int s; Cplx32s z; int32_t magnitude; } rows[] = {
        {0, {3, 4}, 5},        {0, {INT32_MIN, INT32_MIN}, INT32_MAX},  {32, {INT32_MIN, INT32_MIN}, 1},
        {1, {3, 0}, 2},        {1, {INT32_MIN, INT32_MIN}, 1518500250}, {33, {INT32_MIN, INT32_MIN}, 0},
        {32, {INT32_MIN, 0}, 0}, {-30, {1, 1}, 1518500250}, {-31, {1, 0}, INT32_MAX},
        {INT_MIN, {0, 0}, 0},  {INT_MAX, {7, 7}, 0},
    };
    for (auto& row : rows) {
        inEveryFloatMode([&] {
            int32_t m;
            ASSERT_EQ(zolsMagnitude_32sc_Sfs(&row.z, &m, 1, row.s), zolOk);
            EXPECT_EQ(m, row.magnitude) << row.z.re << " " << row.z.im << " at " << row.s;
        });
    }
}

TEST(Polar, ScaledAngles) {
    struct { int s; int16_t re, im, angle; } rows[] = {
        {0, -1, 0, 3}, {0, 0, 7, 2}, {0, 0, -7, -2}, {0, 0, 0, 0}, {0, 1, 1, 1}, {0, 100, 52, 1}, {0, low, low, -2},
        {1, -1, 0, 2}, {2, -1, 1, 1}, {2, 1, 1, 0}, {3, -1, 0, 0}, {INT_MAX, -1, 0, 0},
        {-14, 0, -1, -25736}, {-14, -1, 0, high}, {-14, 1, 0, 0},
        {-29, 1, 0, 0}, {-29, 0, 1, high}, {INT_MIN, 0, -1, low}, {-1, 0, 0, 0},
    };
    const NoFloatExceptions expected;
    for (auto& row : rows) {
        int16_t re[9], im[9], angle[9];
        // Places 0 and 8 hold the row, and the seven between hold the point (1, 0), whose angle is
        // 0 at any scale.
        for (int i = 0; i < 9; ++i) re[i] = i % 8 ? 1 : row.re, im[i] = i % 8 ? 0 : row.im;
        ASSERT_EQ(zolsPhase_16s_Sfs(re, im, angle, 9, row.s), zolOk);
        for (int i : {0, 8}) EXPECT_EQ(angle[i], row.angle) << row.re << " " << row.im << " at " << row.s;
        EXPECT_EQ(angle[1], 0);
    }
    // Within that range the caller's mode applies: pi / 4 / 4 is 0.196 and goes up to 1, and 2^28
    // / 32767 is 8192.25 and goes up to 8193. At s = 3 the mode no longer counts, so 0.098 gives
    // 0.
    fesetround(FE_UPWARD);  // which counts from -28 to 2
    for (auto [s, x, want] : {std::array{2, 1, 1}, {3, 1, 0}, {-28, 32767, 8193}}) {
        const Cplx16s z = {int16_t(x), 1};
        int16_t angle;
        EXPECT_TRUE(zolsPhase_16sc_Sfs(&z, &angle, 1, s) == zolOk && angle == want) << angle << " at " << s;
    }
    fesetround(FE_TONEAREST);
}

template <class T> void thereAndBack(auto toPolar, auto toCartesian, double tolerance) {
    constexpr size_t len = 600;
    Fenced<T> re(len), im(len, 4), magnitude(len), angle(len), x(len), y(len);
    im.randomize(3), x.copyFrom(re), y.copyFrom(im);
    ASSERT_EQ(toPolar(re, im, magnitude, angle, len), zolOk);
    ASSERT_EQ(toPolar(x, y, x, y, len), zolOk) << "in place";
    EXPECT_TRUE(x == magnitude && y == angle);
    // Must run before the in-place call below, which overwrites magnitude and angle, the input of
    // both.
    ASSERT_EQ(toCartesian(magnitude, angle, x, y, len), zolOk);
    ASSERT_EQ(toCartesian(magnitude, angle, magnitude, angle, len), zolOk) << "in place";
    EXPECT_TRUE(x == magnitude && y == angle);
    for (size_t i = 0; i < len; ++i) {
        ASSERT_NEAR(x.get(i), re.get(i), tolerance);
        ASSERT_NEAR(y.get(i), im.get(i), tolerance);
    }
}

TEST(Polar, ConvertsThereAndBack) {
    thereAndBack<float>(zolsCartToPolar_32f, zolsPolarToCart_32f, 1e-5);
    thereAndBack<double>(zolsCartToPolar_64f, zolsPolarToCart_64f, 1e-13);
    Cplx64f z[300], back[300];
    double magnitude[300], angle[300];
    for (int i = 0; i < 300; ++i) z[i] = {std::cos(i) * i, std::sin(3 * i) * 7};
    ASSERT_EQ(zolsCartToPolar_64fc(z, magnitude, angle, 300), zolOk);
    ASSERT_EQ(zolsPolarToCart_64fc(magnitude, angle, back, 300), zolOk);
    for (int i = 0; i < 300; ++i) ASSERT_NEAR(std::hypot(z[i].re - back[i].re, z[i].im - back[i].im), 0, 1e-11);
    Cplx32f point = {-3, 0};
    float size, direction;
    ASSERT_EQ(zolsCartToPolar_32fc(&point, &size, &direction, 1), zolOk);
    EXPECT_TRUE(size == 3 && direction == float(pi));

    // At angle scale 12 these stand for 0, pi and pi / 2, since 12868 / 4096 is 3.1416.
    int16_t sizes[] = {100, 100, 100}, angles[] = {0, 12868, 6434};
    Cplx16s points[3], far[3];
    ASSERT_EQ(zolsPolarToCart_16sc_Sfs(sizes, angles, points, 3, 0, 12), zolOk);
    EXPECT_TRUE(sameBits(points[0], Cplx16s{100, 0}));
    EXPECT_TRUE(sameBits(points[1], Cplx16s{-100, 0}));
    EXPECT_TRUE(sameBits(points[2], Cplx16s{0, 100}));
    errno = 0;
    // INT_MIN blows the sizes up to saturation and INT_MAX shrinks the angles to 0, which leaves
    // (32767, 0). Even such factors mustn't touch errno.
    ASSERT_EQ(zolsPolarToCart_16sc_Sfs(sizes, angles, far, 3, INT_MIN, INT_MAX), zolOk);
    for (Cplx16s point : far) EXPECT_TRUE(sameBits(point, Cplx16s{32767, 0}));
    EXPECT_EQ(errno, 0);
    // Cleared so that the 12868 checked at the end can only come from the next call.
    angles[1] = 0;
    // Three magnitudes go over the first one and a half points, so points[0].im receives the
    // second magnitude. The input has to be read before these writes reach it.
    ASSERT_EQ(zolsCartToPolar_16sc_Sfs(points, &points[0].re, angles, 3, 0, -12), zolOk) << "in place";
    EXPECT_EQ(points[0].im, 100);
    EXPECT_EQ(angles[1], 12868);
}

// Points at angles of every size, next to each other, in both forms.
template <class C, class T>
void expectPoints(ZolResult (*interleaved)(const T*, const T*, C*, int),
                  ZolResult (*apart)(const T*, const T*, T*, T*, int)) {
    auto angles = everySize<T>(T(1e-9), std::numeric_limits<T>::max());
    angles[0] = INFINITY;
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<T> size(len), angle(len, shift), re(len), im(len, shift);
        Fenced<C> z(len, shift);
        // The stride of 7919 puts angles of very different size side by side, with alternating
        // signs. Place 0 picks angles[0], so each length starts with an infinite angle.
        for (size_t i = 0; i < len; ++i) angle.set(i, angles[i * 7919 % angles.size()] * (i % 2 ? -1 : 1));
        ASSERT_EQ(apart(size, angle, re, im, int(len)), zolOk);
        ASSERT_EQ(interleaved(size, angle, z, int(len)), zolOk);
        for (size_t i = 0; i < len; ++i) {
            Wider<T> r = size.get(i), a = angle.get(i);
            ASSERT_LE(unitsOff(re.get(i), r * std::cos(a)), 3) << a;
            ASSERT_LE(unitsOff(im.get(i), r * std::sin(a)), 3) << a;
            // Interleaved output must equal the separate one bit for bit, which makes the accuracy
            // checks above count for both.
            ASSERT_TRUE(sameBits(z.get(i), C{re.get(i), im.get(i)})) << a;
        }
    });
}

TEST(Polar, PointsAtAnyAngle) {
    expectPoints<Cplx32f>(zolsPolarToCart_32fc, zolsPolarToCart_32f);
    expectPoints<Cplx64f>(zolsPolarToCart_64fc, zolsPolarToCart_64f);
}

TEST(Polar, ChecksEveryPointerBeforeItWrites) {
    float re = 3, im = 4, magnitude = 7, angle = 8;
    // Which error wins differs by function and is pinned here: zolsCartToPolar_32f and
    // zolsPhase_64f report a null pointer ahead of a zero length, zolsPhase_32f and the
    // interleaved ones below the length first.
    EXPECT_EQ(zolsCartToPolar_32f(&re, &im, nullptr, &angle, 1), zolErrNullPointer);
    EXPECT_EQ(zolsCartToPolar_32f(&re, &im, &magnitude, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsCartToPolar_32f(&re, &im, &magnitude, &angle, 0), zolErrBadLength);
    EXPECT_EQ(zolsPolarToCart_32f(&re, &im, &magnitude, nullptr, 1), zolErrNullPointer);
    EXPECT_TRUE(magnitude == 7 && angle == 8);
    EXPECT_EQ(zolsPhase_32f(nullptr, &im, &angle, 0), zolErrBadLength) << "the length first";
    EXPECT_EQ(zolsMagnitude_64fc(nullptr, nullptr, 0), zolErrBadLength) << "the length first";
    EXPECT_EQ(zolsCartToPolar_64fc(nullptr, nullptr, nullptr, 0), zolErrBadLength) << "the length first";
    EXPECT_EQ(zolsPhase_64f(nullptr, nullptr, nullptr, 0), zolErrNullPointer);
}

}  // namespace
