// Transforms of real doubles.
#include "fft/dft/real.h"

// The last name is the FFT entry that takes over for powers of two. It must have the same
// direction and packing as the line's other arguments; nothing in the macro checks this.
REAL(zolsDFTFwd_RToPerm_64f, double, DFTPlan_R_64f, forward, Packing::perm, zolsFFTFwd_RToPerm_64f)
REAL(zolsDFTFwd_RToPack_64f, double, DFTPlan_R_64f, forward, Packing::pack, zolsFFTFwd_RToPack_64f)
REAL(zolsDFTFwd_RToCCS_64f, double, DFTPlan_R_64f, forward, Packing::ccs, zolsFFTFwd_RToCCS_64f)
REAL(zolsDFTInv_PermToR_64f, double, DFTPlan_R_64f, inverse, Packing::perm, zolsFFTInv_PermToR_64f)
REAL(zolsDFTInv_PackToR_64f, double, DFTPlan_R_64f, inverse, Packing::pack, zolsFFTInv_PackToR_64f)
REAL(zolsDFTInv_CCSToR_64f, double, DFTPlan_R_64f, inverse, Packing::ccs, zolsFFTInv_CCSToR_64f)
