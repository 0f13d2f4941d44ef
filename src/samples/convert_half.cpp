// Half precision to and from other types.
#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/float_mode.h"

namespace {

// Half away from zero is refused; every other mode is one of the two.
ZolResult supported(RoundMode rnd) { return require(rnd != roundFin, zolErrRoundModeUnsupported); }

}  // namespace

// No rounding mode is asked for, since a float holds every half-precision value exactly.
ENTRY(ZolResult, zolsConvert_16f32f)(const uint16_t* pSrc, float* pDst, int len) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len))) return bad;
    fromHalf(pSrc, pDst, size_t(len));
    return zolOk;
}
ENTRY(ZolResult, zolsConvert_32f16f)(const float* pSrc, uint16_t* pDst, int len, RoundMode rnd) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), supported(rnd))) return bad;
    toHalf(pSrc, pDst, size_t(len), rnd);
    return zolOk;
}
ENTRY(ZolResult, zolsConvert_16s16f)(const int16_t* pSrc, uint16_t* pDst, int len, RoundMode rnd) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), supported(rnd))) return bad;
    // Even whole numbers need the mode here: a half has 11 significant bits, so 2049 lies between
    // its neighbours 2048 and 2050, and rounding to nearest gives 2048.
    toHalf(pSrc, pDst, size_t(len), rnd);
    return zolOk;
}
ENTRY(ZolResult, zolsConvert_16f16s_Sfs)(const uint16_t* pSrc, int16_t* pDst, int len, RoundMode rnd, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), supported(rnd))) return bad;
    // Stays in scope until the return, so that it spans both steps of the conversion below.
    FloatMode mode;
    convertVia<float>(pSrc, pDst, size_t(len), fromHalf, [=](const float* x, int16_t* y, size_t n) {
        // supported() has refused only roundFin, so whatever isn't roundNearest is taken as
        // rounding to zero.
        toIntegers(x, y, n, rnd == roundNearest ? roundNearest : roundZero, scaleFactor);
    });
    return zolOk;
}
