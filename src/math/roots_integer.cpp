// Squares, square roots and cube roots of integers.
#include <cmath>

#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"
#include "math/polar.h"
#include "math/root.h"
#include "transcend/vector_math.h"

CALLS(zolsConvert_32f16s_Sfs);
CALLS(zolsConvert_32s32f);
CALLS(zolsMul_8u_Sfs);
CALLS(zolsMul_16u_Sfs);
CALLS(zolsMul_16s_Sfs);
CALLS(zolsMul_16sc_Sfs);

namespace {

// Sixteen numbers as 32-bit lanes, those below zero as 0, and back. Gathers whether there were any.
struct Widened {
    Vec<int32_t> lanes[4];

    Widened(Block<uint8_t, 16> x) : Widened(Block<int16_t, 16>{widenLow(x[0]), widenHigh(x[0])}) {}
    template <class T> Widened(Block<T, 16> x) : lanes{widenLow(x[0]), widenHigh(x[0]), widenLow(x[1]), widenHigh(x[1])} {}
    Widened(Block<int32_t, 16> x) : lanes{x[0], x[1], x[2], x[3]} {}
};

template <class D> Block<D, 16> narrowed(const Vec<int32_t>* x) {
    using Half = std::conditional_t<sizeof(D) == 1, int16_t, D>;
    auto low = narrow<Half>(x[0], x[1]), high = narrow<Half>(x[2], x[3]);
    if constexpr (sizeof(D) == 1) return {narrow<D>(low, high)};
    else return {low, high};
}

template <class D> struct IntegerRoots {
    IntegerRoot root;
    Vec<int32_t> signs = 0;

    template <class S> Block<D, 16> operator()(Block<S, 16> src) {
        Widened x = src;
        for (auto& lanes : x.lanes) {
            if constexpr (std::is_signed_v<S>) signs = signs | lanes, lanes = max(lanes, Vec<int32_t>(0));
            lanes = root(lanes);
        }
        return narrowed<D>(x.lanes);
    }
};

template <class S, class D> ZolResult squareRoot(const S* src, D* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    IntegerRoots<D> roots = {IntegerRoot(scaleFactor, std::numeric_limits<D>::max())};
    return any(eachBlock<16>(size_t(len), roots, dst, src).signs) ? zolWarnNegativeSqrtInput : zolOk;
}

// With z = x + iy and the larger part of the root L = sqrt((|z| + |x|) / 2), the smaller is |y| / 2L. Double
// precision leaves no doubt about the rounding.
struct ComplexIntegerRoot {
    Vec<double> factor;

    Vec<int32_t> operator()(Vec<int32_t> z) const {  // two elements
        Vec<double> first = lowToDouble(z), second = highToDouble(z), x = evens(first, second), y = odds(first, second);
        Vec<double> larger = sqrt((sqrt(x * x + y * y) + abs(x)) * 0.5), smaller = abs(y) / max(larger + larger, 0.5);
        auto left = x < 0.0;
        auto scaled = [this](Vec<double> part) { return min(part * factor, 65536.0); };
        Vec<double> re = scaled(select(left, smaller, larger)), im = scaled(select(left, larger, smaller));
        im = copySign(im, y);
        return toInt(interleaveLow(re, im), interleaveHigh(re, im));
    }
};

ZolResult complexRoot(const Cplx16s* src, Cplx16s* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    ComplexIntegerRoot root{std::ldexp(1.0, -std::clamp(scaleFactor, -100, 100))};
    eachBlock<4>(size_t(len), [root](Block<Cplx16s, 4> z) {
        return Block<Cplx16s, 4>{narrow<int16_t>(root(widenLow(z[0])), root(widenHigh(z[0])))};
    }, dst, src);
    return zolOk;
}

}  // namespace

#define SQUARE(name, T, product)                                                                            \
    ENTRY(ZolResult, name##_Sfs)(const T* pSrc, T* pDst, int len, int scaleFactor) {                        \
        return product(pSrc, pSrc, pDst, len, scaleFactor);                                                 \
    }                                                                                                       \
    ENTRY(ZolResult, name##_ISfs)(T* pSrcDst, int len, int scaleFactor) { return product(pSrcDst, pSrcDst, pSrcDst, len, scaleFactor); }
SQUARE(zolsSqr_8u, uint8_t, q5_zolsMul_8u_Sfs)
SQUARE(zolsSqr_16u, uint16_t, q5_zolsMul_16u_Sfs)
SQUARE(zolsSqr_16s, int16_t, q5_zolsMul_16s_Sfs)
SQUARE(zolsSqr_16sc, Cplx16s, q5_zolsMul_16sc_Sfs)

#define ROOT(name, T, root)                                                                                            \
    ENTRY(ZolResult, name##_Sfs)(const T* pSrc, T* pDst, int len, int scaleFactor) { return root(pSrc, pDst, len, scaleFactor); } \
    ENTRY(ZolResult, name##_ISfs)(T* pSrcDst, int len, int scaleFactor) { return root(pSrcDst, pSrcDst, len, scaleFactor); }
ROOT(zolsSqrt_8u, uint8_t, squareRoot)
ROOT(zolsSqrt_16u, uint16_t, squareRoot)
ROOT(zolsSqrt_16s, int16_t, squareRoot)
ROOT(zolsSqrt_16sc, Cplx16s, complexRoot)

ENTRY(ZolResult, zolsSqrt_32s16s_Sfs)(const int32_t* pSrc, int16_t* pDst, int len, int scaleFactor) {
    return squareRoot(pSrc, pDst, len, scaleFactor);
}

ENTRY(ZolResult, zolsCubrt_32s16s_Sfs)(const int32_t* pSrc, int16_t* pDst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len))) return bad;
    inBlocks(len, [=](size_t at, int n) {
        float x[polarBlock];
        q5_zolsConvert_32s32f(pSrc + at, x, n);
        q5_zolsCbrt_32f_A21(x, x, n);
        q5_zolsConvert_32f16s_Sfs(x, pDst + at, n, roundNearest, scaleFactor);
    });
    return zolOk;
}
