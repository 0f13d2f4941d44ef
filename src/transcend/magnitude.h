// Magnitudes of points.
#pragma once

#include <cmath>

#include "transcend/frame.h"

// Infinite where the squares are. Up to 1.2 units off.
template <class T> struct PlainMagnitude {
    using V = Vec<T>;
    static V formula(V re, V im) { return sqrt(re * re + im * im); }
    Vec<typename V::Int> fast(V re, V im, V& result) const { return result = formula(re, im), typename V::Int(0); }
    MathErrCode rare(T, T, T&) const { return mathErrNone; }
};

// Squares neither overflow nor lose bits where the magnitude is from 2^-480 to 2^511; other elements
// are scaled first.
template <class Plain> struct WholeMagnitude {
    using V = Vec<double>;
    Vec<int64_t> fast(V re, V im, V& result) const {
        result = Plain::formula(re, im);
        constexpr int32_t least = 0x21F00000, most = 0x5FE00000;  // upper halves
        Vec<int32_t> size = as<int32_t>(result) - (least + INT32_MIN);
        return as<int64_t>(size > most - least + INT32_MIN) & ((re | im) != 0);  // the sign bit tells
    }
    MathErrCode rare(double re, double im, double& result) const {
        if (std::isinf(re) || std::isinf(im)) result = INFINITY;
        else if (std::isnan(re) || std::isnan(im)) result = std::isnan(re) ? re + re : im + im;
        else {
            double scale = std::max(std::fabs(re), std::fabs(im)) > 1 ? 0x1p-600 : 0x1p600;
            result = Plain::formula(re * scale, im * scale)[0] / scale;
        }
        return mathErrNone;
    }
};
