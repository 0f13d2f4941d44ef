// Square roots and magnitudes in double. The processor's own square root is exact to the last bit
// and as fast as any formula.
#include "transcend/magnitude.h"

namespace {

using V = Vec<double>;

// Up to 0.5 units off.
struct Sqrt {
    Vec<int64_t> fast(V x, V& result) const { return result = sqrt(x), x < 0; }
    MathErrCode rare(double, double&) const { return mathErrDomain; }
};

// Up to 0.51 units off.
struct ExactMagnitude {
    static V formula(V re, V im) {
        V a = max(abs(re), abs(im)), b = min(abs(re), abs(im)), m = PlainMagnitude<double>::formula(re, im);
        // One Newton step from what a^2 + b^2 - m^2 is exactly.
        V ah = head(a), bh = head(b), mh = head(m);
        V heads = (ah * ah - mh * mh) + bh * bh;
        V tails = ((a - ah) * (a + ah) - (m - mh) * (m + mh)) + (b - bh) * (b + bh);
        return m + (heads + tails) / max(m + m, 0x1p-1000);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<double>> own_zols_dSqrt_Q5_ttab = {kernel<Sqrt>, kernel<Sqrt>, kernel<Sqrt>};
constexpr FlavourTable<MathOfOne<Cplx64f, double>> own_zols_zAbs_Q5_ttab = {
    kernel<WholeMagnitude<PlainMagnitude<double>>>, kernel<WholeMagnitude<ExactMagnitude>>,
    kernel<WholeMagnitude<PlainMagnitude<double>>>};

ZolResult q5_zolsSqrt_64f_A53(const double* pSrc, double* pDst, int len) {
    return own_zols_dSqrt_Q5_ttab[flavourHA](pSrc, pDst, len);
}
ZolResult q5_zolsAbs_64fc_A50(const Cplx64f* pSrc, double* pDst, int len) {
    return own_zols_zAbs_Q5_ttab[flavourLA](pSrc, pDst, len);
}
