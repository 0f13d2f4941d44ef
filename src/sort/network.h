// Sorting networks on registers of keys: one column per lane. Nothing in them depends on the data.
#pragma once

#include <algorithm>
#include <utility>

#include "core/vec.h"

#define IN_NETWORK [[gnu::always_inline]] inline
#define EACH_ROW _Pragma("GCC unroll 16")

template <class V> IN_NETWORK void order(V& a, V& b) {
    V low = min(a, b);
    b = max(a, b), a = low;
}

// Rows that rise and then fall, or the reverse (bitonic). One half after the other, so that they stay in registers.
template <size_t n, class V> IN_NETWORK void mergeRows(V* v) {
    if constexpr (n > 1) {
        EACH_ROW for (size_t i = 0; i < n / 2; ++i) order(v[i], v[i + n / 2]);
        mergeRows<n / 2>(v), mergeRows<n / 2>(v + n / 2);
    }
}
template <size_t n, class V> IN_NETWORK void sortRows(V* v) {
    if constexpr (n > 1) {
        sortRows<n / 2>(v), sortRows<n / 2>(v + n / 2);
        EACH_ROW for (size_t i = 0; i < n / 2; ++i) order(v[i], v[n - 1 - i]);
        mergeRows<n / 2>(v), mergeRows<n / 2>(v + n / 2);
    }
}
// The same for columns that don't fit the registers: they stay in memory.
template <size_t n, class V> requires(n > 16) void mergeRows(V* v) {
    for (size_t i = 0; i < n / 2; ++i) order(v[i], v[i + n / 2]);
    mergeRows<n / 2>(v), mergeRows<n / 2>(v + n / 2);
}
template <size_t n, class V> requires(n > 16) void sortRows(V* v) {
    sortRows<n / 2>(v), sortRows<n / 2>(v + n / 2);
    for (size_t i = 0; i < n / 2; ++i) order(v[i], v[n - 1 - i]);
    mergeRows<n / 2>(v), mergeRows<n / 2>(v + n / 2);
}

// Lane i ^ x in lane i.
template <size_t x, class T> Vec<T> crossed(Vec<T> a) {
    typedef uint8_t Bytes __attribute__((vector_size(16)));
    return [=]<int... i>(std::integer_sequence<int, i...>) {
        return Vec<T>(
            typename Vec<T>::Reg(__builtin_shufflevector(Bytes(a.v), Bytes(a.v), (i ^ int(x * sizeof(T)))...)));
    }(std::make_integer_sequence<int, 16>());
}
// Lane i of b where i & x, of a elsewhere.
template <size_t x, class T> Vec<T> mixed(Vec<T> a, Vec<T> b) {
    typedef uint8_t Bytes __attribute__((vector_size(16)));
    return [=]<int... i>(std::integer_sequence<int, i...>) {
        return Vec<T>(typename Vec<T>::Reg(
            __builtin_shufflevector(Bytes(a.v), Bytes(b.v), (i & int(x * sizeof(T)) ? i + 16 : i)...)));
    }(std::make_integer_sequence<int, 16>());
}

template <size_t rows, size_t d, class V> IN_NETWORK void mergeLanes(V* v) {
    if constexpr (d > 0) {
        EACH_ROW for (size_t i = 0; i < rows; ++i) {
            V other = crossed<d>(v[i]);
            v[i] = mixed<d>(min(v[i], other), max(v[i], other));
        }
        mergeLanes<rows, d / 2>(v);
    }
}
// From w/2 sorted columns to w, until all lanes are one column.
template <size_t rows, size_t w, class V> IN_NETWORK void mergeColumns(V* v) {
    if constexpr (w <= V::lanes) {
        EACH_ROW for (size_t i = 0; i < rows / 2; ++i) {
            V a = v[i], b = crossed<w - 1>(v[rows - 1 - i]), low = mixed<w / 2>(a, b), high = mixed<w / 2>(b, a);
            order(low, high);
            v[i] = mixed<w / 2>(low, high), v[rows - 1 - i] = crossed<w - 1>(mixed<w / 2>(high, low));
        }
        mergeLanes<rows, w / 4>(v), mergeRows<rows>(v), mergeColumns<rows, 2 * w>(v);
    }
}

// size · size lanes, size <= lanes: rows become columns.
template <size_t size, class V> IN_NETWORK void transpose(V* v) {
#pragma GCC unroll 4
    for (size_t s = 1; s < size; s *= 2) {
        V t[size];
        EACH_ROW for (size_t i = 0; i < size; ++i) t[i] = v[i];
        EACH_ROW for (size_t i = 0; i < size / 2; ++i)
            v[2 * i] = interleaveLow(t[i], t[i + size / 2]), v[2 * i + 1] = interleaveHigh(t[i], t[i + size / 2]);
    }
}

// Sorts rows · lanes keys.
template <size_t rows, class T> [[gnu::noinline]] void sortBlock(T* a) {
    using V = Vec<T>;
    constexpr size_t lanes = V::lanes, square = std::min(rows, lanes);
    V v[rows];
    EACH_ROW for (size_t i = 0; i < rows; ++i) v[i] = V::load(a + i * lanes);
    sortRows<rows>(v);
    mergeColumns<rows, 2>(v);
    EACH_ROW for (size_t g = 0; g < rows; g += square) {
        transpose<square>(v + g);
        EACH_ROW for (size_t i = 0; i < square; ++i) v[g + i].store(a + g + i * std::max(rows, lanes));
    }
}
