// Transforms of interleaved doubles.
#include "fft/dft/complex.h"

CALLS(zolsFFTFwd_CToC_64fc);
CALLS(zolsFFTInv_CToC_64fc);

INTERLEAVED(zolsDFTFwd_CToC_64fc, Cplx64f, DFTPlan_C_64fc, false, q5_zolsFFTFwd_CToC_64fc)
INTERLEAVED(zolsDFTInv_CToC_64fc, Cplx64f, DFTPlan_C_64fc, true, q5_zolsFFTInv_CToC_64fc)
