// Cosine transforms, forwards and back.
#include "core/checks.h"
#include "core/entry.h"
#include "core/pick.h"
#include "xform/dct/even.h"
#include "xform/dct/few.h"
#include "xform/dct/odd.h"
#include "xform/dct/plan.h"

namespace dct {
namespace {

// The complex transform of n/2 points that `begin` writes: begin(z). Returns where the result stands.
template <bool inverse, class T, class Begin> const T* transformPoints(const Plan<T>& plan, T* work, Begin begin) {
    const size_t n = size_t(plan.n);
    if (plan.fft) {
        using C = ComplexOf<T>;
        // The n / 2 points fill the first n numbers of work and are transformed in place; what
        // lies behind them is the transform's own buffer.
        begin(work);
        C* z = reinterpret_cast<C*>(work);
        (inverse ? Fft<C>::inverse : Fft<C>::forward)(z, z, plan.fft, reinterpret_cast<uint8_t*>(work + n));
        return work;
    }
    // dataPlace counts complex points, hence the factor 2. Callers must go on from the returned
    // pointer, not from z.
    T* z = work + 2 * plan.points->dataPlace();
    begin(z);
    return plan.points->template alternate<inverse>(z, z + n, work);
}

// src may be dst: on every path the last read of src comes before the first write to dst, with
// work holding the data in between. Keep that order, or the in-place entries break.
template <bool inverse, class T> void transform(const Plan<T>& plan, const T* src, T* dst, T* work) {
    const size_t n = size_t(plan.n);
    if (plan.samples) {
        T* v = work + 2 * plan.samples->dataPlace();
        if constexpr (inverse) {
            // Half the gain, since each bin written here also stands for its conjugate. Bins start
            // at k = 1, so the first cosine is passed separately below. For n = 17 the last bin, k
            // = 8, ends at v[17]: v holds n + 1 numbers.
            cosinesToBins(src, v, n, plan.gain / 2);
            plan.samples->inverse(v, {*anywhere(src) * plan.first, 0}, v, 1, work);
            fromMiddle(ptrdiff_t(n), [=](ptrdiff_t i, ptrdiff_t at) { anywhere(dst)[size_t(at)] = v[i]; });
        } else {
            // For n = 17, v takes samples 8, 10 … 16, then 15, 13 … 1, then 0, 2, 4, 6. The
            // inverse walks the same order to put them back.
            fromMiddle(ptrdiff_t(n), [=](ptrdiff_t i, ptrdiff_t at) { v[i] = anywhere(src)[size_t(at)]; });
            *anywhere(dst) = plan.samples->forward(v, v, 1, work).first * plan.first;
            binsToCosines(v, dst, n, plan.gain);
        }
    } else if constexpr (inverse) {
        pointsToSamples(transformPoints<true>(plan, work, [&](T* z) {
            cosinesToPoints(src, z, n, plan.table, plan.first);
        }), dst, n);
    } else {
        pointsToCosines(transformPoints<false>(plan, work, [&](T* z) { samplesToPoints(src, z, n); }), dst, n,
                        plan.table, plan.first);
    }
}

template <bool inverse, class P, class T = typename P::T>
ZolResult run(const T* src, T* dst, const P* plan, uint8_t* buffer) {
    if (ZolResult bad = pointers(plan, src, dst)) return bad;
    if (!isKind(P::kind, plan)) return zolErrWrongObject;
    // This also refuses a null buffer for short lengths that never touch it, such as 15, because
    // their reported work size isn't 0.
    if (plan->needsBuffer && !buffer) return zolErrNullPointer;
    const int n = plan->n;
    if (methodOf(n) == Method::straight) {
        // pick turns n into a compile-time constant, which straight needs as a template argument.
        pick<1, 2, 4, 8>(n, [=](auto n) { straight<inverse, n>(src, dst); });
    } else if (methodOf(n) == Method::sums) {
        sums<inverse>(size_t(n), src, dst, plan->table, plan->first, plan->gain);
    } else if (!plan->fft && n <= largestFew<T>) {
        // Powers of two stay out of this branch even when they are short: 32 floats are below the
        // limit of 35, but their transform works in the caller's buffer.
        alignas(64) T work[workOfFew<T>];
        transform<inverse, T>(*plan, src, dst, work);
    } else {
        // The reported work size includes 64 bytes for this alignment.
        transform<inverse, T>(*plan, src, dst, aligned64<T>(buffer));
    }
    return zolOk;
}

}  // namespace
}  // namespace dct

#define DCT(name, inPlace, T, Plan, inverse)                                                          \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, T* pDst, const Plan* pPlan, uint8_t* pBuffer) {  \
        return dct::run<inverse>(pSrc, pDst, pPlan, pBuffer);                                         \
    }                                                                                                 \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(T* pSrcDst, const Plan* pPlan, uint8_t* pBuffer) {           \
        return name(pSrcDst, pSrcDst, pPlan, pBuffer);                                                \
    }
DCT(zolsDCTFwd_32f, zolsDCTFwd_32f_I, float, DCTFwdPlan_32f, false)
DCT(zolsDCTInv_32f, zolsDCTInv_32f_I, float, DCTInvPlan_32f, true)
DCT(zolsDCTFwd_64f, zolsDCTFwd_64f_I, double, DCTFwdPlan_64f, false)
DCT(zolsDCTInv_64f, zolsDCTInv_64f_I, double, DCTInvPlan_64f, true)
