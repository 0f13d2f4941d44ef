// Transforms of complex doubles.
#include "fft/complex.h"

// Defines the exports for doubles, interleaved and then split; each line makes an out-of-place and
// an in-place function.
INTERLEAVED(zolsFFTFwd_CToC_64fc, zolsFFTFwd_CToC_64fc_I, Cplx64f, FFTPlan_C_64fc, false)
INTERLEAVED(zolsFFTInv_CToC_64fc, zolsFFTInv_CToC_64fc_I, Cplx64f, FFTPlan_C_64fc, true)
SPLIT(zolsFFTFwd_CToC_64f, zolsFFTFwd_CToC_64f_I, double, FFTPlan_C_64f, false)
SPLIT(zolsFFTInv_CToC_64f, zolsFFTInv_CToC_64f_I, double, FFTPlan_C_64f, true)
