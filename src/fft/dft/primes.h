// Transforms of p points for odd primes from 17 to 149, known only at run time. With j = g^a and k = g^b for a
// primitive root g of p, the sums over j of cos(2πjk/p) and sin(2πjk/p) read their factors in sequence, at a + b.
#pragma once

#include "fft/dft/places.h"

namespace dft {

inline constexpr int largestPrime = 149;
constexpr bool isPrimeRadix(int r) { return r > 16 && r % 2 && r % 3 && r % 5 && r % 7 && r % 11 && r % 13; }

// A primitive root of the prime p: its powers are all numbers below p. All factors of p - 1 are up to largestPrime.
inline uint32_t primitiveRootOf(uint32_t p) {
    auto power = [=](uint64_t x, uint32_t e) {
        uint64_t y = 1;
        for (; e; e /= 2, x = x * x % p)
            if (e % 2) y = y * x % p;
        return y;
    };
    for (uint32_t g = 2;; ++g) {
        bool generates = true;
        for (uint32_t q = 2; q <= uint32_t(largestPrime); ++q)
            if ((p - 1) % q == 0 && power(g, (p - 1) / q) == 1) generates = false;
        if (generates) return g;
    }
}

constexpr int powersOf(int p) { return p + 3; }  // of g: some more than p - 1, as results are formed in groups
template <class T> constexpr size_t primeTableSize(int p) {  // in elements, a multiple of 16 bytes
    return (2 * size_t(powersOf(p)) + (size_t(powersOf(p)) + sizeof(T) - 1) / sizeof(T) + 3) & -4;
}
// (cos, sin) of 2πg^i/p, then the powers themselves; root(k) gives exp(-2πi k/p).
template <class T, class Root> void makePrimeTable(int p, T* at, Root root) {
    const int g = int(primitiveRootOf(uint32_t(p)));
    auto powers = reinterpret_cast<uint8_t*>(at + 2 * powersOf(p));
    for (int i = 0, power = 1; i < powersOf(p); ++i, power = power * g % p) {
        Point<T> w = root(size_t(power));
        at[2 * i] = w.re, at[2 * i + 1] = -w.im, powers[i] = uint8_t(power);
    }
}

// Products with one factor a point, (re, im) as they lie in memory, at a multiple of 16.
inline Vec<double> times(Vec<double> z, const double* w) {
    return subAdd(z * Vec<double>(_mm_loaddup_pd(w)), swapPairs(z) * Vec<double>(_mm_loaddup_pd(w + 1)));
}
inline Vec<float> times(Vec<float> z, const float* w) {
    Vec<float> f = Vec<float>::loadAligned(w);
    return subAdd(z * realParts(f), swapPairs(z) * imagParts(f));
}

// Calls store(k, z) for each result, for some of them twice. `alone`: both halves of a register of floats hold the
// same point; then store(k, l, z) gets two results at a time.
template <bool alone, class T, class Load, class Store>
FLATTEN void primeButterfly(int p, const T* table, Load load, Store store) {
    using P = Joined<T>;
    constexpr int groups = 2, pair = alone && sizeof(T) == 4 ? 2 : 1;
    auto powers = reinterpret_cast<const uint8_t*>(table + 2 * powersOf(p));
    int h = p / 2;
    P s[largestPrime / 2], d[largestPrime / 2], x0 = load(0), sum = x0;
    for (int a = 0; a < h; ++a) {
        P x = load(powers[a]), y = load(p - powers[a]);
        s[a] = x + y, d[a] = timesMinusI(x - y);
        sum = sum + s[a];
    }
    if constexpr (pair == 2) store(0, 0, sum);
    else store(0, sum);
    for (int b = 0; b < h; b += groups * pair) {
        P re[groups], im[groups];
        for (int i = 0; i < groups; ++i) re[i] = x0, im[i] = {Vec<T>(T(0))};
        const T* w = table + 2 * b;
        for (int a = 0; a < h; ++a, w += 2)
            for (int i = 0; i < groups; ++i) {
                const T* f = w + 2 * pair * i;
                Vec<T> c, sine;
                if constexpr (sizeof(T) == 8) {
                    c = _mm_loaddup_pd(f), sine = _mm_loaddup_pd(f + 1);
                } else {
                    if constexpr (alone) c = Vec<T>::load(f);
                    else c = as<T>(Vec<double>(_mm_loaddup_pd(reinterpret_cast<const double*>(f))));
                    sine = imagParts(c), c = realParts(c);
                }
                re[i] = re[i] + s[a] * c, im[i] = im[i] + d[a] * sine;
            }
        for (int i = 0; i < groups; ++i) {
            int k = powers[b + pair * i], l = powers[b + pair * i + 1];
            if constexpr (pair == 2) store(k, l, re[i] + im[i]), store(p - k, p - l, re[i] - im[i]);
            else store(k, re[i] + im[i]), store(p - k, re[i] - im[i]);
        }
    }
}

// p points from load(j), each in a register of its own, to store(k, z).
template <class T, class Load, class Store> void primeAtOnce(int p, const T* table, Load load, Store store) {
    if constexpr (sizeof(T) == 8) {
        primeButterfly<true>(p, table, [&](int j) { return Joined<T>{load(j)}; },
                             [&](int k, Joined<T> z) { store(k, z.v); });
    } else {
        primeButterfly<true>(p, table, [&](int j) {
            Vec<T> z = load(j);
            return Joined<T>{lowHalves(z, z)};
        }, [&](int k, int l, Joined<T> z) { store(k, z.v), store(l, upper(z.v)); });
    }
}

// As first pass (s = 1) or as a later one.
template <bool reversed, class From, class To, class T>
void primePass(int p, From from, To to, size_t n, size_t s, const T* twiddles, const T* table) {
    using P = Joined<T>;
    constexpr size_t held = joinedLength<T>;
    size_t columns = n / size_t(p), group = s == 1 ? columns : s;
    for (size_t done = 0; done < columns; done += group, to = to + ptrdiff_t(size_t(p) * group)) {
        const T* w = twiddles;
        for (size_t q = 0, step = (group - 1) % held + 1; q < group;
             q += step, step = held, w += 2 * held * size_t(p - 1))
            primeButterfly<false>(p, table, [&](int j) {
                size_t at = done + q + size_t(j) * columns;
                if constexpr (reversed) {
                    Vec<T> a = loadPoint(from + ptrdiff_t(at ? n - at : 0));
                    Vec<T> b = loadPoint(from + ptrdiff_t(n - at - 1));
                    return P{held == 1 ? a : lowHalves(a, b)};
                } else {
                    Vec<T> z = (from + ptrdiff_t(at)).loadJoined();
                    return P{s > 1 && j ? times(z, w + 2 * held * size_t(j - 1)) : z};
                }
            }, [&](int k, P z) {
                if (s > 1) return (to + ptrdiff_t(q + size_t(k) * s)).storeJoined(z.v);
                storePoint(to + ptrdiff_t(q * size_t(p) + size_t(k)), z.v);
                if (held == 2) storePoint(to + ptrdiff_t((q + 1) * size_t(p) + size_t(k)), upper(z.v));
            });
    }
}

}  // namespace dft
