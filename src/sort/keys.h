// Signed integers in the order of the samples: what all sorts work on. Floating-point numbers are ordered by their
// bits: NaNs with a sign, -infinity … -0, +0 … +infinity, the other NaNs. For descending sorts the complements.
#pragma once

#include <bit>

#include "core/loops.h"

template <class T, bool descending = false> struct KeyOf {
    using Key = typename IntOf<sizeof(T)>::type;
    static constexpr bool same = std::is_integral_v<T> && std::is_signed_v<T> && !descending;

    template <class V> static V in(V v) { return descending ? ~turn(v) : turn(v); }
    template <class V> static V out(V v) { return turn(descending ? ~v : v); }

private:
    template <class V> static V turn(V v) {  // its own inverse
        if constexpr (std::is_floating_point_v<T>) return v ^ V::shiftedIn0(V(Key(0)) > v, 1);
        else if constexpr (std::is_unsigned_v<T>) return v ^ V(std::numeric_limits<Key>::min());
        else return v;
    }
};

// The key of one number.
template <class T, bool descending = false> typename KeyOf<T, descending>::Key keyOf(T x) {
    using Key = typename KeyOf<T, descending>::Key;
    Key k = std::bit_cast<Key>(x);
    if constexpr (std::is_floating_point_v<T>) k ^= Key(std::make_unsigned_t<Key>(k >> (8 * sizeof k - 1)) >> 1);
    else if constexpr (std::is_unsigned_v<T>) k = Key(k ^ std::numeric_limits<Key>::min());
    return descending ? Key(~k) : k;
}

// The number of an ascending key: keyOf is its own inverse.
template <class T> T sampleOf(typename KeyOf<T>::Key k) { return std::bit_cast<T>(keyOf(std::bit_cast<T>(k))); }

// Runs sort(keys, n) on the samples as their keys, where they are.
template <bool descending, class T, class Sort> void sortAsKeys(T* samples, size_t n, Sort sort) {
    using K = KeyOf<T, descending>;
    auto* keys = reinterpret_cast<typename K::Key*>(samples);
    if (!K::same) eachVec(n, [](auto v) { return K::in(v); }, keys, keys);
    sort(keys, n);
    if (!K::same) eachVec(n, [](auto v) { return K::out(v); }, keys, keys);
}
