// Vectors taken in blocks, for functions that need room on the stack.
#pragma once

#include <algorithm>
#include <cstddef>

inline constexpr size_t blockLength = 256;

// Calls body(start, count) for each block of len elements.
template <class Body> void inBlocks(int len, Body body) {
    for (size_t at = 0, end = size_t(len); at < end; at += blockLength) body(at, int(std::min(blockLength, end - at)));
}
