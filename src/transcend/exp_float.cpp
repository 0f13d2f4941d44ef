// e^x in float. x is split at the nearest multiple of ln 2 (HA: of ln 2 / 128); a short polynomial
// does the rest.
#include "transcend/exp.h"

namespace {

constexpr float shifter = 0x1.8p23f;  // added and taken off again: rounds to a whole number, which its lower bits hold
constexpr float log2e = 1.44269502f;
constexpr float ln2High = 0.693145752f, ln2Low = 1.42860677e-06f;

struct ExpFloat {
    static Vec<int32_t> special(Vec<float> x) { return beyond(x, 87.3365402f); }
    MathErrCode rare(float x, float& result) const { return rareExp(x, result); }
};

// Up to 2170 units off.
struct ExpEP : ExpFloat {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const {
        Vec<float> t = x * log2e, s = t + shifter, f = t - (s - shifter);
        Vec<float> p = polynomial(f, 1.0f, 0.693178296f, 0.242028862f, 0.0555040054f);
        result = as<float>(as<int32_t>(p) + (as<int32_t>(s) << 23));
        return special(x);
    }
};

// Up to 2.9 units off.
struct ExpLA : ExpFloat {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const {
        Vec<float> s = x * log2e + shifter, k = s - shifter;
        Vec<float> r = (x - k * ln2High) - k * ln2Low;
        Vec<float> p = polynomial(r, 1.0f, 0.999999881f, 0.49999392f, 0.166674316f, 0.0418735221f, 0.00829171948f);
        result = as<float>(as<int32_t>(p) + (as<int32_t>(s) << 23));
        return special(x);
    }
};

// Up to 0.57 units off.
struct ExpHA : ExpFloat {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const {
        Vec<float> s = x * 184.664963f + shifter, k = s - shifter;
        Vec<float> r = (x - k * 0.0054168701171875f) - k * -1.65776908e-06f;
        Vec<float> p = r + r * r * 0.5f;
        auto [hi, lo] = look(powersOfTwo<Pair<float>, 128>.data(), as<int32_t>(s) & 127);
        Vec<int32_t> scale = ((as<int32_t>(s) + 127 * 128) << 16) & 0x7F800000;
        result = as<float>(scale) * (hi + (lo + p * hi));
        return special(x);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<float>> own_zols_sExp_Q5_ttab = {kernel<ExpLA>, kernel<ExpHA>, kernel<ExpEP>};

ZolResult q5_zolsExp_32f_A21(const float* pSrc, float* pDst, int len) {
    return own_zols_sExp_Q5_ttab[flavourLA](pSrc, pDst, len);
}
