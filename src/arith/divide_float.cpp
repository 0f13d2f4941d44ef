// Quotients of floating-point vectors.
#include <cmath>
#include <limits>

#include "arith/complex_product.h"
#include "arith/complex_quotient.h"
#include "core/checks.h"
#include "core/entry.h"

namespace {

// Divides as many elements as fill a register with their real parts, and remembers whether a divisor was 0.
template <class T> inline constexpr size_t step = 16 / sizeof(Part<T>);
template <class T> inline constexpr size_t unrolled = isComplex<T> ? 1 : 4;
template <class T> struct Divider {
    using X = Block<T, step<T>>;
    ZolResult warning = zolOk;
    X operator()(X d, X n);
};

template <class T> Vec<T> notANumber() { return std::numeric_limits<T>::quiet_NaN(); }

template <class T> Block<T, step<T>> Divider<T>::operator()(X d, X n) {
    Vec<T> zero = 0, infinity = std::numeric_limits<T>::infinity(), q = n[0] / d[0];
    if (auto overZero = d[0] == zero; any(overZero)) [[unlikely]] {
        warning = zolWarnZeroDivisor;
        q = select(overZero, select(n[0] > zero, infinity, select(n[0] < zero, -infinity, notANumber<T>())), q);
    }
    return {q};
}

// Floats divide as doubles, whose range holds every square and product.
template <> [[gnu::always_inline]] inline Block<Cplx32f, 4> Divider<Cplx32f>::operator()(X divisors, X dividends) {
    Split<Cplx32f> d = divisors, n = dividends;
    auto half = [](TwoComplex n, TwoComplex d) { return quotients(n, d, Vec<double>(1) / squaredMagnitudes(d)); };
    TwoComplex low = half({lowToDouble(n.re), lowToDouble(n.im)}, {lowToDouble(d.re), lowToDouble(d.im)});
    TwoComplex high = half({highToDouble(n.re), highToDouble(n.im)}, {highToDouble(d.re), highToDouble(d.im)});
    Split<Cplx32f> q = {toFloat(low.re, high.re), toFloat(low.im, high.im)};
    if (auto overZero = d.re * d.re + d.im * d.im == Vec<float>(0); any(overZero)) [[unlikely]] {
        warning = zolWarnZeroDivisor;
        q = {select(overZero, notANumber<float>(), q.re), select(overZero, notANumber<float>(), q.im)};
    }
    return q;
}

// Doubles have no wider type in registers. The few whose squares or products may leave the range are
// divided again, each for itself, in the processor's old 80-bit format.
template <> [[gnu::always_inline]] inline Block<Cplx64f, 2> Divider<Cplx64f>::operator()(X divisors, X dividends) {
    TwoComplex d = divisors, n = dividends;
    Vec<double> squares = squaredMagnitudes(d), low = 0x1p-200, high = 0x1p200, largest = std::numeric_limits<double>::max();
    TwoComplex q = quotients(n, d, Vec<double>(1) / squares);
    int good = signBits((squares >= low) & (squares <= high) & (abs(q.re + q.im) <= largest));
    if (good == 3) [[likely]] return q;
    Cplx64f result[2];
    X(q).store(result);
    for (size_t i = 0; i < 2; ++i) {
        if (good >> i & 1) continue;
        if (squares[i] == 0) {
            warning = zolWarnZeroDivisor;
            result[i] = {NAN, NAN};
        } else {
            long double x = n.re[i], y = n.im[i], a = d.re[i], b = d.im[i], square = a * a + b * b;
            result[i] = {double((x * a + y * b) / square), double((y * a - x * b) / square)};
        }
    }
    return X::load(result);
}

template <class T>
ZolResult divide(const T* divisors, const T* dividends, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(divisors, dividends, dst), length(len))) return bad;
    return eachBlock<step<T>, unrolled<T>>(size_t(len), Divider<T>(), dst, divisors, dividends).warning;
}

template <class T> Block<T, step<T>> repeatedBlock(T value) {
    T values[step<T>];
    for (T& v : values) v = value;
    return Block<T, step<T>>::load(values);
}

template <class T>
ZolResult divideConstant(const T* src, T val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    Divider<T> divider;
    eachBlock<step<T>, unrolled<T>>(size_t(len), [&, n = repeatedBlock(val)](auto d) { return divider(d, n); }, dst, src);
    return divider.warning;
}

// What multiplies as val divides, and whether it is as exact as a reciprocal can be.
template <class T> struct Reciprocal { T value; bool exact; };
template <class T> Reciprocal<T> reciprocal(T val) {
    T r = 1 / val;
    return {r, std::isnormal(r) || !std::isfinite(val)};
}
template <class C> requires isComplex<C> Reciprocal<C> reciprocal(C val) {
    Part<C> square = val.re * val.re + val.im * val.im, r = 1 / square;
    return {{val.re * r, -(val.im * r)}, (std::isnormal(square) && std::isnormal(r)) || !std::isfinite(val.re) || !std::isfinite(val.im)};
}

template <class T> bool isZero(T val) {
    if constexpr (isComplex<T>) return val.re * val.re + val.im * val.im == 0;
    else return val == 0;
}

template <class T>
ZolResult divideByConstant(const T* src, T val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), require(!isZero(val), zolErrZeroDivisor))) return bad;
    if (auto [r, exact] = reciprocal(val); exact) multiplyByConstant(src, r, dst, size_t(len));
    else eachBlock<step<T>, unrolled<T>>(size_t(len), [d = repeatedBlock(val)](auto n) { return Divider<T>()(d, n); }, dst, src);
    return zolOk;
}

}  // namespace

#define DIVIDE(name, nameConstant, T) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { return divide(pSrc1, pSrc2, pDst, len); } \
    ENTRY(ZolResult, name##_I)(const T* pSrc, T* pSrcDst, int len) { return divide(pSrc, pSrcDst, pSrcDst, len); } \
    ENTRY(ZolResult, nameConstant)(const T* pSrc, T val, T* pDst, int len) { return divideByConstant(pSrc, val, pDst, len); } \
    ENTRY(ZolResult, nameConstant##_I)(T val, T* pSrcDst, int len) { return divideByConstant(pSrcDst, val, pSrcDst, len); }
DIVIDE(zolsDiv_32f, zolsDivC_32f, float)
DIVIDE(zolsDiv_64f, zolsDivC_64f, double)
DIVIDE(zolsDiv_32fc, zolsDivC_32fc, Cplx32f)
DIVIDE(zolsDiv_64fc, zolsDivC_64fc, Cplx64f)

ENTRY(ZolResult, zolsDivCRev_32f)(const float* pSrc, float val, float* pDst, int len) { return divideConstant(pSrc, val, pDst, len); }
ENTRY(ZolResult, zolsDivCRev_32f_I)(float val, float* pSrcDst, int len) { return divideConstant(pSrcDst, val, pSrcDst, len); }
