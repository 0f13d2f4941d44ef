// Several channels in one call, each with its own state.
#include "core/entry.h"
#include "iir/filter.h"

// Checks the arguments that all channels share and the state of the first channel, then hands the
// arrays to iirChannels, which filters the channels in order and compares each state with the
// first. The in-place exports pass one pointer array as both source and destination, which works
// because the filters allow dst to be src. Integer channels also take a scale factor each.
ENTRY_WITH_CALLS(ZolResult, zolsIIR_32f_P)
(const float** ppSrc, float** ppDst, int len, int numChannels, IIRState_32f** ppStates) {
    if (ZolResult bad = firstError(pointers(ppStates, ppSrc, ppDst), length(len),
                                   require(numChannels >= 1, zolErrBadChannelNumber))) return bad;
    if (ZolResult bad = pointers(*ppStates)) return bad;
    if (!(*ppStates)->isKnown() || (*ppStates)->form() == IIRState_32f::orderKind) return zolErrWrongObject;
    return iirChannels(ppSrc, ppDst, len, numChannels, ppStates);
}
ENTRY_WITH_CALLS(ZolResult, zolsIIR_32f_IP)(float** ppSrcDst, int len, int numChannels, IIRState_32f** ppStates) {
    return zolsIIR_32f_P(const_cast<const float**>(ppSrcDst), ppSrcDst, len, numChannels, ppStates);
}

ENTRY_WITH_CALLS(ZolResult, zolsIIR64f_32s_PSfs)
(const int32_t** ppSrc, int32_t** ppDst, int len, int numChannels, IIRState64f_32s** ppStates, int* pScaleFactor) {
    if (ZolResult bad = firstError(pointers(ppStates, ppSrc, ppDst, pScaleFactor), length(len),
                                   require(numChannels >= 1, zolErrBadChannelCount))) return bad;
    if (ZolResult bad = pointers(*ppStates)) return bad;
    if (!(*ppStates)->isKnown()) return zolErrWrongObject;
    return iirChannels(ppSrc, ppDst, len, numChannels, ppStates, pScaleFactor);
}
ENTRY_WITH_CALLS(ZolResult, zolsIIR64f_32s_IPSfs)
(int32_t** ppSrcDst, int len, int numChannels, IIRState64f_32s** ppStates, int* pScaleFactor) {
    return zolsIIR64f_32s_PSfs(const_cast<const int32_t**>(ppSrcDst), ppSrcDst, len, numChannels, ppStates,
                                  pScaleFactor);
}
