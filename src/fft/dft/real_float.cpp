// Transforms of real floats.
#include "fft/dft/real_bodies.h"
#include "fft/dft/real.h"

CALLS(zolsFFTFwd_RToPerm_32f);
CALLS(zolsFFTFwd_RToPack_32f);
CALLS(zolsFFTFwd_RToCCS_32f);
CALLS(zolsFFTInv_PermToR_32f);
CALLS(zolsFFTInv_PackToR_32f);
CALLS(zolsFFTInv_CCSToR_32f);

template class dft::RealTransform<float>;

REAL(zolsDFTFwd_RToPerm_32f, float, DFTPlan_R_32f, forward, Packing::perm, q5_zolsFFTFwd_RToPerm_32f)
REAL(zolsDFTFwd_RToPack_32f, float, DFTPlan_R_32f, forward, Packing::pack, q5_zolsFFTFwd_RToPack_32f)
REAL(zolsDFTFwd_RToCCS_32f, float, DFTPlan_R_32f, forward, Packing::ccs, q5_zolsFFTFwd_RToCCS_32f)
REAL(zolsDFTInv_PermToR_32f, float, DFTPlan_R_32f, inverse, Packing::perm, q5_zolsFFTInv_PermToR_32f)
REAL(zolsDFTInv_PackToR_32f, float, DFTPlan_R_32f, inverse, Packing::pack, q5_zolsFFTInv_PackToR_32f)
REAL(zolsDFTInv_CCSToR_32f, float, DFTPlan_R_32f, inverse, Packing::ccs, q5_zolsFFTInv_CCSToR_32f)
