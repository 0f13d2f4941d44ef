// The median filter: each output is the median of the samples up to its own, the past ones from a delay line.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/memory.h"
#include "sort/keys.h"
#include "sort/median.h"

namespace {

// The m - 1 samples before src, and where to leave the last m - 1 of all: read first, then written, since both lines
// may be one array.
template <class F> struct DelayLines {
    const F* before;  // null: as many times the first sample
    F* after;         // may be null

    // Writes the past samples to `to`, converted, and leaves the last ones of all.
    template <class P, class Convert> void pass(const F* src, size_t len, size_t past, P* to, Convert convert) const {
        const size_t fresh = std::min(len, past), kept = past - fresh;
        const F first = *anywhere(src);
        for (size_t i = 0; i < past; ++i) to[i] = convert(before ? anywhere(before)[i] : first);
        if (!after) return;
        before ? move(before + fresh, after, kept) : fill(first, after, kept);
        copy(src + (len - fresh), after + kept, fresh);
    }
};

// From the end to the beginning, so that dst may be src.
template <size_t m, class F> void ofFew(const F* src, F* dst, size_t len, DelayLines<F> lines) {
    using V = Vec<F>;
    constexpr size_t lanes = V::lanes, past = m - 1;
    F line[past], e[2 * (past + lanes)] = {}, y[past + 2 * lanes];
    lines.pass(src, len, past, line, [](F x) { return x; });
    auto medianAt = [](const F* newest) __attribute__((always_inline)) {
        V x[m];
#pragma GCC unroll 9
        for (size_t k = 0; k < m; ++k) x[k] = V::load(newest + k - past);
        return medianOf<m>(x);
    };
    const size_t head = len < past + lanes ? len : past + (len - past) % lanes;  // windows that reach into the line
    copy(line, e, past), copy(src, e + past, head);
    for (size_t i = len; i > head; i -= lanes) medianAt(src + i - lanes).store(dst + i - lanes);
    for (size_t i = 0; i < head; i += lanes) medianAt(e + past + i).store(y + i);
    copy(y, dst, head);
}

// On keys of type T, at least as wide as the samples.
template <class T, class F> struct OnKeys {
    static T in(F x) {
        if constexpr (std::is_floating_point_v<F>) return keyOf(x);
        else return T(x);
    }
    static F out(T k) {
        if constexpr (std::is_floating_point_v<F>) return sampleOf<F>(k);
        else return F(k);
    }
    static void allIn(const F* from, size_t n, T* to) {
        for (size_t i = 0; i < n; ++i) to[i] = in(anywhere(from)[i]);
    }
    static void allOut(const T* from, size_t n, F* to) {
        for (size_t i = 0; i < n; ++i) anywhere(to)[i] = out(from[i]);
    }

    template <size_t B> static void ofSome(const F* src, F* dst, size_t len, size_t m, DelayLines<F> lines) {
        constexpr size_t group = Vec<T>::lanes * B, step = std::max<size_t>(group, 512);
        const size_t past = m - 1;
        T e[2 * B - 2 + step + 2 * Vec<T>::lanes] = {}, y[step];
        lines.pass(src, len, past, e, in);
        for (size_t i = 0; i < len; i += step) {
            const size_t n = std::min(step, len - i);
            allIn(src + i, n, e + past);
            shortMedians<B>(e, m, y, n);
            allOut(y, n, dst + i);
            if (n == step) std::memmove(e, e + step, past * sizeof(T));
        }
    }

    static void ofMany(const F* src, F* dst, size_t len, size_t m, DelayLines<F> lines, uint8_t* buffer) {
        constexpr size_t group = 128 * Vec<T>::lanes;
        const size_t past = m - 1;
        T* line = Memory(buffer, 16).take<T>(past);
        T fresh[group + Vec<T>::lanes] = {}, y[group];
        lines.pass(src, len, past, line, in);
        for (size_t i = 0; i < len; i += group) {
            const size_t n = std::min(group, len - i);
            allIn(src + i, n, fresh);
            longMedians(line, fresh, m, line + past, y);
            allOut(y, n, dst + i);
            if (n < group) break;
            const size_t kept = past > group ? past - group : 0, added = past - kept;
            std::memmove(line, line + (past - kept), kept * sizeof(T));
            std::memcpy(line + kept, fresh + group - added, added * sizeof(T));
        }
    }
};

template <class F>
ZolResult filter(const F* src, F* dst, int length, int mask, const F* before, F* after, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(src, dst), ::length(length), require(mask >= 1, zolErrBadMaskSize),
                                   pointers(buffer))) return bad;
    const size_t len = size_t(length), m = size_t(mask - (mask % 2 == 0));
    const ZolResult status = mask % 2 ? zolOk : zolWarnEvenMask;
    const DelayLines<F> lines = {before, after};
    // The 16 lanes of bytes don't fit blocks of 8 windows, nor the sort that long masks need.
    using Narrow = std::conditional_t<std::is_integral_v<F>, F, typename IntOf<sizeof(F)>::type>;
    using Wide = std::conditional_t<sizeof(F) == 1, int16_t, Narrow>;
    if (m == 1) copy(src, dst, len);
    else if (m == 3) ofFew<3>(src, dst, len, lines);
    else if (m == 5) ofFew<5>(src, dst, len, lines);
    else if (m == 7) ofFew<7>(src, dst, len, lines);
    else if (m == 9) ofFew<9>(src, dst, len, lines);
    else if (m < 16) OnKeys<Wide, F>::template ofSome<8>(src, dst, len, m, lines);
    else if (m < 32) OnKeys<Narrow, F>::template ofSome<16>(src, dst, len, m, lines);
    else if (m < 64) OnKeys<Narrow, F>::template ofSome<32>(src, dst, len, m, lines);
    else if (m < 128) OnKeys<Narrow, F>::template ofSome<64>(src, dst, len, m, lines);
    else if (m < 256) OnKeys<Narrow, F>::template ofSome<128>(src, dst, len, m, lines);
    else OnKeys<Wide, F>::ofMany(src, dst, len, m, lines, buffer);
    return status;
}

}  // namespace

ENTRY(ZolResult, zolsFilterMedianGetBufferSize)(int maskSize, DataType dataType, int* pBufferSize) {
    const bool known =
        dataType == dt8u || dataType == dt16s || dataType == dt32s || dataType == dt32f || dataType == dt64f;
    const int64_t bytes = 16 * (int64_t(maskSize) - (maskSize % 2 == 0));
    if (ZolResult bad = firstError(pointers(pBufferSize), require(maskSize >= 1, zolErrBadMaskSize),
                                   require(known, zolErrBadDataType), require(bytes <= INT32_MAX, zolErrSizeOverflow)))
        return bad;
    *pBufferSize = int(bytes);
    return maskSize % 2 ? zolOk : zolWarnEvenMask;
}

#define FILTER_MEDIAN(name, inPlace, T) \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, T* pDst, int len, int maskSize, const T* pDlySrc, T* pDlyDst, \
                                      uint8_t* pBuffer) { \
        return filter(pSrc, pDst, len, maskSize, pDlySrc, pDlyDst, pBuffer); \
    } \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(T* pSrcDst, int len, int maskSize, const T* pDlySrc, T* pDlyDst, \
                                         uint8_t* pBuffer) { \
        return name(pSrcDst, pSrcDst, len, maskSize, pDlySrc, pDlyDst, pBuffer); \
    }
FILTER_MEDIAN(zolsFilterMedian_8u, zolsFilterMedian_8u_I, uint8_t)
FILTER_MEDIAN(zolsFilterMedian_16s, zolsFilterMedian_16s_I, int16_t)
FILTER_MEDIAN(zolsFilterMedian_32s, zolsFilterMedian_32s_I, int32_t)
FILTER_MEDIAN(zolsFilterMedian_32f, zolsFilterMedian_32f_I, float)
FILTER_MEDIAN(zolsFilterMedian_64f, zolsFilterMedian_64f_I, double)
