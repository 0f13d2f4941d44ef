// Cosine transforms of an odd number n of samples, from 17 on: the real transform of the samples, taken from the middle
// on in steps of two and back from each end. Then its bins need no other factors than 1, -i, -1 and i.
#pragma once

#include "core/element.h"

namespace dct {

// take(i, place of sample i)
template <class Take> void fromMiddle(ptrdiff_t n, Take take) {
    ptrdiff_t i = 0, at = n / 2;
    for (; at < n; at += 2) take(i++, at);
    for (at = 2 * n - 1 - at; at >= 0; at -= 2) take(i++, at);
    for (at = -1 - at; i < n; at += 2) take(i++, at);
}

// Bin k > 0 stands at pairs + 2k. gain: sqrt(2/n) forwards, half of it backwards.
template <class T> void binsToCosines(const T* pairs, T* dst, size_t n, T gain) {
    auto y = anywhere(dst);
    const T other = n % 4 == 1 ? -gain : gain;
    auto put = [=](size_t k, bool exchanged, T re, T im) {
        if (k <= n / 2) y[k] = pairs[2 * k + exchanged] * re, y[n - k] = pairs[2 * k + !exchanged] * im;
    };
    for (size_t k = 1; k <= n / 2; k += 4)
        put(k, true, gain, -other), put(k + 1, false, -gain, -other), put(k + 2, true, -gain, other),
            put(k + 3, false, gain, other);
}
template <class T> void cosinesToBins(const T* src, T* pairs, size_t n, T gain) {
    auto y = anywhere(src);
    const T other = n % 4 == 1 ? -gain : gain;
    for (size_t k = 1; k <= n / 2; ++k) {
        T re = y[k] * gain, im = y[n - k] * other;
        if (k & 1) { T t = re; re = -im, im = t; }
        pairs[2 * k] = k & 2 ? -re : re, pairs[2 * k + 1] = k & 2 ? -im : im;
    }
}

}  // namespace dct
