// The pieces that all families are written in.
#include <gtest/gtest.h>

#include <cmath>

#include "core/float_mode.h"
#include "core/packed.h"
#include "core/reduce.h"
#include "core/scalar.h"
#include "core/scale.h"
#include "support/fenced.h"

namespace {

// Lanes past the part repeat its last element: with n = 3, lanes 0 to 2 hold elements 0 to 2 and
// the others hold element 2 again. Storing must write back the first n alone.
template <class T> void partialVectors() {
    for (size_t n = 1; n < Vec<T>::lanes; ++n)
        for (Fence fence : {Fence::before, Fence::behind}) {
            Fenced<T> src(n, 0, fence), dst(n, 0, fence);
            auto v = Vec<T>::loadPart(src, n);
            for (size_t i = 0; i < Vec<T>::lanes; ++i) ASSERT_EQ(v[i], src.get(std::min(i, n - 1))) << n << " " << i;
            v.storePart(dst, n);
            ASSERT_TRUE(dst == src) << n;
        }
}
TEST(Vec, LoadsAndStoresPartsWithoutTouchingMore) {
    partialVectors<uint8_t>();
    partialVectors<int16_t>();
    partialVectors<float>();
    partialVectors<double>();
}

TEST(Reduce, MeetsEveryElementOnce) {
    for (size_t n = 1; n < 200; ++n)
        for (Fence fence : {Fence::before, Fence::behind}) {
            Fenced<int16_t> src(n, 0, fence);
            int64_t sum = 0;
            int16_t largest = INT16_MIN;
            for (size_t i = 0; i < n; ++i) {
                // From i = 160 on the value wraps: 160 * 331 - 20000 is 32960, which becomes
                // -32576. Longer inputs thus have their largest element, 32629 at i = 159, before
                // the end.
                int16_t x = int16_t(i * 331 - 20000);
                src.set(i, x), sum += x, largest = std::max(largest, x);
            }
            auto lanes = reduce<8>(n, Vec<int32_t>(0), [](Block<int16_t, 8> x) {
                return multiplyAddPairs(x[0], Vec<int16_t>(1));
            }, 0, static_cast<const int16_t*>(src));
            ASSERT_EQ(int64_t(lanes[0]) + lanes[1] + lanes[2] + lanes[3], sum) << n;
            struct Largest {
                Vec<int16_t> v;
                Largest operator+(Largest other) const { return {max(v, other.v)}; }
            };
            // Counting an element twice leaves a maximum as it is but spoils a sum, hence Again()
            // here and 0 above. Partial results are joined with +, which Largest turns into a
            // maximum starting from INT16_MIN.
            auto most = reduce<8>(n, Largest{INT16_MIN}, [](Block<int16_t, 8> x) { return Largest{x[0]}; }, Again(),
                                  static_cast<const int16_t*>(src));
            int16_t found = INT16_MIN;
            for (size_t i = 0; i < 8; ++i) found = std::max(found, most.v[i]);
            ASSERT_EQ(found, largest) << n;
        }
}

TEST(Scale, RoundsTheExactResultToEvenThenSaturates) {
    for (int s : {INT_MIN, -40, -16, -15, -3, -1, 0, 1, 2, 7, 16, 17, 18, 40, INT_MAX})
        for (int x = -70000; x <= 70000; x += std::abs(x) < 20 || std::abs(std::abs(x) - 32768) < 20 ? 1 : 7) {
            // Positive s divides by 2^s, negative s multiplies. Halves go to the even neighbour: 5
            // with s = 1 is 2.5 and gives 2. The clamp keeps -s from overflowing at INT_MIN, and
            // 100 places already bring each x to zero or past the limits.
            double exact = std::nearbyint(std::ldexp(double(x), -std::clamp(s, -100, 100)));
            ASSERT_EQ(scaled<int16_t>(x, s), std::clamp(exact, -32768.0, 32767.0)) << x << " " << s;
            ASSERT_EQ(scaled<uint8_t>(x, s), std::clamp(exact, 0.0, 255.0)) << x << " " << s;
        }
}

TEST(FloatMode, BorrowsTheModeAndGivesItBack) {
    unsigned normal = _mm_getcsr(), caller = 0x1F80 | FloatMode::towardsZero | FloatMode::denormals | 0x01;
    _mm_setcsr(caller);
    // volatile makes the arithmetic happen at run time and inside the scope, where the borrowed
    // mode is in force.
    volatile float two = 2, three = 3, ratio, tiny = 0x1p-140f, sum;
    {
        FloatMode mode;
        EXPECT_EQ(_mm_getcsr() & 0xFFC0, 0x1F80u);
        ratio = two / three;  // raises inexact
        sum = tiny + tiny;
    }
    // The whole register must match, sticky flags included: the inexact flag raised inside is
    // gone, the invalid flag 0x01 set before is still there.
    EXPECT_EQ(_mm_getcsr(), caller);
    _mm_setcsr(normal);
    EXPECT_EQ(ratio, 2 / 3.0f) << "rounded to nearest, which is up";
    EXPECT_EQ(sum, 0x1p-139f) << "denormals count inside";
}

TEST(PackedSpectrum, HoldsEveryBinOnce) {
    for (size_t n : {1, 2, 3, 4, 7, 8})
        for (Packing form : {Packing::perm, Packing::pack, Packing::ccs}) {
            PackedSpectrum at = packedSpectrum(form, n);
            size_t zeros = form != Packing::ccs ? 0 : n % 2 ? 1 : 2;  // imaginary parts that are always 0
            // For n = 8 with three pairs this is 1 + 6 + 1 = 8 slots, and 10 as ccs.
            EXPECT_EQ(at.slots, 1 + 2 * at.pairs + (n % 2 == 0) + zeros) << n;
            if (n % 2 == 0) {
                EXPECT_LT(at.half, at.slots) << n;
            }
        }
}

TEST(Scalar, AnswersSpecialValues) {
    EXPECT_NEAR(q5_zolsSinOne(1e22), -0.8522008497671888, 1.2e-16);
    EXPECT_TRUE(std::isnan(q5_zolsTanOne(INFINITY)));
    EXPECT_EQ(q5_zolsPowOne(NAN, 0), 1);
    EXPECT_EQ(q5_zolsPowOne(-0.0, -3), -INFINITY);
    EXPECT_EQ(q5_zolsLogOne(0), -INFINITY);
    // -0.0 compares equal to 0.0, so the sign bit has to be asked for.
    EXPECT_TRUE(std::signbit(q5_zolsAtan2One(-0.0, 1)));
}

}  // namespace
