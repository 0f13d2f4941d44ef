// The largest and the smallest value of any function of the elements, and where it stands first:
//     auto [low, high] = extremes<true, Smaller, Larger>(n, [](auto x) { return x; }, src);
#pragma once

#include <bit>

#include "core/reduce.h"

// The upper bits of each element, at most 32: integers in the order of their magnitudes, which raise no flag for a NaN.
inline Vec<int32_t> upperBits(Vec<double> x) { return as<int32_t>(imagParts(as<float>(x))); }
inline Vec<int32_t> upperBits(Vec<float> x) { return as<int32_t>(x); }
inline Vec<int16_t> upperBits(Vec<int16_t> x) { return x; }

// The value that everything is ahead of: an infinity, where T has one.
template <class T, bool lowest> constexpr T farthest() {
    using Limits = std::numeric_limits<T>;
    if constexpr (Limits::has_infinity) return lowest ? -Limits::infinity() : Limits::infinity();
    else return lowest ? Limits::min() : Limits::max();
}
struct Larger {
    template <class T> static constexpr T last = farthest<T, true>();
    template <class T> static Vec<T> of(Vec<T> a, Vec<T> b) { return max(a, b); }
    template <class T> static bool ahead(T a, T b) { return a > b; }
};
struct Smaller {
    template <class T> static constexpr T last = farthest<T, false>();
    template <class T> static Vec<T> of(Vec<T> a, Vec<T> b) { return min(a, b); }
    template <class T> static bool ahead(T a, T b) { return a < b; }
};

// What is ahead so far by each rule, lane by lane. A NaN in b is passed over: min and max give their second operand.
template <class T, class... Rules> struct Ahead {
    Vec<T> x[sizeof...(Rules)] = {Vec<T>(Rules::template last<T>)...};
    friend Ahead operator+(Ahead a, const Ahead& b) {
        auto stay = [](Vec<T> v) {  // or g++ copies both extremes of integers, every time
            return std::is_integral_v<T> && sizeof...(Rules) > 1 ? held(v) : v;
        };
        size_t i = 0;
        ((a.x[i] = stay(Rules::of(b.x[i], a.x[i])), ++i), ...);
        return a;
    }
};
template <class Rule, class T> T aheadOfAll(Vec<T> x) {
    x = Rule::of(x, bytesDown<8>(x));
    if constexpr (sizeof(T) <= 4) x = Rule::of(x, bytesDown<4>(x));
    if constexpr (sizeof(T) <= 2) x = Rule::of(x, bytesDown<2>(x));
    if constexpr (sizeof(T) <= 1) x = Rule::of(x, bytesDown<1>(x));
    return x[0];
}

// The first i for which the mask holds(x[i] ...) is set, or n.
template <size_t N, class Holds, class... S> size_t firstWhere(size_t n, Holds holds, const S*... src) {
    auto at = [&](size_t i) { return holds(Block<S, N>::load(src + i).v[0]...); };
    auto first = [](auto mask) { return size_t(std::countr_zero(unsigned(signBits(mask)))) / (N == 8 ? 2 : 1); };
    if (n < N) {
        auto mask = holds(Block<S, N>::loadPart(src, n).v[0]...);
        return any(mask) ? first(mask) : n;
    }
    size_t i = 0;
    while (i + 4 * N <= n && !any((at(i) | at(i + N)) | (at(i + 2 * N) | at(i + 3 * N)))) i += 4 * N;
    for (; i < n; i += N) {
        size_t from = std::min(i, n - N);
        if (auto mask = at(from); any(mask)) return from + first(mask);
    }
    return n;
}

template <class T> struct Place {
    T value;
    size_t index;
};
// The extreme of f(x ...) by each rule; with the first index that has it, if `indexed`. NaNs are passed over; where
// there is nothing else, NaN at index 0.
template <bool indexed, class... Rules, class F, class... S> auto extremes(size_t n, F f, const S*... src) {
    constexpr size_t N = 16 / std::min({sizeof(S)...}), part = 128 * N;
    using T = typename decltype(f(Vec<S>()...))::Lane;
    std::array<Place<T>, sizeof...(Rules)> found{Place<T>{Rules::template last<T>, 0}...};
    auto look = [&](size_t i, size_t count) {
        auto term = [f](const Block<S, N>&... x) {
            Ahead<T, Rules...> same;
            for (auto& v : same.x) v = f(x.v[0]...);
            return same;
        };
        auto lanes = reduce<N>(count, Ahead<T, Rules...>(), term, Again(), src + i...);
        size_t r = 0;
        auto compare = [&]<class Rule>(Rule) {
            T next = aheadOfAll<Rule>(lanes.x[r]);
            if (Rule::ahead(next, found[r].value)) found[r] = {next, i};
            ++r;
        };
        (compare(Rules()), ...);
    };
    size_t i = 0;
    if constexpr (indexed)  // the extremes of each part first, then a search in the one that had them
        for (; i + part <= n; i += part) look(i, part);
    if (i < n) look(i, n - i);
    size_t r = 0;
    auto settle = [&]<class Rule>(Rule) {
        auto& [value, at] = found[r++];
        if constexpr (indexed || std::is_floating_point_v<T>) {
            if (!indexed && value != Rule::template last<T>) return;
            at += firstWhere<N>(n - at, [f, v = Vec<T>(value)](Vec<S>... x) { return f(x...) == v; }, src + at...);
            if (at < n) value = f(Vec<S>(S(anywhere(src)[at]))...)[0];  // a zero with its sign
            else value = std::numeric_limits<T>::quiet_NaN(), at = 0;
        }
    };
    (settle(Rules()), ...);
    return found;
}
