// Convolution, whole or a window of it.
#include "conv/arguments.h"
#include "conv/by_fft.h"
#include "core/entry.h"
#include "filter/slide_over.h"

namespace {

// Convolves two signals, either by sliding the shorter over the longer or by FFT in the caller's
// buffer. With methodAuto the FFT takes over from 512 outputs on, if the shorter signal has at
// least 64 samples: 449 by 64 goes by FFT, 500 by 13 doesn't. The size query and the convolution
// both decide here and must pass the same lengths, or the buffer could be too small. The biased
// entry has no buffer and always slides.
bool byFft(int algType, int64_t longer, int64_t shorter) {
    if (methodOf(algType) != methodAuto) return methodOf(algType) == methodFFT;
    return longer + shorter - 1 >= 512 && shorter >= 64;
}

template <class T>
ZolResult convolve(const T* x, int length, const T* taps, int count, T* y, int algType, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(x, taps, y, buffer), bothLengths(length, count), method(algType)))
        return bad;
    // Convolution is symmetric, so the swap changes no output. convolveByFft needs it: its taps
    // must not be the longer signal.
    if (length < count) std::swap(x, taps), std::swap(length, count);
    // Widened first, since two int lengths may add up to more than an int holds.
    const ptrdiff_t outputs = ptrdiff_t(length) + count - 1;
    if (!byFft(algType, length, count)) {
        slideOver<-1>(taps, count, x, length, 0, y, outputs);
        return zolOk;
    }
    auto writeTaps = [=](T* to) { copy(taps, to, size_t(count)); };
    return convolveByFft(Signal<T>{x, length}, count, writeTaps, 0, y, outputs, buffer);
}

}  // namespace

ENTRY_WITH_CALLS(ZolResult, zolsConvolve_32f)(const float* pSrc1, int src1Len, const float* pSrc2, int src2Len,
                                              float* pDst, int algType, uint8_t* pBuffer) {
    return convolve(pSrc1, src1Len, pSrc2, src2Len, pDst, algType, pBuffer);
}
ENTRY_WITH_CALLS(ZolResult, zolsConvolve_64f)(const double* pSrc1, int src1Len, const double* pSrc2, int src2Len,
                                              double* pDst, int algType, uint8_t* pBuffer) {
    return convolve(pSrc1, src1Len, pSrc2, src2Len, pDst, algType, pBuffer);
}

ENTRY_WITH_CALLS(ZolResult, zolsConvolveGetBufferSize)(int src1Len, int src2Len, DataType dataType, int algType,
                                                       int* pBufferSize) {
    if (ZolResult bad = firstError(pointers(pBufferSize), bothLengths(src1Len, src2Len), method(algType))) return bad;
    *pBufferSize = 0;
    return forType(dataType, [=]<class T>(T) -> ZolResult {
        if (isComplex<T>) return zolErrBadDataType;
        const int longer = std::max(src1Len, src2Len), shorter = std::min(src1Len, src2Len);
        // The same order and the same two blocks as convolveByFft builds. Sliding leaves the
        // buffer alone, but convolve refuses a null one, so the size is 64 then and not 0.
        if (byFft(algType, longer, shorter))
            return FftWorkspace<T>::getSize(ConvolutionBlocks(longer, shorter).order, 2, pBufferSize);
        *pBufferSize = 64;
        return zolOk;
    });
}

ENTRY_WITH_CALLS(ZolResult, zolsConvBiased_32f)(const float* pSrc1, int src1Len, const float* pSrc2, int src2Len,
                                                float* pDst, int dstLen, int bias) {
    if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDst), length(src1Len), length(src2Len), length(dstLen)))
        return bad;
    const float* signal = pSrc2 - bias;
    const size_t taps = size_t(src1Len), samples = size_t(src2Len), outputs = size_t(dstLen);
    if (apart(pSrc1, taps, pDst, outputs) && apart(signal, samples, pDst, outputs)) {
        slideOver<-1>(pSrc1, src1Len, signal, src2Len, bias, pDst, dstLen);
        return zolOk;
    }
    // Where memory is shared, outputs are made one at a time: each sum is complete in a local
    // before its store can change an input.
    for (size_t i = 0; i < outputs; ++i) {
        float sum;
        slideOver<-1>(pSrc1, src1Len, signal, src2Len, bias + ptrdiff_t(i), &sum, 1);
        anywhere(pDst)[i] = sum;
    }
    return zolOk;
}
