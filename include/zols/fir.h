// FIR filters for streams: single-rate, multirate, sparse and adaptive.
//
//     const float taps[4] = {0.25f, 0.25f, 0.25f, 0.25f};           // the mean of four samples; design.h has others
//     int planSize, bufferSize;
//     zolsFIRSRGetSize(4, dt32f, &planSize, &bufferSize);
//     uint8_t* plan = zolsMalloc_8u(planSize);
//     uint8_t* buffer = zolsMalloc_8u(bufferSize);
//     zolsFIRSRInit_32f(taps, 4, methodAuto, plan);
//     float block[5] = {4, 4, 4, 8, 8}, filtered[5];
//     float past[3] = {0};                                          // the last samples before each block
//     zolsFIRSR_32f(block, filtered, 5, (FIRSRPlan_32f*)plan, past, past, buffer);
//     printf("%g %g %g\n", filtered[0], filtered[3], filtered[4]);  // prints 1 5 6
#ifndef ZOLS_FIR_H
#define ZOLS_FIR_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct FIRSRPlan_32f FIRSRPlan_32f;
typedef struct FIRSRPlan_64f FIRSRPlan_64f;
typedef struct FIRSRPlan_32fc FIRSRPlan_32fc;
typedef struct FIRSRPlan_64fc FIRSRPlan_64fc;
typedef struct FIRSRPlan32f_32fc FIRSRPlan32f_32fc;
typedef struct FIRMRPlan_32f FIRMRPlan_32f;
typedef struct FIRMRPlan_64f FIRMRPlan_64f;
typedef struct FIRMRPlan_32fc FIRMRPlan_32fc;
typedef struct FIRMRPlan_64fc FIRMRPlan_64fc;
typedef struct FIRMRPlan32f_32fc FIRMRPlan32f_32fc;

// --- Single-rate filters: pDst[i] = sum of pTaps[j] x[i-j], j from 0 to tapsLen - 1, where x are the samples of pSrc
// and those before them.
//
// A plan holds the taps and is valid where it was built. Filters only read it, so any number of calls may use it at
// once. Plan and buffer may start at any address.
//
// Bytes for a plan and for the buffer of the filters. Types are dt32f, dt64f, dt32fc and dt64fc; 32f_32fc stands for
// real taps on complex samples. Returns -6 for a tap count below 1, -59 for another type, -8 for a null pointer, -232
// for more than 2^31 - 1 bytes.
ZolResult zolsFIRSRGetSize(int tapsLen, DataType dataType, int* pSpecSize, int* pBufSize);
ZolResult zolsFIRSRGetSize32f_32fc(int tapsLen, int* pSpecSize, int* pBufSize);

// Builds a plan in pSpec. algType is a FilterMethod; methodAuto uses the FFT for long filters on long blocks. Returns
// -6 for a tap count below 1, -8 for a null pointer, -228 for an unknown method, -232 like the size query.
ZolResult zolsFIRSRInit_32f(const float* pTaps, int tapsLen, FilterMethod algType, uint8_t* pSpec);
ZolResult zolsFIRSRInit_64f(const double* pTaps, int tapsLen, FilterMethod algType, uint8_t* pSpec);
ZolResult zolsFIRSRInit_32fc(const Cplx32f* pTaps, int tapsLen, FilterMethod algType, uint8_t* pSpec);
ZolResult zolsFIRSRInit_64fc(const Cplx64f* pTaps, int tapsLen, FilterMethod algType, uint8_t* pSpec);
ZolResult zolsFIRSRInit32f_32fc(const float* pTaps, int tapsLen, FilterMethod algType, uint8_t* pSpec);

// Filters a block of numIters samples. pDlySrc is the delay line: the tapsLen - 1 samples before the block, oldest
// first, or null for zeros; pDlyDst, if not null, receives those before the next block. pDst may be pSrc or pDlySrc,
// and pDlyDst may be pDlySrc; other arrays must not overlap. pSpec is the memory that was passed to Init. With the
// direct method, which filters with few taps use, a stream gives the same bits however it is cut into calls. Returns -8
// for any other null pointer, -6 for a length below 1, -13 for memory that holds no plan of this kind.
ZolResult zolsFIRSR_32f(const float* pSrc, float* pDst, int numIters, const FIRSRPlan_32f* pSpec, const float* pDlySrc,
                        float* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRSR_64f(const double* pSrc, double* pDst, int numIters, const FIRSRPlan_64f* pSpec,
                        const double* pDlySrc, double* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRSR_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int numIters, const FIRSRPlan_32fc* pSpec,
                         const Cplx32f* pDlySrc, Cplx32f* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRSR_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int numIters, const FIRSRPlan_64fc* pSpec,
                         const Cplx64f* pDlySrc, Cplx64f* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRSR32f_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int numIters, const FIRSRPlan32f_32fc* pSpec,
                            const Cplx32f* pDlySrc, Cplx32f* pDlyDst, uint8_t* pBuf);

// Integers take a plan and a buffer for dt32f, complex ones for dt32fc, with complex taps. They are filtered in single
// precision, always by the direct method, rounded to nearest with ties to even, and saturated; a NaN becomes 0.
ZolResult zolsFIRSR_16s(const int16_t* pSrc, int16_t* pDst, int numIters, const FIRSRPlan_32f* pSpec,
                        const int16_t* pDlySrc, int16_t* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRSR_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int numIters, const FIRSRPlan_32fc* pSpec,
                         const Cplx16s* pDlySrc, Cplx16s* pDlyDst, uint8_t* pBuf);

// --- Multirate filters: the samples x are upsampled with zeros between them, u[i * up + upPhase] = x[i], filtered, and
// downsampled: pDst[m] = sum of pTaps[j] u[m * down + downPhase - j]. An iteration takes `down` samples and gives `up`.
// The zeros lower the level to 1 / up: multiply taps from design.h by `up`.
//
// Plans, buffers, types and methods are as above. Where both factors are 1, a plan is that of a single-rate filter with
// methodAuto.
//
// Returns -26 for a tap count below 1, -29 for a negative factor, -8 for a null pointer, -59 for another type, -29 for
// a factor of 0, -232 for more than 2^31 - 1 bytes.
ZolResult zolsFIRMRGetSize(int tapsLen, int up, int down, DataType dataType, int* pSpecSize, int* pBufSize);
ZolResult zolsFIRMRGetSize32f_32fc(int tapsLen, int up, int down, int* pSpecSize, int* pBufSize);

// Returns -26 for a tap count below 1, -29 for a negative factor, -28 for a phase that is negative or not below its
// factor, -8 for a null pointer, -9 if 4 * up * down + downPhase reaches 2^31 - 1, -232 like the size query.
ZolResult zolsFIRMRInit_32f(const float* pTaps, int tapsLen, int up, int upPhase, int down, int downPhase,
                            uint8_t* pSpec);
ZolResult zolsFIRMRInit_64f(const double* pTaps, int tapsLen, int up, int upPhase, int down, int downPhase,
                            uint8_t* pSpec);
ZolResult zolsFIRMRInit_32fc(const Cplx32f* pTaps, int tapsLen, int up, int upPhase, int down, int downPhase,
                             uint8_t* pSpec);
ZolResult zolsFIRMRInit_64fc(const Cplx64f* pTaps, int tapsLen, int up, int upPhase, int down, int downPhase,
                             uint8_t* pSpec);
ZolResult zolsFIRMRInit32f_32fc(const float* pTaps, int tapsLen, int up, int upPhase, int down, int downPhase,
                                uint8_t* pSpec);

// Filters numIters * down samples into numIters * up outputs. The delay lines hold the last samples before the block
// and before the next one, oldest first: tapsLen / up of them, rounded up. So to decimate by 8 (up 1, down 8), numIters
// is an eighth of the block, and the delay lines have tapsLen samples, one more than above. Where both factors are 1,
// that is one more than the filter reads: the first one has no effect, and pDlyDst repeats the second one in its place.
// Arrays may coincide as above; in place, pDst needs room for samples or outputs, whichever are more. A stream gives
// the same bits however it is cut into calls, unless the FFT is used. Errors are those above.
ZolResult zolsFIRMR_32f(const float* pSrc, float* pDst, int numIters, const FIRMRPlan_32f* pSpec, const float* pDlySrc,
                        float* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRMR_64f(const double* pSrc, double* pDst, int numIters, const FIRMRPlan_64f* pSpec,
                        const double* pDlySrc, double* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRMR_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int numIters, const FIRMRPlan_32fc* pSpec,
                         const Cplx32f* pDlySrc, Cplx32f* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRMR_64fc(const Cplx64f* pSrc, Cplx64f* pDst, int numIters, const FIRMRPlan_64fc* pSpec,
                         const Cplx64f* pDlySrc, Cplx64f* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRMR32f_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int numIters, const FIRMRPlan32f_32fc* pSpec,
                            const Cplx32f* pDlySrc, Cplx32f* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRMR_16s(const int16_t* pSrc, int16_t* pDst, int numIters, const FIRMRPlan_32f* pSpec,
                        const int16_t* pDlySrc, int16_t* pDlyDst, uint8_t* pBuf);
ZolResult zolsFIRMR_16sc(const Cplx16s* pSrc, Cplx16s* pDst, int numIters, const FIRMRPlan_32fc* pSpec,
                         const Cplx16s* pDlySrc, Cplx16s* pDlyDst, uint8_t* pBuf);

// --- The filters below keep their state in the caller's memory; a size query says how much they need. A state is valid
// where it was built.
typedef struct FIRSparseState_32f FIRSparseState_32f;
typedef struct FIRSparseState_32fc FIRSparseState_32fc;
typedef struct IIRSparseState_32f IIRSparseState_32f;
typedef struct FIRLMSState_32f FIRLMSState_32f;
typedef struct FIRLMSState32f_16s FIRLMSState32f_16s;

// --- Sparse filters: y[n] = sum of pNZTaps[i] x[n - pNZTapPos[i]], for echoes and combs. Only the nzTapsLen nonzero
// taps cost time, however long their delays.
//
//     const float taps[] = {1, 0.5f};
//     const int delays[] = {0, 22050};
//     int size;
//     zolsFIRSparseGetStateSize_32f(2, 22050, &size);
//     FIRSparseState_32f* echo;                                     // lies in memory of that size
//     zolsFIRSparseInit_32f(&echo, taps, delays, 2, NULL, zolsMalloc_8u(size));
//     float block[44100] = {1};
//     zolsFIRSparse_32f(block, block, 44100, echo);                 // block after block
//     printf("%g %g\n", block[0], block[22050]);                    // prints 1 0.5
//
// A signal gives the same bits however it is cut into calls. pDst is pSrc or doesn't overlap it. Calls return -13
// for memory that holds no state.
//
// Bytes of a state; order is the longest delay, or 1 if that is 0. Returns -8 for a null pointer, -26 for a tap count
// or an order below 1, -232 for more than 2^31 - 1 bytes.
ZolResult zolsFIRSparseGetStateSize_32f(int nzTapsLen, int order, int* pStateSize);
ZolResult zolsFIRSparseGetStateSize_32fc(int nzTapsLen, int order, int* pStateSize);

// Builds a state in pBuffer and stores its address in *ppState. The delays must increase, from 0 or more. pDlyLine
// may be null for zeros. Returns -8 for any other null pointer, -26 for a tap count below 1, -194 for other delays,
// -232 like the size query.
ZolResult zolsFIRSparseInit_32f(FIRSparseState_32f** ppState, const float* pNZTaps, const int* pNZTapPos, int nzTapsLen,
                                const float* pDlyLine, uint8_t* pBuffer);
ZolResult zolsFIRSparseInit_32fc(FIRSparseState_32fc** ppState, const Cplx32f* pNZTaps, const int* pNZTapPos,
                                 int nzTapsLen, const Cplx32f* pDlyLine, uint8_t* pBuffer);

// The delay line: as many samples as the longest delay, the newest one first. SetDlyLine takes null for zeros. Returns
// -8 for any other null pointer.
ZolResult zolsFIRSparseGetDlyLine_32f(const FIRSparseState_32f* pState, float* pDlyLine);
ZolResult zolsFIRSparseSetDlyLine_32f(FIRSparseState_32f* pState, const float* pDlyLine);
ZolResult zolsFIRSparseGetDlyLine_32fc(const FIRSparseState_32fc* pState, Cplx32f* pDlyLine);
ZolResult zolsFIRSparseSetDlyLine_32fc(FIRSparseState_32fc* pState, const Cplx32f* pDlyLine);

// Returns -8 for a null pointer, -6 for a length below 1.
ZolResult zolsFIRSparse_32f(const float* pSrc, float* pDst, int len, FIRSparseState_32f* pState);
ZolResult zolsFIRSparse_32fc(const Cplx32f* pSrc, Cplx32f* pDst, int len, FIRSparseState_32fc* pState);

// With feedback: the first nzTapsLen1 taps and delays apply to samples as above, the nzTapsLen2 after them to earlier
// outputs: + pNZTaps[i] y[n - pNZTapPos[i]]. These delays must increase, from 1 or more.
//
// pDlyLine holds past samples, then past outputs, each as many as their longest delay, the newest one first; null for
// zeros. Returns -8 for any other null pointer, -25 for a tap count below 1 (the size query: nzTapsLen2 below 0), -194
// for other delays (the size query: an order below 0), -232 for more than 2^31 - 1 bytes, -6 for a length below 1.
ZolResult zolsIIRSparseGetStateSize_32f(int nzTapsLen1, int nzTapsLen2, int order1, int order2, int* pStateSize);
ZolResult zolsIIRSparseInit_32f(IIRSparseState_32f** ppState, const float* pNZTaps, const int* pNZTapPos,
                                int nzTapsLen1, int nzTapsLen2, const float* pDlyLine, uint8_t* pBuffer);
ZolResult zolsIIRSparse_32f(const float* pSrc, float* pDst, int len, IIRSparseState_32f* pState);

// --- Adaptive filters (LMS): each output is y = sum of pTaps[j] x[n - j], as above. Then every tap changes by
// 2 mu (pRef[n] - y) times the sample that it was multiplied by, so that the outputs approach pRef.
//
//     // Takes the sound of a loudspeaker (pSrc) out of what a microphone hears (pRef).
//     float played[4800], heard[4800], echo[4800], phase = 0;
//     zolsTone_32f(played, 4800, 0.5f, 1000 / 48000.f, &phase, hintNone);
//     zolsMulC_32f(played, 0.3f, heard, 4800);
//     int size;
//     zolsFIRLMSGetStateSize_32f(8, 0, &size);
//     FIRLMSState_32f* state;
//     zolsFIRLMSInit_32f(&state, NULL, 8, NULL, 0, zolsMalloc_8u(size));
//     zolsFIRLMS_32f(played, heard, echo, 4800, state, 0.1f);       // block after block
//     zolsSub_32f_I(echo, heard, 4800);
//     printf("%.2f %.2f\n", heard[0], heard[2400]);                 // prints 0.15 0.00
//
// For the step size mu take a tenth of 1 / (tapsLen times the mean square of pSrc where it is loudest): for loud 16-bit
// samples 1e-10 with 8 taps, 1e-12 with 1000. With ten times as much the taps may diverge to NaN, which no status
// reports.
//
// Bytes of a state; dlyIndex isn't read. Returns -8 for a null pointer, -26 for a tap count below 1, -232 for more
// than 2^31 - 1 bytes.
ZolResult zolsFIRLMSGetStateSize_32f(int tapsLen, int dlyIndex, int* pSize);
ZolResult zolsFIRLMSGetStateSize32f_16s(int tapsLen, int dlyIndex, int* pSize);

// Builds a state in pBuffer and stores its address in *ppState. pTaps and pDlyLine may be null for zeros. Returns -8
// for any other null pointer, -26 and -232 like the size query.
ZolResult zolsFIRLMSInit_32f(FIRLMSState_32f** ppState, const float* pTaps, int tapsLen, const float* pDlyLine,
                             int dlyIndex, uint8_t* pBuffer);
ZolResult zolsFIRLMSInit32f_16s(FIRLMSState32f_16s** ppState, const float* pTaps, int tapsLen, const int16_t* pDlyLine,
                                int dlyIndex, uint8_t* pBuffer);

// The current taps, in the order of Init. Returns -8 for a null pointer, -13 for memory that holds no state of this
// kind.
ZolResult zolsFIRLMSGetTaps_32f(const FIRLMSState_32f* pState, float* pOutTaps);
ZolResult zolsFIRLMSGetTaps32f_16s(const FIRLMSState32f_16s* pState, float* pOutTaps);

// The delay line, a circular buffer: the last tapsLen samples, the oldest one at dlyIndex. After a call that filters,
// dlyIndex is 0. SetDlyLine takes null for zeros. Returns -8 for any other null pointer, -13 for memory that holds no
// state of this kind.
ZolResult zolsFIRLMSGetDlyLine_32f(const FIRLMSState_32f* pState, float* pDlyLine, int* pDlyIndex);
ZolResult zolsFIRLMSSetDlyLine_32f(FIRLMSState_32f* pState, const float* pDlyLine, int dlyIndex);
ZolResult zolsFIRLMSGetDlyLine32f_16s(const FIRLMSState32f_16s* pState, int16_t* pDlyLine, int* pDlyIndex);
ZolResult zolsFIRLMSSetDlyLine32f_16s(FIRLMSState32f_16s* pState, const int16_t* pDlyLine, int dlyIndex);

// pDst must overlap neither source. Integers are rounded in the caller's rounding mode and saturated, while the filter
// itself continues with the unrounded output; a NaN becomes -32768. Returns -8 for a null pointer, -6 for a length
// below 1, -13 for memory that holds no state of this kind.
ZolResult zolsFIRLMS_32f(const float* pSrc, const float* pRef, float* pDst, int len, FIRLMSState_32f* pState, float mu);
ZolResult zolsFIRLMS32f_16s(const int16_t* pSrc, const int16_t* pRef, int16_t* pDst, int len,
                            FIRLMSState32f_16s* pState, float mu);

#ifdef __cplusplus
}
#endif

#endif
