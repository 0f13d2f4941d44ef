// Between real and imaginary parts and magnitudes and angles, in both directions. Each block is computed
// before any of it is written, so that vectors can be converted in place.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/scalar.h"
#include "math/blocks.h"
#include "transcend/vector_math.h"

namespace {

// Fixed-point numbers as floats: src[i] 2^-scaleFactor.
void fromFixed(const int16_t* src, float* dst, int len, int scaleFactor) {
    // The limits keep the factor a normal float, 2^-126 being the smallest, and products finite:
    // 32768 * 2^100 = 2^115. With scaleFactor 3, 20 becomes 2.5.
    float factor = powerOfTwo<float>(-std::clamp(scaleFactor, -100, 126));
    each(size_t(len), [factor](int16_t x) { return float(x) * factor; }, dst, src);
}

}  // namespace

ENTRY(ZolResult, zolsCartToPolar_32f)(const float* pSrcRe, const float* pSrcIm, float* pDstMagn, float* pDstPhase,
                                      int len) {
    // Only pointers are checked here; len goes on to cartToPolar, whose result must be returned
    // for its errors to reach the caller.
    if (ZolResult bad = pointers(pSrcRe, pSrcIm, pDstMagn, pDstPhase)) return bad;
    return cartToPolar(pSrcRe, pSrcIm, pDstMagn, pDstPhase, len);
}
ENTRY(ZolResult, zolsCartToPolar_64f)(const double* pSrcRe, const double* pSrcIm, double* pDstMagn, double* pDstPhase,
                                      int len) {
    if (ZolResult bad = pointers(pSrcRe, pSrcIm, pDstMagn, pDstPhase)) return bad;
    return cartToPolar(pSrcRe, pSrcIm, pDstMagn, pDstPhase, len);
}
ENTRY(ZolResult, zolsCartToPolar_32fc)(const Cplx32f* pSrc, float* pDstMagn, float* pDstPhase, int len) {
    if (ZolResult bad = pointers(pSrc, pDstMagn, pDstPhase)) return bad;
    return cartToPolar(pSrc, pDstMagn, pDstPhase, len);
}
ENTRY(ZolResult, zolsCartToPolar_64fc)(const Cplx64f* pSrc, double* pDstMagn, double* pDstPhase, int len) {
    return cartToPolar(pSrc, pDstMagn, pDstPhase, len);
}
ENTRY(ZolResult, zolsCartToPolar_16sc_Sfs)(const Cplx16s* pSrc, int16_t* pDstMagn, int16_t* pDstPhase, int len,
                                           int magnScaleFactor, int phaseScaleFactor) {
    // The results of the two calls in the loop are dropped, so bad arguments have to be reported
    // from here.
    if (ZolResult bad = firstError(pointers(pSrc, pDstMagn, pDstPhase), length(len))) return bad;
    inBlocks(len, [=](size_t at, int n) {
        int16_t magnitudes[blockLength], angles[blockLength];
        // Both calls read pSrc, so neither may write to the destinations directly: magnitudes
        // stored over the source would spoil the angles.
        zolsMagnitude_16sc_Sfs(pSrc + at, magnitudes, n, magnScaleFactor);
        // Scale factor -13 is the finest that holds a whole turn: pi * 8192 rounds to 25736, while
        // -14 would saturate from about 2 radians on. At 0 the angles come from RoughPhase.
        zolsPhase_16sc_Sfs(pSrc + at, angles, n, phaseScaleFactor);
        copy(magnitudes, pDstMagn + at, size_t(n));
        copy(angles, pDstPhase + at, size_t(n));
    });
    return zolOk;
}

// Each use defines two entries, one with separate real and imaginary vectors and one with
// interleaved output. Nothing is taken back from polarToCart, hence the full check before it and
// the plain zolOk after it.
#define POLAR_TO_CART(parts, samples, T, C) \
    ENTRY(ZolResult, parts)(const T* pSrcMagn, const T* pSrcPhase, T* pDstRe, T* pDstIm, int len) { \
        if (ZolResult bad = firstError(pointers(pSrcMagn, pSrcPhase, pDstRe, pDstIm), length(len))) return bad; \
        polarToCart(pSrcMagn, pSrcPhase, pDstRe, pDstIm, len); \
        return zolOk; \
    } \
    ENTRY(ZolResult, samples)(const T* pSrcMagn, const T* pSrcPhase, C* pDst, int len) { \
        if (ZolResult bad = firstError(pointers(pSrcMagn, pSrcPhase, pDst), length(len))) return bad; \
        polarToCart(pSrcMagn, pSrcPhase, pDst, len); \
        return zolOk; \
    }
POLAR_TO_CART(zolsPolarToCart_32f, zolsPolarToCart_32fc, float, Cplx32f)
POLAR_TO_CART(zolsPolarToCart_64f, zolsPolarToCart_64fc, double, Cplx64f)

ENTRY(ZolResult, zolsPolarToCart_16sc_Sfs)(const int16_t* pSrcMagn, const int16_t* pSrcPhase, Cplx16s* pDst, int len,
                                           int magnScaleFactor, int phaseScaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrcMagn, pSrcPhase, pDst), length(len))) return bad;
    inBlocks(len, [=](size_t at, int n) {
        float magnitudes[blockLength], angles[blockLength];
        Cplx32f points[blockLength];
        // Both scale factors apply to the input alone. Magnitude 100 at factor 1 is 50, and phase
        // 12868 at factor 13 is 12868 / 8192 = 1.5708, so the point is (0, 50).
        fromFixed(pSrcMagn + at, magnitudes, n, magnScaleFactor);
        fromFixed(pSrcPhase + at, angles, n, phaseScaleFactor);
        zolsPolarToCart_32fc(magnitudes, angles, points, n);
        // Converted as 2 * n separate parts, since each point has two. The scale factor is 0
        // because the magnitudes have been scaled already.
        zolsConvert_32f16s_Sfs(parts(points), parts(pDst + at), 2 * n, roundNearest, 0);
    });
    return zolOk;
}
