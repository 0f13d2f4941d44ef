// Finds the tones in one second of a noisy 16-bit recording.
#include <math.h>
#include <stdio.h>
#include <stdlib.h>
#include <zols.h>

enum { order = 15, n = 1 << order };  // samples a second, so bin k of the spectrum is k Hz

// A loud and a faint tone under noise, and the window that keeps the loud one from covering the other.
static void record(int16_t* recording, float* window) {
    for (int i = 0; i < n; ++i) {
        double turn = 6.283185307179586 * i / n;
        recording[i] = (int16_t)(12000 * sin(440 * turn) + 200 * sin(1000 * turn) + rand() % 4001 - 2000);
        window[i] = (float)(1 - cos(turn));
    }
}

int main(void) {
    int16_t* recording = zolsMalloc_16s(n);
    float* window = zolsMalloc_32f(n);
    float* samples = zolsMalloc_32f(n);
    Cplx32f* spectrum = zolsMalloc_32fc(n / 2 + 1);
    int planSize, initSize, bufferSize;
    if (zolsFFTGetSize_R_32f(order, scaleFwdByN, hintNone, &planSize, &initSize, &bufferSize) != zolOk) return 1;
    uint8_t* memory = zolsMalloc_8u(planSize + initSize + bufferSize);
    if (!recording || !window || !samples || !spectrum || !memory) return 1;
    record(recording, window);

    FFTPlan_R_32f* plan;
    uint8_t* buffer = memory + planSize + initSize;
    if (zolsFFTInit_R_32f(&plan, order, scaleFwdByN, hintNone, memory, memory + planSize) != zolOk) return 1;
    zolsConvert_16s32f(recording, samples, n);
    zolsMul_32f_I(window, samples, n);
    zolsFFTFwd_RToCCS_32f(samples, (float*)spectrum, plan, buffer);
    zolsMagnitude_32fc(spectrum, samples, n / 2 + 1);

    const LibVersion* version = zolsGetLibVersion();
    printf("%s %s hears\n", version->name, version->versionText);
    for (int k = 1; k < n / 2; ++k)
        if (samples[k] > 60 && samples[k] > samples[k - 1] && samples[k] > samples[k + 1])
            printf("%5d Hz, amplitude %.0f\n", k, 2 * samples[k]);

    zolsFree(memory), zolsFree(spectrum), zolsFree(samples), zolsFree(window), zolsFree(recording);
    return 0;
}
