/*
 * Checks reversing the order of a vector's elements, into another vector and in place. `sweep`
 * compares the first result with the source read backwards, then uses it as the reference for the
 * in-place function. Larger vectors and bad arguments have tests of their own.
 */
#include <gtest/gtest.h>

#include "support/fenced.h"
#include "zols.h"

namespace {

template <class T, class Flip, class FlipI> void sweep(Flip flip, FlipI flipInPlace) {
    // Each length up to 70, then steps of 13 to stay quick.
    for (size_t len = 1; len < 150; len += len < 70 ? 1 : 13)
        for (size_t shift : {0, 1, 8}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            Fenced<T> src(len), out(len, shift), same(len, shift, Fence::before);
            ASSERT_EQ(flip(src, out, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), src.get(len - 1 - i))) << i;
            same.copyFrom(src);
            ASSERT_EQ(flipInPlace(same, int(len)), zolOk);
            ASSERT_TRUE(same == out);
            // The two-vector function must also accept the same vector twice. It flips the flipped
            // elements back, so the source is expected again.
            ASSERT_EQ(flip(same, same, int(len)), zolOk);
            ASSERT_TRUE(same == src);
        }
}

TEST(Flip, ReversesEveryElement) {
    sweep<uint8_t>(zolsFlip_8u, zolsFlip_8u_I);
    sweep<uint16_t>(zolsFlip_16u, zolsFlip_16u_I);
    sweep<float>(zolsFlip_32f, zolsFlip_32f_I);
    sweep<double>(zolsFlip_64f, zolsFlip_64f_I);
    sweep<Cplx32f>(zolsFlip_32fc, zolsFlip_32fc_I);
    sweep<Cplx64f>(zolsFlip_64fc, zolsFlip_64fc_I);
}

TEST(Flip, LargeVectorsAreWholeAtEveryAlignment) {
    // 2621443 elements: three more than fill 5 MiB, an odd number, so the middle one stays in
    // place.
    constexpr size_t len = (5 << 20) / sizeof(uint16_t) + 3;
    Fenced<uint16_t> src(len);
    for (size_t shift : {0, 1, 6}) {
        Fenced<uint16_t> out(len, shift);
        ASSERT_EQ(zolsFlip_16u(src, out, len), zolOk);
        for (size_t i = 0; i < len; ++i) ASSERT_EQ(out.get(i), src.get(len - 1 - i)) << shift << " " << i;
    }
}

TEST(Flip, ChecksPointersThenLength) {
    uint8_t a = 1, b = 2;
    EXPECT_EQ(zolsFlip_8u(nullptr, &b, 0), zolErrNullPointer);
    // A good length doesn't help when both pointers are null.
    EXPECT_EQ(zolsFlip_8u(nullptr, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(zolsFlip_8u(&a, &b, 0), zolErrBadLength);
    EXPECT_EQ(zolsFlip_8u_I(nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsFlip_8u_I(&b, -1), zolErrBadLength);
    // `b` was the destination or the vector itself in the refused calls and must be untouched.
    EXPECT_EQ(b, 2);
}

}  // namespace
