// One value of a spectrum, at any frequency: the sum of x[n] exp(-2πi f n). Blocks of 64 samples meet a table of 64
// turns, and their sums are joined in double precision: errors don't grow with the length, as those of a recurrence do.
#include <numbers>

#include "core/checks.h"
#include "core/complex.h"
#include "core/convert.h"
#include "core/entry.h"
#include "core/scalar.h"

namespace {

constexpr int block = 64, stretch = 64 * block;

// exp(-2πi f n), exact to the last bit however large n is: whole turns overflow before anything is rounded.
Cplx64f turnAt(double f, int64_t n) {
    if (f != f) return {f, f};
    auto turns = (unsigned __int128)(f * 0x1p96) * uint64_t(n) >> 32;
    return pointAt(-std::numbers::pi * 0x1p-63 * double(int64_t(turns)));  // within half a turn
}

// The turns of a block's first `count` samples, as factors of type T, and so many more that they fill two registers.
template <class T> struct BlockTurns {
    alignas(16) T re[block], im[block];

    BlockTurns(double f, int64_t count) {
        Cplx64f turn[block], step = turnAt(f, 1);
        // A NaN stays one, even for a single sample. Stored at once, as it is read.
        Vec<double>(1 + 0 * f, 0).store(parts(turn));
        int known = 1;
        for (; known < block && known < std::max<int64_t>(count, 8); known *= 2, step = step * step) {
            if (known == 8) step = turnAt(f, known);  // squares double the error
            for (int i = 0; i < known; ++i) turn[known + i] = turn[i] * step;
        }
        for (int i = 0; i < known; ++i) re[i] = T(turn[i].re), im[i] = T(turn[i].im);
    }
};

// The sum of up to 64 samples times their turns. Zeros must follow them up to a multiple of two registers.
template <bool complex, class T, class S> Cplx64f blockSum(const S* x, int count, const BlockTurns<T>& turns) {
    using V = Vec<T>;
    constexpr int N = V::lanes, width = complex ? 2 : 1;
    V re[2] = {T(0), T(0)}, im[2] = {T(0), T(0)};  // two chains each
    for (int i = 0; i < count; i += 2 * N) {
        auto samples = widened<T>(Block<S, 2 * N * width>::load(x + i * width));
#pragma GCC unroll 2
        for (int k = 0; k < 2; ++k) {
            V c = V::load(turns.re + i + k * N), s = V::load(turns.im + i + k * N);
            if constexpr (complex) {
                V a = evens(samples[2 * k], samples[2 * k + 1]), b = odds(samples[2 * k], samples[2 * k + 1]);
                re[k] = re[k] + (a * c - b * s), im[k] = im[k] + (a * s + b * c);
            } else {
                re[k] = re[k] + samples[k] * c, im[k] = im[k] + samples[k] * s;
            }
        }
    }
    auto total = [](V v) {
        if constexpr (N == 4) return double(v[0] + v[1]) + double(v[2] + v[3]);
        else return v[0] + v[1];
    };
    return {total(re[0] + re[1]), total(im[0] + im[1])};
}

// Sums within a block are formed in T.
template <class T, class S> Cplx64f spectralValue(const S* src, int64_t len, double f) {
    constexpr int width = isComplex<S> ? 2 : 1;
    const BlockTurns<T> turns(f, len);
    const Cplx64f step = len > block ? turnAt(f, block) : Cplx64f();
    Cplx64f total = {0, 0}, at = {1, 0};
    auto x = parts(src);
    for (int64_t n = 0; n < len; n += block, x += block * width) {
        if (n && n % stretch == 0) at = turnAt(f, n);  // before the errors of the products add up
        int count = int(std::min<int64_t>(len - n, block));
        Cplx64f sum;
        if (count == block) {
            sum = blockSum<isComplex<S>>(x, block, turns);
        } else {
            alignas(16) T copied[block * width] = {};
            eachBlock<perBlock<Part<S>, T>>(size_t(count * width), [](auto y) { return widened<T>(y); }, copied, x);
            sum = blockSum<isComplex<S>>(copied, count, turns);
        }
        total = total + sum * at, at = at * step;
    }
    return total;
}

// The sum of exp(-2πi f n) for n = first to len - 1.
Cplx64f sumOfTurns(double f, int64_t first, int64_t len) {
    double count = double(len - first), whole = turnAt(f / 2, len - first).im, one = turnAt(f / 2, 1).im;
    Cplx64f middle = turnAt(f / 2, first + len - 1);
    double size = one == 0 ? count : whole / one;
    return {middle.re * size, middle.im * size};
}

template <class S> void store(const S* src, int64_t len, double f, Cplx64f* to) {
    Cplx64f sum = spectralValue<double>(src, len, f), turn = turnAt(f, len);
    sum = sum * Cplx64f{turn.re, -turn.im};
    anywhere(parts(to))[0] = sum.re, anywhere(parts(to))[1] = sum.im;
}
template <class S> void store(const S* src, int64_t len, double f, Cplx32f* to) {
    Cplx64f sum = spectralValue<float>(src, len, f);
    if constexpr (!isComplex<S>) {  // all samples have this imaginary part, but the first of an odd number
        constexpr double offset = 1e-7f;
        Cplx64f turns = sumOfTurns(f, len % 2, len);
        sum = sum + Cplx64f{-offset * turns.im, offset * turns.re};
    }
    anywhere(parts(to))[0] = float(sum.re), anywhere(parts(to))[1] = float(sum.im);
}
template <class S> void store(const S* src, int64_t len, double f, Cplx16s* to, int scaleFactor) {
    Cplx64f sum = spectralValue<float>(src, len, f);
    toIntegers(parts(&sum), parts(to), 2, roundNearest, scaleFactor);
}

ZolResult check(const void* src, int len, const void* to, double f) {
    return firstError(pointers(src, to), length(len), require(!(f < 0 || f >= 1), zolErrBadRelFrequency));
}

}  // namespace

#define GOERTZEL(name, S, D, F)                                                            \
    ENTRY_WITH_CALLS(ZolResult, name)(const S* pSrc, int len, D* pVal, F rFreq) {          \
        if (ZolResult bad = check(pSrc, len, pVal, rFreq)) return bad;                     \
        store(pSrc, len, rFreq, pVal);                                                     \
        return zolOk;                                                                      \
    }
#define GOERTZEL_SCALED(name, S)                                                                             \
    ENTRY_WITH_CALLS(ZolResult, name)(const S* pSrc, int len, Cplx16s* pVal, float rFreq, int scaleFactor) { \
        if (ZolResult bad = check(pSrc, len, pVal, rFreq)) return bad;                                       \
        store(pSrc, len, rFreq, pVal, scaleFactor);                                                          \
        return zolOk;                                                                                        \
    }
GOERTZEL(zolsGoertz_64f, double, Cplx64f, double)
GOERTZEL(zolsGoertz_64fc, Cplx64f, Cplx64f, double)
GOERTZEL(zolsGoertz_32f, float, Cplx32f, float)
GOERTZEL(zolsGoertz_32fc, Cplx32f, Cplx32f, float)
GOERTZEL_SCALED(zolsGoertz_16s_Sfs, int16_t)
GOERTZEL_SCALED(zolsGoertz_16sc_Sfs, Cplx16s)
