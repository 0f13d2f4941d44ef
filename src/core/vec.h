// Vec<T>: 128 bits of lanes of one type, the vocabulary that every kernel is written in.
// Arithmetic, bit operations and comparisons are operators; a comparison gives a mask of
// integer lanes, all bits set where it holds. A scalar operand is broadcast to all lanes.
#pragma once

#include <nmmintrin.h>

#include <cmath>  // before the roots of Vec, or std::sqrt would be a call
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <limits>
#include <type_traits>

template <class T> struct Register { typedef __m128i type; };
template <> struct Register<float> { typedef __m128 type; };
template <> struct Register<double> { typedef __m128d type; };

template <size_t bytes> struct IntOf;
template <> struct IntOf<1> { using type = int8_t; };
template <> struct IntOf<2> { using type = int16_t; };
template <> struct IntOf<4> { using type = int32_t; };
template <> struct IntOf<8> { using type = int64_t; };

// Up to 15 bytes from memory, without touching a byte beyond them. What follows them in the
// register is unspecified.
inline __m128i loadBytes(const void* from, size_t bytes) {
    auto p = static_cast<const char*>(from);
    auto word = [&]<class W>(W, size_t at) { W w; std::memcpy(&w, p + at, sizeof w); return uint64_t(w); };
    if (bytes >= 8) {
        uint64_t last = word(uint64_t(), bytes - 8);
        return _mm_set_epi64x(int64_t(last >> ((16 - bytes) * 8 & 63)), int64_t(word(uint64_t(), 0)));
    }
    if (bytes >= 4) {
        uint64_t last = word(uint32_t(), bytes - 4);
        return _mm_cvtsi64_si128(int64_t(word(uint32_t(), 0) | last << (bytes - 4) * 8));
    }
    uint64_t ends = word(uint8_t(), 0) | word(uint8_t(), bytes - 1) << (bytes - 1) * 8;
    return _mm_cvtsi64_si128(int64_t(ends | word(uint8_t(), bytes / 2) << bytes / 2 * 8));
}

inline void storeBytes(void* to, __m128i v, size_t bytes) {
    auto p = static_cast<char*>(to);
    uint64_t low = uint64_t(_mm_cvtsi128_si64(v));
    if (bytes & 8) std::memcpy(p, &low, 8), p += 8, low = uint64_t(_mm_extract_epi64(v, 1));
    if (bytes & 4) std::memcpy(p, &low, 4), p += 4, low >>= 32;
    if (bytes & 2) std::memcpy(p, &low, 2), p += 2, low >>= 16;
    if (bytes & 1) std::memcpy(p, &low, 1);
}

template <class T> struct Vec {
    using Lane = T;
    using Reg = typename Register<T>::type;
    using Int = typename IntOf<sizeof(T)>::type;
    typedef T Lanes __attribute__((vector_size(16)));
    // Sums and products of integers are formed as unsigned, so that they wrap around.
    using Same = std::type_identity<T>;
    using Wrapping = typename std::conditional_t<std::is_integral_v<T>, std::make_unsigned<T>, Same>::type;
    typedef Wrapping Sums __attribute__((vector_size(16)));
    static constexpr size_t lanes = 16 / sizeof(T);

    Reg v;

    Vec() = default;
    Vec(Reg reg) : v(reg) {}
    Vec(T value) {
        if constexpr (std::is_same_v<T, float>) v = _mm_set1_ps(value);
        else if constexpr (std::is_same_v<T, double>) v = _mm_set1_pd(value);
        else if constexpr (sizeof(T) == 1) v = _mm_set1_epi8(char(value));
        else if constexpr (sizeof(T) == 2) v = _mm_set1_epi16(short(value));
        else if constexpr (sizeof(T) == 4) v = _mm_set1_epi32(int(value));
        else v = _mm_set1_epi64x(int64_t(value));
    }
    // All lanes, one by one.
    template <class... L> requires(sizeof...(L) + 1 == 16 / sizeof(T))
    Vec(T first, L... others) : v(Reg(Lanes{first, T(others)...})) {}
    operator Reg() const { return v; }

    static Vec load(const T* p) {  // not by memcpy: g++ 14 would take some through general registers, in halves
        typedef Reg Anywhere __attribute__((aligned(1), may_alias));
        return *reinterpret_cast<const Anywhere*>(p);
    }
    // p must be a multiple of 16: operations read it where it lies, without a load of their own.
    static Vec loadAligned(const T* p) { return load(static_cast<const T*>(__builtin_assume_aligned(p, 16))); }
    void store(T* p) const { std::memcpy(p, this, 16); }
    // Past the caches; p must be a multiple of 16. endStreams() must follow the last one.
    void stream(T* p) const { _mm_stream_si128(reinterpret_cast<__m128i*>(p), __m128i(v)); }

    // The first n lanes, 0 < n < lanes. The others repeat the last element, so that no formula
    // meets a value that the caller didn't pass.
    static Vec loadPart(const T* p, size_t n) {
        __m128i bytes = loadBytes(p, n * sizeof(T));
        __m128i index = _mm_setr_epi8(0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15);
        __m128i within = _mm_and_si128(index, _mm_set1_epi8(sizeof(T) - 1));
        __m128i last = _mm_add_epi8(within, _mm_set1_epi8(char((n - 1) * sizeof(T))));
        return Reg(_mm_shuffle_epi8(bytes, _mm_min_epu8(index, last)));
    }
    void storePart(T* p, size_t n) const { storeBytes(p, __m128i(v), n * sizeof(T)); }

    T operator[](size_t i) const { return Lanes(v)[i]; }

    friend Vec operator+(Vec a, Vec b) { return Reg(Sums(a.v) + Sums(b.v)); }
    friend Vec operator-(Vec a, Vec b) { return Reg(Sums(a.v) - Sums(b.v)); }
    friend Vec operator*(Vec a, Vec b) { return Reg(Sums(a.v) * Sums(b.v)); }
    friend Vec operator/(Vec a, Vec b) requires std::is_floating_point_v<T> { return Reg(Lanes(a.v) / Lanes(b.v)); }
    friend Vec operator-(Vec a) {
        if constexpr (std::is_floating_point_v<T>) return a ^ Vec(T(-0.0));
        else return Reg(-Sums(a.v));
    }
    friend Vec operator&(Vec a, Vec b) { return Reg(_mm_and_si128(__m128i(a.v), __m128i(b.v))); }
    friend Vec operator|(Vec a, Vec b) { return Reg(_mm_or_si128(__m128i(a.v), __m128i(b.v))); }
    friend Vec operator^(Vec a, Vec b) { return Reg(_mm_xor_si128(__m128i(a.v), __m128i(b.v))); }
    friend Vec operator~(Vec a) { return a ^ Reg(_mm_set1_epi32(-1)); }
    // Shifts by one count for all lanes; right shifts keep the sign of signed lanes. Left shifts, and
    // right ones of unsigned lanes, may be as long as the lane or longer: they leave 0.
    friend Vec operator<<(Vec a, int count) {
        if constexpr (sizeof(T) == 1) return _mm_slli_epi16(a & Vec(T(0xFF >> count)), count);
        else if constexpr (sizeof(T) == 2) return _mm_slli_epi16(a, count);
        else if constexpr (sizeof(T) == 4) return _mm_slli_epi32(a, count);
        else return _mm_slli_epi64(a, count);
    }
    friend Vec operator>>(Vec a, int count) {
        if constexpr (std::is_unsigned_v<T>) return shiftedIn0(a, count);
        else if constexpr (sizeof(T) == 2) return _mm_srai_epi16(a, count);
        else if constexpr (sizeof(T) == 4) return _mm_srai_epi32(a, count);
        else {
            Vec least(std::numeric_limits<T>::min());
            return shiftedIn0(a ^ least, count) - shiftedIn0(least, count);
        }
    }
    static Vec shiftedIn0(Vec a, int count) {
        if constexpr (sizeof(T) == 1) return _mm_srli_epi16(a, count) & Vec(T(0xFF >> count));
        else if constexpr (sizeof(T) == 2) return _mm_srli_epi16(a, count);
        else if constexpr (sizeof(T) == 4) return _mm_srli_epi32(a, count);
        else return _mm_srli_epi64(a, count);
    }
    friend Vec<Int> operator==(Vec a, Vec b) { return __m128i(Lanes(a.v) == Lanes(b.v)); }
    friend Vec<Int> operator!=(Vec a, Vec b) { return __m128i(Lanes(a.v) != Lanes(b.v)); }
    friend Vec<Int> operator<(Vec a, Vec b) { return __m128i(Lanes(a.v) < Lanes(b.v)); }
    friend Vec<Int> operator<=(Vec a, Vec b) { return __m128i(Lanes(a.v) <= Lanes(b.v)); }
    friend Vec<Int> operator>(Vec a, Vec b) { return __m128i(Lanes(a.v) > Lanes(b.v)); }
    friend Vec<Int> operator>=(Vec a, Vec b) { return __m128i(Lanes(a.v) >= Lanes(b.v)); }
};

inline void endStreams() { _mm_sfence(); }

// The 4, 8 or 16 bytes at p in the lowest lanes, zeros in the others; and back.
template <class T, size_t bytes> Vec<T> loadLow(const void* p) {
    if constexpr (bytes == 16) {
        return Vec<T>::load(static_cast<const T*>(p));
    } else {
        typename IntOf<bytes>::type word;
        std::memcpy(&word, p, bytes);
        return typename Vec<T>::Reg(bytes == 8 ? _mm_cvtsi64_si128(word) : _mm_cvtsi32_si128(int(word)));
    }
}
template <size_t bytes, class T> void storeLow(Vec<T> v, void* p) { std::memcpy(p, &v, bytes); }

// The same bits as lanes of another type.
template <class To, class From> Vec<To> as(Vec<From> a) { return typename Vec<To>::Reg(a.v); }

// a, kept in its register: g++ would rather load it again for a second use, which costs where loads
// are the limit.
template <class T> Vec<T> held(Vec<T> a) {
    asm("" : "+x"(a.v));
    return a;
}

// a where the mask's lane is set, b elsewhere. Blended by lanes of the mask's own width, as g++ would compare
// the mask with zero first for any other.
template <class T> Vec<T> select(Vec<typename Vec<T>::Int> mask, Vec<T> a, Vec<T> b) {
    using R = typename Vec<T>::Reg;
#ifdef __clang__  // would make x * (mask ? y : 1) of mask ? x * y : x, and lose a denormal x in some modes
    if constexpr (std::is_floating_point_v<T>) a = held(a), b = held(b);
#endif
    if constexpr (sizeof(T) == 4) return R(_mm_blendv_ps(__m128(b.v), __m128(a.v), __m128(mask.v)));
    else if constexpr (sizeof(T) == 8) return R(_mm_blendv_pd(__m128d(b.v), __m128d(a.v), __m128d(mask.v)));
    else return R(_mm_blendv_epi8(__m128i(b.v), __m128i(a.v), mask.v));
}

// One bit for each lane: its sign, or what a comparison found.
template <class T> int signBits(Vec<T> a) {
    if constexpr (sizeof(T) == 4) return _mm_movemask_ps(__m128(a.v));
    else if constexpr (sizeof(T) == 8) return _mm_movemask_pd(__m128d(a.v));
    else return _mm_movemask_epi8(__m128i(a.v));  // sizeof(T) bits a lane
}
template <class T> bool any(Vec<T> mask) { return signBits(mask) != 0; }
template <class T> bool all(Vec<T> mask) {
    return signBits(mask) == (sizeof(T) == 8 ? 3 : sizeof(T) == 4 ? 15 : 0xFFFF);
}

// --- Numbers. Like the instructions, min and max give b when a lane of either is a NaN.
#if __GNUC__ >= 15  // makes comparisons and selections of some, which keep denormals that the instructions read as 0
inline Vec<float> min(Vec<float> a, Vec<float> b) { asm("minps %1, %0" : "+x"(a.v) : "x"(b.v)); return a; }
inline Vec<float> max(Vec<float> a, Vec<float> b) { asm("maxps %1, %0" : "+x"(a.v) : "x"(b.v)); return a; }
inline Vec<double> min(Vec<double> a, Vec<double> b) { asm("minpd %1, %0" : "+x"(a.v) : "x"(b.v)); return a; }
inline Vec<double> max(Vec<double> a, Vec<double> b) { asm("maxpd %1, %0" : "+x"(a.v) : "x"(b.v)); return a; }
#else
inline Vec<float> min(Vec<float> a, Vec<float> b) { return _mm_min_ps(a, b); }
inline Vec<float> max(Vec<float> a, Vec<float> b) { return _mm_max_ps(a, b); }
inline Vec<double> min(Vec<double> a, Vec<double> b) { return _mm_min_pd(a, b); }
inline Vec<double> max(Vec<double> a, Vec<double> b) { return _mm_max_pd(a, b); }
#endif
inline Vec<int8_t> min(Vec<int8_t> a, Vec<int8_t> b) { return _mm_min_epi8(a, b); }
inline Vec<int8_t> max(Vec<int8_t> a, Vec<int8_t> b) { return _mm_max_epi8(a, b); }
inline Vec<uint8_t> min(Vec<uint8_t> a, Vec<uint8_t> b) { return _mm_min_epu8(a, b); }
inline Vec<uint8_t> max(Vec<uint8_t> a, Vec<uint8_t> b) { return _mm_max_epu8(a, b); }
inline Vec<int16_t> min(Vec<int16_t> a, Vec<int16_t> b) { return _mm_min_epi16(a, b); }
inline Vec<int16_t> max(Vec<int16_t> a, Vec<int16_t> b) { return _mm_max_epi16(a, b); }
inline Vec<uint16_t> min(Vec<uint16_t> a, Vec<uint16_t> b) { return _mm_min_epu16(a, b); }
inline Vec<uint16_t> max(Vec<uint16_t> a, Vec<uint16_t> b) { return _mm_max_epu16(a, b); }
inline Vec<int32_t> min(Vec<int32_t> a, Vec<int32_t> b) { return _mm_min_epi32(a, b); }
inline Vec<int32_t> max(Vec<int32_t> a, Vec<int32_t> b) { return _mm_max_epi32(a, b); }
inline Vec<uint32_t> min(Vec<uint32_t> a, Vec<uint32_t> b) { return _mm_min_epu32(a, b); }
inline Vec<uint32_t> max(Vec<uint32_t> a, Vec<uint32_t> b) { return _mm_max_epu32(a, b); }

inline Vec<int64_t> min(Vec<int64_t> a, Vec<int64_t> b) { return select(a > b, b, a); }
inline Vec<int64_t> max(Vec<int64_t> a, Vec<int64_t> b) { return select(a > b, a, b); }

// a + b, and of two NaNs that of a: the compiler may swap the operands of a plain sum, differently in each of its
// loops. For sums whose contract names the NaN.
inline Vec<float> addInOrder(Vec<float> a, Vec<float> b) { asm("addps %1, %0" : "+x"(a.v) : "x"(b.v)); return a; }
inline Vec<double> addInOrder(Vec<double> a, Vec<double> b) { asm("addpd %1, %0" : "+x"(a.v) : "x"(b.v)); return a; }

inline Vec<float> sqrt(Vec<float> a) { return _mm_sqrt_ps(a); }
inline Vec<double> sqrt(Vec<double> a) { return _mm_sqrt_pd(a); }
template <class T> requires std::is_floating_point_v<T> Vec<T> abs(Vec<T> a) { return a & ~Vec<T>(T(-0.0)); }
inline Vec<uint16_t> abs(Vec<int16_t> a) { return _mm_abs_epi16(a); }  // unsigned, so that it always fits
inline Vec<uint32_t> abs(Vec<int32_t> a) { return _mm_abs_epi32(a); }
// In the type of a itself: the lowest integer becomes the largest.
template <class T> Vec<T> absSaturated(Vec<T> a) {
    if constexpr (std::is_floating_point_v<T>) return abs(a);
    else return as<T>(min(abs(a), std::numeric_limits<T>::max()));
}
template <class T> requires std::is_floating_point_v<T> Vec<T> copySign(Vec<T> size, Vec<T> sign) {
    Vec<T> bit(T(-0.0));
    return (size & ~bit) | (sign & bit);
}

// To a whole number, in a given direction or in the caller's mode. Raises no inexact flag.
enum class Round { nearest = 0, down = 1, up = 2, zero = 3, inForce = 4 };
template <Round to> Vec<float> round(Vec<float> a) { return _mm_round_ps(a, int(to) | _MM_FROUND_NO_EXC); }
template <Round to> Vec<double> round(Vec<double> a) { return _mm_round_pd(a, int(to) | _MM_FROUND_NO_EXC); }

inline Vec<int8_t> addSaturated(Vec<int8_t> a, Vec<int8_t> b) { return _mm_adds_epi8(a, b); }
inline Vec<uint8_t> addSaturated(Vec<uint8_t> a, Vec<uint8_t> b) { return _mm_adds_epu8(a, b); }
inline Vec<int16_t> addSaturated(Vec<int16_t> a, Vec<int16_t> b) { return _mm_adds_epi16(a, b); }
inline Vec<uint16_t> addSaturated(Vec<uint16_t> a, Vec<uint16_t> b) { return _mm_adds_epu16(a, b); }
inline Vec<int8_t> subSaturated(Vec<int8_t> a, Vec<int8_t> b) { return _mm_subs_epi8(a, b); }
inline Vec<uint8_t> subSaturated(Vec<uint8_t> a, Vec<uint8_t> b) { return _mm_subs_epu8(a, b); }
inline Vec<int16_t> subSaturated(Vec<int16_t> a, Vec<int16_t> b) { return _mm_subs_epi16(a, b); }
inline Vec<uint16_t> subSaturated(Vec<uint16_t> a, Vec<uint16_t> b) { return _mm_subs_epu16(a, b); }

// The same for 32 bits, which have no instruction: b is first held to the room that a leaves.
inline Vec<int32_t> addSaturated(Vec<int32_t> a, Vec<int32_t> b) {
    return a + min(max(b, INT32_MIN - min(a, 0)), INT32_MAX - max(a, 0));
}
inline Vec<int32_t> subSaturated(Vec<int32_t> a, Vec<int32_t> b) {
    return a - min(max(b, max(a, -1) - INT32_MAX), min(a, -1) - INT32_MIN);
}
inline Vec<uint32_t> addSaturated(Vec<uint32_t> a, Vec<uint32_t> b) { return a + min(b, ~a); }

// a << bits, saturated; bits may be all that T has besides its sign.
template <class T> requires std::is_integral_v<T> Vec<T> shiftSaturated(Vec<T> a, int bits) {
    T least = std::numeric_limits<T>::min() >> bits, most = std::numeric_limits<T>::max() >> bits;
    if constexpr (std::is_unsigned_v<T>) return a << bits | as<T>(a == max(a, T(most + 1)));
    else return min(max(a, least), most) << bits | (as<T>(a > most) & T((uint64_t(1) << bits) - 1));
}

// (a + b) / 2 without overflow, halves rounded up.
inline Vec<uint8_t> average(Vec<uint8_t> a, Vec<uint8_t> b) { return _mm_avg_epu8(a, b); }
inline Vec<uint16_t> average(Vec<uint16_t> a, Vec<uint16_t> b) { return _mm_avg_epu16(a, b); }

// The upper 16 bits of each product; the lower ones are a * b.
inline Vec<int16_t> productTop(Vec<int16_t> a, Vec<int16_t> b) { return _mm_mulhi_epi16(a, b); }
inline Vec<uint16_t> productTop(Vec<uint16_t> a, Vec<uint16_t> b) { return _mm_mulhi_epu16(a, b); }

// a b / 2^15, rounded to nearest, halves up; INT16_MIN squared wraps.
inline Vec<int16_t> productTopRounded(Vec<int16_t> a, Vec<int16_t> b) { return _mm_mulhrs_epi16(a, b); }

// Products of neighbours added up: a0 b0 + a1 b1, a2 b2 + a3 b3 …, wrapped where all four are INT16_MIN.
inline Vec<int32_t> multiplyAddPairs(Vec<int16_t> a, Vec<int16_t> b) { return _mm_madd_epi16(a, b); }

// The exact products of lanes 0 and 2; and the odd lanes moved there.
inline Vec<int64_t> multiplyEven(Vec<int32_t> a, Vec<int32_t> b) { return _mm_mul_epi32(a, b); }
inline Vec<int32_t> oddToEven(Vec<int32_t> a) { return _mm_srli_epi64(a, 32); }

// The bits of a that mask lacks. (~mask & a says the same, but the compiler may turn it into more.)
template <class T> Vec<T> without(Vec<T> a, Vec<std::type_identity_t<T>> mask) {
    return typename Vec<T>::Reg(_mm_andnot_si128(__m128i(mask.v), __m128i(a.v)));
}

// --- Conversions.
// To integers in the rounding mode in force, or towards zero; what doesn't fit gives INT32_MIN.
inline Vec<int32_t> toInt(Vec<float> a) { return _mm_cvtps_epi32(a); }
inline Vec<int32_t> truncate(Vec<float> a) { return _mm_cvttps_epi32(a); }
inline Vec<float> toFloat(Vec<int32_t> a) { return _mm_cvtepi32_ps(a); }
// Two doubles from the low or high half of four lanes, and back.
inline Vec<double> lowToDouble(Vec<float> a) { return _mm_cvtps_pd(a); }
inline Vec<double> highToDouble(Vec<float> a) { return _mm_cvtps_pd(_mm_movehl_ps(a, a)); }
inline Vec<double> lowToDouble(Vec<int32_t> a) { return _mm_cvtepi32_pd(a); }
inline Vec<double> highToDouble(Vec<int32_t> a) { return _mm_cvtepi32_pd(_mm_unpackhi_epi64(a, a)); }
inline Vec<float> toFloat(Vec<double> low, Vec<double> high) {
    return _mm_movelh_ps(_mm_cvtpd_ps(low), _mm_cvtpd_ps(high));
}
inline Vec<int32_t> toInt(Vec<double> low, Vec<double> high) {
    return _mm_unpacklo_epi64(_mm_cvtpd_epi32(low), _mm_cvtpd_epi32(high));
}
inline Vec<int32_t> truncate(Vec<double> low, Vec<double> high) {
    return _mm_unpacklo_epi64(_mm_cvttpd_epi32(low), _mm_cvttpd_epi32(high));
}

// The low or high half of the lanes, each twice as wide. High signed ones are held on the way: clang would interleave
// them with whatever a register has from earlier, and wait for that.
inline Vec<int16_t> widenLow(Vec<int8_t> a) { return _mm_cvtepi8_epi16(a); }
inline Vec<int16_t> widenLow(Vec<uint8_t> a) { return _mm_cvtepu8_epi16(a); }
inline Vec<int32_t> widenLow(Vec<int16_t> a) { return _mm_cvtepi16_epi32(a); }
inline Vec<int32_t> widenLow(Vec<uint16_t> a) { return _mm_cvtepu16_epi32(a); }
inline Vec<int16_t> widenHigh(Vec<int8_t> a) { return held(Vec<int16_t>(_mm_unpackhi_epi8(a, a))) >> 8; }
inline Vec<int16_t> widenHigh(Vec<uint8_t> a) { return _mm_unpackhi_epi8(a, _mm_setzero_si128()); }
inline Vec<int32_t> widenHigh(Vec<int16_t> a) { return held(Vec<int32_t>(_mm_unpackhi_epi16(a, a))) >> 16; }
inline Vec<int32_t> widenHigh(Vec<uint16_t> a) { return _mm_unpackhi_epi16(a, _mm_setzero_si128()); }
// Lanes 4q to 4q + 3, each four times as wide.
template <int q> Vec<int32_t> widenQuarter(Vec<int8_t> a) { return _mm_cvtepi8_epi32(_mm_shuffle_epi32(a, q)); }
template <int q> Vec<int32_t> widenQuarter(Vec<uint8_t> a) { return _mm_cvtepu8_epi32(_mm_shuffle_epi32(a, q)); }

// The exact products of the low or the high half of the lanes.
inline Vec<int32_t> multiplyLow(Vec<int16_t> a, Vec<int16_t> b) { return _mm_unpacklo_epi16(a * b, productTop(a, b)); }
inline Vec<int32_t> multiplyHigh(Vec<int16_t> a, Vec<int16_t> b) { return _mm_unpackhi_epi16(a * b, productTop(a, b)); }

// Two vectors of signed lanes in one of half the width, saturated to To.
template <class To> Vec<To> narrow(Vec<int16_t> low, Vec<int16_t> high) {
    if constexpr (std::is_signed_v<To>) return _mm_packs_epi16(low, high);
    else return _mm_packus_epi16(low, high);
}
template <class To> Vec<To> narrow(Vec<int32_t> low, Vec<int32_t> high) {
    if constexpr (std::is_signed_v<To>) return _mm_packs_epi32(low, high);
    else return _mm_packus_epi32(low, high);
}
template <class To> Vec<To> narrow(Vec<int64_t> low, Vec<int64_t> high) {  // To is int32_t
    __m128 a = _mm_castsi128_ps(low), b = _mm_castsi128_ps(high);
    Vec<To> value = _mm_castps_si128(_mm_shuffle_ps(a, b, 0x88)), top = _mm_castps_si128(_mm_shuffle_ps(a, b, 0xDD));
    return select(top == value >> 31, value, top >> 31 ^ Vec<To>(INT32_MAX));
}

// --- Order of lanes.
// Byte i becomes byte from[i] of a, or 0 where from[i] is negative.
template <class T> Vec<T> shuffleBytes(Vec<T> a, Vec<int8_t> from) {
    return typename Vec<T>::Reg(_mm_shuffle_epi8(__m128i(a.v), from));
}

// Moved down or up by whole bytes; zeros follow.
template <int bytes, class T> Vec<T> bytesDown(Vec<T> a) {
    return typename Vec<T>::Reg(_mm_srli_si128(__m128i(a.v), bytes));
}
template <int bytes, class T> Vec<T> bytesUp(Vec<T> a) {
    return typename Vec<T>::Reg(_mm_slli_si128(__m128i(a.v), bytes));
}

// a0 b0 a1 b1 … from the low halves, or from the high ones.
template <class T> Vec<T> interleaveLow(Vec<T> a, Vec<T> b) {
    using R = typename Vec<T>::Reg;
    __m128i x = __m128i(a.v), y = __m128i(b.v);
    if constexpr (sizeof(T) == 1) return R(_mm_unpacklo_epi8(x, y));
    else if constexpr (sizeof(T) == 2) return R(_mm_unpacklo_epi16(x, y));
    else if constexpr (sizeof(T) == 4) return R(_mm_unpacklo_ps(__m128(x), __m128(y)));
    else return R(_mm_unpacklo_pd(__m128d(x), __m128d(y)));
}
template <class T> Vec<T> interleaveHigh(Vec<T> a, Vec<T> b) {
    using R = typename Vec<T>::Reg;
    __m128i x = __m128i(a.v), y = __m128i(b.v);
    if constexpr (sizeof(T) == 1) return R(_mm_unpackhi_epi8(x, y));
    else if constexpr (sizeof(T) == 2) return R(_mm_unpackhi_epi16(x, y));
    else if constexpr (sizeof(T) == 4) return R(_mm_unpackhi_ps(__m128(x), __m128(y)));
    else return R(_mm_unpackhi_pd(__m128d(x), __m128d(y)));
}

// The even lanes of a, then those of b: the real parts of interleaved complex data. And the odd ones.
inline Vec<float> evens(Vec<float> a, Vec<float> b) { return _mm_shuffle_ps(a, b, 0x88); }
inline Vec<float> odds(Vec<float> a, Vec<float> b) { return _mm_shuffle_ps(a, b, 0xDD); }
inline Vec<double> evens(Vec<double> a, Vec<double> b) { return _mm_unpacklo_pd(a, b); }
inline Vec<double> odds(Vec<double> a, Vec<double> b) { return _mm_unpackhi_pd(a, b); }
inline Vec<int16_t> evensThenOdds(Vec<int16_t> a) {
    return _mm_shuffle_epi8(a, _mm_setr_epi8(0, 1, 4, 5, 8, 9, 12, 13, 2, 3, 6, 7, 10, 11, 14, 15));
}
inline Vec<int16_t> evens(Vec<int16_t> a, Vec<int16_t> b) {
    return _mm_unpacklo_epi64(evensThenOdds(a), evensThenOdds(b));
}
inline Vec<int16_t> odds(Vec<int16_t> a, Vec<int16_t> b) {
    return _mm_unpackhi_epi64(evensThenOdds(a), evensThenOdds(b));
}

// a1 a2 … b0, and a's last lane before b0 b1 …: the lanes moved by one through two registers that follow each other.
template <class T> Vec<T> nextLanes(Vec<T> a, Vec<T> b) {
    if constexpr (std::is_same_v<T, double>) return _mm_shuffle_pd(a, b, 1);
    else return typename Vec<T>::Reg(_mm_alignr_epi8(__m128i(b.v), __m128i(a.v), sizeof(T)));
}
template <class T> Vec<T> previousLanes(Vec<T> a, Vec<T> b) {
    if constexpr (std::is_same_v<T, double>) return _mm_shuffle_pd(a, b, 1);
    else return typename Vec<T>::Reg(_mm_alignr_epi8(__m128i(b.v), __m128i(a.v), 16 - sizeof(T)));
}

// The low halves of both, and the high halves.
template <class T> Vec<T> lowHalves(Vec<T> a, Vec<T> b) {
    if constexpr (std::is_same_v<T, float>) return _mm_movelh_ps(a, b);  // integer shuffles would cost floats a cycle
    else return typename Vec<T>::Reg(_mm_unpacklo_epi64(__m128i(a.v), __m128i(b.v)));
}
template <class T> Vec<T> highHalves(Vec<T> a, Vec<T> b) {
    if constexpr (std::is_same_v<T, float>) return _mm_movehl_ps(b, a);
    else return typename Vec<T>::Reg(_mm_unpackhi_epi64(__m128i(a.v), __m128i(b.v)));
}

// Neighbours exchanged: imaginary before real part.
inline Vec<float> swapPairs(Vec<float> a) { return _mm_shuffle_ps(a, a, 0xB1); }
inline Vec<double> swapPairs(Vec<double> a) { return _mm_shuffle_pd(a, a, 1); }
// The same by the integer shuffle, which saves a copy: for an `a` needed again, off the critical path.
template <class T> requires std::is_floating_point_v<T> Vec<T> swappedPairs(Vec<T> a) {
    return typename Vec<T>::Reg(_mm_shuffle_epi32(__m128i(a.v), sizeof(T) == 4 ? 0xB1 : 0x4E));
}
// The real part in both lanes of each pair, and the imaginary part.
inline Vec<float> realParts(Vec<float> a) { return _mm_moveldup_ps(a); }
inline Vec<double> realParts(Vec<double> a) { return _mm_movedup_pd(a); }
inline Vec<float> imagParts(Vec<float> a) { return _mm_movehdup_ps(a); }
inline Vec<double> imagParts(Vec<double> a) { return _mm_unpackhi_pd(a, a); }
// a - b in the even lanes, a + b in the odd ones.
inline Vec<float> subAdd(Vec<float> a, Vec<float> b) { return _mm_addsub_ps(a, b); }
inline Vec<double> subAdd(Vec<double> a, Vec<double> b) { return _mm_addsub_pd(a, b); }
inline Vec<int16_t> swapPairs(Vec<int16_t> a) { return _mm_shufflehi_epi16(_mm_shufflelo_epi16(a, 0xB1), 0xB1); }
inline Vec<float> reverse(Vec<float> a) { return _mm_shuffle_ps(a, a, 0x1B); }
inline Vec<double> reverse(Vec<double> a) { return swapPairs(a); }
