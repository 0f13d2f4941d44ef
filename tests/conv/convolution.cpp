// Convolution against its definition, and the sizes of its buffer.
#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "fft/memory.h"
#include "support/exact.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

// Runs one pair of lengths through each method and compares every output with a long double sum.
// The tolerance follows the shorter length, since no output adds up more products than that.
template <class T, class Convolve>
void convolves(int len1, int len2, DataType type, Convolve function) {
    SCOPED_TRACE(testing::Message() << len1 << " and " << len2 << " samples");
    Fenced<T> x{size_t(len1), 1}, y{size_t(len2), 1}, out{size_t(len1 + len2 - 1), 1};
    y.randomize(3);
    // The last entry sets bits above the method, which must be ignored.
    const int methods[] = {methodAuto, methodDirect, methodFFT, 0x12300 | methodFFT};
    for (int method : methods) {
        int size;
        ASSERT_EQ(zolsConvolveGetBufferSize(len1, len2, type, method, &size), zolOk);
        // The buffer gets exactly the size just reported, so that size has to suffice for this
        // method.
        FencedMemory buffer(size);
        // Fresh contents keep the results of the previous method from passing for those of this
        // one.
        out.randomize();
        ASSERT_EQ(function(x, len1, y, len2, out, method, buffer), zolOk);
        for (int n = 0; n < len1 + len2 - 1; ++n) {
            long double sum = 0;
            // The bounds keep both k and n - k inside their signals. With lengths 3 and 2, output
            // 2 takes k = 1 and 2, which pair with y[1] and y[0].
            for (int k = std::max(0, n - len2 + 1); k <= std::min(n, len1 - 1); ++k)
                sum += (long double)x.get(size_t(k)) * y.get(size_t(n - k));
            const double error = double(std::abs(sum - out.get(size_t(n))));
            ASSERT_LE(error, roundingOf<T>(size_t(std::min(len1, len2)))) << n << " method " << method;
        }
    }
}
TEST(Convolution, IsItsDefinitionByBothMethods) {
    const NoFloatExceptions expected;
    auto both = [](int len1, int len2) {
        convolves<float>(len1, len2, dt32f, zolsConvolve_32f);
        convolves<double>(len1, len2, dt64f, zolsConvolve_64f);
    };
    for (int len1 = 1; len1 <= 40; ++len1)
        for (int len2 = 1; len2 <= 40; ++len2) both(len1, len2);
    // For floats, 448 by 64 still goes directly by default and 64 by 449 goes by FFT, as the
    // buffer sizes in the next test show.
    for (auto [len1, len2] : {std::pair(448, 64), {64, 449}, {450, 63}, {191, 64}, {192, 64}, {5, 4097}, {600, 600}})
        both(len1, len2);
}

TEST(Convolution, BufferSizesFollowTheMethod) {
    struct Case { int len1, len2, type, algType, result, size; };
    // `untouched` marks a size that the call must not write, `some` one that only has to exceed
    // the 64 bytes of the direct method.
    const int untouched = 77, some = -1;
    // Bad lengths (-6) and methods (-228) leave the size alone, while a type without support (-59)
    // and signals that are too long (-17, -4) set it to 0. INT32_MAX and 2 samples fail as
    // lengths, because their 2^31 outputs don't fit an int. Two signals of 2^30 samples have 2^31
    // - 1 outputs, which do fit, and so fail later.
    for (auto [len1, len2, type, algType, result, size] : {
             Case{448, 64, dt32f, methodAuto, 0, 64}, {64, 449, dt32f, methodAuto, 0, some},
             {100000, 63, dt64f, methodAuto, 0, 64}, {1, 1, dt64f, methodFFT, 0, some},
             {1000, 1000, dt32f, methodDirect, 0, 64}, {1000, 1000, dt32f, 0x102, 0, some},
             {0, 5, dt32f, 3, -6, untouched}, {5, 5, 77, 3, -228, untouched}, {5, 5, dt32fc, 0, -59, 0},
             {INT32_MAX, 2, dt32f, 0, -6, untouched}, {1 << 30, 1 << 30, dt32f, 0, -17, 0},
             {1 << 27, 1 << 27, dt32f, 0, -4, 0}}) {
        int got = untouched;
        EXPECT_EQ(zolsConvolveGetBufferSize(len1, len2, type, algType, &got), result) << len1 << " " << len2;
        if (size != some) EXPECT_EQ(got, size) << len1 << " " << len2;
        else EXPECT_GT(got, 64) << len1 << " " << len2;
    }
    EXPECT_EQ(zolsConvolveGetBufferSize(0, 5, dt32f, 0, nullptr), -8);
}

TEST(Convolution, RefusesInOrderAndWritesNothing) {
    float x[4] = {1, 2, 3, 4}, y[8] = {9, 9, 9, 9, 9, 9, 9, 9};
    uint8_t buffer[64];
    // Each call corrects what the one before was refused for, which shows the order: null
    // pointers, then lengths, then the method.
    EXPECT_EQ(zolsConvolve_32f(x, 0, x, 4, y, 3, nullptr), -8);
    EXPECT_EQ(zolsConvolve_32f(x, 4, x, 0, y, 3, buffer), -6);
    EXPECT_EQ(zolsConvolve_32f(x, INT32_MAX, x, 2, y, 1, buffer), -6);
    EXPECT_EQ(zolsConvolve_32f(x, 4, x, 4, y, 3, buffer), -228);
    EXPECT_EQ(zolsConvBiased_32f(x, 0, x, 4, nullptr, 4, 0), -8);
    EXPECT_EQ(zolsConvBiased_32f(x, 4, x, 4, y, 0, 0), -6);
    for (float value : y) EXPECT_EQ(value, 9);
}

TEST(Convolution, AnInfiniteTapReachesOnlyItsOutputs) {
    std::vector<float> x(50, 1), taps(9, 1), y(58);
    taps[4] = INFINITY;
    uint8_t buffer[64];
    ASSERT_EQ(zolsConvolve_32f(x.data(), 50, taps.data(), 9, y.data(), methodDirect, buffer), zolOk);
    // Tap 4 meets a sample only for outputs 4 to 53. Outputs before that count n + 1 ones, and
    // those from 54 on 58 - n. Padding the signal with zeros would spoil them with 0 * infinity =
    // NaN.
    for (int n = 0; n < 58; ++n) EXPECT_EQ(y[size_t(n)], n < 4 ? n + 1 : n >= 54 ? 58 - n : INFINITY) << n;
}

TEST(Convolution, WindowsReadOnlyTheSignal) {
    for (int count : {1, 4, 9})
        for (int length : {1, 3, 20, 45})
            for (int bias : {-12, -1, 0, 3, 8, 30, 60}) {
                SCOPED_TRACE(testing::Message() << count << " taps, " << length << " samples from " << bias);
                Fenced<float> taps{size_t(count)}, signal{size_t(length), 1}, y{40, 1};
                // The function gets the address of sample `bias`, which lies outside the signal
                // for a bias of -12 or 60. It must find the real samples from length and bias, and
                // count the others as 0. With a bias of -1, output 1 uses only tap 0 and sample 0.
                ASSERT_EQ(zolsConvBiased_32f(taps, count, signal.data() + bias, length, y, 40, bias), zolOk);
                for (int n = 0; n < 40; ++n) {
                    double sum = 0;
                    for (int k = 0; k < count; ++k)
                        if (int at = n - k + bias; at >= 0 && at < length)
                            sum += double(taps.get(size_t(k))) * signal.get(size_t(at));
                    ASSERT_LE(std::abs(sum - y.get(size_t(n))), roundingOf<float>(size_t(count))) << n;
                }
            }
}

// 45 samples and four taps in one array, and outputs on both or one: each is formed from what the earlier ones left.
TEST(Convolution, WindowsWorkInPlace) {
    // Samples fill elements 10 to 54 and taps 70 to 73. The 20 outputs from 2 to 16 run over
    // samples, those from 53 over samples and taps, and those from 57 over taps alone.
    for (int dst : {2, 10, 13, 14, 16, 53, 57})
        for (int bias : {-3, 0, 4, 30}) {
            SCOPED_TRACE(testing::Message() << "outputs at " << dst << " from " << bias);
            std::vector<float> memory(80, 9), want;
            float *taps = &memory[70], *signal = &memory[10];
            for (int k = 0; k < 4; ++k) taps[k] = 0.5f / float(1 << k);
            for (int m = 0; m < 45; ++m) signal[m] = float(m % 7 + 1);
            want = memory;
            for (int n = 0; n < 20; ++n) {
                float sum = 0;
                for (int k = 0; k < 4; ++k)
                    if (int m = n - k + bias; m >= 0 && m < 45) sum += want[size_t(70 + k)] * want[size_t(10 + m)];
                // Stored at once, so that later outputs read this one wherever it replaced a
                // sample or a tap. Summing all outputs from the original data would give other
                // numbers.
                want[size_t(dst + n)] = sum;
            }
            ASSERT_EQ(zolsConvBiased_32f(taps, 4, signal + bias, 45, &memory[size_t(dst)], 20, bias), zolOk);
            // Comparing the whole array also shows writes outside the outputs. The tolerance is
            // relative, so an output without products must be exactly 0.
            for (size_t i = 0; i < 80; ++i) EXPECT_NEAR(memory[i], want[i], 1e-5 * want[i]) << i;
        }
}

}  // namespace
