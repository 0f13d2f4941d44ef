// Blackman windows: two cosines, weighted by alpha.
#include <cmath>

#include "gen/window.h"

namespace {

// Applies Blackman windows through cosineWindow, which weights mirrored samples in pairs and
// passes on y, the square of a sine. blackman does the work for a given alpha; standard and
// optimal only choose the alpha and call it. The outer samples get weight 0 and the middle one of
// an odd length is copied.
template <class T> ZolResult blackman(const T* src, T* dst, int len, Weight<T> alpha) {
    if (ZolResult bad = firstError(pointers(src, dst), require(len >= 3, zolErrBadLength))) return bad;
    constexpr bool integers = std::is_integral_v<Part<T>>;
    if (len == 3) return onlyMiddle(src, dst), zolOk;
    using V = Vec<Weight<T>>;
    // With y = sin^2 both cosines fold into y * (1 + 4 alpha * (1 - y)). For alpha = -0.16 and y =
    // 0.5 that is 0.5 * (1 - 0.32) = 0.34.
    cosineWindow(src, dst, size_t(len), [a = V(4 * alpha)](V y) { return y * (V(1) + a * (V(1) - y)); });
    // y is 0 at the ends, but an infinite or NaN alpha would still make the product a NaN.
    if (integers) zero(dst, 1), zero(dst + (len - 1), 1);  // whatever alpha is
    return zolOk;
}

template <class T> ZolResult standard(const T* src, T* dst, int len) {
    return blackman(src, dst, len, Weight<T>(-0.16));
}

// The narrowest main lobe for the length.
template <class T> ZolResult optimal(const T* src, T* dst, int len) {
    // Three samples would put the cosine below at pi/2, next to a division by 0. This test comes
    // before that of the pointers.
    if (len < 4) return zolErrBadLength;
    // Here 4 alpha * cos^2(pi/(len - 1)) = -1, which brings the weights next to the ends to 0, up
    // to rounding. For len = 4, half is 1 and alpha is -1.
    const double half = 0.5 / std::cos(std::numbers::pi / double(len - 1));
    return blackman(src, dst, len, Weight<T>(-half * half));
}

}  // namespace

WINDOW_OF_ALPHA(zolsWinBlackman_16s, zolsWinBlackman_16s_I, int16_t, blackman)
WINDOW_OF_ALPHA(zolsWinBlackman_16sc, zolsWinBlackman_16sc_I, Cplx16s, blackman)
WINDOW_OF_ALPHA(zolsWinBlackman_32f, zolsWinBlackman_32f_I, float, blackman)
WINDOW_OF_ALPHA(zolsWinBlackman_32fc, zolsWinBlackman_32fc_I, Cplx32f, blackman)
WINDOW_OF_ALPHA(zolsWinBlackman_64f, zolsWinBlackman_64f_I, double, blackman)
WINDOW_OF_ALPHA(zolsWinBlackman_64fc, zolsWinBlackman_64fc_I, Cplx64f, blackman)

WINDOW(zolsWinBlackmanStd_16s, zolsWinBlackmanStd_16s_I, int16_t, standard)
WINDOW(zolsWinBlackmanStd_16sc, zolsWinBlackmanStd_16sc_I, Cplx16s, standard)
WINDOW(zolsWinBlackmanStd_32f, zolsWinBlackmanStd_32f_I, float, standard)
WINDOW(zolsWinBlackmanStd_32fc, zolsWinBlackmanStd_32fc_I, Cplx32f, standard)
WINDOW(zolsWinBlackmanStd_64f, zolsWinBlackmanStd_64f_I, double, standard)
WINDOW(zolsWinBlackmanStd_64fc, zolsWinBlackmanStd_64fc_I, Cplx64f, standard)
WINDOW(zolsWinBlackmanOpt_16s, zolsWinBlackmanOpt_16s_I, int16_t, optimal)
WINDOW(zolsWinBlackmanOpt_16sc, zolsWinBlackmanOpt_16sc_I, Cplx16s, optimal)
WINDOW(zolsWinBlackmanOpt_32f, zolsWinBlackmanOpt_32f_I, float, optimal)
WINDOW(zolsWinBlackmanOpt_32fc, zolsWinBlackmanOpt_32fc_I, Cplx32f, optimal)
WINDOW(zolsWinBlackmanOpt_64f, zolsWinBlackmanOpt_64f_I, double, optimal)
WINDOW(zolsWinBlackmanOpt_64fc, zolsWinBlackmanOpt_64fc_I, Cplx64f, optimal)
