// Products of integer vectors, scaled and saturated.
#include "core/checks.h"
#include "core/entry.h"
#include "core/exact.h"
#include "core/float_mode.h"
#include "core/scalar.h"

namespace {

// Multiplies integer vectors, real or complex, by each other or by a constant, then divides by
// 2^scaleFactor. The entries lead to a few templates that check the arguments, take shortcuts for
// special constants and scale factors, and otherwise give eachScaled an operation with exact
// products. The exactBits passed along must bound those products for the operand types. Vectors of
// 32-bit integers differ: for scale factors from 1 to 62 they go through doubles.
constexpr auto times = [](auto a, auto b) { return product(a, b); };

// Complex products, exact in both parts but for the one value that needs a bit more than the lane: it
// counts as 1 less, which changes no result at any scale factor.
struct TimesComplex {
    // The sum may wrap on the way and still end right: with ai = 32767 and the other parts -32768,
    // the pairs add up to 2^31, and adding bi brings that back to 2^31 - 32768, which fits.
    auto operator()(Vec<int16_t> a, Vec<int16_t> b) const {
        // ar br - ai bi as ar br + ~ai bi + bi, since -ai may need 17 bits.
        Vec<int32_t> re = multiplyAddPairs(a ^ as<int16_t>(Vec<int32_t>(-0x10000)), b) + (as<int32_t>(b) >> 16);
        // Swapping b's parts makes the pair sums ar bi + ai br. With all four parts -32768 that is
        // 2^31, which wraps to the minimum and is mended in parts().
        return parts<int16_t>(re, multiplyAddPairs(a, swapPairs(b)));
    }
    auto operator()(Vec<int32_t> a, Vec<int32_t> b) const {
        // multiplyEven takes the even lanes, where the real parts lie, so the imaginary parts are
        // moved there first.
        Vec<int32_t> ai = oddToEven(a), bi = oddToEven(b);
        return parts<int32_t>(multiplyEven(a, b) - multiplyEven(ai, bi), multiplyEven(a, bi) + multiplyEven(ai, b));
    }

private:
    template <class T, class W> static Widened<T, W> parts(Vec<W> re, Vec<W> im) {
        // A comparison gives -1 where it holds, which turns the wrapped minimum into the maximum.
        // No true sum is that low: for 16-bit parts the least is -2 * 32768 * 32767 = -2147418112.
        im = im + (im == std::numeric_limits<W>::min());
        return {interleaveLow(re, im), interleaveHigh(re, im)};
    }
};

// a b / 2^15: fractions, which have an instruction of their own.
Vec<int16_t> fractionProduct(Vec<int16_t> a, Vec<int16_t> b) {
    // Low bits of 0x4000 mean a tie above an even quotient, which rounding up has made odd; adding
    // the mask's -1 takes it back. So 128 * 128 / 2^15 = 0.5 gives 0, while 128 * 384 / 2^15 = 1.5
    // has low bits 0xC000 and stays 2.
    Vec<int16_t> tiesUp = productTopRounded(a, b), tieToOdd = Vec<int16_t>(a * b) == 0x4000;
    Vec<int16_t> product = tiesUp + tieToOdd;
    // Only -32768 * -32768 gets here as -32768, since the lowest true result is -32767; flipping
    // all bits makes it 32767.
    return product ^ (product == INT16_MIN);  // 1 doesn't fit
}

// Exact results lie within ±2^exactBits.
template <int exactBits, class A, class B, class T>
ZolResult multiply(const A* a, const B* b, T* dst, int len, int scaleFactor = 0) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    if constexpr (isComplex<T>) {
        // Complex vectors run as twice as many plain integers, real and imaginary parts in turn.
        eachScaled<exactBits>(scaleFactor, 2 * size_t(len), TimesComplex{}, parts(dst), parts(a), parts(b));
    } else {
        // The shortcut multiplies signed 16-bit lanes, so an unsigned operand has to take the
        // general way.
        if constexpr (std::is_same_v<A, int16_t> && std::is_same_v<B, int16_t>) {
            if (scaleFactor == 15) {
                eachVec(size_t(len), fractionProduct, dst, a, b);
                return zolOk;
            }
        }
        eachScaled<exactBits>(scaleFactor, size_t(len), times, dst, a, b);
    }
    return zolOk;
}

template <int exactBits, class T>
ZolResult multiplyConstant(const T* src, T val, T* dst, int len, int scaleFactor = 0) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    if constexpr (isComplex<T>) {
        auto op = [val = repeated(val)](auto x) { return TimesComplex{}(x, val); };
        eachScaled<exactBits>(scaleFactor, 2 * size_t(len), op, parts(dst), parts(src));
    } else if (val == 0) {
        // Zero stays zero at any scale factor, so the source needn't be read.
        zero(dst, size_t(len));
    } else if (val == 1 && scaleFactor == 0) {
        copy(src, dst, size_t(len));
    } else {
        // Where 16-bit products are scaled in half the time.
        constexpr int fastest = std::is_signed_v<T> ? 15 : 16;
        if (sizeof(T) == 2 && scaleFactor > 0 && scaleFactor < fastest) {
            // Doubling the constant and raising the scale factor by 1 cancel out: for int16_t, 3
            // at scale factor 13 becomes 12 at 15. This is done only if T holds the larger
            // constant, so exactBits remains a valid bound.
            int64_t larger = int64_t(val) << (fastest - scaleFactor);
            if (larger == T(larger)) val = T(larger), scaleFactor = fastest;
        }
        if constexpr (std::is_same_v<T, int16_t>) {
            if (scaleFactor == 15) {
                eachVec(size_t(len), [val](Vec<T> x) { return fractionProduct(x, val); }, dst, src);
                return zolOk;
            }
        }
        eachScaled<exactBits>(scaleFactor, size_t(len), [val](Vec<T> x) { return product(x, Vec<T>(val)); }, dst, src);
    }
    return zolOk;
}

// Scaled down in doubles, as the interface says.
ZolResult multiplyThroughDouble(const int32_t* a, const int32_t* b, int32_t* dst, int len, int scaleFactor) {
    // multiply does its own checks, so this return may come before those below.
    if (scaleFactor <= 0 || scaleFactor > 62) return multiply<62>(a, b, dst, len, scaleFactor);
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    double scale = powerOfTwo<double>(-scaleFactor);
    // Has to live until the loop is done, as toInt rounds there.
    RoundsToNearest scope;
    eachVec(size_t(len), [scale](Vec<int32_t> x, Vec<int32_t> y) {
        // x * scale is exact, being an integer times a power of two, so only the product with y is
        // rounded before toInt. The limits are applied while the value is still a double, because
        // toInt can't represent anything beyond them.
        auto scaled = [scale](Vec<double> x, Vec<double> y) {
            return max(min(x * scale * y, Vec<double>(INT32_MAX)), Vec<double>(INT32_MIN));
        };
        return toInt(scaled(lowToDouble(x), lowToDouble(y)), scaled(highToDouble(x), highToDouble(y)));
    }, dst, a, b);
    return zolOk;
}

}  // namespace

#define VECTORS(name, inPlace, T, multiply) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len, int scaleFactor) { \
        return multiply(pSrc1, pSrc2, pDst, len, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len, int scaleFactor) { \
        return name(pSrc, pSrcDst, pSrcDst, len, scaleFactor); \
    }
// The bounds follow from the largest products: 255 * 255 is below 2^16, -32768 squared is 2^30,
// and a complex part adds two such products, hence 31.
VECTORS(zolsMul_8u_Sfs, zolsMul_8u_ISfs, uint8_t, multiply<16>)
VECTORS(zolsMul_16u_Sfs, zolsMul_16u_ISfs, uint16_t, multiply<32>)
VECTORS(zolsMul_16s_Sfs, zolsMul_16s_ISfs, int16_t, multiply<30>)
VECTORS(zolsMul_32s_Sfs, zolsMul_32s_ISfs, int32_t, multiplyThroughDouble)
VECTORS(zolsMul_16sc_Sfs, zolsMul_16sc_ISfs, Cplx16s, multiply<31>)
VECTORS(zolsMul_32sc_Sfs, zolsMul_32sc_ISfs, Cplx32s, multiply<63>)

#define CONSTANT(name, inPlace, T, exactBits) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len, int scaleFactor) { \
        return multiplyConstant<exactBits>(pSrc, val, pDst, len, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(T val, T* pSrcDst, int len, int scaleFactor) { \
        return name(pSrcDst, val, pSrcDst, len, scaleFactor); \
    }
CONSTANT(zolsMulC_8u_Sfs, zolsMulC_8u_ISfs, uint8_t, 16)
CONSTANT(zolsMulC_16u_Sfs, zolsMulC_16u_ISfs, uint16_t, 32)
CONSTANT(zolsMulC_16s_Sfs, zolsMulC_16s_ISfs, int16_t, 30)
CONSTANT(zolsMulC_32s_Sfs, zolsMulC_32s_ISfs, int32_t, 62)
CONSTANT(zolsMulC_16sc_Sfs, zolsMulC_16sc_ISfs, Cplx16s, 31)
CONSTANT(zolsMulC_32sc_Sfs, zolsMulC_32sc_ISfs, Cplx32s, 63)

// Without a scale factor.
ENTRY(ZolResult, zolsMul_16s)(const int16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len) {
    // At the default scale factor of 0 products are only saturated: 200 * 200 = 40000 becomes
    // 32767.
    return multiply<30>(pSrc1, pSrc2, pDst, len);
}
ENTRY(ZolResult, zolsMul_16s_I)(const int16_t* pSrc, int16_t* pSrcDst, int len) {
    return zolsMul_16s(pSrc, pSrcDst, pSrcDst, len);
}
ENTRY(ZolResult, zolsMulC_16s_I)(int16_t val, int16_t* pSrcDst, int len) {
    return multiplyConstant<30>(pSrcDst, val, pSrcDst, len);
}

// Into another type.
ENTRY(ZolResult, zolsMul_16u16s_Sfs)
(const uint16_t* pSrc1, const int16_t* pSrc2, int16_t* pDst, int len, int scaleFactor) {
    // The extreme is 65535 * -32768 = -2147450880, just within 2^31.
    return multiply<31>(pSrc1, pSrc2, pDst, len, scaleFactor);
}
ENTRY(ZolResult, zolsMul_16s32s_Sfs)
(const int16_t* pSrc1, const int16_t* pSrc2, int32_t* pDst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDst), length(len))) return bad;
    withScale<int32_t, 30>(scaleFactor, [=](auto rule) {
        eachBlock<8, 4>(size_t(len), [rule](Block<int16_t, 8> a, Block<int16_t, 8> b) {
            using Product = Number<int32_t, true>;
            // Each half yields four full 32-bit products, at most 2^30 in size, so they are exact
            // before the rule scales them.
            return Block<int32_t, 8>{rule(Product{multiplyLow(a[0], b[0])}), rule(Product{multiplyHigh(a[0], b[0])})};
        }, pDst, pSrc1, pSrc2);
    });
    return zolOk;
}
ENTRY(ZolResult, zolsMul_8u16u)(const uint8_t* pSrc1, const uint8_t* pSrc2, uint16_t* pDst, int len) {
    if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDst), length(len))) return bad;
    eachBlock<16>(size_t(len), [](Block<uint8_t, 16> a, Block<uint8_t, 16> b) {
        // 255 * 255 = 65025 fits 16 unsigned bits, so nothing is scaled or saturated; as<uint16_t>
        // just reads the product's bits as unsigned.
        return Block<uint16_t, 16>{as<uint16_t>(widenLow(a[0]) * widenLow(b[0])),
                                   as<uint16_t>(widenHigh(a[0]) * widenHigh(b[0]))};
    }, pDst, pSrc1, pSrc2);
    return zolOk;
}
