// Conversions between element types, as functions of vectors and of blocks.
#pragma once

#include <algorithm>
#include <iterator>
#include <limits>

#include "core/loops.h"

// --- Vectors: counts in elements, of any size.

// dst[i] = src[i], rounded in the caller's mode where D can't hold it: any integers to float or
// double, float to double.
template <class S, class D> void toFloats(const S* src, D* dst, size_t n);

// What a NaN becomes as an integer: 0, one bound of the destination, or the one that its sign points to.
enum class NaN { zero, lowest, highest, bySign };

// dst[i] = src[i] · 2^-scaleFactor, rounded as rnd says (any unnamed value: half away from zero) and
// saturated. From float or double to integers of 8 to 32 bits. dst may start where src does.
template <class S, class D>
void toIntegers(const S* src, D* dst, size_t n, RoundMode rnd = roundNearest, int scaleFactor = 0, NaN nan = NaN::zero);

// IEEE half precision, as its bits; S is float or int16_t. Rounds to nearest, or towards zero for every other mode.
template <class S> void toHalf(const S* src, uint16_t* dst, size_t n, RoundMode rnd = roundNearest);
void fromHalf(const uint16_t* src, float* dst, size_t n);

// Two conversions in a row, by way of a buffer of M that stays in the first-level cache.
template <class M, class S, class D, class First, class Second>
void convertVia(const S* src, D* dst, size_t n, First first, Second second) {
    M buffer[1024];
    for (size_t i = 0; i < n; i += std::size(buffer)) {
        size_t part = std::min(std::size(buffer), n - i);
        first(src + i, buffer, part);
        second(buffer, dst + i, part);
    }
}

// --- Blocks. In loops a call would pass them through memory.

// What to add before truncating, to round halves away from zero. 0.5 itself would carry 0.49999997 to 1; the next
// number below it doesn't, yet still carries 0.5, as the sum is rounded.
template <class S> constexpr S belowHalf = S(0.5) - std::numeric_limits<S>::epsilon() / 4;

// As many elements as fill one register of the narrower type.
template <class S, class D> inline constexpr size_t perBlock = 16 / std::min(sizeof(S), sizeof(D));
// As many blocks as fill eight registers of D.
template <class S, class D> inline constexpr size_t perRound = 8 / Block<D, perBlock<S, D>>::registers;

// The same numbers in a wider type, or 32-bit integers as float in the rounding mode in force.
template <class D, class S, size_t N> [[gnu::always_inline]] inline Block<D, N> widened(const Block<S, N>& x) {
    if constexpr (std::is_same_v<S, D>) return x;
    else if constexpr (sizeof(S) == 1 && sizeof(D) == 4 && N == 16) {
        Vec<S> v = x.v[0];
        return widened<D>(
            Block<int32_t, N>{widenQuarter<0>(v), widenQuarter<1>(v), widenQuarter<2>(v), widenQuarter<3>(v)});
    } else if constexpr (sizeof(S) < 4) {
        Block<typename decltype(widenLow(x.v[0]))::Lane, N> r;
#pragma GCC unroll 8
        for (size_t i = 0; i < x.registers; ++i) r[2 * i] = widenLow(x.v[i]), r[2 * i + 1] = widenHigh(x.v[i]);
        return widened<D>(r);
    } else {
        Block<D, N> r;
#pragma GCC unroll 8
        for (size_t i = 0; i < x.registers; ++i) {
            if constexpr (sizeof(D) == 4) r[i] = toFloat(x.v[i]);
            else r[2 * i] = lowToDouble(x.v[i]), r[2 * i + 1] = highToDouble(x.v[i]);
        }
        return r;
    }
}

// op(v) of every register.
template <class T, size_t N, class Op> [[gnu::always_inline]] inline auto mapped(const Block<T, N>& x, Op op) {
    Block<typename decltype(op(x.v[0]))::Lane, N> r;
#pragma GCC unroll 8
    for (size_t i = 0; i < x.registers; ++i) r[i] = op(x.v[i]);
    return r;
}

// 32-bit lanes from floating-point ones: op takes one register of floats, or two of doubles.
template <class F, size_t N, class Op> [[gnu::always_inline]] inline auto mappedTo32(const Block<F, N>& x, Op op) {
    Block<int32_t, N> r;
#pragma GCC unroll 8
    for (size_t i = 0; i < r.registers; ++i) {
        if constexpr (sizeof(F) == 4) r[i] = op(x.v[i]);
        else r[i] = op(x.v[2 * i], x.v[2 * i + 1]);
    }
    return r;
}

// Integers in a narrower type, saturated.
template <class D, class S, size_t N> [[gnu::always_inline]] inline Block<D, N> narrowed(const Block<S, N>& x) {
    if constexpr (std::is_same_v<S, D>) return x;
    else if constexpr (sizeof(S) > 2 * sizeof(D)) return narrowed<D>(narrowed<int16_t>(x));
    else {
        Block<D, N> r;
#pragma GCC unroll 8
        for (size_t i = 0; i < r.registers; ++i) r[i] = narrow<D>(x.v[2 * i], x.v[2 * i + 1]);
        return r;
    }
}

// Computed numbers in the type of their destination: a narrower floating-point type, or integers, rounded in the
// caller's mode or truncated, and saturated; a NaN becomes the upper bound.
enum class Fraction { rounded, cut };
template <class D, Fraction fraction = Fraction::rounded, class T, size_t N>
[[gnu::always_inline]] inline Block<D, N> stored(const Block<T, N>& x) {
    if constexpr (std::is_same_v<T, D>) return x;
    else if constexpr (std::is_same_v<D, float>) {
        Block<D, N> r;
#pragma GCC unroll 8
        for (size_t i = 0; i < r.registers; ++i) r[i] = toFloat(x.v[2 * i], x.v[2 * i + 1]);
        return r;
    } else {
        // Unsigned 32 bits are converted as signed ones, 2^31 lower. They become whole numbers first: after the shift
        // they would be rounded twice, or truncated towards the wrong zero.
        using Limits = std::numeric_limits<D>;
        constexpr bool wide = std::is_same_v<D, uint32_t>;
        constexpr Round whole = fraction == Fraction::cut ? Round::zero : Round::inForce;
        const Vec<T> least = T(Limits::min()), most = T(Limits::max());
        auto held = mapped(x, [=](Vec<T> v) {
            v = max(min(v, most), least);
            if constexpr (wide) v = round<whole>(v) - Vec<T>(T(0x1p31));
            return v;
        });
        auto r = mappedTo32(held, [](auto... v) { return fraction == Fraction::cut ? truncate(v...) : toInt(v...); });
        if constexpr (wide) return mapped(r, [](Vec<int32_t> v) { return as<D>(v ^ INT32_MIN); });
        else return narrowed<D>(r);
    }
}
