/*
 * Times multiply-accumulate, d += a * b, against plain loops for real, complex and fixed-point
 * vectors. The floating-point rivals add the bare product; the integer ones also shift the sum
 * right, round it and saturate it. Since d is both input and output, its contents carry over from
 * one timed call to the next.
 */
#include <algorithm>
#include <limits>

#include "bench.h"

namespace {

template <class T> void loop(const T* a, const T* b, T* d, size_t n) {
#pragma GCC ivdep
    for (size_t i = 0; i < n; ++i) {
        if constexpr (isComplex<T>)
            d[i] = {d[i].re + a[i].re * b[i].re - a[i].im * b[i].im, d[i].im + a[i].re * b[i].im + a[i].im * b[i].re};
        else
            d[i] += a[i] * b[i];
    }
}

BENCH(zolsAddProduct_32f, perVector<float>()) {
    auto a = data<float>(n), b = data<float>(n), d = data<float>(n);
    ours([=](auto* add) { return [=] { add(a, b, d, int(n)); }; });
    rival("loop", [=] { loop(a, b, d, n); });
}

BENCH(zolsAddProduct_32fc, perVector<Cplx32f>()) {
    auto a = data<Cplx32f>(n), b = data<Cplx32f>(n), d = data<Cplx32f>(n);
    ours([=](auto* add) { return [=] { add(a, b, d, int(n)); }; });
    rival("loop", [=] { loop(a, b, d, n); });
}

BENCH(zolsAddProductC_32f, perVector<float>()) {
    auto a = data<float>(n), d = data<float>(n);
    ours([=](auto* add) { return [=] { add(a, 0.5f, d, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] += a[i] * 0.5f; });
}

// Shifts the sum right by s, rounding halves to even: it adds half a unit less one, plus one more
// if the truncated quotient is odd. With s = 15, 16384 (0.5) becomes 32767 >> 15 = 0, and 49152
// (1.5) becomes 65536 >> 15 = 2.
template <int s, class Wide, class T, class D> void scaledLoop(const T* a, const T* b, D* d, size_t n) {
#pragma GCC ivdep
    for (size_t i = 0; i < n; ++i) {
        Wide sum = Wide(a[i]) * b[i] + d[i], scaled = (sum + (sum >> s & 1) + (Wide(1) << (s - 1)) - 1) >> s;
        // Clamping must come before the narrowing cast: -32768 * -32768 >> 15 is 32768, one more
        // than int16_t holds.
        d[i] = D(std::clamp<Wide>(scaled, std::numeric_limits<D>::min(), std::numeric_limits<D>::max()));
    }
}

BENCH(zolsAddProduct_16s_Sfs, perVector<int16_t>()) {
    auto a = data<int16_t>(n, -32768, 32767), b = data<int16_t>(n, -32768, 32767), d = data<int16_t>(n, -32768, 32767);
    ours([=](auto* add) { return [=] { add(a, b, d, int(n), 15); }; });
    rival("loop", [=] { scaledLoop<15, int32_t>(a, b, d, n); });
}

BENCH(zolsAddProduct_16s32s_Sfs, perVector<int32_t>()) {
    auto a = data<int16_t>(n, -32768, 32767), b = data<int16_t>(n, -32768, 32767);
    auto d = data<int32_t>(n, -2147483648., 2147483647);
    ours([=](auto* add) { return [=] { add(a, b, d, int(n), 15); }; });
    // The product reaches 2^30 and d nearly 2^31, so their sum needs 64 bits here, while int32_t
    // is enough for a 16-bit d.
    rival("loop", [=] { scaledLoop<15, int64_t>(a, b, d, n); });
}

BENCH(zolsAddProduct_32s_Sfs, perVector<int32_t>()) {
    auto a = data<int32_t>(n, -2147483648., 2147483647), b = data<int32_t>(n, -2147483648., 2147483647);
    auto d = data<int32_t>(n, -2147483648., 2147483647);
    ours([=](auto* add) { return [=] { add(a, b, d, int(n), 31); }; });
    rival("loop", [=] { scaledLoop<31, int64_t>(a, b, d, n); });
}

}  // namespace
