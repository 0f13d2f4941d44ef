// Scaled integer results: the exact result times 2^-scaleFactor, rounded to nearest with ties
// to even, then saturated. Every scale factor is allowed.
#pragma once

#include <algorithm>
#include <climits>
#include <limits>

#include "core/vec.h"

template <class Dst, class X> constexpr Dst saturate(X x) {
    return Dst(std::clamp<X>(x, std::numeric_limits<Dst>::min(), std::numeric_limits<Dst>::max()));
}

// x / 2^s, ties to even, 0 < s. X is a signed integer with a bit to spare, or a Vec of such.
template <class X> constexpr X shiftRounded(X x, int s) {
    if constexpr (requires { typename X::Lane; }) {
        using L = typename X::Lane;
        using U = std::make_unsigned_t<L>;
        return (x + as<L>(as<U>(x) >> s & U(1)) + L((L(1) << (s - 1)) - 1)) >> s;
    } else {
        return (x + ((x >> s) & 1) + (X(1) << (s - 1)) - 1) >> s;
    }
}

// The five cases of the rule. Each takes an exact result x and gives a number that only needs
// saturating to Dst. An x that is a Sum, Difference or other result in lanes (exact.h) gives lanes of
// Dst, saturated.
template <class X> concept InLanes = requires(X x) { x.saturated(); };

struct Unscaled {
    template <class X> constexpr auto operator()(X x) const {
        if constexpr (InLanes<X>) return x.saturated();
        else return x;
    }
};
struct Halved {
    template <class X> constexpr auto operator()(X x) const {
        if constexpr (requires { x.halved(); }) return x.halved();
        else if constexpr (InLanes<X>) return x.dividedBy(1);
        else return shiftRounded(x, 1);
    }
};
struct ScaledDown {  // by more than one bit
    int s;
    template <class X> constexpr auto operator()(X x) const {
        if constexpr (InLanes<X>) return x.dividedBy(s);
        else return shiftRounded(x, s);
    }
};
template <class Dst> struct ScaledUp {  // by no more bits than it takes to saturate all but 0
    int bits;
    template <class X> constexpr auto operator()(X x) const {
        using Limits = std::numeric_limits<Dst>;
        if constexpr (InLanes<X>) return shiftSaturated(x.saturated(), bits);
        else return std::clamp<X>(x, X(Limits::min()) >> bits, (X(Limits::max()) >> bits) + 1) << bits;
    }
};
struct Nothing {  // so far down that nothing is left
    template <class X> constexpr auto operator()(X x) const {
        if constexpr (InLanes<X>) return decltype(x.saturated())(0);
        else return X(0);
    }
};

// Calls loop(rule) with the case that scaleFactor asks for, so that the loop itself has no
// branch. Exact results lie within ±2^exactBits.
template <class Dst, int exactBits, class Loop> constexpr auto withScale(int scaleFactor, Loop loop) {
    if (scaleFactor == 0) return loop(Unscaled{});
    if (scaleFactor > exactBits) return loop(Nothing{});
    if (scaleFactor == 1) return loop(Halved{});
    if (scaleFactor > 0) return loop(ScaledDown{scaleFactor});
    return loop(ScaledUp<Dst>{-std::max(scaleFactor, -std::numeric_limits<Dst>::digits)});
}

// One exact result, scaled. Its type is wider than the destination's, __int128 for 64 bits: rounding needs the room.
template <class Dst, class X> constexpr Dst scaled(X x, int scaleFactor) {
    static_assert(sizeof(X) > sizeof(Dst));
    return withScale<Dst, sizeof(X) * CHAR_BIT - 2>(scaleFactor, [x](auto rule) { return saturate<Dst>(rule(x)); });
}
