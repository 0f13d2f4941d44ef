// Complex numbers by magnitude and angle.
//
// Real and imaginary parts come as two vectors or interleaved. Every function returns -8 for a null
// pointer, then -6 for a length below 1; where said, the length is tested first. A destination may
// be a source of its own type; vectors may start at any address. Rounding to nearest, floating-point results
// are within 4 units in the last place, angles of 16-bit data within 5; those of subnormal numbers may be worse.
#ifndef ZOLS_POLAR_H
#define ZOLS_POLAR_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// Magnitudes: sqrt(re re + im im). Infinite where the squares are too large for the type; where they are
// too small for it, digits are lost and the result may be 0. Only zolsMagnitude_64fc and
// zolsCartToPolar_64fc, which test the length first, cover the whole range.
ZolResult zolsMagnitude_32f(const float* pSrcRe, const float* pSrcIm, float* pDst, int len);
ZolResult zolsMagnitude_64f(const double* pSrcRe, const double* pSrcIm, double* pDst, int len);
ZolResult zolsMagnitude_32fc(const Cplx32f* pSrc, float* pDst, int len);
ZolResult zolsMagnitude_64fc(const Cplx64f* pSrc, double* pDst, int len);
ZolResult zolsMagnitude_16s32f(const int16_t* pSrcRe, const int16_t* pSrcIm, float* pDst, int len);
ZolResult zolsMagnitude_16sc32f(const Cplx16s* pSrc, float* pDst, int len);

// The same times 2^-scaleFactor, rounded to nearest with ties to even and saturated. Exact for 16-bit
// data; 32-bit data are computed in double precision and may be off by one next to a half.
ZolResult zolsMagnitude_16s_Sfs(const int16_t* pSrcRe, const int16_t* pSrcIm, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsMagnitude_16sc_Sfs(const Cplx16s* pSrc, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsMagnitude_32sc_Sfs(const Cplx32s* pSrc, int32_t* pDst, int len, int scaleFactor);

// Power spectra: re re + im im.
ZolResult zolsPowerSpectr_32f(const float* pSrcRe, const float* pSrcIm, float* pDst, int len);
ZolResult zolsPowerSpectr_64f(const double* pSrcRe, const double* pSrcIm, double* pDst, int len);
ZolResult zolsPowerSpectr_32fc(const Cplx32f* pSrc, float* pDst, int len);
ZolResult zolsPowerSpectr_64fc(const Cplx64f* pSrc, double* pDst, int len);
ZolResult zolsPowerSpectr_16s32f(const int16_t* pSrcRe, const int16_t* pSrcIm, float* pDst, int len);
ZolResult zolsPowerSpectr_16sc32f(const Cplx16s* pSrc, float* pDst, int len);

// The same times 2^-scaleFactor, rounded down and saturated.
ZolResult zolsPowerSpectr_16s_Sfs(const int16_t* pSrcRe, const int16_t* pSrcIm, int16_t* pDst, int len,
                                  int scaleFactor);
ZolResult zolsPowerSpectr_16sc_Sfs(const Cplx16s* pSrc, int16_t* pDst, int len, int scaleFactor);

// Angles in radians, from -pi to pi. That of (0, 0) is 0; but floats heed the signs of zeros, so that (-0, 0) gives
// pi. zolsPhase_32f tests the length first.
ZolResult zolsPhase_32f(const float* pSrcRe, const float* pSrcIm, float* pDst, int len);
ZolResult zolsPhase_64f(const double* pSrcRe, const double* pSrcIm, double* pDst, int len);
ZolResult zolsPhase_32fc(const Cplx32f* pSrc, float* pDst, int len);
ZolResult zolsPhase_64fc(const Cplx64f* pSrc, double* pDst, int len);
ZolResult zolsPhase_16s32f(const int16_t* pSrcRe, const int16_t* pSrcIm, float* pDst, int len);
ZolResult zolsPhase_16sc32f(const Cplx16s* pSrc, float* pDst, int len);

// The same times 2^-scaleFactor, saturated; rounded in the caller's rounding mode for scale factors from
// -28 to 2, to nearest for all others. Angles are computed in single precision: next to a half a result may
// be off by one. At scaleFactor 0 a straight line in each octant approximates them to within 0.07: near the
// middle between two integers the result may be the wrong one.
ZolResult zolsPhase_16s_Sfs(const int16_t* pSrcRe, const int16_t* pSrcIm, int16_t* pDst, int len, int scaleFactor);
ZolResult zolsPhase_16sc_Sfs(const Cplx16s* pSrc, int16_t* pDst, int len, int scaleFactor);

// Magnitudes and angles as above.
ZolResult zolsCartToPolar_32f(const float* pSrcRe, const float* pSrcIm, float* pDstMagn, float* pDstPhase, int len);
ZolResult zolsCartToPolar_64f(const double* pSrcRe, const double* pSrcIm, double* pDstMagn, double* pDstPhase, int len);
ZolResult zolsCartToPolar_32fc(const Cplx32f* pSrc, float* pDstMagn, float* pDstPhase, int len);
ZolResult zolsCartToPolar_64fc(const Cplx64f* pSrc, double* pDstMagn, double* pDstPhase, int len);
ZolResult zolsCartToPolar_16sc_Sfs(const Cplx16s* pSrc, int16_t* pDstMagn, int16_t* pDstPhase, int len,
                                   int magnScaleFactor, int phaseScaleFactor);

// And back: (magnitude cos(angle), magnitude sin(angle)). With 16-bit data the magnitudes are
// pSrcMagn[i] 2^-magnScaleFactor, the angles pSrcPhase[i] 2^-phaseScaleFactor; results of single precision
// are rounded to nearest and saturated.
ZolResult zolsPolarToCart_32f(const float* pSrcMagn, const float* pSrcPhase, float* pDstRe, float* pDstIm, int len);
ZolResult zolsPolarToCart_64f(const double* pSrcMagn, const double* pSrcPhase, double* pDstRe, double* pDstIm, int len);
ZolResult zolsPolarToCart_32fc(const float* pSrcMagn, const float* pSrcPhase, Cplx32f* pDst, int len);
ZolResult zolsPolarToCart_64fc(const double* pSrcMagn, const double* pSrcPhase, Cplx64f* pDst, int len);
ZolResult zolsPolarToCart_16sc_Sfs(const int16_t* pSrcMagn, const int16_t* pSrcPhase, Cplx16s* pDst, int len,
                                   int magnScaleFactor, int phaseScaleFactor);

#ifdef __cplusplus
}
#endif

#endif
