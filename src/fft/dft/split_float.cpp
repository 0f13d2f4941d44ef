// Transforms of floats in arrays of real and imaginary parts.
#include "fft/dft/complex.h"
#include "fft/dft/run_passes.h"

CALLS(zolsFFTFwd_CToC_32f);
CALLS(zolsFFTInv_CToC_32f);

SPLIT(zolsDFTFwd_CToC_32f, float, DFTPlan_C_32f, false, q5_zolsFFTFwd_CToC_32f)
SPLIT(zolsDFTInv_CToC_32f, float, DFTPlan_C_32f, true, q5_zolsFFTInv_CToC_32f)
