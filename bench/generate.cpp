// Needs libliquid-dev: liquid
#include <cmath>
#include <complex>
#include <memory>
#include <numbers>
#include <random>

#include <liquid/liquid.h>

#include "bench.h"

namespace {

// Against the least that a window can cost: a multiplication by a constant.
BENCH(zolsWinHann_32f, {64, 1024, 4096, 100000}) {
    auto x = data<float>(n), d = data<float>(n);
    ours([=](auto* window) { return [=] { window(x, d, int(n)); }; });
    // The function is looked up in the capture, once and outside the timed call.
    rival("zolsMulC_32f", [=, multiply = FUNCTION(zolsMulC_32f)] { multiply(x, 0.7f, d, int(n)); });
}

// n samples; the second number is the hint, 1 for fast and 2 for accurate.
BENCH(zolsTone_32f, {{64, hintFast}, {1024, hintFast}, {1024, hintAccurate}, {100000, hintFast}}) {
    // Equal bounds make the single phase value exactly 0.
    auto d = data<float>(n), phase = data<float>(1, 0, 0);
    // In cycles per sample, as the loop with std::cos shows: a period is about 81 samples.
    const float f = 0.0123f;
    ours([=, hint = AlgHint(m)](auto* tone) { return [=] { tone(d, int(n), 0.5f, f, phase, hint); }; });
    rival("std::cos", [=] {
        // Each angle comes from i itself, so errors don't build up from sample to sample, at the
        // price of a cosine for each.
        for (size_t i = 0; i < n; ++i) d[i] = 0.5f * std::cos(2 * std::numbers::pi_v<float> * f * float(i));
    });
    rival("rotation", [=] {  // each sample turned on from the one before
        // A complex number of length 1, so multiplying by it turns the sample and keeps its size.
        // Doubles keep the rounding errors small, which add up along the n steps.
        const std::complex<double> turn = std::polar(1., 2 * std::numbers::pi * f);
        double re = 0.5, im = 0;
        for (size_t i = 0; i < n; ++i) {
            d[i] = float(re);
            // The old re is still needed for im, so the new one waits in next. For a quarter turn,
            // 0.5 and 0 become 0 and 0.5.
            const double next = re * turn.real() - im * turn.imag();
            im = re * turn.imag() + im * turn.real(), re = next;
        }
    });
}

BENCH(zolsTone_32fc, {{1024, hintFast}}) {
    auto d = data<Cplx32f>(n);
    auto phase = data<float>(1, 0, 0);
    ours([=, hint = AlgHint(m)](auto* tone) { return [=] { tone(d, int(n), 0.5f, 0.0123f, phase, hint); }; });
    // The deleter frees the oscillator once the last copy of the lambda is gone.
    std::shared_ptr<nco_crcf_s> oscillator(nco_crcf_create(LIQUID_NCO), nco_crcf_destroy);
    // liquid-dsp counts in radians per sample, hence the factor of 2 pi.
    nco_crcf_set_frequency(oscillator.get(), 2 * std::numbers::pi_v<float> * 0.0123f);
    rival("liquid-dsp", [=] {
        for (size_t i = 0; i < n; ++i) {
            nco_crcf_cexpf(oscillator.get(), reinterpret_cast<std::complex<float>*>(d + i));
            // The phase stays in the oscillator, so a further run goes on where the last one
            // stopped.
            nco_crcf_step(oscillator.get());
        }
    });
}

BENCH(zolsRandUniform_32f, {1024}) {
    auto d = data<float>(n);
    int size;
    FUNCTION(zolsRandUniformGetSize_32f)(&size);
    auto state = reinterpret_cast<RandUniState_32f*>(object(size));
    FUNCTION(zolsRandUniformInit_32f)(state, -1, 1, 1);
    ours([=](auto* run) { return [=] { run(d, int(n), state); }; });
    // The generator lives in the lambda, which is mutable for that reason: seeding isn't timed,
    // and a further call continues the sequence.
    rival("std::mt19937", [=, generator = std::mt19937(1)]() mutable {
        std::uniform_real_distribution<float> uniform(-1, 1);
        for (size_t i = 0; i < n; ++i) d[i] = uniform(generator);
    });
    // Its state is a single number against the 624 words of std::mt19937, so this shows what a
    // very cheap generator costs.
    rival("std::minstd_rand", [=, generator = std::minstd_rand(1)]() mutable {
        std::uniform_real_distribution<float> uniform(-1, 1);
        for (size_t i = 0; i < n; ++i) d[i] = uniform(generator);
    });
}

BENCH(zolsRandGauss_32f, {1024}) {
    auto d = data<float>(n);
    int size;
    FUNCTION(zolsRandGaussGetSize_32f)(&size);
    auto state = reinterpret_cast<RandGaussState_32f*>(object(size));
    FUNCTION(zolsRandGaussInit_32f)(state, 0, 1, 1);
    ours([=](auto* run) { return [=] { run(d, int(n), state); }; });
    // The distribution is kept beside the generator because it may hold a spare value from one
    // call to the next. By default it has mean 0 and deviation 1.
    rival("std::mt19937", [=, generator = std::mt19937(1), normal = std::normal_distribution<float>()]() mutable {
        for (size_t i = 0; i < n; ++i) d[i] = normal(generator);
    });
}

}  // namespace
