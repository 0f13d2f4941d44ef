// Hyperbolic sine and cosine in double. With a = |x| = n ln 2 / steps + r, a table gives the sine and
// cosine of the first part, two short polynomials those of r, and the addition theorems the result.
#include <cmath>

#include "transcend/exp_one.h"
#include "transcend/frame.h"

namespace {

// a as a whole number of steps, ln 2 / steps each, and a rest.
template <int steps> struct Reduced {
    // Numbers of its size have units of 1 / steps: what it is added to rounds to them.
    static constexpr double shifter = 0x1.8p52 / steps;

    Vec<double> rest;
    Vec<int64_t> step, exponent;  // the steps modulo 2^step, and whole powers of two, in the place of a double's exponent

    Reduced(Vec<double> a, double ln2High, double ln2Low) : Reduced(a, a * 1.4426950408889634 + shifter, ln2High, ln2Low) {}
    Reduced(Vec<double> a, Vec<double> shifted, double ln2High, double ln2Low) {
        Vec<double> n = shifted - shifter;
        rest = (a - n * ln2High) - n * ln2Low;
        step = as<int64_t>(shifted) & (steps - 1);
        exponent = (as<int64_t>(shifted) << (52 - std::countr_zero(unsigned(steps)))) & 0x7FF0000000000000;
    }
    Vec<double> up(Vec<double> x) const { return as<double>(as<int64_t>(x) + exponent); }
    Vec<double> down(Vec<double> x) const { return as<double>(as<int64_t>(x) - exponent); }
};

// 2^(j / steps) / 2, as a pair or as the nearest double.
constexpr Pair<double> halfPowers(int j, int steps) { return Pair<double>(exp(ln2 * j / steps) / 2); }
constexpr double halfPower(int j, int steps) { return double(exp(ln2.hi * j / steps) / 2); }

// For elements beyond the fast formulas: e^|x| / 2, all that counts there, or an infinity.
MathErrCode halfExp(double x, double& result) {
    if (std::fabs(x) >= 710.475860073944) return result = INFINITY, mathErrOverflow;
    auto [hi, rest, exponent] = splitExp(std::fabs(x));
    return result = (hi + rest) * powerOfTwo<double>(exponent - 2) * 2, mathErrNone;
}

// --- cosh(a) = C + C (cosh r - 1) + S sinh r, S and C the sine and cosine of the steps.

struct Cosh {
    MathErrCode rare(double x, double& result) const {
        return std::isfinite(x) ? halfExp(x, result) : (result = x * x, mathErrNone);
    }
    static Vec<int64_t> special(Vec<double> x) { return beyond(x, 707.7); }
};

struct CoshHA : Cosh {
    static constexpr auto growing = tabulate<128>([](int j) { return halfPowers(j, 128); });
    static constexpr auto falling = tabulate<128>([](int j) { return halfPower(-j, 128); });

    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Reduced<128> at(abs(x), 0.69314718055829871, 1.6465949582897082e-12);
        Vec<double> r = at.rest, square = r * r;
        Vec<double> sinh = r + polynomial(square, 0.16666666666667068, 0.0083333338154500513) * square * r;
        Vec<double> cosh = square * polynomial(square, 0.49999999999999067, 0.041666676847894581);  // less 1
        auto [hi, lo] = look(growing.data(), at.step);
        Vec<double> up = at.up(hi), down = at.down(look(falling.data(), at.step));
        result = up + (down + ((at.up(lo) + (up + down) * cosh) + (up - down) * sinh));
        return special(x);
    }
};

struct CoshLA : Cosh {
    static constexpr auto growing = tabulate<257>([](int j) { return halfPower(j, 256); });

    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Reduced<256> at(abs(x), 0.69314718057285063, -1.2905320270077144e-11);
        Vec<double> r = at.rest, square = r * r;
        Vec<double> sinh = r + 0.16666667931939172 * square * r;
        Vec<double> cosh = square * polynomial(square, 0.49999999999996786, 0.041666680840909361);  // less 1
        Vec<double> up = at.up(look(growing.data(), at.step)), down = at.down(look(growing.data(), 256 - at.step)) * 0.5;
        Vec<double> sum = up + down;
        result = sum + ((up - down) * sinh + cosh * sum);
        return special(x);
    }
};

// --- sinh(a) = S + S (cosh r - 1) + C sinh r, with the sign of x.

struct Sinh {
    MathErrCode rare(double x, double& result) const {
        MathErrCode code = std::isfinite(x) ? halfExp(x, result) : (result = x + x, mathErrNone);
        result = std::copysign(result, x);
        return code;
    }
};

struct SinhHA : Sinh {
    static constexpr auto growing = tabulate<16>([](int j) { return halfPowers(j, 16); });
    static constexpr auto falling = tabulate<16>([](int j) { return halfPowers(-j, 16); });

    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        constexpr double shifter = Reduced<16>::shifter;
        Vec<double> a = abs(x), shifted = a * 1.4426950408889634 + shifter;
        // A single step would cancel most of its table entries. Small numbers do without.
        shifted = select(shifted == shifter + 1. / 16, Vec<double>(shifter), shifted);
        Reduced<16> at(a, shifted, 0.69314718055829871, 1.6465949582897082e-12);

        auto [upHigh, upLow] = look(growing.data(), at.step);
        auto [downHigh, downLow] = look(falling.data(), at.step);
        Vec<double> up = at.up(upHigh), down = at.down(downHigh), cosine = up + down, sine = up - down;
        Vec<double> lost = down + (sine - up);
        downLow = select(abs(downLow) < as<double>(at.exponent), Vec<double>(0), at.down(downLow));
        Vec<double> sineLow = (at.up(upLow) - lost) - downLow;

        Vec<double> r = at.rest, square = r * r, linear = r * cosine;
        Vec<double> cosh = polynomial(square, 0.5, 0.04166666666664884, 0.0013888888970874393, 2.4801762009559563e-05) * square;
        Vec<double> sinh = polynomial(square, 0.16666666666671864, 0.008333333269141919, 0.0001984365544582726) * square;
        result = copySign(sine + (linear + ((sineLow + sinh * linear) + cosh * sine)), x);
        return beyond(x, 669.775);
    }
};

struct SinhLA : Sinh {
    // The sine of j steps, and half their falling power.
    static constexpr auto sines = tabulate<128>([](int j) { return double((exp(ln2.hi * j / 128) - exp(-ln2.hi * j / 128)) / 2); });
    static constexpr auto falling = tabulate<128>([](int j) { return halfPower(-j, 128); });

    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Reduced<128> at(abs(x), 0.69314718055829871, 1.6465949582897082e-12);
        Vec<double> half = look(falling.data(), at.step), up = at.up(half), down = at.down(half);
        Vec<double> grown = at.up(look(sines.data(), at.step)), sine = (up - down) + grown, cosine = grown + (up + down);
        Vec<double> r = at.rest, square = r * r;
        Vec<double> sinh = r + polynomial(square, 0.16666666666666199, 0.008333335370815995) * square * r;
        Vec<double> cosh = square * polynomial(square, 0.49999999999996786, 0.041666680840909361);  // less 1
        result = copySign(sine + (cosh * sine + sinh * cosine), x);
        return beyond(x, 707.7);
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
