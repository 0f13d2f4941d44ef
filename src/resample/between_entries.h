// Outputs of the resampler for any factor: samples times a filter that stands in a table.
//
// The table has `perSample` entries a sample, the middle of the filter first. An output at time t is the sum of the
// samples around it, each times the tap at its distance from t, which is interpolated between two entries. For factors
// below 1 the filter is stretched, so that distances count outputs there: sample n lies at n factor.
//
// To interpolate a tap for each product takes long. There are three ways around it:
//   alike    Outputs that lie whole samples apart need the same taps: every 160th one from 44,100 to 48,000 samples a
//            second, all of them from 44,100 to 22,050. The taps are formed once and serve them all.
//   gather   For other factors from 1 on. The samples around an output lie whole samples apart, so that their taps are
//            `perSample` entries from each other. Behind the table such taps stand in rows. An output collects its
//            samples with two rows, and lies between the two sums.
//   scatter  For other factors below 1. There the samples around an output have no row, but the outputs around a sample
//            do, as they lie whole outputs apart. So samples and outputs change places: with two rows a sample is added
//            to all outputs that it reaches.
// A row thus serves a point among whole numbers, be it an output among samples or a sample among outputs. With 4
// entries, a point at 0.75 is 7, 3, 1 and 5 entries from the numbers -1, 0, 1 and 2: these taps are row 3. From 0.8 it
// is 7.2, 3.2, 0.8 and 4.8 entries: a fifth of the way from row 3 to row 4. By a factor of 0.4 that is where sample 2
// lies among the outputs, so it adds its products with these four taps to the outputs -1, 0, 1 and 2.
#pragma once

#include <cmath>

#include "resample/design.h"
#include "resample/row_sums.h"

// What a plan begins with. Then follow the table, its last tap twice, so that there is always a next one; and the rows:
// row r has the taps of the whole numbers around a point that lies r entries behind one of them, `side` up to there and
// as many behind. One tap more stands before row 0: the row behind the last begins so.
struct AnyPlan {
    int32_t perSample, taps;
    float gain;  // of the taps
    int16_t shortTaps;
    int16_t shortSums;  // of 16-bit samples and a row of taps fit 32 bits

    ptrdiff_t side() const { return (taps - 1) / perSample & -2; }
    size_t beforeRows() const { return size_t(taps + 5) & -4; }  // so that they cross fewer cache lines
};

// Four entries of a table, and the ones that follow them. Places in it count 2^-32 of an entry.
inline Two<Vec<float>> fourPairs(const float* table, const uint64_t (&at)[4]) {
    auto pair = [=](uint64_t p) { return Vec<float>(__m128(_mm_loadu_si64(table + (p >> 32)))); };
    const Vec<float> a = lowHalves(pair(at[0]), pair(at[1])), b = lowHalves(pair(at[2]), pair(at[3]));
    return {evens(a, b), odds(a, b)};
}
inline Two<Vec<float>> fourPairs(const int16_t* table, const uint64_t (&at)[4]) {
    auto pair = [=](uint64_t p) { int32_t two; std::memcpy(&two, table + (p >> 32), 4); return two; };
    const Vec<int32_t> all(pair(at[0]), pair(at[1]), pair(at[2]), pair(at[3]));
    return {toFloat(all << 16 >> 16), toFloat(all >> 16)};
}

// Samples of S, taps of T. Times count samples.
template <class S, class T> class Filter {
public:
    Filter(const AnyPlan& plan, const T* table, double slower)
        : table(table), rows(table + plan.beforeRows()), side(plan.side()), perSample(plan.perSample), slower(slower),
          end(plan.taps - 0.00001),  // so that rounding never decides whether the last tap counts
          reach(end / (perSample * slower)) {}

    // An output at t, sample by sample.
    double one(const S* src, double t) const {
        double sum = 0;
        for (double n = first(t); n < behind(t); ++n)
            sum += *anywhere(src + ptrdiff_t(n)) * entry(std::fabs(n - t) * (slower * perSample));
        return sum;
    }

    // n outputs that lie `apart` whole samples from each other, the first at t; or one, wherever it lies.
    void alike(const S* src, double t, ptrdiff_t apart, size_t n, double* sum) const {
        using Products = std::conditional_t<std::is_same_v<S, float>, InFloat, InDouble>;
        std::fill(sum, sum + n, 0.);
        for (double from = first(t), to = behind(t); from < to; from += piece) {
            Wide row[piece];
            const size_t taps = size_t(std::min(to - from, double(piece))), fours = taps & -4;
            form(from - t, taps, row);
            auto at = [&, x = src + ptrdiff_t(from)](size_t i) { return Window<Wide>{x + ptrdiff_t(i) * apart, row}; };
            size_t i = 0;
            for (; i + 4 <= n; i += 4) {
                auto more = sums<Products, true>({at(i), at(i + 1), at(i + 2), at(i + 3)}, fours);
                for (size_t r = 0; r < 4; ++r) sum[i + r] += more[r / 2][r % 2];
            }
            for (; i < n; ++i) sum[i] += sums<Products>({at(i)}, fours)[0][0];
            for (size_t k = fours; k < taps; ++k)
                for (i = 0; i < n; ++i) sum[i] += double(anywhere(at(i).x)[k]) * row[k];
        }
    }

    // n outputs at the times t, for factors from 1 on.
    template <class Products> void gather(const S* src, const double* t, size_t n, double* sum) const {
        for (size_t i = 0; i < n; i += 2) {  // two at a time, as one would wait for its sums
            const Place p = place(t[i]), q = place(t[std::min(i + 1, n - 1)]);
            const S *x = src + p.first, *y = src + q.first;
            auto from = [&](ptrdiff_t k) {
                auto at = [=](const S* x, const T* taps) { return Window<T>{x + k, taps + k}; };
                return sums<Products>({at(x, p.here), at(x, p.next), at(y, q.here), at(y, q.next)},
                                      size_t(std::min(2 * side - k, piece)));
            };
            Block<double, 4> rows = from(0);
            for (ptrdiff_t k = piece; k < 2 * side; k += piece) {
                auto more = from(k);
                rows = {rows[0] + more[0], rows[1] + more[1]};
            }
            auto between = [&](const Place& p, const S* x, Vec<double> rows) {
                double sum = rows[0] + p.part * (rows[1] - rows[0]);
                outside(p, [&](ptrdiff_t k, double tap) { sum += *anywhere(x + k) * tap; });
                return sum;
            };
            sum[i] = between(p, x, rows[0]);
            if (i + 1 < n) sum[i + 1] = between(q, y, rows[1]);
        }
    }

    // n outputs at the times t, for factors below 1.
    void scatter(const S* src, const double* t, ptrdiff_t n, double* sum) const {
        std::fill(sum, sum + n, 0.);
        for (double at = first(t[0]), to = behind(t[n - 1]); at < to; ++at) {
            const Place p = place((at - t[0]) * slower);
            const double x = *anywhere(src + ptrdiff_t(at));
            const Wide a = Wide(x * (1 - p.part)), b = Wide(x * p.part);
            auto here = anywhere(p.here), next = anywhere(p.next);
            double* const y = sum + p.first;
            const ptrdiff_t stop = std::min(2 * side, n - p.first);  // only the n outputs count
            for (ptrdiff_t k = std::max<ptrdiff_t>(0, -p.first); k < stop; ++k) y[k] += a * here[k] + b * next[k];
            outside(p, [&](ptrdiff_t k, double tap) {
                if (size_t(p.first + k) < size_t(n)) y[k] += x * tap;
            });
        }
    }

private:
    // Sums of 16-bit samples are as good as in double precision, so that integers come out exact. Those of floats are
    // added up in pieces of so many samples, so that they lose little.
    using Wide = std::conditional_t<std::is_same_v<S, float>, float, double>;
    static constexpr ptrdiff_t piece = 128;

    template <class Tap> struct Window { const S* x; const Tap* taps; };

    // The samples that an output at t reaches.
    double first(double t) const { return std::floor(t - reach) + 1; }
    double behind(double t) const { return std::ceil(t + reach); }

    // The tap at a place in the table.
    double entry(double p) const {
        const ptrdiff_t j = ptrdiff_t(p);
        auto tap = anywhere(table + j);
        const double here = tap[0], next = tap[1];
        return here + (p - double(j)) * (next - here);
    }

    // The taps of n samples that follow each other, the first so far behind an output: down the table to the output,
    // then up again.
    void form(double distance, size_t n, Wide* row) const {
        const double perTap = slower * perSample * 0x1p32, before = std::clamp(std::ceil(-distance), 0., double(n));
        const uint64_t each = uint64_t(int64_t(perTap)), down = uint64_t(before);
        auto placeOf = [=](double distance) { return uint64_t(int64_t(distance * perTap)); };
        if (down) walk(placeOf(1 - distance - before) + (down - 1) * each, -each, down, row);
        if (down < n) walk(placeOf(distance + before), each, n - down, row + down);
    }
    // The taps at n places in the table, the first at p, then `each` further.
    void walk(uint64_t p, uint64_t each, size_t n, Wide* row) const {
        Vec<uint32_t> parts(uint32_t(p), uint32_t(p + each), uint32_t(p + 2 * each), uint32_t(p + 3 * each));
        const Vec<uint32_t> step = uint32_t(4 * each);
        size_t k = 0;
        for (; k + 4 <= n; k += 4, p += 4 * each, parts = parts + step) {
            const auto [here, next] = fourPairs(table, {p, p + each, p + 2 * each, p + 3 * each});
            const Vec<float> more = toFloat(as<int32_t>(parts >> 8)) * Vec<float>(0x1p-24f) * (next - here);
            if constexpr (std::is_same_v<S, float>) (here + more).store(row + k);
            else {
                (lowToDouble(here) + lowToDouble(more)).store(row + k);
                (highToDouble(here) + highToDouble(more)).store(row + k + 2);
            }
        }
        for (; k < n; ++k, p += each) row[k] = Wide(entry(double(p) * 0x1p-32));
    }

    // The two rows for a point among whole numbers.
    struct Place {
        const T *here, *next;
        ptrdiff_t first;  // the number that their first taps belong to
        double part;      // of the way from `here` to `next`
        double entries;   // from the number before the point
    };
    Place place(double point) const {
        const double whole = std::floor(point), entries = (point - whole) * perSample;
        const ptrdiff_t last = ptrdiff_t(perSample) - 1, row = std::min(ptrdiff_t(entries), last);
        const T* here = rows + row * 2 * side;
        const T* next = row < last ? here + 2 * side : rows - 1;
        return {here, next, ptrdiff_t(whole) + 1 - side, entries - double(row), entries};
    }
    // The few taps that the filter has beyond the ends of a row: use(column, tap).
    template <class Use> void outside(const Place& p, Use use) const {
        const double row = double(side) * perSample;
        ptrdiff_t k = 0;
        for (double e = row + p.entries; e < end; e += perSample) use(--k, entry(e));
        k = 2 * side;
        for (double e = row + perSample - p.entries; e < end; e += perSample) use(k++, entry(e));
    }

    const T *const table, *const rows;
    const ptrdiff_t side;
    const double perSample, slower, end, reach;
};
