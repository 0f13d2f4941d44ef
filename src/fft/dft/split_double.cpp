// Transforms of doubles in arrays of real and imaginary parts.
#include "fft/dft/any_pass.h"
#include "fft/dft/complex.h"

SPLIT(zolsDFTFwd_CToC_64f, double, DFTPlan_C_64f, false, zolsFFTFwd_CToC_64f)
SPLIT(zolsDFTInv_CToC_64f, double, DFTPlan_C_64f, true, zolsFFTInv_CToC_64f)
