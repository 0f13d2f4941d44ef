// Outputs of the resampler for any factor: samples times a tabulated filter, read between its entries.
#pragma once

#include "resample/design.h"
#include "resample/row_sums.h"

// Half the filter follows, taps of T: the middle first, and the last one twice, so that there is always a next one.
// Then the same in rows: row r has the taps of the samples around an output that lies r entries behind one of them,
// `side` samples up to there and as many behind. One tap more stands before row 0: the row behind the last begins so.
struct AnyPlan {
    int32_t perSample, taps;
    float gain;  // of the taps
    int16_t shortTaps;
    int16_t shortSums;  // of 16-bit samples and a row of taps fit 32 bits

    ptrdiff_t side() const { return (taps - 1) / perSample & -2; }
    size_t beforeRows() const { return size_t(taps + 5) & -4; }  // so that they cross fewer lines of the cache
};

// Four taps as floats, which hold those of 16 bits, too.
inline Vec<float> fourTaps(const float* p) { return Vec<float>::load(p); }
inline Vec<float> fourTaps(const int16_t* p) { return toFloat(widenLow(four(p))); }

// Four entries of a table, and the ones that follow them.
inline Two<Vec<float>> fourPairs(const float* table, Vec<int32_t> at) {
    auto pair = [=](size_t i) { return Vec<float>(__m128(_mm_loadu_si64(table + at[i]))); };
    const Vec<float> a = lowHalves(pair(0), pair(1)), b = lowHalves(pair(2), pair(3));
    return {evens(a, b), odds(a, b)};
}
inline Two<Vec<float>> fourPairs(const int16_t* table, Vec<int32_t> at) {
    auto pair = [=](size_t i) { int32_t two; std::memcpy(&two, table + at[i], 4); return two; };
    const Vec<int32_t> all(pair(0), pair(1), pair(2), pair(3));
    return {toFloat(all << 16 >> 16), toFloat(all >> 16)};
}

using Four = Two<Vec<double>>;
inline Four toDoubles(Vec<float> x) { return {lowToDouble(x), highToDouble(x)}; }
inline Four toDoubles(const Four& x) { return x; }

// A sample, to be multiplied with taps that lie `part` of the way from one row to the next. Products of floats are
// rounded to float; all else is as good as in double precision, so that integers come out exact.
template <class S> struct Between;
template <> struct Between<float> {
    Vec<float> x, y;
    Between() = default;
    Between(float sample, double part) : x(float(sample * (1 - part))), y(float(sample * part)) {}
    Vec<float> times(Vec<float> here, Vec<float> next) const { return x * here + y * next; }
};
template <> struct Between<int16_t> {
    Vec<double> x;
    Vec<float> part;
    Between() = default;
    Between(int16_t sample, double part) : x(sample), part(float(part)) {}
    Four times(Vec<float> here, Vec<float> next) const {
        const Four taps = toDoubles(here) + toDoubles(part * (next - here));
        return {x * taps.a, x * taps.b};
    }
};

// The sums for many outputs at a time, in three ways. Times and distances count samples.
template <class S, class T> class Filter {
public:
    static constexpr double longest = 512;  // reach with which outputs can share their taps
    static constexpr ptrdiff_t margin = 3;  // sums that scatter() also writes, on both sides

    const double reach;  // to either side of an output

    Filter(const AnyPlan& plan, const T* table, double slower)
        : reach((plan.taps - 0.00001) / (plan.perSample * slower)), table(table), rows(table + plan.beforeRows()),
          side(plan.side()), perSample(plan.perSample), slower(slower),
          end(plan.taps - 0.00001) {}  // so that rounding never decides whether the last tap counts

    // An output at t, sample by sample.
    double one(const S* src, double t) const {
        double sum = 0;
        for (double n = first(t); n < behind(t); ++n) sum += *anywhere(src + ptrdiff_t(n)) * tap(n - t);
        return sum;
    }

    // n outputs that lie `apart` whole samples from each other, the first at t: they share their taps.
    void alike(const S* src, double t, ptrdiff_t apart, size_t n, double* sum) const {
        using Products = std::conditional_t<std::is_same_v<S, float>, InFloat, InDouble>;
        struct Window { const S* x; const Wide* taps; };
        Wide row[size_t(2 * longest) + 4];
        const double from = first(t);
        const size_t taps = size_t(behind(t) - from), fours = taps & -4;
        form(from - t, taps, row);
        auto at = [&, x = src + ptrdiff_t(from)](size_t i) { return Window{x + ptrdiff_t(i) * apart, row}; };
        size_t i = 0;
        for (; i + 4 <= n; i += 4)
            total<Products, true>({at(i), at(i + 1), at(i + 2), at(i + 3)}, fours).store(sum + i);
        for (; i < n; ++i) sum[i] = total<Products>({at(i)}, fours)[0][0];
        for (i = 0; i < n; ++i)
            for (size_t k = fours; k < taps; ++k) sum[i] += double(anywhere(at(i).x)[k]) * row[k];
    }

    // n outputs for factors from 1 on. All samples of an output lie at the same place between two entries, so that two
    // rows have their taps.
    template <class Products> void gather(const S* src, const double* t, size_t n, double* sum) const {
        struct Window { const S* x; const T* taps; };
        for (size_t i = 0; i < n; i += 2) {
            const Place a = place(t[i]), b = place(t[std::min(i + 1, n - 1)]);
            const S *x = src + a.first, *y = src + b.first;
            Block<double, 4> all =
                total<Products>({Window{x, a.here}, {x, a.next}, {y, b.here}, {y, b.next}}, size_t(2 * side));
            auto finish = [&](const Place& p, const S* x, Vec<double> rows) {
                double sum = rows[0] + p.part * (rows[1] - rows[0]);
                outside(p, [&](ptrdiff_t k, double tap) { sum += *anywhere(x + k) * tap; });
                return sum;
            };
            sum[i] = finish(a, x, all[0]);
            if (i + 1 < n) sum[i + 1] = finish(b, y, all[1]);
        }
    }

    // n outputs for factors below 1, the first at t. Outputs and samples change places: two rows have the taps of a
    // sample for the outputs around it. Four samples go at a time; the later ones may begin up to three outputs later.
    void scatter(const S* src, double t, ptrdiff_t n, double* sum) const {
        std::fill(sum - margin, sum + n + margin, 0.);
        for (double at = first(t), to = behind(t + double(n - 1) / slower); at < to; at += 4) {
            Between<S> x[4];
            const T *here[4], *next[4];
            Vec<float> begun[4];  // which of the first four outputs a sample has reached
            ptrdiff_t m = 0;      // the first of them
#pragma GCC unroll 4
            for (int i = 0; i < 4; ++i) {
                const Place p = place((at + i - t) * slower);
                const S sample = at + i < to ? S(*anywhere(src + (ptrdiff_t(at) + i))) : S(0);
                if (i == 0) m = p.first;
                const ptrdiff_t later = p.first - m;
                x[i] = {sample, p.part}, here[i] = p.here - later, next[i] = p.next - later;
                begun[i] = as<float>(Vec<int32_t>(0, 1, 2, 3) >= Vec<int32_t>(int32_t(later)));
                outside(p, [&](ptrdiff_t k, double tap) {
                    if (size_t(p.first + k) < size_t(n)) sum[p.first + k] += sample * tap;
                });
            }
            auto add = [&](ptrdiff_t k, auto some) {
                auto share = [&](size_t i) {
                    return x[i].times(some(fourTaps(here[i] + k), begun[i]), some(fourTaps(next[i] + k), begun[i]));
                };
                const Four all = toDoubles((share(0) + share(1)) + (share(2) + share(3)));
                double* const y = sum + m + k;
                (Vec<double>::load(y) + all.a).store(y), (Vec<double>::load(y + 2) + all.b).store(y + 2);
            };
            ptrdiff_t k = std::max<ptrdiff_t>(0, -m & -4);
            const ptrdiff_t stop = std::min(2 * side, n - m);
            if (k == 0 && stop > 0) add(0, [](Vec<float> taps, Vec<float> begun) { return taps & begun; }), k = 4;
            for (; k < stop; k += 4) add(k, [](Vec<float> taps, Vec<float>) { return taps; });
            if (side && k == 2 * side && k < n - m)
                add(k, [](Vec<float> taps, Vec<float> begun) { return without(taps, begun); });
        }
    }

private:
    using Wide = std::conditional_t<std::is_same_v<S, float>, float, double>;

    // The taps of samples that follow each other, the first so far behind an output. Writes up to three more.
    void form(double distance, size_t n, Wide* row) const {
        const double perTap = slower * perSample;
        const Vec<double> step(4 * perTap), most(end);
        Vec<double> a = Vec<double>(distance, distance + 1) * Vec<double>(perTap), b = a + Vec<double>(2 * perTap);
        for (size_t k = 0; k < n; k += 4, a = a + step, b = b + step) {
            const Vec<double> p = min(abs(a), most), q = min(abs(b), most);
            const Vec<int32_t> j = truncate(p, q);
            const auto [here, next] = fourPairs(table, j);
            const Vec<float> more = toFloat(p - lowToDouble(j), q - highToDouble(j)) * (next - here);
            if constexpr (std::is_same_v<S, float>) (here + more).store(row + k);
            else {
                const Four taps = toDoubles(here) + toDoubles(more);
                taps.a.store(row + k), taps.b.store(row + k + 2);
            }
        }
    }

    // The sums of up to four rows, in pieces, so that floats lose little.
    template <class Products, bool sameRow = false, class Window, size_t n>
    static Block<double, 4> total(const Window (&w)[n], size_t taps) {
        constexpr size_t piece = 64;
        Block<double, 4> all = sums<Products, sameRow>(w, std::min(taps, piece));
        for (size_t k = piece; k < taps; k += piece) {
            Window rest[n];
            for (size_t i = 0; i < n; ++i) rest[i] = {w[i].x + k, w[i].taps + k};
            Block<double, 4> more = sums<Products, sameRow>(rest, std::min(taps - k, piece));
            all = {all[0] + more[0], all[1] + more[1]};
        }
        return all;
    }

    // The samples that an output at t reaches.
    double first(double t) const { return std::floor(t - reach) + 1; }
    double behind(double t) const { return std::ceil(t + reach); }

    double tap(double distance) const { return entry(std::fabs(distance) * (slower * perSample)); }
    double entry(double p) const {
        const ptrdiff_t j = ptrdiff_t(p);
        auto tap = anywhere(table + j);
        const double here = tap[0], next = tap[1];
        return here + (p - double(j)) * (next - here);
    }

    // The two rows for an output at t, or for a sample among outputs, and what their first tap belongs to.
    struct Place {
        const T *here, *next;
        ptrdiff_t first;
        double entries, part;
    };
    Place place(double t) const {
        const double whole = std::floor(t), entries = (t - whole) * perSample;
        const ptrdiff_t last = ptrdiff_t(perSample) - 1, row = std::min(ptrdiff_t(entries), last);
        const T* here = rows + row * 2 * side;
        const T* next = row < last ? here + 2 * side : rows - 1;
        return {here, next, ptrdiff_t(whole) + 1 - side, entries, entries - double(row)};
    }
    // The few taps that the filter has before and behind those of a row: use(column, tap).
    template <class Use> void outside(const Place& p, Use use) const {
        const double row = double(side) * perSample;
        ptrdiff_t k = 0;
        for (double e = row + p.entries; e < end; e += perSample) use(--k, entry(e));
        k = 2 * side;
        for (double e = row + perSample - p.entries; e < end; e += perSample) use(k++, entry(e));
    }

    const T *const table, *const rows;
    const ptrdiff_t side;
    const double perSample, slower, end;
};
