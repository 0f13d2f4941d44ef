// Complex points in registers. All transforms compute on these; only their first reads and last
// writes know how the caller's data lie.
#pragma once

#include <utility>

#include "core/element.h"
#include "core/vec.h"

// A complex number of two parts. V is T for one point, Vec<T> for as many as a register has lanes.
template <class V, class T = V> struct Cplx {
    using Real = T;
    V re, im;

    friend Cplx operator+(Cplx a, Cplx b) { return {a.re + b.re, a.im + b.im}; }
    friend Cplx operator-(Cplx a, Cplx b) { return {a.re - b.re, a.im - b.im}; }
    friend Cplx operator*(Cplx a, Cplx w) { return {a.re * w.re - a.im * w.im, a.im * w.re + a.re * w.im}; }
    friend Cplx operator*(Cplx a, V scale) { return {a.re * scale, a.im * scale}; }
};
template <class T> using Point = Cplx<T>;
template <class T> using Points = Cplx<Vec<T>, T>;

// a + i·b and a - i·b.
template <class V, class T> Cplx<V, T> plusI(Cplx<V, T> a, Cplx<V, T> b) { return {a.re - b.im, a.im + b.re}; }
template <class V, class T> Cplx<V, T> minusI(Cplx<V, T> a, Cplx<V, T> b) { return {a.re + b.im, a.im - b.re}; }

// Between passes, points lie in blocks: the real parts of V points, then their imaginary parts.
// p is a multiple of 16.
template <class T> Points<T> loadBlock(const T* p) {
    auto v = reinterpret_cast<const typename Vec<T>::Reg*>(p);
    return {v[0], v[1]};
}
template <class T> void storeBlock(T* p, Points<T> z) {
    auto v = reinterpret_cast<typename Vec<T>::Reg*>(p);
    v[0] = z.re, v[1] = z.im;
}

// A caller's points at any address: interleaved, or in two arrays of parts. `swapped` exchanges the
// parts of every point; done on both sides, that turns a forward transform into an inverse one.
template <class P, bool swapped = false> struct Interleaved {
    using T = std::remove_const_t<P>;
    P* parts;

    Point<T> point(size_t i) const {
        auto* p = anywhere(parts + 2 * i);
        return {p[swapped], p[!swapped]};
    }
    void put(size_t i, Point<T> z) const {
        auto* p = anywhere(parts + 2 * i);
        p[swapped] = z.re, p[!swapped] = z.im;
    }
    Points<T> load(size_t i) const {
        auto a = Vec<T>::load(parts + 2 * i), b = Vec<T>::load(parts + 2 * i + Vec<T>::lanes);
        if constexpr (swapped) return {odds(a, b), evens(a, b)};
        else return {evens(a, b), odds(a, b)};
    }
    void store(size_t i, Points<T> z) const {
        if constexpr (swapped) std::swap(z.re, z.im);
        interleaveLow(z.re, z.im).store(parts + 2 * i);
        interleaveHigh(z.re, z.im).store(parts + 2 * i + Vec<T>::lanes);
    }
};
template <class P> struct Split {
    using T = std::remove_const_t<P>;
    P *re, *im;

    Point<T> point(size_t i) const { return {anywhere(re)[i], anywhere(im)[i]}; }
    void put(size_t i, Point<T> z) const { anywhere(re)[i] = z.re, anywhere(im)[i] = z.im; }
    Points<T> load(size_t i) const { return {Vec<T>::load(re + i), Vec<T>::load(im + i)}; }
    void store(size_t i, Points<T> z) const { z.re.store(re + i), z.im.store(im + i); }
};

// Rows become columns: lane i of z[j] and lane j of z[i] change places.
inline void transpose(Vec<float>* v) {
    auto a = interleaveLow(v[0], v[1]), b = interleaveHigh(v[0], v[1]);
    auto c = interleaveLow(v[2], v[3]), d = interleaveHigh(v[2], v[3]);
    v[0] = lowHalves(a, c), v[1] = highHalves(a, c), v[2] = lowHalves(b, d), v[3] = highHalves(b, d);
}
inline void transpose(Vec<double>* v) {
    auto a = v[0];
    v[0] = interleaveLow(a, v[1]), v[1] = interleaveHigh(a, v[1]);
}
template <class T> void transpose(Points<T>* z) {
    constexpr size_t V = Vec<T>::lanes;
    Vec<T> re[V], im[V];
    for (size_t i = 0; i < V; ++i) re[i] = z[i].re, im[i] = z[i].im;
    transpose(re), transpose(im);
    for (size_t i = 0; i < V; ++i) z[i] = {re[i], im[i]};
}
