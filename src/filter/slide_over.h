// The sliding product over a finite signal: products without a sample are left out.
#pragma once

#include "core/copy.h"
#include "filter/slide.h"

namespace slides {

// The outputs i of [0, n) for which x[from + i] and x[from + i + reach] both exist.
struct Outputs { ptrdiff_t begin, end; };
inline Outputs within(ptrdiff_t length, ptrdiff_t from, ptrdiff_t reach, ptrdiff_t n) {
    ptrdiff_t begin = std::clamp<ptrdiff_t>(std::max<ptrdiff_t>(0, -reach) - from, 0, n);
    return {begin, std::clamp(length - std::max<ptrdiff_t>(0, reach) - from, begin, n)};
}

// The next taps, of `count`, for which all n outputs have samples.
template <ptrdiff_t step> ptrdiff_t common(ptrdiff_t count, ptrdiff_t length, ptrdiff_t from, ptrdiff_t n) {
    if (from < 0 || from + n > length) return 0;
    return std::min(count, step > 0 ? length - from - n + 1 : from + 1);
}

// Few outputs, which some taps miss: those at the edges of the signal go one by one, a few taps at a time, so that few
// products need a bounds check. The others come in one run.
template <ptrdiff_t step, class Tap, class T>
void ramp(const Tap* taps, ptrdiff_t count, const T* x, ptrdiff_t length, ptrdiff_t from, T* y, ptrdiff_t n) {
    zero(y, size_t(n));
    const ptrdiff_t idle = std::clamp<ptrdiff_t>(step > 0 ? 1 - from - n : from - length + 1, 0, count);
    count -= idle, taps += idle, from += step * idle;
    for (ptrdiff_t some; count > 0; count -= some, taps += some, from += step * some) {
        if (from >= length || from + n <= 0) return;
        some = std::max(common<step>(count, length, from, n), std::min<ptrdiff_t>(count, 8));
        Outputs all = within(length, from, step * (some - 1), n);
        auto edge = [=](ptrdiff_t i, ptrdiff_t end) {
            for (; i < end; ++i) {
                ptrdiff_t at = from + i, j = std::max<ptrdiff_t>(0, step > 0 ? -at : at - length + 1);
                ptrdiff_t stop = std::min(some, step > 0 ? length - at : at + 1);
                auto sum = loadLow<Part<T>, sizeof(T)>(y + i);
                for (; j < stop; ++j)
                    sum = sum + TapLanes<Tap>(anywhere(taps)[j]) * loadLow<Part<T>, sizeof(T)>(x + at + step * j);
                storeLow<sizeof(T)>(sum, y + i);
            }
        };
        edge(std::max<ptrdiff_t>(0, all.begin - some), all.begin);
        const T* begin = x + from + all.begin;
        slide<true>(taps, size_t(some), Every<step>(), begin, y + all.begin, size_t(all.end - all.begin));
        edge(all.end, std::min(n, all.end + some));
    }
}
template <ptrdiff_t step, class Tap, class T>
void ramps(const Tap* taps, ptrdiff_t count, const T* x, ptrdiff_t length, ptrdiff_t from, T* y, ptrdiff_t n) {
    constexpr ptrdiff_t few = 512 / sizeof(T);
    for (ptrdiff_t i = 0; i < n; i += few)
        ramp<step>(taps, count, x, length, from + i, y + i, std::min(few, n - i));
}

}  // namespace slides

// y[i] = sum of taps[j] x[from + i + step j] over the samples x[0] to x[length - 1], for n outputs. step: 1 or -1.
template <ptrdiff_t step, class Tap, class T>
void slideOver(const Tap* taps, ptrdiff_t count, const T* x, ptrdiff_t length, ptrdiff_t from, T* y, ptrdiff_t n) {
    auto all = slides::within(length, from, step * (count - 1), n);
    slides::ramps<step>(taps, count, x, length, from, y, all.begin);
    slide(taps, size_t(count), Every<step>(), x + from + all.begin, y + all.begin, size_t(all.end - all.begin));
    slides::ramps<step>(taps, count, x, length, from + all.end, y + all.end, n - all.end);
}
