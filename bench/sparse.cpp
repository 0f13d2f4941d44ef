/*
 * Measures filters whose few taps lie far apart, without and with feedback, against loops that
 * evaluate the sums directly. Each case asks for the size of the filter's state, gets memory for
 * it, and has init set the state pointer before ours can use it. Arrays that are read at negative
 * indices are allocated longer, and their pointers moved past the extra samples.
 */
#include "bench.h"

namespace {

// m taps up to 3000 samples apart.
std::vector<int> delays(size_t m) {
    std::vector<int> all;
    // Multiplies before dividing, so the delays spread evenly: 4 taps give 0, 750, 1500 and 2250.
    // The largest stays below 3000 for any m.
    for (size_t i = 0; i < m; ++i) all.push_back(int(i * 3000 / m));
    return all;
}

// The sums as written, on samples whose past stands before them.
template <class T> void direct(const T* taps, const std::vector<int>& delay, const T* x, T* y, size_t n) {
    for (size_t i = 0; i < n; ++i) {
        Part<T> re = 0, im = 0;
        // Tests before it decrements, so the unsigned j ends correctly after 0. The longest delay
        // is added first.
        for (size_t j = delay.size(); j-- > 0;) {
            // The signed index may be negative: at i = 0 a delay of 2250 reads x[-2250]. The
            // caller must provide that many samples before x.
            const T s = x[ptrdiff_t(i) - delay[j]], h = taps[j];
            if constexpr (isComplex<T>) re += h.re * s.re - h.im * s.im, im += h.re * s.im + h.im * s.re;
            else re += h * s;
        }
        if constexpr (isComplex<T>) y[i] = {re, im};
        else y[i] = re;
    }
}

}  // namespace

// x is moved 3000 samples into its array, which covers the longest delay: 2953 with 64 taps. The
// state lies in memory, so that must last as long as the filter is called. The loop's closure
// holds its own copy of the vector of delays.
#define BENCH_SPARSE(run, getSize, init, State, T)                                                    \
    BENCH(run, {{64, 4}, {8192, 4}, {8192, 16}, {8192, 64}}) {                                        \
        const auto delay = delays(m);                                                                 \
        int bytes;                                                                                    \
        FUNCTION(getSize)(int(m), 3000, &bytes);                                                      \
        auto memory = object(bytes);                                                                  \
        auto taps = data<T>(m), x = data<T>(n + 3000) + 3000, y = data<T>(n);                         \
        State* state;                                                                                 \
        FUNCTION(init)(&state, taps, delay.data(), int(m), nullptr, memory);                          \
        ours([=](auto* filter) { return [=] { filter(x, y, int(n), state); }; });                     \
        rival("loop", [=] { direct(taps, delay, x, y, n); });                                         \
    }
BENCH_SPARSE(zolsFIRSparse_32f, zolsFIRSparseGetStateSize_32f, zolsFIRSparseInit_32f, FIRSparseState_32f, float)
BENCH_SPARSE(zolsFIRSparse_32fc, zolsFIRSparseGetStateSize_32fc, zolsFIRSparseInit_32fc, FIRSparseState_32fc, Cplx32f)

// One tap forward, three back, the shortest m samples long.
BENCH(zolsIIRSparse_32f, {{8192, 1}, {8192, 2}, {8192, 4}, {8192, 16}, {8192, 1000}}) {
    // delay lists the forward tap first, with no delay, then the three of the feedback, in the
    // same order as taps.
    const int back[] = {int(m), int(m) + 1, 2000}, delay[] = {0, back[0], back[1], back[2]};
    // Three feedback taps of at most 0.3 add up to 0.9 at most. Being below 1, they keep the
    // recursion from growing without bound.
    auto taps = data<float>(4, -0.3, 0.3);
    int bytes;
    FUNCTION(zolsIIRSparseGetStateSize_32f)(1, 3, 0, 2000, &bytes);
    auto memory = object(bytes);
    IIRSparseState_32f* state;
    FUNCTION(zolsIIRSparseInit_32f)(&state, taps, delay, 1, 3, nullptr, memory);
    // The loop reads y[i - 2000] from i = 0 on, so 2000 samples stand before y.
    auto x = data<float>(n), y = data<float>(n + 2000) + 2000;
    ours([=](auto* filter) { return [=] { filter(x, y, int(n), state); }; });
    rival("loop", [=, a = back[0], b = back[1], c = back[2]] {
        // i is signed for the sake of those negative indices. The terms are added from the longest
        // delay to the shortest, so the newest output enters last: with m = 1 only one product and
        // one addition have to wait for it.
        for (ptrdiff_t i = 0; i < ptrdiff_t(n); ++i)
            y[i] = taps[0] * x[i] + taps[3] * y[i - c] + taps[2] * y[i - b] + taps[1] * y[i - a];
    });
}
