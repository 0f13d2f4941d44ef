// Needs libfftw3-dev: fftw3f
#include <memory>

#include "overlap_save.h"

namespace {

// The sums of a FftwFilter, product by product.
void direct(const float* h, size_t taps, const float* x, float* y, size_t n) {
    // y accumulates one tap after another, so it must start at zero. With taps outside, the inner
    // loop runs over consecutive samples and vectorises. It reads x[0] to x[n + taps - 2].
    std::fill_n(y, n, 0.f);
    for (size_t j = 0; j < taps; ++j)
        for (size_t i = 0; i < n; ++i) y[i] += h[j] * x[i + taps - 1 - j];
}

}  // namespace

// n samples with m taps. x has room for zeros on both sides, which the rivals read.
BENCH(zolsConvolve_32f, {{1000, 8}, {1000, 32}, {1000, 1000}, {100000, 64}, {100000, 1000}, {1000000, 10000}}) {
    const size_t taps = m, outputs = n + taps - 1;
    auto x = data<float>(n + 2 * taps), h = data<float>(taps), y = data<float>(outputs);
    // The layout is taps - 1 zeros, n samples, then taps zeros. With n = 1000 and 8 taps, the
    // samples lie at 7 to 1006 and the loop reads up to x[1013]. Our function gets a pointer to
    // the first real sample instead.
    std::fill_n(x, taps - 1, 0.f), std::fill_n(x + taps - 1 + n, taps, 0.f);
    int size;
    FUNCTION(zolsConvolveGetBufferSize)(int(n), int(taps), dt32f, methodAuto, &size);
    auto buffer = data<uint8_t>(size_t(size));
    ours([=](auto* convolve) {
        return [=] { convolve(x + taps - 1, int(n), h, int(taps), y, methodAuto, buffer); };
    });
    if (taps < 100) rival("loop", [=] { direct(h, taps, x, y, outputs); });
    auto filter = std::make_shared<FftwFilter>(h, taps, outputs);
    rival("FFTW", [=] { filter->run(x, y, outputs); });
}

// m lags of two signals of n samples.
BENCH(zolsCrossCorrNorm_32f, {{1000, 100}, {1000, 1000}, {100000, 20}, {100000, 2000}}) {
    const size_t lags = m;
    auto x = data<float>(n), reversed = data<float>(n), y = data<float>(n + lags), dst = data<float>(lags);
    // Convolving with the reversed signal is correlation: h[j] = x[n - 1 - j] turns the sum in
    // direct() into the sum of x[k] * y[i + k] for lag i. Thus both rivals can be reused.
    std::reverse_copy(x, x + n, reversed);
    std::fill_n(y + n, lags, 0.f);
    int size;
    FUNCTION(zolsCrossCorrNormGetBufferSize)(int(n), int(n), int(lags), 0, dt32f, methodAuto, &size);
    auto buffer = data<uint8_t>(size_t(size + 1));
    ours([=](auto* correlate) {
        return [=] { correlate(x, int(n), y, int(n), dst, int(lags), 0, methodAuto, buffer); };
    });
    if (lags <= 100) rival("loop", [=] { direct(reversed, n, y, dst, lags); });
    auto filter = std::make_shared<FftwFilter>(reversed, n, lags);
    rival("FFTW", [=] { filter->run(y, dst, lags); });
}
