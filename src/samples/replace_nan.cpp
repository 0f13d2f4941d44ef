/*
 * Overwrites the NaNs in an array with a given value, in place. Blocks of four vectors are tested
 * together and stored only if one holds a NaN; what is left over goes through eachVec.
 */
#include <limits>

#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

// Writes only where there is something to replace: clean vectors are read at full speed.
template <class T> ZolResult replaceNan(T* srcDst, int len, T value) {
    if (ZolResult bad = firstError(pointers(srcDst), length(len))) return bad;
    using V = Vec<T>;
    using I = typename V::Int;
    // With the sign cleared, a NaN's bits form an integer above those of infinity: 0x7FC00000 >
    // 0x7F800000 for float. Integer comparison raises no floating-point exceptions, even for
    // signaling NaNs.
    const Vec<I> size = as<I>(~V(T(-0.0))), infinity = as<I>(V(std::numeric_limits<T>::infinity()));
    const V v(value);
    auto isNan = [=](V x) { return (as<I>(x) & size) > infinity; };

    constexpr size_t N = 4 * V::lanes;
    size_t n = size_t(len), i = 0;
    for (; i + N <= n; i += N) {
        auto x = Block<T, N>::load(srcDst + i);
        Vec<I> nan[] = {isNan(x[0]), isNan(x[1]), isNan(x[2]), isNan(x[3])};
        if (!any((nan[0] | nan[1]) | (nan[2] | nan[3]))) [[likely]] continue;
        for (size_t k = 0; k < 4; ++k) x[k] = select(nan[k], v, x[k]);
        x.store(srcDst + i);
    }
    // Fewer than N elements are left: of 35 floats, with N = 16, the last 3.
    if (i < n) eachVec(n - i, [=](V x) { return select(isNan(x), v, x); }, srcDst + i, srcDst + i);
    return zolOk;
}

}  // namespace

#define REPLACE_NAN(name, T) \
    ENTRY(ZolResult, name)(T* pSrcDst, int len, T value) { return replaceNan(pSrcDst, len, value); }
REPLACE_NAN(zolsReplaceNAN_32f_I, float)
REPLACE_NAN(zolsReplaceNAN_64f_I, double)
