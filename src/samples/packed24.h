// Packed samples of three bytes, least significant first. Sixteen of them fill three registers.
#pragma once

#include <array>

#include "core/loops.h"

struct Packed24 { uint8_t bytes[3]; };

template <> struct Block<Packed24, 16> {
    static constexpr size_t registers = 3;
    Vec<uint8_t> v[registers];

    static Block load(const Packed24* p) {
        auto at = [bytes = bytesOf(p)](size_t byte) { return Vec<uint8_t>::load(bytes + byte); };
        return {at(0), at(16), at(32)};
    }
    void store(Packed24* p) const { for (size_t i = 0; i < registers; ++i) v[i].store(bytesOf(p) + 16 * i); }
    void stream(Packed24* p) const { for (size_t i = 0; i < registers; ++i) v[i].stream(bytesOf(p) + 16 * i); }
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

private:
    // The bytes of this sample and of those behind it.
    static const uint8_t* bytesOf(const Packed24* p) { return reinterpret_cast<const uint8_t*>(p); }
    static uint8_t* bytesOf(Packed24* p) { return reinterpret_cast<uint8_t*>(p); }
};

// Callers pass them as bytes.
inline const Packed24* samples(const uint8_t* bytes) { return reinterpret_cast<const Packed24*>(bytes); }
inline Packed24* samples(uint8_t* bytes) { return reinterpret_cast<Packed24*>(bytes); }

namespace packed24 {

// The shuffle for what register `from` holds of register `to` of the result: from packed samples to the
// upper or lower three bytes of 32 bits, from the lower ones back, or from packed ones to their bytes turned.
enum Move { toUpper, toLower, pack, turn };
template <Move move> constexpr std::array<int8_t, 16> bytes(int from, int to) {
    std::array<int8_t, 16> all{};
    all.fill(-1);
    for (int i = 0; i < 48; ++i) {
        int sample = i / 3, byte = i % 3, lane = 4 * sample + byte;
        int source = move == pack ? lane : move == turn ? 3 * sample + 2 - byte : i;
        int target = move == toUpper ? lane + 1 : move == toLower ? lane : i;
        if (source / 16 == from && target / 16 == to) all[size_t(target % 16)] = int8_t(source % 16);
    }
    return all;
}
template <Move move, int from, int to> Vec<uint8_t> moved(Vec<uint8_t> x) {
    static constexpr auto order = bytes<move>(from, to);
    return shuffleBytes(x, Vec<int8_t>::load(order.data()));
}

}  // namespace packed24

// value(x) of each sample, where x are 32 bits that hold it in their upper or lower three bytes; the fourth is 0.
template <packed24::Move place, class F> auto unpacked(const Block<Packed24, 16>& x, F value) {
    using packed24::moved;
    Vec<uint8_t> a = x.v[0], b = x.v[1], c = x.v[2];
    auto lanes = [=](Vec<uint8_t> bytes) { return value(as<int32_t>(bytes)); };
    return Block<typename decltype(lanes(a))::Lane, 16>{
        lanes(moved<place, 0, 0>(a)), lanes(moved<place, 0, 1>(a) | moved<place, 1, 1>(b)),
        lanes(moved<place, 1, 2>(b) | moved<place, 2, 2>(c)), lanes(moved<place, 2, 3>(c))};
}

// The lower 24 bits of each.
template <class T> requires(sizeof(T) == 4) Block<Packed24, 16> packed(const Block<T, 16>& x) {
    using namespace packed24;
    auto v = [&](int i) { return as<uint8_t>(x.v[i]); };
    return {moved<pack, 0, 0>(v(0)) | moved<pack, 1, 0>(v(1)), moved<pack, 1, 1>(v(1)) | moved<pack, 2, 1>(v(2)),
            moved<pack, 2, 2>(v(2)) | moved<pack, 3, 2>(v(3))};
}

// The bytes of each in reverse order.
inline Block<Packed24, 16> reversed(const Block<Packed24, 16>& x) {
    using namespace packed24;
    Vec<uint8_t> a = x.v[0], b = x.v[1], c = x.v[2];
    return {moved<turn, 0, 0>(a) | moved<turn, 1, 0>(b),
            moved<turn, 0, 1>(a) | moved<turn, 1, 1>(b) | moved<turn, 2, 1>(c),
            moved<turn, 1, 2>(b) | moved<turn, 2, 2>(c)};
}
