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
//         // If there is one: a second formula for registers in which lanes are left, for all that it
//         // fits. Returns the mask of the others.
//         Vec<int32_t> second(Vec<int32_t> left, Vec<float> x, Vec<float>& result) const;
//     };
//     constexpr FlavourTable<MathOfOne<float>> halves = {kernel<Half>, kernel<ExactHalf>, kernel<Half>};
// Kernels without special lanes need no `rare`. A complex array comes as two arguments, re and im. A
// parameter of the whole call is a member of the kernel. A constant `registers` sets how many registers
// it takes side by side. Over each kernel stands its largest error, measured in units in the last place.
#pragma once

#include <algorithm>
#include <bit>
#include <cerrno>
#include <tuple>

#include "core/checks.h"
#include "core/element.h"
#include "core/float_mode.h"
#include "core/loops.h"
#include "core/scalar.h"
#include "core/vec.h"
#include "transcend/float128.h"
#include "transcend/vector_math.h"

namespace frame {

template <class T> inline constexpr size_t lanes = 16 / sizeof(Part<T>);

// A register's worth of an array, n elements of which exist: what a kernel gets of it. Sources are
// loaded, results stored.
template <class T> struct Lanes {
    Vec<T> v;
    auto arguments() { return std::tie(v); }
    void load(T*, size_t) {}
    void load(const T* p, size_t n) { v = n < lanes<T> ? Vec<T>::loadPart(p, n) : Vec<T>::load(p); }
    void store(const T*, size_t) const {}
    void store(T* p, size_t n) const { n < lanes<T> ? v.storePart(p, n) : v.store(p); }
};
template <class C> requires isComplex<C> struct Lanes<C> {
    using Samples = Block<C, lanes<C>>;
    Vec<Part<C>> re, im;
    auto arguments() { return std::tie(re, im); }
    void load(C*, size_t) {}
    void load(const C* p, size_t n) {
        Samples z = n < lanes<C> ? Samples::loadPart(p, n) : Samples::load(p);
        re = evens(z[0], z[1]), im = odds(z[0], z[1]);
    }
    void store(const C*, size_t) const {}
    void store(C* p, size_t n) const {
        Samples z = {interleaveLow(re, im), interleaveHigh(re, im)};
        n < lanes<C> ? z.storePart(p, n) : z.store(p);
    }
};

// One register of each array: load, hand the registers to a function as its arguments, store.
template <class... T> struct Slice {
    static constexpr size_t length = std::min({lanes<T>...});
    std::tuple<Lanes<std::remove_const_t<T>>...> all;

    void load(size_t n, T*... p) { std::apply([&](auto&... x) { (x.load(p, n), ...); }, all); }
    void store(size_t n, T*... p) { std::apply([&](auto&... x) { (x.store(p, n), ...); }, all); }
    auto pass(auto function) {
        return std::apply([&](auto&... x) { return std::apply(function, std::tuple_cat(x.arguments()...)); }, all);
    }
};

// How many registers of each array a kernel takes side by side.
template <class K> inline constexpr size_t registers = 4;
template <class K> requires requires { K::registers; } inline constexpr size_t registers<K> = K::registers;

template <class K> inline constexpr bool hasRare = requires { &K::rare; };

template <class T> void replace(Vec<T>& v, int lane, T value) {
    std::memcpy(reinterpret_cast<char*>(&v) + lane * sizeof(T), &value, sizeof(T));
}

// The formula, then the special lanes among the first n one by one.
template <class K, class... V>
ZolResult settle(K kernel, ZolResult status, size_t n, V&... v) {
    auto left = kernel.fast(v...);
    if constexpr (requires { &K::second; })
        if (any(left)) left = kernel.second(left, v...);
    for (unsigned special = unsigned(signBits(left)) & ((1u << n) - 1); special; special &= special - 1) {
        int i = std::countr_zero(special);
        [&](auto... element) {
            int callersErrno = errno;  // functions of the C library set it
            if (MathErrCode code = kernel.rare(element...)) status = code;
            errno = callersErrno;
            (replace(v, i, element), ...);
        }(v[i]...);
    }
    return status;
}

// One register of each array, n elements of it.
template <class K, class... T>
ZolResult single(K kernel, ZolResult status, size_t n, T*... p) {
    Slice<T...> slice;
    slice.load(n, p...);
    if constexpr (hasRare<K>) status = slice.pass([&](auto&... v) { return settle(kernel, status, n, v...); });
    else slice.pass([&](auto&... v) { kernel.fast(v...); });
    slice.store(n, p...);
    return status;
}

// Several registers of each array side by side, which hides the latency of a formula. Writes
// nothing and returns false if it doesn't fit all elements.
template <class K, class... T>
[[gnu::always_inline]] inline bool several(K kernel, T*... p) {
    constexpr size_t V = Slice<T...>::length;
    Slice<T...> slices[registers<K>];
    int special = 0;
#pragma GCC unroll 8
    for (size_t k = 0; k < registers<K>; ++k) {
        slices[k].load(V, (p + k * V)...);
        if constexpr (hasRare<K>) special |= slices[k].pass([&](auto&... v) { return signBits(kernel.fast(v...)); });
        else slices[k].pass([&](auto&... v) { kernel.fast(v...); });
    }
    if (special) [[unlikely]] return false;
#pragma GCC unroll 8
    for (size_t k = 0; k < registers<K>; ++k) slices[k].store(V, (p + k * V)...);
    return true;
}

}  // namespace frame

// Runs a kernel over n elements of the arrays: sources, then destinations.
template <class K, class... T>
ZolResult runKernel(K kernel, int n, T*... p) {
    if (ZolResult bad = firstError(length(n), pointers(p...))) return bad;
    FloatMode mode;
    if constexpr (!std::is_empty_v<K>) asm volatile("" : "+m"(kernel));  // no formula starts before the mode is set
    constexpr size_t V = frame::Slice<T...>::length, together = frame::registers<K> * V;
    ZolResult status = 0;
    for (size_t i = 0, end = size_t(n); i < end;) {
        while (end - i >= together && frame::several(kernel, (p + i)...)) i += together;
        for (size_t next = std::min(end, i + together); i < next; i += V)
            status = frame::single(kernel, status, std::min(V, end - i), (p + i)...);
    }
    return status;
}

// The same as functions for the FlavourTables: of one source, of two, with two destinations.
template <class K, class S, class D>
ZolResult kernel(const S* src, D* dst, int n) { return runKernel(K{}, n, src, dst); }
template <class K, class T>
ZolResult kernel(const T* a, const T* b, T* dst, int n) { return runKernel(K{}, n, a, b, dst); }
template <class K, class T>
ZolResult kernel(const T* src, T* first, T* second, int n) { return runKernel(K{}, n, src, first, second); }

// --- What formulas are made of.
// The lanes beyond ±limit, infinities and NaNs among them.
template <class T> Vec<typename Vec<T>::Int> beyond(Vec<T> x, std::type_identity_t<T> limit) {
    using Int = typename Vec<T>::Int;
    return as<Int>(abs(x)) > std::bit_cast<Int>(limit);
}

// All but positive normal numbers: what logarithms can't take as it is.
inline Vec<int32_t> notPositiveNormal(Vec<float> x) { return as<int32_t>(x) + 0x7F800000 > -0x1000001; }
inline Vec<int64_t> notPositiveNormal(Vec<double> x) {
    return as<int64_t>(as<int32_t>(x) + 0x7FF00000 > -0x200001);  // the sign bit tells
}

// The exponent k of x = 2^k m, where m begins at the number from 1/2 to 1 that has these bits; less a
// power of two that x was scaled by.
inline Vec<double> exponent(Vec<double> x, int64_t first, double scaledBy = 0) {
    Vec<int64_t> fromFirst = as<int64_t>(x) + (std::bit_cast<int64_t>(1.0) - first);
    Vec<double> biased = as<double>(as<int64_t>(as<uint64_t>(fromFirst) >> 52) | std::bit_cast<int64_t>(0x1p52));
    return biased - (0x1p52 + 1023 + scaledBy);
}

// The first 26 bits. The product of two heads has no rounding error.
inline Vec<double> head(Vec<double> x) { return as<double>(as<int64_t>(x) & (int64_t(-1) << 27)); }

// c0 + x (c1 + x (c2 ...)), from the inside out.
template <class X> X polynomial(X, std::type_identity_t<X> last) { return last; }
template <class X, class... C> X polynomial(X x, std::type_identity_t<X> c0, C... more) {
    return c0 + x * polynomial(x, more...);
}

// The entries of a table that the lanes of an index ask for.
inline Vec<double> look(const double* table, Vec<int64_t> index) {
    return _mm_loadh_pd(_mm_load_sd(table + index[0]), table + index[1]);
}
inline Vec<float> look(const float* table, Vec<int32_t> index) {
    return _mm_setr_ps(table[index[0]], table[index[1]], table[index[2]], table[index[3]]);
}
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
// Rows of more columns: Rows rows(table, index); rows[&Row::column].
template <class Row> struct Rows {
    const Row &first, &second;
    Rows(const Row* table, Vec<int64_t> index) : first(table[index[0]]), second(table[index[1]]) {}
    Vec<double> operator[](double Row::*column) const {
        return _mm_loadh_pd(_mm_load_sd(&(first.*column)), &(second.*column));
    }
};
