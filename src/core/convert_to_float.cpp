/*
 * Converts integers and floats to float or double, a block of registers at a time through widened,
 * or element by element where the source is int64_t.
 */
#include "core/convert.h"

template <class S, class D> void toFloats(const S* src, D* dst, size_t n) {
    // From int8_t to float a block is 16 elements, four registers of float, so a round takes two
    // blocks.
    if constexpr (std::is_same_v<S, int64_t>) each(n, [](S x) { return D(x); }, dst, src);
    else eachBlock<perBlock<S, D>, perRound<S, D>>(n, [](const auto& x) { return widened<D>(x); }, dst, src);
}
template void toFloats(const int8_t*, float*, size_t);
template void toFloats(const uint8_t*, float*, size_t);
template void toFloats(const int16_t*, float*, size_t);
template void toFloats(const uint16_t*, float*, size_t);
template void toFloats(const int32_t*, float*, size_t);
template void toFloats(const int32_t*, double*, size_t);
template void toFloats(const int64_t*, double*, size_t);
template void toFloats(const float*, double*, size_t);
