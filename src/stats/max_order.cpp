// How many bits the largest magnitude takes.
#include "core/checks.h"
#include "core/entry.h"
#include "stats/extremes.h"

namespace {

// Finds how many bits the largest magnitude of a vector takes. One overload of order counts the
// bits of integers, the other reads the exponent out of the upper bits of floating-point numbers
// and notes whether all elements were finite. The shared maxOrder checks the arguments, calls the
// overload that fits, stores the bits and turns a lack of finiteness into a warning.
struct Order {
    int bits;
    bool finite;
};

// bit_width takes unsigned types only, so -32768 counts as 32768 and takes 16 bits; 5 takes 3, and
// zeros alone take 0.
template <class T> Order order(size_t n, const T* x) {
    return {int(std::bit_width(extremes<false, Larger>(n, [](Vec<T> x) { return abs(x); }, x)[0].value)), true};
}

// The e with 2^(e-1) <= m < 2^e, m being the largest magnitude of the finite elements.
template <class T> requires std::is_floating_point_v<T> Order order(size_t n, const T* x) {
    constexpr bool narrow = sizeof(T) == 4;
    constexpr int infinite = narrow ? 0x7F800000 : 0x7FF00000;
    auto largest = [&](auto f) { return extremes<false, Larger>(n, f, x)[0].value; };
    // Without the sign bit, integers compare as the magnitudes do, and infinities and NaNs come
    // out on top, at or above infinite.
    int m = largest([](Vec<T> x) { return upperBits(x) & INT32_MAX; });
    bool finite = m < infinite;
    if (!finite) {
        auto isInfinite = [](Vec<T> x) {
            using Int = typename Vec<T>::Int;
            return as<Int>(abs(x)) == as<Int>(Vec<T>(std::numeric_limits<T>::infinity()));
        };
        // If there is an infinity, doubles count by their upper 16 bits: the smallest subnormal ones are 0 there.
        const bool coarse = !narrow && firstWhere<16 / sizeof(T)>(n, isInfinite, x) < n;
        // The comparison gives a mask of ones or zeros, so infinities and NaNs become 0 and can't
        // win this second pass.
        m = largest([seen = Vec<int32_t>(coarse ? 0x7FFF0000 : INT32_MAX)](Vec<T> x) {
            Vec<int32_t> magnitude = upperBits(x) & seen;
            return magnitude & (magnitude < Vec<int32_t>(infinite));
        });
    }
    // The offset is one less than the bias, as m is below 2^e: 5.f has 129 in its exponent bits,
    // and 129 - 126 = 3, with 4 <= 5 < 8.
    return {m ? (m >> (narrow ? 23 : 20)) - (narrow ? 126 : 1022) : 0, finite};
}

template <class T> ZolResult maxOrder(const T* pSrc, int len, int* pOrder) {
    if (ZolResult bad = firstError(length(len), pointers(pSrc, pOrder))) return bad;
    Order found = order(size_t(len), pSrc);
    *pOrder = found.bits;
    // With a warning, the stored bits are those of the finite elements.
    return found.finite ? zolOk : zolWarnInfOrNanInput;
}

}  // namespace

ENTRY(ZolResult, zolsMaxOrder_16s)(const int16_t* pSrc, int len, int* pOrder) { return maxOrder(pSrc, len, pOrder); }
ENTRY(ZolResult, zolsMaxOrder_32s)(const int32_t* pSrc, int len, int* pOrder) { return maxOrder(pSrc, len, pOrder); }
ENTRY(ZolResult, zolsMaxOrder_32f)(const float* pSrc, int len, int* pOrder) { return maxOrder(pSrc, len, pOrder); }
ENTRY(ZolResult, zolsMaxOrder_64f)(const double* pSrc, int len, int* pOrder) { return maxOrder(pSrc, len, pOrder); }
