// The functions of vector math against their exact counterparts, with ranges to try them on and their
// largest errors there: tests hold the functions to these, the accuracy bench prints what it finds.
#pragma once

#include <array>
#include <cstdio>
#include <functional>
#include <numbers>
#include <string>

#include "support/accuracy.h"
#include "transcend/vector_math.h"

using Units = std::array<double, 3>;  // errors of LA, HA and EP in units in the last place

// One entry ties a label and three limits to a closure that does the measuring. Limits and kernels
// are indexed by the same flavour number, so the units that worst(flavour, n) finds are to be held
// against largest[flavour].
struct MathFunction {
    std::string name;
    Units largest;
    // The count applies to each range by itself, so a function with three ranges is tried on three
    // times n samples.
    std::function<WorstCase(int flavour, size_t n)> worst;  // of n samples from each range
};

// The last two kinds both start from everySize, and quarterTurns then moves what it gets onto
// multiples of a quarter turn.
enum Spread { evenly, bySize, quarterTurns };

template <class T> struct Range {
    T first, last;
    Spread spread = evenly;

    // Ranges spread by size or by quarter turns all start above zero in the lists below, so
    // negative arguments come from the even ranges alone.
    std::vector<T> samples(size_t n) const {
        if (spread == evenly) return dense(first, last, n);
        std::vector<T> x = everySize(first, last, n);
        constexpr long double quarter = std::numbers::pi_v<long double> / 2;
        // Rounding happens in long double and only the product is narrowed, which leaves the T
        // nearest to a true multiple of pi/2, where the sine or the cosine almost vanishes. An
        // angle of 5 is 3.18 quarters, becomes 3 and ends as 4.712389.
        if (spread == quarterTurns) for (T& angle : x) angle = T(std::round(angle / quarter) * quarter);
        return x;
    }
};

// call(flavour, src, dst, n) against exact(x).
template <class T, class Call, class Exact>
MathFunction mathFunction(std::string name, Units largest, Call call, Exact exact, std::vector<Range<T>> ranges) {
    // Captures by value, because the closure is stored and runs long after the arguments of this
    // call are gone.
    return {name, largest, [=](int flavour, size_t n) {
        // Binds the flavour, so that worstCase sees a plain function of source, destination and
        // count. This n is the length of one call and hides the sample count outside.
        auto ofFlavour = [=](const T* src, T* dst, int n) { call(flavour, src, dst, n); };
        WorstCase worst;
        for (auto& range : ranges)
            if (auto one = worstCase(range.samples(n), ofFlavour, exact); !(one.units < worst.units)) worst = one;
        return worst;
    }};
}
// T is deduced from the table alone. type_identity_t keeps the ranges out of deduction, so braced
// lists of plain numbers convert to them.
template <class T, class Exact>
MathFunction mathFunction(std::string name, Units largest, const FlavourTable<MathOfOne<T>>& table, Exact exact,
                          std::vector<Range<std::type_identity_t<T>>> ranges) {
    // The table is held by reference, so it has to outlive every MathFunction made from it.
    auto call = [&table](int flavour, const T* src, T* dst, int n) { table[flavour](src, dst, n); };
    return mathFunction<T>(name, largest, call, exact, ranges);
}

// Sine and cosine, from the functions of one result and of both.
template <class T> void addSinCos(std::vector<MathFunction>& all, std::string type, Units largest,
                                  const FlavourTable<MathOfOne<T>>& sine, const FlavourTable<MathOfOne<T>>& cosine,
                                  const FlavourTable<MathToTwo<T>>& both) {
    // The argument is generic so that the overload of std::sin follows whatever precision
    // worstCase passes in.
    auto sin = [](auto x) { return std::sin(x); };
    auto cos = [](auto x) { return std::cos(x); };
    // The kernel writes both results. The unwanted one goes to a temporary vector, which lives
    // until the end of the full expression and so through the call.
    auto first = [&](int flavour, auto* x, T* y, int n) { both[flavour](x, y, std::vector<T>(size_t(n)).data(), n); };
    auto second = [&](int flavour, auto* x, T* y, int n) { both[flavour](x, std::vector<T>(size_t(n)).data(), y, n); };
    // From a single turn either way up to the largest finite value, so that small, moderate and
    // huge angles all get samples.
    std::vector<Range<T>> ranges = {{-7, 7}, {-10000, 10000}, {T(-2e7), T(2e7)}, {1, T(4e9), quarterTurns},
                                    {T(1e-30), std::numeric_limits<T>::max(), bySize}};
    all.push_back(mathFunction("sin " + type, largest, sine, sin, ranges));
    all.push_back(mathFunction("cos " + type, largest, cosine, cos, ranges));
    // The combined kernel is held to the same limits as the kernels of one result, with each of
    // its two outputs measured as a function of its own.
    all.push_back(mathFunction("sin of both " + type, largest, first, sin, ranges));
    all.push_back(mathFunction("cos of both " + type, largest, second, cos, ranges));
}

inline std::vector<MathFunction> mathFunctions() {
    auto exp = [](auto x) { return std::exp(x); };
    auto ln = [](auto x) { return std::log(x); };
    auto sqrt = [](auto x) { return std::sqrt(x); };
    auto cbrt = [](auto x) { return std::cbrt(x); };
    auto sinh = [](auto x) { return std::sinh(x); };
    auto cosh = [](auto x) { return std::cosh(x); };
    auto atan = [](auto x) { return std::atan(x); };
    constexpr double tiny = 0x1p-1074, largest = std::numeric_limits<double>::max();

    // Where limits depend on the range, a function gets a second entry: EP's ln may be 2.9e9 units
    // off next to 1 but 1.7e7 elsewhere. Limits in EP are large because few bits are right: 2170
    // units are about 11 of a float's 24 bits. The even ranges of exp begin where results have
    // rounded to zero and stop just short of overflow, as at 709.7 when the largest double's
    // logarithm is 709.78.
    std::vector<MathFunction> all = {
        mathFunction("exp 32f", {2.9, 0.57, 2170}, own_zols_sExp_Q5_ttab, exp,
                     {{-104, 88.7f}, {-1, 1}, {1e-38f, 1, bySize}}),
        mathFunction("exp 64f", {3.1, 0.53, 3e7}, own_zols_dExp_Q5_ttab, exp,
                     {{-745.2, 709.7}, {-1, 1}, {1e-300, 1, bySize}}),
        mathFunction("ln 32f", {4, 0.98, 1570}, own_zols_sLn_Q5_ttab, ln,
                     {{0.6f, 1.5f}, {0.999f, 1.001f}, {1e-45f, 3.4e38f, bySize}}),
        mathFunction("ln 64f", {0.51, 0.51, 1.7e7}, own_zols_dLn_Q5_ttab, ln,
                     {{tiny, 0.9, bySize}, {1.1, largest, bySize}}),
        mathFunction("ln 64f next to 1", {0.53, 0.53, 2.9e9}, own_zols_dLn_Q5_ttab, ln, {{0.9, 1.1}, {0.999, 1.001}}),
        mathFunction("sqrt 64f", {0.501, 0.501, 0.501}, own_zols_dSqrt_Q5_ttab, sqrt, {{tiny, largest, bySize}}),
        mathFunction("cbrt 32f", {2.9, 0.52, 450}, own_zols_sCbrt_Q5_ttab, cbrt, {{-8, 8}, {1e-45f, 3.4e38f, bySize}}),
        mathFunction("sinh 64f", {2.2, 0.54, 2.2}, own_zols_dSinh_Q5_ttab, sinh,
                     {{-707.7, 707.7}, {-2, 2}, {tiny, 700, bySize}}),
        mathFunction("cosh 64f", {1.5, 0.51, 1.5}, own_zols_dCosh_Q5_ttab, cosh,
                     {{-707.7, 707.7}, {-2, 2}, {tiny, 700, bySize}}),
        mathFunction("sinh 64f, largest", {1.9, 1.9, 1.9}, own_zols_dSinh_Q5_ttab, sinh, {{707.7, 710.475}}),
        mathFunction("cosh 64f, largest", {1.9, 1.9, 1.9}, own_zols_dCosh_Q5_ttab, cosh, {{707.7, 710.475}}),
        mathFunction("atan 32f", {2.7, 0.83, 3780}, own_zols_sAtan_Q5_ttab, atan,
                     {{-10, 10}, {0.1f, 10, bySize}, {1e-38f, 3e38f, bySize}}),
        mathFunction("atan 64f", {2.5, 0.59, 2.2e7}, own_zols_dAtan_Q5_ttab, atan,
                     {{-10, 10}, {0.1, 10, bySize}, {1e-308, 1e308, bySize}}),
    };
    addSinCos(all, "32f", {2.9, 0.61, 2540}, own_zols_sSin_Q5_ttab, own_zols_sCos_Q5_ttab, own_zols_sSinCos_Q5_ttab);
    addSinCos(all, "64f", {3.7, 0.51, 6.2e7}, own_zols_dSin_Q5_ttab, own_zols_dCos_Q5_ttab, own_zols_dSinCos_Q5_ttab);

    // A fixed imaginary part turns the magnitude into a function of one variable, the only shape
    // that worstCase can sample.
    auto magnitude = [](int flavour, const double* x, double* r, int n) {
        std::vector<Cplx64f> z;
        for (int i = 0; i < n; ++i) z.push_back({x[i], 0.7});
        own_zols_zAbs_Q5_ttab[flavour](z.data(), r, n);
    };
    all.push_back(mathFunction<double>("|x + 0.7i| 64fc", {1.3, 0.51, 1.3}, magnitude,
                                       [](long double x) { return std::hypot(x, (long double)(0.7)); },
                                       {{-3, 3}, {1e-10, 1e10, bySize}}));

    // Here the samples are ratios y/x and the second argument stays fixed, once for each sign and
    // for ordinary, tiny and huge sizes. At 1.7e38 a ratio of 2 gives a y of 3.4e38, just below
    // the largest float, and much larger ratios overflow to infinity.
    for (float x : {0.7f, -0.7f, 1.0f, -1.0f, 3e-38f, -3e-38f, 1.7e38f, -1.7e38f}) {
        auto call = [x](int flavour, const float* ratios, float* angles, int n) {
            std::vector<float> y(ratios, ratios + n), across(size_t(n), x);
            for (float& value : y) value *= x;
            own_zols_sAtan2_Q5_ttab[flavour](y.data(), across.data(), angles, n);
        };
        // Repeats the float product that the kernel's y went through, so that its rounding,
        // underflow or overflow is not counted as an error of the kernel.
        auto exact = [x](double ratio) { return std::atan2(double(float(ratio) * x), double(x)); };
        char name[40];
        snprintf(name, sizeof name, "atan2(y, %g) 32f", double(x));
        all.push_back(mathFunction<float>(name, {3.6, 0.83, 3780}, call, exact, {{-2, 2}, {1e-20f, 1e20f, bySize}}));
    }

    // Exponents are grouped by the limits they share.
    struct { Units largest; std::vector<double> exponents; } powers[] = {
        {{0.85, 0.85, 0.85}, {2, -1, 0.5, -0.5, 1.5}},      // formulas of their own
        {{1, 0.52, 250}, {1 / 3.0, -1 / 3.0, 2 / 3.0}},     // in EP, which takes them for thirds
        {{1.4, 0.54, 6.5e7}, {2.5, 0.3, -3.7, 100.3, 1e-10, 1e5}}};
    for (auto& [units, exponents] : powers)
        for (double y : exponents) {
            // The exponent is copied because the loop variable is gone by the time the closure
            // runs.
            auto call = [y](int flavour, auto* x, double* r, int n) { own_zols_dPowx_Q5_ttab[flavour](x, r, n, y); };
            auto exact = [y](long double x) { return std::pow(x, (long double)(y)); };
            char name[40];
            // Three digits serve only as a label: 1/3 shows as 0.333 and 100.3 as 100, while the
            // kernel gets the full value.
            snprintf(name, sizeof name, "x^%.3g 64f", y);
            all.push_back(mathFunction<double>(name, units, call, exact,
                                               {{0.5, 4}, {0.999, 1.001}, {tiny, largest, bySize}}));
        }
    return all;
}
