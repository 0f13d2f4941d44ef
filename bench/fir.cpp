// Needs libfftw3-dev: fftw3f
#include <memory>

#include "overlap_save.h"

namespace {

// The alignment of 4 allows a load at any float, such as x + 1, where the usual 16 would let the
// compiler use instructions that fault. may_alias permits the access through a cast float pointer.
typedef float Four __attribute__((vector_size(16), aligned(4), may_alias));

// y[i] = sum of h[j] x[i + taps - 1 - j], with eight registers of sums.
void loop(const float* h, size_t taps, const float* x, float* y, size_t n) {
    size_t i = 0;
    // 32 outputs a turn, eight registers of four. With n = 70 this covers 64 outputs and the loop
    // below the last 6.
    for (; i + 32 <= n; i += 32) {
        Four sum[8] = {};
        for (size_t j = 0; j < taps; ++j) {
            // The sample that tap j needs for output i; the later lanes and registers take the
            // following outputs. With 16 taps and i = 0 it runs from x + 15 down to x, so x must
            // hold n + taps - 1 samples.
            const float* from = x + i + taps - 1 - j;
            // Adding a scalar to a vector spreads it over all four lanes.
            const Four tap = Four{} + h[j];
#pragma GCC unroll 8
            for (size_t k = 0; k < 8; ++k) sum[k] += tap * *reinterpret_cast<const Four*>(from + 4 * k);
        }
        for (size_t k = 0; k < 8; ++k) *reinterpret_cast<Four*>(y + i + 4 * k) = sum[k];
    }
    for (; i < n; ++i) {
        y[i] = 0;
        for (size_t j = 0; j < taps; ++j) y[i] += h[j] * x[i + taps - 1 - j];
    }
}

// The product of `taps` taps, a multiple of 4, and samples.
float dot(const float* h, size_t taps, const float* x) {
    // Whole registers are read, hence the multiple of 4: 6 taps would read 8.
    Four sum = {};
    for (size_t j = 0; j < taps; j += 4)
        sum += *reinterpret_cast<const Four*>(h + j) * *reinterpret_cast<const Four*>(x + j);
    return (sum[0] + sum[1]) + (sum[2] + sum[3]);
}

}  // namespace

// n samples, m taps. The rivals have the past in front of the samples.
BENCH(zolsFIRSR_32f, {{64, 16}, {8192, 16}, {8192, 64}, {8192, 512}}) {
    const size_t taps = m;
    // The extra room in x is for the past: the first taps - 1 values come before sample 0.
    auto h = data<float>(taps), x = data<float>(n + taps), y = data<float>(n), past = data<float>(taps);
    int planSize, bufferSize;
    FUNCTION(zolsFIRSRGetSize)(int(taps), dt32f, &planSize, &bufferSize);
    auto memory = object(planSize), buffer = data<uint8_t>(size_t(bufferSize));
    FUNCTION(zolsFIRSRInit_32f)(h, int(taps), methodAuto, memory);
    auto plan = reinterpret_cast<FIRSRPlan_32f*>(memory);
    // The library gets the samples from x + taps - 1 and their past in an array of its own, while
    // the rivals start at x and find the past there.
    ours([=](auto* run) { return [=] { run(x + taps - 1, y, int(n), plan, past, past, buffer); }; });
    rival("loop", [=] { loop(h, taps, x, y, n); });
    auto filter = std::make_shared<FftwFilter>(h, taps, n);
    rival("FFTW", [=] { filter->run(x, y, n); });
}

BENCH(zolsFIRSR_16s, {{8192, 16}, {8192, 64}}) {
    const size_t taps = m;
    auto h = data<float>(taps), floats = data<float>(n + taps), sums = data<float>(n);
    auto x = data<int16_t>(n, -30000, 30000), y = data<int16_t>(n), past = data<int16_t>(taps);
    int planSize, bufferSize;
    FUNCTION(zolsFIRSRGetSize)(int(taps), dt32f, &planSize, &bufferSize);
    auto memory = object(planSize), buffer = data<uint8_t>(size_t(bufferSize));
    FUNCTION(zolsFIRSRInit_32f)(h, int(taps), methodAuto, memory);
    auto plan = reinterpret_cast<FIRSRPlan_32f*>(memory);
    ours([=](auto* run) { return [=] { run(x, y, int(n), plan, past, past, buffer); }; });
    rival("loop", [=] {
        // Widens the samples behind the taps - 1 floats that serve as the past. The conversion is
        // part of the measured work, as is the one back.
        for (size_t i = 0; i < n; ++i) floats[taps - 1 + i] = x[i];
        loop(h, taps, floats, sums, n);
        // Clamping comes first because converting a float beyond the range of int16_t is
        // undefined: 40000 becomes 32767.
        for (size_t i = 0; i < n; ++i) y[i] = int16_t(std::clamp(sums[i], -32768.f, 32767.f));
    });
}

// n samples with 32 taps an output, between rates: 160147 stands for 160:147.
BENCH(zolsFIRMR_32f, {{8192, 1004}, {8192, 4001}, {8192, 3002}, {8192, 160147}}) {
    // 160147 gives up = 160 and down = 147, so 8192 samples make 55 whole blocks of 147 inputs and
    // 160 outputs; the 107 samples left over aren't used.
    const size_t up = m / 1000, down = m % 1000, row = 32, iterations = n / down;
    auto h = data<float>(row * up), x = data<float>(n + row), y = data<float>(iterations * up), past = data<float>(row);
    int planSize, bufferSize;
    FUNCTION(zolsFIRMRGetSize)(int(row * up), int(up), int(down), dt32f, &planSize, &bufferSize);
    auto memory = object(planSize), buffer = data<uint8_t>(size_t(bufferSize));
    FUNCTION(zolsFIRMRInit_32f)(h, int(row * up), int(up), 0, int(down), 0, memory);
    auto plan = reinterpret_cast<FIRMRPlan_32f*>(memory);
    ours([=](auto* run) { return [=] { run(x, y, int(iterations), plan, past, past, buffer); }; });
    rival("loop", [=] {
        // Output p lies p * down / up inputs into its block, and the remainder selects the row of
        // taps. For 3:2 the outputs 0, 1, 2 use rows 0, 2, 1 at inputs 0, 0, 1. The furthest read
        // stays below n + row, the size of x.
        for (size_t i = 0; i < iterations; ++i)
            for (size_t p = 0; p < up; ++p)
                y[i * up + p] = dot(h + p * down % up * row, row, x + i * down + p * down / up);
    });
}
