/*
 * Times operations that move data without computing much: reversing, conjugating, and joining or
 * splitting real and imaginary parts. In each benchmark the library's function and its rival,
 * where there is one, work on the same buffers. The rivals are the standard algorithm or the plain
 * loop for the task. The vectors with separate parts are sized by the type of one part, so the
 * interleaved side takes twice the bytes.
 */
#include <algorithm>

#include "bench.h"

namespace {

BENCH(zolsFlip_8u, perVector<uint8_t>()) {
    auto a = data<uint8_t>(n, 0, 255), d = data<uint8_t>(n, 0, 255);
    ours([=](auto* flip) { return [=] { flip(a, d, int(n)); }; });
    // The two ranges must not overlap, which separate buffers ensure.
    rival("std::reverse_copy", [=] { std::reverse_copy(a, a + n, d); });
}
BENCH(zolsFlip_32f, perVector<float>()) {
    auto a = data<float>(n), d = data<float>(n);
    ours([=](auto* flip) { return [=] { flip(a, d, int(n)); }; });
    rival("std::reverse_copy", [=] { std::reverse_copy(a, a + n, d); });
}
BENCH(zolsFlip_32f_I, perVector<float>()) {
    // One buffer is both input and output, so each run reverses what the last one left; the work
    // doesn't depend on the values.
    auto d = data<float>(n);
    ours([=](auto* flip) { return [=] { flip(d, int(n)); }; });
    rival("std::reverse", [=] { std::reverse(d, d + n); });
}
BENCH(zolsConj_32fc, perVector<Cplx32f>()) {
    auto a = data<Cplx32f>(n), d = data<Cplx32f>(n);
    ours([=](auto* conj) { return [=] { conj(a, d, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = {a[i].re, -a[i].im}; });
}
BENCH(zolsConj_16sc, perVector<Cplx16s>()) {
    auto a = data<Cplx16s>(n, -9, 9), d = data<Cplx16s>(n, -9, 9);
    ours([=](auto* conj) { return [=] { conj(a, d, int(n)); }; });
    // The negation happens in int, where -(-32768) is 32768 and is cut to 32767. Samples from -9
    // to 9 never get there, but the loop still pays for the comparison.
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = {a[i].re, int16_t(std::min(-a[i].im, 32767))}; });
}
BENCH(zolsConjPerm_32fc, perVector<Cplx32f>()) {
    // The input has n floats, half the bytes of the n complex outputs.
    auto a = data<float>(n);
    auto d = data<Cplx32f>(n);
    ours([=](auto* complete) { return [=] { complete(a, d, int(n)); }; });
}
BENCH(zolsRealToCplx_32f, perVector<float>()) {
    auto a = data<float>(n), b = data<float>(n);
    auto d = data<Cplx32f>(n);
    ours([=](auto* join) { return [=] { join(a, b, d, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = {a[i], b[i]}; });
}
BENCH(zolsCplxToReal_16sc, perVector<int16_t>()) {
    auto a = data<Cplx16s>(n, -9, 9);
    auto re = data<int16_t>(n, 0, 1), im = data<int16_t>(n, 0, 1);
    ours([=](auto* split) { return [=] { split(a, re, im, int(n)); }; });
    // The comma puts both stores into one pass over a.
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) re[i] = a[i].re, im[i] = a[i].im; });
}
BENCH(zolsCplxToReal_32fc, perVector<float>()) {
    auto a = data<Cplx32f>(n);
    auto re = data<float>(n), im = data<float>(n);
    ours([=](auto* split) { return [=] { split(a, re, im, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) re[i] = a[i].re, im[i] = a[i].im; });
}
BENCH(zolsCplxToReal_64fc, perVector<double>()) {
    auto a = data<Cplx64f>(n);
    auto re = data<double>(n), im = data<double>(n);
    ours([=](auto* split) { return [=] { split(a, re, im, int(n)); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) re[i] = a[i].re, im[i] = a[i].im; });
}
BENCH(zolsImag_32fc, perVector<float>()) {
    auto a = data<Cplx32f>(n);
    auto im = data<float>(n);
    ours([=](auto* imag) { return [=] { imag(a, im, int(n)); }; });
    // Half of what is loaded, the real parts, goes unused.
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) im[i] = a[i].im; });
}

}  // namespace
