// Sums of 64-bit integers. They take 65 bits, more than a lane holds: operands are split where the scale factor cuts,
// and the two parts are added separately.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

template <class T> constexpr T least = std::numeric_limits<T>::min();
template <class T> constexpr T most = std::numeric_limits<T>::max();

// The sum is formed in uint64_t, where wrapping is defined. Unsigned operands overflowed if it
// came out below one of them, signed ones if its sign differs from both of theirs; a >> 63 is then
// 0 or -1 and picks the largest or smallest value.
template <class T> struct SaturatedSum {
    T operator()(T a, T b) const {
        uint64_t x = uint64_t(a), y = uint64_t(b), sum = x + y;
        if constexpr (std::is_unsigned_v<T>) return sum < x ? most<T> : sum;
        else return int64_t((x ^ sum) & (y ^ sum)) < 0 ? T(uint64_t(a >> 63) ^ most<T>) : T(sum);
    }
};
// Saturating before the shift loses nothing: bits is at least 1, so a clamped sum lies beyond high
// or low anyway. Shifting low back up gives exactly the smallest value.
template <class T> struct SumUp {
    int bits;  // up to 64, so every shift goes in two steps
    T operator()(T a, T b) const {
        T sum = SaturatedSum<T>{}(a, b), high = most<T> >> (bits - 1) >> 1, low = least<T> >> (bits - 1) >> 1;
        return sum > high ? most<T> : T(std::max(sum, low) << (bits - 1) << 1);
    }
};

// Rounds x / 2^s, given as the quotient rounded down and its remainder.
template <RoundMode mode, class T, class U> T rounded(T quotient, U rest, int s) {
    // Needs s of at least 1 and rest below 2^s. With s = 1, 5 arrives as 2 rest 1 and stays 2
    // under roundNearest, while 7 arrives as 3 rest 1 and becomes 4.
    U half = U(1) << (s - 1);
    if constexpr (mode == roundZero) return quotient + (quotient < 0 && rest != 0);
    else if constexpr (mode == roundNearest) return quotient + T((rest + half - 1 + (quotient & 1)) >> s);
    else return quotient + T((rest + half - (quotient < 0)) >> s);
}

template <RoundMode mode, class T> struct SumDown {
    int s;  // below 64
    T operator()(T a, T b) const {
        // Both remainders are below 2^s, so with s up to 63 their sum fits 64 bits and carries at
        // most 1 into the quotient. For 7 + 6 and s = 2: 1 + 1 + (5 >> 2) = 3, rest 1.
        uint64_t dropped = (uint64_t(1) << s) - 1, low = (uint64_t(a) & dropped) + (uint64_t(b) & dropped);
        return rounded<mode>(T((a >> s) + (b >> s) + T(low >> s)), low & dropped, s);
    }
};
template <RoundMode mode, class T> struct SumFarDown {
    int s;
    T operator()(T a, T b) const {
        __int128 sum = __int128(a) + b;
        return T(rounded<mode>(sum >> s, (unsigned __int128)(sum) & (((unsigned __int128)(1) << s) - 1), s));
    }
};

// Calls loop(sum) with the operation that gives scaled sums.
template <class T, class Loop> void withSum(int scaleFactor, RoundMode rnd, Loop loop) {
    auto down = [&]<RoundMode mode>() {
        // From 66 on every sum is less than half of 2^s in magnitude and gives 0, so larger
        // factors can be cut to that.
        if (scaleFactor < 64) loop(SumDown<mode, T>{scaleFactor});
        else loop(SumFarDown<mode, T>{std::min(scaleFactor, 66)});
    };
    if (scaleFactor == 0) loop(SaturatedSum<T>{});
    else if (scaleFactor < 0) loop(SumUp<T>{-std::max(scaleFactor, -std::numeric_limits<T>::digits)});
    else if (rnd == roundZero) down.template operator()<roundZero>();
    else if (rnd == roundNearest || (rnd != roundFin && scaleFactor == 1)) down.template operator()<roundNearest>();
    else down.template operator()<roundFin>();
}

template <class T>
ZolResult addConstant(const T* src, T val, T* dst, uint32_t len, int scaleFactor, RoundMode rnd) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    // The operation is chosen once, outside the loop over the elements.
    withSum<T>(scaleFactor, rnd, [=](auto sum) { each(len, [=](T x) { return sum(x, val); }, dst, src); });
    return zolOk;
}

}  // namespace

// Ties go to even. Factors above 63 fill the destination with zeros, so SumFarDown isn't used from
// here.
ENTRY(ZolResult, zolsAdd_64s_Sfs)(const int64_t* pSrc1, const int64_t* pSrc2, int64_t* pDst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDst), length(len))) return bad;
    if (scaleFactor > 63) zero(pDst, size_t(len));
    else withSum<int64_t>(scaleFactor, roundNearest, [=](auto sum) { each(size_t(len), sum, pDst, pSrc1, pSrc2); });
    return zolOk;
}
ENTRY(ZolResult, zolsAddC_64u_Sfs)
(const uint64_t* pSrc, uint64_t val, uint64_t* pDst, uint32_t len, int scaleFactor, RoundMode rnd) {
    return addConstant(pSrc, val, pDst, len, scaleFactor, rnd);
}
ENTRY(ZolResult, zolsAddC_64s_Sfs)
(const int64_t* pSrc, int64_t val, int64_t* pDst, uint32_t len, int scaleFactor, RoundMode rnd) {
    return addConstant(pSrc, val, pDst, len, scaleFactor, rnd);
}
