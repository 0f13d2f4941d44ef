// What the library's other families use of the fast Fourier transform.
#pragma once

#include "core/packed.h"
#include "zols/fft.h"

// Bytes of the buffer that a plan's transforms need. -8 for a null pointer, -13 for another kind of plan.
ZolResult q5_ownsFFTGetBufSize_C_32fc(const FFTPlan_C_32fc* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_C_64fc(const FFTPlan_C_64fc* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_C_32f(const FFTPlan_C_32f* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_C_64f(const FFTPlan_C_64f* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_R_32f(const FFTPlan_R_32f* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_R_64f(const FFTPlan_R_64f* pPlan, int* pSize);
