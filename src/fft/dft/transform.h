// The transform of n complex points, whatever n is, from any places to any others. Lengths up to what the reported
// sizes have room for; for powers of two above 1024 there is something faster, the FFT.
#pragma once

#include "core/complex.h"
#include "fft/dft/composite.h"
#include "fft/fft.h"

namespace dft {

// What a transform may take, in bytes.
struct Room { uint64_t tables = ~uint64_t(0), work = ~uint64_t(0), scratch = ~uint64_t(0); };

template <class T> class Transform {
public:
    Transform() = default;
    // Chooses how to transform n points, n > 1.
    explicit Transform(int n, Room room = {});

    // Takes memory for the tables; without an address the memory only counts. Then fill() writes them.
    void layOut(Memory& memory);
    void fill(T* scratch);
    // The same from exp(-2πi k/n), which the owner has anyway. For transforms in passes only.
    bool isInPasses() const { return way == Way::passes; }
    bool needsRoots() const { return isInPasses() && tableSize(passes); }
    void fill(Roots<T> root) { fillTable(passes, const_cast<T*>(passes.tables), root); }

    bool endsInOther() const { return isInPasses() && passes.count % 2; }  // of two arrays, see alternate()
    // Whether run() would write to dst before it has read all of src, if that were the same; then it copies src first.
    bool copiesInPlace() const { return endsInOther() && passes.count > 1; }

    size_t scratchPoints() const;  // that fill() needs, from a multiple of 64 on
    size_t workPoints() const;     // that every transform needs, from a multiple of 64 on
    // From which point of `work` on alternate() may find its array a: chirps leave room for it within.
    size_t dataPlace() const { return way == Way::passes ? 0 : way == Way::chirp ? size_t(n) : workPoints(); }

    // From src to dst, which may be src; `between` is dst without a factor.
    template <bool inverse, class From, class To, class Between>
    void run(From src, To dst, Between between, T* work) const {
        switch (way) {
            case Way::passes: return transform<inverse>(passes, src, dst, between, Interleaved<T>{work});
            case Way::cyclic:
                return runCyclic(
                    work, [&](size_t j) { return loadPoint(src + ptrdiff_t(inverse && j ? size_t(n) - j : j)); },
                    [&](size_t k, Vec<T> z) { storePoint(dst + ptrdiff_t(k), z); });
            default:
                return runChirp(
                    work, [&](T* a) { products<inverse, false>(src, Interleaved<T>{a}); },
                    [&](const T* z) { products<false, inverse>(Interleaved<const T>{z}, dst); });
        }
    }
    // The same from single points, load(j), to single points, store(k, z); some may come twice. Not for passes unless
    // n is one prime.
    template <class Load, class Store> void runPoints(Load load, Store store, T* work) const {
        switch (way) {
            case Way::passes: return wholePrime(n, passes.tables, load, store);
            case Way::cyclic: return runCyclic(work, load, store);
            default:
                return runChirp(
                    work,
                    [&](T* a) {
                        for (size_t j = 0; j < size_t(n); ++j)
                            storePoint(Interleaved<T>{a + 2 * j}, times(load(j), loadPoint(chirpAt(j))));
                    },
                    [&](const T* z) {
                        for (size_t k = 0; k < size_t(n); ++k)
                            store(k, times(loadPoint(Interleaved<const T>{z + 2 * k}), loadPoint(chirpAt(k))));
                    });
        }
    }
    // Between two arrays of n points, from a on. Returns the one that holds the result.
    template <bool inverse> T* alternate(T* a, T* b, T* work) const {
        if (way == Way::passes) return dft::alternate<inverse>(passes, a, b);
        run<inverse>(Interleaved<const T>{a}, Interleaved<T>{a}, Interleaved<T>{a}, work);
        return a;
    }

private:
    using Fft = ::Fft<ComplexOf<T>>;

    // Passes of n points, or a convolution: for a prime p of p - 1 points, in the order of the powers of a generator;
    // for all others of more than 2n points, with a chirp.
    enum class Way { passes, cyclic, chirp };

    static Vec<T> times(Vec<T> z, Vec<T> w) { return subAdd(z * realParts(w), swapPairs(z) * imagParts(w)); }
    Interleaved<const T> chirpAt(size_t i) const { return {chirp + 2 * i}; }

    // dst = src·chirp, with exchanged parts of src or of the product.
    template <bool before, bool after, class From, class To> void products(From src, To dst) const {
        constexpr size_t held = pairLength<T>;
        for (size_t i = 0, step = size_t(n - 1) % held + 1; i < size_t(n); i += step, step = held) {
            Vec<T> z = (src + ptrdiff_t(i)).loadJoined();
            z = times(before ? swapPairs(z) : z, chirpAt(i).loadJoined());
            (dst + ptrdiff_t(i)).storeJoined(after ? swapPairs(z) : z);
        }
    }
    // --- A convolution between two arrays: the transform of its points from z on and, inverse, back. Returns the one that
    // holds the result.
    T* transformed(bool inverse, T* z, T* other) const;
    void filter(T* z) const;

    template <class Load, class Store> void runCyclic(T* work, Load load, Store store) const {
        size_t m = size_t(length);
        T *a = work, *b = work + 2 * m;
        Vec<T> x0 = load(0);
        for (size_t i = 0; i < m; ++i) storePoint(Interleaved<T>{a + 2 * i}, load(powers[i]));
        T* z = transformed(false, a, b);
        Interleaved<T> first{z};
        Vec<T> sum = x0 + loadPoint(readable(first));
        filter(z);
        storePoint(first, x0 + loadPoint(readable(first)));  // which brings it to all results
        z = transformed(true, z, z == a ? b : a);
        store(0, sum);
        for (size_t i = 0; i < m; ++i) store(powers[i ? m - i : 0], loadPoint(Interleaved<const T>{z + 2 * i}));
    }
    template <class Begin, class End> void runChirp(T* work, Begin begin, End end) const {
        size_t m = size_t(length);
        T *a = work, *b = work + 2 * m;
        begin(a);
        std::memset(a + 2 * size_t(n), 0, 2 * (m - size_t(n)) * sizeof(T));
        T* z = transformed(false, a, b);
        filter(z);
        end(transformed(true, z, z == a ? b : a));
    }

    Way way = Way::passes;
    int n = 0, length = 0;               // of the convolution
    Passes<T> passes;                    // of n points, or of the convolution's
    typename Fft::Plan* fft = nullptr;   // or this for the convolution, in place
    uint8_t* fftMemory = nullptr;
    int fftBytes = 0, fftInitBytes = 0, fftBufferBytes = 0;
    T *chirp = nullptr, *response = nullptr;  // exp(-πi j²/n); what the convolution multiplies with
    uint32_t* powers = nullptr;          // g^a mod n
};

}  // namespace dft
