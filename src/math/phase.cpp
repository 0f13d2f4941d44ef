// Angles of complex vectors.
#include <cmath>
#include <numbers>

#include "core/checks.h"
#include "core/complex.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "transcend/vector_math.h"

namespace {

// Computes angles of x + iy in radians, as floating point or as 16-bit integers times
// 2^-scaleFactor. The float and double entries pass on to phase(), while 16-bit input goes through
// ofParts, which widens eight elements to floats and runs a functor on four at a time. For integer
// output scaledPhase first chooses that functor by scale factor.
constexpr float pi = std::numbers::pi_v<float>;

// --- 16-bit parts, four at a time as floats.
struct Phase16 {
    Vec<float> operator()(Vec<float> x, Vec<float> y) const {
        Vec<float> a = abs(x), b = abs(y);
        // The larger part is at least 1 unless both are 0, so the limit of 1 only turns 0 / 0 into
        // 0. z stays within 0 to 1, where z * p / q approximates its arctangent.
        Vec<float> z = min(a, b) / max(max(a, b), 1.0f), s = z * z;
        Vec<float> p = ((s * 0.00856118929f + 0.280504555f) * s + 1.12023401f) * s + 1.0f;
        Vec<float> q = ((s * 0.0490175895f + 0.565030992f) * s + 1.45356715f) * s + 1.0f;
        Vec<float> angle = z * p / q;
        // The swap must be undone before the mirroring: (-3, 4) has z = 0.75 and angle 0.644, then
        // pi / 2 - 0.644 = 0.927, then pi - 0.927 = 2.214.
        angle = select(b > a, pi / 2 - angle, angle);
        return copySign(select(x < 0.0f, pi - angle, angle), y);
    }
};

// A straight line in |y| / (|x| + |y|) on either side of the y axis.
struct RoughPhase {
    Vec<float> operator()(Vec<float> x, Vec<float> y) const {
        Vec<float> a = abs(x), b = abs(y) + 1e-10f, slope = (a - b) / (a + b);
        Vec<float> ahead = pi / 4 - slope * (pi / 4), behind = 3 * pi / 4 + slope * (pi / 4);
        Vec<float> angle = select(x < 0.0f, behind, ahead);
        // At the origin the slope is -1, which would give pi / 2; the mask clears it to 0.
        return copySign(angle, y) & as<float>((x != 0.0f) | (y != 0.0f));
    }
};

Vec<float> saturated(Vec<float> x) { return max(min(x, float(INT16_MAX)), float(INT16_MIN)); }

template <class Phase> struct ScaledPhase {
    Vec<float> factor;
    // Saturated before the conversion, as large factors take the product beyond 32 bits.
    Vec<int32_t> operator()(Vec<float> x, Vec<float> y) const { return toInt(saturated(Phase()(x, y) * factor)); }
};

// At scale factors that leave nothing, or saturate almost everything: halves are rounded away from zero.
struct FarPhase {
    Vec<float> factor;
    Vec<int32_t> operator()(Vec<float> x, Vec<float> y) const {
        // Saturating first keeps the sum in range: 32767 + 0.5 still truncates to 32767.
        Vec<float> angle = saturated(Phase16()(x, y) * factor);
        return truncate(angle + copySign(Vec<float>(0.5f), angle));
    }
};

// dst[i] = op(re, im), 8 elements at a time, for two vectors of parts or one interleaved.
template <class Op, class D, class... S> ZolResult ofParts(Op op, D* dst, int len, const S*... src) {
    // A negative len must be caught here, before it is cast to size_t.
    if (ZolResult bad = firstError(pointers(src..., dst), length(len))) return bad;
    auto both = [op](Block<int16_t, 8> re, Block<int16_t, 8> im) {
        auto low = op(toFloat(widenLow(re[0])), toFloat(widenLow(im[0])));
        auto high = op(toFloat(widenHigh(re[0])), toFloat(widenHigh(im[0])));
        if constexpr (std::is_same_v<D, float>) return Block<float, 8>{low, high};
        else return Block<int16_t, 8>{narrow<int16_t>(low, high)};
    };
    if constexpr (sizeof...(S) == 2) eachBlock<8>(size_t(len), both, dst, src...);
    else eachBlock<8>(size_t(len), [both](Split<Cplx16s> z) { return both({z.re}, {z.im}); }, dst, src...);
    return zolOk;
}

template <class... S> ZolResult scaledPhase(int scaleFactor, int16_t* dst, int len, const S*... src) {
    // Phase16 would change results here: for (2, 1) the line gives 0.524, rounded to 1, the
    // arctangent 0.464, rounded to 0.
    if (scaleFactor == 0) return ofParts(ScaledPhase<RoughPhase>{1.0f}, dst, len, src...);
    // Clamped before the negation, which INT_MIN would overflow, and so that pi * 2^100 is still
    // finite.
    Vec<float> factor = std::ldexp(1.0f, -std::clamp(scaleFactor, -100, 100));
    // At 2 the largest result, pi / 4 = 0.785, still rounds to 1; at 3, pi / 8 = 0.393 is below
    // one half and everything becomes 0.
    if (scaleFactor >= -28 && scaleFactor <= 2) return ofParts(ScaledPhase<Phase16>{factor}, dst, len, src...);
    RoundsToNearest mode;
    return ofParts(FarPhase{factor}, dst, len, src...);
}

}  // namespace

ENTRY(ZolResult, zolsPhase_32f)(const float* pSrcRe, const float* pSrcIm, float* pDst, int len) {
    return phase(pSrcRe, pSrcIm, pDst, len);
}
ENTRY(ZolResult, zolsPhase_32fc)(const Cplx32f* pSrc, float* pDst, int len) {
    if (ZolResult bad = pointers(pSrc, pDst)) return bad;
    return phase(pSrc, pDst, len);
}
ENTRY(ZolResult, zolsPhase_64f)(const double* pSrcRe, const double* pSrcIm, double* pDst, int len) {
    if (ZolResult bad = pointers(pSrcRe, pSrcIm, pDst)) return bad;
    return phase(pSrcRe, pSrcIm, pDst, len);
}
ENTRY(ZolResult, zolsPhase_64fc)(const Cplx64f* pSrc, double* pDst, int len) {
    if (ZolResult bad = pointers(pSrc, pDst)) return bad;
    return phase(pSrc, pDst, len);
}

ENTRY(ZolResult, zolsPhase_16s32f)(const int16_t* pSrcRe, const int16_t* pSrcIm, float* pDst, int len) {
    return ofParts(Phase16(), pDst, len, pSrcRe, pSrcIm);
}
ENTRY(ZolResult, zolsPhase_16sc32f)(const Cplx16s* pSrc, float* pDst, int len) {
    return ofParts(Phase16(), pDst, len, pSrc);
}
ENTRY(ZolResult, zolsPhase_16s_Sfs)(const int16_t* pSrcRe, const int16_t* pSrcIm, int16_t* pDst, int len,
                                    int scaleFactor) {
    return scaledPhase(scaleFactor, pDst, len, pSrcRe, pSrcIm);
}
ENTRY(ZolResult, zolsPhase_16sc_Sfs)(const Cplx16s* pSrc, int16_t* pDst, int len, int scaleFactor) {
    return scaledPhase(scaleFactor, pDst, len, pSrc);
}
