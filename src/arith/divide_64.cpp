// 64-bit integers divided by a constant, which is a product with its reciprocal.
#include <algorithm>
#include <bit>

#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"

ENTRY(ZolResult, zolsDivC_64s_ISfs)(int64_t val, int64_t* pSrcDst, uint32_t len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrcDst), length(len))) return bad;
    if (val == 0) {
        each(len, [](int64_t x) { return x > 0 ? INT64_MAX : x < 0 ? INT64_MIN : 0; }, pSrcDst, pSrcDst);
        return zolWarnZeroDivisor;
    }
    // 2^digits / size, in 62 bits and one more where that rounds up; results depend on this very value.
    uint64_t size = val < 0 ? -uint64_t(val) : uint64_t(val);
    int digits = 62 + std::bit_width(size - 1);
    uint64_t twice = uint64_t(((unsigned __int128)(1) << (digits + 1)) / size);
    int64_t reciprocal = int64_t(twice / 2 + twice % 2);
    zolsMulC_64s_ISfs(val < 0 ? -reciprocal : reciprocal, pSrcDst, len, std::clamp(scaleFactor, -999, 999) + digits);
    return zolOk;
}
