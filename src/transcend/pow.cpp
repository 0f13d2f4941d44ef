// x^y for one y and a vector of x, in double.
#include <cmath>

#include "transcend/exp_one.h"
#include "transcend/fixed_powers.h"
#include "transcend/frame.h"

namespace {

constexpr int64_t one = std::bit_cast<int64_t>(1.0), mantissa = (int64_t(1) << 52) - 1;

// --- To the last bits: 2^(y log2 x), with the logarithm and its product with y in two parts.
constexpr double log2e = 0x1.715474p0;  // its first 23 bits

// Row j, for m next to 1 + j/1024: a number of 23 bits near log2e / m, and the rest of log2 m.
struct Log2Row { double inverse, hi, lo; };
constexpr auto log2Rows = tabulate<1025>([](int j) {
    __float128 exact = log2e * 1024.0Q / (1024 + j), unit = exact < 1 ? 0x1p-23Q : 0x1p-22Q;
    double inverse = double(int64_t(exact / unit + 0.5Q) * unit);
    __float128 value = -log(inverse / __float128(log2e)) / ln2.hi - (j < 512 ? 0 : 1);
    double hi = std::bit_cast<double>(std::bit_cast<int64_t>(double(value)) & (int64_t(-1) << 32));
    return Log2Row{inverse, hi, double(value - hi)};
});

constexpr auto roots128 = tabulate<128>([](int j) {
    Wide value = exp(ln2 * j / 128);
    Pair<double> r;
    return r.hi = nearest<double>(value), r.lo = truncated<double>(value - r.hi), r;
});

// y log2 x, nearly `product`, as a number of 128ths and a rest.
struct Log2OfPower {
    Vec<double> product, rest;
    Vec<int64_t> steps;

    Log2OfPower(Vec<double> x, Vec<double> y, double scaledBy = 0) {
        Vec<int64_t> bits = as<int64_t>(x);
        Vec<double> m = as<double>((bits & mantissa) | one), k = exponent(x, 0x3FE7FE0000000000, scaledBy);
        Rows row(log2Rows.data(), (((bits >> 41) & 2047) + 1) >> 1);

        Vec<double> inverse = row[&Log2Row::inverse], mh = head(m), p = m * inverse;
        Vec<double> t = p - log2e, tLost = (mh * inverse - p) + inverse * (m - mh);
        Vec<double> whole = row[&Log2Row::hi] + k, sum = t + whole, sumLost = (whole - sum) + t;
        Vec<double> high = tLost + sum, u = t + tLost;
        Vec<double> low = (row[&Log2Row::lo] + (sumLost + ((sum - high) + tLost))) +
                          u * polynomial(u, 9.597935033233511e-08, -0.3465736568077919, 0.16015105075297303,
                                         -0.08325619496072671, 0.04616704187202374, -0.026667131649815552);

        Vec<double> log = high + low, logLost = low - (log - high);
        Vec<double> lh = head(log), ll = log - lh, yh = head(y), yl = y - yh;
        constexpr double shifter = 0x1.8p45;  // rounds to 128ths
        product = yh * lh;
        Vec<double> shifted = product + shifter;
        steps = as<int64_t>(shifted) - std::bit_cast<int64_t>(shifter);
        rest = (product - (shifted - shifter)) + (((yl * ll + ll * yh) + lh * yl) + logLost * y);
    }
};

// What 2^rest adds to the root hi + lo.
Vec<double> beyondRoot(Vec<double> z, Vec<double> hi, Vec<double> lo) {
    Vec<double> z2 = z * z;
    return ((lo + z2 * z2 * (0.0013333558146428443 * z + 0.009618129107628477) * hi) +
            z2 * (0.055504108664821576 * z + 0.2402265069591007) * hi) + 0.6931471805599453 * z * hi;
}

// A power of two as the factor 2^(steps / 128).
Vec<double> wholePower(Vec<int64_t> steps) { return as<double>(((steps << 45) + one) & ~mantissa); }

// --- What all accuracies share: the elements that their formulas don't fit.
struct Pow {
    double y;

    // x isn't a positive normal number, or y is so large that its product with any logarithm is.
    Vec<int64_t> special(Vec<double> x) const {
        return notPositiveNormal(x) | beyond(Vec<double>(y), 0x1.fffffp1016);
    }

    MathErrCode rare(double x, double& result) const {
        bool whole = std::trunc(y) == y, odd = std::fabs(y) < 0x1p53 && std::fmod(y, 2) != 0 && whole;
        double sign = std::signbit(x) && odd ? -1 : 1;
        if (x == 1) return result = 1, mathErrNone;
        if (std::isnan(x) || std::isnan(y)) return result = std::isnan(x) ? x + x : y + y, mathErrNone;
        if (x == 0) return result = y < 0 ? sign * INFINITY : sign * 0, y < 0 ? mathErrDomain : mathErrNone;
        if (x < 0 && std::isfinite(x) && !whole) return result = -NAN, mathErrDomain;
        if (x == -1) return result = sign, mathErrNone;
        if (std::isfinite(x) && std::isfinite(y)) result = sign * finite(std::fabs(x));
        else result = (std::fabs(x) > 1) == (y > 0) ? sign * INFINITY : sign * 0;
        return mathErrNone;
    }

    // For positive finite x but 1.
    double finite(double x) const {
        bool subnormal = x < 0x1p-1022;
        double modest = std::clamp(y, -0x1p70, 0x1p70);  // beyond which all results are infinite or zero
        Log2OfPower power(subnormal ? x * 0x1p200 : x, modest, subnormal ? 200 : 0);
        if (std::fabs(power.product[0]) > 1100) return power.product[0] > 0 ? INFINITY : 0;
        int steps = int(power.steps[0]);
        auto [hi, lo] = roots128[steps & 127];
        return joined({hi, beyondRoot(power.rest, hi, lo)[0], steps >> 7});
    }
};

struct PowHA : Pow {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Log2OfPower power(x, y);
        auto [hi, lo] = look(roots128.data(), power.steps & 127);
        result = wholePower(power.steps) * (hi + beyondRoot(power.rest, hi, lo));
        return special(x) | beyond(power.product, 0x1.feffep9);
    }
};

struct PowLA : Pow {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Log2OfPower power(x, y);
        Vec<double> z = power.rest, root = wholePower(power.steps) * look(roots128.data(), power.steps & 127).hi;
        result = root + root * z * polynomial(z, 0.6931471805599453, 0.2402265069591007, 0.055504108664821576,
                                              0.009618129107628477, 0.0013333558146428443);
        return special(x) | beyond(power.product, 0x1.feffep9);
    }
};

// --- Half of the bits: e^(y ln x) in plain doubles.
// Entry i belongs to the whole number r = 512 + i, the nearest to 1024/m.
constexpr auto lnOfInverses = tabulate<513>([](int i) {
    int r = 512 + i;
    return i == 0 ? -0.0 : -double(log(__float128(r) / (r > 724 ? 1024 : 512)));
});
// A little too small, so that the line to the next entry is as far above the curve as below it. One
// entry is a unit above this rule; results rely on it.
constexpr auto roots2048 = tabulate<2048>([](int j) {
    return j == 0 ? 1.0 : j == 1242 ? 0x1.85c2c5c967fb5p0 : double(exp(ln2.hi * j / 2048)) * 0.9999999928394805;
});

struct PowEP : Pow {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Vec<double> m = as<double>((as<int64_t>(x) & mantissa) | std::bit_cast<int64_t>(0x1p-10));
        Vec<double> r = round<Round::nearest>(1 / m), u = m * r - 1;
        Vec<int64_t> row = as<int64_t>(r + 0x1p52) - (std::bit_cast<int64_t>(0x1p52) + 512);
        Vec<double> k = exponent(x, one) + select(r > 724, Vec<double>(0), Vec<double>(1));
        Vec<double> log = k * 0.6931471805599453 + (look(lnOfInverses.data(), row) +
            (u + polynomial(u, -0.49999999999988803, 0.33333333333308374, -0.2500003054940248) * (u * u)));

        Vec<double> product = log * y, steps = product * 2954.639443740597, shifted = (steps - 0.5) + 0x1.8p52;
        Vec<double> root = look(roots2048.data(), as<int64_t>(shifted) & 2047);
        root = root + (steps - (shifted - 0x1.8p52)) * 0.00033850805268231294 * root;
        result = as<double>(as<int64_t>(root) + ((as<int64_t>(shifted) >> 11) << 52));
        return special(x) | beyond(product, 0x1.6232ap9);
    }
};

// --- Exponents that need no logarithm.
template <int n> struct Product {
    void fast(Vec<double> x, Vec<double>& result) const {
        result = n ? x : 1;
        for (int i = 1; i < n; ++i) result = result * x;
    }
};

template <class General> ZolResult pow(const double* src, double* dst, int n, double y) {
    constexpr bool exact = std::is_same_v<General, PowHA>, brief = std::is_same_v<General, PowEP>;
    constexpr MathOfOne<double>* products[] = {
        kernel<Product<0>>, kernel<Product<1>>, kernel<Product<2>>, kernel<Product<3>>, kernel<Product<4>>,
        kernel<Product<5>>, kernel<Product<6>>, kernel<Product<7>>, kernel<Product<8>>, kernel<Product<9>>};
    // Bits are compared, since comparing numbers can raise exceptions, here still in the caller's mode.
    auto is = [y](double exponent) { return std::bit_cast<int64_t>(y) == std::bit_cast<int64_t>(exponent); };
    if (is(-0.0)) return products[0](src, dst, n);
    for (int k = 0; k <= (exact ? 2 : 9); ++k)
        if (is(k)) return products[k](src, dst, n);
    for (int k = 2; !exact && k <= 4; ++k)
        if (is(-k)) {
            ZolResult bad = products[k](src, dst, n);
            return bad ? bad : powMinusOne(dst, dst, n);
        }
    if (is(-1)) return powMinusOne(src, dst, n);
    if (is(0.5)) return own_zols_dSqrt_Q5_ttab[flavourHA](src, dst, n);
    if (is(-0.5)) return powMinusHalf(src, dst, n);
    if (is(1.5)) return powThreeHalves(src, dst, n);
    if (brief && is(1 / 3.0)) return powThird(src, dst, n);
    if (brief && is(-1 / 3.0)) return powMinusThird(src, dst, n);
    if (brief && is(2 / 3.0)) return powTwoThirds(src, dst, n);
    return runKernel(General{y}, n, src, dst);
}

}  // namespace

constexpr FlavourTable<MathWithParameter<double>> own_zols_dPowx_Q5_ttab = {pow<PowLA>, pow<PowHA>, pow<PowEP>};

ZolResult q5_zolsPowx_64f_A53(const double* pSrc, double* pDst, int len, double y) {
    return own_zols_dPowx_Q5_ttab[flavourHA](pSrc, pDst, len, y);
}
