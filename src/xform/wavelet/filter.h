// The filter loop of wavelet transforms: y[m] = sum of taps[j] x[step m + j], added up from +0 in the order of j. An
// output has the same bits wherever it stands.
#pragma once

#include <utility>

#include "core/element.h"
#include "core/pick.h"
#include "core/vec.h"

namespace wavelets {

// The samples of four outputs that meet two neighbouring taps; and a single one, without a sample more.
template <size_t step> std::pair<Vec<float>, Vec<float>> twoRows(const float* x) {
    auto a = Vec<float>::load(x), b = Vec<float>::load(x + (step == 2 ? 4 : 1));
    if constexpr (step == 2) return {evens(a, b), odds(a, b)};
    else return {a, b};
}
template <size_t step> Vec<float> oneRow(const float* x) {
    auto a = Vec<float>::load(x);
    if constexpr (step == 2) return _mm_shuffle_ps(a, Vec<float>::load(x + 3), 0xD8);
    else return a;
}

// Outputs in sizeof...(i) registers, one after the other; only the last one begins at `last`. With loops over the
// registers in place of `i`, g++ would keep the sums in memory.
template <size_t step, size_t... i>
void tile(std::index_sequence<i...>, const float* taps, size_t count, const float* x, float* y, size_t last) {
    using V = Vec<float>;
    auto at = [last](size_t k) { return k + 1 < sizeof...(i) ? 4 * k : last; };
    V sum[] = {((void)i, V(0.f))...};
    auto add = [&](const float* from, auto products) __attribute__((always_inline)) {
        asm("" : "+r"(from));  // or g++ would carry samples from one round to the next, through memory
        ((sum[i] = products(from + step * at(i), sum[i])), ...);
    };
    size_t j = 0;
    for (; j + 2 <= count; j += 2)
        add(x + j, [a = V(taps[j]), b = V(taps[j + 1])](const float* from, V s) __attribute__((always_inline)) {
            auto [first, second] = twoRows<step>(from);
            return s + a * first + b * second;
        });
    if (j < count) add(x + j, [a = V(taps[j])](const float* from, V s) { return s + a * oneRow<step>(from); });
    (sum[i].store(y + at(i)), ...);
}

template <size_t step> void filter(const float* taps, size_t count, const float* x, float* y, size_t n) {
    constexpr size_t whole = 32;
    for (; n >= whole; n -= whole, x += step * whole, y += whole)
        tile<step>(std::make_index_sequence<whole / 4>(), taps, count, x, y, whole - 4);
    if (n >= 4) {
        pick<1, 2, 3, 4, 5, 6, 7, 8>(int(n + 3) / 4, [&](auto registers) {
            tile<step>(std::make_index_sequence<registers>(), taps, count, x, y, n - 4);
        });
    } else {
        for (size_t m = 0; m < n; ++m) {
            float sum = 0;
            for (size_t j = 0; j < count; ++j) sum += taps[j] * anywhere(x)[step * m + j];
            anywhere(y)[m] = sum;
        }
    }
}

}  // namespace wavelets
