// A transform of n = r0 r1 r2 … points in as many passes, each from one array to another: nothing is permuted
// (Stockham's scheme). After passes of product s, column c holds the transform of every (n/s)-th point from c on; the
// next pass joins r columns. Points lie everywhere as the caller's do.
#pragma once

#include "fft/dft/primes.h"

namespace dft {

// One transform of n points, all at once. In place too: butterflies load everything before they store. `reversed` ones
// take point -i for point i: that makes a forward transform an inverse one.
template <int n, bool reversed, class From, class To> FLATTEN void transformAtOnce(From from, To to) {
    using P = Joined<typename From::T>;
    butterfly<n>([&](int j) { return P{loadPoint(from + (reversed ? (n - j) % n : j))}; },
                 [&](int k, P z) { storePoint(to + k, z.v); });
}

// Column c, every (n/r)-th point from c on, becomes points r·c to r·c + r - 1.
template <int r, bool reversed, class From, class To> FLATTEN void firstPass(From from, To to, size_t n) {
    using T = typename From::T;
    using P = Joined<T>;
    constexpr size_t held = joinedLength<T>;
    size_t columns = n / r, distance = (reversed ? -1 : 1) * columns * from.bytes;
    From first = from;
    if (reversed) from = from + ptrdiff_t(n - (held - 1));
    for (size_t c = 0, step = (columns - 1) % held + 1; c < columns;  // the second step may overlap the first
         c += step, from = from + (reversed ? -1 : 1) * ptrdiff_t(step), to = to + ptrdiff_t(r * step), step = held) {
        auto rows = rowsAt(from, distance);
        P z[r];
        butterfly<r>([&](int j) {
            if (!reversed || j || c) return P{rows(j).loadJoined()};
            if constexpr (held == 1) return P{first.loadJoined()};
            else return P{lowHalves(loadPoint(from), loadPoint(first))};
        }, [&](int k, P result) {
            if constexpr (held == 1) (to + k).storeJoined(result.v);
            else z[k] = result;
        });
        if constexpr (held == 2) {  // reversed: the columns of a register are in reverse order
            To even = to + (reversed ? r : 0), odd = to + (reversed ? 0 : r);
            unrolled<r / 2>([&](auto i) {
                Vec<T> a = z[2 * i].v, b = z[2 * i + 1].v;
                (even + 2 * i).storeJoined(lowHalves(a, b)), (odd + 2 * i).storeJoined(highHalves(a, b));
            });
            if constexpr (r % 2) storePoint(even + (r - 1), z[r - 1].v), storePoint(odd + (r - 1), upper(z[r - 1].v));
        }
    }
}

// Joins r columns of s transformed points each into one.
template <int r, class From, class To, class T>
FLATTEN void laterPass(From from, To to, size_t n, size_t s, const T* twiddles) {
    using P = Joined<T>;
    constexpr size_t held = joinedLength<T>;
    size_t in = n / r * from.bytes, out = s * to.bytes;
    const T* end = twiddles + 2 * (r - 1) * ((s + held - 1) & -held);
    for (size_t done = 0; done < n; done += r * s) {
        size_t step = (s - 1) % held + 1;
        for (const T* w = twiddles; w < end; w += 2 * held * (r - 1), from = from + step, to = to + step, step = held) {
            auto source = rowsAt(from, in);
            auto result = rowsAt(to, out);
            butterfly<r>([&](int j) {
                Vec<T> z = source(j).loadJoined();
                return P{j ? times(z, w + 2 * held * (j - 1)) : z};
            }, [&](int k, P z) { result(k).storeJoined(z.v); });
        }
        to = to + s * (r - 1);
    }
}

}  // namespace dft
