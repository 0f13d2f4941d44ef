// The factors that a plan's flag asks for.
#pragma once

#include "core/scalar.h"
#include "zols/types.h"

constexpr bool isFlag(int flag) {
    return flag == scaleFwdByN || flag == scaleInvByN || flag == scaleBySqrtN || flag == scaleNone;
}

// What transforms of n points multiply by; 0: nothing.
template <class T> T scaleOf(int flag, bool inverse, int n) {
    if (flag == scaleBySqrtN) return T(1 / q5_zolsSqrtOne(double(n)));
    return flag == (inverse ? scaleInvByN : scaleFwdByN) ? 1 / T(n) : 0;
}
