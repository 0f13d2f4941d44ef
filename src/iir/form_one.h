// Sections in direct form I: the delay line holds the last inputs and outputs themselves.
#pragma once

#include "core/copy.h"

template <class T> struct FormOneSection {
    T b0, b1, b2, a1, a2;  // the a negated
    T past[4];             // x2, x1, y2, y1: the last inputs and outputs

    // y = ((b0 x + b1 x1) + b2 x2) + a2 y2 + a1 y1, the last output last: the next sample waits for it alone.
    void run(const T* src, T* dst, size_t n) {
        const FormOneSection s = *this;
        auto [x2, x1, y2, y1] = past;
        auto in = anywhere(src);
        auto out = anywhere(dst);
        for (size_t t = 0; t < n; ++t) {
            T x = in[t], y = (((s.b0 * x + s.b1 * x1) + s.b2 * x2) + s.a2 * y2) + s.a1 * y1;
            x2 = x1, x1 = x, y2 = y1, y1 = y;
            out[t] = y;
        }
        past[0] = x2, past[1] = x1, past[2] = y2, past[3] = y1;
    }
};

template <class T> class FormOne {
public:
    size_t count;
    FormOneSection<T>* sections;

    void run(const T* src, T* dst, size_t n) {
        for (size_t i = 0; i < count; ++i, src = dst) sections[i].run(src, dst, n);
    }
    void getDelays(T* to) const {
        for (size_t i = 0; i < count; ++i) copy(sections[i].past, to + 4 * i, 4);
    }
    void setDelays(const T* from) {
        for (size_t i = 0; i < count; ++i) copy(from + 4 * i, sections[i].past, 4);
    }
    void clearDelays() {
        for (size_t i = 0; i < count; ++i) zero(sections[i].past, 4);
    }
};
