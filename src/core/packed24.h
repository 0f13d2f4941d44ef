// Packed samples of three bytes, least significant first. Sixteen of them fill three registers.
#pragma once

#include <array>

#include "core/loops.h"

struct Packed24 { uint8_t bytes[3]; };

template <> struct Block<Packed24, 16> {
    static constexpr size_t registers = 3;
    Vec<uint8_t> v[registers];

    static Block load(const Packed24* p) {
        auto at = [p](size_t byte) { return Vec<uint8_t>::load(p->bytes + byte); };
        return {at(0), at(16), at(32)};
    }
    void store(Packed24* p) const { for (size_t i = 0; i < registers; ++i) v[i].store(p->bytes + 16 * i); }
    void stream(Packed24* p) const { for (size_t i = 0; i < registers; ++i) v[i].stream(p->bytes + 16 * i); }
    static Block loadPart(const Packed24* p, size_t n) {
        Packed24 all[16] = {};
        std::memcpy(all, p, n * sizeof *p);
        return load(all);
    }
    void storePart(Packed24* p, size_t n) const {
        Packed24 all[16];
        store(all);
        std::memcpy(p, all, n * sizeof *p);
    }
};

namespace packed24 {

// The shuffle for what register `from` of one form holds of register `to` of the other. Unpacked, a
// sample fills the upper three bytes of 32 bits; before packing, the lower ones.
template <bool pack> constexpr std::array<int8_t, 16> moves(int from, int to) {
    std::array<int8_t, 16> bytes{};
    bytes.fill(-1);
    for (int i = 0; i < 48; ++i) {
        int lane = i / 3 * 4 + i % 3, source = pack ? lane : i, target = pack ? i : lane + 1;
        if (source / 16 == from && target / 16 == to) bytes[size_t(target % 16)] = int8_t(source % 16);
    }
    return bytes;
}
template <bool pack, int from, int to> Vec<uint8_t> moved(Vec<uint8_t> x) {
    static constexpr auto bytes = moves<pack>(from, to);
    return _mm_shuffle_epi8(x, Vec<int8_t>::load(bytes.data()));
}

}  // namespace packed24

// Each sample as 32 bits. T says whether it has a sign, L what to call the lanes.
template <class T, class L = T> Block<L, 16> unpacked(const Block<Packed24, 16>& x) {
    using packed24::moved;
    Vec<uint8_t> a = x.v[0], b = x.v[1], c = x.v[2];
    auto lanes = [](Vec<uint8_t> upper) { return as<L>(as<T>(upper) >> 8); };
    return {lanes(moved<false, 0, 0>(a)), lanes(moved<false, 0, 1>(a) | moved<false, 1, 1>(b)),
            lanes(moved<false, 1, 2>(b) | moved<false, 2, 2>(c)), lanes(moved<false, 2, 3>(c))};
}

// The lower 24 bits of each.
template <class T> requires(sizeof(T) == 4) Block<Packed24, 16> packed(const Block<T, 16>& x) {
    using packed24::moved;
    auto v = [&](int i) { return as<uint8_t>(x.v[i]); };
    return {moved<true, 0, 0>(v(0)) | moved<true, 1, 0>(v(1)), moved<true, 1, 1>(v(1)) | moved<true, 2, 1>(v(2)),
            moved<true, 2, 2>(v(2)) | moved<true, 3, 2>(v(3))};
}
