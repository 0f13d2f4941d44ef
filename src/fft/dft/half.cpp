// Transforms of half-precision points: widened to floats, transformed, rounded back.
#include <algorithm>

#include "core/checks.h"
#include "core/convert.h"
#include "core/element.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "fft/dft/exported.h"

// Lies where the caller put it, even at an odd address; memory of the plan for floats follows.
struct [[gnu::packed]] DFTPlan_C_16fc {
    Identity id;  // written last, without a place: the plan for floats knows its own
    int32_t n, floatsAt;  // where the buffer takes the points, behind that of the plan for floats

    uint8_t* floats() const { return const_cast<uint8_t*>(reinterpret_cast<const uint8_t*>(this)) + headBytes; }
    static constexpr int headBytes = 48;  // part of the interface, like all sizes
};

namespace {

constexpr uint32_t kind = 12;
using FloatTransform = decltype(zolsDFTFwd_CToC_32fc);

// data: room for n floats at a multiple of 16.
ZolResult throughFloats(FloatTransform& transform, const uint16_t* src, uint16_t* dst, size_t n, const uint8_t* plan,
                        Cplx32f* data, uint8_t* buffer) {
    FloatMode mode;  // with denormals: small halves pass through them
    fromHalf(src, parts(data), 2 * n);
    if (ZolResult bad = transform(data, data, reinterpret_cast<const DFTPlan_C_32fc*>(plan), buffer)) return bad;
    toHalf(parts(data), dst, 2 * n);
    return zolOk;
}

ZolResult planned(FloatTransform& transform, const uint16_t* src, uint16_t* dst, const DFTPlan_C_16fc* plan,
                  uint8_t* buffer) {
    if (!plan) return zolErrNullPointer;
    if (ZolResult bad = firstError(require(isKind(kind, plan), zolErrWrongObject), pointers(src, dst, buffer)))
        return bad;
    Cplx32f onStack[16];  // where the buffer has no room to begin at a multiple of 64
    size_t n = size_t(plan->n);
    auto* data = n <= 16 ? onStack : aligned64<Cplx32f>(buffer + plan->floatsAt);
    return throughFloats(transform, src, dst, n, plan->floats(), data, buffer);
}

// Without a plan: lengths with small factors, for which one is built on the fly.
constexpr int directLengths[] = {
    4,   8,   12,  16,  24,  32,  36,  48,   60,   64,   72,   96,   108,  120,  128,  144,  180,  192,  216, 240,
    256, 288, 300, 324, 360, 384, 432, 480,  512,  540,  576,  600,  648,  720,  768,  864,  900,  960,  972, 1024,
    1080, 1152, 1200, 1296, 1440, 1500, 1536, 1620, 1920, 1944, 2048, 2160, 2400, 2700, 2916, 3000, 3240, 4096};

ZolResult direct(FloatTransform& transform, const uint16_t* src, uint16_t* dst, int n) {
    bool known = std::binary_search(std::begin(directLengths), std::end(directLengths), n);
    if (ZolResult bad = firstError(pointers(src, dst), require(known, zolErrBadLength))) return bad;
    // As much as these lengths ask for at most. Init's buffer takes the points afterwards.
    alignas(64) uint8_t plan[38080], buffer[32896];
    alignas(64) Cplx32f data[4096];
    zolsDFTInit_C_32fc(n, scaleNone, hintNone, plan, reinterpret_cast<uint8_t*>(data));
    return throughFloats(transform, src, dst, size_t(n), plan, data, buffer);
}

}  // namespace

ENTRY_WITH_CALLS(ZolResult, zolsDFTGetSize_C_16fc)(int len, int flag, AlgHint hint, int* pSpecSize, int* pInitSize,
                                                   int* pWorkBufSize) {
    int planSize, initSize, bufferSize;
    if (ZolResult bad = firstError(pointers(pSpecSize, pInitSize, pWorkBufSize), length(len))) return bad;
    if (ZolResult bad = zolsDFTGetSize_C_32fc(len, flag, hint, &planSize, &initSize, &bufferSize)) return bad;
    int64_t withPoints = int64_t(bufferSize) + 16 * int64_t(len);
    if (withPoints > INT32_MAX || planSize > INT32_MAX - DFTPlan_C_16fc::headBytes) return zolErrBadLength;
    *pSpecSize = planSize + DFTPlan_C_16fc::headBytes, *pInitSize = initSize, *pWorkBufSize = int(withPoints);
    return zolOk;
}

ENTRY_WITH_CALLS(ZolResult, zolsDFTInit_C_16fc)(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf) {
    int planSize, initSize, bufferSize;
    if (ZolResult bad = firstError(pointers(pSpecMem), length(len))) return bad;
    ZolResult result = zolsDFTGetSize_C_16fc(len, flag, hint, &planSize, &initSize, &bufferSize);
    if (result == zolErrBadScaleFlag) return result;
    auto* plan = reinterpret_cast<DFTPlan_C_16fc*>(pSpecMem);
    plan->id = {};
    // Without a buffer for Init it is the plan for floats that refuses, in its own order.
    if (result) return pInitBuf ? result : zolsDFTInit_C_32fc(len, flag, hint, plan->floats(), nullptr);
    if (ZolResult bad = zolsDFTInit_C_32fc(len, flag, hint, plan->floats(), pInitBuf)) return bad;
    *plan = {identity(kind, nullptr), len, bufferSize - 16 * len};
    return zolOk;
}

#define HALF(name, directName, floats)                                                                      \
    ENTRY_WITH_CALLS(ZolResult, name)(const uint16_t* pSrc, uint16_t* pDst, const DFTPlan_C_16fc* pPlan,    \
                                      uint8_t* pBuffer) {                                                   \
        return planned(floats, pSrc, pDst, pPlan, pBuffer);                                                 \
    }                                                                                                       \
    ENTRY_WITH_CALLS(ZolResult, directName)(const uint16_t* pSrc, uint16_t* pDst, int len) {                \
        return direct(floats, pSrc, pDst, len);                                                             \
    }
HALF(zolsDFTFwd_CToC_16fc, zolsDFTFwd_Direct_CToC_16fc, zolsDFTFwd_CToC_32fc)
HALF(zolsDFTInv_CToC_16fc, zolsDFTInv_Direct_CToC_16fc, zolsDFTInv_CToC_32fc)
