// Where the bins of a real signal's spectrum stand in its three packed forms. For n points:
//     perm  R0 R(n/2) R1 I1 R2 I2 …        (odd n: R0 R1 I1 R2 I2 …)
//     pack  R0 R1 I1 R2 I2 … R(n/2)        (odd n: the same without the last)
//     ccs   R0 0 R1 I1 R2 I2 … R(n/2) 0    (odd n: the same without the last two)
#pragma once

#include <cstddef>

enum class Packing { perm, pack, ccs };

struct PackedSpectrum {
    size_t pairs;      // bins 1, 2, … that have both parts, and
    size_t firstPair;  // the slot of R1; the others follow
    size_t half;       // the slot of R(n/2), for even n only
    size_t slots;      // in all
};

constexpr PackedSpectrum packedSpectrum(Packing form, size_t n) {
    bool even = n % 2 == 0;
    size_t pairs = (n - 1) / 2;
    switch (form) {
        case Packing::perm: return {pairs, even ? 2u : 1u, 1, n};
        case Packing::pack: return {pairs, 1, n - 1, n};
        default: return {pairs, 2, n, (n / 2 + 1) * 2};
    }
}
