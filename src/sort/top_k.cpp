// The largest values of a stream, with their places in it. What is ahead of the list's last one is collected; whenever
// the buffer is full, that is sorted and merged in.
#include <cfloat>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "sort/keys.h"
#include "sort/sort_keys.h"

namespace {

// Keeps the largest samples of a stream in a descending list with their places, across calls that
// bring one block each. Samples ahead of the list's last value are packed into 64-bit ranks in the
// caller's buffer, then sorted and merged when it fills and at the block's end. The list is the
// only state between calls, so it must be initialised before the first.
template <class T> constexpr T placeholder = std::is_same_v<T, float> ? T(-FLT_MAX) : std::numeric_limits<T>::min();

template <class T> struct Samples {
    const char* first;
    int64_t place, stride, length;

    // The stride counts bytes and may lead to odd addresses, hence the copy.
    T operator[](size_t i) const {
        T x;
        std::memcpy(&x, first + int64_t(i) * stride, sizeof x);
        return x;
    }
};

// `most` is the smaller of the two lengths: the buffer has room for more than the block can bring into the list.
template <bool byBits, class T>
void pick(Samples<T> block, T* values, int64_t* places, size_t n, size_t most, uint8_t* buffer) {
    auto ahead = [](T a, T b) { return byBits ? keyOf(a) > keyOf(b) : a > b; };
    auto list = anywhere(values);
    auto listed = anywhere(places);
    // A collected sample takes 16 bytes, a rank and a place. For most = 100 the second bound gives
    // 198 samples, just the 3168 bytes of 24 * most + 768. The third keeps their numbers within a
    // rank's low 32 bits.
    const size_t room = std::min({2 * most + 6, (24 * most + 768) / 16, size_t(1) << 31});
    auto* ranks = reinterpret_cast<int64_t*>(buffer);  // descending key, number among the collected
    auto rank = anywhere(ranks), place = anywhere(ranks + room);
    T least = list[n - 1], zero = 1;
    size_t count = 0;
    auto mergeIn = [&] {  // from the end, since the list moves down; its own values stay ahead of equal ones
        sortKeys(ranks, count, 0, std::min(count, n));
        // The upper half is the complement of the ascending key: -6 there stands for key 5.
        auto value = [=](size_t i) { return sampleOf<T>(int32_t(~rank[i] >> 32)); };
        // Each sample taken must beat the value it pushes out. With 9 7 5 listed and 8 6
        // collected, 8 beats 5 but 6 doesn't beat 7, so one is taken.
        size_t taken = 0;
        while (taken < std::min(count, n) && ahead(value(taken), list[n - taken - 1])) ++taken;
        // at - old stays equal to taken, so nothing is overwritten before it has moved: 9 7 5
        // becomes 9 8 7.
        for (size_t old = n - taken, at = n; taken; ) {
            --at;
            if (old && ahead(value(taken - 1), list[old - 1])) --old, list[at] = list[old], listed[at] = listed[old];
            else --taken, list[at] = value(taken), listed[at] = place[uint32_t(rank[taken])];
        }
        least = list[n - 1], count = 0;
    };
    constexpr size_t group = 16;
    const size_t length = size_t(block.length), whole = length - length % group;
    auto skip = [=, x = reinterpret_cast<const T*>(block.first)](size_t from, Vec<T> last) {
        // Strictly below: a group with an equal value or a NaN goes on to the test of single
        // samples.
        auto below = [&](size_t i) { return last > Vec<T>::load(x + from + i); };
        while (from < whole && all(below(0) & below(4) & below(8) & below(12))) from += group;
        return from;
    };
    for (size_t from = 0; from < length; from += group) {
        if (block.stride == sizeof(T)) from = skip(from, least);  // most groups hold nothing new
        for (size_t i = from; i < std::min(from + group, length); ++i) {
            T x = block[i];
            if (!ahead(x, least)) continue;
            // 0 and -0 compare equal but differ in their bits; with one form for both, their order
            // depends on arrival alone.
            if (!byBits && x == 0) x = zero = zero == 0 ? zero : x;  // all zeros are the block's first
            if (n == 1) least = x, count = 0;  // this one takes the place of what was collected
            // Ascending ranks put the greatest sample first and, among equal ones, the earliest.
            rank[count] = int64_t(keyOf<T, true>(x)) * (int64_t(1) << 32) + int64_t(count);
            place[count++] = block.place + int64_t(i);
            if (count == room) mergeIn();
        }
    }
    if (count) mergeIn();
}

template <class T> ZolResult topK(const T* src, int64_t srcIndex, int64_t stride, int64_t srcLen, T* values,
                                  int64_t* places, int64_t dstLen, int mode, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(src, values, places, buffer), length(dstLen), length(stride),
                                   length(srcLen), require(mode >= 0 && mode <= 2, zolErrBadArgument)))
        return bad;
    const Samples<T> block = {reinterpret_cast<const char*>(src), srcIndex, stride, srcLen};
    const size_t n = size_t(dstLen), most = size_t(std::min(dstLen, srcLen));
    if (mode == 2) pick<true>(block, values, places, n, most, buffer);
    else pick<false>(block, values, places, n, most, buffer);
    return zolOk;
}

// A sample equal to the placeholder isn't ahead of it, so such an entry keeps place -1.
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
    // Formed in 128 bits, so that a size beyond 64 is found rather than wrapped. With lengths 1000
    // and 10, modes 0 and 1 need 1008 bytes.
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
