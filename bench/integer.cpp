/*
 * Times integer addition, subtraction and multiplication of the library beside one generic loop.
 * That loop computes in a wider type, divides by a power of two with rounding and saturates to the
 * output type. Most benchmarks come from one macro that takes the types, the scale factor and the
 * operation. The others fit a constant operand, a wider output or a call without scaling to the
 * same loop, by filling a vector with the constant or passing a scale factor of 0.
 */
#include <algorithm>
#include <limits>

#include "bench.h"

namespace {

// The obvious loop: exact in X, rounded, saturated. As in the library, the factor isn't known beforehand.
template <class X, class T, class D, class Op>
[[gnu::noipa]] void loop(const T* a, const T* b, D* d, size_t n, int s, Op op) {
#pragma GCC ivdep
    for (size_t i = 0; i < n; ++i) {
        X x = op(X(a[i]), X(b[i]));
        // Rounds to nearest, ties to even: the lowest bit of the quotient decides a tie. With s =
        // 1, 3 becomes (3 + 1 + 1 - 1) >> 1 = 2 and 5 becomes (5 + 0 + 1 - 1) >> 1 = 2. s = 0 must
        // skip this, as it would shift by -1.
        if (s > 0) x = (x + ((x >> s) & 1) + (X(1) << (s - 1)) - 1) >> s;
        // The limits are compared in X, before the narrowing could wrap.
        d[i] = D(std::clamp<X>(x, std::numeric_limits<D>::min(), std::numeric_limits<D>::max()));
    }
}

// For integers min() is the lowest value; for a floating type it would be the smallest positive
// one.
template <class T> constexpr double least = std::numeric_limits<T>::min();
template <class T> constexpr double most = std::numeric_limits<T>::max();

#define SCALED(function, T, X, scaleFactor, op)                                                    \
    BENCH(function, perVector<T>()) {                                                              \
        auto a = data<T>(n, least<T>, most<T>), b = data<T>(n, least<T>, most<T>), d = data<T>(n); \
        ours([=](auto* f) { return [=] { f(a, b, d, int(n), scaleFactor); }; });                   \
        rival("loop", [=] { loop<X>(a, b, d, n, scaleFactor, op); });                              \
    }
// X must hold the result and the rounding term. The tightest row is the 16-bit unsigned product:
// 65535 * 65535 + 32768 is still below 2^32.
SCALED(zolsAdd_8u_Sfs, uint8_t, int, 1, std::plus{})
SCALED(zolsAdd_16u_Sfs, uint16_t, uint32_t, 2, std::plus{})
SCALED(zolsAdd_16s_Sfs, int16_t, int, 2, std::plus{})
SCALED(zolsAdd_32s_Sfs, int32_t, int64_t, 2, std::plus{})
SCALED(zolsAdd_64s_Sfs, int64_t, __int128, 2, std::plus{})
SCALED(zolsMul_8u_Sfs, uint8_t, int, 8, std::multiplies{})
SCALED(zolsMul_16u_Sfs, uint16_t, uint32_t, 16, std::multiplies{})
SCALED(zolsMul_16s_Sfs, int16_t, int, 15, std::multiplies{})
SCALED(zolsMul_32s_Sfs, int32_t, int64_t, 31, std::multiplies{})

// A gain in 15 bits.
BENCH(zolsMulC_16s_Sfs, perVector<int16_t>()) {
    // Equal bounds fill b with the gain, so the loop for two vectors serves here too. 23456 / 2^15
    // is about 0.716.
    auto a = data<int16_t>(n, -32768, 32767), b = data<int16_t>(n, 23456, 23456), d = data<int16_t>(n);
    ours([=](auto* f) { return [=] { f(a, 23456, d, int(n), 15); }; });
    rival("loop", [=] { loop<int>(a, b, d, n, 15, std::multiplies{}); });
}

BENCH(zolsMul_16s32s_Sfs, perVector<int32_t>()) {
    auto a = data<int16_t>(n, -32768, 32767), b = data<int16_t>(n, -32768, 32767);
    auto d = data<int32_t>(n);
    ours([=](auto* f) { return [=] { f(a, b, d, int(n), 1); }; });
    rival("loop", [=] { loop<int>(a, b, d, n, 1, std::multiplies{}); });
}

BENCH(zolsSubC_32s_Sfs, perVector<int32_t>()) {
    // The difference can reach -2^31 - 12345, so the loop computes in 64 bits and saturates to
    // -2^31.
    auto a = data<int32_t>(n, -0x1p31, 0x1p31 - 1), b = data<int32_t>(n, 12345, 12345), d = data<int32_t>(n);
    ours([=](auto* f) { return [=] { f(a, 12345, d, int(n), 0); }; });
    rival("loop", [=] { loop<int64_t>(a, b, d, n, 0, std::minus{}); });
}

BENCH(zolsAdd_16s, perVector<int16_t>()) {
    auto a = data<int16_t>(n, -32768, 32767), b = data<int16_t>(n, -32768, 32767), d = data<int16_t>(n);
    ours([=](auto* f) { return [=] { f(a, b, d, int(n)); }; });
    rival("loop", [=] { loop<int>(a, b, d, n, 0, std::plus{}); });
}

}  // namespace
