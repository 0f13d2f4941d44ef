// Copy, move, fill and zero as typed functions: counts in elements, of any size.
#pragma once

#include <cstring>

#include "core/loops.h"

// src may be dst itself; for other overlap there is move.
template <class T> void copy(const T* src, T* dst, size_t n) {
    if (src != dst) std::memcpy(static_cast<void*>(dst), src, n * sizeof(T));
}
template <class T> void move(const T* src, T* dst, size_t n) {
    std::memmove(static_cast<void*>(dst), src, n * sizeof(T));
}
template <class T> void zero(T* dst, size_t n) { std::memset(static_cast<void*>(dst), 0, n * sizeof(T)); }
template <class T> void fill(T value, T* dst, size_t n);  // for every element type of the library
