// Floating-point vectors to integers.
#include <cmath>

#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "core/scalar.h"

namespace {

// What a NaN becomes when rounded to zero or to nearest; half away from zero; the latter with a scale factor.
struct NaNs { NaN plain, away, awayScaled; };
// Pairs without a row of their own get value-initialized entries without any error from the
// compiler, so a new pair of types needs a row below.
template <class S, class D> constexpr NaNs nans = {};
template <> constexpr NaNs nans<float, int8_t>    = {NaN::zero,   NaN::highest, NaN::highest};
template <> constexpr NaNs nans<float, uint8_t>   = {NaN::zero,   NaN::highest, NaN::highest};
template <> constexpr NaNs nans<float, int16_t>   = {NaN::zero,   NaN::highest, NaN::highest};
template <> constexpr NaNs nans<float, uint16_t>  = {NaN::zero,   NaN::zero,    NaN::zero};
template <> constexpr NaNs nans<float, int32_t>   = {NaN::zero,   NaN::bySign,  NaN::bySign};
template <> constexpr NaNs nans<double, int8_t>   = {NaN::zero,   NaN::zero,    NaN::highest};
template <> constexpr NaNs nans<double, uint8_t>  = {NaN::zero,   NaN::zero,    NaN::highest};
template <> constexpr NaNs nans<double, int16_t>  = {NaN::lowest, NaN::highest, NaN::highest};
template <> constexpr NaNs nans<double, uint16_t> = {NaN::zero,   NaN::zero,    NaN::highest};
template <> constexpr NaNs nans<double, int32_t>  = {NaN::zero,   NaN::highest, NaN::highest};

// A mode that is neither nearest nor zero counts as half away from zero when the NaN result is
// chosen, and only then does the scale factor matter. For double to int8_t a NaN gives zero with
// scale factor 0 but the highest value with any other.
template <class S, class D> ZolResult convert(const S* src, D* dst, int len, RoundMode rnd, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    NaNs nan = nans<S, D>;
    bool plain = rnd == roundNearest || rnd == roundZero;
    NaN result = plain ? nan.plain : scaleFactor == 0 ? nan.away : nan.awayScaled;
    toIntegers(src, dst, size_t(len), rnd, scaleFactor, result);
    return zolOk;
}

// To 64 bits the processor converts one number at a time; what doesn't fit, and a NaN, to INT64_MIN.
template <RoundMode mode> int64_t oneTo64Bits(double x) {
    // The nearest case rounds in the processor's current mode, the other two cut off the fraction.
    // The bias is belowHalf and not 0.5, because 0.49999999999999994 + 0.5 rounds to 1.0 and would
    // end as 1.
    int64_t r = mode == roundNearest ? _mm_cvtsd_si64(_mm_set_sd(x))
              : mode == roundZero    ? int64_t(_mm_cvttsd_si64(_mm_set_sd(x)))
                                     : _mm_cvttsd_si64(_mm_set_sd(x + std::copysign(belowHalf<double>, x)));
    // INT64_MIN is already right for what lies too low, so only the upper side is mended. A NaN
    // fails the comparison and stays INT64_MIN.
    return x >= 0x1p63 ? INT64_MAX : r;
}

// Below 2^51 a sum does it: the fraction of 1.5 · 2^52 + x ends with the whole number.
template <RoundMode mode> void to64Bits(const double* src, int64_t* dst, size_t n, double factor) {
    eachBlock<8>(n, [=](Block<double, 8> x) {
        // From 2^52 to 2^53 neighbouring doubles are 1 apart, so adding the base rounds to a whole
        // number. Starting from the middle of that range leaves 2^51 of room on either side, for
        // negative numbers too.
        const Vec<double> base(0x1.8p52), half(belowHalf<double>);
        const Vec<int64_t> exponents(0x7FF0000000000000);
        // Gathers the exponent bits of all eight numbers. They sit in the upper 32 bits of each
        // double and the mask clears the lower ones, so comparing 32-bit lanes is enough.
        Vec<int32_t> largest(0);
        Block<int64_t, 8> r;
#pragma GCC unroll 4
        for (size_t i = 0; i < 4; ++i) {
            // The product is also written back to x, since the slow path below starts from the
            // scaled numbers, before any bias or truncation.
            Vec<double> y = x[i] = x[i] * factor;
            largest = max(largest, as<int32_t>(as<int64_t>(y) & exponents));
            if constexpr (mode == roundFin) y = y + copySign(half, y);
            if constexpr (mode != roundNearest) y = round<Round::zero>(y);
            // The difference of the bit patterns is the whole number itself: for y = -3 the sum
            // lies three steps below the base, which gives -3. Without truncation the sum does the
            // rounding, so 2.5 gives 2 in the nearest mode.
            r[i] = as<int64_t>(y + base) - as<int64_t>(base);
        }
        // True if a number reaches 2^51 in size; infinities and NaNs have the highest exponent and
        // are caught as well. Then the whole block is done again one by one.
        if (any(largest >= Vec<int32_t>((1023 + 51) << 20))) [[unlikely]] {
            double in[8];
            int64_t out[8];
            x.store(in);
            for (size_t i = 0; i < 8; ++i) out[i] = oneTo64Bits<mode>(in[i]);
            r = Block<int64_t, 8>::load(out);
        }
        return r;
    }, dst, src);
}

}  // namespace

ENTRY(ZolResult, zolsConvert_64f64s_Sfs)
(const double* pSrc, int64_t* pDst, uint32_t len, RoundMode rnd, int scaleFactor) {
    bool named = rnd == roundZero || rnd == roundNearest || rnd == roundFin;
    // Unnamed modes must be refused here, as the choice below would take them for roundFin.
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), require(named, zolErrBadRoundMode))) return bad;
    // Must outlive the conversion: both the sum with the base and the single conversion to nearest
    // depend on the rounding mode in force.
    FloatMode mode;
    auto convert = rnd == roundNearest ? to64Bits<roundNearest>
                 : rnd == roundZero    ? to64Bits<roundZero>
                                       : to64Bits<roundFin>;
    // The limits keep the factor a normal double, from 2^-1022 to 2^1008, and the negation from
    // overflowing.
    convert(pSrc, pDst, len, powerOfTwo<double>(-std::clamp(scaleFactor, -1008, 1022)));
    return zolOk;
}

// Each pair of types used with this macro needs its row in `nans`.
#define TO_INTEGER(name, S, D)                                                                \
    ENTRY(ZolResult, name)(const S* pSrc, D* pDst, int len, RoundMode rnd, int scaleFactor) { \
        return convert(pSrc, pDst, len, rnd, scaleFactor);                                    \
    }
TO_INTEGER(zolsConvert_32f8s_Sfs, float, int8_t)
TO_INTEGER(zolsConvert_32f8u_Sfs, float, uint8_t)
TO_INTEGER(zolsConvert_32f16s_Sfs, float, int16_t)
TO_INTEGER(zolsConvert_32f16u_Sfs, float, uint16_t)
TO_INTEGER(zolsConvert_32f32s_Sfs, float, int32_t)
TO_INTEGER(zolsConvert_64f8s_Sfs, double, int8_t)
TO_INTEGER(zolsConvert_64f8u_Sfs, double, uint8_t)
TO_INTEGER(zolsConvert_64f16s_Sfs, double, int16_t)
TO_INTEGER(zolsConvert_64f16u_Sfs, double, uint16_t)
TO_INTEGER(zolsConvert_64f32s_Sfs, double, int32_t)
