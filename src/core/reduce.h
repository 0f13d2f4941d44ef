// One result from whole vectors: the loop of sums, dot products, norms and extrema.
//     Vec<float> squares = reduce<4>(n, Vec<float>(0.f), [](Block<float, 4> x) { return x[0] * x[0]; }, 0, src);
#pragma once

#include <array>
#include <bit>

#include "core/loops.h"

// Two sums of one pass: sum and squares, real and imaginary part.
template <class A, class B = A> struct Two {
    A a;
    B b;
    friend Two operator+(const Two& x, const Two& y) { return {x.a + y.a, x.b + y.b}; }
};
template <class A, class B> Two(A, B) -> Two<A, B>;

// In place of a fill: elements may be seen twice.
struct Again {};

namespace loops {

// A window onto this shows the first elements of a block, or its last ones.
inline constexpr auto edges = [] {
    std::array<uint8_t, 192> bytes{};
    std::fill_n(bytes.begin() + 64, 64, 0xFF);
    return bytes;
}();
template <class S, size_t N, class Fill> Block<S, N> shown(size_t window, Block<S, N> x, Fill fill) {
    static_assert(sizeof(S) * N <= 64);
    if constexpr (!std::is_same_v<Fill, Again>)
        for (size_t r = 0; r < x.registers; ++r)
            x[r] = select(as<typename Vec<Part<S>>::Int>(Vec<uint8_t>::load(&edges[window + 16 * r])), x[r],
                          Vec<Part<S>>(Part<S>(fill)));
    return x;
}

}  // namespace loops

// start + term(the first N elements of each source) + term(the next N) + …, where + is State's, and `start` its neutral
// element. The order depends on n alone, 0 < n. `fill` stands for what is missing in the last block; with Again() in
// its place (extremes) elements may be seen twice. The number of partial results is fixed, whatever the width of a
// register: another one would give other sums.
template <size_t N, class State, class Term, class Fill, class... S>
State reduce(size_t n, State start, Term term, Fill fill, const S*... src) {
    // Several steps at once hide their latency. Sums add blocks in pairs first, which leaves fewer partial results to
    // the end. Extremes can't: a NaN would win there.
    constexpr bool pairs = !std::is_same_v<Fill, Again>;
    constexpr size_t K = pairs ? 4 : 128 / sizeof(State), round = pairs ? 2 * K : K;
    static_assert(std::has_single_bit(K));
    auto at = [&](size_t i) { return term(Block<S, N>::load(src + i)...); };
    State all = start;
    size_t i = 0;
    if (n >= K * N) {
        State part[K];
#pragma GCC unroll 8
        for (size_t k = 0; k < K; ++k) part[k] = start;
        for (; i + round * N <= n; i += round * N)
#pragma GCC unroll 8
            for (size_t k = 0; k < K; ++k)
                if constexpr (pairs) part[k] = part[k] + (at(i + k * N) + at(i + (k + K) * N));
                else part[k] = part[k] + at(i + k * N);
        if (pairs && i + K * N <= n) {
#pragma GCC unroll 8
            for (size_t k = 0; k < K; ++k) part[k] = part[k] + at(i + k * N);
            i += K * N;
        }
#pragma GCC unroll 8
        for (size_t half = K / 2; half; half /= 2)
#pragma GCC unroll 8
            for (size_t k = 0; k < half; ++k) part[k] = part[k] + part[k + half];
        all = part[0];
    }
    for (; i + N <= n; i += N) all = all + at(i);
    const size_t rest = n - i;
    if (n < N) return all + term(loops::shown(128 - n * sizeof(S), Block<S, N>::loadPart(src, n), fill)...);
    if (rest) all = all + term(loops::shown(64 - (N - rest) * sizeof(S), Block<S, N>::load(src + n - N), fill)...);
    return all;
}
