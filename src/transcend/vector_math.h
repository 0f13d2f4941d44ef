// Element-wise functions of whole vectors, each at up to three accuracies.
//
// The number at the end of a name is that of the correct bits: 24, 21 or 11 in float, 53, 50 or
// 26 in double. Every function returns -6 for a length below 1, then -8 for a null pointer.
// Otherwise it writes every element and returns 0 or the MathErrCode of the last element that
// has one. A destination may be the source; vectors may start at any address. Results don't
// depend on the caller's floating-point mode, which stays as it was, exception flags included.
// A call costs as much as some ten elements: hand over whole arrays.
#pragma once

#include "zols/types.h"

// How many bits a function gives; also the slots of its table.
enum AccuracyFlavour {
    flavourLA,  // low accuracy: 21 in float, 50 in double
    flavourHA,  // high accuracy: 24, 53
    flavourEP   // economy precision: 11, 26
};

enum MathErrCode {
    mathErrNone = 0,
    mathErrOverflow = 12,     // too large: an infinity
    mathErrUnderflow = 17,    // too small: a subnormal number or zero
    mathErrSingularity = 18,  // a pole, such as the logarithm of zero
    mathErrDomain = 19        // outside the domain, such as the logarithm of a negative number: a NaN
};

template <class S, class D = S> using MathOfOne = ZolResult(const S* pSrc, D* pDst, int len);  // pDst[i] = f(pSrc[i])
template <class T> using MathOfTwo = ZolResult(const T* pSrc1, const T* pSrc2, T* pDst, int len);
template <class T> using MathToTwo = ZolResult(const T* pSrc, T* pDst1, T* pDst2, int len);
template <class T> using MathWithParameter = ZolResult(const T* pSrc, T* pDst, int len, T parameter);

MathOfOne<float> q5_zolsExp_32f_A21;
MathOfOne<double> q5_zolsExp_64f_A50;
MathOfOne<float> q5_zolsLn_32f_A21;
MathOfOne<double> q5_zolsLn_64f_A50;
MathOfOne<double> q5_zolsLn_64f_A53;
MathOfOne<double> q5_zolsSqrt_64f_A53;
MathOfOne<float> q5_zolsCbrt_32f_A21;
MathOfOne<double> q5_zolsSinh_64f_A53;
MathOfOne<double> q5_zolsCosh_64f_A53;
MathOfOne<float> q5_zolsAtan_32f_A21;
MathOfOne<double> q5_zolsAtan_64f_A50;

// Radians.
MathOfOne<float> q5_zolsSin_32f_A21;
MathOfOne<float> q5_zolsSin_32f_A24;
MathOfOne<double> q5_zolsSin_64f_A50;
MathOfOne<double> q5_zolsSin_64f_A53;
MathOfOne<float> q5_zolsCos_32f_A24;
MathOfOne<double> q5_zolsCos_64f_A26;
MathOfOne<double> q5_zolsCos_64f_A50;
MathOfOne<double> q5_zolsCos_64f_A53;

// Sine and cosine of the same angles: pSrc, pDstSin, pDstCos.
MathToTwo<float> q5_zolsSinCos_32f_A11;
MathToTwo<float> q5_zolsSinCos_32f_A21;
MathToTwo<double> q5_zolsSinCos_64f_A26;
MathToTwo<double> q5_zolsSinCos_64f_A50;
MathToTwo<double> q5_zolsSinCos_64f_A53;

// The points with these magnitudes and angles, to 21 and 50 bits, as two vectors or interleaved.
ZolResult polarToCart(const float* magnitude, const float* angle, float* re, float* im, int n);
ZolResult polarToCart(const double* magnitude, const double* angle, double* re, double* im, int n);
ZolResult polarToCart(const float* magnitude, const float* angle, Cplx32f* z, int n);
ZolResult polarToCart(const double* magnitude, const double* angle, Cplx64f* z, int n);

// The angles of points, from -pi to pi: pSrcY, pSrcX, pDst.
MathOfTwo<float> q5_zolsAtan2_32f_A21;

// The same to 21 and 50 bits for points as two vectors or interleaved, alone or with the magnitudes. These
// are infinite where the squares are, but for interleaved doubles.
ZolResult phase(const float* re, const float* im, float* angle, int n);
ZolResult phase(const double* re, const double* im, double* angle, int n);
ZolResult phase(const Cplx32f* z, float* angle, int n);
ZolResult phase(const Cplx64f* z, double* angle, int n);
ZolResult cartToPolar(const float* re, const float* im, float* magnitude, float* angle, int n);
ZolResult cartToPolar(const double* re, const double* im, double* magnitude, double* angle, int n);
ZolResult cartToPolar(const Cplx32f* z, float* magnitude, float* angle, int n);
ZolResult cartToPolar(const Cplx64f* z, double* magnitude, double* angle, int n);

// pSrc[i]^y: pSrc, pDst, len, y.
MathWithParameter<double> q5_zolsPowx_64f_A53;

// The magnitudes of complex numbers.
MathOfOne<Cplx64f, double> q5_zolsAbs_64fc_A50;

// All kernels of each function, those without an entry point of their own included.
template <class Call> using FlavourTable = Call* const[3];

extern const FlavourTable<MathOfOne<float>> own_zols_sExp_Q5_ttab;
extern const FlavourTable<MathOfOne<double>> own_zols_dExp_Q5_ttab;
extern const FlavourTable<MathOfOne<float>> own_zols_sLn_Q5_ttab;
extern const FlavourTable<MathOfOne<double>> own_zols_dLn_Q5_ttab;
extern const FlavourTable<MathWithParameter<double>> own_zols_dPowx_Q5_ttab;
extern const FlavourTable<MathOfOne<double>> own_zols_dSqrt_Q5_ttab;
extern const FlavourTable<MathOfOne<float>> own_zols_sCbrt_Q5_ttab;
extern const FlavourTable<MathOfOne<double>> own_zols_dSinh_Q5_ttab;
extern const FlavourTable<MathOfOne<double>> own_zols_dCosh_Q5_ttab;
extern const FlavourTable<MathOfOne<Cplx64f, double>> own_zols_zAbs_Q5_ttab;
extern const FlavourTable<MathOfOne<float>> own_zols_sAtan_Q5_ttab;
extern const FlavourTable<MathOfOne<double>> own_zols_dAtan_Q5_ttab;
extern const FlavourTable<MathOfTwo<float>> own_zols_sAtan2_Q5_ttab;
extern const FlavourTable<MathOfOne<float>> own_zols_sSin_Q5_ttab;
extern const FlavourTable<MathOfOne<double>> own_zols_dSin_Q5_ttab;
extern const FlavourTable<MathOfOne<float>> own_zols_sCos_Q5_ttab;
extern const FlavourTable<MathOfOne<double>> own_zols_dCos_Q5_ttab;
extern const FlavourTable<MathToTwo<float>> own_zols_sSinCos_Q5_ttab;
extern const FlavourTable<MathToTwo<double>> own_zols_dSinCos_Q5_ttab;
