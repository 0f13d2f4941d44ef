// Bits combined and shifted.
#include <climits>
#include <functional>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

// T is deduced from a, b and dst together, so all three share one element type; op is applied to
// whole vectors and must accept them.
template <class T, class Op> ZolResult combine(const T* a, const T* b, T* dst, int len, Op op) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    // A negative int would turn into a huge size_t, so the cast stays behind the length check.
    eachVec(size_t(len), op, dst, a, b);
    return zolOk;
}

template <class T, class Op> ZolResult combineConstant(const T* src, T val, T* dst, int len, Op op) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    size_t n = size_t(len);
    // Zero settles the result without op: x & 0 is 0, while x | 0 and x ^ 0 are x. The test
    // matches what std::bit_and{} deduces to; std::bit_and<uint8_t>{} would fall into the copy, as
    // would any new operation, even one for which 0 is not neutral.
    if (val == 0) std::is_same_v<Op, std::bit_and<>> ? zero(dst, n) : copy(src, dst, n);
    else eachVec(n, [=, v = Vec<T>(val)](Vec<T> x) { return op(x, v); }, dst, src);
    return zolOk;
}

template <class T> ZolResult invert(const T* src, T* dst, int len) {
    // T(-1) has every bit set, so XOR flips each bit: for uint8_t, 0x0F becomes 0xF0. It is never
    // 0 and thus misses the shortcut that would copy.
    return combineConstant(src, T(-1), dst, len, std::bit_xor{});
}

// Bits per element, 8 for uint8_t: the count from which a left shift leaves nothing.
template <class T> inline constexpr int width = sizeof(T) * CHAR_BIT;

// Counts may exceed the width. For uint8_t, 0 copies, 1 to 7 shift, and 8 or more write zeros.
template <class T> ZolResult shiftLeft(const T* src, int val, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), require(val >= 0, zolErrNegativeShift))) return bad;
    size_t n = size_t(len);
    if (val == 0) copy(src, dst, n);
    else if (val >= width<T>) zero(dst, n);
    else eachVec(n, [val](Vec<T> x) { return x << val; }, dst, src);
    return zolOk;
}

// Where the count reaches the width, unsigned elements become 0, but signed ones fill with their
// sign: for int16_t a count of 20 is cut to 15, so -5 becomes -1 and 5 becomes 0.
template <class T> ZolResult shiftRight(const T* src, int val, T* dst, int len) {
    // Without the test of val, a negative count would pass val < width and reach the vector shift.
    if (ZolResult bad = firstError(pointers(src, dst), length(len), require(val >= 0, zolErrNegativeShift))) return bad;
    size_t n = size_t(len);
    if (val == 0) copy(src, dst, n);
    else if (val < width<T>) eachVec(n, [val](Vec<T> x) { return x >> val; }, dst, src);
    else if (std::is_unsigned_v<T>) zero(dst, n);
    else if (src == dst) eachVec(n, [](Vec<T> x) { return x >> (width<T> - 1); }, dst, src);
    else  // dst may begin within src
        for (size_t i = 0; i < n; ++i) anywhere(dst)[i] = anywhere(src)[i] >> (width<T> - 1);
    return zolOk;
}

}  // namespace

// The in-place form passes pSrcDst as second operand and as destination; the order matters once op
// is not commutative. op is pasted as text and must hold no comma outside parentheses, as braces
// do not shield one from the preprocessor.
#define COMBINE(name, inPlace, T, op) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return combine(pSrc1, pSrc2, pDst, len, op); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len) { return name(pSrc, pSrcDst, pSrcDst, len); }
COMBINE(zolsAnd_8u, zolsAnd_8u_I, uint8_t, std::bit_and{})
COMBINE(zolsAnd_16u, zolsAnd_16u_I, uint16_t, std::bit_and{})
COMBINE(zolsAnd_32u, zolsAnd_32u_I, uint32_t, std::bit_and{})
COMBINE(zolsOr_8u, zolsOr_8u_I, uint8_t, std::bit_or{})
COMBINE(zolsOr_16u, zolsOr_16u_I, uint16_t, std::bit_or{})
COMBINE(zolsOr_32u, zolsOr_32u_I, uint32_t, std::bit_or{})
COMBINE(zolsXor_8u, zolsXor_8u_I, uint8_t, std::bit_xor{})
COMBINE(zolsXor_16u, zolsXor_16u_I, uint16_t, std::bit_xor{})
COMBINE(zolsXor_32u, zolsXor_32u_I, uint32_t, std::bit_xor{})

#define COMBINE_CONSTANT(name, inPlace, T, op) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pDst, int len) { \
        return combineConstant(pSrc, val, pDst, len, op); \
    } \
    ENTRY(ZolResult, inPlace)(T val, T* pSrcDst, int len) { return name(pSrcDst, val, pSrcDst, len); }
COMBINE_CONSTANT(zolsAndC_8u, zolsAndC_8u_I, uint8_t, std::bit_and{})
COMBINE_CONSTANT(zolsAndC_16u, zolsAndC_16u_I, uint16_t, std::bit_and{})
COMBINE_CONSTANT(zolsAndC_32u, zolsAndC_32u_I, uint32_t, std::bit_and{})
COMBINE_CONSTANT(zolsOrC_8u, zolsOrC_8u_I, uint8_t, std::bit_or{})
COMBINE_CONSTANT(zolsOrC_16u, zolsOrC_16u_I, uint16_t, std::bit_or{})
COMBINE_CONSTANT(zolsOrC_32u, zolsOrC_32u_I, uint32_t, std::bit_or{})
COMBINE_CONSTANT(zolsXorC_8u, zolsXorC_8u_I, uint8_t, std::bit_xor{})
COMBINE_CONSTANT(zolsXorC_16u, zolsXorC_16u_I, uint16_t, std::bit_xor{})
COMBINE_CONSTANT(zolsXorC_32u, zolsXorC_32u_I, uint32_t, std::bit_xor{})

#define NOT(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len) { return invert(pSrc, pDst, len); } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len) { return name(pSrcDst, pSrcDst, len); }
NOT(zolsNot_8u, zolsNot_8u_I, uint8_t)
NOT(zolsNot_16u, zolsNot_16u_I, uint16_t)
NOT(zolsNot_32u, zolsNot_32u_I, uint32_t)

#define SHIFT(name, inPlace, T, shift) \
    ENTRY(ZolResult, name)(const T* pSrc, int val, T* pDst, int len) { return shift(pSrc, val, pDst, len); } \
    ENTRY(ZolResult, inPlace)(int val, T* pSrcDst, int len) { return name(pSrcDst, val, pSrcDst, len); }
SHIFT(zolsLShiftC_8u, zolsLShiftC_8u_I, uint8_t, shiftLeft)
SHIFT(zolsLShiftC_16u, zolsLShiftC_16u_I, uint16_t, shiftLeft)
SHIFT(zolsLShiftC_16s, zolsLShiftC_16s_I, int16_t, shiftLeft)
SHIFT(zolsLShiftC_32s, zolsLShiftC_32s_I, int32_t, shiftLeft)
SHIFT(zolsRShiftC_8u, zolsRShiftC_8u_I, uint8_t, shiftRight)
SHIFT(zolsRShiftC_16u, zolsRShiftC_16u_I, uint16_t, shiftRight)
SHIFT(zolsRShiftC_16s, zolsRShiftC_16s_I, int16_t, shiftRight)
SHIFT(zolsRShiftC_32s, zolsRShiftC_32s_I, int32_t, shiftRight)
