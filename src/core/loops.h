// The element loops. A destination may be one of the sources itself; where they overlap otherwise, no store may reach
// what is still to be read. Vectors may start at any address.
#pragma once

#include <algorithm>

#include "core/element.h"
#include "core/vec.h"

// From this size on, an output that overlaps no source bypasses the caches. With sanitizers almost all do, so that
// every test covers that path, too.
#ifdef ZOLS_STREAM_ABOVE
inline constexpr size_t streamAbove = ZOLS_STREAM_ABOVE;
#else
inline constexpr size_t streamAbove = size_t(4) << 20;
#endif

// A constant in all lanes; of a complex one, its parts in turn.
template <class T> requires(!isComplex<T>) Vec<T> repeated(T value) { return value; }
template <class C> requires isComplex<C> Vec<Part<C>> repeated(C value) {
    return interleaveLow(Vec<Part<C>>(value.re), Vec<Part<C>>(value.im));
}

// N elements in registers. Loops over types of different width take the same number of elements of each; the narrowest
// fills at least one register.
template <class T, size_t N> struct Block {
    using V = Vec<Part<T>>;
    static constexpr size_t registers = N * sizeof(T) / 16, each = 16 / sizeof(T);
    static_assert(registers > 0);

    V v[registers];
    V& operator[](size_t i) { return v[i]; }

    static Block load(const T* p) {
        Block b;
        for (size_t i = 0; i < registers; ++i) b[i] = V::load(parts(p + i * each));
        return b;
    }
    static Block filled(T value) {
        Block b;
        for (V& x : b.v) x = repeated(value);
        return b;
    }
    void store(T* p) const {
        for (size_t i = 0; i < registers; ++i) v[i].store(parts(p + i * each));
    }
    void stream(T* p) const {  // like Vec's
        for (size_t i = 0; i < registers; ++i) v[i].stream(parts(p + i * each));
    }
    // The first n elements, 0 < n < N. The others repeat some of them, so that no formula meets a value that the
    // caller didn't pass: Block<float, 8>::loadPart(p, 5) holds p[0] … p[3], then p[4] four times.
    static Block loadPart(const T* p, size_t n) {
        using Whole = Vec<typename IntOf<std::min<size_t>(sizeof(T), 8)>::type>;  // a complex element is one lane
        using Lane = typename Whole::Lane;
        const size_t rest = n % each;
        V last = rest ? as<Part<T>>(Whole::loadPart(reinterpret_cast<const Lane*>(p + n - rest), rest))
                      : V::load(parts(p + n - each));
        Block b;
        for (size_t i = 0; i < registers; ++i) b[i] = n >= (i + 1) * each ? V::load(parts(p + i * each)) : last;
        return b;
    }
    void storePart(T* p, size_t n) const {
        const size_t rest = n % each;
        V last = v[0];
        for (size_t i = 0; i + 1 < registers; ++i)
            if (n >= (i + 1) * each) v[i].store(parts(p + i * each)), last = v[i + 1];
        if (rest) last.storePart(parts(p + n - rest), rest * sizeof(T) / sizeof(Part<T>));
    }
    [[gnu::always_inline]] void storeUpTo(T* p, size_t n) const { n < N ? storePart(p, n) : store(p); }
};

// Whether two vectors share no byte.
template <class A, class B> bool apart(const A* a, size_t aLength, const B* b, size_t bLength) {
    const auto x = reinterpret_cast<uintptr_t>(a), y = reinterpret_cast<uintptr_t>(b);
    return y - x >= aLength * sizeof(A) && x - y >= bLength * sizeof(B);  // what lies before wraps around to far behind
}

namespace loops {

// Whether to stream to dst: a large output that overlaps no source, as streaming rereads some elements after its first
// and last stores. The next multiple of 16 must be an even number of lanes away, so that pairs stay pairs.
template <class D, class... S>
bool streams(const D* dst, size_t n, const S*... src) {
    return n * sizeof(D) >= streamAbove && (apart(dst, n, src, n) && ...) &&
           (sizeof(D) == 3 || reinterpret_cast<uintptr_t>(dst) % (2 * sizeof(Part<D>)) == 0);
}
// The number of elements up to there.
template <class D> size_t toAligned(const D* dst) {
    size_t bytes = -reinterpret_cast<uintptr_t>(dst) % 16;
    return sizeof(D) == 3 ? bytes * 11 % 16 : bytes / sizeof(D);  // 3 · 11 = 33
}

// The work of eachVec and eachBlock. The tail goes through op too and gets the same bits.
template <size_t N, size_t unrolled, class D, class Op, class... S>
Op blocks(size_t n, Op op, D* dst, const S*... src) {
    if (n < N) {
        if (n) op(Block<S, N>::loadPart(src, n)...).storePart(dst, n);
        return op;
    }
    size_t i = 0;
    if (streams(dst, n, src...)) {
        if (size_t head = toAligned(dst)) op(Block<S, N>::load(src)...).store(dst), i = head;
        for (; i + 2 * N <= n; i += 2 * N)  // two per round: with one, long operations can't keep up with memory
#pragma GCC unroll 2
            for (size_t k = 0; k < 2 * N; k += N) op(Block<S, N>::load(src + i + k)...).stream(dst + i + k);
        endStreams();
    }
    // The last N elements are read before those ahead of them are written: dst may be where they are.
    const size_t end = n - N;
    [&](Block<S, N>... last) __attribute__((always_inline)) {
        if (unrolled > 1)
            for (; i + unrolled * N <= n; i += unrolled * N) {
#pragma GCC unroll 8
                for (size_t k = 0; k < unrolled * N; k += N) op(Block<S, N>::load(src + i + k)...).store(dst + i + k);
            }
        for (; i < end; i += N) op(Block<S, N>::load(src + i)...).store(dst + i);
        if (i < n) op(last...).store(dst + end);
    }(Block<S, N>::load(src + end)...);
    return op;
}

}  // namespace loops

// All loops take their arguments in this order: how many, what to do, where to, from where.

// dst[i] = op(src[i] ...) on elements, or op(i) without a source: the compiler vectorises the loop.
template <class D, class Op, class... S>
void each(size_t n, Op op, D* dst, const S*... src) {
#pragma GCC ivdep
    for (size_t i = 0; i < n; ++i) {
        if constexpr (sizeof...(S) == 0) anywhere(dst)[i] = op(i);
        else anywhere(dst)[i] = op(S(anywhere(src)[i])...);
    }
}

// The same with an operation on Vec<T>, one element type throughout. Eight registers per round: with four, a loop's
// speed depends on its alignment.
template <class T, class Op, class... S>
void eachVec(size_t n, Op op, T* dst, const S*... src) {
    constexpr size_t N = Vec<T>::lanes;
    // By value: otherwise op's members would be reloaded after every store.
    loops::blocks<N, 8>(n, [op](Block<S, N>... x) { return Block<T, N>{op(x[0]...)}; }, dst, src...);
}

// The same for types of different width, N elements of each at a time: op takes and gives Block<T, N>. It may meet an
// element twice. Like std::for_each it returns op, whose members stay in registers on the way. Long operations do
// without the unrolled loop.
//     eachBlock<8>(n, [](Block<int16_t, 8> x) { return widened<float>(x); }, dst, src);
template <size_t N, size_t unrolled = 0, class D, class Op, class... S>
Op eachBlock(size_t n, Op op, D* dst, const S*... src) {
    return loops::blocks<N, unrolled ? unrolled : Block<D, N>::registers == 1 ? 4 : 1>(n, op, dst, src...);
}
