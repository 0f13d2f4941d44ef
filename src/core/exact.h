// Exact results in lanes that are too narrow for them, and the loop that scales them. Sums of 16-bit integers have 17
// bits: with a = {32767}, b = {32766} and scaleFactor 1, the exact 65533 becomes 32766.5 and, to even, dst = {32766}:
//     eachScaled<16>(scaleFactor, n, [](Vec<int16_t> x, Vec<int16_t> y) { return Sum(x, y); }, dst, a, b);
// Each kind of result gives itself saturated or divided by 2^s, s > 0, ties to even: Sum, Difference and product() of
// lanes; Number, Widened and Halves for what other formulas give. Sum and Difference have a way of their own to be
// halved.
#pragma once

#include "core/copy.h"
#include "core/loops.h"
#include "core/scale.h"

// dst[i] = op(src[i] ...), scaled. Exact results lie within ±2^exactBits.
template <int exactBits, class T, class Op, class... S>
void eachScaled(int scaleFactor, size_t n, Op op, T* dst, const S*... src) {
    withScale<T, exactBits>(scaleFactor, [=](auto rule) {
        if constexpr (std::is_same_v<decltype(rule), Nothing>) zero(dst, n);
        else eachVec(n, [=](Vec<S>... x) { return rule(op(held(x)...)); }, dst, src...);
    });
}

namespace withHalf {

// A value may end in a half, which its lane can't hold: the lowest bit of `odd` does. In unsigned lanes of 8 and 16
// bits the value is x - odd/2, since `average` rounds up; in all others x + odd/2.
template <class T> inline constexpr bool roundedUp = std::is_unsigned_v<T> && sizeof(T) <= 2;

// The value as a whole number, ties to even.
template <class T> Vec<T> whole(Vec<T> x, Vec<T> odd) {
    if constexpr (roundedUp<T>) return without(x, odd & T(1));
    else return x + (x & odd & T(1));
}

// The value / 2^s, ties to even, 0 < s. Needs no spare bit: x may be anything.
template <class T> Vec<T> shifted(Vec<T> x, Vec<T> odd, int s) {
    Vec<T> one(T(1));
    if constexpr (roundedUp<T>) {  // ties go up in the last step: where that is wrong, 1 is taken away first
        x = subSaturated(x, without(one, without(x >> s, odd)));
        return average(x, T((1 << (s - 1)) - 1)) >> (s - 1);
    } else if constexpr (sizeof(T) == 2) {  // here too
        x = subSaturated(x, without(one, x >> s | odd));
        return productTopRounded(x, Vec<T>(T(1 << (15 - s))));
    } else {
        using U = std::make_unsigned_t<T>;
        Vec<T> quotient = x >> s, rest = x & T((U(1) << s) - 1);
        rest = rest + ((quotient | odd) & one) + T((U(1) << (s - 1)) - 1);
        return quotient + as<T>(as<U>(rest) >> s);
    }
}

}  // namespace withHalf

// a + b.
template <class T> struct Sum {
    Sum(Vec<T> a, Vec<T> b) : a(a), b(b) {}
    Vec<T> saturated() const { return addSaturated(a, b); }
    Vec<T> halved() const { return withHalf::whole(half(), a ^ b); }
    Vec<T> dividedBy(int s) const { return withHalf::shifted(half(), a ^ b, s - 1); }

private:
    Vec<T> a, b;
    Vec<T> half() const {
        if constexpr (withHalf::roundedUp<T>) return average(a, b);
        else return ((a ^ b) >> 1) + (a & b);
    }
};

// a - b.
template <class T> struct Difference {
    Difference(Vec<T> a, Vec<T> b) : a(a), b(b) {}
    Vec<T> saturated() const { return subSaturated(a, b); }
    Vec<T> halved() const {
        if constexpr (std::is_unsigned_v<T>) return dividedBy(1);
        else return max(half(), withHalf::whole(half(), a ^ b));  // the largest difference would wrap
    }
    Vec<T> dividedBy(int s) const {
        if constexpr (std::is_unsigned_v<T>) return withHalf::shifted(saturated(), Vec<T>(T(0)), s);
        else return withHalf::shifted(half(), a ^ b, s - 1);
    }

private:
    Vec<T> a, b;
    Vec<T> half() const { return ((a ^ b) >> 1) - without(b, a); }
};

// x itself, which its lanes hold. Less work where they always have a bit to spare.
template <class T, bool spare = false> struct Number {
    Vec<T> x;
    Vec<T> saturated() const { return x; }
    Vec<T> dividedBy(int s) const {
        if constexpr (spare) return shiftRounded(x, s);
        else return withHalf::shifted(x, Vec<T>(T(0)), s);
    }
};

// Lanes of W, on their way back to lanes of T, half as wide.
template <class T, class W, bool spare = false> struct Widened {
    Number<W, spare> low, high;
    Widened(Vec<W> low, Vec<W> high) : low{low}, high{high} {}
    Vec<T> saturated() const {
        if constexpr (std::is_signed_v<W>) return narrow<T>(low.x, high.x);
        else return joined(min(low.x, most), min(high.x, most));
    }
    Vec<T> dividedBy(int s) const { return joined(low.dividedBy(s), high.dividedBy(s)); }

private:
    static constexpr W most = std::numeric_limits<T>::max();
    static Vec<T> joined(Vec<W> a, Vec<W> b) {
        using S = std::make_signed_t<W>;
        return narrow<T>(as<S>(a), as<S>(b));
    }
};

// 32 bits in two 16-bit lanes, on their way back to 16 bits of T, signed or not.
template <class T> struct Halves {
    Vec<uint16_t> low;
    Vec<T> top;

    Vec<T> saturated() const {
        if constexpr (std::is_signed_v<T>) return narrow<T>(first(low), second(low));
        else return low | (Vec<T>(T(0)) - min(top, T(1)));
    }
    Vec<T> dividedBy(int s) const {
        // Ties go up in the last step: where that is wrong, 1 is taken away first.
        Vec<uint16_t> one(1);
        if (s < 16) {
            Vec<uint16_t> x = subSaturated(low, without(one, low >> s));
            Vec<W> half = W(1) << (s - 1);
            return narrow<T>(as<int32_t>((first(x) + half) >> s), as<int32_t>((second(x) + half) >> s));
        }
        if (s == 16) return top + as<T>(subSaturated(low, without(one, as<uint16_t>(top))) >> 15);
        Vec<T> odd = as<T>(low != Vec<uint16_t>(0));  // a sticky bit for what is lost: the rounding is higher up
        return withHalf::shifted(withHalf::roundedUp<T> ? top - odd : top, odd, s - 16);
    }

private:
    using W = std::conditional_t<std::is_signed_v<T>, int32_t, uint32_t>;
    Vec<W> first(Vec<uint16_t> x) const { return as<W>(interleaveLow(x, as<uint16_t>(top))); }
    Vec<W> second(Vec<uint16_t> x) const { return as<W>(interleaveHigh(x, as<uint16_t>(top))); }
};

// a * b.
inline auto product(Vec<uint8_t> a, Vec<uint8_t> b) {
    return Widened<uint8_t, uint16_t>(as<uint16_t>(widenLow(a) * widenLow(b)),
                                      as<uint16_t>(widenHigh(a) * widenHigh(b)));
}
inline auto product(Vec<int16_t> a, Vec<int16_t> b) { return Halves<int16_t>{as<uint16_t>(a * b), productTop(a, b)}; }
inline auto product(Vec<uint16_t> a, Vec<uint16_t> b) { return Halves<uint16_t>{a * b, productTop(a, b)}; }
inline auto product(Vec<int32_t> a, Vec<int32_t> b) {
    Vec<int64_t> even = multiplyEven(a, b), odd = multiplyEven(oddToEven(a), oddToEven(b));
    return Widened<int32_t, int64_t, true>(interleaveLow(even, odd), interleaveHigh(even, odd));
}
inline auto product(Vec<uint16_t> a, Vec<int16_t> b) {
    Vec<uint16_t> c = as<uint16_t>(b);  // too large by 2^16 where b is negative
    return Halves<int16_t>{a * c, as<int16_t>(productTop(a, c) - (a & as<uint16_t>(b >> 15)))};
}
