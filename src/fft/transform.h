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
    size_t n = size_t(1) << order;
    int done = firstBits(order);
    Blocks<const T> twiddles{plan.twiddles};
    if (done == 3) firstPass<8>(src, work, n, plan.places, n >> 4);
    else firstPass<4>(src, work, n, plan.places, n >> 4);
    while (order - done > 4) {
        size_t s = size_t(1) << done;
        int bits = laterBits(order - done);
        if (bits == 2) innerPass<4>(work, n, s, twiddles);
        else innerPass<16>(work, n, s, twiddles);
        done += bits;
        twiddles = twiddles + ((s << bits) - s);
    }
    if (scale) lastPass<16>(work, dst, n, twiddles, scale);
    else lastPass<16>(work, dst, n, twiddles);
}
