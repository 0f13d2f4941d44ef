// re re + im im of complex numbers, whose parts come as two vectors or interleaved: for both,
// eachBlock passes what it loads to squares(), always inline: blocks would go through memory otherwise.
#pragma once

#include "core/complex.h"

// Each product rounded, then the sum.
template <class T>
[[gnu::always_inline]] inline Block<T, Vec<T>::lanes> squares(Block<T, Vec<T>::lanes> re, Block<T, Vec<T>::lanes> im) {
    return {re[0] * re[0] + im[0] * im[0]};
}
template <FloatingComplex C> [[gnu::always_inline]] inline auto squares(Block<C, Split<C>::N> z) {
    Split<C> parts(z);
    return squares<Part<C>>({parts.re}, {parts.im});
}

// Of 16-bit parts, exact: up to 2^31, which stands as INT32_MIN.
template <size_t N> [[gnu::always_inline]] inline Block<int32_t, N> squares(Block<Cplx16s, N> z) {
    Block<int32_t, N> sum;
    for (size_t i = 0; i < sum.registers; ++i) sum[i] = multiplyAddPairs(z[i], z[i]);
    return sum;
}
template <size_t N>
[[gnu::always_inline]] inline Block<int32_t, N> squares(Block<int16_t, N> re, Block<int16_t, N> im) {
    Block<Cplx16s, N> z;
    for (size_t i = 0; i < re.registers; ++i) {
        z[2 * i] = interleaveLow(re[i], im[i]);
        z[2 * i + 1] = interleaveHigh(re[i], im[i]);
    }
    return squares(z);
}
