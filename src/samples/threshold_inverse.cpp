// Reciprocals of samples that have been moved out to a level.
#include <cmath>

#include "core/complex.h"
#include "core/copy.h"
#include "core/float_mode.h"
#include "samples/threshold.h"

namespace {

// Where the precisions differ: a level that is a NaN counts as zero, or makes every result a NaN; and
// a zero sample takes its sign to the level, or becomes positive.
template <class T> inline constexpr bool nanLevelIsZero = std::is_same_v<T, double>;
template <class T> inline constexpr bool zeroKeepsSign = std::is_same_v<T, float>;

template <class T> ZolResult invert(const T* src, T* dst, int len, T level) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), notNegative(level))) return bad;
    const FloatMode quiet(FloatMode::masks, FloatMode::masks);
    size_t n = size_t(len);
    const Vec<T> one(1), zero(0), l(level), sign(T(-0.0));
    if (level == 0 || (std::isnan(level) && nanLevelIsZero<T>)) {
        auto zeros = zero == one;
        eachVec(n, [&](Vec<T> x) {
            zeros = zeros | (x == zero);
            return one / x;
        }, dst, src);
        return any(zeros) ? zolWarnZeroReciprocal : zolOk;
    }
    eachVec(n, [=](Vec<T> x) { return one / (max(abs(x), l) | (x & sign)); }, dst, src);
    return zolOk;
}

// One sample of any size but 0.
template <class C> [[gnu::noinline]] C reciprocal(C z, Part<C> level) {
    using T = Part<C>;
    long double re = z.re, im = 0 - z.im, square = re * re + im * im, l = level;
    if (std::isinf(square)) return {std::copysign(T(0), T(re)), std::copysign(T(0), T(im))};
    long double divisor = square < l * l ? l * std::sqrt(square) : square;
    return {T(re / divisor), T(im / divisor)};
}

template <class C> ZolResult invertComplex(const C* src, C* dst, int len, Part<C> level) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), notNegative(level))) return bad;
    using T = Part<C>;
    const FloatMode quiet(FloatMode::masks, FloatMode::masks);
    size_t n = size_t(len);
    if (std::isnan(level)) {
        if (!nanLevelIsZero<T>) return fill(C{level, level}, dst, n), zolOk;
        level = 0;
    }
    // Squares from `least` to `most` and their reciprocals have full precision; one by one what lies outside.
    constexpr T r = sizeof(T) == 4 ? T(0x1p63) : T(0x1p511);
    const Vec<T> least(level <= r ? 1 / r / r : INFINITY), most(r * r), l(level), levelSquare(level * level), one(1);
    const Vec<T> lowest = max(least, levelSquare);
    const Vec<T> bound(1 / std::abs(level));
    auto zeros = one == Vec<T>(0);
    auto inverse = [=](Split<C> z, Vec<T> divisor) {
        Vec<T> factor = one / divisor;
        return Split<C>(z.re * factor, (Vec<T>(0) - z.im) * factor);  // 0 stays positive
    };
    auto op = [&](Split<C> z) -> typename Split<C>::Samples {
        Vec<T> square = z.re * z.re + z.im * z.im;
        if (all((lowest <= square) & (square <= most))) [[likely]] return inverse(z, square);
        Split<C> result = inverse(z, select(square < levelSquare, l * sqrt(square), square));
        auto odd = ~((least <= square) & (square <= most));
        if (!any(odd)) return result;
        auto zero = (z.re == Vec<T>(0)) & (z.im == Vec<T>(0));
        zeros = zeros | zero;
        Vec<T> ofZero = zeroKeepsSign<T> || level == 0 ? copySign(bound, z.re) : bound;
        result = {select(zero, ofZero, result.re), select(zero, Vec<T>(0), result.im)};
        return oneByOne(signBits(odd & ~zero), Split<C>(z.re, z.im), result,
                        [=](C one) { return reciprocal(one, level); });
    };
    // The formula takes longer than memory: ordinary stores, by pieces too small for streaming.
    constexpr size_t piece = streamAbove / sizeof(C) / 2;
    for (size_t at = 0; at < n; at += piece) eachBlock<Split<C>::N, 2>(std::min(piece, n - at), op, dst + at, src + at);
    return level == 0 && any(zeros) ? zolWarnZeroReciprocal : zolOk;
}

}  // namespace

THRESHOLD(zolsThreshold_LTInv_32f, zolsThreshold_LTInv_32f_I, float, invert)
THRESHOLD(zolsThreshold_LTInv_64f, zolsThreshold_LTInv_64f_I, double, invert)
THRESHOLD(zolsThreshold_LTInv_32fc, zolsThreshold_LTInv_32fc_I, Cplx32f, invertComplex)
THRESHOLD(zolsThreshold_LTInv_64fc, zolsThreshold_LTInv_64fc_I, Cplx64f, invertComplex)
