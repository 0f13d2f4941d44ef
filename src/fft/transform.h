// The complex transform of any order.
#pragma once

#include "fft/at_once.h"
#include "fft/passes.h"
#include "fft/plan.h"
#include "fft/sweeps.h"

// All passes are one function, so that their code lies together: otherwise parts of it would evict each other from the
// micro-op cache.
template <Matrix m, bool scaled, class Source, class Destination, class T>
[[gnu::noinline]] FLATTEN void passesOfSignals(const SignalTables<T>& tables, Source src, Destination dst,
                                               Registers<T> work, T scale) {
    if constexpr (sizeof(T) == 8) columnsOfSignals<m>(src, work);
    else columnsOfHalves<m>(src, work);
    if constexpr (m.middle > 1) joinInPlace<m>(work, tables.middle);
    ToPoints<T, m.registers(), scaled, Destination> to{dst, scale};
    joinSignals<m.rows * m.middle, m.columns>(work, tables, to);
}

// From this order on, passes work in the result's memory, if it isn't the source's: less memory to go through.
inline constexpr int worksInResult = 12;

template <class Source, class Destination, class T>
void transformInPasses(const PassTables<T>& tables, Source src, Destination dst, Blocks<T> work, T scale) {
    if constexpr (!isSplit<Destination>)
        if (tables.order >= worksInResult && dst.at != src.at) work = dst.between();
    firstPass(tables, src, work);
    laterPasses(tables, work, dst, scale);
}

// With a work area for all points, a buffer on the stack serves the second sweep.
template <class Source, class Destination, class T>
[[gnu::noinline]] void sweepThroughWorkArea(const SweepTables<T>& tables, Source src, Destination dst, Blocks<T> work,
                                            T scale) {
    alignas(64) T buffer[(32 << 10) / sizeof(T)];
    sweepDown(tables, src, work);
    sweepAcross(tables, work, dst, Blocks<T>{buffer}, scale);
}

// The points of complex data, or of real ones. In a function of its own, so that small transforms don't wait for its
// stack frame.
template <class Source, class Destination, class T>
[[gnu::noinline]] void transformPoints(const FftPlan<T>& plan, Source src, Destination dst, Blocks<T> work, T scale) {
    if (!plan.sweeps) return transformInPasses(plan.passes, src, dst, work, scale);
    if constexpr (isSplit<Destination>)
        if (plan.order < fftLimits<T>.firstLargeOrder)
            return sweepThroughWorkArea(*plan.sweeps, src, dst, work, scale);
    sweepThroughResult(*plan.sweeps, src, dst, work, scale);
}

// The points of src, transformed forwards and multiplied by scale unless that is 0. The work area is as large as the
// plan says: from order 6 to the first large one, as many points.
template <int order, FftData data, class Source, class Destination, class T>
ZolResult transform(const FftPlan<T>& plan, Source src, Destination dst, Blocks<T> work, T scale) {
    constexpr Method how = methodOf<T, data>(order);
    if constexpr (how == Method::atOnce) {
        if (scale) fftAtOnce<1 << order, true>(src, dst, scale);
        else fftAtOnce<1 << order, false>(src, dst, scale);
    } else if constexpr (how == Method::signals) {
        constexpr Matrix m = matrixOfSignals<T, data>(order);
        if (scale) passesOfSignals<m, true>(plan.signals, src, dst, Registers<T>{work.at}, scale);
        else passesOfSignals<m, false>(plan.signals, src, dst, Registers<T>{work.at}, scale);
    } else {
        transformPoints(plan, src, dst, work, scale);
    }
    return zolOk;
}
template <FftData data, class Source, class Destination, class T>
ZolResult transform(const FftPlan<T>& plan, Source src, Destination dst, Blocks<T> work, T scale) {
    static constexpr auto table =
        byOrder<T, data>([](auto order) { return &transform<order, data, Source, Destination, T>; });
    return functionFor(plan.order, table)(plan, src, dst, work, scale);
}
