// Filters by FFTW, as rivals of convolution and of FIR filters.
#pragma once

#include <algorithm>
#include <bit>
#include <vector>

#include "fftw.h"

// y[i] = sum of h[j] x[i + taps - 1 - j]: blocks of FFTW's transforms, plan and taps prepared.
class FftwFilter {
public:
    // The transform is a power of two, about four times the taps unless few outputs are wanted.
    // 100 taps and 1000 outputs give bit_ceil(min(400, 1100)) = 512, thus 413 outputs a block.
    FftwFilter(const float* h, size_t taps, size_t outputs)
        : taps(taps), size(std::bit_ceil(std::min(4 * taps, taps + outputs))), block(size), spectrum(size / 2 + 1) {
        auto bins = reinterpret_cast<fftwf_complex*>(spectrum.data());
        forward = fftwPlan(size, block.data(), parts(spectrum.data()));
        inverse = fftwf_plan_dft_c2r_1d(int(size), bins, block.data(), effort(size));
        // Planning may overwrite the arrays it is given, so the taps go in only after both plans
        // are made.
        std::fill(block.begin(), block.end(), 0.f);
        // FFTW's inverse does not divide by the size. Scaling the taps once settles that for every
        // later block.
        for (size_t j = 0; j < taps; ++j) block[j] = h[j] / float(size);
        ::run(forward);
        // The forward plan writes to spectrum, which run needs again, so the taps' transform moves
        // to its own array.
        response = spectrum;
    }
    void run(const float* x, float* y, size_t n) {
        // A block yields only the outputs whose taps all meet real samples, so neighbouring blocks
        // overlap by taps - 1 inputs.
        const size_t step = size - taps + 1;
        for (size_t i = 0; i < n; i += step) {
            // x must hold n + taps - 1 samples. The last block may find fewer than size left and
            // is filled up with zeros.
            const size_t have = std::min(size, n + taps - 1 - i);
            std::copy_n(x + i, have, block.begin());
            std::fill(block.begin() + ptrdiff_t(have), block.end(), 0.f);
            ::run(forward);
            for (size_t k = 0; k <= size / 2; ++k) {
                Cplx32f a = spectrum[k], b = response[k];
                spectrum[k] = {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
            }
            ::run(inverse);
            // Multiplying spectra convolves in a circle: the first taps - 1 results mix in the
            // block's end and are skipped.
            std::copy_n(block.begin() + ptrdiff_t(taps - 1), std::min(step, n - i), y + i);
        }
    }

private:
    // Declared before the vectors, since their initialisers read size.
    size_t taps, size;
    // The plans keep the addresses of block and spectrum, so neither may be resized after
    // construction.
    std::vector<float> block;
    std::vector<Cplx32f> spectrum, response;
    fftwf_plan forward, inverse;
};
