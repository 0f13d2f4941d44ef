// Needs libvolk2-dev:
#include <volk/volk.h>
#include <volk/volk_32f_x2_add_32f.h>

#include "bench.h"

namespace {

template <class T> void loop(const T* a, const T* b, T* d, size_t n) {
#pragma GCC ivdep
    for (size_t i = 0; i < n; ++i) d[i] = a[i] + b[i];
}

BENCH(zolsAdd_32f, perVector<float>()) {
    auto a = data<float>(n), b = data<float>(n), d = data<float>(n);
    ours([=](auto* add) { return [=] { add(a, b, d, int(n)); }; });
    rival("loop", [=] { loop(a, b, d, n); });
    rival("VOLK", [=] { volk_32f_x2_add_32f_u_sse(d, a, b, unsigned(n)); });
}

BENCH(zolsAdd_32f_I, perVector<float>()) {
    // d starts at zero and isn't reset between calls: ours and the rivals' keep adding a to the
    // same array.
    auto a = data<float>(n), d = data<float>(n, 0, 0);
    ours([=](auto* add) { return [=] { add(a, d, int(n)); }; });
    rival("loop", [=] { loop(a, d, d, n); });
    rival("VOLK", [=] { volk_32f_x2_add_32f_u_sse(d, a, d, unsigned(n)); });
}

BENCH(zolsAdd_64f, perVector<double>()) {
    auto a = data<double>(n), b = data<double>(n), d = data<double>(n);
    ours([=](auto* add) { return [=] { add(a, b, d, int(n)); }; });
    rival("loop", [=] { loop(a, b, d, n); });
}

BENCH(zolsAddC_32f, perVector<float>()) {
    auto a = data<float>(n), d = data<float>(n);
    ours([=](auto* add) { return [=] { add(a, 0.5f, d, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = a[i] + 0.5f; });
}

}  // namespace
