// Logarithms of integers, times 2^-scaleFactor.
#include <bit>
#include <cmath>

#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"

namespace {

// What the first number that has no logarithm says.
template <class T> ZolResult warning(T x) { return x == 0 ? zolWarnLogOfZero : zolWarnLogOfNegative; }

// --- Not enlarged, results are small: at most one number between two powers of two begins a new one.
// firstOf[k]: the first number whose result is k + 1. In 16 bits ln x 2^-s is rounded once.
constexpr int32_t firstOf[] = {2,      5,       13,      34,      91,       245,      666,       1809,      4915,     13360,    36316,
                               98716,  268338,  729417,  1982760, 5389699,  14650720, 39824785,  108254988, 294267567, 799902178};
constexpr int32_t firstOf16[][6] = {{}, {3, 21, 149, 1097, 8104}, {8, 404, 22027}, {55}, {2981}};

struct Octaves {
    struct { int32_t result, last; } octave[31];  // from 2^i on: the result, up to the last number that has it

    explicit Octaves(const int32_t* first, int count, int shift) {
        int k = 0;
        for (int i = 0; i < 31; ++i) {
            octave[i].result = k >> shift;
            int64_t end = int64_t(1) << (i + 1);
            bool raised = k < count && first[k] > 0 && first[k] < end;
            octave[i].last = raised && (k + 1) >> shift != k >> shift ? first[k] - 1 : INT32_MAX;
            k += raised;
        }
    }
    int32_t operator()(int32_t x) const {
        auto& o = octave[31 - std::countl_zero(uint32_t(x))];
        return o.result + (x > o.last);
    }
};

template <class T> ZolResult smallLogarithm(const T* src, T* dst, size_t n, int s) {
    bool narrow = sizeof(T) == 2 && s > 0;
    Octaves rounded = narrow ? Octaves(s < 5 ? firstOf16[s] : firstOf16[0], 6, 0) : Octaves(firstOf, 21, std::min(s, 31));
    ZolResult status = zolOk;
    each(src, dst, n, [&](T x) {
        if (x > 0) [[likely]] return T(rounded(x));
        if (!status) status = warning(x);
        return std::numeric_limits<T>::min();
    });
    return status;
}

// --- Enlarged: x = y 2^k with y around 1; ln y from t = (y - 1) / (y + 1).
template <class T> struct LargeLogarithm {
    Vec<float> factor, ln2;
    ZolResult status = zolOk;

    explicit LargeLogarithm(int s) : factor(std::ldexp(1.0f, -s)), ln2(std::ldexp(0.693147182f, -s)) {}

    Vec<int32_t> operator()(Vec<int32_t> x) {
        Vec<int32_t> bits = as<int32_t>(toFloat(x)), fraction = bits & 0x7FFFFF;
        Vec<int32_t> low = fraction < 0x3504F2;  // below the root of 2
        Vec<int32_t> k = (((bits & int32_t(0xFF800000)) - 0x3F000000) >> 23) + low;
        Vec<float> y = as<float>(fraction | select(low, Vec<int32_t>(0x3F800000), Vec<int32_t>(0x3F000000)));
        Vec<float> t = (y - 1.0f) / (y + 1.0f), u = t * t;
        Vec<float> r = (((u * 0.237624556f + 0.285253823f) * u + 0.400005966f) * u + 0.666666627f) * u + 2.0f;
        Vec<float> v = r * (t * factor) + toFloat(k) * ln2;
        Vec<int32_t> result = toInt(max(min(v, 2147483520.0f), -2147483520.0f));
        Vec<int32_t> none = x < 1;
        if (any(none)) [[unlikely]] {
            for (size_t i = 0; i < 4 && !status; ++i)
                if (x[i] < 1) status = warning(x[i]);
            result = select(none, Vec<int32_t>(INT32_MIN), result);
        }
        return result;
    }
    Block<int32_t, 4> operator()(Block<int32_t, 4> x) { return {(*this)(x[0])}; }
    Block<int16_t, 8> operator()(Block<int16_t, 8> x) {
        Vec<int32_t> low = (*this)(widenLow(x[0])), high = (*this)(widenHigh(x[0]));
        return {narrow<int16_t>(low, high)};
    }
};

template <class T> ZolResult logarithm(const T* src, T* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    if (scaleFactor >= 0) return smallLogarithm(src, dst, size_t(len), scaleFactor);
    return eachBlock<16 / sizeof(T)>(size_t(len), LargeLogarithm<T>(std::max(scaleFactor, -127)), dst, src).status;
}

}  // namespace

#define LOGARITHM(name, T) \
    ENTRY(ZolResult, name##_Sfs)(const T* pSrc, T* pDst, int len, int scaleFactor) { return logarithm(pSrc, pDst, len, scaleFactor); } \
    ENTRY(ZolResult, name##_ISfs)(T* pSrcDst, int len, int scaleFactor) { return logarithm(pSrcDst, pSrcDst, len, scaleFactor); }
LOGARITHM(zolsLn_16s, int16_t)
LOGARITHM(zolsLn_32s, int32_t)
