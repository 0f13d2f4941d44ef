// Haar wavelets: pairwise means and half-differences.
#include "core/checks.h"
#include "core/element.h"
#include "core/entry.h"
#include "core/exact.h"

namespace {

// A sample and half its distance to the next, so that the mean of large samples stays finite.
template <class T> void split(const T* src, size_t n, T* low, T* high) {
    const size_t pairs = n / 2;
    auto x = anywhere(src);
    auto l = anywhere(low), h = anywhere(high);
#pragma GCC ivdep
    for (size_t i = 0; i < pairs; ++i) {
        // Both samples are read before either result is written. The samples 3 and 7 give half =
        // 2, so low gets 5 and high gets 2.
        T a = x[2 * i], half = (x[2 * i + 1] - a) * T(0.5);
        l[i] = a + half, h[i] = half;
    }
    // The last sample of an odd length has no partner and goes into low unchanged, so low needs
    // room for one value more than high.
    if (n % 2) l[pairs] = x[n - 1];
}
template <class T> void join(const T* low, const T* high, T* dst, size_t n) {
    using V = Vec<T>;
    auto l = anywhere(low), h = anywhere(high);
    auto x = anywhere(dst);
    size_t i = 0;
    for (; i + V::lanes <= n / 2; i += V::lanes) {
        // Undoes split: a low of 5 and a high of 2 give 5 - 2 = 3 and 5 + 2 = 7. One register each
        // of low and high fills two of dst, with first and second in turn.
        V a = V::load(low + i), b = V::load(high + i), first = a - b, second = a + b;
        interleaveLow(first, second).store(dst + 2 * i);
        interleaveHigh(first, second).store(dst + 2 * i + V::lanes);
    }
    for (; i < n / 2; ++i) {
        T a = l[i], b = h[i];
        x[2 * i] = a - b, x[2 * i + 1] = a + b;
    }
    if (n % 2) x[n - 1] = l[n / 2];
}

// Sums and differences of 16 bits take 17; halving them is one more bit of scale.
void split(const int16_t* src, size_t n, int16_t* low, int16_t* high, int scaleFactor) {
    using V = Vec<int16_t>;
    auto x = anywhere(src);
    auto l = anywhere(low), h = anywhere(high);
    // The added 1 is the halving: at a scaleFactor of 0, the samples 3 and 7 give (3 + 7) / 2 = 5
    // and (7 - 3) / 2 = 2. The clamp comes first because adding 1 to the largest int would
    // overflow.
    withScale<int16_t, 16>(std::clamp(scaleFactor, -64, 64) + 1, [=](auto rule) {
        size_t i = 0;
        for (; i + V::lanes <= n / 2; i += V::lanes) {
            V first = V::load(src + 2 * i), next = V::load(src + 2 * i + V::lanes);
            V a = evens(first, next), b = odds(first, next);
            rule(Sum(a, b)).store(low + i), rule(Difference(b, a)).store(high + i);
        }
        for (; i < n / 2; ++i) {
            int a = x[2 * i], b = x[2 * i + 1];
            l[i] = saturate<int16_t>(rule(a + b)), h[i] = saturate<int16_t>(rule(b - a));
        }
        // The rule halves here too, so the lone sample is doubled first, in int, where twice a
        // 16-bit value fits. At a scaleFactor of 0 it comes out unchanged.
        if (n % 2) l[n / 2] = saturate<int16_t>(rule(2 * int(x[n - 1])));
    });
}
void join(const int16_t* low, const int16_t* high, int16_t* dst, size_t n, int scaleFactor) {
    using V = Vec<int16_t>;
    auto l = anywhere(low), h = anywhere(high);
    auto x = anywhere(dst);
    const size_t whole = n / 2 / V::lanes * V::lanes;
    // Unlike in split, no 1 is added to the scale: the difference and sum of a mean and a
    // half-difference are already the two samples.
    withScale<int16_t, 16>(scaleFactor, [=](auto rule) {
        size_t i = 0;
        for (; i < whole; i += V::lanes) {
            V a = V::load(low + i), b = V::load(high + i), first = rule(Difference(a, b)), second = rule(Sum(a, b));
            interleaveLow(first, second).store(dst + 2 * i);
            interleaveHigh(first, second).store(dst + 2 * i + V::lanes);
        }
        for (; i < n / 2; ++i) {
            int a = l[i], b = h[i];
            x[2 * i] = saturate<int16_t>(rule(a - b)), x[2 * i + 1] = saturate<int16_t>(rule(a + b));
        }
        // Not doubled as in split, because this rule contains no halving.
        if (n % 2) x[n - 1] = saturate<int16_t>(rule(int(l[n / 2])));
    });
}

// `scaleFactor` is what integers have besides.
template <class T, class... Scale>
ZolResult forward(const T* src, int len, T* low, T* high, Scale... scaleFactor) {
    // Comes before the cast to size_t, which would turn a negative length into a huge count.
    // Without a scaleFactor the call below picks the split for floating types, with one that for
    // 16 bits.
    if (ZolResult bad = firstError(pointers(src, low, high), length(len))) return bad;
    split(src, size_t(len), low, high, scaleFactor...);
    return zolOk;
}
template <class T, class... Scale>
ZolResult inverse(const T* low, const T* high, T* dst, int len, Scale... scaleFactor) {
    if (ZolResult bad = firstError(pointers(low, high, dst), length(len))) return bad;
    join(low, high, dst, size_t(len), scaleFactor...);
    return zolOk;
}

}  // namespace

#define HAAR(forwardName, inverseName, T) \
    ENTRY(ZolResult, forwardName)(const T* pSrc, int len, T* pDstLow, T* pDstHigh) { \
        return forward(pSrc, len, pDstLow, pDstHigh); \
    } \
    ENTRY(ZolResult, inverseName)(const T* pSrcLow, const T* pSrcHigh, T* pDst, int len) { \
        return inverse(pSrcLow, pSrcHigh, pDst, len); \
    }
HAAR(zolsWTHaarFwd_32f, zolsWTHaarInv_32f, float)
HAAR(zolsWTHaarFwd_64f, zolsWTHaarInv_64f, double)

ENTRY(ZolResult, zolsWTHaarFwd_16s_Sfs)
(const int16_t* pSrc, int len, int16_t* pDstLow, int16_t* pDstHigh, int scaleFactor) {
    return forward(pSrc, len, pDstLow, pDstHigh, scaleFactor);
}
ENTRY(ZolResult, zolsWTHaarInv_16s_Sfs)
(const int16_t* pSrcLow, const int16_t* pSrcHigh, int16_t* pDst, int len, int scaleFactor) {
    return inverse(pSrcLow, pSrcHigh, pDst, len, scaleFactor);
}
