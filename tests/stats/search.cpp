// Counts, moving sums, sums of logarithms, searches and normalised vectors.
#include <bit>
#include <cmath>

#include "stats/everywhere.h"
#include "support/float_modes.h"
#include "support/rounded.h"

// Both limits are outside the range: the reference takes only elements strictly between -5 and
// 2^30, so an element equal to -5 isn't counted.
TEST(Counts, MatchTheirDefinitions) {
    everywhere<int, int32_t, int32_t>(
        [](auto x, auto, int n, int* r) { return zolsCountInRange_32s(x, n, r, -5, 1 << 30); },
        [](auto x, auto, size_t n, int r) {
            int want = 0;
            for (size_t i = 0; i < n; ++i) want += x(i) > -5 && x(i) < 1 << 30;
            ASSERT_EQ(r, want) << n;
        });
    // The unnamed last parameter only helps to name T at the call. One lambda so covers the
    // integer and the float function with all three kinds of crossing.
    auto crossings = []<class T>(ZolResult (*function)(const T*, int, float*, CrossingKind), T) {
        for (CrossingKind kind : {crossingProduct, crossingSignBit, crossingSignLevel})
            everywhere<float, T, T>(
                [=](const T* x, const T*, int n, float* r) { return function(x, n, r, kind); },
                [=](auto x, auto, size_t n, float r) {
                    // The total is a float because the sign-level kind adds halves: a step from
                    // positive to zero gives |1 - 0| * .5 = .5, one from positive to negative
                    // gives 1.
                    float want = 0;
                    auto sign = [&](size_t i) { return (x(i) > 0) - (x(i) < 0); };
                    for (size_t i = 0; i + 1 < n; ++i) {
                        // A zero between two signs hides the crossing here, since both products
                        // with it are 0. The sign-bit kind instead puts zero with the positive
                        // numbers.
                        if (kind == crossingProduct) want += sign(i) * sign(i + 1) < 0;
                        else if (kind == crossingSignBit) want += (x(i) < 0) != (x(i + 1) < 0);
                        else want += float(std::abs(sign(i) - sign(i + 1))) * .5f;
                    }
                    // An integer function drops a remaining half, so 2.5 becomes 2, while the
                    // float function has to return the half.
                    ASSERT_EQ(r, std::is_integral_v<T> ? std::floor(want) : want) << n;
                });
    };
    crossings(zolsZeroCrossing_16s32f, int16_t()), crossings(zolsZeroCrossing_32f, float());

    // Only 1, -1 and -1, 2 have a negative product. The changes from 2 to -3 and from -3 to 4 go
    // through zeros and don't count, which leaves 2.
    int16_t x[] = {1, -1, 2, 0, -3, 0, 0, 4};
    float y[] = {1, 0}, zeros[] = {0.f, -0.f, NAN}, result;
    zolsZeroCrossing_16s32f(x, 8, &result, crossingProduct);
    EXPECT_EQ(result, 2);
    zolsZeroCrossing_32f(y, 2, &result, crossingSignLevel);
    EXPECT_EQ(result, .5f);
    // The sign bits are clear, set, clear, so both neighbouring pairs differ, though no element
    // here is less than 0. The reference loop above, which compares with 0, would find none.
    zolsZeroCrossing_32f(zeros, 3, &result, crossingSignBit);
    EXPECT_EQ(result, 2);
    // A negative length is accepted and gives a count of 0, whereas a length of 0 is an error. The
    // call with length 0 also has an invalid kind, so it fixes the order as well: the length is
    // judged before the kind.
    EXPECT_EQ(zolsZeroCrossing_32f(y, -3, &result, crossingProduct), zolOk);
    EXPECT_EQ(result, 0);
    EXPECT_EQ(zolsZeroCrossing_32f(y, 0, &result, 3), zolErrBadLength);
    for (CrossingKind kind : {-1, 3}) EXPECT_EQ(zolsZeroCrossing_32f(y, 2, &result, kind), zolErrBadCrossingKind);
}

TEST(SumWindow, IsExactBehindALoudPassage) {
    auto check = []<class S>(ZolResult (*function)(const S*, float*, int, int), S) {
        for (size_t width : {1, 2, 7, 100, 33000, 100000})
            for (size_t n : {1, 2, 8, 17, 33, 1000}) {
                // Each of the n results needs a full window, so the input has width - 1 elements
                // more than the output.
                Fenced<S> x(n + width - 1, 1);
                // The values average 32766 for 16 bits, and 100000 of them make about 3.28e9, more
                // than a signed 32-bit total can hold.
                if (width == 100000)  // sums beyond 32 bits
                    for (size_t i = 0; i < x.length(); ++i) x.set(i, S(std::numeric_limits<S>::max() - i % 3));
                Fenced<float> sums(n, 1);
                ASSERT_EQ(function(x, sums, int(n), int(width)), zolOk);
                int64_t sum = 0;
                for (size_t i = 0; i < n + width - 1; ++i) {
                    sum += x.get(i);
                    // The first window is complete at i = width - 1. For a width of 7, i = 6
                    // checks sums[0], and then x[0] leaves the running total before x[7] enters.
                    // The total stays an exact integer and is rounded only for the comparison.
                    if (i + 1 < width) continue;
                    ASSERT_EQ(sums.get(i + 1 - width), float(sum)) << width << " " << n << " " << i;
                    sum -= x.get(i + 1 - width);
                }
            }
    };
    check(zolsSumWindow_8u32f, uint8_t()), check(zolsSumWindow_16s32f, int16_t());
    float out;
    uint8_t in = 1;
    EXPECT_EQ(zolsSumWindow_8u32f(&in, &out, 1, 0), zolErrBadMaskSize);
}

TEST(SumLn, IsAccurateWithSubnormalElementsToo) {
    auto check = []<class S, class D>(ZolResult (*function)(const S*, int, D*), S, D, double tolerance) {
        for (size_t n : lengths)
            for (bool odd : {false, true}) {
                Fenced<S> x(n, 1);
                long double want = 0;
                // For integers the least positive value is 1, whose logarithm is 0; for floating
                // point it is the smallest subnormal number, whose logarithm is strongly negative.
                const S least = std::is_integral_v<S> ? S(1) : std::numeric_limits<S>::denorm_min();
                for (size_t i = 0; i < n; ++i) {
                    // Halving before adding 1 keeps every other element positive and in range:
                    // -32768 becomes 16385. The sum below reads the element back, so it uses the
                    // value after its conversion to S.
                    x.set(i, odd && i % 7 == 3 ? least : S(std::fabs(double(x.get(i)) / 2) + 1));
                    want += std::log((long double)(x.get(i)));
                }
                D sum;
                ASSERT_EQ(function(x, int(n), &sum), zolOk);
                // The 1 in the tolerance is an absolute share, without which a sum close to 0
                // would have to be almost exact.
                ASSERT_NEAR(double(sum), double(want), tolerance * (1 + std::fabs(double(want)))) << n;
            }
    };
    check(zolsSumLn_32f, float(), float(), 1e-7), check(zolsSumLn_32f64f, float(), double(), 1e-13);
    check(zolsSumLn_64f, double(), double(), 1e-13), check(zolsSumLn_16s32f, int16_t(), float(), 1e-7);
}

TEST(SumLn, FirstOddElementDecides) {
    const double inf = INFINITY, nan = NAN;
    // The sign bit decides, not a comparison with 0: -0 and a NaN with its sign set count as
    // negative. A positive NaN also ends the matter, with no warning, but an infinity doesn't: a
    // zero after it still gives -inf.
    struct { std::vector<double> odd; double sum; ZolResult result; } cases[] = {
        {{0, -1}, -inf, zolWarnLogOfZero}, {{-1, 0}, nan, zolWarnLogOfNegative}, {{-0., 0}, nan, zolWarnLogOfNegative},
        {{nan, 0}, nan, zolOk}, {{inf}, inf, zolOk}, {{inf, 0}, -inf, zolWarnLogOfZero},
        {{-nan, 0}, nan, zolWarnLogOfNegative},
    };
    for (auto& [odd, want, result] : cases)
        for (size_t at : {0, 5, 600}) {
            // The odd elements lie 60 apart among twos, starting at the first element, shortly
            // after it or far into the vector. The 700 extra elements leave room for them and for
            // an ordinary remainder.
            std::vector<double> x(at + 700, 2);
            for (size_t i = 0; i < odd.size(); ++i) x[at + 60 * i] = odd[i];
            double sum;
            EXPECT_EQ(zolsSumLn_64f(x.data(), int(x.size()), &sum), result) << odd[0] << " at " << at;
            // Only a NaN differs from itself, so this branch compares the ordinary and infinite
            // sums. For a NaN the sign is checked too: it is set exactly when the warning about a
            // negative element is returned.
            if (want == want) EXPECT_EQ(sum, want);
            else EXPECT_TRUE(std::isnan(sum) && std::signbit(sum) == (result == zolWarnLogOfNegative));
        }
}

// Nothing cancels near 0, and no mode of the caller hides a subnormal element.
TEST(SumLn, OfOneElementIsItsLogarithm) {
    for (double x : {1 + 1e-10, 1 - 1e-10, 1., 3e300, 0x1.8p-1023}) {
        // The reference is computed before the modes change, so they can affect only the function
        // under test. The tolerance below is purely relative: for x = 1 it is 0, and the sum must
        // be exactly 0.
        const double want = std::log(x);
        inEveryFloatMode([&] {
            double sum;
            EXPECT_EQ(zolsSumLn_64f(&x, 1, &sum), zolOk);
            EXPECT_NEAR(sum, want, 1e-15 * std::fabs(want));
        });
    }
    // The smallest subnormal float is 2^-149, and -149 * ln 2 is about -103.278929. If it were
    // flushed to zero, the result would be -inf with a warning.
    for (auto [x, want] : {std::pair(0x1p-149f, -103.278929f), {INFINITY, INFINITY}})
        inEveryFloatMode([&x = x, want = want] {
            float sum;
            EXPECT_EQ(zolsSumLn_32f(&x, 1, &sum), zolOk);
            EXPECT_FLOAT_EQ(sum, want);
        });
}

TEST(FindNearest, TakesTheLowerOfTwo) {
    std::mt19937 random(1);
    for (size_t entries : {1, 2, 3, 5, 64, 1000})
        for (unsigned range : {65536u, unsigned(2 * entries + 2)}) {
            std::vector<uint16_t> table(entries), x(203), found(203);
            std::vector<int> index(203);
            // The small range, 2 * entries + 2, makes duplicates and exact hits frequent, while
            // the full range tests wide gaps.
            for (auto& t : table) t = uint16_t(random() % range);
            for (auto& v : x) v = uint16_t(random() % range);
            // The search needs an ascending table. The reference relies on the order too:
            // min_element returns the first of equal distances, which is the lower value.
            std::sort(table.begin(), table.end());
            Fenced<uint16_t> fenced(entries);
            std::copy(table.begin(), table.end(), fenced.data());
            ASSERT_EQ(zolsFindNearest_16u(x.data(), found.data(), index.data(), 203, fenced, int(entries)),
                      zolOk);
            for (size_t i = 0; i < x.size(); ++i) {
                auto away = [&](uint16_t t) { return std::abs(t - x[i]); };
                uint16_t best =
                    *std::min_element(table.begin(), table.end(), [&](auto a, auto b) { return away(a) < away(b); });
                ASSERT_EQ(found[i], best) << x[i];
                // With duplicates in the table several indices are right, so only the value found
                // there is compared. The fixed cases below settle the index itself.
                ASSERT_EQ(table[size_t(index[i])], best);
            }
        }
    // 2 is as far from 1 as from 3 and takes the lower, at the last of its two places, index 1. An
    // exact 1 gives index 0, but an exact 3 gives index 3, so duplicates don't follow one simple
    // rule.
    const uint16_t table[] = {1, 1, 3, 3, 5};
    struct { uint16_t x, value; int index; } cases[] = {
        {0, 1, 0}, {1, 1, 0}, {2, 1, 1}, {3, 3, 3}, {4, 3, 3}, {9, 5, 4}};
    for (auto [x, value, index] : cases) {
        uint16_t found;
        int at;
        EXPECT_EQ(zolsFindNearestOne_16u(x, &found, &at, table, 5), zolOk);
        EXPECT_EQ(found, value) << x;
        EXPECT_EQ(at, index) << x;
    }
}

TEST(PatternMatch, CountsDifferentBits) {
    std::mt19937 random(1);
    for (size_t bytes : {1, 3, 7, 8, 9, 31, 64, 100})
        for (size_t rows : {1, 4, 7}) {
            const size_t step = bytes + 3, patterns = 3;
            // The rows of x are 3 bytes further apart than they are long, and the buffer ends with
            // the last row's own bytes, without that gap. The patterns follow one another
            // directly.
            Fenced<uint8_t> x((rows - 1) * step + bytes), p((patterns - 1) * bytes + bytes);
            std::vector<uint16_t> out(rows * patterns);
            uint8_t buffer[4];
            ASSERT_EQ(zolsPatternMatch_8u16u(x, int(step), int(rows), p, int(bytes), int(patterns), int(bytes),
                                             out.data(), hintNone, buffer),
                      zolOk);
            // The results of one pattern lie together, one for each row: with 4 rows, out[5]
            // belongs to row 1 and pattern 1.
            for (size_t i = 0; i < out.size(); ++i) {
                int want = 0;
                for (size_t k = 0; k < bytes; ++k)
                    want += std::popcount(unsigned(x.get(i % rows * step + k) ^ p.get(i / rows * bytes + k)));
                ASSERT_EQ(out[i], want) << bytes << " " << i;
            }
        }
    // The worst match doesn't pass for a perfect one.
    std::vector<uint8_t> ones(8192, 0xFF), zeros(8192);
    uint16_t distance;
    uint8_t buffer[4];
    EXPECT_EQ(zolsPatternMatch_8u16u(ones.data(), 1, 1, zeros.data(), 1, 1, 8192, &distance, hintFast, buffer), zolOk);
    EXPECT_EQ(distance, 65535);

    auto refused = [&](int step, int size, AlgHint hint, int patternStep = 1) {
        return zolsPatternMatch_8u16u(ones.data(), step, 1, zeros.data(), patternStep, 1, size, &distance, hint,
                                      buffer);
    };
    // Each call has several invalid arguments, which fixes the order of the checks: both steps,
    // then the length, then the hint. The length 65536 exceeds the vectors here, so it must be
    // refused before any element is read.
    EXPECT_EQ(refused(0, 0, 3), zolErrBadRowStep);
    EXPECT_EQ(refused(1, 0, 3, 0), zolErrBadRowStep);
    EXPECT_EQ(refused(1, 65536, 3), zolErrBadLength);
    EXPECT_EQ(refused(1, 1, 3), zolErrBadArgument);
    int size;
    EXPECT_EQ(zolsPatternMatchGetBufferSize(1, 1, 1, hintNone, &size), zolOk);
    EXPECT_EQ(size, 4);
}

template <class T> void normalizes(ZolResult (*normalize)(const T*, T*, int, T, Part<T>),
                                   ZolResult (*inPlace)(T*, int, T, Part<T>)) {
    // The same six numbers serve as six real or three complex elements. Subtracting 1 from each
    // part and halving gives want, for example (5 - 1) / 2 = 2 and (0 - 1) / 2 = -.5.
    const Part<T> numbers[] = {3, 5, 1, 1, 0, 2}, ones[] = {1, 1}, want[] = {1, 2, 0, 0, -.5, .5};
    constexpr int len = isComplex<T> ? 3 : 6;
    T x[len], y[len] = {}, sub;
    std::memcpy(x, numbers, sizeof x), std::memcpy(&sub, ones, sizeof sub);
    EXPECT_EQ(normalize(x, y, len, sub, 2), zolOk);
    // This call overwrites x, so the one with a separate output has to come first.
    EXPECT_EQ(inPlace(x, len, sub, 2), zolOk);
    EXPECT_FALSE(std::memcmp(x, want, sizeof x) || std::memcmp(y, want, sizeof y)) << sizeof(T) << " bytes";
}

TEST(Normalize, MultipliesByTheReciprocal) {
    const float five = 5, nan = NAN;
    float out;
    EXPECT_EQ(zolsNormalize_32f(&five, &out, 1, 0, 3), zolOk);
    // The exact quotient 5 / 3 would round to 1.66666663. Multiplying by the rounded 1 / 3 ends
    // one float higher, and that result is the required one.
    EXPECT_EQ(out, 1.66666675f);
    // A subnormal divisor counts as zero: 2^-127 is refused, and -2^-126, the smallest normal
    // size, is accepted. NaN and infinity aren't errors.
    struct { float divisor; ZolResult result; } divisors[] = {
        {0, zolErrZeroDivisor}, {0x1p-127f, zolErrZeroDivisor}, {-0x1p-126f, zolOk}, {nan, zolOk}, {INFINITY, zolOk},
    };
    for (auto [divisor, result] : divisors) EXPECT_EQ(zolsNormalize_32f(&five, &out, 1, 0, divisor), result) << divisor;
    normalizes(zolsNormalize_32f, zolsNormalize_32f_I), normalizes(zolsNormalize_32fc, zolsNormalize_32fc_I);
    normalizes(zolsNormalize_64f, zolsNormalize_64f_I), normalizes(zolsNormalize_64fc, zolsNormalize_64fc_I);

    // Integers: the quotient in single precision, then scaled.
    for (int divisor : {1, -3, 7, 100000, INT_MIN})
        for (int s : {0, 1, 8, 30, 126, 127, INT_MAX, -1, -15, -40, INT_MIN}) {
            Fenced<Cplx16s> x(37, 1), y(37, 1);
            Fenced<int16_t> w(37, 1);
            // Subtracting -32768 gives differences up to 65535, which no longer fit 16 bits, so
            // they must be formed in a wider type.
            const Cplx16s sub = {-32768, 77};
            inEveryFloatMode([&] {
                ASSERT_EQ(zolsNormalize_16sc_Sfs(x, y, 37, sub, divisor, s), zolOk);
                ASSERT_EQ(zolsNormalize_16s_Sfs(reinterpret_cast<int16_t*>(x.data()), w, 37, -5, divisor, s), zolOk);
            });
            for (size_t i = 0; i < 37; ++i) {
                auto want = [&](int16_t x, int16_t sub) {
                    // A difference has at most 17 bits and is exact as a float. The reciprocal and
                    // the product are each rounded to single precision, and only then does the
                    // scaling round to an integer.
                    return rounded<int16_t>((long double)(float(x - sub) * (1.f / float(divisor))), roundNearest, s);
                };
                ASSERT_EQ(y.get(i).re, want(x.get(i).re, sub.re)) << divisor << " " << s;
                ASSERT_EQ(y.get(i).im, want(x.get(i).im, sub.im)) << divisor << " " << s;
                // The real function reads the complex elements as a row of parts, so an even i is
                // a real part and an odd i an imaginary one.
                ASSERT_EQ(w.get(i), want(i % 2 ? x.get(i / 2).im : x.get(i / 2).re, -5)) << divisor << " " << s;
            }
            Fenced<int16_t> inPlace(37);
            // The copy has to be made before the complex call below replaces x with its own
            // results.
            std::memcpy(inPlace, x, 37 * sizeof(int16_t));
            ASSERT_EQ(zolsNormalize_16s_ISfs(inPlace, 37, -5, divisor, s), zolOk);
            ASSERT_EQ(zolsNormalize_16sc_ISfs(x, 37, sub, divisor, s), zolOk);
            ASSERT_TRUE(inPlace == w && x == y);
        }
}
