// Cube roots in float: x = ±2^(3n + k) m with k from 0 to 2; the cube root of 2^k c from a table, where
// c is the middle of m's interval; and a polynomial in m/c - 1.
#include <cmath>

#include "transcend/frame.h"

namespace {

// Row 32 (k + 1) + j belongs to interval j of 32. Subnormal numbers ask for the first rows, in vain.
constexpr double middle(int row) { return 1 + (row % 32 + 0.5) / 32; }
constexpr Float128 cubeRoot(int row) { return root(Float128(middle(row)) * (row < 64 ? 1 : row < 96 ? 2 : 4), 3); }

constexpr auto inversesAndRoots = tabulate<128>([](int row) {
    return Pair<float>(float(1 / middle(row)), truncated<float>(cubeRoot(row)));
});
constexpr auto restsOfRoots = tabulate<128>([](int row) { return float(cubeRoot(row) - inversesAndRoots[row].lo); });

struct Reduced {
    Vec<int32_t> row;
    Vec<float> r, root;  // m/c - 1, and the cube root of ±2^(3n + k) c
    Vec<float> scale;    // ±2^n
    Reduced(Vec<float> x) {
        Vec<int32_t> bits = as<int32_t>(x), place = (bits >> 18) & 0x1FFF;  // exponent and interval
        Vec<int32_t> n = _mm_mulhi_epu16(place >> 5, Vec<int32_t>(21845));  // (exponent - 1) / 3
        row = place - Vec<int32_t>(_mm_mullo_epi16(n, Vec<int32_t>(96)));
        scale = as<float>(((n + 85) << 23) | (bits & INT32_MIN));
        Vec<float> m = as<float>((bits & 0x7FFFFF) | std::bit_cast<int32_t>(1.0f));
        Vec<float> c = as<float>((bits & 0x7E0000) | std::bit_cast<int32_t>(1.015625f));
        auto [inverse, unscaled] = look(inversesAndRoots.data(), row);
        r = (m - c) * inverse, root = unscaled * scale;
    }
};

struct Cbrt {
    static Vec<float> precise(Vec<float> x) {
        auto [row, r, root, scale] = Reduced(x);
        Vec<float> p = polynomial(r, 0.333333343f, -0.111111112f, 0.0617283955f, -0.0411522649f);
        return root + (look(restsOfRoots.data(), row) * scale + p * (r * root));
    }
    // Zeros, subnormal numbers, infinities and NaNs.
    static Vec<int32_t> special(Vec<float> x) { return notPositiveNormal(abs(x)); }
    MathErrCode rare(float x, float& result) const {
        result = x == 0 || !std::isfinite(x) ? x + x : precise(x * 0x1p126f)[0] * 0x1p-42f;
        return mathErrNone;
    }
};

// Up to 2.9 units off.
struct CbrtLA : Cbrt {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const {
        auto [row, r, root, scale] = Reduced(x);
        result = root + (r * -0.111162916f + 0.333347827f) * (r * root);
        return special(x);
    }
};
// Up to 0.52 units off.
struct CbrtHA : Cbrt {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const { return result = precise(x), special(x); }
};
// Up to 450 units off.
struct CbrtEP : Cbrt {
    Vec<int32_t> fast(Vec<float> x, Vec<float>& result) const {
        auto [row, r, root, scale] = Reduced(x);
        result = root + r * root * 0.333333343f;
        return special(x);
    }
};

}  // namespace

constexpr FlavourTable<MathOfOne<float>> own_zols_sCbrt_Q5_ttab = {kernel<CbrtLA>, kernel<CbrtHA>, kernel<CbrtEP>};

ZolResult q5_zolsCbrt_32f_A21(const float* pSrc, float* pDst, int len) {
    return own_zols_sCbrt_Q5_ttab[flavourLA](pSrc, pDst, len);
}
