// Quotients of integer vectors: one floating-point division, so precise that rounding its result is rounding the
// exact quotient (except for the largest of 32-bit data, scaled up).
#include <limits>

#include "core/checks.h"
#include "core/complex.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/scalar.h"

namespace {

// How quotients become whole numbers: by the caller's rounding mode, or by a given one in every mode of the
// caller. Half a unit can be added safely: only ties are close enough to the next whole number to reach it.
struct CallersRounding {
    // Takes one register or several, and rounds by the mode in force when it runs.
    auto operator()(auto... q) const { return toInt(q...); }
};
template <RoundMode mode> struct Rounding {
    template <class... V> Vec<int32_t> operator()(V... q) const {
        // 2.5 becomes 2 with roundNearest, 2 with roundZero and 3 with the last one, which rounds
        // halves away from zero; -2.5 becomes -2, -2 and -3. After round() the numbers are whole,
        // so the mode toInt works in no longer matters.
        if constexpr (mode == roundNearest) return toInt(round<Round::nearest>(q)...);
        else if constexpr (mode == roundZero) return truncate(q...);
        else return truncate((q + copySign(V(0.5f), q))...);
    }
};

// Held to the range of T: conversions of numbers beyond int32_t would raise exceptions.
template <class T, class F> Vec<F> saturated(Vec<F> x) {
    // Unsigned types need no lower bound, as their quotients are never negative.
    x = min(x, Vec<F>(F(std::numeric_limits<T>::max())));
    return std::is_signed_v<T> ? max(x, Vec<F>(F(std::numeric_limits<T>::min()))) : x;
}

// --- The rule for real integers.

// Divides integers, or such numbers as floats, and remembers whether a divisor was 0.
template <class F, class T, class Rounding> class IntegerDivider {
public:
    using Lane = F;
    // The divisor is multiplied by 2^scaleFactor, which divides the quotient by it. For bytes -16
    // is low enough: even 1 / 255 becomes 257 there and saturates.
    explicit IntegerDivider(int scaleFactor)
        : scale(powerOfTwo<F>(std::clamp(scaleFactor, sizeof(T) == 1 ? -16 : -64, 64))) {}

    template <size_t N, class A, class B>
    [[gnu::always_inline]] Block<T, N> operator()(Block<A, N> divisors, Block<B, N> dividends) {
        Block<F, N> d = widened<F>(divisors), n = widened<F>(dividends);
        // Looks at the first register only, which holds all N divisors where they are as wide as
        // T. Tested on the unscaled integers, and gathered over all blocks until warning() is
        // called.
        zeros = zeros | as<int8_t>(divisors[0] == Vec<A>(A(0)));  // a constant divisor isn't 0
        for (size_t i = 0; i < d.registers; ++i) {
            // In each branch below, a divisor of 0 is replaced after scaling, so the scale factor
            // has no effect on it. With floats 5 / 0 becomes 5 * 2^15 = 163840, which saturates,
            // and 0 / 0 stays 0. Signed divisors can't use max(), which would replace negative
            // ones too; the mask sets the bits of almostZero just where the lane is 0.
            Vec<F> divisor = d[i] * scale;
            if constexpr (std::is_unsigned_v<T>) divisor = max(divisor, almostZero);
            else divisor = divisor | (as<F>(d[i] == Vec<F>(0)) & Vec<F>(almostZero));
            n[i] = n[i] / divisor;
            // Without this, quotients beyond int32_t would reach the conversion. Where inRange
            // holds, the largest is 32768 * 2^15 = 2^30, for a divisor of 0.
            if constexpr (!inRange) n[i] = saturated<T>(n[i]);
        }
        // Rounds to 32 bits first, then narrows with saturation to T.
        return narrowed<T>(mappedTo32(n, Rounding()));
    }
    ZolResult warning() const { return any(zeros) ? zolWarnZeroDivisor : zolOk; }

private:
    // Whether all quotients fit into int32_t: floats divide the shorter types, hardly scaled up.
    static constexpr bool inRange = std::is_same_v<F, float> && !std::is_same_v<T, uint16_t>;
    // Replaces a divisor of 0: every dividend but 0 then saturates, on the side of its sign.
    static constexpr F almostZero = inRange ? F(0x1p-15) : F(0x1p-70);
    // 2^scaleFactor, within the constructor's limits.
    Vec<F> scale;
    Vec<int8_t> zeros = 0;
};

// Calls divide(divider) with floats where they are precise enough: where dividends, scaled up, stay below
// 2^20, or results below 2^8. With doubles elsewhere.
template <class T, class Operand, class Mode = CallersRounding, class Divide>
ZolResult withDivider(int scaleFactor, Divide divide) {
    constexpr bool callers = std::is_same_v<Mode, CallersRounding>;
    // For int16_t and a scale factor of 16 the largest quotient is 32768 / 65536 = 0.5. Rounding
    // to nearest makes that 0, while a caller who rounds up would get 1. The call goes one level
    // deep, as Mode is then no longer CallersRounding. Divisors of 0 still saturate.
    if (callers && scaleFactor > std::numeric_limits<Operand>::digits)  // nothing is left, whatever the mode
        return withDivider<T, Operand, Rounding<roundNearest>>(scaleFactor, divide);
    if constexpr (sizeof(Operand) < 4)
        if (sizeof(T) == 1 || scaleFactor >= -4) return divide(IntegerDivider<float, T, Mode>(scaleFactor));
    // Reached by 32-bit dividends, and by 16-bit ones scaled up by more than 2^4.
    return divide(IntegerDivider<double, T, Mode>(scaleFactor));
}

// dst[i] = dividends[i] / divisors[i] / 2^scaleFactor, with 0 in the divisors reported as a
// warning after the whole vector is done. The type of the dividends, not that of the divisors,
// decides between float and double.
template <class Rounding = CallersRounding, class A, class B, class T>
ZolResult divide(const A* divisors, const B* dividends, T* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(divisors, dividends, dst), length(len))) return bad;
    return withDivider<T, B, Rounding>(scaleFactor, [=](auto divider) {
        return eachBlock<16 / sizeof(T), 1>(size_t(len), divider, dst, divisors, dividends).warning();
    });
}

template <class T>
ZolResult divideRounded(const T* divisors, const T* dividends, T* dst, int len, RoundMode mode, int scaleFactor) {
    // Relies on roundZero being the lowest mode and roundFin the highest. Reported only if the
    // pointers and the length are good.
    auto known = require(mode >= roundZero && mode <= roundFin, zolErrRoundModeUnsupported);
    if (ZolResult bad = firstError(pointers(divisors, dividends, dst), length(len), known)) return bad;
    // Turns the mode into a template argument, so the loop itself doesn't branch on it.
    if (mode == roundZero) return divide<Rounding<roundZero>>(divisors, dividends, dst, len, scaleFactor);
    if (mode == roundNearest) return divide<Rounding<roundNearest>>(divisors, dividends, dst, len, scaleFactor);
    return divide<Rounding<roundFin>>(divisors, dividends, dst, len, scaleFactor);
}

// src[i] / val. Unlike a zero in a vector of divisors, a val of 0 is an error and nothing is
// written.
template <class T>
ZolResult divideByConstant(const T* src, T val, T* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), require(val != 0, zolErrZeroDivisor))) return bad;
    constexpr size_t N = 16 / sizeof(T);
    return withDivider<T, T>(scaleFactor, [=]<class D>(D divider) {
        // Converted to the divider's lane type once, before the loop.
        auto d = Block<typename D::Lane, N>::filled(val);
        // Works on copies of the divider: the zeros they gather are dropped, as val has been
        // tested.
        eachBlock<N, 1>(size_t(len), [=](auto n) mutable { return divider(d, n); }, dst, src);
        return zolOk;
    });
}

// As the interface says: a product with the rounded reciprocal.
ZolResult divideByConstant16s(const int16_t* src, int16_t val, int16_t* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), require(val != 0, zolErrZeroDivisor))) return bad;
    // For val = 3 and a scale factor of 0, r is 1/3 rounded to a float, and each product is
    // rounded again. Above 15 even 32768 / 2^16 is only 0.5, so r = 0 makes all results 0. The
    // limit of -64 keeps r and its products finite, and anything but 0 saturates long before it.
    float r = scaleFactor > 15 ? 0 : powerOfTwo<float>(-std::max(scaleFactor, -64)) / float(val);
    eachBlock<8>(size_t(len), [r](Block<int16_t, 8> x) {
        // Bounded while still a float, as the scaled products can be far beyond int32_t.
        auto q = mapped(widened<float>(x), [r](Vec<float> v) { return saturated<int16_t>(v * r); });
        return narrowed<int16_t>(mappedTo32(q, CallersRounding()));
    }, dst, src);
    return zolOk;
}

// val / src[i], unscaled. Where src[i] is 0 the result is 65535, or 0 if val is 0 too, and the
// call returns a warning.
ZolResult divideConstant16u(const uint16_t* src, uint16_t val, uint16_t* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    return withDivider<uint16_t, uint16_t>(0, [=]<class D>(D divider) {
        auto n = Block<typename D::Lane, 8>::filled(val);
        // By reference, because the warning is read from this divider after the loop.
        eachBlock<8>(size_t(len), [&](auto d) { return divider(d, n); }, dst, src);
        return divider.warning();
    });
}

// --- Complex ones: exact products times one rounded reciprocal of |d|^2, in doubles.

using TwoComplex = Split<Cplx64f>;

// Four samples as doubles.
struct FourComplex { TwoComplex low, high; };
// Splits four samples into real and imaginary parts, two of each to a register.
FourComplex toDoubles(Block<Cplx16s, 4> x) {
    // The real part is the low half of each 32-bit pair. Shifting it up and back extends its sign:
    // re = -2, im = 3 is 0x0003FFFE, which becomes 0xFFFE0000 and then -2.
    Vec<int32_t> pairs = as<int32_t>(x[0]), re = pairs << 16 >> 16, im = pairs >> 16;
    return {{lowToDouble(re), lowToDouble(im)}, {highToDouble(re), highToDouble(im)}};
}

// Keeps the scale and the zeros seen so far. The reciprocals are separate from quotient(), so that
// a constant divisor needs them only once.
class ComplexDivider {
public:
    explicit ComplexDivider(int scaleFactor)
        : scale(scaleFactor > 32 ? 0 : powerOfTwo<double>(-std::max(scaleFactor, -64))) {}

    // A divisor other than 0 has a square of at least 1, so max() changes only that of 0. Its
    // products with the dividend are 0 as well, so the quotient is 0: complex zero divisors don't
    // saturate as real ones do.
    Vec<double> reciprocals(TwoComplex d) const { return scale / max(d.re * d.re + d.im * d.im, Vec<double>(1)); }
    static Block<Cplx16s, 4> quotient(FourComplex n, FourComplex d, Vec<double> low, Vec<double> high) {
        // Saturates in doubles, then rounds by the caller's mode.
        auto integer = [](Vec<double> a, Vec<double> b) { return toInt(saturated<int16_t>(a), saturated<int16_t>(b)); };
        auto product = [](TwoComplex n, TwoComplex d, Vec<double> r) -> TwoComplex {
            return {(n.re * d.re + n.im * d.im) * r, (n.im * d.re - n.re * d.im) * r};
        };
        TwoComplex a = product(n.low, d.low, low), b = product(n.high, d.high, high);
        Vec<int32_t> re = integer(a.re, b.re), im = integer(a.im, b.im);
        // Puts each real part back in front of its imaginary part before narrowing to 16 bits.
        return {narrow<int16_t>(interleaveLow(re, im), interleaveHigh(re, im))};
    }
    Block<Cplx16s, 4> operator()(Block<Cplx16s, 4> divisors, Block<Cplx16s, 4> dividends) {
        // Compares both parts as one 32-bit number, which is 0 only if both are; 0 + 1i isn't a
        // zero divisor.
        zeros = zeros | (as<int32_t>(divisors[0]) == Vec<int32_t>(0));
        FourComplex d = toDoubles(divisors);
        return quotient(toDoubles(dividends), d, reciprocals(d.low), reciprocals(d.high));
    }
    ZolResult warning() const { return any(zeros) ? zolWarnZeroDivisor : zolOk; }

private:
    // 2^-scaleFactor, or 0 above 32. It goes into the reciprocal, so scaling costs no rounding
    // step of its own.
    Vec<double> scale;
    Vec<int32_t> zeros = 0;
};

ZolResult divideComplex(const Cplx16s* divisors, const Cplx16s* dividends, Cplx16s* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(divisors, dividends, dst), length(len))) return bad;
    // Four samples fill one register. The warning comes from the divider that eachBlock returns.
    return eachBlock<4, 1>(size_t(len), ComplexDivider(scaleFactor), dst, divisors, dividends).warning();
}

ZolResult divideByComplexConstant(const Cplx16s* src, Cplx16s val, Cplx16s* dst, int len, int scaleFactor) {
    // Either part may be 0, but not both.
    auto nonZero = require(val.re != 0 || val.im != 0, zolErrZeroDivisor);
    if (ZolResult bad = firstError(pointers(src, dst), length(len), nonZero)) return bad;
    FourComplex d = toDoubles({repeated(val)});
    // All lanes hold the same divisor, so the reciprocals of the low half serve the high half too.
    Vec<double> r = ComplexDivider(scaleFactor).reciprocals(d.low);
    eachBlock<4, 1>(size_t(len), [=](auto n) { return ComplexDivider::quotient(toDoubles(n), d, r, r); }, dst, src);
    return zolOk;
}

}  // namespace

// The last parameter names the function to call, which for complex samples is divideComplex. pSrc1
// holds the divisors.
#define DIVIDE(name, inPlace, T, divide) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len, int scaleFactor) { \
        return divide(pSrc1, pSrc2, pDst, len, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len, int scaleFactor) { \
        return name(pSrc, pSrcDst, pSrcDst, len, scaleFactor); \
    }
// With pSrc1 = 4 and pSrc2 = 7 the quotient is 1.75, stored as 2 when rounding to nearest; with a
// scale factor of -2 it is 7 exactly.
DIVIDE(zolsDiv_8u_Sfs, zolsDiv_8u_ISfs, uint8_t, divide)
DIVIDE(zolsDiv_16u_Sfs, zolsDiv_16u_ISfs, uint16_t, divide)
DIVIDE(zolsDiv_16s_Sfs, zolsDiv_16s_ISfs, int16_t, divide)
DIVIDE(zolsDiv_32s_Sfs, zolsDiv_32s_ISfs, int32_t, divide)
DIVIDE(zolsDiv_16sc_Sfs, zolsDiv_16sc_ISfs, Cplx16s, divideComplex)
ENTRY(ZolResult, zolsDiv_32s16s_Sfs)
(const int16_t* pSrc1, const int32_t* pSrc2, int16_t* pDst, int len, int scaleFactor) {
    // The dividends are 32-bit, so this divides in doubles although the results are 16-bit.
    return divide(pSrc1, pSrc2, pDst, len, scaleFactor);
}

#define DIVIDE_ROUNDED(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len, RoundMode rndMode, int scaleFactor) { \
        return divideRounded(pSrc1, pSrc2, pDst, len, rndMode, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len, RoundMode rndMode, int scaleFactor) { \
        return name(pSrc, pSrcDst, pSrcDst, len, rndMode, scaleFactor); \
    }
// For 5 / 2 the modes roundZero and roundNearest store 2, and roundFin stores 3.
DIVIDE_ROUNDED(zolsDiv_Round_8u_Sfs, zolsDiv_Round_8u_ISfs, uint8_t)
DIVIDE_ROUNDED(zolsDiv_Round_16u_Sfs, zolsDiv_Round_16u_ISfs, uint16_t)
DIVIDE_ROUNDED(zolsDiv_Round_16s_Sfs, zolsDiv_Round_16s_ISfs, int16_t)

#define DIVIDE_BY_CONSTANT(name, inPlace, T, divide) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len, int scaleFactor) { \
        return divide(pSrc, val, pDst, len, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(T val, T* pSrcDst, int len, int scaleFactor) { \
        return name(pSrcDst, val, pSrcDst, len, scaleFactor); \
    }
DIVIDE_BY_CONSTANT(zolsDivC_8u_Sfs, zolsDivC_8u_ISfs, uint8_t, divideByConstant)
DIVIDE_BY_CONSTANT(zolsDivC_16u_Sfs, zolsDivC_16u_ISfs, uint16_t, divideByConstant)
DIVIDE_BY_CONSTANT(zolsDivC_16s_Sfs, zolsDivC_16s_ISfs, int16_t, divideByConstant16s)
DIVIDE_BY_CONSTANT(zolsDivC_16sc_Sfs, zolsDivC_16sc_ISfs, Cplx16s, divideByComplexConstant)

ENTRY(ZolResult, zolsDivCRev_16u)(const uint16_t* pSrc, uint16_t val, uint16_t* pDst, int len) {
    // The vector holds the divisors and val is the dividend, the reverse of zolsDivC_16u_Sfs.
    return divideConstant16u(pSrc, val, pDst, len);
}
ENTRY(ZolResult, zolsDivCRev_16u_I)(uint16_t val, uint16_t* pSrcDst, int len) {
    return divideConstant16u(pSrcDst, val, pSrcDst, len);
}
