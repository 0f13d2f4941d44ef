// Needs libfftw3-dev: fftw3 fftw3f
#include <memory>

#include "fftw.h"

namespace {

// Products of small primes, primes, and lengths that sound cards and radios bring.
#define LENGTHS {12, 15, 20, 60, 100, 120, 225, 480, 1000, 1009, 1536, 10007, 44100, 48000}

// A function that builds a plan for n points, at every call in the same memory.
template <class GetSize, class Init> auto builder(GetSize getSize, Init init, size_t n) {
    // Sizes are asked for once, here; the returned lambda only initialises. One allocation holds
    // the plan and, from planSize on, the scratch memory of the set-up. The result points at the
    // plan but shares ownership of the whole vector, so the plan lives as long as a timed call
    // holds it. Calling the same builder again overwrites its earlier plan, which is why the
    // set-up benchmark makes a second builder for the plan that its transforms use.
    int planSize, initSize, bufferSize;
    getSize(int(n), scaleNone, hintNone, &planSize, &initSize, &bufferSize);
    auto memory = std::make_shared<std::vector<uint8_t>>(planSize + initSize);
    return [=] {
        init(int(n), scaleNone, hintNone, memory->data(), memory->data() + planSize);
        return std::shared_ptr<uint8_t>(memory, memory->data());
    };
}

// Forward transforms beside FFTW's, and the set-up of a plan beside ten of its transforms.
#define BENCH_DFT(getSize, initialise, forward, Plan, X)                                                \
    BENCH(forward, LENGTHS) {                                                                           \
        auto plan = builder(FUNCTION(getSize), FUNCTION(initialise), n)();                              \
        auto x = data<X>(n), y = data<X>(n + 2);                                                        \
        auto buffer = data<uint8_t>(16 * (n + 64) * sizeof(X), 0);                                      \
        ours([=](auto* run) { return [=] { run(x, y, reinterpret_cast<Plan*>(plan.get()), buffer); }; }); \
        rival("FFTW", fftw(n, x, y));                                                                   \
    }                                                                                                   \
    BENCH(initialise, LENGTHS) {                                                                        \
        auto build = builder(FUNCTION(getSize), FUNCTION(initialise), n);                               \
        auto plan = builder(FUNCTION(getSize), FUNCTION(initialise), n)();                              \
        auto x = data<X>(n), y = data<X>(n + 2);                                                        \
        auto buffer = data<uint8_t>(16 * (n + 64) * sizeof(X), 0);                                      \
        ours([=](auto*) { return [=] { build(); }; });                                                  \
        auto as = [](uint8_t* plan) { return reinterpret_cast<Plan*>(plan); };                          \
        auto run = FUNCTION(forward);                                                                   \
        rival("10 transforms", [=] { for (int i = 0; i < 10; ++i) run(x, y, as(plan.get()), buffer); }); \
    }
// Each line makes two benchmarks, one of the transform and one of its set-up. y has two spare
// elements because n real inputs give n / 2 + 1 complex outputs: 12 reals become 7 complex values,
// or 14 reals. For the set-up, the ratio column compares ten transforms with one initialisation,
// so 0.5 means that building a plan costs as much as 20 transforms. The lambda there ignores the
// function it is given, as the builder already holds the initialiser.
BENCH_DFT(zolsDFTGetSize_C_32fc, zolsDFTInit_C_32fc, zolsDFTFwd_CToC_32fc, DFTPlan_C_32fc, Cplx32f)
BENCH_DFT(zolsDFTGetSize_C_64fc, zolsDFTInit_C_64fc, zolsDFTFwd_CToC_64fc, DFTPlan_C_64fc, Cplx64f)
BENCH_DFT(zolsDFTGetSize_R_32f, zolsDFTInit_R_32f, zolsDFTFwd_RToCCS_32f, DFTPlan_R_32f, float)
BENCH_DFT(zolsDFTGetSize_R_64f, zolsDFTInit_R_64f, zolsDFTFwd_RToCCS_64f, DFTPlan_R_64f, double)

}  // namespace
