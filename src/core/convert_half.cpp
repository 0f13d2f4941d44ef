// IEEE half precision, held as its bits.
#include <cmath>

#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/float_mode.h"

namespace {

// A half's exponent and fraction are those of a float 2^112 times smaller, 13 bits further down.
constexpr int fractionBits = 13;
constexpr float rebias = 0x1p112f;

template <RoundMode mode> Vec<int32_t> halfBits(Vec<float> x) {
    Vec<float> size = abs(x);
    Vec<uint32_t> bits;
    if constexpr (mode == roundNearest) {
        bits = as<uint32_t>(min(65536.0f, size) * Vec<float>(1 / rebias));  // a NaN stays one
        bits = min((bits + (bits >> fractionBits & 1u) + 0xFFFu) >> fractionBits, 0x7FFFu);
    } else {
        size = select(size < Vec<float>(INFINITY), min(0x1.fffffep15f, size), size);
        bits = as<uint32_t>(size * Vec<float>(1 / rebias)) >> fractionBits & 0x7FFFu;
    }
    return as<int32_t>(bits | (as<uint32_t>(x) >> 31 << 15));
}

template <RoundMode mode, class S> void narrowToHalf(const S* src, uint16_t* dst, size_t n) {
    eachBlock<8>(n, [](const Block<S, 8>& x) {
        auto f = widened<float>(x);
        return Block<uint16_t, 8>{narrow<uint16_t>(halfBits<mode>(f[0]), halfBits<mode>(f[1]))};
    }, dst, src);
}

Vec<float> fromBits(Vec<int32_t> half) {  // sign-extended
    auto bits = half << fractionBits & 0x0FFFE000;
    auto special = (bits > Vec<int32_t>(0x0F7FE000)) & 0x7F800000;
    return as<float>(bits | special | (half & INT32_MIN)) * Vec<float>(rebias);
}

}  // namespace

void toHalf(const float* src, uint16_t* dst, size_t n, RoundMode rnd) {
    // The mode serves subnormal results, which the multiplication rounds first.
    FloatMode mode(FloatMode::masks | (rnd == roundNearest ? 0 : FloatMode::towardsZero));
    if (rnd == roundNearest) narrowToHalf<roundNearest>(src, dst, n);
    else narrowToHalf<roundZero>(src, dst, n);
}

void fromHalf(const uint16_t* src, float* dst, size_t n) {
    eachBlock<8>(n, [](Block<uint16_t, 8> x) {
        auto half = widened<int32_t>(Block<int16_t, 8>{as<int16_t>(x[0])});
        return Block<float, 8>{fromBits(half[0]), fromBits(half[1])};
    }, dst, src);
}

namespace {

// Half away from zero is refused; every other mode is one of the two.
ZolResult supported(RoundMode rnd) { return require(rnd != roundFin, zolErrRoundModeUnsupported); }

}  // namespace

ENTRY(ZolResult, zolsConvert_16f32f)(const uint16_t* pSrc, float* pDst, int len) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len))) return bad;
    fromHalf(pSrc, pDst, size_t(len));
    return zolOk;
}
ENTRY(ZolResult, zolsConvert_32f16f)(const float* pSrc, uint16_t* pDst, int len, RoundMode rnd) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), supported(rnd))) return bad;
    toHalf(pSrc, pDst, size_t(len), rnd);
    return zolOk;
}
ENTRY(ZolResult, zolsConvert_16s16f)(const int16_t* pSrc, uint16_t* pDst, int len, RoundMode rnd) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), supported(rnd))) return bad;
    if (rnd == roundNearest) narrowToHalf<roundNearest>(pSrc, pDst, size_t(len));
    else narrowToHalf<roundZero>(pSrc, pDst, size_t(len));
    return zolOk;
}
ENTRY(ZolResult, zolsConvert_16f16s_Sfs)(const uint16_t* pSrc, int16_t* pDst, int len, RoundMode rnd, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len), supported(rnd))) return bad;
    FloatMode mode;
    convertVia<float>(pSrc, pDst, size_t(len), fromHalf, [=](const float* x, int16_t* y, size_t n) {
        toIntegers(x, y, n, rnd == roundNearest ? roundNearest : roundZero, scaleFactor);
    });
    return zolOk;
}
