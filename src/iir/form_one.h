// Sections in direct form I: the delay line holds the last inputs and outputs themselves.
#pragma once

#include "core/copy.h"

template <class T> struct FormOneSection {
    T b0, b1, b2, a1, a2;  // the a negated
    T past[4]{};           // x2, x1, y2, y1: the last inputs and outputs

    // The last output is added last: the next sample waits for it alone.
    T next(T x) {
        auto& [x2, x1, y2, y1] = past;
        const T y = (((b0 * x + b1 * x1) + b2 * x2) + a2 * y2) + a1 * y1;
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        return y;
    }
    void run(const T* src, T* dst, size_t n) {
        FormOneSection s = *this;
        auto in = anywhere(src);
        auto out = anywhere(dst);
        for (size_t t = 0; t < n; ++t) out[t] = s.next(in[t]);
        *this = s;
    }
};

template <class T> class FormOne {
public:
    size_t count;
    FormOneSection<T>* sections;

    void run(const T* src, T* dst, size_t n) {
        size_t i = 0;
        if (n >= 16)
            for (; i + 2 <= count; i += 2, src = dst) runTwo(sections + i, src, dst, n);
        for (; i < count; ++i, src = dst) sections[i].run(src, dst, n);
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

private:
    // Two sections in one loop: neither waits for the last output of the other.
    static void runTwo(FormOneSection<T>* sections, const T* src, T* dst, size_t n) {
        FormOneSection<T> first = sections[0], second = sections[1];
        auto in = anywhere(src);
        auto out = anywhere(dst);
        for (size_t t = 0; t < n; ++t) out[t] = second.next(first.next(in[t]));
        sections[0] = first, sections[1] = second;
    }
};
