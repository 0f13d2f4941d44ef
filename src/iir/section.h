// A second-order section in transposed direct form II and its delay line.
#pragma once

#include "core/complex.h"

// A real or complex number in another precision.
template <class D, class S> D converted(S x) {
    if constexpr (isComplex<S>) return {Part<D>(x.re), Part<D>(x.im)};
    else return D(x);
}

template <class T> struct Section {
    T b0, b1, b2, a1, a2;  // the a negated
    T d0{}, d1{};

    T next(T x) {
        const T y = d0 + b0 * x;
        d0 = (d1 + b1 * x) + a1 * y, d1 = b2 * x + a2 * y;
        return y;
    }
    template <class D> void run(const D* src, D* dst, size_t n) {  // dst may be src
        Section s = *this;
        auto in = anywhere(src);
        auto out = anywhere(dst);
        for (size_t t = 0; t < n; ++t) out[t] = converted<D>(s.next(converted<T>(in[t])));
        d0 = s.d0, d1 = s.d1;
    }
};
