// The sliding product that convolution, correlation and FIR filters share: sums of taps[j] x[n + position(j)], added up
// from +0 in the order of j. An output has the same bits wherever it stands, and meets only samples that belong to it.
#pragma once

#include <utility>

#include "core/loops.h"

// A tap in all lanes, multiplied with a register of samples.
template <class Tap> struct TapLanes {
    Vec<Tap> re;
    TapLanes(Tap tap) : re(tap) {}
    Vec<Tap> operator*(Vec<Tap> x) const { return re * x; }
};
template <class Tap> requires isComplex<Tap> struct TapLanes<Tap> {
    Vec<Part<Tap>> re, im;
    TapLanes(Tap tap) : re(tap.re), im(tap.im) {}
    Vec<Part<Tap>> operator*(Vec<Part<Tap>> x) const { return subAdd(re * x, im * swapPairs(x)); }
};

// Complex taps that stand for their conjugates.
template <class C> struct Conjugated : C {};
template <class C> struct TapLanes<Conjugated<C>> : TapLanes<C> {
    TapLanes(Conjugated<C> tap) : TapLanes<C>(C{tap.re, -tap.im}) {}
};

// Where the samples of taps 0, 1, 2 … stand, seen from the first: one after the other, backwards, or as listed.
template <ptrdiff_t step> struct Every {
    constexpr ptrdiff_t operator()(size_t j) const { return step * ptrdiff_t(j); }
};
struct Listed {
    const int32_t* positions;
    ptrdiff_t operator()(size_t j) const { return positions[j]; }
};

namespace slides {

// Outputs in sizeof...(i) registers, one after the other; only the last one begins at `last`. With loops over the
// registers in place of `i`, g++ would keep the sums in memory.
template <bool onto, size_t bytes, size_t... i, class Tap, class T, class Position>
void tile(std::index_sequence<i...>, const Tap* taps, size_t count, Position position, const T* x, T* y, size_t last) {
    auto at = [last](size_t k) { return k + 1 < sizeof...(i) ? k * bytes / sizeof(T) : last; };
    Vec<Part<T>> sum[] = {(onto ? loadLow<Part<T>, bytes>(y + at(i)) : Vec<Part<T>>(Part<T>(0)))...};
    for (size_t j = 0; j < count; ++j) {
        const TapLanes<Tap> tap = anywhere(taps)[j];
        const T* from = x + position(j);
        asm("" : "+r"(from));  // or g++ would carry samples from one round to the next, through memory
        ((sum[i] = sum[i] + tap * loadLow<Part<T>, bytes>(from + at(i))), ...);
    }
    (storeLow<bytes>(sum[i], y + at(i)), ...);
}
template <size_t most, bool onto, size_t bytes, class... A> void rest(size_t registers, A... a) {
    if constexpr (most > 1)
        if (registers < most) return rest<most - 1, onto, bytes>(registers, a...);
    tile<onto, bytes>(std::make_index_sequence<most>(), a...);
}

}  // namespace slides

// y[i] = sum of taps[j] x[i + position(j)] for n outputs, or that added to what is in y. y doesn't overlap x, unless n
// is at most slideAtOnce: such outputs are written when all are known. Real taps go with complex samples, too.
template <class T> constexpr size_t slideAtOnce = 8 * 16 / sizeof(T);
template <bool onto = false, class Tap, class T, class Position>
void slide(const Tap* taps, size_t count, Position position, const T* x, T* y, size_t n) {
    constexpr size_t lanes = 16 / sizeof(T), tile = slideAtOnce<T> / lanes;
    for (; n >= tile * lanes; n -= tile * lanes, x += tile * lanes, y += tile * lanes)
        slides::tile<onto, 16>(std::make_index_sequence<tile>(), taps, count, position, x, y, (tile - 1) * lanes);
    if (n >= lanes) {
        slides::rest<tile, onto, 16>((n + lanes - 1) / lanes, taps, count, position, x, y, n - lanes);
    } else if constexpr (lanes > 1) {
        if (n) slides::rest<lanes - 1, onto, sizeof(T)>(n, taps, count, position, x, y, n - 1);
    }
}
