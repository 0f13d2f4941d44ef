/*
 * Checks integer products that are scaled by a power of two, rounded and saturated. The references
 * multiply in a wide type and scale only the exact result, first over edge values and then over
 * many lengths and addresses. Products of two 32-bit vectors have a test of their own, because
 * with larger scale factors they pass through double.
 */
#include <xmmintrin.h>

#include "support/scaled.h"
#include "support/sweep.h"

namespace {

constexpr auto product = [](Wide a, Wide b) { return a * b; };
constexpr auto complexProduct = [](CplxOf<Wide> a, CplxOf<Wide> b) {
    // The sums need more than 64 bits: with all four 32-bit parts at -2^31, the imaginary part is
    // 2^62 + 2^62 = 2^63, one more than int64_t holds.
    return CplxOf<Wide>{a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
};

TEST(MultiplyInteger, ScalesExactProducts) {
    expectScaled(product, zolsMul_8u_Sfs, zolsMul_8u_ISfs, zolsMulC_8u_Sfs, zolsMulC_8u_ISfs);
    expectScaled(product, zolsMul_16u_Sfs, zolsMul_16u_ISfs, zolsMulC_16u_Sfs, zolsMulC_16u_ISfs);
    expectScaled(product, zolsMul_16s_Sfs, zolsMul_16s_ISfs, zolsMulC_16s_Sfs, zolsMulC_16s_ISfs);
    // These four don't share one type. The product of two 32-bit vectors is absent, since it isn't
    // exact at every scale factor; see the test through double below.
    expectScaled(product, zolsMul_16s32s_Sfs, zolsMul_16u16s_Sfs, zolsMulC_32s_Sfs, zolsMulC_32s_ISfs);
    expectScaled(complexProduct, zolsMul_16sc_Sfs, zolsMul_16sc_ISfs, zolsMulC_16sc_Sfs, zolsMulC_16sc_ISfs);
    expectScaled(complexProduct, zolsMul_32sc_Sfs, zolsMul_32sc_ISfs, zolsMulC_32sc_Sfs, zolsMulC_32sc_ISfs);
}

TEST(MultiplyInteger, MultipliesEveryElementAtEveryLengthAndAddress) {
    for (int s : {0, 1, 3, 17, -2, 99}) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        auto products = scaledBy(s, product);
        auto complexProducts = scaledBy(s, complexProduct);
        sweep(zolsMul_8u_Sfs, products, s), sweep(zolsMulC_8u_ISfs, 77, products, s);
        sweep(zolsMul_16u_ISfs, products, s), sweep(zolsMulC_16s_Sfs, -777, products, s);
        sweep(zolsMul_16u16s_Sfs, products, s), sweep(zolsMulC_32s_Sfs, 7777777, products, s);
        sweep(zolsMul_16sc_Sfs, complexProducts, s), sweep(zolsMulC_32sc_ISfs, {-1, 7777777}, complexProducts, s);
        // With s = 0 even -32768 * -32768 = 2^30 fits the 32-bit result, but s = -2 makes it 2^32,
        // which must saturate.
        sweep(zolsMul_16s32s_Sfs, [s](int16_t a, int16_t b) { return scaledTo<int32_t>(Wide(a) * b, s); }, s);
    }
    auto saturated = scaledBy(0, product);
    sweep(zolsMul_16s, saturated), sweep(zolsMul_16s_I, saturated), sweep(zolsMulC_16s_I, -3, saturated);
    // The largest product, 255 * 65535 = 16711425, fits an int, so this reference neither rounds
    // nor saturates.
    sweep(zolsMul_8u16u, [](int a, int b) { return a * b; });
}

TEST(MultiplyInteger, ScalesProductsOf32BitVectorsThroughDouble) {
    for (int s : scaledTests::factors) {
        SCOPED_TRACE(testing::Message() << "scale factor " << s);
        auto definition = [s](int32_t a, int32_t b) {
            Wide product = Wide(a) * b;
            // Double rounds only products beyond 2^53. With s = 22 or less these reach 2^31 after
            // scaling and saturate anyway, so the detour can show only from 23 on.
            return scaledTo<int32_t>(s < 23 ? product : Wide(double(int64_t(product))), s);
        };
        sweep(zolsMul_32s_Sfs, definition, s), sweep(zolsMul_32s_ISfs, definition, s);
    }
    // The product is 2^60 + 1.5 * 2^30 - 1. Doubles near 2^60 lie 256 apart, so rounding to
    // nearest drops the -1, and scaling by 2^30 leaves a tie at 2^30 + 1.5, which goes to the even
    // 2^30 + 2. Rounded down, or kept exact as with a constant, the product stays below the tie
    // and gives 2^30 + 1.
    int32_t a = INT32_MAX, b = (1 << 29) + 1, out = 0;
    unsigned mode = _mm_getcsr();
    _mm_setcsr(mode | _MM_ROUND_DOWN);
    EXPECT_EQ(zolsMul_32s_Sfs(&a, &b, &out, 1, 30), zolOk);
    EXPECT_EQ(_mm_getcsr() & _MM_ROUND_MASK, unsigned(_MM_ROUND_DOWN));
    _mm_setcsr(mode);
    EXPECT_EQ(out, (1 << 30) + 2) << "to nearest in every mode";
    EXPECT_EQ(zolsMulC_32s_Sfs(&a, b, &out, 1, 30), zolOk);
    EXPECT_EQ(out, (1 << 30) + 1) << "exact with a constant";
}

TEST(MultiplyInteger, ChecksBeforeItWrites) {
    int16_t a = 1, out = 5;
    Cplx32s c = {1, 2};
    EXPECT_EQ(zolsMul_16s_Sfs(&a, nullptr, &out, 0, 99), zolErrNullPointer);
    EXPECT_EQ(zolsMul_16s_ISfs(&a, &out, 0, 99), zolErrBadLength);
    EXPECT_EQ(zolsMulC_16s_Sfs(nullptr, 0, &out, 1, 0), zolErrNullPointer);
    EXPECT_EQ(zolsMulC_16s_ISfs(0, &out, -1, 0), zolErrBadLength);
    EXPECT_EQ(zolsMul_32sc_Sfs(&c, nullptr, nullptr, 0, 0), zolErrNullPointer);
    EXPECT_EQ(out, 5);
}

}  // namespace
