// Products of packed spectra: one or two real bins, then complex ones.
#include "arith/complex_product.h"
#include "core/checks.h"
#include "core/entry.h"
#include "core/packed.h"

namespace {

// Multiplies two spectra stored as real numbers: first the bins that have no imaginary part, then
// the rest as complex pairs. The packing form only decides where these lie, and the product passed
// in decides whether one factor is conjugated. Checked entries come through multiplyPacked; the
// unchecked functions call this directly, so their callers must vouch for pointers and length.
template <class T, class Product>
void multiplySpectra(Packing form, const T* a, const T* b, T* dst, size_t n, Product product) {
    PackedSpectrum s = packedSpectrum(form, n);
    auto multiplyReal = [&](size_t i) { anywhere(dst)[i] = anywhere(a)[i] * anywhere(b)[i]; };
    // Element 0 is used without a test, so n must be at least 1.
    multiplyReal(0);
    // Only an even length has a second real bin: n = 8 is 2 real values and 3 pairs, n = 7 is 1
    // and 3.
    if (n % 2 == 0) multiplyReal(s.half);
    // The count is in real numbers, two for each pair.
    eachVec(2 * s.pairs, product, dst + s.firstPair, a + s.firstPair, b + s.firstPair);
}

constexpr auto plain = [](auto a, auto b) { return complexProduct(a, b); };
// Unlike the plain product this one depends on the order of its operands: swapping them conjugates
// the result.
constexpr auto conjugate = [](auto a, auto b) { return conjugateProduct(a, b); };

template <class T, class Product>
ZolResult multiplyPacked(Packing form, const T* a, const T* b, T* dst, int len, Product product) {
    if (ZolResult bad = firstError(pointers(a, b, dst), length(len))) return bad;
    multiplySpectra(form, a, b, dst, size_t(len), product);
    return zolOk;
}

}  // namespace

#define MULTIPLY_PACKED(name, inPlace, T, form) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pDst, int len) { \
        return multiplyPacked(form, pSrc1, pSrc2, pDst, len, plain); \
    } \
    ENTRY(ZolResult, inPlace)(const T* pSrc, T* pSrcDst, int len) { \
        return multiplyPacked(form, pSrc, pSrcDst, pSrcDst, len, plain); \
    }
MULTIPLY_PACKED(zolsMulPerm_32f, zolsMulPerm_32f_I, float, Packing::perm)
MULTIPLY_PACKED(zolsMulPerm_64f, zolsMulPerm_64f_I, double, Packing::perm)
MULTIPLY_PACKED(zolsMulPack_32f, zolsMulPack_32f_I, float, Packing::pack)
MULTIPLY_PACKED(zolsMulPack_64f, zolsMulPack_64f_I, double, Packing::pack)

#define MULTIPLY_CONJUGATE(name, T, unchecked) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pSrcDst, int len) { \
        return multiplyPacked(Packing::pack, pSrc, pSrcDst, pSrcDst, len, conjugate); \
    } \
    void unchecked(const T* pSrcA, const T* pSrcB, T* pDst, int len) { \
        multiplySpectra(Packing::pack, pSrcA, pSrcB, pDst, size_t(len), conjugate); \
    }
MULTIPLY_CONJUGATE(zolsMulPackConj_32f_I, float, q5_ownsMulPackConj_32f)
MULTIPLY_CONJUGATE(zolsMulPackConj_64f_I, double, q5_ownsMulPackConj_64f)
