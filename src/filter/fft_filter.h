// Long filters by FFT (overlap-save): blocks that overlap by the taps, one transform there and one back for each.
#pragma once

#include <algorithm>

#include "core/copy.h"
#include "fft/fft.h"

// x[0] to x[length - 1], before them the samples that end at `past` (null: zeros), behind them zeros.
template <class T> struct Signal {
    const T* x;
    ptrdiff_t length;
    const T* past = nullptr;

    // The n samples from x[at] on, as they are in memory or put together in `room`.
    const T* read(ptrdiff_t at, ptrdiff_t n, T* room) const {
        if (at >= 0 && at + n <= length) return x + at;
        const ptrdiff_t early = std::clamp<ptrdiff_t>(-at, 0, n), end = std::clamp<ptrdiff_t>(length - at, early, n);
        if (early && past) copy(past + at, room, size_t(early));
        else zero(room, size_t(early));
        if (early < end) copy(x + at + early, room + early, size_t(end - early));
        zero(room + end, size_t(n - end));
        return room;
    }
};

// A plan of order log2 n that divides by n on the way back, and the transform of taps[0], taps[1] …, zeros, n numbers.
template <class T> struct FftFilter {
    const typename Fft<T>::Plan* plan;
    const T* spectrum;
    ptrdiff_t n, taps;

    // Taps and zeros as `run` wants them transformed: rotated, so that the valid results of a block come first.
    static void turnBack(T* circle, ptrdiff_t taps, ptrdiff_t n) {
        std::rotate(circle, circle + taps - 1, circle + n);
    }

    // The cyclic convolution of n samples with the taps, n results. Samples and results may lie in the block.
    ZolResult circle(const T* samples, T* block, T* results, uint8_t* work) const {
        if (ZolResult bad = Fft<T>::forward(samples, block, plan, work)) return bad;
        if (ZolResult bad = Fft<T>::multiply(spectrum, block, int(n))) return bad;
        return Fft<T>::inverse(block, results, plan, work);
    }

    // y[i] = sum of taps[j] x[from + i - j], n - taps + 1 outputs a block. `block` has room for n samples, `work` is
    // the plan's buffer. y doesn't overlap the signal, unless one block gives all outputs.
    ZolResult run(Signal<T> signal, ptrdiff_t from, T* y, ptrdiff_t count, T* block, uint8_t* work) const {
        const ptrdiff_t overlap = taps - 1, step = n - overlap;
        for (ptrdiff_t i = 0; i < count; i += step) {
            const bool whole = i + n <= count;  // the next block overwrites what isn't valid
            T* const results = whole ? y + i : block;
            if (ZolResult bad = circle(signal.read(from + i - overlap, n, block), block, results, work)) return bad;
            if (!whole) copy(block, y + i, size_t(std::min(step, count - i)));
        }
        return zolOk;
    }
};
