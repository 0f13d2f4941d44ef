// Sizes and set-up of plans.
#include "fft/dft/exported.h"

#include <bit>

#include "core/entry.h"
#include "fft/scaling.h"

namespace dft {
namespace {

// Works out the three sizes in a local Sizes and writes them to the caller only after every check
// has passed, so a failed call leaves the three ints as they were.
template <class T, FftData data>
ZolResult getSize(int n, int flag, int* planSize, int* initSize, int* bufferSize) {
    if (ZolResult bad = firstError(pointers(planSize, initSize, bufferSize), length(n))) return bad;
    if (!isFlag(flag)) return zolErrBadScaleFlag;
    Sizes sizes;
    if (ZolResult bad = sizesOf<T>(n, data, sizes)) return bad;
    *planSize = int(sizes.plan), *initSize = int(sizes.init), *bufferSize = int(sizes.work);
    return zolOk;
}

// Sets up a plan at the first 64-byte boundary in `memory`. The fields are gathered in the local
// `built`, copied over in one go, and the id is written last, so an early return leaves a plan
// with an empty id.
template <class Plan, FftData data, class Fft>
ZolResult init(int n, int flag, AlgHint hint, uint8_t* memory, uint8_t* initBuffer,
               ZolResult (*initFft)(Fft**, int, int, AlgHint, uint8_t*, uint8_t*)) {
    using T = typename Plan::T;
    if (ZolResult bad = firstError(pointers(memory), length(n))) return bad;
    Plan* plan = aligned64<Plan>(memory);
    plan->id = {};  // whatever stood here before, a failed call leaves no plan
    if (!isFlag(flag)) return zolErrBadScaleFlag;
    // The FFT plan of a power of two begins 256 bytes behind this one, so a larger Plan would
    // overlap it. As 256 is a multiple of 64, that place is aligned too.
    static_assert(sizeof(Plan) <= 256);
    Plan built = {};
    built.n = n;
    for (bool inverse : {false, true}) built.scale[inverse] = scaleOf<T>(flag, inverse, n);
    built.method = methodOf<T>(n, data);
    if (built.method == Method::fft) {
        Fft* fft;
        uint8_t* behind = reinterpret_cast<uint8_t*>(plan) + 256;
        // The FFT takes the exponent and not the length: n = 1024 is passed as 10.
        if (ZolResult bad = initFft(&fft, std::countr_zero(unsigned(n)), flag, hint, behind, initBuffer)) return bad;
        built.fft = fft;
    } else if (n > 16) {
        // From here on initBuffer must not be null, even for the real lengths 18 to 30 that make
        // no tables; shorter lengths never look at it.
        if (ZolResult bad = firstError(require(n <= largestLength<T>, zolErrBadLength), pointers(initBuffer)))
            return bad;
        Sizes sizes;
        if (ZolResult bad = sizesOf<T>(n, data, sizes)) return bad;
        built.needsBuffer = sizes.work;
        if (built.method != Method::atOnce) {
            // The tables start right behind the plan in the caller's memory. `longer` is filled
            // while still part of the local `built`, and its pointers stay valid after the copy
            // because they lead there and not into `built`.
            Memory tables(plan + 1);
            built.longer = {n, tables, roomOf<Plan>(sizes)};
            built.longer.fill(aligned64<T>(initBuffer));
        }
    }
    *plan = built;
    const bool holdsAddresses =
        built.method != Method::atOnce && !(built.method == Method::passes && isSinglePass<T>(n));
    // This has to follow the copy, which brings the empty id of `built` along. Plans that point
    // into their own memory get an id made with their address, the others one made with null.
    plan->id = identity(idOf<T>(data), holdsAddresses ? plan : nullptr);
    return zolOk;
}

}  // namespace
}  // namespace dft

// Defines both entries for one kind of data. The hint is ignored for sizes, and in init() it
// reaches only the FFT's own set-up.
#define PLAN(getSizeName, initName, Plan, data, initFft)                                                           \
    ENTRY_WITH_CALLS(ZolResult, getSizeName)(int len, int flag, AlgHint, int* pSpecSize, int* pInitBufSize,        \
                                             int* pWorkBufSize) {                                                  \
        return dft::getSize<Plan::T, data>(len, flag, pSpecSize, pInitBufSize, pWorkBufSize);                      \
    }                                                                                                              \
    ENTRY_WITH_CALLS(ZolResult, initName)(int len, int flag, AlgHint hint, uint8_t* pSpecMem, uint8_t* pInitBuf) { \
        return dft::init<Plan, data>(len, flag, hint, pSpecMem, pInitBuf, initFft);                                \
    }
PLAN(zolsDFTGetSize_C_32fc, zolsDFTInit_C_32fc, DFTPlan_C_32fc, FftData::complex, zolsFFTInit_C_32fc)
PLAN(zolsDFTGetSize_C_64fc, zolsDFTInit_C_64fc, DFTPlan_C_64fc, FftData::complex, zolsFFTInit_C_64fc)
PLAN(zolsDFTGetSize_C_32f, zolsDFTInit_C_32f, DFTPlan_C_32f, FftData::split, zolsFFTInit_C_32f)
PLAN(zolsDFTGetSize_C_64f, zolsDFTInit_C_64f, DFTPlan_C_64f, FftData::split, zolsFFTInit_C_64f)
PLAN(zolsDFTGetSize_R_32f, zolsDFTInit_R_32f, DFTPlan_R_32f, FftData::real, zolsFFTInit_R_32f)
PLAN(zolsDFTGetSize_R_64f, zolsDFTInit_R_64f, DFTPlan_R_64f, FftData::real, zolsFFTInit_R_64f)
