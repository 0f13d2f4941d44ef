// Transforms of half-precision points: widened to floats, transformed, rounded back.
#include "core/convert.h"
#include "core/element.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "fft/entry.h"
#include "fft/fft.h"
#include "zolcore.h"

// Lies where the caller put it, even at an odd address; the plan for floats follows.
struct [[gnu::packed]] FFTPlan_C_16fc {
    Identity id;  // written last
    const FFTPlan_C_32fc* floats;
};

namespace {

constexpr uint32_t kind = 4;
constexpr int largestOrder = 27;  // the buffer of the next would count more bytes than an int
constexpr int headBytes = 24;     // part of the interface, like all sizes

template <auto transform>
ZolResult throughFloats(const uint16_t* src, uint16_t* dst, const FFTPlan_C_16fc* plan, uint8_t* buffer) {
    if (!plan) return zolErrNullPointer;
    if (ZolResult bad = firstError(require(isKind(kind, plan), zolErrWrongObject), pointers(src, dst, buffer)))
        return bad;
    const FFTPlan_C_32fc* floats = plan->floats;
    size_t n = size_t(1) << floats->order;
    // Behind the transform's work area. The buffer of small transforms has no room to begin at a multiple of 64.
    Cplx32f onStack[1 << smallOrder];
    Cplx32f* data = floats->bufferBytes ? aligned64<Cplx32f>(buffer) + floats->bufferBytes / sizeof(Cplx32f) : onStack;
    FloatMode mode;  // with denormals: small halves pass through them
    fromHalf(src, parts(data), 2 * n);
    transform(data, data, floats, buffer);
    toHalf(parts(data), dst, 2 * n);
    return zolOk;
}

}  // namespace

ENTRY(ZolResult, zolsFFTGetSize_C_16fc)(int order, int flag, AlgHint hint, int* pSpecSize, int* pInitBufSize,
                                        int* pWorkBufSize) {
    int planSize, initSize, bufferSize;
    if (ZolResult bad = firstError(pointers(pSpecSize, pInitBufSize, pWorkBufSize),
                                   Fft<Cplx32f>::getSize(order, flag, hint, &planSize, &initSize, &bufferSize),
                                   require(order <= largestOrder, zolErrBadOrder))) return bad;
    *pSpecSize = headBytes + planSize;
    *pInitBufSize = initSize;
    *pWorkBufSize = bufferSize + int(sizeof(Cplx32f) << order);
    return zolOk;
}

ENTRY_WITH_CALLS(ZolResult, zolsFFTInit_C_16fc)(FFTPlan_C_16fc** ppPlan, int order, int flag, AlgHint hint,
                                                uint8_t* pSpecMem, uint8_t* pInitBuf) {
    bool orderFits = order >= 0 && order <= 30;
    if (ZolResult bad = firstError(pointers(ppPlan, pSpecMem), require(orderFits, zolErrBadOrder))) return bad;
    auto* plan = reinterpret_cast<FFTPlan_C_16fc*>(pSpecMem);
    plan->id = {};
    if (!isFlag(flag)) return zolErrBadScaleFlag;
    zolSetFlushToZero(1, nullptr);
    zolSetDenormAreZeros(1);
    if (order > largestOrder) return zolErrBadOrder;
    FFTPlan_C_32fc* floats;
    if (ZolResult bad = Fft<Cplx32f>::init(&floats, order, flag, hint, pSpecMem + headBytes, pInitBuf)) return bad;
    *plan = {identity(kind, plan), floats};
    *ppPlan = plan;
    return zolOk;
}

#define HALF(name, floats)                                                                                  \
    ENTRY(ZolResult, name)(const uint16_t* pSrc, uint16_t* pDst, const FFTPlan_C_16fc* pPlan, uint8_t* pBuffer) { \
        return throughFloats<floats>(pSrc, pDst, pPlan, pBuffer);                                           \
    }
HALF(zolsFFTFwd_CToC_16fc, Fft<Cplx32f>::forward)
HALF(zolsFFTInv_CToC_16fc, Fft<Cplx32f>::inverse)
