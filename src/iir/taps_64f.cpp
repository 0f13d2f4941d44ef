// Filters with taps in double precision.
#include "iir/filter.h"

// Generates the public functions of four filter states that differ in their samples: double,
// float, 32-bit and 16-bit integers. Each state type gets the same set: a size and an initialiser
// for either form, delay-line access, and a filter with its twin in place. A caller asks for the
// size, initialises in the same form, then filters. Floating-point samples use the plain filter
// macro and integer samples the scaled one, so only the latter are exported under names ending in
// Sfs and ISfs.
IIR_SIZE(zolsIIRGetStateSize_64f, IIRState_64f, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize_BiQuad_64f, IIRState_64f, IirForm::sections)
IIR_INIT(zolsIIRInit_64f, IIRState_64f, IirForm::anyOrder)
IIR_INIT(zolsIIRInit_BiQuad_64f, IIRState_64f, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine_64f, zolsIIRGetDlyLine_64f, IIRState_64f)
IIR_FILTER(zolsIIR_64f, zolsIIR_64f_I, IIRState_64f)

IIR_SIZE(zolsIIRGetStateSize64f_32f, IIRState64f_32f, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize64f_BiQuad_32f, IIRState64f_32f, IirForm::sections)
IIR_INIT(zolsIIRInit64f_32f, IIRState64f_32f, IirForm::anyOrder)
IIR_INIT(zolsIIRInit64f_BiQuad_32f, IIRState64f_32f, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine64f_32f, zolsIIRGetDlyLine64f_32f, IIRState64f_32f)
IIR_FILTER(zolsIIR64f_32f, zolsIIR64f_32f_I, IIRState64f_32f)

IIR_SIZE(zolsIIRGetStateSize64f_32s, IIRState64f_32s, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize64f_BiQuad_32s, IIRState64f_32s, IirForm::sections)
IIR_INIT(zolsIIRInit64f_32s, IIRState64f_32s, IirForm::anyOrder)
IIR_INIT(zolsIIRInit64f_BiQuad_32s, IIRState64f_32s, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine64f_32s, zolsIIRGetDlyLine64f_32s, IIRState64f_32s)
IIR_FILTER_SCALED(zolsIIR64f_32s_Sfs, zolsIIR64f_32s_ISfs, IIRState64f_32s)

IIR_SIZE(zolsIIRGetStateSize64f_16s, IIRState64f_16s, IirForm::anyOrder)
IIR_SIZE(zolsIIRGetStateSize64f_BiQuad_16s, IIRState64f_16s, IirForm::sections)
IIR_INIT(zolsIIRInit64f_16s, IIRState64f_16s, IirForm::anyOrder)
IIR_INIT(zolsIIRInit64f_BiQuad_16s, IIRState64f_16s, IirForm::sections)
IIR_DELAYS(zolsIIRSetDlyLine64f_16s, zolsIIRGetDlyLine64f_16s, IIRState64f_16s)
IIR_FILTER_SCALED(zolsIIR64f_16s_Sfs, zolsIIR64f_16s_ISfs, IIRState64f_16s)
