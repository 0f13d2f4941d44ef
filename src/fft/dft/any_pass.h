// Defines runAtOnce, runFirst and runLater: passes are called through tables, as a chain of comparisons would cost more
// than a short transform.
#pragma once

#include "fft/dft/one_pass.h"
#include "fft/dft/passes.h"

namespace dft {

template <bool reversed, class From, class To> void runAtOnce(int n, From from, To to) {
    static constexpr auto table = tableOf<singlePass>([](auto n) {
        constexpr bool used = isSinglePass<typename From::T>(n);
        if constexpr (used) return &transformAtOnce<n, reversed, From, To>;
        else return static_cast<void (*)(From, To)>(nullptr);
    });
    table[size_t(n)](from, to);
}
template <bool reversed, class From, class To> void runFirst(int radix, From from, To to, size_t n) {
    static constexpr auto table = tableOf<radices>([](auto r) { return &firstPass<r, reversed, From, To>; });
    table[size_t(radix)](from, to, n);
}
template <class From, class To, class T>
void runLater(int radix, From from, To to, size_t n, size_t s, const T* twiddles) {
    static constexpr auto table = tableOf<radices>([](auto r) { return &laterPass<r, From, To, T>; });
    table[size_t(radix)](from, to, n, s, twiddles);
}

}  // namespace dft
