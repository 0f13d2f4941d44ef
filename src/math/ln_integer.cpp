// Logarithms of integers, times 2^-scaleFactor.
#include <cmath>

#include "core/checks.h"
#include "core/float_mode.h"
#include "core/loops.h"
#include "math/entry.h"

namespace {

// The warning for the first number that has no logarithm.
template <class T> [[gnu::noinline]] ZolResult warning(ZolResult earlier, Vec<T> x) {
    // Stops at the first lane below 1, or at once if an earlier warning exists, so later numbers
    // never replace it. Without such a lane the status comes back as it was.
    for (size_t i = 0; i < Vec<T>::lanes && !earlier; ++i)
        if (x[i] < 1) earlier = x[i] ? zolWarnLogOfNegative : zolWarnLogOfZero;
    return earlier;
}

// --- Unless scaled up, there are few results: each begins at some number, and those that x has reached are counted.
// firstOf[k]: where ln x is rounded to k + 1. In 16 bits ln x 2^-s is rounded once, in 32 bits twice.
constexpr int32_t firstOf[] = {2,      5,       13,       34,       91,        245,       666,
                               1809,   4915,    13360,    36316,    98716,     268338,    729417,
                               1982760, 5389699, 14650720, 39824785, 108254988, 294267567, 799902178};
// Row s serves scale factor s. Row 0 is empty because firstOf covers it, and the zeros that fill
// up short rows are skipped by begin. In row 1, 3 comes first as ln 3 / 2 = 0.55 rounds to 1,
// while ln 2 / 2 = 0.35 doesn't.
constexpr int32_t firstOf16[][5] = {{}, {3, 21, 149, 1097, 8104}, {8, 404, 22027}, {55}, {2981}};

// Holds one less than each starting number, so that x > below[k] means the number is reached. The
// result is the count of those reached.
template <class T> struct SmallLogarithm {
    static constexpr size_t N = 64 / sizeof(T);
    Vec<T> below[21];
    int count = 0;
    ZolResult status = zolOk;

    explicit SmallLogarithm(int s) {
        auto begin = [this](int32_t first) {
            // Numbers that T can't hold are left out: in 16 bits, unscaled, ten remain, up to
            // 13360.
            if (first > 0 && first <= std::numeric_limits<T>::max()) below[count++] = T(first - 1);
        };
        if (sizeof(T) == 2 && s > 0) {
            if (s < 5) for (int32_t first : firstOf16[s]) begin(first);
        } else if (s < 5) {
            // Takes every 2^s-th entry, which rounds the already rounded logarithm down. For s = 1
            // the first is 5, so 3 gives 0 here but 1 in 16 bits.
            for (int k = 1 << s; k <= 21; k += 1 << s) begin(firstOf[k - 1]);
        }
    }
    Block<T, N> operator()(Block<T, N> x) {
        Block<T, N> result;
        Vec<T> none = T(0);
        for (size_t i = 0; i < x.registers; ++i) {
            // Numbers below 1 start from the least T and stay there, as they exceed none of the
            // thresholds.
            result[i] = (x[i] < T(1)) & std::numeric_limits<T>::min();
            none = none | result[i];
        }
        if (any(none) && !status) [[unlikely]]
            for (size_t i = 0; i < x.registers; ++i) status = warning(status, x[i]);
#pragma GCC unroll 4
        // A true comparison is -1 in its lane, so subtracting it adds one.
        for (int k = 0; k < count; ++k)
            for (size_t i = 0; i < x.registers; ++i) result[i] = result[i] - (x[i] > below[k]);
        return result;
    }
};

// --- Scaled up: x = y 2^k with y around 1; ln y from t = (y - 1) / (y + 1).
template <class T> struct LargeLogarithm {
    static constexpr size_t N = 8;
    // For 32 bits this is the largest float below 2^31; INT32_MAX itself would round up to 2^31
    // and overflow the conversion.
    static constexpr float most = sizeof(T) == 2 ? 32767 : 2147483520;
    Vec<float> factor, ln2, sure;
    ZolResult status = zolOk;

    // The allowance for error grows with the largest possible result, 10.4 being just above ln
    // 32767. A value further than `sure` from its rounded result is too near a half to be trusted
    // in single precision.
    explicit LargeLogarithm(int s) : factor(std::ldexp(1.0f, -s)), ln2(std::ldexp(0.693147182f, -s)),
        sure(0.5f - std::min(std::ldexp(10.4f, -s), most) * 0x1p-22f) {}

    Vec<float> formula(Vec<int32_t> x) const {
        Vec<int32_t> bits = as<int32_t>(toFloat(x)), fraction = bits & 0x7FFFFF;
        // Keeps y between about 0.71 and 1.41, where t is small. For x = 3 the fraction 1.5 is
        // above the root, so y = 0.75 and k = 2.
        Vec<int32_t> low = fraction < 0x3504F2;  // below the root of 2
        Vec<int32_t> k = (((bits & int32_t(0xFF800000)) - 0x3F000000) >> 23) + low;
        Vec<float> y = as<float>(fraction | select(low, Vec<int32_t>(0x3F800000), Vec<int32_t>(0x3F000000)));
        Vec<float> t = (y - 1.0f) / (y + 1.0f), u = t * t;
        Vec<float> r = (((u * 0.237624556f + 0.285253823f) * u + 0.400005966f) * u + 0.666666627f) * u + 2.0f;
        // Numbers below 1 give meaningless values here, which the caller replaces.
        return max(min(r * (t * factor) + toFloat(k) * ln2, most), -most);
    }
    Block<T, N> operator()(Block<T, N> src) {
        Vec<int32_t> x[2], result[2], none[2], unsure[2];
        if constexpr (sizeof(T) == 2) x[0] = widenLow(src[0]), x[1] = widenHigh(src[0]);
        else x[0] = src[0], x[1] = src[1];
        for (int i = 0; i < 2; ++i) {
            Vec<float> v = formula(x[i]);
            result[i] = toInt(v), none[i] = x[i] < 1, unsure[i] = 0;
            if constexpr (sizeof(T) == 2) unsure[i] = abs(v - toFloat(result[i])) > sure;
        }
        if (any((none[0] | unsure[0]) | (none[1] | unsure[1]))) [[unlikely]]
            for (int i = 0; i < 2; ++i) {
                status = warning(status, x[i]);
                if (any(unsure[i])) result[i] = exact(x[i], result[i], unsure[i], factor[0]);
                result[i] = select(none[i], Vec<int32_t>(INT32_MIN), result[i]);
            }
        if constexpr (sizeof(T) == 2) return {narrow<T>(result[0], result[1])};
        else return {result[0], result[1]};
    }
    // In 16 bits results are exact: where single precision can't tell, double precision can.
    [[gnu::noinline]]
    static Vec<int32_t> exact(Vec<int32_t> x, Vec<int32_t> result, Vec<int32_t> unsure, double factor) {
        int32_t each[4];
        result.store(each);
        // Clamped values are whole numbers already and never unsure, so they don't come here.
        for (size_t i = 0; i < 4; ++i)
            if (unsure[i] && x[i] > 0) each[i] = int32_t(std::nearbyint(std::log(double(x[i])) * factor));
        return Vec<int32_t>::load(each);
    }
};

template <class T> ZolResult logarithm(const T* src, T* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    auto each = [=]<class Ln>(Ln ln) { return eachBlock<Ln::N>(size_t(len), ln, dst, src).status; };
    if (scaleFactor >= 0) return each(SmallLogarithm<T>(scaleFactor));
    // Beyond -40 nothing changes: ln 1 stays 0 and even ln 2 is far past the largest result.
    LargeLogarithm<T> large(std::max(scaleFactor, -40));
    if (sizeof(T) == 4 || scaleFactor >= -13) return each(large);
    // Has to live until the loop is done. At -14 only numbers up to 7 don't saturate, as ln 7
    // gives 31882 and ln 8 gives 34070.
    RoundsToNearest mode;  // what doesn't saturate is nearest in every mode
    return each(large);
}

}  // namespace

SCALED_FUNCTION(zolsLn_16s_Sfs, zolsLn_16s_ISfs, int16_t, logarithm)
SCALED_FUNCTION(zolsLn_32s_Sfs, zolsLn_32s_ISfs, int32_t, logarithm)
