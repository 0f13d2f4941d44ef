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

// What plans and states begin with: the number of their kind and, if they point into themselves, a mark of the address
// where they were built. A copy would follow these pointers into the original's memory, so it is refused; others may be
// copied, and are built without a place.
struct Identity { uint32_t kind, mark; };
inline uint32_t markOf(const void* place) {
    const auto address = reinterpret_cast<uintptr_t>(place);
    return 0x5A4F4C53 + uint32_t(address ^ address >> 32);  // large: small numbers are common in any memory
}
inline Identity identity(uint32_t kind, const void* place) { return {kind, markOf(place)}; }
inline bool isKind(uint32_t kind, const void* object) {
    Identity id;
    std::memcpy(&id, object, sizeof id);
    return id.kind == kind && (id.mark == markOf(nullptr) || id.mark == markOf(object));
}

// The first result that isn't zolOk.
template <class... R>
constexpr ZolResult firstError(R... results) {
    ZolResult first = zolOk;
    (void)((first = results, first != zolOk) || ...);
    return first;
}
