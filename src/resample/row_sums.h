// Samples times rows of taps, up to four rows at a time: what both resamplers do most of the time.
#pragma once

#include "core/convert.h"
#include "core/reduce.h"

// Four samples in the low lanes, zeros in the others.
inline Vec<int16_t> four(const int16_t* p) { return loadLow<int16_t, 8>(p); }

// Products of samples and taps, four or eight at a time, in the lanes where they are added up.
struct InFloat {
    static constexpr size_t step = 8;
    template <size_t n> static Vec<float> of(const float* x, const float* taps) {
        const Vec<float> first = Vec<float>::load(x) * Vec<float>::load(taps);
        if constexpr (n == 4) return first;
        else return first + Vec<float>::load(x + 4) * Vec<float>::load(taps + 4);
    }
};
struct InDouble {
    static constexpr size_t step = 4;
    template <size_t n> static Vec<double> of(const float* x, const float* taps) {
        return of(Vec<float>::load(x), Vec<float>::load(taps));
    }
    template <size_t n> static Vec<double> of(const int16_t* x, const float* taps) {
        return of(widenLow(four(x)), Vec<float>::load(taps));
    }
    template <size_t n> static Vec<double> of(const int16_t* x, const double* taps) {
        const Vec<int32_t> v = widenLow(four(x));
        return lowToDouble(v) * Vec<double>::load(taps) + highToDouble(v) * Vec<double>::load(taps + 2);
    }
    template <size_t n> static Vec<double> of(const int16_t* x, const int16_t* taps) {
        return of(widenLow(four(x)), widenLow(four(taps)));
    }

private:
    template <class V, class W> static Vec<double> of(V x, W taps) {
        return lowToDouble(x) * lowToDouble(taps) + highToDouble(x) * highToDouble(taps);
    }
};
struct InInteger {  // of 32 bits, which no sum may leave
    static constexpr size_t step = 8;
    template <size_t n> static Vec<int32_t> of(const int16_t* x, const int16_t* taps) {
        auto load = [](const int16_t* p) { return n == 4 ? four(p) : Vec<int16_t>::load(p); };
        return multiplyAddPairs(load(x), load(taps));
    }
};

// What the lanes of each vector add up to.
template <class V> Block<double, 4> totals(const V (&s)[4]) {
    using L = typename V::Lane;
    if constexpr (V::lanes == 4) {
        auto halves = [](V a, V b) { return as<float>(lowHalves(a, b) + highHalves(a, b)); };
        const Vec<float> a = halves(s[0], s[1]), b = halves(s[2], s[3]);
        return widened<double>(Block<L, 4>{as<L>(evens(a, b)) + as<L>(odds(a, b))});
    } else {
        auto pair = [](V a, V b) { return interleaveLow(a, b) + interleaveHigh(a, b); };
        return {pair(s[0], s[1]), pair(s[2], s[3])};
    }
}

// The sums of one window or four, maybe with the same row: w.x[0] w.taps[0] + … of `count` samples, a multiple of 4.
// Each is added up in the same order, whatever is computed beside it.
template <class Products, bool sameRow = false, class Window, size_t n>
[[gnu::always_inline]] inline Block<double, 4> sums(const Window (&w)[n], size_t count) {
    auto products = [&]<size_t some>(std::integral_constant<size_t, some>, size_t k, size_t t) {
        return Products::template of<some>(w[k].x + t, w[sameRow ? 0 : k].taps + t);
    };
    constexpr std::integral_constant<size_t, Products::step> step;
    constexpr std::integral_constant<size_t, 4> half;
    using Sum = decltype(products(half, 0, 0));
    Sum sum[4];
    for (Sum& s : sum) s = typename Sum::Lane(0);
    size_t t = 0;
    for (; t + step <= count; t += step)
        for (size_t k = 0; k < n; ++k) sum[k] = sum[k] + products(step, k, t);
    if (t < count)
        for (size_t k = 0; k < n; ++k) sum[k] = sum[k] + products(half, k, t);
    return totals(sum);
}
