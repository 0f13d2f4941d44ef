// The caller's memory, handed out piece by piece:
//     Memory memory(buffer, 32);
//     plan.taps = memory.take<float>(n);
// Without an address it only counts, so that a size query runs the very code that lays an object out.
#pragma once

#include <cstddef>
#include <cstdint>

class Memory {
public:
    // Pieces begin at multiples of `alignment`, a power of two, the first one at or behind `from`.
    explicit Memory(void* from = nullptr, size_t alignment = 64)
        : step(alignment), begin(up(reinterpret_cast<uintptr_t>(from))), at(begin) {}

    template <class T> T* take(uint64_t count) {
        auto piece = reinterpret_cast<T*>(at);
        at = up(at + count * sizeof(T));
        return piece;
    }
    uint64_t taken() const { return at - begin; }  // in bytes

private:
    uint64_t up(uint64_t address) const { return (address + step - 1) & -step; }
    uint64_t step, begin, at;
};
