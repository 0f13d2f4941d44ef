/*
 * Tests raising an array of doubles to one shared exponent. Most cases go through a helper that
 * sends a single base to the kernel of a given flavour, checks its code and hands back the result
 * for an exact comparison. The remaining tests use a mixed array, to see that special bases leave
 * the others alone, and bad arguments over exponents of several kinds.
 */
#include <gtest/gtest.h>

#include <array>
#include <cmath>

#include "support/fenced.h"
#include "transcend/vector_math.h"

namespace {

constexpr double inf = INFINITY, tiny = 0x1p-1074, largest = std::numeric_limits<double>::max();

// A wrong code is recorded as a failure here, but the result is still returned for the caller to
// compare.
double power(AccuracyFlavour flavour, double x, double y, ZolResult code = 0) {
    double result;
    EXPECT_EQ(own_zols_dPowx_Q5_ttab[flavour](&x, &result, 1, y), code) << x << " to the power of " << y;
    return result;
}

TEST(PowDouble, KnownResults) {
    // LA and HA may differ in the last digit, as for 0.5 to the -3.7. The powers of two walk the
    // ends of the range: -1074 gives the smallest subnormal, -1075 is halfway to zero and rounds
    // there, and 1024 overflows to infinity with code 0.
    struct { double x, y, la, ha; } cases[] = {
        {2, 0.3, 1.2311444133449163, 1.2311444133449163}, {10, 2.5, 316.22776601683796, 316.22776601683796},
        {0.5, -3.7, 12.996038341699771, 12.99603834169977}, {7, 0.1, 1.2148140440390671, 1.214814044039067},
        {largest, 0.25, 0x1p256, 0x1p256}, {1, 3.3, 1, 1},
        {123.456, -7.89, 3.1475216724926214e-17, 3.1475216724926214e-17},
        {2, 1021.9995117187499, 4.4927120179589737e+307, 4.4927120179589737e+307},
        {2, 1021.99951171875, 4.492712017959328e+307, 4.492712017959328e+307},
        {2, -1021.99951171875, 2.225827063926119e-308, 2.225827063926119e-308},
        {2, -1074, tiny, tiny}, {2, -1075, 0, 0}, {2, 1023, 0x1p1023, 0x1p1023}, {2, 1024, inf, inf}, {10, -400, 0, 0},
    };
    for (auto [x, y, la, ha] : cases) {
        EXPECT_EQ(power(flavourLA, x, y), la) << x << " to the power of " << y;
        EXPECT_EQ(power(flavourHA, x, y), ha) << x << " to the power of " << y;
    }
    EXPECT_EQ(power(flavourEP, 2, 0.3), 1.2311444214528167);
    EXPECT_EQ(power(flavourEP, 0.5, -3.7), 12.996038427279215);
    EXPECT_EQ(power(flavourEP, 2, 1000), 1.0715085995136246e301);
    EXPECT_EQ(power(flavourEP, 2, 1242.5 / 2048), 1.522760933890855);  // the entry off the table's rule
}

TEST(PowDouble, SpecialValues) {
    // One bit per flavour, at the position of the flavour's number, so a row can apply to some
    // accuracies only.
    enum { la = 1, ha = 2, ep = 4, all = 7 };
    // Neighbouring rows mark where one treatment ends. An exponent of exactly 0.5 keeps the sign
    // of -0.0 and refuses -inf, while the next double above it gives 0 and inf. In EP, 1 / 3.0
    // counts as a true third, so -8 has the root -2 where LA and HA give NaN.
    struct { int flavours; double x, y, result; ZolResult code; } cases[] = {
        // No base is special where a formula answers alone.
        {all, NAN, -0.0, 1, 0}, {all, -inf, 0, 1, 0}, {all, -0.0, 1, -0.0, 0}, {all, 1e200, 2, inf, 0},
        // Not a number, and one.
        {all, 1, NAN, 1, 0}, {all, 2, -NAN, -NAN, 0}, {all, NAN, 3.5, NAN, 0}, {all, -NAN, inf, -NAN, 0},
        {all, 1, inf, 1, 0},
        // Zeros.
        {all, 0, -inf, inf, 19}, {all, -0.0, -3.5, inf, 19}, {all, -0.0, 11, -0.0, 0}, {all, -0.0, 12, 0, 0},
        {all, -0.0, -5, -inf, 19},
        {ha, -0.0, -3, -inf, 19}, {la | ep, -0.0, -3, -inf, 18}, {ha, 0, -2, inf, 19}, {la | ep, 1e-200, -2, inf, 18},
        {ha, 1e-200, -2, inf, 0},
        {all, -0.0, -1, -inf, 18}, {all, -0.0, 0.5, -0.0, 0}, {all, -0.0, 0.5000000000000001, 0, 0},
        {all, -0.0, -0.5, -inf, 18}, {all, -0.0, 1.5, 0, 0},
        // Negative numbers.
        {all, -4, 2.5, -NAN, 19}, {all, -4, 0.5, -NAN, 19}, {all, -4, -0.5, -NAN, 19}, {all, -4, 1.5, -NAN, 19},
        {all, -2, 3, -8, 0},
        {all, -1, 1e300, 1, 0}, {all, -1, 12345, -1, 0}, {all, -1, -inf, 1, 0}, {all, -2, 0x1p60, inf, 0},
        {all, -1e-310, 11, -0.0, 0},
        {ha | la, -8, 1 / 3.0, -NAN, 19}, {ep, -8, 1 / 3.0, -2, 0}, {ep, -8, -1 / 3.0, -0.5, 0},
        {ep, -8, 2 / 3.0, 4, 0},
        // Infinities.
        {all, -inf, 11, -inf, 0}, {all, -inf, -11, -0.0, 0}, {all, -inf, 0.5000000000000001, inf, 0},
        {all, -inf, 0.5, -NAN, 19},
        {all, inf, 2.5, inf, 0}, {all, inf, -2.5, 0, 0}, {all, -0.5, inf, 0, 0}, {all, 0.5, -inf, inf, 0},
        {all, -2, inf, inf, 0},
        {all, -inf, -0.5, -NAN, 19}, {all, -inf, 1.5, -NAN, 19}, {all, -inf, -1, -0.0, 0}, {ep, -inf, 2 / 3.0, inf, 0},
        {ep, -inf, -1 / 3.0, -0.0, 0},
    };
    for (auto [flavours, x, y, result, code] : cases)
        for (auto flavour : {flavourLA, flavourHA, flavourEP})
            if (flavours >> flavour & 1) {
                double r = power(flavour, x, y, code);
                EXPECT_TRUE(sameBits(r, result)) << x << " to the power of " << y << " gives " << r << " " << flavour;
            }
}

// Puts a negative base, zero, a subnormal, infinity and NaN between ordinary bases in one call.
TEST(PowDouble, RareElementsLeaveTheirNeighboursAlone) {
    double x[] = {4, -4, 0, 9, 1e-310, inf, NAN, 2, 3}, nan = -NAN;
    std::array<double, 9> y;
    EXPECT_EQ(q5_zolsPowx_64f_A53(x, y.data(), 9, 2.5), mathErrDomain);
    EXPECT_TRUE(sameBits(y[1], nan));
    EXPECT_TRUE(std::isnan(y[6]));
    // NaN equals nothing, itself included, so the two checked elements are cleared before the
    // whole array is compared.
    y[1] = y[6] = 0;
    EXPECT_EQ(y, (std::array{32.0, 0.0, 0.0, 243.0, 0.0, inf, 0.0, 5.656854249492381, 15.588457268119896}));
}

// The list mixes exponents that have formulas of their own with general ones, since each way
// through the kernel has to make these checks.
TEST(PowDouble, EveryExponentChecksItsArguments) {
    double x = 5;
    for (double y : {0.0, 1.0, 2.0, -2.0, -1.0, 0.5, -0.5, 1.5, 1 / 3.0, 2.5})
        for (auto kernel : own_zols_dPowx_Q5_ttab) {
            // Both pointers are null as well, so this fixes the order: the length is judged before
            // the pointers.
            EXPECT_EQ(kernel(nullptr, nullptr, 0, y), zolErrBadLength);
            EXPECT_EQ(kernel(nullptr, &x, 1, y), zolErrNullPointer);
            EXPECT_EQ(x, 5);
        }
}

}  // namespace
