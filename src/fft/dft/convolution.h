// Transforms of n points as a cyclic convolution of m points, whose spectrum is multiplied by a known one. There are
// two ways to do that:
//
// In powers (Rader), for primes. Those of a primitive root g are all numbers from 1 to n - 1. With w(k) = exp(-2πi k/n)
//     X[g^-b] = x[0] + sum over a of x[g^a] w(g^(a - b)):
// m = n - 1 points in another order.
//
// With a chirp (Bluestein), for any n. As 2jk = j² + k² - (k - j)², with c(j) = exp(-πi j²/n)
//     X[k] = c(k) sum over j of x[j] c(j) / c(k - j):
// m >= 2n - 2 points, zeros behind the first n.
#pragma once

#include "core/complex.h"
#include "core/memory.h"
#include "fft/dft/passes.h"
#include "fft/fft.h"

namespace dft {

// What a transform may take, in bytes: of the memory for its tables, of the buffer, and of that for fill().
struct Room { uint64_t tables = ~uint64_t(0), work = ~uint64_t(0), scratch = ~uint64_t(0); };

template <class T> class Convolution {
public:
    // Takes memory for the tables of the cheapest one that fits. Then fill() writes them.
    Convolution(int n, Memory& memory, Room room);
    void fill(T* scratch);
    size_t scratchPoints() const;  // that fill() needs, 64-byte aligned
    size_t workPoints() const;     // that every transform needs, 64-byte aligned
    // The first point of `work` at which src and dst may begin: chirps leave room for them within.
    size_t dataPlace() const { return inPowers ? workPoints() : size_t(n); }

    // From src to dst, which may be src.
    template <bool inverse, class From, class To> void run(From src, To dst, T* work) const {
        if (inPowers)
            return runPowers(
                [&](size_t j) { return loadPoint(src + ptrdiff_t(inverse && j ? size_t(n) - j : j)); },
                [&](size_t k, Vec<T> z) { storePoint(dst + ptrdiff_t(k), z); }, work);
        runChirp([&](T* a) { products<inverse, false>(src, Interleaved<T>{a}); },
                 [&](const T* z) { products<false, inverse>(Interleaved<const T>{z}, dst); }, work);
    }
    // From single points, load(j), to single points, store(k, z); some may come twice.
    template <class Load, class Store> void runPoints(Load load, Store store, T* work) const {
        if (inPowers) return runPowers(load, store, work);
        runChirp([&](T* a) {
            for (size_t j = 0; j < size_t(n); ++j)
                storePoint(Interleaved<T>{a + 2 * j}, times(load(j), loadPoint(chirpAt(j))));
        }, [&](const T* z) {
            for (size_t k = 0; k < size_t(n); ++k)
                store(k, times(loadPoint(Interleaved<const T>{z + 2 * k}), loadPoint(chirpAt(k))));
        }, work);
    }

private:
    using Fft = ::Fft<ComplexOf<T>>;

    void layOut(Memory& memory);
    // Transforms the convolution's points at z, forwards or back. Returns the array that holds the result.
    T* transformed(bool inverse, T* z, T* other) const;
    void transformResponse(T* scratch);
    void filter(T* z) const;  // times the response
    static Vec<T> times(Vec<T> z, Vec<T> w) { return subAdd(z * realParts(w), swapPairs(z) * imagParts(w)); }

    // --- In powers.
    void fillPowers(T* scratch);
    template <class Load, class Store> void runPowers(Load load, Store store, T* work) const {
        size_t m = size_t(length);
        T *a = work, *b = work + 2 * m;
        Vec<T> x0 = load(0);
        for (size_t i = 0; i < m; ++i) storePoint(Interleaved<T>{a + 2 * i}, load(powers[i]));
        T* z = transformed(false, a, b);
        Interleaved<T> first{z};
        Vec<T> sum = x0 + loadPoint(readable(first));
        filter(z);
        storePoint(first, x0 + loadPoint(readable(first)));  // which adds it to all results
        z = transformed(true, z, z == a ? b : a);
        store(0, sum);
        for (size_t i = 0; i < m; ++i) store(powers[i ? m - i : 0], loadPoint(Interleaved<const T>{z + 2 * i}));
    }

    // --- With a chirp.
    void fillChirp(T* scratch);
    Interleaved<const T> chirpAt(size_t i) const { return {chirp + 2 * i}; }
    // dst = src·chirp, with exchanged parts of src or of the product.
    template <bool before, bool after, class From, class To> void products(From src, To dst) const {
        constexpr size_t held = joinedLength<T>;
        for (size_t i = 0, step = size_t(n - 1) % held + 1; i < size_t(n); i += step, step = held) {
            Vec<T> z = (src + ptrdiff_t(i)).loadJoined();
            z = times(before ? swapPairs(z) : z, chirpAt(i).loadJoined());
            (dst + ptrdiff_t(i)).storeJoined(after ? swapPairs(z) : z);
        }
    }
    template <class Begin, class End> void runChirp(Begin begin, End end, T* work) const {
        size_t m = size_t(length);
        T *a = work, *b = work + 2 * m;
        begin(a);
        std::memset(a + 2 * size_t(n), 0, 2 * (m - size_t(n)) * sizeof(T));
        T* z = transformed(false, a, b);
        filter(z);
        end(transformed(true, z, z == a ? b : a));
    }

    bool inPowers = false;
    int n, length = 0;                   // of the convolution
    Passes<T> passes;                    // of its points
    typename Fft::Plan* fft = nullptr;   // or this, in place
    uint8_t* fftMemory = nullptr;
    int fftBytes = 0, fftInitBytes = 0, fftBufferBytes = 0;
    T* response = nullptr;               // the spectrum that it multiplies with
    uint32_t* powers = nullptr;          // g^a mod n, or
    T* chirp = nullptr;                  // c(j)
};

}  // namespace dft
