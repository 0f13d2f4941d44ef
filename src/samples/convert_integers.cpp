// Integers of one width to another, packed ones of three bytes among them.
#include <climits>
#include <limits>

#include "core/checks.h"
#include "core/convert.h"
#include "core/entry.h"
#include "samples/packed24.h"

namespace {

// Lanes that hold every source element, scaled to what only needs saturating to a destination of so
// many digits.
struct Same {
    template <class T> Vec<T> operator()(Vec<T> x) const { return x; }
};
// Scales up by a left shift of `bits` for a destination with `digits` value bits. Holding x to
// 2^(digits - bits) first keeps the shift within the lane, and the largest result is 2^digits, one
// more than the destination holds, which the narrowing then saturates. For int16_t and a shift of
// 3 the bound is 4096: 5000 becomes 4096, then 32768, and ends as 32767, while -5000 ends as
// exactly -32768. The lane must therefore have room for 2^digits.
struct Up {
    int bits, digits;
    template <class T> Vec<T> operator()(Vec<T> x) const {  // held to where the shift meets the bounds
        T bound = T(1) << (digits - bits);
        if constexpr (std::is_signed_v<T>) x = max(x, -bound);
        return min(x, bound) << bits;
    }
};
// Scales down by an arithmetic right shift, which alone rounds towards minus infinity; the carry
// added beforehand turns that into the wanted mode. `spare` says that the lanes are wider than the
// source elements. `bits` must be at least 1 and less than the width of the lane, or the shifts
// that make `half` and `dropped` go wrong.
template <RoundMode mode, bool spare> struct Down {
    int bits;
    template <class T> Vec<T> operator()(Vec<T> x) const {
        using U = std::make_unsigned_t<T>;
        const Vec<U> half(U(U(1) << (bits - 1))), dropped(U((U(1) << bits) - 1));
        Vec<T> quotient = x >> bits;
        // In signed lanes this is all ones for negative numbers and 0 for others, so it serves
        // both as a mask and as -1.
        Vec<U> carry, negative = as<U>(x >> (sizeof(T) * 8 - 1));
        // Ties go to the even quotient, because the carry reaches a full half only if the quotient
        // is odd. With bits = 1, 5 has quotient 2 and carry 0 and gives 2, while 7 has quotient 3
        // and carry 1 and gives 4. To zero, -5 gets carry 1 and gives -2. Away from zero, -5 gets
        // 1 - 1 = 0 and gives -3.
        if constexpr (mode == roundNearest) carry = half - U(1) + as<U>(quotient & T(1));
        else if constexpr (mode == roundZero) carry = dropped & negative;
        else carry = half + negative;
        // With spare room the carry can be added to x itself. Without it that sum could overflow,
        // so only the dropped bits are added to the carry and what spills over goes to the
        // quotient: INT32_MAX shifted by 1 gives 1073741823 + 1.
        if constexpr (spare) return (x + as<T>(carry)) >> bits;
        else return quotient + as<T>(((as<U>(x) & dropped) + carry) >> bits);  // never leaves the lane
    }
};

// Calls run with the rule for a scale factor; those that reach beyond the lanes act as the last that doesn't.
template <class Lane, bool spare, class Run> void withRule(int digits, RoundMode rnd, int scaleFactor, Run run) {
    // Shifting by the full lane width or more isn't defined, hence the limit of one less. To the
    // left, `digits` is enough, since from there on each number but zero saturates; taking the
    // maximum before negating also keeps INT_MIN from overflowing.
    int bits = std::min(scaleFactor, int(sizeof(Lane)) * 8 - 1);
    if (scaleFactor == 0) run(Same{});
    else if (scaleFactor < 0) run(Up{-std::max(scaleFactor, -digits), digits});
    else if (rnd == roundNearest) run(Down<roundNearest, spare>{bits});
    else if (rnd == roundZero) run(Down<roundZero, spare>{bits});
    else run(Down<roundFin, spare>{bits});
}

// Widens a block of N elements to lanes, applies the rule and hands the lanes to `narrowed`, which
// has to bring them into the destination's range. The rule is picked once, outside the loop, so
// each combination of mode and room gets a loop of its own.
template <class Lane, size_t N, class S, class D, class Narrow>
void eachConverted(const S* src, D* dst, size_t n, int digits, RoundMode rnd, int scaleFactor, Narrow narrowed) {
    withRule<Lane, (sizeof(S) < sizeof(Lane))>(digits, rnd, scaleFactor, [=](auto rule) {
        eachBlock<N, 4>(n, [=](const Block<S, N>& x) { return narrowed(mapped(widened<Lane>(x), rule)); }, dst, src);
    });
}

// Lane must hold each source value and also 2^digits of the destination, as Up can produce that. A
// block has as many elements as fill 16 bytes of the destination.
template <class Lane, class S, class D>
ZolResult convertScaled(const S* src, D* dst, int len, RoundMode rnd, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachConverted<Lane, 16 / sizeof(D)>(src, dst, size_t(len), std::numeric_limits<D>::digits, rnd, scaleFactor,
                                        [](const auto& lanes) { return narrowed<D>(lanes); });
    return zolOk;
}

// 24 bits with a sign (T is int32_t) or without one.
template <class T> struct Range24;
template <> struct Range24<int32_t>  { static constexpr int digits = 23, least = -0x800000, most = 0x7FFFFF; };
template <> struct Range24<uint32_t> { static constexpr int digits = 24, least = 0,         most = 0xFFFFFF; };

// The lanes are as wide as the source, so Down works without spare room. The clamp does the
// saturating to 24 bits: Up can leave 0x800000 for the signed range, which becomes 0x7FFFFF here.
template <class T, class S> void toPacked(const S* src, Packed24* dst, size_t n, int scaleFactor) {
    using Range = Range24<T>;
    eachConverted<S, 16>(src, dst, n, Range::digits, roundNearest, scaleFactor, [](const Block<S, 16>& x) {
        return packed(mapped(x, [](Vec<S> v) { return min(max(v, S(Range::least)), S(Range::most)); }));
    });
}

template <class T> ZolResult convertToPacked(const T* src, uint8_t* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    toPacked<T>(src, samples(dst), size_t(len), scaleFactor);
    return zolOk;
}

// Scale factors from 127 on leave nothing but infinities; those below -127 act as -127.
template <class T> ZolResult convertToPacked(const float* src, uint8_t* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    scaleFactor = scaleFactor < 127 ? std::max(scaleFactor, -127) : INT_MAX;
    // The scaling is all done on the way to int32_t, so the second step has scale factor 0 and
    // just clamps. Both ranges fit in int32_t: 20000000.0 unscaled passes the first step unchanged
    // and ends as 0xFFFFFF without a sign or 0x7FFFFF with one. A NaN, taken as the lowest
    // integer, ends as the least of the range.
    convertVia<int32_t>(src, samples(dst), size_t(len),
        [=](const float* x, int32_t* y, size_t n) { toIntegers(x, y, n, roundNearest, scaleFactor, NaN::lowest); },
        [](const int32_t* x, Packed24* y, size_t n) { toPacked<T>(x, y, n, 0); });
    return zolOk;
}

// For conversions without a scale factor; `op` turns one block of N source elements into one of N
// destination elements.
template <size_t N, class S, class D, class Op> ZolResult convert(const S* src, D* dst, int len, Op op) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachBlock<N, 4>(size_t(len), op, dst, src);
    return zolOk;
}

}  // namespace

// `value` is an expression in x, the 32-bit lanes into which `place` has put the three bytes.
#define FROM_24(name, D, place, value)                                                                \
    ENTRY(ZolResult, name)(const uint8_t* pSrc, D* pDst, int len) {                                   \
        return convert<16>(samples(pSrc), pDst, len, [](const Block<Packed24, 16>& packed) {          \
            return unpacked<packed24::place>(packed, [](Vec<int32_t> x) -> Vec<D> { return value; }); \
        });                                                                                           \
    }
// Signed numbers go to the upper bytes so that their sign lands in the lane's sign bit. The bytes
// of -1 make 0xFFFFFF00, or -256, and both the arithmetic shift by 8 and the factor 2^-8 bring
// that back to -1. Unsigned ones need no such step and go to the lower bytes.
FROM_24(zolsConvert_24s32s, int32_t, toUpper, x >> 8)
FROM_24(zolsConvert_24u32u, uint32_t, toLower, as<uint32_t>(x))
FROM_24(zolsConvert_24s32f, float, toUpper, toFloat(x) * Vec<float>(0x1p-8f))
FROM_24(zolsConvert_24u32f, float, toLower, toFloat(x))

#define TO_24(name, S, T)                                                            \
    ENTRY(ZolResult, name)(const S* pSrc, uint8_t* pDst, int len, int scaleFactor) { \
        return convertToPacked<T>(pSrc, pDst, len, scaleFactor);                     \
    }
TO_24(zolsConvert_32s24s_Sfs, int32_t, int32_t)
TO_24(zolsConvert_32u24u_Sfs, uint32_t, uint32_t)
TO_24(zolsConvert_32f24s_Sfs, float, int32_t)
TO_24(zolsConvert_32f24u_Sfs, float, uint32_t)

ENTRY(ZolResult, zolsConvert_8s16s)(const int8_t* pSrc, int16_t* pDst, int len) {
    return convert<16>(pSrc, pDst, len, [](const Block<int8_t, 16>& x) { return widened<int16_t>(x); });
}
ENTRY(ZolResult, zolsConvert_16s32s)(const int16_t* pSrc, int32_t* pDst, int len) {
    return convert<8>(pSrc, pDst, len, [](const Block<int16_t, 8>& x) { return widened<int32_t>(x); });
}
ENTRY(ZolResult, zolsConvert_32s16s)(const int32_t* pSrc, int16_t* pDst, int len) {
    return convert<8>(pSrc, pDst, len, [](const Block<int32_t, 8>& x) { return narrowed<int16_t>(x); });
}
ENTRY(ZolResult, zolsConvert_8s8u)(const int8_t* pSrc, uint8_t* pDst, int len) {
    using Result = Block<uint8_t, 16>;
    // Once negative numbers are 0, what is left lies in 0 to 127 and has the same bits in both
    // types.
    return convert<16>(pSrc, pDst, len, [](Block<int8_t, 16> x) { return Result{as<uint8_t>(max(x[0], 0))}; });
}
ENTRY(ZolResult, zolsConvert_32s16s_Sfs)(const int32_t* pSrc, int16_t* pDst, int len, int scaleFactor) {
    return convertScaled<int32_t>(pSrc, pDst, len, roundNearest, scaleFactor);
}
ENTRY(ZolResult, zolsConvert_8u8s_Sfs)(const uint8_t* pSrc, int8_t* pDst, int len, RoundMode rnd, int scaleFactor) {
    return convertScaled<int16_t>(pSrc, pDst, len, rnd, scaleFactor);
}
ENTRY(ZolResult, zolsConvert_16s8s_Sfs)(const int16_t* pSrc, int8_t* pDst, int len, RoundMode rnd, int scaleFactor) {
    // In 16-bit lanes a shift stops at 15, which is wrong for larger scale factors: -32768 / 2^16
    // is -0.5 and rounds to 0 in the nearest mode, but a shift by 15 would give -1. 32-bit lanes
    // take over from 16 on.
    if (scaleFactor < 16) return convertScaled<int16_t>(pSrc, pDst, len, rnd, scaleFactor);
    return convertScaled<int32_t>(pSrc, pDst, len, rnd, scaleFactor);
}
ENTRY(ZolResult, zolsConvert_64s32s_Sfs)(const int64_t* pSrc, int32_t* pDst, int len, RoundMode rnd, int scaleFactor) {
    return convertScaled<int64_t>(pSrc, pDst, len, rnd, scaleFactor);
}
