/*
 * Times conversions between number formats against the loops one would write by hand, and for
 * float to int16_t also against SSE intrinsics and VOLK. Macros turn a name, two types, a data
 * range and an expression into a benchmark; the expression becomes a lambda that the shared loop
 * applies to the elements. Helpers round, shift and saturate in the source's type or a wider one
 * before the result is narrowed. Packed 24-bit samples have macros of their own, as they take
 * three bytes an element.
 */
#include <nmmintrin.h>
#include <volk/volk.h>
#include <volk/volk_32f_s32f_convert_16i.h>

#include <algorithm>
#include <bit>
#include <cmath>

#include "bench.h"

namespace {

// Elements whose wider vector lies in the first-level cache, in the second, in memory.
template <class S, class D> std::vector<Size> perWider() {
    // The wider type sets the element count, so neither vector outgrows the intended cache level.
    // For float to uint8_t it is float, giving 2048, 32768 and 16777216 elements.
    return perVector<std::conditional_t<(sizeof(S) > sizeof(D)), S, D>>();
}

// op is a template parameter, so a lambda can be inlined and the loop vectorised; a function
// pointer could leave a call for every element.
template <class S, class D, class Op> void loop(const S* s, D* d, size_t n, Op op) {
#pragma GCC ivdep
    for (size_t i = 0; i < n; ++i) d[i] = op(s[i]);
}
// Clamps while x still has its source type, because the cast comes too late for that: a float out
// of range is undefined behaviour and a wide integer would wrap. 300.0 becomes 255 for uint8_t.
template <class D, class S> D held(S x) {
    using L = std::numeric_limits<D>;
    return D(std::clamp(x, S(L::min()), S(L::max())));
}
// Divides by 2^by and rounds halves to even. by must be at least 1, since the bias of half a unit
// less one makes no sense without a shift, and X needs headroom for that bias. With by = 1, 3
// gives (3 + 1 + 1 - 1) >> 1 = 2, and 5 gives (5 + 0 + 1 - 1) >> 1 = 2.
template <class X> X shifted(X x, int by) { return (x + (x >> by & 1) + (X(1) << by >> 1) - 1) >> by; }

// A scale factor that the compiler can't build into a rival's loop.
int atRunTime(int scaleFactor) {
    // The volatile read happens once in each timed call, when the lambda is built, so inside the
    // loop the shift is a constant held in a register or on the stack.
    volatile int s = scaleFactor;
    return s;
}

// A function of the library beside the loop that one would write; `by` is the scale factor, if any. The
// last arguments follow the length.
#define CONVERT(name, S, D, low, high, op, ...) SCALED(name, S, D, low, high, 0, op, __VA_ARGS__)
// op is an expression, not a function: it sees the element as x and the scale factor as by, and
// its value is converted to D. The (void) silences the warning where by goes unused. __VA_OPT__
// adds its comma only if further arguments exist, so zolsConvert_8s32f is called with (s, d, n)
// and zolsConvert_16s32f_Sfs with (s, d, n, 15).
#define SCALED(name, S, D, low, high, scaleFactor, op, ...)                                                      \
    BENCH(name, perWider<S, D>()) {                                                                              \
        auto s = data<S>(n, low, high);                                                                          \
        auto d = data<D>(n);                                                                                     \
        ours([=](auto* convert) { return [=] { convert(s, d, int(n) __VA_OPT__(, ) __VA_ARGS__); }; });          \
        rival("loop", [=] { loop(s, d, n, [by = atRunTime(scaleFactor)](S x) -> D { return (void)by, op; }); }); \
    }

// Inputs run up to 300, past the 255 of uint8_t, so some of the data saturates.
CONVERT(zolsConvert_32f8u_Sfs, float, uint8_t, 0, 300, (held<uint8_t>(std::nearbyint(x))), roundNearest, 0)
CONVERT(zolsConvert_32f32s_Sfs, float, int32_t, -1e9, 1e9, (held<int32_t>(std::nearbyint(x))), roundNearest, 0)
CONVERT(zolsConvert_64f16s_Sfs, double, int16_t, -4e4, 4e4, (held<int16_t>(std::nearbyint(x))), roundNearest, 0)
CONVERT(zolsConvert_64f32s_Sfs, double, int32_t, -1e9, 1e9, (held<int32_t>(std::nearbyint(x))), roundNearest, 0)
CONVERT(zolsConvert_64f64s_Sfs, double, int64_t, -1e15, 1e15, (int64_t(std::nearbyint(x))), roundNearest, 0)

CONVERT(zolsConvert_8s32f, int8_t, float, -128, 127, x)
CONVERT(zolsConvert_8u32f, uint8_t, float, 0, 255, x)
CONVERT(zolsConvert_16s32f, int16_t, float, -32768, 32767, x)
CONVERT(zolsConvert_16u32f, uint16_t, float, 0, 65535, x)
CONVERT(zolsConvert_32s32f, int32_t, float, -1e9, 1e9, x)
CONVERT(zolsConvert_32s64f, int32_t, double, -1e9, 1e9, x)
CONVERT(zolsConvert_64s64f, int64_t, double, -1e9, 1e9, x)
CONVERT(zolsConvert_16s32f_Sfs, int16_t, float, -32768, 32767, x * 0x1p-15f, 15)
CONVERT(zolsConvert_16s64f_Sfs, int16_t, double, -32768, 32767, x * 0x1p-15, 15)
CONVERT(zolsConvert_32s32f_Sfs, int32_t, float, -1e9, 1e9, x * 0x1p-31f, 31)
CONVERT(zolsConvert_32s64f_Sfs, int32_t, double, -1e9, 1e9, x * 0x1p-31, 31)
CONVERT(zolsConvert_32f64f, float, double, -1, 1, x)
CONVERT(zolsConvert_64f32f, double, float, -1, 1, float(std::clamp(x, -3.402823466e+38, 3.402823466e+38)))

CONVERT(zolsConvert_8s16s, int8_t, int16_t, -128, 127, x)
CONVERT(zolsConvert_16s32s, int16_t, int32_t, -32768, 32767, x)
CONVERT(zolsConvert_32s16s, int32_t, int16_t, -1e5, 1e5, held<int16_t>(x))
CONVERT(zolsConvert_8s8u, int8_t, uint8_t, -128, 127, std::max<int8_t>(x, 0))
SCALED(zolsConvert_8u8s_Sfs, uint8_t, int8_t, 0, 255, 1, held<int8_t>(shifted(int(x), by)), roundNearest, 1)
SCALED(zolsConvert_16s8s_Sfs, int16_t, int8_t, -32768, 32767, 8, held<int8_t>(shifted(int(x), by)), roundNearest, 8)
SCALED(zolsConvert_32s16s_Sfs, int32_t, int16_t, -1e9, 1e9, 16, held<int16_t>(shifted(int64_t(x), by)), 16)
SCALED(zolsConvert_64s32s_Sfs, int64_t, int32_t, -1e18, 1e18, 32, held<int32_t>(shifted(x, by)), roundNearest, 32)

#ifdef __FLT16_MAX__
CONVERT(zolsConvert_32f16f, float, uint16_t, -1, 1, (std::bit_cast<uint16_t>(_Float16(x))), roundNearest)
CONVERT(zolsConvert_16f32f, uint16_t, float, 0x400, 0x7BFF, (float(std::bit_cast<_Float16>(x))))
#endif

BENCH(zolsConvert_32f16s_Sfs, perWider<float, int16_t>()) {
    // The range exceeds int16_t on both sides, so saturation occurs at both ends.
    auto s = data<float>(n, -40000, 40000);
    auto d = data<int16_t>(n);
    ours([=](auto* convert) { return [=] { convert(s, d, int(n), roundNearest, 0); }; });
    rival("loop", [=] { loop(s, d, n, [](float x) { return held<int16_t>(std::nearbyint(x)); }); });
    rival("SSE loop", [=] {
        // _mm_cvtps_epi32 turns a value too large for int32_t into the most negative integer,
        // which the pack would make -32768; the minimum prevents that. The low side needs no such
        // step, as very negative values end at -32768 anyway.
        auto half = [=](size_t i) { return _mm_cvtps_epi32(_mm_min_ps(_mm_loadu_ps(s + i), _mm_set1_ps(32767))); };
        // Writes eight results a step with no tail loop, so n must be a multiple of 8, as the
        // sizes of perWider are.
        for (size_t i = 0; i < n; i += 8)
            _mm_storeu_si128(reinterpret_cast<__m128i*>(d + i), _mm_packs_epi32(half(i), half(i + 4)));
    });
    rival("VOLK", [=] { volk_32f_s32f_convert_16i_u_sse2(d, s, 1, unsigned(n)); });
}

// Three bytes a sample.
#define FROM_24(name, D)                                                                                             \
    BENCH(name, perVector<D>()) {                                                                                    \
        auto s = data<uint8_t>(3 * n, 0, 255);                                                                       \
        auto d = data<D>(n);                                                                                         \
        ours([=](auto* convert) { return [=] { convert(s, d, int(n)); }; });                                         \
        rival("loop", [=] {                                                                                          \
            for (size_t i = 0; i < n; ++i) d[i] = D((s[3 * i] << 8 | s[3 * i + 1] << 16 | s[3 * i + 2] << 24) >> 8); \
        });                                                                                                          \
    }
// The three bytes, lowest first, go to the top of an int, and the arithmetic shift back by 8
// spreads the sign. FF FF FF becomes 0xFFFFFF00, that is -256, and then -1.
FROM_24(zolsConvert_24s32s, int32_t)
FROM_24(zolsConvert_24s32f, float)
#define TO_24(name, S, high, value)                                                                     \
    BENCH(name, perVector<S>()) {                                                                       \
        auto s = data<S>(n, -high, high);                                                               \
        auto d = data<uint8_t>(3 * n);                                                                  \
        ours([=](auto* convert) { return [=] { convert(s, d, int(n), 0); }; });                         \
        rival("loop", [=] {                                                                             \
            for (size_t i = 0; i < n; ++i) {                                                            \
                S x = s[i];                                                                             \
                int v = std::clamp(int(value), -0x800000, 0x7FFFFF);                                    \
                d[3 * i] = uint8_t(v), d[3 * i + 1] = uint8_t(v >> 8), d[3 * i + 2] = uint8_t(v >> 16); \
            }                                                                                           \
        });                                                                                             \
    }
TO_24(zolsConvert_32s24s_Sfs, int32_t, 1e7, x)
TO_24(zolsConvert_32f24s_Sfs, float, 1e7, std::nearbyint(x))

}  // namespace
