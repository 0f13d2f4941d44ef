/*
 * Measures element-wise multiplication of real and complex arrays against a plain loop and, in two
 * cases, VOLK. Each BENCH first makes its arrays of n elements, then passes closures over them to
 * ours and rival, so the contenders of one case work on the same memory. The generic lambda given
 * to ours receives the function to measure and binds the arguments to it.
 */
#include <volk/volk.h>
#include <volk/volk_32f_x2_multiply_32f.h>
#include <volk/volk_32fc_x2_multiply_32fc.h>

#include "bench.h"

namespace {

// The branch not taken must be discarded at compile time, as a float has no re or im. Complex
// example: (1 + 2i)(3 + 4i) gives 3 - 8 = -5 and 4 + 6 = 10.
template <class T> T times(T a, T b) {
    if constexpr (isComplex<T>) return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
    else return a * b;
}

// ivdep promises GCC that no pass depends on an earlier one, so d must not overlap a or b with a
// shift.
template <class T> void loop(const T* a, const T* b, T* d, size_t n) {
#pragma GCC ivdep
    for (size_t i = 0; i < n; ++i) d[i] = times(a[i], b[i]);
}

BENCH(zolsMul_32f, perVector<float>()) {
    auto a = data<float>(n), b = data<float>(n), d = data<float>(n);
    ours([=](auto* multiply) { return [=] { multiply(a, b, d, int(n)); }; });
    rival("loop", [=] { loop(a, b, d, n); });
    rival("VOLK", [=] { volk_32f_x2_multiply_32f_u_sse(d, a, b, unsigned(n)); });
}

BENCH(zolsMul_32fc, perVector<Cplx32f>()) {
    auto a = data<Cplx32f>(n), b = data<Cplx32f>(n), d = data<Cplx32f>(n);
    ours([=](auto* multiply) { return [=] { multiply(a, b, d, int(n)); }; });
    rival("loop", [=] { loop(a, b, d, n); });
    rival("VOLK", [=] {
        // The casts rely on Cplx32f having the layout of VOLK's complex float: re, then im.
        volk_32fc_x2_multiply_32fc_u_sse3(reinterpret_cast<lv_32fc_t*>(d), reinterpret_cast<lv_32fc_t*>(a),
                                          reinterpret_cast<lv_32fc_t*>(b), unsigned(n));
    });
}

BENCH(zolsMul_64fc, perVector<Cplx64f>()) {
    auto a = data<Cplx64f>(n), b = data<Cplx64f>(n), d = data<Cplx64f>(n);
    ours([=](auto* multiply) { return [=] { multiply(a, b, d, int(n)); }; });
    rival("loop", [=] { loop(a, b, d, n); });
}

BENCH(zolsMul_32f32fc, perVector<Cplx32f>()) {
    auto a = data<float>(n);
    auto b = data<Cplx32f>(n), d = data<Cplx32f>(n);
    ours([=](auto* multiply) { return [=] { multiply(a, b, d, int(n)); }; });
    rival("loop", [=] {
#pragma GCC ivdep
        for (size_t i = 0; i < n; ++i) d[i] = {a[i] * b[i].re, a[i] * b[i].im};
    });
}

BENCH(zolsMulC_32fc_I, perVector<Cplx32f>()) {
    auto d = data<Cplx32f>(n);
    // The factor has magnitude 1, as 0.36 + 0.64 = 1. Repeated calls on the same d therefore only
    // turn the values, apart from rounding, and they neither overflow nor fade to zero.
    ours([=](auto* multiply) { return [=] { multiply({0.6f, 0.8f}, d, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = times(d[i], {0.6f, 0.8f}); });
}

}  // namespace
