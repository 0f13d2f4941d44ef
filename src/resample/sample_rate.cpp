// Upsampling by zeros between the samples, and downsampling by leaving samples out.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/pick.h"

namespace {

// The phase is read here only after the pointers have passed, so this last test has to stand apart
// from the ones above it.
ZolResult check(const void* src, const void* dst, const int* dstLen, int len, int factor, const int* phase) {
    if (ZolResult bad = firstError(pointers(src, dst, dstLen, phase), length(len),
                                   require(factor >= 1, zolErrBadSampleFactor))) return bad;
    return require(*phase >= 0 && *phase < factor, zolErrBadSamplePhase);
}

// Copies bytes, so that the bits of a sample arrive unchanged, whatever its type.
template <class T> void copyOne(const T* from, T* to) { std::memcpy(static_cast<void*>(to), from, sizeof(T)); }

// By 2, pairs of samples are what complex samples are to their parts.
template <size_t bytes> struct ByTwo;
// The key is the size of a sample, not its type: complex samples of two 16-bit parts move as
// floats. Nothing is calculated with them, so only the size matters. Samples of 16 bytes have no
// entry, so both users test the size first.
template <> struct ByTwo<2> { using Sample = int16_t; using Complex = Cplx16s; };
template <> struct ByTwo<4> { using Sample = float; using Complex = Cplx32f; };
template <> struct ByTwo<8> { using Sample = double; using Complex = Cplx64f; };

// Sample k goes to k * factor + phase: by 3 with phase 1, a and b become 0 a 0 0 b 0. Each sample
// fills a whole group of outputs, so the phase also holds for the next block and stays as it is.
template <class T> ZolResult up(const T* src, int len, T* dst, int* dstLen, int factor, const int* phase) {
    if (ZolResult bad = check(src, dst, dstLen, len, factor, phase)) return bad;
    const size_t n = size_t(len), step = size_t(factor), at = size_t(*phase);
    // Both factors are below 2^31, so the product can't wrap in 64 bits. On this error `dstLen` is
    // not written.
    if (n * step > INT32_MAX) return zolErrSizeOverflow;
    *dstLen = int(n * step);
    if (step == 1) return copy(src, dst, n), zolOk;
    if constexpr (sizeof(T) < 16)
        if (step == 2) [[likely]] {  // or g++ wouldn't align its loops
            using Sample = typename ByTwo<sizeof(T)>::Sample;
            using Complex = typename ByTwo<sizeof(T)>::Complex;
            constexpr size_t N = 16 / sizeof(T);
            pick<0, 1>(int(at), [=](auto at) {
                auto spread = [=](const Block<Sample, N>& x) {
                    Vec<Sample> none(Sample(0)), first = at ? none : x.v[0], second = at ? x.v[0] : none;
                    return Block<Complex, N>{interleaveLow(first, second), interleaveHigh(first, second)};
                };
                eachBlock<N>(n, spread, reinterpret_cast<Complex*>(dst), reinterpret_cast<const Sample*>(src));
            });
            return zolOk;
        }
    // In parts whose zeros are still in the first-level cache when the samples come.
    const size_t part = std::max<size_t>(1, 16384 / (step * sizeof(T)));
    // A part is counted in input samples: floats by 4 give 16384 / 16 = 1024 of them. The lower
    // bound of 1 keeps the loop moving when a single group is larger than that.
    for (size_t i = 0; i < n; i += part) {
        const size_t some = std::min(part, n - i);
        zero(dst + i * step, some * step);
        // Must follow the zeros, which would otherwise erase the samples.
        for (size_t k = i; k < i + some; ++k) copyOne(src + k, dst + k * step + at);
    }
    return zolOk;
}

template <class T> ZolResult down(const T* src, int len, T* dst, int* dstLen, int factor, int* phase) {
    if (ZolResult bad = check(src, dst, dstLen, len, factor, phase)) return bad;
    const size_t n = size_t(len), step = size_t(factor), at = size_t(*phase);
    // Rounded up: 10 samples by 3 from phase 1 give (9 + 2) / 3 = 3 outputs, from 1, 4 and 7. The
    // next would be 10, so the new phase is 1 + 9 - 10 = 0. If the phase lies behind the block,
    // nothing is taken and the phase drops by n; the test also keeps the unsigned n - at from
    // wrapping.
    const size_t count = at < n ? (n - at + step - 1) / step : 0;
    *dstLen = int(count), *phase = int(at + count * step - n);
    if (step == 1) return copy(src, dst, n), zolOk;
    size_t k = 0;
    if constexpr (sizeof(T) < 16)
        if (step == 2 && n >= 2) {
            using Sample = typename ByTwo<sizeof(T)>::Sample;
            using Complex = typename ByTwo<sizeof(T)>::Complex;
            constexpr size_t N = 16 / sizeof(T);
            // Whole pairs only. With odd n and phase 0 the last sample is left to the loop below.
            k = n / 2;
            pick<0, 1>(int(at), [=](auto at) {
                auto take = [=](const Block<Complex, N>& x) {
                    return Block<Sample, N>{at ? odds(x.v[0], x.v[1]) : evens(x.v[0], x.v[1])};
                };
                eachBlock<N>(k, take, reinterpret_cast<Sample*>(dst), reinterpret_cast<const Complex*>(src));
            });
        }
    for (; k < count; ++k) copyOne(src + at + k * step, dst + k);
    return zolOk;
}

}  // namespace

#define SAMPLE(upName, downName, T) \
    ENTRY(ZolResult, upName)(const T* pSrc, int len, T* pDst, int* pDstLen, int factor, int* pPhase) { \
        return up(pSrc, len, pDst, pDstLen, factor, pPhase); \
    } \
    ENTRY(ZolResult, downName)(const T* pSrc, int len, T* pDst, int* pDstLen, int factor, int* pPhase) { \
        return down(pSrc, len, pDst, pDstLen, factor, pPhase); \
    }
SAMPLE(zolsSampleUp_16s, zolsSampleDown_16s, int16_t)
SAMPLE(zolsSampleUp_16sc, zolsSampleDown_16sc, Cplx16s)
SAMPLE(zolsSampleUp_32f, zolsSampleDown_32f, float)
SAMPLE(zolsSampleUp_32fc, zolsSampleDown_32fc, Cplx32f)
SAMPLE(zolsSampleUp_64f, zolsSampleDown_64f, double)
SAMPLE(zolsSampleUp_64fc, zolsSampleDown_64fc, Cplx64f)
