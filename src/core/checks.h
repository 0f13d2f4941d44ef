// Argument checks: one line at the head of a function, in the order that its contract names.
//     if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len))) return bad;
#pragma once

#include <cstdint>
#include <cstring>

#include "zols/types.h"

template <class... P>
constexpr ZolResult pointers(const P*... p) {
    return ((p == nullptr) || ...) ? zolErrNullPointer : zolOk;
}

constexpr ZolResult length(int64_t len) { return len < 1 ? zolErrBadLength : zolOk; }

constexpr ZolResult require(bool holds, ZolResult otherwise) { return holds ? zolOk : otherwise; }

// Plans and states begin with this number. It tells their kind and, if they hold pointers, the address where they were
// built: a copy would follow these into the original's memory, so it is refused. Others may be copied.
inline uint32_t identifier(uint32_t kind, const void* place) {
    const auto address = reinterpret_cast<uintptr_t>(place);
    return 0x5A4F4C53 + kind + uint32_t(address ^ address >> 32);  // large: small numbers are common in any memory
}
inline bool isKind(uint32_t kind, const void* object) {
    uint32_t id;
    std::memcpy(&id, object, sizeof id);
    return id == identifier(kind, nullptr) || id == identifier(kind, object);
}

// The first result that isn't zolOk.
template <class... R>
constexpr ZolResult firstError(R... results) {
    ZolResult first = zolOk;
    (void)((first = results, first != zolOk) || ...);
    return first;
}
