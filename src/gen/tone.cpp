// Tones. Samples are formed in double, or in float where the caller asks for speed and hears no difference.
#include <cmath>

#include "core/checks.h"
#include "core/entry.h"
#include "gen/wave.h"
#include "zols/generate.h"

namespace {

// Forms tones, real or complex, and hands the phase on so that the next call can continue where
// this one ends. tone checks the arguments, stores the later phase and chooses the precision;
// write then lets the oscillator run and stores its points block by block. A real sample takes the
// cosine alone, a complex one the cosine and sine.
template <class T, Fraction fraction, class D> void write(D* dst, size_t n, double magn, double f, double phase) {
    using Points = Wave<T, sizeof(Part<D>) < sizeof(double)>;
    auto put = [=](size_t i, auto p, size_t count) __attribute__((always_inline)) {
        auto re = stored<Part<D>, fraction>(p.re);
        if constexpr (isComplex<D>) {
            auto im = stored<Part<D>, fraction>(p.im);
            Block<D, Points::N> z;
#pragma GCC unroll 8
            // Each pair of registers, one of re and one of im, makes two of z, with the parts
            // alternating as they lie in memory.
            for (size_t r = 0; r < re.registers; ++r)
                z[2 * r] = interleaveLow(re[r], im[r]), z[2 * r + 1] = interleaveHigh(re[r], im[r]);
            z.storeUpTo(dst + i, count);
        } else {
            re.storeUpTo(dst + i, count);
        }
    };
    // The magnitude goes into the starting point alone; turning that point carries it into each
    // sample.
    Points(f, n).run({magn * std::cos(phase), magn * std::sin(phase)}, n, put);
}

template <class D, class M, class P>
ZolResult tone(D* dst, int len, M magn, P f, P* phase, AlgHint hint) {
    if (ZolResult bad = pointers(phase)) return bad;
    // Kept in a copy, because the caller's phase is overwritten before the samples are formed.
    const P start = *anywhere(phase);
    // The conditions are negated so that a NaN passes them: !(NaN <= 0) is true.
    if (ZolResult bad = firstError(require(!(magn <= 0), zolErrBadToneMagn),
                                   require(!(f < 0) && !(f >= (isComplex<D> ? 1 : 0.5)), zolErrBadToneFreq),
                                   require(!(start < 0) && !(double(start) >= twoPi), zolErrBadTonePhase),
                                   pointers(dst), length(len)))
        return bad;
    const size_t n = size_t(len);
    *anywhere(phase) = Turns(f).later(start, n);
    constexpr bool integers = std::is_integral_v<Part<D>>;
    if (integers && std::isnan(f + start)) {  // 0, not a bound of the integers
        std::memset(static_cast<void*>(dst), 0, n * sizeof(D));
        return zolOk;
    }
    // The fast way also rounds integers, where the one below cuts them, so the hint can change a
    // 16-bit result. Doubles ignore it.
    if constexpr (!std::is_same_v<Part<D>, double>)
        if (hint == hintFast) return write<float, Fraction::rounded>(dst, n, magn, f, start), zolOk;
    write<double, integers ? Fraction::cut : Fraction::rounded>(dst, n, magn, f, start);
    return zolOk;
}

}  // namespace

#define TONE(name, D, M, P) \
    ENTRY_WITH_CALLS(ZolResult, name)(D* pDst, int len, M magn, P rFreq, P* pPhase, AlgHint hint) { \
        return tone(pDst, len, magn, rFreq, pPhase, hint); \
    }
TONE(zolsTone_64f, double, double, double)
TONE(zolsTone_32f, float, float, float)
TONE(zolsTone_16s, int16_t, int16_t, float)
TONE(zolsTone_64fc, Cplx64f, double, double)
TONE(zolsTone_32fc, Cplx32f, float, float)
TONE(zolsTone_16sc, Cplx16s, int16_t, float)
