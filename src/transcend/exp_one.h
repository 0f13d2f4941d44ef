// e^x of single elements, for those that the formulas of the exponential and hyperbolic functions
// don't fit.
#pragma once

#include <cmath>

#include "transcend/frame.h"

// The nearest double to x, and what it lacks, in parts of it.
constexpr Pair<double> relativePair(Wide x) {
    Pair<double> p(x);
    return p.lo = nearest<double>((x - p.hi) / p.hi), p;
}

// e^x = (hi + rest) 2^exponent, hi from 1 to 2.
struct SplitExp { double hi, rest; int exponent; };

inline SplitExp splitExp(double x) {
    static constexpr auto roots = tabulate<64>([](int j) { return relativePair(exp(ln2 * j / 64)); });
    constexpr double shifter = 0x1.8p52;
    double s = x * 92.332482616893657 + shifter, n = s - shifter;
    double r = (x - n * 0.010830424696223417) - n * 2.5728046223276691e-14;
    double p = polynomial(r, 0.5, 0.16666666666657881, 0.041666666666770519, 0.0083333419951404971,
                          0.0013888870459233254);
    auto [hi, lo] = roots[int(n) & 63];
    return {hi, (p * r * r + r + lo) * hi, int(n) >> 6};
}

// Rounded once, subnormal results too. Exponents from -2000 to 2000.
inline double joined(SplitExp e) {
    auto [hi, rest, exponent] = e;
    if (exponent <= -1022) {
        // Such results are multiples of 2^-1074. Adding and taking off the right number leaves those.
        double shifter = 0x1.8p52 * powerOfTwo<double>(-1074 - exponent);
        double head = (hi + shifter) - shifter;
        rest = ((hi - head + rest) + shifter) - shifter;
        hi = head;
    }
    return (hi + rest) * powerOfTwo<double>(exponent / 2) * powerOfTwo<double>(exponent - exponent / 2);
}

// For x from -746 to 709.7827.
inline double expOfOne(double x) { return joined(splitExp(x)); }

// The ends of the exponential's range: results are infinite above the first number, subnormal below
// the second, zero below the third.
template <class T> struct ExpRange { T overflow, underflow, zero; };
template <class T> inline constexpr ExpRange<T> expRange;
template <> inline constexpr ExpRange<float> expRange<float> = {88.7228317f, -87.3365402f, -103.972076f};
template <> inline constexpr ExpRange<double> expRange<double> = {
    709.78271289338397, -708.39641853226408, -745.13321910194111};

// e^x for one element of any kind; finite() computes what is neither infinite nor zero.
template <class T, class Finite> MathErrCode rareExp(T x, T& result, Finite finite) {
    if (!std::isfinite(x)) return result = x < 0 ? 0 : x * x, mathErrNone;
    if (x > expRange<T>.overflow) return result = INFINITY, mathErrOverflow;
    if (x < expRange<T>.zero) return result = 0, mathErrUnderflow;
    result = T(finite());
    return x < expRange<T>.underflow ? mathErrUnderflow : mathErrNone;
}
