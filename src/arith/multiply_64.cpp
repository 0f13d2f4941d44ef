// Products of 64-bit integers and a constant.
#include <algorithm>
#include <cmath>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

using Wide = unsigned __int128;

uint64_t magnitude(int64_t x) { return x < 0 ? -uint64_t(x) : uint64_t(x); }

// To nearest, ties to even; `lost` is the fraction, in units of 2^-64.
uint64_t rounded(uint64_t quotient, uint64_t lost) { return quotient + (lost > (uint64_t(1) << 63) - quotient % 2); }

// The sizes of results, from the halves of a product; bit 63 is set in all that are too large. Signs, roundings and
// limits are as good as random: nothing here may branch on them.
struct SizeUp {
    int bits;
    uint64_t operator()(uint64_t high, uint64_t low) const {
        return low << bits | uint64_t(high != 0 || low > uint64_t(INT64_MAX) >> bits) << 63;
    }
};
struct SizeDown {  // by 1 to 63 bits
    int s;
    uint64_t operator()(uint64_t high, uint64_t low) const {
        return rounded(high << (64 - s) | low >> s, low << (64 - s)) | uint64_t(high >> (s - 1) != 0) << 63;
    }
};
struct SizeFarDown {  // by 64 bits and `more`; the upper 64 of the lost bits decide the rounding
    int more;
    uint64_t operator()(uint64_t high, uint64_t low) const {
        return rounded(high >> more, high << 1 << (63 - more) | low >> more);
    }
};

}  // namespace

ENTRY(ZolResult, zolsMulC_64s_ISfs)(int64_t val, int64_t* pSrcDst, uint32_t len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrcDst), length(len))) return bad;
    auto multiply = [=](auto scaled) {
        each(len, [=](int64_t x) {
            Wide product = Wide(magnitude(x)) * magnitude(val);
            uint64_t sign = uint64_t((x ^ val) >> 63), size = scaled(uint64_t(product >> 64), uint64_t(product));
            return int64_t((std::min(size, INT64_MAX - sign) ^ sign) - sign);
        }, pSrcDst, pSrcDst);
    };
    if (scaleFactor >= 0 && scaleFactor < 63 && val == int64_t(1) << scaleFactor) return zolOk;  // nothing changes
    if (val == 0 || scaleFactor > 126) zero(pSrcDst, len);
    else if (scaleFactor >= 64) multiply(SizeFarDown{scaleFactor - 64});
    else if (scaleFactor > 0) multiply(SizeDown{scaleFactor});
    else if (scaleFactor < 0) multiply(SizeUp{-std::max(scaleFactor, -63)});
    else each(len, [=](int64_t x) {
        int64_t product;
        return __builtin_mul_overflow(x, val, &product) ? INT64_MAX ^ (x ^ val) >> 63 : product;
    }, pSrcDst, pSrcDst);
    return zolOk;
}

// The constant's bits as a whole number and its exponent as part of the scale factor. Infinities and
// NaN are read the same way, NaN as a negative one. The sign is a bit too: a subnormal constant may
// compare equal to 0.
ENTRY(ZolResult, zolsMulC_64f64s_ISfs)(double val, int64_t* pSrcDst, uint32_t len, int scaleFactor) {
    int64_t bits;
    memcpy(&bits, &val, sizeof bits);
    int64_t exponent = bits >> 52 & 0x7FF, digits = bits & ((int64_t(1) << 52) - 1);
    if (exponent > 0) digits += int64_t(1) << 52;
    int64_t scale = scaleFactor + (1075 - std::max<int64_t>(exponent, 1));
    if (bits < 0 || std::isnan(val)) digits = -digits;
    return zolsMulC_64s_ISfs(digits, pSrcDst, len, int(std::clamp<int64_t>(scale, -99, 999)));
}
