// Floating-point vectors to integers.
#include <limits>

#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "core/loops.h"
#include "core/scalar.h"

namespace {

// What to add before a truncation that shall round halves away from zero. A half itself would carry
// 0.49999997 to 1; the number below it doesn't, and the rounded sum still carries 0.5.
template <class S> constexpr S belowHalf = S(0.5) - std::numeric_limits<S>::epsilon() / 4;

template <class S> struct Conversion {
    S factor;   // 2^-scaleFactor, where it isn't 1
    NaN nan;
    bool past;  // the caches: to aligned addresses only
};

// Four elements in the one register or the two that hold them.
template <class S, class F> Block<int32_t, 16> fours(const Block<S, 16>& x, F f) {
    Block<int32_t, 16> r;
#pragma GCC unroll 4
    for (size_t i = 0; i < 4; ++i) {
        if constexpr (sizeof(S) == 4) r[i] = f(x.v[i]);
        else r[i] = f(x.v[2 * i], x.v[2 * i + 1]);
    }
    return r;
}
Vec<int32_t> highWords(Vec<float> a) { return as<int32_t>(a); }
Vec<int32_t> highWords(Vec<double> a, Vec<double> b) { return as<int32_t>(odds(as<float>(a), as<float>(b))); }

// The processor converts what doesn't fit in 32 bits, and a NaN, to INT32_MIN. Puts the nearer bound
// there, and for a NaN what it becomes.
template <class S> [[gnu::always_inline]] inline
Block<int32_t, 16> corrected(Block<int32_t, 16> r, const Block<S, 16>& x, NaN nan) {
    const Vec<int32_t> lowest(INT32_MIN), highest(INT32_MAX);
    auto bounds = fours(x, [&](auto... v) { return (highWords(v...) >> 31) ^ highest; });
    auto isNaN = fours(x, [](auto... v) { return highWords(as<typename decltype(v)::Lane>(v != v)...); });
#pragma GCC unroll 4
    for (size_t i = 0; i < 4; ++i) {
        if (nan != NaN::bySign) {
            Vec<int32_t> result = nan == NaN::zero ? Vec<int32_t>(0) : nan == NaN::lowest ? lowest : highest;
            bounds[i] = select(isNaN[i], result, bounds[i]);
        }
        r[i] = select(r[i] == lowest, bounds[i], r[i]);
    }
    return r;
}

// Whole blocks of 16 elements, in the mode to nearest.
template <class S, class D> using Kernel = void (*)(const S* src, D* dst, size_t n, const Conversion<S>&);

template <class S, class D, RoundMode mode, bool scaled, bool careful>
void kernel(const S* src, D* dst, size_t n, const Conversion<S>& how) {
    const Vec<S> factor(how.factor);
    const Vec<S> half(belowHalf<S>);
    for (size_t i = 0; i < n; i += 16) {
        auto x = Block<S, 16>::load(src + i);
        if constexpr (scaled)
#pragma GCC unroll 8
            for (auto& v : x.v) v = v * factor;
        auto r = fours(x, [&](auto... v) {
            if constexpr (mode == roundNearest) return toInt(v...);
            else if constexpr (mode == roundZero) return truncate(v...);
            else return truncate(v + copySign(half, v)...);
        });
        if constexpr (careful)
            if (any(min(min(r[0], r[1]), min(r[2], r[3])) == Vec<int32_t>(INT32_MIN))) [[unlikely]]
                r = corrected(r, x, how.nan);
        if (how.past) narrowed<D>(r).stream(dst + i);
        else narrowed<D>(r).store(dst + i);
    }
}

// Both kernels of a conversion: without a look at what doesn't fit, and with.
template <class S, class D> struct Kernels { Kernel<S, D> trusting, correcting; };
template <class S, class D, RoundMode mode> Kernels<S, D> kernels(bool scaled) {
    if (scaled) return {kernel<S, D, mode, true, false>, kernel<S, D, mode, true, true>};
    return {kernel<S, D, mode, false, false>, kernel<S, D, mode, false, true>};
}

template <class S, class D> bool apart(const S* src, const D* dst, size_t n) {
    auto from = reinterpret_cast<uintptr_t>(src), to = reinterpret_cast<uintptr_t>(dst);
    return from + n * sizeof(S) <= to || to + n * sizeof(D) <= from;
}

// Runs a kernel on any number of elements. At the ends, where blocks would be short, some elements are
// converted twice, if their source is still there.
template <class S, class D> void run(Kernel<S, D> kernel, const S* src, D* dst, size_t n, Conversion<S>& how) {
    const bool twice = n >= 16 && apart(src, dst, n);
    size_t i = 0;
    if (twice && loops::streams(dst, n, src)) [[unlikely]] {
        kernel(src, dst, 16, how);
        how.past = true;
        i = loops::toAligned(dst);
    }
    size_t rest = (n - i) % 16;
    if (n >= i + 16) kernel(src + i, dst + i, n - i - rest, how);
    if (how.past) _mm_sfence(), how.past = false;
    if (rest && twice) return kernel(src + n - 16, dst + n - 16, 16, how);
    if (rest) {
        S in[16];
        D out[16];
        Block<S, 16>::loadPart(src + n - rest, rest).store(in);
        kernel(in, out, 16, how);
        Block<D, 16>::load(out).storePart(dst + n - rest, rest);
    }
}

}  // namespace

template <class S, class D>
void toIntegers(const S* src, D* dst, size_t n, RoundMode rnd, int scaleFactor, NaN nan) {
    constexpr uint32_t all = FloatMode::rounding | FloatMode::denormals | FloatMode::masks | FloatMode::invalid;
    FloatMode mode(FloatMode::masks, all);
    if constexpr (sizeof(S) == 4)
        if (scaleFactor < -126 || scaleFactor > 126)  // more than a float can scale by
            return convertVia<double>(src, dst, n, toFloats<float, double>, [=](const double* x, D* y, size_t m) {
                toIntegers(x, y, m, rnd, scaleFactor, nan);
            });
    scaleFactor = std::clamp(scaleFactor, -1008, 1022);
    bool scaled = scaleFactor != 0;
    Conversion<S> how = {powerOfTwo<S>(-scaleFactor), nan, false};
    auto [trusting, correcting] = rnd == roundNearest ? kernels<S, D, roundNearest>(scaled)
                                : rnd == roundZero    ? kernels<S, D, roundZero>(scaled)
                                                      : kernels<S, D, roundFin>(scaled);

    // What doesn't fit in 32 bits raises the invalid flag. As long as it stays down, as with all
    // sensible data, no result needs a second look. Once it is up, the piece is converted again, so its
    // source must still be there; and the flag takes as long to read as some hundred elements.
    constexpr size_t piece = streamAbove / sizeof(D);
    size_t i = 0;
    if (n >= 256 && apart(src, dst, n))
        for (; i < n; i += piece) {
            run(trusting, src + i, dst + i, std::min(piece, n - i), how);
            if (mode.raised(FloatMode::invalid)) break;
        }
    if (i < n) run(correcting, src + i, dst + i, n - i, how);
}

namespace {

// What a NaN becomes in the modes to zero and to nearest; half away from zero; there with a scale factor.
struct NaNs { NaN plain, away, awayScaled; };
template <class S, class D> constexpr NaNs nans;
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
    int64_t r = mode == roundNearest ? _mm_cvtsd_si64(_mm_set_sd(x))
              : mode == roundZero    ? int64_t(_mm_cvttsd_si64(_mm_set_sd(x)))
                                     : _mm_cvttsd_si64(_mm_set_sd(x + std::copysign(belowHalf<double>, x)));
    return x >= 0x1p63 ? INT64_MAX : r;
}

// Below 2^51 a sum does it: the fraction of 1.5 · 2^52 + x ends with the whole number.
template <RoundMode mode> void to64Bits(const double* src, int64_t* dst, size_t n, double factor) {
    eachBlock<8>(n, [=](Block<double, 8> x) {
        const Vec<double> base(0x1.8p52), half(belowHalf<double>);
        const Vec<int64_t> exponents(0x7FF0000000000000);
        Vec<int32_t> largest(0);
        Block<int64_t, 8> r;
#pragma GCC unroll 4
        for (size_t i = 0; i < 4; ++i) {
            Vec<double> y = x[i] = x[i] * factor;
            largest = max(largest, as<int32_t>(as<int64_t>(y) & exponents));
            if constexpr (mode == roundFin) y = y + copySign(half, y);
            if constexpr (mode != roundNearest) y = round<Round::zero>(y);
            r[i] = as<int64_t>(y + base) - as<int64_t>(base);
        }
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
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), require(named, zolErrBadRoundMode))) return bad;
    FloatMode mode;
    auto convert = rnd == roundNearest ? to64Bits<roundNearest>
                 : rnd == roundZero    ? to64Bits<roundZero>
                                       : to64Bits<roundFin>;
    convert(pSrc, pDst, len, powerOfTwo<double>(-std::clamp(scaleFactor, -1008, 1022)));
    return zolOk;
}

#define TO_INTEGER(name, S, D)                                                                \
    template void toIntegers(const S*, D*, size_t, RoundMode, int, NaN);                      \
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
