// Elements with their bytes in reverse order.
#include <array>

#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"
#include "samples/packed24.h"

namespace {

template <class T> ZolResult swapBytes(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    // Source index for each byte of a register: for uint32_t, i ^ 3 turns 0, 1, 2, 3 into 3, 2, 1,
    // 0. This needs a size that is a power of two, so three-byte samples go another way.
    constexpr auto order = [] {
        std::array<int8_t, 16> from{};
        for (size_t i = 0; i < 16; ++i) from[i] = int8_t(i ^ (sizeof(T) - 1));
        return from;
    }();
    const auto from = Vec<int8_t>::load(order.data());
    eachVec(size_t(len), [from](Vec<T> x) { return shuffleBytes(x, from); }, dst, src);
    return zolOk;
}

ZolResult swapThreeBytes(const uint8_t* src, uint8_t* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    // len counts samples, not bytes: a len of 16 covers 48 bytes, one block of three registers.
    eachBlock<16, 4>(size_t(len), [](const auto& x) { return reversed(x); }, samples(dst), samples(src));
    return zolOk;
}

}  // namespace

// For 24u, T is only the pointer type of the interface, uint8_t, and not the unit in which len
// counts.
#define SWAP_BYTES(name, inPlace, T, swap) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return swap(pSrc, pDst, len); } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len) { return name(pSrcDst, pSrcDst, len); }
SWAP_BYTES(zolsSwapBytes_16u, zolsSwapBytes_16u_I, uint16_t, swapBytes)
SWAP_BYTES(zolsSwapBytes_24u, zolsSwapBytes_24u_I, uint8_t, swapThreeBytes)
SWAP_BYTES(zolsSwapBytes_32u, zolsSwapBytes_32u_I, uint32_t, swapBytes)
SWAP_BYTES(zolsSwapBytes_64u, zolsSwapBytes_64u_I, uint64_t, swapBytes)
