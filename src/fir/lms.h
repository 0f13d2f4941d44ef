// The recursion of adaptive filters: an output, its error, and the taps moved by it.
#pragma once

#include "core/loops.h"

// Taps for the oldest sample first, in whole registers: up to three zeros lead them. Sums follow the index of a tap
// alone, so a stream gives the same bits however it is cut.
class LmsTaps {
    using V = Vec<float>;

public:
    LmsTaps(float* all, size_t count) : taps(all), registers((count + 3) / 4), zeros(registers * 4 - count) {}
    float* first() const { return taps + zeros; }
    size_t lead() const { return zeros; }

    // The output for the samples from x on, the oldest one first.
    float output(const float* x) const { return pass<false>(0, x); }
    // The same, after the taps have moved by `step` times the samples before: those from x - 1 on.
    float moveAndOutput(float step, const float* x) const { return pass<true>(step, x); }
    void move(float step, const float* x) const {
        for (size_t i = 0; i < registers; ++i) moved(i, step, x - zeros).store(taps + 4 * i);
    }

private:
    // Register i of samples; what meets no tap is zero, even if it is a NaN.
    V samples(size_t i, const float* x) const {
        V all = V::load(x + 4 * i);
        return i ? all : all & as<float>(Vec<int32_t>(0, 1, 2, 3) >= Vec<int32_t>(int32_t(zeros)));
    }
    V moved(size_t i, float step, const float* x) const {
        V tap = V::load(taps + 4 * i), sum = tap + samples(i, x) * V(step);
        return i ? sum : sum & as<float>(Vec<int32_t>(0, 1, 2, 3) >= Vec<int32_t>(int32_t(zeros)));
    }
    template <bool moving> float pass(float step, const float* x) const {
        V sum[4] = {0.f, 0.f, 0.f, 0.f};
        x -= zeros;
        auto add = [&](size_t i, V& to) __attribute__((always_inline)) {
            V tap = moving ? moved(i, step, x - 1) : V::load(taps + 4 * i);
            if (moving) tap.store(taps + 4 * i);
            to = to + tap * samples(i, x);
        };
        size_t i = 0;
        add(i++, sum[0]);
        for (; i + 4 <= registers; i += 4) add(i, sum[0]), add(i + 1, sum[1]), add(i + 2, sum[2]), add(i + 3, sum[3]);
        for (; i < registers; ++i) add(i, sum[1]);
        V all = (sum[0] + sum[1]) + (sum[2] + sum[3]);
        all = all + highHalves(all, all);
        return all[0] + all[1];
    }

    float* taps;
    size_t registers, zeros;
};

// An output in the type of the samples: integers rounded in the caller's mode and saturated, a NaN as the least one.
inline void lmsStore(float y, float* to) { *anywhere(to) = y; }
inline void lmsStore(float y, int16_t* to) {
    *anywhere(to) = int16_t(toInt(min(max(Vec<float>(y), -32768.f), 32767.f))[0]);
}

// n outputs for the samples from x on, of which the first output's oldest one is x[0]. rate: of change, 2 mu.
template <class D> void adapt(const LmsTaps& taps, const float* x, const D* reference, D* dst, size_t n, float rate) {
    float y = taps.output(x);
    for (size_t i = 0;; ++i) {
        lmsStore(y, dst + i);
        const float step = (float(anywhere(reference)[i]) - y) * rate;
        if (i + 1 == n) return taps.move(step, x + i);
        y = taps.moveAndOutput(step, x + i + 1);
    }
}
