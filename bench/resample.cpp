// Needs libsoxr-dev: soxr
// Needs libspeexdsp-dev: speexdsp
#include <soxr.h>
#include <speex/speex_resampler.h>

#include "bench.h"

namespace {

// A second of sound; the second number is the output rate. The rivals' filters are as long as ours, or work by FFT.
#define RATES {{44100, 48000}, {48000, 44100}}

// Makes the resampler once and returns a closure that only processes, so the set-up is not
// repeated with each call. The null pointers leave soxr's quality and runtime settings at their
// defaults. The closure keeps x and y as bare pointers, which must outlive it.
Call soxr(size_t in, size_t out, const void* x, void* y, soxr_datatype_t type) {
    const soxr_io_spec_t io = soxr_io_spec(type, type);
    auto state = soxr_create(double(in), double(out), 1, nullptr, &io, nullptr, nullptr);
    return [=] {
        size_t read, written;
        // Offers room for 100 samples more than the nominal output, so y must be at least out +
        // 100 long. The counts are required by the call but not used afterwards.
        soxr_process(state, x, in, &read, y, out + 100, &written);
    };
}
// One channel, at quality 4 on speexdsp's scale from 0 to 10. Both closures below get their state
// from here.
SpeexResamplerState* speex(size_t in, size_t out) {
    int error;
    return speex_resampler_init(1, spx_uint32_t(in), spx_uint32_t(out), 4, &error);
}
Call speex(size_t in, size_t out, const float* x, float* y) {
    // The init-capture runs once, when the closure is made, and picks the overload with two
    // arguments. Every later call of the closure works on that same state.
    return [=, state = speex(in, out)] {
        // speexdsp overwrites both counts with what it consumed and produced, so they have to be
        // set anew in each call.
        spx_uint32_t read = spx_uint32_t(in), written = spx_uint32_t(out + 100);
        speex_resampler_process_float(state, 0, x, &read, y, &written);
    };
}
Call speex(size_t in, size_t out, const int16_t* x, int16_t* y) {
    return [=, state = speex(in, out)] {
        // As with floats, the counts go in as limits and come back as results. The integer call
        // takes the same kind of state, so only the sample type differs.
        spx_uint32_t read = spx_uint32_t(in), written = spx_uint32_t(out + 100);
        speex_resampler_process_int(state, 0, x, &read, y, &written);
    };
}

// margin is the number of spare samples on either side of the input, where a filter of window
// samples can reach past the ends, and it also lengthens the output. It must not fall below the
// 100 that the rivals add to their output room. nStep serves BENCH_ANY, whose plan is made without
// the rates, so there the ratio m / n goes into each call instead.
constexpr int window = 64, nStep = 256, margin = 100;

// n is the input rate and m the output rate, so one call handles a second of sound. The order
// matters: getSize tells the bytes, object provides them, and init fills in the plan with the same
// rates and window. For 44100 to 48000, x holds 44300 samples and ours starts at the 100th, while
// y has room for 48100. time is set to 0 in each call, so no call continues the one before. The
// trailing arguments go to getSize alone, and __VA_OPT__ drops the comma when there are none.
#define BENCH_FIXED(run, getSize, init, Plan, T, soxrType, ...)                                                        \
    BENCH(run, RATES) {                                                                                                \
        int bytes, taps, rows;                                                                                         \
        FUNCTION(getSize)(int(n), int(m), window, &bytes, &taps, &rows __VA_OPT__(,) __VA_ARGS__);                     \
        auto plan = reinterpret_cast<Plan*>(object(bytes));                                                            \
        FUNCTION(init)(int(n), int(m), window, 0.95f, 9, plan, hintNone);                                              \
        auto x = data<T>(n + 2 * margin, -30000, 30000), y = data<T>(m + margin);                                      \
        ours([=](auto* f) {                                                                                            \
            return [=] { double time = 0; int count; f(x + margin, int(n), y, 1, &time, &count, plan); };              \
        });                                                                                                            \
        rival("soxr", soxr(n, m, x, y, soxrType));                                                                     \
        rival("speexdsp", speex(n, m, x, y));                                                                          \
    }
// The float version passes no extra argument. The 16-bit one below hands hintNone to its getSize.
BENCH_FIXED(zolsResamplePolyphaseFixed_32f, zolsResamplePolyphaseFixedGetSize_32f, zolsResamplePolyphaseFixedInit_32f,
            ResamplePolyphaseFixedPlan_32f, float, SOXR_FLOAT32_I)
BENCH_FIXED(zolsResamplePolyphaseFixed_16s, zolsResamplePolyphaseFixedGetSize_16s, zolsResamplePolyphaseFixedInit_16s,
            ResamplePolyphaseFixedPlan_16s, int16_t, SOXR_INT16_I, hintNone)

// A second of sound, between the last two such rates without any output that lies whole samples behind another; blocks
// of 10 ms; a few samples.
#define ANY_RATES                                                                                                      \
    {{44100, 48000}, {48000, 44100}, {48000, 24000}, {48000, 16000}, {44099, 48000}, {48000, 44099}, {441, 480},       \
     {480, 441}, {5, 4}, {10, 8}, {20, 16}}

#define BENCH_ANY(run, getSize, init, Plan, T, soxrType, ...)                                                          \
    BENCH(run, ANY_RATES) {                                                                                            \
        int bytes;                                                                                                     \
        FUNCTION(getSize)(window, nStep, &bytes __VA_OPT__(,) __VA_ARGS__);                                            \
        auto plan = reinterpret_cast<Plan*>(object(bytes));                                                            \
        FUNCTION(init)(window, nStep, 0.95f, 9, plan, hintNone);                                                       \
        auto x = data<T>(n + 2 * margin, -30000, 30000), y = data<T>(m + margin);                                      \
        const double factor = double(m) / double(n);                                                                   \
        ours([=](auto* f) {                                                                                            \
            return [=] { double time = 0; int count; f(x + margin, int(n), y, factor, 1, &time, &count, plan); };      \
        });                                                                                                            \
        rival("soxr", soxr(n, m, x, y, soxrType));                                                                     \
        rival("speexdsp", speex(n, m, x, y));                                                                          \
    }
BENCH_ANY(zolsResamplePolyphase_32f, zolsResamplePolyphaseGetSize_32f, zolsResamplePolyphaseInit_32f,
          ResamplePolyphasePlan_32f, float, SOXR_FLOAT32_I)
BENCH_ANY(zolsResamplePolyphase_16s, zolsResamplePolyphaseGetSize_16s, zolsResamplePolyphaseInit_16s,
          ResamplePolyphasePlan_16s, int16_t, SOXR_INT16_I, hintNone)

BENCH(zolsSampleUp_32f, {{4096, 2}, {4096, 3}}) {
    // Each input sample becomes m output samples: 4096 with a factor of 3 need 12288.
    auto x = data<float>(n), y = data<float>(n * m);
    ours([=, this](auto* up) {
        return [=, m = m] {
            // phase is passed by address, so it is set afresh for each call. A phase of 1
            // corresponds to the loop's j == 1.
            int count, phase = 1;
            up(x, int(n), y, &count, int(m), &phase);
        };
    });
    rival("loop", [=, m = m] {
        // Puts each sample second in its group of m and zeros elsewhere: with m = 3, the samples
        // p, q become 0 p 0 0 q 0.
        for (size_t i = 0; i < n; ++i)
            for (size_t j = 0; j < m; ++j) y[i * m + j] = j == 1 ? x[i] : 0;
    });
}
BENCH(zolsSampleDown_32f, {{4096, 2}, {4096, 3}}) {
    // y is as long as x, which is more than enough: keeping every third of 4096 samples leaves
    // 1366.
    auto x = data<float>(n), y = data<float>(n);
    ours([=, this](auto* down) {
        return [=, m = m] {
            int count, phase = 0;
            down(x, int(n), y, &count, int(m), &phase);
        };
    });
    // Takes the first sample of each group of m. Testing i * m against n also includes a last,
    // incomplete group: for m = 3 the last one read is x[4095].
    rival("loop", [=, m = m] { for (size_t i = 0; i * m < n; ++i) y[i] = x[i * m]; });
}

}  // namespace
