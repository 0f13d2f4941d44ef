// Samples on the wrong side of a level are replaced; all others pass unchanged, bit for bit. (Where the
// caller's floating-point mode reads denormals as zeros, they may come out as zeros.)
//
// Every function returns -8 for a null pointer, then -6 for a length below 1, then the errors that
// its group names, having written nothing. pDst may be pSrc; the forms ending in _I work in
// place. Vectors may start at any address.
#ifndef ZOLS_THRESHOLD_H
#define ZOLS_THRESHOLD_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

// --- Real samples. Where a NaN isn't mentioned, it is kept.

// cmpLess: max(x, level), cmpGreater: min(x, level); any other relOp: -5. A NaN becomes the level,
// and so does a zero of either sign at a level of zero. A NaN level makes every sample NaN.
ZolResult zolsThreshold_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t level, CmpOp relOp);
ZolResult zolsThreshold_32f(const float* pSrc, float* pDst, int len, float level, CmpOp relOp);
ZolResult zolsThreshold_64f(const double* pSrc, double* pDst, int len, double level, CmpOp relOp);
ZolResult zolsThreshold_16s_I(int16_t* pSrcDst, int len, int16_t level, CmpOp relOp);
ZolResult zolsThreshold_32f_I(float* pSrcDst, int len, float level, CmpOp relOp);
ZolResult zolsThreshold_64f_I(double* pSrcDst, int len, double level, CmpOp relOp);

// The same as cmpLess: max(x, level).
ZolResult zolsThreshold_LT_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t level);
ZolResult zolsThreshold_LT_32s(const int32_t* pSrc, int32_t* pDst, int len, int32_t level);
ZolResult zolsThreshold_LT_32f(const float* pSrc, float* pDst, int len, float level);
ZolResult zolsThreshold_LT_64f(const double* pSrc, double* pDst, int len, double level);
ZolResult zolsThreshold_LT_16s_I(int16_t* pSrcDst, int len, int16_t level);
ZolResult zolsThreshold_LT_32s_I(int32_t* pSrcDst, int len, int32_t level);
ZolResult zolsThreshold_LT_32f_I(float* pSrcDst, int len, float level);
ZolResult zolsThreshold_LT_64f_I(double* pSrcDst, int len, double level);

// The same as cmpGreater: min(x, level).
ZolResult zolsThreshold_GT_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t level);
ZolResult zolsThreshold_GT_32s(const int32_t* pSrc, int32_t* pDst, int len, int32_t level);
ZolResult zolsThreshold_GT_32f(const float* pSrc, float* pDst, int len, float level);
ZolResult zolsThreshold_GT_64f(const double* pSrc, double* pDst, int len, double level);
ZolResult zolsThreshold_GT_16s_I(int16_t* pSrcDst, int len, int16_t level);
ZolResult zolsThreshold_GT_32s_I(int32_t* pSrcDst, int len, int32_t level);
ZolResult zolsThreshold_GT_32f_I(float* pSrcDst, int len, float level);
ZolResult zolsThreshold_GT_64f_I(double* pSrcDst, int len, double level);

// Samples below the level and NaNs are replaced by the value.
ZolResult zolsThreshold_LTVal_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t level, int16_t value);
ZolResult zolsThreshold_LTVal_32f(const float* pSrc, float* pDst, int len, float level, float value);
ZolResult zolsThreshold_LTVal_64f(const double* pSrc, double* pDst, int len, double level, double value);
ZolResult zolsThreshold_LTVal_16s_I(int16_t* pSrcDst, int len, int16_t level, int16_t value);
ZolResult zolsThreshold_LTVal_32f_I(float* pSrcDst, int len, float level, float value);
ZolResult zolsThreshold_LTVal_64f_I(double* pSrcDst, int len, double level, double value);

// Samples above the level are replaced by the value.
ZolResult zolsThreshold_GTVal_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t level, int16_t value);
ZolResult zolsThreshold_GTVal_32f(const float* pSrc, float* pDst, int len, float level, float value);
ZolResult zolsThreshold_GTVal_64f(const double* pSrc, double* pDst, int len, double level, double value);
ZolResult zolsThreshold_GTVal_16s_I(int16_t* pSrcDst, int len, int16_t level, int16_t value);
ZolResult zolsThreshold_GTVal_32f_I(float* pSrcDst, int len, float level, float value);
ZolResult zolsThreshold_GTVal_64f_I(double* pSrcDst, int len, double level, double value);

// Samples below levelLT and NaNs become valueLT, those above levelGT valueGT. -19: levelLT above levelGT.
ZolResult zolsThreshold_LTValGTVal_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t levelLT, int16_t valueLT,
                                       int16_t levelGT, int16_t valueGT);
ZolResult zolsThreshold_LTValGTVal_32s(const int32_t* pSrc, int32_t* pDst, int len, int32_t levelLT, int32_t valueLT,
                                       int32_t levelGT, int32_t valueGT);
ZolResult zolsThreshold_LTValGTVal_32f(const float* pSrc, float* pDst, int len, float levelLT, float valueLT,
                                       float levelGT, float valueGT);
ZolResult zolsThreshold_LTValGTVal_64f(const double* pSrc, double* pDst, int len, double levelLT, double valueLT,
                                       double levelGT, double valueGT);
ZolResult zolsThreshold_LTValGTVal_16s_I(int16_t* pSrcDst, int len, int16_t levelLT, int16_t valueLT, int16_t levelGT,
                                         int16_t valueGT);
ZolResult zolsThreshold_LTValGTVal_32s_I(int32_t* pSrcDst, int len, int32_t levelLT, int32_t valueLT, int32_t levelGT,
                                         int32_t valueGT);
ZolResult zolsThreshold_LTValGTVal_32f_I(float* pSrcDst, int len, float levelLT, float valueLT, float levelGT,
                                         float valueGT);
ZolResult zolsThreshold_LTValGTVal_64f_I(double* pSrcDst, int len, double levelLT, double valueLT, double levelGT,
                                         double valueGT);

// Magnitudes below the level are raised to it; the sign stays, also that of a NaN, and an integer
// zero becomes the level. -20: a negative level.
ZolResult zolsThreshold_LTAbs_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t level);
ZolResult zolsThreshold_LTAbs_32s(const int32_t* pSrc, int32_t* pDst, int len, int32_t level);
ZolResult zolsThreshold_LTAbs_32f(const float* pSrc, float* pDst, int len, float level);
ZolResult zolsThreshold_LTAbs_64f(const double* pSrc, double* pDst, int len, double level);
ZolResult zolsThreshold_LTAbs_16s_I(int16_t* pSrcDst, int len, int16_t level);
ZolResult zolsThreshold_LTAbs_32s_I(int32_t* pSrcDst, int len, int32_t level);
ZolResult zolsThreshold_LTAbs_32f_I(float* pSrcDst, int len, float level);
ZolResult zolsThreshold_LTAbs_64f_I(double* pSrcDst, int len, double level);

// Samples are clamped to -level .. level. A NaN becomes the level. -20: a negative level.
ZolResult zolsThreshold_GTAbs_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t level);
ZolResult zolsThreshold_GTAbs_32s(const int32_t* pSrc, int32_t* pDst, int len, int32_t level);
ZolResult zolsThreshold_GTAbs_32f(const float* pSrc, float* pDst, int len, float level);
ZolResult zolsThreshold_GTAbs_64f(const double* pSrc, double* pDst, int len, double level);
ZolResult zolsThreshold_GTAbs_16s_I(int16_t* pSrcDst, int len, int16_t level);
ZolResult zolsThreshold_GTAbs_32s_I(int32_t* pSrcDst, int len, int32_t level);
ZolResult zolsThreshold_GTAbs_32f_I(float* pSrcDst, int len, float level);
ZolResult zolsThreshold_GTAbs_64f_I(double* pSrcDst, int len, double level);

// Samples whose magnitude is below the level are replaced by the value. A negative level replaces nothing.
ZolResult zolsThreshold_LTAbsVal_16s(const int16_t* pSrc, int16_t* pDst, int len, int16_t level, int16_t value);
ZolResult zolsThreshold_LTAbsVal_32s(const int32_t* pSrc, int32_t* pDst, int len, int32_t level, int32_t value);
ZolResult zolsThreshold_LTAbsVal_32f(const float* pSrc, float* pDst, int len, float level, float value);
ZolResult zolsThreshold_LTAbsVal_64f(const double* pSrc, double* pDst, int len, double level, double value);
ZolResult zolsThreshold_LTAbsVal_16s_I(int16_t* pSrcDst, int len, int16_t level, int16_t value);
ZolResult zolsThreshold_LTAbsVal_32s_I(int32_t* pSrcDst, int len, int32_t level, int32_t value);
ZolResult zolsThreshold_LTAbsVal_32f_I(float* pSrcDst, int len, float level, float value);
ZolResult zolsThreshold_LTAbsVal_64f_I(double* pSrcDst, int len, double level, double value);

// --- Complex samples. The level is a magnitude: -20 where it is negative. With a NaN for the level cmpLess gives NaN
// throughout, cmpGreater and LTVal keep every sample, GTVal replaces every one.

// cmpLess: samples nearer to zero than the level are moved out to it, cmpGreater: those farther away
// are moved in; any other relOp: -5, tested before the level. The direction stays; zero goes to
// (level, its own imaginary part). Integer parts are rounded towards zero where samples move in, away
// from it where they move out. cmpLess turns a sample with a NaN part into NaN, cmpGreater keeps it.
// An infinite part decides the direction alone. With a level of zero, cmpLess copies and cmpGreater
// gives zeros throughout.
ZolResult zolsThreshold_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len, int16_t level, CmpOp relOp);
ZolResult zolsThreshold_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, float level, CmpOp relOp);
ZolResult zolsThreshold_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, double level, CmpOp relOp);
ZolResult zolsThreshold_16sc_I(Cplx16s* pSrcDst, int len, int16_t level, CmpOp relOp);
ZolResult zolsThreshold_32fc_I(Cplx32f* pSrcDst, int len, float level, CmpOp relOp);
ZolResult zolsThreshold_64fc_I(Cplx64f* pSrcDst, int len, double level, CmpOp relOp);

// As cmpLess.
ZolResult zolsThreshold_LT_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len, int16_t level);
ZolResult zolsThreshold_LT_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, float level);
ZolResult zolsThreshold_LT_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, double level);
ZolResult zolsThreshold_LT_16sc_I(Cplx16s* pSrcDst, int len, int16_t level);
ZolResult zolsThreshold_LT_32fc_I(Cplx32f* pSrcDst, int len, float level);
ZolResult zolsThreshold_LT_64fc_I(Cplx64f* pSrcDst, int len, double level);

// As cmpGreater.
ZolResult zolsThreshold_GT_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len, int16_t level);
ZolResult zolsThreshold_GT_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, float level);
ZolResult zolsThreshold_GT_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, double level);
ZolResult zolsThreshold_GT_16sc_I(Cplx16s* pSrcDst, int len, int16_t level);
ZolResult zolsThreshold_GT_32fc_I(Cplx32f* pSrcDst, int len, float level);
ZolResult zolsThreshold_GT_64fc_I(Cplx64f* pSrcDst, int len, double level);

// Samples whose magnitude is below the level are replaced by the value.
ZolResult zolsThreshold_LTVal_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len, int16_t level, Cplx16s value);
ZolResult zolsThreshold_LTVal_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, float level, Cplx32f value);
ZolResult zolsThreshold_LTVal_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, double level, Cplx64f value);
ZolResult zolsThreshold_LTVal_16sc_I(Cplx16s* pSrcDst, int len, int16_t level, Cplx16s value);
ZolResult zolsThreshold_LTVal_32fc_I(Cplx32f* pSrcDst, int len, float level, Cplx32f value);
ZolResult zolsThreshold_LTVal_64fc_I(Cplx64f* pSrcDst, int len, double level, Cplx64f value);

// Samples whose magnitude is above the level, and those with a NaN part, are replaced by the value.
ZolResult zolsThreshold_GTVal_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int len, int16_t level, Cplx16s value);
ZolResult zolsThreshold_GTVal_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, float level, Cplx32f value);
ZolResult zolsThreshold_GTVal_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, double level, Cplx64f value);
ZolResult zolsThreshold_GTVal_16sc_I(Cplx16s* pSrcDst, int len, int16_t level, Cplx16s value);
ZolResult zolsThreshold_GTVal_32fc_I(Cplx32f* pSrcDst, int len, float level, Cplx32f value);
ZolResult zolsThreshold_GTVal_64fc_I(Cplx64f* pSrcDst, int len, double level, Cplx64f value);

// --- Reciprocals with a bound.

// 1 / x, where samples nearer to zero than the level are first moved out to it: no result is larger
// than 1 / level. A real NaN counts as such a sample and keeps its sign; a complex sample with a NaN part
// gives NaN. With a level of zero, zero gives an infinity and the call returns the warning 4. A NaN level
// makes every result NaN in single precision and counts as zero in double. -20: a negative level.
ZolResult zolsThreshold_LTInv_32f(const float* pSrc, float* pDst, int len, float level);
ZolResult zolsThreshold_LTInv_64f(const double* pSrc, double* pDst, int len, double level);
ZolResult zolsThreshold_LTInv_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, float level);
ZolResult zolsThreshold_LTInv_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int len, double level);
ZolResult zolsThreshold_LTInv_32f_I(float* pSrcDst, int len, float level);
ZolResult zolsThreshold_LTInv_64f_I(double* pSrcDst, int len, double level);
ZolResult zolsThreshold_LTInv_32fc_I(Cplx32f* pSrcDst, int len, float level);
ZolResult zolsThreshold_LTInv_64fc_I(Cplx64f* pSrcDst, int len, double level);

// Every NaN is replaced by the value. Only its bits are examined, so no exception flag is raised.
ZolResult zolsReplaceNAN_32f_I(float* pSrcDst, int len, float value);
ZolResult zolsReplaceNAN_64f_I(double* pSrcDst, int len, double value);

#ifdef __cplusplus
}
#endif

#endif
