// Filters with complex taps in single precision.
#include "iir/filter.h"

// Generates the public functions of two filter states, one over single-precision complex samples
// and one over 16-bit complex integers. The form, any order or sections, is named only when sizing
// and initialising, so both calls have to use the same one; filtering and delay-line access take
// either.
IIR_SIZE(zolsIIRGetStateSize_32fc, IIRState_32fc, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize_BiQuad_32fc, IIRState_32fc, IirForm::sections)
IIR_INIT(zolsIIRInit_32fc, IIRState_32fc, IirForm::anyOrder)
IIR_INIT(zolsIIRInit_BiQuad_32fc, IIRState_32fc, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine_32fc, zolsIIRGetDlyLine_32fc, IIRState_32fc)
IIR_FILTER(zolsIIR_32fc, zolsIIR_32fc_I, IIRState_32fc)

IIR_SIZE(zolsIIRGetStateSize32fc_16sc, IIRState32fc_16sc, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize32fc_BiQuad_16sc, IIRState32fc_16sc, IirForm::sections)
IIR_INIT(zolsIIRInit32fc_16sc, IIRState32fc_16sc, IirForm::anyOrder)
IIR_INIT(zolsIIRInit32fc_BiQuad_16sc, IIRState32fc_16sc, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine32fc_16sc, zolsIIRGetDlyLine32fc_16sc, IIRState32fc_16sc)
IIR_FILTER_SCALED(zolsIIR32fc_16sc_Sfs, zolsIIR32fc_16sc_ISfs, IIRState32fc_16sc)
