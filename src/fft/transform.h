// The complex transform of any order.
#pragma once

#include "fft/passes.h"
#include "fft/plan.h"
#include "fft/small.h"
#include "fft/sweeps.h"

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

template <class Source, class Destination>
void transformInTwoPasses(const SignalTables<double>& tables, int order, Source src, Destination dst,
                          Registers<double> work, double scale) {
    matrixOfSignals(order, [&](auto rows, auto columns) {
        columnsOfSignals<rows, columns>(src, work);
        if (scale) joinSignals<rows, columns>(work, tables, ToPoints<rows * columns, true, Destination>{dst, scale});
        else joinSignals<rows, columns>(work, tables, ToPoints<rows * columns, false, Destination>{dst, scale});
    });
}

// Sweeps with a buffer of that many numbers on the stack.
template <size_t count, class T, class Run> [[gnu::noinline]] void withBuffer(Run run) {
    alignas(64) T buffer[count];
    run(Blocks<T>{buffer});
}

// Of so many points that the plan has tables for passes. In a function of its own, so that small transforms don't
// wait for its stack frame.
template <class Source, class Destination, class T>
[[gnu::noinline]] void transformByPasses(const FftPlan<T>& plan, int order, Source src, Destination dst, Blocks<T> work,
                                         T scale) {
    if (order < sweepsFrom) return transformAtOnce(plan.passes, src, dst, work, scale);
    const SweepTables<T>& tables = *plan.sweeps;
    if (order < fftLimits<T>.firstLargeOrder) {
        withBuffer<(32 << 10) / sizeof(T), T>([&](Blocks<T> buffer) {
            sweepDown(tables, src, work);
            sweepAcross(tables, work, dst, buffer, scale);
        });
    } else if (sizeof(T) == 8 && order == 17) {  // the work area holds half of what the second sweep takes at a time
        withBuffer<(64 << 10) / sizeof(T), T>([&](Blocks<T> buffer) {
            transformInPlaceOfResult(tables, src, dst, buffer, scale);
        });
    } else {
        transformInPlaceOfResult(tables, src, dst, work, scale);
    }
}

// The 2^order points of src, transformed forwards and multiplied by scale unless that is 0. The work area
// is as large as the plan says: from order 6 to the first large one, as many points.
template <class Source, class Destination, class T>
void transform(const FftPlan<T>& plan, int order, Source src, Destination dst, Blocks<T> work, T scale) {
    switch (order) {
        case 0: return smallTransform<0>(src, dst, scale);
        case 1: return smallTransform<1>(src, dst, scale);
        case 2: return smallTransform<2>(src, dst, scale);
        case 3: return smallTransform<3>(src, dst, scale);
        case 4: return smallTransform<4>(src, dst, scale);
        case 5: return smallTransform<5>(src, dst, scale);
        case 6: if constexpr (sizeof(T) == 8) return smallTransform<6>(src, dst, scale); else break;
        case 7: if constexpr (sizeof(T) == 8) return smallTransform<7>(src, dst, scale); else break;
    }
    if constexpr (sizeof(T) == 8) {
        Registers<T> registers{work.at};
        if (ofSignals<T, false>(order)) return transformInTwoPasses(plan.signals, order, src, dst, registers, scale);
    }
    transformByPasses(plan, order, src, dst, work, scale);
}
