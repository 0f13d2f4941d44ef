// The largest and the smallest elements, with and without their places, and what they measure.
#include "stats/extremes.h"

#include "core/checks.h"
#include "core/entry.h"

namespace {

// Finds the largest and the smallest element, by value or by magnitude, and on request the index
// where it stands first. Each entry checks its arguments, then calls extremes with its rules, its
// function of an element and a flag that asks for the index. Results come back in the order of the
// rules, so the range entries get the minimum first.
constexpr auto itself = [](auto x) { return x; };
// The result is stored as T, and int16_t has no 32768 for the magnitude of -32768, hence the
// saturating form.
constexpr auto magnitude = [](auto x) { return absSaturated(x); };

// The rule can't be deduced from the arguments, so callers name it first and leave T and F to the
// compiler.
template <class Rule, class T, class F> ZolResult extreme(const T* pSrc, int len, T* pValue, F f) {
    if (ZolResult bad = firstError(pointers(pSrc, pValue), length(len))) return bad;
    *pValue = extremes<false, Rule>(size_t(len), f, pSrc)[0].value;
    return zolOk;
}
// Of equal extremes the first one counts: {3, 7, 7} gives 7 at index 1.
template <class Rule, class T, class F> ZolResult place(const T* pSrc, int len, T* pValue, int* pIndx, F f) {
    // A null pIndx is no error here. It means that only the value is wanted, which also saves the
    // search for the index.
    if (!pIndx) return extreme<Rule>(pSrc, len, pValue, f);
    if (ZolResult bad = firstError(pointers(pSrc, pValue), length(len))) return bad;
    auto [found] = extremes<true, Rule>(size_t(len), f, pSrc);
    *pValue = found.value, *pIndx = int(found.index);
    return zolOk;
}

// Both pointers may be the same: then the minimum stays there, for uint32_t the maximum.
template <class T> void write(T least, T most, T* pMin, T* pMax) {
    *pMax = most, *pMin = least;
    // With two different addresses this stores the same value again. With one address, {2, 9}
    // leaves 9 here and 2 for the other types.
    if (std::is_same_v<T, uint32_t>) *pMax = most;
}

}  // namespace

// Inside this macro max and min stand for the names of the entries, so its body can't call the
// functions that are called so.
#define EXTREMES(max, maxIndx, min, minIndx, T, f) \
    ENTRY(ZolResult, max)(const T* pSrc, int len, T* pMax) { return extreme<Larger>(pSrc, len, pMax, f); } \
    ENTRY(ZolResult, min)(const T* pSrc, int len, T* pMin) { return extreme<Smaller>(pSrc, len, pMin, f); } \
    ENTRY(ZolResult, maxIndx)(const T* pSrc, int len, T* pMax, int* pIndx) { \
        return place<Larger>(pSrc, len, pMax, pIndx, f); \
    } \
    ENTRY(ZolResult, minIndx)(const T* pSrc, int len, T* pMin, int* pIndx) { \
        return place<Smaller>(pSrc, len, pMin, pIndx, f); \
    }
EXTREMES(zolsMax_16s, zolsMaxIndx_16s, zolsMin_16s, zolsMinIndx_16s, int16_t, itself)
EXTREMES(zolsMax_32s, zolsMaxIndx_32s, zolsMin_32s, zolsMinIndx_32s, int32_t, itself)
EXTREMES(zolsMax_32f, zolsMaxIndx_32f, zolsMin_32f, zolsMinIndx_32f, float, itself)
EXTREMES(zolsMax_64f, zolsMaxIndx_64f, zolsMin_64f, zolsMinIndx_64f, double, itself)
EXTREMES(zolsMaxAbs_16s, zolsMaxAbsIndx_16s, zolsMinAbs_16s, zolsMinAbsIndx_16s, int16_t, magnitude)
EXTREMES(zolsMaxAbs_32s, zolsMaxAbsIndx_32s, zolsMinAbs_32s, zolsMinAbsIndx_32s, int32_t, magnitude)
EXTREMES(zolsMaxAbs_32f, zolsMaxAbsIndx_32f, zolsMinAbs_32f, zolsMinAbsIndx_32f, float, magnitude)
EXTREMES(zolsMaxAbs_64f, zolsMaxAbsIndx_64f, zolsMinAbs_64f, zolsMinAbsIndx_64f, double, magnitude)

#define RANGE(minMax, minMaxIndx, T) \
    ENTRY(ZolResult, minMax)(const T* pSrc, int len, T* pMin, T* pMax) { \
        if (ZolResult bad = firstError(pointers(pSrc, pMin, pMax), length(len))) return bad; \
        auto [least, most] = extremes<false, Smaller, Larger>(size_t(len), itself, pSrc); \
        write(least.value, most.value, pMin, pMax); \
        return zolOk; \
    } \
    ENTRY(ZolResult, minMaxIndx)(const T* pSrc, int len, T* pMin, int* pMinIndx, T* pMax, int* pMaxIndx) { \
        if (ZolResult bad = firstError(pointers(pSrc, pMin, pMinIndx, pMax, pMaxIndx), length(len))) return bad; \
        auto [least, most] = extremes<true, Smaller, Larger>(size_t(len), itself, pSrc); \
        write(least.value, most.value, pMin, pMax); \
        *pMinIndx = int(least.index), *pMaxIndx = int(most.index); \
        return zolOk; \
    }
RANGE(zolsMinMax_8u, zolsMinMaxIndx_8u, uint8_t)
RANGE(zolsMinMax_16u, zolsMinMaxIndx_16u, uint16_t)
RANGE(zolsMinMax_16s, zolsMinMaxIndx_16s, int16_t)
RANGE(zolsMinMax_32u, zolsMinMaxIndx_32u, uint32_t)
RANGE(zolsMinMax_32s, zolsMinMaxIndx_32s, int32_t)
RANGE(zolsMinMax_32f, zolsMinMaxIndx_32f, float)
RANGE(zolsMinMax_64f, zolsMinMaxIndx_64f, double)
