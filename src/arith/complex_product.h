// The complex product in interleaved lanes, for formulas with nothing else in them. Longer ones take Split of
// core/complex.h, whose product gives the same bits.
#pragma once

#include "core/copy.h"
#include "core/loops.h"

// Lanes are complex numbers, real part first. Four products, each rounded, then one sum a part:
// (ar br - ai bi, ai br + ar bi).
template <class T> Vec<T> complexProduct(Vec<T> a, Vec<T> b) {
    return subAdd(a * realParts(b), swapPairs(a) * imagParts(b));
}
// The same added to d, which joins the first products: ((ar br + dr) - ai bi, (ai br + di) + ar bi).
template <class T> Vec<T> addComplexProduct(Vec<T> a, Vec<T> b, Vec<T> d) {
    return subAdd(a * realParts(b) + d, swapPairs(a) * imagParts(b));
}
// a times the conjugate of b: (ar br + ai bi, ai br - ar bi).
template <class T> Vec<T> conjugateProduct(Vec<T> a, Vec<T> b) {
    return subAdd(a * realParts(b), swapPairs(a) * -imagParts(b));
}

// dst[i] = a[i] b[i] for n complex elements; dst may be a or b.
template <class C> void multiplyComplex(const C* a, const C* b, C* dst, size_t n) {
    eachVec(2 * n, [](auto x, auto y) { return complexProduct(x, y); }, parts(dst), parts(a), parts(b));
}

// dst[i] = src[i] val for n elements, real or complex; dst may be src.
template <class T> void multiplyByConstant(const T* src, T val, T* dst, size_t n) {
    if constexpr (isComplex<T>) {
        eachVec(2 * n, [val = repeated(val)](auto x) { return complexProduct(x, val); }, parts(dst), parts(src));
    } else {
        if (val == 1) copy(src, dst, n);
        else if (val == 0) zero(dst, n);  // over infinities and NaNs too
        else eachVec(n, [val](Vec<T> x) { return x * val; }, dst, src);
    }
}

// pDst = pSrcA times the conjugate of pSrcB: spectra of real signals in Pack form, len reals each.
// Unchecked; len is at least 1, and pDst may be one of the sources.
void q5_ownsMulPackConj_32f(const float* pSrcA, const float* pSrcB, float* pDst, int len);
void q5_ownsMulPackConj_64f(const double* pSrcA, const double* pSrcB, double* pDst, int len);
