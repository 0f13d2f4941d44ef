// The powers of fixed_powers.h: a division, the processor's square root, and one method for the
// others: the exponent divided, a table of powers and a short series.
#include "transcend/fixed_powers.h"

#include <cmath>

#include "transcend/frame.h"

namespace {

// Up to 0.5 units off.
struct MinusOne {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const { return result = 1 / x, x == 0; }
    MathErrCode rare(double, double&) const { return mathErrSingularity; }
};

// Up to 0.501 units off.
struct MinusHalf {
    // 1 / sqrt(x), and one Newton step for what both roundings lost.
    static Vec<double> formula(Vec<double> x) {
        Vec<double> s = sqrt(x), y = 1 / s, sh = head(s), yh = head(y);
        Vec<double> fromSqrt = (x - sh * sh) - (s - sh) * (s + sh);
        Vec<double> fromInverse = ((1 - sh * yh) - sh * (y - yh)) - (s - sh) * y;
        return y + y * (fromInverse - 0.5 * (fromSqrt * y) * y);
    }
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        return result = formula(x), ~((x >= 0x1p-900) & (x <= 0x1p1023));
    }
    MathErrCode rare(double x, double& result) const {
        if (x == 0) return result = 1 / x, mathErrSingularity;
        if (x < 0) return result = -NAN, mathErrDomain;
        if (!std::isfinite(x)) result = 1 / x;
        else result = x < 1 ? formula(x * 0x1p200)[0] * 0x1p100 : formula(x * 0x1p-200)[0] * 0x1p-100;
        return mathErrNone;
    }
};

// (1 + r)^(p / n) is 1 + r series(r), for |r| up to 1/65.
struct Third {
    static constexpr int p = 1, n = 3;
    static Vec<double> series(Vec<double> r) {
        return polynomial(r, 0.3333333333333333, -0.1111111111111111, 0.06172839506172839, -0.0411522633744856,
                          0.03017832647462277, -0.023472031702484377, 0.019001168521058782, -0.01583430710088232);
    }
};
struct MinusThird {
    static constexpr int p = -1, n = 3;
    static Vec<double> series(Vec<double> r) {
        return polynomial(r, -0.3333333333333333, 0.2222222222222222, -0.17283950617283947, 0.14403292181124233,
                          -0.1248285322371294, 0.11095868731815177, -0.10039118855487097, 0.0920689676517955);
    }
};
struct TwoThirds {
    static constexpr int p = 2, n = 3;
    static Vec<double> series(Vec<double> r) {
        return polynomial(r, 0.6666666666666666, -0.11111111111113359, 0.049382716049477096, -0.028806583804519968,
                          0.01920438846475599, -0.013873768944592883, 0.010572274330113525);
    }
};
struct ThreeHalves {
    static constexpr int p = 3, n = 2;
    static Vec<double> series(Vec<double> r) {
        return polynomial(r, 1.5, 0.375000000000011, -0.06250000000001715, 0.023437499774878603, -0.011718749722604078,
                          0.006837412895505742, -0.004395916664249654);
    }
};

// x = ±2^(n q + k) m; the power of 2^k c comes from a table, where c is the middle of m's interval,
// one of 32, and r = m/c - 1.
struct InverseAndPower { double inverse, hi, lo; };

template <class Power> constexpr auto inversesAndPowers = tabulate<32 * Power::n>([](int row) {
    double c = 1 + (row % 32 + 0.5) / 32;
    Float128 value = root(power(Float128(c) * (1 << row / 32), Power::p < 0 ? -Power::p : Power::p), Power::n);
    if (Power::p < 0) value = Float128(1) / value;
    double hi = Power::p * Power::p == 1 ? truncated<double>(value) : double(value);
    // One entry is a unit off this rule: part of the interface.
    double lo = Power::n == 2 && row == 56 ? -0x1.b570206a812d6p-52 : double(value - hi);
    return InverseAndPower{1 / c, hi, lo};
});

// Up to 0.54 units off, where the result is subnormal up to 0.85.
template <class Power> struct Rational {
    static constexpr int p = Power::p, n = Power::n;
    static constexpr bool keepsSign = n % 2 && p % 2;

    static Vec<double> formula(Vec<double> x) {
        Vec<int64_t> bits = as<int64_t>(x), q, row;
        Vec<int64_t> place = as<int64_t>(as<uint64_t>(bits + bits) >> 48);  // exponent and interval
        if constexpr (n == 3) {
            q = _mm_mulhi_epu16(place >> 5, Vec<int64_t>(21846));  // exponent / 3
            row = place - Vec<int64_t>(_mm_mullo_epi16(q, Vec<int64_t>(96)));
        } else {
            q = (place - 32) >> 6;
            row = (place - 32) & 63;
        }
        constexpr int64_t one = std::bit_cast<int64_t>(1.0), qOfOne = n == 3 ? 341 : 511;
        Vec<int64_t> pq = _mm_mul_epi32(q, Vec<int64_t>(p)), scaleBits = (pq << 52) + (one - ((p * qOfOne) << 52));
        Vec<double> scale = as<double>(keepsSign ? scaleBits | (bits & INT64_MIN) : scaleBits);
        Vec<double> m = as<double>((bits & 0xFFFFFFFFFFFFF) | one);
        Vec<double> c = as<double>((bits & 0xFC00000000000) | std::bit_cast<int64_t>(1.015625));

        Rows at(inversesAndPowers<Power>.data(), row);
        Vec<double> r = (m - c) * at[&InverseAndPower::inverse], hi = at[&InverseAndPower::hi] * scale;
        return hi + (at[&InverseAndPower::lo] * scale + Power::series(r) * (r * hi));
    }
    // Where x and its power are normal numbers. Others go through the power of x 2^±(300 n).
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        result = formula(x);
        if constexpr (n == 3) return ~((abs(x) >= 0x1p-1022) & (abs(x) <= std::numeric_limits<double>::max()));
        else return ~((x >= 0x1p-680) & (x <= 0x1p680));
    }
    MathErrCode rare(double x, double& result) const {
        if (n == 2 && x < 0) return result = -NAN, mathErrDomain;
        if (x == 0 || !std::isfinite(x)) {
            result = p < 0 ? 1 / x : p == 1 ? x + x : p == 2 ? x * x : std::isnan(x) ? x : std::fabs(x);
            return p < 0 && x == 0 ? mathErrSingularity : mathErrNone;
        }
        int up = std::fabs(x) < 1 ? 300 : -300;
        result = formula(x * powerOfTwo<double>(up * n))[0] * powerOfTwo<double>(-up * p);
        return mathErrNone;
    }
};

}  // namespace

ZolResult powMinusOne(const double* src, double* dst, int n) { return kernel<MinusOne>(src, dst, n); }
ZolResult powMinusHalf(const double* src, double* dst, int n) { return kernel<MinusHalf>(src, dst, n); }
ZolResult powThird(const double* src, double* dst, int n) { return kernel<Rational<Third>>(src, dst, n); }
ZolResult powMinusThird(const double* src, double* dst, int n) { return kernel<Rational<MinusThird>>(src, dst, n); }
ZolResult powTwoThirds(const double* src, double* dst, int n) { return kernel<Rational<TwoThirds>>(src, dst, n); }
ZolResult powThreeHalves(const double* src, double* dst, int n) { return kernel<Rational<ThreeHalves>>(src, dst, n); }
