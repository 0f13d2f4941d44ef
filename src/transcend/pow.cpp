// x^y for one y and a vector of x, in double.
#include <cmath>

#include "transcend/fixed_powers.h"
#include "transcend/frame.h"

namespace {

constexpr int64_t one = std::bit_cast<int64_t>(1.0), mantissa = (int64_t(1) << 52) - 1;

// --- To the last bits: 2^(y log2 x), with the logarithm and its product with y in two parts.
constexpr double log2e = 0x1.715474p0;  // its first 23 bits

// Row j, for m next to 1 + j/1024: a number of 23 bits near log2e / m, and the rest of log2 m.
struct Log2Row { double inverse, hi, lo; };
constexpr auto log2Rows = tabulate<1025>([](int j) {
    Float128 exact = log2e * 1024.0Q / (1024 + j), unit = exact < 1 ? 0x1p-23Q : 0x1p-22Q;
    double inverse = double(int64_t(exact / unit + 0.5Q) * unit);
    Float128 value = -log(inverse / Float128(log2e)) / ln2 - (j < 512 ? 0 : 1);
    double hi = std::bit_cast<double>(std::bit_cast<int64_t>(double(value)) & (int64_t(-1) << 32));
    return Log2Row{inverse, hi, double(value - hi)};
});

// 2^(j / 128).
constexpr auto powersOfTwo = tabulate<128>([](int j) {
    Float128 value = exp(ln2 * j / 128);
    return Pair<double>(double(value), truncated<double>(value - double(value)));
});

// y log2 x, nearly `product`, as a number of 128ths and a rest.
struct Log2OfPower {
    Vec<double> product, rest;
    Vec<int64_t> steps;

    Log2OfPower(Vec<double> x, Vec<double> y) {
        Vec<int64_t> bits = as<int64_t>(x);
        Vec<double> m = as<double>((bits & mantissa) | one), k = exponent(x, 0x3FE7FE0000000000);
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
    // 2^(steps / 128) less its whole power of two, and that.
    Pairs<double> root() const { return look(powersOfTwo.data(), steps & 127); }
    Vec<double> scale() const { return as<double>(((steps << 45) + one) & ~mantissa); }
    // Where the power isn't a normal number.
    Vec<int64_t> special() const { return beyond(product, 1021.9995117187499); }
};

// --- What all accuracies share: the elements that their formulas don't fit.
struct Pow {
    double y;

    MathErrCode rare(double x, double& result) const {
        if (std::isnan(x)) return result = x + x, mathErrNone;
        result = std::pow(x, y);
        return (x == 0 ? y < 0 : std::isnan(result) && !std::isnan(y)) ? mathErrDomain : mathErrNone;
    }
};

// Up to 0.54 units off.
struct PowHA : Pow {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Log2OfPower power(x, y);
        auto [hi, lo] = power.root();
        Vec<double> z = power.rest, z2 = z * z;
        lo = lo + z2 * z2 * (0.0013333558146428443 * z + 0.009618129107628477) * hi;
        lo = lo + z2 * (0.055504108664821576 * z + 0.2402265069591007) * hi + 0.6931471805599453 * z * hi;
        result = power.scale() * (hi + lo);
        return notPositiveNormal(x) | power.special();
    }
};

// Up to 1.4 units off.
struct PowLA : Pow {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Log2OfPower power(x, y);
        Vec<double> z = power.rest, root = power.scale() * power.root().hi;
        result = root + root * z * polynomial(z, 0.6931471805599453, 0.2402265069591007, 0.055504108664821576,
                                              0.009618129107628477, 0.0013333558146428443);
        return notPositiveNormal(x) | power.special();
    }
};

// --- Half of the bits: e^(y ln x) in plain doubles.
// Entry i belongs to the whole number r = 512 + i, the nearest to 1024/m.
constexpr auto lnOfInverses = tabulate<513>([](int i) {
    int r = 512 + i;
    return i == 0 ? -0.0 : -double(log(Float128(r) / (r > 724 ? 1024 : 512)));
});
// A little too small, so that the line to the next entry is as far above the curve as below it. One
// entry is a unit above this rule: part of the interface.
constexpr auto loweredPowersOfTwo = tabulate<2048>([](int j) {
    return j == 0 ? 1.0 : j == 1242 ? 0x1.85c2c5c967fb5p0 : double(exp(ln2 * j / 2048)) * 0.9999999928394805;
});

// Up to 6.5e7 units off.
struct PowEP : Pow {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Vec<double> m = as<double>((as<int64_t>(x) & mantissa) | std::bit_cast<int64_t>(0x1p-10));
        Vec<double> r = round<Round::nearest>(1 / m), u = m * r - 1;
        Vec<int64_t> row = as<int64_t>(r + 0x1p52) - (std::bit_cast<int64_t>(0x1p52) + 512);
        Vec<double> k = exponent(x, one) + select(r > 724, Vec<double>(0), Vec<double>(1));
        Vec<double> log = k * 0.6931471805599453 + (look(lnOfInverses.data(), row) +
            (u + polynomial(u, -0.49999999999988803, 0.33333333333308374, -0.2500003054940248) * (u * u)));

        Vec<double> product = log * y, steps = product * 2954.639443740597, shifted = (steps - 0.5) + 0x1.8p52;
        Vec<double> root = look(loweredPowersOfTwo.data(), as<int64_t>(shifted) & 2047);
        root = root + (steps - (shifted - 0x1.8p52)) * 0.00033850805268231294 * root;
        result = as<double>(as<int64_t>(root) + ((as<int64_t>(shifted) >> 11) << 52));
        return notPositiveNormal(x) | beyond(product, 708.3959960937499);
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
