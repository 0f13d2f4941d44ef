// The sliding product and the FFT filter, against sums in long double.
#include "filter/fft_filter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "filter/slide_over.h"
#include "support/exact.h"
#include "support/fenced.h"

// Compares slideOver, slide and FftFilter with sums written out term by term, mostly in long
// double within a rounding bound. Samples outside the signal count as zero, unless a history
// stands before it. For the FFT filter the taps are padded with zeros, turned back and transformed
// once, and the filter then takes that spectrum block by block. The overload here carries the
// conjugation of such taps into the reference sums.
template <class C> Exact exact(Conjugated<C> x) { return {x.re, -x.im}; }

namespace {

template <class Tap, class T> void finiteSignals() {
    for (int count : {1, 2, 7, 8, 9, 21})
        for (int length : {1, 3, 8, 13, 60, 90}) {
            SCOPED_TRACE(testing::Message() << count << " taps, " << length << " samples");
            // The outputs begin 25 places before the signal and end 25 behind it, more than the 21
            // taps reach. With step 1 the first one covers -25 to -5, meets no sample and has to
            // be zero.
            const int from = -25, n = length + 50;
            Fenced<Tap> taps(size_t(count), 1);
            Fenced<T> x(size_t(length), 1), y(size_t(n), 3);
            auto check = [&]<ptrdiff_t step>(Every<step>) {
                slideOver<step>(taps.data(), count, x.data(), length, from, y.data(), n);
                for (int i = 0; i < n; ++i) {
                    Exact sum = 0;
                    for (int j = 0; j < count; ++j)
                        if (ptrdiff_t at = from + i + step * j; at >= 0 && at < length)
                            sum += exact(taps.get(size_t(j))) * exact(x.get(size_t(at)));
                    ASSERT_LE(std::abs(exact(y.get(size_t(i))) - sum), roundingOf<T>(size_t(count))) << i;
                    // Computed alone, an output must have the same bits as in the long run,
                    // wherever it stood there.
                    Fenced<T> alone(1);
                    slideOver<step>(taps.data(), count, x.data(), length, from + i, alone.data(), 1);
                    ASSERT_TRUE(sameBits(alone.get(0), y.get(size_t(i)))) << i;
                }
            };
            check(Every<1>()), check(Every<-1>());
            // An ASSERT inside the lambda leaves only the lambda, so the loops have to be stopped
            // here.
            if (testing::Test::HasFatalFailure()) return;
        }
}
TEST(Slide, SumsWhatExistsAndGivesTheSameBitsAnywhere) {
    finiteSignals<float, float>();
    finiteSignals<double, double>();
    finiteSignals<Cplx32f, Cplx32f>();
    finiteSignals<Cplx64f, Cplx64f>();
    finiteSignals<float, Cplx32f>();
    finiteSignals<Conjugated<Cplx32f>, Cplx32f>();
    finiteSignals<Conjugated<Cplx64f>, Cplx64f>();
}

TEST(Slide, TakesSamplesFromAList) {
    const int32_t positions[] = {4, 0, 9, 4};
    // The last output, 49, reads up to 49 + 9 = 58, hence 59 samples. The list is unsorted and
    // names position 4 twice.
    Fenced<float> taps(4), x(59), y(50);
    slide(taps.data(), 4, Listed{positions}, x.data(), y.data(), 50);
    for (size_t i = 0; i < 50; ++i) {
        float sum = 0;
        for (size_t j = 0; j < 4; ++j) sum += taps.get(j) * x.get(i + size_t(positions[j]));
        ASSERT_EQ(y.get(i), sum) << i;
    }
}

// With history and without, all outputs at once.
template <class T> void byFft(int order, int count) {
    SCOPED_TRACE(testing::Message() << count << " taps, order " << order);
    int planBytes, initBytes, workBytes;
    // Only the inverse divides by n, so forward and inverse together have a factor of 1.
    ASSERT_EQ(Fft<T>::getSize(order, scaleInvByN, hintNone, &planBytes, &initBytes, &workBytes), zolOk);
    Fenced<uint8_t> planMemory(planBytes + 0u), scratch(initBytes + 0u), work(workBytes + 0u);
    typename Fft<T>::Plan* plan;
    ASSERT_EQ(Fft<T>::init(&plan, order, scaleInvByN, hintNone, planMemory.data(), scratch.data()), zolOk);

    const ptrdiff_t n = ptrdiff_t(1) << order, length = 300, outputs = length + count - 1;
    Fenced<T> taps{size_t(count)}, past{size_t(count - 1), 1}, x{size_t(length), 1}, y{size_t(outputs), 3};
    std::vector<T> spectrum(size_t(n), T{}), block(size_t(n), T{});
    for (size_t j = 0; j < taps.length(); ++j) spectrum[j] = taps.get(j);
    FftFilter<T>::turnBack(spectrum.data(), count, n);
    ASSERT_EQ(Fft<T>::forward(spectrum.data(), spectrum.data(), plan, work.data()), zolOk);
    for (bool history : {false, true}) {
        // The history is given by its end: index -1 is the newest past sample, past[count - 2].
        // Null means that nothing came before.
        Signal<T> signal{x, length, history ? past.data() + count - 1 : nullptr};
        FftFilter<T> filter{plan, spectrum.data(), n, count};
        ASSERT_EQ(filter.run(signal, 0, y, outputs, block.data(), work.data()), zolOk);
        for (ptrdiff_t i = 0; i < outputs; ++i) {
            Exact sum = 0;
            for (ptrdiff_t j = 0; j < count; ++j) {
                ptrdiff_t at = i - j;
                if (at >= length || (at < 0 && !history)) continue;
                T sample = at < 0 ? past.get(size_t(at + count - 1)) : x.get(size_t(at));
                sum += exact(taps.get(size_t(j))) * exact(sample);
            }
            ASSERT_LE(std::abs(exact(y.get(size_t(i))) - sum), roundingOf<T>(size_t(count))) << i;
        }
    }
}
TEST(FftFilter, IsTheSlidingProduct) {
    // 64 taps in blocks of 2^6 points are the tightest case: 64 - 64 + 1 = 1 output a block is
    // free of wrapping round.
    for (auto [order, count] : {std::pair(3, 2), {5, 9}, {6, 64}, {7, 33}, {9, 200}}) {
        byFft<float>(order, count), byFft<double>(order, count);
        byFft<Cplx32f>(order, count), byFft<Cplx64f>(order, count);
    }
}

}  // namespace
