// Samples as exact numbers, to judge sums of products by.
#pragma once

#include <complex>
#include <limits>

#include "core/element.h"

using Exact = std::complex<long double>;

template <class T> Exact exact(T x) {
    if constexpr (isComplex<T>) return Exact(x.re, x.im);
    else return x;
}

// What rounding may cost a sum of `count` products of two numbers below 8, as Fenced has them.
template <class T> double roundingOf(size_t count) {
    return 64 * double(count + 4) * std::numeric_limits<Part<T>>::epsilon();
}
