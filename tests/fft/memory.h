// What tests of transforms share: memory for plans, complex data, the factor of a scaling flag, and exact results.
#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "support/exact.h"
#include "support/fenced.h"
#include "zols/types.h"

// Memory behind a multiple of 64, where a plan has the least room.
struct FencedMemory {
    explicit FencedMemory(int size) : size(size_t(size)), behind((63 - this->size) % 64), bytes(this->size, behind) {}
    ~FencedMemory() {
        for (size_t i = 0; i < behind; ++i) EXPECT_EQ(bytes.data()[size + i], 0) << "written behind the memory";
    }
    operator uint8_t*() { return size ? bytes.data() : nullptr; }
    size_t size, behind;
    Fenced<uint8_t> bytes;
};

// Complex data in the form that a kind of plan takes.
template <class C> struct Data {
    Data(size_t n, size_t shift) : z(n, shift) {}
    Exact get(size_t i) { return exact(z.get(i)); }
    void set(size_t i, Exact v) { z.set(i, {Part<C>(v.real()), Part<C>(v.imag())}); }
    bool operator==(const Data& other) const { return z == other.z; }
    Fenced<C> z;
};
template <class T> requires(!isComplex<T>) struct Data<T> {
    Data(size_t n, size_t shift) : re(n, shift), im(n, shift / 2) {}
    Exact get(size_t i) { return {re.get(i), im.get(i)}; }
    void set(size_t i, Exact v) { re.set(i, T(v.real())), im.set(i, T(v.imag())); }
    bool operator==(const Data& other) const { return re == other.re && im == other.im; }
    Fenced<T> re, im;
};

// What a transform with this flag multiplies its results by.
inline long double factor(int flag, bool inverse, size_t n) {
    if (flag == scaleBySqrtN) return 1 / std::sqrt((long double)n);
    return flag == (inverse ? scaleInvByN : scaleFwdByN) ? 1.0L / n : 1;
}

// The definition, in long double: decimation in time down to single points.
inline void transform(const Exact* x, size_t n, size_t step, Exact* y) {
    if (n == 1) return void(*y = *x);
    transform(x, n / 2, 2 * step, y), transform(x + step, n / 2, 2 * step, y + n / 2);
    for (size_t k = 0; k < n / 2; ++k) {
        Exact a = y[k], b = y[k + n / 2] * std::polar(1.0L, -2 * std::numbers::pi_v<long double> * k / n);
        y[k] = a + b, y[k + n / 2] = a - b;
    }
}
