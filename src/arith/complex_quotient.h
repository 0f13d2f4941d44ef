// Quotients of complex doubles, two at a time: n / d = n conj(d) / |d|^2.
#pragma once

#include "core/complex.h"

using TwoComplex = Split<Cplx64f>;

inline Vec<double> squaredMagnitudes(TwoComplex d) { return d.re * d.re + d.im * d.im; }

// With the reciprocals of d's squared magnitudes, which may carry a scale.
inline TwoComplex quotients(TwoComplex n, TwoComplex d, Vec<double> reciprocals) {
    return {(n.re * d.re + n.im * d.im) * reciprocals, (n.im * d.re - n.re * d.im) * reciprocals};
}
