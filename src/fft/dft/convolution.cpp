/*
 * Turns a transform of n points into two transforms of m points with a multiplication between
 * them, and prepares what that takes. The constructor picks passes over powers, passes over a
 * chirp or a power-of-two FFT, and takes the memory. fill() must run before any transform: it
 * writes the roots or the FFT's plan first, because the response is then transformed with them.
 * The response carries the factor 1/m, so that going forwards and back needs no scaling.
 */
#include "fft/dft/convolution.h"

#include <bit>

#include "fft/dft/circle.h"
#include "fft/dft/primes.h"

namespace dft {
namespace {

// Even numbers fail only in the last line, so 2 counts as no prime here.
bool isPrime(int n) {
    for (int d = 3; d * d <= n; d += 2)
        if (n % d == 0) return false;
    return n % 2;
}

// The cheapest length for a chirp's convolution in passes: from 2n - 2 points up to the next power of two.
template <class T> Passes<T> passesForChirp(int n) {
    Passes<T> best;
    int64_t least = INT64_MAX;
    // Distances k - j run from -(n - 1) to n - 1. With m = 2n - 2 both ends share a point, which
    // is harmless as the chirp is symmetric. For n = 17 the search runs from 32 to 64.
    for (int m = (2 * n - 2 + 3) & -4, most = int(std::bit_ceil(unsigned(2 * n - 1))); m <= most; m += 4) {
        int rest = m;
        for (int p : {2, 3, 5, 7})
            while (rest % p == 0) rest /= p;
        if (rest > 1) continue;
        // This lower bound grows with m, so no later length can win either. For m = 60 it is 60 ·
        // 27 · 5 = 8100.
        if (int64_t(m) * cheapestBit * (std::bit_width(unsigned(m)) - 1) >= least) break;
        Passes<T> passes = passesOf<T>(m);
        if (int64_t cost = int64_t(m) * passes.cost; cost < least) least = cost, best = passes;
    }
    return best;
}

template <class T> int64_t costOf(const Passes<T>& passes) { return int64_t(passes.n) * passes.cost; }

}  // namespace

template <class T> Convolution<T>::Convolution(int n, Memory& memory, Room room) : n(n) {
    // Sets the members as it tries, but lays out on a copy, so a refused choice takes nothing from
    // `memory`. The next trial or the fallback overwrites what it left.
    auto fits = [&](const Passes<T>& chosen, bool powers) {
        passes = chosen, length = passes.n, inPowers = powers;
        Memory trial = memory;
        layOut(trial);
        constexpr size_t point = 2 * sizeof(T);
        return trial.taken() <= room.tables && workPoints() * point <= room.work &&
               scratchPoints() * point <= room.scratch;
    };
    // Beyond, there is no room for the two arrays of a convolution in passes.
    constexpr int mostInPasses = sizeof(T) == 4 ? 80000 : 40000;
    bool inPasses = false;
    if (n <= mostInPasses) {
        Passes<T> forChirp = passesForChirp<T>(n), forPowers;
        if (isPrime(n) && hasPasses<T>(n - 1)) forPowers = passesOf<T>(n - 1);
        // The order matters, since the last trial that fits stays in the members. A chirp whose
        // best length is a power of two is left to the FFT below.
        inPasses = (forPowers.count && costOf(forPowers) < costOf(forChirp) && fits(forPowers, true)) ||
                   (!std::has_single_bit(unsigned(forChirp.n)) && fits(forChirp, false));
    }
    if (!inPasses) {
        // An empty `passes` is what tells all other methods to use the FFT. For n = 100 it takes
        // 199 points up to 256.
        passes = {}, inPowers = false, length = int(std::bit_ceil(unsigned(2 * n - 1)));
        Fft::getSize(std::countr_zero(unsigned(length)), scaleNone, hintNone, &fftBytes, &fftInitBytes,
                     &fftBufferBytes);
    }
    layOut(memory);
}

// Runs for trials too, so it sets pointers and leaves the writing to fill().
template <class T> void Convolution<T>::layOut(Memory& memory) {
    size_t m = size_t(length), turns = 2 * size_t(n);
    if (inPowers) powers = memory.take<uint32_t>(m), response = memory.take<T>(2 * m);
    else chirp = memory.take<T>(turns), response = memory.take<T>(2 * std::max(m, turns));  // see fillChirp()
    if (passes.count) passes.tables = memory.take<T>(tableSize(passes));
    else fftMemory = memory.take<uint8_t>(size_t(fftBytes));
}

// The number of points that take up so many bytes.
template <class T> size_t pointsIn(int bytes) { return (size_t(bytes) + 2 * sizeof(T) - 1) / (2 * sizeof(T)); }
// Passes alternate between two arrays of m points; the FFT works in place, with its buffer behind
// the points.
template <class T> size_t Convolution<T>::workPoints() const {
    return size_t(length) + (passes.count ? size_t(length) : pointsIn<T>(fftBufferBytes));
}
// In powers the circle has n = m + 1 points, one more than the second array of the transform.
template <class T> size_t Convolution<T>::scratchPoints() const {
    return passes.count ? size_t(std::max(n, length)) : pointsIn<T>(std::max(fftInitBytes, fftBufferBytes));
}

template <class T> void Convolution<T>::fill(T* scratch) {
    Point<T>* circle = reinterpret_cast<Point<T>*>(scratch);
    size_t m = size_t(length);
    if (passes.count) makeCircle(m, circle), fillTable(passes, Roots<T>{circle});
    else Fft::init(&fft, std::countr_zero(m), scaleNone, hintNone, fftMemory, reinterpret_cast<uint8_t*>(scratch));
    if (inPowers) fillPowers(scratch);
    else fillChirp(scratch);
}
template <class T> void Convolution<T>::fillPowers(T* scratch) {
    size_t m = size_t(length);
    uint32_t p = uint32_t(n), g = primitiveRootOf(p);
    // Wide x keeps the product from overflowing. For n = 7 and g = 3 this gives 1, 3, 2, 6, 4, 5.
    for (uint64_t i = 0, x = 1; i < m; ++i, x = x * g % p) powers[i] = uint32_t(x);
    Point<T>* circle = reinterpret_cast<Point<T>*>(scratch);
    makeCircle(p, circle);
    for (size_t i = 0; i < m; ++i) {
        // As g^m = 1, entry m - i is g^-i: with the powers above, i = 1 takes 5, and 3 · 5 = 15 is
        // 1 mod 7.
        Point<T> w = circle[powers[i ? m - i : 0]];
        response[2 * i] = w.re / T(m), response[2 * i + 1] = w.im / T(m);
    }
    transformResponse(scratch);
    // The roots other than 1 add up to -1, which replaces the rounded sum.
    response[0] = -1 / T(m), response[1] = 0;  // exactly: the sum of all points comes back from there
}
template <class T> void Convolution<T>::fillChirp(T* scratch) {
    size_t m = size_t(length), turns = 2 * size_t(n);
    Point<T>* circle = reinterpret_cast<Point<T>*>(response);  // which has room for them, even if m is 2n - 2
    makeCircle(turns, circle);
    // Steps from j² to (j + 1)² modulo 2n, so squares never grow large. For n = 5 they are 0, 1,
    // 4, 9, 6.
    for (size_t j = 0, square = 0; j < size_t(n); square = (square + 2 * j + 1) % turns, ++j)
        chirp[2 * j] = circle[square].re, chirp[2 * j + 1] = circle[square].im;
    std::memset(response, 0, 2 * m * sizeof(T));
    // Negative distances wrap around to m - j. For n = 5 and m = 8, j = 3 fills points 3 and 5,
    // while j = 4 fills point 4 twice with the same value.
    for (size_t j = 0; j < size_t(n); ++j)
        for (size_t k : {j, (m - j) % m})
            response[2 * k] = chirp[2 * j] / T(m), response[2 * k + 1] = -chirp[2 * j + 1] / T(m);
    transformResponse(scratch);
}
template <class T> void Convolution<T>::transformResponse(T* scratch) {
    // After an odd number of passes the spectrum lies in scratch.
    if (T* spectrum = transformed(false, response, scratch); spectrum != response)
        std::memcpy(response, spectrum, 2 * size_t(length) * sizeof(T));
}

// Callers must go on with the returned array: `other` is the second array for passes, but merely a
// buffer for the FFT.
template <class T> T* Convolution<T>::transformed(bool inverse, T* z, T* other) const {
    if (passes.count) return (inverse ? dft::alternate<true, T> : dft::alternate<false, T>)(passes, z, other);
    auto points = reinterpret_cast<ComplexOf<T>*>(z);
    (inverse ? Fft::inverse : Fft::forward)(points, points, fft, reinterpret_cast<uint8_t*>(other));
    return z;
}
template <class T> void Convolution<T>::filter(T* z) const {
    constexpr size_t held = joinedLength<T>;
    for (size_t i = 0; i < size_t(length); i += held)  // an even number of points
        times(Vec<T>::load(z + 2 * i), Vec<T>::load(response + 2 * i)).store(z + 2 * i);
}

template class Convolution<float>;
template class Convolution<double>;

}  // namespace dft
