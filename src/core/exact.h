// Exact results in lanes that are too narrow for them, and loops that scale them:
//     eachScaled<17>(a, b, dst, n, scaleFactor, [](auto x, auto y) { return Sum(x, y); });
// Each kind of result gives itself saturated, halved, or divided by 2^s, s > 1, ties to even.
#pragma once

#include "core/copy.h"
#include "core/loops.h"
#include "core/scale.h"

// dst[i] = op(src[i]) and dst[i] = op(a[i], b[i]), scaled. Exact results lie within ±2^exactBits.
template <int exactBits, class T, class Op, class... S>
void eachScaled(int scaleFactor, size_t n, Op op, T* dst, const S*... src) {
    withScale<T, exactBits>(scaleFactor, [=](auto rule) {
        if constexpr (std::is_same_v<decltype(rule), Nothing>) zero(dst, n);
        else eachVec(src..., dst, n, [=](Vec<S>... x) { return rule(op(held(x)...)); });
    });
}

namespace exact {

// What a lane can't hold of a value is its half: `odd` has it in the lowest bit. Unsigned lanes of 8
// and 16 bits stand for x - odd/2, since `average` rounds up; all others for x + odd/2.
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
        return _mm_mulhrs_epi16(x, Vec<T>(T(1 << (15 - s))));
    } else {
        Vec<T> quotient = x >> s, rest = x & T((1u << s) - 1);
        rest = rest + ((quotient | odd) & one) + T((1u << (s - 1)) - 1);
        return quotient + as<T>(as<uint32_t>(rest) >> s);
    }
}

}  // namespace exact

// a + b.
template <class T> struct Sum {
    Sum(Vec<T> a, Vec<T> b) : a(a), b(b) {}
    Vec<T> saturated() const { return addSaturated(a, b); }
    Vec<T> halved() const { return exact::whole(half(), a ^ b); }
    Vec<T> dividedBy(int s) const { return exact::shifted(half(), a ^ b, s - 1); }

private:
    Vec<T> a, b;
    Vec<T> half() const {
        if constexpr (exact::roundedUp<T>) return average(a, b);
        else return ((a ^ b) >> 1) + (a & b);
    }
};

// a - b.
template <class T> struct Difference {
    Difference(Vec<T> a, Vec<T> b) : a(a), b(b) {}
    Vec<T> saturated() const { return subSaturated(a, b); }
    Vec<T> halved() const {
        if constexpr (std::is_unsigned_v<T>) return dividedBy(1);
        else return max(half(), exact::whole(half(), a ^ b));  // the largest difference would wrap
    }
    Vec<T> dividedBy(int s) const {
        if constexpr (std::is_unsigned_v<T>) return exact::shifted(saturated(), Vec<T>(T(0)), s);
        else return exact::shifted(half(), a ^ b, s - 1);
    }

private:
    Vec<T> a, b;
    Vec<T> half() const { return ((a ^ b) >> 1) - without(b, a); }
};
