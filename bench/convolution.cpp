// Needs libfftw3-dev: fftw3f
#include <algorithm>
#include <bit>
#include <memory>

#include "fftw.h"

namespace {

// y[i] = sum of h[j] x[i + taps - 1 - j]: blocks of FFTW's transforms, plan and taps prepared.
class Filter {
public:
    Filter(const float* h, size_t taps, size_t outputs)
        : taps(taps), size(std::bit_ceil(std::min(4 * taps, taps + outputs))), block(size), spectrum(size / 2 + 1) {
        auto bins = reinterpret_cast<fftwf_complex*>(spectrum.data());
        forward = fftwPlan(size, block.data(), parts(spectrum.data()));
        inverse = fftwf_plan_dft_c2r_1d(int(size), bins, block.data(), effort(size));
        std::fill(block.begin(), block.end(), 0.f);
        for (size_t j = 0; j < taps; ++j) block[j] = h[j] / float(size);
        ::run(forward);
        response = spectrum;
    }
    void run(const float* x, float* y, size_t n) {
        const size_t step = size - taps + 1;
        for (size_t i = 0; i < n; i += step) {
            const size_t have = std::min(size, n + taps - 1 - i);
            std::copy_n(x + i, have, block.begin());
            std::fill(block.begin() + ptrdiff_t(have), block.end(), 0.f);
            ::run(forward);
            for (size_t k = 0; k <= size / 2; ++k) {
                Cplx32f a = spectrum[k], b = response[k];
                spectrum[k] = {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
            }
            ::run(inverse);
            std::copy_n(block.begin() + ptrdiff_t(taps - 1), std::min(step, n - i), y + i);
        }
    }

private:
    size_t taps, size;
    std::vector<float> block;
    std::vector<Cplx32f> spectrum, response;
    fftwf_plan forward, inverse;
};

// The same sums, product by product.
void direct(const float* h, size_t taps, const float* x, float* y, size_t n) {
    std::fill_n(y, n, 0.f);
    for (size_t j = 0; j < taps; ++j)
        for (size_t i = 0; i < n; ++i) y[i] += h[j] * x[i + taps - 1 - j];
}

}  // namespace

// n samples with m taps. x has room for zeros on both sides, which the rivals read.
BENCH(zolsConvolve_32f, {{1000, 8}, {1000, 32}, {1000, 1000}, {100000, 64}, {100000, 1000}, {1000000, 10000}}) {
    const size_t taps = m, outputs = n + taps - 1;
    auto x = data<float>(n + 2 * taps), h = data<float>(taps), y = data<float>(outputs);
    std::fill_n(x, taps - 1, 0.f), std::fill_n(x + taps - 1 + n, taps, 0.f);
    int size;
    FUNCTION(zolsConvolveGetBufferSize)(int(n), int(taps), dt32f, methodAuto, &size);
    auto buffer = data<uint8_t>(size_t(size));
    ours([=](auto* convolve) {
        return [=] { convolve(x + taps - 1, int(n), h, int(taps), y, methodAuto, buffer); };
    });
    if (taps < 100) rival("loop", [=] { direct(h, taps, x, y, outputs); });
    auto filter = std::make_shared<Filter>(h, taps, outputs);
    rival("FFTW", [=] { filter->run(x, y, outputs); });
}

// m lags of two signals of n samples.
BENCH(zolsCrossCorrNorm_32f, {{1000, 100}, {1000, 1000}, {100000, 20}, {100000, 2000}}) {
    const size_t lags = m;
    auto x = data<float>(n), reversed = data<float>(n), y = data<float>(n + lags), dst = data<float>(lags);
    std::reverse_copy(x, x + n, reversed);
    std::fill_n(y + n, lags, 0.f);
    int size;
    FUNCTION(zolsCrossCorrNormGetBufferSize)(int(n), int(n), int(lags), 0, dt32f, methodAuto, &size);
    auto buffer = data<uint8_t>(size_t(size + 1));
    ours([=](auto* correlate) {
        return [=] { correlate(x, int(n), y, int(n), dst, int(lags), 0, methodAuto, buffer); };
    });
    if (lags <= 100) rival("loop", [=] { direct(reversed, n, y, dst, lags); });
    auto filter = std::make_shared<Filter>(reversed, n, lags);
    rival("FFTW", [=] { filter->run(y, dst, lags); });
}
