/*
 * Times copying, filling and zeroing a float vector against memcpy, std::fill and memset.
 */
#include <algorithm>
#include <cstring>

#include "bench.h"

namespace {

BENCH(zolsCopy_32f, perVector<float>()) {
    auto a = data<float>(n), d = data<float>(n);
    ours([=](auto* copy) { return [=] { copy(a, d, int(n)); }; });
    rival("memcpy", [=] { memcpy(d, a, n * sizeof *d); });
}
BENCH(zolsSet_32f, perVector<float>()) {
    auto d = data<float>(n);
    // The bytes of 0.1f differ, so std::fill can't be turned into a memset.
    ours([=](auto* set) { return [=] { set(0.1f, d, int(n)); }; });
    rival("std::fill", [=] { std::fill(d, d + n, 0.1f); });
}
BENCH(zolsZero_32f, perVector<float>()) {
    auto d = data<float>(n);
    ours([=](auto* zero) { return [=] { zero(d, int(n)); }; });
    rival("memset", [=] { memset(d, 0, n * sizeof *d); });
}

}  // namespace
