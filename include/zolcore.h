// libzolcore: memory, floating-point modes and processor features. libzolsq5 builds on it.
#ifndef ZOLCORE_H
#define ZOLCORE_H

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

// At least byteCount bytes, aligned to 64; null if byteCount is below 1 or can't be had.
void* zolMalloc(int byteCount);
void* zolMalloc_L(int64_t byteCount);
// Releases what either returned; null is allowed.
void zolFree(void* ptr);

// ptr, moved up to the next multiple of alignment, a power of two.
void* zolAlignPtr(void* ptr, int alignment);

// Switch the calling thread's flush-to-zero and denormals-are-zero modes on (1) or off (0).
// pPrevious, if not null, receives the mode that was in force. Both return 0.
int zolSetFlushToZero(int on, unsigned* pPrevious);
int zolSetDenormAreZeros(int on);

// 1 if the processor has every feature whose bit is set in mask, else 0. From bit 0 on: MMX, SSE, SSE2,
// SSE3, SSSE3; bits 6 and 7: SSE4.1, SSE4.2; bit 8: AVX; bit 15: AVX2. No other bit is ever found.
int ownGetFeature(uint64_t mask);

#ifdef __cplusplus
}
#endif

#endif
