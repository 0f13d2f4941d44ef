// A filter of any order, transposed: y = d[0] + b[0] x, then d[i] = (d[i+1] + b[i+1] x) + a[i+1] y, a standing negated.
#pragma once

#include "core/complex.h"
#include "core/copy.h"
#include "core/memory.h"

template <class T> class Recursion {
public:
    size_t order;
    T *b, *a, *d;  // b[0] … b[order], a[1] … a[order], d[0] … d[order - 1]; zeros follow

    static Recursion in(Memory& memory, size_t order) {
        const size_t length = order + spare;
        return {order, memory.take<T>(length), memory.take<T>(length), memory.take<T>(length)};
    }
    void clear() { zero(b, order + spare), zero(a, order + spare), clearDelays(); }

    void run(const T* src, T* dst, size_t n) {  // dst may be src
        if (order <= 2) return few(src, dst, n);
        if constexpr (isComplex<T>) plain(src, dst, n);
        else inFours(src, dst, n);
    }
    void getDelays(T* to) const { copy(d, to, order); }
    void setDelays(const T* from) { clearDelays(), copy(from, d, order); }
    void clearDelays() { zero(d, order + spare); }  // infinities leave NaNs behind the last number too

private:
    static constexpr size_t spare = 9;  // so that registers may reach beyond the last number

    void few(const T* src, T* dst, size_t n) {
        const T b0 = b[0], b1 = b[1], b2 = b[2], a1 = a[1], a2 = a[2];
        const bool second = order == 2;
        T d0 = d[0], d1 = d[1];
        auto in = anywhere(src);
        auto out = anywhere(dst);
        for (size_t t = 0; t < n; ++t) {
            T x = in[t], y = d0 + b0 * x;
            d0 = (d1 + b1 * x) + a1 * y;
            if (second) d1 = b2 * x + a2 * y;
            out[t] = y;
        }
        d[0] = d0, d[1] = d1;
    }

    void plain(const T* src, T* dst, size_t n) {
        auto in = anywhere(src);
        auto out = anywhere(dst);
        for (size_t t = 0; t < n; ++t) {
            T x = in[t], y = d[0] + b[0] * x;
            for (size_t i = 0; i < order; ++i) d[i] = (d[i + 1] + b[i + 1] * x) + a[i + 1] * y;
            out[t] = y;
        }
    }

    // Four samples at once: nothing moves from lane to lane.
    void inFours(const T* src, T* dst, size_t n) {
        using V = Vec<T>;
        constexpr size_t N = V::lanes;
        const size_t order = this->order;
        const T *const b = this->b, *const a = this->a;
        T* const d = this->d;
        auto in = anywhere(src);
        auto out = anywhere(dst);
        auto add = [=](V d, size_t i, T x, T y) __attribute__((always_inline)) {
            return (d + V::load(b + i) * V(x)) + V::load(a + i) * V(y);
        };
        size_t t = 0;
        if (n >= 4) {
            V near[4 / N];  // d[0] to d[3] stay in registers
            for (size_t r = 0; r < 4 / N; ++r) near[r] = V::load(d + r * N);
            for (; t + 4 <= n; t += 4) {
                const T x0 = in[t], x1 = in[t + 1], x2 = in[t + 2], x3 = in[t + 3];
                const T y0 = near[0][0] + b[0] * x0;
                const T y1 = ((near[1 / N][1 % N] + b[1] * x0) + a[1] * y0) + b[0] * x1;
                const T y2 = ((((near[2 / N][2 % N] + b[2] * x0) + a[2] * y0) + b[1] * x1) + a[1] * y1) + b[0] * x2;
                const T y3 = ((((((near[3 / N][3 % N] + b[3] * x0) + a[3] * y0) + b[2] * x1) + a[2] * y1) + b[1] * x2) +
                              a[1] * y2) + b[0] * x3;
                auto next = [=](size_t i) __attribute__((always_inline)) {
                    return add(add(add(add(V::load(d + i + 4), i + 4, x0, y0), i + 3, x1, y1), i + 2, x2, y2), i + 1,
                               x3, y3);
                };
                for (size_t r = 0; r < 4 / N; ++r) near[r] = next(r * N);
                for (size_t i = 4; i < order; i += N) next(i).store(d + i);
                out[t] = y0, out[t + 1] = y1, out[t + 2] = y2, out[t + 3] = y3;
            }
            for (size_t r = 0; r < 4 / N; ++r) near[r].store(d + r * N);
        }
        for (; t < n; ++t) {  // whole registers, moved down a lane: a load across two stores would stall
            const T x = in[t], y = d[0] + b[0] * x;
            V now = V::load(d);
            for (size_t i = 0; i < order; i += N) {
                V next = V::load(d + i + N);
                add(nextLanes(now, next), i + 1, x, y).store(d + i);
                now = next;
            }
            out[t] = y;
        }
    }
};
