// Makes 16-bit mono sound of 48,000 samples a second fit for speech recognition while it streams through: nothing below
// 80 Hz, where mains hum and wind are, and 16,000 samples a second.
//     for_speech <recorded.raw >speech.raw
#include <stdio.h>
#include <stdlib.h>
#include <zols.h>

enum { order = 4, tapCount = 193, outputs = 512, inputs = 3 * outputs };  // the last two of a block

#define CHECK(call) check(call, #call)
static void check(ZolResult result, const char* call) {
    if (result < 0) fprintf(stderr, "%s returns %d\n", call, result), exit(1);
}
static uint8_t* memory(int size) {
    uint8_t* bytes = malloc(size);
    return bytes ? bytes : (fputs("out of memory\n", stderr), exit(1), bytes);
}

// Filters with feedback are steep at little cost.
static IIRState64f_32f* withoutHum(void) {
    double taps[2 * (order + 1)];
    int size;
    CHECK(zolsIIRGenGetBufferSize(order, &size));
    uint8_t* buffer = memory(size);
    CHECK(zolsIIRGenHighpass_64f(80 / 48000.0, 0, order, taps, designButterworth, buffer));
    free(buffer);
    IIRState64f_32f* state;
    CHECK(zolsIIRGetStateSize64f_32f(order, &size));
    CHECK(zolsIIRInit64f_32f(&state, taps, order, NULL, memory(size)));
    return state;
}

// Before two of three samples go, what the others couldn't hold must go: all from 8000 Hz on.
static const FIRMRPlan_32f* everyThird(uint8_t** buffer) {
    double taps[tapCount];
    float narrow[tapCount];
    int planSize, bufferSize;
    CHECK(zolsFIRGenGetBufferSize(tapCount, &bufferSize));
    uint8_t* design = memory(bufferSize);
    CHECK(zolsFIRGenLowpass_64f(7500 / 48000.0, taps, tapCount, winHamming, 1, design));
    free(design);
    CHECK(zolsConvert_64f32f(taps, narrow, tapCount));
    CHECK(zolsFIRMRGetSize(tapCount, 1, 3, dt32f, &planSize, &bufferSize));
    uint8_t* plan = memory(planSize);
    CHECK(zolsFIRMRInit_32f(narrow, tapCount, 1, 0, 3, 0, plan));
    *buffer = memory(bufferSize);
    return (const FIRMRPlan_32f*)plan;
}

int main(void) {
    IIRState64f_32f* highpass = withoutHum();
    uint8_t* buffer;
    const FIRMRPlan_32f* thinner = everyThird(&buffer);
    float past[tapCount] = {0}, x[inputs], y[outputs];
    int16_t samples[inputs];
    size_t count;
    while ((count = fread(samples, 2, inputs, stdin)) > 0) {
        for (size_t i = count; i < inputs; ++i) samples[i] = 0;
        CHECK(zolsConvert_16s32f(samples, x, inputs));
        CHECK(zolsIIR64f_32f_I(x, inputs, highpass));
        CHECK(zolsFIRMR_32f(x, y, outputs, thinner, past, past, buffer));
        CHECK(zolsConvert_32f16s_Sfs(y, samples, outputs, roundNearest, 0));
        fwrite(samples, 2, (count + 2) / 3, stdout);
    }
    return fflush(stdout) != 0;
}
