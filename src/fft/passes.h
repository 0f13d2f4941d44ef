// The passes of a transform of n = r0 r1 r2 … points. The first takes the points from the caller's
// data, each later one joins r neighbouring blocks of s transformed points to one of r·s, in place,
// and the last gives the result to the caller.
//
// The lanes are neighbouring points of one transform (width 1), or points of `width` transforms that
// run side by side: rows of that many points then take the place of single points.
#pragma once

#include "fft/butterfly.h"

// log2 of the radices: of the first pass, and of a later one when `left` bits of the order remain.
// Transforms side by side read and write in rows that compete for the same places in the caches: few
// at a time, so they begin and end with radix 4.
constexpr int firstBits(int order, int width = 1) { return width == 1 && order % 2 ? 3 : 2; }
constexpr int laterBits(int left, int width = 1) {
    if (width == 1) return left % 4 ? 2 : 4;
    return left < 5 ? 2 : left == 5 || left == 7 ? 3 : 4;
}
constexpr int lastBits(int width) { return width == 1 ? 4 : 2; }

// What the passes of one length read. places[c] is where the working array takes the points that
// column c = 0 to n/r0 - 1 of the first pass gives: next to those that later passes join first.
// Twiddles stand in the order of use: for each q = 0 to s - 1 of a pass the factors exp(-2πi jq/rs),
// j = 1 to r - 1, in every lane the one for its own q.
template <class T> struct PassTables {
    int order;
    Blocks<const T> twiddles;
    const uint32_t* places;
};

// One butterfly in every lane. Each lane's results become neighbours, those of the next lane follow at
// the next of the distances `out`.
template <int radix, class Source, class Work>
void firstButterflies(Source src, const Strides& in, Work to, const Strides& out) {
    using T = typename Source::T;
    constexpr int V = Vec<T>::lanes;
    decltype(src.loadRow()) rows[radix];
    butterfly<radix>([&](int j) { return src(in, j).loadRow(); }, [&](int k, auto z) { rows[k] = z; });
    unrolled<radix / V>([&](auto part) {
        Points<T> points[V];
        transpose(rows + part * V, points);
        unrolled<V>([&](auto i) { (to(out, i) + part * V).store(points[i]); });
    });
}

// The first pass of n points.
template <int radix, class Source, class T = typename Source::T>
FLATTEN void firstPass(Source src, Blocks<T> work, const uint32_t* places, size_t n) {
    constexpr size_t V = Vec<T>::lanes;
    Strides in(n / radix * src.bytes), out(n / 16 * work.bytes);
    for (const uint32_t* end = places + n / radix; places < end; places += V, src = src + V)
        firstButterflies<radix>(src, in, work + *places, out);
}

// The same down the columns of a matrix whose rows lie `step` apart, `width` columns of n points. They
// become rows of another matrix, `spread` apart.
template <int radix, int width, class Source, class Work>
FLATTEN void firstPassDown(Source src, size_t step, Work work, size_t spread, const uint32_t* places, size_t n) {
    constexpr size_t V = Vec<typename Source::T>::lanes;
    Strides in(n / radix * step * src.bytes), out(spread * work.bytes);
    bool farApart = step * src.bytes >= 4096;  // the processor won't foresee that the next columns follow
    for (const uint32_t* end = places + n / radix; places < end; ++places, src = src + step) {
        if (farApart) for (int j = 0; j < radix; ++j) (src + width)(in, j).prefetch();
        for (size_t c = 0; c < width; c += V) firstButterflies<radix>(src + c, in, work + (*places + c * spread), out);
    }
}

// The first pass of `width` transforms side by side, radix 4: a quarter of the rows, `step` apart, with
// those at the given corners. factors.before(row, j, c, z) multiplies the points at corner j, factors.after(row,
// c)(z) all results, for the lanes from c on.
template <int width, class From, class Work, class Factors>
FLATTEN void firstPassAcross(From from, Corners corners, size_t step, Work work, const uint32_t* places, size_t rows,
                             Factors factors) {
    using T = typename From::T;
    constexpr size_t V = Vec<T>::lanes;
    bool farApart = step * from.bytes >= 4096;  // the processor won't foresee the next rows
    for (size_t row = 0; row < rows; ++row, from = from + step)
        for (size_t c = 0; c < width; c += V) {
            if (farApart && c % (2 * V) == 0)  // once a cache line
                for (int j = 0; j < 4; ++j) (from + (4 * step + c))(corners, j).prefetch();
            auto after = factors.after(row, c);
            butterfly<4>([&](int j) { return factors.before(row, j, c, (from + c)(corners, j).load()); },
                         [&](int k, Points<T> z) { (work + ((places[row] + k) * width + c)).store(after(z)); });
        }
}

// Joins `radix` blocks of s points or rows, which follow each other at `from`, and multiplies them by
// their twiddles. Results that differ by 1 or s are written `step` or `legs` apart.
template <int radix, int width, class From, class T, class To, class Finish>
void joinBlocks(From from, size_t s, To to, size_t step, size_t legs, Blocks<const T> twiddles, Finish finish) {
    constexpr size_t V = Vec<T>::lanes, group = width == 1 ? V : width;
    Strides in(s * width * from.bytes), out(legs * to.bytes);
    for (const T* end = twiddles.at + 2 * (radix - 1) * (width == 1 ? s : s * V); twiddles.at < end;
         from = from + group, to = to + step, twiddles = twiddles + V * (radix - 1))
        for (size_t c = 0; c < group; c += V)
            butterfly<radix>([&](int j) {
                Points<T> z = (from + c)(in, j).load();
                return j ? z * (twiddles + V * (j - 1)).load() : z;
            }, [&](int k, Points<T> z) { (to + c)(out, k).store(finish(z)); });
}

template <int radix, int width, class Work, class T>
FLATTEN void innerPass(Work work, size_t n, size_t s, Blocks<const T> twiddles) {
    constexpr size_t group = width == 1 ? Vec<T>::lanes : width;
    for (size_t done = 0; done < n; done += s * radix, work = work + s * radix * width)
        joinBlocks<radix, width>(work, s, work, group, s * width, twiddles, [](Points<T> z) { return z; });
}

template <int radix, int width, class Work, class T, class To>
FLATTEN void lastPass(Work work, size_t s, To dst, size_t step, Blocks<const T> twiddles) {
    joinBlocks<radix, width>(work, s, dst, step, width == 1 ? s : s * step, twiddles, [](Points<T> z) { return z; });
}
template <int radix, int width, class Work, class T, class To>
FLATTEN void lastPass(Work work, size_t s, To dst, size_t step, Blocks<const T> twiddles, T scale) {
    joinBlocks<radix, width>(work, s, dst, step, width == 1 ? s : s * step, twiddles,
                             [=](Points<T> z) { return z * Vec<T>(scale); });
}

// All passes but the first. With transforms side by side, the rows of the result lie `step` apart.
template <int width = 1, class T, class Work, class To>
void laterPasses(const PassTables<T>& tables, Work work, To dst, T scale, size_t step = Vec<T>::lanes) {
    constexpr int lastRadix = 1 << lastBits(width);
    int order = tables.order, done = firstBits(order, width);
    Blocks<const T> twiddles = tables.twiddles;
    while (order - done > lastBits(width)) {
        int bits = laterBits(order - done, width);
        size_t n = size_t(1) << order, s = size_t(1) << done;
        if (bits == 2) innerPass<4, width>(work, n, s, twiddles);
        else if (width > 1 && bits == 3) innerPass<8, width>(work, n, s, twiddles);
        else innerPass<16, width>(work, n, s, twiddles);
        twiddles = twiddles + (width == 1 ? 1 : Vec<T>::lanes) * ((s << bits) - s);
        done += bits;
    }
    if (scale) lastPass<lastRadix, width>(work, size_t(1) << done, dst, step, twiddles, scale);
    else lastPass<lastRadix, width>(work, size_t(1) << done, dst, step, twiddles);
}
