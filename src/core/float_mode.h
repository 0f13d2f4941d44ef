// The processor's floating-point mode, borrowed for a scope.
#pragma once

#include "core/vec.h"

// Sets the mode that the code of a scope relies on and restores the caller's at its end: rounding, exception masks,
// denormal modes and earlier exception flags. No load or store moves across the boundary, so what lies between them is
// computed in the new mode; a number that lives in a register across it must be passed through memory.
class FloatMode {
public:
    static constexpr uint32_t rounding = 0x6000, denormals = 0x8040, masks = 0x1F80, invalid = 0x0001;
    static constexpr uint32_t towardsZero = 0x6000;

    // To nearest, exceptions masked, denormals as they are. Or only the bits of `which`, as in `bits`.
    explicit FloatMode(uint32_t bits = masks, uint32_t which = rounding | denormals | masks) : caller(_mm_getcsr()) {
        if ((caller & which) != bits) _mm_setcsr((caller & ~which) | bits);
        asm volatile("" ::: "memory");
    }
    ~FloatMode() {
        asm volatile("" ::: "memory");
        _mm_setcsr(caller);  // far cheaper than reading it again to see whether it differs
    }
    // Whether an exception flag is up: since the scope began, if its mode cleared the flag.
    bool raised(uint32_t flag) const {
        asm volatile("" ::: "memory");
        return _mm_getcsr() & flag;
    }
    FloatMode(const FloatMode&) = delete;
    FloatMode& operator=(const FloatMode&) = delete;

private:
    const uint32_t caller;
};

// Rounding to nearest for a scope. Gives back the caller's rounding alone: exception flags that the
// scope raises stay raised. Costs next to nothing where the caller rounds to nearest already.
class RoundsToNearest {
public:
    RoundsToNearest() : caller(_mm_getcsr() & FloatMode::rounding) { set(0); }
    ~RoundsToNearest() { set(caller); }
    RoundsToNearest(const RoundsToNearest&) = delete;
    RoundsToNearest& operator=(const RoundsToNearest&) = delete;

private:
    void set(uint32_t rounding) const {
        asm volatile("" ::: "memory");
        if (caller) _mm_setcsr((_mm_getcsr() & ~FloatMode::rounding) | rounding);
        asm volatile("" ::: "memory");
    }
    const uint32_t caller;
};

// Roots of sums of squares, infinite where these have overflowed: to infinity, or to the largest number where the
// caller rounds down or towards zero.
template <class T> class RootOfSquares {
public:
    Vec<T> operator()(Vec<T> sum) const {
        return sqrt(as<T>(as<Int>(sum) - (sum == overflowed)));  // the next number after the largest is infinity
    }

private:
    using Int = typename Vec<T>::Int;
    using Limits = std::numeric_limits<T>;
    const Vec<T> overflowed = _mm_getcsr() & 0x2000 ? Limits::max() : Limits::quiet_NaN();  // which equals nothing
};
