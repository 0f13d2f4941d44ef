// Samples dealt out to streams and put together again, which is a matrix transposed.
#pragma once

#include "core/vec.h"

namespace turning {

// A few rows and columns, by way of registers. Both are powers of two that fit one.
template <size_t rows, size_t columns, class T>
[[gnu::always_inline]] inline void block(const T* from, size_t fromStep, T* to, size_t toStep) {
    constexpr size_t lanes = 16 / sizeof(T);
    if constexpr (rows == 1 || columns == 1) {
        for (size_t r = 0; r < rows; ++r)
            for (size_t c = 0; c < columns; ++c)
                std::memcpy(static_cast<void*>(to + c * toStep + r), from + r * fromStep + c, sizeof(T));
    } else {
        using Lane = typename IntOf<sizeof(T)>::type;
        Vec<Lane> v[lanes], t[lanes];
#pragma GCC unroll 8
        for (size_t r = 0; r < lanes; ++r)
            v[r] = r < rows ? loadLow<Lane, columns * sizeof(T)>(from + r * fromStep) : Vec<Lane>(0);
#pragma GCC unroll 3
        for (size_t round = 1; round < lanes; round *= 2) {
#pragma GCC unroll 8
            for (size_t i = 0; i < lanes; ++i) t[i] = v[i];
#pragma GCC unroll 4
            for (size_t i = 0; i < lanes / 2; ++i)
                v[2 * i] = interleaveLow(t[i], t[i + lanes / 2]), v[2 * i + 1] = interleaveHigh(t[i], t[i + lanes / 2]);
        }
#pragma GCC unroll 8
        for (size_t c = 0; c < columns; ++c) storeLow<rows * sizeof(T)>(v[c], to + c * toStep);
    }
}

// body(constant, i) for parts of so many, then of half as many, and so on.
template <size_t most, class Body> void parts(size_t n, Body body, size_t i = 0) {
    for (; i + most <= n; i += most) body(std::integral_constant<size_t, most>(), i);
    if constexpr (most > 1) parts<most / 2>(n, body, i);
}

}  // namespace turning

// to[c * toStep + r] = from[r * fromStep + c]. The two don't overlap.
template <class T> void turnOver(const T* from, size_t fromStep, T* to, size_t toStep, size_t rows, size_t columns) {
    constexpr size_t most = 16 / sizeof(T);
    auto block = [=](auto someRows, size_t r, auto someColumns, size_t c) __attribute__((always_inline)) {
        turning::block<someRows, someColumns>(from + r * fromStep + c, fromStep, to + c * toStep + r, toStep);
    };
    using turning::parts;  // the longer way in the inner loop
    if (rows < columns)
        parts<most>(rows, [=](auto some, size_t r) {
            parts<most>(columns, [=](auto others, size_t c) { block(some, r, others, c); });
        });
    else
        parts<most>(columns, [=](auto some, size_t c) {
            parts<most>(rows, [=](auto others, size_t r) { block(others, r, some, c); });
        });
}
