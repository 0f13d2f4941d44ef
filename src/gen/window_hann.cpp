// The windows without a parameter: a triangle, and raised cosines.
#include "gen/window.h"

namespace {

// Applies Bartlett, Hann and Hamming windows, in place or from one array to another. bartlett
// takes its weights from the index through indexWindow, the other two from squared sines through
// cosineWindow. Both helpers treat mirrored samples in pairs and copy the middle one of an odd
// length.
template <class T> ZolResult bartlett(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), require(len >= 3, zolErrBadLength))) return bad;
    if (len == 3) return onlyMiddle(src, dst), zolOk;
    // For len = 5 the slope is 0.5, giving 0, 0.5 and then the untouched middle; for len = 4 it is
    // 2/3, so no weight reaches 1.
    indexWindow(src, dst, size_t(len), [slope = Vec<double>(2 / double(len - 1))](const Block<double, 8>& k) {
        return mapped(k, [=](Vec<double> v) { return v * slope; });
    });
    return zolOk;
}

template <class T> ZolResult hann(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), require(len >= 3, zolErrBadLength))) return bad;
    // For floats this writes plain zeros at the ends, where an infinite sample times 0 would give
    // a NaN. Other types go the general way, doubles included.
    if (std::is_same_v<Part<T>, float> && len == 3) return onlyMiddle(src, dst), zolOk;
    // The squared sine is the Hann weight itself: 0, 0.5 and 1 for the first three of five
    // samples.
    cosineWindow(src, dst, size_t(len), [](auto y) { return y; });
    return zolOk;
}

template <class T> ZolResult hamming(const T* src, T* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), require(len >= 3, zolErrBadLength))) return bad;
    using W = Weight<T>;
    constexpr W end = W(0.54 - (1 - 0.54));  // 0.08, so that the largest weight is 1
    // Read before the window runs, because in place it overwrites both.
    [[maybe_unused]] const T first = *anywhere(src), last = anywhere(src)[size_t(len) - 1];
    // Runs from 0.08 at y = 0 to 1 at y = 1; y = 0.5 gives 0.54.
    cosineWindow(src, dst, size_t(len), [](Vec<W> y) { return Vec<W>(end) + Vec<W>(1 - end) * y; });
    if constexpr (std::is_integral_v<Part<T>>) {
        // The end samples are truncated, not rounded; their weight is just above 0.08, so that whole products stay
        // whole in every rounding mode.
        constexpr float above = 0.54f - 0.46f;
        // 99 times the weight is about 7.92 and gives 7; -30 gives -2. Complex samples are cut
        // part by part.
        auto weighted = [](T x) -> T {
            if constexpr (isComplex<T>) return {Part<T>(x.re * above), Part<T>(x.im * above)};
            else return T(x * above);
        };
        *anywhere(dst) = weighted(first), anywhere(dst)[size_t(len) - 1] = weighted(last);
    }
    return zolOk;
}

}  // namespace

WINDOW(zolsWinBartlett_16s, zolsWinBartlett_16s_I, int16_t, bartlett)
WINDOW(zolsWinBartlett_16sc, zolsWinBartlett_16sc_I, Cplx16s, bartlett)
WINDOW(zolsWinBartlett_32f, zolsWinBartlett_32f_I, float, bartlett)
WINDOW(zolsWinBartlett_32fc, zolsWinBartlett_32fc_I, Cplx32f, bartlett)
WINDOW(zolsWinBartlett_64f, zolsWinBartlett_64f_I, double, bartlett)
WINDOW(zolsWinBartlett_64fc, zolsWinBartlett_64fc_I, Cplx64f, bartlett)
WINDOW(zolsWinHann_16s, zolsWinHann_16s_I, int16_t, hann)
WINDOW(zolsWinHann_16sc, zolsWinHann_16sc_I, Cplx16s, hann)
WINDOW(zolsWinHann_32f, zolsWinHann_32f_I, float, hann)
WINDOW(zolsWinHann_32fc, zolsWinHann_32fc_I, Cplx32f, hann)
WINDOW(zolsWinHann_64f, zolsWinHann_64f_I, double, hann)
WINDOW(zolsWinHann_64fc, zolsWinHann_64fc_I, Cplx64f, hann)
WINDOW(zolsWinHamming_16s, zolsWinHamming_16s_I, int16_t, hamming)
WINDOW(zolsWinHamming_16sc, zolsWinHamming_16sc_I, Cplx16s, hamming)
WINDOW(zolsWinHamming_32f, zolsWinHamming_32f_I, float, hamming)
WINDOW(zolsWinHamming_32fc, zolsWinHamming_32fc_I, Cplx32f, hamming)
WINDOW(zolsWinHamming_64f, zolsWinHamming_64f_I, double, hamming)
WINDOW(zolsWinHamming_64fc, zolsWinHamming_64fc_I, Cplx64f, hamming)
