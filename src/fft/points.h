// Complex points in registers, and where they come from.
#pragma once

#include <utility>

#include "core/element.h"
#include "core/vec.h"

// The forms of data: complex points, interleaved or with their parts in two arrays, and real samples.
enum class FftData { complex, split, real };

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

// a + i·b, a - i·b and -i·z.
template <class V, class T> Cplx<V, T> plusI(Cplx<V, T> a, Cplx<V, T> b) { return {a.re - b.im, a.im + b.re}; }
template <class V, class T> Cplx<V, T> minusI(Cplx<V, T> a, Cplx<V, T> b) { return {a.re + b.im, a.im - b.re}; }
template <class V, class T> Cplx<V, T> timesMinusI(Cplx<V, T> z) { return {z.im, -z.re}; }
// z·(cosine - i·sine).
template <class V, class T> Cplx<V, T> rotated(Cplx<V, T> z, T cosine, T sine) { return minusI(z * cosine, z * sine); }

// Loads are what transforms wait for: what was read stays in its registers.
template <class T> Points<T> held(Points<T> z) { return {held(z.re), held(z.im)}; }

// Addresses at equal distances, p + j·bytes for j < 16, from few registers: addressing modes add multiples of one for
// free, if the compiler doesn't know how the registers are related.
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

inline Vec<float> conjugate(Vec<float> z) { return z ^ Vec<float>(0, -0.f, 0, -0.f); }
inline Vec<double> conjugate(Vec<double> z) { return z ^ Vec<double>(0, -0.); }

// V/2 interleaved points as they lie in memory. `swapped` stands for the same with exchanged parts, which
// takes place only when they are transposed.
template <class T, bool swapped = false> struct Joined {
    using Real = T;
    Vec<T> v;

    friend Joined operator+(Joined a, Joined b) { return {a.v + b.v}; }
    friend Joined operator-(Joined a, Joined b) { return {a.v - b.v}; }
    friend Joined operator*(Joined a, Vec<T> scale) { return {a.v * scale}; }
    friend Joined timesMinusI(Joined z) { return {swapped ? swapPairs(conjugate(z.v)) : conjugate(swapPairs(z.v))}; }
    friend Joined plusI(Joined a, Joined b) { return {swapped ? less(a.v, b.v) : more(a.v, b.v)}; }
    friend Joined minusI(Joined a, Joined b) { return {swapped ? more(a.v, b.v) : less(a.v, b.v)}; }

private:
    // One shuffle, or two that often cancel against their neighbours.
    static Vec<T> more(Vec<T> a, Vec<T> b) { return subAdd(a, swapPairs(b)); }
    static Vec<T> less(Vec<T> a, Vec<T> b) { return swapPairs(subAdd(swapPairs(a), b)); }
};

// -i·z, to be multiplied by a real constant, which brings the signs.
template <class T, bool swapped> struct Sideways {
    Vec<T> v;
    explicit Sideways(Joined<T, swapped> z) : v(swapPairs(z.v)) {}
    Joined<T, swapped> operator*(T s) const {
        if (swapped) s = -s;
        if constexpr (sizeof(T) == 8) return {v * Vec<T>(s, -s)};
        else return {v * Vec<T>(s, -s, s, -s)};
    }
};
template <class T, bool swapped> Joined<T, swapped> rotated(Joined<T, swapped> z, T cosine, T sine) {
    return z * Vec<T>(cosine) + Sideways(z) * sine;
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

// The same for V rows of V/2 points.
template <bool swapped> void transpose(const Joined<float, swapped>* rows, Points<float>* columns) {
    Vec<float> a = rows[0].v, b = rows[1].v, c = rows[2].v, d = rows[3].v;
    Vec<float> p = interleaveLow(a, b), q = interleaveLow(c, d), r = interleaveHigh(a, b), s = interleaveHigh(c, d);
    columns[0] = {lowHalves(p, q), highHalves(p, q)}, columns[1] = {lowHalves(r, s), highHalves(r, s)};
    if (swapped) std::swap(columns[0].re, columns[0].im), std::swap(columns[1].re, columns[1].im);
}
template <bool swapped> void transpose(const Joined<double, swapped>* rows, Points<double>* columns) {
    *columns = {interleaveLow(rows[0].v, rows[1].v), interleaveHigh(rows[0].v, rows[1].v)};
    if (swapped) std::swap(columns->re, columns->im);
}

// --- Places of points. Each knows the place `points` further on and those at equal distances, and reads or writes what
// begins there:
//     load, store                V points, their real and their imaginary parts in a register each
//     loadJoined, storeJoined    V/2 points, interleaved in one register
//     loadOne, storeOne          a single point
//     loadRow                    as many as a first pass takes at a time: `rowLength`

// Between passes, points lie in blocks: V real parts, then their imaginary parts.
template <class P> struct Blocks {
    using T = std::remove_const_t<P>;
    static constexpr size_t bytes = 2 * sizeof(T);  // of a point
    P* at;

    Blocks operator+(size_t points) const { return {at + 2 * points}; }
    Blocks operator()(const auto& strides, int j) const { return {strides(at, j)}; }
    Points<T> load() const { return {held(Vec<T>::load(at)), held(Vec<T>::load(at + Vec<T>::lanes))}; }
    Points<T> loadAligned() const { return {Vec<T>::loadAligned(at), Vec<T>::loadAligned(at + Vec<T>::lanes)}; }
    void store(Points<T> z) const { z.re.store(at), z.im.store(at + Vec<T>::lanes); }
    // To the second-level cache: in the first, rows far apart compete for the same sets.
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
        auto a = held(Vec<T>::load(at)), b = held(Vec<T>::load(at + Vec<T>::lanes));
        if constexpr (swapped) return {odds(a, b), evens(a, b)};
        else return {evens(a, b), odds(a, b)};
    }
    void store(Points<T> z) const {
        if constexpr (swapped) std::swap(z.re, z.im);
        interleaveLow(z.re, z.im).store(at);
        interleaveHigh(z.re, z.im).store(at + Vec<T>::lanes);
    }
    void prefetch() const { __builtin_prefetch(at); }
    Vec<T> loadJoined() const { return held(Vec<T>::load(at)); }
    static constexpr int rowLength = Vec<T>::lanes / 2;
    Joined<T, swapped> loadRow() const { return {loadJoined()}; }
    void storeJoined(Vec<T> z) const { z.store(at); }
    Blocks<T> between() const { return {at}; }
    static Interleaved overlay(T* memory, size_t) { return {memory}; }
    bool overlaps(Interleaved<const T, swapped> src) const { return at == src.at; }
    void takeRest(Interleaved<const T, swapped>, size_t) const {}
    void copy(Interleaved<T, swapped> to, size_t points) const { std::memcpy(to.at, at, points * bytes); }
    Point<T> loadOne() const { return {anywhere(at)[swapped], anywhere(at)[!swapped]}; }
    void storeOne(Point<T> z) const { anywhere(at)[swapped] = z.re, anywhere(at)[!swapped] = z.im; }
};

// The same in two arrays of parts.
template <class P> struct TwoArrays {
    using T = std::remove_const_t<P>;
    static constexpr size_t bytes = sizeof(T);
    static constexpr bool isSwapped = false;
    P *re, *im;

    TwoArrays operator+(ptrdiff_t points) const { return {re + points, im + points}; }
    TwoArrays operator()(const auto& strides, int j) const { return {strides(re, j), strides(im, j)}; }
    Points<T> load() const { return {held(Vec<T>::load(re)), held(Vec<T>::load(im))}; }
    void store(Points<T> z) const { z.re.store(re), z.im.store(im); }
    Vec<T> loadJoined() const {
        double a, b;
        std::memcpy(&a, re, 8), std::memcpy(&b, im, 8);
        if constexpr (sizeof(T) == 8) return Vec<T>(a, b);
        else return interleaveLow(Vec<T>(_mm_castpd_ps(_mm_set_sd(a))), Vec<T>(_mm_castpd_ps(_mm_set_sd(b))));
    }
    void storeJoined(Vec<T> z) const {
        if constexpr (sizeof(T) == 4) z = _mm_shuffle_ps(z, z, 0xD8);
        double a = as<double>(z)[0], b = as<double>(z)[1];
        std::memcpy(re, &a, 8), std::memcpy(im, &b, 8);
    }
    void prefetch() const { __builtin_prefetch(re), __builtin_prefetch(im); }
    static constexpr int rowLength = Vec<T>::lanes;
    Points<T> loadRow() const { return load(); }
    TwoArrays between() const { return *this; }
    static TwoArrays overlay(T* memory, size_t points) { return {memory, memory + points}; }
    // Where only one of the two arrays is its own source, takeRest() copies the other one.
    bool overlaps(TwoArrays<const T> src) const { return re == src.re || im == src.im; }
    void takeRest(TwoArrays<const T> src, size_t points) const {
        if (re != src.re) std::memcpy(re, src.re, points * bytes);
        if (im != src.im) std::memcpy(im, src.im, points * bytes);
    }
    void copy(TwoArrays<T> to, size_t points) const {
        std::memcpy(to.re, re, points * bytes), std::memcpy(to.im, im, points * bytes);
    }
    Point<T> loadOne() const { return {*anywhere(re), *anywhere(im)}; }
    void storeOne(Point<T> z) const { *anywhere(re) = z.re, *anywhere(im) = z.im; }
};

template <class P> inline constexpr bool isSplit = false;
template <class P> inline constexpr bool isSplit<TwoArrays<P>> = true;
