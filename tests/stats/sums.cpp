// Sums, means, deviations, dot products and norms against their definitions.
#include <cmath>

#include "stats/everywhere.h"
#include "support/float_modes.h"
#include "support/rounded.h"
#include "support/scaled.h"

namespace {

using Real = long double;
using Complex = CplxOf<Real>;

// A real number becomes a complex one with an imaginary part of 0, so that one reference
// calculation serves both real and complex functions.
template <class T> Complex exact(T x) {
    if constexpr (requires { x.re; }) return {Real(x.re), Real(x.im)};
    else return {Real(x), 0};
}
Real size(Complex z) { return std::hypot(z.re, z.im); }
// This is half the distance between neighbouring numbers at 1: 2^-24 for the 24 significant bits
// of a float, 2^-53 for a double. Integer results also get the second value, which doesn't matter
// where the caller allows 0 units.
template <class T> constexpr Real unit = std::is_same_v<Part<T>, float> ? 0x1p-24L : 0x1p-53L;

// The result within `units` last places, relative to the sum of the terms' sizes.
template <class D> void expectSum(D result, Complex want, Real terms, Real units, size_t n) {
    Real error = size({exact(result).re - want.re, exact(result).im - want.im});
    // Measuring against the terms rather than the result allows for cancellation: sizes adding up
    // to 1000 with 16 float units permit about 0.00095, however small the sum. With 0 units only
    // 1e-300 remains, so integers must match exactly.
    ASSERT_LE(error, terms * units * unit<D> + 1e-300L) << n << " elements";
}

// Functions of one vector whose result is a sum over f(x[i]), times 1/n for means.
template <class S, class D, class Call> void addsUp(Call call, bool mean, Real units) {
    // The helper supplies two input vectors. The second is ignored here, and the call is adapted
    // to functions of one vector.
    everywhere<D, S, S>([&](const S* x, const S*, int n, D* r) { return call(x, n, r); },
                        [&](auto x, auto, size_t n, D r) {
                            Complex sum{0, 0};
                            Real terms = 0;
                            for (size_t i = 0; i < n; ++i) {
                                Complex z = exact(x(i));
                                sum = {sum.re + z.re, sum.im + z.im}, terms += size(z);
                            }
                            // The terms are scaled along with the sum, so a mean is held to the
                            // same relative accuracy as a sum.
                            Real part = mean ? 1 / Real(n) : 1;
                            expectSum(r, {sum.re * part, sum.im * part}, terms * part, units, n);
                        });
}
template <class S, class T, class D> void multiplies(ZolResult (*dot)(const S*, const T*, int, D*), Real units) {
    everywhere<D, S, T>(dot, [&](auto x, auto y, size_t n, D r) {
        Complex sum{0, 0};
        Real terms = 0;
        for (size_t i = 0; i < n; ++i) {
            Complex a = exact(x(i)), b = exact(y(i));
            // This is the plain complex product without conjugation. Where an operand is real its
            // imaginary part is 0, and the formula reduces to the mixed or real product.
            sum = {sum.re + a.re * b.re - a.im * b.im, sum.im + a.re * b.im + a.im * b.re}, terms += size(a) * size(b);
        }
        expectSum(r, sum, terms, units, n);
    });
}

}  // namespace

TEST(Sums, OfFloatingPointElementsAreAccurate) {
    for (AlgHint hint : {hintNone, hintFast, hintAccurate}) {
        // One unit is the largest relative error of a single rounding, so 1.01 leaves almost
        // nothing for errors made while adding. Only the fast hint is given more.
        Real units = hint == hintFast ? 16 : 1.01L;
        // The inner lambda must copy f and hint, because f is a parameter that is gone once the
        // outer lambda has returned.
        auto hinted = [&](auto f) { return [=](auto x, int n, auto r) { return f(x, n, r, hint); }; };
        addsUp<float, float>(hinted(zolsSum_32f), false, units);
        addsUp<Cplx32f, Cplx32f>(hinted(zolsSum_32fc), false, units);
        addsUp<float, float>(hinted(zolsMean_32f), true, units);
        addsUp<Cplx32f, Cplx32f>(hinted(zolsMean_32fc), true, units);
    }
    addsUp<double, double>(zolsSum_64f, false, 16);
    addsUp<Cplx64f, Cplx64f>(zolsSum_64fc, false, 16);
    addsUp<double, double>(zolsMean_64f, true, 16);
    addsUp<Cplx64f, Cplx64f>(zolsMean_64fc, true, 16);

    // The sum 6e38 is beyond the largest float, about 3.4e38, although the mean is not, so the
    // total can't be kept in single precision.
    float large[] = {3e38f, 3e38f}, mean;
    EXPECT_EQ(zolsMean_32f(large, 2, &mean, hintNone), zolOk);
    EXPECT_EQ(mean, 3e38f);
}

// Exact totals, then one rounding: in the caller's mode for 16 bits, to nearest for 32.
TEST(Sums, OfIntegersAreExact) {
    // The factor is 2^-s. Clamping s comes first because INT_MIN can't be negated as an int; at
    // 2000 any non-zero total is already far outside the result's range or far below 1.
    auto inCallersMode = [](Real x, int s) { return std::scalbn(x, -std::clamp(s, -2000, 2000)); };
    // The value is clamped before the conversion, which would otherwise be undefined for large
    // totals. nearbyint follows the current rounding mode, so this must run in the same mode as
    // the function.
    auto limited = []<class D>(Real x, D) {
        return D(
            std::nearbyint(double(std::clamp<Real>(x, std::numeric_limits<D>::min(), std::numeric_limits<D>::max()))));
    };
    inEveryFloatMode([&] {
        for (int s : {0, 1, 5, 17, 31, 1022, 1023, INT_MAX, -1, -9, -40, INT_MIN})
            for (size_t n : {1, 2, 7, 33, 1000, 70001}) {
                // The same 2n numbers are read as n complex elements or as 2n real ones. The total
                // of the real functions is therefore re + im.
                Fenced<int16_t> x(2 * n, 1);
                auto z = reinterpret_cast<const Cplx16s*>(x.data());
                Real re = 0, im = 0;
                for (size_t i = 0; i < n; ++i) re += x.get(2 * i), im += x.get(2 * i + 1);
                auto rounded = [&](Real total, auto type) {
                    // Beyond 1022 the result is 0 in every mode. Without this case, a mode that
                    // rounds upwards would turn a tiny positive total into 1.
                    return s > 1022 ? 0 : limited(inCallersMode(total, s), type);
                };
                const int len = int(n);
                Cplx16s narrow;
                Cplx32s wide;
                int16_t sum16;
                int32_t sum32;
                zolsSum_16sc_Sfs(z, len, &narrow, s), zolsSum_16sc32sc_Sfs(z, len, &wide, s);
                zolsSum_16s_Sfs(x, 2 * len, &sum16, s), zolsSum_16s32s_Sfs(x, 2 * len, &sum32, s);
                ASSERT_EQ(narrow.re, rounded(re, int16_t())) << n << " " << s;
                ASSERT_EQ(narrow.im, rounded(im, int16_t()));
                ASSERT_EQ(wide.re, rounded(re, int32_t()));
                ASSERT_EQ(wide.im, rounded(im, int32_t()));
                ASSERT_EQ(sum16, rounded(re + im, int16_t()));
                ASSERT_EQ(sum32, rounded(re + im, int32_t()));
                zolsMean_16sc_Sfs(z, len, &narrow, s), zolsMean_16s_Sfs(x, 2 * len, &sum16, s);
                // The division by the length is done in long double, so scaling and division
                // together cost one rounding and not two.
                ASSERT_EQ(narrow.re, rounded(re / Real(n), int16_t()));
                ASSERT_EQ(narrow.im, rounded(im / Real(n), int16_t()));
                ASSERT_EQ(sum16, rounded((re + im) / Real(2 * n), int16_t()));
            }
    });
    for (int s : scaledTests::factors)
        for (size_t n : {1, 2, 3, 33, 70001}) {
            Fenced<int32_t> x(n, 1);
            // The total is collected in the wide type, since 70001 elements of 32 bits can exceed
            // 32 bits by far.
            Wide total = 0;
            for (size_t i = 0; i < n; ++i) total += x.get(i);
            int32_t sum;
            zolsSum_32s_Sfs(x, int(n), &sum, s);
            ASSERT_EQ(sum, scaledTo<int32_t>(total, s)) << n << " " << s;
        }
    // Halves go to the even neighbour: 1.5 and 2.5 both become 2. The mean isn't rounded before it
    // is scaled: 1.5 with a factor of -1 gives 3, and 2/3 with -4 gives 10.67, so 11. Results out
    // of range stop at the limits, but a mean of 0 stays 0 even for INT_MIN.
    struct { std::vector<int32_t> x; int s, mean;
    } means[] = {
        {{1, 2}, 0, 2},       {{1, 4}, 0, 2},
        {{-1, -2}, 0, -2},    {{1, 2}, -1, 3},
        {{-1, -2}, -1, -3},   {{1, 2}, -31, INT32_MAX},
        {{0, 0}, INT_MIN, 0}, {{3, 3}, 1, 2},
        {{5, 5}, 1, 2},       {{INT32_MAX, INT32_MAX}, 0, INT32_MAX},
        {{9}, INT_MAX, 0},    {{INT32_MAX, INT32_MAX, 1}, -1, INT32_MAX},
        {{1, 1, 0}, -4, 11},  {{-7, 0}, INT_MIN, INT32_MIN},
        {{INT32_MAX, INT32_MAX, INT32_MAX}, -31, INT32_MAX},
    };
    for (auto& [x, s, want] : means) {
        int32_t mean;
        EXPECT_EQ(zolsMean_32s_Sfs(x.data(), int(x.size()), &mean, s), zolOk);
        EXPECT_EQ(mean, want) << x[0] << " … scaled by " << s;
    }
}

TEST(StdDev, IsAccurate) {
    auto check = []<class T>(auto call, T, Real tolerance) {
        // The mean and the deviation travel as one array, since the helper expects a single
        // result: element 0 is the mean, element 1 the deviation. A length below 2 is skipped,
        // because the divisor n - 1 would be 0.
        everywhere<std::array<T, 2>, T, T>([&](const T* x, const T*, int n, auto* r) {
            return n < 2 ? zolOk : call(x, n, r->data(), r->data() + 1);
        }, [&](auto x, auto, size_t n, auto r) {
            if (n < 2) return;
            Real mean = 0, squares = 0;
            for (size_t i = 0; i < n; ++i) mean += x(i) / Real(n);
            for (size_t i = 0; i < n; ++i) squares += (x(i) - mean) * (x(i) - mean);
            ASSERT_NEAR(double(r[1]), double(std::sqrt(squares / Real(n - 1))), double(tolerance)) << n;
            // A NaN in place of the mean marks a function that returns only the deviation.
            if (!std::isnan(r[0])) { ASSERT_NEAR(double(r[0]), double(mean), double(tolerance)) << n; }
        });
    };
    check(zolsMeanStdDev_32f, float(), 1e-6L);
    check(zolsMeanStdDev_64f, double(), 1e-14L);
    // Adapts a function without a mean to the common call. It stores the NaN that the check above
    // looks for, and the comma makes the function's own status the return value.
    auto alone = [](auto f) {
        return [f](auto x, int n, auto* mean, auto* deviation) { return *mean = NAN, f(x, n, deviation); };
    };
    check(alone(zolsStdDev_64f), double(), 1e-14L);
    check(alone([](auto x, int n, auto r) { return zolsStdDev_32f(x, n, r, hintAccurate); }), float(), 1e-6L);
    check(alone([](auto x, int n, auto r) { return zolsStdDev_32f(x, n, r, hintFast); }), float(), 1e-5L);

    // A large mean doesn't swallow it, and an infinity or a NaN isn't ignored.
    std::vector<double> x(1000);
    // The squares are near 1e18, where doubles lie 128 apart, so subtracting the squared mean from
    // the mean square would lose the deviation of 1. The differences from the mean give 1000
    // squares of 1, divided by 999.
    for (size_t i = 0; i < x.size(); ++i) x[i] = 1e9 + (i % 2 ? 1 : -1);
    double mean, deviation;
    zolsMeanStdDev_64f(x.data(), 1000, &mean, &deviation);
    EXPECT_EQ(mean, 1e9);
    EXPECT_NEAR(deviation, std::sqrt(1000. / 999), 1e-12);
    for (double odd : {double(INFINITY), double(NAN)}) {
        x[77] = odd;
        zolsStdDev_64f(x.data(), 1000, &deviation);
        EXPECT_TRUE(std::isnan(deviation));
    }
    for (auto [first, second] : {std::pair(1e200, -1e200), {1e200, 2e200}, {1e308, -1e308}}) {  // squares that overflow
        double large[] = {first, second};
        // Two numbers have the deviation |a - b| / sqrt(2). Each is divided first, because 1e308 -
        // -1e308 already overflows while the result, 1.41e308, fits. The initialiser is evaluated
        // once, before the modes change.
        inEveryFloatMode([&, want = std::fabs(first / std::sqrt(2.) - second / std::sqrt(2.))] {
            zolsStdDev_64f(large, 2, &deviation);
            EXPECT_DOUBLE_EQ(deviation, want);
        });
    }
    for (AlgHint hint : {hintFast, hintAccurate}) {
        std::vector<float> ripple(100000, 100.7f);
        // Half of the elements lie .6 above the mean and half .6 below it. The deviation is .6
        // times sqrt(n / (n - 1)), and a single-precision sum over 100000 elements mustn't disturb
        // it.
        for (size_t i = 0; i < ripple.size(); i += 2) ripple[i] = 99.5f;
        // The squares, about 1e40, don't fit a float, but the deviation 2e20 / sqrt(2) does.
        float large[] = {1e20f, 3e20f}, narrow;
        zolsStdDev_32f(ripple.data(), 100000, &narrow, hint);
        EXPECT_NEAR(narrow, (100.7f - 99.5f) / 2 * std::sqrt(100000. / 99999), 1e-6);
        inEveryFloatMode([&] {
            zolsStdDev_32f(large, 2, &narrow, hint);
            EXPECT_FLOAT_EQ(narrow, 1.4142135e20f);
        });
        std::vector<float> click(10000);
        // One value a among n - 1 zeros has the deviation a / sqrt(n), here 1e20 / 100 = 1e18. The
        // mean is only 1e16, so the large element shows itself late, in its own difference from
        // the mean.
        click[0] = 1e20f;
        zolsStdDev_32f(click.data(), 10000, &narrow, hint);
        EXPECT_FLOAT_EQ(narrow, 1e18f);
    }
    std::vector<double> nearlyAlike(1000000, .7);  // in which the mean's rounding error is larger than the deviation
    // The added 2^-50 is a whole number of steps at .7 and is kept exactly. One deviating element
    // in a million gives 2^-50 / sqrt(1000000), which is the expected 2^-50 / 1000.
    nearlyAlike[77] += 0x1p-50;
    inEveryFloatMode([&] {
        zolsStdDev_64f(nearlyAlike.data(), 1000000, &deviation);
        EXPECT_NEAR(deviation, 0x1p-50 / 1000, 1e-27);
    });
    // Three times .1, added and divided by 3 in double precision, isn't .1 again. The differences
    // from such a mean aren't 0, yet the deviation has to be exactly 0.
    double alike[] = {.1, .1, .1};
    zolsStdDev_64f(alike, 3, &deviation);
    EXPECT_EQ(deviation, 0);
    EXPECT_EQ(zolsStdDev_64f(alike, 1, &deviation), zolErrBadLength);
}

TEST(StdDev, OfIntegersIsScaledAndRounded) {
    // Neither result is rounded before scaling: sqrt(2) * 1024 is 1448, not 1024. In the third
    // case the mean -.5 goes to the even 0, and 65535 / sqrt(2) gives 46340. A deviation of 0
    // stays 0 for every factor, while the mean of the sevens saturates.
    struct { std::vector<int16_t> x; int s, mean, deviation; } cases[] = {
        {{1, 3}, -10, 2048, 1448}, {{1, 3}, 0, 2, 1}, {{-32768, 32767}, 0, 0, 46340}, {{-32768, -32768}, -1, -65536, 0},
        {{-32768, 32767}, -16, -32768, INT32_MAX}, {{7, 7, 7}, INT_MIN, INT32_MAX, 0}, {{100, 300}, INT_MAX, 0, 0},
    };
    for (auto& [x, s, mean, deviation] : cases) {
        int32_t mean32, deviation32, only32;
        int16_t mean16, deviation16, only16;
        const int n = int(x.size());
        zolsMeanStdDev_16s32s_Sfs(x.data(), n, &mean32, &deviation32, s),
            zolsStdDev_16s32s_Sfs(x.data(), n, &only32, s);
        zolsMeanStdDev_16s_Sfs(x.data(), n, &mean16, &deviation16, s), zolsStdDev_16s_Sfs(x.data(), n, &only16, s);
        EXPECT_EQ(mean32, mean) << x[0] << " " << s;
        EXPECT_EQ(deviation32, deviation) << x[0] << " " << s;
        EXPECT_EQ(only32, deviation);
        // The 16-bit functions must agree with the 32-bit results cut to their range: a deviation
        // of 46340 becomes 32767.
        EXPECT_EQ(mean16, std::clamp<int>(mean, INT16_MIN, INT16_MAX));
        EXPECT_EQ(deviation16, std::clamp<int>(deviation, INT16_MIN, INT16_MAX));
        EXPECT_EQ(only16, deviation16);
    }
    // The sum of the squares is about 2.1e14, and multiplied by the length, as in the formula
    // without divisions, about 4.3e19. That is more than 2^64.
    std::vector<int16_t> loud(200000, 32767);
    for (size_t i = 0; i < loud.size(); i += 2) loud[i] = -32767;
    int32_t deviation;
    zolsStdDev_16s32s_Sfs(loud.data(), int(loud.size()), &deviation, 0);
    EXPECT_EQ(deviation, 32767) << "from squares beyond 64 bits";
}

TEST(DotProd, IsAccurate) {
    multiplies(zolsDotProd_32f, 16), multiplies(zolsDotProd_32fc, 16), multiplies(zolsDotProd_32f32fc, 16);
    // A product of two floats needs at most 48 bits and is exact in double precision. Only the
    // additions can round, hence the narrow limit for the first function.
    multiplies(zolsDotProd_32f64f, 1), multiplies(zolsDotProd_32fc64fc, 16), multiplies(zolsDotProd_32f32fc64fc, 16);
    multiplies(zolsDotProd_64f, 16), multiplies(zolsDotProd_64fc, 16), multiplies(zolsDotProd_64f64fc, 16);
    multiplies(zolsDotProd_16s32f, 1);
    // Exact: the definition's 64 bits hold every total.
    multiplies(zolsDotProd_16s64s, 0), multiplies(zolsDotProd_16sc64sc, 0), multiplies(zolsDotProd_16s16sc64sc, 0);

    // Each product is 2^30, so two of them already exceed a signed 32-bit number by one. All 32
    // make 2^35.
    std::vector<int16_t> least(32, INT16_MIN);
    int64_t all;
    zolsDotProd_16s64s(least.data(), least.data(), 32, &all);
    EXPECT_EQ(all, 34359738368);
}

TEST(DotProd, OfIntegersIsScaledAndRounded) {
    inEveryFloatMode([] {
        for (int s : scaledTests::factors)
            for (size_t n : {1, 5, 16, 100}) {
                Fenced<int16_t> a(n), b(n);
                Fenced<int32_t> c(n), d(n);
                b.randomize(2), d.randomize(2);
                // The shift leaves values of at most 2^19 in size. A product is then at most 2^38,
                // and 100 of them stay below 2^45.
                for (size_t i = 0; i < n; ++i) c.set(i, c.get(i) >> 12), d.set(i, d.get(i) >> 12);  // totals below 2^53
                Wide narrow = 0, mixed = 0, wide = 0;
                for (size_t i = 0; i < n; ++i) {
                    // Two 16-bit factors fit an int product, but the other two sums must widen one
                    // factor before multiplying.
                    narrow += a.get(i) * b.get(i), mixed += Wide(a.get(i)) * d.get(i),
                        wide += Wide(c.get(i)) * d.get(i);
                }
                int32_t result[3];
                zolsDotProd_16s32s_Sfs(a, b, int(n), &result[0], s),
                    zolsDotProd_16s32s32s_Sfs(a, d, int(n), &result[1], s);
                zolsDotProd_32s_Sfs(c, d, int(n), &result[2], s);
                ASSERT_EQ(result[0], scaledTo<int32_t>(narrow, s)) << n << " " << s;
                ASSERT_EQ(result[1], scaledTo<int32_t>(mixed, s)) << n << " " << s;
                ASSERT_EQ(result[2], scaledTo<int32_t>(wide, s)) << n << " " << s;
            }
    });
    // Four products of 2^62 add up to 2^64, too much for a 64-bit total, though the scaled result
    // is just 1. The call after it covers the other end: 1 * 2^31 is one more than the largest
    // result.
    int32_t least[] = {INT32_MIN, INT32_MIN, INT32_MIN, INT32_MIN}, whole;
    zolsDotProd_32s_Sfs(least, least, 4, &whole, 64);
    EXPECT_EQ(whole, 1);
    const int32_t one = 1;
    zolsDotProd_32s_Sfs(&one, &one, 1, &whole, -31);
    EXPECT_EQ(whole, INT32_MAX);
}

namespace {

// Both norms, of x and of x - y, from the sizes of all elements. Differences are those of the element type.
template <class T, class D, class Norm>
void measures(ZolResult (*norm)(const T*, int, D*), ZolResult (*ofDifference)(const T*, const T*, int, D*), Norm all) {
    // Both variants come down to a list of element sizes, which the given reduction turns into the
    // expected norm. Only the way an element's size is found differs.
    auto check = [&](auto sizeOf, size_t n, D r) {
        std::vector<Real> sizes(n);
        for (size_t i = 0; i < n; ++i) sizes[i] = sizeOf(i);
        // A double result from narrower elements is allowed the error of single precision: 2^33 *
        // 2^-53 is 2^-20, the same as 16 * 2^-24.
        Real want = all(sizes), units = std::is_same_v<Part<T>, double> || std::is_same_v<D, float> ? 16 : 0x1p33L;
        // The limit applies to the quotient, so it is relative to the norm itself. Sizes can't
        // cancel, but the norm mustn't be 0.
        ASSERT_NEAR(double(r / want), 1, double(units * unit<D>)) << n;
    };
    everywhere<D, T, T>([&](const T* x, const T*, int n, D* r) { return norm(x, n, r); },
                        [&](auto x, auto, size_t n, D r) { check([&](size_t i) { return size(exact(x(i))); }, n, r); });
    everywhere<D, T, T>(ofDifference, [&](auto x, auto y, size_t n, D r) {
        check([&](size_t i) {
            Complex a = exact(x(i)), b = exact(y(i));
            return size({Real(D(a.re - b.re)), Real(D(a.im - b.im))});
        }, n, r);
    });
}

const auto largest = [](auto& x) { return *std::max_element(x.begin(), x.end()); };
// The start value fixes the type in which the sum is built up. With a plain 0 it would be
// collected in an int and lose all fractions.
const auto total = [](auto& x) { return std::accumulate(x.begin(), x.end(), Real(0)); };
const auto squares = [](auto& x) { return std::inner_product(x.begin(), x.end(), x.begin(), Real(0)); };
const auto root = [](auto& x) { return std::sqrt(squares(x)); };

}  // namespace

TEST(Norm, IsAccurate) {
    measures(zolsNorm_Inf_32f, zolsNormDiff_Inf_32f, largest),
        measures(zolsNorm_Inf_64f, zolsNormDiff_Inf_64f, largest);
    measures(zolsNorm_Inf_16s32f, zolsNormDiff_Inf_16s32f, largest);
    measures(zolsNorm_Inf_32fc32f, zolsNormDiff_Inf_32fc32f, largest);
    measures(zolsNorm_Inf_64fc64f, zolsNormDiff_Inf_64fc64f, largest);
    measures(zolsNorm_L1_32f, zolsNormDiff_L1_32f, total), measures(zolsNorm_L1_64f, zolsNormDiff_L1_64f, total);
    measures(zolsNorm_L1_16s32f, zolsNormDiff_L1_16s32f, total);
    measures(zolsNorm_L1_32fc64f, zolsNormDiff_L1_32fc64f, total);
    measures(zolsNorm_L1_64fc64f, zolsNormDiff_L1_64fc64f, total);
    measures(zolsNorm_L2_32f, zolsNormDiff_L2_32f, root), measures(zolsNorm_L2_64f, zolsNormDiff_L2_64f, root);
    measures(zolsNorm_L2_16s32f, zolsNormDiff_L2_16s32f, root);
    measures(zolsNorm_L2_32fc64f, zolsNormDiff_L2_32fc64f, root);
    measures(zolsNorm_L2_64fc64f, zolsNormDiff_L2_64fc64f, root);
}

TEST(Norm, IsInfiniteWhereSquaresOverflow) {
    // 3e19 squared is 9e38, beyond a float, and 1e155 squared is beyond a double. The two squares
    // of 1.2e154 fit on their own, 1.44e308 each, and only their sum overflows.
    const Cplx32f floats[] = {{1, 2}, {3e19f, 0}};
    const Cplx64f doubles[] = {{1, 2}, {1e155, 0}}, onlyTheirSum[] = {{1.2e154, 1.2e154}};
    inEveryFloatMode([&] {  // towards zero, an overflow gives the largest number
        float norm;
        double wide;
        // Infinity is the required result even though the true norm, about 3e19, would fit. A norm
        // that scales its elements to avoid the overflow would fail here.
        EXPECT_TRUE(zolsNorm_L2_32f(parts(floats), 4, &norm) == zolOk && norm == INFINITY);
        EXPECT_TRUE(zolsNorm_Inf_32fc32f(floats, 2, &norm) == zolOk && norm == INFINITY);
        // The double result doesn't help either: these functions too must report infinity for an
        // element whose square exceeds a float.
        for (auto of : {zolsNorm_L1_32fc64f, zolsNorm_L2_32fc64f})
            EXPECT_TRUE(of(floats, 2, &wide) == zolOk && wide == INFINITY);
        EXPECT_TRUE(zolsNorm_L2_64f(parts(doubles), 4, &wide) == zolOk && wide == INFINITY);
        EXPECT_TRUE(zolsNorm_L2_64f(parts(onlyTheirSum), 2, &wide) == zolOk && wide == INFINITY);
        for (auto of : {zolsNorm_Inf_64fc64f, zolsNorm_L1_64fc64f, zolsNorm_L2_64fc64f})
            EXPECT_TRUE(of(doubles, 2, &wide) == zolOk && wide == INFINITY);
    });
}

TEST(Norm, OfIntegersIsCutOffAndSaturated) {
    auto check = []<class D>(auto norm, auto ofDifference, auto all, D) {
        for (int s : scaledTests::factors)
            for (size_t n : {1, 3, 16, 100, 40000}) {
                Fenced<int16_t> x(n), y(n);
                if (n == 1) x.set(0, 1);  // the least that saturates
                y.randomize(2);
                std::vector<Real> sizes(n), apart(n);
                // The subtraction is done in int, so differences up to 65535 keep their full size.
                for (size_t i = 0; i < n; ++i) sizes[i] = std::abs(x.get(i)), apart[i] = std::abs(x.get(i) - y.get(i));
                // The norm is rounded to double first, then scaled and cut off towards zero: a
                // root of 2.83 gives 2, and with a factor of -1 it gives 5.
                auto expected = [&](auto& sizes) { return rounded<D>(Real(double(all(sizes))), roundZero, s); };
                D result, difference;
                norm(x, int(n), &result, s), ofDifference(x, y, int(n), &difference, s);
                ASSERT_EQ(result, expected(sizes)) << n << " " << s;
                ASSERT_EQ(difference, expected(apart)) << n << " " << s;
            }
    };
    check(zolsNorm_Inf_16s32s_Sfs, zolsNormDiff_Inf_16s32s_Sfs, largest, int32_t());
    check(zolsNorm_L1_16s32s_Sfs, zolsNormDiff_L1_16s32s_Sfs, total, int32_t());
    check(zolsNorm_L2_16s32s_Sfs, zolsNormDiff_L2_16s32s_Sfs, root, int32_t());
    check(zolsNorm_L1_16s64s_Sfs, zolsNormDiff_L1_16s64s_Sfs, total, int64_t());
    check(zolsNorm_L2Sqr_16s64s_Sfs, zolsNormDiff_L2Sqr_16s64s_Sfs, squares, int64_t());
}

// Single precision is emptied into double precision on the way.
TEST(Sums, LongOnesLoseNothing) {
    // A single float accumulator would stop at 2^24, because 2^24 + 1 rounds back to 2^24. The
    // length is above 2^25 and would show that.
    std::vector<float> ones((1 << 25) + 3, 1);
    const int n = int(ones.size());
    float sum, norm, product;
    zolsSum_32f(ones.data(), n, &sum, hintFast), zolsNorm_L1_32f(ones.data(), n, &norm);
    zolsDotProd_32f(ones.data(), ones.data(), n, &product);
    EXPECT_EQ(sum, float(n));
    EXPECT_EQ(norm, float(n));
    EXPECT_EQ(product, float(n));
    // Here the rounding of many small squares matters: 2^22 * .01 has the root 2048 * .1 = 204.8.
    const std::vector<float> tenths(1 << 22, .1f);
    zolsNorm_L2_32f(tenths.data(), 1 << 22, &norm);
    EXPECT_FLOAT_EQ(norm, 204.8f);
    std::vector<int16_t> loud(1 << 20, INT16_MAX);
    int32_t scaled;
    // The total, 2^20 * 32767, needs 35 bits. Scaling by 2^-10 leaves 32767 * 2^10, which fits, so
    // the scaling must come after an exact wide sum.
    zolsSum_16s32s_Sfs(loud.data(), 1 << 20, &scaled, 10);
    EXPECT_EQ(scaled, INT16_MAX << 10);
    std::vector<int16_t> opposite(1 << 20, INT16_MIN);
    int64_t apart;
    // Each difference is 65535, and its square needs all 32 bits of an unsigned number and
    // overflows a signed one. The total of 2^20 such squares stays just below 2^52.
    zolsNormDiff_L2Sqr_16s64s_Sfs(loud.data(), opposite.data(), 1 << 20, &apart, 0);
    EXPECT_EQ(apart, int64_t(UINT16_MAX) * UINT16_MAX << 20);
}
