// Transforms of real floats.
#include "fft/real.h"

REAL(zolsFFTFwd_RToPerm_32f, float, R_32f, forward<Packing::perm>)
REAL(zolsFFTFwd_RToPack_32f, float, R_32f, forward<Packing::pack>)
REAL(zolsFFTFwd_RToCCS_32f, float, R_32f, forward<Packing::ccs>)
REAL(zolsFFTInv_PermToR_32f, float, R_32f, inverse<Packing::perm>)
REAL(zolsFFTInv_PackToR_32f, float, R_32f, inverse<Packing::pack>)
REAL(zolsFFTInv_CCSToR_32f, float, R_32f, inverse<Packing::ccs>)
