// Transforms in passes: how a length is divided, the tables, and how the passes follow each other.
#pragma once

#include <array>

#include "core/memory.h"
#include "fft/dft/primes.h"

namespace dft {

struct Radix { int points, cost = 0; };
// Relative costs of the passes, per point; measured in the first-level cache.
inline constexpr Radix radices[] = {{40, 132}, {32, 130}, {30, 127}, {24, 110}, {20, 110}, {15, 113}, {14, 114},
                                    {13, 144}, {12, 84},  {11, 130}, {10, 91},  {9, 112},  {8, 80},   {7, 100},
                                    {6, 69},   {5, 77},   {4, 59},   {3, 53},   {2, 57}};
inline constexpr int costOfAny = 15;  // of every pass, for the caches
inline constexpr int cheapestBit = 27;  // per bit of n, at least: 24 points are 4.6 bits
// Lengths that take a single pass; floats only up to 32, or where the length is a radix.
inline constexpr Radix singlePass[] = {{60}, {48}, {40}, {36}, {32}, {30}, {28}, {27}, {26}, {25}, {24}, {22}, {21},
                                       {20}, {18}, {15}, {14}, {13}, {12}, {11}, {10}, {9},  {7},  {6},  {5},  {3}};
constexpr bool isOneOf(const auto& list, int n) {
    return std::any_of(std::begin(list), std::end(list), [=](Radix r) { return r.points == n; });
}
template <class T> constexpr bool isSinglePass(int n) {
    return isOneOf(singlePass, n) && (sizeof(T) == 8 || n <= 32 || isOneOf(radices, n));
}

// table[r] is functionOf(r as a compile-time number), for the radices of a list.
template <const auto& list, class FunctionOf> constexpr auto tableOf(FunctionOf functionOf) {
    return [&]<size_t... i>(std::index_sequence<i...>) {
        std::array<decltype(functionOf(std::integral_constant<int, 2>())), 61> table = {};
        ((table[size_t(list[i].points)] = functionOf(std::integral_constant<int, list[i].points>())), ...);
        return table;
    }(std::make_index_sequence<std::size(list)>());
}

// The passes of n points, and what they read.
template <class T> struct Passes {
    int n = 0, count = 0, cost = 0;  // the cost of a point
    uint8_t radix[20] = {};          // first pass first; from 17 on primes, which come last
    T* tables = nullptr;             // for each pass: that of a new prime, then twiddles

    bool isNewPrime(int i) const { return isPrimeRadix(radix[i]) && (i == 0 || radix[i] != radix[i - 1]); }
};

// Whether passes take n points: no prime above 149 divides them, and n is no prime that costs less as a convolution.
template <class T> inline constexpr int largestAlone = sizeof(T) == 4 ? 59 : 89;
template <class T> bool hasPasses(int n);
// How to divide such an n.
template <class T> Passes<T> passesOf(int n);

// exp(-2πi k/n), from a table that divides the circle into n·step parts.
template <class T> struct Roots {
    const Point<T>* circle;
    size_t step = 1;
    Point<T> operator()(size_t k) const { return circle[k * step]; }
};

template <class T> size_t twiddlesOf(int r, size_t s) {  // in elements
    constexpr size_t held = joinedLength<T>;
    return s > 1 ? 2 * size_t(r - 1) * ((s + held - 1) & -held) : 0;
}
template <class T> size_t tableSize(const Passes<T>& passes);  // in elements
// Fills them; they begin at a multiple of 16.
template <class T> void fillTable(const Passes<T>& passes, Roots<T> root);

// The passes themselves, by their radix. Each combination of places is compiled once, in a file of its own.
template <bool reversed, class From, class To> void runAtOnce(int n, From from, To to);
template <bool reversed, class From, class To> void runFirst(int radix, From from, To to, size_t n);
template <class From, class To, class T>
void runLater(int radix, From from, To to, size_t n, size_t s, const T* twiddles);

template <class P> Interleaved<const P> readable(Interleaved<P> p) { return {p.at}; }
template <class P> TwoArrays<const P> readable(TwoArrays<P> p) { return {p.re, p.im}; }
template <class Place> auto readable(Scaled<Place> p) { return readable(p.to); }

// From src to dst, through `between`, the memory of dst, and `work`, a place for n points. Three passes go from src to
// between, work and dst, two from src to work and dst. So src may be dst if their number is even, and lie in `work` if
// it is odd.
template <bool inverse, class T, class From, class To, class Between>
void runPasses(const Passes<T>& passes, From src, To dst, Between between, Interleaved<T> work) {
    const T *w = passes.tables, *prime = nullptr;
    size_t n = size_t(passes.n), s = 1;
    for (int i = 0, left = passes.count; left; ++i, --left) {
        int r = passes.radix[i];
        bool isPrime = isPrimeRadix(r);
        if (passes.isNewPrime(i)) prime = w, w += primeTableSize<T>(r);
        auto first = [&](auto to) {
            if (isPrime) primePass<inverse>(r, src, to, n, s, w, prime);
            else runFirst<inverse>(r, src, to, n);
        };
        auto later = [&](auto from, auto to) {
            if (isPrime) primePass<false>(r, from, to, n, s, w, prime);
            else runLater(r, from, to, n, s, w);
        };
        if (left > 1 && left % 2 == 0) i ? later(readable(between), work) : first(work);
        else if (left > 1) i ? later(readable(work), between) : first(between);
        else if (i) later(readable(work), dst);
        else if (isPrime)
            primeAtOnce(r, prime, [&](int j) { return loadPoint(src + (inverse && j ? r - j : j)); },
                        [&](int k, Vec<T> z) { storePoint(dst + k, z); });
        else runAtOnce<inverse>(r, src, dst);
        w += twiddlesOf<T>(r, s), s *= size_t(r);
    }
}

// n points at `memory` instead of src, if src lies where `to` does.
template <class T> Interleaved<const T> movedAway(Interleaved<const T> src, Interleaved<T> to, T* memory, size_t n) {
    if (src.at != to.at) return src;
    std::memcpy(memory, src.at, 2 * n * sizeof(T));
    return {memory};
}
template <class T> TwoArrays<const T> movedAway(TwoArrays<const T> src, TwoArrays<T> to, T* memory, size_t n) {
    if (src.re != to.re && src.re != to.im && src.im != to.re && src.im != to.im) return src;
    std::memcpy(memory, src.re, n * sizeof(T)), std::memcpy(memory + n, src.im, n * sizeof(T));
    return {memory, memory + n};
}
template <class T> TwoArrays<const T> movedAway(TwoArrays<const T> src, Scaled<TwoArrays<T>> to, T* memory, size_t n) {
    return movedAway(src, to.to, memory, n);
}

// The same for any src and dst; `between` is dst without a factor.
template <bool inverse, class T, class From, class To, class Between>
void transform(const Passes<T>& passes, From src, To dst, Between between, Interleaved<T> work) {
    // In place, the first of an odd number of passes would overwrite what it still has to read.
    if (passes.count % 2 && passes.count > 1) src = movedAway(src, between, work.at, size_t(passes.n));
    runPasses<inverse>(passes, src, dst, between, work);
}

// Between two arrays of n points, from a on. Returns the one that holds the result.
template <bool inverse, class T> T* alternate(const Passes<T>& passes, T* a, T* b) {
    if (passes.count % 2) std::swap(a, b);
    Interleaved<T> to{a};
    runPasses<inverse>(passes, Interleaved<const T>{passes.count % 2 ? b : a}, to, to, Interleaved<T>{b});
    return a;
}

}  // namespace dft
