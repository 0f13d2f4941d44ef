// Symmetric windows: one weight for each pair of mirrored samples; the middle one of an odd length stays as it is.
#pragma once

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "gen/wave.h"
#include "zols/window.h"

// Weights are formed in double for doubles, in float for all others.
template <class T> using Weight = std::conditional_t<std::is_same_v<Part<T>, double>, double, float>;

template <class T, size_t N> [[gnu::always_inline]] inline Block<T, N> reversed(const Block<T, N>& x) {
    Block<T, N> r;
#pragma GCC unroll 8
    for (size_t i = 0; i < x.registers; ++i) r[i] = reverse(x.v[x.registers - 1 - i]);
    return r;
}

template <class T, size_t N>
[[gnu::always_inline]] inline Block<T, N> weighted(const Block<T, N>& x, const Block<Weight<T>, N>& w) {
    using W = Weight<T>;
    if constexpr (isComplex<T>) {
        Block<W, 2 * N> both;
        Block<Part<T>, 2 * N> parts;
        Block<T, N> r;
#pragma GCC unroll 8
        for (size_t i = 0; i < w.registers; ++i)
            both[2 * i] = interleaveLow(w.v[i], w.v[i]), both[2 * i + 1] = interleaveHigh(w.v[i], w.v[i]);
        std::copy_n(x.v, x.registers, parts.v);
        parts = weighted(parts, both);
        std::copy_n(parts.v, x.registers, r.v);
        return r;
    } else {
        auto y = widened<W>(x);
#pragma GCC unroll 8
        for (size_t i = 0; i < y.registers; ++i) y[i] = y[i] * w.v[i];
        return stored<T>(y);
    }
}

// Weights samples k to k + count - 1 and their mirror images. Both lie in their own half.
template <class T, size_t N> [[gnu::always_inline]] inline void weighPairs(const T* src, T* dst, size_t n, size_t k,
                                                                           const Block<Weight<T>, N>& w, size_t count) {
    const size_t back = n - k - count;
    if (count == N) {
        auto first = weighted(Block<T, N>::load(src + k), w),
             last = weighted(Block<T, N>::load(src + back), reversed(w));
        first.store(dst + k), last.store(dst + back);
    } else {
        Weight<T> turned[2 * N] = {};
        reversed(w).store(turned);
        auto first = weighted(Block<T, N>::loadPart(src + k, count), w);
        auto last = weighted(Block<T, N>::loadPart(src + back, count), Block<Weight<T>, N>::load(turned + N - count));
        first.storePart(dst + k, count), last.storePart(dst + back, count);
    }
}

// weight: of the squares of sin(pi k/(n - 1)), in registers.
template <class T, class Op> void cosineWindow(const T* src, T* dst, size_t n, Op weight) {
    using W = Weight<T>;
    Wave<W>(0.5 / double(n - 1), n / 2)
        .run(
            {1, 0}, n / 2, [=](size_t k, auto p, size_t count) __attribute__((always_inline)) {
                weighPairs(src, dst, n, k, mapped(p.im, [=](Vec<W> sine) { return weight(sine * sine); }), count);
            });
    if (n % 2) copy(src + n / 2, dst + n / 2, 1);
}

// weight: of the indices k, eight at a time as Block<double, 8>, so that long formulas overlap.
template <class T, class Op> void indexWindow(const T* src, T* dst, size_t n, Op weight) {
    constexpr size_t N = 8;
    for (size_t k = 0; k < n / 2; k += N) {
        Block<double, N> at;
        // Signed: of an unsigned 0 clang 14 makes -0 where the caller rounds down.
        auto index = [=](size_t i) { return double(int64_t(k + i)); };
#pragma GCC unroll 8
        for (size_t r = 0; r < at.registers; ++r) at[r] = Vec<double>(index(2 * r), index(2 * r + 1));
        weighPairs(src, dst, n, k, stored<Weight<T>>(weight(at)), std::min(N, n / 2 - k));
    }
    if (n % 2) copy(src + n / 2, dst + n / 2, 1);
}

// Three samples: zeros around the middle, whatever the outer ones are.
template <class T> void onlyMiddle(const T* src, T* dst) {
    copy(src + 1, dst + 1, 1);
    zero(dst, 1), zero(dst + 2, 1);
}

#define WINDOW(name, inPlace, T, window) \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, T* pDst, int len) { return window(pSrc, pDst, len); } \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(T* pSrcDst, int len) { return window(pSrcDst, pSrcDst, len); }
#define WINDOW_OF_ALPHA(name, inPlace, T, window) \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, T* pDst, int len, Weight<T> alpha) { \
        return window(pSrc, pDst, len, alpha); \
    } \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(T* pSrcDst, int len, Weight<T> alpha) { \
        return window(pSrcDst, pSrcDst, len, alpha); \
    }
