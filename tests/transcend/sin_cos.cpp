/*
 * Fixes the results of sine and cosine bit by bit. The kernels of one result and the combined
 * kernel are first brought to one common shape, a function of source, destination and length.
 * Tables of angles are then run through all four of them, for each accuracy and both signs, and a
 * last test does the same with infinities and NaNs.
 */
#include <gtest/gtest.h>

#include <bit>
#include <functional>

#include "support/fenced.h"
#include "transcend/vector_math.h"

namespace {

// Every result of one accuracy as a function of one source and one destination.
template <class T> struct Result {
    // Only used to say in a failure message which kernel was called.
    const char* name;
    std::function<ZolResult(const T*, T*, int)> call;
};

// The order of the four entries is relied on: expectFixed matches them by index with its expected
// values.
template <class T> std::vector<Result<T>> results(int flavour) {
    auto all = [=](auto& sine, auto& cosine, auto& both) -> std::vector<Result<T>> {
        // Taking the kernel's pointer out of the table lets the closures below copy it, so they do
        // not depend on the reference parameter after the return.
        MathToTwo<T>* two = both[flavour];
        // The combined kernel needs room for both outputs, and a temporary vector takes the one
        // that is not asked for.
        auto first = [=](const T* x, T* y, int n) { return two(x, y, std::vector<T>(n).data(), n); };
        auto second = [=](const T* x, T* y, int n) { return two(x, std::vector<T>(n).data(), y, n); };
        return {{"sine", sine[flavour]}, {"cosine", cosine[flavour]}, {"sine of both", first},
                {"cosine of both", second}};
    };
    // The choice has to be made at compile time, because kernels of the other type would not
    // convert to the functions stored in Result<T>.
    if constexpr (std::is_same_v<T, float>)
        return all(own_zols_sSin_Q5_ttab, own_zols_sCos_Q5_ttab, own_zols_sSinCos_Q5_ttab);
    else
        return all(own_zols_dSin_Q5_ttab, own_zols_dCos_Q5_ttab, own_zols_dSinCos_Q5_ttab);
}

// Results that are fixed to the last bit.
template <class T> struct Fixed { T x, sine, cosine, sineOfBoth, cosineOfBoth; };

// Each row is tried with both signs of the angle. Sine is odd and cosine even, so only the sines
// change sign, and the row for 0 also checks that the sine of -0.0 is -0.0.
template <class T> void expectFixed(int flavour, std::initializer_list<Fixed<T>> cases) {
    auto all = results<T>(flavour);
    for (auto [x, sine, cosine, sineOfBoth, cosineOfBoth] : cases)
        for (T sign : {1, -1}) {
            // Listed in the order in which results() returns the kernels.
            T wanted[] = {sign * sine, cosine, sign * sineOfBoth, cosineOfBoth}, angle = sign * x, y;
            for (int i = 0; i < 4; ++i) {
                EXPECT_EQ(all[i].call(&angle, &y, 1), 0);
                EXPECT_TRUE(sameBits(y, wanted[i]))
                    << "flavour " << flavour << ", " << all[i].name << " of " << angle << " gives " << y;
            }
        }
}

TEST(SinCos, KeepsItsBits) {
    // The combined kernel may differ from the single ones: for 1e-30 its cosine is one unit below
    // 1. The small cosine at 1.5707964f is no error, since that float lies 4.37e-08 above pi/2.
    expectFixed<float>(flavourLA, {
        {0, 0, 1, 0, 1},
        {1e-30f, 1e-30f, 1, 1e-30f, 0.99999994f},
        {0x1p-24f, 0x1p-24f, 0.99999994f, 0x1p-24f, 0.99999994f},
        {1.5707964f, 0.99999994f, -4.371139e-08f, 0.99999994f, -4.371139e-08f},
        {314.15927f, 5.881255e-06f, 0.99999994f, 5.881255e-06f, 0.99999994f},
        {10000, -0.30561438f, -0.95215535f, -0.30561438f, -0.95215535f},
    });
    expectFixed<float>(flavourHA, {
        {0, 0, 1, 0, 1},
        {1, 0.84147096f, 0.54030234f, 0.84147096f, 0.54030234f},
        {1.5707964f, 1, -4.371139e-08f, 1, -4.371139e-08f},
        {3.1415927f, -8.742278e-08f, -1, -8.742278e-08f, -1},
        {10000, -0.30561438f, -0.95215535f, -0.30561438f, -0.95215535f},
    });
    expectFixed<float>(flavourEP, {
        {0, 0, 1, 0, 1},
        {1e-30f, 9.998854e-31f, 1, 9.998854e-31f, 0.9999982f},
        {1, 0.84154093f, 0.5403335f, 0.84154093f, 0.54033357f},
        {3.1415927f, -8.741275e-08f, -0.99999726f, -8.741275e-08f, -0.9999982f},
        {10000, -0.30559897f, -0.9520774f, -0.30559897f, -0.95207787f},
    });
    expectFixed<double>(flavourLA, {
        {0, 0, 1, 0, 1},
        {5e-324, 5e-324, 1, 5e-324, 0.9999999999999999},
        {1, 0.8414709848078965, 0.5403023058681397, 0.8414709848078965, 0.5403023058681397},
        {1.5707963267948966, 0.9999999999999999, 6.123233995736766e-17, 0.9999999999999999, 6.123233995736766e-17},
        {3.141592653589793, 1.2246467991473532e-16, -0.9999999999999999, 1.2246467991473532e-16, -1},
        {8388609.570796328, -0.9017546741350535, -0.43224820147177384, -0.9017546741350537, -0.4322482014717738},
    });
    // The last two angles are neighbouring doubles, 2^-36 or 1.46e-11 apart. Their sines differ by
    // 1.05e-11, which is that step times the cosine.
    expectFixed<double>(flavourHA, {
        {0, 0, 1, 0, 1},
        {5e-324, 5e-324, 1, 5e-324, 1},
        {0.7853981633974483, 0.7071067811865475, 0.7071067811865476, 0.7071067811865475, 0.7071067811865476},
        {3.141592653589793, 1.2246467991473532e-16, -1, 1.2246467991473532e-16, -1},
        {65536.00349206588, 0.6895405447410413, -0.724247082947683, 0.6895405447410413, -0.724247082947683},
        {65536.0034920659, 0.6895405447305021, -0.7242470829577171, 0.6895405447305021, -0.7242470829577171},
    });
    // At 8388609.57 the combined kernel returns the same bits as in LA, while the single kernels
    // keep to EP's lower accuracy.
    expectFixed<double>(flavourEP, {
        {0, 0, 1, 0, 1},
        {1, 0.8414709796697977, 0.5403023086701383, 0.8414709796697977, 0.5403023086701383},
        {1.5707963267948966, 0.9999999999999982, 6.123233995736757e-17, 0.9999999999999982, 6.123233995736757e-17},
        {8388609.570796328, -0.9017546735563631, -0.432248204423849, -0.9017546741350537, -0.4322482014717738},
    });
    for (int flavour = 0; flavour < 3; ++flavour) {  // Large angles take the same way at every accuracy.
        // 10000.001f is the next float after 10000, for which EP's results above still differ from
        // those of LA and HA.
        expectFixed<float>(flavour, {
            {10000.001f, -0.3065441f, -0.95185643f, -0.3065441f, -0.95185643f},
            {3.4028235e38f, -0.5218765f, 0.853021f, -0.5218765f, 0.853021f},
        });
        expectFixed<double>(flavour, {
            {1e22, -0.8522008497671888, 0.523214785395139, -0.8522008497671888, 0.523214785395139},
            {1e300, -0.8178819121159085, -0.5753861119575491, -0.8178819121159085, -0.5753861119575491},
        });
    }
}

// An infinity becomes a negative quiet NaN and reports a domain error. A signalling NaN is only
// made quiet: it keeps its sign and payload and reports nothing, so 0x7F800005 becomes 0x7FC00005.
template <class T, class Bits> void expectNoNumbers(Bits infinity, Bits quiet) {
    // Any nonzero payload without the quiet bit makes a signalling NaN, and 5 is small enough to
    // leave that bit clear.
    Bits sign = Bits(1) << (8 * sizeof(T) - 1), signalling = infinity | 5;
    struct { Bits x, result; ZolResult code; } cases[] = {
        {infinity, sign | infinity | quiet, mathErrDomain}, {sign | infinity, sign | infinity | quiet, mathErrDomain},
        {signalling, signalling | quiet, 0}, {sign | signalling, sign | signalling | quiet, 0},
    };
    for (int flavour = 0; flavour < 3; ++flavour)
        for (auto& [name, call] : results<T>(flavour))
            for (auto [x, result, code] : cases) {
                // The special value sits between two zeros, so its code has to survive the
                // ordinary element after it.
                T in[] = {0, std::bit_cast<T>(x), 0}, out[3];
                EXPECT_EQ(call(in, out, 3), code);
                // Compared as integers, because NaNs are unequal as numbers and their sign and
                // payload matter here.
                EXPECT_EQ(std::bit_cast<Bits>(out[1]), result) << flavour << ", " << name << " of " << std::hex << x;
            }
}

TEST(SinCos, InfinitiesAndNaNs) {
    // The second argument is the top bit of the fraction, which tells quiet NaNs from signalling
    // ones.
    expectNoNumbers<float, uint32_t>(0x7F800000, 0x400000);
    expectNoNumbers<double, uint64_t>(0x7FF0000000000000, 0x8000000000000);
}

}  // namespace
