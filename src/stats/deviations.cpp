// Standard deviations, and means with them.
#include <cmath>

#include "core/checks.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "stats/scaled.h"
#include "stats/sums.h"

namespace {

struct Spread {
    double mean, deviation;
};
// From n² times the variance of n numbers: n · squares - sum².
double deviation(double variance, double n) { return std::sqrt((variance < 0 ? 0 : variance) / (n * (n - 1))); }

// Added up in lanes of A, floats in short parts. Beside a large mean the variance loses its digits: then squares are
// added up again, of x less the mean, and once more if rounding has moved that away from nearly constant data.
template <class A, class S> Spread spread(size_t n, const S* x) {
    constexpr size_t room = sizeof(A) == 4 ? 1024 : 32768;
    const double count = double(n);
    struct Sums {
        double sum, squares;  // these n times
        double variance() const { return squares - sum * sum; }
    };
    auto found = [=](auto sums) { return Sums{flat(sums.a), flat(sums.b) * count}; };
    auto around = [=](S origin, double unit) __attribute__((noinline)) {
        const RoundsToNearest mode;
        auto moved = [o = Vec<A>(A(origin / unit)), part = Vec<A>(A(1 / unit))](Vec<A> x) {
            return x = x * part - o, Two{x, x * x};
        };
        return found(sumOfBlocks<16 / sizeof(S), room>(n, inLanes<A>(moved), origin, x));
    };
    Sums all = found(sumOf<A, room>(n, [](Vec<A> x) { return Two{x, x * x}; }, x));
    const double mean = all.sum / count;
    // Overflowed squares are infinite, or the largest number where the caller rounds towards zero. So are doubles that
    // overflow when multiplied by the count.
    if (all.squares >= std::numeric_limits<A>::max() * (sizeof(A) == 4 ? count : 1)) {
        if constexpr (sizeof(A) == 4) return spread<double>(n, x);
        constexpr double unit = 0x1p600;
        return {mean, deviation(around(anywhere(x)[0], unit).variance(), count) * unit};
    }
    S origin = S(mean);
    for (int i = 0; i < 2 && all.variance() < all.squares / 1000; ++i)
        all = around(origin, 1), origin = S(origin + all.sum / count);
    return {mean, deviation(all.variance(), count)};
}
Spread spread(size_t n, const int16_t* x) {
    auto sums = sumOf<int16_t>(n, [](Vec<int16_t> x) {
        return Two{multiplyAddPairs(x, Vec<int16_t>(1)), pairSums(multiplyAddPairs(x, x))};
    }, x);
    int64_t sum = flat(sums.a), squares = flat(sums.b);
    __int128 variance = __int128(squares) * int64_t(n) - __int128(sum) * sum;
    return {double(sum) / double(n), deviation(double(variance), double(n))};
}

ZolResult twoOrMore(int len) { return require(len > 1, zolErrBadLength); }

}  // namespace

ENTRY(ZolResult, zolsStdDev_32f)(const float* pSrc, int len, float* pStdDev, AlgHint hint) {
    if (ZolResult bad = firstError(pointers(pSrc, pStdDev), twoOrMore(len))) return bad;
    double found = hint == hintFast ? spread<float>(size_t(len), pSrc).deviation : NAN;
    if (std::isnan(found)) found = spread<double>(size_t(len), pSrc).deviation;
    *pStdDev = float(found);
    return zolOk;
}
ENTRY(ZolResult, zolsStdDev_64f)(const double* pSrc, int len, double* pStdDev) {
    if (ZolResult bad = firstError(pointers(pSrc, pStdDev), twoOrMore(len))) return bad;
    *pStdDev = spread<double>(size_t(len), pSrc).deviation;
    return zolOk;
}
#define WITH_MEAN(name, T) \
    ENTRY(ZolResult, name)(const T* pSrc, int len, T* pMean, T* pStdDev) { \
        if (ZolResult bad = firstError(pointers(pSrc, pMean, pStdDev), twoOrMore(len))) return bad; \
        Spread found = spread<double>(size_t(len), pSrc); \
        *pMean = T(found.mean), *pStdDev = T(found.deviation); \
        return zolOk; \
    }
WITH_MEAN(zolsMeanStdDev_32f, float)
WITH_MEAN(zolsMeanStdDev_64f, double)

#define SCALED(name, withMean, D) \
    ENTRY(ZolResult, name)(const int16_t* pSrc, int len, D* pStdDev, int scaleFactor) { \
        if (ZolResult bad = firstError(pointers(pSrc, pStdDev), twoOrMore(len))) return bad; \
        *pStdDev = limited<D>(spread(size_t(len), pSrc).deviation, scaleFactor); \
        return zolOk; \
    } \
    ENTRY(ZolResult, withMean)(const int16_t* pSrc, int len, D* pMean, D* pStdDev, int scaleFactor) { \
        if (ZolResult bad = firstError(pointers(pSrc, pMean, pStdDev), twoOrMore(len))) return bad; \
        Spread found = spread(size_t(len), pSrc); \
        *pMean = limited<D>(found.mean, scaleFactor), *pStdDev = limited<D>(found.deviation, scaleFactor); \
        return zolOk; \
    }
SCALED(zolsStdDev_16s32s_Sfs, zolsMeanStdDev_16s32s_Sfs, int32_t)
SCALED(zolsStdDev_16s_Sfs, zolsMeanStdDev_16s_Sfs, int16_t)
