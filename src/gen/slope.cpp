// Straight lines.
#include <cmath>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "gen/from_index.h"
#include "zols/generate.h"

// Fills an array with offset + i * slope for sample i. A zero slope on an integer type is settled
// once and filled in; other cases go through fromIndex, where each sample comes from its own
// index, so errors don't add up along the array.
template <class D, class T> static ZolResult slope(D* dst, int len, T offset, T slope) {
    if (ZolResult bad = firstError(pointers(dst), length(len))) return bad;
    if constexpr (std::is_integral_v<D>) {
        if (slope == 0) {  // a constant is rounded half away from zero
            using Limits = std::numeric_limits<D>;
            // Not by std::round: what clang makes of it is right only where the caller rounds to nearest.
            const T whole = std::trunc(offset);
            // 2.5 has whole = 2 and a rest of 0.5, so it becomes 3; -2.5 becomes -3.
            const T v = std::abs(offset - whole) < T(0.5) ? whole : whole + std::copysign(T(1), offset);
            // The bounds are compared before the cast, since D(v) is undefined out of range. A NaN
            // fails both tests and gives the lowest value.
            fill(v >= T(Limits::max()) ? Limits::max() : v > T(Limits::min()) ? D(v) : Limits::min(), dst, size_t(len));
            return zolOk;
        }
    }
    using V = Vec<double>;
    fromIndex(
        dst, size_t(len),
        [ a = V(double(offset)), b = V(double(slope)) ](V i) __attribute__((always_inline)) { return a + i * b; });
    return zolOk;
}

#define SLOPE(name, D, T) \
    ENTRY_WITH_CALLS(ZolResult, name)(D* pDst, int len, T offset, T slope) { return ::slope(pDst, len, offset, slope); }
SLOPE(zolsVectorSlope_8u, uint8_t, float)
SLOPE(zolsVectorSlope_16u, uint16_t, float)
SLOPE(zolsVectorSlope_16s, int16_t, float)
SLOPE(zolsVectorSlope_32f, float, float)
SLOPE(zolsVectorSlope_32u, uint32_t, double)
SLOPE(zolsVectorSlope_32s, int32_t, double)
SLOPE(zolsVectorSlope_64f, double, double)
