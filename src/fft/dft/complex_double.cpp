// Transforms of interleaved doubles.
#include "fft/dft/complex.h"

// Both directions read the same plan type; the flag marks the inverse.
INTERLEAVED(zolsDFTFwd_CToC_64fc, Cplx64f, DFTPlan_C_64fc, false, zolsFFTFwd_CToC_64fc)
INTERLEAVED(zolsDFTInv_CToC_64fc, Cplx64f, DFTPlan_C_64fc, true, zolsFFTInv_CToC_64fc)
