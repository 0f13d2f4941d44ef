// Quotients of complex doubles, two at a time: n / d = n conj(d) / |d|^2.
#pragma once

#include "arith/complex_product.h"

using TwoComplex = Block<Cplx64f, 2>;

// re^2 + im^2 of both.
inline Vec<double> squaredMagnitudes(TwoComplex d) {
    Vec<double> a = d[0] * d[0], b = d[1] * d[1];
    return evens(a, b) + odds(a, b);
}
inline TwoComplex quotients(TwoComplex n, TwoComplex d, Vec<double> reciprocals) {
    return {conjugateProduct(n[0], d[0]) * realParts(reciprocals), conjugateProduct(n[1], d[1]) * imagParts(reciprocals)};
}
