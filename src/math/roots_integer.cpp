// Squares, square roots and cube roots of integers.
#include <cmath>

#include "core/checks.h"
#include "core/convert.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "math/blocks.h"
#include "math/entry.h"
#include "math/root.h"
#include "transcend/vector_math.h"

namespace {

template <auto product, class T> ZolResult square(const T* src, T* dst, int len, int scaleFactor) {
    return product(src, src, dst, len, scaleFactor);
}

// Numbers below zero give 0; `signs` tells whether there were any.
template <class D, class Root> struct IntegerRoots {
    Root root;
    Vec<int32_t> signs = 0;

    template <class S> Block<D, 16> operator()(Block<S, 16> src) {
        return narrowed<D>(mapped(widened<int32_t>(src), [this](Vec<int32_t> x) {
            signs = signs | x;
            return root(max(x, 0));
        }));
    }
};

// Up to 2^10, single precision leaves no doubt about the rounding. What is above 255 saturates in 8 bits.
struct SmallRoot {
    Vec<float> factor;
    Vec<int32_t> operator()(Vec<int32_t> x) const { return toInt(sqrt(toFloat(x)) * factor); }
};

template <class S, class D> ZolResult squareRoot(const S* src, D* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    auto each = [=]<class Root>(Root root) {
        auto signs = eachBlock<16>(size_t(len), IntegerRoots<D, Root>{root}, dst, src).signs;
        return any(signs) ? zolWarnNegativeSqrtInput : zolOk;
    };
    if (sizeof(S) == 1 || (sizeof(S) == 2 && scaleFactor >= -2)) {
        RoundsToNearest mode;
        return each(SmallRoot{std::ldexp(1.0f, -std::clamp(scaleFactor, -9, 9))});
    }
    return withRoot(scaleFactor, std::numeric_limits<D>::max(), each);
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

// The same at scale factor 0, where whole numbers will do: with |z| rounded and its halves rounded up, no root
// crosses the middle between two numbers.
struct UnscaledComplexRoot {
    EnlargedRoot magnitude{0, UINT16_MAX};

    Vec<int32_t> operator()(Vec<int16_t> z) const {  // four elements
        Vec<int32_t> x = as<int32_t>(z) << 16 >> 16, below = as<int32_t>(z) >> 31;
        Vec<int32_t> size = magnitude(multiplyAddPairs(z, z)) + 1;
        Vec<int32_t> re = toInt(sqrt(toFloat((size + x) >> 1))), im = toInt(sqrt(toFloat((size - x) >> 1)));
        return re | ((im ^ below) - below) << 16;
    }
};

ZolResult complexRoot(const Cplx16s* src, Cplx16s* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    auto each = [=](auto root) {
        using Four = Block<Cplx16s, 4>;
        eachBlock<4>(size_t(len), [root](Four z) { return Four{as<int16_t>(root(z[0]))}; }, dst, src);
        return zolOk;
    };
    if (scaleFactor == 0) return each(UnscaledComplexRoot());
    if (scaleFactor > 8) return zero(dst, size_t(len)), zolOk;  // no part reaches 1/2, whatever the caller's mode
    return each([root = ComplexIntegerRoot{std::ldexp(1.0, -std::max(scaleFactor, -100))}](Vec<int16_t> z) {
        return narrow<int16_t>(root(widenLow(z)), root(widenHigh(z)));
    });
}

// Cube roots times 2^-scaleFactor, from estimates. Next to halves these leave the rounding in doubt: there x is
// compared with the cube of the middle between two numbers, which a double holds.
class CubeRoot {
public:
    explicit CubeRoot(int scaleFactor)
        : factor(std::ldexp(1.0f, -std::clamp(scaleFactor, -16, 16))), unit(1 / double(factor[0])) {}

    Block<int16_t, 8> operator()(Block<float, 8> estimate, Block<int32_t, 8> x) const {
        Vec<int32_t> root[2];
        for (size_t i = 0; i < 2; ++i) {
            Vec<float> y = max(min(estimate[i] * factor, 32768.0f), -32768.0f), nearest = round<Round::nearest>(y);
            root[i] = toInt(nearest);
            if (any(abs(y - nearest) > 0.5f - abs(y) * 0x1p-20f)) [[unlikely]]
                root[i] = exact(x[i], round<Round::zero>(y));
        }
        return {narrow<int16_t>(root[0], root[1])};
    }

private:
    Vec<int32_t> exact(Vec<int32_t> x, Vec<float> below) const {
        auto rounded = [this](Vec<double> x, Vec<double> below) {
            Vec<double> middle = below + copySign(Vec<double>(0.5), x), root = middle * unit;
            return round<Round::nearest>(middle + max(min(x - root * root * root, 0.25), -0.25));
        };
        return toInt(rounded(lowToDouble(x), lowToDouble(below)), rounded(highToDouble(x), highToDouble(below)));
    }

    Vec<float> factor;
    Vec<double> unit;
};

}  // namespace

SCALED_FUNCTION(zolsSqr_8u_Sfs, zolsSqr_8u_ISfs, uint8_t, square<zolsMul_8u_Sfs>)
SCALED_FUNCTION(zolsSqr_16u_Sfs, zolsSqr_16u_ISfs, uint16_t, square<zolsMul_16u_Sfs>)
SCALED_FUNCTION(zolsSqr_16s_Sfs, zolsSqr_16s_ISfs, int16_t, square<zolsMul_16s_Sfs>)
SCALED_FUNCTION(zolsSqr_16sc_Sfs, zolsSqr_16sc_ISfs, Cplx16s, square<zolsMul_16sc_Sfs>)
SCALED_FUNCTION(zolsSqrt_8u_Sfs, zolsSqrt_8u_ISfs, uint8_t, squareRoot)
SCALED_FUNCTION(zolsSqrt_16u_Sfs, zolsSqrt_16u_ISfs, uint16_t, squareRoot)
SCALED_FUNCTION(zolsSqrt_16s_Sfs, zolsSqrt_16s_ISfs, int16_t, squareRoot)
SCALED_FUNCTION(zolsSqrt_16sc_Sfs, zolsSqrt_16sc_ISfs, Cplx16s, complexRoot)

ENTRY(ZolResult, zolsSqrt_32s16s_Sfs)(const int32_t* pSrc, int16_t* pDst, int len, int scaleFactor) {
    return squareRoot(pSrc, pDst, len, scaleFactor);
}

ENTRY(ZolResult, zolsCubrt_32s16s_Sfs)(const int32_t* pSrc, int16_t* pDst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len))) return bad;
    inBlocks(len, [pSrc, pDst, root = CubeRoot(scaleFactor)](size_t at, int n) {
        float estimates[blockLength];
        zolsConvert_32s32f(pSrc + at, estimates, n);
        q5_zolsCbrt_32f_A21(estimates, estimates, n);
        eachBlock<8>(size_t(n), root, pDst + at, estimates, pSrc + at);
    });
    return zolOk;
}
