// Windows against their formulas.
#include <gtest/gtest.h>

#include <cfenv>
#include <cmath>
#include <limits>

#include "core/element.h"
#include "support/exact.h"
#include "support/fenced.h"
#include "zols/window.h"

namespace {

const long double pi = std::acos(-1.0L);

// Weights for sample k of n, the distance from the middle being t, from -1 to 1.
double bartlett(double t, int) { return 1 - std::fabs(t); }
double hann(double t, int) { return double(0.5L + 0.5L * std::cos(pi * t)); }
// The weight is 1 in the middle and 0.08 at the ends, so unlike the others this window does not
// close to zero.
double hamming(double t, int) { return double(0.54L + 0.46L * std::cos(pi * t)); }
// Whatever alpha is, the weight is 1 in the middle and 0 at the ends, where the terms with alpha
// cancel.
double blackmanOf(double t, double alpha) {
    return double((1 + alpha) / 2 + 0.5L * std::cos(pi * t) - alpha / 2 * std::cos(2 * pi * t));
}
double blackman(double t, int) { return blackmanOf(t, -0.25); }
double standard(double t, int) { return blackmanOf(t, -0.16); }
// With n = 3 the cosine is that of a quarter turn, 0, and alpha has no finite value. n = 4 gives
// -0.25 / 0.25 = -1, so 4 is the shortest length for this window and the first one tried in check.
double optimal(double t, int n) { return blackmanOf(t, -0.25 / std::pow(std::cos(double(pi) / (n - 1)), 2)); }

// A is deduced from the function pointers alone. The type_identity_t keeps alpha out of it, so a
// double such as -0.25 converts to whatever type the window takes.
template <class T, class... A>
void check(const char* name, ZolResult (*window)(const T*, T*, int, A...), ZolResult (*inPlace)(T*, int, A...),
           double (*weight)(double, int), std::type_identity_t<A>... alpha) {
    using P = Part<T>;
    constexpr size_t parts = sizeof(T) / sizeof(P);
    constexpr bool integers = std::is_integral_v<P>;
    for (int n : {4, 5, 6, 7, 8, 15, 16, 17, 31, 64, 129, 1000, 1001, 100003}) {
        Fenced<T> src(size_t(n), 1), out(size_t(n), 3), in(size_t(n), 1);
        if (!integers) src.randomize(7);
        in.copyFrom(src);
        ASSERT_EQ(window(src, out, n, alpha...), zolOk);
        ASSERT_EQ(inPlace(in, n, alpha...), zolOk);
        ASSERT_TRUE(out == in) << name << " " << n;
        const double unit = integers ? 0 : 40 * double(std::numeric_limits<P>::epsilon());
        for (size_t i = 0; i < size_t(n); ++i)
            for (size_t part = 0; part < parts; ++part) {
                T x = src.get(i), y = out.get(i);
                P a, b;
                // Copying by byte offset reads a plain number and either half of a complex one in
                // the same way.
                std::memcpy(&a, reinterpret_cast<char*>(&x) + part * sizeof(P), sizeof a);
                std::memcpy(&b, reinterpret_cast<char*>(&y) + part * sizeof(P), sizeof b);
                // Maps the index to -1 up to 1: for n = 5, samples 0, 2 and 4 give -1, 0 and 1.
                const double w = weight(2 * double(i) / (n - 1) - 1, n);
                // Integers are rounded to nearest, except the two ends of the Hamming window,
                // which are cut towards zero and may be off by almost 1. Floats are allowed an
                // error relative to the sample.
                const double slack = integers ? (weight == hamming && (i == 0 || i == size_t(n) - 1) ? 1 : 0.52)
                                              : unit * std::fabs(double(a));
                ASSERT_NEAR(double(b), double(a) * w, slack) << name << " " << n << " " << i;
                // An odd length has a sample exactly in the middle. Its weight is 1 and it must
                // pass through bit for bit.
                if (n % 2 && i == size_t(n) / 2) {
                    ASSERT_TRUE(sameBits(a, b)) << name;
                }
            }
        ASSERT_EQ(window(src, out, 2, alpha...), zolErrBadLength);
        ASSERT_EQ(inPlace(nullptr, n, alpha...), zolErrNullPointer);
    }
}

// The checks are joined by commas into one expression. The variable arguments hold the weight
// function and, for Blackman, alpha as well.
#define EVERY_TYPE(name, ...) \
    check(#name, zolsWin##name##_16s, zolsWin##name##_16s_I, __VA_ARGS__), \
        check(#name, zolsWin##name##_16sc, zolsWin##name##_16sc_I, __VA_ARGS__), \
        check(#name, zolsWin##name##_32f, zolsWin##name##_32f_I, __VA_ARGS__), \
        check(#name, zolsWin##name##_32fc, zolsWin##name##_32fc_I, __VA_ARGS__), \
        check(#name, zolsWin##name##_64f, zolsWin##name##_64f_I, __VA_ARGS__), \
        check(#name, zolsWin##name##_64fc, zolsWin##name##_64fc_I, __VA_ARGS__)

TEST(Window, WeighsEverySampleByTheFormula) {
    EVERY_TYPE(Bartlett, bartlett);
    EVERY_TYPE(Hann, hann);
    EVERY_TYPE(Hamming, hamming);
    EVERY_TYPE(Blackman, blackman, -0.25);
    EVERY_TYPE(BlackmanStd, standard);
    EVERY_TYPE(BlackmanOpt, optimal);
}

TEST(Window, EndsKeepToTheContract) {
    float x[] = {-1, 5, -2}, y[3];
    ASSERT_EQ(zolsWinBartlett_32f(x, y, 3), zolOk);
    // Multiplying -1 by a weight of 0 would give -0.0, but Bartlett ends are plain zeros. Hann
    // ends, below, keep the sign of the sample.
    EXPECT_TRUE(sameBits(y[0], 0.0f) && y[1] == 5 && sameBits(y[2], 0.0f));
    double d[] = {-1, 5, -2}, e[3];
    ASSERT_EQ(zolsWinHann_64f(d, e, 3), zolOk);
    EXPECT_TRUE(sameBits(e[0], -0.0) && e[1] == 5 && sameBits(e[2], -0.0));
    ASSERT_EQ(zolsWinHamming_64f_I(d, 3), zolOk);
    // The end weight is the double nearest to what 0.54 - 0.46 yields, not 0.08 itself, so the
    // last digits matter.
    EXPECT_TRUE(d[0] == -0.08000000000000007 && d[1] == 5 && d[2] == -0.16000000000000014);
    // 19 * 0.08 is 1.52, which rounding would make 2; the ends give 1 and -1.
    int16_t s[] = {19, 30000, 30000, -19};
    ASSERT_EQ(zolsWinHamming_16s_I(s, 4), zolOk);
    EXPECT_TRUE(s[0] == 1 && s[3] == -1) << "cut off";
    int16_t whole[] = {-19025, 0, 0, 18750};  // times 0.08: whole numbers
    // The products are exactly -1522 and 1500. As ends are cut off, a product that fell slightly
    // short in these modes would lose a whole unit.
    for (int mode : {FE_UPWARD, FE_TOWARDZERO}) {
        int16_t x[4];
        fesetround(mode);
        ASSERT_EQ(zolsWinHamming_16s(whole, x, 4), zolOk);
        fesetround(FE_TONEAREST);
        EXPECT_TRUE(x[0] == -1522 && x[3] == 1500) << mode;
    }
    // The inner weights are 2/3, so 30000 becomes exactly 20000.
    int16_t flat[] = {30000, 30000, 30000, 30000};
    ASSERT_EQ(zolsWinBartlett_16s_I(flat, 4), zolOk);
    EXPECT_TRUE(flat[0] == 0 && flat[1] == 20000 && flat[2] == 20000 && flat[3] == 0);
    // At sample 1 the weight for alpha 100 is 50.5 + 50 = 100.5, far past the 16-bit range. With
    // infinity the formula would give NaN at the ends, yet they must still be 0.
    for (float alpha : {100.0f, INFINITY}) {
        int16_t wide[] = {9999, 30000, 30000, 30000, 9999};
        ASSERT_EQ(zolsWinBlackman_16s_I(wide, 5, alpha), zolOk);
        EXPECT_TRUE(wide[0] == 0 && wide[1] == 32767 && wide[4] == 0) << "weights above 1 saturate";
    }
    // The length is checked before the pointers. Plain Blackman accepts 3, so there the null is
    // what gets reported.
    EXPECT_EQ(zolsWinBlackmanOpt_32f(nullptr, nullptr, 3), zolErrBadLength);
    EXPECT_EQ(zolsWinBlackmanOpt_32f(nullptr, y, 4), zolErrNullPointer);
    EXPECT_EQ(zolsWinBlackman_32f(nullptr, y, 3, 0), zolErrNullPointer);
}

// Sums the power series of the modified Bessel function I0. For x = 2 the terms are 1, 1, 1/4,
// 1/36 and so on, about 2.2796 in all. They are all positive, so nothing cancels, and the loop
// stops once a term no longer matters to the sum.
long double bessel(long double x) {
    long double sum = 0, term = 1;
    for (int k = 1; term > sum * 1e-22L; ++k) sum += term, term *= x * x / 4 / k / k;
    return sum;
}
template <class T, class A>
void kaiser(ZolResult (*window)(const T*, T*, int, A), ZolResult (*inPlace)(T*, int, A), double most) {
    for (int n : {1, 2, 3, 4, 7, 16, 33, 1000})
        for (double beta : {0.0, 0.5, 5.0, 20.0, 38.0, most}) {
            // alpha is chosen so that |alpha| * (n - 1) / 2 is beta, then moved one step towards 0
            // so that rounding cannot lift it over the limit. A single sample would divide by 0
            // and takes an arbitrary 9.
            const A alpha = n > 1 ? A(std::nextafter(A(-2 * beta / (n - 1)), A(0))) : A(9);
            Fenced<T> src{size_t(n)}, out(size_t(n), 1);
            for (size_t i = 0; i < src.length(); ++i) {
                if constexpr (isComplex<T>) src.set(i, {30000, 30000});
                else src.set(i, 30000);
            }
            ASSERT_EQ(window(src, out, n, alpha), zolOk) << n << " " << beta;
            for (int i = 0; i < n; ++i) {
                // The argument grows from 0 at the ends to a * (n - 1) / 2 in the middle, where
                // the ratio is 1. With one sample both arguments are 0, so w is 1.
                const long double a = std::fabs(alpha),
                                  w = bessel(a * std::sqrt((long double)i * (n - 1 - i))) / bessel(a * (n - 1) / 2);
                const double slack = sizeof(Part<T>) == 2 ? 0.51 : sizeof(Part<T>) == 4 ? 0.01 : 1e-9;
                const Exact got = exact(out.get(size_t(i)));
                ASSERT_NEAR(double(got.real()), double(30000 * w), slack) << n << " " << beta << " " << i;
                ASSERT_EQ(got.imag(), isComplex<T> ? got.real() : 0) << n << " " << beta << " " << i;
                if (beta == 0 || n == 1) {
                    ASSERT_EQ(got.real(), 30000) << "unchanged";
                }
            }
            // This overwrites src, which is built anew on each pass.
            ASSERT_EQ(inPlace(src, n, -alpha), zolOk);
            ASSERT_TRUE(src == out) << "whatever alpha's sign is";
        }
    T x[5] = {};
    // For five samples the limit is most / 2, as 19 * 4 / 2 = 38. The limit itself is accepted,
    // the next number above it is not, and a negative alpha is judged by its size.
    EXPECT_EQ(inPlace(x, 5, A(most / 2)), zolOk);
    EXPECT_EQ(inPlace(x, 5, std::nextafter(A(most / 2), A(1e9))), zolErrBadKaiserAlpha);
    EXPECT_EQ(inPlace(x, 5, A(-1e9)), zolErrBadKaiserAlpha);
    EXPECT_EQ(inPlace(x, 5, A(NAN)), zolOk) << "and it ends";
    // alpha is out of range here too, so the length must be checked first.
    for (int len : {0, INT32_MIN}) EXPECT_EQ(inPlace(x, len, A(1e9)), zolErrBadLength);
}
TEST(Window, KaiserFollowsTheBesselFunction) {
    kaiser(zolsWinKaiser_32f, zolsWinKaiser_32f_I, 38);
    kaiser(zolsWinKaiser_64f, zolsWinKaiser_64f_I, 308);
    kaiser(zolsWinKaiser_16s, zolsWinKaiser_16s_I, 308);
    kaiser(zolsWinKaiser_32fc, zolsWinKaiser_32fc_I, 38);
    kaiser(zolsWinKaiser_64fc, zolsWinKaiser_64fc_I, 308);
    kaiser(zolsWinKaiser_16sc, zolsWinKaiser_16sc_I, 308);
}

}  // namespace
