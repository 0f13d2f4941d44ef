// Resampling by any factor: half a filter in a table, read between its entries.
#include "conv/resample.h"
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/memory.h"

namespace {

// Taps of T follow: the middle first, and the last one twice, so that there is always a next one.
struct Header {
    int32_t perSample, taps;
    float gain;  // of the taps
    int32_t shortTaps;
};

template <class Plan> const Header* headerOf(const Plan* plan) { return reinterpret_cast<const Header*>(plan); }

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
    T* const first = reinterpret_cast<T*>(reinterpret_cast<Header*>(plan) + 1);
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
    const Header header{perSample, int32_t(taps), float(gain), shortTaps};
    copy(&header, reinterpret_cast<Header*>(plan), 1);
    return zolOk;
}

// --- Positions in the table count 2^-32 of an entry, so that they add up exactly.

struct Steps {
    uint64_t each;   // from one sample to the next
    uint64_t end;    // behind the last tap
    uint64_t fours;  // below this, four samples have taps

    Steps(double perSample, double taps)
        : each(uint64_t(perSample * 0x1p32 + 0.5)),
          end(uint64_t((taps - 0.00001) * 0x1p32)),  // so that rounding never decides whether the last tap counts
          fours(each < end / 3 ? end - 3 * each : 0) {}
};

// Four taps with those that follow them in the table.
struct Pairs { Vec<float> here, next; };
inline Pairs pairs(const float* table, const uint64_t (&at)[4]) {
    auto pair = [table](uint64_t p) { return Vec<float>(__m128(_mm_loadu_si64(table + (p >> 32)))); };
    const Vec<float> a = lowHalves(pair(at[0]), pair(at[1])), b = lowHalves(pair(at[2]), pair(at[3]));
    return {evens(a, b), odds(a, b)};
}
inline Pairs pairs(const int16_t* table, const uint64_t (&at)[4]) {
    auto pair = [table](uint64_t p) { int32_t two; std::memcpy(&two, table + (p >> 32), 4); return two; };
    const Vec<int32_t> all(pair(at[0]), pair(at[1]), pair(at[2]), pair(at[3]));
    return {toFloat(all << 16 >> 16), toFloat(all >> 16)};
}

// The sum of x[0], x[step], x[2 step] … times the table at p, p + each, p + 2 each … Products of floats are rounded
// to float; all else is as good as in double precision, so that integers come out exact.
template <int step, class S, class T> double wing(const T* table, const S* x, uint64_t p, const Steps& steps) {
    using F = Vec<float>;
    using D = Vec<double>;
    const uint64_t q = steps.each;
    Vec<uint32_t> part(uint32_t(p), uint32_t(p + q), uint32_t(p + 2 * q), uint32_t(p + 3 * q));
    const Vec<uint32_t> onward(uint32_t(4 * q));
    D low = 0., high = 0.;
    for (; p < steps.fours; p += 4 * q, x += 4 * step, part = part + onward) {
        const Pairs taps = pairs(table, {p, p + q, p + 2 * q, p + 3 * q});
        const F more = toFloat(as<int32_t>(part >> 8)) * F(0x1p-24f) * (taps.next - taps.here);
        const S* from = step > 0 ? x : x - 3;
        if constexpr (std::is_same_v<S, float>) {
            const F samples = step > 0 ? F::load(from) : reverse(F::load(from));
            const F products = samples * (taps.here + more);
            low = low + lowToDouble(products), high = high + highToDouble(products);
        } else {
            Vec<int32_t> samples = widenLow(Vec<int16_t>(_mm_loadu_si64(from)));
            if (step < 0) samples = _mm_shuffle_epi32(samples, 0x1B);
            low = low + lowToDouble(samples) * (lowToDouble(taps.here) + lowToDouble(more));
            high = high + highToDouble(samples) * (highToDouble(taps.here) + highToDouble(more));
        }
    }
    low = low + high;
    double sum = low[0] + low[1];
    for (; p < steps.end; p += q, x += step) {
        auto tap = anywhere(table + (p >> 32));
        const double here = tap[0], next = tap[1];
        sum += *anywhere(x) * (here + double(uint32_t(p)) * 0x1p-32 * (next - here));
    }
    return sum;
}

template <class T, class S>
ZolResult resample(const S* src, int len, S* dst, double factor, double gain, double* time, int* outLen,
                   const Header& plan, const T* table) {
    const double begin = *time, slower = std::min(factor, 1.);
    if (!(begin >= -0x1p31 && begin < 0x1p31)) return zolErrBadLength;
    const double end = double(len) + std::trunc(begin), each = 1 / factor;
    const double farthest = std::max(std::fabs(begin), std::fabs(end));
    const Steps steps(plan.perSample * slower, plan.taps);
    // The time must move on, and so must the place in the table.
    if (farthest + 0.5 / factor == farthest || !steps.each || (end - begin) * factor >= 0x1p31) return zolErrBadLength;
    S* out = dst;
    double t = begin;
    for (; t < end; t += each, ++out) {
        const double whole = std::floor(t);
        const S* x = src + ptrdiff_t(whole);
        const uint64_t p = uint64_t((t - whole) * (plan.perSample * slower * 0x1p32) + 0.5);
        const double sum = wing<-1>(table, x, p, steps) + wing<1>(table, x + 1, steps.each - p, steps);
        *anywhere(out) = toSample<S>(sum * (gain * slower));
    }
    *time = t, *outLen = int(out - dst);
    return zolOk;
}

template <class S, class Plan>
ZolResult resample(const S* src, int len, S* dst, double factor, float norm, double* time, int* outLen,
                   const Plan* plan) {
    if (ZolResult bad = firstError(pointers(plan, time, src, dst, outLen),
                                   require(factor > 0 && factor <= std::numeric_limits<double>::max(), zolErrBadLength),
                                   length(len))) return bad;
    Header header;
    copy(headerOf(plan), &header, 1);
    const double gain = double(header.gain) * norm;
    auto run = [&](auto* table) { return resample(src, len, dst, factor, gain, time, outLen, header, table); };
    if constexpr (std::is_same_v<S, int16_t>)
        if (header.shortTaps) return run(reinterpret_cast<const int16_t*>(headerOf(plan) + 1));
    return run(reinterpret_cast<const float*>(headerOf(plan) + 1));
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
