// Filters from the ideal response, cut to length by a window. All four kinds are sums of sine quotients.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/memory.h"
#include "gen/wave.h"
#include "zols/design.h"
#include "zols/window.h"

CALLS(zolsWinBartlett_64f_I);
CALLS(zolsWinBlackmanOpt_64f_I);
CALLS(zolsWinHamming_64f_I);
CALLS(zolsWinHann_64f_I);

namespace {

enum class Kind { lowpass, highpass, bandpass, bandstop };

// q[j] = sin(2 pi f k)/(pi k), the ideal low-pass at a distance of k = first + j from its middle; or the same with
// cosines.
void quotients(double* q, size_t n, double f, double first, bool cosines = false) {
    const double angle = twoPi * f * first;
    Wave<double>(f, n).run({std::cos(angle), std::sin(angle)}, n, [=](size_t j, auto p, size_t count) {
        (cosines ? p.re : p.im).storeUpTo(q + j, count);
    });
    for (size_t j = 0; j < n; ++j) q[j] /= std::numbers::pi * (first + double(j));
}

bool within(double f) { return !(f <= 0) && !(f >= 0.5); }  // a NaN passes, and gives taps of NaN

// Low-pass and high-pass filters have one edge, `high`.
template <Kind kind>
ZolResult design(double low, double high, double* pTaps, int length, WinType window, int normal, uint8_t* buffer) {
    constexpr bool band = kind == Kind::bandpass || kind == Kind::bandstop;
    const bool fits = within(high) && (!band || (within(low) && !(low >= high)));
    if (ZolResult bad =
            firstError(pointers(pTaps, buffer), require(length >= 5, zolErrBadLength), require(fits, zolErrBadLength)))
        return bad;
    const size_t n = size_t(length), half = n / 2;
    const bool odd = n % 2,
               negated = kind == Kind::highpass && !odd;  // then the second half mirrors the first with its sign turned
    const double first = odd ? 1 : 0.5;
    Memory memory(buffer, 16);
    double *q = memory.take<double>(half), *lower = memory.take<double>(band ? half : 0);
    quotients(q, half, high, first, negated);
    if (band) quotients(lower, half, low, first);

    auto taps = anywhere(pTaps);
    for (size_t j = 0; j < half; ++j) {
        const double all =
            odd ? 0 : (j % 2 ? -1 : 1) / (std::numbers::pi * (first + double(j)));  // where nothing is stopped
        const double tap = kind == Kind::lowpass ? q[j] : kind == Kind::highpass ? (odd ? -q[j] : q[j])
                         : kind == Kind::bandpass ? q[j] - lower[j] : all + lower[j] - q[j];
        taps[half - 1 - j] = tap, taps[n - half + j] = negated ? -tap : tap;
    }
    if (odd) taps[half] = kind == Kind::lowpass ? 2 * high : kind == Kind::highpass ? 1 - 2 * high
                        : kind == Kind::bandpass ? 2 * (high - low) : 1 - 2 * (high - low);
    switch (window) {
        case winBartlett: q5_zolsWinBartlett_64f_I(pTaps, length); break;
        case winBlackmanOpt: q5_zolsWinBlackmanOpt_64f_I(pTaps, length); break;
        case winHamming: q5_zolsWinHamming_64f_I(pTaps, length); break;
        case winHann: q5_zolsWinHann_64f_I(pTaps, length); break;
    }
    if (!normal) return zolOk;

    // The response at frequency 0, at half the sampling rate, or in the middle of the band.
    double sum = 0;
    if (kind == Kind::bandpass) {
        const double centre = (low + high) / 2, angle = twoPi * centre * first;
        Wave<double>(centre, half).run({std::cos(angle), std::sin(angle)}, half, [=](size_t j, auto p, size_t count) {
            p.re.storeUpTo(q + j, count);
        });
    }
    for (size_t j = 0; j < half; ++j) {
        const double turned = kind == Kind::bandpass ? q[j] : kind == Kind::highpass && (j + odd) % 2 ? -1 : 1;
        sum += turned * taps[half - 1 - j];
    }
    const double gain = std::fabs(odd ? 2 * sum + taps[half] : 2 * sum);
    for (size_t i = 0; i < n; ++i) taps[i] = taps[i] * (1 / gain);
    return zolOk;
}

}  // namespace

ENTRY(ZolResult, zolsFIRGenGetBufferSize)(int tapsLen, int* pBufferSize) {
    if (ZolResult bad = firstError(pointers(pBufferSize), require(tapsLen >= 5, zolErrBadLength))) return bad;
    const int64_t bytes = ((int64_t(tapsLen & ~1) * 8 + 46) & ~31) + 16;
    if (bytes > INT32_MAX) return zolErrSizeOverflow;
    *pBufferSize = int(bytes);
    return zolOk;
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRGenLowpass_64f)
(double rFreq, double* pTaps, int tapsLen, WinType winType, int doNormal, uint8_t* pBuffer) {
    return design<Kind::lowpass>(0, rFreq, pTaps, tapsLen, winType, doNormal, pBuffer);
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRGenHighpass_64f)
(double rFreq, double* pTaps, int tapsLen, WinType winType, int doNormal, uint8_t* pBuffer) {
    return design<Kind::highpass>(0, rFreq, pTaps, tapsLen, winType, doNormal, pBuffer);
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRGenBandpass_64f)
(double rLowFreq, double rHighFreq, double* pTaps, int tapsLen, WinType winType, int doNormal, uint8_t* pBuffer) {
    return design<Kind::bandpass>(rLowFreq, rHighFreq, pTaps, tapsLen, winType, doNormal, pBuffer);
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRGenBandstop_64f)
(double rLowFreq, double rHighFreq, double* pTaps, int tapsLen, WinType winType, int doNormal, uint8_t* pBuffer) {
    return design<Kind::bandstop>(rLowFreq, rHighFreq, pTaps, tapsLen, winType, doNormal, pBuffer);
}
