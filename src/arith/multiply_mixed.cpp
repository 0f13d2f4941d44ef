// Products between integers and floats.
#include "core/checks.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "core/loops.h"
#include "core/scalar.h"

// Multiplies 16-bit integers into floats, and floats by a constant into 16-bit integers, eight
// samples at a time. The scaled entry limits its products before converting them and picks one of
// two ways to apply constant and scale; the last entry converts its products directly.
ENTRY(ZolResult, zolsMul_16s32f)(const int16_t* pSrc1, const int16_t* pSrc2, float* pDst, int len) {
    if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDst), length(len))) return bad;
    eachBlock<8>(size_t(len), [](Block<int16_t, 8> a, Block<int16_t, 8> b) {
        // The integer products are exact, but a float holds 24 significant bits, so large ones
        // such as 32767 * 32767 = 1073676289 are rounded here.
        return Block<float, 8>{toFloat(multiplyLow(a[0], b[0])), toFloat(multiplyHigh(a[0], b[0]))};
    }, pDst, pSrc1, pSrc2);
    return zolOk;
}

ENTRY(ZolResult, zolsMulC_32f16s_Sfs)(const float* pSrc, float val, int16_t* pDst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len))) return bad;
    auto multiply = [=](auto product) {
        RoundsToNearest scope;
        eachBlock<8>(size_t(len), [product](Block<float, 8> x) {
            // In this order the minimum turns a NaN into 32767.
            auto scaled = [product](Vec<float> x) { return toInt(max(min(product(x), 32767.0f), -32768.0f)); };
            return Block<int16_t, 8>{narrow<int16_t>(scaled(x[0]), scaled(x[1]))};
        }, pDst, pSrc);
        return zolOk;
    };
    // The limits keep the scale a normal float, from 2^-126 to 2^127.
    const float scale = powerOfTwo<float>(-std::clamp(scaleFactor, -127, 126)), factor = val * scale;
    // The factor is computed before the rounding mode is set; in some modes an overflow gives the
    // largest float instead of infinity, so that value is turned down too.
    if (std::isnormal(factor) && std::abs(factor) < std::numeric_limits<float>::max())
        return multiply([=](Vec<float> x) { return x * factor; });
    // An infinite factor would turn silence into NaN, a zero factor infinities.
    return multiply([=](Vec<float> x) { return x * val * scale; });
}

ENTRY(ZolResult, zolsMulC_Low_32f16s)(const float* pSrc, float val, int16_t* pDst, int len) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len))) return bad;
    eachBlock<8>(size_t(len), [val](Block<float, 8> x) {
        // Without limits before toInt, products must fit 32-bit integers.
        return Block<int16_t, 8>{narrow<int16_t>(toInt(x[0] * val), toInt(x[1] * val))};
    }, pDst, pSrc);
    return zolOk;
}
