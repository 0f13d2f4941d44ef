/*
 * Times operations on bits and bytes: exclusive or, shifts, byte order, replacement of NaN and a
 * copy between bit offsets. The rivals are plain loops, apart from the bit copy, which moves 64
 * bits a step. The two shifts share a loop template that takes the operation as a lambda; the rest
 * write their loops in place. Some functions work in place, so a run finds what the previous one
 * left.
 */
#include <cmath>

#include "bench.h"

namespace {

// A loop whose output is declared to overlap no input: bytes may alias anything.
template <class S, class D, class Op> void loop(const S* src, D* dst, size_t n, Op op) {
#pragma GCC ivdep
    // op computes in the type of its result, int for the shifts below, and the cast keeps the low
    // bits.
    for (size_t i = 0; i < n; ++i) dst[i] = D(op(src[i]));
}

BENCH(zolsXor_8u, perVector<uint8_t>()) {
    auto a = data<uint8_t>(n, 0, 255), b = data<uint8_t>(n, 0, 255), d = data<uint8_t>(n, 0, 255);
    ours([=](auto* combine) { return [=] { combine(a, b, d, int(n)); }; });
    rival("loop", [=] {
        // Local copies, as end below: a store through a byte pointer might change the captured
        // variables, and the compiler would have to load them again at every turn.
        uint8_t* to = d;
        const uint8_t *x = a, *y = b;
#pragma GCC ivdep
        for (size_t i = 0, end = n; i < end; ++i) to[i] = x[i] ^ y[i];
    });
}
BENCH(zolsRShiftC_8u, perVector<uint8_t>()) {
    auto a = data<uint8_t>(n, 0, 255), d = data<uint8_t>(n, 0, 255);
    int count = 3;
    ours([=](auto* shift) { return [=] { shift(a, count, d, int(n)); }; });
    rival("loop", [=] { loop(a, d, n, [count](int x) { return x >> count; }); });
}
BENCH(zolsRShiftC_16s, perVector<int16_t>()) {
    auto a = data<int16_t>(n, -999, 999), d = data<int16_t>(n, 0, 1);
    int count = 3;
    ours([=](auto* shift) { return [=] { shift(a, count, d, int(n)); }; });
    // The sample is widened with its sign, so the shift rounds down: -5 >> 3 is -1.
    rival("loop", [=] { loop(a, d, n, [count](int x) { return x >> count; }); });
}
BENCH(zolsSwapBytes_32u, perVector<uint32_t>()) {
    auto a = data<uint32_t>(n, 0, 1e9), d = data<uint32_t>(n, 0, 1);
    ours([=](auto* swap) { return [=] { swap(a, d, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = __builtin_bswap32(a[i]); });
}
BENCH(zolsSwapBytes_16u_I, perVector<uint16_t>()) {
    auto d = data<uint16_t>(n, 0, 1e4);
    ours([=](auto* swap) { return [=] { swap(d, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = __builtin_bswap16(d[i]); });
}
// Counts of 3-byte elements that end just below a power of two: 2730 take 8190 bytes, 43690 take
// 131070 and 22369621 take 67108863.
BENCH(zolsSwapBytes_24u, {2730, 43690, 22369621}) {
    auto a = data<uint8_t>(3 * n, 0, 255), d = data<uint8_t>(3 * n, 0, 255);
    ours([=](auto* swap) { return [=] { swap(a, d, int(n)); }; });
    // The input must be a separate buffer: in place, the first store would destroy the byte that
    // the third one needs.
    rival("loop", [=] { for (size_t i = 0; i < 3 * n; i += 3) d[i] = a[i + 2], d[i + 1] = a[i + 1], d[i + 2] = a[i]; });
}
BENCH(zolsReplaceNAN_32f_I, perVector<float>()) {
    auto d = data<float>(n);
    ours([=](auto* replace) { return [=] { replace(d, int(n), 0); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = std::isnan(d[i]) ? 0 : d[i]; });
}
BENCH(zolsCopyBE_1u, {65536, 1 << 20}) {
    // The offsets push the last bits into one more byte: 65536 bits from bit 5 on touch 8193
    // bytes. The rival's last step also reads one byte beyond n / 8.
    auto a = data<uint8_t>(n / 8 + 2, 0, 255), d = data<uint8_t>(n / 8 + 2, 0, 255);
    ours([=](auto* copy) { return [=] { copy(a, 3, d, 5, int(n)); }; });
    rival("64 bits a step", [=] {  // without head and tail
        for (size_t i = 0; i < n / 64; ++i) {
            uint64_t bits;
            __builtin_memcpy(&bits, a + 8 * i, 8);
            // The shift frees the top 6 bits, and the ninth byte fills them with its low 6, as 58
            // + 6 = 64.
            bits = bits >> 6 | uint64_t(a[8 * i + 8]) << 58;
            __builtin_memcpy(d + 8 * i, &bits, 8);
        }
    });
}

}  // namespace
