/*
 * Sums filters with WideTap taps over complex 16-bit samples, and turns scaled doubles into
 * saturated 16-bit integers.
 */
#include "uncalled/wide.h"

#include <algorithm>

#include "core/convert.h"
#include "core/scalar.h"

void q5_ownFIRSR64fc_16sc(const WideTap* pTaps, const Cplx16s* pSrc, Cplx64f* pDst, size_t len, int tapsLen) {
    // Output i takes the run that starts at pSrc[i], so 4 outputs of 3 taps need 6 samples.
    for (size_t i = 0; i < len; ++i) wideOutput(pTaps, size_t(tapsLen), pSrc + i).store(parts(pDst + i));
}

void q5_ownsConvert_64f16s_Sfs(const double* pSrc, int16_t* pDst, size_t len, int scaleFactor) {
    // Clamped so that the factor, 2^-scaleFactor, stays a normal double from 2^-1022 to 2^1023.
    const Vec<double> scale = powerOfTwo<double>(-std::clamp(scaleFactor, -1023, 1022));
    eachBlock<8>(len, [=](Block<double, 8> x) {
        // With the bounds second, a NaN becomes the lower one.
        auto held = mapped(x, [=](Vec<double> v) { return min(max(v * scale, -32768.0), 32767.0); });
        return narrowed<int16_t>(mappedTo32(held, [](Vec<double> low, Vec<double> high) { return toInt(low, high); }));
    }, pDst, pSrc);
}
