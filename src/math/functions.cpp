// Absolute values, and functions of floating-point vectors: thin entries over one loop or one vector math kernel each.
#include <cmath>
#include <complex>

#include "core/checks.h"
#include "core/complex.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "transcend/vector_math.h"

namespace {

// --- Absolute values and squares.
template <class T> ZolResult absolute(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachVec(size_t(len), [](Vec<T> x) { return absSaturated(x); }, dst, src);
    return zolOk;
}

template <class T> ZolResult square(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachVec(size_t(len), [](Vec<T> x) { return x * x; }, dst, src);
    return zolOk;
}
template <class C> ZolResult complexSquare(const C* src, C* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachBlock<Split<C>::N, 4>(size_t(len), [](Split<C> z) -> typename Split<C>::Samples {
        auto product = z.re * z.im;
        return Split<C>(z.re * z.re - z.im * z.im, product + product);
    }, dst, src);
    return zolOk;
}

// --- Square roots.
// Roots of floats from the processor's estimate r of 1/sqrt(x), faster than its exact root. With s = x r
// and e = 1 - s r, which is small, the root is s + (x - s s) r (1/2 + 3/8 e), good to the last bit or next
// to it. Gathers whether a number was below zero.
struct FastRoot {
    bool negative = false;

    Block<float, 16> operator()(Block<float, 16> x) {
        // Step by step for all four registers, which hides most of the latency.
        Block<float, 16> r, s, rest, factor, y;
        auto each = [](auto step) { step(0), step(1), step(2), step(3); };
        each([&](size_t i) { r[i] = _mm_rsqrt_ps(x[i]); });
        each([&](size_t i) { s[i] = x[i] * r[i]; });
        each([&](size_t i) { factor[i] = s[i] * r[i]; });
        each([&](size_t i) { rest[i] = s[i] * s[i]; });
        each([&](size_t i) { factor[i] = 7.0f / 3 - factor[i]; });
        each([&](size_t i) { rest[i] = x[i] - rest[i]; });
        each([&](size_t i) { r[i] = r[i] * 0.375f; });
        each([&](size_t i) { factor[i] = factor[i] * r[i]; });
        each([&](size_t i) { y[i] = s[i] + rest[i] * factor[i]; });
        Vec<float> sum = (y[0] + y[1]) + (y[2] + y[3]);
        // Zero, subnormal, infinite and negative numbers come out as NaN or infinity. Each lane is settled
        // alone, so that no result depends on its neighbours.
        if (!all(sum < INFINITY)) [[unlikely]]
            for (size_t i = 0; i < x.registers; ++i) {
                negative |= any(x[i] < 0.0f);
                y[i] = select(y[i] < INFINITY, y[i], sqrt(x[i]));
            }
        return y;
    }
};

struct ExactRoot {
    Vec<int64_t> negative = int64_t(0);

    Block<double, 2> operator()(Block<double, 2> x) {
        negative = negative | (x[0] < 0.0);
        return {sqrt(x[0])};
    }
};

ZolResult squareRoot(const float* src, float* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    // Estimates raise exceptions of their own, and need denormals.
    FloatMode mode(FloatMode::masks, FloatMode::masks | FloatMode::denormals);
    return eachBlock<16>(size_t(len), FastRoot(), dst, src).negative ? zolWarnNegativeSqrtInput : zolOk;
}
ZolResult squareRoot(const double* src, double* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    FloatMode mode(0, 0);  // the caller's, and so are the exception flags afterwards
    return any(eachBlock<2>(size_t(len), ExactRoot(), dst, src).negative) ? zolWarnNegativeSqrtInput : zolOk;
}

// With z = x + iy and the larger part of the root L = sqrt((|z| + |x|) / 2), the smaller is |y| / 2L. The
// root's real part is the larger one where x isn't negative.
template <class C> struct ComplexRoot {
    using T = Part<C>;

    typename Split<C>::Samples operator()(Split<C> z) const {
        constexpr T least = sizeof(T) == 4 ? T(0x1p-100) : T(0x1p-900);  // of squares that have lost nothing
        Vec<T> a = abs(z.re), b = abs(z.im), squares = a * a + b * b;
        Vec<T> larger = sqrt((a + sqrt(squares)) * T(0.5)), smaller = b / max(larger + larger, least);
        auto left = z.re < T(0);
        Split<C> root(select(left, smaller, larger), select(left, larger, smaller) | (as<T>(z.im < T(0)) & T(-0.0)));
        auto unfit = ~((squares >= least) & (squares < std::numeric_limits<T>::max())) & (a + b != T(0));
        return oneByOne(signBits(unfit), z, root, [](C z) -> C {
            auto w = std::sqrt(std::complex<double>(z.re, z.im == 0 ? 0 : z.im));
            return {T(w.real()), T(w.imag())};
        });
    }
};

template <class C> ZolResult complexRoot(const C* src, C* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachBlock<Split<C>::N>(size_t(len), ComplexRoot<C>(), dst, src);
    return zolOk;
}

// --- Done by the vector math kernels. These check the length first, but the contract puts pointers first.
template <auto kernel, class T> ZolResult apply(const T* src, T* dst, int len) {
    if (ZolResult bad = pointers(src, dst)) return bad;
    return kernel(src, dst, len);
}
template <auto kernel, class T> ZolResult logarithm(const T* src, T* dst, int len) {
    ZolResult result = apply<kernel>(src, dst, len);
    return result == mathErrSingularity ? zolWarnLogOfZero : result == mathErrDomain ? zolWarnLogOfNegative : result;
}

}  // namespace

#define FUNCTION(name, inPlace, T, function) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return function(pSrc, pDst, len); } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len) { return function(pSrcDst, pSrcDst, len); }
FUNCTION(zolsAbs_16s, zolsAbs_16s_I, int16_t, absolute)
FUNCTION(zolsAbs_32s, zolsAbs_32s_I, int32_t, absolute)
FUNCTION(zolsAbs_32f, zolsAbs_32f_I, float, absolute)
FUNCTION(zolsAbs_64f, zolsAbs_64f_I, double, absolute)
FUNCTION(zolsSqr_32f, zolsSqr_32f_I, float, square)
FUNCTION(zolsSqr_64f, zolsSqr_64f_I, double, square)
FUNCTION(zolsSqr_32fc, zolsSqr_32fc_I, Cplx32f, complexSquare)
FUNCTION(zolsSqr_64fc, zolsSqr_64fc_I, Cplx64f, complexSquare)
FUNCTION(zolsSqrt_32f, zolsSqrt_32f_I, float, squareRoot)
FUNCTION(zolsSqrt_64f, zolsSqrt_64f_I, double, squareRoot)
FUNCTION(zolsSqrt_32fc, zolsSqrt_32fc_I, Cplx32f, complexRoot)
FUNCTION(zolsSqrt_64fc, zolsSqrt_64fc_I, Cplx64f, complexRoot)
FUNCTION(zolsExp_32f, zolsExp_32f_I, float, apply<q5_zolsExp_32f_A21>)
FUNCTION(zolsExp_64f, zolsExp_64f_I, double, apply<q5_zolsExp_64f_A50>)
FUNCTION(zolsLn_32f, zolsLn_32f_I, float, logarithm<q5_zolsLn_32f_A21>)
FUNCTION(zolsLn_64f, zolsLn_64f_I, double, logarithm<q5_zolsLn_64f_A50>)
FUNCTION(zolsArctan_32f, zolsArctan_32f_I, float, apply<q5_zolsAtan_32f_A21>)
FUNCTION(zolsArctan_64f, zolsArctan_64f_I, double, apply<q5_zolsAtan_64f_A50>)

ENTRY(ZolResult, zolsCubrt_32f)(const float* pSrc, float* pDst, int len) {
    return apply<q5_zolsCbrt_32f_A21>(pSrc, pDst, len);
}
