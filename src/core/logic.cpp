// Bits combined and shifted.
#include <climits>
#include <functional>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

// op meets whole vectors, which the std functors without a type argument accept. dst may be a or b
// itself, as in the in-place entries.
template <class T, class Op> ZolResult combine(const T* a, const T* b, T* dst, int len, Op op) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    eachVec(a, b, dst, size_t(len), op);
    return zolOk;
}

template <class T, class Op> ZolResult combineConstant(const T* src, T val, T* dst, int len, Op op) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    size_t n = size_t(len);
    // Zero needs no arithmetic: x & 0 is 0, while x | 0 and x ^ 0 are x. An operation added here
    // must treat zero in one of these two ways or get a case of its own.
    if (val == 0) std::is_same_v<Op, std::bit_and<>> ? zero(dst, n) : copy(src, dst, n);
    else eachVec(src, dst, n, [=, v = Vec<T>(val)](Vec<T> x) { return op(x, v); });
    return zolOk;
}

// T(-1) has all bits set, so the exclusive or flips each bit: in eight bits, 0x0F becomes 0xF0. As
// the constant is never zero, combineConstant doesn't take its shortcut for zero.
template <class T> ZolResult invert(const T* src, T* dst, int len) {
    return combineConstant(src, T(-1), dst, len, std::bit_xor{});
}

template <class T> inline constexpr int width = sizeof(T) * CHAR_BIT;

template <class T> ZolResult shiftLeft(const T* src, int val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), require(val >= 0, zolErrNegativeShift))) return bad;
    size_t n = size_t(len);
    // From the width on, no bit of an element is left: a uint8_t shifted by 8 is 0. Such counts
    // have their own branch, so that the vector shift sees only 1 to width - 1.
    if (val == 0) copy(src, dst, n);
    else if (val >= width<T>) zero(dst, n);
    else eachVec(src, dst, n, [val](Vec<T> x) { return x << val; });
    return zolOk;
}

template <class T> ZolResult shiftRight(const T* src, int val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), require(val >= 0, zolErrNegativeShift))) return bad;
    size_t n = size_t(len);
    // Below the width, the vector shift does the work. From there on an unsigned element has no
    // bits left and becomes 0, while a signed one keeps only copies of its sign, which a shift by
    // width - 1 gives: for int16_t and val = 40 the shift is by 15, so -20 becomes -1 and 20
    // becomes 0.
    if (val == 0) copy(src, dst, n);
    else if (val < width<T>) eachVec(src, dst, n, [val](Vec<T> x) { return x >> val; });
    else if (std::is_unsigned_v<T>) zero(dst, n);
    else if (src == dst) eachVec(src, dst, n, [](Vec<T> x) { return x >> (width<T> - 1); });
    else  // dst may begin within src
        for (size_t i = 0; i < n; ++i) anywhere(dst)[i] = anywhere(src)[i] >> (width<T> - 1);
    return zolOk;
}

}  // namespace

// The in-place form passes pSrcDst as the second source and as the destination. Which source comes
// first doesn't matter, since and, or and xor commute.
#define COMBINE(name, T, op) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return combine(pSrc1, pSrc2, pDst, len, op); \
    } \
    ENTRY(ZolResult, name##_I)(const T* pSrc, T* pSrcDst, int len) { return combine(pSrc, pSrcDst, pSrcDst, len, op); }
COMBINE(zolsAnd_8u, uint8_t, std::bit_and{})
COMBINE(zolsAnd_16u, uint16_t, std::bit_and{})
COMBINE(zolsAnd_32u, uint32_t, std::bit_and{})
COMBINE(zolsOr_8u, uint8_t, std::bit_or{})
COMBINE(zolsOr_16u, uint16_t, std::bit_or{})
COMBINE(zolsOr_32u, uint32_t, std::bit_or{})
COMBINE(zolsXor_8u, uint8_t, std::bit_xor{})
COMBINE(zolsXor_16u, uint16_t, std::bit_xor{})
COMBINE(zolsXor_32u, uint32_t, std::bit_xor{})

#define COMBINE_CONSTANT(name, T, op) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len) { \
        return combineConstant(pSrc, val, pDst, len, op); \
    } \
    ENTRY(ZolResult, name##_I)(T val, T* pSrcDst, int len) { return combineConstant(pSrcDst, val, pSrcDst, len, op); }
COMBINE_CONSTANT(zolsAndC_8u, uint8_t, std::bit_and{})
COMBINE_CONSTANT(zolsAndC_16u, uint16_t, std::bit_and{})
COMBINE_CONSTANT(zolsAndC_32u, uint32_t, std::bit_and{})
COMBINE_CONSTANT(zolsOrC_8u, uint8_t, std::bit_or{})
COMBINE_CONSTANT(zolsOrC_16u, uint16_t, std::bit_or{})
COMBINE_CONSTANT(zolsOrC_32u, uint32_t, std::bit_or{})
COMBINE_CONSTANT(zolsXorC_8u, uint8_t, std::bit_xor{})
COMBINE_CONSTANT(zolsXorC_16u, uint16_t, std::bit_xor{})
COMBINE_CONSTANT(zolsXorC_32u, uint32_t, std::bit_xor{})

#define NOT(name, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return invert(pSrc, pDst, len); } \
    ENTRY(ZolResult, name##_I)(T* pSrcDst, int len) { return invert(pSrcDst, pSrcDst, len); }
NOT(zolsNot_8u, uint8_t)
NOT(zolsNot_16u, uint16_t)
NOT(zolsNot_32u, uint32_t)

#define SHIFT(name, T, shift) \
    ENTRY(ZolResult, name)(const T* pSrc, int val, T* pDst, int len) { return shift(pSrc, val, pDst, len); } \
    ENTRY(ZolResult, name##_I)(int val, T* pSrcDst, int len) { return shift(pSrcDst, val, pSrcDst, len); }
SHIFT(zolsLShiftC_8u, uint8_t, shiftLeft)
SHIFT(zolsLShiftC_16u, uint16_t, shiftLeft)
SHIFT(zolsLShiftC_16s, int16_t, shiftLeft)
SHIFT(zolsLShiftC_32s, int32_t, shiftLeft)
SHIFT(zolsRShiftC_8u, uint8_t, shiftRight)
SHIFT(zolsRShiftC_16u, uint16_t, shiftRight)
SHIFT(zolsRShiftC_16s, int16_t, shiftRight)
SHIFT(zolsRShiftC_32s, int32_t, shiftRight)
