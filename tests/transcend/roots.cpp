/*
 * Tests cube roots of floats, square roots of doubles and magnitudes of complex doubles. Each
 * function has a list of special values on which its flavours must agree to the bit. Cube roots
 * are also compared with constants for each accuracy, and magnitudes with std::hypot in long
 * double on random numbers of widely varying size.
 */
#include <gtest/gtest.h>

#include <array>

#include "support/accuracy.h"
#include "support/fenced.h"
#include "transcend/vector_math.h"

namespace {

constexpr double inf = INFINITY, tiny = 0x1p-1074, largest = std::numeric_limits<double>::max();

TEST(CbrtFloat, KnownResults) {
    float x[] = {8, 27, 0.125f, -8, 1000, 1, 0x1p-126f};
    std::array<float, 7> y;
    // Only HA gives exact roots for all the cubes here: LA misses 3 by two units for 27, and EP is
    // off from about the fifth digit.
    for (auto [flavour, results] : {std::pair{flavourLA, std::array{2.f, 2.99999952f, 0.5f, -2.f, 10.f, 1.f, 0x1p-42f}},
                                    {flavourHA, {2.f, 3.f, 0.5f, -2.f, 10.f, 1.f, 0x1p-42f}},
                                    {flavourEP, {2.00005341f, 3.00002813f, 0.500013351f, -2.00005341f, 10.f, 1.0000267f,
                                                  2.27379747e-13f}}}) {
        EXPECT_EQ(own_zols_sCbrt_Q5_ttab[flavour](x, y.data(), 7), 0);
        EXPECT_EQ(y, results) << flavour;
    }
    float special[] = {0, -0.0f, INFINITY, -INFINITY, NAN, 1e-45f, -1e-45f, 1.1754942e-38f};
    // The root expected for 1e-45f, the smallest subnormal, written as bits to fix it exactly.
    float smallest = std::bit_cast<float>(0x26A14518);
    float results[] = {0, -0.0f, INFINITY, -INFINITY, NAN, smallest, -smallest, 2.2737366e-13f};
    for (auto kernel : own_zols_sCbrt_Q5_ttab) {
        float z[8];
        EXPECT_EQ(kernel(special, z, 8), 0);
        for (int i = 0; i < 8; ++i) EXPECT_TRUE(sameBits(z[i], results[i])) << special[i] << " gives " << z[i];
    }
}

TEST(SqrtDouble, SpecialValues) {
    for (auto kernel : own_zols_dSqrt_Q5_ttab) {
        // The three negative numbers stand last, so that the second call, with a length of 5,
        // covers only zeros, infinity and NaNs and must return 0. The root of -0.0 stays -0.0 and
        // is no error.
        double x[] = {0, -0.0, inf, NAN, -NAN, -1, -tiny, -inf}, y[8];
        double results[] = {0, -0.0, inf, NAN, -NAN, -NAN, -NAN, -NAN};
        EXPECT_EQ(kernel(x, y, 8), mathErrDomain);
        for (int i = 0; i < 8; ++i) EXPECT_TRUE(sameBits(y[i], results[i])) << x[i] << " gives " << y[i];
        EXPECT_EQ(kernel(x, y, 5), 0);
    }
}

TEST(MagnitudeDouble, IsAccurateAtEverySize) {
    // A fixed seed gives the same numbers in each run.
    std::mt19937_64 random(1);
    std::vector<Cplx64f> z(50000);
    std::vector<double> r(z.size());
    for (auto& [re, im] : z) {
        // Exponents from -1000 to 999 reach sizes whose squares would overflow or vanish in a
        // double. The second part is up to 39 binary places smaller still, and the swap lets
        // either part be the larger.
        int exponent = int(random() % 2000) - 1000;
        re = std::ldexp(double(int64_t(random())), exponent - 64);
        im = std::ldexp(double(int64_t(random())), exponent - 64 - int(random() % 40));
        if (random() % 2) std::swap(re, im);
    }
    for (auto [flavour, units] : {std::pair{flavourLA, 1.3}, {flavourHA, 0.6}, {flavourEP, 1.3}}) {
        EXPECT_EQ(own_zols_zAbs_Q5_ttab[flavour](z.data(), r.data(), int(z.size())), 0);
        for (size_t i = 0; i < z.size(); ++i) {
            auto [re, im] = z[i];
            ASSERT_LT(unitsOff(r[i], std::hypot((long double)(re), (long double)(im))), units) << re << " " << im;
        }
    }
}

TEST(MagnitudeDouble, SpecialValues) {
    // An infinite part outweighs a NaN in the other. With two NaNs the real part's sign is kept,
    // and overflow to infinity still returns 0.
    struct { Cplx64f z; double result; } cases[] = {
        {{0, 0}, 0}, {{-0.0, -0.0}, 0}, {{-0.0, 0x1p-40}, 0x1p-40}, {{tiny, 0}, tiny}, {{largest, largest}, inf},
        {{largest, 0}, largest},
        {{inf, NAN}, inf}, {{NAN, -inf}, inf}, {{-inf, 3}, inf}, {{3, inf}, inf}, {{-NAN, 3}, -NAN}, {{3, NAN}, NAN},
        {{-NAN, NAN}, -NAN},
    };
    for (auto kernel : own_zols_zAbs_Q5_ttab)
        for (auto [z, result] : cases) {
            double r;
            EXPECT_EQ(kernel(&z, &r, 1), 0);
            EXPECT_TRUE(sameBits(r, result)) << z.re << " " << z.im << " gives " << r;
        }
}

}  // namespace
