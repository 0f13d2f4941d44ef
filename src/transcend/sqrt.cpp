// Square roots and magnitudes in double. The processor's own square root is exact to the last bit
// and as fast as any formula.
#include <cmath>

#include "transcend/frame.h"

namespace {

struct Sqrt {
    Vec<int64_t> fast(Vec<double> x, Vec<double>& result) const { return result = sqrt(x), x < 0; }
    MathErrCode rare(double, double&) const { return mathErrDomain; }
};

struct MagnitudeLA {
    static Vec<double> magnitude(ComplexLanes<double> z) { return sqrt(z.re * z.re + z.im * z.im); }
};

struct MagnitudeHA {
    static Vec<double> magnitude(ComplexLanes<double> z) {
        Vec<double> a = max(abs(z.re), abs(z.im)), b = min(abs(z.re), abs(z.im)), m = MagnitudeLA::magnitude(z);
        // One Newton step from what a^2 + b^2 - m^2 is exactly.
        Vec<double> ah = head(a), bh = head(b), mh = head(m);
        Vec<double> heads = (ah * ah - mh * mh) + bh * bh;
        Vec<double> tails = ((a - ah) * (a + ah) - (m - mh) * (m + mh)) + (b - bh) * (b + bh);
        return m + (heads + tails) / max(m + m, Vec<double>(0x1p-1000));
    }
};

// Squares neither overflow nor lose bits where the magnitude is from 2^-480 to 2^511; other elements
// are scaled first.
template <class Formula> struct Magnitude {
    Vec<int64_t> fast(ComplexLanes<double> z, Vec<double>& result) const {
        result = Formula::magnitude(z);
        return ~((result >= 0x1p-480) & (result <= 0x1p511)) & ((z.re | z.im) != 0);
    }
    MathErrCode rare(Cplx64f z, double& result) const {
        if (std::isinf(z.re) || std::isinf(z.im)) result = INFINITY;
        else if (std::isnan(z.re) || std::isnan(z.im)) result = std::isnan(z.re) ? z.re + z.re : z.im + z.im;
        else {
            double scale = std::max(std::fabs(z.re), std::fabs(z.im)) > 1 ? 0x1p-600 : 0x1p600;
            result = Formula::magnitude({z.re * scale, z.im * scale})[0] / scale;
        }
        return mathErrNone;
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<double>> own_zols_dSqrt_Q5_ttab = {kernel<Sqrt>, kernel<Sqrt>, kernel<Sqrt>};
constexpr FlavourTable<MathOfOne<Cplx64f, double>> own_zols_zAbs_Q5_ttab = {
    kernel<Magnitude<MagnitudeLA>>, kernel<Magnitude<MagnitudeHA>>, kernel<Magnitude<MagnitudeLA>>};

ZolResult q5_zolsSqrt_64f_A53(const double* pSrc, double* pDst, int len) {
    return own_zols_dSqrt_Q5_ttab[flavourHA](pSrc, pDst, len);
}
ZolResult q5_zolsAbs_64fc_A50(const Cplx64f* pSrc, double* pDst, int len) {
    return own_zols_zAbs_Q5_ttab[flavourLA](pSrc, pDst, len);
}
