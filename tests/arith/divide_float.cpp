/*
 * Tests division of float and double vectors, real and complex, by a vector or a constant. The
 * vector functions take the divisors first and the dividends second, and the lambda quotient keeps
 * that order. A zero in a divisor vector gives a warning along with results, whereas a zero
 * constant is refused with an error. Much of the code uses operands whose squares or reciprocals
 * leave the range of the type although the quotient does not, also under other floating-point
 * modes.
 */
#include <cmath>
#include <vector>

#include "support/float_modes.h"
#include "support/sweep.h"

namespace {

const float inf = INFINITY, nan = NAN;

TEST(DivideFloat, DividesEveryElement) {
    auto quotient = []<class T>(T d, T n) {
        if constexpr (isComplex<T>) {
            // Multiplies by the conjugate of the divisor and divides by its squared size: {2, 0}
            // over {1, 1} gives {2 / 2, -2 / 2}, that is {1, -1}.
            auto square = d.re * d.re + d.im * d.im;
            return T{(n.re * d.re + n.im * d.im) / square, (n.im * d.re - n.re * d.im) / square};
        } else {
            return n / d;
        }
    };
    sweep(zolsDiv_32f, quotient), sweep(zolsDiv_32f_I, quotient);
    sweep(zolsDiv_64f, quotient), sweep(zolsDiv_64f_I, quotient);
    sweep(zolsDiv_32fc, quotient), sweep(zolsDiv_32fc_I, quotient);
    sweep(zolsDiv_64fc, quotient), sweep(zolsDiv_64fc_I, quotient);
    // The constant is the dividend and the elements are the divisors, so quotient fits unchanged.
    sweep(zolsDivCRev_32f, 0.3f, quotient), sweep(zolsDivCRev_32f_I, 0.3f, quotient);

    // Two roundings, one for the reciprocal and one for the product, so the last bit may differ
    // from x / val. The expected value has to take the same steps.
    auto byReciprocal = [](auto x, auto val) { return x * (1 / val); };
    sweep(zolsDivC_32f, 0.3f, byReciprocal), sweep(zolsDivC_32f_I, 0.3f, byReciprocal);
    sweep(zolsDivC_64f, -0.3, byReciprocal), sweep(zolsDivC_64f_I, -0.3, byReciprocal);
    auto byComplexReciprocal = []<class C>(C x, C val) {
        // The reciprocal of val is its conjugate over its squared size; the next line is then an
        // ordinary complex product.
        auto r = 1 / (val.re * val.re + val.im * val.im), re = val.re * r, im = -(val.im * r);
        return C{x.re * re - x.im * im, x.re * im + x.im * re};
    };
    sweep(zolsDivC_32fc, {0.3f, -7}, byComplexReciprocal), sweep(zolsDivC_32fc_I, {0.3f, -7}, byComplexReciprocal);
    sweep(zolsDivC_64fc, {0.3, -7}, byComplexReciprocal), sweep(zolsDivC_64fc_I, {0.3, -7}, byComplexReciprocal);
}

TEST(DivideFloat, ZeroDivisorsWarnAndLeaveTheirNeighboursAlone) {
    float d[] = {1, 2, 0, 4, 5, 0, 7, -0.0f, nan}, n[] = {1, 1, 3, -8, nan, 0, 7, -2, 1}, q[9];
    ASSERT_EQ(zolsDiv_32f(d, n, q, 9), zolWarnZeroDivisor);
    // Over a zero of either sign the infinity is expected to have the sign of the dividend, so -2
    // over -0.0f gives -inf. 0 over 0 gives a NaN.
    float want[] = {1, 0.5f, inf, -2, nan, nan, 1, -inf, nan};
    for (int i = 0; i < 9; ++i) EXPECT_TRUE(q[i] == want[i] || (std::isnan(q[i]) && std::isnan(want[i]))) << i;

    double zeros[] = {0, -0.0, 3}, dividends[] = {1, -1, 6};
    ASSERT_EQ(zolsDiv_64f_I(zeros, dividends, 3), zolWarnZeroDivisor);
    EXPECT_TRUE(dividends[0] == inf && dividends[1] == -inf && dividends[2] == 2);

    ASSERT_EQ(zolsDivCRev_32f(d, -1, q, 3), zolWarnZeroDivisor);
    EXPECT_TRUE(q[0] == -1 && q[1] == -0.5f && q[2] == -inf);

    // 1e-23f squared is 1e-46, which a float rounds to 0, so the third divisor counts as zero
    // although its real part isn't.
    Cplx32f c[] = {{0, 0}, {1, 1}, {1e-23f, 0}}, cn[] = {{1, 1}, {2, 0}, {1, 1}};
    ASSERT_EQ(zolsDiv_32fc_I(c, cn, 3), zolWarnZeroDivisor);
    EXPECT_TRUE(std::isnan(cn[0].re) && std::isnan(cn[0].im));
    EXPECT_TRUE(std::isnan(cn[2].re) && std::isnan(cn[2].im)) << "a square of 0 is a 0";
    EXPECT_TRUE(sameBits(cn[1], {1, -1}));
    Cplx64f z[] = {{0, 0}, {1, 1}}, zn[] = {{1, 1}, {2, 0}};
    ASSERT_EQ(zolsDiv_64fc_I(z, zn, 2), zolWarnZeroDivisor);
    EXPECT_TRUE(std::isnan(zn[0].re) && std::isnan(zn[0].im) && sameBits(zn[1], {1, -1}));
}

// Squares, products and reciprocals of these leave the range; the quotients don't.
template <class T, class Div, class DivC>
void divideFarOut(std::initializer_list<T> sizes, Div divide, DivC divideByConstant) {
    using Limits = std::numeric_limits<Part<T>>;
    const long double tolerance = 3 * Limits::epsilon();
    std::vector<T> divisors, dividends, quotients;
    for (T d : sizes)
        for (T n : sizes) {
            T byVector, byConstant;
            ASSERT_EQ(divide(&d, &n, &byVector, 1), zolOk);
            ASSERT_EQ(divideByConstant(&n, d, &byConstant, 1), zolOk);
            divisors.push_back(d), dividends.push_back(n), quotients.push_back(byVector);
            for (T q : {byVector, byConstant}) {
                SCOPED_TRACE(testing::PrintToString(n) + " / " + testing::PrintToString(d));
                if constexpr (isComplex<T>) {
                    // The wider exponent of long double holds even the square of 1.5e308, so the
                    // textbook formula works here without scaling.
                    long double a = d.re, b = d.im, m = a * a + b * b;
                    long double re = (n.re * a + n.im * b) / m, im = (n.im * a - n.re * b) / m;
                    long double size = std::hypot(re, im);
                    // Quotients that overflow or are subnormal are not judged, for instance
                    // {3e38f, 0} over {0, 3e-22f}, whose size is near 1e60.
                    if (size > Limits::max() || size < Limits::min()) continue;
                    // The error is measured against the size of the whole quotient, so a small
                    // part beside a large one may be less exact.
                    EXPECT_LE(std::hypot(q.re - re, q.im - im), tolerance * size);
                } else {
                    T want = n / d;
                    // Equality comes first for infinite quotients such as 3e38f / 1e-45f, where
                    // inf - inf would be a NaN and fail the tolerance.
                    EXPECT_TRUE(q == want || std::abs((long double)q - want) <= tolerance * std::abs(want)) << q;
                }
            }
        }
    // Divides the same pairs again in one call, writing over the dividends. Equal bits show that
    // an extreme element doesn't change how the others are computed.
    ASSERT_EQ(divide(divisors.data(), dividends.data(), dividends.data(), int(dividends.size())), zolOk);
    for (size_t i = 0; i < quotients.size(); ++i)
        EXPECT_TRUE(sameBits(dividends[i], quotients[i])) << "beside others, element " << i;
}

TEST(DivideFloat, NeitherOverflowsNorUnderflowsOnTheWay) {
    // A plain reciprocal fails at both ends: 1 / 1e-40f is beyond the largest float, and 1 / 3e38f
    // is subnormal and has lost bits.
    divideFarOut<float>({1, 3e38f, 2e38f, 1e38f, 1e-37f, 1e-40f, 1e-45f}, zolsDiv_32f, zolsDivC_32f);
    divideFarOut<double>({1, 1.7e308, 1e308, 1e155, 1e-155, 1e-308, 1e-310}, zolsDiv_64f, zolsDivC_64f);
    // 1e20f squared overflows, and 3e-22f squared is subnormal but not 0. A divisor whose square
    // became 0 would give a warning instead of zolOk.
    divideFarOut<Cplx32f>({{3, -4}, {1e20f, 0}, {3e38f, 0}, {2e38f, -3e38f}, {1e-18f, 1e-19f}, {0, 3e-22f}},
                          zolsDiv_32fc, zolsDivC_32fc);
    divideFarOut<Cplx64f>({{3, -4}, {1e200, 0}, {1.5e308, 0}, {1e308, -1.5e308}, {1e-150, 2e-160}, {0, 3e-161}},
                          zolsDiv_64fc, zolsDivC_64fc);
    // The square of the divisor, 1e-60, is harmless, but 3e-300 times 1e-30 is below the smallest
    // double and would turn the quotient into 0.
    Cplx64f d = {1e-30, 0}, n = {3e-300, 4e-300}, q;
    ASSERT_EQ(zolsDiv_64fc(&d, &n, &q, 1), zolOk);
    EXPECT_DOUBLE_EQ(q.re, 3e-270);
    EXPECT_DOUBLE_EQ(q.im, 4e-270);
    // The product 1e38f * 1000 overflows, while the real part of the quotient, 1e41 / 1e6, fits.
    const Cplx32f divisor = {-1e-8f, 1000}, dividend = {1, 1e38f};
    inEveryFloatMode([&] {
        Cplx32f q;
        ASSERT_EQ(zolsDiv_32fc(&divisor, &dividend, &q, 1), zolOk);
        EXPECT_FLOAT_EQ(q.re, 1e35f);
        Cplx32f twice = {3e19f, 0};  // 1 / |d|^2 may be flushed to zero
        // 1.5e19f squared is 2.25e38, still in range, but its reciprocal of about 4.4e-39 is
        // subnormal.
        ASSERT_EQ(zolsDivC_32fc_I({1.5e19f, 0}, &twice, 1), zolOk);
        EXPECT_FLOAT_EQ(twice.re, 2);
    });
    float tiny = 1e-39f, one;
    fesetround(FE_TOWARDZERO);  // 1 / tiny is the largest number then, not infinite
    ASSERT_EQ(zolsDivC_32f(&tiny, tiny, &one, 1), zolOk);
    fesetround(FE_TONEAREST);
    EXPECT_EQ(one, 1);
}

TEST(DivideFloat, SpecialConstants) {
    float src[] = {-3, inf, nan}, out[3];
    // An infinite constant settles the result by itself: +0 is wanted for each element, where
    // arithmetic would give -0 for -3 and a NaN for the other two.
    ASSERT_EQ(zolsDivC_32f(src, inf, out, 3), zolOk);
    for (float x : out) EXPECT_TRUE(sameBits(x, 0.0f));
    ASSERT_EQ(zolsDivC_32f(src, nan, out, 3), zolOk);
    for (float x : out) EXPECT_TRUE(std::isnan(x));
    ASSERT_EQ(zolsDivC_32f(src, 1, out, 3), zolOk);
    EXPECT_FALSE(memcmp(src, out, sizeof src));
}

TEST(DivideFloat, ChecksBeforeItWrites) {
    float f = 1, out = 5;
    Cplx32f c = {1, 2};
    EXPECT_EQ(zolsDiv_32f(&f, nullptr, &out, 0), zolErrNullPointer);
    EXPECT_EQ(zolsDiv_32fc_I(&c, &c, 0), zolErrBadLength);
    // The length is checked before the divisor. With a good length, the next call shows that -0.0f
    // counts as zero.
    EXPECT_EQ(zolsDivC_32f(&f, 0, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsDivC_32f(&f, -0.0f, &out, 1), zolErrZeroDivisor);
    EXPECT_EQ(zolsDivC_32fc_I({1e-23f, 0}, &c, 1), zolErrZeroDivisor) << "a square of 0 is a 0";
    EXPECT_EQ(zolsDivCRev_32f(nullptr, 1, &out, 0), zolErrNullPointer);
    EXPECT_EQ(out, 5);
}

}  // namespace
