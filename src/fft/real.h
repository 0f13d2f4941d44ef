// Transforms of real data: of signals in the lanes or, beyond the first-level cache, a complex transform of half the
// points whose bins are then recombined. Up to eight floats or two doubles go one by one, by formulas of their own.
#pragma once

#include "core/copy.h"
#include "core/entry.h"
#include "core/packed.h"
#include "fft/entry.h"
#include "fft/sweep_of_pairs.h"
#include "fft/transform.h"

// x and the spectrum in perm form; each first sum or difference goes through s.
template <int n, class T, class Scale> void scalarForward(const T* x, T* y, Scale s) {
    // Each value passes through s once, at its first sum or difference, so the scale enters every
    // output exactly once. A lone sample is its own bin 0.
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
        // Slots 2k and 2k + 1 hold bin k, and slot 1 the real bin 4. If only x[1] is 1, then d1 =
        // 1, p = 0.707 and q = -0.707, so bin 1 is 0.707 - 0.707i and bin 2 is -i.
        y[0] = a + b, y[1] = a - b, y[2] = d0 + p, y[3] = q - d2;
        y[4] = s0 - s2, y[5] = s3 - s1, y[6] = d0 - p, y[7] = d2 + q;
    }
}

template <int n, class T, class Scale> void scalarInverse(const T* y, T* x, Scale s) {
    if constexpr (n <= 2) {
        scalarForward<n>(y, x, s);
    } else if constexpr (n == 4) {
        // Bin 1 is doubled to stand for its conjugate too. The bins 1, -1, 0, -1 of a lone 1 at
        // x[1] give sum 0, difference 2, re 0, im -2, hence 4 at x[1] and zeros elsewhere: n times
        // the sample.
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

template <int n, bool inverse, class T> void scalarReal(T first, T second, const T* src, T* dst, T scale) {
    T in[n], out[n];
    // The first two values come as arguments because, for the inverse, slots 0 and 1 of src need
    // not hold the two real bins. All input is in locals before dst is written, so src may be dst.
    unrolled<n>([&](auto i) { in[i] = i == 0 ? first : i == 1 ? second : anywhere(src)[i]; });
    auto run = [&](auto s) {
        if constexpr (inverse) scalarInverse<n>(in, out, s);
        else scalarForward<n>(in, out, s);
    };
    if (scale) run([=](T v) { return v * scale; });
    else run([](T v) { return v; });
    unrolled<n>([&](auto i) { anywhere(dst)[i] = out[i]; });
}

template <class T> inline constexpr int largestScalar = sizeof(T) == 4 ? 3 : 1;  // of their orders

// All passes in one function, like those of complex data.
template <Matrix m, bool scaled, class T>
[[gnu::noinline]] FLATTEN void passesToBins(const SignalTables<T>& tables, const T* src, T* dst, Registers<T> work,
                                            T scale) {
    // src is read in full by this first pass and dst written only by the last, so they may be the
    // same. A middle factor adds a pass within work, after which rows * middle count as the rows.
    columnsOfSignals<m>(Interleaved<const T>{src}, work);
    if constexpr (m.middle > 1) joinInPlace<m>(work, tables.middle);
    joinSignals<m.rows * m.middle, m.columns>(work, tables,
                                              ToBins<T, m.registers(), scaled>{Interleaved<T>{dst}, scale});
}
template <Matrix m, class T>
[[gnu::noinline]] FLATTEN void passesFromBins(const SignalTables<T>& tables, const FromBins<T, m.registers()>& src,
                                              T* dst, Registers<T> work) {
    // The passes of passesToBins in reverse order. Here too dst is written only by the last pass,
    // after src has been read; the scale is already part of src.
    separateSignals<m.rows * m.middle, m.columns>(src, tables, work);
    if constexpr (m.middle > 1) separateInPlace<m>(work, tables.middle);
    columnsOfBins<m>(work, Interleaved<T>{dst});
}

// Larger ones are complex points of two samples each.
template <class T> [[gnu::noinline]] void pointsToBins(const FftPlan<T>& plan, const T* src, T* dst, Blocks<T> work) {
    Interleaved<T> to{dst};
    transformPoints(plan, Interleaved<const T>{src}, to, work, plan.scale[0]);
    // Point 0 is the sum of the even samples in re and of the odd ones in im. Their sum is bin 0
    // and their difference bin n/2, which perm form keeps in slots 0 and 1.
    Point<T> sums = to.loadOne();
    to.storeOne({sums.re + sums.im, sums.re - sums.im});
    binsOfSamples<false>(dst, dst, size_t(1) << plan.order >> 1, plan.bins[0]);
}
template <class T>
[[gnu::noinline]] void binsToPoints(const FftPlan<T>& plan, const T* bins, T first, T last, T* dst, Blocks<T> buffer) {
    Interleaved<T, true> to{dst};
    Point<T> ends = {first + last, first - last};
    // sweepPairsDown reads bins and writes through to, so this way is kept for bins apart from
    // dst. In-place calls with sweeps arrive with bins equal to dst, in pack form too, since
    // inverse moves them first.
    if (plan.sweeps && !plan.sweeps->shape.three() && bins != dst) {
        sweepPairsDown(*plan.sweeps, bins, ends, plan.bins[1], to.between());
        return sweepAcross(*plan.sweeps, to.between(), to, buffer, plan.scale[1]);
    }
    // Into the buffer, which passes leave alone then; that of sweeps has no room for all points.
    static_assert(largestOrders<T>[int(FftData::real)].signals >= worksInResult);
    // With sweeps the points are built in dst and transformed there. Without them they go to the
    // buffer, so bins may overlap dst at a shift, as they do for pack form in place.
    Interleaved<T> points{plan.sweeps ? dst : buffer.at};
    binsOfPoints(bins, points.at, size_t(1) << plan.order >> 1, plan.bins[1]);
    points.storeOne(ends);
    transformPoints(plan, Interleaved<const T, true>{points.at}, to, buffer, plan.scale[1]);
}

// The spectrum of src in perm form.
template <int order, class T>
ZolResult toBins(const FftPlan<T>& plan, const T* src, T* dst, Blocks<T> work) {
    constexpr Method how = methodOf<T, FftData::real>(order);
    Interleaved<const T> from{src};
    Interleaved<T> to{dst};
    T scale = plan.scale[0];
    if constexpr (order <= largestScalar<T>) {
        auto x = anywhere(src);
        // A transform of order 0 has one sample, so x[1] must not be read.
        scalarReal<1 << order, false>(x[0], order ? x[1] : 0, src, dst, scale);
    } else if constexpr (how == Method::atOnce) {
        constexpr int n = 1 << registerBits<T, FftData::real>(order);
        if (scale) signalsAtOnce<n>(from, ToBins<T, n, true>{to, scale});
        else signalsAtOnce<n>(from, ToBins<T, n, false>{to, scale});
    } else if constexpr (how == Method::signals) {
        constexpr Matrix m = matrixOfSignals<T, FftData::real>(order);
        if (scale) passesToBins<m, true>(plan.signals, src, dst, Registers<T>{work.at}, scale);
        else passesToBins<m, false>(plan.signals, src, dst, Registers<T>{work.at}, scale);
    } else {
        pointsToBins(plan, src, dst, work);
    }
    return zolOk;
}
template <class T> ZolResult toBins(const FftPlan<T>& plan, const T* src, T* dst, Blocks<T> work) {
    // One function per order is set up at compile time, as the sizes are template arguments. A
    // call without an explicit order lands in this overload, because order cannot be deduced.
    static constexpr auto table = byOrder<T, FftData::real>([](auto order) { return &toBins<order, T>; });
    return functionFor(plan.order, table)(plan, src, dst, work);
}

// Samples from bins in perm form, but for the first and the last one.
template <int order, class T>
ZolResult fromBins(const FftPlan<T>& plan, const T* bins, T first, T last, T* dst, Blocks<T> work) {
    constexpr Method how = methodOf<T, FftData::real>(order);
    Interleaved<const T> from{bins};
    Interleaved<T> to{dst};
    // Zero stands for no scaling. FromBins gets a factor of 1 instead, which changes no value and
    // spares a second set of functions; scalarReal tests for zero itself and so takes scale as it
    // is.
    T scale = plan.scale[1], factor = scale ? scale : 1;
    if constexpr (order <= largestScalar<T>) {
        scalarReal<1 << order, true>(first, last, bins, dst, scale);
    } else if constexpr (how == Method::atOnce) {
        constexpr int n = 1 << registerBits<T, FftData::real>(order);
        binsAtOnce(FromBins<T, n>{from, first, last, factor}, to);
    } else if constexpr (how == Method::signals) {
        constexpr Matrix m = matrixOfSignals<T, FftData::real>(order);
        FromBins<T, m.registers()> src{from, first, last, factor};
        passesFromBins<m>(plan.signals, src, dst, Registers<T>{work.at});
    } else {
        binsToPoints(plan, bins, first, last, dst, work);
    }
    return zolOk;
}
template <class T>
ZolResult fromBins(const FftPlan<T>& plan, const T* bins, T first, T last, T* dst, Blocks<T> work) {
    static constexpr auto table = byOrder<T, FftData::real>([](auto order) { return &fromBins<order, T>; });
    return functionFor(plan.order, table)(plan, bins, first, last, dst, work);
}

template <Packing form, class T>
static ZolResult forward(const T* src, T* dst, const FftPlan<T>* plan, uint8_t* buffer) {
    if (ZolResult bad = checkTransform<FftData::real>(plan, buffer, src, dst)) return bad;
    if (form == Packing::perm) return toBins(*plan, src, dst, workArea<T>(buffer));
    size_t n = size_t(1) << plan->order;
    toBins(*plan, src, dst, workArea<T>(buffer));
    auto to = anywhere(dst);
    if constexpr (form == Packing::pack) {
        if (n > 2) {
            // Slot 1 is saved before the move overwrites it. The last slot is filled after the
            // move, which still reads it. With n = 8, slots 2 to 7 go to 1 to 6 and half to 7.
            T half = to[1];
            move(dst + 2, dst + 1, n - 2);
            to[n - 1] = half;
        }
    } else if constexpr (form == Packing::ccs) {
        // Bin n/2 becomes a complex number at the end, so dst must hold n + 2 values, or two if n
        // = 1. It is copied before slot 1 is cleared.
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
    // The offset puts bin k at bins[2k] in every form. Slots 0 and 1 of bins are not to be relied
    // on, which is why first and half travel as arguments.
    const T* bins = src + at.firstPair - 2;  // read where they lie
    // Only sweeps build their points in dst straight from bins. Scalar code copies its input to
    // locals first, signals go through work, and passes over points use the buffer, so those can
    // read the shifted pairs where they are.
    if (form == Packing::pack && src == dst && methodOf<T, FftData::real>(plan->order) == Method::sweeps) {
        move(bins + 2, dst + 2, n - 2);  // otherwise they would be shifted while they are written
        bins = dst;
    }
    return fromBins(*plan, bins, first, half, dst, workArea<T>(buffer));
}

// Both entries share one direction; passing the same pointer twice is how inverse recognises work
// in place.
#define REAL(name, inPlace, T, Plan, direction)                                                      \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, T* pDst, const Plan* pPlan, uint8_t* pBuffer) { \
        return direction(pSrc, pDst, pPlan, pBuffer);                                                \
    }                                                                                                \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(T* pSrcDst, const Plan* pPlan, uint8_t* pBuffer) {          \
        return direction(pSrcDst, pSrcDst, pPlan, pBuffer);                                          \
    }
