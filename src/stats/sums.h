// Sums of any function of the elements:
//     flat(sumOf<double>(n, [](auto x, auto y) { return x * y; }, a, b))
#pragma once

#include "core/convert.h"
#include "core/reduce.h"

// A sum of 32-bit numbers without overflow: what they add up to modulo 2^32, and what their upper halves do.
struct Sum32 {
    Vec<int32_t> low, top;
    friend Sum32 operator+(Sum32 x, Sum32 y) { return {x.low + y.low, x.top + y.top}; }
};
// Sums of two 16-bit products, of which 2^31 has wrapped. The upper half is that of 1 less, which fits; so the lower
// half counts 1 to 65536.
inline Sum32 pairSums(Vec<int32_t> p) { return {p, (p + -1) >> 16}; }
inline Sum32 unsignedSums(Vec<uint32_t> x) { return {as<int32_t>(x), as<int32_t>(x >> 16)}; }

// Lanes emptied into two wide ones, the even lanes into the first.
inline Vec<double> wide(Vec<double> x) { return x; }
inline Vec<double> wide(Vec<float> x) { return lowToDouble(x) + highToDouble(x); }
inline Vec<int64_t> wide(Vec<int64_t> x) { return x; }
inline Vec<int64_t> wide(Vec<int32_t> x) {
    Vec<int32_t> one(1);
    return multiplyEven(x, one) + multiplyEven(oddToEven(x), one);
}
inline Vec<int64_t> wide(Sum32 x) {
    Vec<uint64_t> rest = as<uint64_t>(x.low - (x.top << 16));  // of the lower halves: below 2^32, whatever has wrapped
    return (wide(x.top) << 16) + as<int64_t>((rest & 0xFFFFFFFF) + (rest >> 32));
}
inline Vec<int64_t> wide(Vec<int16_t> x) { return wide(multiplyAddPairs(x, Vec<int16_t>(1))); }
template <class A, class B> auto wide(const Two<A, B>& x) { return Two{wide(x.a), wide(x.b)}; }

template <class A> A flat(Vec<A> x) { return x[0] + x[1]; }

// f on Vec<A>, as a function of blocks: their elements are widened to A, the results of all registers added up.
template <class A, class F> auto inLanes(F f) {
    return [f]<class... S, size_t N>(const Block<S, N>&... x) {
        return [f](const auto&... w) {
            auto sum = f(w.v[0]...);
#pragma GCC unroll 8
            for (size_t r = 1; r < N * sizeof(A) / 16; ++r) sum = sum + f(w.v[r]...);
            return sum;
        }(widened<A>(x)...);
    };
}

// The sum of term(x ...), which takes N elements of each source at a time, in wide lanes. Narrow lanes are emptied
// every `room` elements. term(fill ...) must be 0.
template <size_t N, size_t room = 32768, class Term, class Fill, class... S>
auto sumOfBlocks(size_t n, Term term, Fill fill, const S*... src) {
    using State = decltype(term(Block<S, N>()...));
    State start;
    std::memset(static_cast<void*>(&start), 0, sizeof start);
    if constexpr (std::is_same_v<State, decltype(wide(start))>) {
        return reduce<N>(n, start, term, fill, src...);
    } else {
        auto sum = wide(start);
        size_t i = 0;
        for (; i + room < n; i += room) sum = sum + wide(reduce<N>(room, start, term, fill, src + i...));
        return sum + wide(reduce<N>(n - i, start, term, fill, src + i...));
    }
}
// The sum of f(x ...) on Vec<A>. Complex vectors go in as their parts: the first lane of their sum is the real part.
template <class A, size_t room = 32768, class F, class... S>
auto sumOf(size_t n, F f, const S*... src) {
    return sumOfBlocks<16 / std::min({sizeof(A), sizeof(S)...}), room>(n, inLanes<A>(f), 0, src...);
}
