/*
 * Hands out memory on 64-byte boundaries, rounds pointers up, switches how SSE treats denormal
 * numbers and tells whether the processor has a set of features. Blocks from either allocator go
 * back through zolFree. The mode switches change the control register of the calling thread only.
 */
#include "zolcore.h"

#include <xmmintrin.h>

#include <cstdlib>

#define EXPORT extern "C" __attribute__((visibility("default")))

EXPORT void* zolMalloc_L(int64_t byteCount) {
    constexpr int64_t alignment = 64;
    // The upper limit keeps the rounding below from overflowing. It is needed because
    // aligned_alloc wants a multiple of the alignment: 100 bytes become 128.
    if (byteCount < 1 || byteCount > INT64_MAX - alignment) return nullptr;
    return std::aligned_alloc(alignment, size_t((byteCount + alignment - 1) & -alignment));
}
EXPORT void* zolMalloc(int byteCount) { return zolMalloc_L(byteCount); }
EXPORT void zolFree(void* ptr) { std::free(ptr); }

EXPORT void* zolAlignPtr(void* ptr, int alignment) {
    auto address = reinterpret_cast<uintptr_t>(ptr);
    // Works for powers of two only: address 13 with alignment 8 becomes 16.
    return reinterpret_cast<void*>((address + uintptr_t(alignment) - 1) & -uintptr_t(alignment));
}

static bool switchMode(unsigned bit, int on) {
    unsigned before = _mm_getcsr();
    _mm_setcsr(on ? before | bit : before & ~bit);
    return before & bit;
}
EXPORT int zolSetFlushToZero(int on, unsigned* pPrevious) {
    bool before = switchMode(0x8000, on);
    if (pPrevious) *pPrevious = before;
    return 0;
}
EXPORT int zolSetDenormAreZeros(int on) {
    switchMode(0x0040, on);
    return 0;
}

EXPORT int ownGetFeature(uint64_t mask) {
    __builtin_cpu_init();
    uint64_t has = 0;
    auto feature = [&](int bit, bool present) { has |= uint64_t(present) << bit; };
    feature(0, __builtin_cpu_supports("mmx"));
    feature(1, __builtin_cpu_supports("sse"));
    feature(2, __builtin_cpu_supports("sse2"));
    feature(3, __builtin_cpu_supports("sse3"));
    feature(4, __builtin_cpu_supports("ssse3"));
    feature(6, __builtin_cpu_supports("sse4.1"));
    feature(7, __builtin_cpu_supports("sse4.2"));
    feature(8, __builtin_cpu_supports("avx"));
    feature(15, __builtin_cpu_supports("avx2"));
    // Bits not set above, such as 5, count as missing; an empty mask gives 1.
    return (mask & ~has) == 0;
}
