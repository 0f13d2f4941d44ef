// Long filters by FFT: blocks of a signal that overlap by the taps, one transform there and one back for each.
#pragma once

#include <algorithm>

#include "core/copy.h"
#include "core/entry.h"

CALLS(zolsFFTGetSize_R_32f);
CALLS(zolsFFTGetSize_R_64f);
CALLS(zolsFFTGetSize_C_32fc);
CALLS(zolsFFTGetSize_C_64fc);
CALLS(zolsFFTInit_R_32f);
CALLS(zolsFFTInit_R_64f);
CALLS(zolsFFTInit_C_32fc);
CALLS(zolsFFTInit_C_64fc);
CALLS(zolsFFTFwd_RToPerm_32f);
CALLS(zolsFFTFwd_RToPerm_64f);
CALLS(zolsFFTFwd_CToC_32fc);
CALLS(zolsFFTFwd_CToC_64fc);
CALLS(zolsFFTInv_PermToR_32f);
CALLS(zolsFFTInv_PermToR_64f);
CALLS(zolsFFTInv_CToC_32fc);
CALLS(zolsFFTInv_CToC_64fc);
CALLS(zolsMulPerm_32f_I);
CALLS(zolsMulPerm_64f_I);
CALLS(zolsMul_32fc_I);
CALLS(zolsMul_64fc_I);

// The transforms of each sample type: n samples to n numbers and back, and the product of two spectra.
template <class T> struct Fft;
#define FFT(T, PlanType, sizeQuery, setUp, toSpectrum, toSamples, product) \
    template <> struct Fft<T> {                                            \
        using Plan = PlanType;                                             \
        static constexpr auto getSize = sizeQuery;                         \
        static constexpr auto init = setUp;                                \
        static constexpr auto forward = toSpectrum;                        \
        static constexpr auto inverse = toSamples;                         \
        static constexpr auto multiply = product;                          \
    };
FFT(float, FFTPlan_R_32f, q5_zolsFFTGetSize_R_32f, q5_zolsFFTInit_R_32f, q5_zolsFFTFwd_RToPerm_32f,
    q5_zolsFFTInv_PermToR_32f, q5_zolsMulPerm_32f_I)
FFT(double, FFTPlan_R_64f, q5_zolsFFTGetSize_R_64f, q5_zolsFFTInit_R_64f, q5_zolsFFTFwd_RToPerm_64f,
    q5_zolsFFTInv_PermToR_64f, q5_zolsMulPerm_64f_I)
FFT(Cplx32f, FFTPlan_C_32fc, q5_zolsFFTGetSize_C_32fc, q5_zolsFFTInit_C_32fc, q5_zolsFFTFwd_CToC_32fc,
    q5_zolsFFTInv_CToC_32fc, q5_zolsMul_32fc_I)
FFT(Cplx64f, FFTPlan_C_64fc, q5_zolsFFTGetSize_C_64fc, q5_zolsFFTInit_C_64fc, q5_zolsFFTFwd_CToC_64fc,
    q5_zolsFFTInv_CToC_64fc, q5_zolsMul_64fc_I)
#undef FFT

// x[0] to x[length - 1], before them the samples that end at `past` (null: zeros), behind them zeros.
template <class T> struct Signal {
    const T* x;
    ptrdiff_t length;
    const T* past = nullptr;

    // The n samples from x[at] on, as they are in memory or put together in `room`.
    const T* read(ptrdiff_t at, ptrdiff_t n, T* room) const {
        if (at >= 0 && at + n <= length) return x + at;
        const ptrdiff_t early = std::clamp<ptrdiff_t>(-at, 0, n), end = std::clamp<ptrdiff_t>(length - at, early, n);
        if (early && past) copy(past + at, room, size_t(early));
        else zero(room, size_t(early));
        if (early < end) copy(x + at + early, room + early, size_t(end - early));
        zero(room + end, size_t(n - end));
        return room;
    }
};

// A plan of order log2 n that divides by n on the way back, and the transform of taps[0], taps[1] …, zeros, n numbers.
template <class T> struct FftFilter {
    const typename Fft<T>::Plan* plan;
    const T* spectrum;
    ptrdiff_t n, taps;

    // Taps and zeros as `run` wants them transformed: turned back in the circle, so that each block of results begins
    // with what is wanted.
    static void turnBack(T* circle, ptrdiff_t taps, ptrdiff_t n) {
        std::rotate(circle, circle + taps - 1, circle + n);
    }

    // All n results of n samples that follow each other in a circle. They may lie in the block themselves, and so may
    // the results.
    ZolResult circle(const T* samples, T* block, T* results, uint8_t* work) const {
        if (ZolResult bad = Fft<T>::forward(samples, block, plan, work)) return bad;
        if (ZolResult bad = Fft<T>::multiply(spectrum, block, int(n))) return bad;
        return Fft<T>::inverse(block, results, plan, work);
    }

    // y[i] = sum of taps[j] x[from + i - j], n - taps + 1 outputs a block. `block` has room for n samples, `work` is
    // the plan's buffer. y doesn't overlap the signal, unless one block gives all outputs.
    ZolResult run(Signal<T> signal, ptrdiff_t from, T* y, ptrdiff_t count, T* block, uint8_t* work) const {
        const ptrdiff_t overlap = taps - 1, step = n - overlap;
        for (ptrdiff_t i = 0; i < count; i += step) {
            const bool whole = i + n <= count;  // what is too much gives way to the next block
            T* const results = whole ? y + i : block;
            if (ZolResult bad = circle(signal.read(from + i - overlap, n, block), block, results, work)) return bad;
            if (!whole) copy(block, y + i, size_t(std::min(step, count - i)));
        }
        return zolOk;
    }
};
