// Transforms of interleaved floats.
#include "fft/dft/complex.h"

CALLS(zolsFFTFwd_CToC_32fc);
CALLS(zolsFFTInv_CToC_32fc);

INTERLEAVED(zolsDFTFwd_CToC_32fc, Cplx32f, DFTPlan_C_32fc, false, q5_zolsFFTFwd_CToC_32fc)
INTERLEAVED(zolsDFTInv_CToC_32fc, Cplx32f, DFTPlan_C_32fc, true, q5_zolsFFTInv_CToC_32fc)
