// (x - offset) / divisor, by way of the reciprocal.
#include <cmath>

#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "core/scalar.h"

namespace {

// Subtracts an offset from each element and multiplies by the reciprocal of the divisor. Both
// forms of normalize first ask refused about pointers, length and divisor, since the reciprocal is
// taken right after. The floating-point form works directly on the parts of real or complex
// numbers; the 16-bit form goes through 32-bit differences and single precision, and scales by a
// power of two before it stores.
template <class T, class Divisor> ZolResult refused(const T* pSrc, T* pDst, int len, Divisor vDiv) {
    bool zero = vDiv == 0;
    // A subnormal divisor counts as zero too, since the reciprocal of the smallest ones is
    // infinite.
    if constexpr (std::is_floating_point_v<Divisor>) zero = std::abs(vDiv) < std::numeric_limits<Divisor>::min();
    return firstError(pointers(pSrc, pDst), length(len), require(!zero, zolErrZeroDivisor));
}

template <class T> ZolResult normalize(const T* pSrc, T* pDst, int len, T vSub, Part<T> vDiv) {
    if (ZolResult bad = refused(pSrc, pDst, len, vDiv)) return bad;
    using P = Part<T>;
    // Counts parts, not elements: a Cplx32f has two floats. The offset repeats its real and
    // imaginary part in step with them, while the divisor is one real number for both.
    eachVec(size_t(len) * sizeof(T) / sizeof(P),
            [sub = repeated(vSub), factor = Vec<P>(1 / vDiv)](Vec<P> x) { return (x - sub) * factor; }, parts(pDst),
            parts(pSrc));
    return zolOk;
}

// In single precision: first the quotient is rounded, then the scaled one, to nearest.
template <class T> ZolResult normalize(const T* pSrc, T* pDst, int len, T vSub, int vDiv, int scaleFactor) {
    if (ZolResult bad = refused(pSrc, pDst, len, vDiv)) return bad;
    // Stays in force until the function returns, so it covers the reciprocal as well as the loop.
    RoundsToNearest mode;
    Vec<int16_t> sub = repeated(vSub);
    // The clamp keeps the power between 2^-126 and 2^127, the exponents of normal floats.
    Vec<float> factor = 1 / float(vDiv), scale = powerOfTwo<float>(-std::clamp(scaleFactor, -127, 126));
    eachBlock<8>(size_t(len) * sizeof(T) / 2, [=](Block<int16_t, 8> x) {
        auto difference = widened<int32_t>(x);
        // Subtracted in 32 bits, because 32767 - (-32768) = 65535 doesn't fit in 16. A float still
        // holds such a difference exactly.
        difference[0] = difference[0] - widenLow(sub), difference[1] = difference[1] - widenHigh(sub);
        // Evaluated from left to right: with a difference of 6, a divisor of 3 and a scale factor
        // of 1, first about 2, then 1.
        return stored<int16_t>(mapped(widened<float>(difference), [=](Vec<float> d) { return d * factor * scale; }));
    }, parts(pDst), parts(pSrc));
    return zolOk;
}

}  // namespace

#define FLOATING(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len, T vSub, Part<T> vDiv) { \
        return normalize(pSrc, pDst, len, vSub, vDiv); \
    } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len, T vSub, Part<T> vDiv) { \
        return normalize(pSrcDst, pSrcDst, len, vSub, vDiv); \
    }
FLOATING(zolsNormalize_32f, zolsNormalize_32f_I, float)
FLOATING(zolsNormalize_64f, zolsNormalize_64f_I, double)
FLOATING(zolsNormalize_32fc, zolsNormalize_32fc_I, Cplx32f)
FLOATING(zolsNormalize_64fc, zolsNormalize_64fc_I, Cplx64f)

#define SCALED(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len, T vSub, int vDiv, int scaleFactor) { \
        return normalize(pSrc, pDst, len, vSub, vDiv, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len, T vSub, int vDiv, int scaleFactor) { \
        return name(pSrcDst, pSrcDst, len, vSub, vDiv, scaleFactor); \
    }
SCALED(zolsNormalize_16s_Sfs, zolsNormalize_16s_ISfs, int16_t)
SCALED(zolsNormalize_16sc_Sfs, zolsNormalize_16sc_ISfs, Cplx16s)
