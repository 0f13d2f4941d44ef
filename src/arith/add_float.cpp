// Sums and differences of floating-point vectors.
#include <climits>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

struct Sum {
    static constexpr int longestComplex = INT_MAX;
    template <class X> X operator()(X a, X b) const { return a + b; }
};
struct Difference {  // from the second source
    static constexpr int longestComplex = INT_MAX / 2;
    template <class X> X operator()(X a, X b) const { return b - a; }
};
struct ReverseDifference {
    template <class X> X operator()(X a, X b) const { return a - b; }
};

template <class Op, class T>
ZolResult combine(const T* a, const T* b, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    eachVec(a, b, dst, size_t(len), Op{});
    return zolOk;
}

// Complex vectors are real ones of twice the length. They test the length first.
template <class Op, class T>
ZolResult combineComplex(const T* a, const T* b, T* dst, int len) {
    if (ZolResult bad = firstError(length(len), pointers(a, b, dst), require(len <= Op::longestComplex, zolErrBadLength))) return bad;
    eachVec(parts(a), parts(b), parts(dst), 2 * size_t(len), Op{});
    return zolOk;
}

template <class Op, class T>
ZolResult combineConstant(const T* src, T val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    if constexpr (isComplex<T>) {
        eachVec(parts(src), parts(dst), 2 * size_t(len), [val = repeated(val)](auto x) { return Op{}(val, x); });
    } else {
        constexpr bool zeroCopies = !std::is_same_v<Op, ReverseDifference>;
        if (zeroCopies && val == 0) copy(src, dst, size_t(len));  // also keeps -0, which a sum would turn to +0
        else eachVec(src, dst, size_t(len), [val](Vec<T> x) { return Op{}(Vec<T>(val), x); });
    }
    return zolOk;
}

}  // namespace

#define VECTORS(name, T, combine) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { return combine(pSrc1, pSrc2, pDst, len); } \
    ENTRY(ZolResult, name##_I)(const T* pSrc, T* pSrcDst, int len) { return combine(pSrc, pSrcDst, pSrcDst, len); }
VECTORS(zolsAdd_32f, float, combine<Sum>)
VECTORS(zolsAdd_64f, double, combine<Sum>)
VECTORS(zolsAdd_32fc, Cplx32f, combineComplex<Sum>)
VECTORS(zolsAdd_64fc, Cplx64f, combineComplex<Sum>)
VECTORS(zolsSub_32f, float, combine<Difference>)
VECTORS(zolsSub_64f, double, combine<Difference>)
VECTORS(zolsSub_32fc, Cplx32f, combineComplex<Difference>)
VECTORS(zolsSub_64fc, Cplx64f, combineComplex<Difference>)

#define CONSTANT(name, T, Op) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len) { return combineConstant<Op>(pSrc, val, pDst, len); } \
    ENTRY(ZolResult, name##_I)(T val, T* pSrcDst, int len) { return combineConstant<Op>(pSrcDst, val, pSrcDst, len); }
CONSTANT(zolsAddC_32f, float, Sum)
CONSTANT(zolsAddC_64f, double, Sum)
CONSTANT(zolsAddC_32fc, Cplx32f, Sum)
CONSTANT(zolsAddC_64fc, Cplx64f, Sum)
CONSTANT(zolsSubC_32f, float, Difference)
CONSTANT(zolsSubC_64f, double, Difference)
CONSTANT(zolsSubC_32fc, Cplx32f, Difference)
CONSTANT(zolsSubC_64fc, Cplx64f, Difference)
CONSTANT(zolsSubCRev_32f, float, ReverseDifference)
CONSTANT(zolsSubCRev_64f, double, ReverseDifference)
CONSTANT(zolsSubCRev_32fc, Cplx32f, ReverseDifference)
CONSTANT(zolsSubCRev_64fc, Cplx64f, ReverseDifference)
