// The complex transform of any order.
#pragma once

#include "fft/passes.h"
#include "fft/plan.h"
#include "fft/small.h"

template <int order, class Source, class Destination, class T>
void smallTransform(Source src, Destination dst, T scale) {
    if (scale) smallFft<1 << order, true>(src, dst, scale);
    else smallFft<1 << order, false>(src, dst, scale);
}

// Transforms that fit the first-level cache.
template <class Source, class Destination, class T>
void transformAtOnce(const PassTables<T>& tables, Source src, Destination dst, Blocks<T> work, T scale) {
    size_t n = size_t(1) << tables.order;
    if (firstBits(tables.order) == 3) firstPass<8>(src, work, tables.places, n);
    else firstPass<4>(src, work, tables.places, n);
    laterPasses(tables, work, dst, scale);
}

// Larger ones, as a matrix of rows × columns points, in two sweeps over the memory: transforms down its
// columns, which become the rows of the working array, then transforms across these.
template <class Source, class Destination, class T>
void transformInSweeps(const FftPlan<T>& plan, Source src, Destination dst, Blocks<T> work, T scale) {
    constexpr size_t V = Vec<T>::lanes, line = 2 * V;  // points in a cache line
    auto& down = plan.down;
    auto& across = plan.across;
    size_t rows = size_t(1) << down.order, columns = size_t(1) << across.order;
    for (size_t c = 0; c < columns; c += line) {
        Blocks<T> to = work + c * rows;
        if (firstBits(down.order) == 3) firstPassDown<8, line>(src + c, columns, to, down.places, rows);
        else firstPassDown<4, line>(src + c, columns, to, down.places, rows);
        for (size_t i = 0; i < line; ++i, to = to + rows) laterPasses(down, to, to, T(0));
    }
    alignas(64) T buffer[2 * line << 9];
    Blocks<T> group{buffer};
    for (size_t k = 0; k < rows; k += line) {
        firstPassAcross<4, line>(work + k, plan.between + k, rows, group, across.places, columns);
        laterPasses<line>(across, group, dst + k, scale, rows);
    }
}

// The 2^order points of src, transformed forwards and multiplied by scale unless that is 0. The work
// area holds as many points, from order 6 on.
template <class Source, class Destination, class T>
void transform(const FftPlan<T>& plan, int order, Source src, Destination dst, Blocks<T> work, T scale) {
    switch (order) {
        case 0: return smallTransform<0>(src, dst, scale);
        case 1: return smallTransform<1>(src, dst, scale);
        case 2: return smallTransform<2>(src, dst, scale);
        case 3: return smallTransform<3>(src, dst, scale);
        case 4: return smallTransform<4>(src, dst, scale);
        case 5: return smallTransform<5>(src, dst, scale);
    }
    if (order < sweepsFrom<T>) transformAtOnce(plan.down, src, dst, work, scale);
    else transformInSweeps(plan, src, dst, work, scale);
}
