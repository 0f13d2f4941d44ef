// Radix sorts of values and of indexes, and the sizes of their buffers.
#include "core/checks.h"
#include "core/entry.h"
#include "sort/bytes.h"
#include "sort/radix.h"

namespace {

// --- Sizes: so many bytes an element and some for counters; 0 where a type has no such sort.

struct Bytes { int64_t each, more; };

constexpr Bytes valueBytes(DataType type) {
    switch (type) {
        case dt8u: return {1, 1024};
        case dt16u: case dt16s: return {2, 2048};
        case dt32u: case dt32s: case dt32f: return {4, 20480};
        case dt64u: case dt64s: return {8, 81920};
        case dt64f: return {8, 40960};
        default: return {};
    }
}
constexpr Bytes indexBytes(DataType type) {
    switch (type) {
        case dt8u: return {4, 1024};
        case dt16u: case dt16s: return {4, 2048};
        case dt32u: case dt32s: case dt32f: return {4, 20480};
        case dt64u: case dt64s: case dt64f: return {4, 40960};
        default: return {};
    }
}
constexpr Bytes longValueBytes(DataType type) {
    switch (type) {
        case dt32s: case dt32f: return {4, 40960};
        case dt64u: case dt64s: case dt64f: return {8, 81920};
        default: return {};
    }
}
constexpr Bytes longIndexBytes(DataType type) { return type == dt64u || type == dt64s ? Bytes{8, 81920} : Bytes{}; }

template <class Size> ZolResult getBufferSize(int64_t len, Bytes bytes, Size* size) {
    if (ZolResult bad = firstError(pointers(size), length(len))) return bad;
    if (!bytes.each) return *anywhere(size) = 0, zolErrBadDataType;
    // Compared in double precision, so the limit of 2^63 gives way by what that can't tell: part of the interface.
    const double about = double(len) * double(bytes.each) + double(bytes.more);
    if (about > (sizeof(Size) == 4 ? INT32_MAX : 0x1p63)) return zolErrSizeOverflow;
    *anywhere(size) = Size(uint64_t(len) * uint64_t(bytes.each) + uint64_t(bytes.more));
    return zolOk;
}

// --- Sorts.

template <bool descending, class T> ZolResult sort(T* samples, int64_t len, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(samples, buffer), length(len))) return bad;
    if constexpr (sizeof(T) == 1) {
        sortBytes<descending>(samples, size_t(len));
    } else {
        sortAsKeys<descending>(samples, size_t(len), [=]<class K>(K* keys, size_t n) {
            auto* counters = reinterpret_cast<uint32_t*>(buffer);
            radixKeys(keys, n, counters, reinterpret_cast<K*>(counters + Digits<sizeof(T) == 2 ? 2 : 4>::counters));
        });
    }
    return zolOk;
}

template <bool descending, class T, class I>
ZolResult sortIndex(const T* samples, I stride, I* dst, I len, uint8_t* buffer) {
    const bool fits =
        stride >= I(sizeof(T)) || (stride < 0 && stride <= -I(sizeof(T)) && stride != std::numeric_limits<I>::min());
    if (ZolResult bad = firstError(pointers(samples, dst, buffer), length(len), require(fits, zolErrBadLength)))
        return bad;
    auto* counters = reinterpret_cast<I*>(buffer);
    auto key = [=](size_t i) {
        T x;
        std::memcpy(&x, reinterpret_cast<const char*>(samples) + int64_t(i) * stride, sizeof x);
        return keyOf<T, descending>(x);
    };
    radixIndex(dst, size_t(len), counters, counters + Digits<sizeof(T)>::counters, key);
    return zolOk;
}

}  // namespace

ENTRY(ZolResult, zolsSortRadixGetBufferSize)(int len, DataType dataType, int* pBufferSize) {
    return getBufferSize(len, valueBytes(dataType), pBufferSize);
}
ENTRY(ZolResult, zolsSortRadixIndexGetBufferSize)(int len, DataType dataType, int* pBufferSize) {
    return getBufferSize(len, indexBytes(dataType), pBufferSize);
}
ENTRY(ZolResult, zolsSortRadixGetBufferSize_L)(int64_t len, DataType dataType, uint64_t* pBufferSize) {
    return getBufferSize(len, longValueBytes(dataType), pBufferSize);
}
ENTRY(ZolResult, zolsSortRadixIndexGetBufferSize_L)(int64_t len, DataType dataType, uint64_t* pBufferSize) {
    return getBufferSize(len, longIndexBytes(dataType), pBufferSize);
}

#define SORT(ascending, descending, T, Length) \
    ENTRY_WITH_CALLS(ZolResult, ascending)(T* pSrcDst, Length len, uint8_t* pBuffer) { \
        return sort<false>(pSrcDst, len, pBuffer); \
    } \
    ENTRY_WITH_CALLS(ZolResult, descending)(T* pSrcDst, Length len, uint8_t* pBuffer) { \
        return sort<true>(pSrcDst, len, pBuffer); \
    }
#define SORT_INDEX(ascending, descending, T, I) \
    ENTRY_WITH_CALLS(ZolResult, ascending)(const T* pSrc, I srcStrideBytes, I* pDstIndex, I len, uint8_t* pBuffer) { \
        return sortIndex<false>(pSrc, srcStrideBytes, pDstIndex, len, pBuffer); \
    } \
    ENTRY_WITH_CALLS(ZolResult, descending)(const T* pSrc, I srcStrideBytes, I* pDstIndex, I len, uint8_t* pBuffer) { \
        return sortIndex<true>(pSrc, srcStrideBytes, pDstIndex, len, pBuffer); \
    }
SORT(zolsSortRadixAscend_8u_I, zolsSortRadixDescend_8u_I, uint8_t, int)
SORT(zolsSortRadixAscend_16u_I, zolsSortRadixDescend_16u_I, uint16_t, int)
SORT(zolsSortRadixAscend_16s_I, zolsSortRadixDescend_16s_I, int16_t, int)
SORT(zolsSortRadixAscend_32u_I, zolsSortRadixDescend_32u_I, uint32_t, int)
SORT(zolsSortRadixAscend_32s_I, zolsSortRadixDescend_32s_I, int32_t, int)
SORT(zolsSortRadixAscend_32f_I, zolsSortRadixDescend_32f_I, float, int)
SORT(zolsSortRadixAscend_64u_I, zolsSortRadixDescend_64u_I, uint64_t, int)
SORT(zolsSortRadixAscend_64s_I, zolsSortRadixDescend_64s_I, int64_t, int)
SORT(zolsSortRadixAscend_64f_I, zolsSortRadixDescend_64f_I, double, int)
SORT(zolsSortRadixAscend_32s_I_L, zolsSortRadixDescend_32s_I_L, int32_t, int64_t)
SORT(zolsSortRadixAscend_32f_I_L, zolsSortRadixDescend_32f_I_L, float, int64_t)
SORT(zolsSortRadixAscend_64u_I_L, zolsSortRadixDescend_64u_I_L, uint64_t, int64_t)
SORT(zolsSortRadixAscend_64s_I_L, zolsSortRadixDescend_64s_I_L, int64_t, int64_t)
SORT(zolsSortRadixAscend_64f_I_L, zolsSortRadixDescend_64f_I_L, double, int64_t)

SORT_INDEX(zolsSortRadixIndexAscend_8u, zolsSortRadixIndexDescend_8u, uint8_t, int)
SORT_INDEX(zolsSortRadixIndexAscend_16u, zolsSortRadixIndexDescend_16u, uint16_t, int)
SORT_INDEX(zolsSortRadixIndexAscend_16s, zolsSortRadixIndexDescend_16s, int16_t, int)
SORT_INDEX(zolsSortRadixIndexAscend_32u, zolsSortRadixIndexDescend_32u, uint32_t, int)
SORT_INDEX(zolsSortRadixIndexAscend_32s, zolsSortRadixIndexDescend_32s, int32_t, int)
SORT_INDEX(zolsSortRadixIndexAscend_32f, zolsSortRadixIndexDescend_32f, float, int)
SORT_INDEX(zolsSortRadixIndexAscend_64u, zolsSortRadixIndexDescend_64u, uint64_t, int)
SORT_INDEX(zolsSortRadixIndexAscend_64s, zolsSortRadixIndexDescend_64s, int64_t, int)
SORT_INDEX(zolsSortRadixIndexAscend_64f, zolsSortRadixIndexDescend_64f, double, int)
SORT_INDEX(zolsSortRadixIndexAscend_64u_L, zolsSortRadixIndexDescend_64u_L, uint64_t, int64_t)
SORT_INDEX(zolsSortRadixIndexAscend_64s_L, zolsSortRadixIndexDescend_64s_L, int64_t, int64_t)
