// Resampling by any factor: half a filter in a table, read between its entries.
#include "conv/between_entries.h"
#include "conv/resample.h"
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/memory.h"

namespace {

// Resamples at any ratio with one half of a filter, kept as a table behind the plan's header. Init
// designs the half in double precision within the plan's own memory, turns it into float or int16
// taps, and then lays the same taps out in rows over the design. Resampling copies the header,
// which tells the type of the taps, and steps the time by 1 / factor. Each output is summed from
// rows or straight from the table, and the time reached goes back to the caller.
template <class Plan> const AnyPlan* headerOf(const Plan* plan) { return reinterpret_cast<const AnyPlan*>(plan); }

// Taps of a plan, or 0 where there can't be one.
int64_t tapCount(float window, int perSample) {
    // Half the window in table steps; the centre tap comes on top. Window 16 with 32 steps per
    // sample reaches 256 and has 257 taps. A NaN window fails the comparison and gives 0, and the
    // upper bound keeps the conversion and the sizes far from overflow.
    const float reach = window * 0.5f * float(perSample);
    return window >= 2. / perSample && reach < 0x1p28f ? std::max<int64_t>(int64_t(reach), 1) + 1 : 0;
}

// Sizes are part of the interface. Behind the taps there is room for the design in double precision.
int64_t planBytes(int64_t taps, bool shortTaps) {
    // The first and last terms are taps + 1 entries rounded up to 64 bytes. 257 float taps take
    // 1088 + 64 + 2112 = 3264 bytes.
    return ((shortTaps ? 2 * taps + 65 : 4 * taps + 67) & -64) + 64 + ((8 * taps + 71) & -64);
}

ZolResult check(float window, int perSample, bool shortTaps) {
    // Tested first, because tapCount divides by perSample.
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
    // Made before the checks, since canDesign needs the weights; the series ends for any alpha,
    // NaN included.
    const BesselRatio weights = kaiser(alpha);
    if (ZolResult bad = firstError(pointers(plan), check(window, perSample, shortTaps),
                                   require(canDesign(rollOff, alpha, weights), zolErrBadArgument))) return bad;
    const size_t taps = size_t(tapCount(window, perSample));
    T* const first = reinterpret_cast<T*>(reinterpret_cast<AnyPlan*>(plan) + 1);
    // The design lies behind the taps + 1 table entries, aligned for double. It lasts only until
    // the rows are written over it, so the table must be complete by then.
    double* const half = Memory(first + taps + 1, alignof(double)).take<double>(taps);
    design(half, taps, size_t(perSample), rollOff, weights);

    double gain = 1;
    // Short taps are scaled so that the largest becomes 16383 in magnitude; the header's gain
    // undoes that for each output.
    if (shortTaps) {
        double most = 0;
        for (size_t k = 0; k < taps; ++k) most = std::max(most, std::fabs(half[k]));
        gain = most / 16383;
    }
    auto table = anywhere(first);
    for (size_t k = 0; k < taps; ++k) table[k] = toSample<T>(half[k] / gain);
    // The last tap is repeated, so that an entry k + 1 exists even for k = taps - 1.
    table[taps] = T(table[taps - 1]);
    const AnyPlan header{perSample, int32_t(taps), float(gain), shortTaps};
    auto rows = anywhere(first + taps + 1);  // in place of the design: they never need more room
    // Row r gathers taps that are whole samples apart: with perSample 32, row 1 is table[1],
    // table[33], table[65] and so on. Places beyond the repeated last entry are filled with zeros.
    for (size_t r = 0; r < header.rows(); ++r)
        for (size_t c = 0; c < header.columns(); ++c) {
            const size_t k = r + c * size_t(perSample);
            rows[r * header.columns() + c] = k <= taps ? T(table[k]) : T(0);
        }
    copy(&header, reinterpret_cast<AnyPlan*>(plan), 1);
    return zolOk;
}

template <template <class, class> class In, class T, class S>
ZolResult resample(const S* src, int len, S* dst, double factor, double gain, double* time, int* outLen,
                   const AnyPlan& plan, const T* table) {
    // Below factor 1 the steps through the table shrink with it and the filter widens: at 0.5 it
    // reaches over twice as many samples, and the gain is halved to match.
    const double begin = *time, slower = std::min(factor, 1.);
    // Written as a negation so that a NaN time is refused, too.
    if (!(begin >= -0x1p31 && begin < 0x1p31)) return zolErrBadLength;
    // Only the whole part of the start moves the end: time 2.5 with len 100 runs up to, but not
    // including, 102.
    const double end = double(len) + std::trunc(begin), each = 1 / factor;
    const double farthest = std::max(std::fabs(begin), std::fabs(end));
    const Steps steps(plan.perSample * slower, plan.taps);
    // The time must move on, and so must the place in the table.
    if (farthest + 0.5 / factor == farthest || !steps.each || (end - begin) * factor >= 0x1p31) return zolErrBadLength;
    const In<S, T> in(plan, table, steps);
    S* out = dst;
    // Each t is split into a sample and a place in the table, in units of 2^-32 entries: 5.25 with
    // perSample 32 and factor 1 or more gives sample 5 and entry 8. Because of floor, a negative
    // time has a remainder of 0 or more, too: -0.25 is sample -1 and 0.75.
    double t = begin;
    for (; t < end; t += each, ++out) {
        const double whole = std::floor(t);
        const S* x = src + ptrdiff_t(whole);
        const uint64_t p = uint64_t((t - whole) * (plan.perSample * slower * 0x1p32) + 0.5);
        double sum = in.sum(x, p);
        // Infinite samples may cancel between two rows of taps, large ones overflow in single precision.
        if (!std::isfinite(sum))
            sum = oneByOne<-1>(x, table, p, steps) + oneByOne<1>(x + 1, table, steps.each - p, steps);
        *anywhere(out) = toSample<S>(sum * (gain * slower));
    }
    *time = t, *outLen = int(out - dst);
    return zolOk;
}

template <class S, class Plan>
ZolResult resample(const S* src, int len, S* dst, double factor, float norm, double* time, int* outLen,
                   const Plan* plan) {
    // The comparisons refuse a factor that is 0, negative, infinite or NaN.
    if (ZolResult bad = firstError(pointers(plan, time, src, dst, outLen),
                                   require(factor > 0 && factor <= std::numeric_limits<double>::max(), zolErrBadLength),
                                   length(len))) return bad;
    AnyPlan header;
    copy(headerOf(plan), &header, 1);
    const double gain = double(header.gain) * norm;
    auto run = [&](auto* table) {
        // From factor 1 on, the taps of one output are exactly perSample entries apart, which is
        // how the rows are laid out. Below 1 the steps are shorter and fit no row, so the table
        // itself is read.
        return factor >= 1 ? resample<InRows>(src, len, dst, factor, gain, time, outLen, header, table)
                           : resample<InTable>(src, len, dst, factor, gain, time, outLen, header, table);
    };
    // Only plans for int16 samples may hold int16 taps, and the header tells whether this one
    // does.
    if constexpr (std::is_same_v<S, int16_t>)
        if (header.shortTaps) return run(reinterpret_cast<const int16_t*>(headerOf(plan) + 1));
    return run(reinterpret_cast<const float*>(headerOf(plan) + 1));
}

}  // namespace

ENTRY(ZolResult, zolsResamplePolyphaseGetSize_32f)(float window, int nStep, int* pSize) {
    return getSize(window, nStep, pSize, false);
}
ENTRY(ZolResult, zolsResamplePolyphaseGetSize_16s)(float window, int nStep, int* pSize, AlgHint hint) {
    // The hint decides between int16 and float taps here and at init, so both calls need the same
    // one: float taps take more room.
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
