// Resampling by a fixed ratio: a row of taps for each place between two samples where an output can lie.
#include <cmath>
#include <numeric>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "core/memory.h"
#include "resample/design.h"
#include "resample/row_sums.h"

namespace {

// The rates, without their common factors, and the taps of a row, a multiple of 4. The first row has one more.
struct Shape {
    int32_t in, out, taps;
    int32_t accurate;   // adds up in double precision; for 16-bit samples: has taps of single precision
    int32_t shortSums;  // of 16-bit samples and taps fit 32 bits, whatever the samples

    size_t perRow(bool shortTaps) const { return size_t(shortTaps ? (taps + 8) & -8 : taps + 4); }
    size_t inRow(size_t row) const { return size_t(taps) + (row == 0); }
    size_t points() const { return size_t(taps) / 2 * size_t(out) + 1; }  // of half the filter
};

// Zero rows, if a plan can't be that large. Sizes are part of the interface: there is room for the design in double
// precision behind the taps.
struct Layout {
    Shape shape{};
    int bytes = 0;

    Layout(int inRate, int outRate, int len, bool shortTaps, bool accurate) {
        const int64_t common = std::gcd(inRate, outRate), in = inRate / common, out = outRate / common,
                      taps = roundedUp(int64_t(len), 4);
        using Wide = __int128;
        const Wide points = Wide(taps / 2) * out + 1, list = 2 * ((out + 7) & -8) + 8 * ((out + 4) & -4);
        const Wide all = shortTaps ? list + 10 * points + 58 + 2 * (Wide(out) * ((taps + 8) & -8))
                                   : list + 8 * points + 48 + 4 * (Wide(out) * (taps + 4));
        if (all >= INT32_MAX) return;
        shape = {int32_t(in), int32_t(out), int32_t(taps), accurate, false}, bytes = int(all);
    }
};

ZolResult getSize(int inRate, int outRate, int len, int* size, int* taps, int* rows, bool shortTaps) {
    if (ZolResult bad = firstError(pointers(size, taps, rows), length(inRate), length(outRate), length(len)))
        return bad;
    const Layout layout(inRate, outRate, len, shortTaps, false);
    if (!layout.bytes) return zolErrBadArgument;
    *size = layout.bytes, *taps = layout.shape.taps, *rows = layout.shape.out;
    return zolOk;
}

// The rows lie behind the shape.
template <class T, class Plan> T* rowsOf(Plan* plan) {
    return reinterpret_cast<T*>(reinterpret_cast<std::conditional_t<std::is_const_v<T>, const Shape*, Shape*>>(plan) +
                                1);
}
template <class Plan> Shape shapeOf(const Plan* plan) {
    Shape shape;
    copy(reinterpret_cast<const Shape*>(plan), &shape, 1);
    return shape;
}

// Writes the shape of a plan whose taps are in place.
template <class T, class Plan> void settle(Plan* plan, Shape shape) {
    if constexpr (std::is_same_v<T, int16_t>) {
        int64_t most = 0;
        for (size_t p = 0; p < size_t(shape.out); ++p) {
            auto row = anywhere(rowsOf<const T>(plan) + p * shape.perRow(true));
            int64_t sum = 0;
            for (size_t t = 0; t < shape.inRow(p); ++t) sum += std::abs(row[t]);
            most = std::max(most, sum);
        }
        shape.shortSums = most < 65536;
    }
    copy(&shape, reinterpret_cast<Shape*>(plan), 1);
}

constexpr double shortOne = 16384;  // what stands for 1 among 16-bit taps

template <class T, class Plan>
ZolResult init(int inRate, int outRate, int len, float rollOff, float alpha, Plan* plan, bool accurate) {
    constexpr bool shortTaps = std::is_same_v<T, int16_t>;
    const BesselRatio weights = kaiser(alpha);
    if (ZolResult bad = firstError(pointers(plan), length(inRate), length(outRate), length(len),
                                   require(canDesign(rollOff, alpha, weights), zolErrBadArgument))) return bad;
    const Layout layout(inRate, outRate, len, shortTaps, accurate);
    if (!layout.bytes) return zolErrBadArgument;

    const Shape shape = layout.shape;
    const size_t out = size_t(shape.out), perRow = shape.perRow(shortTaps);
    T* const rows = rowsOf<T>(plan);
    double* const half = Memory(rows + out * perRow, alignof(double)).take<double>(shape.points());
    design(half, shape.points(), size_t(std::max(shape.in, shape.out)), rollOff, weights);
    zero(rows, out * perRow);
    for (size_t p = 0; p < out; ++p) {
        auto row = anywhere(rows + p * perRow);
        // From the first sample of the row to the output, in steps of 1 / out.
        ptrdiff_t at = ptrdiff_t(out) * (1 - shape.taps / 2 - (p == 0)) - ptrdiff_t(p);
        for (size_t t = 0; t < shape.inRow(p); ++t, at += ptrdiff_t(out))
            row[t] = toSample<T>(half[std::abs(at)] * (shortTaps ? shortOne : 1));
    }
    settle<T>(plan, shape);
    return zolOk;
}

// An output: its first sample and its row of taps, which has one more where the output meets a sample.
template <class S, class T> struct Window {
    const S* x;
    const T* taps;
    bool meets;
};

// One output or four, `apart` from each other, maybe with the same row. Each is added up in the same order, whatever is
// computed beside it.
template <class Products, bool sameRow = false, size_t n, class S, class T>
void filter(const Window<S, T> (&w)[n], size_t taps, S* y, size_t apart, double scale) {
    Block<double, 4> all = sums<Products, sameRow>(w, taps);
    bool more = false;
    for (size_t k = 0; k < n; ++k) more |= w[k].meets;
    if (more) {
        double last[4] = {};
        for (size_t k = 0; k < n; ++k)
            if (w[k].meets) last[k] = double(anywhere(w[k].x)[taps]) * anywhere(w[k].taps)[taps];
        for (size_t r = 0; r < 2; ++r) all[r] = all[r] + Vec<double>::load(last + 2 * r);
    }
    const auto samples = toSamples<S>(mapped(all, [=](Vec<double> v) { return v * Vec<double>(scale); }));
    for (size_t k = 0; k < n; ++k) anywhere(y)[k * apart] = S(samples[k]);
}

template <class Products, class T, class S>
ZolResult resample(const S* src, int len, S* dst, double gain, double* time, int* outLen, const Shape& shape,
                   const T* rows) {
    const double begin = *time;
    if (!(begin >= -0x1p31 && begin < 0x1p31)) return zolErrBadLength;
    const int64_t in = shape.in, out = shape.out, first = int64_t(std::floor(begin)), end = len + int64_t(begin);
    const double fraction = begin - double(first);
    int64_t at = first, phase = int64_t(fraction * double(out) + 0.5);  // the time in samples and out-ths of one
    const int64_t count = ((end - at) * out - phase + in - 1) / in;
    if (count > INT32_MAX) return zolErrBadLength;
    if (phase == out) phase = 0, ++at;
    // Now, as the loops need all registers.
    *time = fraction + double(first * out + count * in) / double(out), *outLen = int(count);

    const int64_t perRow = int64_t(shape.perRow(std::is_same_v<T, int16_t>)), whole = in / out, part = in % out;
    auto next = [&] {
        const bool meets = phase == 0;
        const Window<S, T> window{src + (at + 1 - shape.taps / 2 - meets), rows + phase * perRow, meets};
        at += whole, phase += part;
        if (phase >= out) phase -= out, ++at;
        return window;
    };
    const size_t taps = size_t(shape.taps);
    const double scale = gain * std::min(1., double(out) / double(in));
    int64_t i = 0;
    // Outputs that are `out` apart share a row, and their samples are `in` apart.
    for (; i + 4 * out <= count; i += 3 * out, at += 3 * in)
        for (const int64_t stop = i + out; i < stop; ++i) {
            const Window<S, T> w = next();
            auto later = [&](int64_t k) { return Window<S, T>{w.x + k * in, w.taps, w.meets}; };
            filter<Products, true>({w, later(1), later(2), later(3)}, taps, dst + i, size_t(out), scale);
        }
    for (; i + 4 <= count; i += 4) {
        const Window<S, T> a = next(), b = next(), c = next(), d = next();
        filter<Products>({a, b, c, d}, taps, dst + i, 1, scale);
    }
    for (; i < count; ++i) filter<Products>({next()}, taps, dst + i, 1, scale);
    return zolOk;
}

// Rows of the caller's table lie `step` apart, behind one tap more that the first one has; or as in the plan itself.
template <class T, class Plan, class Copy>
ZolResult eachRow(const void* table, int step, int rows, const Plan* plan, Copy copyRow) {
    if (ZolResult bad = firstError(pointers(plan, table), length(step), length(rows))) return bad;
    const Shape shape = shapeOf(plan);
    constexpr bool shortTaps = std::is_same_v<T, int16_t>;
    if (rows > shape.out) return zolErrBadLength;
    if (shortTaps && shape.accurate) return zolErrWrongObject;
    const size_t perRow = shape.perRow(shortTaps), apart = size_t(step);
    const bool alike = apart == perRow;
    const size_t some = alike ? perRow : std::min(size_t(shape.taps) + 4, apart);
    for (size_t p = 0; p < size_t(rows); ++p)
        copyRow(p * perRow, p * apart + (p && !alike), std::min(perRow, some + (p == 0)));
    return zolOk;
}
template <class T, class Plan> ZolResult getFilter(T* dst, int step, int rows, const Plan* plan) {
    return eachRow<T>(dst, step, rows, plan, [=](size_t inPlan, size_t inTable, size_t n) {
        copy(rowsOf<const T>(plan) + inPlan, dst + inTable, n);
    });
}
template <class T, class Plan> ZolResult setFilter(const T* src, int step, int rows, Plan* plan) {
    const ZolResult result = eachRow<T>(src, step, rows, plan, [=](size_t inPlan, size_t inTable, size_t n) {
        copy(src + inTable, rowsOf<T>(plan) + inPlan, n);
    });
    if (result == zolOk) settle<T>(plan, shapeOf(plan));
    return result;
}

}  // namespace

ENTRY(ZolResult, zolsResamplePolyphaseFixedGetSize_32f)
(int inRate, int outRate, int len, int* pSize, int* pLen, int* pHeight) {
    return getSize(inRate, outRate, len, pSize, pLen, pHeight, false);
}
ENTRY(ZolResult, zolsResamplePolyphaseFixedGetSize_16s)
(int inRate, int outRate, int len, int* pSize, int* pLen, int* pHeight, AlgHint hint) {
    return getSize(inRate, outRate, len, pSize, pLen, pHeight, hint != hintAccurate);
}
ENTRY_WITH_CALLS(ZolResult, zolsResamplePolyphaseFixedInit_32f)
(int inRate, int outRate, int len, float rollf, float alpha, ResamplePolyphaseFixedPlan_32f* pSpec, AlgHint hint) {
    return init<float>(inRate, outRate, len, rollf, alpha, pSpec, hint == hintAccurate);
}
ENTRY_WITH_CALLS(ZolResult, zolsResamplePolyphaseFixedInit_16s)
(int inRate, int outRate, int len, float rollf, float alpha, ResamplePolyphaseFixedPlan_16s* pSpec, AlgHint hint) {
    return hint == hintAccurate ? init<float>(inRate, outRate, len, rollf, alpha, pSpec, true)
                                : init<int16_t>(inRate, outRate, len, rollf, alpha, pSpec, false);
}
ENTRY_WITH_CALLS(ZolResult, zolsResamplePolyphaseFixed_32f)
(const float* pSrc, int len, float* pDst, float norm, double* pTime, int* pOutlen,
 const ResamplePolyphaseFixedPlan_32f* pSpec) {
    if (ZolResult bad = firstError(pointers(pSpec, pSrc, pDst, pOutlen, pTime), length(len))) return bad;
    const Shape shape = shapeOf(pSpec);
    const float* rows = rowsOf<const float>(pSpec);
    return shape.accurate ? resample<InDouble>(pSrc, len, pDst, norm, pTime, pOutlen, shape, rows)
                          : resample<InFloat>(pSrc, len, pDst, norm, pTime, pOutlen, shape, rows);
}
ENTRY_WITH_CALLS(ZolResult, zolsResamplePolyphaseFixed_16s)
(const int16_t* pSrc, int len, int16_t* pDst, float norm, double* pTime, int* pOutlen,
 const ResamplePolyphaseFixedPlan_16s* pSpec) {
    if (ZolResult bad = firstError(pointers(pSpec, pSrc, pDst, pOutlen, pTime), length(len))) return bad;
    const RoundsToNearest mode;
    const Shape shape = shapeOf(pSpec);
    if (shape.accurate)
        return resample<InDouble>(pSrc, len, pDst, norm, pTime, pOutlen, shape, rowsOf<const float>(pSpec));
    const int16_t* rows = rowsOf<const int16_t>(pSpec);
    const double gain = norm / shortOne;
    return shape.shortSums ? resample<InInteger>(pSrc, len, pDst, gain, pTime, pOutlen, shape, rows)
                           : resample<InDouble>(pSrc, len, pDst, gain, pTime, pOutlen, shape, rows);
}

ENTRY(ZolResult, zolsResamplePolyphaseGetFixedFilter_32f)
(float* pDst, int step, int height, const ResamplePolyphaseFixedPlan_32f* pSpec) {
    return getFilter(pDst, step, height, pSpec);
}
ENTRY(ZolResult, zolsResamplePolyphaseSetFixedFilter_32f)
(const float* pSrc, int step, int height, ResamplePolyphaseFixedPlan_32f* pSpec) {
    return setFilter(pSrc, step, height, pSpec);
}
ENTRY(ZolResult, zolsResamplePolyphaseGetFixedFilter_16s)
(int16_t* pDst, int step, int height, const ResamplePolyphaseFixedPlan_16s* pSpec) {
    return getFilter(pDst, step, height, pSpec);
}
ENTRY(ZolResult, zolsResamplePolyphaseSetFixedFilter_16s)
(const int16_t* pSrc, int step, int height, ResamplePolyphaseFixedPlan_16s* pSpec) {
    return setFilter(pSrc, step, height, pSpec);
}
