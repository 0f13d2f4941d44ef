/*
 * Checks in-place products of 64-bit integers by a constant, integer or floating, against exact
 * arithmetic in a wider type or against tabulated results. The first two tests reload the operand
 * before each call, because the call overwrites it.
 */
#include <cmath>

#include "support/float_modes.h"
#include "support/scaled.h"

namespace {

TEST(Multiply64, ScalesProductsOf126Bits) {
    auto values = scaledTests::edges<int64_t>();
    std::vector<int64_t> out;
    for (int s : scaledTests::factors)
        for (int64_t val : values) {
            out = values;
            ASSERT_EQ(zolsMulC_64s_ISfs(val, out.data(), uint32_t(out.size()), s), zolOk);
            for (size_t i = 0; i < out.size(); ++i) {
                // Above a scale factor of 64 the lowest s - 64 bits of the product don't count: at
                // s = 66 a product of 7 is cut towards zero to 4 before it is scaled. The cap at
                // 126 keeps the shift at 62 or less.
                Wide product = Wide(values[i]) * val, unread = s > 64 ? Wide(1) << (std::min(s, 126) - 64) : 1;
                ASSERT_EQ(out[i], scaledTo<int64_t>(product / unread * unread, s))
                    << values[i] << " times " << val << ", scale factor " << s;
            }
        }
}

TEST(Multiply64, ReadsAFloatingConstantAsItsExactValue) {
    // Halves round to even, so 1.5 and 2.5 both give 2. Infinity acts as 2^1024: a scale factor of
    // 972 leaves 2^52, times 3. NaN acts as a huge negative number.
    struct { double val; int scaleFactor; int64_t x, want; } cases[] = {
        {0.5, 0, 3, 2}, {0.5, 0, 5, 2}, {0.5, 0, -3, -2}, {0.1, -3, 100, 80},
        {-0.0, -99, 7, 0}, {1e-300, 0, INT64_MAX, 0}, {0x1p-1074, -1074, 5, 5},
        {0x1p100, 0, 1, INT64_MAX}, {0x1p100, 0, -1, INT64_MIN}, {0x1p100, 0, 0, 0}, {0x1p100, 95, -3, -96},
        {INFINITY, 972, 3, 3LL << 52}, {NAN, 0, 1, INT64_MIN}, {NAN, 0, -1, INT64_MAX},
        {3, INT_MAX, 1, 0}, {3, INT_MIN, 1, INT64_MAX},
    };
    inEveryFloatMode([&] {  // in some, the subnormal constant compares equal to 0
        for (auto [val, scaleFactor, x, want] : cases) {
            int64_t out = x;
            EXPECT_EQ(zolsMulC_64f64s_ISfs(val, &out, 1, scaleFactor), zolOk);
            EXPECT_EQ(out, want) << x << " times " << val << ", scale factor " << scaleFactor;
        }
    });
}

TEST(Multiply64, WritesNothingWhereNothingChanges) {
    // Such a constant array normally lies in read-only memory, where even storing the same value
    // would crash the test.
    static constexpr int64_t unwritable[] = {5, -7, INT64_MIN};
    int64_t* x = const_cast<int64_t*>(unwritable);
    EXPECT_EQ(zolsMulC_64s_ISfs(1, x, 3, 0), zolOk);
    EXPECT_EQ(zolsDivC_64s_ISfs(1, x, 3, 0), zolOk);
}

TEST(Multiply64, ChecksBeforeItWrites) {
    int64_t x = 5;
    EXPECT_EQ(zolsMulC_64s_ISfs(0, nullptr, 0, 0), zolErrNullPointer);
    EXPECT_EQ(zolsMulC_64s_ISfs(0, &x, 0, 0), zolErrBadLength);
    EXPECT_EQ(zolsMulC_64f64s_ISfs(0, &x, 0, 0), zolErrBadLength);
    EXPECT_EQ(x, 5);
}

}  // namespace
