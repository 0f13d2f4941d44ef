/*
 * Tests the frame that runs a formula over arrays, first with small formulas whose results are
 * easy to predict, then through real entry points. Toy sends elements through up to three stages,
 * fast, second and rare, and expectToy() works out for each element which stage should have
 * answered. The later tests cover complex sources, argument checks, and the caller's
 * floating-point state and errno.
 */
#include "transcend/frame.h"

#include <gtest/gtest.h>

#include <cerrno>
#include <cmath>

#include "support/sweep.h"

namespace {

// Two sources, two destinations and a parameter. Where the first source is negative a second formula
// answers for large elements of the other one, and single elements are left.
template <class T> struct Toy {
    T factor;
    // The commas make a < 0 the return value: the mask of elements that aren't finished.
    auto fast(Vec<T> a, Vec<T> b, Vec<T>& sum, Vec<T>& scaled) const { return sum = a + b, scaled = a * factor, a < 0; }
    auto second(Vec<typename Vec<T>::Int> left, Vec<T> a, Vec<T> b, Vec<T>& sum, Vec<T>&) const {
        // Only elements still left may change, the others keep their sum. For a = -2, b = 5 the
        // sum 3 becomes -10; for b = 1 it stays -1 and the element remains left.
        auto large = left & (b > 4);
        return sum = select(large, a * b, sum), left & ~large;
    }
    MathErrCode rare(T a, T b, T& sum, T& scaled) const {
        // Negating the sum shows that rare() receives what the earlier stages stored: a = -2, b =
        // 1 turns -1 into 1, and scaled becomes -5 with factor 3.
        sum = -sum, scaled = a - factor;
        return b < 0 ? mathErrDomain : b < 1 ? mathErrOverflow : mathErrNone;
    }
};

template <class T> void expectToy(bool inPlace) {
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<T> a(len, shift), b(len), first(len, shift), second(len);
        b.randomize(3);
        Fenced<T> &sum = inPlace ? a : first, &scaled = inPlace ? b : second;
        std::vector<T> x(len), y(len);
        // Copied before the call, since in place the results overwrite both sources.
        for (size_t i = 0; i < len; ++i) x[i] = a.get(i), y[i] = b.get(i);
        ZolResult status = runKernel(Toy<T>{3}, int(len), (const T*)a, (const T*)b, (T*)sum, (T*)scaled), wanted = 0;
        for (size_t i = 0; i < len; ++i) {
            bool rare = x[i] < 0 && y[i] <= 4;
            ASSERT_EQ(sum.get(i), rare ? -(x[i] + y[i]) : x[i] < 0 ? x[i] * y[i] : x[i] + y[i]) << i;
            ASSERT_EQ(scaled.get(i), rare ? x[i] - 3 : x[i] * 3) << i;
            // A later code replaces an earlier one, but a rare element with b from 1 to 4 has none
            // and leaves it standing.
            if (x[i] < 0 && y[i] < 1) wanted = y[i] < 0 ? mathErrDomain : mathErrOverflow;
        }
        ASSERT_EQ(status, wanted) << "the last special element's code";
    });
}

TEST(MathFrame, FormulaOrRarePathForEveryElement) {
    for (bool inPlace : {false, true}) expectToy<float>(inPlace), expectToy<double>(inPlace);
}

struct SquaredMagnitude {
    // Returns nothing, so no element is left and neither second() nor rare() is needed.
    void fast(Vec<double> re, Vec<double> im, Vec<double>& r) const { r = re * re + im * im; }
};

TEST(MathFrame, TakesComplexSources) {
    sweeps::lengthsAndAddresses([](size_t len, size_t shift) {
        Fenced<Cplx64f> z(len, shift);
        Fenced<double> r(len, shift);
        ASSERT_EQ((kernel<SquaredMagnitude, Cplx64f, double>(z, r, int(len))), zolOk);
        sweeps::expectEach(r, [&](size_t i) { return z.get(i).re * z.get(i).re + z.get(i).im * z.get(i).im; });
    });
}

TEST(MathFrame, ChecksLengthThenPointers) {
    float x = 1, y = 5;
    // Length 0 is an error too, and is reported ahead of the null pointers.
    EXPECT_EQ(q5_zolsExp_32f_A21(nullptr, nullptr, 0), zolErrBadLength);
    EXPECT_EQ(q5_zolsExp_32f_A21(&x, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(q5_zolsExp_32f_A21(&x, &y, -1), zolErrBadLength);
    EXPECT_EQ(y, 5);
}

TEST(MathFrame, LeavesTheCallersFloatingPointModeAndErrnoAlone) {
    // An ordinary result, a subnormal one that flushing would turn into zero, an overflow that
    // rounding towards zero would change, and another ordinary one.
    float x[] = {0.7f, -87.5f, 100, 1}, usual[4], y[4];
    double base = 2, power, large = 1000;
    q5_zolsExp_32f_A21(x, usual, 4);
    unsigned before = _mm_getcsr(), towardsZero = _MM_ROUND_TOWARD_ZERO, flushing = 0x8040;
    errno = EDOM;
    // The last mode, 0, unmasks every exception, so one raised under it would stop the program.
    for (unsigned mode : {0x1F80u, 0x1F80u | _MM_EXCEPT_OVERFLOW, 0x1F80u | towardsZero,
                          0x1F80u | flushing | _MM_EXCEPT_INEXACT, 0u}) {
        _mm_setcsr(mode);
        q5_zolsExp_32f_A21(x, y, 4);
        for (double exponent : {1.7, double(NAN), 1e-310}) q5_zolsPowx_64f_A53(&base, &power, 1, exponent);
        q5_zolsExp_64f_A50(&large, &power, 1);
        unsigned after = _mm_getcsr();
        // Restored before the checks, so that the test library doesn't run in the unusual mode.
        _mm_setcsr(before);
        // Equal in all bits: flags must be neither raised nor cleared, even by the overflowing
        // arguments.
        EXPECT_EQ(after, mode);
        EXPECT_FALSE(memcmp(y, usual, sizeof y)) << std::hex << mode;
    }
    EXPECT_EQ(errno, EDOM);
}

}  // namespace
