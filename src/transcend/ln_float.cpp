// Natural logarithms in float: x = 2^k m with m from 2/3 to 4/3, and a polynomial in m - 1.
#include <cmath>

#include "transcend/frame.h"

namespace {

// `fast` in the structs below adds k ln 2 to a polynomial in f, both from `reduce`; `rare` has the
// answers for the elements that notPositiveNormal reports.
struct LnFloat {
    struct Reduced { Vec<float> k, f; };
    static Reduced reduce(Vec<float> x) {
        constexpr int32_t twoThirds = 0x3F2AAAAB;
        // Without the bits of 2/3 the exponent field steps at 2/3 of each power of two. For x = 6,
        // t is 0x01955555: k = 3, and the lower 23 bits plus twoThirds are 0x3F400000, so m = 0.75
        // and f = -0.25.
        Vec<int32_t> t = as<int32_t>(x) - twoThirds;
        return {toFloat(t >> 23), as<float>((t & 0x7FFFFF) + twoThirds) - 1};
    }

    MathErrCode rare(float x, float& result) const {
        if (x == 0) return result = -INFINITY, mathErrSingularity;
        if (x < 0) return result = -NAN, mathErrDomain;
        // NaN fails both comparisons above and gets here. A subnormal float is a normal number in
        // double; the sum keeps infinity and NaN.
        result = std::isfinite(x) ? float(std::log(double(x))) : x + x;
        return mathErrNone;
    }
};

// Up to 4 units off.
struct LnLA : LnFloat {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const {
        auto [k, f] = reduce(x);
        Vec<float> p = polynomial(f, -0.5f, 0.333365649f, -0.250046641f, 0.198225036f, -0.164624572f, 0.169648811f,
                                  -0.151772052f);
        result = f + p * f * f + k * 0.693147182f;
        return notPositiveNormal(x);
    }
};

// Up to 0.98 units off.
struct LnHA : LnFloat {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const {
        auto [k, f] = reduce(x);
        Vec<float> p = polynomial(f, -0.5f, 0.333332151f, -0.249997973f, 0.200104058f, -0.16680488f, 0.140058696f,
                                  -0.121842608f, 0.139844373f, -0.12891686f);
        // ln 2 in two parts: the larger has 15 significant bits, so its product with k is exact,
        // and it is added last, after the small terms.
        result = f + p * f * f + k * 1.42860677e-06f + k * 0.693145752f;
        return notPositiveNormal(x);
    }
};

// Up to 1570 units off.
struct LnEP : LnFloat {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const {
        auto [k, f] = reduce(x);
        Vec<float> p = polynomial(f, -0.5f, 0.332896233f, -0.267402589f, 0.219883725f);
        result = f + p * f * f + k * 0.693147182f;
        return notPositiveNormal(x);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<float>> own_zols_sLn_Q5_ttab = {kernel<LnLA>, kernel<LnHA>, kernel<LnEP>};

ZolResult q5_zolsLn_32f_A21(const float* pSrc, float* pDst, int len) {
    return own_zols_sLn_Q5_ttab[flavourLA](pSrc, pDst, len);
}
