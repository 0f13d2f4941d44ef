// Transforms of real doubles.
#include "fft/dft/real_bodies.h"
#include "fft/dft/real.h"

CALLS(zolsFFTFwd_RToPerm_64f);
CALLS(zolsFFTFwd_RToPack_64f);
CALLS(zolsFFTFwd_RToCCS_64f);
CALLS(zolsFFTInv_PermToR_64f);
CALLS(zolsFFTInv_PackToR_64f);
CALLS(zolsFFTInv_CCSToR_64f);

template class dft::RealTransform<double>;

REAL(zolsDFTFwd_RToPerm_64f, double, DFTPlan_R_64f, forward, Packing::perm, q5_zolsFFTFwd_RToPerm_64f)
REAL(zolsDFTFwd_RToPack_64f, double, DFTPlan_R_64f, forward, Packing::pack, q5_zolsFFTFwd_RToPack_64f)
REAL(zolsDFTFwd_RToCCS_64f, double, DFTPlan_R_64f, forward, Packing::ccs, q5_zolsFFTFwd_RToCCS_64f)
REAL(zolsDFTInv_PermToR_64f, double, DFTPlan_R_64f, inverse, Packing::perm, q5_zolsFFTInv_PermToR_64f)
REAL(zolsDFTInv_PackToR_64f, double, DFTPlan_R_64f, inverse, Packing::pack, q5_zolsFFTInv_PackToR_64f)
REAL(zolsDFTInv_CCSToR_64f, double, DFTPlan_R_64f, inverse, Packing::ccs, q5_zolsFFTInv_CCSToR_64f)
