// Transforms of complex floats.
#include "fft/complex.h"

// Defines the exports for floats: four lines, each with one direction, one data layout and two
// functions.
INTERLEAVED(zolsFFTFwd_CToC_32fc, zolsFFTFwd_CToC_32fc_I, Cplx32f, FFTPlan_C_32fc, false)
INTERLEAVED(zolsFFTInv_CToC_32fc, zolsFFTInv_CToC_32fc_I, Cplx32f, FFTPlan_C_32fc, true)
SPLIT(zolsFFTFwd_CToC_32f, zolsFFTFwd_CToC_32f_I, float, FFTPlan_C_32f, false)
SPLIT(zolsFFTInv_CToC_32f, zolsFFTInv_CToC_32f_I, float, FFTPlan_C_32f, true)
