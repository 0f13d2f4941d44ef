// Transforms of floats in arrays of real and imaginary parts.
#include "fft/dft/any_pass.h"
#include "fft/dft/complex.h"

SPLIT(zolsDFTFwd_CToC_32f, float, DFTPlan_C_32f, false, zolsFFTFwd_CToC_32f)
SPLIT(zolsDFTInv_CToC_32f, float, DFTPlan_C_32f, true, zolsFFTInv_CToC_32f)
