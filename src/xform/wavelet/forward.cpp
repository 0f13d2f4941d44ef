// Analysis: a signal taken apart into two of half its rate.
#include "core/convert.h"
#include "core/entry.h"
#include "xform/wavelet/state.h"

// The third argument becomes the state's kind, by which check tells these types apart, so each
// needs its own. The second is the type of the source samples; both outputs are float.
struct WTFwdState_32f    : wavelets::State<wavelets::Analysis, float, 45> {};
struct WTFwdState_8u32f  : wavelets::State<wavelets::Analysis, uint8_t, 46> {};
struct WTFwdState_16u32f : wavelets::State<wavelets::Analysis, uint16_t, 48> {};
struct WTFwdState_16s32f : wavelets::State<wavelets::Analysis, int16_t, 49> {};

namespace wavelets {

// n outputs of each channel from 2n samples.
static void analyse(Analysis* const (&channels)[2], const float* x, float* const (&y)[2], size_t n) {
    for (int c = 0; c < 2; ++c) {
        auto& [line, branch] = *channels[c];
        // The order matters: append puts new samples behind the old ones, run filters across that
        // seam, and pass then makes the newest samples the history of the next call.
        line.append(x, 2 * n);
        branch[0].run<2>(line, x, 0, n, y[c]);
        line.pass(x, 2 * n);
    }
}

template <class S> ZolResult forward(const typename S::Data* src, float* low, float* high, int len, S* state) {
    if (ZolResult bad = pointers(state, src, low, high)) return bad;
    // The copy holds the same channel pointers as the caller's state, so the delay lines change in
    // the caller's memory and nothing has to be written back.
    const S own = read(state);
    if (ZolResult bad = firstError(own.check(state), length(len))) return bad;
    const size_t n = size_t(len);
    if constexpr (!S::converts) {
        analyse(own.channels, src, {low, high}, n);
    } else {
        // Each output takes two samples, so a full part converts 1024 of them on the stack. The
        // delay lines carry over from part to part as they do between calls: a len of 1200 runs as
        // 512, 512 and 176 outputs.
        constexpr size_t most = 512;
        float x[2 * most];
        for (size_t i = 0; i < n; i += most) {
            const size_t part = std::min(n - i, most);
            toFloats(src + 2 * i, x, 2 * part);
            analyse(own.channels, x, {low + i, high + i}, part);
        }
    }
    return zolOk;
}

}  // namespace wavelets

ENTRY(ZolResult, zolsWTFwdGetSize)(DataType dataType, int lenLow, int offsLow, int lenHigh, int offsHigh, int* pSize) {
    // The taps may be null here because the size depends on their counts and offsets alone.
    return wavelets::getSize<wavelets::Analysis>(dataType, {nullptr, lenLow, offsLow}, {nullptr, lenHigh, offsHigh},
                                                 pSize);
}

WAVELET_STATE(zolsWTFwdInit_32f, zolsWTFwdGetDlyLine_32f, zolsWTFwdSetDlyLine_32f, WTFwdState_32f)
WAVELET_STATE(zolsWTFwdInit_8u32f, zolsWTFwdGetDlyLine_8u32f, zolsWTFwdSetDlyLine_8u32f, WTFwdState_8u32f)
WAVELET_STATE(zolsWTFwdInit_16u32f, zolsWTFwdGetDlyLine_16u32f, zolsWTFwdSetDlyLine_16u32f, WTFwdState_16u32f)
WAVELET_STATE(zolsWTFwdInit_16s32f, zolsWTFwdGetDlyLine_16s32f, zolsWTFwdSetDlyLine_16s32f, WTFwdState_16s32f)

#define FORWARD(name, S, State) \
    ENTRY_WITH_CALLS(ZolResult, name)(const S* pSrc, float* pDstLow, float* pDstHigh, int len, State* pState) { \
        return wavelets::forward(pSrc, pDstLow, pDstHigh, len, pState); \
    }
FORWARD(zolsWTFwd_32f, float, WTFwdState_32f)
FORWARD(zolsWTFwd_8u32f, uint8_t, WTFwdState_8u32f)
FORWARD(zolsWTFwd_16u32f, uint16_t, WTFwdState_16u32f)
FORWARD(zolsWTFwd_16s32f, int16_t, WTFwdState_16s32f)
