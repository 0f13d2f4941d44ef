// Transforms of real signals, side by side in the lanes of n registers that hold the data as they lie in memory:
//     double points    (re0 im0) (re1 im1) …    two signals: the real and the imaginary parts
//     real doubles     (x0 x1) (x2 x3) …        two signals: the even and the odd samples
//     real floats      (x0 x1 x2 x3) …          four signals: every fourth sample each
// Nothing has to change lanes before the bins of the signals are joined to those of the data. Float points take a step
// before (halves.h).
#pragma once

#include "fft/signal_bins.h"

template <class T> inline constexpr int pointsInRegister = Vec<T>::lanes / 2;

// --- Up to 64 registers at once, for complex data 128. dst may be src.

// For every bin of real data, what ToBins and FromBins multiply by.
template <class T, int n> struct AllFactors {
    alignas(16) T table[n * factorSize<T>] = {};
    constexpr AllFactors() {
        constexpr int length = n * int(Vec<T>::lanes);
        auto root = [](int k) { return Point<T>{T(cosineOf(k, length)), T(-sineOf(k, length))}; };
        for (int f = 0; f < n; ++f) putFactor(table + f * factorSize<T>, f, root);
    }
};
template <class T, int n> constexpr AllFactors<T, n> allFactors;

template <int n, class Source, class Results, class T = typename Source::T>
FLATTEN void signalsAtOnce(Source src, const Results& to) {
    auto give = to.at(0, allFactors<T, n>.table);
    realButterfly<n, Points<T>>([&](int j) { return (src + pointsInRegister<T> * j).loadJoined(); },
                                [&](Vec<T> first, Vec<T> half) { to.ends(first, half); },
                                [&](int f, Points<T> z) { give(f, z, f); });
}
template <int n, class T> FLATTEN void binsAtOnce(const FromBins<T, n>& from, Interleaved<T> dst) {
    auto take = from.at(0, allFactors<T, n>.table);
    auto [first, half] = from.ends();
    realInverse<n, Points<T>>(first, half, [&](int f) { return take(f, f); },
                              [&](int j, Vec<T> v) { (dst + pointsInRegister<T> * j).storeJoined(v); });
}

// --- 128 to 2048 registers in two or three passes: a matrix whose columns are transformed, and their bins joined.
// Between the passes, each column has a block of its own: the real parts of bin f at place f, its imaginary parts at
// rows - f.

template <class T> struct Registers {
    T* at;
    Registers operator+(ptrdiff_t k) const { return {at + k * ptrdiff_t(Vec<T>::lanes)}; }
    Vec<T> load() const { return Vec<T>::load(at); }
    void store(Vec<T> v) const { v.store(at); }
};

// The bins of n registers that begin there, for passes that leave them where they found them.
template <class T, int n> struct BinsInPlace {
    static constexpr int step = 0;  // needs no factors
    struct Bins {
        Registers<T> up, down;
        void operator()(int k, Points<T> z, int) const { (up + k).store(z.re), (down + -k).store(z.im); }
        Points<T> operator()(int k, int) const { return {(up + k).load(), (down + -k).load()}; }
    };
    Registers<T> work;
    void ends(Vec<T> first, Vec<T> half) const { work.store(first), (work + n / 2).store(half); }
    std::pair<Vec<T>, Vec<T>> ends() const { return {work.load(), (work + n / 2).load()}; }
    Bins at(int f, const T*) const { return {work + f, work + (n - f)}; }
};

// The first pass transforms middle · columns columns of so many rows. A second one joins `middle` of them at a time,
// unless that is 1; the last one joins the rest.
struct Matrix {
    int rows, middle, columns;
    constexpr int registers() const { return rows * middle * columns; }
    // Where column c goes: those that the middle pass joins are neighbours.
    constexpr int block(int c) const { return middle == 1 ? c : c % columns * middle + c / columns; }
};

// Equal bins of all columns are joined to `columns` bins of the whole, numbered i in the table of factors. The real
// bins 0 and rows/2 of the columns share k = 0 and give half as many each. With 8 columns of 16 rows:
//     k = 1, bin 15 of all columns:    i = 0 to 7 for the bins 15, 31, 47 … 127 of 128
//     k = 0, their bin 0:              i = 1 to 3 for the bins 112, 96 and 48; 0 and 64 are real and need no factor
//            their bin 8:              i = 4 to 7 for the bins 24, 56, 88 and 120
constexpr int joinedBin(int k, int i, int rows, int columns) {
    if (k) return givenBin(k, rows) + i * rows;
    return i < columns / 2 ? givenBin(i, columns) * rows : (3 + 4 * (i - columns / 2)) * (rows / 2);
}
// For k = 0, butterflies over the columns know these bins by other numbers: 112 is their bin 7 of 8, and has i = 1; 56
// is their bin 7 of 16, and has i = 5.
constexpr int numberOfFirst(int bin, int columns) { return bin < columns / 2 ? bin : columns - bin; }
constexpr int numberOfHalf(int bin, int columns) { return columns / 2 + bin / 4; }

template <class T> struct SignalTables {
    const T* turns;  // exp(-2πi cf/n) for columns c = 1, 2 … and the bins f that they have, each part as 8 bytes
    const T* middle = nullptr;   // the same for the middle pass
    const T* factors = nullptr;  // for all joined bins, of real data
};
template <class T> Points<T> turnOf(const T* turns, int c) {
    auto repeated = [&](int part) {
        double bytes;
        std::memcpy(&bytes, turns + (2 * c - 2 + part) * int(Vec<T>::lanes) / 2, 8);
        return as<T>(Vec<double>(bytes));
    };
    return {repeated(0), repeated(1)};
}

template <Matrix m, class Source, class T> FLATTEN void columnsOfSignals(Source src, Registers<T> work) {
    constexpr int columns = m.middle * m.columns, row = columns * pointsInRegister<T>;
    Strides in(row * src.bytes);
    for (int c = 0; c < columns; ++c, src = src + pointsInRegister<T>) {
        BinsInPlace<T, m.rows> to{work + m.block(c) * m.rows};
        auto give = to.at(0, nullptr);
        realButterfly<m.rows, Points<T>>([&](int j) { return (src + row * (j & ~15))(in, j & 15).loadJoined(); },
                                         [&](Vec<T> first, Vec<T> half) { to.ends(first, half); },
                                         [&](int f, Points<T> bin) { give(f, bin, 0); });
    }
}

template <int rows, int columns, class T, class Results>
FLATTEN void joinSignals(Registers<T> work, const SignalTables<T>& tables, const Results& to) {
    using V = Vec<T>;
    using P = Points<T>;
    V firsts[columns], halves[columns];
    for (int c = 0; c < columns; ++c) {
        firsts[c] = (work + c * rows).load();
        halves[c] = (work + (c * rows + rows / 2)).load();
    }
    auto give = to.at(0, tables.factors);
    realButterfly<columns, P>([&](int c) { return firsts[c]; }, [&](V first, V half) { to.ends(first, half); },
                              [&](int k, P z) { give(k * rows, z, numberOfFirst(k, columns)); });
    oddBins<columns, P>([&](int c) { return halves[c]; },
                        [&](int k, P z) { give(k * (rows / 2), z, numberOfHalf(k, columns)); });
    const T* turns = tables.turns;
    for (int k = 1; k < rows / 2; ++k, turns += (columns - 1) * int(V::lanes)) {
        int f = givenBin(k, rows);
        Registers<T> up = work + f, down = work + (rows - f);
        auto give = to.at(f, tables.factors + k * columns * to.step);
        butterfly<columns>([&](int c) {
            P z = {(up + c * rows).load(), (down + c * rows).load()};
            return c ? z * turnOf(turns, c) : z;
        }, [&](int i, P z) { give(i * rows, z, i); });
    }
}

template <Matrix m, class T> void joinInPlace(Registers<T> work, const T* turns) {
    constexpr int n = m.rows * m.middle;
    for (int c = 0; c < m.columns; ++c, work = work + n)
        joinSignals<m.rows, m.middle>(work, SignalTables<T>{turns}, BinsInPlace<T, n>{work});
}

// And back.
template <int rows, int columns, class T, class From>
FLATTEN void separateSignals(const From& from, const SignalTables<T>& tables, Registers<T> work) {
    using V = Vec<T>;
    using P = Points<T>;
    auto take = from.at(0, tables.factors);
    auto [first, half] = from.ends();
    realInverse<columns, P>(first, half, [&](int k) { return take(k * rows, numberOfFirst(k, columns)); },
                            [&](int c, V v) { (work + c * rows).store(v); });
    fromOddBins<columns, P>([&](int k) { return take(k * (rows / 2), numberOfHalf(k, columns)); },
                            [&](int c, V v) { (work + (c * rows + rows / 2)).store(v); });
    const T* turns = tables.turns;
    for (int k = 1; k < rows / 2; ++k, turns += (columns - 1) * int(V::lanes)) {
        int f = givenBin(k, rows);
        Registers<T> up = work + f, down = work + (rows - f);
        auto take = from.at(f, tables.factors + k * columns * from.step);
        butterfly<columns>([&](int i) { return swapped(take(i * rows, i)); }, [&](int c, P z) {
            if (c) z = z * turnOf(turns, c);
            (up + c * rows).store(z.im), (down + c * rows).store(z.re);
        });
    }
}

template <Matrix m, class T> void separateInPlace(Registers<T> work, const T* turns) {
    constexpr int n = m.rows * m.middle;
    for (int c = 0; c < m.columns; ++c, work = work + n)
        separateSignals<m.rows, m.middle>(BinsInPlace<T, n>{work}, SignalTables<T>{turns}, work);
}

template <Matrix m, class T> FLATTEN void columnsOfBins(Registers<T> work, Interleaved<T> dst) {
    constexpr int columns = m.middle * m.columns, row = columns * pointsInRegister<T>;
    Strides out(row * dst.bytes);
    for (int c = 0; c < columns; ++c, dst = dst + pointsInRegister<T>) {
        BinsInPlace<T, m.rows> from{work + m.block(c) * m.rows};
        auto take = from.at(0, nullptr);
        auto [first, half] = from.ends();
        realInverse<m.rows, Points<T>>(
            first, half, [&](int f) { return take(f, 0); },
            [&](int j, Vec<T> v) { (dst + row * (j & ~15))(out, j & 15).storeJoined(v); });
    }
}
