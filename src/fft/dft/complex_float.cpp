// Transforms of interleaved floats.
#include "fft/dft/complex.h"

// One plan serves both directions; the flag tells the inverse apart.
INTERLEAVED(zolsDFTFwd_CToC_32fc, Cplx32f, DFTPlan_C_32fc, false, zolsFFTFwd_CToC_32fc)
INTERLEAVED(zolsDFTInv_CToC_32fc, Cplx32f, DFTPlan_C_32fc, true, zolsFFTInv_CToC_32fc)
