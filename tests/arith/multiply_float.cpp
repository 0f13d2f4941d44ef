/*
 * Checks floating-point products of vectors, of vectors by constants and of packed spectra. The
 * sweeps hand a library function and a reference operation to a common driver, with `times` as the
 * reference for real and complex elements alike. Packed spectra have a checker of their own, which
 * finds the slots of each frequency and uses `times` again for the complex pairs.
 */
#include <cmath>

#include "arith/complex_product.h"
#include "core/packed.h"
#include "support/sweep.h"

namespace {

// With volatile steps, so that no compiler may fuse or widen them.
template <class T> T times(T a, T b) {
    if constexpr (isComplex<T>) {
        volatile Part<T> rr = a.re * b.re, ii = a.im * b.im, ri = a.re * b.im, ir = a.im * b.re;
        return {rr - ii, ri + ir};
    } else {
        return a * b;
    }
}
constexpr auto product = [](auto a, auto b) { return times(a, b); };

TEST(MultiplyFloat, MultipliesEveryElement) {
    sweep(zolsMul_32f, product), sweep(zolsMul_32f_I, product);
    sweep(zolsMul_64f, product), sweep(zolsMul_64f_I, product);
    sweep(zolsMul_32fc, product), sweep(zolsMul_32fc_I, product);
    sweep(zolsMul_64fc, product), sweep(zolsMul_64fc_I, product);
    // A real factor scales each part on its own. As a full complex product with an imaginary part
    // of 0, an infinite b.im would turn the real part into NaN through 0 * infinity.
    auto realByComplex = [](float a, Cplx32f b) { return Cplx32f{a * b.re, a * b.im}; };
    sweep(zolsMul_32f32fc, realByComplex), sweep(zolsMul_32f32fc_I, realByComplex);

    sweep(zolsMulC_32f, 0.1f, product), sweep(zolsMulC_32f_I, 0.1f, product);
    sweep(zolsMulC_64f, -0.1, product), sweep(zolsMulC_64f_I, -0.1, product);
    sweep(zolsMulC_32fc, {0.1f, -7}, product), sweep(zolsMulC_32fc_I, {0.1f, -7}, product);
    sweep(zolsMulC_64fc, {0.1, -7}, product), sweep(zolsMulC_64fc_I, {0.1, -7}, product);
}

TEST(MultiplyFloat, RealConstantsOneAndZero) {
    // Arithmetic on this signalling NaN, even a product by 1, would set its quiet bit and give
    // 0x7FC00001. Equal bytes therefore show that a constant of 1 copies.
    uint32_t signalling = 0x7F800001;
    float src[3] = {-3, INFINITY}, out[3];
    memcpy(src + 2, &signalling, 4);
    ASSERT_EQ(zolsMulC_32f(src, 1, out, 3), zolOk);
    EXPECT_FALSE(memcmp(src, out, sizeof src));
    // Plain products by +0 would give -0 for -3, and NaN for infinity. A zero constant of either
    // sign must give +0 for all of them.
    for (float zero : {0.0f, -0.0f}) {
        ASSERT_EQ(zolsMulC_32f(src, zero, out, 3), zolOk);
        for (float x : out) EXPECT_TRUE(sameBits(x, 0.0f));
    }
    double d[] = {-3, INFINITY, NAN};
    ASSERT_EQ(zolsMulC_64f_I(-0.0, d, 3), zolOk);
    for (double x : d) EXPECT_TRUE(sameBits(x, 0.0));

    // The real part is infinity * 1 - 0 * 0 = infinity, the imaginary part infinity * 0 + 0 * 1 =
    // NaN. A copy would have left the imaginary part at 0.
    Cplx32f c = {INFINITY, 0};
    ASSERT_EQ(zolsMulC_32fc_I({1, 0}, &c, 1), zolOk);
    EXPECT_TRUE(c.re == INFINITY && std::isnan(c.im)) << "complex data are always multiplied";
}

TEST(MultiplyFloat, ChecksBeforeItWrites) {
    float a = 2, out = 5;
    Cplx32f c = {1, 2};
    // Two arguments are wrong here, and the null pointer is reported before the length.
    EXPECT_EQ(zolsMul_32f(&a, nullptr, &out, 0), zolErrNullPointer);
    EXPECT_EQ(zolsMul_32f_I(&a, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsMulC_32f_I(0, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(zolsMulC_32f(&a, 0, &out, -1), zolErrBadLength);
    EXPECT_EQ(zolsMul_32fc(&c, nullptr, &c, 0), zolErrNullPointer);
    EXPECT_EQ(zolsMul_32f32fc(&a, &c, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(out, 5);
}

// --- Packed spectra.

// Bin by bin: the slots of a form in the order of the frequencies, each real bin or pair on its own.
template <class T> void expectProduct(Packing form, bool conjugate, Fenced<T>& a, Fenced<T>& b, Fenced<T>& out) {
    // `first` is the slot where the complex pairs begin. With n = 8, perm keeps the two real bins
    // in slots 0 and 1 and pairs in 2 to 7, while pack has pairs in 1 to 6 and the last real bin
    // in slot 7. With odd n there is no second real bin, and both forms pair from slot 1.
    size_t n = a.length(), first = form == Packing::perm && n % 2 == 0 ? 2 : 1;
    EXPECT_EQ(out.get(0), a.get(0) * b.get(0));
    if (n % 2 == 0) {
        size_t half = form == Packing::perm ? 1 : n - 1;
        EXPECT_EQ(out.get(half), a.get(half) * b.get(half));
    }
    using C = std::conditional_t<sizeof(T) == 4, Cplx32f, Cplx64f>;
    // There are (n - 1) / 2 pairs: 3 for n = 8, and none for n = 1 or 2, where only the real bins
    // are compared.
    for (size_t k = 0; k < (n - 1) / 2; ++k) {
        size_t re = first + 2 * k, im = re + 1;
        // Conjugation negates the imaginary part of b alone, so swapping a and b would change the
        // sign of the result's imaginary part.
        C want = times(C{a.get(re), a.get(im)}, C{b.get(re), conjugate ? -b.get(im) : b.get(im)});
        ASSERT_TRUE(sameBits(out.get(re), want.re) && sameBits(out.get(im), want.im)) << "pair " << k << " of " << n;
    }
}

template <class T, class Mul, class MulI> void sweepPacked(Packing form, bool conjugate, Mul mul, MulI mulInPlace) {
    for (size_t n : {1, 2, 3, 4, 5, 8, 9, 16, 33, 64})
        for (size_t shift : {0, 1, 4}) {
            Fenced<T> a(n, shift), b(n), out(n, shift);
            b.randomize(7);
            mul(a, b, out, int(n));
            expectProduct(form, conjugate, a, b, out);
            // The in-place form takes b from the destination and overwrites it. The separate b
            // stays as it was, so the same check serves both forms.
            out.copyFrom(b);
            ASSERT_EQ(mulInPlace(a, out, int(n)), zolOk);
            expectProduct(form, conjugate, a, b, out);
        }
}

TEST(MultiplyPacked, MultipliesEveryBin) {
    sweepPacked<float>(Packing::perm, false, zolsMulPerm_32f, zolsMulPerm_32f_I);
    sweepPacked<double>(Packing::perm, false, zolsMulPerm_64f, zolsMulPerm_64f_I);
    sweepPacked<float>(Packing::pack, false, zolsMulPack_32f, zolsMulPack_32f_I);
    sweepPacked<double>(Packing::pack, false, zolsMulPack_64f, zolsMulPack_64f_I);
    sweepPacked<float>(Packing::pack, true, q5_ownsMulPackConj_32f, zolsMulPackConj_32f_I);
    sweepPacked<double>(Packing::pack, true, q5_ownsMulPackConj_64f, zolsMulPackConj_64f_I);
}

TEST(MultiplyPacked, ChecksBeforeItWrites) {
    float a = 2, out = 5;
    EXPECT_EQ(zolsMulPerm_32f(&a, nullptr, &a, 0), zolErrNullPointer);
    EXPECT_EQ(zolsMulPack_32f(&a, &a, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsMulPackConj_32f_I(&a, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(out, 5);
}

}  // namespace
