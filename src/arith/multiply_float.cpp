// Products of floating-point vectors.
#include "arith/complex_product.h"
#include "core/checks.h"
#include "core/entry.h"

namespace {

// Multiplies float, double and complex vectors element by element or by one constant. The macros
// at the end generate the entries in pairs, one with a destination of its own and one that
// overwrites a source vector. Both call a helper that checks pointers and length before the loop
// runs. In place, the loop gets one address as both source and destination, so it must read
// elements before it overwrites them.
template <class T>
ZolResult multiply(const T* a, const T* b, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    // Lane-by-lane products would pair real with real and imaginary with imaginary parts, so
    // complex types need a loop of their own.
    if constexpr (isComplex<T>) multiplyComplex(a, b, dst, size_t(len));
    else eachVec(size_t(len), [](Vec<T> x, Vec<T> y) { return x * y; }, dst, a, b);
    return zolOk;
}

ZolResult multiplyRealByComplex(const float* a, const Cplx32f* b, Cplx32f* dst, int len) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    eachBlock<4>(size_t(len), [](Block<float, 4> x, Block<Cplx32f, 4> z) {
        // Doubling each real factor, x0 x0 x1 x1, lines it up with both parts of its complex
        // number; four floats thus serve two vectors of z.
        return Block<Cplx32f, 4>{interleaveLow(x[0], x[0]) * z[0], interleaveHigh(x[0], x[0]) * z[1]};
    }, dst, a, b);
    return zolOk;
}

template <class T>
ZolResult multiplyConstant(const T* src, T val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    multiplyByConstant(src, val, dst, size_t(len));
    return zolOk;
}

}  // namespace

#define MULTIPLY(name, inPlace, A, T, multiply) \
    ENTRY(ZolResult, name)(const A* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return multiply(pSrc1, pSrc2, pDst, len); \
    } \
    ENTRY(ZolResult, inPlace)(const A* pSrc, T* pSrcDst, int len) { return multiply(pSrc, pSrcDst, pSrcDst, len); }
MULTIPLY(zolsMul_32f, zolsMul_32f_I, float, float, multiply)
MULTIPLY(zolsMul_64f, zolsMul_64f_I, double, double, multiply)
MULTIPLY(zolsMul_32fc, zolsMul_32fc_I, Cplx32f, Cplx32f, multiply)
MULTIPLY(zolsMul_64fc, zolsMul_64fc_I, Cplx64f, Cplx64f, multiply)
MULTIPLY(zolsMul_32f32fc, zolsMul_32f32fc_I, float, Cplx32f, multiplyRealByComplex)

#define MULTIPLY_CONSTANT(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len) { return multiplyConstant(pSrc, val, pDst, len); } \
    ENTRY(ZolResult, inPlace)(T val, T* pSrcDst, int len) { return multiplyConstant(pSrcDst, val, pSrcDst, len); }
MULTIPLY_CONSTANT(zolsMulC_32f, zolsMulC_32f_I, float)
MULTIPLY_CONSTANT(zolsMulC_64f, zolsMulC_64f_I, double)
MULTIPLY_CONSTANT(zolsMulC_32fc, zolsMulC_32fc_I, Cplx32f)
MULTIPLY_CONSTANT(zolsMulC_64fc, zolsMulC_64fc_I, Cplx64f)
