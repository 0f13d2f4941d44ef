// The transform of n complex points, whatever n is, from any places to any others: in passes or as a convolution.
// Lengths up to what the reported sizes have room for; for powers of two above 1024 there is something faster, the FFT.
#pragma once

#include "fft/dft/convolution.h"

namespace dft {

template <class T> class Transform {
public:
    Transform() = default;
    // Takes memory for the tables, n > 1. Then fill() writes them.
    Transform(int n, Memory& memory, Room room = {});
    // With exp(-2πi k/n), if the owner has them anyway.
    void fill(T* scratch, Roots<T> root = {});

    size_t scratchPoints() const;  // that fill() needs, 64-byte aligned
    size_t workPoints() const;     // that every transform needs, 64-byte aligned
    // The first point of `work` at which alternate()'s array a may begin.
    size_t dataPlace() const { return convolution ? convolution->dataPlace() : 0; }
    bool endsInOther() const { return passes.count % 2; }  // of two arrays, see alternate()
    // Whether run() would write to dst before it has read all of src, if that were the same; then it copies src first.
    bool copiesInPlace() const { return endsInOther() && passes.count > 1; }

    // From src to dst, which may be src; `between` is dst without a factor.
    template <bool inverse, class From, class To, class Between>
    void run(From src, To dst, Between between, T* work) const {
        if (convolution) convolution->template run<inverse>(src, dst, work);
        else transform<inverse>(passes, src, dst, between, Interleaved<T>{work});
    }
    // The same from single points, load(j), to single points, store(k, z); some may come twice. Not for passes unless
    // n is one prime.
    template <class Load, class Store> void runPoints(Load load, Store store, T* work) const {
        if (convolution) convolution->runPoints(load, store, work);
        else primeAtOnce(passes.n, passes.tables, load, store);
    }
    // Between two arrays of n points, from a on. Returns the one that holds the result.
    template <bool inverse> T* alternate(T* a, T* b, T* work) const {
        if (!convolution) return dft::alternate<inverse>(passes, a, b);
        convolution->template run<inverse>(Interleaved<const T>{a}, Interleaved<T>{a}, work);
        return a;
    }

private:
    Passes<T> passes;
    Convolution<T>* convolution = nullptr;  // or this, among the tables
};

}  // namespace dft
