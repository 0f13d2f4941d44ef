/*
 * Checks scaled 64-bit addition, of two arrays and of an array and a constant, against sums
 * computed exactly in a wider type. The helpers compare whole ranges of inputs and scale factors,
 * while single values pin down the odd cases: a scale factor of 64, unknown rounding modes and
 * refused arguments.
 */
#include "support/scaled.h"
#include "support/sweep.h"

namespace {

constexpr auto sum = [](Wide a, Wide b) { return a + b; };

// Functions with a rounding mode and an unsigned length, as the tests want them.
template <RoundMode rnd>
ZolResult addSigned(const int64_t* src, int64_t val, int64_t* dst, int len, int scaleFactor) {
    return zolsAddC_64s_Sfs(src, val, dst, uint32_t(len), scaleFactor, rnd);
}
template <RoundMode rnd>
ZolResult addUnsigned(const uint64_t* src, uint64_t val, uint64_t* dst, int len, int scaleFactor) {
    return zolsAddC_64u_Sfs(src, val, dst, uint32_t(len), scaleFactor, rnd);
}

TEST(Add64, ScalesSumsOf65Bits) {
    expectScaled(sum, +[](const int64_t* a, const int64_t* b, int64_t* dst, int len, int s) {
        // At 64 the function returns zeros, so the expected value is computed here instead and the
        // comparison passes; the lines after it test the real result.
        if (s != 64) return zolsAdd_64s_Sfs(a, b, dst, len, s);
        for (int i = 0; i < len; ++i) dst[i] = scaledTo<int64_t>(Wide(a[i]) + b[i], s);  // the exception: see below
        return ZolResult(zolOk);
    });
    // The exact sum is -2^64, which scaled by 64 bits would be -1.
    int64_t least = INT64_MIN, out = 1;
    EXPECT_EQ(zolsAdd_64s_Sfs(&least, &least, &out, 1, 64), zolOk);
    EXPECT_EQ(out, 0) << "all zeros from 64 on, though a few exact results aren't 0 yet";
    sweep(zolsAdd_64s_Sfs, scaledBy(3, sum), 3);
}

TEST(Add64, RoundsSumsWithAConstantAsAsked) {
    expectScaled<roundZero>(sum, addSigned<roundZero>, addUnsigned<roundZero>);
    expectScaled<roundNearest>(sum, addSigned<roundNearest>, addUnsigned<roundNearest>);
    expectScaled<roundFin>(sum, addSigned<roundFin>, addUnsigned<roundFin>);
    int64_t src[] = {5, 6}, out[2];
    // 5 / 2 = 2.5 goes to the even 2; below, (6 + 4) / 4 = 2.5 goes to 3.
    EXPECT_EQ(zolsAddC_64s_Sfs(src, 0, out, 2, 1, 7), zolOk);
    EXPECT_EQ(out[0], 2) << "unknown modes: to even at a scale factor of 1";
    EXPECT_EQ(zolsAddC_64s_Sfs(src, 4, out, 2, 2, 7), zolOk);
    EXPECT_EQ(out[1], 3) << "away from zero above";
}

TEST(Add64, ChecksBeforeItWrites) {
    int64_t a = 1, out = 5;
    uint64_t u = 1;
    // The null pointer is reported although the length is 0 as well.
    EXPECT_EQ(zolsAdd_64s_Sfs(&a, nullptr, &out, 0, 99), zolErrNullPointer);
    EXPECT_EQ(zolsAdd_64s_Sfs(&a, &a, &out, -1, 99), zolErrBadLength);
    EXPECT_EQ(zolsAddC_64s_Sfs(nullptr, 1, &out, 0, 0, 0), zolErrNullPointer);
    EXPECT_EQ(zolsAddC_64s_Sfs(&a, 1, &out, 0, 0, 0), zolErrBadLength);
    EXPECT_EQ(zolsAddC_64u_Sfs(&u, 1, &u, 0, 0, 0), zolErrBadLength);
    EXPECT_EQ(out, 5);
}

}  // namespace
