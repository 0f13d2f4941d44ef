/*
 * Times division, element by element and by a constant, against loops built on one quotient
 * template, and for complex floats also against VOLK. Divisors come first in the argument lists of
 * both the library and the loop, then numerators, then the result. Random divisors start at 1,
 * which keeps zero out of the timings.
 */
#include <volk/volk.h>
#include <volk/volk_32fc_x2_divide_32fc.h>

#include <algorithm>
#include <cmath>
#include <limits>

#include "bench.h"

namespace {

// n is the numerator and d the divisor, the reverse of the order in loop().
template <class T> T quotient(T n, T d) {
    if constexpr (isComplex<T>) {
        // Multiplies by the conjugate of d and by one reciprocal of its squared magnitude, so a
        // single division serves both parts. (1 + 2i) / (3 + 4i) has r = 1/25 and gives 0.44 +
        // 0.08i.
        auto r = 1 / (d.re * d.re + d.im * d.im);
        return {(n.re * d.re + n.im * d.im) * r, (n.im * d.re - n.re * d.im) * r};
    } else if constexpr (std::is_floating_point_v<T>) {
        return n / d;
    } else {
        using F = std::conditional_t<sizeof(T) == 4, double, float>;
        using Limits = std::numeric_limits<T>;
        // Divides in floating point to round halves to even in the default mode: 7 / 2 gives 4 and
        // 5 / 2 gives 2. 32-bit integers go through double, as float holds only 24 significant
        // bits.
        return T(std::clamp(std::nearbyint(F(n) / F(d)), F(Limits::min()), F(Limits::max())));
    }
}

template <class T> void loop(const T* d, const T* n, T* q, size_t count) {
#pragma GCC ivdep
    for (size_t i = 0; i < count; ++i) q[i] = quotient(n[i], d[i]);
}

BENCH(zolsDiv_32f, perVector<float>()) {
    auto d = data<float>(n, 1, 9), x = data<float>(n), q = data<float>(n);
    ours([=](auto* divide) { return [=] { divide(d, x, q, int(n)); }; });
    rival("loop", [=] { loop(d, x, q, n); });
}

BENCH(zolsDiv_64f, perVector<double>()) {
    auto d = data<double>(n, 1, 9), x = data<double>(n), q = data<double>(n);
    ours([=](auto* divide) { return [=] { divide(d, x, q, int(n)); }; });
    rival("loop", [=] { loop(d, x, q, n); });
}

BENCH(zolsDiv_32fc, perVector<Cplx32f>()) {
    auto d = data<Cplx32f>(n, 1, 9), x = data<Cplx32f>(n), q = data<Cplx32f>(n);
    ours([=](auto* divide) { return [=] { divide(d, x, q, int(n)); }; });
    rival("loop", [=] { loop(d, x, q, n); });
    rival("VOLK", [=] {
        // VOLK takes the numerator before the divisor, hence x ahead of d.
        volk_32fc_x2_divide_32fc_generic(reinterpret_cast<lv_32fc_t*>(q), reinterpret_cast<lv_32fc_t*>(x),
                                         reinterpret_cast<lv_32fc_t*>(d), unsigned(n));
    });
}

BENCH(zolsDiv_64fc, perVector<Cplx64f>()) {
    auto d = data<Cplx64f>(n, 1, 9), x = data<Cplx64f>(n), q = data<Cplx64f>(n);
    ours([=](auto* divide) { return [=] { divide(d, x, q, int(n)); }; });
    rival("loop", [=] { loop(d, x, q, n); });
}

// The rival's loop takes no scale factor, so the two do the same job only for a factor of 0.
#define BENCH_SCALED(name, T, low, high, scaleFactor)                                       \
    BENCH(name, perVector<T>()) {                                                           \
        auto d = data<T>(n, 1, 99), x = data<T>(n, low, high), q = data<T>(n);              \
        ours([=](auto* divide) { return [=] { divide(d, x, q, int(n), scaleFactor); }; });  \
        rival("loop", [=] { loop(d, x, q, n); });                                           \
    }
BENCH_SCALED(zolsDiv_8u_Sfs, uint8_t, 0, 255, 0)
BENCH_SCALED(zolsDiv_16u_Sfs, uint16_t, 0, 65535, 0)
BENCH_SCALED(zolsDiv_16s_Sfs, int16_t, -32768, 32767, 0)
BENCH_SCALED(zolsDiv_32s_Sfs, int32_t, -2147483648., 2147483647, 0)

BENCH(zolsDiv_16sc_Sfs, perVector<Cplx16s>()) {
    auto d = data<Cplx16s>(n, 1, 99), x = data<Cplx16s>(n, -32768, 32767), q = data<Cplx16s>(n);
    ours([=](auto* divide) { return [=] { divide(d, x, q, int(n), 0); }; });
    rival("loop", [=] {
        for (size_t i = 0; i < n; ++i) {
            // Only the floating-point branch of quotient handles complex numbers, so the parts are
            // widened to double, then rounded and clamped one by one.
            Cplx64f z = quotient<Cplx64f>({double(x[i].re), double(x[i].im)}, {double(d[i].re), double(d[i].im)});
            auto part = [](double w) { return int16_t(std::clamp(std::nearbyint(w), -32768., 32767.)); };
            q[i] = {part(z.re), part(z.im)};
        }
    });
}

BENCH(zolsDivC_16u_Sfs, perVector<uint16_t>()) {
    auto x = data<uint16_t>(n, 0, 65535), q = data<uint16_t>(n);
    ours([=](auto* divide) { return [=] { divide(x, 77, q, int(n), 0); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) q[i] = quotient<uint16_t>(x[i], 77); });
}

BENCH(zolsDivC_64s_ISfs, perVector<int64_t>()) {
    auto x = data<int64_t>(n, -9e18, 9e18), q = data<int64_t>(n);
    // The function works in place, so the numerators are copied in afresh for each call. Without
    // that, repeated division by 77 would bring even 9e18 down to 0 within about eleven calls. The
    // copy counts towards our time.
    ours([=](auto* divide) { return [=] { std::copy_n(x, n, q), divide(77, q, uint32_t(n), 0); }; });
    rival("loop", [=] {
        // If the compiler knew the divisor, it could replace the division by a multiplication and
        // shifts. Reading it once into val keeps the volatile access out of the loop.
        volatile int64_t constant = 77;  // unknown to the compiler
        int64_t val = constant;
        for (size_t i = 0; i < n; ++i) q[i] = x[i] / val;
    });
}

}  // namespace
