// Magnitudes and powers of complex vectors.
#include <cmath>

#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "math/root.h"
#include "math/squares.h"
#include "transcend/vector_math.h"

namespace {

// Computes re re + im im for each element and passes it to a finishing step that keeps it,
// converts it, takes its root, or scales and saturates it. Most entries go through ofSquares,
// which checks the arguments and runs the loop, and differ only in the finish and in whether the
// parts come as two vectors or one. Complex 32-bit integers take wideMagnitude instead, and
// double-precision complex magnitudes a vector math kernel.
constexpr size_t N = 16;  // 16-bit elements at a time

// dst[i] = finish(re re + im im), for two vectors of parts or one interleaved.
template <class Finish, class D, class... S> ZolResult ofSquares(Finish finish, D* dst, int len, const S*... src) {
    if (ZolResult bad = firstError(pointers(src..., dst), length(len))) return bad;
    // Integer parts are taken 16 at a time whatever the result type; floating-point ones fill one
    // register of results.
    constexpr size_t together = (std::is_integral_v<Part<S>> && ...) ? N : Vec<D>::lanes;
    eachBlock<together>(size_t(len), [=](Block<S, together>... x) { return finish(squares(x...)); }, dst, src...);
    return zolOk;
}

constexpr auto itself = [](auto sum) { return sum; };

// Of 16-bit parts: the one sum that doesn't fit 32 bits, 2^31, has wrapped to a negative number.
constexpr auto asFloats = [](auto sum) { return mapped(sum, [](Vec<int32_t> x) { return abs(toFloat(x)); }); };

// The processor's root: exact to the last bit, and among so much else as fast as an estimate.
template <class T> auto root() {
    return [root = RootOfSquares<T>()](auto sum) { return mapped(sum, root); };
}
// Goes through asFloats for the sake of the wrapped sum: both parts at -32768 give 2^31 and a root
// of about 46341, where the root of the negative number would be NaN.
constexpr auto rootAsFloats = [](auto sum) { return mapped(asFloats(sum), [](auto x) { return sqrt(x); }); };

// An operation on 32-bit lanes whose results only need saturating to 16 bits.
template <class Op> auto saturating(Op op) {
    return [op](auto x) { return narrowed<int16_t>(mapped(x, op)); };
}

template <class... S> ZolResult scaledMagnitude(int scaleFactor, int16_t* dst, int len, const S*... src) {
    // The root is chosen once for the scale factor and handed to the lambda, so the loop itself
    // doesn't look at the factor again.
    return withRoot(scaleFactor, INT16_MAX, [=](auto root) { return ofSquares(saturating(root), dst, len, src...); });
}

// Rounded down; the sum may be 2^31.
template <class... S> ZolResult scaledPower(int scaleFactor, int16_t* dst, int len, const S*... src) {
    if (scaleFactor > 0) {
        // The shift is unsigned so that 2^31 counts as positive: with a factor of 17 it gives
        // 16384. A sum has no more than 32 bits, hence the cap.
        auto reduced = [s = std::min(scaleFactor, 32)](Vec<int32_t> sum) {
            return as<int32_t>(as<uint32_t>(sum) >> s);
        };
        return ofSquares(saturating(reduced), dst, len, src...);
    }
    // Limiting the sum to 32767 first keeps the shift by up to 15 within 31 bits, and loses
    // nothing, as larger sums saturate anyway. A factor of -3 turns 5 into 40. Shifts above 15
    // aren't needed, since 1 << 15 already saturates.
    auto enlarged = [bits = -std::max(scaleFactor, -15)](Vec<int32_t> sum) {
        return as<int32_t>(min(as<uint32_t>(sum), INT16_MAX)) << bits;
    };
    return ofSquares(saturating(enlarged), dst, len, src...);
}

// In double precision, each operation rounded once.
ZolResult wideMagnitude(const Cplx32s* src, int32_t* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    FloatMode mode(0, FloatMode::rounding);
    // Within ±64 the factor already takes every magnitude to almost nothing or any but 0 past the
    // limit, so clamping changes no result. The limit is applied as a double, before the
    // conversion to integers could overflow.
    Vec<double> factor = std::ldexp(1.0, -std::clamp(scaleFactor, -64, 64)), largest = INT32_MAX;
    auto magnitude = [=](Vec<int32_t> z) {
        // One register holds two complex numbers; widened to two registers of doubles, they are
        // sorted into real and imaginary parts. The parts 3 and 4 with a factor of -1 give 10.
        Vec<double> first = lowToDouble(z), second = highToDouble(z);
        Vec<double> re = evens(first, second), im = odds(first, second);
        return min(sqrt(re * re + im * im) * factor, largest);
    };
    eachBlock<4>(size_t(len), [=](Block<Cplx32s, 4> z) {
        return Block<int32_t, 4>{toInt(magnitude(z[0]), magnitude(z[1]))};
    }, dst, src);
    return zolOk;
}

}  // namespace

// The finish is pasted in as an expression and evaluated on each call, so it can be a constant
// such as itself or a call such as root<float>().
#define OF_PARTS(name, T, D, finish)                                             \
    ENTRY(ZolResult, name)(const T* pSrcRe, const T* pSrcIm, D* pDst, int len) { \
        return ofSquares(finish, pDst, len, pSrcRe, pSrcIm);                     \
    }
#define OF_COMPLEX(name, C, D, finish) \
    ENTRY(ZolResult, name)(const C* pSrc, D* pDst, int len) { return ofSquares(finish, pDst, len, pSrc); }
OF_PARTS(zolsPowerSpectr_32f, float, float, itself)
OF_PARTS(zolsPowerSpectr_64f, double, double, itself)
OF_PARTS(zolsPowerSpectr_16s32f, int16_t, float, asFloats)
OF_COMPLEX(zolsPowerSpectr_32fc, Cplx32f, float, itself)
OF_COMPLEX(zolsPowerSpectr_64fc, Cplx64f, double, itself)
OF_COMPLEX(zolsPowerSpectr_16sc32f, Cplx16s, float, asFloats)
OF_PARTS(zolsMagnitude_32f, float, float, root<float>())
OF_PARTS(zolsMagnitude_64f, double, double, root<double>())
OF_PARTS(zolsMagnitude_16s32f, int16_t, float, rootAsFloats)
OF_COMPLEX(zolsMagnitude_32fc, Cplx32f, float, root<float>())
OF_COMPLEX(zolsMagnitude_16sc32f, Cplx16s, float, rootAsFloats)

#define SCALED(name, function)                                                                                      \
    ENTRY(ZolResult, name)(const int16_t* pSrcRe, const int16_t* pSrcIm, int16_t* pDst, int len, int scaleFactor) { \
        return function(scaleFactor, pDst, len, pSrcRe, pSrcIm);                                                    \
    }
#define SCALED_COMPLEX(name, function)                                                     \
    ENTRY(ZolResult, name)(const Cplx16s* pSrc, int16_t* pDst, int len, int scaleFactor) { \
        return function(scaleFactor, pDst, len, pSrc);                                     \
    }
SCALED(zolsMagnitude_16s_Sfs, scaledMagnitude)
SCALED_COMPLEX(zolsMagnitude_16sc_Sfs, scaledMagnitude)
SCALED(zolsPowerSpectr_16s_Sfs, scaledPower)
SCALED_COMPLEX(zolsPowerSpectr_16sc_Sfs, scaledPower)

ENTRY(ZolResult, zolsMagnitude_32sc_Sfs)(const Cplx32s* pSrc, int32_t* pDst, int len, int scaleFactor) {
    return wideMagnitude(pSrc, pDst, len, scaleFactor);
}
ENTRY(ZolResult, zolsMagnitude_64fc)(const Cplx64f* pSrc, double* pDst, int len) {
    // The kernel gets the arguments unchecked by ofSquares, and its result is returned unchanged.
    return q5_zolsAbs_64fc_A50(pSrc, pDst, len);
}
