// Sums of logarithms: one logarithm of the product, whose exponents are added up separately.
#include <cmath>
#include <numbers>

#include "core/checks.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "stats/extremes.h"
#include "stats/sums.h"

namespace {

// A product of positive numbers. 512 mantissas stay finite.
struct Product {
    // After split each lane is in [1, 2), so 512 factors stay below 2^512, and a double reaches
    // almost 2^1024.
    Vec<double> mantissa;
    Vec<int64_t> exponent;
    // This + joins partial products, as the logarithm of a product is the sum of the logarithms.
    // Its neutral element is {1, 0}.
    friend Product operator+(Product a, Product b) { return {a.mantissa * b.mantissa, a.exponent + b.exponent}; }
};
// Puts the exponent bits of 1 in place of those of x: 12 has 1026 there, which gives 1.5 and 1026
// - 1023 = 3. Needs positive normal numbers, since a sign bit would be counted into the exponent.
Product split(Vec<double> x) {
    Vec<uint64_t> bits = as<uint64_t>(x), fraction((uint64_t(1) << 52) - 1);
    return {as<double>((bits & fraction) | as<uint64_t>(Vec<double>(1.))), as<int64_t>(bits >> 52) - 1023};
}

struct LogSum {
    double sum;
    ZolResult result = zolOk;
};

// Takes parts of 512 elements. One pass over a part finds whether all of it is in the plain range;
// if so, it is multiplied in vectors, otherwise element by element.
template <class S> LogSum logSum(size_t n, const S* x) {
    constexpr size_t N = 16 / sizeof(S), part = 512;
    // Compared as signed integers, so negative numbers fall below this bound along with zeros and
    // subnormals. Infinities and positive NaNs lie above the other one.
    constexpr int least = sizeof(S) == 8 ? 0x00100000 : sizeof(S) == 4 ? 0x00800000 : 1;  // normal, and finite
    constexpr int most = sizeof(S) == 8 ? 0x7FEFFFFF : sizeof(S) == 4 ? 0x7F7FFFFF : INT16_MAX;
    double mantissa = 1;
    int64_t exponent = 0;
    // frexp brings the product back to [0.5, 1) each time, so the next factor can't overflow it:
    // 0.75 * 6 = 4.5 becomes 0.5625 with 3 more in the exponent.
    auto multiply = [&](double factor, int64_t e) {
        int more = 0;
        mantissa = std::frexp(mantissa * factor, &more), exponent += e + more;
    };
    for (size_t i = 0; i < n; i += part) {
        size_t count = std::min(part, n - i);
        auto [low, high] = extremes<false, Smaller, Larger>(count, [](Vec<S> x) { return upperBits(x); }, x + i);
        if (low.value >= least && high.value <= most) {
            // Floats and 16-bit integers are multiplied in doubles before the split, which saves
            // splits. Two normal floats give at least 2^-252 and less than 2^256, four integers
            // less than 2^60, so the result is still normal.
            auto product = [](const Block<S, N>& x) {
                auto w = widened<double>(x);
                if constexpr (N == 2) return split(w[0]);
                else if constexpr (N == 4) return split(w[0] * w[1]);
                else return split((w[0] * w[1]) * (w[2] * w[3]));
            };
            auto p = reduce<N>(count, Product{Vec<double>(1.), Vec<int64_t>(0)}, product, 1, x + i);
            multiply(p.mantissa[0] * p.mantissa[1], flat(p.exponent));
        } else {  // one by one: subnormal, infinite, or the end
            // Subnormal elements must keep their value here: taken as zeros, they would give
            // -infinity and a warning.
            FloatMode mode(0, FloatMode::denormals);
            for (size_t k = i; k < i + count; ++k) {
                double v = double(S(anywhere(x)[k]));
                // The first element that is negative, NaN or zero decides the result: {0, -1} ends
                // with -infinity, {-1, 0} with NaN. An infinity doesn't end the loop, so such an
                // element after it still counts.
                if (std::signbit(v)) return {-std::numeric_limits<double>::quiet_NaN(), zolWarnLogOfNegative};
                if (std::isnan(v)) return {std::numeric_limits<double>::quiet_NaN()};
                if (v == 0) return {-std::numeric_limits<double>::infinity(), zolWarnLogOfZero};
                int e = 0;
                double m = std::frexp(v, &e);
                multiply(m, e);
            }
        }
    }
    // A product of 1 arrives as 0.5 with exponent 1. This makes it 1 with exponent 0, and the sum
    // is exactly 0.
    if (mantissa < std::numbers::sqrt2 / 2) mantissa *= 2, --exponent;  // or a sum near 0 would cancel
    return {std::log(mantissa) + double(exponent) * std::numbers::ln2};
}

}  // namespace

// The sum is stored along with a warning too, then as NaN or -infinity. It is rounded to D only
// here.
#define LOGARITHMS(name, S, D) \
    ENTRY_WITH_CALLS(ZolResult, name)(const S* pSrc, int len, D* pSum) { \
        if (ZolResult bad = firstError(pointers(pSrc, pSum), length(len))) return bad; \
        auto [sum, result] = logSum(size_t(len), pSrc); \
        *pSum = D(sum); \
        return result; \
    }
LOGARITHMS(zolsSumLn_32f, float, float)
LOGARITHMS(zolsSumLn_32f64f, float, double)
LOGARITHMS(zolsSumLn_64f, double, double)
LOGARITHMS(zolsSumLn_16s32f, int16_t, float)
