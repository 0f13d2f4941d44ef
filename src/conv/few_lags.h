// Correlation by FFT for few lags of long signals: pieces of them meet in small blocks, and the spectra of their
// correlations add up before a transform back.
#pragma once

#include "conv/by_fft.h"
#include "core/complex.h"

// The order of blocks, 4 to 8 times n long, with which n lags take the least work.
constexpr int orderForLags(int64_t n) { return orderFor(2 * n) + 1; }

// sum = conj(x) y, or that added to what is there. sum may be x or y.
template <bool onto, class C> void multiplyBins(const C* x, const C* y, C* sum, size_t n) {
    using Samples = typename Split<C>::Samples;
    auto product = [](Split<C> a, Split<C> b) -> Split<C> {
        return {a.re * b.re + a.im * b.im, a.re * b.im - a.im * b.re};
    };
    if constexpr (onto)
        eachBlock<Split<C>::N>(
            n, [=](Split<C> a, Split<C> b, Split<C> c) -> Samples { return c + product(a, b); }, sum, x, y, sum);
    else eachBlock<Split<C>::N>(n, [=](Split<C> a, Split<C> b) -> Samples { return product(a, b); }, sum, x, y);
}

// The same for spectra as Fft<T> gives them: those of real samples begin with two bins that are real.
template <bool onto, class T> void correlateBins(const T* x, const T* y, T* sum, size_t n) {
    if constexpr (isComplex<T>) {
        multiplyBins<onto>(x, y, sum, n);
    } else {
        using Bin = ComplexOf<T>;
        for (size_t i = 0; i < std::min<size_t>(n, 2); ++i) sum[i] = (onto ? sum[i] : 0) + x[i] * y[i];
        if (n <= 2) return;
        auto bins = [](const T* p) { return reinterpret_cast<const Bin*>(p + 2); };
        multiplyBins<onto>(bins(x), bins(y), reinterpret_cast<Bin*>(sum + 2), n / 2 - 1);
    }
}

// dst[i] = sum of conj(x[m]) y[m + lag + i], n lags at which the signals meet, in blocks of 2^order samples: at least
// n, or else all lags that there are.
template <class T>
ZolResult correlateInPieces(Signal<T> x, Signal<T> y, ptrdiff_t lag, T* dst, ptrdiff_t n, int order, uint8_t* buffer) {
    const ptrdiff_t size = ptrdiff_t(1) << order;
    ptrdiff_t begin = std::max<ptrdiff_t>(0, 1 - lag - n), end = std::min(x.length, y.length - lag);
    ptrdiff_t piece = size - n + 1;
    // A block that holds all lags may be one piece, whatever n: only zeros wrap around.
    if (size >= x.length + y.length - 1) begin = 0, end = piece = x.length;
    const bool alone = end - begin <= piece;

    FftWorkspace<T> space;
    if (ZolResult bad = space.build(order, alone ? 2 : 3, buffer)) return bad;
    T *first = space.blocks, *second = first + size, *sum = alone ? second : second + size;
    // Single precision can't add up millions of spectra one by one: after so many the sum is transformed back.
    constexpr ptrdiff_t together = 1024;
    for (ptrdiff_t m = begin, count = 0; m < end; m += piece) {
        const Signal<T> part{x.x + m, std::min(piece, end - m)};
        if (ZolResult bad = Fft<T>::forward(part.read(0, size, first), first, space.plan, space.work)) return bad;
        if (ZolResult bad = Fft<T>::forward(y.read(m + lag, size, second), second, space.plan, space.work)) return bad;
        if (!count) correlateBins<false>(first, second, sum, size_t(size));
        else correlateBins<true>(first, second, sum, size_t(size));
        if (++count < together && m + piece < end) continue;
        if (ZolResult bad = Fft<T>::inverse(sum, sum, space.plan, space.work)) return bad;
        if (m - begin < together * piece) copy(sum, dst, size_t(n));
        else each(size_t(n), [](T a, T b) { return a + b; }, dst, dst, sum);
        count = 0;
    }
    return zolOk;
}
