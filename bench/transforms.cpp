// Needs libfftw3-dev: fftw3 fftw3f
#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/complex.h"
#include "fftw.h"

namespace {

// Cosine transforms beside FFTW's.
#define BENCH_DCT(direction, type, T, kind)                                                                     \
    BENCH(zolsDCT##direction##_##type, {8, 16, 20, 32, 64, 100, 225, 1000, 1024, 1125, 65536}) {                \
        int planSize, initSize, bufferSize;                                                                     \
        FUNCTION(zolsDCT##direction##GetSize_##type)(int(n), hintNone, &planSize, &initSize, &bufferSize);      \
        auto x = data<T>(n), y = data<T>(n);                                                                    \
        auto memory = object(planSize), buffer = data<uint8_t>(size_t(bufferSize), 0);                          \
        DCT##direction##Plan_##type* plan;                                                                      \
        FUNCTION(zolsDCT##direction##Init_##type)(&plan, int(n), hintNone, memory,                              \
                                                  data<uint8_t>(size_t(initSize), 0));                          \
        ours([=](auto* run) { return [=] { run(x, y, plan, buffer); }; });                                      \
        rival("FFTW", fftw(n, x, y, kind));                                                                     \
    }
// FFTW's REDFT10 is the DCT-II and REDFT01 the DCT-III, its inverse up to a factor: neither is
// normalised, so one after the other returns the input times 2n.
BENCH_DCT(Fwd, 32f, float, FFTW_REDFT10)
BENCH_DCT(Inv, 32f, float, FFTW_REDFT01)
BENCH_DCT(Fwd, 64f, double, FFTW_REDFT10)
BENCH_DCT(Inv, 64f, double, FFTW_REDFT01)

// Analytic signals: bins up to n/2, doubled, and back to n points.
template <class T, class C> Call analytic(size_t n, T* x, C* z) {
    // z serves as spectrum and as result: the forward transform fills its first n/2 + 1 bins, and
    // the backward one works in place. Both are set up outside the closure, so that a run only
    // executes them.
    auto forward = fftw(n, x, parts(z));
    auto backward = fftwBackwards(n, z);
    return [=] {
        forward();
        for (size_t k = 0; k <= n / 2; ++k) {
            // Bins between 0 and n/2 stand for their mirror images too, which are dropped, hence
            // the 2. Bin 0 and, for even n, bin n/2 have no twin. Dividing by n undoes the gain of
            // FFTW's unnormalised round trip. With n = 8, bins 0 and 4 are scaled by 1/8 and bins
            // 1 to 3 by 1/4; with n = 225, the last bin, 112, is doubled, as 2 * 112 isn't n.
            const T factor = T(k == 0 || 2 * k == n ? 1 : 2) / T(n);
            z[k].re *= factor, z[k].im *= factor;
        }
        // The upper bins must be cleared in every run, since the backward transform leaves its
        // last result there: z[5] to z[7] for n = 8.
        std::fill(z + n / 2 + 1, z + n, C{});
        run(backward);
    };
}
// Initialisation builds the plan in memory the caller provides, instead of handing back a pointer
// as for the cosine transforms, and the work buffer serves it as well as the runs. Among the
// lengths are odd ones, 225 and the prime 1009, which have no bin at exactly n/2.
#define BENCH_HILBERT(type, T, C)                                                                \
    BENCH(zolsHilbert_##type, {8, 20, 64, 100, 225, 1000, 1009, 1024, 44100, 65536}) {           \
        int planSize, bufferSize;                                                                \
        FUNCTION(zolsHilbertGetSize_##type)(int(n), hintNone, &planSize, &bufferSize);           \
        auto x = data<T>(n);                                                                     \
        auto z = data<C>(n);                                                                     \
        auto buffer = data<uint8_t>(size_t(bufferSize), 0);                                      \
        auto plan = reinterpret_cast<HilbertPlan_##type*>(object(planSize));                     \
        FUNCTION(zolsHilbertInit_##type)(int(n), hintNone, plan, buffer);                        \
        ours([=](auto* run) { return [=] { run(x, z, plan, buffer); }; });                       \
        rival("FFTW", analytic(n, x, z));                                                        \
    }
BENCH_HILBERT(32f32fc, float, Cplx32f)
BENCH_HILBERT(64f64fc, double, Cplx64f)

// One value of a spectrum: the recurrence that textbooks show.
template <class T, class X> Call recurrence(size_t n, const X* x, ComplexOf<T>* value, double frequency) {
    return [=] {
        // The frequency is in cycles per sample: 0.1234 gives an angle of about 0.775. Being
        // inside the closure, the cosine and sine are part of every run's cost.
        const double angle = 2 * std::numbers::pi * frequency;
        const T twice = T(2 * std::cos(angle)), c = T(std::cos(angle)), s = T(std::sin(angle));
        // The choice must be made at compile time, as a plain float or double has no re and im.
        if constexpr (isComplex<X>) {
            X last = {}, before = {};
            for (size_t i = 0; i < n; ++i) {
                // Twice the cosine is real, so the two parts never mix here; only the last step,
                // outside the loop, multiplies by the complex c + i s. The result is the sum of
                // x[i] turned by (n - i) angles: a single sample of 1 gives (c, s).
                X next = {x[i].re + twice * last.re - before.re, x[i].im + twice * last.im - before.im};
                before = last, last = next;
            }
            *value = {last.re * c - last.im * s - before.re, last.re * s + last.im * c - before.im};
        } else {
            // With real input the state stays real, which halves the work, and the imaginary part
            // of the result is just last * s.
            T last = 0, before = 0;
            for (size_t i = 0; i < n; ++i) {
                T next = T(x[i]) + twice * last - before;
                before = last, last = next;
            }
            *value = {last * c - before, last * s};
        }
    };
}
// Both sides write the same single value. T is the type of a real part and X that of a sample, so
// they differ for complex input.
#define BENCH_GOERTZEL(name, T, X)                                                             \
    BENCH(name, {20, 100, 1000, 100000}) {                                                     \
        auto x = data<X>(n);                                                                   \
        auto value = data<ComplexOf<T>>(1);                                                    \
        ours([=](auto* run) { return [=] { run(x, int(n), value, T(0.1234)); }; });            \
        rival("recurrence", recurrence<T>(n, x, value, 0.1234));                               \
    }
BENCH_GOERTZEL(zolsGoertz_32f, float, float)
BENCH_GOERTZEL(zolsGoertz_64f, double, double)
BENCH_GOERTZEL(zolsGoertz_32fc, float, Cplx32f)
BENCH_GOERTZEL(zolsGoertz_64fc, double, Cplx64f)

// Haar wavelets.
#define BENCH_HAAR(type, T)                                                                     \
    BENCH(zolsWTHaarFwd_##type, perVector<T>()) {                                               \
        auto x = data<T>(n), low = data<T>(n / 2), high = data<T>(n / 2);                       \
        ours([=](auto* run) { return [=] { run(x, int(n), low, high); }; });                    \
        rival("loop", [=] {                                                                     \
            for (size_t i = 0; i < n / 2; ++i) {                                                \
                T a = x[2 * i], b = x[2 * i + 1];                                               \
                low[i] = (a + b) / 2, high[i] = (b - a) / 2;                                    \
            }                                                                                   \
        });                                                                                     \
    }                                                                                           \
    BENCH(zolsWTHaarInv_##type, perVector<T>()) {                                               \
        auto x = data<T>(n), low = data<T>(n / 2), high = data<T>(n / 2);                       \
        ours([=](auto* run) { return [=] { run(low, high, x, int(n)); }; });                    \
        rival("loop", [=] {                                                                     \
            for (size_t i = 0; i < n / 2; ++i) x[2 * i] = low[i] - high[i], x[2 * i + 1] = low[i] + high[i]; \
        });                                                                                     \
    }
BENCH_HAAR(32f, float)
BENCH_HAAR(64f, double)

// Halves go to the even neighbour, as ours do.
BENCH(zolsWTHaarFwd_16s_Sfs, perVector<int16_t>()) {
    // Values up to 30000 in size let sums and differences reach 60000, which fits int16_t only
    // after halving.
    auto x = data<int16_t>(n, -30000, 30000), low = data<int16_t>(n / 2), high = data<int16_t>(n / 2);
    ours([=](auto* run) { return [=] { run(x, int(n), low, high, 0); }; });
    rival("loop", [=] {
        // Adding bit 1 of x before the shift sends halves to the even side: 5 gives 2, 7 gives 4
        // and -5 gives -2, while even x stay exact. Only the top needs a limit: 65535, the largest
        // difference of two int16_t, would give 32768, whereas the smallest sum, -65536, gives
        // -32768, which fits.
        auto half = [](int x) { return int16_t(std::min((x + (x >> 1 & 1)) >> 1, 32767)); };
        for (size_t i = 0; i < n / 2; ++i) {
            int a = x[2 * i], b = x[2 * i + 1];
            low[i] = half(a + b), high[i] = half(b - a);
        }
    });
}
BENCH(zolsWTHaarInv_16s_Sfs, perVector<int16_t>()) {
    // Unlike the forward direction, nothing is halved here, so these ranges make results overflow
    // and the saturation count: low = 30000 and high = -30000 give 60000, cut to 32767, and 0.
    auto x = data<int16_t>(n), low = data<int16_t>(n / 2, -30000, 30000), high = data<int16_t>(n / 2, -30000, 30000);
    ours([=](auto* run) { return [=] { run(low, high, x, int(n), 0); }; });
    rival("loop", [=] {
        auto cut = [](int x) { return int16_t(std::clamp(x, -32768, 32767)); };
        // Undoes the forward step, apart from its rounding and saturation: the pair 3, 7 has low 5
        // and high 2, and 5 - 2 and 5 + 2 bring it back.
        for (size_t i = 0; i < n / 2; ++i) x[2 * i] = cut(low[i] - high[i]), x[2 * i + 1] = cut(low[i] + high[i]);
    });
}

}  // namespace
