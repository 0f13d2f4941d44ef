/*
 * Measures functions that limit or replace values beyond a level, for real and complex samples,
 * against plain loops with the same levels. Real samples are compared directly or by absolute
 * value, while complex ones are compared by squared magnitude, which saves a root for those left
 * alone. Two helpers carry the rules shared by several loops: outTo pushes real values out to a
 * level, and toLevel pulls complex ones in to it.
 */
#include <cmath>

#include "bench.h"

namespace {

// The larger magnitude with the sign of x.
template <class T> T outTo(T level, T x) { return std::copysign(std::abs(x) > level ? std::abs(x) : level, x); }

BENCH(zolsThreshold_GT_16s, perVector<int16_t>()) {
    // The samples reach almost twice the level of 500 on both sides, so both outcomes occur.
    auto a = data<int16_t>(n, -999, 999), d = data<int16_t>(n, 0, 1);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 500); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = a[i] < 500 ? a[i] : 500; });
}
BENCH(zolsThreshold_GT_32f, perVector<float>()) {
    auto a = data<float>(n), d = data<float>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 0.5f); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = a[i] < 0.5f ? a[i] : 0.5f; });
}
BENCH(zolsThreshold_LTValGTVal_32f, perVector<float>()) {
    auto a = data<float>(n), d = data<float>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), -0.5f, -1, 0.5f, 1); }; });
    // The negated comparison also holds for NaN, which therefore becomes -1. Values from -0.5 to
    // 0.5, limits included, pass unchanged.
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = !(-0.5f <= a[i]) ? -1 : 0.5f < a[i] ? 1 : a[i]; });
}
BENCH(zolsThreshold_LTAbsVal_16s, perVector<int16_t>()) {
    auto a = data<int16_t>(n, -999, 999), d = data<int16_t>(n, 0, 1);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 500, 0); }; });
    // The replacement is read from generated data instead of being written as a constant, so the
    // loop has to treat it as a variable.
    int16_t level = 500, value = *data<int16_t>(1, 0, 9);
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = std::abs(a[i]) < level ? value : a[i]; });
}
BENCH(zolsThreshold_LTAbs_32f, perVector<float>()) {
    auto a = data<float>(n), d = data<float>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 0.5f); }; });
    // With a level of 0.5, -0.2 becomes -0.5 and -0.8 stays. Zero has a sign too, so 0 becomes 0.5
    // and -0 becomes -0.5.
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = outTo(0.5f, a[i]); });
}
BENCH(zolsThreshold_GT_16sc, perVector<Cplx16s>()) {
    auto a = data<Cplx16s>(n, -999, 999), d = data<Cplx16s>(n, 0, 1);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 700); }; });
    rival("loop", [=] {
        for (size_t i = 0; i < n; ++i) {
            // Computed in int before it is stored: with parts up to 999 the sum stays below 2e6.
            double square = a[i].re * a[i].re + a[i].im * a[i].im;
            // Both parts shrink by the same factor, so the direction is kept. For 600 + 800i the
            // square is 1e6 and k = 0.7, which gives 420 + 560i.
            double k = square > 700 * 700 ? std::sqrt(700 * 700 / square) : 1;
            // The casts cut towards zero, so rounding cannot push a sample outwards.
            d[i] = {int16_t(a[i].re * k), int16_t(a[i].im * k)};
        }
    });
}
// Samples inside the circle get k = 1. The root is divided by only when square exceeds that of the
// level, so a zero sample causes no division by zero. With a level of 1, 3 + 4i has the magnitude
// 5, k = 0.2, and becomes 0.6 + 0.8i.
template <class C> void toLevel(const C* a, C* d, size_t n, Part<C> level) {
    for (size_t i = 0; i < n; ++i) {
        auto square = a[i].re * a[i].re + a[i].im * a[i].im;
        auto k = square > level * level ? level / std::sqrt(square) : 1;
        d[i] = {a[i].re * k, a[i].im * k};
    }
}
BENCH(zolsThreshold_GT_32fc, perVector<Cplx32f>()) {
    auto a = data<Cplx32f>(n), d = data<Cplx32f>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 0.7f); }; });
    rival("loop", [=] { toLevel(a, d, n, 0.7f); });
}
BENCH(zolsThreshold_GT_64fc, perVector<Cplx64f>()) {
    auto a = data<Cplx64f>(n), d = data<Cplx64f>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 0.7); }; });
    rival("loop", [=] { toLevel(a, d, n, 0.7); });
}
BENCH(zolsThreshold_GTVal_32fc, perVector<Cplx32f>()) {
    auto a = data<Cplx32f>(n), d = data<Cplx32f>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 0.7f, {1, 0}); }; });
    rival("loop", [=] {
        // 0.49 is the square of the level 0.7. Larger samples are replaced by 1 whatever their
        // direction, not scaled.
        for (size_t i = 0; i < n; ++i) d[i] = a[i].re * a[i].re + a[i].im * a[i].im <= 0.49f ? a[i] : Cplx32f{1, 0};
    });
}
BENCH(zolsThreshold_LTInv_32f, perVector<float>()) {
    auto a = data<float>(n), d = data<float>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 0.1f); }; });
    // outTo first keeps the divisor at least 0.1 away from zero, so the results stay within about
    // 10 on either side, and 0 gives 10.
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = 1 / outTo(0.1f, a[i]); });
}
BENCH(zolsThreshold_LTInv_64f, perVector<double>()) {
    auto a = data<double>(n), d = data<double>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 0.1); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = 1 / outTo(0.1, a[i]); });
}
BENCH(zolsThreshold_LTInv_32fc, perVector<Cplx32f>()) {
    auto a = data<Cplx32f>(n), d = data<Cplx32f>(n);
    ours([=](auto* threshold) { return [=] { threshold(a, d, int(n), 0); }; });
    rival("loop", [=] {
        for (size_t i = 0; i < n; ++i) {
            float square = a[i].re * a[i].re + a[i].im * a[i].im;
            // The reciprocal is the conjugate divided by the squared magnitude: 3 + 4i has the
            // square 25 and gives 0.12 - 0.16i.
            d[i] = {a[i].re / square, -a[i].im / square};
        }
    });
}

}  // namespace
