#include "core/convert.h"
#include "core/flatten.h"
#include "core/float_mode.h"
#include "core/scalar.h"

namespace {

Vec<int32_t> highWords(Vec<float> a) { return as<int32_t>(a); }
Vec<int32_t> highWords(Vec<double> a, Vec<double> b) { return as<int32_t>(odds(as<float>(a), as<float>(b))); }

// The processor converts what doesn't fit in 32 bits, and a NaN, to INT32_MIN. Puts the nearer bound there, or what a
// NaN is to become.
template <class S> [[gnu::always_inline]] inline
Block<int32_t, 16> corrected(Block<int32_t, 16> r, const Block<S, 16>& x, NaN nan) {
    const Vec<int32_t> lowest(INT32_MIN), highest(INT32_MAX);
    auto bounds = mappedTo32(x, [&](auto... v) { return (highWords(v...) >> 31) ^ highest; });
    auto isNaN = mappedTo32(x, [](auto... v) { return highWords(as<typename decltype(v)::Lane>(v != v)...); });
#pragma GCC unroll 4
    for (size_t i = 0; i < 4; ++i) {
        if (nan != NaN::bySign) {
            Vec<int32_t> result = nan == NaN::zero ? Vec<int32_t>(0) : nan == NaN::lowest ? lowest : highest;
            bounds[i] = select(isNaN[i], result, bounds[i]);
        }
        r[i] = select(r[i] == lowest, bounds[i], r[i]);
    }
    return r;
}

// Expects round-to-nearest mode. If `careful`, also looks for what doesn't fit in 32 bits.
template <RoundMode mode, bool scaled, bool careful, class S, class D>
FLATTEN void run(const S* src, D* dst, size_t n, S scale, NaN nan) {
    const Vec<S> factor(scale), half(belowHalf<S>);
    eachBlock<16, 2>(n, [=](const Block<S, 16>& in) {
        auto x = mapped(in, [=](Vec<S> v) { return scaled ? v * factor : v; });
        auto r = mappedTo32(x, [&](auto... v) {
            if constexpr (mode == roundNearest) return toInt(v...);
            else if constexpr (mode == roundZero) return truncate(v...);
            else return truncate(v + copySign(half, v)...);
        });
        if constexpr (careful)
            if (any(min(min(r[0], r[1]), min(r[2], r[3])) == Vec<int32_t>(INT32_MIN))) [[unlikely]]
                r = corrected(r, x, nan);
        return narrowed<D>(r);
    }, dst, src);
}

}  // namespace

template <class S, class D>
void toIntegers(const S* src, D* dst, size_t n, RoundMode rnd, int scaleFactor, NaN nan) {
    constexpr uint32_t all = FloatMode::rounding | FloatMode::denormals | FloatMode::masks | FloatMode::invalid;
    FloatMode mode(FloatMode::masks, all);
    if constexpr (sizeof(S) == 4)
        if (scaleFactor < -126 || scaleFactor > 126)  // more than a float can scale by
            return convertVia<double>(src, dst, n, toFloats<float, double>, [=](const double* x, D* y, size_t m) {
                toIntegers(x, y, m, rnd, scaleFactor, nan);
            });
    scaleFactor = std::clamp(scaleFactor, -1008, 1022);
    auto convert = [&]<bool careful>() {
        auto pick = [&]<bool scaled>() {
            return rnd == roundNearest ? run<roundNearest, scaled, careful, S, D>
                 : rnd == roundZero    ? run<roundZero, scaled, careful, S, D>
                                       : run<roundFin, scaled, careful, S, D>;
        };
        auto f = scaleFactor == 0 ? pick.template operator()<false>() : pick.template operator()<true>();
        f(src, dst, n, powerOfTwo<S>(-scaleFactor), nan);
    };
    // What doesn't fit in 32 bits raises the invalid flag. As long as it stays down, as with all sensible data, no
    // result needs a second look. Reading the flag takes as long as some hundred elements.
    if (n >= 256 && apart(src, n, dst, n)) {
        convert.template operator()<false>();
        if (!mode.raised(FloatMode::invalid)) return;
    }
    convert.template operator()<true>();
}
template void toIntegers(const float*, int8_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const float*, uint8_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const float*, int16_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const float*, uint16_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const float*, int32_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const double*, int8_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const double*, uint8_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const double*, int16_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const double*, uint16_t*, size_t, RoundMode, int, NaN);
template void toIntegers(const double*, int32_t*, size_t, RoundMode, int, NaN);
