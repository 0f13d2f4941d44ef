// A filter of any order in transposed direct form II: y = d[0] + b[0] x, then d[i] = (d[i+1] + b[i+1] x) + a[i+1] y,
// the a negated. In doubles, whatever the data are: the more poles, the further they move with the last bits of a
// number. From order 12 on that takes up to twice the time of floats, since products bound the speed.
#pragma once

#include "core/copy.h"
#include "core/memory.h"
#include "iir/section.h"

template <class T> class Recursion {  // of double or Cplx64f; data and delay lines may be of single precision
public:
    size_t order;
    T *b, *a, *d;  // b[0] … b[order], a[1] … a[order], d[0] … d[order - 1]; zeros follow

    static Recursion in(Memory& memory, size_t order) {
        const size_t length = order + spare;
        return {order, memory.take<T>(length), memory.take<T>(length), memory.take<T>(length)};
    }
    void clear() { zero(b, order + spare), zero(a, order + spare), clearDelays(); }

    template <class D> void run(const D* src, D* dst, size_t n) {  // dst may be src
        if (order <= 2) return few(src, dst, n);
        if constexpr (isComplex<T>) sampleBySample(src, dst, n);
        else inFours(src, dst, n);
    }
    template <class D> void getDelays(D* to) const {
        for (size_t i = 0; i < order; ++i) anywhere(to)[i] = converted<D>(d[i]);
    }
    template <class D> void setDelays(const D* from) {
        clearDelays();
        for (size_t i = 0; i < order; ++i) d[i] = converted<T>(anywhere(from)[i]);
    }
    void clearDelays() { zero(d, order + spare); }  // infinities leave NaNs behind the last number too

private:
    static constexpr size_t spare = 9;  // so that registers may reach beyond the last number

    template <class D> void few(const D* src, D* dst, size_t n) {
        Section<T> section{b[0], b[1], b[2], a[1], a[2], d[0], d[1]};
        section.run(src, dst, n);
        d[0] = section.d0, d[1] = section.d1;
    }

    // Each complex number in a register, d[0] all the time: the next sample waits for it.
    template <class D> void sampleBySample(const D* src, D* dst, size_t n) {
        using V = Vec<double>;
        const size_t order = this->order;
        const T *const b = this->b, *const a = this->a;
        T* const d = this->d;
        auto times = [](T tap, V x, V swapped) { return subAdd(V(tap.re) * x, V(tap.im) * swapped); };
        auto in = anywhere(src);
        auto out = anywhere(dst);
        V first = V::load(parts(d));
        for (size_t t = 0; t < n; ++t) {
            const T number = converted<T>(in[t]);
            const V x(number.re, number.im), swappedX = swapPairs(x);
            const V y = first + times(b[0], x, swappedX), swappedY = swapPairs(y);
            auto next = [=](size_t i) {
                return (V::load(parts(d + i)) + times(b[i], x, swappedX)) + times(a[i], y, swappedY);
            };
            first = next(1);
            for (size_t i = 2; i <= order; ++i) next(i).store(parts(d + i - 1));
            out[t] = converted<D>(T{y[0], y[1]});
        }
        first.store(parts(d));
    }

    // Four samples at once: nothing moves from lane to lane.
    template <class D> void inFours(const D* src, D* dst, size_t n) {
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
            V low = V::load(d), high = V::load(d + N);  // d[0] to d[3]; g++ 14 would leave an array in memory
            for (; t + 4 <= n; t += 4) {
                const T x0 = in[t], x1 = in[t + 1], x2 = in[t + 2], x3 = in[t + 3];
                const T y0 = low[0] + b[0] * x0;
                const T y1 = ((low[1] + b[1] * x0) + a[1] * y0) + b[0] * x1;
                const T y2 = ((((high[0] + b[2] * x0) + a[2] * y0) + b[1] * x1) + a[1] * y1) + b[0] * x2;
                const T y3 = ((((((high[1] + b[3] * x0) + a[3] * y0) + b[2] * x1) + a[2] * y1) + b[1] * x2) +
                              a[1] * y2) + b[0] * x3;
                auto next = [=](size_t i) __attribute__((always_inline)) {
                    return add(add(add(add(V::load(d + i + 4), i + 4, x0, y0), i + 3, x1, y1), i + 2, x2, y2), i + 1,
                               x3, y3);
                };
                low = next(0), high = next(N);
                for (size_t i = 4; i < order; i += N) next(i).store(d + i);
                out[t] = D(y0), out[t + 1] = D(y1), out[t + 2] = D(y2), out[t + 3] = D(y3);
            }
            low.store(d), high.store(d + N);
        }
        for (; t < n; ++t) {  // whole registers, moved down a lane: a load across two stores can't be forwarded
            const T x = in[t], y = d[0] + b[0] * x;
            V now = V::load(d);
            for (size_t i = 0; i < order; i += N) {
                V next = V::load(d + i + N);
                add(nextLanes(now, next), i + 1, x, y).store(d + i);
                now = next;
            }
            out[t] = D(y);
        }
    }
};
