// Argument checks: one line at the head of a function, in the order that its contract names.
//     if (ZolResult bad = firstError(pointers(pSrc, pDst), length(len))) return bad;
#pragma once

#include <cstdint>

#include "zols/types.h"

template <class... P>
constexpr ZolResult pointers(const P*... p) {
    return ((p == nullptr) || ...) ? zolErrNullPointer : zolOk;
}

constexpr ZolResult length(int64_t len) { return len < 1 ? zolErrBadLength : zolOk; }

constexpr ZolResult require(bool holds, ZolResult otherwise) { return holds ? zolOk : otherwise; }

// The first result that isn't zolOk.
template <class... R>
constexpr ZolResult firstError(R... results) {
    ZolResult first = zolOk;
    (void)((first = results, first != zolOk) || ...);
    return first;
}
