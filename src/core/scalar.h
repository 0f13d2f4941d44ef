// Functions of one number, for set-up work: tables, windows, filter design. They are the standard library's, under the
// names that the inner interface fixes: all of them stand here, whether they have callers or not.
#pragma once

#include <bit>
#include <cmath>
#include <limits>

#include "core/element.h"
#include "core/vec.h"

inline double q5_zolsSqrtOne(double x) { return std::sqrt(x); }
inline float q5_zolsSqrtOneF(float x) { return std::sqrt(x); }
inline double q5_zolsFloorOne(double x) { return std::floor(x); }
inline float q5_ownsFloorOneF(float x) { return std::floor(x); }
inline double q5_zolsFabsOne(double x) { return std::fabs(x); }
inline double q5_zolsSinOne(double x) { return std::sin(x); }
inline double q5_zolsCosOne(double x) { return std::cos(x); }
inline double q5_zolsTanOne(double x) { return std::tan(x); }
inline double q5_zolsExpOne(double x) { return std::exp(x); }
inline float q5_ownsExpOneF(float x) { return float(std::exp(double(x))); }
inline double q5_zolsLogOne(double x) { return std::log(x); }
inline double q5_zolsPowOne(double x, double y) { return std::pow(x, y); }
inline double q5_zolsAtan2One(double y, double x) { return std::atan2(y, x); }

// (cos, sin) of an angle by a single call, which clang wouldn't make of the two.
inline Cplx64f pointAt(double angle) {
    double sine, cosine;  // not the parts of one record: read as a whole, these would wait for both stores
    sincos(angle, &sine, &cosine);
    return {cosine, sine};
}

// 2^exponent, for exponents of normal numbers.
template <class T> constexpr T powerOfTwo(int exponent) {
    using Limits = std::numeric_limits<T>;
    using Int = typename IntOf<sizeof(T)>::type;
    return std::bit_cast<T>(Int(Int(exponent + Limits::max_exponent - 1) << (Limits::digits - 1)));
}
