// Medians of neighbouring windows, many at once.
#pragma once

#include "sort/sort_keys.h"

// --- Masks of 3 to 9: fixed networks on the samples themselves.
template <class V> IN_NETWORK V medianOfThree(V a, V b, V c) { return max(min(a, b), min(max(a, b), c)); }
template <size_t m, class V> IN_NETWORK V medianOf(const V* x) {
    if constexpr (m == 3) {
        return medianOfThree(x[0], x[1], x[2]);
    } else if constexpr (m == 5) {
        return medianOfThree(max(min(x[0], x[1]), min(x[2], x[3])), min(max(x[0], x[1]), max(x[2], x[3])), x[4]);
    } else if constexpr (m == 7) {
        V low1 = min(x[0], x[1]), high1 = max(x[0], x[1]), low2 = min(x[2], x[3]), high2 = max(x[2], x[3]);
        V low3 = min(x[4], x[5]), high3 = max(x[4], x[5]);
        V a = min(low1, low2), b = max(low1, low2), c = min(high1, high2), d = max(high1, high2);
        V p = max(a, low3), q = min(d, high3);
        return medianOfThree(min(max(p, b), max(q, c)), x[6], max(min(q, c), min(p, b)));
    } else {
        static_assert(m == 9);
        V lowest[3], middle[3], highest[3];  // of three triples
        for (int i = 0; i < 3; ++i) {
            V u = x[3 * i], v = x[3 * i + 1], w = x[3 * i + 2], low = min(u, v), high = max(u, v), t = max(low, w);
            lowest[i] = min(low, w), middle[i] = min(high, t), highest[i] = max(high, t);
        }
        return medianOfThree(max(max(lowest[0], lowest[1]), lowest[2]), medianOfThree(middle[0], middle[1], middle[2]),
                             min(min(highest[0], highest[1]), highest[2]));
    }
}

// --- Larger masks, on keys. Medians of 2 b neighbouring windows: of what all of them hold, only the 2 b middle rows
// can be one: `band`, sorted. leaving[i] is gone after window i, entering[i] is new in window i + 1. The medians
// replace `leaving`.
//
// Four windows of 7 keys (b = 2) in 5 1 8 3 9 4 7 2 6 0:
//     all hold 3 9 4 7          the band is 3 4 7 9
//     the first two also 1 8    their band is the middle of 1 3 4 7 8 9: 4 7
//         window 0 also 5       its median is the middle of 4 5 7: 5
//         window 1 also 2       of 2 4 7: 4
//     the last two also 2 6     their band is the middle of 2 3 4 6 7 9: 4 6
//         window 2 also 8       its median is the middle of 4 6 8: 6
//         window 3 also 0       of 0 4 6: 4
template <size_t b, class V> void medians(const V* band, V* leaving, const V* entering) {
    for (size_t half : {0, 1}) {
        V v[b];
        std::copy_n(half ? entering : leaving + b - 1, b, v);  // what these b windows share beyond the band
        sortRows<b>(v);
        for (size_t i = 0; i < b; ++i) v[i] = max(band[b - 1 - i], v[i]);  // without the b lowest of both
        mergeRows<b>(v);
        for (size_t i = 0; i < b; ++i) v[i] = min(band[2 * b - 1 - i], v[i]);  // without the b highest
        mergeRows<b>(v);
        if constexpr (b > 1) medians<b / 2>(v, leaving + half * b, entering + half * b);
        else leaving[half] = v[0];
    }
}

// Each lane takes a block of B windows. `length` rows from `from` on, lanes B keys apart.
template <size_t B, class T> IN_NETWORK void toRows(const T* from, size_t length, Vec<T>* rows) {
    constexpr size_t lanes = Vec<T>::lanes;
    for (size_t r = 0; r < length; r += lanes) {
        Vec<T> t[lanes];
        EACH_ROW for (size_t i = 0; i < lanes; ++i) t[i] = Vec<T>::load(from + r + i * B);
        transpose<lanes>(t);
        EACH_ROW for (size_t i = 0; i < lanes; ++i) rows[r + i] = t[i];
    }
}
template <size_t B, class T> IN_NETWORK void finishBlocks(const T* first, const T* after, const Vec<T>* band, T* y) {
    constexpr size_t lanes = Vec<T>::lanes;
    Vec<T> leaving[B], entering[B];
    toRows<B>(first, B, leaving), toRows<B>(after, B, entering);
    medians<B / 2>(band, leaving, entering);
    for (size_t r = 0; r < B; r += lanes) {
        transpose<lanes>(leaving + r);
        for (size_t l = 0; l < lanes; ++l) leaving[r + l].store(y + l * B + r);
    }
}

// n medians of m keys each, B <= m < 2 B, from the first window at e on. Reads and writes whole groups of lanes · B
// windows.
template <size_t B, class T> void shortMedians(const T* e, size_t m, T* y, size_t n) {
    using V = Vec<T>;
    constexpr size_t group = V::lanes * B;
    const size_t core = m - B + 1, below = (B - core) / 2;  // what all windows of a block share
    for (size_t i = 0; i < n; i += group) {
        V band[B + V::lanes];
        std::fill_n(band, below, V(std::numeric_limits<T>::min()));
        toRows<B>(e + i + B - 1, core, band + below);
        std::fill_n(band + below + core, B - below - core, V(std::numeric_limits<T>::max()));
        sortRows<B>(band);
        finishBlocks<B>(e + i, e + i + m, band, y + i);
    }
}

// The next group of lanes · 128 medians, m > 255. past: the m - 1 keys before the fresh ones; spare has room for as
// many.
template <class T> void longMedians(const T* past, const T* fresh, size_t m, T* spare, T* y) {
    using V = Vec<T>;
    constexpr size_t lanes = V::lanes, B = 128, group = lanes * B;
    auto copy = [=](size_t from, size_t n, T* to) {
        const size_t old = from < m - 1 ? std::min(n, m - 1 - from) : 0;
        std::memcpy(to, past + from, old * sizeof(T));
        if (old < n) std::memcpy(to + old, fresh + (from + old - (m - 1)), (n - old) * sizeof(T));
        return to + n;
    };
    auto middle = [](T* a, size_t n, size_t kept) {
        sortKeys(a, n, (n - kept) / 2, (n + kept) / 2);
        return a + (n - kept) / 2;
    };
    V band[B];
    T own[group], shared[group];
    const bool large = m > 4 * group;
    if (large) {  // first what the blocks of all lanes share
        copy(group - 1, m - group + 1, spare);
        std::memcpy(shared, middle(spare, m - group + 1, group), sizeof shared);
    }
    for (size_t l = 0; l < lanes; ++l) {
        size_t first = (l + 1) * B - 1, n = m - B + 1;
        if (large) {
            std::memcpy(spare, shared, sizeof shared);
            copy(m, l * B, copy(first, group - 1 - first, spare + group));
            n = 2 * group - B;
        } else {
            copy(first, n, spare);
        }
        std::memcpy(own + l * B, middle(spare, n, B), B * sizeof(T));
    }
    toRows<B>(own, B, band);
    copy(0, group, own);
    finishBlocks<B>(own, fresh + 1, band, y);
}
