// Element types, status codes and enumerations of the whole interface.
//
// Enumerations are plain 32-bit integers with named values, so that any value a
// caller passes is well defined.
#ifndef ZOLS_TYPES_H
#define ZOLS_TYPES_H

#include <stddef.h>
#include <stdint.h>

// Complex samples: arrays of them are interleaved, real part first. std::complex and C's _Complex
// have the same layout: pointers to them can be cast.
typedef struct { int8_t re, im; } Cplx8s;
typedef struct { int16_t re, im; } Cplx16s;
typedef struct { int32_t re, im; } Cplx32s;
typedef struct { int64_t re, im; } Cplx64s;
typedef struct { float re, im; } Cplx32f;
typedef struct { double re, im; } Cplx64f;

// What nearly every function returns; the other headers' comments give the numbers. Negative: an
// argument was refused and nothing was written, unless the function's comment says otherwise.
// Positive: a warning; the whole output was written.
typedef int32_t ZolResult;
enum {
    zolOk = 0,

    zolErrSizeOverflow = -4,              // a size too large for its type
    zolErrBadArgument = -5,
    zolErrBadLength = -6,                 // in FIR design also a frequency out of range
    zolErrBadCrossingKind = -7,           // how zero crossings are counted
    zolErrNullPointer = -8,
    zolErrTableOffsetOverflow = -9,       // the factors of a multirate filter are too large
    zolErrZeroDivisor = -10,
    zolErrWrongObject = -13,              // not a plan or state of the function's kind, not initialised, or moved
    zolErrBadRoundMode = -14,
    zolErrBadRowStep = -16,               // from one pattern to the next
    zolErrBadOrder = -17,                 // of a transform of 2^order points
    zolErrBadScaleFlag = -18,
    zolErrLevelsReversed = -19,           // the lower level is above the upper one
    zolErrNegativeLevel = -20,
    zolErrBadFilterOrder = -25,
    zolErrBadTapCount = -26,
    zolErrBadRelFrequency = -27,          // relative to the sample rate
    zolErrBadRatePhase = -28,             // of a multirate filter: not below its factor
    zolErrBadRateFactor = -29,
    zolErrBadSamplePhase = -30,           // of plain up- and downsampling: not below the factor
    zolErrBadSampleFactor = -31,
    zolErrNegativeShift = -32,
    zolErrBadMaskSize = -33,              // of a median filter
    zolErrBadWaveletOffset = -35,
    zolErrBadJaehneMagnitude = -38,       // of a chirp
    zolErrBadKaiserAlpha = -39,
    zolErrBadTriangleAsym = -40,
    zolErrBadTrianglePhase = -41,
    zolErrBadTriangleFreq = -42,
    zolErrBadTriangleMagn = -43,
    zolErrBadTonePhase = -44,
    zolErrBadToneFreq = -45,
    zolErrBadToneMagn = -46,
    zolErrBadChannelCount = -47,
    zolErrBadChannelNumber = -53,
    zolErrBadDataType = -59,
    zolErrBadMatrixStep = -182,
    zolErrBadSparsePositions = -194,      // of a sparse filter's taps: negative or not ascending
    zolErrSingularMatrix = -195,
    zolErrBadDesignOrder = -206,
    zolErrBadDesignFrequency = -208,
    zolErrBadDesignRp = -209,             // the ripple in the passband
    zolErrRoundModeUnsupported = -213,    // half precision has no roundFin, quotients no unnamed mode
    zolErrBadMethod = -228,               // of a filter or a convolution
    zolErrStateTooLarge = -232,           // of a filter: an int can't hold its size
    zolErrTooShortForOrder = -234,        // forward and backward filters need more than 3 * order samples

    zolWarnZeroDivisor = 2,
    zolWarnNegativeSqrtInput = 3,
    zolWarnZeroReciprocal = 4,            // an element of 0 was inverted
    zolWarnEvenMask = 5,                  // the next smaller odd size was used
    zolWarnLogOfZero = 7,
    zolWarnLogOfNegative = 8,
    zolWarnInfOrNanInput = 9,
    zolWarnOverflow = 12,
    zolWarnUnderflow = 17
};

// Element types, for queries that serve several.
typedef int32_t DataType;
enum {
    dt8u = 1, dt16u = 5, dt16s = 7, dt32u = 9, dt32s = 11, dt32f = 13, dt32fc = 14, dt64u = 15, dt64s = 17, dt64f = 19,
    dt64fc = 20
};

// How a conversion or a division rounds to an integer.
typedef int32_t RoundMode;
enum {
    roundZero = 0,     // towards zero
    roundNearest = 1,  // to nearest, ties to even
    roundFin = 2       // to nearest, ties away from zero
};

// Which elements a threshold replaces.
typedef int32_t CmpOp;
enum {
    cmpLess = 0,    // those below the level
    cmpGreater = 4  // those above the level
};

// What a transform's results are multiplied by, for n points. A forward and an inverse transform in
// a row give the input back, with scaleNone n times the input. A plan takes one; they don't combine.
typedef int32_t ScaleFlag;
enum {
    scaleFwdByN = 1,   // forward by 1/n
    scaleInvByN = 2,   // inverse by 1/n
    scaleBySqrtN = 4,  // both by 1/sqrt(n)
    scaleNone = 8
};

// Speed or accuracy, where a function offers the choice.
typedef int32_t AlgHint;
enum { hintNone = 0, hintFast = 1, hintAccurate = 2 };

// How filters, convolution and correlation form their sums: the low byte of algType.
typedef int32_t FilterMethod;
enum {
    methodAuto = 0,    // as their lengths suggest
    methodDirect = 1,  // product by product
    methodFFT = 2      // by fast Fourier transforms: quicker for long ones
};

// What correlation divides its sums by: the next byte of algType, added to the method.
typedef int32_t CorrNorm;
enum {
    normNone = 0,
    normBiased = 0x100,   // the length of the shorter signal
    normUnbiased = 0x200  // the number of products in each sum
};

#endif
