// Integers to floating point, and between its two widths. In the caller's rounding mode, which matters to few.
#include <optional>

#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "core/scalar.h"

namespace {

template <class S, class D> ZolResult convert(const S* src, D* dst, int64_t len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    toFloats(src, dst, size_t(len));
    return zolOk;
}

// Scale factors beyond the limits act as the limits: between them every product is a normal number.
template <int least, int most, class S, class D>
ZolResult convertScaled(const S* src, D* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    const Vec<D> factor(powerOfTwo<D>(-std::clamp(scaleFactor, least, most)));
    auto scaled = [=](const auto& x) { return mapped(widened<D>(x), [=](Vec<D> v) { return v * factor; }); };
    eachBlock<perBlock<S, D>, perRound<S, D>>(size_t(len), scaled, dst, src);
    return zolOk;
}

// What lies beyond the largest float, and a NaN, becomes that bound, itself rounded in the caller's mode.
ZolResult convertClamped(const double* src, float* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    std::optional<FloatMode> masked;  // for callers who trap overflows, which are none here
    if (~_mm_getcsr() & FloatMode::masks) masked.emplace(FloatMode::masks, FloatMode::masks);
    const Vec<double> largest = held(Vec<double>(3.402823466e+38));  // not rounded by the compiler
    const Vec<float> most = toFloat(largest, largest), least = toFloat(-largest, -largest);
    eachBlock<4>(size_t(len), [=](Block<double, 4> x) {
        // The bits of negative floats grow with their size. So integer lanes can hold the second bound,
        // where there is room beside the conversions.
        auto held = min(as<uint32_t>(min(toFloat(x[0], x[1]), most)), as<uint32_t>(least));
        return Block<float, 4>{as<float>(held)};
    }, dst, src);
    return zolOk;
}

}  // namespace

#define TO_FLOAT(name, S, D, Length) \
    ENTRY(ZolResult, name)(const S* pSrc, D* pDst, Length len) { return convert(pSrc, pDst, len); }
TO_FLOAT(zolsConvert_8s32f, int8_t, float, int)
TO_FLOAT(zolsConvert_8u32f, uint8_t, float, int)
TO_FLOAT(zolsConvert_16s32f, int16_t, float, int)
TO_FLOAT(zolsConvert_16u32f, uint16_t, float, int)
TO_FLOAT(zolsConvert_32s32f, int32_t, float, int)
TO_FLOAT(zolsConvert_32s64f, int32_t, double, int)
TO_FLOAT(zolsConvert_64s64f, int64_t, double, uint32_t)
TO_FLOAT(zolsConvert_32f64f, float, double, int)

#define TO_FLOAT_SCALED(name, S, D, least, most)                               \
    ENTRY(ZolResult, name)(const S* pSrc, D* pDst, int len, int scaleFactor) { \
        return convertScaled<least, most>(pSrc, pDst, len, scaleFactor);       \
    }
TO_FLOAT_SCALED(zolsConvert_16s32f_Sfs, int16_t, float,   -112, 126)
TO_FLOAT_SCALED(zolsConvert_32s32f_Sfs, int32_t, float,    -96, 126)
TO_FLOAT_SCALED(zolsConvert_16s64f_Sfs, int16_t, double, -1008, 1022)
TO_FLOAT_SCALED(zolsConvert_32s64f_Sfs, int32_t, double,  -992, 1022)

ENTRY(ZolResult, zolsConvert_64f32f)(const double* pSrc, float* pDst, int len) {
    return convertClamped(pSrc, pDst, len);
}
