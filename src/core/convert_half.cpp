// IEEE half precision, held as its bits.
#include <cmath>

#include "core/convert.h"
#include "core/float_mode.h"

namespace {

// A half's exponent and fraction are those of a float 2^112 times smaller, 13 bits further down.
constexpr int fractionBits = 13;
constexpr float rebias = 0x1p112f;
constexpr float leastNormal = 0x1p-14f;

// The size of a number as a half, if that is normal or 0; for a NaN perhaps more than 15 bits.
template <RoundMode mode> Vec<int32_t> normalHalf(Vec<float> size) {
    auto rebiased = [](Vec<float> x) {
        return as<uint32_t>(subSaturated(as<uint16_t>(x), as<uint16_t>(Vec<uint32_t>(112 << 23))));
    };
    Vec<uint32_t> bits;
    if constexpr (mode == roundNearest) {
        bits = rebiased(min(65536.0f, size));  // a NaN stays large
        bits = (bits + (bits >> fractionBits & 1u) + 0xFFFu) >> fractionBits;
    } else {
        Vec<float> special = size + size;  // quiets signalling NaNs
        bits = select(size < Vec<float>(INFINITY), rebiased(min(0x1.fffffep15f, size)), as<uint32_t>(special));
        bits = bits >> fractionBits & 0x7FFFu;
    }
    return as<int32_t>(bits);
}

// The same for all halves. Subnormal ones are rounded first to the 13 further bits that a subnormal float
// would keep; computing with such floats would take far longer.
template <RoundMode mode> Vec<int32_t> anyHalf(Vec<float> size) {
    Vec<float> least = leastNormal, fine = (size + least) - least;
    return select(size < least, toInt(fine * Vec<float>(0x1p24f)), normalHalf<mode>(size));
}

template <RoundMode mode, class S> void narrowToHalf(const S* src, uint16_t* dst, size_t n) {
    eachBlock<8>(n, [](const Block<S, 8>& x) {
        auto f = widened<float>(x);
        Vec<float> a = abs(f[0]), b = abs(f[1]);
        auto signs = narrow<int16_t>(as<int32_t>(f[0]), as<int32_t>(f[1])) & INT16_MIN;
        auto half = [=](Vec<int32_t> a, Vec<int32_t> b) {
            return Block<uint16_t, 8>{as<uint16_t>(signs | narrow<int16_t>(a, b))};
        };
        if constexpr (std::is_same_v<S, float>)
            if (any(min(as<int32_t>(a), as<int32_t>(b)) < as<int32_t>(Vec<float>(leastNormal)))) [[unlikely]]
                return half(anyHalf<mode>(a), anyHalf<mode>(b));
        return half(normalHalf<mode>(a), normalHalf<mode>(b));
    }, dst, src);
}

}  // namespace

template <class S> void toHalf(const S* src, uint16_t* dst, size_t n, RoundMode rnd) {
    FloatMode mode(FloatMode::masks | (rnd == roundNearest ? 0 : FloatMode::towardsZero));
    if (rnd == roundNearest) narrowToHalf<roundNearest>(src, dst, n);
    else narrowToHalf<roundZero>(src, dst, n);
}
template void toHalf(const float*, uint16_t*, size_t, RoundMode);
template void toHalf(const int16_t*, uint16_t*, size_t, RoundMode);

void fromHalf(const uint16_t* src, float* dst, size_t n) {
    eachBlock<8, 4>(n, [](Block<uint16_t, 8> x) {
        auto half = as<int16_t>(x[0]);
        auto special = (half & 0x7C00) == Vec<int16_t>(0x7C00);  // infinities and NaN
        auto upper = (half >> 3 & int16_t(0x8FFF)) | (special & 0x7F80), lower = half << fractionBits;
        auto value = [](Vec<int16_t> bits) { return as<float>(bits) * Vec<float>(rebias); };
        return Block<float, 8>{value(interleaveLow(lower, upper)), value(interleaveHigh(lower, upper))};
    }, dst, src);
}
