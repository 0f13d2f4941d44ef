// Transforms of doubles in arrays of real and imaginary parts.
#include "fft/dft/complex.h"
#include "fft/dft/run_passes.h"

CALLS(zolsFFTFwd_CToC_64f);
CALLS(zolsFFTInv_CToC_64f);

SPLIT(zolsDFTFwd_CToC_64f, double, DFTPlan_C_64f, false, q5_zolsFFTFwd_CToC_64f)
SPLIT(zolsDFTInv_CToC_64f, double, DFTPlan_C_64f, true, q5_zolsFFTInv_CToC_64f)
