// Correlations of all types against their definition, by both methods and with every normalisation.
#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "conv/by_fft.h"
#include "support/exact.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

// Ties an element type to its library constant and its two functions, so that one template can
// test all four types. After the signals, both functions take the output and the number of lags;
// the cross-correlation then takes its lowest lag, and both end with method and normalisation in
// one number and the buffer.
template <class T> struct Functions {
    DataType type;
    ZolResult (*withItself)(const T*, int, T*, int, int, uint8_t*);
    ZolResult (*withAnother)(const T*, int, const T*, int, T*, int, int, int, uint8_t*);
};
const Functions<float> floats{dt32f, zolsAutoCorrNorm_32f, zolsCrossCorrNorm_32f};
const Functions<double> doubles{dt64f, zolsAutoCorrNorm_64f, zolsCrossCorrNorm_64f};
const Functions<Cplx32f> complexFloats{dt32fc, zolsAutoCorrNorm_32fc, zolsCrossCorrNorm_32fc};
const Functions<Cplx64f> complexDoubles{dt64fc, zolsAutoCorrNorm_64fc, zolsCrossCorrNorm_64fc};

// The sum at a lag, divided as `norm` says: both signals of one length or not.
template <class T> Exact definition(Fenced<T>& x, Fenced<T>& y, ptrdiff_t lag, int norm) {
    const ptrdiff_t len1 = ptrdiff_t(x.length()), len2 = ptrdiff_t(y.length());
    Exact sum = 0;
    int products = 0;
    // The bounds keep m inside x and m + lag inside y. With three samples each and a lag of -1, m
    // runs over 1 and 2, which makes two products.
    for (ptrdiff_t m = std::max<ptrdiff_t>(0, -lag); m < std::min(len1, len2 - lag); ++m, ++products)
        sum += std::conj(exact(x.get(size_t(m)))) * exact(y.get(size_t(m + lag)));
    // Lags without any overlap are 0 under every normalisation; the unbiased one would otherwise
    // divide 0 by 0.
    if (!products || norm == normNone) return sum;
    // In the example of two products from three samples, biased divides by 3 and unbiased by 2.
    return sum / (long double)(norm == normBiased ? std::min(len1, len2) : products);
}

template <class T> void crossCorrelates(const Functions<T>& functions, int len1, int len2, int lag, int lags) {
    SCOPED_TRACE(testing::Message() << "type " << functions.type << ", " << len1 << " and " << len2 << " samples, "
                                    << lags << " lags from " << lag);
    Fenced<T> x{size_t(len1), 1}, y{size_t(len2), 1}, out{size_t(lags), 1};
    y.randomize(3);
    for (int method : {methodAuto, methodDirect, methodFFT})
        for (int norm : {normNone, normBiased, normUnbiased}) {
            int size;
            auto getSize = zolsCrossCorrNormGetBufferSize;
            // The size depends on the lags as well as on the lengths, so it is asked for with the
            // same values as the call. Here, too, the number of lags comes before the lowest lag.
            ASSERT_EQ(getSize(len1, len2, lags, lag, functions.type, method | norm, &size), zolOk);
            Fenced<uint8_t> buffer{size_t(size)};
            out.randomize();
            // The direct method reports a size of 0, and must then accept a null buffer.
            uint8_t* memory = size ? buffer.data() : nullptr;
            ASSERT_EQ(functions.withAnother(x, len1, y, len2, out, lags, lag, method | norm, memory), zolOk);
            for (int i = 0; i < lags; ++i) {
                // The lag is widened before i is added, because INT32_MAX + 1 would overflow an
                // int.
                Exact got = exact(out.get(size_t(i))), want = definition(x, y, ptrdiff_t(lag) + i, norm);
                ASSERT_LE(std::abs(got - want), 2 * roundingOf<T>(size_t(std::min(len1, len2))))
                    << i << " method " << method << " norm " << norm;
            }
        }
}
TEST(CrossCorrelation, IsItsDefinition) {
    const NoFloatExceptions expected;
    auto all = [](auto... shape) {
        crossCorrelates(floats, shape...), crossCorrelates(doubles, shape...);
        crossCorrelates(complexFloats, shape...), crossCorrelates(complexDoubles, shape...);
    };
    for (int len1 : {1, 2, 3, 7, 16, 40})
        for (int len2 : {1, 2, 5, 16, 17, 39}) {
            all(len1, len2, -len1 - 2, len1 + len2 + 5);  // all that there are, and some without products
            // A few lags around the middle of the overlap, and a single one.
            all(len1, len2, -len1 / 2, 5), all(len1, len2, len2 / 3, 1);
        }
    // The last two start at lags without products: -262 to -260 with 260 samples in x, and -2003
    // to -2000 with 2000.
    all(300, 300, -100, 256), all(260, 2000, -262, 600), all(2000, 260, -2003, 600);
    all(900, 700, -400, 20), all(100, 1500, 700, 9);  // few lags: in pieces
    all(2100, 2500, -300, 600);  // sums of several pieces
    // At both ends of int the signals are far apart and all sums are 0, but careless arithmetic on
    // the lag would overflow.
    all(9, 7, INT32_MIN, 3), all(9, 7, INT32_MAX, 3);
}

// Lags count from 0. The signal is compared with itself through the same definition as in the
// cross-correlation.
template <class T> void autoCorrelates(const Functions<T>& functions, int length, int lags) {
    SCOPED_TRACE(testing::Message() << "type " << functions.type << ", " << length << " samples, " << lags << " lags");
    Fenced<T> x{size_t(length), 1}, out{size_t(lags), 1};
    for (int method : {methodAuto, methodDirect, methodFFT})
        for (int norm : {normNone, normBiased, normUnbiased}) {
            int size;
            ASSERT_EQ(zolsAutoCorrNormGetBufferSize(length, lags, functions.type, method | norm, &size), zolOk);
            Fenced<uint8_t> buffer{size_t(size)};
            out.randomize();
            ASSERT_EQ(functions.withItself(x, length, out, lags, method | norm, buffer), zolOk);
            for (int k = 0; k < lags; ++k) {
                Exact got = exact(out.get(size_t(k))), want = definition(x, x, k, norm);
                ASSERT_LE(std::abs(got - want), 4 * roundingOf<T>(size_t(length))) << k << " " << method << " " << norm;
                // Past the last overlap the result must be exactly 0, not the small remainder that
                // an FFT could leave there.
                ASSERT_TRUE(k < length || got == Exact(0)) << k;
            }
        }
}
TEST(AutoCorrelation, IsItsDefinition) {
    const NoFloatExceptions expected;
    // Pairs such as {1, 4}, {3, 5} and {40, 44} ask for more lags than there are samples.
    for (auto [length, lags] :
         {std::pair(1, 1), {1, 4}, {2, 2}, {3, 5}, {16, 16}, {17, 9}, {40, 44}, {500, 400}, {900, 860}, {1500, 20}}) {
        autoCorrelates(floats, length, lags), autoCorrelates(doubles, length, lags);
        autoCorrelates(complexFloats, length, lags), autoCorrelates(complexDoubles, length, lags);
    }
}

// Rounding after each of millions of products, always the same way, would add up to several percent.
TEST(Correlation, LongSumsKeepTheirDigits) {
    for (auto [n, method] : {std::pair(12000000, methodDirect), {1 << 22, methodFFT}}) {
        const std::vector<float> x(size_t(n), 0.33f);
        // Taken from the stored float, because 0.33f isn't exactly 0.33. Divided by this square, a
        // sum becomes its number of products.
        const double square = double(x[0]) * x[0];
        float withItself[3], withAnother[3];
        int size;
        ASSERT_EQ(zolsCrossCorrNormGetBufferSize(n, n, 3, -1, dt32f, method, &size), zolOk);
        // The extra byte keeps data() from being null when the reported size is 0.
        std::vector<uint8_t> buffer(size_t(size) + 1);
        ASSERT_EQ(zolsAutoCorrNorm_32f(x.data(), n, withItself, 3, method, buffer.data()), zolOk);
        ASSERT_EQ(zolsCrossCorrNorm_32f(x.data(), n, x.data(), n, withAnother, 3, -1, method, buffer.data()), zolOk);
        for (int i = 0; i < 3; ++i) {
            // Lag i has n - i products. The tolerance is 600 products in 12 million, far below the
            // drift of several percent.
            EXPECT_NEAR(withItself[i] / square, n - i, 5e-5 * n) << method;
            // These lags run from -1 to 1, so the full n products are at i = 1.
            EXPECT_NEAR(withAnother[i] / square, n - std::abs(i - 1), 5e-5 * n) << method;
        }
    }
}

// The buffer for whole signals must do for pieces of them, too.
template <class T> void smallerBlocksFit(int largestOrder) {
    for (int order = 2; order <= largestOrder; ++order) {
        int one, two, three;
        ASSERT_EQ(FftWorkspace<T>::getSize(order, 1, &one), zolOk);
        ASSERT_EQ(FftWorkspace<T>::getSize(order, 2, &two), zolOk);
        for (int smaller = 1; smaller < order; ++smaller) {
            ASSERT_EQ(FftWorkspace<T>::getSize(smaller, 3, &three), zolOk);
            ASSERT_LE(three, smaller < order - 1 ? one : two) << smaller << " " << order;
        }
    }
}
TEST(Correlation, SmallerBlocksFitTheBuffer) {
    // Each limit stands for 2^29 bytes of elements: 2^27 floats, 2^26 doubles or complex floats,
    // 2^25 complex doubles.
    smallerBlocksFit<float>(27), smallerBlocksFit<double>(26);
    smallerBlocksFit<Cplx32f>(26), smallerBlocksFit<Cplx64f>(25);
}

// The first number of lags that goes by FFT, for each type.
TEST(Correlation, BufferSizesFollowTheMethod) {
    struct Case { DataType type; int withItself, withAnother; };
    for (auto [type, withItself, withAnother] :
         {Case{dt32f, 856, 384}, {dt64f, 856, 512}, {dt32fc, 152, 256}, {dt64fc, 368, 512}}) {
        // The type is captured under its own name because a structured binding can't be captured
        // directly in C++17. An error gives -1, which fails each comparison below.
        auto autoSize = [type = type](int lags, int algType) {
            int size;
            return zolsAutoCorrNormGetBufferSize(2000, lags, type, algType, &size) ? -1 : size;
        };
        auto crossSize = [type = type](int lag, int lags, int algType) {
            int size;
            return zolsCrossCorrNormGetBufferSize(1000, 1000, lags, lag, type, algType, &size) ? -1 : size;
        };
        // One lag below the threshold still gets the 64 bytes of the direct method. The next line
        // adds the lag that brings in the FFT.
        EXPECT_EQ(autoSize(withItself - 1, methodAuto), 64) << type;
        EXPECT_GT(autoSize(withItself, methodAuto), 4000 * 4) << type;
        EXPECT_EQ(autoSize(2000, methodDirect), 64) << type;
        EXPECT_EQ(crossSize(0, withAnother - 1, methodAuto), 0) << type;
        EXPECT_GT(crossSize(0, withAnother, methodAuto), 2000 * 2 * 4) << type;
        // Only lags with products count towards the threshold. For floats these are lags 617 to
        // 1384, but signals of 1000 samples overlap only up to 999, which leaves 383, one less
        // than 384.
        EXPECT_EQ(crossSize(1001 - withAnother, 2 * withAnother, methodAuto), 0) << type << ", with products";
        EXPECT_EQ(crossSize(-999, 1999, methodDirect), 0) << type;
    }
    int size = 77;
    // Lengths are checked before method and normalisation, and none of these three refusals writes
    // the size.
    EXPECT_EQ(zolsCrossCorrNormGetBufferSize(5, 5, 5, 0, dt32f, 0x303, &size), -228);
    EXPECT_EQ(zolsCrossCorrNormGetBufferSize(5, 0, 5, 0, dt32f, 0x303, &size), -6);
    EXPECT_EQ(zolsAutoCorrNormGetBufferSize(5, 5, dt32f, 0x300, &size), -228);
    EXPECT_EQ(size, 77);
    EXPECT_EQ(zolsCrossCorrNormGetBufferSize(5, 5, 5, 0, 21, 0, &size), -59);
    EXPECT_EQ(size, 0);
    // Set again, so that the 0 below is known to come from this call.
    size = 77;
    EXPECT_EQ(zolsAutoCorrNormGetBufferSize(1 << 27, 1 << 27, dt64f, 0, &size), -4);
    EXPECT_EQ(size, 0);
    EXPECT_EQ(zolsAutoCorrNormGetBufferSize(1 << 30, 1 << 30, dt32f, 0, &size), -17);
}

TEST(Correlation, RefusesInOrder) {
    const float x[] = {1, 2, 3};
    float y[7];
    uint8_t buffer[64];
    // Compares the result code and the whole output, then refills the output with nines, so that
    // each call starts from the same contents.
    auto expect = [&](ZolResult got, ZolResult want, std::vector<float> written) {
        EXPECT_EQ(got, want);
        EXPECT_EQ(std::vector<float>(y, y + 7), written);
        std::fill_n(y, 7, 9.f);
    };
    std::fill_n(y, 7, 9.f);
    const std::vector<float> untouched(7, 9);
    expect(zolsAutoCorrNorm_32f(x, 0, y, 7, 3, nullptr), -8, untouched);
    expect(zolsAutoCorrNorm_32f(x, 0, y, 7, 3, buffer), -6, untouched);
    expect(zolsAutoCorrNorm_32f(x, 3, y, 7, 0x303, buffer), -228, untouched);
    // The array holds just three samples, so this length has to be refused before any sample is
    // read.
    expect(zolsAutoCorrNorm_32f(x, 1 << 30, y, 7, methodFFT, buffer), -17, untouched);
    expect(zolsCrossCorrNorm_32f(x, 3, nullptr, 0, y, 7, -3, 3, buffer), -8, untouched);
    expect(zolsCrossCorrNorm_32f(x, 3, x, 0, y, 7, -3, 3, buffer), -6, untouched);
    expect(zolsCrossCorrNorm_32f(x, 3, x, 3, y, 7, -3, 3, buffer), -228, untouched);
    expect(zolsCrossCorrNorm_32f(x, 1 << 30, x, 1 << 30, y, 7, -3, methodFFT, buffer), -17, untouched);
    // Some refusals come late: lags without products, or even all sums, have been written.
    expect(zolsCrossCorrNorm_32f(x, 3, x, 3, y, 7, -3, methodFFT, nullptr), -8, {0, 9, 9, 9, 9, 9, 0});
    // The sums for lags -3 to 3 of {1, 2, 3} are already in place when the unknown normalisation
    // is refused: 14 at lag 0, 2 + 6 = 8 at lags of 1 either way, 3 at 2 and none at 3. The direct
    // method doesn't mind the null buffer.
    expect(zolsCrossCorrNorm_32f(x, 3, x, 3, y, 7, -3, 0x300, nullptr), -228, {0, 3, 8, 14, 8, 3, 0});
    expect(zolsAutoCorrNorm_32f(x, 3, y, 7, 0x300, buffer), -228, {14, 8, 3, 0, 0, 0, 0});
    // From lag 3 on nothing overlaps, so there is nothing to sum or divide. The call succeeds in
    // spite of the null buffer and a normalisation refused above.
    expect(zolsCrossCorrNorm_32f(x, 3, x, 3, y, 7, 3, 0x302, nullptr), zolOk, {0, 0, 0, 0, 0, 0, 0});
}

}  // namespace
