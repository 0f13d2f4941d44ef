// Needs libliquid-dev: liquid
#include <algorithm>
#include <complex>
#include <memory>

#include <liquid/liquid.h>

#include "bench.h"

namespace {

// Taps of stable sections: b0 b1 b2 a0 a1 a2 each.
template <class T> void fillSections(T* taps, size_t sections) {
    for (size_t k = 0; k < sections; ++k) {
        // a0 is 1 because cascade doesn't divide by it. With a2 = 0.5 a section is stable while a1
        // is between -1.5 and 1.5; four sections have -0.9 to -0.6.
        const T section[] = {T(0.3), T(0.2), T(0.1), 1, T(-0.9 + 0.1 * double(k)), T(0.5)};
        std::copy_n(section, 6, taps + 6 * k);
    }
}

// The loop that one would write for a known number of sections, its state in registers: each sample through all.
template <size_t sections, class T> void cascade(const T* taps, T* state, const T* x, T* y, size_t n) {
    // A local copy of the state can stay in registers, whereas writes through state could overlap
    // y or the taps as far as the compiler knows.
    T d[2 * sections];
    std::copy_n(state, 2 * sections, d);
    for (size_t i = 0; i < n; ++i) {
        T v = x[i];
#pragma GCC unroll 8
        for (size_t k = 0; k < sections; ++k) {
            // t is a pointer, out a value. With the first section an input of 1 gives out = 0.3
            // and leaves 0.47 and -0.05 in d; a following 0 then gives 0.47.
            const T *t = taps + 6 * k, out = t[0] * v + d[2 * k];
            // This must come before the next line, which overwrites the d[2 * k + 1] read here.
            d[2 * k] = (t[1] * v + d[2 * k + 1]) - t[4] * out;
            d[2 * k + 1] = t[2] * v - t[5] * out;
            v = out;
        }
        y[i] = v;
    }
    // Without the copy back, the next call would start again from the old state.
    std::copy_n(d, 2 * sections, state);
}

// Pairs of samples and sections; a single sample shows mostly the cost of a call. The section
// counts must match the instances of cascade chosen below: any count but 1 gets the one for 4,
// which would read past the 12 taps of 2 sections.
std::vector<Size> samplesAndSections() { return {{1, 1}, {1, 4}, {2048, 1}, {2048, 4}}; }

BENCH(zolsIIR_32f, samplesAndSections()) {
    auto taps = data<float>(6 * m), x = data<float>(n), y = data<float>(n), delay = data<float>(2 * m, 0, 0);
    fillSections(taps, m);
    int size;
    FUNCTION(zolsIIRGetStateSize_BiQuad_32f)(int(m), &size);
    IIRState_32f* state;
    FUNCTION(zolsIIRInit_BiQuad_32f)(&state, taps, int(m), nullptr, object(size));
    ours([=](auto* run) { return [=] { run(x, y, int(n), state); }; });
    auto* loop = m == 1 ? cascade<1, float> : cascade<4, float>;
    rival("loop", [=] { loop(taps, delay, x, y, n); });
    std::vector<float> b, a;
    // liquid-dsp takes the b and the a taps in separate arrays, three of each for a section, so 4
    // sections give 12 and 12.
    for (const float* t = taps; t < taps + 6 * m; t += 6) b.insert(b.end(), t, t + 3), a.insert(a.end(), t + 3, t + 6);
    std::shared_ptr<iirfilt_rrrf_s> filter(iirfilt_rrrf_create_sos(b.data(), a.data(), unsigned(m)),
                                           iirfilt_rrrf_destroy);
    rival("liquid-dsp", [=] { iirfilt_rrrf_execute_block(filter.get(), x, unsigned(n), y); });
}

BENCH(zolsIIR_64f, samplesAndSections()) {
    auto taps = data<double>(6 * m), x = data<double>(n), y = data<double>(n), delay = data<double>(2 * m, 0, 0);
    fillSections(taps, m);
    int size;
    FUNCTION(zolsIIRGetStateSize_BiQuad_64f)(int(m), &size);
    IIRState_64f* state;
    FUNCTION(zolsIIRInit_BiQuad_64f)(&state, taps, int(m), nullptr, object(size));
    ours([=](auto* run) { return [=] { run(x, y, int(n), state); }; });
    // Both instances have the same signature, so one pointer can hold either, and the number of
    // sections is fixed before timing starts.
    auto* loop = m == 1 ? cascade<1, double> : cascade<4, double>;
    rival("loop", [=] { loop(taps, delay, x, y, n); });
}

// One filter of order m, its sums in double.
BENCH(zolsIIR64f_32f, {{2048, 2}, {2048, 6}, {2048, 20}}) {
    // First b0 to bm, then a0 to am. The bound keeps the sizes of a1 to am at a sum of 0.9 or
    // less, which makes the filter stable: for m = 2 each is within 0.45. delay has one element
    // more than the order.
    auto taps = data<double>(2 * m + 2, -0.9 / double(m), 0.9 / double(m)), delay = data<double>(m + 1, 0, 0);
    // a0, which the loop takes to be 1.
    taps[m + 1] = 1;
    auto x = data<float>(n), y = data<float>(n);
    int size;
    FUNCTION(zolsIIRGetStateSize64f_32f)(int(m), &size);
    IIRState64f_32f* state;
    FUNCTION(zolsIIRInit64f_32f)(&state, taps, int(m), nullptr, object(size));
    ours([=](auto* run) { return [=] { run(x, y, int(n), state); }; });
    rival("loop", [=, order = m] {
        const double *b = taps, *a = taps + order + 1;
        for (size_t i = 0; i < n; ++i) {
            const double in = x[i], out = b[0] * in + delay[0];
#pragma GCC ivdep
            // Going upwards, delay[k + 1] is read before the next turn replaces it. The last
            // element, delay[order], is never written and stays 0, so the highest tap needs no
            // case of its own.
            for (size_t k = 0; k < order; ++k) delay[k] = delay[k + 1] + b[k + 1] * in - a[k + 1] * out;
            y[i] = float(out);
        }
    });
}

}  // namespace
