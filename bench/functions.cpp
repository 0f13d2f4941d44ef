// Needs libsleef-dev: sleef
#include <nmmintrin.h>
#include <sleef.h>
#include <volk/volk.h>
#include <volk/volk_32fc_magnitude_32f.h>

#include <cmath>

#include "bench.h"

namespace {

// A rival's function for one register, over a whole vector.
template <auto f> void registers(const float* s, float* d, size_t n) {
    // There is no tail, so n must be a multiple of 4: 6 elements would load and store 8. Since f
    // is a template argument, the compiler knows the function and needn't call through a pointer.
    for (size_t i = 0; i < n; i += 4) _mm_storeu_ps(d + i, f(_mm_loadu_ps(s + i)));
}
// The pointer type chooses between the overloads, and just the chosen body is instantiated, so f
// has to fit only that one. Here n must be even.
template <auto f> void registers(const double* s, double* d, size_t n) {
    for (size_t i = 0; i < n; i += 2) _mm_storeu_pd(d + i, f(_mm_loadu_pd(s + i)));
}

// The bounds keep the inputs where the function is defined and its result finite: logarithms start
// at 1e-3, roots at 0, and exp(10) is only about 22026.
#define FUNCTION_OF_ONE(name, T, low, high, who, run)                         \
    BENCH(name, perVector<T>()) {                                             \
        auto s = data<T>(n, low, high), d = data<T>(n);                       \
        ours([=](auto* f) { return [=] { f(s, d, int(n)); }; });              \
        rival(who, [=] { run(s, d, n); });                                    \
    }
// In SLEEF's names u10 and u35 stand for error bounds of 1.0 and 3.5 units in the last place, and
// the digit before them for the lanes.
FUNCTION_OF_ONE(zolsExp_32f, float, -10, 10, "SLEEF", registers<Sleef_expf4_u10sse4>)
FUNCTION_OF_ONE(zolsExp_64f, double, -10, 10, "SLEEF", registers<Sleef_expd2_u10sse4>)
FUNCTION_OF_ONE(zolsLn_32f, float, 1e-3, 1e3, "SLEEF", registers<Sleef_logf4_u35sse4>)
FUNCTION_OF_ONE(zolsLn_64f, double, 1e-3, 1e3, "SLEEF", registers<Sleef_logd2_u35sse4>)
FUNCTION_OF_ONE(zolsArctan_32f, float, -10, 10, "SLEEF", registers<Sleef_atanf4_u35sse4>)
FUNCTION_OF_ONE(zolsArctan_64f, double, -10, 10, "SLEEF", registers<Sleef_atand2_u35sse4>)
FUNCTION_OF_ONE(zolsCubrt_32f, float, -10, 10, "SLEEF", registers<Sleef_cbrtf4_u35sse4>)
FUNCTION_OF_ONE(zolsSqrt_32f, float, 0, 10, "sqrtps", registers<_mm_sqrt_ps>)
FUNCTION_OF_ONE(zolsSqrt_64f, double, 0, 10, "sqrtpd", registers<_mm_sqrt_pd>)

BENCH(zolsMagnitude_32fc, perVector<Cplx32f>()) {
    auto z = data<Cplx32f>(n);
    auto d = data<float>(n);
    ours([=](auto* f) { return [=] { f(z, d, int(n)); }; });
    // VOLK's complex type is a pair of floats, real part first, so the cast changes no data.
    auto samples = reinterpret_cast<const lv_32fc_t*>(z);
    // Naming the kernel goes past VOLK's choice by processor and holds the rival to SSE3; the u
    // variant accepts unaligned pointers.
    rival("VOLK", [=] { volk_32fc_magnitude_32f_u_sse3(d, samples, unsigned(n)); });
}
// Angles by SLEEF, with or without the magnitudes.
__m128 angles(__m128 a, __m128 b) {
    // a holds re0 im0 re1 im1 and b the next two numbers. 0xDD picks lanes 1 and 3 of each, the
    // imaginary parts, and 0x88 lanes 0 and 2, the real parts. atan2 wants the imaginary part
    // first.
    return Sleef_atan2f4_u35sse4(_mm_shuffle_ps(a, b, 0xDD), _mm_shuffle_ps(a, b, 0x88));
}
// With one number in each register, the high halves are the imaginary parts and the low halves the
// real ones.
__m128d angles(__m128d a, __m128d b) { return Sleef_atan2d2_u35sse4(_mm_unpackhi_pd(a, b), _mm_unpacklo_pd(a, b)); }

BENCH(zolsPhase_32fc, perVector<Cplx32f>()) {
    auto z = data<Cplx32f>(n);
    auto d = data<float>(n);
    ours([=](auto* f) { return [=] { f(z, d, int(n)); }; });
    // Four numbers fill two registers, hence the second load at i + 2. Again there is no tail: n
    // must be a multiple of 4.
    rival("SLEEF", [=] {
        for (size_t i = 0; i < n; i += 4)
            _mm_storeu_ps(d + i, angles(_mm_loadu_ps(&z[i].re), _mm_loadu_ps(&z[i + 2].re)));
    });
}
BENCH(zolsPhase_64fc, perVector<Cplx64f>()) {
    auto z = data<Cplx64f>(n);
    auto d = data<double>(n);
    ours([=](auto* f) { return [=] { f(z, d, int(n)); }; });
    rival("SLEEF", [=] {
        for (size_t i = 0; i < n; i += 2)
            _mm_storeu_pd(d + i, angles(_mm_loadu_pd(&z[i].re), _mm_loadu_pd(&z[i + 1].re)));
    });
}
BENCH(zolsCartToPolar_32fc, perVector<Cplx32f>()) {
    auto z = data<Cplx32f>(n);
    auto m = data<float>(n), d = data<float>(n);
    ours([=](auto* f) { return [=] { f(z, m, d, int(n)); }; });
    rival("SLEEF", [=] {
        for (size_t i = 0; i < n; i += 4) {
            __m128 a = _mm_loadu_ps(&z[i].re), b = _mm_loadu_ps(&z[i + 2].re);
            // The horizontal sum adds neighbours, re * re + im * im, and leaves the four results
            // in the order of the input: 3 and 4 give 9 + 16 = 25, then 5.
            _mm_storeu_ps(m + i, _mm_sqrt_ps(_mm_hadd_ps(_mm_mul_ps(a, a), _mm_mul_ps(b, b))));
            _mm_storeu_ps(d + i, angles(a, b));
        }
    });
}
BENCH(zolsCartToPolar_64fc, perVector<Cplx64f>()) {
    auto z = data<Cplx64f>(n);
    auto m = data<double>(n), d = data<double>(n);
    ours([=](auto* f) { return [=] { f(z, m, d, int(n)); }; });
    rival("SLEEF", [=] {
        for (size_t i = 0; i < n; i += 2) {
            __m128d a = _mm_loadu_pd(&z[i].re), b = _mm_loadu_pd(&z[i + 1].re);
            // The same steps on two numbers a turn, so an even n is enough.
            _mm_storeu_pd(m + i, _mm_sqrt_pd(_mm_hadd_pd(_mm_mul_pd(a, a), _mm_mul_pd(b, b))));
            _mm_storeu_pd(d + i, angles(a, b));
        }
    });
}
BENCH(zolsPolarToCart_32f, perVector<float>()) {
    // Angles from -3 to 3 stay just within half a turn either way.
    auto m = data<float>(n), a = data<float>(n, -3, 3), re = data<float>(n), im = data<float>(n);
    ours([=](auto* f) { return [=] { f(m, a, re, im, int(n)); }; });
    rival("SLEEF", [=] {
        for (size_t i = 0; i < n; i += 4) {
            // SLEEF returns the sine in x and the cosine in y, so the real part takes y.
            auto both = Sleef_sincosf4_u35sse4(_mm_loadu_ps(a + i));
            __m128 size = _mm_loadu_ps(m + i);
            _mm_storeu_ps(re + i, _mm_mul_ps(both.y, size)), _mm_storeu_ps(im + i, _mm_mul_ps(both.x, size));
        }
    });
}

// Integers: 16 bits beside the loop that one would write.
BENCH(zolsMagnitude_16sc_Sfs, perVector<Cplx16s>()) {
    auto z = data<Cplx16s>(n, -32768, 32767);
    auto d = data<int16_t>(n);
    // A scale factor of 1 halves the result, as the loop's 0.5 does. The largest magnitude, about
    // 46341, wouldn't fit 16 signed bits, but its half, about 23170, does.
    ours([=](auto* f) { return [=] { f(z, d, int(n), 1); }; });
    rival("loop", [=] {
        for (size_t i = 0; i < n; ++i) {
            // The sum of squares reaches 2^31, which a double holds exactly and a float in general
            // doesn't.
            double re = z[i].re, im = z[i].im;
            d[i] = int16_t(std::nearbyint(std::sqrt(re * re + im * im) * 0.5));
        }
    });
}
BENCH(zolsSqrt_16u_Sfs, perVector<uint16_t>()) {
    auto s = data<uint16_t>(n, 0, 65535), d = data<uint16_t>(n);
    ours([=](auto* f) { return [=] { f(s, d, int(n), 0); }; });
    // A float holds 16 bits exactly, and the largest root rounds to 256, so nothing needs
    // clamping.
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = uint16_t(std::nearbyint(std::sqrt(float(s[i])))); });
}
BENCH(zolsLn_32s_Sfs, perVector<int32_t>()) {
    // Starting at 1 avoids the logarithm of 0, an infinity that has no integer value.
    auto s = data<int32_t>(n, 1, 2e9), d = data<int32_t>(n);
    // A scale factor of -10 multiplies by 2^10, like the loop's 1024: the logarithm of 2e9, about
    // 21.4, becomes about 21930.
    ours([=](auto* f) { return [=] { f(s, d, int(n), -10); }; });
    rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = int32_t(std::nearbyint(std::log(float(s[i])) * 1024)); });
}

}  // namespace
