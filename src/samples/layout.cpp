// Complex vectors: conjugated, built from real ones, taken apart, completed from half a spectrum.
#include "core/checks.h"
#include "core/complex.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/flip.h"
#include "core/packed.h"

namespace {

// Changes the sign of imaginary parts: of floating-point ones as a bit, of integers with saturation.
template <class C> struct Conjugate {
    using T = Part<C>;
    // One complex number repeated across the vector, with 0 in the real lanes so that these pass
    // through unchanged. Vectors must therefore start at a real part.
    Vec<T> odd = repeated(std::is_floating_point_v<T> ? C{0, T(-0.0)} : C{0, T(-1)});

    Vec<T> operator()(Vec<T> v) const {
        // For integers, v ^ -1 is -v - 1, and subtracting -1 completes the negation. Saturation
        // matters for the lowest value alone: -32768 becomes 32767 by the first step and stays
        // there, where a plain subtraction would wrap back to -32768.
        if constexpr (std::is_floating_point_v<T>) return v ^ odd;
        else return subSaturated(v ^ odd, odd);
    }
};

template <class C> ZolResult conjugate(const C* src, C* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    // Works on single parts, two per number. The length is widened before it is doubled, so that
    // the product can't overflow an int.
    eachVec(2 * size_t(len), Conjugate<C>(), parts(dst), parts(src));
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
    // Reads an entry that stands for a real number. The ccs form stores an imaginary part beside
    // it, which is kept; for the other forms it is 0.
    auto real = [in = anywhere(src)](size_t i) { return C{in[i], form == Packing::ccs ? in[i + 1] : 0}; };
    auto out = anywhere(dst);
    // Both are read before anything is written, as the move may overwrite them when src and dst
    // are the same. An odd length has no middle entry.
    C first = real(0), middle = n % 2 ? C{} : real(packed.half);
    // Comes before the write to out[0], which covers the first two parts of the buffer: in place,
    // the second may still be input to the move.
    move(src + packed.firstPair, parts(dst + 1), 2 * packed.pairs);
    out[0] = first;
    if (n % 2 == 0) out[n / 2] = middle;
    // Fills the upper half with the conjugates of the lower in reverse. For n = 8 with 3 pairs,
    // entries 1 to 3 go to 7 down to 5, around the middle at 4. Source and destination don't
    // overlap.
    if (packed.pairs) flip(dst + 1, dst + (n - packed.pairs), packed.pairs, Conjugate<C>());
    return zolOk;
}

template <class C> ZolResult join(const Part<C>* re, const Part<C>* im, C* dst, int len) {
    // One of the two sources may be null and then counts as zeros; only both together are an
    // error.
    if (ZolResult bad = firstError(pointers(dst), length(len), require(re || im, zolErrNullPointer))) return bad;
    constexpr size_t N = Split<C>::N;
    using Parts = Block<Part<C>, N>;
    using Samples = Block<C, N>;
    const Vec<Part<C>> none(0);
    size_t n = size_t(len);
    if (!im) eachBlock<N>(n, [=](Parts r) -> Samples { return Split<C>(r[0], none); }, dst, re);
    else if (!re) eachBlock<N>(n, [=](Parts i) -> Samples { return Split<C>(none, i[0]); }, dst, im);
    else eachBlock<N, 4>(n, [](Parts r, Parts i) -> Samples { return Split<C>(held(r[0]), held(i[0])); }, dst, re, im);
    return zolOk;
}

// `part` is a pointer to the member re or im of Split, fixed at compile time, so that one template
// serves both exports without a test in the loop.
template <auto part, class C> ZolResult onePart(const C* src, Part<C>* dst, int len) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    constexpr size_t N = Split<C>::N;
    eachBlock<N>(size_t(len), [](Split<C> z) { return Block<Part<C>, N>{z.*part}; }, dst, src);
    return zolOk;
}

template <class C> ZolResult split(const C* src, Part<C>* re, Part<C>* im, int len) {
    if (ZolResult bad = firstError(pointers(src, re, im), length(len))) return bad;
    constexpr size_t N = Split<C>::N;
    size_t n = size_t(len), i = 0;
    // Both lambdas hold `i` by reference and so follow the loops below.
    auto load = [&] { return Split<C>(Block<C, N>::load(src + i)); };
    auto store = [&](Split<C> z) { z.re.store(re + i), z.im.store(im + i); };
    // Streaming needs aligned addresses. One start index can align both outputs only if they lie a
    // multiple of 16 bytes apart.
    auto distance = reinterpret_cast<intptr_t>(im) - reinterpret_cast<intptr_t>(re);
    if (loops::streams(re, n, src) && apart(im, n, src, n) && distance % 16 == 0) [[unlikely]] {
        // An ordinary store covers the start, up to the first aligned element. With floats and
        // `re` 4 bytes past a boundary, streaming starts at i = 12 / 4 = 3; elements written twice
        // get the same values, since the source lies apart from both outputs.
        store(load());
        for (i = -reinterpret_cast<uintptr_t>(re) % 16 / sizeof(*re); i + N <= n; i += N) {
            Split<C> z = load();
            z.re.stream(re + i), z.im.stream(im + i);
        }
        endStreams();
    }
#pragma GCC unroll 4  // a shorter loop would take longer where it crosses a cache line
    // Goes on from wherever `i` stands: at 0 if nothing was streamed, otherwise with less than a
    // block left, so that just the part below remains.
    for (; i + N <= n; i += N) store(load());
    if (i < n) {
        Split<C> z = Block<C, N>::loadPart(src + i, n - i);
        z.re.storePart(re + i, n - i), z.im.storePart(im + i, n - i);
    }
    return zolOk;
}

}  // namespace

#define CONJ(name, inPlace, C) \
    ENTRY(ZolResult, name)(const C* pSrc, C* pDst, int len) { return conjugate(pSrc, pDst, len); } \
    ENTRY(ZolResult, inPlace)(C* pSrcDst, int len) { return conjugate(pSrcDst, pSrcDst, len); }
CONJ(zolsConj_16sc, zolsConj_16sc_I, Cplx16s)
CONJ(zolsConj_32fc, zolsConj_32fc_I, Cplx32f)
CONJ(zolsConj_64fc, zolsConj_64fc_I, Cplx64f)

#define CONJ_FLIP(name, C) \
    ENTRY(ZolResult, name)(const C* pSrc, C* pDst, int len) { return conjugateFlipped(pSrc, pDst, len); }
CONJ_FLIP(zolsConjFlip_16sc, Cplx16s)
CONJ_FLIP(zolsConjFlip_32fc, Cplx32f)
CONJ_FLIP(zolsConjFlip_64fc, Cplx64f)

#define COMPLETE(name, inPlace, C, form) \
    ENTRY(ZolResult, name)(const Part<C>* pSrc, C* pDst, int len) { return complete<form>(pSrc, pDst, len); } \
    ENTRY(ZolResult, inPlace)(C* pSrcDst, int len) { return complete<form>(parts<const C>(pSrcDst), pSrcDst, len); }
COMPLETE(zolsConjPerm_32fc, zolsConjPerm_32fc_I, Cplx32f, Packing::perm)
COMPLETE(zolsConjPerm_64fc, zolsConjPerm_64fc_I, Cplx64f, Packing::perm)
COMPLETE(zolsConjPack_32fc, zolsConjPack_32fc_I, Cplx32f, Packing::pack)
COMPLETE(zolsConjPack_64fc, zolsConjPack_64fc_I, Cplx64f, Packing::pack)
COMPLETE(zolsConjCcs_32fc, zolsConjCcs_32fc_I, Cplx32f, Packing::ccs)
COMPLETE(zolsConjCcs_64fc, zolsConjCcs_64fc_I, Cplx64f, Packing::ccs)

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
    ENTRY(ZolResult, name)(const C* pSrc, Part<C>* pDst, int len) { return onePart<&Split<C>::part>(pSrc, pDst, len); }
PART(zolsReal_16sc, Cplx16s, re)
PART(zolsReal_32fc, Cplx32f, re)
PART(zolsReal_64fc, Cplx64f, re)
PART(zolsImag_16sc, Cplx16s, im)
PART(zolsImag_32fc, Cplx32f, im)
PART(zolsImag_64fc, Cplx64f, im)
