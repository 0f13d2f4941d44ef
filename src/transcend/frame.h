// The frame around every vector math kernel: checks, floating-point mode, the way through the
// arrays, and the few elements that a kernel's formula doesn't fit.
//
// A kernel is a type with two functions of the same arguments, sources first, then results:
//     struct Half {
//         // The formula, on a register of each array. Returns the mask of those lanes that it
//         // doesn't fit, or nothing if it fits them all.
//         Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const;
//         // One of those elements; `result` holds what the formula gave.
//         MathErrCode rare(float x, float& result) const;
//     };
//     constexpr FlavourTable<MathOfOne<float>> halves = {kernel<Half>, kernel<ExactHalf>, kernel<Half>};
// Kernels without special lanes need no `rare`. Complex sources come as ComplexLanes. A parameter
// of the whole call is a member of the kernel.
#pragma once

#include <algorithm>
#include <bit>
#include <limits>
#include <tuple>

#include "core/checks.h"
#include "core/element.h"
#include "core/float_mode.h"
#include "core/scalar.h"
#include "core/vec.h"
#include "transcend/vector_math.h"
#include "transcend/wide.h"

template <class T> struct ComplexLanes { Vec<T> re, im; };

namespace frame {

template <class T> inline constexpr size_t lanes = 16 / sizeof(Part<T>);

// A register's worth of an array, n elements of which exist. Sources are loaded, results stored.
template <class T> struct Lanes {
    Vec<T> v;
    void load(T*, size_t) {}
    void store(T* p, size_t n) const { n < lanes<T> ? v.storePart(p, n) : v.store(p); }
    T element(T*, int i) const { return v[i]; }
    void replace(int i, T value) { std::memcpy(reinterpret_cast<char*>(&v) + i * sizeof(T), &value, sizeof(T)); }
};
template <class T> struct Lanes<const T> {
    Vec<T> v;
    void load(const T* p, size_t n) { v = n < lanes<T> ? Vec<T>::loadPart(p, n) : Vec<T>::load(p); }
    void store(const T*, size_t) const {}
    T element(const T* p, int i) const { return anywhere(p)[i]; }
    void replace(int, T) {}
};
template <> struct Lanes<const Cplx64f> {
    ComplexLanes<double> v;
    void load(const Cplx64f* p, size_t n) {
        Vec<double> first = Vec<double>::load(parts(p)), last = Vec<double>::load(parts(p + n - 1));
        v = {evens(first, last), odds(first, last)};
    }
    void store(const Cplx64f*, size_t) const {}
    Cplx64f element(const Cplx64f* p, int i) const { return anywhere(p)[i]; }
    void replace(int, Cplx64f) {}
};

// Takes the lanes in `special` one by one. The sources still stand in their arrays.
template <class K, class... T>
[[gnu::noinline, gnu::cold]] ZolResult settle(K kernel, unsigned special, ZolResult status,
                                              std::tuple<Lanes<T>...>& x, T*... p) {
    for (; special; special &= special - 1) {
        int i = std::countr_zero(special);
        std::apply([&](auto&... l) {
            [&](auto... element) {
                if (MathErrCode code = kernel.rare(element...)) status = code;
                (l.replace(i, element), ...);
            }(l.element(p, i)...);
        }, x);
    }
    return status;
}

// Several registers of each array side by side, which hides the latency of a formula; the last
// one holds n elements.
template <size_t registers, class K, class... T>
[[gnu::always_inline]] inline ZolResult block(K kernel, ZolResult status, size_t n, T*... p) {
    constexpr size_t V = std::min({lanes<T>...});
    constexpr bool hasRare = requires { &K::rare; };
    std::tuple<Lanes<T>...> x[registers];
    unsigned special[registers], any = 0;
#pragma GCC unroll 8
    for (size_t k = 0; k < registers; ++k)
        std::apply([&](auto&... l) { (l.load(p + k * V, n), ...); }, x[k]);
#pragma GCC unroll 8
    for (size_t k = 0; k < registers; ++k)
        std::apply([&](auto&... l) {
            if constexpr (hasRare) any |= special[k] = unsigned(signBits(kernel.fast(l.v...))) & ((1u << n) - 1);
            else kernel.fast(l.v...);
        }, x[k]);
    if constexpr (hasRare)
        if (any) [[unlikely]]
            for (size_t k = 0; k < registers; ++k) {
                auto settled = x[k];  // a copy, so that the others can stay in their registers
                status = settle(kernel, special[k], status, settled, (p + k * V)...);
                x[k] = settled;
            }
#pragma GCC unroll 8
    for (size_t k = 0; k < registers; ++k)
        std::apply([&](auto&... l) { (l.store(p + k * V, n), ...); }, x[k]);
    return status;
}

}  // namespace frame

// Runs a kernel over n elements of the arrays: sources, then destinations.
template <class K, class... T>
ZolResult runKernel(K kernel, int n, T*... p) {
    if (ZolResult bad = firstError(length(n), pointers(p...))) return bad;
    FloatMode mode;
    if constexpr (!std::is_empty_v<K>) asm volatile("" : "+m"(kernel));  // no formula starts before the mode is set
    constexpr size_t V = std::min({frame::lanes<T>...}), registers = 4;
    ZolResult status = 0;
    size_t i = 0, end = size_t(n);
    for (; i + registers * V <= end; i += registers * V) status = frame::block<registers>(kernel, status, V, (p + i)...);
    for (; i < end; i += V) status = frame::block<1>(kernel, status, std::min(V, end - i), (p + i)...);
    return status;
}

// The same as functions for the FlavourTables: of one source, of two, with two destinations, with
// a parameter.
template <class K, class S, class D>
ZolResult kernel(const S* src, D* dst, int n) { return runKernel(K{}, n, src, dst); }
template <class K, class T>
ZolResult kernel(const T* a, const T* b, T* dst, int n) { return runKernel(K{}, n, a, b, dst); }
template <class K, class T>
ZolResult kernel(const T* src, T* first, T* second, int n) { return runKernel(K{}, n, src, first, second); }
template <class K, class T>
ZolResult kernel(const T* src, T* dst, int n, T parameter) { return runKernel(K{parameter}, n, src, dst); }

// --- What formulas are made of.
// c0 + x (c1 + x (c2 ...)), from the inside out.
template <class X> X polynomial(X, std::type_identity_t<X> last) { return last; }
template <class X, class... C> X polynomial(X x, std::type_identity_t<X> c0, C... more) {
    return c0 + x * polynomial(x, more...);
}

// The table's pairs that the lanes of an index ask for.
template <class T> struct Pairs { Vec<T> hi, lo; };
inline Pairs<float> look(const Pair<float>* table, Vec<int32_t> index) {
    auto row = [&](size_t lane) { return reinterpret_cast<const __m64*>(table + index[lane]); };
    Vec<float> low = _mm_loadh_pi(_mm_loadl_pi(_mm_setzero_ps(), row(0)), row(1));
    Vec<float> high = _mm_loadh_pi(_mm_loadl_pi(_mm_setzero_ps(), row(2)), row(3));
    return {evens(low, high), odds(low, high)};
}
inline Pairs<double> look(const Pair<double>* table, Vec<int64_t> index) {
    auto row = [&](size_t lane) { return Vec<double>::load(&table[index[lane]].hi); };
    return {evens(row(0), row(1)), odds(row(0), row(1))};
}
