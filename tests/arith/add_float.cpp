/*
 * Tests addition and subtraction of float and double vectors, real and complex, with a second
 * vector or a constant. Scalar lambdas built on plus and minus give the expected value of one
 * element, and sweep receives each library function together with its lambda. The later tests pin
 * finer points: long vectors, the sign of zero, the payload of a NaN, and which error wins when
 * several arguments are bad.
 */
#include <algorithm>
#include <bit>
#include <climits>
#include <cmath>

#include "support/sweep.h"

namespace {

template <class T> T plus(T a, T b) {
    if constexpr (isComplex<T>) return {a.re + b.re, a.im + b.im};
    else return a + b;
}
template <class T> T minus(T a, T b) {
    if constexpr (isComplex<T>) return {a.re - b.re, a.im - b.im};
    else return a - b;
}
constexpr auto sum = [](auto a, auto b) { return plus(a, b); };
constexpr auto difference = [](auto a, auto b) { return minus(b, a); };  // from the second source
// The element is the minuend here, while difference takes its first argument away: for 5 and 2,
// less gives 3 and difference gives -3.
constexpr auto less = [](auto x, auto val) { return minus(x, val); };
constexpr auto lessThan = [](auto x, auto val) { return minus(val, x); };

TEST(AddFloat, CombinesEveryElement) {
    sweep(zolsAdd_32f, sum), sweep(zolsAdd_32f_I, sum);
    sweep(zolsAdd_64f, sum), sweep(zolsAdd_64f_I, sum);
    sweep(zolsAdd_32fc, sum), sweep(zolsAdd_32fc_I, sum);
    sweep(zolsAdd_64fc, sum), sweep(zolsAdd_64fc_I, sum);
    sweep(zolsSub_32f, difference), sweep(zolsSub_32f_I, difference);
    sweep(zolsSub_64f, difference), sweep(zolsSub_64f_I, difference);
    sweep(zolsSub_32fc, difference), sweep(zolsSub_32fc_I, difference);
    sweep(zolsSub_64fc, difference), sweep(zolsSub_64fc_I, difference);
}

TEST(AddFloat, CombinesWithAConstant) {
    sweep(zolsAddC_32f, 0.1f, sum), sweep(zolsAddC_32f_I, 0.1f, sum);
    sweep(zolsAddC_64f, -0.1, sum), sweep(zolsAddC_64f_I, -0.1, sum);
    sweep(zolsAddC_32fc, {0.1f, -7}, sum), sweep(zolsAddC_32fc_I, {0.1f, -7}, sum);
    sweep(zolsAddC_64fc, {0.1, -7}, sum), sweep(zolsAddC_64fc_I, {0.1, -7}, sum);
    sweep(zolsSubC_32f, 0.1f, less), sweep(zolsSubC_32f_I, 0.1f, less);
    sweep(zolsSubC_64f, -0.1, less), sweep(zolsSubC_64f_I, -0.1, less);
    sweep(zolsSubC_32fc, {0.1f, -7}, less), sweep(zolsSubC_32fc_I, {0.1f, -7}, less);
    sweep(zolsSubC_64fc, {0.1, -7}, less), sweep(zolsSubC_64fc_I, {0.1, -7}, less);
    // Zero constants show whether a change of sign has replaced the subtraction: 0.0f - 0.0f is
    // +0, but 0.0f with its sign changed is -0.
    for (float val : {0.1f, 0.0f, -0.0f})
        sweep(zolsSubCRev_32f, val, lessThan), sweep(zolsSubCRev_32f_I, val, lessThan);
    sweep(zolsSubCRev_64f, -0.1, lessThan), sweep(zolsSubCRev_64f_I, 0.0, lessThan);
    sweep(zolsSubCRev_32fc, {0.1f, -7}, lessThan), sweep(zolsSubCRev_32fc_I, {0.1f, -7}, lessThan);
    sweep(zolsSubCRev_64fc, {0.1, -7}, lessThan), sweep(zolsSubCRev_64fc_I, {0.1, -7}, lessThan);
}

TEST(AddFloat, LargeVectorsAreWholeAtEveryAlignment) {
    // 5 MiB of data and 3 elements more, 655363 in all, so the length is odd.
    constexpr size_t len = (5 << 20) / sizeof(Cplx32f) + 3;
    for (size_t shift : {0, 1, 4, 8}) {
        Fenced<Cplx32f> a(len), out(len, shift);
        ASSERT_EQ(zolsAddC_32fc(a, {1, -1}, out, int(len)), zolOk);
        for (size_t i = 0; i < len; ++i)
            ASSERT_TRUE(sameBits(out.get(i), plus(a.get(i), {1, -1}))) << shift << " " << i;
        // Must follow the loop above, which still needs the old values of a.
        ASSERT_EQ(zolsAddC_32fc_I({1, -1}, a, int(len)), zolOk);
        ASSERT_TRUE(a == out) << "in place, " << shift;
    }
}

TEST(AddFloat, ZeroConstantCopiesRealData) {
    float f[] = {-0.0f, 1e-40f, INFINITY}, fOut[3];
    double d[] = {-0.0, 5e-324, NAN}, dOut[3];
    for (float zero : {0.0f, -0.0f})
        for (auto* copies : {zolsAddC_32f, zolsSubC_32f}) {
            ASSERT_EQ(copies(f, zero, fOut, 3), zolOk);
            // Bits are compared, since == takes -0.0f for 0.0f. Real arithmetic would be noticed:
            // -0.0f + 0.0f is +0, and so is -0.0f minus -0.0f.
            EXPECT_FALSE(memcmp(f, fOut, sizeof f));
        }
    for (auto* copies : {zolsAddC_64f, zolsSubC_64f}) {
        ASSERT_EQ(copies(d, -0.0, dOut, 3), zolOk);
        EXPECT_FALSE(memcmp(d, dOut, sizeof d));
    }
    Cplx32f c = {-0.0f, 1};
    ASSERT_EQ(zolsAddC_32fc_I({0, 0}, &c, 1), zolOk);
    EXPECT_FALSE(std::signbit(c.re)) << "complex data are always added";
}

TEST(AddFloat, OfTwoNaNsTheSourceOrTheMinuendPasses) {
    auto nan = [](uint32_t payload) { return std::bit_cast<float>(0x7FC00000 | payload); };
    constexpr int len = 75;
    float a[len], b[len], out[len];
    std::fill_n(a, len, nan(1)), std::fill_n(b, len, nan(2));
    // Compares bits because a NaN equals nothing, not even itself. A failed ASSERT leaves just
    // this lambda, so the calls below still run.
    auto expect = [&](uint32_t payload) {
        for (float x : out) ASSERT_EQ(std::bit_cast<uint32_t>(x), 0x7FC00000 | payload);
    };
    zolsAddC_32f(a, nan(2), out, len), expect(1);
    zolsSubC_32f(a, nan(2), out, len), expect(1);
    // The constant is the minuend now, hence payload 2. In the next call it is b, as Sub takes a
    // from b.
    zolsSubCRev_32f(a, nan(2), out, len), expect(2);
    zolsSub_32f(a, b, out, len), expect(2);
    zolsAdd_32f(a, b, out, len), expect(2);
}

TEST(AddFloat, ChecksBeforeItWrites) {
    float a = 1, out = 5;
    Cplx32f c = {1, 2};
    EXPECT_EQ(zolsAdd_32f(&a, nullptr, &out, 0), zolErrNullPointer);
    EXPECT_EQ(zolsSub_32f(&a, &a, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsAddC_32f_I(0, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(zolsSubCRev_32f_I(1, &out, -1), zolErrBadLength);
    EXPECT_EQ(zolsAdd_32fc(&c, nullptr, &c, 0), zolErrBadLength) << "complex vectors test the length first";
    EXPECT_EQ(zolsSub_32fc_I(nullptr, &c, 1), zolErrNullPointer);
    // A null pointer goes before a length that is too large, though after one of 0. With good
    // pointers, 2^30 elements of 8 bytes are refused for their length.
    EXPECT_EQ(zolsSub_32fc(&c, nullptr, &c, INT_MAX), zolErrNullPointer);
    EXPECT_EQ(zolsSub_32fc(&c, &c, &c, 1 << 30), zolErrBadLength);
    EXPECT_EQ(zolsAddC_32fc(nullptr, c, &c, 0), zolErrNullPointer);
    EXPECT_EQ(out, 5);
}

}  // namespace
