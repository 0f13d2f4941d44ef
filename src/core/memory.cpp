/*
 * Reports the library's version and allocates memory by element count. The typed entries turn the
 * count into bytes and pass it to zolMalloc, or to zolMalloc_L for 64-bit counts; a count below
 * one, or a size that doesn't fit, gives null. zolsFree hands its pointer on to zolFree.
 */
#include "core/entry.h"
#include "core/version.h"
#include "zolcore.h"

ENTRY_WITH_CALLS(const LibVersion*, zolsGetLibVersion)() {
    static constexpr LibVersion version = {
        ZOLS_MAJOR, ZOLS_MINOR, ZOLS_PATCH, ZOLS_REVISION, {'q', '5'},
        "zolSP SSE4.2 (q5)", ZOLS_VERSION_TEXT, ZOLS_BUILD_DATE,
    };
    // Static storage: the pointer stays valid after the return and isn't the caller's to free.
    return &version;
}

// The core library refuses what can't be had; here only the products must not overflow.
template <class T> static T* allocate(int len) {
    // An int times an element size fits in 64 bits. 300,000,000 Cplx64f make 4,800,000,000 bytes,
    // more than INT32_MAX, so the result is null.
    int64_t bytes = int64_t(len) * int64_t(sizeof(T));
    return len < 1 || bytes > INT32_MAX ? nullptr : static_cast<T*>(zolMalloc(int(bytes)));
}
template <class T> static T* allocateLong(int64_t len) {
    int64_t bytes;
    if (len < 1 || __builtin_mul_overflow(len, int64_t(sizeof(T)), &bytes)) return nullptr;
    return static_cast<T*>(zolMalloc_L(bytes));
}

#define MALLOC(name, T)                                         \
    ENTRY(T*, name)(int len) { return allocate<T>(len); }       \
    ENTRY(T*, name##_L)(int64_t len) { return allocateLong<T>(len); }
MALLOC(zolsMalloc_8u, uint8_t)
MALLOC(zolsMalloc_8s, int8_t)
MALLOC(zolsMalloc_16u, uint16_t)
MALLOC(zolsMalloc_16s, int16_t)
MALLOC(zolsMalloc_32u, uint32_t)
MALLOC(zolsMalloc_32s, int32_t)
MALLOC(zolsMalloc_64s, int64_t)
MALLOC(zolsMalloc_32f, float)
MALLOC(zolsMalloc_64f, double)
MALLOC(zolsMalloc_8sc, Cplx8s)
MALLOC(zolsMalloc_16sc, Cplx16s)
MALLOC(zolsMalloc_32sc, Cplx32s)
MALLOC(zolsMalloc_64sc, Cplx64s)
MALLOC(zolsMalloc_32fc, Cplx32f)
MALLOC(zolsMalloc_64fc, Cplx64f)

ENTRY(void, zolsFree)(void* ptr) { zolFree(ptr); }
