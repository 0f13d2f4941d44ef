// Filters with taps in single precision.
#include "iir/filter.h"

// Generates the public functions of two filter states, one over float samples and one over 16-bit
// integers. Sizes and initialisers come in an any-order and a sections form, but delay-line and
// filter functions are shared by both, as they are told only the state type.
IIR_SIZE(zolsIIRGetStateSize_32f, IIRState_32f, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize_BiQuad_32f, IIRState_32f, IirForm::sections)
IIR_INIT(zolsIIRInit_32f, IIRState_32f, IirForm::anyOrder)
IIR_INIT(zolsIIRInit_BiQuad_32f, IIRState_32f, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine_32f, zolsIIRGetDlyLine_32f, IIRState_32f)
IIR_FILTER(zolsIIR_32f, zolsIIR_32f_I, IIRState_32f)

IIR_SIZE(zolsIIRGetStateSize32f_16s, IIRState32f_16s, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize32f_BiQuad_16s, IIRState32f_16s, IirForm::sections)
IIR_INIT(zolsIIRInit32f_16s, IIRState32f_16s, IirForm::anyOrder)
IIR_INIT(zolsIIRInit32f_BiQuad_16s, IIRState32f_16s, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine32f_16s, zolsIIRGetDlyLine32f_16s, IIRState32f_16s)
IIR_FILTER_SCALED(zolsIIR32f_16s_Sfs, zolsIIR32f_16s_ISfs, IIRState32f_16s)
