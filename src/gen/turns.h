// The phase of a periodic signal from the index of a sample, in turns: exact over any length.
#pragma once

#include <cmath>
#include <numbers>

#include "core/vec.h"

inline constexpr double twoPi = 2 * std::numbers::pi;

class Turns {
    using V = Vec<double>;
    V head, tail;  // of the turns a sample: products of the head, 22 bits, with indices are exact

public:
    explicit Turns(double perSample)
        : head(std::nearbyint(perSample * 0x1p22) * 0x1p-22), tail(perSample - head[0]) {}

    static V lessWhole(V turns) { return turns - round<Round::nearest>(turns); }
    // After so many samples, from -1/2 to 1/2.
    V after(V samples) const { return lessWhole(lessWhole(samples * head) + samples * tail); }
    double after(size_t samples) const { return after(V(double(samples)))[0]; }

    // A phase in radians n samples later, from 0 to 2 pi in its own type.
    template <class P> P later(P phase, size_t n) const {
        double t = double(phase) + twoPi * after(n);
        t = t < 0 ? t + twoPi : t >= twoPi ? t - twoPi : t;
        return t < 0 || double(P(t)) >= twoPi ? P(0) : P(t);  // a NaN stays
    }
};
