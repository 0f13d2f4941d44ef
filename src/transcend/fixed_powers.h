// Powers with exponents that have a formula of their own, in double. Zeros and negative numbers
// below fractional exponents: see each.
#pragma once

#include "transcend/vector_math.h"

MathOfOne<double> powMinusOne;      // 1/x; a zero gives an infinity of its sign and mathErrSingularity
MathOfOne<double> powMinusHalf;     // the same for zeros; negative numbers give a NaN and mathErrDomain
MathOfOne<double> powThird;         // the real cube root, of negative numbers too
MathOfOne<double> powMinusThird;    // its inverse; zeros as in powMinusOne
MathOfOne<double> powTwoThirds;     // of |x|
MathOfOne<double> powThreeHalves;   // negative numbers give a NaN and mathErrDomain
