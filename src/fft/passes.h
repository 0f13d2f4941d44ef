// The passes of a transform of n = r0 r1 r2 … points. The first takes the points from the caller's
// data, each later one joins r neighbouring blocks of s transformed points to one of r·s, in place,
// and the last gives the result to the caller.
//
// The twiddles of a pass stand in the order of use: for each Points at q, q + V, … the factors
// exp(-2πi jq/rs) for j = 1 to r - 1.
#pragma once

#include "fft/butterfly.h"

// log2 of the radices: of the first pass, and of a later one when `left` bits of the order remain.
constexpr int firstBits(int order) { return order % 2 ? 3 : 2; }
constexpr int laterBits(int left) { return left % 4 ? 2 : 4; }

// places[g] is where the working array takes the columns from V·g on, `radix` points each: neighbours
// are those that the later passes join first. The next columns follow at a distance of `spread`.
template <int radix, class Source, class T = typename Source::T>
FLATTEN void firstPass(Source src, Blocks<T> work, size_t n, const uint32_t* places, size_t spread) {
    constexpr int V = Vec<T>::lanes;
    size_t columns = n / radix;
    Strides in(columns * src.bytes), out(spread * work.bytes);
    for (const uint32_t* end = places + columns / V; places < end; ++places, src = src + V) {
        decltype(src.loadRow()) rows[radix];
        butterfly<radix>([&](int j) { return src(in, j).loadRow(); }, [&](int k, auto z) { rows[k] = z; });
        Blocks<T> to = work + *places;
        unrolled<radix / V>([&](auto part) {
            Points<T> points[V];
            transpose(rows + part * V, points);
            unrolled<V>([&](auto i) { (to(out, i) + part * V).store(points[i]); });
        });
    }
}

// Joins `radix` blocks of s points that follow each other at `from`. finish is applied to the results.
template <int radix, class T, class To, class Finish>
void joinBlocks(Blocks<T> from, To to, size_t s, Blocks<const T> twiddles, Finish finish) {
    constexpr size_t V = Vec<T>::lanes;
    Strides in(s * from.bytes), out = to.bytes == from.bytes ? in : Strides(s * to.bytes);
    for (T* end = from.at + 2 * s; from.at < end; from = from + V, to = to + V, twiddles = twiddles + V * (radix - 1))
        butterfly<radix>([&](int j) {
            Points<T> z = kept(from(in, j).load());
            return j ? z * kept((twiddles + V * (j - 1)).load()) : z;
        }, [&](int k, Points<T> z) { to(out, k).store(finish(z)); });
}

template <int radix, class T>
FLATTEN void innerPass(Blocks<T> work, size_t n, size_t s, Blocks<const T> twiddles) {
    for (size_t done = 0; done < n; done += s * radix, work = work + s * radix)
        joinBlocks<radix>(work, work, s, twiddles, [](Points<T> z) { return z; });
}

template <int radix, class To, class T = typename To::T>
FLATTEN void lastPass(Blocks<T> work, To dst, size_t n, Blocks<const T> twiddles) {
    joinBlocks<radix>(work, dst, n / radix, twiddles, [](Points<T> z) { return z; });
}
template <int radix, class To, class T = typename To::T>
FLATTEN void lastPass(Blocks<T> work, To dst, size_t n, Blocks<const T> twiddles, T scale) {
    joinBlocks<radix>(work, dst, n / radix, twiddles, [=](Points<T> z) { return z * Vec<T>(scale); });
}
