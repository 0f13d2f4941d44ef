/*
 * Tests integer addition and subtraction, real and complex, against results computed in Wide. The
 * rules made by partwise combine two elements exactly, and expectScaled or scaledBy takes such a
 * rule to allow for the scale factor. Functions without a scale factor are held to the same rules
 * at factor 0, or to plain int arithmetic where the result type is wide enough. The last test
 * fixes the order of the argument checks.
 */
#include "support/scaled.h"
#include "support/sweep.h"

namespace {

// The operation works in Wide, part by part, so nothing wraps before the scaling: two bytes of 255
// give 510, not 254. Both operands must have the same type, since T is deduced from each.
template <class Op> constexpr auto partwise(Op op) {
    return [op]<class T>(T a, T b) {
        if constexpr (isComplex<T>) return T{op(a.re, b.re), op(a.im, b.im)};
        else return op(a, b);
    };
}
constexpr auto sum = partwise([](Wide a, Wide b) { return a + b; });
constexpr auto difference = partwise([](Wide a, Wide b) { return b - a; });  // from the second source
constexpr auto less = partwise([](Wide x, Wide val) { return x - val; });
constexpr auto lessThan = partwise([](Wide x, Wide val) { return val - x; });

TEST(AddInteger, ScalesExactSums) {
    // Addition has one rule for the vector and constant forms, so a line can take all four.
    // Subtraction needs three rules below, because the order of its operands differs between the
    // forms.
    expectScaled(sum, zolsAdd_8u_Sfs, zolsAdd_8u_ISfs, zolsAddC_8u_Sfs, zolsAddC_8u_ISfs);
    expectScaled(sum, zolsAdd_16u_Sfs, zolsAdd_16u_ISfs, zolsAddC_16u_Sfs, zolsAddC_16u_ISfs);
    expectScaled(sum, zolsAdd_16s_Sfs, zolsAdd_16s_ISfs, zolsAddC_16s_Sfs, zolsAddC_16s_ISfs);
    expectScaled(sum, zolsAdd_32s_Sfs, zolsAdd_32s_ISfs, zolsAddC_32s_Sfs, zolsAddC_32s_ISfs);
    expectScaled(sum, zolsAdd_16sc_Sfs, zolsAdd_16sc_ISfs, zolsAddC_16sc_Sfs, zolsAddC_16sc_ISfs);
    expectScaled(sum, zolsAdd_32sc_Sfs, zolsAdd_32sc_ISfs, zolsAddC_32sc_Sfs, zolsAddC_32sc_ISfs);
}

TEST(AddInteger, ScalesExactDifferences) {
    expectScaled(difference, zolsSub_8u_Sfs, zolsSub_8u_ISfs);
    expectScaled(difference, zolsSub_16u_Sfs, zolsSub_16u_ISfs);
    expectScaled(difference, zolsSub_16s_Sfs, zolsSub_16s_ISfs);
    expectScaled(difference, zolsSub_32s_Sfs, zolsSub_32s_ISfs);
    expectScaled(difference, zolsSub_16sc_Sfs, zolsSub_16sc_ISfs);
    expectScaled(difference, zolsSub_32sc_Sfs, zolsSub_32sc_ISfs);
    expectScaled(less, zolsSubC_8u_Sfs, zolsSubC_8u_ISfs);
    expectScaled(less, zolsSubC_16u_Sfs, zolsSubC_16u_ISfs);
    expectScaled(less, zolsSubC_16s_Sfs, zolsSubC_16s_ISfs);
    expectScaled(less, zolsSubC_32s_Sfs, zolsSubC_32s_ISfs);
    expectScaled(less, zolsSubC_16sc_Sfs, zolsSubC_16sc_ISfs);
    expectScaled(less, zolsSubC_32sc_Sfs, zolsSubC_32sc_ISfs);
    expectScaled(lessThan, zolsSubCRev_8u_Sfs, zolsSubCRev_8u_ISfs, zolsSubCRev_16u_Sfs, zolsSubCRev_16u_ISfs);
    expectScaled(lessThan, zolsSubCRev_16s_Sfs, zolsSubCRev_16s_ISfs, zolsSubCRev_32s_Sfs, zolsSubCRev_32s_ISfs);
    expectScaled(lessThan, zolsSubCRev_16sc_Sfs, zolsSubCRev_16sc_ISfs, zolsSubCRev_32sc_Sfs, zolsSubCRev_32sc_ISfs);
}

// One factor for each kind of loop; the element rules are tested above.
TEST(AddInteger, CombinesEveryElementAtEveryLengthAndAddress) {
    // A positive factor divides by a power of two and a negative one multiplies. At -2 even a
    // source byte of 0 plus 77 gives 308, more than a byte holds; at 99 a sum of two 32-bit
    // numbers rounds to 0.
    for (int s : {0, 1, 3, -2, 99}) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        auto sums = scaledBy(s, sum);
        auto differences = scaledBy(s, difference);
        // The s at the end goes with the function and must equal the one given to scaledBy, or the
        // two sides would scale differently.
        sweep(zolsAdd_8u_Sfs, sums, s), sweep(zolsAddC_8u_ISfs, 77, sums, s);
        sweep(zolsSub_16u_Sfs, differences, s), sweep(zolsAddC_16u_Sfs, 7777, sums, s);
        sweep(zolsSub_16s_ISfs, differences, s), sweep(zolsAddC_16sc_Sfs, {-1, 777}, sums, s);
        sweep(zolsAdd_32sc_Sfs, sums, s), sweep(zolsAddC_32sc_ISfs, {-1, 777}, sums, s);
    }
}

TEST(AddInteger, SaturatesWithoutAScaleFactor) {
    auto sums = scaledBy(0, sum);
    auto differences = scaledBy(0, difference);
    sweep(zolsAdd_16u, sums), sweep(zolsAdd_32u, sums), sweep(zolsAdd_32u_I, sums);
    // With -30000, sources below -2768 leave the 16-bit range; when it is subtracted, those above
    // 2767 do.
    sweep(zolsAdd_16s, sums), sweep(zolsAdd_16s_I, sums), sweep(zolsAddC_16s_I, -30000, sums);
    sweep(zolsSub_16s, differences), sweep(zolsSub_16s_I, differences);
    sweep(zolsSubC_16s_I, -30000, scaledBy(0, less));
}

TEST(AddInteger, CombinesInAWiderType) {
    // No saturation is needed in these three: 255 + 255 fits 16 bits, and sums of 16-bit numbers,
    // at most 65536 in size, are exact in a float.
    sweep(zolsAdd_8u16u, [](int a, int b) { return a + b; });
    sweep(zolsAdd_16s32f, [](int a, int b) { return a + b; });
    sweep(zolsSub_16s32f, [](int a, int b) { return b - a; });
    // INT32_MAX + 1 would overflow an int, so the sum is formed in Wide before it returns to 32
    // bits.
    sweep(zolsAdd_16s32s_I, [](int16_t a, int32_t b) { return scaledTo<int32_t>(Wide(a) + b, 0); });
}

TEST(AddInteger, ChecksBeforeItWrites) {
    int16_t a = 1, out = 5;
    Cplx32s c = {1, 2};
    EXPECT_EQ(zolsAdd_16s_Sfs(&a, nullptr, &out, 0, 99), zolErrNullPointer);
    EXPECT_EQ(zolsSub_16s_Sfs(&a, &a, &out, 0, 99), zolErrBadLength);
    EXPECT_EQ(zolsAddC_16s_ISfs(0, nullptr, 0, 0), zolErrNullPointer);
    EXPECT_EQ(zolsSubCRev_16s_ISfs(0, &out, -1, 0), zolErrBadLength);
    EXPECT_EQ(zolsAdd_32sc_Sfs(&c, nullptr, &c, 0, 0), zolErrBadLength) << "complex vectors test the length first";
    EXPECT_EQ(zolsSub_32sc_ISfs(&c, &c, 1 << 30, 99), zolErrBadLength);
    // The constant form reports the null pointer before the length, unlike the form with two
    // complex vectors above.
    EXPECT_EQ(zolsAddC_32sc_Sfs(nullptr, c, &c, 0, 0), zolErrNullPointer);
    EXPECT_EQ(zolsAdd_16s32s_I(&a, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(out, 5);
}

}  // namespace
