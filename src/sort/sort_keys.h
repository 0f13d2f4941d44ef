// Sorts signed integer keys in place: halves them without a branch on data, then leaves the rest to networks.
#pragma once

#include <array>
#include <bit>
#include <numeric>

#include "core/element.h"
#include "sort/network.h"

// For every mask of lanes: the bytes of the lanes without a bit, then of those with one.
template <size_t size> constexpr auto sidesOf = [] {
    std::array<std::array<int8_t, 16>, size_t(1) << 16 / size> sides{};
    for (size_t mask = 0; mask < sides.size(); ++mask)
        for (size_t bit = 0, at = 0; bit < 2; ++bit)
            for (size_t i = 0; i < 16; ++i)
                if ((mask >> i / size & 1) == bit) sides[mask][at++] = int8_t(i);
    return sides;
}();

template <class T> unsigned laneBits(Vec<T> mask) {
    if constexpr (sizeof(T) == 2) return unsigned(signBits(narrow<int8_t>(mask, Vec<T>(0))));
    else return unsigned(signBits(mask));
}

// Puts the keys above the pivot last and returns where they begin. n is 16 registers or more.
template <class T> [[gnu::noinline]] T* partition(T* const a, size_t n, T pivot) {
    using V = Vec<T>;
    constexpr size_t lanes = V::lanes, group = 4 * lanes;
    const size_t whole = n - n % lanes;
    T *front = a, *const back = a + whole - lanes;
    ptrdiff_t less = 0;  // minus the number of greater keys so far
    // What has been read and not yet written leaves room on both sides:
    //     a                 front + less   low          high         back + lanes + less   a + whole
    //     | up to the pivot | free         | unread     | free       | above the pivot     |
    auto put = [&, p = V(pivot)](V v) __attribute__((always_inline)) {
        unsigned greater = laneBits(v > p);
        V sorted = shuffleBytes(v, Vec<int8_t>::load(sidesOf<sizeof(T)>[greater].data()));
        sorted.store(front + less), sorted.store(back + less);  // each end keeps its part, the rest is written over
        front += lanes, less -= std::popcount(greater);
    };
    const T *low = a, *high = a + whole;
    V kept[15], next[4] = {};  // three groups held back make room to write
    size_t count = 0;
    while (count < 8 + whole % group / lanes) kept[count++] = held(V::load(low)), low += lanes;
    while (high > a + whole - group) high -= lanes, kept[count++] = held(V::load(high));
    auto fetch = [&]() __attribute__((always_inline)) {  // a group ahead, from the side with less room
        ptrdiff_t fromHigh = -ptrdiff_t(back + lanes - high + less < low - front - less);
        asm("" : "+r"(fromHigh));  // a mask: a branch would be mispredicted half the time
        const T* from = low + ((high - group - low) & fromHigh);
        high -= group & size_t(fromHigh), low += group & ~size_t(fromHigh);
        EACH_ROW for (size_t i = 0; i < 4; ++i) next[i] = V::load(from + i * lanes);
    };
    const size_t groups = size_t(high - low) / group;
    if (groups) fetch();
    for (size_t g = 1; g <= groups; ++g) {
        V v[4] = {next[0], next[1], next[2], next[3]};
        if (g < groups) fetch();
        EACH_ROW for (size_t i = 0; i < 4; ++i) put(v[i]);
    }
    for (size_t i = 0; i < count; ++i) put(kept[i]);
    T* middle = front + less;
    for (size_t i = whole; i < n; ++i) {
        T x = anywhere(a)[i];
        anywhere(a)[i] = *anywhere(middle), *anywhere(middle) = x, middle += x <= pivot;
    }
    return middle;
}

// Halves keys down to parts of `small` and gives these to finish(part, n). Parts without a rank in [from, to) are left.
template <class T, class Finish> struct Halving {
    size_t small;
    const T *from, *to;
    Finish finish;

    // All keys lie in [least, most]. Pivots are sampled `patience` times, then halve that range: however the data are
    // made, no part is halved more than patience + 8 sizeof(T) times.
    void run(T* a, size_t n, int patience, T least = std::numeric_limits<T>::min(),
             T most = std::numeric_limits<T>::max()) const {
        while (n > small && a < to && a + n > from) {
            T pivot = patience-- > 0 ? sampled(a, n) : std::midpoint(least, most);
            const bool top = pivot == most;  // then keys equal to it go up, and are done
            if (top && least == most) return;
            pivot = T(pivot - top);
            size_t low = size_t(partition(a, n, pivot) - a), high = top ? 0 : n - low;
            if (high < low) run(a + low, high, patience, T(pivot + 1), most), n = low, most = pivot;
            else run(a, low, patience, least, pivot), a += low, n = high, least = T(pivot + 1);
        }
        if (n > 1 && a < to && a + n > from) finish(a, n);
    }

private:
    static T sampled(const T* a, size_t n) {
        constexpr size_t lanes = Vec<T>::lanes;
        T s[4 * lanes];
        for (size_t i = 0; i < 4; ++i) Vec<T>::load(a + i * ((n - lanes) / 3)).store(s + i * lanes);
        sortBlock<4>(s);
        return s[2 * lanes];
    }
};

// Fewer than a block, filled up with the greatest key.
template <size_t rows, class T> void sortFew(T* a, size_t n) {
    using V = Vec<T>;
    T s[rows * V::lanes];
    // By registers, as sortBlock loads them: g++ 16 would make 8 bytes at a time of std::memcpy.
    auto copy = [=](const T* from, T* to) {
        size_t i = 0;
        for (; i + V::lanes <= n; i += V::lanes) V::load(from + i).store(to + i);
        for (; i < n; ++i) anywhere(to)[i] = anywhere(from)[i];
    };
    std::fill_n(s, std::size(s), std::numeric_limits<T>::max());
    copy(a, s);
    sortBlock<rows>(s);
    copy(s, a);
}

// With from and to, only the keys of these ranks are sure to reach their places.
template <class T> void sortKeys(T* a, size_t n, size_t from = 0, size_t to = SIZE_MAX) {
    constexpr size_t block = 16 * Vec<T>::lanes;
    if (n <= block / 4) return sortFew<4>(a, n);
    if (n <= block / 2) return sortFew<8>(a, n);
    if (n < block) return sortFew<16>(a, n);
    auto finish = [end = a + n](T* part, size_t n) {
        // The neighbours that fill up the block stand on their side already.
        if (n <= block / 2) sortBlock<8>(std::min(part, end - block / 2));
        else sortBlock<16>(std::min(part, end - block));
    };
    Halving<T, decltype(finish)>{block, a + from, a + std::min(to, n), finish}.run(a, n, 2 * std::bit_width(n));
}
