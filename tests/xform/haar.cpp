// Haar wavelets against their definition.
#include <gtest/gtest.h>

#include "support/fenced.h"
#include "support/scaled.h"
#include "zols/transform.h"

namespace {

// Splits signals into pairwise means and half differences, joins them again and compares both
// steps with the formulas, for floats exactly and for integers after scaling. The lengths mix even
// and odd ones, since an odd signal leaves a last sample without a partner, which goes to the low
// half alone. Length 1 leaves the high half empty.
constexpr size_t lengths[] = {1, 2, 3, 5, 8, 15, 16, 17, 33, 64, 71};

template <class T> void checkFloats(ZolResult (*forward)(const T*, int, T*, T*),
                                    ZolResult (*inverse)(const T*, const T*, T*, int)) {
    for (size_t n : lengths) {
        SCOPED_TRACE(n);
        Fenced<T> x(n, 1), low((n + 1) / 2), high(n / 2, 3), y(n, 1), inPlace(n);
        inPlace.copyFrom(x);
        ASSERT_EQ(forward(x, int(n), low, high), zolOk);
        ASSERT_EQ(inverse(low, high, y, int(n)), zolOk);
        for (size_t i = 0; i < n / 2; ++i) {
            // The order of operations matters because the comparisons are exact. For samples 2 and
            // 6, half is 2 and the mean 4, and the inverse gives 4 - 2 and 4 + 2.
            T a = x.get(2 * i), half = (x.get(2 * i + 1) - a) * T(0.5), mean = a + half;
            ASSERT_EQ(high.get(i), half);
            ASSERT_EQ(low.get(i), mean);
            ASSERT_EQ(y.get(2 * i), mean - half);
            ASSERT_EQ(y.get(2 * i + 1), mean + half);
        }
        if (n % 2) {
            ASSERT_EQ(low.get(n / 2), x.get(n - 1));
            ASSERT_EQ(y.get(n - 1), x.get(n - 1));
        }
        // The low half overwrites the start of its own source here.
        ASSERT_EQ(forward(inPlace, int(n), inPlace, high), zolOk);
        for (size_t i = 0; i < low.length(); ++i) ASSERT_EQ(inPlace.get(i), low.get(i));
    }
    // Adding the two samples first would overflow to infinity; their difference is 0, so the mean
    // stays at the maximum.
    T most = std::numeric_limits<T>::max(), x[] = {most, most}, low, high;
    forward(x, 2, &low, &high);
    EXPECT_EQ(low, most) << "the mean of large samples is finite";
    EXPECT_EQ(forward(x, 0, &low, &high), zolErrBadLength);
    EXPECT_EQ(forward(x, 0, &low, nullptr), zolErrNullPointer);
    EXPECT_EQ(inverse(&low, &high, x, 0), zolErrBadLength);
    // One sample has no high part, yet a null pointer for it is still refused.
    EXPECT_EQ(inverse(&low, nullptr, x, 1), zolErrNullPointer);
}

TEST(Haar, FloatsGiveMeansAndHalfDifferences) {
    checkFloats(zolsWTHaarFwd_32f, zolsWTHaarInv_32f);
    checkFloats(zolsWTHaarFwd_64f, zolsWTHaarInv_64f);
}

TEST(Haar, IntegersAreScaledExactly) {
    for (int s : {INT_MIN, -40, -18, -17, -16, -3, -2, -1, 0, 1, 2, 9, 15, 16, 17, 18, 40, INT_MAX})
        for (size_t n : lengths) {
            SCOPED_TRACE(testing::Message() << n << " samples, scale factor " << s);
            Fenced<int16_t> x(n, 1), low((n + 1) / 2), high(n / 2, 1), y(n, 1);
            // Halving is one more step of the scale factor, so there is a single rounding: with s
            // = 2, samples 8 and 24 give 32 / 8 = 4 and 16 / 8 = 2. The clamp keeps INT_MAX + 1
            // from overflowing.
            auto halved = [=](int sum) { return scaledTo<int16_t>(sum, std::clamp(s, -99, 99) + 1); };
            auto plain = [=](int sum) { return scaledTo<int16_t>(sum, s); };

            ASSERT_EQ(zolsWTHaarFwd_16s_Sfs(x, int(n), low, high, s), zolOk);
            for (size_t i = 0; i < n / 2; ++i) {
                int a = x.get(2 * i), b = x.get(2 * i + 1);
                ASSERT_EQ(low.get(i), halved(a + b));
                ASSERT_EQ(high.get(i), halved(b - a));
            }
            if (n % 2) {
                // A sample without a partner isn't halved, so it takes s and not s + 1.
                ASSERT_EQ(low.get(n / 2), plain(x.get(n - 1)));
            }

            // Fresh numbers give the inverse inputs that the forward transform need not produce,
            // such as sums that saturate.
            low.randomize(7), high.randomize(9);
            ASSERT_EQ(zolsWTHaarInv_16s_Sfs(low, high, y, int(n), s), zolOk);
            for (size_t i = 0; i < n / 2; ++i) {
                ASSERT_EQ(y.get(2 * i), plain(low.get(i) - high.get(i)));
                ASSERT_EQ(y.get(2 * i + 1), plain(low.get(i) + high.get(i)));
            }
            if (n % 2) {
                ASSERT_EQ(y.get(n - 1), plain(low.get(n / 2)));
            }
        }
}

}  // namespace
