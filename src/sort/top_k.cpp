// The largest values of a stream, with their places in it: each block's best, then one merge into the list.
#include <cfloat>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "sort/radix.h"
#include "zols/sort.h"

namespace {

template <class T> constexpr T placeholder = std::is_same_v<T, float> ? T(-FLT_MAX) : std::numeric_limits<T>::min();

// Merges `count` values, the greatest first, into a list of n. Of equal ones, those of the list stay ahead. Works
// from the end, since the list moves down.
template <class T, class Greater>
void merge(Anywhere<T> values, Anywhere<int64_t> places, size_t n, Anywhere<T> best, Anywhere<int64_t> bestPlaces,
           size_t count, Greater greater) {
    size_t taken = 0;
    while (taken < std::min(count, n) && greater(best[taken], values[n - taken - 1])) ++taken;
    for (size_t old = n - taken, at = n; taken; ) {
        --at;
        if (old && greater(best[taken - 1], values[old - 1])) --old, values[at] = values[old], places[at] = places[old];
        else --taken, values[at] = best[taken], places[at] = bestPlaces[taken];
    }
}

template <class T> struct Block {
    const char* first;
    int64_t place, stride, length;

    T operator[](size_t i) const {
        T x;
        std::memcpy(&x, first + int64_t(i) * stride, sizeof x);
        return x;
    }
};

// Keeps the best sorted while the block goes by. No value below the list's last can enter, nor a NaN.
template <class T> void pickOne(Block<T> block, T* values, int64_t* places, size_t n, size_t most, uint8_t* buffer) {
    auto best = anywhere(reinterpret_cast<T*>(buffer));
    auto bestPlaces = anywhere(reinterpret_cast<int64_t*>(buffer + 8 * most));
    T least = anywhere(values)[n - 1], zero = 0;
    bool zeroSeen = false;
    size_t count = 0;
    for (size_t i = 0; i < size_t(block.length); ++i) {
        T x = block[i];
        if (std::is_same_v<T, float> && x == 0) {  // all of them as the first
            if (!zeroSeen) zeroSeen = true, zero = x;
            x = zero;
        }
        if (!(x > least)) continue;
        size_t at = count < most ? count++ : most - 1;
        for (; at && best[at - 1] < x; --at) best[at] = best[at - 1], bestPlaces[at] = bestPlaces[at - 1];
        best[at] = x, bestPlaces[at] = block.place + int64_t(i);
        if (count == most) least = std::max(least, T(best[most - 1]));
    }
    merge(anywhere(values), anywhere(places), n, best, bestPlaces, count, [](T a, T b) { return a > b; });
}

// Sorts the block, however many are wanted.
template <class T> void pickAll(Block<T> block, T* values, int64_t* places, size_t n, size_t most, uint8_t* buffer) {
    using I = uint32_t;
    const size_t length = size_t(block.length);
    auto* counters = reinterpret_cast<I*>(buffer);
    I *index = counters + Digits<4>::counters, *spare = index + length;
    radixIndex(index, length, counters, spare, [=](size_t i) { return keyOf<T, true>(block[i]); });
    auto* bestPlaces = reinterpret_cast<int64_t*>(spare);  // which the sort needs no longer
    auto* best = reinterpret_cast<T*>(bestPlaces + most);
    for (size_t i = 0; i < most; ++i) {
        const size_t from = anywhere(index)[i];
        anywhere(best)[i] = block[from], anywhere(bestPlaces)[i] = block.place + int64_t(from);
    }
    merge(anywhere(values), anywhere(places), n, anywhere(best), anywhere(bestPlaces), most,
          [](T a, T b) { return keyOf(a) > keyOf(b); });
}

template <class T> ZolResult topK(const T* src, int64_t srcIndex, int64_t stride, int64_t srcLen, T* values,
                                  int64_t* places, int64_t dstLen, int mode, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(src, values, places, buffer), length(dstLen), length(stride),
                                   length(srcLen), require(mode >= 0 && mode <= 2, zolErrBadArgument)))
        return bad;
    Block<T> block = {reinterpret_cast<const char*>(src), srcIndex, stride, srcLen};
    if (mode < 2) {
        pickOne(block, values, places, size_t(dstLen), size_t(std::min(dstLen, srcLen)), buffer);
        return zolOk;
    }
    while (srcLen) {  // in pieces that 32-bit indexes count
        block.length = std::min(srcLen, int64_t(1) << 31);
        pickAll(block, values, places, size_t(dstLen), size_t(std::min(dstLen, block.length)), buffer);
        block.first += block.length * stride, block.place += block.length, srcLen -= block.length;
    }
    return zolOk;
}

template <class T> ZolResult init(T* values, int64_t* places, int64_t dstLen) {
    if (ZolResult bad = firstError(pointers(values, places), length(dstLen))) return bad;
    fill(placeholder<T>, values, size_t(dstLen)), fill(int64_t(-1), places, size_t(dstLen));
    return zolOk;
}

}  // namespace

ENTRY(ZolResult, zolsTopKGetBufferSize)
(int64_t srcLen, int64_t dstLen, DataType dataType, int mode, int64_t* pBufferSize) {
    if (ZolResult bad = firstError(length(srcLen), pointers(pBufferSize), length(dstLen),
                                   require(dataType == dt32s || dataType == dt32f, zolErrBadDataType),
                                   require(mode >= 0 && mode <= 2, zolErrBadArgument))) return bad;
    const __int128 most = std::min(dstLen, srcLen), size = mode == 2 ? (srcLen + most) * 24 + 20480 : most * 24 + 768;
    if (size > INT64_MAX) return zolErrSizeOverflow;
    *anywhere(pBufferSize) = int64_t(size);
    return zolOk;
}

#define TOP_K(nameInit, name, T) \
    ENTRY(ZolResult, nameInit)(T * pDstValue, int64_t * pDstIndex, int64_t dstLen) { \
        return init(pDstValue, pDstIndex, dstLen); \
    } \
    ENTRY_WITH_CALLS(ZolResult, name) \
    (const T* pSrc, int64_t srcIndex, int64_t srcStride, int64_t srcLen, T* pDstValue, int64_t* pDstIndex, \
     int64_t dstLen, int mode, uint8_t* pBuffer) { \
        return topK(pSrc, srcIndex, srcStride, srcLen, pDstValue, pDstIndex, dstLen, mode, pBuffer); \
    }
TOP_K(zolsTopKInit_32s, zolsTopK_32s, int32_t)
TOP_K(zolsTopKInit_32f, zolsTopK_32f, float)
