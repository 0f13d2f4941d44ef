// A section of second order and its delay line, the form that all kernels share.
#pragma once

#include "core/complex.h"

// y = d0 + b0 x, then d0 = (d1 + b1 x) + a1 y and d1 = b2 x + a2 y. The a stand negated.
template <class T> struct Section {
    T b0, b1, b2, a1, a2, d0{}, d1{};

    // One sample after the other; dst may be src.
    void run(const T* src, T* dst, size_t n) {
        Section s = *this;
        auto in = anywhere(src);
        auto out = anywhere(dst);
        for (size_t t = 0; t < n; ++t) {
            T x = in[t], y = s.d0 + s.b0 * x;
            s.d0 = (s.d1 + s.b1 * x) + s.a1 * y, s.d1 = s.b2 * x + s.a2 * y;
            out[t] = y;
        }
        d0 = s.d0, d1 = s.d1;
    }
};
