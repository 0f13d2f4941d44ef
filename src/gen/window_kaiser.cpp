// Kaiser windows.
#include <cmath>

#include "core/bessel.h"
#include "gen/window.h"

// Applies a Kaiser window, with weights from a BesselRatio set up once per call and evaluated for
// each index by indexWindow.
template <class T> static ZolResult kaiser(const T* src, T* dst, int len, Weight<T> alpha) {
    constexpr double most = std::is_same_v<Part<T>, float> ? 38 : 308;
    // alpha counts by its size only: 10 or -10 with len = 5 gives beta = 20.
    const double last = double(len) - 1, beta = std::fabs(double(alpha)) * last * 0.5;
    if (ZolResult bad = firstError(pointers(src, dst), length(len), require(!(beta > most), zolErrBadKaiserAlpha)))
        return bad;
    const BesselRatio ratio(beta, std::is_same_v<Weight<T>, float> ? 0x1p-30 : 0x1p-56);
    using V = Vec<double>;
    // The argument is 4k(last - k)/last^2: 0 at the ends, 1 in the middle, 0.75 for k = 1 of five
    // samples. A single sample has no pairs, so the infinite scale goes unused.
    indexWindow(src, dst, size_t(len), [&, end = V(last), scale = V(4 / (last * last))](const Block<double, 8>& k) {
        return ratio(mapped(k, [=](V v) { return v * (end - v) * scale; }));
    });
    return zolOk;
}

WINDOW_OF_ALPHA(zolsWinKaiser_16s, zolsWinKaiser_16s_I, int16_t, kaiser)
WINDOW_OF_ALPHA(zolsWinKaiser_16sc, zolsWinKaiser_16sc_I, Cplx16s, kaiser)
WINDOW_OF_ALPHA(zolsWinKaiser_32f, zolsWinKaiser_32f_I, float, kaiser)
WINDOW_OF_ALPHA(zolsWinKaiser_32fc, zolsWinKaiser_32fc_I, Cplx32f, kaiser)
WINDOW_OF_ALPHA(zolsWinKaiser_64f, zolsWinKaiser_64f_I, double, kaiser)
WINDOW_OF_ALPHA(zolsWinKaiser_64fc, zolsWinKaiser_64fc_I, Cplx64f, kaiser)
