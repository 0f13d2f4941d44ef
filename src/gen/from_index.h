// Signals that are a formula of the index of each sample.
#pragma once

#include "core/convert.h"

// dst[i] = f(i), with f on Vec<double>. Of complex vectors f gets the same index in both lanes and gives both parts.
template <Fraction fraction = Fraction::rounded, class D, class F>
[[gnu::always_inline]] inline void fromIndex(D* dst, size_t n, F f) {
    using V = Vec<double>;
    using P = Part<D>;
    constexpr size_t parts = sizeof(D) / sizeof(P), N = std::max<size_t>(16 / sizeof(P), 8), step = 2 / parts;
    V first(0, parts == 1);
    for (size_t i = 0; i < parts * n; i += N, first = first + V(double(N / parts))) {
        Block<double, N> x;
#pragma GCC unroll 8
        for (size_t r = 0; r < x.registers; ++r) x[r] = f(first + V(double(step * r)));
        stored<P, fraction>(x).storeUpTo(::parts(dst) + i, std::min(N, parts * n - i));
    }
}
