// What the plans of filters at one rate and between rates share: where they begin, and what they begin with.
#pragma once

#include <cstdint>

#include "core/checks.h"
#include "core/element.h"
#include "core/memory.h"

// Identifiers tell the plans of taps and samples apart, and filters at one rate from those between rates: a ratio of
// 1:1 has a plan of the first kind.
enum class Rates : uint32_t { one = 0x31524946, two = 0x32524946 };
template <class Tap, class T> constexpr uint32_t planId(Rates rates) {
    return uint32_t(rates) + (isComplex<Tap> << 8) + (isComplex<T> << 9) + ((sizeof(Part<T>) == 8) << 10);
}

// What every plan begins with, at the next multiple of 64 in the caller's memory.
struct PlanHead {
    Identity id;
    int32_t taps;
};
template <class Plan, class Opaque> Plan* planIn(Opaque* memory) {
    return Memory(const_cast<void*>(static_cast<const void*>(memory))).template take<Plan>(0);
}
