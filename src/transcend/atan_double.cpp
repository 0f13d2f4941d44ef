// Arctangents in double: the angle of a number near x from a table, and an odd polynomial in the tangent
// of the rest, (|x| - b) / (1 + b |x|).
#include <numbers>

#include "transcend/polar_form.h"

namespace {

using V = Vec<double>;

// b is the nearest multiple of 1/4. Far out, from 7.875 on, it is infinite: the tangent of the rest is -1 / |x|.
struct Nearest {
    static constexpr auto angles = tabulate<32>([](int k) { return Pair<double>(atan(Wide(k) / 4)); });
    static constexpr Pair<double> halfPi{atan(Wide(1)) * 2};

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

struct AtanLA {
    void fast(V x, V& result) const {
        Nearest at(x);
        V t = at.above / select(at.far, min(V(0x1p128), at.a), at.b * at.a + 1);
        result = (at.angle.hi + (t + Nearest::cubic(t))) ^ (x & -0.0);
    }
};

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

// Of a point: from the nearest axis or, where the smaller coordinate is more than half the larger one, from the
// diagonal beside it. The tangent t of what remains is 1/2 at most.
struct Angle {
    static constexpr size_t registers = 3;

    Vec<int64_t> fast(V x, V y, V& angle) const {
        constexpr double pi = std::numbers::pi;
        V a = abs(x), b = abs(y), larger = max(a, b), smaller = min(a, b);
        Vec<int64_t> steep = b > a, left = as<int64_t>(x);
        V diagonal = as<double>(smaller + smaller > larger), turned = (as<double>(steep) ^ x) & -0.0;
        V t = ((smaller - (larger & diagonal)) ^ turned) / (larger + (smaller & diagonal));
        V base = V(pi / 4) & diagonal;
        base = select(steep, pi / 2 - base, base);
        base = select(left, pi - base, base);
        V square = t * t, fourth = square * square;
        auto pairs = [&](V c0, V c1, V c2, V c3) { return (c0 + square * c1) + fourth * (c2 + square * c3); };
        V series = polynomial(fourth * fourth,
            pairs(-0.3333333333332768, 0.1999999999866509, -0.14285714176014602, 0.11111106604912849),
            pairs(-0.09090801142044648, 0.07690672097183057, -0.06650280629032573, 0.05771489292728236),
            (square * 0.03204407366481586 + -0.047550202719095665) + fourth * -0.01235723387566811);
        angle = base + (t + square * t * series);
        angle = without(angle | (y & -0.0), as<double>(as<int64_t>(larger) == 0));  // (0, 0) has no sign either
        return as<int64_t>(as<int32_t>(a + b) >= 0x7FE00000);  // infinite, or on the way to it
    }
    MathErrCode rare(double x, double y, double& angle) const {
        angle = x == INFINITY && std::isfinite(y) ? 0 : std::atan2(y, x);
        return mathErrNone;
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<double>> own_zols_dAtan_Q5_ttab = {kernel<AtanLA>, kernel<AtanHA>, kernel<AtanEP>};

ZolResult q5_zolsAtan_64f_A50(const double* pSrc, double* pDst, int len) {
    return own_zols_dAtan_Q5_ttab[flavourLA](pSrc, pDst, len);
}

ZolResult phase(const double* re, const double* im, double* angle, int n) {
    return runKernel(Angle(), n, re, im, angle);
}
ZolResult phase(const Cplx64f* z, double* angle, int n) { return runKernel(Angle(), n, z, angle); }
ZolResult cartToPolar(const double* re, const double* im, double* magnitude, double* angle, int n) {
    return runKernel(PolarForm<double, PlainMagnitude<double>, Angle>(), n, re, im, magnitude, angle);
}
ZolResult cartToPolar(const Cplx64f* z, double* magnitude, double* angle, int n) {
    return runKernel(PolarForm<double, WholeMagnitude<PlainMagnitude<double>>, Angle>(), n, z, magnitude, angle);
}
