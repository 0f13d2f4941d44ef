// Sums of floating-point vectors.
#include <functional>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

template <class T>
ZolResult add(const T* a, const T* b, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    eachVec(a, b, dst, size_t(len), std::plus{});
    return zolOk;
}

// Complex vectors are real ones of twice the length. They test the length first.
template <class T>
ZolResult addComplex(const T* a, const T* b, T* dst, int len) {
    if (ZolResult bad = firstError(length(len), pointers(a, b, dst))) return bad;
    eachVec(parts(a), parts(b), parts(dst), 2 * size_t(len), std::plus{});
    return zolOk;
}

template <class T>
ZolResult addConstant(const T* src, T val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    if (val == 0) copy(src, dst, size_t(len));  // also keeps -0, which a sum would turn to +0
    else eachVec(src, dst, size_t(len), [val](Vec<T> x) { return x + val; });
    return zolOk;
}

template <class C>
ZolResult addComplexConstant(const C* src, C val, C* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachVec(parts(src), parts(dst), 2 * size_t(len), [val = repeated(val)](auto x) { return x + val; });
    return zolOk;
}

}  // namespace

#define ADD(name, T, add) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { return add(pSrc1, pSrc2, pDst, len); } \
    ENTRY(ZolResult, name##_I)(const T* pSrc, T* pSrcDst, int len) { return add(pSrc, pSrcDst, pSrcDst, len); }
ADD(zolsAdd_32f, float, add)
ADD(zolsAdd_64f, double, add)
ADD(zolsAdd_32fc, Cplx32f, addComplex)
ADD(zolsAdd_64fc, Cplx64f, addComplex)

#define ADD_CONSTANT(name, T, add) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len) { return add(pSrc, val, pDst, len); } \
    ENTRY(ZolResult, name##_I)(T val, T* pSrcDst, int len) { return add(pSrcDst, val, pSrcDst, len); }
ADD_CONSTANT(zolsAddC_32f, float, addConstant)
ADD_CONSTANT(zolsAddC_64f, double, addConstant)
ADD_CONSTANT(zolsAddC_32fc, Cplx32f, addComplexConstant)
ADD_CONSTANT(zolsAddC_64fc, Cplx64f, addComplexConstant)
