// Outputs of the resampler for any factor: samples times a tabulated filter, read between its entries.
#pragma once

#include "conv/resample.h"

// Taps of T follow: the middle first, and the last one twice, so that there is always a next one. Then the same in
// rows, the taps that lie whole samples apart: row r has number r, r + perSample, r + 2 perSample …
struct AnyPlan {
    int32_t perSample, taps;
    float gain;  // of the taps
    int32_t shortTaps;

    size_t rows() const { return size_t(std::min(perSample, taps)) + 1; }
    size_t columns() const { return size_t((taps - 1) / perSample + 1); }
};

// Positions in the table count 2^-32 of an entry, so that they add up exactly.
struct Steps {
    uint64_t each;   // from one sample to the next
    uint64_t end;    // behind the last tap
    uint64_t fours;  // below this, four samples have taps

    Steps(double perSample, double taps)
        : each(uint64_t(perSample * 0x1p32 + 0.5)),
          end(uint64_t((taps - 0.00001) * 0x1p32)),  // so that rounding never decides whether the last tap counts
          fours(each < end / 3 ? end - 3 * each : 0) {}
};

// x[0], x[step], x[2 step], x[3 step].
template <int step> Vec<float> samples(const float* x) {
    return step > 0 ? Vec<float>::load(x) : reverse(Vec<float>::load(x - 3));
}
template <int step> Vec<int16_t> samples(const int16_t* x) {
    return step > 0 ? four(x) : Vec<int16_t>(_mm_shufflelo_epi16(four(x - 3), 0x1B));
}

// Their products with taps that lie `part` of the way from one entry to the next, added up in two lanes. Products of
// floats are rounded to float; all else is as good as in double precision, so that integers come out exact.
inline Vec<double> products(Vec<float> x, Vec<float> here, Vec<float> next, Vec<float> part) {
    const Vec<float> all = x * (here + part * (next - here));
    return lowToDouble(all) + highToDouble(all);
}
inline Vec<double> products(Vec<int16_t> x, Vec<float> here, Vec<float> next, Vec<float> part) {
    const Vec<int32_t> v = widenLow(x);
    const Vec<float> more = part * (next - here);
    return lowToDouble(v) * (lowToDouble(here) + lowToDouble(more)) +
           highToDouble(v) * (highToDouble(here) + highToDouble(more));
}

// The taps of samples lie anywhere in the table.
template <int step, class S>
Vec<double> fromTable(const S* x, const float* table, const uint64_t (&at)[4], Vec<float> part) {
    auto pair = [=](uint64_t p) { return Vec<float>(__m128(_mm_loadu_si64(table + (p >> 32)))); };
    const Vec<float> a = lowHalves(pair(at[0]), pair(at[1])), b = lowHalves(pair(at[2]), pair(at[3]));
    return products(samples<step>(x), evens(a, b), odds(a, b), part);
}
template <int step, class S>
Vec<double> fromTable(const S* x, const int16_t* table, const uint64_t (&at)[4], Vec<float> part) {
    auto pair = [=](uint64_t p) { int32_t two; std::memcpy(&two, table + (p >> 32), 4); return two; };
    const Vec<int32_t> all(pair(at[0]), pair(at[1]), pair(at[2]), pair(at[3]));
    return products(samples<step>(x), toFloat(all << 16 >> 16), toFloat(all >> 16), part);
}

// The sum of x[0], x[step], x[2 step] … times the table at p, p + each, p + 2 each …
template <int step, class S, class T> double oneByOne(const S* x, const T* table, uint64_t p, const Steps& steps) {
    double sum = 0;
    for (; p < steps.end; p += steps.each, x += step) {
        auto tap = anywhere(table + (p >> 32));
        const double here = tap[0], next = tap[1];
        sum += *anywhere(x) * (here + double(uint32_t(p)) * 0x1p-32 * (next - here));
    }
    return sum;
}

// For factors below 1: four at a time.
template <class S, class T> struct InTable {
    const T* table;
    Steps steps;

    InTable(const AnyPlan&, const T* table, const Steps& steps) : table(table), steps(steps) {}

    double sum(const S* x, uint64_t p) const { return side<-1>(x, p) + side<1>(x + 1, steps.each - p); }

    template <int step> double side(const S* x, uint64_t p) const {
        const uint64_t q = steps.each;
        Vec<uint32_t> parts(uint32_t(p), uint32_t(p + q), uint32_t(p + 2 * q), uint32_t(p + 3 * q));
        const Vec<uint32_t> onward(uint32_t(4 * q));
        Vec<double> lanes = 0.;
        for (; p < steps.fours; p += 4 * q, x += 4 * step, parts = parts + onward) {
            const Vec<float> part = toFloat(as<int32_t>(parts >> 8)) * Vec<float>(0x1p-24f);
            lanes = lanes + fromTable<step>(x, table, {p, p + q, p + 2 * q, p + 3 * q}, part);
        }
        return lanes[0] + lanes[1] + oneByOne<step>(x, table, p, steps);
    }
};

// Four samples at a time with their taps in two rows, up to `most` times, so that floats lose little and integers
// nothing. The lanes of total() are the sums with each row.
template <class S, class T> struct TwoSums;
template <> struct TwoSums<float, float> {
    static constexpr size_t most = 8;
    Vec<float> a = 0.f, b = 0.f;
    void add(Vec<float> x, const float* here, const float* next) {
        a = a + x * Vec<float>::load(here), b = b + x * Vec<float>::load(next);
    }
    Vec<double> total() const {
        const Vec<float> both = interleaveLow(a, b) + interleaveHigh(a, b);
        return lowToDouble(both) + highToDouble(both);
    }
};
template <> struct TwoSums<int16_t, int16_t> {
    static constexpr size_t most = 2;
    Vec<int32_t> both = 0;
    void add(Vec<int16_t> x, const int16_t* here, const int16_t* next) {
        both = both + multiplyAddPairs(lowHalves(x, x), lowHalves(four(here), four(next)));
    }
    Vec<double> total() const {
        const Vec<double> a = lowToDouble(both), b = highToDouble(both);
        return interleaveLow(a, b) + interleaveHigh(a, b);
    }
};
template <> struct TwoSums<int16_t, float> {
    static constexpr size_t most = 4;
    Vec<double> a = 0., b = 0.;
    void add(Vec<int16_t> x, const float* here, const float* next) {
        const Vec<int32_t> v = widenLow(x);
        const Vec<float> h = Vec<float>::load(here), n = Vec<float>::load(next);
        a = a + (lowToDouble(v) * lowToDouble(h) + highToDouble(v) * highToDouble(h));
        b = b + (lowToDouble(v) * lowToDouble(n) + highToDouble(v) * highToDouble(n));
    }
    Vec<double> total() const { return interleaveLow(a, b) + interleaveHigh(a, b); }
};

// For factors from 1 on: all samples to one side of an output lie at the same place between two entries, so that two
// rows have their taps.
template <class S, class T> struct InRows {
    const T* rows;
    size_t columns, last;  // the last row that has a next one
    uint64_t each, end, most;

    InRows(const AnyPlan& plan, const T* table, const Steps& steps)
        : rows(table + plan.taps + 1), columns(plan.columns()), last(size_t(plan.perSample) - 1), each(steps.each),
          end(steps.end), most((end + each - 1) / each) {}

    template <int step> struct Side {
        const S* x;
        const T *here, *next;
        size_t taps;
        double part;
        Vec<double> sum = 0.;

        Side(const InRows& in, const S* x, uint64_t p)
            : x(x), taps(size_t(in.most - (p + (in.most - 1) * in.each >= in.end))) {
            const uint64_t row = std::min<uint64_t>(p >> 32, in.last);
            here = in.rows + row * in.columns, next = here + in.columns, part = double(p - (row << 32)) * 0x1p-32;
        }
        void add(TwoSums<S, T>& sums, size_t k) const {
            sums.add(samples<step>(x + step * ptrdiff_t(k)), here + k, next + k);
        }
        double rest(size_t k) {
            for (; k < taps; ++k) {
                const double v = *anywhere(x + step * ptrdiff_t(k));
                sum = sum + Vec<double>(v) * Vec<double>(double(anywhere(here)[k]), double(anywhere(next)[k]));
            }
            return sum[0] + part * (sum[1] - sum[0]);
        }
    };
    double sum(const S* x, uint64_t p) const {
        Side<-1> left(*this, x, p);
        Side<1> right(*this, x + 1, each - p);
        size_t k = 0;
        for (const size_t fours = std::min(left.taps, right.taps) / 4 * 4; k < fours;) {
            TwoSums<S, T> a, b;
            for (const size_t stop = std::min(fours, k + 4 * a.most); k < stop; k += 4) left.add(a, k), right.add(b, k);
            left.sum = left.sum + a.total(), right.sum = right.sum + b.total();
        }
        return left.rest(k) + right.rest(k);
    }
};
