// What the exponential functions share.
#pragma once

#include <cmath>

#include "transcend/frame.h"

// 2^(j / steps), as numbers or as pairs.
template <class T, int steps> inline constexpr auto powersOfTwo =
    tabulate<steps>([](int j) { return T(exp(ln2 * j / steps)); });

// e^x of an element that the formulas don't fit.
template <class T> MathErrCode rareExp(T x, T& result) {
    result = T(std::exp(double(x)));
    if (!std::isfinite(x)) return mathErrNone;
    return result > std::numeric_limits<T>::max() ? mathErrOverflow
         : result < std::numeric_limits<T>::min() ? mathErrUnderflow : mathErrNone;
}
