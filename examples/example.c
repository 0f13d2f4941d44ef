// Mixes two tones and takes a bias out again.
#include <math.h>
#include <stdio.h>
#include <zols.h>

int main(void) {
    enum { n = 48000 };
    float* low = zolsMalloc_32f(n);
    float* high = zolsMalloc_32f(n);
    if (!low || !high) return 1;
    for (int i = 0; i < n; ++i) {
        low[i] = 0.5f * sinf(0.0576f * i) + 0.25f;
        high[i] = 0.25f * sinf(0.9f * i);
    }
    ZolResult result = zolsAdd_32f_I(high, low, n);
    if (result == zolOk) result = zolsAddC_32f_I(-0.25f, low, n);
    printf("%s, version %s: mixed %d samples, status %d, the first: %.3f %.3f %.3f\n", zolsGetLibVersion()->name,
           zolsGetLibVersion()->versionText, n, result, low[0], low[1], low[2]);
    zolsFree(high);
    zolsFree(low);
    return result != zolOk;
}
