// Complex floats as signals. A register holds two of them, so the transform of 2n points is first cut in halves: the
// even results come from the sums of points n apart, in the low lanes, the odd ones from the differences, in the high
// lanes. From there on the lanes are signals like those of doubles.
#pragma once

#include <tuple>

#include "fft/signals.h"

// exp(-2πi p/2n) for each two points p and p + 1, first their real parts.
template <int n> struct HalfTurns {
    alignas(16) float table[4 * n] = {};
    constexpr HalfTurns() {
        for (int i = 0; i < 4 * n; ++i) {
            int p = i / 8 * 2 + i % 4 / 2;
            table[i] = float(i & 4 ? -sineOf(p, 2 * n) : cosineOf(p, 2 * n));
        }
    }
};
template <int n> constexpr HalfTurns<n> halfTurns;

// Points p and p + 1 at src and those n further on: a register of both halves for p, and one for p + 1.
template <class Source> std::pair<Vec<float>, Vec<float>> halves(Source src, Source far, const float* turns) {
    using V = Vec<float>;
    V a = src.loadJoined(), b = far.loadJoined(), sum = a + b, rest = a - b;
    V x = rest * V::loadAligned(turns), y = swapPairs(rest) * V::loadAligned(turns + 4);
    rest = Source::isSwapped ? x + conjugate(y) : subAdd(x, y);
    return {lowHalves(sum, rest), highHalves(sum, rest)};
}

// Up to 128 points at once, n registers.
template <int n, class Source, class Results> FLATTEN void halvesAtOnce(Source src, const Results& to) {
    Vec<float> x[n];
    unrolled<n / 2>([&](auto i) {
        std::tie(x[2 * i], x[2 * i + 1]) = halves(src + 2 * i, src + (n + 2 * i), halfTurns<n>.table + 8 * i);
    });
    auto give = to.at(0, nullptr);
    realButterfly<n, Points<float>>([&](int j) { return x[j]; },
                                    [&](Vec<float> first, Vec<float> half) { to.ends(first, half); },
                                    [&](int f, Points<float> z) { give(f, z, f); });
}

// The first pass of more of them takes two columns at a time.
template <Matrix m, class Source> FLATTEN void columnsOfHalves(Source src, Registers<float> work) {
    using V = Vec<float>;
    constexpr int rows = m.rows, columns = m.columns;
    Strides in(columns * src.bytes);
    const float* turns = halfTurns<rows * columns>.table;
    for (int c = 0; c < columns; c += 2, src = src + 2, turns += 8) {
        V second[rows];
        auto column = [&](auto load) {
            BinsInPlace<float, rows> to{work};
            auto give = to.at(0, nullptr);
            realButterfly<rows, Points<float>>(load, [&](V first, V half) { to.ends(first, half); },
                                               [&](int f, Points<float> bin) { give(f, bin, 0); });
            work = work + rows;
        };
        column([&](int j) {
            V first;
            std::tie(first, second[j]) = halves(src(in, j), (src + rows * columns)(in, j), turns + 4 * columns * j);
            return first;
        });
        column([&](int j) { return second[j]; });
    }
}
