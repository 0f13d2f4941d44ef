// Points by their coordinates: angles, alone and together with the magnitudes.
#include <cmath>
#include <numbers>

#include "transcend/magnitude.h"

namespace {

// (atan t / t - 1) / t^2, for floats up to the tangent of pi/8, for doubles up to 1/2.
Vec<float> series(Vec<float> square) {
    return polynomial(square, -0.33332956f, 0.19977923f, -0.13879822f, 0.08060214f);
}
Vec<double> series(Vec<double> square) {
    using V = Vec<double>;
    V fourth = square * square;
    auto four = [&](V c0, V c1, V c2, V c3) { return (c0 + square * c1) + fourth * (c2 + square * c3); };
    return polynomial(fourth * fourth,
        four(-0.3333333333332768, 0.1999999999866509, -0.14285714176014602, 0.11111106604912849),
        four(-0.09090801142044648, 0.07690672097183057, -0.06650280629032573, 0.05771489292728236),
        (square * 0.03204407366481586 + -0.047550202719095665) + fourth * -0.01235723387566811);
}

// The angle in the first eighth of a turn, measured from the axis or, if it is large, from the diagonal; then in the
// quarter, the half, the whole. (0, 0) gives 0, of floats with the signs of atan2. Up to 2.8 units off.
template <class T> struct Angle {
    using V = Vec<T>;
    using Int = typename V::Int;
    static constexpr size_t registers = sizeof(T) == 4 ? 4 : 3;

    Vec<Int> fast(V x, V y, V& angle) const {
        constexpr T pi = std::numbers::pi_v<T>, large = sizeof(T) == 4 ? 2.4142135f : 2;
        V a = abs(x), b = abs(y), larger = max(a, b), smaller = min(a, b);
        V diagonal = as<T>(smaller * large > larger);
        V t = (smaller - (larger & diagonal)) / (larger + (smaller & diagonal)), square = t * t;
        angle = (V(pi / 4) & diagonal) + (t + square * t * series(square));
        if constexpr (sizeof(T) == 4) angle = max(angle, V(0));  // 0 instead of NaN
        angle = select(b > a, pi / 2 - angle, angle);
        angle = select(as<Int>(x), pi - angle, angle) | (y & T(-0.0));
        if constexpr (sizeof(T) == 8) angle = without(angle, as<T>(as<Int>(larger) == 0));
        // Infinite, or on the way to it. Of doubles the upper half tells.
        return as<Int>(as<int32_t>(a + b) >= (sizeof(T) == 4 ? 0x7F000000 : 0x7FE00000));
    }
    MathErrCode rare(T x, T y, T& angle) const {
        angle = T(std::atan2(double(y), double(x)));
        if (sizeof(T) == 8 && x == INFINITY && std::isfinite(y)) angle = 0;
        return mathErrNone;
    }
};

// Both results of a point, each special where its own kernel says so.
template <class T, class Magnitude> struct PolarForm {
    static constexpr size_t registers = sizeof(T) == 4 ? 4 : 2;
    using V = Vec<T>;
    auto fast(V re, V im, V& magnitude, V& angle) const {
        return Magnitude().fast(re, im, magnitude) | Angle<T>().fast(re, im, angle);
    }
    MathErrCode rare(T re, T im, T& magnitude, T& angle) const {
        V result;
        if (any(Magnitude().fast(re, im, result))) Magnitude().rare(re, im, magnitude);
        if (any(Angle<T>().fast(re, im, result))) Angle<T>().rare(re, im, angle);
        return mathErrNone;
    }
};

}  // namespace

ZolResult phase(const float* re, const float* im, float* angle, int n) {
    return runKernel(Angle<float>(), n, re, im, angle);
}
ZolResult phase(const double* re, const double* im, double* angle, int n) {
    return runKernel(Angle<double>(), n, re, im, angle);
}
ZolResult phase(const Cplx32f* z, float* angle, int n) { return runKernel(Angle<float>(), n, z, angle); }
ZolResult phase(const Cplx64f* z, double* angle, int n) { return runKernel(Angle<double>(), n, z, angle); }

ZolResult cartToPolar(const float* re, const float* im, float* magnitude, float* angle, int n) {
    return runKernel(PolarForm<float, PlainMagnitude<float>>(), n, re, im, magnitude, angle);
}
ZolResult cartToPolar(const double* re, const double* im, double* magnitude, double* angle, int n) {
    return runKernel(PolarForm<double, PlainMagnitude<double>>(), n, re, im, magnitude, angle);
}
ZolResult cartToPolar(const Cplx32f* z, float* magnitude, float* angle, int n) {
    return runKernel(PolarForm<float, PlainMagnitude<float>>(), n, z, magnitude, angle);
}
ZolResult cartToPolar(const Cplx64f* z, double* magnitude, double* angle, int n) {
    return runKernel(PolarForm<double, WholeMagnitude<PlainMagnitude<double>>>(), n, z, magnitude, angle);
}
