// Quotients of floating-point vectors.
#include <cmath>
#include <limits>

#include "arith/complex_product.h"
#include "core/checks.h"
#include "core/complex.h"
#include "core/entry.h"

namespace {

// As many elements as fill a register with their real parts.
template <class T> inline constexpr size_t step = 16 / sizeof(Part<T>);
// The second argument of eachBlock. A complex step already takes two registers, one of real and
// one of imaginary parts.
template <class T> inline constexpr size_t unrolled = isComplex<T> ? 1 : 4;

// Divides them, and remembers whether a divisor was 0.
template <class T> struct Divider {
    // Only ever set, so a single divisor of 0 marks the whole call. It must be read from the very
    // divider that ran the loop.
    ZolResult warning = zolOk;

    // The divisor comes first, as in the argument order of the entry points.
    Block<T, step<T>> operator()(Block<T, step<T>> d, Block<T, step<T>> n) {
        using Limits = std::numeric_limits<T>;
        Vec<T> zero = 0, infinity = Limits::infinity(), none = Limits::quiet_NaN(), q = n[0] / d[0];
        if (auto overZero = d[0] == zero; any(overZero)) [[unlikely]] {
            warning = zolWarnZeroDivisor;
            // Only the sign of the dividend counts, not that of the zero: 1 / -0 gives +infinity
            // here, where plain division gives -infinity. 0 / 0 and NaN / 0 give NaN.
            q = select(overZero, select(n[0] > zero, infinity, select(n[0] < zero, -infinity, none)), q);
        }
        return {q};
    }
};

// Complex numbers: n conj(d) / |d|^2, where small whole numbers lose nothing. Elements that may have left the range or
// lost digits on the way are divided again in a wider type.
template <class C> requires isComplex<C> struct Divider<C> {
    using T = Part<C>;
    ZolResult warning = zolOk;

    [[gnu::always_inline]] typename Split<C>::Samples operator()(Split<C> d, Split<C> n) {
        // For d = 1 + 2i and n = -4 + 7i: square = 5, re = -4 + 14 = 10, im = 7 + 8 = 15, so the
        // quotient is 2 + 3i.
        Vec<T> square = d.re * d.re + d.im * d.im, re = n.re * d.re + n.im * d.im, im = n.im * d.re - n.re * d.im;
        Split<C> q(re / square, im / square);
        Vec<T> size = abs(re) + abs(im), zero = 0;
        Vec<T> least = sizeof(T) == 4 ? T(0x1p-100) : T(0x1p-900);
        // Half of the range: where the caller rounds towards zero, an overflowed product is the largest number, and the
        // sum with the other one somewhat smaller.
        Vec<T> most = std::numeric_limits<T>::max() / 2;
        // Far enough above the smallest normal number that the products summed here have kept
        // their digits, and far enough below the largest that none has overflowed. Lanes outside
        // these bounds go to again().
        auto fit = (min(square, size) >= least) & (max(square, size) < most);
        if (!all(fit)) [[unlikely]] {
            // A dividend of 0 has size 0 and fails the test above, yet its quotient is right if
            // the divisor is in range. This spares it the slow path.
            fit = fit | ((n.re == zero) & (n.im == zero) & (square >= least) & (square < most));
            // One bit a lane. Lanes whose bit is set keep the quotient they have.
            if (!all(fit)) q = again(signBits(fit), d.re, d.im, n.re, n.im, q.re, q.im);
        }
        return q;
    }

private:
    // Takes registers by value: anything whose address is taken would be stored for every quotient.
    [[gnu::noinline]] Split<C> again(int fit, Vec<T> a, Vec<T> b, Vec<T> x, Vec<T> y, Vec<T> re, Vec<T> im) {
        using Wide = std::conditional_t<std::is_same_v<T, float>, double, long double>;
        T q[2][step<C>];
        re.store(q[0]), im.store(q[1]);
        for (size_t i = 0; i < step<C>; ++i) {
            if (fit >> i & 1) continue;
            Wide c = a[i], d = b[i], square = c * c + d * d;
            // Tested in T rather than in Wide, just as isZero does: a float divisor of 1e-30 has a
            // square that underflows, and counts as 0. The NaN then makes both parts of the
            // quotient NaN.
            if (a[i] * a[i] + b[i] * b[i] == 0) warning = zolWarnZeroDivisor, square = NAN;
            // Squares of floats can't leave the range of a double, so the quotient is rounded to T
            // only at the end.
            q[0][i] = T((x[i] * c + y[i] * d) / square), q[1][i] = T((y[i] * c - x[i] * d) / square);
        }
        return {Vec<T>::load(q[0]), Vec<T>::load(q[1])};
    }
};

template <class T>
ZolResult divide(const T* divisors, const T* dividends, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(divisors, dividends, dst), length(len))) return bad;
    // eachBlock returns the divider it ran, and the warning is taken from that one.
    return eachBlock<step<T>, unrolled<T>>(size_t(len), Divider<T>(), dst, divisors, dividends).warning;
}

// val / src[i]: the constant is the dividend, so each element can be a zero divisor.
template <class T>
ZolResult divideConstant(const T* src, T val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    Divider<T> divider;
    auto n = Block<T, step<T>>::filled(val);
    // Captures the divider by reference; a copy would keep the warning to itself.
    eachBlock<step<T>, unrolled<T>>(size_t(len), [&, n](auto d) { return divider(d, n); }, dst, src);
    return divider.warning;
}

// The reciprocal of val, and whether it is as exact as one can be.
template <class T> struct Reciprocal { T value; bool exact; };
template <class T> Reciprocal<T> reciprocal(T val) {
    T r = 1 / val;
    // For 1e-40f the reciprocal overflows, and for 3e38f it is subnormal and short of digits: both
    // need true divisions. The comparison with max() catches overflows where the caller rounds
    // towards zero. Infinite or NaN divisors have nothing to lose.
    return {r, (std::isnormal(r) && std::abs(r) < std::numeric_limits<T>::max()) || !std::isfinite(val)};
}
template <class C> requires isComplex<C> Reciprocal<C> reciprocal(C val) {
    // conj(val) / |val|^2: for 1 + 2i this is 0.2 - 0.4i. Both the square and its reciprocal have
    // to be normal, since the parts are scaled by them.
    Part<C> square = val.re * val.re + val.im * val.im, r = 1 / square;
    bool finite = std::isfinite(val.re) && std::isfinite(val.im);
    return {{val.re * r, -(val.im * r)}, (std::isnormal(square) && std::isnormal(r)) || !finite};
}

template <class T> bool isZero(T val) {
    if constexpr (isComplex<T>) return val.re * val.re + val.im * val.im == 0;
    else return val == 0;
}

// Multiplies by the reciprocal where that is precise enough, and divides otherwise. Unlike
// divide(), it refuses a divisor of 0 and leaves dst alone.
template <class T>
ZolResult divideByConstant(const T* src, T val, T* dst, int len) {
    auto nonZero = require(!isZero(val), zolErrZeroDivisor);
    if (ZolResult bad = firstError(pointers(src, dst), length(len), nonZero)) return bad;
    if (auto [r, exact] = reciprocal(val); exact) {
        // An infinite real val has the reciprocal 0, for which multiplyByConstant fills dst with
        // zeros.
        multiplyByConstant(src, r, dst, size_t(len));
    } else {
        auto d = Block<T, step<T>>::filled(val);
        // A fresh divider for each block will do, as its warning isn't needed: val has been
        // tested.
        eachBlock<step<T>, unrolled<T>>(size_t(len), [d](auto n) { return Divider<T>()(d, n); }, dst, src);
    }
    return zolOk;
}

}  // namespace

// pSrc1 holds the divisors: with pSrc1 = 2 and pSrc2 = 6 the result is 3. In place, pSrcDst is
// divided by pSrc.
#define DIVIDE(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return divide(pSrc1, pSrc2, pDst, len); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len) { return divide(pSrc, pSrcDst, pSrcDst, len); }
DIVIDE(zolsDiv_32f, zolsDiv_32f_I, float)
DIVIDE(zolsDiv_64f, zolsDiv_64f_I, double)
DIVIDE(zolsDiv_32fc, zolsDiv_32fc_I, Cplx32f)
DIVIDE(zolsDiv_64fc, zolsDiv_64fc_I, Cplx64f)

#define DIVIDE_BY_CONSTANT(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len) { \
        return divideByConstant(pSrc, val, pDst, len); \
    } \
    ENTRY(ZolResult, inPlace)(T val, T* pSrcDst, int len) { \
        return divideByConstant(pSrcDst, val, pSrcDst, len); \
    }
DIVIDE_BY_CONSTANT(zolsDivC_32f, zolsDivC_32f_I, float)
DIVIDE_BY_CONSTANT(zolsDivC_64f, zolsDivC_64f_I, double)
DIVIDE_BY_CONSTANT(zolsDivC_32fc, zolsDivC_32fc_I, Cplx32f)
DIVIDE_BY_CONSTANT(zolsDivC_64fc, zolsDivC_64fc_I, Cplx64f)

ENTRY(ZolResult, zolsDivCRev_32f)(const float* pSrc, float val, float* pDst, int len) {
    // val is the dividend here; zeros in pSrc give a warning, not an error.
    return divideConstant(pSrc, val, pDst, len);
}
ENTRY(ZolResult, zolsDivCRev_32f_I)(float val, float* pSrcDst, int len) {
    return divideConstant(pSrcDst, val, pSrcDst, len);
}
