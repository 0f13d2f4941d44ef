// Transforms of real data: of signals in the lanes or, beyond the first-level cache, a complex transform of half the
// points, and the bins put right. Up to eight floats there are formulas of their own, whose order of operations is
// fixed to the last bit.
#pragma once

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/packed.h"
#include "fft/entry.h"
#include "fft/transform.h"

// x and the spectrum in perm form; each first sum or difference goes through s.
template <int n, class T, class Scale> void smallForward(const T* x, T* y, Scale s) {
    if constexpr (n == 1) {
        y[0] = s(x[0]);
    } else if constexpr (n == 2) {
        y[0] = s(x[0] + x[1]), y[1] = s(x[0] - x[1]);
    } else if constexpr (n == 4) {
        T a = s(x[0] + x[2]), b = s(x[3] + x[1]);
        y[0] = a + b, y[1] = a - b, y[2] = s(x[0] - x[2]), y[3] = s(x[3] - x[1]);
    } else {
        T s0 = s(x[0] + x[4]), s1 = s(x[1] + x[5]), s2 = s(x[2] + x[6]), s3 = s(x[3] + x[7]);
        T d0 = s(x[0] - x[4]), d1 = s(x[1] - x[5]), d2 = s(x[2] - x[6]), d3 = s(x[3] - x[7]);
        T a = s0 + s2, b = s1 + s3, p = (d1 - d3) * sqrtHalf<T>, q = (d1 + d3) * -sqrtHalf<T>;
        y[0] = a + b, y[1] = a - b, y[2] = d0 + p, y[3] = q - d2;
        y[4] = s0 - s2, y[5] = s3 - s1, y[6] = d0 - p, y[7] = d2 + q;
    }
}

template <int n, class T, class Scale> void smallInverse(const T* y, T* x, Scale s) {
    if constexpr (n <= 2) {
        smallForward<n>(y, x, s);
    } else if constexpr (n == 4) {
        T sum = s(y[0] + y[1]), difference = s(y[0] - y[1]), re = s(y[2] + y[2]), im = s(y[3] + y[3]);
        x[0] = sum + re, x[2] = sum - re, x[1] = difference - im, x[3] = difference + im;
    } else {
        constexpr T sqrt2 = std::numbers::sqrt2_v<T>;
        T sum = s(y[0] + y[1]), difference = s(y[0] - y[1]), re = s(y[4] + y[4]), im = s(y[5] + y[5]);
        T e0 = sum + re, e2 = sum - re, e1 = difference - im, e3 = difference + im;
        T reSum = s(y[2] + y[6]), reLess = s(y[2] - y[6]), imSum = s(y[3] + y[7]), imLess = s(y[3] - y[7]);
        T g0 = reSum + reSum, g2 = imLess + imLess, g1 = (reLess - imSum) * sqrt2, g3 = (reLess + imSum) * -sqrt2;
        x[0] = e0 + g0, x[4] = e0 - g0, x[2] = e2 - g2, x[6] = e2 + g2;
        x[1] = e1 + g1, x[5] = e1 - g1, x[3] = e3 + g3, x[7] = e3 - g3;
    }
}

template <int n, bool inverse, class T> void smallReal(T first, T second, const T* src, T* dst, T scale) {
    T in[n], out[n];
    unrolled<n>([&](auto i) { in[i] = i == 0 ? first : i == 1 ? second : anywhere(src)[i]; });
    auto run = [&](auto s) {
        if constexpr (inverse) smallInverse<n>(in, out, s);
        else smallForward<n>(in, out, s);
    };
    if (scale) run([=](T v) { return v * scale; });
    else run([](T v) { return v; });
    unrolled<n>([&](auto i) { anywhere(dst)[i] = out[i]; });
}

// Up to this order, between samples and perm form; src may be dst. The first two numbers are given apart.
template <class T> constexpr int smallOrderOfReals = sizeof(T) == 4 ? 3 : 1;
template <bool inverse, class T> void smallReal(int order, T first, T second, const T* src, T* dst, T scale) {
    switch (order) {
        case 0: return smallReal<1, inverse>(first, second, src, dst, scale);
        case 1: return smallReal<2, inverse>(first, second, src, dst, scale);
        case 2: return smallReal<4, inverse>(first, second, src, dst, scale);
        default: return smallReal<8, inverse>(first, second, src, dst, scale);
    }
}

// Calls body(n) with the compile-time number 2^bits of registers, up to 64. A call would cost the smallest a third.
template <class Body> [[gnu::always_inline]] inline void fewRegisters(int bits, Body body) {
    switch (bits) {
        case 1: return body(std::integral_constant<int, 2>());
        case 2: return body(std::integral_constant<int, 4>());
        case 3: return body(std::integral_constant<int, 8>());
        case 4: return body(std::integral_constant<int, 16>());
        case 5: return body(std::integral_constant<int, 32>());
        default: return body(std::integral_constant<int, 64>());
    }
}

template <bool scaled, class T> void signalsToBins(const FftPlan<T>& plan, const T* src, T* dst, uint8_t* buffer) {
    int bits = registerBits<T, true>(plan.order);
    Interleaved<const T> from{src};
    Interleaved<T> to{dst};
    if (bits <= 6) {
        return fewRegisters(bits, [&](auto n) { fewSignals<n>(from, ToBins<T, n, scaled>{to, plan.scale[0]}); });
    }
    matrixOfSignals(bits, [&](auto rows, auto columns) {
        Registers<T> work{workArea<T>(buffer).at};
        columnsOfSignals<rows, columns>(from, work);
        joinSignals<rows, columns>(work, plan.signals, ToBins<T, rows * columns, scaled>{to, plan.scale[0]});
    });
}

// From bins in perm form, but for the first and the last one.
template <class T> void binsToSignals(const FftPlan<T>& plan, const T* bins, T first, T last, T* dst, uint8_t* buffer) {
    int bits = registerBits<T, true>(plan.order);
    T scale = plan.scale[1] ? plan.scale[1] : 1;
    Interleaved<const T> from{bins};
    Interleaved<T> to{dst};
    if (bits <= 6) {
        return fewRegisters(bits, [&](auto n) { fewSignalsBack(FromBins<T, n>{from, first, last, scale}, to); });
    }
    matrixOfSignals(bits, [&](auto rows, auto columns) {
        Registers<T> work{workArea<T>(buffer).at};
        splitSignals<rows, columns>(FromBins<T, rows * columns>{from, first, last, scale}, plan.signals, work);
        columnsOfBins<rows, columns>(work, to);
    });
}

template <Packing form, class T>
static ZolResult forward(const T* src, T* dst, const FftPlan<T>* plan, uint8_t* buffer) {
    if (ZolResult bad = checkTransform<FftData::real>(plan, buffer, src, dst)) return bad;
    size_t n = size_t(1) << plan->order;
    auto to = anywhere(dst);
    if (plan->order <= smallOrderOfReals<T>) {
        auto from = anywhere(src);
        smallReal<false>(plan->order, from[0], n > 1 ? from[1] : 0, src, dst, plan->scale[0]);
    } else if (ofSignals<T, true>(plan->order)) {
        if (plan->scale[0]) signalsToBins<true>(*plan, src, dst, buffer);
        else signalsToBins<false>(*plan, src, dst, buffer);
    } else {
        transformByPasses(*plan, plan->order - 1, Interleaved<const T>{src}, Interleaved<T>{dst},
                          workArea<T>(buffer), plan->scale[0]);
        T re = to[0], im = to[1];
        to[0] = re + im, to[1] = re - im;
        binsOfReals(dst, n / 2, plan->bins);
    }
    if constexpr (form == Packing::pack) {
        if (n > 2) {
            T half = to[1];
            move(dst + 2, dst + 1, n - 2);
            to[n - 1] = half;
        }
    } else if constexpr (form == Packing::ccs) {
        if (n > 1) to[n] = to[1], to[n + 1] = 0;
        to[1] = 0;
    }
    return zolOk;
}

template <Packing form, class T>
static ZolResult inverse(const T* src, T* dst, const FftPlan<T>* plan, uint8_t* buffer) {
    if (ZolResult bad = checkTransform<FftData::real>(plan, buffer, src, dst)) return bad;
    size_t n = size_t(1) << plan->order;
    PackedSpectrum at = packedSpectrum(form, n);
    T first = *anywhere(src), half = n > 1 ? anywhere(src)[at.half] : 0;
    auto to = anywhere(dst);
    const T* bins = src + at.firstPair - 2;  // read where they lie
    if (plan->order <= smallOrderOfReals<T>) {
        smallReal<true>(plan->order, first, half, bins, dst, plan->scale[1]);
    } else if (ofSignals<T, true>(plan->order)) {
        binsToSignals(*plan, bins, first, half, dst, buffer);
    } else {
        if (form == Packing::pack && src == dst) {  // which would shift them while they are written
            move(bins + 2, dst + 2, n - 2);
            bins = dst;
        }
        binsOfPairs(bins, dst, n / 2, plan->bins);
        to[0] = first + half, to[1] = first - half;
        transformByPasses(*plan, plan->order - 1, Interleaved<const T, true>{dst}, Interleaved<T, true>{dst},
                          workArea<T>(buffer), plan->scale[1]);
    }
    return zolOk;
}

#define REAL(name, T, kind, direction)                                                                         \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, T* pDst, const FFTPlan_##kind* pPlan, uint8_t* pBuffer) { \
        return direction(pSrc, pDst, pPlan, pBuffer);                                                          \
    }                                                                                                          \
    ENTRY_WITH_CALLS(ZolResult, name##_I)(T* pSrcDst, const FFTPlan_##kind* pPlan, uint8_t* pBuffer) {         \
        return direction(pSrcDst, pSrcDst, pPlan, pBuffer);                                                    \
    }
