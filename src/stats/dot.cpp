// Dot products.
#include "stats/dot.h"

#include "core/checks.h"
#include "core/entry.h"
#include "core/float_mode.h"
#include "stats/scaled.h"

// Entry points for dot products of real and complex vectors, made by one macro for each way of
// summing. Each checks pointers and length, then hands over to dot, which sums in a floating-point
// type, or to dot16, which sums in integers, and converts the result only at the end.
#define PRODUCT(name, A, S, T, D) \
    ENTRY(ZolResult, name)(const S* pSrc1, const T* pSrc2, int len, D* pDp) { \
        if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDp), length(len))) return bad; \
        *pDp = dot<A, D>(size_t(len), pSrc1, pSrc2); \
        return zolOk; \
    }
// The first type after the name is the one summed in. A product of two floats has at most 48
// significant bits, so double holds it exactly, though their sum may still be rounded.
PRODUCT(zolsDotProd_32f, float, float, float, float)
PRODUCT(zolsDotProd_32fc, float, Cplx32f, Cplx32f, Cplx32f)
PRODUCT(zolsDotProd_32f32fc, float, float, Cplx32f, Cplx32f)
PRODUCT(zolsDotProd_32f64f, double, float, float, double)
PRODUCT(zolsDotProd_32fc64fc, double, Cplx32f, Cplx32f, Cplx64f)
PRODUCT(zolsDotProd_32f32fc64fc, double, float, Cplx32f, Cplx64f)
PRODUCT(zolsDotProd_64f, double, double, double, double)
PRODUCT(zolsDotProd_64fc, double, Cplx64f, Cplx64f, Cplx64f)
PRODUCT(zolsDotProd_64f64fc, double, double, Cplx64f, Cplx64f)

// --- Exact.
#define EXACT(name, S, T, D) \
    ENTRY(ZolResult, name)(const S* pSrc1, const T* pSrc2, int len, D* pDp) { \
        if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDp), length(len))) return bad; \
        *pDp = D(dot16(size_t(len), pSrc1, pSrc2)); \
        return zolOk; \
    }
EXACT(zolsDotProd_16s64s, int16_t, int16_t, int64_t)
EXACT(zolsDotProd_16s32f, int16_t, int16_t, float)
EXACT(zolsDotProd_16sc64sc, Cplx16s, Cplx16s, Cplx64s)
EXACT(zolsDotProd_16s16sc64sc, int16_t, Cplx16s, Cplx64s)

ENTRY(ZolResult, zolsDotProd_16s32s_Sfs)(const int16_t* pSrc1, const int16_t* pSrc2, int len, int32_t* pDp,
                                         int scaleFactor) {
    // Fewer than 2^31 products of at most 2^30 stay below 2^61, so the sum fits 64 bits before it
    // is scaled.
    if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDp), length(len))) return bad;
    *pDp = scaled<int32_t>(dot16(size_t(len), pSrc1, pSrc2), scaleFactor);
    return zolOk;
}

// --- Of 32 bits: exact up to 2^53.
#define IN_DOUBLE(name, S) \
    ENTRY(ZolResult, name)(const S* pSrc1, const int32_t* pSrc2, int len, int32_t* pDp, int scaleFactor) { \
        if (ZolResult bad = firstError(pointers(pSrc1, pSrc2, pDp), length(len))) return bad; \
        RoundsToNearest mode; \
        *pDp = limited<int32_t>(dot<double, double>(size_t(len), pSrc1, pSrc2), std::clamp(scaleFactor, -31, 93)); \
        return zolOk; \
    }
// Products of 16 by 32 bits reach 2^46, so 128 of them still add up exactly; one of 32 by 32 bits
// can already be rounded.
IN_DOUBLE(zolsDotProd_16s32s32s_Sfs, int16_t)
IN_DOUBLE(zolsDotProd_32s_Sfs, int32_t)
