// Transforms in two phases give what a whole transform gives, in any order of their calls.
#include "uncalled/two_phase.h"

#include <gtest/gtest.h>

#include <vector>

#include "fft/memory.h"

namespace {

using namespace twoPhases;

// Runs transforms of 8n complex numbers as two phases and compares them with one whole transform.
// The calls of coreMT fill eight blocks of n numbers in spectra, and fact8Last then joins the
// blocks into the output, so the first phase has to be complete before the second starts. The same
// input goes through interleaved and through separate parts, forward and inverse.
template <class T> void compare(size_t n) {
    constexpr size_t V = Vec<T>::lanes;
    std::vector<T> x(16 * n), split(16 * n), turns(4 * n), last(14 * n), spectra(16 * n), y(16 * n), parts(16 * n);
    std::mt19937 random(static_cast<unsigned>(n));
    for (T& v : x) v = std::uniform_real_distribution<T>(-1, 1)(random);
    for (size_t i = 0; i < 8 * n; ++i) split[i] = x[2 * i], split[8 * n + i] = x[2 * i + 1];
    writeCoreTurns<T>(n, {turns.data()}), writeLastTurns<T>(n, {last.data()});
    const Blocks<const T> core{turns.data()};

    // The calls of a phase from the last one to the first.
    auto run = [&](auto from, auto to) {
        // V columns go at once, so V has to divide 8: otherwise the unsigned b would wrap below
        // zero.
        for (size_t b = 8; b > 0;) b -= V, coreMT(from + ptrdiff_t(b), Blocks<T>{spectra.data()} + b * n, n, core);
        // Four calls share the n columns: for n = 16, k is 12, 8, 4, 0. Each column has seven
        // factors, hence the step of 7 * k.
        for (size_t k = n, some = n / 4; k > 0;) {
            k -= some;
            const Blocks<const T> from{spectra.data()}, factors{last.data()};
            fact8Last(from + k, to + ptrdiff_t(k), n, some, factors + 7 * k);
        }
    };
    std::vector<Exact> exact(8 * n), want(8 * n);
    for (bool inverse : {false, true}) {
        // With exchanged parts on both sides a transform is the inverse one.
        for (size_t i = 0; i < 8 * n; ++i) exact[i] = {x[2 * i + inverse], x[2 * i + !inverse]};
        transform(exact.data(), 8 * n, 1, want.data());
        if (inverse) run(Interleaved<const T, true>{x.data()}, Interleaved<T, true>{y.data()});
        else run(Interleaved<const T>{x.data()}, Interleaved<T>{y.data()});
        T *re = split.data(), *im = re + 8 * n, *toRe = parts.data(), *toIm = toRe + 8 * n;
        // Only the pointers trade places, so parts still holds real parts first and compares with
        // y directly.
        if (inverse) std::swap(re, im), std::swap(toRe, toIm);
        run(TwoArrays<const T>{re, im}, TwoArrays<T>{toRe, toIm});
        const double most = 4 * std::numeric_limits<T>::epsilon() * std::log2(8 * n) * std::sqrt(8 * n);
        for (size_t i = 0; i < 8 * n; ++i) {
            ASSERT_NEAR(y[2 * i + inverse], double(want[i].real()), most) << n << " " << i;
            ASSERT_NEAR(y[2 * i + !inverse], double(want[i].imag()), most) << n << " " << i;
            // Both layouts must agree exactly, not just within the tolerance.
            ASSERT_TRUE(y[2 * i] == parts[i] && y[2 * i + 1] == parts[8 * n + i]) << n << " " << i;
        }
    }
}

TEST(FftInTwoPhases, GivesWhatAWholeTransformGives) {
    for (size_t n = 16; n <= 2048; n *= 2) compare<float>(n), compare<double>(n);
}

}  // namespace
