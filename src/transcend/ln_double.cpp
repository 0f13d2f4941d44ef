// Natural logarithms in double: x = 2^k m, the logarithm of a number near m from a table, and a
// polynomial.
#include <cmath>

#include "transcend/frame.h"

namespace {

// --- All bits. m is from 0.69 to 1.37, in one of 128 intervals; 1 is in the middle of its own.
constexpr int64_t one = std::bit_cast<int64_t>(1.0), binade = int64_t(1) << 52, interval = binade / 128;
constexpr int64_t firstMantissa = one - 80 * interval - interval / 2;

// With c the middle of the interval, r = m inverse - 1 = (m - c) inverse + off, whose product is
// exact since `inverse` is short. ln m = hi + lo + (m - c) inverse + (ln(1 + r) - r).
struct Interval { double inverse, off, hi, lo; };

constexpr auto intervals = tabulate<128>([](int i) {
    double c = std::bit_cast<double>(firstMantissa + i * interval + interval / 2);
    double inverse = c == 1 ? 1 : int(256 / c + 0.5) / 256.0, off = c * inverse - 1;
    Float128 value = Float128(off) - log(Float128(inverse));
    double hi = (double(value) + 0x1.8p12) - 0x1.8p12;  // so few bits that its sum with k ln 2 is exact
    return Interval{inverse, off, hi, double(value - hi)};
});

// Up to 0.53 units off.
inline Vec<double> lnHA(Vec<double> x, double scaledBy) {
    Vec<int64_t> within = (as<int64_t>(x) + (one - firstMantissa)) & (binade - 1);
    Vec<double> k = exponent(x, firstMantissa, scaledBy), m = as<double>(within + firstMantissa);
    Vec<double> c = as<double>((within & -interval) + (firstMantissa + interval / 2));

    Rows row(intervals.data(), as<int64_t>(as<uint64_t>(within) >> 45));
    Vec<double> step = (m - c) * row[&Interval::inverse], r = step + row[&Interval::off];
    Vec<double> rest = polynomial(r * r, -0.5 + r * 0x1.555555555556ap-2,
                                  -0x1.fffffffb3c366p-3 + r * 0x1.999999939d545p-3,
                                  -0x1.55595f7ea6cb5p-3 + r * 0x1.24966db3d9938p-3);
    Vec<double> head = row[&Interval::hi] + k * 0x1.62e42fefap-1, sum = head + step, lost = step - (sum - head);
    return sum + ((row[&Interval::lo] + k * 0x1.cf79abc9e3b398p-40 + lost) + r * r * rest);
}

// --- Half of the bits. m is from 1 to 2, next to one of 513 numbers whose inverses the table holds.
struct InverseAndLn { double inverse, ln; };

constexpr auto inversesAndLns = tabulate<513>([](int i) {
    double inverse = double(int64_t(0x1p32 / (512 + i) + 0.5)) * 0x1p-23;
    return InverseAndLn{inverse, -double(log(Float128(i < 256 ? inverse : 2 * inverse)))};
});

// Up to 1.7e7 units off, next to 1 up to 2.9e9.
inline Vec<double> lnEP(Vec<double> x, double scaledBy) {
    constexpr int64_t nextFrom = int64_t(0x3FE7FC00) << 32;  // from 1.4995 on the next power of two is nearer
    Vec<int64_t> bits = as<int64_t>(x);
    Vec<double> k = exponent(x, nextFrom);
    Rows row(inversesAndLns.data(), (((bits >> 42) & 1023) + 1) >> 1);
    Vec<double> r = as<double>((bits & (binade - 1)) | one) * row[&InverseAndLn::inverse] - 1;
    return (row[&InverseAndLn::ln] + k * 0x1.62e42fefa38p-1) + (r + r * r * -0.5 - scaledBy * 0x1.62e42fefa39efp-1);
}

template <auto ln> struct Ln {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        return result = ln(x, 0), notPositiveNormal(x);
    }
    MathErrCode rare(double x, double& result) const {
        if (x == 0) return result = -INFINITY, mathErrSingularity;
        if (x < 0) return result = -NAN, mathErrDomain;
        result = std::isfinite(x) ? ln(x * 0x1p52, 52)[0] : x + x;
        return mathErrNone;
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<double>> own_zols_dLn_Q5_ttab = {kernel<Ln<lnHA>>, kernel<Ln<lnHA>>, kernel<Ln<lnEP>>};

ZolResult q5_zolsLn_64f_A50(const double* pSrc, double* pDst, int len) {
    return own_zols_dLn_Q5_ttab[flavourLA](pSrc, pDst, len);
}
ZolResult q5_zolsLn_64f_A53(const double* pSrc, double* pDst, int len) {
    return own_zols_dLn_Q5_ttab[flavourHA](pSrc, pDst, len);
}
