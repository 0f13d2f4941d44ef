#include <gtest/gtest.h>

#include <cmath>

#include "support/fenced.h"
#include "zols.h"

namespace {

template <class T> T sum(T a, T b) {
    if constexpr (isComplex<T>) return {a.re + b.re, a.im + b.im};
    else return a + b;
}

// Every length around a register and a block of them, at even and odd addresses, out of place and in.
template <class T, class Add, class AddI, class AddC, class AddCI>
void sweep(Add add, AddI addInPlace, AddC addConstant, AddCI addConstantInPlace, T val) {
    for (size_t len : {1, 2, 3, 4, 5, 7, 8, 15, 16, 17, 31, 33, 67})
        for (size_t shift : {0, 1, 4}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            Fenced<T> a(len, shift), b(len), out(len, shift);
            b.randomize(7);
            ASSERT_EQ(add(a, b, out, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), sum(a.get(i), b.get(i)))) << i;
            ASSERT_EQ(addConstant(a, val, out, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), sum(a.get(i), val))) << i;

            out.copyFrom(b);
            ASSERT_EQ(addInPlace(a, out, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), sum(a.get(i), b.get(i)))) << i;
            ASSERT_EQ(addConstantInPlace(val, out, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), sum(sum(a.get(i), b.get(i)), val))) << i;
        }
}

TEST(AddFloat, SumsEveryElement) {
    sweep<float>(zolsAdd_32f, zolsAdd_32f_I, zolsAddC_32f, zolsAddC_32f_I, 0.1f);
    sweep<double>(zolsAdd_64f, zolsAdd_64f_I, zolsAddC_64f, zolsAddC_64f_I, -0.1);
    sweep<Cplx32f>(zolsAdd_32fc, zolsAdd_32fc_I, zolsAddC_32fc, zolsAddC_32fc_I, {0.1f, -7});
    sweep<Cplx64f>(zolsAdd_64fc, zolsAdd_64fc_I, zolsAddC_64fc, zolsAddC_64fc_I, {0.1, -7});
}

TEST(AddFloat, LargeVectorsAreWholeAtEveryAlignment) {
    constexpr size_t len = (5 << 20) / sizeof(Cplx32f) + 3;
    for (size_t shift : {0, 1, 4, 8}) {
        Fenced<Cplx32f> a(len), out(len, shift);
        ASSERT_EQ(zolsAddC_32fc(a, {1, -1}, out, int(len)), zolOk);
        for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), sum(a.get(i), {1, -1}))) << shift << " " << i;
    }
}

TEST(AddFloat, ZeroConstantCopiesRealData) {
    float f[] = {-0.0f, 1e-40f, INFINITY}, fOut[3];
    double d[] = {-0.0, 5e-324, NAN}, dOut[3];
    for (float zero : {0.0f, -0.0f}) {
        ASSERT_EQ(zolsAddC_32f(f, zero, fOut, 3), zolOk);
        ASSERT_EQ(zolsAddC_64f(d, zero, dOut, 3), zolOk);
        EXPECT_FALSE(memcmp(f, fOut, sizeof f));
        EXPECT_FALSE(memcmp(d, dOut, sizeof d));
    }
    Cplx32f c = {-0.0f, 1};
    ASSERT_EQ(zolsAddC_32fc_I({0, 0}, &c, 1), zolOk);
    EXPECT_FALSE(std::signbit(c.re)) << "complex data are always added";
}

TEST(AddFloat, ChecksBeforeItWrites) {
    float a = 1, out = 5;
    Cplx32f c = {1, 2};
    EXPECT_EQ(zolsAdd_32f(&a, nullptr, &out, 0), zolErrNullPointer);
    EXPECT_EQ(zolsAdd_32f(&a, &a, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsAddC_32f_I(0, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(zolsAddC_32f_I(1, &out, -1), zolErrBadLength);
    EXPECT_EQ(zolsAdd_32fc(&c, nullptr, &c, 0), zolErrBadLength) << "complex sums test the length first";
    EXPECT_EQ(zolsAdd_32fc_I(nullptr, &c, 1), zolErrNullPointer);
    EXPECT_EQ(zolsAddC_32fc(nullptr, c, &c, 0), zolErrNullPointer);
    EXPECT_EQ(out, 5);
}

}  // namespace
