// Complex points in registers, and where they come from.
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

// The compiler would rather read a value twice than keep it, but loads are what transforms wait for.
template <class T> Vec<T> kept(Vec<T> a) {
    asm("" : "+x"(a.v));
    return a;
}
template <class T> Points<T> kept(Points<T> z) { return {kept(z.re), kept(z.im)}; }

// Addresses at equal distances, p + j·bytes for j < 16, out of few registers: the processor adds
// multiples of one register by itself, if the compiler doesn't know how the registers are related.
class Strides {
public:
    explicit Strides(size_t bytes)
        : one(hidden(bytes)), three(hidden(3 * bytes)), five(hidden(5 * bytes)), seven(hidden(7 * bytes)) {}
    template <class P> P* operator()(P* p, int j) const {
        size_t distance[] = {0, one, 2 * one, three, 4 * one, five, 2 * three, seven};
        return reinterpret_cast<P*>(reinterpret_cast<uintptr_t>(p) + (j & 8) * one + distance[j & 7]);
    }

    static size_t hidden(size_t n) {
        asm("" : "+r"(n));
        return n;
    }

private:
    size_t one, three, five, seven;
};

// The same for four addresses, p + (j & 1)·a + (j / 2)·b.
class Corners {
public:
    Corners(size_t a, size_t b) : one(Strides::hidden(a)), two(Strides::hidden(b)), three(Strides::hidden(a + b)) {}
    template <class P> P* operator()(P* p, int j) const {
        size_t distance[] = {0, one, two, three};
        return reinterpret_cast<P*>(reinterpret_cast<uintptr_t>(p) + distance[j]);
    }

private:
    size_t one, two, three;
};

// V interleaved points as they lie in memory. `swapped` stands for the same with exchanged parts, which
// takes place only when they are transposed.
template <class T, bool swapped> struct Row {
    using Real = T;
    Vec<T> low, high;

    friend Row operator+(Row a, Row b) { return {a.low + b.low, a.high + b.high}; }
    friend Row operator-(Row a, Row b) { return {a.low - b.low, a.high - b.high}; }
    friend Row operator*(Row a, Vec<T> scale) { return {a.low * scale, a.high * scale}; }
};
inline Vec<float> conjugate(Vec<float> z) { return z ^ Vec<float>(_mm_setr_ps(0, -0.f, 0, -0.f)); }
inline Vec<double> conjugate(Vec<double> z) { return z ^ Vec<double>(_mm_setr_pd(0, -0.)); }
template <class T> Vec<T> timesMinusI(Vec<T> z) { return conjugate(swapPairs(z)); }
template <class T, bool swapped> Row<T, swapped> minusI(Row<T, swapped> a, Row<T, swapped> b) {
    Row<T, swapped> turned = {timesMinusI(b.low), timesMinusI(b.high)};
    return swapped ? a - turned : a + turned;
}
template <class T, bool swapped> Row<T, swapped> plusI(Row<T, swapped> a, Row<T, swapped> b) {
    Row<T, swapped> turned = {timesMinusI(b.low), timesMinusI(b.high)};
    return swapped ? a + turned : a - turned;
}

// Turns V rows of V points into columns: point j of row i becomes point i of column j.
inline void transpose(const Points<float>* rows, Points<float>* columns) {
    auto parts = [&](auto part) {
        Vec<float> a = rows[0].*part, b = rows[1].*part, c = rows[2].*part, d = rows[3].*part;
        Vec<float> p = interleaveLow(a, b), q = interleaveLow(c, d), r = interleaveHigh(a, b), s = interleaveHigh(c, d);
        columns[0].*part = lowHalves(p, q), columns[1].*part = highHalves(p, q);
        columns[2].*part = lowHalves(r, s), columns[3].*part = highHalves(r, s);
    };
    parts(&Points<float>::re), parts(&Points<float>::im);
}
inline void transpose(const Points<double>* rows, Points<double>* columns) {
    columns[0] = {interleaveLow(rows[0].re, rows[1].re), interleaveLow(rows[0].im, rows[1].im)};
    columns[1] = {interleaveHigh(rows[0].re, rows[1].re), interleaveHigh(rows[0].im, rows[1].im)};
}

template <bool swapped> void transpose(const Row<float, swapped>* rows, Points<float>* columns) {
    auto two = [&](auto half, Points<float>* to) {
        Vec<float> a = rows[0].*half, b = rows[1].*half, c = rows[2].*half, d = rows[3].*half;
        Vec<float> p = interleaveLow(a, b), q = interleaveLow(c, d), r = interleaveHigh(a, b), s = interleaveHigh(c, d);
        to[0] = {lowHalves(p, q), highHalves(p, q)}, to[1] = {lowHalves(r, s), highHalves(r, s)};
        if (swapped) std::swap(to[0].re, to[0].im), std::swap(to[1].re, to[1].im);
    };
    two(&Row<float, swapped>::low, columns), two(&Row<float, swapped>::high, columns + 2);
}
template <bool swapped> void transpose(const Row<double, swapped>* rows, Points<double>* columns) {
    auto one = [&](auto half, Points<double>* to) {
        *to = {interleaveLow(rows[0].*half, rows[1].*half), interleaveHigh(rows[0].*half, rows[1].*half)};
        if (swapped) std::swap(to->re, to->im);
    };
    one(&Row<double, swapped>::low, columns), one(&Row<double, swapped>::high, columns + 1);
}

// --- Places of points: each reads or writes the V points that begin there, knows the place `points`
// further on and those at equal distances.

// Between passes, points lie in blocks: V real parts, then their imaginary parts.
template <class P> struct Blocks {
    using T = std::remove_const_t<P>;
    static constexpr size_t bytes = 2 * sizeof(T);  // of a point
    P* at;

    Blocks operator+(size_t points) const { return {at + 2 * points}; }
    Blocks operator()(const auto& strides, int j) const { return {strides(at, j)}; }
    Points<T> load() const { return {kept(Vec<T>::load(at)), kept(Vec<T>::load(at + Vec<T>::lanes))}; }
    void store(Points<T> z) const { z.re.store(at), z.im.store(at + Vec<T>::lanes); }
    // To the second-level cache: in the first, rows far apart compete for the same places.
    void prefetch() const { __builtin_prefetch(at, 0, 2); }
};

// A caller's points, at any address. between() sees the same memory as a place for points between passes,
// overlay() other memory as a place of the same kind for `points` points. `swapped` exchanges the parts of
// every point; done on both sides, that turns a forward transform into an inverse one.
template <class P, bool swapped = false> struct Interleaved {
    using T = std::remove_const_t<P>;
    static constexpr size_t bytes = 2 * sizeof(T);
    static constexpr bool isSwapped = swapped;
    P* at;

    Interleaved operator+(ptrdiff_t points) const { return {at + 2 * points}; }
    Interleaved operator()(const auto& strides, int j) const { return {strides(at, j)}; }
    Points<T> load() const {
        auto a = kept(Vec<T>::load(at)), b = kept(Vec<T>::load(at + Vec<T>::lanes));
        if constexpr (swapped) return {odds(a, b), evens(a, b)};
        else return {evens(a, b), odds(a, b)};
    }
    void store(Points<T> z) const {
        if constexpr (swapped) std::swap(z.re, z.im);
        interleaveLow(z.re, z.im).store(at);
        interleaveHigh(z.re, z.im).store(at + Vec<T>::lanes);
    }
    void prefetch() const { __builtin_prefetch(at); }
    Vec<T> loadJoined() const { return kept(Vec<T>::load(at)); }
    void storeJoined(Vec<T> z) const { z.store(at); }
    Row<T, swapped> loadRow() const { return {kept(Vec<T>::load(at)), kept(Vec<T>::load(at + Vec<T>::lanes))}; }
    Blocks<T> between() const { return {at}; }
    static Interleaved overlay(T* memory, size_t) { return {memory}; }
    bool isSameAs(Interleaved<const T, swapped> src, size_t) const { return at == src.at; }
    void copy(Interleaved<T, swapped> to, size_t points) const { std::memcpy(to.at, at, points * bytes); }
    Point<T> loadOne() const { return {anywhere(at)[swapped], anywhere(at)[!swapped]}; }
    void storeOne(Point<T> z) const { anywhere(at)[swapped] = z.re, anywhere(at)[!swapped] = z.im; }
};

// The same in two arrays of parts.
template <class P> struct Split {
    using T = std::remove_const_t<P>;
    static constexpr size_t bytes = sizeof(T);
    static constexpr bool isSwapped = false;
    P *re, *im;

    Split operator+(ptrdiff_t points) const { return {re + points, im + points}; }
    Split operator()(const auto& strides, int j) const { return {strides(re, j), strides(im, j)}; }
    Points<T> load() const { return {kept(Vec<T>::load(re)), kept(Vec<T>::load(im))}; }
    void store(Points<T> z) const { z.re.store(re), z.im.store(im); }
    Vec<T> loadJoined() const {
        double a, b;
        std::memcpy(&a, re, 8), std::memcpy(&b, im, 8);
        if constexpr (sizeof(T) == 8) return _mm_setr_pd(a, b);
        else return interleaveLow(Vec<T>(_mm_castpd_ps(_mm_set_sd(a))), Vec<T>(_mm_castpd_ps(_mm_set_sd(b))));
    }
    void storeJoined(Vec<T> z) const {
        if constexpr (sizeof(T) == 4) z = _mm_shuffle_ps(z, z, 0xD8);
        double a = as<double>(z)[0], b = as<double>(z)[1];
        std::memcpy(re, &a, 8), std::memcpy(im, &b, 8);
    }
    void prefetch() const { __builtin_prefetch(re), __builtin_prefetch(im); }
    Points<T> loadRow() const { return load(); }
    Split between() const { return *this; }
    static Split overlay(T* memory, size_t points) { return {memory, memory + points}; }
    // Where only one of the two arrays is its own source, the other one is copied.
    bool isSameAs(Split<const T> src, size_t points) const {
        if (re != src.re && im != src.im) return false;
        if (re != src.re) std::memcpy(re, src.re, points * bytes);
        if (im != src.im) std::memcpy(im, src.im, points * bytes);
        return true;
    }
    void copy(Split<T> to, size_t points) const {
        std::memcpy(to.re, re, points * bytes), std::memcpy(to.im, im, points * bytes);
    }
    Point<T> loadOne() const { return {*anywhere(re), *anywhere(im)}; }
    void storeOne(Point<T> z) const { *anywhere(re) = z.re, *anywhere(im) = z.im; }
};

template <class P> inline constexpr bool isSplit = false;
template <class P> inline constexpr bool isSplit<Split<P>> = true;
