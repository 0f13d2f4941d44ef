// Takes the noise out of 16-bit mono sound while it streams through: of the spectrum of each moment, only what is as
// strong as a tone of amplitude LEVEL stays.
//     spectral_gate LEVEL <noisy.raw >clean.raw
//     arecord -f S16_LE -r 48000 | spectral_gate 100 | aplay -f S16_LE -r 48000
#include <zols.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <numbers>
#include <stdexcept>
#include <string>
#include <vector>

constexpr int order = 10, n = 1 << order, hop = n / 2;  // frames of n samples, one every hop samples

void check(ZolResult result) {
    if (result < 0) throw std::runtime_error("a call returned " + std::to_string(result));
}

class Gate {
public:
    explicit Gate(float theLevel) : level(theLevel / std::numbers::pi_v<float>) {  // a tone's magnitude under a window
        int planSize, initSize, bufferSize;
        check(zolsFFTGetSize_R_32f(order, scaleFwdByN, hintNone, &planSize, &initSize, &bufferSize));
        memory.resize(planSize), buffer.resize(bufferSize);
        std::vector<uint8_t> init(initSize);
        check(zolsFFTInit_R_32f(&plan, order, scaleFwdByN, hintNone, memory.data(), init.data()));
        // Applied before and after: the squares of two windows, hop samples apart, add up to 1.
        for (int i = 0; i < n; ++i) window[i] = float(std::sin(std::numbers::pi * i / n));
    }
    Gate(const Gate&) = delete;  // a plan is valid where it was built

    // Takes the next hop samples and leaves the clean ones before them.
    void run(int16_t* samples) {
        check(zolsMove_32f(&input[hop], &input[0], hop));
        check(zolsConvert_16s32f(samples, &input[hop], hop));
        check(zolsMul_32f(&input[0], &window[0], &frame[0], n));
        check(zolsFFTFwd_RToCCS_32f(&frame[0], &spectrum[0].re, plan, buffer.data()));
        check(zolsThreshold_LTVal_32fc_I(&spectrum[0], n / 2 + 1, level, {0, 0}));
        check(zolsFFTInv_CCSToR_32f(&spectrum[0].re, &frame[0], plan, buffer.data()));
        check(zolsAddProduct_32f(&frame[0], &window[0], &output[0], n));
        check(zolsConvert_32f16s_Sfs(&output[0], samples, hop, roundNearest, 0));
        check(zolsMove_32f(&output[hop], &output[0], hop));
        check(zolsZero_32f(&output[hop], hop));
    }

private:
    float level;
    std::vector<uint8_t> memory, buffer;
    FFTPlan_R_32f* plan = nullptr;
    std::vector<float> window = std::vector<float>(n), input = window, frame = window, output = window;
    std::vector<Cplx32f> spectrum = std::vector<Cplx32f>(n / 2 + 1);
};

int main(int argc, char** argv) try {
    if (argc != 2) return std::fputs("usage: spectral_gate LEVEL <noisy.raw >clean.raw\n", stderr), 2;
    Gate gate(std::strtof(argv[1], nullptr));
    int16_t samples[hop];
    size_t count, before = 0;
    do {
        count = std::fread(samples, 2, hop, stdin);
        std::fill(samples + count, samples + hop, 0);
        gate.run(samples);
        std::fwrite(samples, 2, before, stdout);
        before = count;
    } while (count > 0);
    return std::fflush(stdout) != 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
