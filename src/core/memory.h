// The caller's memory, handed out piece by piece:
//     Memory memory(buffer, 32);
//     plan.taps = memory.take<float>(n);
// Without an address it only counts, so that a size query runs the very code that lays an object out.
#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

// The first multiple of `step` from n on.
template <class N> constexpr N roundedUp(N n, std::type_identity_t<N> step) { return (n + step - 1) / step * step; }

class Memory {
public:
    // Pieces begin at multiples of `alignment`, a power of two, the first one at or behind `from`.
    explicit Memory(void* from = nullptr, size_t alignment = 64)
        : step(alignment), begin(roundedUp(reinterpret_cast<uintptr_t>(from), step)), at(begin) {}

    template <class T> T* take(uint64_t count) {
        auto piece = reinterpret_cast<T*>(at);
        at = roundedUp(at + count * sizeof(T), step);
        return piece;
    }
    uint64_t taken() const { return at - begin; }  // in bytes

private:
    uint64_t step, begin, at;
};

// The first multiple of 64 from p on, where plans and work areas begin.
template <class T> T* aligned64(const void* p) { return Memory(const_cast<void*>(p)).take<T>(0); }
