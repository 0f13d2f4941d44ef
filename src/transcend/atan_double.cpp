// Arctangents in double: the angle of a number near x from a table, and an odd polynomial in the tangent
// of the rest, (|x| - b) / (1 + b |x|).
#include "transcend/frame.h"

namespace {

using V = Vec<double>;

// b is the nearest multiple of 1/4. Far out, from 7.875 on, it is infinite: the tangent of the rest is -1 / |x|.
struct Nearest {
    static constexpr auto angles = tabulate<32>([](int k) { return Pair<double>(atan(Float128(k) / 4)); });
    static constexpr Pair<double> halfPi{atan(Float128(1)) * 2};

    V a, b, above;  // |x|, and the dividend of the tangent
    Vec<int64_t> far;
    Pairs<double> angle;

    explicit Nearest(V x) : a(abs(x)), far(a >= 7.875) {
        constexpr double shifter = 0x1.8p50;  // with it, a number has units of 1/4, and their count in its lower bits
        V shifted = a + shifter;
        auto [hi, lo] = look(angles.data(), as<int64_t>(shifted) & 31);
        angle = {select(far, V(halfPi.hi), hi), select(far, V(halfPi.lo), lo)};
        b = shifted - shifter, above = select(far, V(-1), a - b);
    }
    // atan t - t, for the tangent t.
    static V cubic(V t) {
        V square = t * t, fourth = square * square;
        return square * t * ((0.19999999999791468 * square + -0.33333333333333287) +
                             fourth * ((0.111110683524283 * square + -0.14285714129622457) +
                                       fourth * (0.07387888193351909 * square + -0.09085606141121899)));
    }
};

// Up to 2.5 units off.
struct AtanLA {
    void fast(V x, V& result) const {
        Nearest at(x);
        V t = at.above / select(at.far, min(V(0x1p128), at.a), at.b * at.a + 1);
        result = (at.angle.hi + (t + Nearest::cubic(t))) ^ (x & -0.0);
    }
};

// Up to 0.59 units off.
struct AtanHA {
    void fast(V x, V& result) const {
        Nearest at(x);
        V a = min(V(0x1p128), at.a), aHead = head(a), b = select(at.far, V(1), at.b);
        V below = (V(1) & ~as<double>(at.far)) + b * aHead, belowLow = b * (a - aHead);
        V inverse = 1 / (below + belowLow), t = at.above * inverse;
        // What t lacks, times the divisor. The product of the 21 bits of tHead with the 32 of `below` is exact.
        V tHead = as<double>(as<int64_t>(t) & (int64_t(-1) << 32));
        V rest = (at.above - tHead * below) - ((t - tHead) * below + t * belowLow);
        V sum = at.angle.hi + t, lost = t - (sum - at.angle.hi);
        result = (sum + ((lost + at.angle.lo) + (rest * inverse + Nearest::cubic(t)))) ^ (x & -0.0);
    }
};

// Up to 2.2e7 units off.
struct AtanEP {
    void fast(V x, V& result) const {
        Vec<int64_t> large = abs(x) > 1;
        V t = select(large, -1 / x, x), base = (V(Nearest::halfPi.hi) & as<double>(large)) | (x & -0.0);
        V square = t * t, fourth = square * square;
        V even = polynomial(fourth, 0.19998247736726771, 0.10940879001422719, 0.05748661919552888,
                            0.010687668252723471);
        V odd = polynomial(fourth, -0.33333283021381682, -0.14261727144416822, -0.083737221671148637,
                           -0.030735388968257352, -0.001744677935340833);
        result = base + t * ((fourth * even + 0.99999999759644054) + square * odd);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<double>> own_zols_dAtan_Q5_ttab = {kernel<AtanLA>, kernel<AtanHA>, kernel<AtanEP>};

ZolResult q5_zolsAtan_64f_A50(const double* pSrc, double* pDst, int len) {
    return own_zols_dAtan_Q5_ttab[flavourLA](pSrc, pDst, len);
}
