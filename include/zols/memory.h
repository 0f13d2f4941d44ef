// Version of the library, and memory for vectors and objects.
#ifndef ZOLS_MEMORY_H
#define ZOLS_MEMORY_H

#include "types.h"

#ifdef __cplusplus
extern "C" {
#endif

typedef struct {
    int32_t major, minor, patch;
    uint32_t revision;
    char cpuCode[4];          // "q5": built for SSE4.2
    const char* name;         // "zolSP SSE4.2 (q5)"
    const char* versionText;  // the numbers above as text
    const char* buildDate;
} LibVersion;

// The library's constant version record. Never null; not to be freed.
const LibVersion* zolsGetLibVersion(void);

// Memory for len elements, aligned to 64 bytes; null if len is below 1 or there isn't enough
// memory. The forms without _L give at most 2^31 - 1 bytes. Release it with zolsFree.
uint8_t* zolsMalloc_8u(int len);
int8_t* zolsMalloc_8s(int len);
uint16_t* zolsMalloc_16u(int len);
int16_t* zolsMalloc_16s(int len);
uint32_t* zolsMalloc_32u(int len);
int32_t* zolsMalloc_32s(int len);
int64_t* zolsMalloc_64s(int len);
float* zolsMalloc_32f(int len);
double* zolsMalloc_64f(int len);
Cplx8s* zolsMalloc_8sc(int len);
Cplx16s* zolsMalloc_16sc(int len);
Cplx32s* zolsMalloc_32sc(int len);
Cplx64s* zolsMalloc_64sc(int len);
Cplx32f* zolsMalloc_32fc(int len);
Cplx64f* zolsMalloc_64fc(int len);
uint8_t* zolsMalloc_8u_L(int64_t len);
int8_t* zolsMalloc_8s_L(int64_t len);
uint16_t* zolsMalloc_16u_L(int64_t len);
int16_t* zolsMalloc_16s_L(int64_t len);
uint32_t* zolsMalloc_32u_L(int64_t len);
int32_t* zolsMalloc_32s_L(int64_t len);
int64_t* zolsMalloc_64s_L(int64_t len);
float* zolsMalloc_32f_L(int64_t len);
double* zolsMalloc_64f_L(int64_t len);
Cplx8s* zolsMalloc_8sc_L(int64_t len);
Cplx16s* zolsMalloc_16sc_L(int64_t len);
Cplx32s* zolsMalloc_32sc_L(int64_t len);
Cplx64s* zolsMalloc_64sc_L(int64_t len);
Cplx32f* zolsMalloc_32fc_L(int64_t len);
Cplx64f* zolsMalloc_64fc_L(int64_t len);

// Releases what any zolsMalloc function returned; null is allowed.
void zolsFree(void* ptr);

#ifdef __cplusplus
}
#endif

#endif
