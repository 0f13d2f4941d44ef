// What the library's other families use of the fast Fourier transform.
//
// How a transform runs, and where to read it:
//     plan.h, plan.cpp     Init chooses a method by the order and fills its tables
//     complex.h, real.h    the exports: checks, then that method (transform.h); half precision via floats (half.cpp)
//     at_once.h            few points: all at once in registers, without tables
//     signals.h            more: each lane holds a real signal, and their spectra are joined at the end
//                          (signal_bins.h); complex floats take a step before (halves.h)
//     passes.h             more: transforms of 8 points, then passes that join 4 to 16 of them into one each
//     sweeps.h             beyond the second-level cache: such passes down the columns of a matrix, then along its rows
//     half_spectrum.h      real data in passes or sweeps: two samples make a point, and the bins are recombined
//     butterfly.h          what they all consist of: transforms of 2 to 16 points in registers (points.h), and of real
//                          signals (real_butterfly.h)
// Where everything is done at once, constants and the order of operations stay as they are: results of short lengths
// are fixed to the last bit, and tests hold them so.
#pragma once

#include "core/entry.h"

// Its functions by the type of the samples: from 2^order samples to as many numbers and back, and the product of two
// spectra. Those of real samples are in perm form.
template <class T> struct Fft;
#define FFT(T, PlanType, sizeQuery, setUp, toSpectrum, toSamples, product) \
    template <> struct Fft<T> {                                            \
        using Plan = PlanType;                                             \
        static constexpr auto getSize = sizeQuery;                         \
        static constexpr auto init = setUp;                                \
        static constexpr auto forward = toSpectrum, inverse = toSamples;   \
        static constexpr auto multiply = product;                          \
    };
FFT(float, FFTPlan_R_32f, zolsFFTGetSize_R_32f, zolsFFTInit_R_32f, zolsFFTFwd_RToPerm_32f, zolsFFTInv_PermToR_32f,
    zolsMulPerm_32f_I)
FFT(double, FFTPlan_R_64f, zolsFFTGetSize_R_64f, zolsFFTInit_R_64f, zolsFFTFwd_RToPerm_64f, zolsFFTInv_PermToR_64f,
    zolsMulPerm_64f_I)
FFT(Cplx32f, FFTPlan_C_32fc, zolsFFTGetSize_C_32fc, zolsFFTInit_C_32fc, zolsFFTFwd_CToC_32fc, zolsFFTInv_CToC_32fc,
    zolsMul_32fc_I)
FFT(Cplx64f, FFTPlan_C_64fc, zolsFFTGetSize_C_64fc, zolsFFTInit_C_64fc, zolsFFTFwd_CToC_64fc, zolsFFTInv_CToC_64fc,
    zolsMul_64fc_I)
#undef FFT

// Bytes of the buffer that a plan's transforms need. -8 for a null pointer, -13 for another kind of plan.
ZolResult q5_ownsFFTGetBufSize_C_32fc(const FFTPlan_C_32fc* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_C_64fc(const FFTPlan_C_64fc* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_C_32f(const FFTPlan_C_32f* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_C_64f(const FFTPlan_C_64f* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_R_32f(const FFTPlan_R_32f* pPlan, int* pSize);
ZolResult q5_ownsFFTGetBufSize_R_64f(const FFTPlan_R_64f* pPlan, int* pSize);
