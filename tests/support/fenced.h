// A vector that ends at an unreadable page (or starts after one): a read or write too far crashes.
#pragma once

#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>  // this and the next for the tests, too
#include <climits>
#include <cstdint>
#include <cstring>
#include <limits>
#include <random>
#include <type_traits>

#include "core/element.h"

enum class Fence { behind, before };

template <class T> class Fenced {
public:
    // n elements, `shift` bytes away from the fence: 1 to try odd addresses.
    explicit Fenced(size_t n, size_t shift = 0, Fence fence = Fence::behind) : count(n) {
        size_t page = size_t(sysconf(_SC_PAGESIZE)), bytes = n * sizeof(T) + shift;
        size = (bytes + page - 1) / page * page + 2 * page;
        base = static_cast<char*>(mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0));
        if (base == MAP_FAILED) throw std::bad_alloc();
        mprotect(base, page, PROT_NONE);
        mprotect(base + size - page, page, PROT_NONE);
        first = fence == Fence::behind ? base + size - page - bytes : base + page + shift;
        randomize(1 + (alive++ << 20));  // or a destination would begin as its source, and pass without being written
    }
    Fenced(const Fenced& other) = delete;
    ~Fenced() { munmap(base, size), --alive; }

    // Any bits for integers, extremes and zero among them; numbers of ordinary size for floats.
    void randomize(unsigned seed = 1) {
        std::mt19937_64 random(seed + count);
        using P = Part<T>;
        for (size_t i = 0; i < count * sizeof(T) / sizeof(P); ++i) {
            uint64_t r = random();
            P value;
            if constexpr (std::is_floating_point_v<P>) value = P(double(int64_t(r)) * 0x1p-60);
            else if (r % 8 == 0) value = P(random() % 3 - 1);
            else if (r % 8 == 1) value = P(std::numeric_limits<P>::min() + P(r >> 8 & 1));
            else if (r % 8 == 2) value = P(std::numeric_limits<P>::max() - P(r >> 8 & 1));
            else value = P(r >> 16);
            std::memcpy(first + i * sizeof(P), &value, sizeof value);
        }
    }

    operator T*() { return data(); }
    T* data() { return reinterpret_cast<T*>(first); }
    size_t length() const { return count; }
    // Element i, read and written as bytes, since the address may be odd.
    T get(size_t i) const { T t; std::memcpy(&t, first + i * sizeof(T), sizeof t); return t; }
    void set(size_t i, T t) { std::memcpy(first + i * sizeof(T), &t, sizeof t); }
    void copyFrom(const Fenced& other) { std::memcpy(first, other.first, count * sizeof(T)); }
    bool operator==(const Fenced& other) const {
        return count == other.count && !std::memcmp(first, other.first, count * sizeof(T));
    }

private:
    inline static unsigned alive = 0;
    char *base, *first;
    size_t size, count;
};

// Whether two values have the same bits; tells -0 from +0 and takes a NaN as equal to itself.
template <class T> bool sameBits(T a, T b) { return !std::memcmp(&a, &b, sizeof(T)); }
