/*
 * Compares the arctangent kernels with expected bits, flavour by flavour, since LA, HA and EP may
 * round the same angle differently. The one-argument kernels are called through expectValue(),
 * which tries both signs; the two-argument ones get a table of special cases in one call and then
 * ordinary points one at a time. Signed zeros, infinities, subnormal numbers and NaN are covered
 * along the way.
 */
#include <gtest/gtest.h>

#include <bit>
#include <cmath>

#include "support/fenced.h"
#include "transcend/vector_math.h"

namespace {

// Negative numbers give the negative result.
template <class T> void expectValue(const FlavourTable<MathOfOne<T>>& table, int flavour, T x, T wanted) {
    // Both signs go through one call. Comparing bits matters for zero, where -0 must give -0 and
    // == would accept either.
    T y[2], both[] = {x, -x};
    EXPECT_EQ(table[flavour](both, y, 2), 0);
    EXPECT_TRUE(sameBits(y[0], wanted) && sameBits(y[1], -wanted))
        << "flavour " << flavour << ": atan " << x << " = " << y[0];
}

TEST(Atan, KnownValues) {
    // EP is much coarser: its angle for 1 ends in 0a78 instead of 0fdb, 1379 units in the last
    // place or about 0.00008 lower.
    struct { float x; uint32_t LA, HA, EP; } floats[] = {
        {1, 0x3f490fdb, 0x3f490fdb, 0x3f490a78}, {INFINITY, 0x3fc90fdb, 0x3fc90fdb, 0x3fc90fdb}};
    for (auto [x, LA, HA, EP] : floats)
        for (auto [flavour, bits] : {std::pair{flavourLA, LA}, {flavourHA, HA}, {flavourEP, EP}})
            expectValue(own_zols_sAtan_Q5_ttab, flavour, x, std::bit_cast<float>(bits));
    struct { double x; uint64_t LA, HA, EP; } doubles[] = {
        {0.5, 0x3fddac670561bb4f, 0x3fddac670561bb4f, 0x3fddac6705cbbce7},
        {1, 0x3fe921fb54442d18, 0x3fe921fb54442d18, 0x3fe921fb539eb362},
        {INFINITY, 0x3ff921fb54442d18, 0x3ff921fb54442d18, 0x3ff921fb54442d18}};
    for (auto [x, LA, HA, EP] : doubles)
        for (auto [flavour, bits] : {std::pair{flavourLA, LA}, {flavourHA, HA}, {flavourEP, EP}})
            expectValue(own_zols_dAtan_Q5_ttab, flavour, x, std::bit_cast<double>(bits));
    // Further points, each for a single flavour.
    expectValue(own_zols_sAtan_Q5_ttab, flavourLA, 0.5f, std::bit_cast<float>(0x3eed6339));
    expectValue(own_zols_sAtan_Q5_ttab, flavourHA, 2.f, std::bit_cast<float>(0x3f8db70d));
    expectValue(own_zols_dAtan_Q5_ttab, flavourLA, 0.4375, std::bit_cast<double>(0x3fda64eec3cc23fc));
    expectValue(own_zols_dAtan_Q5_ttab, flavourLA, 10., std::bit_cast<double>(0x3ff789bd2c160053));

    for (int flavour : {flavourLA, flavourHA, flavourEP}) {
        expectValue(own_zols_sAtan_Q5_ttab, flavour, 0.f, 0.f);
        expectValue(own_zols_dAtan_Q5_ttab, flavour, 0., 0.);
        // For a subnormal argument EP returns it times a constant just below one, while LA and HA
        // return the argument itself. A kernel that flushed subnormals to zero would fail here.
        bool brief = flavour == flavourEP;
        expectValue(own_zols_sAtan_Q5_ttab, flavour, 1e-40f, brief ? 0.999775231f * 1e-40f : 1e-40f);
        expectValue(own_zols_dAtan_Q5_ttab, flavour, 1e-310, brief ? 0.99999999759644054 * 1e-310 : 1e-310);
        float x = NAN, y = 0;
        double xx = NAN, yy = 0;
        // NaN isn't an error: the code stays 0. The outputs start at 0, so a kernel that wrote
        // nothing would be noticed.
        EXPECT_EQ(own_zols_sAtan_Q5_ttab[flavour](&x, &y, 1) + own_zols_dAtan_Q5_ttab[flavour](&xx, &yy, 1), 0);
        EXPECT_TRUE(std::isnan(y) && std::isnan(yy)) << "flavour " << flavour;
    }
}

TEST(Atan2, KnownValues) {
    constexpr float inf = INFINITY, pi = 3.14159274f, tiny = 1e-39f;
    // Angles are for y as listed; its sign is flipped later, x keeps its own. The pairs with ratio
    // 0.5 at both ends of the range expect the same bits from every flavour, although LA gives one
    // unit more for (1, 2) below.
    struct { float y, x, angle; } cases[] = {
        {0, 0, 0}, {0, -0.0f, pi}, {0, 2, 0}, {0, -2, pi}, {0, inf, 0}, {0, -inf, pi},
        {2, 0, pi / 2}, {2, -0.0f, pi / 2}, {inf, 0, pi / 2}, {inf, -0.0f, pi / 2},
        {1e-45f, 0, pi / 2}, {0x1p-126f, -0.0f, pi / 2},
        {inf, 2, pi / 2}, {inf, -2, pi / 2}, {2, inf, 0}, {2, -inf, pi},
        {inf, inf, std::bit_cast<float>(0x3f490fdb)}, {inf, -inf, std::bit_cast<float>(0x4016cbe4)},
        {tiny, 1, tiny}, {tiny, 2 * tiny, std::bit_cast<float>(0x3eed6338)},
        {1.5e38f, 3e38f, std::bit_cast<float>(0x3eed6338)},
        {NAN, 0, NAN}, {0, NAN, NAN}, {NAN, inf, NAN}, {1, NAN, NAN},
    };
    constexpr int n = std::size(cases);
    for (int flavour : {flavourLA, flavourHA, flavourEP})
        for (float sign : {1.f, -1.f}) {
            float ys[n], xs[n], angles[n];
            // Multiplying by -1 also turns y = 0 into -0, whose angle must be -0 or -pi.
            for (int i = 0; i < n; ++i) ys[i] = sign * cases[i].y, xs[i] = cases[i].x;
            // One call for the whole table, so special and ordinary elements share registers and
            // mustn't disturb each other.
            EXPECT_EQ(own_zols_sAtan2_Q5_ttab[flavour](ys, xs, angles, n), 0);
            for (int i = 0; i < n; ++i)
                EXPECT_TRUE(std::isnan(cases[i].angle) ? std::isnan(angles[i])
                                                       : sameBits(angles[i], sign * cases[i].angle))
                    << "flavour " << flavour << ": " << ys[i] << ", " << xs[i] << " gives " << angles[i];
        }

    // Ordinary points where LA may be a unit off: (1, 1) gives it 0fda, HA 0fdb. EP isn't held to
    // exact bits here.
    struct { float y, x; uint32_t LA, HA; } exact[] = {
        {1, 1, 0x3f490fda, 0x3f490fdb}, {1, -1, 0x4016cbe4, 0x4016cbe4},
        {-1, -1, 0xc016cbe4, 0xc016cbe4}, {1, 2, 0x3eed6339, 0x3eed6338}};
    for (auto [y, x, LA, HA] : exact)
        for (auto [flavour, bits] : {std::pair{flavourLA, LA}, {flavourHA, HA}}) {
            float angle;
            own_zols_sAtan2_Q5_ttab[flavour](&y, &x, &angle, 1);
            EXPECT_EQ(std::bit_cast<uint32_t>(angle), bits) << y << " " << x;
        }
}

}  // namespace
