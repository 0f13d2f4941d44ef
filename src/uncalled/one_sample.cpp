/*
 * Runs filters one sample a call. lastSamples puts the new sample into the delay line and returns
 * the current run, whose products with the taps add up to the output; the adaptive filters then
 * correct the taps from the error. Line, index and taps carry over from call to call, so calls
 * that share them must not overlap.
 */
#include "uncalled/one_sample.h"

#include "core/convert.h"
#include "core/reduce.h"
#include "fir/lms.h"
#include "uncalled/wide.h"

namespace {

// The last `count` samples, this one included, the oldest one first.
template <class T> const T* lastSamples(const T* sample, T* line, int count, int* index) {
    const T x = *anywhere(sample);
    // With count 3 and index 2, the sample goes to slots 2 and 5, the index wraps to 0 and the run
    // is slots 0 to 2, newest last.
    T* at = line + *index;
    *anywhere(at) = x, *anywhere(at + count) = x;
    *index = *index + 1 == count ? 0 : *index + 1;
    return line + *index;
}

template <class T>
void adaptOne(const T* src, const T* reference, float* taps, int count, T* line, int* index, float mu, T* dst) {
    const T* x = lastSamples(src, line, count, index);
    // Read before the output is stored, so dst may be the reference.
    const float wanted = float(*anywhere(reference));
    auto products = [](Block<float, 8> w, Block<T, 8> samples) {
        const Block<float, 8> s = widened<float>(samples);
        return w[0] * s.v[0] + w[1] * s.v[1];
    };
    Vec<float> sum = reduce<8>(size_t(count), Vec<float>(0.f), products, 0, taps, x);
    sum = sum + highHalves(sum, sum);
    // The error comes from y, not from the value stored in dst. With y 3, wanted 5 and mu 0.25 the
    // step is 1, so a sample of 2 adds 2 to its tap.
    const float y = sum[0] + sum[1], step = (wanted - y) * (mu + mu);
    lmsStore(y, dst);
    each(size_t(count), [step](float w, T sample) { return w + float(sample) * step; }, taps, taps, x);
}

}  // namespace

ZolResult q5_ownFIRSROne_64fc(FIRState_64f* pState, const Cplx64f* pSrc, Cplx64f* pDst) {
    auto line = reinterpret_cast<Cplx64f*>(pState->line);
    const Cplx64f* x = lastSamples(pSrc, line, pState->tapsLen, &pState->index);
    wideOutput(reinterpret_cast<const WideTap*>(pState->taps), size_t(pState->tapsLen), x).store(parts(pDst));
    return zolOk;
}

void q5_ownLMSOne_32f_J4(const float* pSrc, const float* pRef, float* pTaps, int tapsLen, float* pDlyLine,
                         int* pDlyIndex, const float* pMu, float* pDst) {
    adaptOne(pSrc, pRef, pTaps, tapsLen, pDlyLine, pDlyIndex, *pMu, pDst);
}
void q5_ownLMSOne32f_16s_J4(const int16_t* pSrc, const int16_t* pRef, float* pTaps, int tapsLen, int16_t* pDlyLine,
                            int* pDlyIndex, const float* pMu, int16_t* pDst) {
    adaptOne(pSrc, pRef, pTaps, tapsLen, pDlyLine, pDlyIndex, *pMu, pDst);
}

void q5_ownLMSOneQ15_16s_64t_J4(const int16_t* pSrc, const int16_t* pRef, int32_t* pTaps, int tapsLen,
                                int16_t* pDlyLine, int* pDlyIndex, int mu, int16_t* pDst, uint8_t*) {
    const int16_t* x = lastSamples(pSrc, pDlyLine, tapsLen, pDlyIndex);
    const double wanted = *pRef;
    // Both bounds fit a double, and so does each product.
    auto rounded = [](double v, double least, double most) {
        // Clamped first, as the conversion gives INT32_MIN for anything beyond 32 bits, large
        // positive values included.
        return _mm_cvtsd_si32(_mm_set_sd(std::min(std::max(v, least), most)));
    };
    double sum = 0, energy = 0;
    for (int i = 0; i < tapsLen; ++i) sum += double(pTaps[i]) * x[i], energy += double(x[i]) * x[i];
    const double y = sum * 0x1p-15;
    *pDst = int16_t(rounded(y, INT16_MIN, INT16_MAX));
    if (energy == 0) return;
    // The scales of mu and taps cancel. One tap of 0 with mu 16384, sample 100 and wanted 50 gets
    // a step of 81.92 and becomes 8192, a quarter: half the error is gone.
    const double step = mu * (wanted - y) * (1 / energy);
    for (int i = 0; i < tapsLen; ++i) pTaps[i] = rounded(pTaps[i] + x[i] * step, INT32_MIN, INT32_MAX);
}
