// Upsampling by zeros between the samples, and downsampling by leaving samples out.
#include <gtest/gtest.h>

#include "support/fenced.h"
#include "zols/resample.h"

namespace {

// Checks upsampling and downsampling by whole factors for real and complex samples of several
// types. sweep takes a pair of functions of this one signature and tries lengths, factors and
// phases, comparing each output bit for bit. The phase is passed by pointer: upsampling leaves it
// as it was, while downsampling turns it into the place of the next kept sample in the following
// block, which lets a stream be cut anywhere.
template <class T> using Sampler = ZolResult (*)(const T*, int, T*, int*, int, int*);

template <class T> void sweep(Sampler<T> up, Sampler<T> down) {
    const T none{};
    for (int factor : {1, 2, 3, 7, 5000})
        for (int len : {1, 2, 3, 16, 17, 47, 48, 2100}) {
            if (factor == 5000 && len > 48) continue;
            const size_t n = size_t(len), step = size_t(factor), shift = n % 2;
            // Small factors get every phase; 5000 gets only 0, 2499 and 4998.
            for (int phase = 0; phase < factor; phase += factor > 7 ? 2499 : 1) {
                Fenced<T> src(n, shift), dst(n * step, shift);
                int count = -1, next = phase;
                ASSERT_EQ(up(src, len, dst, &count, factor, &next), zolOk);
                ASSERT_TRUE(count == len * factor && next == phase);
                // Each sample fills a group of `factor` outputs: itself at the phase, zeros
                // elsewhere.
                for (size_t i = 0; i < n * step; ++i)
                    ASSERT_TRUE(sameBits(dst.get(i), i % step == size_t(phase) ? src.get(i / step) : none))
                        << len << "*" << factor << "+" << phase << " at " << i;

                // All samples at once, and the same cut in two.
                const size_t kept = n > size_t(phase) ? (n - size_t(phase) + step - 1) / step : 0;
                // `kept` rounds up and is zero if the phase lies behind the block. 17 samples by 7
                // from phase 3 keep samples 3 and 10, so 2.
                Fenced<T> some(kept, shift);
                ASSERT_EQ(down(src, len, some, &count, factor, &next), zolOk);
                // The next sample to keep, counted from the end of this block: 3 + 2 * 7 - 17 = 0.
                // If nothing is kept, the phase just shrinks by the length.
                ASSERT_TRUE(size_t(count) == kept && next == phase + count * factor - len);
                for (size_t i = 0; i < kept; ++i)
                    ASSERT_TRUE(sameBits(some.get(i), src.get(size_t(phase) + i * step)))
                        << len << "/" << factor << "+" << phase << " at " << i;
                // A single sample cannot be cut: the second part would have length 0, which is
                // refused.
                if (len == 1) continue;
                Fenced<T> pieces(kept, shift);
                int cut = len / 3 + 1, first = 0, rest = 0, where = phase;
                ASSERT_EQ(down(src, cut, pieces, &first, factor, &where), zolOk);
                // `where` carries the phase over from the first part. With 16 samples by 7 from
                // phase 6, the first six keep none and leave 0, and the other ten keep two.
                ASSERT_EQ(down(src + cut, len - cut, pieces + first, &rest, factor, &where), zolOk);
                ASSERT_TRUE(first + rest == count && where == next && pieces == some);
            }
        }
}

TEST(SampleRate, ZerosComeBetweenSamplesAndGo) {
    sweep(zolsSampleUp_16s, zolsSampleDown_16s);
    sweep(zolsSampleUp_16sc, zolsSampleDown_16sc);
    sweep(zolsSampleUp_32f, zolsSampleDown_32f);
    sweep(zolsSampleUp_32fc, zolsSampleDown_32fc);
    sweep(zolsSampleUp_64f, zolsSampleDown_64f);
    sweep(zolsSampleUp_64fc, zolsSampleDown_64fc);
}

TEST(SampleRate, RefusedCallsWriteNothing) {
    float src[4] = {1, 2, 3, 4}, dst[4] = {};
    for (auto f : {zolsSampleUp_32f, zolsSampleDown_32f}) {
        int count = -1;
        // The phase is a copy, so each call starts with the one given.
        auto call = [&](int len, int factor, int phase) { return f(src, len, dst, &count, factor, &phase); };
        // Each call here has the earlier faults removed, which fixes the order of the checks:
        // pointer, length, factor, phase.
        EXPECT_EQ(f(src, 0, dst, &count, 0, nullptr), zolErrNullPointer);
        EXPECT_EQ(call(0, 0, 0), zolErrBadLength);
        EXPECT_EQ(call(4, 0, 0), zolErrBadSampleFactor);
        EXPECT_EQ(call(4, 3, 3), zolErrBadSamplePhase);
        EXPECT_EQ(call(4, 3, -1), zolErrBadSamplePhase);
        if (f == zolsSampleUp_32f) {
            // 4 * 2^29 is 2^31 outputs, too many for an int. Downsampling never gives more than it
            // takes, so only upsampling can refuse this.
            EXPECT_EQ(call(4, 1 << 29, 0), zolErrSizeOverflow);
        }
        EXPECT_TRUE(count == -1 && dst[0] == 0);
    }
}

}  // namespace
