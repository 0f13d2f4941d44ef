// Analytic signals: real samples, and as imaginary parts the same signal with all its waves a quarter turn later: by a
// real transform, every bin times -i, and back.
#include "core/checks.h"
#include "core/complex.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/packed.h"
#include "fft/dft.h"
#include "zols/transform.h"

// Lies where the caller put it, at any address, and is read and written by copies; the plan of the transform follows.
struct HilbertPlan_32f32fc {
    static constexpr uint32_t kind = 0x434D4146;
    Identity id;  // without a place: the plan of the transform knows its own
    int32_t n;
};
struct HilbertPlan_64f64fc {
    static constexpr uint32_t kind = 0x434D4145;
    Identity id;  // without a place: the plan of the transform knows its own
    int32_t n;
};

namespace hilbert {
namespace {

template <class T> struct Dft;
template <> struct Dft<float> {
    using Plan = DFTPlan_R_32f;
    static constexpr auto complexSize = zolsDFTGetSize_C_32fc, size = zolsDFTGetSize_R_32f;
    static constexpr auto init = zolsDFTInit_R_32f;
    static constexpr auto forward = zolsDFTFwd_RToPerm_32f;
    static constexpr auto inverse = zolsDFTInv_PermToR_32f;
};
template <> struct Dft<double> {
    using Plan = DFTPlan_R_64f;
    static constexpr auto complexSize = zolsDFTGetSize_C_64fc, size = zolsDFTGetSize_R_64f;
    static constexpr auto init = zolsDFTInit_R_64f;
    static constexpr auto forward = zolsDFTFwd_RToPerm_64f;
    static constexpr auto inverse = zolsDFTInv_PermToR_64f;
};

// The byte counts that size queries report are part of the interface: those of a real and a complex transform.
struct Sizes { int64_t plan, buffer; };

template <class T> ZolResult sizesOf(int n, AlgHint hint, Sizes& sizes) {
    int points[3], samples[3];  // plan, buffer for Init, buffer for the transform
    if (ZolResult bad = Dft<T>::complexSize(n, scaleInvByN, hint, &points[0], &points[1], &points[2])) return bad;
    if (ZolResult bad = Dft<T>::size(n, scaleInvByN, hint, &samples[0], &samples[1], &samples[2])) return bad;
    sizes.plan = int64_t(points[0]) + samples[0] + 48;
    sizes.buffer = int64_t(std::max({points[1], points[2], samples[1], samples[2]})) + 16;
    return require(std::max(sizes.plan, sizes.buffer) <= INT32_MAX, zolErrSizeOverflow);
}

template <class T> ZolResult getSize(int n, AlgHint hint, int* planSize, int* bufferSize) {
    Sizes sizes;
    if (ZolResult bad = firstError(pointers(planSize, bufferSize), length(n))) return bad;
    if (ZolResult bad = sizesOf<T>(n, hint, sizes)) return bad;
    *planSize = int(sizes.plan), *bufferSize = int(sizes.buffer);
    return zolOk;
}

template <class P> uint8_t* behind(const P* plan) {
    return const_cast<uint8_t*>(reinterpret_cast<const uint8_t*>(plan)) + sizeof(P);
}

template <class T, class P> ZolResult init(int n, AlgHint hint, P* plan, uint8_t* buffer) {
    Sizes sizes;
    if (ZolResult bad = firstError(pointers(plan, buffer), length(n))) return bad;
    if (ZolResult bad = sizesOf<T>(n, hint, sizes)) return bad;
    if (ZolResult bad = Dft<T>::init(n, scaleInvByN, hint, behind(plan), buffer)) return bad;
    const P built = {identity(P::kind, nullptr), n};
    copy(&built, plan, 1);
    return zolOk;
}

// Pairs of re[i] and im[i]. im may be the second half of dst: pairs never reach what is still to be read.
template <class T, class C> void pairUp(const T* re, const T* im, C* dst, size_t n) {
    constexpr size_t N = Split<C>::N;
    eachBlock<N>(n, [](Block<T, N> a, Block<T, N> b) -> Block<C, N> { return Split<C>(a[0], b[0]); }, dst, re, im);
}
// The same where re is the first half of dst.
constexpr size_t few = 1024;
template <class T> [[gnu::noinline]] void pairUpFew(T* x, size_t n) {  // not inlined: one array for all the recursion
    T re[few];
    copy(x, re, n), pairUp(re, x + n, reinterpret_cast<ComplexOf<T>*>(x), n);
}
template <class T> void pairUpInPlace(T* x, size_t n) {
    if (n <= few) {
        pairUpFew(x, n);
    } else if (n % 2) {
        const T im = anywhere(x)[n];
        move(x + 1, x + 2, n - 1), anywhere(x)[1] = im;
        pairUpInPlace(x + 2, n - 1);
    } else {
        const size_t half = n / 2;
        auto a = anywhere(x + half), b = anywhere(x + n);
#pragma GCC ivdep
        for (size_t i = 0; i < half; ++i) { const T t = a[i]; a[i] = b[i], b[i] = t; }
        pairUpInPlace(x, half), pairUpInPlace(x + n, half);
    }
}

template <class T, class C, class P> ZolResult run(const T* src, C* dst, const P* plan, uint8_t* buffer) {
    if (ZolResult bad = pointers(src, dst, plan, buffer)) return bad;
    P own;
    copy(plan, &own, 1);
    if (!isKind(P::kind, plan)) return zolErrWrongObject;
    const size_t n = size_t(own.n);
    const auto* dft = reinterpret_cast<const typename Dft<T>::Plan*>(behind(plan));
    T* later = parts(dst) + n;  // a quarter turn
    if (ZolResult bad = Dft<T>::forward(src, later, dft, buffer)) return bad;
    const PackedSpectrum at = packedSpectrum(Packing::perm, n);
    zero(later, at.firstPair);
    C* bins = reinterpret_cast<C*>(later + at.firstPair);
    constexpr size_t N = Split<C>::N;
    eachBlock<N>(at.pairs, [](Split<C> z) -> Block<C, N> { return Split<C>(z.im, -z.re); }, bins, bins);
    if (ZolResult bad = Dft<T>::inverse(later, later, dft, buffer)) return bad;
    if (src == parts(dst)) pairUpInPlace(parts(dst), n);
    else pairUp(src, later, dst, n);
    return zolOk;
}

}  // namespace
}  // namespace hilbert

#define HILBERT(getSizeName, initName, name, T, C, Plan)                                                \
    ENTRY_WITH_CALLS(ZolResult, getSizeName)(int len, AlgHint hint, int* pSpecSize, int* pWorkBufSize) { \
        return hilbert::getSize<T>(len, hint, pSpecSize, pWorkBufSize);                                 \
    }                                                                                                   \
    ENTRY_WITH_CALLS(ZolResult, initName)(int len, AlgHint hint, Plan* pPlan, uint8_t* pBuffer) {       \
        return hilbert::init<T>(len, hint, pPlan, pBuffer);                                             \
    }                                                                                                   \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, C* pDst, const Plan* pPlan, uint8_t* pBuffer) {    \
        return hilbert::run(pSrc, pDst, pPlan, pBuffer);                                                \
    }
HILBERT(zolsHilbertGetSize_32f32fc, zolsHilbertInit_32f32fc, zolsHilbert_32f32fc, float, Cplx32f, HilbertPlan_32f32fc)
HILBERT(zolsHilbertGetSize_64f64fc, zolsHilbertInit_64f64fc, zolsHilbert_64f64fc, double, Cplx64f, HilbertPlan_64f64fc)
