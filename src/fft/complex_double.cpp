// Transforms of complex doubles.
#include "fft/complex.h"

INTERLEAVED(zolsFFTFwd_CToC_64fc, Cplx64f, C_64fc, false)
INTERLEAVED(zolsFFTInv_CToC_64fc, Cplx64f, C_64fc, true)
SPLIT(zolsFFTFwd_CToC_64f, double, C_64f, false)
SPLIT(zolsFFTInv_CToC_64f, double, C_64f, true)
