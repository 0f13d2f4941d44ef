/*
 * Times two-channel wavelet filtering, forward and inverse, for float data and for 16-bit integers
 * on the signal's side. Each benchmark allocates its data, asks for the size of a state,
 * initialises that state with the same taps for both channels and then times runs on it. The float
 * versions also race plain loops, which keep no state and therefore read the history from memory
 * in front of their inputs.
 */
#include <algorithm>

#include "bench.h"

namespace {

// Outputs of a channel, and its taps.
std::vector<Size> lengthsAndTaps() {
    return {{1, 8}, {16, 8}, {1024, 2}, {1024, 4}, {1024, 8}, {1024, 20}, {1 << 20, 8}};
}

// The loops that one would write, with the signal's history in front of x: tap by tap over blocks of outputs, which the
// compiler vectorises.
constexpr size_t block = 256;
void analyse(const float* taps, size_t count, const float* x, float* y, size_t n) {
    for (size_t from = 0; from < n; from += block) {
        const size_t part = std::min(block, n - from);
        std::fill_n(y + from, part, 0.f);
        for (size_t k = count; k-- > 0;) {
            // For from = 256, k = 3 and m = 1 this reads x[511], which is 2 * 257 - 3.
            const float tap = taps[k], *at = x + 2 * from - k;
            float* to = y + from;
#pragma GCC ivdep
            for (size_t m = 0; m < part; ++m) to[m] += tap * at[2 * m];
        }
    }
}
// Each channel is spread to every second place and filtered: even taps make the even outputs, odd
// taps the odd ones, and both channels add up. Up to (count - 1) / 2 values before low and high
// are read.
void synthesise(const float* taps, size_t count, const float* low, const float* high, float* y, size_t n) {
    for (size_t from = 0; from < n; from += block) {
        const size_t part = std::min(block, n - from);
        float sums[2][block] = {};
        for (const float* x : {low, high})
            for (size_t k = count; k-- > 0;) {
                // Tap 5 takes the input two places back and adds to the odd outputs.
                const float tap = taps[k], *at = x + from - k / 2;
                float* to = sums[k % 2];
#pragma GCC ivdep
                for (size_t m = 0; m < part; ++m) to[m] += tap * at[m];
            }
        for (size_t m = 0; m < part; ++m) y[2 * (from + m)] = sums[0][m], y[2 * (from + m) + 1] = sums[1][m];
    }
}

BENCH(zolsWTFwd_32f, lengthsAndTaps()) {
    // The m extra samples in front of x are the history that analyse reads.
    auto taps = data<float>(m), x = data<float>(m + 2 * n) + m, low = data<float>(n), high = data<float>(n);
    int size, count = int(m);
    FUNCTION(zolsWTFwdGetSize)(dt32f, count, 0, count, 0, &size);
    auto* state = reinterpret_cast<WTFwdState_32f*>(object(size));
    FUNCTION(zolsWTFwdInit_32f)(state, taps, count, 0, taps, count, 0);
    ours([=](auto* run) { return [=] { run(x, low, high, int(n), state); }; });
    // Inside the closure, count is m itself, not the int made for the library calls.
    rival("loop", [=, count = m] { analyse(taps, count, x, low, n), analyse(taps, count, x, high, n); });
}

BENCH(zolsWTInv_32f, lengthsAndTaps()) {
    // Here both channels need history in front, and the output is twice as long as either.
    auto taps = data<float>(m), low = data<float>(m + n) + m, high = data<float>(m + n) + m, y = data<float>(2 * n);
    int size, count = int(m);
    FUNCTION(zolsWTInvGetSize)(dt32f, count, 0, count, 0, &size);
    auto* state = reinterpret_cast<WTInvState_32f*>(object(size));
    FUNCTION(zolsWTInvInit_32f)(state, taps, count, 0, taps, count, 0);
    ours([=](auto* run) { return [=] { run(low, high, int(n), y, state); }; });
    rival("loop", [=, count = m] { synthesise(taps, count, low, high, y, n); });
}

BENCH(zolsWTFwd_16s32f, lengthsAndTaps()) {
    auto taps = data<float>(m), low = data<float>(n), high = data<float>(n);
    // No loop competes here, so x needs no history before it.
    auto x = data<int16_t>(2 * n, -30000, 30000);
    int size, count = int(m);
    FUNCTION(zolsWTFwdGetSize)(dt16s, count, 0, count, 0, &size);
    auto* state = reinterpret_cast<WTFwdState_16s32f*>(object(size));
    FUNCTION(zolsWTFwdInit_16s32f)(state, taps, count, 0, taps, count, 0);
    ours([=](auto* run) { return [=] { run(x, low, high, int(n), state); }; });
}

// The sizes are asked for with dt16s, the type of the output, though the channels are float.
BENCH(zolsWTInv_32f16s, lengthsAndTaps()) {
    auto taps = data<float>(m), low = data<float>(n, -9000, 9000), high = data<float>(n, -9000, 9000);
    auto y = data<int16_t>(2 * n);
    int size, count = int(m);
    FUNCTION(zolsWTInvGetSize)(dt16s, count, 0, count, 0, &size);
    auto* state = reinterpret_cast<WTInvState_32f16s*>(object(size));
    FUNCTION(zolsWTInvInit_32f16s)(state, taps, count, 0, taps, count, 0);
    ours([=](auto* run) { return [=] { run(low, high, int(n), y, state); }; });
}

}  // namespace
