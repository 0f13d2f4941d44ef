/* The interface as strict C99, linked as a user links it. */
#include <string.h>
#include <zols.h>

int main(void) {
    float samples[4] = {1, 2, 3, 4};
    const LibVersion* version = zolsGetLibVersion();
    if (zolsAddC_32f_I(0.5f, samples, 4) != zolOk || samples[3] != 4.5f) return 1;
    if (strcmp(version->name, "zolSP SSE4.2 (q5)") || memcmp(version->cpuCode, "q5\0", 4)) return 2;
    if (version != zolsGetLibVersion()) return 3;
    return 0;
}
