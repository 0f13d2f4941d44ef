// Transforms of real floats.
#include "fft/dft/real.h"

// The FFT plan's type is deduced from the last name, and plan->fft is cast to it, so that entry
// must belong to the plan type given before it.
REAL(zolsDFTFwd_RToPerm_32f, float, DFTPlan_R_32f, forward, Packing::perm, zolsFFTFwd_RToPerm_32f)
REAL(zolsDFTFwd_RToPack_32f, float, DFTPlan_R_32f, forward, Packing::pack, zolsFFTFwd_RToPack_32f)
REAL(zolsDFTFwd_RToCCS_32f, float, DFTPlan_R_32f, forward, Packing::ccs, zolsFFTFwd_RToCCS_32f)
REAL(zolsDFTInv_PermToR_32f, float, DFTPlan_R_32f, inverse, Packing::perm, zolsFFTInv_PermToR_32f)
REAL(zolsDFTInv_PackToR_32f, float, DFTPlan_R_32f, inverse, Packing::pack, zolsFFTInv_PackToR_32f)
REAL(zolsDFTInv_CCSToR_32f, float, DFTPlan_R_32f, inverse, Packing::ccs, zolsFFTInv_CCSToR_32f)
