// Complex vectors: conjugated, built from real ones, taken apart, completed from half a spectrum.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/flip.h"
#include "core/packed.h"

namespace {

// Changes the sign of imaginary parts: of floating-point ones as a bit, of integers with saturation.
template <class C> struct Conjugate {
    using T = Part<C>;
    // The even lanes hold zero, so real parts pass unchanged. The odd lanes, where imaginary parts
    // stand, hold the sign bit alone or, for integers, all ones.
    Vec<T> odd = repeated(std::is_floating_point_v<T> ? C{0, T(-0.0)} : C{0, T(-1)});

    Vec<T> operator()(Vec<T> v) const {
        // Flipping all bits of an integer gives -v - 1, and subtracting -1 makes that -v: 3
        // becomes -4, then -3. For -32768 the flip gives 32767, where saturation holds it instead
        // of wrapping back.
        if constexpr (std::is_floating_point_v<T>) return v ^ odd;
        else return subSaturated(v ^ odd, odd);
    }
};

template <class C> ZolResult conjugate(const C* src, C* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    // The lanes are parts, two to an element. len is widened before the doubling, which could
    // overflow an int.
    eachVec(parts(src), parts(dst), 2 * size_t(len), Conjugate<C>());
    return zolOk;
}

template <class C> ZolResult conjugateFlipped(const C* src, C* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    flip(src, dst, size_t(len), Conjugate<C>());
    return zolOk;
}

// src may be where dst is: what the move overwrites has been read before.
template <Packing form, class C> ZolResult complete(const Part<C>* src, C* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    size_t n = size_t(len);
    PackedSpectrum packed = packedSpectrum(form, n);
    // Reads one real bin. The ccs form has a slot for its imaginary part, which is carried over as
    // it stands, not forced to zero.
    auto real = [in = anywhere(src)](size_t i) { return C{in[i], form == Packing::ccs ? in[i + 1] : 0}; };
    auto* out = anywhere(dst);
    // Both are read ahead of the move, which may overwrite them in place: in pack form with n = 8,
    // R4 stands in slot 7, and the move takes slots 1 to 6 to slots 2 to 7. Odd n has no middle
    // bin, so packed.half must not be used there.
    C first = real(0), middle = n % 2 ? C{} : real(packed.half);
    move(src + packed.firstPair, parts(dst + 1), 2 * packed.pairs);
    // Has to follow the move: in place, out[0] covers slots 0 and 1, and in pack form slot 1 holds
    // R1 until it has been moved.
    out[0] = first;
    if (n % 2 == 0) out[n / 2] = middle;
    // Bin n - k is the conjugate of bin k. With n = 8, bins 1 to 3 give 7 down to 5 around the
    // middle bin 4; with n = 7, they give 6 down to 4. For n = 1 and n = 2 there are no pairs.
    if (packed.pairs) flip(dst + 1, dst + (n - packed.pairs), packed.pairs, Conjugate<C>());
    return zolOk;
}

// As many elements as fill a register with one of their parts.
template <class C> inline constexpr size_t block = 16 / sizeof(Part<C>);
template <class C> using Complex = Block<C, block<C>>;
template <class C> using Real = Block<Part<C>, block<C>>;

// Either re or im may be null and then counts as zeros; both null is an error.
template <class C> ZolResult join(const Part<C>* re, const Part<C>* im, C* dst, int len) {
    if (ZolResult bad = firstError(pointers(dst), length(len), require(re || im, zolErrNullPointer))) return bad;
    size_t n = size_t(len);
    auto joined = [](auto r, auto i) { return Complex<C>{interleaveLow(r, i), interleaveHigh(r, i)}; };
    const Vec<Part<C>> none(0);
    // A null source must not be loaded, so each case has a loop that reads only what is there.
    if (!im) eachBlock<block<C>>(n, [=](Real<C> r) { return joined(r[0], none); }, dst, re);
    else if (!re) eachBlock<block<C>>(n, [=](Real<C> i) { return joined(none, i[0]); }, dst, im);
    else eachBlock<block<C>>(n, [=](Real<C> r, Real<C> i) { return joined(r[0], i[0]); }, dst, re, im);
    return zolOk;
}

template <class C> ZolResult realParts(const C* src, Part<C>* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachBlock<block<C>>(size_t(len), [](Complex<C> z) { return Real<C>{evens(z[0], z[1])}; }, dst, src);
    return zolOk;
}

template <class C> ZolResult imaginaryParts(const C* src, Part<C>* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    eachBlock<block<C>>(size_t(len), [](Complex<C> z) { return Real<C>{odds(z[0], z[1])}; }, dst, src);
    return zolOk;
}

// With two outputs, which eachBlock doesn't serve, this runs its own streamed, whole-block and
// tail stages, with i as their common position.
template <class C> ZolResult split(const C* src, Part<C>* re, Part<C>* im, int len) {
    if (ZolResult bad = firstError(pointers(src, re, im), length(len))) return bad;
    size_t n = size_t(len), i = 0;
    auto put = [&](Complex<C> z, auto store) {
        store(Real<C>{evens(z[0], z[1])}, re + i);
        store(Real<C>{odds(z[0], z[1])}, im + i);
    };
    auto store = [](auto x, auto* to) { x.store(to); };
    // Streamed stores need 16-byte boundaries. One head can bring both outputs there only if their
    // distance is a multiple of 16.
    auto distance = reinterpret_cast<intptr_t>(im) - reinterpret_cast<intptr_t>(re);
    if (loops::streams(re, n, src) && distance % 16 == 0) [[unlikely]] {
        put(Complex<C>::load(src), store);
        // The block just stored covers the head. If re lies 8 bytes past a boundary, floats stream
        // from i = 2, and elements 2 and 3 are written again with the same values.
        i = -reinterpret_cast<uintptr_t>(re) % 16 / sizeof(*re);
        for (; i + block<C> <= n; i += block<C>) put(Complex<C>::load(src + i), [](auto x, auto* to) { x.stream(to); });
        // Streamed stores are weakly ordered; the fence puts them ahead of any store that follows.
        _mm_sfence();
    }
    for (; i + block<C> <= n; i += block<C>) put(Complex<C>::load(src + i), store);
    if (i < n) put(Complex<C>::loadPart(src + i, n - i), [&](auto x, auto* to) { x.storePart(to, n - i); });
    return zolOk;
}

}  // namespace

#define CONJ(name, C) \
    ENTRY(ZolResult, name)(const C* pSrc, C* pDst, int len) { return conjugate(pSrc, pDst, len); } \
    ENTRY(ZolResult, name##_I)(C* pSrcDst, int len) { return conjugate(pSrcDst, pSrcDst, len); }
CONJ(zolsConj_16sc, Cplx16s)
CONJ(zolsConj_32fc, Cplx32f)
CONJ(zolsConj_64fc, Cplx64f)

#define CONJ_FLIP(name, C) \
    ENTRY(ZolResult, name)(const C* pSrc, C* pDst, int len) { return conjugateFlipped(pSrc, pDst, len); }
CONJ_FLIP(zolsConjFlip_16sc, Cplx16s)
CONJ_FLIP(zolsConjFlip_32fc, Cplx32f)
CONJ_FLIP(zolsConjFlip_64fc, Cplx64f)

#define COMPLETE(name, C, form) \
    ENTRY(ZolResult, name)(const Part<C>* pSrc, C* pDst, int len) { return complete<form>(pSrc, pDst, len); } \
    ENTRY(ZolResult, name##_I)(C* pSrcDst, int len) { return complete<form>(parts<const C>(pSrcDst), pSrcDst, len); }
COMPLETE(zolsConjPerm_32fc, Cplx32f, Packing::perm)
COMPLETE(zolsConjPerm_64fc, Cplx64f, Packing::perm)
COMPLETE(zolsConjPack_32fc, Cplx32f, Packing::pack)
COMPLETE(zolsConjPack_64fc, Cplx64f, Packing::pack)
COMPLETE(zolsConjCcs_32fc, Cplx32f, Packing::ccs)
COMPLETE(zolsConjCcs_64fc, Cplx64f, Packing::ccs)

#define REAL_TO_CPLX(name, C) \
    ENTRY(ZolResult, name)(const Part<C>* pSrcRe, const Part<C>* pSrcIm, C* pDst, int len) { \
        return join(pSrcRe, pSrcIm, pDst, len); \
    }
REAL_TO_CPLX(zolsRealToCplx_16s, Cplx16s)
REAL_TO_CPLX(zolsRealToCplx_32f, Cplx32f)
REAL_TO_CPLX(zolsRealToCplx_64f, Cplx64f)

#define CPLX_TO_REAL(name, C) \
    ENTRY(ZolResult, name)(const C* pSrc, Part<C>* pDstRe, Part<C>* pDstIm, int len) { \
        return split(pSrc, pDstRe, pDstIm, len); \
    }
CPLX_TO_REAL(zolsCplxToReal_16sc, Cplx16s)
CPLX_TO_REAL(zolsCplxToReal_32fc, Cplx32f)
CPLX_TO_REAL(zolsCplxToReal_64fc, Cplx64f)

#define PART(name, C, part) \
    ENTRY(ZolResult, name)(const C* pSrc, Part<C>* pDst, int len) { return part(pSrc, pDst, len); }
PART(zolsReal_16sc, Cplx16s, realParts)
PART(zolsReal_32fc, Cplx32f, realParts)
PART(zolsReal_64fc, Cplx64f, realParts)
PART(zolsImag_16sc, Cplx16s, imaginaryParts)
PART(zolsImag_32fc, Cplx32f, imaginaryParts)
PART(zolsImag_64fc, Cplx64f, imaginaryParts)
