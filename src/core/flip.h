// Vectors in reverse order, with an operation on the way.
#pragma once

#include <array>

#include "core/loops.h"

namespace loops {

// The first `bytes` of a register with the order of their elements reversed; each keeps its bytes.
template <size_t size, class L> Vec<L> reversed(Vec<L> v, size_t bytes = 16) {
    constexpr auto order = [] {
        std::array<int8_t, 16> at{};
        for (size_t i = 0; i < 16; ++i) at[i] = int8_t((15 - i) ^ (size - 1));
        return at;
    }();
    return shuffleBytes(v, Vec<int8_t>::load(order.data()) - int8_t(16 - bytes));
}

}  // namespace loops

// dst[i] = op(src[n - 1 - i]), with an operation on Vec of the elements' parts. The vectors must not overlap.
template <class T, class Op> void flip(const T* src, T* dst, size_t n, Op op) {
    using V = Vec<Part<T>>;
    constexpr size_t step = 16 / sizeof(T);
    if (n < step) {
        size_t bytes = n * sizeof(T);
        V v = loops::reversed<sizeof(T)>(V(typename V::Reg(loadBytes(src, bytes))), bytes);
        storeBytes(dst, __m128i(op(v).v), bytes);
        return;
    }
    auto block = [&](const T* from) { return op(loops::reversed<sizeof(T)>(V::load(parts(from)))); };
    const T* from = src + (n - step);  // goes down while `to` goes up
    T *to = dst, *last = dst + (n - step);
    if (loops::streams(parts(dst), n * sizeof(T) / sizeof(Part<T>), parts(src))) [[unlikely]] {
        block(from).store(parts(to));
        size_t head = -reinterpret_cast<uintptr_t>(dst) % 16 / sizeof(T);
        for (from -= head, to += head; to <= last; from -= step, to += step) block(from).stream(parts(to));
        endStreams();
    }
    for (; to + 3 * step <= last; from -= 4 * step, to += 4 * step) {
#pragma GCC unroll 4
        for (size_t k = 0; k < 4 * step; k += step) block(from - k).store(parts(to + k));
    }
    for (; to <= last; from -= step, to += step) block(from).store(parts(to));
    if (to < last + step) block(src).store(parts(last));
}

// The same in place.
template <class T> void flip(T* srcDst, size_t n) {
    constexpr size_t size = sizeof(T), step = 16 / size;
    using V = Vec<uint8_t>;
    auto bytesOf = [](T* p) { return reinterpret_cast<uint8_t*>(p); };
    auto swap = [&](T* a, T* b) {
        V front = loops::reversed<size>(V::load(bytesOf(a))), back = loops::reversed<size>(V::load(bytesOf(b)));
        back.store(bytesOf(a)), front.store(bytesOf(b));
    };
    T *first = srcDst, *end = srcDst + n;
#pragma GCC unroll 2
    for (; size_t(end - first) >= 2 * step; first += step, end -= step) swap(first, end - step);
    // Two blocks that overlap agree on what they share.
    size_t bytes = size_t(end - first) * size;
    if (bytes >= 16) swap(first, end - step);
    else if (bytes > size) storeBytes(first, loops::reversed<size>(V(loadBytes(first, bytes)), bytes), bytes);
}
