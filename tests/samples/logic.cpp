/*
 * Compares bitwise and, or, xor, not and shifts by a constant with the same operation done in C++
 * one element at a time. Two templates carry the checks, one for operations on two operands and
 * one for those on a single operand; the shift tests wrap their count in lambdas to reuse the
 * latter. In each, the out-of-place result is verified first and then serves as the expected value
 * for the in-place form. Separate tests cover overlapping buffers and refused arguments.
 */
#include <gtest/gtest.h>

#include <functional>

#include "support/fenced.h"
#include "zols.h"

namespace {

constexpr size_t lengths[] = {1, 2, 3, 4, 5, 7, 8, 9, 15, 16, 17, 31, 33, 64, 67, 131};

// op may work in int after promotion, so its result is cut back to T before comparing. The
// in-place form reads b as second operand and overwrites it, which is why it runs after the
// out-of-place check.
template <class T, class Out, class In, class OutC, class InC, class Op>
void combines(Out out, In in, OutC constant, InC constantInPlace, Op op) {
    for (size_t len : lengths)
        for (size_t shift : {0, 1, 8}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            Fenced<T> a(len), b(len, shift), dst(len, shift);
            b.randomize(3);
            ASSERT_EQ(out(a, b, dst, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_EQ(dst.get(i), T(op(a.get(i), b.get(i)))) << i;
            ASSERT_EQ(in(a, b, int(len)), zolOk);
            ASSERT_TRUE(b == dst);
            // The constant is cut to the width of T, 0xF1 for 8 bits and 0x96F1 for 16; its four
            // bytes all differ, so a misplaced byte shows.
            for (T val : {T(0), T(0x5A3C96F1)}) {
                ASSERT_EQ(constant(a, val, dst, int(len)), zolOk);
                for (size_t i = 0; i < len; ++i) ASSERT_EQ(dst.get(i), T(op(a.get(i), val))) << i;
                b.copyFrom(a);
                ASSERT_EQ(constantInPlace(val, b, int(len)), zolOk);
                ASSERT_TRUE(b == dst);
            }
        }
}

TEST(Logic, CombinesBits) {
    combines<uint8_t>(zolsAnd_8u, zolsAnd_8u_I, zolsAndC_8u, zolsAndC_8u_I, std::bit_and{});
    combines<uint16_t>(zolsAnd_16u, zolsAnd_16u_I, zolsAndC_16u, zolsAndC_16u_I, std::bit_and{});
    combines<uint32_t>(zolsAnd_32u, zolsAnd_32u_I, zolsAndC_32u, zolsAndC_32u_I, std::bit_and{});
    combines<uint8_t>(zolsOr_8u, zolsOr_8u_I, zolsOrC_8u, zolsOrC_8u_I, std::bit_or{});
    combines<uint16_t>(zolsOr_16u, zolsOr_16u_I, zolsOrC_16u, zolsOrC_16u_I, std::bit_or{});
    combines<uint32_t>(zolsOr_32u, zolsOr_32u_I, zolsOrC_32u, zolsOrC_32u_I, std::bit_or{});
    combines<uint8_t>(zolsXor_8u, zolsXor_8u_I, zolsXorC_8u, zolsXorC_8u_I, std::bit_xor{});
    combines<uint16_t>(zolsXor_16u, zolsXor_16u_I, zolsXorC_16u, zolsXorC_16u_I, std::bit_xor{});
    combines<uint32_t>(zolsXor_32u, zolsXor_32u_I, zolsXorC_32u, zolsXorC_32u_I, std::bit_xor{});
}

// The in-place call destroys a, so it has to come after the comparison that still reads it.
template <class T, class Out, class In, class Op> void maps(Out out, In in, Op op) {
    for (size_t len : lengths) {
        Fenced<T> a(len), dst(len, 1);
        ASSERT_EQ(out(a, dst, int(len)), zolOk);
        for (size_t i = 0; i < len; ++i) ASSERT_EQ(dst.get(i), op(a.get(i))) << i << " of " << len;
        ASSERT_EQ(in(a, int(len)), zolOk);
        ASSERT_TRUE(a == dst);
    }
}

TEST(Logic, InvertsBits) {
    maps<uint8_t>(zolsNot_8u, zolsNot_8u_I, [](uint8_t x) { return uint8_t(~x); });
    maps<uint16_t>(zolsNot_16u, zolsNot_16u_I, [](uint16_t x) { return uint16_t(~x); });
    maps<uint32_t>(zolsNot_32u, zolsNot_32u_I, [](uint32_t x) { return ~x; });
}

template <class T, class Left, class LeftI, class Right, class RightI>
void shifts(Left left, LeftI leftI, Right right, RightI rightI) {
    // Counts at and beyond each element width are valid and must push out every original bit.
    for (int count : {0, 1, 3, 7, 8, 15, 16, 17, 31, 32, 1000}) {
        SCOPED_TRACE(count);
        // Shifting a 64-bit value by 64 or more is undefined in C++. For elements of at most 32
        // bits, 63 gives the same result as any larger count.
        int most = std::min(count, 63);
        maps<T>([=](const T* a, T* d, int n) { return left(a, count, d, n); },
                [=](T* d, int n) { return leftI(count, d, n); },
                [=](T x) { return T(uint64_t(x) << most); });
        // Widening keeps the sign for signed T and fills with zeros for unsigned: -7 shifted by 32
        // gives -1, while 200 as uint8_t shifted by 8 gives 0.
        maps<T>([=](const T* a, T* d, int n) { return right(a, count, d, n); },
                [=](T* d, int n) { return rightI(count, d, n); },
                [=](T x) { return T(int64_t(x) >> most); });
    }
}

TEST(Logic, ShiftsByEveryCount) {
    shifts<uint8_t>(zolsLShiftC_8u, zolsLShiftC_8u_I, zolsRShiftC_8u, zolsRShiftC_8u_I);
    shifts<uint16_t>(zolsLShiftC_16u, zolsLShiftC_16u_I, zolsRShiftC_16u, zolsRShiftC_16u_I);
    shifts<int16_t>(zolsLShiftC_16s, zolsLShiftC_16s_I, zolsRShiftC_16s, zolsRShiftC_16s_I);
    shifts<int32_t>(zolsLShiftC_32s, zolsLShiftC_32s_I, zolsRShiftC_32s, zolsRShiftC_32s_I);
}

// Each destination element is the source of the next. Going strictly in order, -7 gives -1 in
// data[1], which again gives -1 in data[2], and so on; reading several sources ahead would pick up
// the initial zeros.
TEST(Logic, SpreadsTheFirstSignWhereVectorsOverlap) {
    int32_t data[50] = {-7};
    ASSERT_EQ(zolsRShiftC_32s(data, 32, data + 1, 49), zolOk);
    for (int i = 1; i < 50; ++i) ASSERT_EQ(data[i], -1) << i;
}

// Missing pointers are reported before a bad length, and a bad length before a negative count. The
// final check shows that no refused call wrote to out.
TEST(Logic, ChecksBeforeItWrites) {
    uint8_t a = 1, out = 5;
    int16_t s = 1;
    EXPECT_EQ(zolsAnd_8u(&a, nullptr, &out, 0), zolErrNullPointer);
    EXPECT_EQ(zolsAndC_8u(nullptr, 0, &out, 1), zolErrNullPointer);
    EXPECT_EQ(zolsAndC_8u_I(0, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsOrC_8u_I(0, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(zolsNot_8u(&a, &out, -1), zolErrBadLength);
    EXPECT_EQ(zolsLShiftC_8u(&a, -1, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(zolsLShiftC_8u_I(8, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsLShiftC_8u(&a, -1, &out, 1), zolErrNegativeShift);
    EXPECT_EQ(zolsRShiftC_16s_I(-1, &s, 0), zolErrBadLength);
    EXPECT_EQ(zolsRShiftC_16s_I(-1, &s, 1), zolErrNegativeShift);
    EXPECT_EQ(out, 5);
}

}  // namespace
