// Transforms of real doubles.
#include "fft/real.h"

// Defines the double-precision entry points, a forward and an inverse pair for each packing. The
// packing is fixed at compile time, so a spectrum must go back through the inverse of the same
// packing.
REAL(zolsFFTFwd_RToPerm_64f, zolsFFTFwd_RToPerm_64f_I, double, FFTPlan_R_64f, forward<Packing::perm>)
REAL(zolsFFTFwd_RToPack_64f, zolsFFTFwd_RToPack_64f_I, double, FFTPlan_R_64f, forward<Packing::pack>)
REAL(zolsFFTFwd_RToCCS_64f, zolsFFTFwd_RToCCS_64f_I, double, FFTPlan_R_64f, forward<Packing::ccs>)
REAL(zolsFFTInv_PermToR_64f, zolsFFTInv_PermToR_64f_I, double, FFTPlan_R_64f, inverse<Packing::perm>)
REAL(zolsFFTInv_PackToR_64f, zolsFFTInv_PackToR_64f_I, double, FFTPlan_R_64f, inverse<Packing::pack>)
REAL(zolsFFTInv_CCSToR_64f, zolsFFTInv_CCSToR_64f_I, double, FFTPlan_R_64f, inverse<Packing::ccs>)
