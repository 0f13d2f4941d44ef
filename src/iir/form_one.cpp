// Sections in direct form I. Those of integer data show their delay line as integers.
#include "core/entry.h"
#include "iir/filter.h"

IIR_SIZE(zolsIIRGetStateSize_BiQuad_DF1_32f, IIRState_32f, IirForm::formOne)
IIR_SIZE(zolsIIRGetStateSize64f_BiQuad_DF1_32s, IIRState64f_32s, IirForm::formOne)
IIR_INIT(zolsIIRInit_BiQuad_DF1_32f, IIRState_32f, IirForm::formOne)

static void setDelays(IIRState64f_32s& state, const int32_t* delays) {
    if (!delays) return state.formOne.clearDelays();
    // Section 1 takes delays[4] to delays[7], in the order x2, x1, y2, y1.
    for (size_t i = 0; i < state.formOne.count; ++i)
        for (size_t k = 0; k < 4; ++k) state.formOne.sections[i].past[k] = anywhere(delays)[4 * i + k];
}

ENTRY_WITH_CALLS(ZolResult, zolsIIRInit64f_BiQuad_DF1_32s)
(IIRState64f_32s** ppState, const double* pTaps, int numBq, const int32_t* pDlyLine, uint8_t* pBuf) {
    // On failure *ppState has not been set, so it must not be followed.
    if (ZolResult bad = iirInit(ppState, pTaps, numBq, nullptr, pBuf, IirForm::formOne)) return bad;
    setDelays(**ppState, pDlyLine);
    return zolOk;
}
ENTRY_WITH_CALLS(ZolResult, zolsIIRSetDlyLine64f_DF1_32s)(IIRState64f_32s* pState, const int32_t* pDlyLine) {
    if (ZolResult bad = pointers(pState)) return bad;
    if (pState->form() != pState->formOneKind) return zolErrWrongObject;
    setDelays(*pState, pDlyLine);
    return zolOk;
}
ENTRY_WITH_CALLS(ZolResult, zolsIIRGetDlyLine64f_DF1_32s)(const IIRState64f_32s* pState, int32_t* pDlyLine) {
    if (ZolResult bad = pointers(pState, pDlyLine)) return bad;
    if (pState->form() != pState->formOneKind) return zolErrWrongObject;
    // Past outputs are kept as unscaled doubles, so one of 2.5 can't come back with its fraction.
    for (size_t i = 0; i < pState->formOne.count; ++i)
        toIntegers(pState->formOne.sections[i].past, pDlyLine + 4 * i, 4);
    return zolOk;
}
