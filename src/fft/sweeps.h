// Transforms beyond the second-level cache (split: the first), in two sweeps over memory, or three for the largest.
//
// The points are seen as rows of groups of columns. The first sweep transforms down the columns and writes each as a
// row: what stood at (row, group, column) now stands at (column, group, row). The last one transforms down the columns
// again and leaves them in place, which is the natural order. Only with three sweeps is there more than one group; the
// groups have a sweep of their own between. Otherwise the first sweep has the longer columns: it needs no buffer. So
// 2^20 complex floats are 2048 rows and 512 columns: 512 transforms of 2048 points, then 2048 of 512.
//
// Each sweep takes a cache line of neighbouring columns at a time, `line` points. Sweeps that leave their
// results in place go through a buffer of that many columns.
#pragma once

#include <algorithm>

#include "fft/passes.h"

template <class T> inline constexpr int line = 2 * Vec<T>::lanes;

// log2 of the rows, groups and columns.
struct Sweeps {
    int rowBits, groupBits, columnBits;
    constexpr bool three() const { return groupBits > 0; }
    constexpr int order() const { return rowBits + groupBits + columnBits; }
};

// With w = exp(-2πi/n), p rows, m groups, q columns and k = 0 to p - 1:
template <class T> struct SweepTables {
    Sweeps shape;
    PassTables<T> down;        // p points, one transform
    PassTables<T> across;      // the last sweep's, q points, side by side
    PassTables<T> groups;      // of a sweep between, side by side
    Blocks<const T> all;       // w^(ck) for c = 0 to q - 1, or else
    Blocks<const T> corners;   // w^(jk mq/4) for j = 1 to 3,
    Blocks<const T> fine;      // w^(ck) for c = 0 to 15 (three sweeps: p - 1) and
    Blocks<const T> coarse;    // w^(16ck) for c = 0 to q/64 - 1 (three sweeps: w^(pck) for c = 0 to m/4 - 1)
    const Point<T>* turns;     // three sweeps: exp(-2πi c/mq) for c = 0 to mq - 1
};

// The factors between the sweeps, w^(ck) for the rows c + j q/4: from a table, or as products of a few.
template <class T> struct TabledFactors {
    Blocks<const T> table;
    size_t p;
    Strides strides;
    Points<T> before(size_t row, int j, size_t c, Points<T> z) const {
        return z * (table + (row * p + c))(strides, j).load();
    }
    auto after(size_t, size_t) const { return [](Points<T> z) { return z; }; }
};
template <class T> struct ComposedFactors {
    Blocks<const T> corners, fine, coarse;
    size_t p;
    Points<T> before(size_t, int j, size_t c, Points<T> z) const {
        return j ? z * (corners + ((j - 1) * p + c)).load() : z;
    }
    auto after(size_t row, size_t c) const {
        Points<T> w = (fine + (row % 16 * p + c)).load() * (coarse + (row / 16 * p + c)).load();
        return [=](Points<T> z) { return z * w; };
    }
};

// Transforms `line` columns of p points, `step` apart, to rows of work, `spread` apart.
template <class Source, class Work, class T>
void columnsToRows(const PassTables<T>& tables, Source src, size_t step, Work work, size_t spread) {
    size_t p = size_t(1) << tables.order;
    firstPassDown<line<T>>(src, step, work, spread, tables.places, p);
    for (int i = 0; i < line<T>; ++i, work = work + spread) laterPasses(tables, work, work, T(0));
}

template <class Source, class Work, class T>
void sweepDown(const SweepTables<T>& tables, Source src, Work work) {
    size_t rows = size_t(1) << tables.shape.rowBits, groups = size_t(1) << tables.shape.groupBits;
    size_t columns = size_t(1) << tables.shape.columnBits;
    for (size_t column = 0; column < columns; column += line<T>)
        for (size_t group = 0; group < groups; ++group)
            columnsToRows(tables.down, src + (group * columns + column), groups * columns,
                          work + (column * groups + group) * rows, groups * rows);
}

template <int width, class Work, class Destination, class T>
void sweepAcross(const SweepTables<T>& tables, Work work, Destination dst, Blocks<T> buffer, T scale) {
    size_t row = size_t(1) << tables.shape.rowBits, quarter = size_t(1) << tables.shape.columnBits >> 2;
    Corners corners(quarter * row * work.bytes, 2 * quarter * row * work.bytes);
    for (size_t k = 0; k < row; k += width) {
        auto first = [&](auto factors) {
            firstPassAcross<width>(work + k, corners, row, buffer, tables.across.places, quarter, factors);
        };
        if (tables.all.at) first(TabledFactors<T>{tables.all + k, row, Strides(quarter * row * tables.all.bytes)});
        else first(ComposedFactors<T>{tables.corners + k, tables.fine + k, tables.coarse + k, row});
        laterPasses<width>(tables.across, buffer, dst + k, scale, row);
    }
}

// Where the data lie beyond the second-level cache, two lines at a time, if the buffer holds them.
template <class Work, class Destination, class T>
void sweepAcross(const SweepTables<T>& tables, Work work, Destination dst, Blocks<T> buffer, T scale) {
    int order = tables.shape.order();
    bool two = sizeof(T) == 4 ? order >= 17 && order != 22 : order >= 16;
    if (two) sweepAcross<2 * line<T>>(tables, work, dst, buffer, scale);
    else sweepAcross<line<T>>(tables, work, dst, buffer, scale);
}

// --- Large orders have no memory of their own for the matrix: it takes the place of the result.

// The first sweep in place. As each column becomes a row, the parts of that row that later columns need take the place
// of the column. There are as many rows as columns or a multiple, and each of these squares is transposed by itself.
template <class Data, class T>
void sweepDownInPlace(const SweepTables<T>& tables, Data data, T* buffer) {
    constexpr size_t L = line<T>;
    size_t rows = size_t(1) << tables.shape.rowBits, groups = size_t(1) << tables.shape.groupBits;
    size_t n = size_t(1) << tables.shape.columnBits, squares = rows / n, row = n * groups * squares;
    Data columns = Data::overlay(buffer, rows * L);
    for (size_t c = 0; c < n; c += L)
        for (size_t group = 0; group < groups; ++group) {
            for (size_t square = 0; square < squares; ++square) {
                Data here = data + (group + square) * n;
                auto eachRow = [&](size_t r, size_t column, auto body) {  // of the L × L points from there on
                    for (size_t i = 0; i < L; ++i) body(here + ((r + i) * row + column), i);
                };
                for (size_t r = 0; r < n; r += L)
                    eachRow(std::max(r, c), std::min(r, c),
                            [&](Data from, size_t i) { from.copy(columns + ((r + i) * squares + square) * L, L); });
                for (size_t r = c + L; r < n; r += L)
                    eachRow(c, r, [&](Data from, size_t i) { from.copy(here + ((r + i) * row + c), L); });
            }
            columnsToRows(tables.down, columns, L, (data + (c * row + group * rows)).between(), row);
        }
}

// The sweep over the m groups of each row, in place, for three sweeps in all.
template <class T> struct GroupFactors {
    Blocks<const T> corners, own, coarse;
    size_t p;
    Points<T> before(size_t, int j, size_t c, Points<T> z) const {
        return j ? z * (corners + ((j - 1) * p + c)).load() : z;
    }
    auto after(size_t group, size_t c) const {
        Points<T> w = (own + c).load() * (coarse + (group * p + c)).load();
        return [=](Points<T> z) { return z * w; };
    }
};
template <class Work, class T> void sweepGroups(const SweepTables<T>& tables, Work work, Blocks<T> buffer) {
    size_t p = size_t(1) << tables.shape.rowBits, m = size_t(1) << tables.shape.groupBits;
    Corners corners(m / 4 * p * work.bytes, m / 2 * p * work.bytes);
    for (size_t row = 0; row < p; ++row, work = work + m * p)
        for (size_t k = 0; k < p; k += line<T>) {
            GroupFactors<T> factors = {tables.corners + k, tables.fine + (row * p + k), tables.coarse + k, p};
            firstPassAcross<line<T>>(work + k, corners, p, buffer, tables.groups.places, m / 4, factors);
            laterPasses<line<T>>(tables.groups, buffer, work + k, T(0), p);
        }
}

// And the last of three.
template <class T> struct TurnFactors {
    const Points<T>* turns;  // for row = 0 to p/4 - 1 and for the corners
    size_t rows;
    Points<T> before(size_t, int j, size_t, Points<T> z) const { return j ? z * turns[rows + size_t(j)] : z; }
    auto after(size_t row, size_t) const {
        return [w = turns[row]](Points<T> z) { return z * w; };
    }
};
template <class Work, class Destination, class T>
void sweepRows(const SweepTables<T>& tables, Work work, Destination dst, Blocks<T> buffer, T scale) {
    size_t p = size_t(1) << tables.shape.rowBits, m = size_t(1) << tables.shape.groupBits;
    Corners corners(p / 4 * m * p * work.bytes, p / 2 * m * p * work.bytes);
    Points<T> turns[256 + 4];
    for (size_t group = 0; group < m; ++group, work = work + p, dst = dst + p) {
        auto turn = [&](size_t row) { Point<T> w = tables.turns[row * group]; return Points<T>{w.re, w.im}; };
        for (size_t row = 0; row < p / 4; ++row) turns[row] = turn(row);
        for (size_t j = 0; j < 4; ++j) turns[p / 4 + j] = turn(j * p / 4);
        for (size_t k = 0; k < p; k += line<T>) {
            TurnFactors<T> factors = {turns, p / 4};
            firstPassAcross<line<T>>(work + k, corners, m * p, buffer, tables.across.places, p / 4, factors);
            laterPasses<line<T>>(tables.across, buffer, dst + k, scale, m * p);
        }
    }
}

template <class Source, class Destination, class T>
void sweepThroughResult(const SweepTables<T>& tables, Source src, Destination dst, Blocks<T> buffer, T scale) {
    auto work = dst.between();
    size_t points = size_t(1) << tables.shape.order();
    if (dst.overlaps(src)) dst.takeRest(src, points), sweepDownInPlace(tables, dst, buffer.at);
    else sweepDown(tables, src, work);
    if (!tables.shape.three()) return sweepAcross(tables, work, dst, buffer, scale);
    sweepGroups(tables, work, buffer);
    sweepRows(tables, work, dst, buffer, scale);
}
