// Arctangents in float, of a number and of a point. Large ratios are inverted, or (HA) all are taken
// from the nearest of five angles; odd polynomials do the rest.
#include <cmath>

#include "transcend/frame.h"

namespace {

using V = Vec<float>;
constexpr float halfPi = 1.57079637f;
constexpr float signBit = -0.0f;

// The series of atan(t) / t, for |t| up to 1.
struct LA {
    V square, fourth, even, odd;
    explicit LA(V t) : square(t * t), fourth(square * square),
        even(polynomial(fourth, 0.199919209f, 0.10614863f, 0.0419345051f, 0.00271873176f)),
        odd(polynomial(fourth, -0.141975284f, -0.0744441226f, -0.0155730704f)) {}
    V ofNumber() const { return square * ((fourth * odd + -0.333330423f) + square * even) + 1; }
    V ofPoint() const { return (fourth * even + 1) + square * (odd * fourth + -0.333330423f); }
};
struct EP {
    V series;
    explicit EP(V t) {
        V square = t * t, fourth = square * square;
        series = (0.154571936f * fourth + 0.999775231f) + square * (-0.043525815f * fourth + -0.325505346f);
    }
    V ofNumber() const { return series; }
    V ofPoint() const { return series; }
};

// Up to 2.7 (LA) or 3780 units (EP) off.
template <class Series> struct Atan {
    static constexpr size_t registers = 6;
    void fast(V x, V& result) const {
        Vec<int32_t> large = abs(x) > 1;
        V t = select(large, -1 / x, x), base = (V(halfPi) & as<float>(large)) | (x & signBit);
        result = base + t * Series(t).ofNumber();
    }
};

// The angle of a point in the first quarter as a sum: that of the nearest direction, whose tangent is
// 0, 1/2, 1, 2 or infinite, and the rest in three parts.
struct Quarter {
    V base, rest, restLow, cubic;
    Quarter(V y, V x) {
        struct { float above, times, base, baseLow; } directions[] = {
            {0.375f, 0.5f, 0x1.dac67p-2f, 0x1.586edp-28f}, {0.72000003f, 1, 0x1.921fbp-1f, 0x1.5110bp-23f},
            {1.75f, 2, 0x1.1b6e2p+0f, -0x1.b451p-22f}, {2.68750024f, 1, 0x1.921fbp+0f, 0x1.5110bp-22f}};
        V times = 0, baseLow = 0;
        Vec<int32_t> passed;
        base = 0;
        for (auto& d : directions) {
            passed = y >= d.above * x;
            times = select(passed, V(d.times), times);
            base = select(passed, V(d.base), base);
            baseLow = select(passed, V(d.baseLow), baseLow);
        }
        // The last direction, straight up: -x / y.
        V above = (y & ~as<float>(passed)) - times * x, below = times * y + (x & ~as<float>(passed));
        Vec<double> low = lowToDouble(above) / lowToDouble(below), high = highToDouble(above) / highToDouble(below);
        rest = toFloat(low, high);
        restLow = toFloat(low - lowToDouble(rest), high - highToDouble(rest)) + baseLow;
        V square = rest * rest, fourth = square * square;
        V series = (fourth * -0.139947146f + -0.333331466f) + (0.0849974826f * fourth + 0.199868128f) * square;
        cubic = square * series * rest;
    }
};

// Up to 0.83 units off.
struct AtanHA {
    void fast(V x, V& result) const {
        Quarter at(abs(x), 1);
        result = (at.base + (at.rest + (at.restLow + at.cubic))) | (x & signBit);
    }
};

// The sizes of a point's coordinates. Points on the axes, which real signals and silence are full of,
// fit the formulas like others.
struct Sizes {
    Vec<int32_t> high, wide, smaller, larger;  // as integers, which have the same order
    Sizes(V y, V x) : high(as<int32_t>(abs(y))), wide(as<int32_t>(abs(x))),
        smaller(min(high, wide)), larger(max(high, wide)) {}

    // Whether the smaller one is below 2^lowest, but not zero, or the larger one from 2^123 on.
    Vec<int32_t> special(int lowest) const {
        int32_t first = std::bit_cast<int32_t>(powerOfTwo<float>(lowest)), last = std::bit_cast<int32_t>(0x1p123f) - 1;
        // 1 becomes the smallest integer, 0 the largest.
        return (smaller + INT32_MAX < INT32_MIN + (first - 1)) | (larger > last);
    }
};

struct Atan2 {
    MathErrCode rare(float y, float x, float& result) const {
        result = float(std::atan2(double(y), double(x)));
        return mathErrNone;
    }
    // The whole angle from that in the first quarter.
    static V turned(V angle, V y, V x, float pi) {
        return ((angle | (x & signBit)) + (V(pi) & leftwards(x))) | (y & signBit);
    }
    static V leftwards(V x) { return as<float>(as<int32_t>(x) >> 31); }
};

// Up to 3.6 (LA) or 3780 units (EP) off.
template <class Series> struct Atan2ByRatio : Atan2 {
    Vec<int32_t> fast(V y, V x, V& result) const {
        Sizes of(y, x);
        V steep = as<float>(of.high > max(of.wide - 1, Vec<int32_t>(0)));  // not for 0, 0
        V t = (as<float>(of.smaller) | (steep & signBit)) / max(as<float>(of.larger), V(0x1p-126f));
        result = turned(t * Series(t).ofPoint() + (V(halfPi) & steep), y, x, 2 * halfPi);
        return of.special(-125);
    }
};

// Up to 0.83 units off.
struct Atan2HA : Atan2 {
    Vec<int32_t> fast(V y, V x, V& result) const {
        Quarter at(abs(y), max(abs(x), V(0x1p-126f) & as<float>(y == 0)));  // 0 / 0 would be a NaN
        // To the left it is pi less the angle, with the rounding error of pi put among the small parts.
        V small = ((V(0x1.5777a6p-20f) & leftwards(x)) + at.restLow) + at.cubic;
        result = turned(at.base + (at.rest + small), y, x, 0x1.921fcp+1f);
        return Sizes(y, x).special(-124);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<float>> own_zols_sAtan_Q5_ttab = {kernel<Atan<LA>>, kernel<AtanHA>, kernel<Atan<EP>>};
constexpr FlavourTable<MathOfTwo<float>> own_zols_sAtan2_Q5_ttab = {
    kernel<Atan2ByRatio<LA>>, kernel<Atan2HA>, kernel<Atan2ByRatio<EP>>};

ZolResult q5_zolsAtan_32f_A21(const float* pSrc, float* pDst, int len) {
    return own_zols_sAtan_Q5_ttab[flavourLA](pSrc, pDst, len);
}
ZolResult q5_zolsAtan2_32f_A21(const float* pSrcY, const float* pSrcX, float* pDst, int len) {
    return own_zols_sAtan2_Q5_ttab[flavourLA](pSrcY, pSrcX, pDst, len);
}
