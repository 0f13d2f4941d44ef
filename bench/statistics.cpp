// Needs libvolk2-dev:
// Needs libopenblas-dev: openblas
#include <cblas.h>
#include <volk/volk.h>
#include <volk/volk_32f_accumulator_s32f.h>
#include <volk/volk_32f_index_max_32u.h>
#include <volk/volk_32f_stddev_and_mean_32f_x2.h>
#include <volk/volk_32f_x2_dot_prod_32f.h>

#include <algorithm>
#include <cmath>

#include "bench.h"
#include "core/convert.h"

namespace {

using Floats = Vec<float>;
using Doubles = Vec<double>;

const std::vector<Size> lengths = {100, 1000, 100000};  // multiples of 4, so that the loops by hand need no tail
// The second number arrives in the benchmark as m and is turned back into an AlgHint there.
const std::vector<Size> lengthsAndHints = {{100, hintFast},     {1000, hintFast},     {100000, hintFast},
                                           {100, hintAccurate}, {1000, hintAccurate}, {100000, hintAccurate}};

// The loops by hand: partial results in eight registers, so that no step waits for the one before. Integers are
// left to the compiler, which turns plain loops into such ones.
template <class State, class At, class Join> State byHand(size_t n, size_t step, State start, At at, Join join) {
    // Eight vectors of 16 bytes make 128 bytes. A State of one vector gets 8 parts, and one of two
    // vectors, such as Sums or Range, gets 4, so eight registers are in use either way.
    constexpr size_t K = 128 / sizeof(State);
    State part[K];
#pragma GCC unroll 8
    // Every part begins with start and all are joined in the end, so start must not change the
    // result however often it enters: 0 for a sum, an element of the input for an extreme.
    for (size_t k = 0; k < K; ++k) part[k] = start;
    size_t i = 0;
    // Whole rounds only: for 100 floats at a step of 4 a round takes 32, so three rounds reach 96.
    for (; i + K * step <= n; i += K * step)
#pragma GCC unroll 8
        for (size_t k = 0; k < K; ++k) part[k] = join(at(i + k * step), part[k]);
    // The steps that fill no round go to the first part, here the last 4 floats. Each still reads
    // step elements, so n must be a multiple of step.
    for (; i < n; i += step) part[0] = join(at(i), part[0]);
#pragma GCC unroll 8
    // Since the parts are joined last, elements are combined in another order than in a plain
    // loop, and float sums may round differently.
    for (size_t k = 1; k < K; ++k) part[0] = join(part[k], part[0]);
    return part[0];
}

double flat(Doubles x) { return x[0] + x[1]; }
// Adds in two pairs, so that two of the three additions do not depend on each other.
float flat(Floats x) { return (x[0] + x[1]) + (x[2] + x[3]); }
Doubles pairAt(const double* x) { return Doubles::load(x); }
// Widens two floats to doubles. With the overload above, the same templates serve float and double
// input.
Doubles pairAt(const float* x) { return Doubles(x[0], x[1]); }

// at supplies the four values for index i, so the same sum serves plain elements and products of
// two arrays.
template <class At> float sumInFloat(size_t n, At at) {
    return flat(byHand(n, 4, Floats(0.f), at, [](Floats x, Floats y) { return x + y; }));
}
// Converts before adding, so float input is also summed with the precision of doubles. The step is
// 2, the number of doubles in a vector.
template <class T> double sumInDouble(const T* x, size_t n) {
    return flat(byHand(
        n, 2, Doubles(0.), [=](size_t i) { return pairAt(x + i); }, [](Doubles x, Doubles y) { return x + y; }));
}
// Needs one pass for both sums, instead of one for the mean and another for the differences. n
// must be at least 2, because of the division by n - 1.
template <class T> double deviation(const T* x, size_t n) {
    struct Sums { Doubles x, squares; };
    auto [sums, squares] = byHand(
        n, 2, Sums{0., 0.}, [=](size_t i) { Doubles v = pairAt(x + i); return Sums{v, v * v}; },
        [](Sums a, Sums b) { return Sums{a.x + b.x, a.squares + b.squares}; });
    const double sum = flat(sums), count = double(n);
    // For 1 2 3 4 the sum is 10 and the squares make 30: (30 - 100 / 4) / 3 = 1.67, with the root
    // 1.29. The subtraction can cancel many leading digits, which is why both sums are kept in
    // double.
    return std::sqrt((flat(squares) - sum * sum / count) / (count - 1));
}
// Starts from x[0] rather than from 0, so that arrays of negative values come out right. n must be
// a multiple of 4 and not zero.
float most(const float* x, size_t n) {
    Floats v = byHand(
        n, 4, Floats(x[0]), [=](size_t i) { return Floats::load(x + i); },
        [](Floats x, Floats y) { return max(x, y); });
    return std::max(std::max(v[0], v[1]), std::max(v[2], v[3]));
}

// --- Sums, means and deviations.
BENCH(zolsSum_32f, lengthsAndHints) {
    auto x = data<float>(n), d = data<float>(1);
    ours([=, hint = AlgHint(m)](auto* sum) { return [=] { sum(x, int(n), d, hint); }; });
    // The rivals match the hint: sums in float for the fast one, a sum in double for the accurate
    // one.
    if (m == hintFast) {
        rival("loop", [=] { *d = sumInFloat(n, [=](size_t i) { return Floats::load(x + i); }); });
        rival("VOLK", [=] { volk_32f_accumulator_s32f_u_sse(d, x, unsigned(n)); });
    } else {
        rival("loop", [=] { *d = float(sumInDouble(x, n)); });
    }
}

BENCH(zolsSum_16s32s_Sfs, lengths) {
    auto x = data<int16_t>(n, -30000, 30000);
    auto d = data<int32_t>(1);
    ours([=](auto* sum) { return [=] { sum(x, int(n), d, 0); }; });
    // *d is both the running sum and the result, so each call has to clear it first.
    rival("loop", [=] { *d = 0; for (size_t i = 0; i < n; ++i) *d += x[i]; });
}

BENCH(zolsMean_64f, lengths) {
    auto x = data<double>(n), d = data<double>(1);
    ours([=](auto* mean) { return [=] { mean(x, int(n), d); }; });
    rival("loop", [=] { *d = sumInDouble(x, n) / double(n); });
}

BENCH(zolsMean_32s_Sfs, lengths) {
    auto x = data<int32_t>(n, -2e9, 2e9), d = data<int32_t>(1);
    ours([=](auto* mean) { return [=] { mean(x, int(n), d, 0); }; });
    rival("loop", [=] {
        // 100000 values of up to 2e9 can reach 2e14, far beyond int32_t. In the division n is made
        // signed too, as an unsigned one would turn a negative sum into a huge positive number.
        // The quotient is cut towards zero.
        int64_t sum = 0;
        for (size_t i = 0; i < n; ++i) sum += x[i];
        *d = int32_t(sum / int64_t(n));
    });
}

BENCH(zolsStdDev_32f, lengthsAndHints) {
    // Two results, because VOLK writes the mean behind the deviation.
    auto x = data<float>(n), d = data<float>(2);
    ours([=, hint = AlgHint(m)](auto* stdDev) { return [=] { stdDev(x, int(n), d, hint); }; });
    // VOLK stands against the fast hint, and the loop that sums in double against the accurate
    // one.
    if (m == hintFast) rival("VOLK", [=] { volk_32f_stddev_and_mean_32f_x2_u_sse(d, d + 1, x, unsigned(n)); });
    else rival("loop", [=] { *d = float(deviation(x, n)); });
}

BENCH(zolsStdDev_64f, lengths) {
    auto x = data<double>(n), d = data<double>(1);
    ours([=](auto* stdDev) { return [=] { stdDev(x, int(n), d); }; });
    rival("loop", [=] { *d = deviation(x, n); });
}

BENCH(zolsStdDev_16s_Sfs, lengths) {
    auto x = data<int16_t>(n, -30000, 30000), d = data<int16_t>(1);
    ours([=](auto* stdDev) { return [=] { stdDev(x, int(n), d, 0); }; });
    rival("loop", [=] {
        // A square is at most 9e8 and still fits an int, but 100000 of them reach 9e13. Both sums
        // are exact integers, and rounding starts only with the conversion to double below.
        int64_t sum = 0, squares = 0;
        for (size_t i = 0; i < n; ++i) sum += x[i], squares += x[i] * x[i];
        // The same formula as in deviation, then lrint rounds to the nearest integer in the
        // default rounding mode, where a plain cast would cut the fraction off.
        const double count = double(n), total = double(sum);
        *d = int16_t(std::lrint(std::sqrt((double(squares) - total * total / count) / (count - 1))));
    });
}

// --- Dot products and norms.
BENCH(zolsDotProd_32f, lengths) {
    auto x = data<float>(n), y = data<float>(n), d = data<float>(1);
    ours([=](auto* dot) { return [=] { dot(x, y, int(n), d); }; });
    // The products are formed inside at, four at a time, and then summed like plain elements.
    rival("loop", [=] { *d = sumInFloat(n, [=](size_t i) { return Floats::load(x + i) * Floats::load(y + i); }); });
    rival("VOLK", [=] { volk_32f_x2_dot_prod_32f_u_sse(d, x, y, unsigned(n)); });
    // The ones are the strides: both arrays are read without gaps.
    rival("OpenBLAS", [=] { *d = cblas_sdot(int(n), x, 1, y, 1); });
}

BENCH(zolsDotProd_64f, lengths) {
    auto x = data<double>(n), y = data<double>(n), d = data<double>(1);
    ours([=](auto* dot) { return [=] { dot(x, y, int(n), d); }; });
    rival("OpenBLAS", [=] { *d = cblas_ddot(int(n), x, 1, y, 1); });
}

BENCH(zolsDotProd_16s64s, lengths) {
    auto x = data<int16_t>(n, -30000, 30000), y = data<int16_t>(n, -30000, 30000);
    auto d = data<int64_t>(1);
    ours([=](auto* dot) { return [=] { dot(x, y, int(n), d); }; });
    // Each product is at most 9e8 and fits the int in which it is computed. Only the sum, up to
    // 9e13 for 100000 samples, needs 64 bits.
    rival("loop", [=] { *d = 0; for (size_t i = 0; i < n; ++i) *d += x[i] * y[i]; });
}

BENCH(zolsNorm_L1_64f, lengths) {
    auto x = data<double>(n), d = data<double>(1);
    ours([=](auto* norm) { return [=] { norm(x, int(n), d); }; });
    // dasum adds the absolute values, which is the L1 norm.
    rival("OpenBLAS", [=] { *d = cblas_dasum(int(n), x, 1); });
}

BENCH(zolsNorm_L2_32f, lengths) {
    auto x = data<float>(n), d = data<float>(1);
    ours([=](auto* norm) { return [=] { norm(x, int(n), d); }; });
    rival("OpenBLAS", [=] { *d = cblas_snrm2(int(n), x, 1); });
    // Simpler than snrm2, but the squares limit the range: a value of 1e20 would already overflow
    // float here.
    rival("OpenBLAS, root of the dot product", [=] { *d = std::sqrt(cblas_sdot(int(n), x, 1, x, 1)); });
}

// --- Extremes.
BENCH(zolsMinMax_32f, lengths) {
    auto x = data<float>(n), d = data<float>(2);
    ours([=](auto* minMax) { return [=] { minMax(x, int(n), d, d + 1); }; });
    // Two vectors in one state let byHand find both extremes in a single pass, in four parts.
    struct Range { Floats low, high; };
    rival("loop", [=] {
        auto [low, high] = byHand(
            n, 4, Range{x[0], x[0]}, [=](size_t i) { Floats v = Floats::load(x + i); return Range{v, v}; },
            [](Range x, Range y) { return Range{min(x.low, y.low), max(x.high, y.high)}; });
        // Each lane holds the extreme of every fourth element, so the four lanes still have to be
        // compared.
        d[0] = std::min(std::min(low[0], low[1]), std::min(low[2], low[3]));
        d[1] = std::max(std::max(high[0], high[1]), std::max(high[2], high[3]));
    });
}

BENCH(zolsMinMax_32s, lengths) {
    auto x = data<int32_t>(n, -2e9, 2e9), d = data<int32_t>(2);
    ours([=](auto* minMax) { return [=] { minMax(x, int(n), d, d + 1); }; });
    rival("loop", [=] {
        int32_t low = x[0], high = x[0];
        // Two independent choices instead of an else between them, so each can become a plain
        // minimum or maximum of vectors.
        for (size_t i = 0; i < n; ++i) low = x[i] < low ? x[i] : low, high = x[i] > high ? x[i] : high;
        d[0] = low, d[1] = high;
    });
}

BENCH(zolsMaxIndx_32f, lengths) {
    auto x = data<float>(n), d = data<float>(1);
    auto at = data<int32_t>(1);
    ours([=](auto* maxIndx) { return [=] { maxIndx(x, int(n), d, at); }; });
    rival("loop", [=] {  // of parts, then a search in the one that had it
        // Start of the part that holds the largest value so far. It stays 0 if nothing exceeds
        // x[0].
        size_t part = 0;
        *d = x[0];
        // 500 is a multiple of 4, as most requires, and so is what remains of the lengths used
        // here. With the maximum at 730, part becomes 500 and find takes 230 more steps to reach
        // it. The exact comparison in find works because *d is a copy of an element, and the
        // strict > keeps the earliest part among equals.
        for (size_t i = 0; i < n; i += 500)
            if (float next = most(x + i, std::min<size_t>(500, n - i)); next > *d) *d = next, part = i;
        *at = int32_t(std::find(x + part, x + n, *d) - x);
    });
    // VOLK reports only the index and writes it unsigned, hence the cast. d is not touched.
    rival("VOLK", [=] { volk_32f_index_max_32u_u_sse4_1(reinterpret_cast<uint32_t*>(at), x, unsigned(n)); });
}

BENCH(zolsMaxAbsIndx_64f, lengths) {
    auto x = data<double>(n), d = data<double>(1);
    auto at = data<int32_t>(1);
    ours([=](auto* maxAbsIndx) { return [=] { maxAbsIndx(x, int(n), d, at); }; });
    // idamax compares absolute values and returns an index counted from 0, so the value is fetched
    // from x afterwards.
    rival("OpenBLAS", [=] { *d = x[*at = int32_t(cblas_idamax(int(n), x, 1))]; });
}

BENCH(zolsMinMaxIndx_16s, lengths) {
    auto x = data<int16_t>(n, -32768, 32767), d = data<int16_t>(2);
    auto at = data<int32_t>(2);
    // The results are passed in pairs: smallest value and its index, then largest value and its
    // index.
    ours([=](auto* minMaxIndx) { return [=] { minMaxIndx(x, int(n), d, at, d + 1, at + 1); }; });
    rival("std::minmax_element", [=] {
        // Among equal values this returns the first smallest but the last largest, which matters
        // here: 100000 samples cannot all differ in 16 bits.
        auto [low, high] = std::minmax_element(x, x + n);
        d[0] = *low, d[1] = *high, at[0] = int32_t(low - x), at[1] = int32_t(high - x);
    });
}

}  // namespace
