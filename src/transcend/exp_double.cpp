// e^x in double: the nearest power of 2^(1/64) (HA), 2^(1/1024) (LA) or 2^(1/128) (EP) from a table,
// times a short polynomial in what is left of x.
#include "transcend/exp.h"

namespace {

constexpr double shifter = 0x1.8p52;  // added and taken off again: rounds to a whole number, which its lower bits hold

// Adds the whole powers of two in n to the exponent; `steps` of n make one.
template <int steps> Vec<double> scale(Vec<double> x, Vec<int64_t> n) {
    return as<double>(as<int64_t>(x) + ((n & -steps) << (52 - std::countr_zero(unsigned(steps)))));
}

struct ExpDouble {
    static Vec<int64_t> special(Vec<double> x) { return beyond(x, 708.3959960937499); }
    MathErrCode rare(double x, double& result) const { return rareExp(x, result); }
};

// Up to 3.1 units off.
struct ExpLA : ExpDouble {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Vec<double> s = x * 1477.3197218702985 + shifter, n = s - shifter;
        Vec<double> r = (x - n * 0.0006769015431018488) - n * 4.1372278962981289e-13;
        Vec<double> p = polynomial(r, 1.0, 1.0, 0.50000000357965391, 0.16666666666666669);
        result = scale<1024>(look(powersOfTwo<double, 1024>.data(), as<int64_t>(s) & 1023) * p, as<int64_t>(s));
        return special(x);
    }
};

// Up to 3e7 units off.
struct ExpEP : ExpDouble {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Vec<double> s = x * 184.66496523378731 + shifter, n = s - shifter;
        Vec<double> p = polynomial(x - n * 0.0054152123481245725, 1.0, 1.0, 0.49999908361121337);
        result = scale<128>(look(powersOfTwo<double, 128>.data(), as<int64_t>(s) & 127) * p, as<int64_t>(s));
        return special(x);
    }
};

// Up to 0.53 units off.
struct ExpHA : ExpDouble {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const {
        Vec<double> s = x * 92.332482616893657 + shifter, n = s - shifter;
        Vec<double> r = (x - n * 0.010830424696223417) - n * 2.5728046223276691e-14;
        Vec<double> p = r + r * r * polynomial(r, 0.49999999999947747, 0.16666666666677971, 0.041666723686623851,
                                               0.0083333341644141103);
        auto [hi, lo] = look(powersOfTwo<Pair<double>, 64>.data(), as<int64_t>(s) & 63);
        result = scale<64>(hi + (lo + p * hi), as<int64_t>(s));
        return special(x);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<double>> own_zols_dExp_Q5_ttab = {kernel<ExpLA>, kernel<ExpHA>, kernel<ExpEP>};

ZolResult q5_zolsExp_64f_A50(const double* pSrc, double* pDst, int len) {
    return own_zols_dExp_Q5_ttab[flavourLA](pSrc, pDst, len);
}
