// The last samples before a call: they come in as the caller's delay line, oldest first, and go out again.
#pragma once

#include <algorithm>

#include "core/convert.h"
#include "core/copy.h"

// Samples as those that filters work on: integers become floats.
template <class S, class T> void toWorking(const S* from, T* to, size_t n) {
    if constexpr (std::is_same_v<S, T>) copy(from, to, n);
    else toFloats(parts(from), parts(to), n * sizeof(T) / sizeof(Part<T>));
}
// And back: rounded to nearest, halves to even, and saturated; a NaN becomes 0. dst may be where the samples are.
template <class T, class S> void fromWorking(const T* from, S* to, size_t n) {
    if constexpr (std::is_same_v<S, T>) copy(from, to, n);
    else toIntegers(parts(from), parts(to), n * sizeof(T) / sizeof(Part<T>));
}

// A delay line without an address stands for zeros.
template <class S, class T> void readHistory(const S* past, T* to, size_t n) {
    if (past) toWorking(past, to, n);
    else zero(to, n);
}

// The last `count` samples after n new ones, to `next`, which may be `past` itself, or null.
template <class S> void writeHistory(const S* past, const S* x, size_t n, S* next, size_t count) {
    if (!next) return;
    const size_t kept = count - std::min(n, count);
    if (past) move(past + count - kept, next, kept);
    else zero(next, kept);
    copy(x + n - (count - kept), next + kept, count - kept);
}
