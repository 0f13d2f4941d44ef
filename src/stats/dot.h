// Dot products without checks, for this family and for what slides one vector along another. The same vectors give the
// same bits at every address.
#pragma once

#include "core/complex.h"
#include "stats/sums.h"

template <class C, class A> C complexOf(A re, A im) { return {Part<C>(re), Part<C>(im)}; }

// The sum of x[i] y[i], formed in A: float, or double, where products of floats and of 32-bit integers are exact.
template <class A, class D, class S, class T> D dot(size_t n, const S* x, const T* y) {
    if constexpr (!isComplex<T>) {
        return D(flat(sumOf<A>(n, [](auto x, auto y) { return x * y; }, x, y)));
    } else if constexpr (isComplex<S>) {
        auto s = sumOf<A>(2 * n, [](Vec<A> x, Vec<A> y) {
            x = held(x), y = held(y);
            return Two{x * y, swappedPairs(x) * y};
        }, parts(x), parts(y));
        return complexOf<D>(s.a[0] - s.a[1], s.b[0] + s.b[1]);
    } else {  // a real number meets both parts
        constexpr size_t N = 16 / sizeof(S);
        auto s = sumOfBlocks<N>(n, [](const Block<S, N>& x, const Block<T, N>& y) {
            auto v = widened<A>(x);
            auto w = widened<A>(Block<Part<T>, 2 * N>{y.v[0], y.v[1]});
            auto pair = [&](size_t r) {
                return interleaveLow(v[r], v[r]) * w[2 * r] + interleaveHigh(v[r], v[r]) * w[2 * r + 1];
            };
            if constexpr (sizeof(A) > sizeof(S)) return pair(0) + pair(1);
            else return pair(0);
        }, 0, x, y);
        return complexOf<D>(s[0], s[1]);
    }
}

// The same for 16 bits, exact.
inline int64_t dot16(size_t n, const int16_t* x, const int16_t* y) {
    using V = Vec<int16_t>;
    return flat(sumOf<int16_t>(n, [](V x, V y) { return pairSums(multiplyAddPairs(x, y)); }, x, y));
}
inline Cplx64s dot16(size_t n, const Cplx16s* x, const Cplx16s* y) {
    using V = Vec<int16_t>;
    auto s = sumOf<int16_t>(2 * n, [](V x, V y) {
        V even = as<int16_t>(Vec<int32_t>(0xFFFF));
        return Two{pairSums(multiplyAddPairs(x, y & even) - multiplyAddPairs(x, without(y, even))),
                   pairSums(multiplyAddPairs(x, swapPairs(y)))};
    }, parts(x), parts(y));
    return {flat(s.a), flat(s.b)};
}
inline Cplx64s dot16(size_t n, const int16_t* x, const Cplx16s* y) {
    using V = Vec<int16_t>;
    auto s = sumOfBlocks<8>(n, [](const Block<int16_t, 8>& x, const Block<Cplx16s, 8>& y) {
        V even = as<int16_t>(Vec<int32_t>(0xFFFF)), odd = ~even;
        auto times = [low = interleaveLow(x.v[0], x.v[0]), high = interleaveHigh(x.v[0], x.v[0]), &y](V part) {
            return pairSums(multiplyAddPairs(low, y.v[0] & part) + multiplyAddPairs(high, y.v[1] & part));
        };
        return Two{times(even), times(odd)};
    }, 0, x, y);
    return {flat(s.a), flat(s.b)};
}
