// The passes of a transform of n = r0 r1 r2 … points. The first takes the points from the caller's
// data, each later one joins r neighbouring blocks of s transformed points into one of r·s, in place,
// and the last gives the result to the caller.
//
// The lanes are neighbouring points of one transform (width 1), or points of `width` transforms that
// run side by side: rows of that many points then take the place of single points.
#pragma once

#include "core/pick.h"
#include "fft/butterfly.h"

// log2 of the radices: of the first pass, and of a later one when `left` bits of the order remain. A single transform
// takes the fewest instructions with radix 8; what doesn't fit goes first. Transforms side by side read and write rows
// that compete for the same cache sets: they begin and end with a small radix, which takes few at a time.
constexpr int firstBits(int width) { return width == 1 ? 3 : 2; }
//                                    left:  0  1  2  3  4  5  6  7  8  9 10 11 12 13 14
inline constexpr uint8_t bitsOfSingle[] =   {0, 0, 0, 3, 4, 2, 3, 3, 4, 3, 4, 2, 3, 4, 2};
inline constexpr uint8_t bitsSideBySide[] = {0, 0, 2, 3, 2, 3, 4, 4, 4, 4, 4, 4, 4, 4, 4};
constexpr int laterBits(int left, int width) { return (width == 1 ? bitsOfSingle : bitsSideBySide)[left]; }

// What the passes of one length read. places[c] is where the working array takes the points that
// column c = 0 to n/r0 - 1 of the first pass gives: next to those that later passes join first.
// Twiddles stand in the order of use: for each q = 0 to s - 1 of a pass the factors exp(-2πi jq/rs),
// j = 1 to r - 1, in every lane the one for its own q.
template <class T> struct PassTables {
    int order;
    Blocks<const T> twiddles;
    const uint32_t* places;
};

// Butterflies of the neighbouring columns that registers hold. The results of each become neighbours, those of the next
// column follow `out` further on.
template <class Source, class Work> void firstButterflies(Source src, const Strides& in, Work to, const Strides& out) {
    using T = typename Source::T;
    constexpr int V = Vec<T>::lanes;
    decltype(src.loadRow()) rows[8];
    butterfly<8>([&](int j) { return src(in, j).loadRow(); }, [&](int k, auto z) { rows[k] = z; });
    unrolled<8 / V>([&](auto part) {
        Points<T> columns[Source::rowLength];
        transpose(rows + part * V, columns);
        unrolled<Source::rowLength>([&](auto c) { (to(out, c) + part * V).store(columns[c]); });
    });
}

// The first pass of a single transform.
template <class Source, class T> FLATTEN void firstPass(const PassTables<T>& tables, Source src, Blocks<T> work) {
    size_t columns = size_t(1) << tables.order >> 3, group = columns, run = columns;
    // Results of neighbouring columns lie so far apart that they compete for the same cache sets: after eight columns,
    // a cache line of the source, come the eight whose results are next to theirs, and so on.
    if (sizeof(T) == 4 && tables.order >= 15) group >>= laterBits(tables.order - 3, 1), run = 8;
    const uint32_t* places = tables.places;
    Strides in(columns * src.bytes), out((places[1] - places[0]) * work.bytes);
    for (size_t begin = 0; begin < group; begin += run)
        for (size_t c = begin; c < columns; c += group)
            for (size_t i = c; i < c + run; i += Source::rowLength)
                firstButterflies(src + i, in, work + places[i], out);
}

// The same down the columns of a matrix whose rows lie `step` apart, `width` columns of n points. They
// become rows of another matrix, `spread` apart.
template <int width, class Source, class Work>
FLATTEN void firstPassDown(Source src, size_t step, Work work, size_t spread, const uint32_t* places, size_t n) {
    constexpr size_t columns = Source::rowLength;
    Strides in(n / 8 * step * src.bytes), out(spread * work.bytes);
    bool farApart = step * src.bytes >= 4096;  // the hardware won't prefetch the next columns
    for (const uint32_t* end = places + n / 8; places < end; ++places, src = src + step) {
        if (farApart) for (int j = 0; j < 8; ++j) (src + width)(in, j).prefetch();
        for (size_t c = 0; c < width; c += columns) firstButterflies(src + c, in, work + (*places + c * spread), out);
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
    bool farApart = step * from.bytes >= 4096;  // the hardware won't prefetch the next rows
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
                if (j == 0) return z;
                auto factor = twiddles + V * (j - 1);
                return z * (width == 1 ? factor.loadAligned() : factor.load());  // with more rows, loads take turns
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
    int order = tables.order, done = firstBits(width), bits;
    Blocks<const T> twiddles = tables.twiddles;
    for (; bits = laterBits(order - done, width), done + bits < order; done += bits) {
        size_t n = size_t(1) << order, s = size_t(1) << done;
        pick<2, 3, 4>(bits, [&](auto bits) { innerPass<1 << bits, width>(work, n, s, twiddles); });
        twiddles = twiddles + (width == 1 ? 1 : Vec<T>::lanes) * ((s << bits) - s);
    }
    constexpr int most = width == 1 ? 4 : 3;
    pick<most - 1, most>(bits, [&](auto bits) {
        size_t s = size_t(1) << done;
        if (scale) lastPass<1 << bits, width>(work, s, dst, step, twiddles, scale);
        else lastPass<1 << bits, width>(work, s, dst, step, twiddles);
    });
}
