// Elements with their bytes in reverse order.
#include <array>

#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

// Reverses the bytes inside each element of an array, from one array to another or in place.
// Elements of 2, 4 or 8 bytes never straddle a register, so one shuffle per vector does them;
// three-byte elements go through in blocks of 48. The in-place entries pass one pointer as both
// source and destination, so a block must be loaded whole before any of it is stored.
template <class T> ZolResult swapBytes(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    constexpr auto order = [] {
        std::array<uint8_t, 16> from{};
        // The XOR mirrors an index within its element, as sizeof(T) is a power of two: for four
        // bytes, 4 5 6 7 become 7 6 5 4.
        for (size_t i = 0; i < 16; ++i) from[i] = uint8_t(i ^ (sizeof(T) - 1));
        return from;
    }();
    eachVec(src, dst, size_t(len), [from = Vec<uint8_t>::load(order.data())](Vec<T> x) -> Vec<T> { return _mm_shuffle_epi8(x, from); });
    return zolOk;
}

// 16 elements of three bytes fill three registers. Where an element lies across two of them, its
// bytes come from both.
struct ThreeBytes {
    static constexpr size_t N = 48;
    Vec<uint8_t> v[3];

    static ThreeBytes load(const uint8_t* p) { return {Vec<uint8_t>::load(p), Vec<uint8_t>::load(p + 16), Vec<uint8_t>::load(p + 32)}; }
    void store(uint8_t* p) const { v[0].store(p), v[1].store(p + 16), v[2].store(p + 32); }
    void stream(uint8_t* p) const { v[0].stream(p), v[1].stream(p + 16), v[2].stream(p + 32); }

    ThreeBytes swapped() const {
        // from[to][r][i]: which byte of register r goes to byte i of register `to`; 128 for none.
        static constexpr auto from = [] {
            std::array<std::array<std::array<uint8_t, 16>, 3>, 3> from{};
            for (size_t i = 0; i < N; ++i) {
                // Byte 15 starts element 5 and comes from byte 17, which is byte 1 of register 1.
                size_t source = i / 3 * 3 + 2 - i % 3;
                for (size_t r = 0; r < 3; ++r) from[i / 16][r][i % 16] = source / 16 == r ? source % 16 : 128;
            }
            return from;
        }();
        auto moved = [&](size_t r, size_t to) { return Vec<uint8_t>(_mm_shuffle_epi8(v[r], Vec<uint8_t>::load(from[to][r].data()))); };
        // The pairs left out, register 2 to 0 and 0 to 2, would give only zeros.
        return {moved(0, 0) | moved(1, 0), moved(0, 1) | moved(1, 1) | moved(2, 1), moved(1, 2) | moved(2, 2)};
    }
};

ZolResult swapThreeBytes(const uint8_t* src, uint8_t* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    constexpr size_t N = ThreeBytes::N;
    size_t bytes = 3 * size_t(len), i = 0;
    // Takes count bytes, whole elements and at most N, through a buffer, so that nothing beyond
    // them is read or written.
    auto part = [&](size_t count) {
        uint8_t few[N] = {};
        std::memcpy(few, src + i, count);
        ThreeBytes::load(few).swapped().store(few);
        std::memcpy(dst + i, few, count);
        i += count;
    };
    if (loops::streams(dst, bytes, src)) [[unlikely]] {
        // With dst 4 past a multiple of 16, 12 * 11 % 16 = 4 elements, whose 12 bytes reach the
        // next one. It can take 45 bytes, unchecked against bytes here.
        part(-reinterpret_cast<uintptr_t>(dst) * 11 % 16 * 3);  // 3 * 11 = 33: as many elements as lead to a multiple of 16
        for (; i + N <= bytes; i += N) ThreeBytes::load(src + i).swapped().stream(dst + i);
        // Streamed stores are weakly ordered; the fence puts them before whatever the caller
        // stores next.
        _mm_sfence();
    }
    for (; i + N <= bytes; i += N) ThreeBytes::load(src + i).swapped().store(dst + i);
    if (i < bytes) part(bytes - i);
    return zolOk;
}

}  // namespace

#define SWAP_BYTES(name, T, swap) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return swap(pSrc, pDst, len); } \
    ENTRY(ZolResult, name##_I)(T* pSrcDst, int len) { return swap(pSrcDst, pSrcDst, len); }
SWAP_BYTES(zolsSwapBytes_16u, uint16_t, swapBytes)
SWAP_BYTES(zolsSwapBytes_24u, uint8_t, swapThreeBytes)
SWAP_BYTES(zolsSwapBytes_32u, uint32_t, swapBytes)
SWAP_BYTES(zolsSwapBytes_64u, uint64_t, swapBytes)
