// Resampling by any factor: half a filter in a table, read between its entries.
#include <cmath>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "core/memory.h"
#include "resample/between_entries.h"
#include "resample/design.h"

namespace {

template <class Plan> const AnyPlan* headerOf(const Plan* plan) { return reinterpret_cast<const AnyPlan*>(plan); }

// Taps of a plan, or 0 where there can't be one.
int64_t tapCount(float window, int perSample) {
    const float reach = window * 0.5f * float(perSample);
    return window >= 2. / perSample && reach < 0x1p28f ? std::max<int64_t>(int64_t(reach), 1) + 1 : 0;
}

// Sizes are part of the interface. Behind the taps there is room for the design in double precision.
int64_t planBytes(int64_t taps, bool shortTaps) {
    return ((shortTaps ? 2 * taps + 65 : 4 * taps + 67) & -64) + 64 + ((8 * taps + 71) & -64);
}

ZolResult check(float window, int perSample, bool shortTaps) {
    if (perSample < 1) return zolErrBadLength;
    const int64_t taps = tapCount(window, perSample);
    return require(taps && planBytes(taps, shortTaps) <= INT32_MAX, zolErrBadArgument);
}

ZolResult getSize(float window, int perSample, int* size, bool shortTaps) {
    if (ZolResult bad = firstError(pointers(size), check(window, perSample, shortTaps))) return bad;
    *size = int(planBytes(tapCount(window, perSample), shortTaps));
    return zolOk;
}

template <class T, class Plan>
ZolResult init(float window, int perSample, float rollOff, float alpha, Plan* plan) {
    constexpr bool shortTaps = std::is_same_v<T, int16_t>;
    const BesselRatio weights = kaiser(alpha);
    if (ZolResult bad = firstError(pointers(plan), check(window, perSample, shortTaps),
                                   require(canDesign(rollOff, alpha, weights), zolErrBadArgument))) return bad;
    const size_t taps = size_t(tapCount(window, perSample));
    T* const first = reinterpret_cast<T*>(reinterpret_cast<AnyPlan*>(plan) + 1);
    double* const half = Memory(first + taps + 1, alignof(double)).take<double>(taps);
    design(half, taps, size_t(perSample), rollOff, weights);

    double gain = 1;
    if (shortTaps) {
        double most = 0;
        for (size_t k = 0; k < taps; ++k) most = std::max(most, std::fabs(half[k]));
        gain = most / 16383;
    }
    auto table = anywhere(first);
    for (size_t k = 0; k < taps; ++k) table[k] = toSample<T>(half[k] / gain);
    table[taps] = T(table[taps - 1]);
    AnyPlan header{perSample, int32_t(taps), float(gain), shortTaps, false};
    const ptrdiff_t side = header.side();
    auto row = anywhere(first + header.beforeRows() - 1);  // in place of the design: the rows never need more room
    const T before = row[0] = T(table[size_t(side * perSample)]);
    double most = 0;
    size_t n = 1;
    for (ptrdiff_t r = 0; r < perSample; ++r) {
        double sum = std::fabs(before);
        for (ptrdiff_t k = side; k-- > -side; ++n)
            sum += std::fabs(row[n] = T(table[size_t(std::abs(r + k * perSample))]));
        most = std::max(most, sum);
    }
    header.shortSums = most < 65536;
    copy(&header, reinterpret_cast<AnyPlan*>(plan), 1);
    return zolOk;
}

// After so many outputs one lies whole samples behind the first; 0 if that takes more than `most`.
size_t periodOf(double each, double most) {
    for (double n = 1; n <= most; ++n)
        if (std::fabs(n * each - std::floor(n * each + 0.5)) < 0x1p-40) return size_t(n);
    return 0;
}

template <class Products, class S, class T>
ZolResult resample(const S* src, int len, S* dst, double factor, double gain, double* time, int* outLen,
                   const AnyPlan& plan, const T* taps) {
    const double begin = *time, slower = std::min(factor, 1.);
    if (!(begin >= -0x1p31 && begin < 0x1p31)) return zolErrBadLength;
    const double each = 1 / factor;
    double end = double(len) + std::trunc(begin);
    const double count = (end - begin) * factor, farthest = std::max(std::fabs(begin), std::fabs(end));
    // Added to a time, a small step may be rounded down by so much: then more outputs come than `count`.
    const double lost = factor > 1 ? std::min(farthest, 0x1p20) * 0x1p-53 : 0;
    // The time must move on, and so must the place in the table.
    if (farthest + 0.5 / factor == farthest || plan.perSample * slower < 0x1p-32 ||
        (end - begin) / (each - lost) > INT32_MAX) return zolErrBadLength;

    const Filter<S, T> filter(plan, taps, slower);
    // Taps must serve so many outputs to pay. Integers gain nothing from them where two rows have them already.
    const double fewest = factor < 1 ? 2 : plan.shortTaps ? INFINITY : 5;
    const size_t period = periodOf(each, std::min(count / fewest, 1000.));
    const double apart = std::floor(double(period) * each + 0.5);
    constexpr size_t most = 1024;
    double t = begin, passed = 0, times[most], sums[most];
    S* out = dst;
    auto put = [&](double sum, double t, S* y) {
        // Infinite samples may cancel between two taps, large ones overflow in single precision.
        if (!std::isfinite(sum)) sum = filter.one(src, t);
        *anywhere(y) = toSample<S>(sum * (gain * slower));
    };
    while (t < end) {
        // Far from its start a time has few digits for the place between two samples, and sums of times would drift.
        if (std::fabs(t) >= 0x1p20) {
            const double whole = std::floor(t);
            src += ptrdiff_t(whole), t -= whole, end -= whole, passed += whole;
        }
        size_t n = 0;
        if (period) {
            const size_t some = std::min(most, 8192 / period) * period;  // their samples stay in the cache
            double first = t;
            for (; n < some && t < end; ++n) t += each;
            for (size_t i = 0; i < std::min(n, period); ++i, first += each) {
                const size_t alike = (n - i + period - 1) / period;
                filter.alike(src, first, ptrdiff_t(apart), alike, sums);
                for (size_t k = 0; k < alike; ++k) put(sums[k], first + double(k) * apart, out + i + k * period);
            }
        } else {
            for (; n < most && t < end; t += each) times[n++] = t;
            const double outputs = double(n), row = 2 * double(plan.side());
            if (factor >= 1) filter.template gather<Products>(src, times, n, sums);
            // Measured: scatter() takes time per sample, more for those beside the outputs, whose loops are short;
            // alike() per output, and its products take longer, those of 16-bit samples most.
            else if (outputs + 1.75 * row < outputs * (4 * factor + row / (sizeof(S) == 2 ? 22 : 48)))
                filter.scatter(src, times, ptrdiff_t(n), sums);
            else for (size_t i = 0; i < n; ++i) filter.alike(src, times[i], 0, 1, sums + i);
            for (size_t i = 0; i < n; ++i) put(sums[i], times[i], out + i);
        }
        out += n;
    }
    *time = passed + t, *outLen = int(out - dst);
    return zolOk;
}

template <class S, class Plan>
ZolResult resample(const S* src, int len, S* dst, double factor, float norm, double* time, int* outLen,
                   const Plan* plan) {
    if (ZolResult bad = firstError(pointers(plan, time, src, dst, outLen),
                                   require(factor > 0 && factor <= std::numeric_limits<double>::max(), zolErrBadLength),
                                   length(len))) return bad;
    const RoundsToNearest mode;  // or the checks below could let through a time that doesn't move on
    AnyPlan header;
    copy(headerOf(plan), &header, 1);
    const double gain = double(header.gain) * norm;
    const float* taps = reinterpret_cast<const float*>(headerOf(plan) + 1);
    auto run = [&]<class Products>(Products, auto* taps) {
        return resample<Products>(src, len, dst, factor, gain, time, outLen, header, taps);
    };
    if constexpr (std::is_same_v<S, float>) return run(InFloat(), taps);
    else if (!header.shortTaps) return run(InDouble(), taps);
    else if (header.shortSums) return run(InInteger(), reinterpret_cast<const int16_t*>(taps));
    else return run(InDouble(), reinterpret_cast<const int16_t*>(taps));
}

}  // namespace

ENTRY(ZolResult, zolsResamplePolyphaseGetSize_32f)(float window, int nStep, int* pSize) {
    return getSize(window, nStep, pSize, false);
}
ENTRY(ZolResult, zolsResamplePolyphaseGetSize_16s)(float window, int nStep, int* pSize, AlgHint hint) {
    return getSize(window, nStep, pSize, hint != hintAccurate);
}
ENTRY_WITH_CALLS(ZolResult, zolsResamplePolyphaseInit_32f)
(float window, int nStep, float rollf, float alpha, ResamplePolyphasePlan_32f* pSpec, AlgHint) {
    return init<float>(window, nStep, rollf, alpha, pSpec);
}
ENTRY_WITH_CALLS(ZolResult, zolsResamplePolyphaseInit_16s)
(float window, int nStep, float rollf, float alpha, ResamplePolyphasePlan_16s* pSpec, AlgHint hint) {
    return hint == hintAccurate ? init<float>(window, nStep, rollf, alpha, pSpec)
                                : init<int16_t>(window, nStep, rollf, alpha, pSpec);
}
ENTRY_WITH_CALLS(ZolResult, zolsResamplePolyphase_32f)
(const float* pSrc, int len, float* pDst, double factor, float norm, double* pTime, int* pOutlen,
 const ResamplePolyphasePlan_32f* pSpec) {
    return resample(pSrc, len, pDst, factor, norm, pTime, pOutlen, pSpec);
}
ENTRY_WITH_CALLS(ZolResult, zolsResamplePolyphase_16s)
(const int16_t* pSrc, int len, int16_t* pDst, double factor, float norm, double* pTime, int* pOutlen,
 const ResamplePolyphasePlan_16s* pSpec) {
    return resample(pSrc, len, pDst, factor, norm, pTime, pOutlen, pSpec);
}
