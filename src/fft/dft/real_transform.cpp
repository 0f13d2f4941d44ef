/*
 * Transforms real samples by one of three routes, which the constructor chooses and the members
 * record. Where `bins` is set, pairs of samples form n/2 complex points; where `rows` is not zero,
 * butterflies run down the columns and a shorter transform along each row; otherwise all n samples
 * go through as complex points. The constructor only takes memory, fill() then writes the tables,
 * and forward() and inverse() read them and keep their intermediate values in the caller's `work`.
 */
#include "fft/dft/real_transform.h"

#include "core/pick.h"
#include "fft/dft/circle.h"
#include "fft/dft/plan.h"
#include "fft/dft/rows.h"
#include "fft/half_spectrum.h"

namespace dft {

template <class T> RealTransform<T>::RealTransform(int n, Memory& memory, Room room) : n(n), length(n) {
    const Method method = methodOf<T>(n, FftData::real);
    if (method == Method::points) {
        length = n / 2;
        // One factor for each k from 1 to length / 2, kept at k - 1: n = 34 has 17 points and 8
        // factors.
        bins = memory.take<Point<T>>(size_t(length) / 2);
    } else if (method == Method::rows) {
        const Memory start = memory;
        rows = rowsOf(n), length = n / rows;
        rowFactors = memory.take<T>(rowFactorsOf<T>(size_t(rows), size_t(length)));
        if (isPrimeRadix(rows)) rowTable = memory.take<T>(primeTableSize<T>(rows));
        // Real samples need only rows 0 to rows / 2, as the others would be conjugates. For n = 51
        // that is 2 of 3 rows with 17 points each, 272 bytes of floats.
        const uint64_t allRows = size_t(rows / 2 + 1) * size_t(length) * 2 * sizeof(T);
        // The test also keeps the unsigned subtraction below from wrapping around.
        if (allRows < room.work) {
            points = Transform<T>(length, memory, {room.tables, room.work - allRows, room.scratch});
            if (workPoints() * 2 * sizeof(T) <= room.work) return;
        }
        // Going back to the saved `memory` returns what the rows had taken, and the cleared
        // members make every later call choose the whole-length route.
        memory = start, rows = 0, length = n, rowFactors = rowTable = nullptr;  // in one piece they take less
    }
    points = Transform<T>(length, memory, room);
}

template <class T> size_t RealTransform<T>::workPoints() const {
    return rows ? beforeRows() + size_t(rows / 2 + 1) * size_t(length) : points.workPoints();
}
template <class T> size_t RealTransform<T>::scratchPoints() const {
    // The circle of n points is needed only where the inner transform is shorter than n. It shares
    // the scratch with points.fill(), hence the larger of both and not their sum.
    return std::max(length < n ? size_t(n) : 0, points.scratchPoints());
}

template <class T> void RealTransform<T>::fill(T* scratch) {
    if (length == n) return points.fill(scratch);
    Point<T>* circle = reinterpret_cast<Point<T>*>(scratch);
    size_t m = size_t(length);
    makeCircle(size_t(n), circle);
    for (size_t k = 1; bins && k <= m / 2; ++k) bins[k - 1] = binFactor(circle[k]);
    if (rows) makeRowFactors(size_t(rows), m, rowFactors, Roots<T>{circle});
    if (rowTable) makePrimeTable(rows, rowTable, Roots<T>{circle, m});
    // The n-th roots serve the inner transform too, in steps of n / m: for n = 51 and m = 17 every
    // third one is a 17th root.
    points.fill(scratch, {circle, size_t(n) / m});
}

// Calls body(r) with what `column` takes.
template <class T> template <class Body> void RealTransform<T>::withRows(Body body) const {
    // A row table exists only for primes from 17 on, whose butterfly takes its radix at run time.
    // The list below must cover the smaller values that rowsOf() returns.
    if (rowTable) return body(rows);
    pick<15, 13, 11, 9, 7, 5, 3>(rows, body);
}

template <class T> RealBins<T> RealTransform<T>::forward(const T* src, T* pairs, T factor, T* work) const {
    size_t n = size_t(this->n), r = size_t(rows), m = size_t(length);
    auto out = anywhere(pairs);
    if (bins) {
        Interleaved<const T> from{src};
        Interleaved<T> to{pairs};
        if (factor == 1) points.template run<false>(from, to, to, work);
        else points.template run<false>(from, Scaled<Interleaved<T>>{to, factor}, to, work);
        // Point 0 holds the sum of the even samples and that of the odd ones. Sums of 5 and 3 give
        // bin 0 = 8 and bin n/2 = 2.
        T re = out[0], im = out[1];
        binsOfSamples<false>(pairs, pairs, m, {bins, nullptr});
        return {re + im, re - im};
    }
    T first = 0;
    if (!rows) {
        // Bins above n / 2 are conjugates of those below and are dropped.
        points.runPoints([&](size_t j) { return realPoint(src + j); }, [&](size_t k, Vec<T> z) {
            if (k == 0) first = z[0] * factor;
            else if (k <= n / 2) storePoint(Interleaved<T>{pairs + 2 * k}, z * Vec<T>(factor));
        }, work);
        return {first, 0};
    }
    T* row = work + 2 * beforeRows();
    // This reads all samples into `work` before any bin is written, so dst may be src.
    withRows([&](auto r) { rowsOfReals(r, rowTable, src, row, m, rowFactors); });
    for (size_t k = 0; k <= r / 2; ++k, row += 2 * m) {
        const T* z = points.template alternate<false>(row, work, work);
        if (k == 0) first = z[0] * factor;
        placesOfRow(k, r, m, [&](size_t bin, size_t l, bool conjugated) {
            // Bin 0 goes back as the return value; its place in `pairs` may not belong to the
            // caller's data.
            if (!bin) return;
            out[2 * bin] = z[2 * l] * factor;
            out[2 * bin + 1] = z[2 * l + 1] * (conjugated ? -factor : factor);
        });
    }
    return {first, 0};
}

template <class T>
void RealTransform<T>::inverse(const T* pairs, RealBins<T> ends, T* dst, T factor, T* work) const {
    size_t n = size_t(this->n), r = size_t(rows), m = size_t(length);
    auto in = anywhere(pairs);
    if (bins) {
        T* spectrum = points.copiesInPlace() ? work : dst;
        binsOfSamples<true>(pairs, spectrum, m, {bins, nullptr});
        auto first = anywhere(spectrum);
        // Undoes the sum and difference of forward(): 8 and 2 give 5 and 3 again. The n/2 points
        // come back n/2 times too large, so the factor is doubled to match an unscaled inverse of
        // n.
        first[0] = (ends.first + ends.half) / 2, first[1] = (ends.first - ends.half) / 2;
        Interleaved<T> to{dst};
        points.template run<true>(Interleaved<const T>{spectrum}, Scaled<Interleaved<T>>{to, 2 * factor}, to, work);
        return;
    }
    if (!rows) {  // conjugated points, forwards
        // Conjugating the input makes a forward transform serve as the inverse, since the results
        // are real. With n = 17, point 3 is pair 3 conjugated, while point 10 is pair 7 as it
        // stands, already the conjugate of bin 10.
        points.runPoints([&](size_t j) {
            if (j == 0) return realPoint(&ends.first);
            Vec<T> z = loadPoint(Interleaved<const T>{pairs + 2 * (j <= n / 2 ? j : n - j)});
            return j <= n / 2 ? conjugate(z) : z;
        }, [&](size_t k, Vec<T> z) { anywhere(dst)[k] = z[0] * factor; }, work);
        return;
    }
    // Each row's result takes the place of the row before it, or its own.
    bool moves = points.endsInOther();
    T* row = work + 2 * beforeRows();
    for (size_t k = 0; k <= r / 2; ++k, row += 2 * m) {
        placesOfRow(k, r, m, [&](size_t bin, size_t l, bool conjugated) {
            T re = bin ? in[2 * bin] : ends.first, im = bin ? in[2 * bin + 1] : 0;
            row[2 * l] = re, row[2 * l + 1] = conjugated ? im : -im;
            // In row 0 a bin also belongs at m - l with the opposite sign. l = 0 is left out, as
            // its partner would fall on the first point of the next row.
            if (k == 0 && l) row[2 * (m - l)] = re, row[2 * (m - l) + 1] = im;
        });
        // Row 0 may move down by m points because beforeRows() is at least `length`; each later
        // row lands on one already transformed.
        points.template alternate<false>(row, moves ? row - 2 * m : work, work);
    }
    const T* results = work + 2 * (beforeRows() - (moves ? m : 0));
    withRows([&](auto r) { realsOfRows(r, rowTable, results, dst, m, rowFactors, factor); });
}

// The members are defined in this file, so each element type in use has to be instantiated here.
template class RealTransform<float>;
template class RealTransform<double>;

}  // namespace dft
