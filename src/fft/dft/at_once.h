// Short lengths, all at once in one butterfly. The order of its operations depends on the form of the data.
#pragma once

#include "core/packed.h"
#include "fft/dft/places.h"

namespace dft {

// Interleaved points: those without a partner come last in each sum, and the scale factor last of all. Floats of twice
// an odd number take it between the two stages.
struct OfPoints : Fastest { static constexpr bool isFixed = true, firstComesLast = true; };
template <class T> struct OfPointsTimes : OfPoints {
    Vec<T> factor;
    explicit OfPointsTimes(T factor) : factor(factor) {}
    template <class P> P between(P z) const { return z * factor; }
};
// Split and real data: points without a partner come first, and the scale factor is applied at once.
template <class T, bool scaled> struct OfParts : Fastest {
    static constexpr bool isFixed = true;
    Vec<T> factor;
    explicit OfParts(T factor) : factor(factor) {}
    template <class P> P first(P z) const {
        if constexpr (scaled) return z * factor;
        else return z;
    }
};
template <class T, bool scaled> struct OfBins : OfParts<T, scaled> {
    using OfParts<T, scaled>::OfParts;
    static constexpr bool isMirrored = true;
};

template <int n, bool inverse, bool scaled, class T>
FLATTEN void pointsAtOnce(Interleaved<const T> from, Interleaved<T> to, T factor) {
    using P = Joined<T, inverse>;
    constexpr bool between = scaled && sizeof(T) == 4 && n % 4 == 2;
    auto load = [&](int j) { return P{loadPoint(from + j)}; };
    auto store = [&](int k, P z) { storePoint(to + k, scaled && !between ? z.v * Vec<T>(factor) : z.v); };
    if constexpr (between) butterfly<n>(load, store, OfPointsTimes<T>(factor));
    else butterfly<n>(load, store, OfPoints());
}
template <int n, bool scaled, class T> FLATTEN void partsAtOnce(TwoArrays<const T> from, TwoArrays<T> to, T factor) {
    using P = Joined<T>;
    butterfly<n>([&](int j) { return P{loadPoint(from + j)}; }, [&](int k, P z) { storePoint(to + k, z.v); },
                 OfParts<T, scaled>(factor));
}

// --- Real data, up to 30: complex butterflies, of which the compiler drops what isn't used.
template <int n, bool scaled, class T>
FLATTEN void samplesAtOnce(const T* src, T* dst, const PackedSpectrum& at, T factor) {
    using P = Joined<T>;
    T *pairs = dst + at.firstPair, *half = dst + at.half;
    butterfly<n>([&](int j) { return P{realPoint(src + j)}; }, [&](int k, P z) {
        if (n == 9 && (k == 2 || k == 7)) {  // the regular order for this bin is that of its conjugate
            if (k == 7) storePoint(Interleaved<T>{pairs + 2}, conjugate(z.v));
        } else if (k == 0) {
            *anywhere(dst) = z.v[0];
        } else if (2 * k == n) {
            *anywhere(half) = z.v[0];
        } else if (2 * k < n) {
            storePoint(Interleaved<T>{pairs + 2 * (k - 1)}, z.v);
        }
    }, OfParts<T, scaled>(factor));
}
template <int n, bool scaled, class T>
FLATTEN void binsAtOnce(const T* src, T* dst, const PackedSpectrum& at, T factor) {
    using P = Joined<T>;
    const T *pairs = src + at.firstPair, *half = src + at.half;
    butterfly<n>([&](int j) {
        if (j == 0) return P{realPoint(src)};
        if (2 * j == n) return P{realPoint(half)};
        if (2 * j < n) return P{conjugate(loadPoint(Interleaved<const T>{pairs + 2 * (j - 1)}))};
        return P{loadPoint(Interleaved<const T>{pairs + 2 * (n - j - 1)})};
    }, [&](int k, P z) { anywhere(dst)[size_t(k)] = z.v[0]; }, OfBins<T, scaled>(factor));
}

}  // namespace dft
