// Transforms of real floats.
#include "fft/real.h"

// Gives floats the same six combinations of direction and packing through the shared forward and
// inverse templates. Element type and plan type belong together: each line here pairs float with
// FFTPlan_R_32f.
REAL(zolsFFTFwd_RToPerm_32f, zolsFFTFwd_RToPerm_32f_I, float, FFTPlan_R_32f, forward<Packing::perm>)
REAL(zolsFFTFwd_RToPack_32f, zolsFFTFwd_RToPack_32f_I, float, FFTPlan_R_32f, forward<Packing::pack>)
REAL(zolsFFTFwd_RToCCS_32f, zolsFFTFwd_RToCCS_32f_I, float, FFTPlan_R_32f, forward<Packing::ccs>)
REAL(zolsFFTInv_PermToR_32f, zolsFFTInv_PermToR_32f_I, float, FFTPlan_R_32f, inverse<Packing::perm>)
REAL(zolsFFTInv_PackToR_32f, zolsFFTInv_PackToR_32f_I, float, FFTPlan_R_32f, inverse<Packing::pack>)
REAL(zolsFFTInv_CCSToR_32f, zolsFFTInv_CCSToR_32f_I, float, FFTPlan_R_32f, inverse<Packing::ccs>)
