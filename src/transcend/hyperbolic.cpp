// Hyperbolic sine and cosine in double. With a = |x| = n ln 2 / steps + r, a table gives the sine and
// cosine of the first part, two short polynomials those of r, and the addition theorems the result.
#include <cmath>

#include "transcend/frame.h"

namespace {

// a as a whole number of steps, ln 2 / steps each, and a rest.
template <int steps> struct Reduced {
    // Numbers of its size have units of 1 / steps: what it is added to rounds to them.
    static constexpr double shifter = 0x1.8p52 / steps;
    // The first part has so few bits that no product with a count of steps is rounded.
    static constexpr double ln2High = steps == 256 ? 0.69314718057285063 : 0.69314718055829871;
    static constexpr double ln2Low = steps == 256 ? -1.2905320270077144e-11 : 1.6465949582897082e-12;

    Vec<double> rest;
    Vec<int64_t> step, exponent;  // steps beyond a whole power of two, and that power in the place of a double's

    // Numbers nearest to one of the first `skipped` steps take none.
    explicit Reduced(Vec<double> a, int skipped = 0) {
        Vec<double> shifted = a * 1.4426950408889634 + shifter;
        if (skipped) shifted = select(shifted <= shifter + double(skipped) / steps, Vec<double>(shifter), shifted);
        Vec<double> n = shifted - shifter;
        rest = (a - n * ln2High) - n * ln2Low;
        step = as<int64_t>(shifted) & (steps - 1);
        exponent = (as<int64_t>(shifted) << (52 - std::countr_zero(unsigned(steps)))) & 0x7FF0000000000000;
    }
    Vec<double> up(Vec<double> x) const { return as<double>(as<int64_t>(x) + exponent); }
    Vec<double> down(Vec<double> x) const { return as<double>(as<int64_t>(x) - exponent); }
};

// The nearest double to x, and what it lacks, in parts of it.
constexpr Pair<double> relativePair(Float128 x) { return {double(x), double((x - double(x)) / double(x))}; }

// 2^(j / steps) / 2.
constexpr double halfPower(int j, int steps) { return double(exp(ln2 * j / steps) / 2); }

// --- cosh(a) = C cosh r + S sinh r and sinh(a) = S cosh r + C sinh r, S and C the sine and cosine of
// the steps.

// To the last bits: cosh(a), or sinh(a) if sign is -1. `series` is that of sinh r, from r^3 on.
template <int sign, class... Series> Vec<double> precise(const Reduced<128>& at, Series... series) {
    static constexpr auto halfPowers = tabulate<128>([](int j) { return relativePair(exp(ln2 * j / 128) / 2); });
    static constexpr auto halfInverses = tabulate<128>([](int j) {
        return relativePair(exp(ln2 * -j / 128) / 2 * sign);
    });

    Vec<double> r = at.rest, square = r * r, sinh = r + polynomial(square, series...) * square * r;
    Vec<double> cosh = square * polynomial(square, 0.49999999999999067, 0.041666676847894581);  // less 1
    auto [upHigh, upRest] = look(halfPowers.data(), at.step);
    auto [downHigh, downRest] = look(halfInverses.data(), at.step);
    Vec<double> up = at.up(upHigh), down = at.down(downHigh), sum = up + down, lost = down - (sum - up);
    return sum + (((lost + (up * upRest + down * downRest)) + sum * cosh) + (up - down) * sinh);
}

// What those formulas don't fit: next to the overflow results are up to 1.9 units off.
Vec<int64_t> special(Vec<double> x) { return beyond(x, 707.7001953124999); }

MathErrCode errorOf(double x, double result) {
    return std::isfinite(x) && !std::isfinite(result) ? mathErrOverflow : mathErrNone;
}

struct Cosh {
    MathErrCode rare(double x, double& result) const { return result = std::cosh(x), errorOf(x, result); }
};

// Up to 0.51 units off.
struct CoshHA : Cosh {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        return result = precise<1>(Reduced<128>(abs(x)), 0.16666666666667068, 0.0083333338154500513), special(x);
    }
};

// Up to 1.5 units off.
struct CoshLA : Cosh {
    static constexpr auto halfPowers = tabulate<257>([](int j) { return halfPower(j, 256); });

    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Reduced<256> at(abs(x));
        Vec<double> r = at.rest, square = r * r;
        Vec<double> sinh = r + 0.16666667931939172 * square * r;
        Vec<double> cosh = square * polynomial(square, 0.49999999999996786, 0.041666680840909361);  // less 1
        Vec<double> up = at.up(look(halfPowers.data(), at.step));
        Vec<double> down = at.down(look(halfPowers.data(), 256 - at.step)) * 0.5;
        Vec<double> sum = up + down;
        result = sum + ((up - down) * sinh + cosh * sum);
        return special(x);
    }
};

struct Sinh {
    MathErrCode rare(double x, double& result) const { return result = std::sinh(x), errorOf(x, result); }
};

// Up to 0.54 units off.
struct SinhHA : Sinh {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Reduced<128> at(abs(x), 27);  // up to 0.15 the series alone is nearer than its sum with a sine
        Vec<double> sinh = precise<-1>(at, 0.1666666666666662, 0.008333333333526894, 0.00019841267243330584,
                                       2.757106079849884e-06);
        return result = copySign(sinh, x), special(x);
    }
};

// Up to 2.2 units off.
struct SinhLA : Sinh {
    static constexpr auto sines = tabulate<128>([](int j) {
        return double((exp(ln2 * j / 128) - exp(-ln2 * j / 128)) / 2);
    });
    static constexpr auto halfInverses = tabulate<128>([](int j) { return halfPower(-j, 128); });

    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Reduced<128> at(abs(x));
        Vec<double> half = look(halfInverses.data(), at.step), up = at.up(half), down = at.down(half);
        Vec<double> grown = at.up(look(sines.data(), at.step));
        Vec<double> sine = (up - down) + grown, cosine = grown + (up + down);
        Vec<double> r = at.rest, square = r * r;
        Vec<double> sinh = r + polynomial(square, 0.16666666666666199, 0.008333335370815995) * square * r;
        Vec<double> cosh = square * polynomial(square, 0.49999999999996786, 0.041666680840909361);  // less 1
        result = copySign(sine + (cosh * sine + sinh * cosine), x);
        return special(x);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<double>> own_zols_dCosh_Q5_ttab = {kernel<CoshLA>, kernel<CoshHA>, kernel<CoshLA>};
constexpr FlavourTable<MathOfOne<double>> own_zols_dSinh_Q5_ttab = {kernel<SinhLA>, kernel<SinhHA>, kernel<SinhLA>};

ZolResult q5_zolsCosh_64f_A53(const double* pSrc, double* pDst, int len) {
    return own_zols_dCosh_Q5_ttab[flavourHA](pSrc, pDst, len);
}
ZolResult q5_zolsSinh_64f_A53(const double* pSrc, double* pDst, int len) {
    return own_zols_dSinh_Q5_ttab[flavourHA](pSrc, pDst, len);
}
