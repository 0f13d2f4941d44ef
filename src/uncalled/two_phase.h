// Transforms of N = 8n points in two phases, whose calls write disjoint outputs and so may run side by side: first the
// spectra of the eight signals x[b], x[b + 8], x[b + 16] …, then from all of them the result, for any range of k:
//     for (size_t b = 0; b < 8; b += Vec<T>::lanes) coreMT(x + b, spectra + b * n, n, coreTurns);
//     for (size_t k = 0; k < n; k += some) fact8Last(spectra + k, y + k, n, some, lastTurns + k * 7);
// Results stand in natural order. x and y are places of points; where both exchange the parts, the transform is the
// inverse one. n is a power of two from 16 on, ranges are multiples of a register.
#pragma once

#include <bit>

#include "fft/butterfly.h"

namespace twoPhases {

// exp(-2πi jm/length) for the columns j of a stage, a register of them at a time, and m = 1 to radix - 1.
template <class T> Blocks<T> writeTurns(size_t radix, size_t length, Blocks<T> to) {
    constexpr size_t V = Vec<T>::lanes;
    for (size_t j = 0; j < length / radix; j += V)
        for (size_t m = 1; m < radix; ++m, to = to + V)
            for (size_t i = 0; i < V; ++i) {
                const int at = int((j + i) * m % length), all = int(length);
                to.at[i] = T(cosineOf(at, all)), to.at[V + i] = T(-sineOf(at, all));
            }
    return to;
}

// Calls stage(radix, length) for the stages behind the first one: of 8 points at the end, of 4 before.
template <class Stage> void eachStage(size_t n, Stage stage) {
    for (size_t length = 4; length < n;) {
        const size_t left = n / length;
        const size_t radix = std::countr_zero(left) % 3 ? 4 : 8;
        stage(radix, length *= radix);
    }
}

// Takes the spectra of every radix-th point, which stand in bit-reversed order.
template <int radix, class T> FLATTEN void column(Blocks<T> z, size_t step, Blocks<const T> turns) {
    constexpr size_t V = Vec<T>::lanes;
    auto place = [](int i) { return radix == 4 ? i % 2 * 2 + i / 2 : i % 2 * 4 + i / 2 % 2 * 2 + i / 4; };
    butterfly<radix>([&](int i) { return i ? (z + place(i) * step).load() * (turns + (i - 1) * V).load() : z.load(); },
                     [&](int i, Points<T> result) { (z + i * step).store(result); });
}

// What coreMT needs for n points: less than 2n turns.
template <class T> void writeCoreTurns(size_t n, Blocks<T> to) {
    eachStage(n, [&](size_t radix, size_t length) { to = writeTurns(radix, length, to); });
}
// And fact8Last: 7n turns.
template <class T> void writeLastTurns(size_t n, Blocks<T> to) { writeTurns(8, 8 * n, to); }

// The spectra of as many signals as a register has lanes, one behind the other.
template <class Place, class T> void coreMT(Place x, Blocks<T> spectra, size_t n, Blocks<const T> turns) {
    constexpr size_t V = Vec<T>::lanes;
    for (size_t k = 0, reversed = 0; k < n / 4; ++k) {
        Points<T> rows[4], columns[V];
        butterfly<4>([&](int i) { return (x + ptrdiff_t(8 * (reversed + i * n / 4))).load(); },
                     [&](int i, Points<T> z) { rows[i] = z; });
        for (size_t i = 0; i < 4; i += V) {
            transpose(rows + i, columns);
            for (size_t c = 0; c < V; ++c) (spectra + c * n + 4 * k + i).store(columns[c]);
        }
        size_t bit = n / 8;
        for (; reversed & bit; bit /= 2) reversed ^= bit;
        reversed |= bit;
    }
    eachStage(n, [&](size_t radix, size_t length) {
        const size_t step = length / radix;
        for (size_t j = 0; j < step; j += V, turns = turns + (radix - 1) * V)
            for (size_t at = j; at < V * n; at += length)
                radix == 4 ? column<4>(spectra + at, step, turns) : column<8>(spectra + at, step, turns);
    });
}

// Results k + c n for `count` values of k and c = 0 to 7.
template <class Place, class T>
FLATTEN void fact8Last(Blocks<const T> spectra, Place y, size_t n, size_t count, Blocks<const T> turns) {
    constexpr size_t V = Vec<T>::lanes;
    for (size_t k = 0; k < count; k += V, turns = turns + 7 * V)
        butterfly<8>(
            [&](int b) {
                const Points<T> z = (spectra + b * n + k).load();
                return b ? z * (turns + (b - 1) * V).load() : z;
            },
            [&](int c, Points<T> z) { (y + ptrdiff_t(c * n + k)).store(z); });
}

}  // namespace twoPhases
