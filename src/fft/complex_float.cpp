// Transforms of complex floats.
#include "fft/complex.h"

INTERLEAVED(zolsFFTFwd_CToC_32fc, Cplx32f, C_32fc, false)
INTERLEAVED(zolsFFTInv_CToC_32fc, Cplx32f, C_32fc, true)
SPLIT(zolsFFTFwd_CToC_32f, float, C_32f, false)
SPLIT(zolsFFTInv_CToC_32f, float, C_32f, true)
