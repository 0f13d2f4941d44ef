// Transforms of real data: a complex transform of half the points, and the bins put right. Up to eight
// points there are formulas of their own, whose order of operations is fixed to the last bit.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/packed.h"
#include "fft/entry.h"
#include "fft/transform.h"

namespace {

// x and the spectrum in perm form; each first sum or difference goes through s.
template <int n, class T, class Scale> void smallForward(const T* x, T* y, Scale s) {
    if constexpr (n == 1) {
        y[0] = s(x[0]);
    } else if constexpr (n == 2) {
        y[0] = s(x[0] + x[1]), y[1] = s(x[0] - x[1]);
    } else if constexpr (n == 4) {
        // Slots 0 and 1 take the real bins 0 and 2, slots 2 and 3 the parts of bin 1. Samples 1,
        // 2, 3, 4 give a = 4 and b = 6, hence 10, -2, -2, 2.
        T a = s(x[0] + x[2]), b = s(x[3] + x[1]);
        y[0] = a + b, y[1] = a - b, y[2] = s(x[0] - x[2]), y[3] = s(x[3] - x[1]);
    } else {
        // Sums of samples four apart carry bins 0, 2 and 4, their differences bins 1 and 3, so
        // only the differences meet sqrtHalf.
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
        // Bin 1 counts twice, for itself and for its conjugate, bin 3, which is not stored.
        // Unscaled, the result is n times the samples: 10, -2, -2, 2 gives sum 8, difference 12,
        // re -4, im 4 and so 4, 8, 12, 16.
        T sum = s(y[0] + y[1]), difference = s(y[0] - y[1]), re = s(y[2] + y[2]), im = s(y[3] + y[3]);
        x[0] = sum + re, x[2] = sum - re, x[1] = difference - im, x[3] = difference + im;
    } else {
        constexpr T sqrt2 = std::numbers::sqrt2_v<T>;
        T sum = s(y[0] + y[1]), difference = s(y[0] - y[1]), re = s(y[4] + y[4]), im = s(y[5] + y[5]);
        T e0 = sum + re, e2 = sum - re, e1 = difference - im, e3 = difference + im;
        // Bins 1 and 3 change sign over four samples, so each g is added to one and taken from the
        // other of two outputs four apart. The doubling for conjugates is already in g, with sqrt2
        // as twice sqrtHalf.
        T reSum = s(y[2] + y[6]), reLess = s(y[2] - y[6]), imSum = s(y[3] + y[7]), imLess = s(y[3] - y[7]);
        T g0 = reSum + reSum, g2 = imLess + imLess, g1 = (reLess - imSum) * sqrt2, g3 = (reLess + imSum) * -sqrt2;
        x[0] = e0 + g0, x[4] = e0 - g0, x[2] = e2 - g2, x[6] = e2 + g2;
        x[1] = e1 + g1, x[5] = e1 - g1, x[3] = e3 + g3, x[7] = e3 - g3;
    }
}

template <int n, bool inverse, class T> void smallReal(const T* src, T* dst, T scale) {
    T in[n], out[n];
    // The copy lets src be dst: all input is read before any output is stored.
    std::memcpy(in, src, sizeof in);
    auto run = [&](auto s) {
        if constexpr (inverse) smallInverse<n>(in, out, s);
        else smallForward<n>(in, out, s);
    };
    // A scale of zero means no scaling, not a result of zeros.
    if (scale) run([=](T v) { return v * scale; });
    else run([](T v) { return v; });
    std::memcpy(dst, out, sizeof out);
}

// Up to order 3, between samples and perm form; src may be dst.
template <bool inverse, class T> void smallReal(int order, const T* src, T* dst, T scale) {
    switch (order) {
        case 0: return smallReal<1, inverse>(src, dst, scale);
        case 1: return smallReal<2, inverse>(src, dst, scale);
        case 2: return smallReal<4, inverse>(src, dst, scale);
        default: return smallReal<8, inverse>(src, dst, scale);
    }
}

// --- Forward transforms of few samples without tables; src may be dst.

// Doubles: the samples of even and those of odd numbers are two signals, one in each lane. Of their bins a and
// b, a ± b exp(-2πi k/n) are bins of the whole.
template <int n> struct BinTurns {
    alignas(16) double cosine[n / 2][2] = {}, sine[n / 2][2] = {};
    constexpr BinTurns() {
        // The table runs to n/2 - 1, not n/4, since realButterfly may give the upper bin of a
        // conjugate pair, such as bin 3 of 4 numbers.
        for (int k = 0; k < n / 2; ++k) {
            // The sine is taken as a cosine a quarter turn back: (4k - n)/4n = k/n - 1/4. Its
            // opposite signs in the two lanes are what the product with swapped parts needs.
            double c(cosineOf(k, n)), s(cosineOf(4 * k - n, 4 * n));
            cosine[k][0] = cosine[k][1] = c, sine[k][0] = s, sine[k][1] = -s;
        }
    }
};
template <int n> constexpr BinTurns<n> binTurns;

template <int n, bool scaled> FLATTEN void fewReals(const double* src, double* dst, double scale) {
    using V = Vec<double>;
    const V conjugate = _mm_setr_pd(0, -0.);
    auto put = [&](int slot, V z) { (scaled ? z * scale : z).store(dst + slot); };
    // realButterfly loads all its numbers into locals before it gives the first bin, so put may
    // write over src.
    realButterfly<n / 2, Points<double>>([&](int j) { return kept(V::load(src + 2 * j)); }, [&](V first, V half) {
        // With E and O as bin 0 of the two signals, this stores E + O and E - O, the bins 0 and
        // n/2. For bin n/4 the turn is -i, so a sign flip is enough.
        put(0, lowHalves(first, first) + (highHalves(first, first) ^ conjugate));
        put(n / 2, half ^ conjugate);
    }, [&](int k, Points<double> bin) {
        V a = lowHalves(bin.re, bin.im), b = highHalves(bin.re, bin.im);
        b = b * V::load(binTurns<n>.cosine[k]) + swapPairs(b) * V::load(binTurns<n>.sine[k]);
        // a - b is bin k + n/2, the conjugate of bin n/2 - k. For n = 16 and k = 3, bin 3 goes to
        // slots 6 and 7, and bin 11, conjugated, to slots 10 and 11 as bin 5.
        put(2 * k, a + b), put(n - 2 * k, (a - b) ^ conjugate);
    });
}

template <int n, bool scaled> FLATTEN void fewReals(const float* src, float* dst, float scale) {
    auto to = anywhere(dst);
    auto put = [&](int slot, float re, float im) { to[slot] = scaled ? re * scale : re, to[slot + 1] = scaled ? im * scale : im; };
    // A bin k above n/2 is stored as its conjugate, bin n - k, because perm form has slots for the
    // lower bins only.
    realButterfly<n, Point<float>>([&](int j) { return anywhere(src)[j]; }, [&](float first, float half) { put(0, first, half); },
                                   [&](int k, Point<float> z) { k < n / 2 ? put(2 * k, z.re, z.im) : put(2 * (n - k), z.re, -z.im); });
}

template <int n, class T> void fewReals(const T* src, T* dst, T scale) {
    if (scale) fewReals<n, true>(src, dst, scale);
    else fewReals<n, false>(src, dst, scale);
}

// Whether there was such a transform.
template <class T> bool fewReals(int order, const T* src, T* dst, T scale) {
    // Floats are served up to 16 samples, doubles up to 128. On false nothing has been written and
    // the caller must go another way.
    if constexpr (sizeof(T) == 4) {
        if (order <= 3) return smallReal<false>(order, src, dst, scale), true;
        if (order == 4) return fewReals<16>(src, dst, scale), true;
    } else {
        switch (order) {
            case 0: return smallReal<1, false>(src, dst, scale), true;
            case 1: return smallReal<2, false>(src, dst, scale), true;
            case 2: return fewReals<4>(src, dst, scale), true;
            case 3: return fewReals<8>(src, dst, scale), true;
            case 4: return fewReals<16>(src, dst, scale), true;
            case 5: return fewReals<32>(src, dst, scale), true;
            case 6: return fewReals<64>(src, dst, scale), true;
            case 7: return fewReals<128>(src, dst, scale), true;
        }
    }
    return false;
}

bool signalsOfReals(const FftPlan<double>& plan, const double* src, double* dst, uint8_t* buffer) {
    if (!ofSignals<double>(plan.order - 1)) return false;
    Interleaved<double> work{workArea<double>(buffer).at};
    matrixOfSignals(plan.order - 1, [&](auto rows, auto columns) {
        const double *factors = plan.bins.fine.at, scale = plan.scale[0];
        // The columns go from src into the buffer before joinSignals puts a bin into dst, so src
        // may be dst.
        columnsOfSignals<rows, columns>(Interleaved<const double>{src}, work);
        if (scale) joinSignals<rows, columns>(work, plan.turns, BinsOfReals<rows * columns, true>{dst, scale, factors});
        else joinSignals<rows, columns>(work, plan.turns, BinsOfReals<rows * columns, false>{dst, scale, factors});
    });
    return true;
}
bool signalsOfReals(const FftPlan<float>&, const float*, float*, uint8_t*) { return false; }

template <Packing form, class T>
ZolResult forward(const T* src, T* dst, const FftPlan<T>* plan, uint8_t* buffer) {
    if (ZolResult bad = checkTransform<FftData::real>(plan, buffer, src, dst)) return bad;
    size_t n = size_t(1) << plan->order;
    auto to = anywhere(dst);
    // The order of these tries matters: fewReals takes order 0, for which plan->order - 1 in the
    // other two would be negative.
    if (!fewReals(plan->order, src, dst, plan->scale[0]) && !signalsOfReals(*plan, src, dst, buffer)) {
        transform(*plan, plan->order - 1, Interleaved<const T>{src}, Interleaved<T>{dst}, workArea<T>(buffer), plan->scale[0]);
        // Point 0 holds the sum of the even samples in re and that of the odd ones in im. Sums of
        // 4 and 6 become bin 0 = 10 and bin n/2 = -2. binsOfReals starts at point 1 and leaves
        // both alone.
        T re = to[0], im = to[1];
        to[0] = re + im, to[1] = re - im;
        binsOfReals(dst, n / 2, plan->bins);
    }
    if constexpr (form == Packing::pack) {
        if (n > 2) {
            // half is saved before the move overwrites slot 1 and stored after it, since the move
            // still reads slot n - 1. For n = 4, 10, -2, -2, 2 becomes 10, -2, 2, -2.
            T half = to[1];
            move(dst + 2, dst + 1, n - 2);
            to[n - 1] = half;
        }
    } else if constexpr (form == Packing::ccs) {
        // dst needs room for n + 2 values here, or two if n = 1. Slot 1 may be cleared only after
        // its value has gone to slot n.
        if (n > 1) to[n] = to[1], to[n + 1] = 0;
        to[1] = 0;
    }
    return zolOk;
}

template <Packing form, class T>
ZolResult inverse(const T* src, T* dst, const FftPlan<T>* plan, uint8_t* buffer) {
    if (ZolResult bad = checkTransform<FftData::real>(plan, buffer, src, dst)) return bad;
    size_t n = size_t(1) << plan->order;
    PackedSpectrum at = packedSpectrum(form, n);
    T first = *anywhere(src), half = n > 1 ? anywhere(src)[at.half] : 0;
    auto to = anywhere(dst);
    // Bins are read where they lie, unless pack form in place would shift them while they are written.
    const T* bins = src + at.firstPair - 2;
    // Pack pairs lie one slot lower than they are written. In place, with doubles, the first step
    // would read slots 1 to 4 and write 2 to 5, and the next would find slot 5 changed. Up to
    // order 3 the pairs move because smallReal wants the whole perm form in dst. Testing n keeps n
    // - 2 from wrapping round at n = 1.
    if (n > 2 && (plan->order <= 3 || (form == Packing::pack && src == dst))) {
        move(bins + 2, dst + 2, n - 2);
        bins = dst;
    }
    if (plan->order <= 3) {
        to[0] = first;
        if (n > 1) to[1] = half;
        smallReal<true>(plan->order, dst, dst, plan->scale[1]);
    } else {
        binsOfPairs(bins, dst, n / 2, plan->bins);
        // This is twice the point 0 that forward took apart, in step with binsOfPairs, which
        // leaves out the factor 1/2 found in binsOfReals.
        to[0] = first + half, to[1] = first - half;
        transform(*plan, plan->order - 1, Interleaved<const T, true>{dst}, Interleaved<T, true>{dst}, workArea<T>(buffer), plan->scale[1]);
    }
    return zolOk;
}

}  // namespace

// Each use makes two entries, the second with one pointer as both src and dst. T is deduced, so
// direction has no comma that would split the macro argument.
#define REAL(name, T, kind, direction)                                                                          \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, const FFTPlan_##kind* pPlan, uint8_t* pBuffer) {             \
        return direction(pSrc, pDst, pPlan, pBuffer);                                                           \
    }                                                                                                           \
    ENTRY(ZolResult, name##_I)(T* pSrcDst, const FFTPlan_##kind* pPlan, uint8_t* pBuffer) {                     \
        return direction(pSrcDst, pSrcDst, pPlan, pBuffer);                                                     \
    }
REAL(zolsFFTFwd_RToPerm_32f, float, R_32f, forward<Packing::perm>)
REAL(zolsFFTFwd_RToPerm_64f, double, R_64f, forward<Packing::perm>)
REAL(zolsFFTFwd_RToPack_32f, float, R_32f, forward<Packing::pack>)
REAL(zolsFFTFwd_RToPack_64f, double, R_64f, forward<Packing::pack>)
REAL(zolsFFTFwd_RToCCS_32f, float, R_32f, forward<Packing::ccs>)
REAL(zolsFFTFwd_RToCCS_64f, double, R_64f, forward<Packing::ccs>)
REAL(zolsFFTInv_PermToR_32f, float, R_32f, inverse<Packing::perm>)
REAL(zolsFFTInv_PermToR_64f, double, R_64f, inverse<Packing::perm>)
REAL(zolsFFTInv_PackToR_32f, float, R_32f, inverse<Packing::pack>)
REAL(zolsFFTInv_PackToR_64f, double, R_64f, inverse<Packing::pack>)
REAL(zolsFFTInv_CCSToR_32f, float, R_32f, inverse<Packing::ccs>)
REAL(zolsFFTInv_CCSToR_64f, double, R_64f, inverse<Packing::ccs>)
