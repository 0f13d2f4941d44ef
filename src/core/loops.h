// The element loops. A destination may be one of the sources itself; other overlap is the
// caller's fault. Vectors may start at any address.
#pragma once

#include <type_traits>

#include "core/element.h"
#include "core/vec.h"

// From this size on an output of its own goes past the caches.
inline constexpr size_t streamAbove = size_t(4) << 20;

// A complex constant as the lanes that meet the parts of a complex vector.
template <class C> requires isComplex<C> Vec<Part<C>> repeated(C value) {
    C both[16 / sizeof(C)];
    for (C& c : both) c = value;
    return Vec<Part<C>>::load(parts(both));
}

namespace loops {

// Whether to stream to dst: a large output that isn't one of the sources. An even number of lanes
// must lead to the first multiple of 16, so that pairs stay pairs.
template <class D, class... S>
bool streams(const D* dst, size_t n, const S*... src) {
    return n * sizeof(D) >= streamAbove && !((static_cast<const void*>(dst) == src) || ...) &&
           reinterpret_cast<uintptr_t>(dst) % (2 * sizeof(D)) == 0;
}

// dst[i] = op(src[i] ...) on elements: the compiler makes vectors of it.
template <class D, class Op, class... S>
void elements(size_t n, Op op, D* dst, const S*... src) {
    auto* d = anywhere(dst);
    [&](auto*... s) {
#pragma GCC ivdep
        for (size_t i = 0; i < n; ++i) d[i] = op(std::remove_cvref_t<decltype(*s)>(s[i])...);
    }(anywhere(src)...);
}

// The same with an operation on Vec<T>. The tail goes through it too and gets the same bits.
template <class T, class Op, class... S>
void vectors(size_t n, Op op, T* dst, const S*... src) {
    constexpr size_t V = Vec<T>::lanes;
    size_t i = 0;
    if (streams(dst, n, src...)) [[unlikely]] {
        if (size_t head = -reinterpret_cast<uintptr_t>(dst) % 16 / sizeof(T)) {
            op(Vec<S>::loadPart(src, head)...).storePart(dst, head);
            i = head;
        }
        for (; i + V <= n; i += V) op(Vec<S>::load(src + i)...).stream(dst + i);
        _mm_sfence();
    }
    for (; i + 4 * V <= n; i += 4 * V) {
#pragma GCC unroll 4
        for (size_t k = i; k < i + 4 * V; k += V) op(Vec<S>::load(src + k)...).store(dst + k);
    }
    for (; i + V <= n; i += V) op(Vec<S>::load(src + i)...).store(dst + i);
    if (i < n) op(Vec<S>::loadPart(src + i, n - i)...).storePart(dst + i, n - i);
}

}  // namespace loops

// dst[i] = op(src[i]) and dst[i] = op(a[i], b[i]).
template <class S, class D, class Op>
void each(const S* src, D* dst, size_t n, Op op) { loops::elements(n, op, dst, src); }
template <class A, class B, class D, class Op>
void each(const A* a, const B* b, D* dst, size_t n, Op op) { loops::elements(n, op, dst, a, b); }

// The same for operations on Vec<T>, one element type throughout.
template <class T, class Op>
void eachVec(const T* src, T* dst, size_t n, Op op) { loops::vectors(n, op, dst, src); }
template <class T, class Op>
void eachVec(const T* a, const T* b, T* dst, size_t n, Op op) { loops::vectors(n, op, dst, a, b); }
