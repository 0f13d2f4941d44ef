// Triangle waves: each sample from its phase.
#include <cmath>

#include "core/checks.h"
#include "core/entry.h"
#include "gen/from_index.h"
#include "gen/turns.h"
#include "zols/generate.h"

namespace {

template <class D, class M, class P> ZolResult triangle(D* dst, int len, M magn, P f, P asym, P* phase) {
    constexpr double pi = std::numbers::pi;
    if (ZolResult bad = pointers(phase)) return bad;
    const double start = double(*anywhere(phase));
    if (ZolResult bad = firstError(require(!(magn <= 0), zolErrBadTriangleMagn),
                                   require(!(f < 0) && !(f >= 0.5), zolErrBadTriangleFreq),
                                   require(!(asym < -pi) && !(asym >= pi), zolErrBadTriangleAsym),
                                   require(!(start < 0) && !(start >= twoPi), zolErrBadTrianglePhase), pointers(dst),
                                   length(len))) return bad;
    const Turns turns(f);
    *anywhere(phase) = turns.later(*anywhere(phase), size_t(len));
    if (std::is_integral_v<Part<D>> && std::isnan(f + asym + start)) {  // 0, not a bound of the integers
        std::memset(dst, 0, size_t(len) * sizeof(D));
        return zolOk;
    }

    // It falls from magn to -magn in so many turns, and rises again in the rest of each. The imaginary part is halfway
    // up where the real one begins to fall.
    using V = Vec<double>;
    const double fall = (pi + asym) / twoPi, rise = (pi - asym) / twoPi, p = start / twoPi;
    const V first(p, isComplex<D> ? p + 0.5 + fall / 2 : p), top = double(magn), up = 2 / rise;
    auto place = [=](V i) __attribute__((always_inline)) {
        V t = turns.after(i) + first;
        return t - round<Round::down>(t);
    };
    if (sizeof(P) == 8 && fall == 0)  // its slope would be infinite; no float is so near to -pi
        fromIndex<Fraction::cut>(dst, size_t(len), [=](V i) __attribute__((always_inline)) {
            return top * (V(1) - (V(1) - place(i)) * up);
        });
    else
        fromIndex<Fraction::cut>(dst, size_t(len), [=, down = V(2 / fall)](V i) __attribute__((always_inline)) {
            V t = place(i);
            return top * (V(1) - min(t * down, (V(1) - t) * up));
        });
    return zolOk;
}

}  // namespace

#define TRIANGLE(name, D, M, P) \
    ENTRY_WITH_CALLS(ZolResult, name)(D* pDst, int len, M magn, P rFreq, P asym, P* pPhase) { \
        return triangle(pDst, len, magn, rFreq, asym, pPhase); \
    }
TRIANGLE(zolsTriangle_64f, double, double, double)
TRIANGLE(zolsTriangle_32f, float, float, float)
TRIANGLE(zolsTriangle_16s, int16_t, int16_t, float)
TRIANGLE(zolsTriangle_64fc, Cplx64f, double, double)
TRIANGLE(zolsTriangle_32fc, Cplx32f, float, float)
TRIANGLE(zolsTriangle_16sc, Cplx16s, int16_t, float)
