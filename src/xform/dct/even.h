// Cosine transforms of an even number n of samples, from 16 on: a sweep, the complex transform of n/2 points without a
// factor, and another sweep. Samples 0, 2, 4 … and behind them 1, 3, 5 … backwards are the parts of the points. The
// sweep between points and cosines does two steps in one: from the complex transform to a real one, and from that to
// cosines.
#pragma once

#include <numbers>

#include "core/complex.h"
#include "core/flatten.h"
#include "core/scalar.h"

namespace dct {

inline Vec<float> evensBackwards(Vec<float> a, Vec<float> b) { return _mm_shuffle_ps(b, a, 0x22); }
inline Vec<double> evensBackwards(Vec<double> a, Vec<double> b) { return evens(b, a); }
inline Vec<float> oddsBackwards(Vec<float> a, Vec<float> b) { return _mm_shuffle_ps(b, a, 0x77); }
inline Vec<double> oddsBackwards(Vec<double> a, Vec<double> b) { return odds(b, a); }

// Calls body(i) for registers of n numbers. In all sweeps the last one takes some numbers again; none works in place.
template <size_t N, class Body> void eachRegister(size_t n, Body body) {
    for (size_t i = 0; i < n - N; i += N) body(i);
    body(n - N);
}

template <class T> FLATTEN void samplesToPoints(const T* x, T* z, size_t n) {
    using V = Vec<T>;
    constexpr size_t N = V::lanes;
    eachRegister<N>(n / 2, [=](size_t i) {
        V a = V::load(x + 2 * i), b = V::load(x + 2 * i + N);
        evens(a, b).store(z + i), oddsBackwards(a, b).store(z + (n - N - i));
    });
}
template <class T> FLATTEN void pointsToSamples(const T* z, T* x, size_t n) {
    using V = Vec<T>;
    constexpr size_t N = V::lanes;
    eachRegister<N>(n / 2, [=](size_t i) {
        V a = V::load(z + i), b = reverse(V::load(z + (n - N - i)));
        interleaveLow(a, b).store(x + 2 * i), interleaveHigh(a, b).store(x + 2 * i + N);
    });
}

// A register of bins k, k + 1 …
template <class T> using Bins = Split<ComplexOf<T>>;
template <class T> Bins<T> load(const T* z) {
    return Bins<T>::Samples::load(reinterpret_cast<const ComplexOf<T>*>(z));
}
template <class T> void store(Bins<T> bins, T* z) {
    typename Bins<T>::Samples(bins).store(reinterpret_cast<ComplexOf<T>*>(z));
}
template <class C> Split<C> timesConjugate(Split<C> a, Split<C> b) {
    return {a.re * b.re + a.im * b.im, a.im * b.re - a.re * b.im};
}
template <class C> Split<C> reversedConjugate(Split<C> a) { return {reverse(a.re), -reverse(a.im)}; }

// Bins k = 1 to n/4 are turned and scaled by a = exp(-πi k/2n)/sqrt(2n) and b = -i a exp(-2πi k/n), in both directions.
template <class T> constexpr size_t factorSize(size_t n) {
    return (n / 4 + Vec<T>::lanes - 1) / Vec<T>::lanes * Vec<T>::lanes * 4;
}
template <class T> void makeFactors(size_t n, T* table) {
    constexpr size_t N = Vec<T>::lanes;
    double g = q5_zolsSqrtOne(.5 / double(n)), unit = std::numbers::pi / 2 / double(n);
    for (size_t k = 0; k < n / 4; k += N, table += 4 * N)
        for (size_t i = 0; i < N; ++i) {
            const double angle = double(std::min(k, n / 4 - N) + i + 1) * unit;
            const Cplx64f a = pointAt(angle), b = pointAt(5 * angle);
            table[i] = T(g * a.re), table[N + i] = T(-g * a.im);
            table[2 * N + i] = T(-g * b.im), table[3 * N + i] = T(-g * b.re);
        }
}
// Calls join(k, a, b) for a register of bins at a time.
template <class T, class Join> void eachBins(size_t n, const T* factors, Join join) {
    constexpr size_t N = Vec<T>::lanes;
    eachRegister<N>(n / 4, [&](size_t i) {
        auto factor = [&](size_t i) { return Vec<T>::loadAligned(factors + i * N); };
        join(i + 1, Bins<T>(factor(0), factor(1)), Bins<T>(factor(2), factor(3)));
        factors += 4 * N;
    });
}

// first: 1/sqrt(n).
template <class T> FLATTEN void pointsToCosines(const T* z, T* y, size_t n, const T* factors, T first) {
    constexpr size_t N = Vec<T>::lanes;
    const size_t m = n / 2;
    eachBins(n, factors, [=](size_t k, Bins<T> a, Bins<T> b) {
        const T* behind = z + 2 * (m - k - (N - 1));
        Vec<T> c = Vec<T>::load(behind), d = Vec<T>::load(behind + N);
        Vec<T> re = evensBackwards(c, d), im = oddsBackwards(c, d);  // the other bins, whose conjugates meet p
        Bins<T> p = load(z + 2 * k), s = Bins<T>(p.re + re, p.im - im) * a, t = Bins<T>(p.re - re, p.im + im) * b;
        Bins<T> u = s + t, v = s - t;
        const Vec<T> half = T(std::numbers::sqrt2 / 2);
        re = v.re * half, im = v.im * half;
        u.re.store(y + k), (re + im).store(y + m + k);
        reverse(re - im).store(y + (m - k - (N - 1))), reverse(-u.im).store(y + (n - k - (N - 1)));
    });
    anywhere(y)[0] = (z[0] + z[1]) * first, anywhere(y)[m] = (z[0] - z[1]) * first;
}
template <class T> FLATTEN void cosinesToPoints(const T* y, T* z, size_t n, const T* factors, T first) {
    constexpr size_t N = Vec<T>::lanes;
    const size_t m = n / 2;
    eachBins(n, factors, [=](size_t k, Bins<T> a, Bins<T> b) {
        auto up = [=](size_t at) { return Vec<T>::load(y + at); };
        auto down = [=](size_t at) { return reverse(Vec<T>::load(y + (at - (N - 1)))); };
        Vec<T> half = T(std::numbers::sqrt2 / 2), before = down(m - k), behind = up(m + k);
        Bins<T> p = {up(k), -down(n - k)}, q = {(before + behind) * half, (behind - before) * half};
        Bins<T> s = timesConjugate(p + q, a), t = timesConjugate(p - q, b);
        store<T>(s + t, z + 2 * k), store<T>(reversedConjugate(s - t), z + 2 * (m - k - (N - 1)));
    });
    T a = anywhere(y)[0] * first, b = anywhere(y)[m] * first;
    z[0] = a + b, z[1] = a - b;
}

}  // namespace dct
