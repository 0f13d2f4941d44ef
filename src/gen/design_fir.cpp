// Filters from the ideal response, cut to length by a window. All four kinds are sums of low-pass filters.
#include <cmath>

#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/memory.h"
#include "gen/wave.h"
#include "zols/design.h"
#include "zols/window.h"

namespace {

// An ideal low-pass filter. Every response is a sum of such; the one with its edge at 0.5 passes everything.
struct Lowpass { double edge, sign; };

bool within(double f) { return !(f <= 0) && !(f >= 0.5); }  // a NaN passes, and gives taps of NaN
bool band(double low, double high) { return within(low) && within(high) && !(low >= high); }

// cos(2 pi f k), or the sines, for k = first, first + 1 ...
void wave(double* q, size_t n, double f, double first, bool sines) {
    const double angle = twoPi * f * first;
    Wave<double>(f, n).run({std::cos(angle), std::sin(angle)}, n, [=](size_t j, auto p, size_t count) {
        (sines ? p.im : p.re).storeUpTo(q + j, count);
    });
}

// `turned`: the first half mirrors the second with its sign flipped. The gain becomes 1 at the frequency `at`.
ZolResult design(std::initializer_list<Lowpass> parts, bool fits, double at, bool turned, double* pTaps, int length,
                 WinType window, int normal, uint8_t* buffer) {
    if (ZolResult bad =
            firstError(pointers(pTaps, buffer), require(length >= 5, zolErrBadLength), require(fits, zolErrBadLength)))
        return bad;
    const size_t n = size_t(length), half = n / 2;
    const double first = n % 2 ? 1 : 0.5;  // distance from the middle
    double* q = Memory(buffer, 16).take<double>(half);
    auto taps = anywhere(pTaps);
    zero(pTaps, n);
    for (auto [edge, sign] : parts) {
        wave(q, half, edge, first, !turned);
        for (size_t j = 0; j < half; ++j) taps[n - half + j] += sign * q[j];
        if (n % 2) taps[half] += 2 * sign * edge;
    }
    for (size_t j = 0; j < half; ++j) {
        const double tap = taps[n - half + j] /= std::numbers::pi * (first + double(j));
        taps[half - 1 - j] = turned ? -tap : tap;
    }
    switch (window) {
        case winBartlett: zolsWinBartlett_64f_I(pTaps, length); break;
        case winBlackmanOpt: zolsWinBlackmanOpt_64f_I(pTaps, length); break;
        case winHamming: zolsWinHamming_64f_I(pTaps, length); break;
        case winHann: zolsWinHann_64f_I(pTaps, length); break;
    }
    if (!normal) return zolOk;

    wave(q, half, at, first, turned);
    double gain = n % 2 ? taps[half] : 0;
    for (size_t j = 0; j < half; ++j) gain += 2 * q[j] * taps[n - half + j];
    for (size_t i = 0; i < n; ++i) taps[i] = taps[i] * (1 / std::fabs(gain));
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
    return design({{rFreq, 1}}, within(rFreq), 0, false, pTaps, tapsLen, winType, doNormal, pBuffer);
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRGenHighpass_64f)
(double rFreq, double* pTaps, int tapsLen, WinType winType, int doNormal, uint8_t* pBuffer) {
    return design({{0.5, 1}, {rFreq, -1}}, within(rFreq), 0.5, tapsLen % 2 == 0, pTaps, tapsLen, winType, doNormal,
                  pBuffer);
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRGenBandpass_64f)
(double rLowFreq, double rHighFreq, double* pTaps, int tapsLen, WinType winType, int doNormal, uint8_t* pBuffer) {
    return design({{rHighFreq, 1}, {rLowFreq, -1}}, band(rLowFreq, rHighFreq), (rLowFreq + rHighFreq) / 2, false, pTaps,
                  tapsLen, winType, doNormal, pBuffer);
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRGenBandstop_64f)
(double rLowFreq, double rHighFreq, double* pTaps, int tapsLen, WinType winType, int doNormal, uint8_t* pBuffer) {
    return design({{0.5, 1}, {rHighFreq, -1}, {rLowFreq, 1}}, band(rLowFreq, rHighFreq), 0, false, pTaps, tapsLen,
                  winType, doNormal, pBuffer);
}
