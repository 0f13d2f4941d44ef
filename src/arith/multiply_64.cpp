// Products of 64-bit integers and a constant.
#include <algorithm>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

using Wide = unsigned __int128;

uint64_t magnitude(int64_t x) { return x < 0 ? -uint64_t(x) : uint64_t(x); }

// Sizes of results are rounded, then signed; 2^63 stands for all that is larger.
constexpr uint64_t largest = uint64_t(1) << 63;

struct ScaledDown {
    int s;
    uint64_t operator()(Wide product) const {
        Wide quotient = product >> s;
        if (quotient >= largest) return largest;
        // Of what is lost, the upper 64 bits decide.
        uint64_t lost = uint64_t(s > 64 ? product >> (s - 64) : product << (64 - s)), half = uint64_t(1) << 63;
        return uint64_t(quotient) + (lost > half || (lost == half && quotient % 2 != 0));
    }
};
struct ScaledUp {
    int bits;
    uint64_t operator()(Wide product) const { return product > largest >> bits ? largest : uint64_t(product) << bits; }
};

}  // namespace

ENTRY(ZolResult, zolsMulC_64s_ISfs)(int64_t val, int64_t* pSrcDst, uint32_t len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrcDst), length(len))) return bad;
    auto multiply = [=](auto scaled) {
        each(pSrcDst, pSrcDst, len, [=](int64_t x) {
            uint64_t size = scaled(Wide(magnitude(x)) * magnitude(val));
            return (x < 0) != (val < 0) ? int64_t(-size) : int64_t(std::min(size, uint64_t(INT64_MAX)));
        });
    };
    if (val == 0 || scaleFactor > 126) zero(pSrcDst, len);
    else if (scaleFactor > 0) multiply(ScaledDown{scaleFactor});
    else if (scaleFactor < 0 || val != 1) multiply(ScaledUp{-std::max(scaleFactor, -63)});
    return zolOk;
}

// The constant's bits as a whole number and its exponent as part of the scale factor. Infinities and
// NaN are read the same way, NaN as a negative one.
ENTRY(ZolResult, zolsMulC_64f64s_ISfs)(double val, int64_t* pSrcDst, uint32_t len, int scaleFactor) {
    int64_t bits;
    memcpy(&bits, &val, sizeof bits);
    int64_t exponent = bits >> 52 & 0x7FF, digits = bits & ((int64_t(1) << 52) - 1);
    if (exponent > 0) digits += int64_t(1) << 52;
    int64_t scale = scaleFactor + (1075 - std::max<int64_t>(exponent, 1));
    return q5_zolsMulC_64s_ISfs(val > 0 ? digits : -digits, pSrcDst, len, int(std::clamp<int64_t>(scale, -99, 999)));
}
