// re re + im im of complex numbers, whose parts come as two vectors or interleaved: for both,
// eachBlock passes what it loads to squares().
#pragma once

#include "core/loops.h"

#define IN_LOOP [[gnu::always_inline]] inline  // blocks passed to a function of its own would go through memory

// Each product rounded, then the sum.
template <class T, size_t N> IN_LOOP Block<T, N> squares(Block<T, N> re, Block<T, N> im) {
    Block<T, N> sum;
    for (size_t i = 0; i < re.registers; ++i) sum[i] = re[i] * re[i] + im[i] * im[i];
    return sum;
}

// Complex elements as their parts.
template <class C, size_t N> struct Apart {
    Block<Part<C>, N> re, im;

    IN_LOOP Apart(Block<C, N> z) {
        for (size_t i = 0; i < re.registers; ++i) {
            re[i] = evens(z[2 * i], z[2 * i + 1]);
            im[i] = odds(z[2 * i], z[2 * i + 1]);
        }
    }
};
template <class C, size_t N> requires std::is_floating_point_v<Part<C>>
IN_LOOP Block<Part<C>, N> squares(Block<C, N> z) {
    Apart parts(z);
    return squares(parts.re, parts.im);
}

// Of 16-bit parts, exact: up to 2^31, which stands as INT32_MIN.
template <size_t N> IN_LOOP Block<int32_t, N> squares(Block<Cplx16s, N> z) {
    Block<int32_t, N> sum;
    for (size_t i = 0; i < sum.registers; ++i) sum[i] = multiplyAddPairs(z[i], z[i]);
    return sum;
}
template <size_t N> IN_LOOP Block<int32_t, N> squares(Block<int16_t, N> re, Block<int16_t, N> im) {
    Block<Cplx16s, N> z;
    for (size_t i = 0; i < re.registers; ++i) {
        z[2 * i] = interleaveLow(re[i], im[i]);
        z[2 * i + 1] = interleaveHigh(re[i], im[i]);
    }
    return squares(z);
}
