// Needs libfftw3-dev: fftw3 fftw3f
#include <bit>
#include <memory>

#include "fftw.h"

// FFTW asks these functions whether it may use AVX, and takes the program's before its own.
#define WITHOUT_AVX extern "C" [[gnu::visibility("default")]] int
WITHOUT_AVX fftw_have_simd_avx() { return 0; }
WITHOUT_AVX fftwf_have_simd_avx() { return 0; }

namespace {

std::vector<Size> points() {
    return {4, 8, 16, 32, 64, 128, 256, 1 << 10, 1 << 12, 1 << 14, 1 << 16, 1 << 18, 1 << 20};
}

// A function that builds a plan for n points, at every call in the same memory.
template <class GetSize, class Plan>
auto builder(GetSize getSize, ZolResult (*init)(Plan**, int, int, AlgHint, uint8_t*, uint8_t*), size_t n) {
    // The count of trailing zero bits is the base-2 logarithm only for a power of two: 1024 gives
    // 10, but 12 would give 2, a plan for 4 points. So the sizes in points() have to be powers of
    // two.
    int order = std::countr_zero(n), planSize, initSize, bufferSize;
    getSize(order, scaleNone, hintNone, &planSize, &initSize, &bufferSize);
    // One block serves both needs: the plan in the first planSize bytes, the work space of init
    // behind it. It is allocated once, so a timed build() doesn't pay for an allocation of this
    // block.
    auto memory = std::make_shared<std::vector<uint8_t>>(planSize + initSize);
    return [=] {
        Plan* plan;
        init(&plan, order, scaleNone, hintNone, memory->data(), memory->data() + planSize);
        // The pointer aims at the plan but shares ownership of the vector, so the memory outlives
        // the builder, which is often a temporary. A second call writes the same bytes again, and
        // an earlier plan of this builder doesn't survive it.
        return std::shared_ptr<Plan>(memory, plan);
    };
}

// Forward transforms beside FFTW's, and the set-up of a plan beside five of its transforms.
#define BENCH_FFT(kind, transform, X)                                                                   \
    BENCH(zolsFFTFwd_##transform, points()) {                                                           \
        auto plan = builder(FUNCTION(zolsFFTGetSize_##kind), FUNCTION(zolsFFTInit_##kind), n)();        \
        auto x = data<X>(n), y = data<X>(n + 2);                                                        \
        auto buffer = data<uint8_t>((n + 8) * sizeof(X), 0);                                            \
        ours([=](auto* forward) { return [=] { forward(x, y, plan.get(), buffer); }; });                \
        rival("FFTW", fftw(n, x, y));                                                                   \
    }                                                                                                   \
    BENCH(zolsFFTInit_##kind, {64, 256, 1 << 10, 1 << 12, 1 << 14, 1 << 16, 1 << 18}) {                 \
        auto build = builder(FUNCTION(zolsFFTGetSize_##kind), FUNCTION(zolsFFTInit_##kind), n);         \
        auto plan = builder(FUNCTION(zolsFFTGetSize_##kind), FUNCTION(zolsFFTInit_##kind), n)();        \
        auto x = data<X>(n), y = data<X>(n + 2);                                                        \
        auto buffer = data<uint8_t>((n + 8) * sizeof(X), 0);                                            \
        ours([=](auto*) { return [=] { build(); }; });                                                  \
        auto forward = FUNCTION(zolsFFTFwd_##transform);                                                \
        rival("5 transforms", [=] { for (int i = 0; i < 5; ++i) forward(x, y, plan.get(), buffer); });  \
    }
// The set-up benchmark has two builders because build() keeps rewriting its own block while the
// transforms need a plan that stays put. y has n + 2 elements since FFTW turns n reals into n / 2
// + 1 complex numbers: 8 floats become 5 pairs, 10 floats.
BENCH_FFT(C_32fc, CToC_32fc, Cplx32f)
BENCH_FFT(C_64fc, CToC_64fc, Cplx64f)
BENCH_FFT(R_32f, RToPerm_32f, float)
BENCH_FFT(R_64f, RToPerm_64f, double)

// Parts in arrays of their own.
BENCH(zolsFFTFwd_CToC_32f, points()) {
    auto plan = builder(FUNCTION(zolsFFTGetSize_C_32f), FUNCTION(zolsFFTInit_C_32f), n)();
    auto xRe = data<float>(n), xIm = data<float>(n), yRe = data<float>(n), yIm = data<float>(n);
    // A copy to restore the input from, as FFTW's planner writes over xRe and xIm.
    auto signal = data<float>(n);
    auto buffer = data<uint8_t>((n + 8) * 8, 0);
    ours([=](auto* forward) { return [=] { forward(xRe, xIm, yRe, yIm, plan.get(), buffer); }; });
    // Length, input stride and output stride. The split interface takes no direction: it
    // transforms forward, and backward only if real and imaginary parts are swapped.
    fftwf_iodim size = {int(n), 1, 1};
    auto rivalPlan = fftwf_plan_guru_split_dft(1, &size, 0, nullptr, xRe, xIm, yRe, yIm, effort(n));
    // This has to follow the planning, which would destroy the values. Both parts get the same
    // samples.
    std::copy(signal, signal + n, xRe), std::copy(signal, signal + n, xIm);
    rival("FFTW", [=] { run(rivalPlan); });
}

}  // namespace
