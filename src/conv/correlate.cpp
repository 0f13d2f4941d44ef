// Correlation of a signal with another, or with itself.
#include "conv/arguments.h"
#include "conv/few_lags.h"
#include "core/entry.h"
#include "core/flip.h"
#include "filter/slide_over.h"

namespace {

// A signal as taps for the other one: conjugated, if complex.
template <class T> auto asTaps(const T* x) {
    // Only the pointer's type changes and no sample is copied, so x must outlive the result.
    if constexpr (isComplex<T>) return reinterpret_cast<const Conjugated<T>*>(x);
    else return x;
}
// The exclusive or with -0 flips the sign bit of each imaginary part, and the zero bits leave the
// real parts alone: 3 + 4i becomes 3 - 4i.
template <class T> Vec<Part<T>> conjugate(Vec<Part<T>> v) {
    if constexpr (isComplex<T>) return v ^ repeated(T{0, -0.f});
    else return v;
}

// --- Normalisation.
template <class T> void multiply(T* y, ptrdiff_t n, Part<T> factor) {
    // A complex sample counts as two numbers here, so n of them make 2n parts, all scaled in place
    // by the same real factor.
    eachVec(size_t(n) * sizeof(T) / sizeof(Part<T>), [=](Vec<Part<T>> v) { return v * factor; }, parts(y), parts(y));
}
// y[i] / (first + i * step)
template <class T> void divide(T* y, ptrdiff_t n, ptrdiff_t first, int step) {
    // Both parts of a complex sample are divided by the same number. Callers must keep first + i *
    // step away from 0 for all n outputs.
    constexpr int numbers = sizeof(T) / sizeof(Part<T>);
    auto number = anywhere(parts(y));
    for (int i = 0; i < int(n); ++i)
        for (int k = 0; k < numbers; ++k) number[size_t(i) * numbers + k] /= Part<T>(int(first) + i * step);
}

// The direct method: dst[i] = sum of conj(x[m]) y[m + lag + i], n lags. Single precision can't add up millions of
// products one by one, so long sums are made of pieces, which are added in double precision.
template <class T>
void correlateDirectly(const T* x, ptrdiff_t len1, const T* y, ptrdiff_t len2, ptrdiff_t lag, T* dst, ptrdiff_t n) {
    constexpr ptrdiff_t piece = 2048, lags = 256;
    // No sum has more products than the shorter signal has samples, so up to 2048 a single pass is
    // enough.
    if (std::min(len1, len2) <= piece) return slideOver<1>(asTaps(x), len1, y, len2, lag, dst, n);
    // Going by 256 lags at a time bounds the two arrays on the stack, whatever n is.
    for (ptrdiff_t i = 0; i < n; i += lags) {
        const ptrdiff_t some = std::min(lags, n - i);
        const size_t numbers = size_t(some) * sizeof(T) / sizeof(Part<T>);
        T sums[lags];
        double totals[lags * sizeof(T) / sizeof(Part<T>)]{};
        // x is cut into pieces, 5000 samples into 2048, 2048 and 904. The piece that begins at
        // x[m] meets y from m + lag + i on, hence the m in the lag below; without it the pieces
        // would add up products of different lags.
        for (ptrdiff_t m = 0; m < len1; m += piece) {
            slideOver<1>(asTaps(x + m), std::min(piece, len1 - m), y, len2, lag + m + i, sums, some);
            each(numbers, [](double a, Part<T> b) { return a + b; }, totals, totals, parts(sums));
        }
        // The totals are rounded to the precision of the output just once, after the last piece.
        each(numbers, [](double a) { return Part<T>(a); }, parts(dst + i), totals);
    }
}

// --- Autocorrelation.
template <class T> inline constexpr int autoByFftFrom = std::is_same_v<T, Cplx32f> ? 152 : isComplex<T> ? 368 : 856;

// Shared by the correlation and its size query. Both must pass the smaller of signal length and
// output length as lags, or they could disagree about the method and the buffer.
template <class T> bool autoByFft(int algType, int lags) {
    return methodOf(algType) == methodFFT || (methodOf(algType) == methodAuto && lags >= autoByFftFrom<T>);
}
// Twice the length leaves at least as many zeros as samples, so that lags 0 to length - 1 don't
// wrap around. A length of 1000 gives order 11, blocks of 2048.
constexpr int autoOrder(int64_t length) { return orderFor(2 * length); }
template <class T> inline constexpr int autoBlocks = isComplex<T> ? 2 : 1;  // a part of the interface; one would do

template <class T> ZolResult autoCorrelateByFft(const T* x, int length, T* y, ptrdiff_t lags, uint8_t* buffer) {
    const int order = autoOrder(length);
    const ptrdiff_t size = ptrdiff_t(1) << order;
    int bytes;  // signals that the size query refuses are refused here, too, whatever smaller blocks could do
    if (ZolResult bad = FftWorkspace<T>::getSize(order, autoBlocks<T>, &bytes)) return bad;
    const Signal<T> signal{x, length};
    const int few = orderForLags(lags);
    // Small blocks are used only if they are at most a quarter of the large one: correlateInPieces
    // may take three, and three quarters still fit where the size query counts a single block for
    // real samples. With length 1000 and 100 lags, order is 11 and few is 9, so blocks of 512 do
    // the work.
    if (few < order - 1) return correlateInPieces(signal, signal, 0, y, lags, few, buffer);
    FftWorkspace<T> space;
    if (ZolResult bad = space.build(order, autoBlocks<T>, buffer)) return bad;
    T* block = space.blocks;
    if (ZolResult bad = Fft<T>::forward(signal.read(0, size, block), block, space.plan, space.work)) return bad;
    // The spectrum times its own conjugate: re * re + im * im, with an imaginary part that cancels
    // to 0. One block can be both factors and the sum, as each bin is read before it is written.
    correlateBins<false>(block, block, block, size_t(size));
    if (ZolResult bad = Fft<T>::inverse(block, block, space.plan, space.work)) return bad;
    copy(block, y, size_t(lags));
    return zolOk;
}

template <class T> ZolResult autoCorrelate(const T* x, int len, T* y, int dstLen, int algType, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(x, y, buffer), length(len), length(dstLen), method(algType))) return bad;
    // From lag len on the signal no longer meets itself. With len 5 and dstLen 8, five lags are
    // computed and the last three outputs become zeros.
    const int lags = std::min(len, dstLen);
    if (!autoByFft<T>(algType, lags)) correlateDirectly(x, len, x, len, 0, y, lags);
    else if (ZolResult bad = autoCorrelateByFft(x, len, y, lags, buffer)) return bad;
    zero(y + lags, size_t(dstLen - lags));
    // Lag i is a sum of len - i products. The biased form divides all by len, the unbiased one by
    // the true number: 4, 3, 2, 1 for len 4. As lags is at most len, the divisor never falls below
    // 1.
    if (normOf(algType) == normBiased) multiply(y, lags, 1 / Part<T>(len));
    if (normOf(algType) == normUnbiased) divide(y, lags, len, -1);
    // A normalisation that norm refuses is reported only here, when y has already been written.
    return norm(algType);
}

// --- Cross-correlation.

// The lags from `lag` on, n in all, at which the signals meet: [begin, end) of [0, n).
struct Window {
    // The order of these members matters, because the initialiser of end reads begin.
    ptrdiff_t begin, end;
    // Some m with 0 <= m < len1 and 0 <= m + lag + i < len2 exists just for 1 - len1 - lag <= i <
    // len2 - lag. For lengths 4 and 6, lag -5 and n = 12 that is [2, 11), all 9 lags there are.
    // Clamping end from begin up makes a window without overlap empty, never negative.
    Window(ptrdiff_t len1, ptrdiff_t len2, ptrdiff_t lag, ptrdiff_t n)
        : begin(std::clamp<ptrdiff_t>(1 - len1 - lag, 0, n)), end(std::clamp(len2 - lag, begin, n)) {}
    ptrdiff_t lags() const { return end - begin; }
};

template <class T> inline constexpr int crossDirectUpTo =
    std::is_same_v<T, float> ? 383 : std::is_same_v<T, Cplx32f> ? 255 : 511;

// An explicit method wins; otherwise the lags count in proportion to shorter / longer. 1000 lags
// of 1000 by 500 samples give 500: FFT for float, from 384 on, but direct for double, from 512 on.
// The product is taken in float, where it can't overflow as in int.
template <class T> bool crossByFft(int algType, ptrdiff_t lags, int longer, int shorter) {
    if (methodOf(algType) != methodAuto) return methodOf(algType) == methodFFT;
    return float(lags) * float(shorter) / float(longer) >= crossDirectUpTo<T> + 1;
}

template <class T>
ZolResult correlateByFft(const T* x, ptrdiff_t len1, const T* y, ptrdiff_t len2, ptrdiff_t lag, T* dst, ptrdiff_t n,
                         uint8_t* buffer) {
    const ConvolutionBlocks blocks(std::max(len1, len2), std::min(len1, len2));
    int bytes;  // as above
    if (ZolResult bad = FftWorkspace<T>::getSize(blocks.order, 2, &bytes)) return bad;
    // Blocks just large enough for n lags, but never larger than those the size query counted. If
    // they are smaller, three of them still fit in the room of its two.
    const int order = std::min(orderForLags(n), blocks.order);
    // Without overlap a single block holds the whole result, and correlateInPieces then takes each
    // signal as one piece. Only overlapping blocks of full order go on to the filter below.
    if (order < blocks.order || !blocks.overlap)
        return correlateInPieces(Signal<T>{x, len1}, Signal<T>{y, len2}, lag, dst, n, order, buffer);
    if (len1 > len2) {  // the shorter one is the filter; lags change their sign
        // Lag k of x with y is the conjugate of lag -k of y with x. Lags 3 to 6 (lag 3, n 4) thus
        // become -6 to -3, beginning at 1 - 3 - 4 = -6; they come out in reverse, so they are
        // flipped and conjugated. The inner call has the shorter signal first and can't get here
        // again.
        if (ZolResult bad = correlateByFft(y, len2, x, len1, 1 - lag - n, dst, n, buffer)) return bad;
        flip(dst, size_t(n));
        if (isComplex<T>)
            eachVec(size_t(n) * 2, [](Vec<Part<T>> v) { return conjugate<T>(v); }, parts(dst), parts(dst));
        return zolOk;
    }
    // Correlation is convolution with taps[j] = conj(x[len1 - 1 - j]). Lag k is then output k +
    // len1 - 1 of the whole convolution, which is 0 or more because the window begins no earlier
    // than lag 1 - len1.
    auto writeTaps = [=](T* to) { flip(x, to, size_t(len1), [](Vec<Part<T>> v) { return conjugate<T>(v); }); };
    return convolveByFft(Signal<T>{y, len2}, len1, writeTaps, lag + len1 - 1, dst, n, buffer);
}

// Divides n outputs by their numbers of products: 1, 2 … `shorter`, and down to 1 again. They begin `offset` lags
// behind the first at which signals of these lengths overlap.
template <class T> void divideByProducts(T* y, ptrdiff_t n, ptrdiff_t offset, int longer, int shorter) {
    // For lengths 6 and 4 the nine lags have 1, 2, 3, 4, 4, 4, 3, 2, 1 products. With offset 2 and
    // n = 7, rising is 1 (divided by 3), flat is 4 (three outputs divided by 4), and the rest
    // begins at 9 - 2 - 4 = 3. flat is an index where the middle part ends, not its length, and
    // the clamps empty the parts that a window misses.
    const ptrdiff_t all = ptrdiff_t(longer) + shorter - 1;
    const ptrdiff_t rising = std::clamp<ptrdiff_t>(shorter - 1 - offset, 0, n);
    const ptrdiff_t flat = std::clamp<ptrdiff_t>(longer - offset, rising, n);
    divide(y, rising, offset + 1, 1);
    multiply(y + rising, flat - rising, 1 / Part<T>(shorter));
    divide(y + flat, n - flat, all - offset - flat, -1);
}

template <class T>
ZolResult correlate(const T* x, int len1, const T* y, int len2, T* dst, int dstLen, int lag, int algType,
                    uint8_t* buffer) {
    // The buffer isn't checked here, since the direct method needs none and its size query answers
    // 0. On the FFT path a null one is refused by FftWorkspace::build, after the zeros outside the
    // window are written.
    if (ZolResult bad = firstError(pointers(x, y, dst), bothLengths(len1, len2), length(dstLen), method(algType)))
        return bad;
    const Window window(len1, len2, lag, dstLen);
    zero(dst, size_t(window.begin));
    zero(dst + window.end, size_t(dstLen - window.end));
    // Without a common sample all outputs are zeros by now, and the normalisation isn't looked at.
    if (!window.lags()) return zolOk;

    const int longer = std::max(len1, len2), shorter = std::min(len1, len2);
    const ptrdiff_t first = lag + window.begin, n = window.lags();
    dst += window.begin;
    if (!crossByFft<T>(algType, n, longer, shorter)) correlateDirectly(x, len1, y, len2, first, dst, n);
    else if (ZolResult bad = correlateByFft(x, len1, y, len2, first, dst, n, buffer)) return bad;
    if (normOf(algType) == normBiased) multiply(dst, n, 1 / Part<T>(shorter));
    // The first lag with any overlap is 1 - len1, so first lies first + len1 - 1 lags behind it.
    if (normOf(algType) == normUnbiased) divideByProducts(dst, n, first + len1 - 1, longer, shorter);
    return norm(algType);
}

}  // namespace

// Defines both entries for one sample type. They only pass their arguments on, so the checks
// belong in autoCorrelate and correlate.
#define CORRELATION(withItself, withAnother, T)                                                                        \
    ENTRY_WITH_CALLS(ZolResult, withItself)(const T* pSrc, int srcLen, T* pDst, int dstLen, int algType,               \
                                            uint8_t* pBuffer) {                                                        \
        return autoCorrelate(pSrc, srcLen, pDst, dstLen, algType, pBuffer);                                            \
    }                                                                                                                  \
    ENTRY_WITH_CALLS(ZolResult, withAnother)(const T* pSrc1, int src1Len, const T* pSrc2, int src2Len, T* pDst,        \
                                             int dstLen, int lowLag, int algType, uint8_t* pBuffer) {                  \
        return correlate(pSrc1, src1Len, pSrc2, src2Len, pDst, dstLen, lowLag, algType, pBuffer);                      \
    }
CORRELATION(zolsAutoCorrNorm_32f, zolsCrossCorrNorm_32f, float)
CORRELATION(zolsAutoCorrNorm_64f, zolsCrossCorrNorm_64f, double)
CORRELATION(zolsAutoCorrNorm_32fc, zolsCrossCorrNorm_32fc, Cplx32f)
CORRELATION(zolsAutoCorrNorm_64fc, zolsCrossCorrNorm_64fc, Cplx64f)

ENTRY_WITH_CALLS(ZolResult, zolsAutoCorrNormGetBufferSize)(int srcLen, int dstLen, DataType dataType, int algType,
                                                           int* pBufferSize) {
    // Unlike the correlation itself, the query refuses a bad normalisation at once.
    if (ZolResult bad = firstError(pointers(pBufferSize), length(srcLen), length(dstLen), norm(algType),
                                   method(algType))) return bad;
    *pBufferSize = 0;
    return forType(dataType, [=]<class T>(T) -> ZolResult {
        if (autoByFft<T>(algType, std::min(srcLen, dstLen)))
            return FftWorkspace<T>::getSize(autoOrder(srcLen), autoBlocks<T>, pBufferSize);
        *pBufferSize = 64;
        return zolOk;
    });
}

ENTRY_WITH_CALLS(ZolResult, zolsCrossCorrNormGetBufferSize)(int src1Len, int src2Len, int dstLen, int lowLag,
                                                            DataType dataType, int algType, int* pBufferSize) {
    if (ZolResult bad = firstError(pointers(pBufferSize), bothLengths(src1Len, src2Len), length(dstLen), norm(algType),
                                   method(algType))) return bad;
    *pBufferSize = 0;
    return forType(dataType, [=]<class T>(T) -> ZolResult {
        const int longer = std::max(src1Len, src2Len), shorter = std::min(src1Len, src2Len);
        // The window is counted as in correlate, so that both choose the same method. The direct
        // one leaves the size at 0.
        if (!crossByFft<T>(algType, Window(src1Len, src2Len, lowLag, dstLen).lags(), longer, shorter)) return zolOk;
        // Always two blocks of full order, even if few lags will make do with smaller ones.
        return FftWorkspace<T>::getSize(ConvolutionBlocks(longer, shorter).order, 2, pBufferSize);
    });
}
