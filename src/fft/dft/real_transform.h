// The transform of n real samples to bins 0 to n/2 and back, for any n but powers of two.
#pragma once

#include "fft/dft/transform.h"

namespace dft {

// The two bins that are real; `half` of even n only.
template <class T> struct RealBins { T first, half; };

template <class T> class RealTransform {
public:
    RealTransform() = default;
    // Takes memory for the tables, n > 16. Then fill() writes them.
    RealTransform(int n, Memory& memory, Room room = {});
    void fill(T* scratch);
    size_t scratchPoints() const;  // that fill() needs, 64-byte aligned
    size_t workPoints() const;     // that every transform needs, 64-byte aligned
    // The first point of `work` at which src, pairs and dst may begin, for odd n.
    size_t dataPlace() const { return rows ? workPoints() : points.dataPlace(); }

    // Bins 1, 2 … stand as pairs from `pairs` + 2 on, whose first place takes other values where n is even. dst may be
    // src, or what pairs are part of.
    RealBins<T> forward(const T* src, T* pairs, T factor, T* work) const;
    void inverse(const T* pairs, RealBins<T> bins, T* dst, T factor, T* work) const;

private:
    template <class Body> void withRows(Body body) const;
    size_t beforeRows() const { return std::max(size_t(length), points.workPoints()); }  // of `work`, in points

    int n = 0, rows = 0, length = 0;  // of each row, or all points
    Transform<T> points;              // of that length
    Point<T>* bins = nullptr;         // even n: what pairs of bins are joined with
    T *rowFactors = nullptr, *rowTable = nullptr;
};

}  // namespace dft
