// Synthesis: two signals put together into one of twice their rate.
#include "core/complex.h"
#include "core/convert.h"
#include "core/entry.h"
#include "xform/wavelet/state.h"

// Here the second argument is the type of the samples written; both inputs are float.
struct WTInvState_32f    : wavelets::State<wavelets::Synthesis, float, 54> {};
struct WTInvState_32f8u  : wavelets::State<wavelets::Synthesis, uint8_t, 55> {};
struct WTInvState_32f16u : wavelets::State<wavelets::Synthesis, uint16_t, 57> {};
struct WTInvState_32f16s : wavelets::State<wavelets::Synthesis, int16_t, 58> {};

namespace wavelets {

// The low channel's finished sums plus the high channel's, even and odd outputs in turn.
constexpr size_t block = 256;
// The indices of sums are channel, branch and output. An even and an odd output are stored as the
// real and imaginary part of one complex number, which puts them side by side: low sums of 1 and 2
// with high sums of 10 and 20 give 11, 22.
static void interleave(const float (&sums)[2][2][block], float* dst, size_t n) {
    using Sums = Block<float, 4>;
    auto pairs = [](Sums lowEven, Sums lowOdd, Sums highEven, Sums highOdd) -> Split<Cplx32f>::Samples {
        return Split<Cplx32f>(lowEven[0] + highEven[0], lowOdd[0] + highOdd[0]);
    };
    eachBlock<4>(n, pairs, reinterpret_cast<Cplx32f*>(dst), sums[0][0], sums[0][1], sums[1][0], sums[1][1]);
}

template <class S> ZolResult inverse(const float* low, const float* high, int len, typename S::Data* dst, S* state) {
    if (ZolResult bad = pointers(state, low, high, dst)) return bad;
    const S own = read(state);
    if (ZolResult bad = firstError(own.check(state), length(len))) return bad;
    const size_t n = size_t(len);
    const float* const x[] = {low, high};
    // Both lines take in the whole call once, before the blocks. Appending again for each block
    // would overwrite samples that early outputs still need.
    for (int c = 0; c < 2; ++c) own.channels[c]->line.append(x[c], n);
    for (size_t i = 0; i < n; i += block) {
        const size_t part = std::min(n - i, block);
        float sums[2][2][block];
        for (int c = 0; c < 2; ++c)
            for (int r = 0; r < 2; ++r) {
                auto& [line, branch] = *own.channels[c];
                // Here x[c] stays at the start of the call and i says which output comes first, so
                // only outputs near the start reach back into the line. Both branches read the
                // same samples, and run leaves the line as it is.
                branch[r].template run<1>(line, x[c], i, part, sums[c][r]);
            }
        if constexpr (!S::converts) {
            interleave(sums, dst + 2 * i, part);
        } else {
            // Each of the part positions yields two outputs, hence twice the block. Sums are added
            // as floats and turned into integers only once complete.
            float y[2 * block];
            interleave(sums, y, part);
            toIntegers(y, dst + 2 * i, 2 * part);
        }
    }
    // Must wait until the last block has run, since it discards history. For calls of at least
    // keep samples it reads the end of low and high again, so these must still hold their input
    // after dst is written.
    for (int c = 0; c < 2; ++c) own.channels[c]->line.pass(x[c], n);
    return zolOk;
}

}  // namespace wavelets

ENTRY(ZolResult, zolsWTInvGetSize)(DataType dataType, int lenLow, int offsLow, int lenHigh, int offsHigh, int* pSize) {
    return wavelets::getSize<wavelets::Synthesis>(dataType, {nullptr, lenLow, offsLow}, {nullptr, lenHigh, offsHigh},
                                                  pSize);
}

WAVELET_STATE(zolsWTInvInit_32f, zolsWTInvGetDlyLine_32f, zolsWTInvSetDlyLine_32f, WTInvState_32f)
WAVELET_STATE(zolsWTInvInit_32f8u, zolsWTInvGetDlyLine_32f8u, zolsWTInvSetDlyLine_32f8u, WTInvState_32f8u)
WAVELET_STATE(zolsWTInvInit_32f16u, zolsWTInvGetDlyLine_32f16u, zolsWTInvSetDlyLine_32f16u, WTInvState_32f16u)
WAVELET_STATE(zolsWTInvInit_32f16s, zolsWTInvGetDlyLine_32f16s, zolsWTInvSetDlyLine_32f16s, WTInvState_32f16s)

#define INVERSE(name, D, State) \
    ENTRY_WITH_CALLS(ZolResult, name)(const float* pSrcLow, const float* pSrcHigh, int len, D* pDst, State* pState) { \
        return wavelets::inverse(pSrcLow, pSrcHigh, len, pDst, pState); \
    }
INVERSE(zolsWTInv_32f, float, WTInvState_32f)
INVERSE(zolsWTInv_32f8u, uint8_t, WTInvState_32f8u)
INVERSE(zolsWTInv_32f16u, uint16_t, WTInvState_32f16u)
INVERSE(zolsWTInv_32f16s, int16_t, WTInvState_32f16s)
