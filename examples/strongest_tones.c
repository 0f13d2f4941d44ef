// Prints the ten strongest tones of a 16-bit WAV file, mono or stereo:  strongest_tones FILE.wav
#include <math.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <zols.h>

enum { longest = 14, most = 1 << longest };  // the spectra of so many samples each are added up

typedef struct { uint16_t kind, channels; uint32_t rate, bytesPerSecond; uint16_t frameBytes, bits; } Format;
typedef struct { double frequency, amplitude; } Tone;

#define CHECK(call) check(call, #call)
static void check(ZolResult result, const char* call) {
    if (result < 0) fprintf(stderr, "%s returns %d\n", call, result), exit(1);
}

// Reads the file up to its samples. Returns how many there are in each channel, 0 for files of other kinds.
static int findSamples(FILE* file, Format* format) {
    struct { char name[4]; uint32_t size; } chunk;
    char wave[4];
    if (fread(&chunk, 8, 1, file) != 1 || fread(wave, 4, 1, file) != 1) return 0;
    if (memcmp(chunk.name, "RIFF", 4) || memcmp(wave, "WAVE", 4)) return 0;
    while (fread(&chunk, 8, 1, file) == 1) {
        long begin = ftell(file), size = (long)chunk.size;
        if (!memcmp(chunk.name, "data", 4)) {
            int known = format->bits == 16 && (format->channels == 1 || format->channels == 2);
            if (!known || fseek(file, 0, SEEK_END)) return 0;
            long rest = ftell(file) - begin;  // a recording that was cut off, or streamed, says more
            if (fseek(file, begin, SEEK_SET)) return 0;
            return (int)((rest < size ? rest : size) / 2 / format->channels);
        }
        if (!memcmp(chunk.name, "fmt ", 4) && fread(format, sizeof *format, 1, file) != 1) return 0;
        if (fseek(file, begin + size + size % 2, SEEK_SET)) return 0;
    }
    return 0;
}

static int louderFirst(const void* a, const void* b) {
    double x = ((const Tone*)a)->amplitude, y = ((const Tone*)b)->amplitude;
    return (x < y) - (x > y);
}

int main(int argc, char** argv) {
    static int16_t recording[4 * most];
    static float samples[2 * most], left[most], right[most], window[most], magnitudes[most / 2 + 1], sum[most / 2 + 1];
    static Cplx32f spectrum[most / 2 + 1];
    static Tone tones[most / 2];

    Format format = {0};
    FILE* file = argc == 2 ? fopen(argv[1], "rb") : NULL;
    int remaining = file ? findSamples(file, &format) : 0;
    if (!remaining) return fputs("usage: strongest_tones FILE.wav      (16 bits, mono or stereo)\n", stderr), 2;

    int order = longest;
    while (remaining >> order == 0) --order;  // for a short file
    const int n = 1 << order;
    int planSize, initSize, bufferSize;
    CHECK(zolsFFTGetSize_R_32f(order, scaleFwdByN, hintNone, &planSize, &initSize, &bufferSize));
    uint8_t* memory = zolsMalloc_8u(planSize + initSize + bufferSize);
    if (!memory) return 1;
    FFTPlan_R_32f* plan;
    CHECK(zolsFFTInit_R_32f(&plan, order, scaleFwdByN, hintNone, memory, memory + planSize));
    for (int i = 0; i < n; ++i) window[i] = (float)(1 - cos(6.283185307179586 * i / n));

    int blocks = 0;
    while (remaining > 0) {
        int16_t* next = recording + n * format.channels;  // behind the block before
        int count = (int)fread(next, 2 * format.channels, remaining < n ? remaining : n, file);
        if (count == 0) break;
        remaining -= count;
        const int16_t* block = recording + count * format.channels;  // the last one begins earlier, to be full
        if (format.channels == 2) {  // interleaved like complex samples
            CHECK(zolsConvert_16s32f(block, samples, 2 * n));
            CHECK(zolsCplxToReal_32fc((const Cplx32f*)samples, left, right, n));
            CHECK(zolsAdd_32f_I(right, left, n));
        } else {
            CHECK(zolsConvert_16s32f(block, left, n));
        }
        CHECK(zolsCopy_16s(next, recording, n * format.channels));
        CHECK(zolsMul_32f_I(window, left, n));
        CHECK(zolsFFTFwd_RToCCS_32f(left, &spectrum[0].re, plan, memory + planSize + initSize));
        CHECK(zolsMagnitude_32fc(spectrum, magnitudes, n / 2 + 1));
        CHECK(zolsAdd_32f_I(magnitudes, sum, n / 2 + 1));
        ++blocks;
    }

    int count = 0;
    for (int k = 1; k < n / 2; ++k)
        if (sum[k] > sum[k - 1] && sum[k] >= sum[k + 1]) {
            // The window spreads a tone over neighbours, which tell where between the bins it lies.
            int side = sum[k + 1] > sum[k - 1] ? 1 : -1;
            double share = sum[k + side] / sum[k], off = (2 * share - 1) / (share + 1), turn = 3.141592653589793 * off;
            double shown = off > 0 ? sin(turn) / (turn * (1 - off * off)) : 1;  // by bin k, of the tone's amplitude
            tones[count++] = (Tone){(k + side * off) * format.rate / n, 2 * sum[k] / shown / blocks / format.channels};
        }
    qsort(tones, (size_t)count, sizeof *tones, louderFirst);
    for (int i = 0; i < count && i < 10; ++i)
        printf("%8.1f Hz %7.1f dB\n", tones[i].frequency, 20 * log10(tones[i].amplitude / 32768));

    zolsFree(memory), fclose(file);
    return 0;
}
