/*
 * Gives out typed sample buffers and the library's version record. The allocators take a count of
 * elements, turn it into bytes and pass that to the core library; they return null themselves for
 * a count below 1 or a size that does not fit. Buffers of every type go back through zolsFree.
 */
#include "core/entry.h"
#include "core/version.h"
#include "zolcore.h"

ENTRY_WITH_CALLS(const LibVersion*, zolsGetLibVersion)() {
    // Static, so the returned pointer stays valid after the call and all callers share one record.
    static constexpr LibVersion version = {
        ZOLS_MAJOR, ZOLS_MINOR, ZOLS_PATCH, ZOLS_REVISION, {'q', '5'},
        "zolSP SSE4.2 (q5)", ZOLS_VERSION_TEXT, ZOLS_BUILD_DATE,
    };
    return &version;
}

// The core library refuses what can't be had; here only the products must not overflow.
template <class T> static T* allocate(int len) {
    int64_t bytes = int64_t(len) * int64_t(sizeof(T));
    // The size is passed on as an int: 2^28 doubles are 2^31 bytes, one more than INT32_MAX, and
    // give null.
    return len < 1 || bytes > INT32_MAX ? nullptr : static_cast<T*>(zolMalloc(int(bytes)));
}
template <class T> static T* allocateLong(int64_t len) {
    int64_t bytes;
    // Unchecked, 2^61 doubles would wrap to 0 bytes.
    if (len < 1 || __builtin_mul_overflow(len, int64_t(sizeof(T)), &bytes)) return nullptr;
    return static_cast<T*>(zolMalloc_L(bytes));
}

#define MALLOC(name, longName, T) \
    ENTRY(T*, name)(int len) { return allocate<T>(len); } \
    ENTRY(T*, longName)(int64_t len) { return allocateLong<T>(len); }
MALLOC(zolsMalloc_8u, zolsMalloc_8u_L, uint8_t)
MALLOC(zolsMalloc_8s, zolsMalloc_8s_L, int8_t)
MALLOC(zolsMalloc_16u, zolsMalloc_16u_L, uint16_t)
MALLOC(zolsMalloc_16s, zolsMalloc_16s_L, int16_t)
MALLOC(zolsMalloc_32u, zolsMalloc_32u_L, uint32_t)
MALLOC(zolsMalloc_32s, zolsMalloc_32s_L, int32_t)
MALLOC(zolsMalloc_64s, zolsMalloc_64s_L, int64_t)
MALLOC(zolsMalloc_32f, zolsMalloc_32f_L, float)
MALLOC(zolsMalloc_64f, zolsMalloc_64f_L, double)
MALLOC(zolsMalloc_8sc, zolsMalloc_8sc_L, Cplx8s)
MALLOC(zolsMalloc_16sc, zolsMalloc_16sc_L, Cplx16s)
MALLOC(zolsMalloc_32sc, zolsMalloc_32sc_L, Cplx32s)
MALLOC(zolsMalloc_64sc, zolsMalloc_64sc_L, Cplx64s)
MALLOC(zolsMalloc_32fc, zolsMalloc_32fc_L, Cplx32f)
MALLOC(zolsMalloc_64fc, zolsMalloc_64fc_L, Cplx64f)

ENTRY(void, zolsFree)(void* ptr) { zolFree(ptr); }
