// Sums and differences of vectors of any type but 64-bit integers.
#pragma once

#include <climits>

#include "core/checks.h"
#include "core/exact.h"

struct Plus {
    static constexpr bool zeroCopies = true;
    static constexpr int longestComplex = INT_MAX;
    template <class T> auto operator()(Vec<T> a, Vec<T> b) const {
        if constexpr (std::is_floating_point_v<T>) return addInOrder(b, a);
        else return Sum(a, b);
    }
};
struct Minus {  // the first operand is subtracted from the second
    static constexpr bool zeroCopies = true;
    static constexpr int longestComplex = INT_MAX / 2;
    template <class T> auto operator()(Vec<T> a, Vec<T> b) const {
        if constexpr (std::is_floating_point_v<T>) return b - a;
        else return Difference(b, a);
    }
};
struct ReverseMinus {
    static constexpr bool zeroCopies = false;
    template <class T> auto operator()(Vec<T> a, Vec<T> b) const { return Minus{}(b, a); }
};
template <class Op, class P> struct WithConstant {  // the first operand; the same type for real and complex vectors
    Vec<P> val;
    auto operator()(Vec<P> x) const { return Op{}(val, x); }
};

// For len elements, part by part. Floating-point results are never scaled.
template <class T, class Op, class... S> void combineParts(int len, int scaleFactor, Op op, T* dst, const S*... src) {
    using P = Part<T>;
    size_t n = size_t(len) * (isComplex<T> ? 2 : 1);
    if constexpr (std::is_floating_point_v<P>) eachVec(n, op, parts(dst), parts(src)...);
    else eachScaled<std::numeric_limits<P>::digits + 1>(scaleFactor, n, op, parts(dst), parts(src)...);
}

// dst[i] = op(a[i], b[i]). Complex vectors test the length first.
template <class Op, class T>
ZolResult combine(const T* a, const T* b, T* dst, int len, int scaleFactor = 0) {
    if constexpr (isComplex<T>) {
        ZolResult tooLong = require(len <= Op::longestComplex, zolErrBadLength);
        if (ZolResult bad = firstError(length(len), pointers(a, b, dst), tooLong)) return bad;
    } else {
        if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    }
    combineParts(len, scaleFactor, Op{}, dst, a, b);
    return zolOk;
}

// dst[i] = op(val, src[i]).
template <class Op, class T>
ZolResult combineConstant(T val, const T* src, T* dst, int len, int scaleFactor = 0) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    if constexpr (!isComplex<T> && Op::zeroCopies) {
        if (val == 0 && scaleFactor == 0) {
            copy(src, dst, size_t(len));  // also keeps -0, which a sum would turn to +0
            return zolOk;
        }
    }
    using P = Part<T>;
    Vec<P> constant = repeated(val);
    if constexpr (std::is_same_v<Op, Minus> && std::is_integral_v<P> && std::is_signed_v<P>) {
        // As a sum with -val, whose bounds don't depend on the element: up to twice as fast.
        if (!any(constant == std::numeric_limits<P>::min())) {
            combineParts(len, scaleFactor, WithConstant<Plus, P>{-constant}, dst, src);
            return zolOk;
        }
    }
    combineParts(len, scaleFactor, WithConstant<Op, P>{constant}, dst, src);
    return zolOk;
}
