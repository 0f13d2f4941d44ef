// Sorts of values by comparison.
#include "core/checks.h"
#include "core/entry.h"
#include "sort/bytes.h"
#include "sort/keys.h"
#include "sort/sort_keys.h"

// Sorts an array in place, ascending or descending, through entry points made for each element
// type. The pointer and length are checked first, then single bytes go to a sort of their own and
// wider elements are sorted as signed integer keys.
template <bool descending, class T> static ZolResult sort(T* samples, int len) {
    if (ZolResult bad = firstError(pointers(samples), length(len))) return bad;
    // The lambda leaves the key type open, so sortAsKeys can pass whatever keys it makes of the
    // samples.
    if constexpr (sizeof(T) == 1) sortBytes<descending>(samples, size_t(len));
    else sortAsKeys<descending>(samples, size_t(len), [](auto* keys, size_t n) { sortKeys(keys, n); });
    return zolOk;
}

#define SORT(ascending, descending, T) \
    ENTRY_WITH_CALLS(ZolResult, ascending)(T* pSrcDst, int len) { return sort<false>(pSrcDst, len); } \
    ENTRY_WITH_CALLS(ZolResult, descending)(T* pSrcDst, int len) { return sort<true>(pSrcDst, len); }
SORT(zolsSortAscend_8u_I, zolsSortDescend_8u_I, uint8_t)
SORT(zolsSortAscend_16s_I, zolsSortDescend_16s_I, int16_t)
SORT(zolsSortAscend_16u_I, zolsSortDescend_16u_I, uint16_t)
SORT(zolsSortAscend_32s_I, zolsSortDescend_32s_I, int32_t)
SORT(zolsSortAscend_32f_I, zolsSortDescend_32f_I, float)
SORT(zolsSortAscend_64f_I, zolsSortDescend_64f_I, double)
