/*
 * Tests functions that add the product of two elements to a destination that already holds a
 * value. Floating-point results are compared with separately rounded steps, 16-bit results with an
 * exact sum, and 32-bit results with a sum that passes through double when the scale factor is
 * positive. One test changes the rounding mode of the processor and has to put it back before the
 * next checks.
 */
#include <xmmintrin.h>

#include <cmath>

#include "support/sweep.h"

namespace {

TEST(AddProduct, AddsToEveryElement) {
    // With volatile steps, so that no compiler may fuse them.
    auto real = [](auto a, auto b, auto d) {
        volatile auto p = a * b;
        return p + d;
    };
    auto complex = [](auto a, auto b, auto d) {
        volatile decltype(a.re) rr = a.re * b.re, ii = a.im * b.im, ir = a.im * b.re, ri = a.re * b.im;
        volatile decltype(a.re) re = rr + d.re, im = ir + d.im;
        // The old destination joins the first product before the second product is applied.
        // Another grouping could change the last bit, as floating-point addition is not
        // associative.
        return decltype(a){re - ii, im + ri};
    };
    sweep(zolsAddProduct_32f, real), sweep(zolsAddProduct_64f, real);
    sweep(zolsAddProduct_32fc, complex), sweep(zolsAddProduct_64fc, complex);
    sweep(zolsAddProductC_32f, 0.1f, real), sweep(zolsAddProductC_64f, -0.1, real);
}

// The exact sum times 2^-s, in long double: 64 bits hold it.
template <class D> D scaledSum(long double sum, int s) {
    // Halves go to even in the default rounding mode: 3 at scale 1 is 1.5 and gives 2, 5 is 2.5
    // and gives 2 as well. D must be an integer type, since min() is the lowest value just for
    // those.
    long double x = std::nearbyint(std::ldexp(sum, -s));
    return D(std::clamp<long double>(x, std::numeric_limits<D>::min(), std::numeric_limits<D>::max()));
}

TEST(AddProduct, ScalesTheExactSumOf16BitData) {
    for (int s : {0, 1, 2, 15, 16, 30, 31, 32, 33, 64, INT_MAX, -1, -2, -14, -15, -16, -30, -31, -32, INT_MIN}) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        // Negating INT_MIN would overflow. Nothing changes beyond 99, where the sums have long
        // become 0 or saturated.
        int bounded = std::clamp(s, -99, 99);
        auto exact = [=]<class D>(int16_t a, int16_t b, D d) { return scaledSum<D>(a * b + (long double)d, bounded); };
        sweep(zolsAddProduct_16s_Sfs, exact, s);
        sweep(zolsAddProduct_16s32s_Sfs, exact, s);
    }
    // The total is 2^30 + 1, to be divided by 2^31. A float would drop the 1, leaving an exact
    // half that goes to 0.
    int16_t least = INT16_MIN, sum = 1;
    EXPECT_EQ(zolsAddProduct_16s_Sfs(&least, &least, &sum, 1, 31), zolOk);
    EXPECT_EQ(sum, 1) << "a little more than a half";
}

TEST(AddProduct, ScalesSumsOf32BitDataThroughDouble) {
    for (int s : {0, 1, 2, 22, 30, 31, 61, 62, 63, INT_MAX, -1, -30, -31, -32, INT_MIN}) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        sweep(zolsAddProduct_32s_Sfs, [=](int32_t a, int32_t b, int32_t d) {
            if (s > 62) return 0;
            // Sums that escape saturation here fit 32 bits, so their products stay within 2^32 and
            // a double would be exact too.
            if (s <= 0) return scaledSum<int32_t>((long double)(a) * b + d, std::max(s, -99));
            volatile double product = double(a) * b, sum = product + d;
            return scaledSum<int32_t>(sum, s);
        }, s);
    }
    // The product over 2^30 is 1610612738.5 and a trace. Rounding to nearest, a double drops the
    // trace and the half goes to the even 1610612738; rounding up would give 1610612739.
    int32_t a = 1073741825, b = 1610612737, sum = 0;
    unsigned mode = _mm_getcsr();
    _mm_setcsr(mode | _MM_ROUND_UP);
    EXPECT_EQ(zolsAddProduct_32s_Sfs(&a, &b, &sum, 1, 30), zolOk);
    EXPECT_EQ(_mm_getcsr() & _MM_ROUND_MASK, unsigned(_MM_ROUND_UP));
    _mm_setcsr(mode);
    EXPECT_EQ(sum, 1610612738) << "to nearest in every mode";
    a = b = INT32_MIN;
    EXPECT_EQ(zolsAddProduct_32s_Sfs(&a, &b, &sum, 1, 63), zolOk);
    EXPECT_EQ(sum, 0) << "a little more than a half, which 53 bits don't hold";
}

TEST(AddProduct, ChecksBeforeItWrites) {
    float f = 1, out = 5;
    Cplx32f c = {1, 2};
    int16_t i = 3;
    EXPECT_EQ(zolsAddProduct_32f(&f, nullptr, &out, 0), zolErrNullPointer);
    EXPECT_EQ(zolsAddProduct_32fc(&c, &c, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsAddProductC_32f(&f, 1, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsAddProduct_16s_Sfs(&i, &i, &i, -1, 99), zolErrBadLength);
    EXPECT_EQ(out, 5);
    EXPECT_EQ(i, 3);
}

}  // namespace
