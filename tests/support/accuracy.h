// How far a vector function is from the exact value, in units in the last place.
#pragma once

#include <algorithm>
#include <cmath>
#include <limits>
#include <random>
#include <vector>

// Judges float by double and double by long double.
template <class T> struct WiderOf { using type = long double; };
template <> struct WiderOf<float> { using type = double; };
template <class T> using Wider = typename WiderOf<T>::type;

// The error of a result in units in the last place of the exact value.
template <class T> double unitsOff(T result, Wider<T> exact) {
    using Limits = std::numeric_limits<T>;
    if (std::isnan(exact)) return std::isnan(result) ? 0 : INFINITY;
    if (std::isinf(exact) || std::isinf(result)) return T(exact) == result ? 0 : INFINITY;
    int exponent = exact == 0 ? Limits::min_exponent : std::max(std::ilogb(exact) + 1, Limits::min_exponent);
    return double(std::fabs(std::ldexp(Wider<T>(result) - exact, Limits::digits - exponent)));
}

// n numbers from `first` to `last`, a random one in each of n equal steps.
template <class T> std::vector<T> dense(T first, T last, size_t n = 20000) {
    std::mt19937_64 random(n);
    std::vector<T> x(n);
    for (size_t i = 0; i < n; ++i) x[i] = T(first + (last - first) * ((i + random() * 0x1p-64L) / n));
    return x;
}

// n numbers of every size between two positive ones, in any order: neighbours may need different formulas.
template <class T> std::vector<T> everySize(T first, T last, size_t n = 20000) {
    std::vector<T> x = dense<T>(std::log2(first), std::log2(last), n);
    for (T& value : x) value = std::clamp(T(std::exp2((long double)value)), first, last);
    std::shuffle(x.begin(), x.end(), std::mt19937());
    return x;
}

struct WorstCase {
    double units = 0;
    long double at = 0;
    int digits = 0;  // of its type
    double correctBits() const { return digits - std::log2(std::max(units, 0.5)) - 1; }
};

// The worst result of call(src, dst, n) against exact(x), which takes and returns the wider type.
template <class T, class Call, class Exact>
WorstCase worstCase(const std::vector<T>& x, Call call, Exact exact) {
    std::vector<T> y(x.size());
    call(x.data(), y.data(), int(x.size()));
    WorstCase worst = {0, 0, std::numeric_limits<T>::digits};
    for (size_t i = 0; i < x.size(); ++i)
        if (double units = unitsOff(y[i], exact(Wider<T>(x[i]))); !(units <= worst.units))
            worst.units = units, worst.at = x[i];
    return worst;
}
