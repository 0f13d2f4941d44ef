// Arctangents in double: the angle of a number near x from a table, and an odd polynomial in the tangent
// of the rest, (|x| - b) / (1 + b |x|).
#include "transcend/frame.h"

namespace {

using V = Vec<double>;
constexpr double halfPi = 1.5707963267948966;

// The multiples of 1/4 below 8. Further out -1/|x| is the tangent of the rest up to pi/2.
struct AtanLA {
    static constexpr auto angles = tabulate<32>([](int k) { return nearest<double>(atan(Wide(k) / 4)); });

    void fast(V x, V& result) const {
        constexpr double shifter = 0x1.8p50;  // with it, a number has units of 1/4, and their count in its lower bits
        V a = abs(x), shifted = a + shifter, b = shifted - shifter;
        Vec<int64_t> far = a >= 7.875;
        V angle = select(far, V(halfPi), look(angles.data(), as<int64_t>(shifted) & 31));
        V t = select(far, V(-1), a - b) / select(far, min(V(0x1p128), a), b * a + 1);
        V square = t * t, fourth = square * square;
        V series = (0.19999999999791468 * square + -0.33333333333333287) +
                   fourth * ((0.111110683524283 * square + -0.14285714129622457) +
                             fourth * (0.07387888193351909 * square + -0.09085606141121899));
        result = (angle + (t + square * t * series)) ^ (x & -0.0);
    }
};

// Five numbers: 0, 1/2, 1, 3/2 and infinity. The tangent of the rest has a head and a tail.
struct AtanHA {
    void fast(V x, V& result) const {
        static constexpr struct { double above, b; Pair<double> angle; } rows[] = {
            {7 / 16., 0.5, Pair<double>(atan(Wide(0.5Q)))}, {11 / 16., 1, Pair<double>(atan(Wide(1)))},
            {19 / 16., 1.5, Pair<double>(atan(Wide(1.5Q)))}, {39 / 16., 1, Pair<double>(atan(Wide(1)) * 2)}};
        V a = min(V(0x1p200), abs(x)), b = 0, angle = 0, angleLow = 0;
        Vec<int64_t> passed;
        for (auto& row : rows) {
            passed = a > row.above;
            b = select(passed, V(row.b), b);
            angle = select(passed, V(row.angle.hi), angle);
            angleLow = select(passed, V(row.angle.lo), angleLow);
        }
        V near = ~as<double>(passed);  // for infinity, the last row, it is -1 / a
        V above = (a & near) - b, aboveHead = head(above), aboveTail = above - aboveHead;
        V aHead = head(a), first = (V(1) & near) + aHead * b, second = b * (a - aHead);
        V below = first + second, belowHead = head(below), belowTail = (second + (first - below)) + (below - belowHead);

        V inverse = lowToDouble(1 / toFloat(belowHead, belowHead));
        V error = (belowHead * inverse - 1) + belowTail * inverse, correction = inverse * (error * error - error);
        V tHead = aboveHead * inverse, tTail = (aboveHead * correction + correction * aboveTail) + aboveTail * inverse;

        V t = tTail + tHead, square = t * t, fourth = square * square;
        V even = polynomial(fourth, 0.19999999999992654, 0.11111111053617004, 0.07692257854969578, 0.058738289164359213,
                            0.044291178811409156, 0.013620346040990536);
        V odd = polynomial(fourth, -0.14285714284797371, -0.09090906973094913, -0.066658806620043712, -0.051990191991189393,
                           -0.031836245158999729);
        V cubic = t * (square * ((fourth * odd + -0.33333333333333315) + square * even));
        result = (angle + (tHead + ((angleLow + tTail) + cubic))) | (x & -0.0);
    }
};

struct AtanEP {
    void fast(V x, V& result) const {
        Vec<int64_t> large = abs(x) > 1;
        V t = select(large, -1 / x, x), base = (V(halfPi) & as<double>(large)) | (x & -0.0);
        V square = t * t, fourth = square * square;
        V even = polynomial(fourth, 0.19998247736726771, 0.10940879001422719, 0.05748661919552888, 0.010687668252723471);
        V odd = polynomial(fourth, -0.33333283021381682, -0.14261727144416822, -0.083737221671148637, -0.030735388968257352,
                           -0.001744677935340833);
        result = base + t * ((fourth * even + 0.99999999759644054) + square * odd);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<double>> own_zols_dAtan_Q5_ttab = {kernel<AtanLA>, kernel<AtanHA>, kernel<AtanEP>};

ZolResult q5_zolsAtan_64f_A50(const double* pSrc, double* pDst, int len) {
    return own_zols_dAtan_Q5_ttab[flavourLA](pSrc, pDst, len);
}
