// Radix sorts: one pass counts all digits, then one per digit scatters. Work buffers may stand at odd addresses.
#pragma once

#include "sort/keys.h"
#include "sort/sort_keys.h"

// The digits of a key: two of 8 bits, or three of 11, 11 and 10 for every 32 bits.
template <size_t bytes> struct Digits {
    static constexpr int count = bytes < 4 ? int(bytes) : int(bytes) / 4 * 3;
    static constexpr int shift(int d) { return bytes < 4 ? 8 * d : d / 3 * 32 + d % 3 * 11; }
    static constexpr size_t table(int d) { return bytes < 4 ? 256 * size_t(d) : size_t(d / 3 * 5120 + d % 3 * 2048); }
    static constexpr size_t values(int d) { return bytes < 4 ? 256 : d % 3 == 2 ? 1024 : 2048; }
    static constexpr size_t counters = table(count - 1) + values(count - 1);
};

// From counts to the places where the digits begin.
template <class I> void toPlaces(Anywhere<I> counters, size_t n) {
    for (size_t v = 0, sum = 0; sum < n; ++v) {
        const size_t count = size_t(counters[v]);
        counters[v] = I(sum), sum += count;
    }
}

// Sorts signed keys with room for as many more, 32 bits at a time: those from the highest in which keys differ. What is
// equal in them is left to the comparison sort.
template <class T> void radixPart(T* a, size_t n, uint32_t* counterTables, T* spare) {
    using K = std::make_unsigned_t<T>;
    using D = Digits<sizeof(T) == 2 ? 2 : 4>;
    constexpr int width = 8 * sizeof(T);
    auto counters = anywhere(counterTables);
    auto keys = anywhere(a);
    K differ = 0;
    if (width == 64)
        for (size_t i = 0; i < n; ++i) differ |= K(keys[i] ^ keys[0]);
    const int shift = width == 64 ? std::max(0, 32 - std::countl_zero(differ)) : 0;
    auto digit = [=](T x, int d) {
        return uint32_t((K(x) ^ K(1) << (width - 1)) >> shift) >> D::shift(d) & (D::values(d) - 1);
    };
    std::memset(counterTables, 0, D::counters * sizeof(uint32_t));
    for (size_t i = 0; i < n; ++i)
#pragma GCC unroll 3
        for (int d = 0; d < D::count; ++d) ++counters[D::table(d) + digit(keys[i], d)];
    T *from = a, *to = spare;
    for (int d = 0; d < D::count; ++d) {
        auto at = anywhere(counterTables + D::table(d));
        if (at[digit(keys[0], d)] == n) continue;  // the same digit everywhere
        toPlaces(at, n);
        auto in = anywhere(from), out = anywhere(to);
        for (size_t i = 0; i < n; ++i) out[at[digit(in[i], d)]++] = in[i];
        std::swap(from, to);
    }
    if (from != a) std::memcpy(a, from, n * sizeof(T));
    if (differ & ((K(1) << shift) - 1))
        for (size_t i = 0, end; i < n; i = end) {
            for (end = i + 1; end < n && K(keys[end] ^ keys[i]) >> shift == 0; ++end) {}
            if (end > i + 1) sortKeys(a + i, end - i);
        }
}
template <class T> void radixKeys(T* a, size_t n, uint32_t* counters, T* spare) {
    auto finish = [=](T* part, size_t n) {
        if (n < 2500) sortKeys(part, n);
        else radixPart(part, n, counters, spare);
    };
    // More than the caches hold is halved first, which also keeps the counters within 32 bits.
    Halving<T, decltype(finish)>{(size_t(4) << 20) / sizeof(T), a, a + n, finish}.run(a, n, 2 * std::bit_width(n));
}

// The stable sorting permutation of n elements; key(i) is the key of element i, read anew for every digit.
template <class I, class Key> void radixIndex(I* dst, size_t n, I* counterTables, I* spare, Key key) {
    using K = decltype(key(0));
    using U = std::make_unsigned_t<K>;
    using D = Digits<sizeof(K)>;
    if (sizeof(K) <= 4 && n <= 600) {  // pairs of key and index
        int64_t pairs[600];
        for (size_t i = 0; i < n; ++i) pairs[i] = int64_t(key(i)) * (int64_t(1) << 32) + int64_t(i);
        sortKeys(pairs, n);
        for (size_t i = 0; i < n; ++i) anywhere(dst)[i] = I(uint32_t(pairs[i]));
        return;
    }
    auto digit = [=](size_t i, int d) {
        return size_t(U(U(key(i)) ^ U(U(1) << (8 * sizeof(U) - 1))) >> D::shift(d) & (D::values(d) - 1));
    };
    auto counters = anywhere(counterTables);
    std::memset(counterTables, 0, D::counters * sizeof(I));
    for (size_t i = 0; i < n; ++i)
#pragma GCC unroll 6
        for (int d = 0; d < D::count; ++d) ++counters[D::table(d) + digit(i, d)];
    I *from = nullptr, *to = dst;  // from: the index itself at first
    for (int d = 0; d < D::count; ++d) {
        auto at = anywhere(counterTables + D::table(d));
        if (size_t(at[digit(0, d)]) == n && (from || d + 1 < D::count)) continue;  // the same digit everywhere
        toPlaces(at, n);
        auto in = anywhere(from), out = anywhere(to);
        for (size_t j = 0; j < n; ++j) {
            const size_t i = from ? size_t(in[j]) : j;
            out[size_t(at[digit(i, d)]++)] = I(i);
        }
        from = to, to = to == dst ? spare : dst;
    }
    if (from != dst) std::memcpy(dst, from, n * sizeof(I));
}
