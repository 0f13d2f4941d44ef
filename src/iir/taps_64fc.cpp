// Filters with complex taps in double precision.
#include "iir/filter.h"

// Generates the public functions of four filter states over complex samples: double, float, 32-bit
// and 16-bit integers. Within a group every line has to name the same state type, since the size,
// the initialiser and the filter all work on one buffer laid out for that type. The form matters
// to the size and the initialiser alone; one filter and one pair of delay-line functions serve
// both forms. Complex integers go through the scaled macro, and floating-point samples through the
// plain one.
IIR_SIZE(zolsIIRGetStateSize_64fc, IIRState_64fc, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize_BiQuad_64fc, IIRState_64fc, IirForm::sections)
IIR_INIT(zolsIIRInit_64fc, IIRState_64fc, IirForm::anyOrder)
IIR_INIT(zolsIIRInit_BiQuad_64fc, IIRState_64fc, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine_64fc, zolsIIRGetDlyLine_64fc, IIRState_64fc)
IIR_FILTER(zolsIIR_64fc, zolsIIR_64fc_I, IIRState_64fc)

IIR_SIZE(zolsIIRGetStateSize64fc_32fc, IIRState64fc_32fc, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize64fc_BiQuad_32fc, IIRState64fc_32fc, IirForm::sections)
IIR_INIT(zolsIIRInit64fc_32fc, IIRState64fc_32fc, IirForm::anyOrder)
IIR_INIT(zolsIIRInit64fc_BiQuad_32fc, IIRState64fc_32fc, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine64fc_32fc, zolsIIRGetDlyLine64fc_32fc, IIRState64fc_32fc)
IIR_FILTER(zolsIIR64fc_32fc, zolsIIR64fc_32fc_I, IIRState64fc_32fc)

IIR_SIZE(zolsIIRGetStateSize64fc_32sc, IIRState64fc_32sc, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize64fc_BiQuad_32sc, IIRState64fc_32sc, IirForm::sections)
IIR_INIT(zolsIIRInit64fc_32sc, IIRState64fc_32sc, IirForm::anyOrder)
IIR_INIT(zolsIIRInit64fc_BiQuad_32sc, IIRState64fc_32sc, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine64fc_32sc, zolsIIRGetDlyLine64fc_32sc, IIRState64fc_32sc)
IIR_FILTER_SCALED(zolsIIR64fc_32sc_Sfs, zolsIIR64fc_32sc_ISfs, IIRState64fc_32sc)

IIR_SIZE(zolsIIRGetStateSize64fc_16sc, IIRState64fc_16sc, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize64fc_BiQuad_16sc, IIRState64fc_16sc, IirForm::sections)
IIR_INIT(zolsIIRInit64fc_16sc, IIRState64fc_16sc, IirForm::anyOrder)
IIR_INIT(zolsIIRInit64fc_BiQuad_16sc, IIRState64fc_16sc, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine64fc_16sc, zolsIIRGetDlyLine64fc_16sc, IIRState64fc_16sc)
IIR_FILTER_SCALED(zolsIIR64fc_16sc_Sfs, zolsIIR64fc_16sc_ISfs, IIRState64fc_16sc)
