// The passes of a transform of n = r0 r1 r2 … points. The first takes the points from the caller's
// data, each later one joins r neighbouring blocks of s transformed points to one of r·s, in place,
// and the last gives the result to the caller. In between, points lie in blocks of Points<T>.
//
// The twiddles of a pass stand in the order of use: for each Points at q, q + 1, … the factors
// exp(-2πi jq/rs) for j = 1 to r - 1, each as Points.
#pragma once

#include "fft/butterfly.h"

// log2 of the radices: of the first pass, and of a later one when `left` bits of the order remain.
// Radix 16 loses least time to loads and stores.
constexpr int firstBits(int order) { return order % 2 ? 3 : 2; }
constexpr int laterBits(int left) { return left % 4 ? 2 : 4; }

// Block b of the working array begins with the points that the later passes will join first:
// places[g] is the block of the columns V·g, the next columns follow at a distance of `spread` blocks.
template <int radix, class Source, class T = typename Source::T>
FLATTEN void firstPass(Source src, T* work, size_t n, const uint32_t* places, size_t spread) {
    constexpr size_t V = Vec<T>::lanes;
    size_t columns = n / radix;
    for (size_t column = 0; column < columns; column += V, ++places) {
        Points<T> z[radix];
        butterfly<radix>([&](int j) { return src.load(column + j * columns); }, [&](int k, Points<T> y) { z[k] = y; });
        for (size_t k = 0; k < radix; k += V) {
            transpose(z + k);
            for (size_t i = 0; i < V; ++i) storeBlock(work + 2 * ((*places + i * spread) * radix + k), z[k + i]);
        }
    }
}

template <int radix, class T, class Store>
void joinBlocks(const T* block, size_t s, const T* twiddles, Store store) {
    constexpr size_t V = Vec<T>::lanes;
    for (size_t q = 0; q < s; q += V, twiddles += 2 * V * (radix - 1))
        butterfly<radix>([&](int j) {
            Points<T> z = loadBlock(block + 2 * (q + j * s));
            return j ? z * loadBlock(twiddles + 2 * V * (j - 1)) : z;
        }, [&](int k, Points<T> z) { store(q + k * s, z); });
}

template <int radix, class T>
FLATTEN void innerPass(T* work, size_t n, size_t s, const T* twiddles) {
    for (T* block = work; block < work + 2 * n; block += 2 * s * radix)
        joinBlocks<radix>(block, s, twiddles, [=](size_t k, Points<T> z) { storeBlock(block + 2 * k, z); });
}

template <int radix, class Destination, class T = typename Destination::T>
FLATTEN void lastPass(const T* work, Destination dst, size_t n, const T* twiddles) {
    joinBlocks<radix>(work, n / radix, twiddles, [=](size_t k, Points<T> z) { dst.store(k, z); });
}
template <int radix, class Destination, class T = typename Destination::T>
FLATTEN void lastPass(const T* work, Destination dst, size_t n, const T* twiddles, T scale) {
    joinBlocks<radix>(work, n / radix, twiddles, [=](size_t k, Points<T> z) { dst.store(k, z * Vec<T>(scale)); });
}
