// Real filters of first and second order with look-ahead, four samples at a time: what earlier samples add to a group's
// outputs is known before the group begins. In doubles, whatever the data are, since the poles move with the rounding
// of the weights.
//
// With u[t] = b0 x[t] + b1 x[t-1] + b2 x[t-2], the outputs of a group that begins at t are, for k = 0 to 3,
//     y[t+k] = h0 u[t+k] + … + hk u[t]  +  h(k+1) y[t-1] + hk a2 y[t-2]
// where h is the impulse response of y[t] = u[t] + a1 y[t-1] + a2 y[t-2]: h0 = 1, h1 = a1, hk = a1 h(k-1) + a2 h(k-2).
#pragma once

#include "core/convert.h"

class Groups {
public:
    Groups() = default;
    Groups(size_t order, double b0, double b1, double b2, double a1, double a2) : order(order) {  // a1, a2: negated
        const double h2 = a1 * a1 + a2, h3 = a1 * h2 + a2 * a1, h4 = a1 * h3 + a2 * h2;
        const double weights[] = {b0, b1, b2, a1, h2, h3, h4}, second[] = {a2, a1 * a2, h2 * a2, h3 * a2};
        std::copy_n(weights, 7, w), std::copy_n(second, 4, w2);
    }
    template <class T> void setDelays(const T* from) {
        set(anywhere(from)[0], order == 2 ? anywhere(from)[1] : 0);
    }
    void clearDelays() { set(0, 0); }
    // What setDelays() was given, until a sample has passed.
    template <class T> void getDelays(T* to) const {
        double d0 = given[0], d1 = given[1];
        if (since) {
            d0 = (w[1] * x1 + w[3] * y1) + (since == 1 ? given[1] : w[2] * x2 + w2[0] * y2);
            d1 = w[2] * x1 + w2[0] * y1;
        }
        anywhere(to)[0] = T(d0);
        if (order == 2) anywhere(to)[1] = T(d1);
    }
    // From floats to floats or doubles to doubles; dst may be src.
    template <class T> void run(const T* src, T* dst, size_t n) {
        auto in = anywhere(src);
        auto out = anywhere(dst);
        size_t t = 0;
        for (; t < n && place; ++t) out[t] = one(in[t]);
        if (size_t whole = (n - t) / 4 * 4) groups(src + t, dst + t, whole), t += whole;
        for (; t < n; ++t) out[t] = one(in[t]);
    }

private:
    using V = Vec<double>;
    using Four = Block<double, 4>;

    size_t order;
    double w[7];   // b0 b1 b2 h1 h2 h3 h4
    double w2[4];  // h0 a2, h1 a2, h2 a2, h3 a2
    double sum[4], echo[4];  // what the group's inputs so far, and the outputs before it, add to its outputs
    double x1, x2, y1, y2;   // the last samples
    double given[2];
    uint32_t since;  // setDelays(): 0, 1, or 2 samples and more
    uint32_t place;  // in the group

    void set(double d0, double d1) {
        given[0] = d0, given[1] = d1, since = place = 0;
        x1 = x2 = y1 = y2 = 0;
        for (int j = 0; j < 4; ++j) sum[j] = 0, echo[j] = j == 0 ? d0 : w[2 + j] * d0 + (j == 1 ? 1 : w[1 + j]) * d1;
    }

    static Four echoes(Four h, Four h2, V y1, V y2) { return {h[0] * y1 + h2[0] * y2, h[1] * y1 + h2[1] * y2}; }

    // A sample alone: the same products as in a whole group, added in the same order.
    double one(double x) {
        const double u = (w[0] * x + w[1] * x1) + w[2] * x2, y = echo[place] + ((sum[place] + u) + 0.);
        if (place < 3) {  // h1 … for the samples to come; sums already used may get anything
            Four s = Four::load(sum), h = Four::load(w + 2 - place);
            Four{s[0] + h[0] * V(u), s[1] + h[1] * V(u)}.store(sum);
        } else {
            echoes(Four::load(w + 3), Four::load(w2), y, y1).store(echo), std::fill_n(sum, 4, 0.);
        }
        x2 = x1, x1 = x, y2 = y1, y1 = y, place = (place + 1) % 4, since += since < 2;
        return y;
    }

    template <class T> void groups(const T* src, T* dst, size_t n) {
        const V b0 = w[0], b1 = w[1], b2 = w[2], h1 = w[3], h2 = w[4], h3 = w[5], zero = 0.;
        const Four f1 = Four::load(w + 3), f2 = Four::load(w2);
        Four added = Four::load(echo), y{};
        V last(x2, x1);
        for (size_t i = 0; i < n; i += 4) {
            Four x = widened<double>(Block<T, 4>::load(src + i));
            const V middle = nextLanes(x[0], x[1]);
            const V u0 = (b0 * x[0] + b1 * nextLanes(last, x[0])) + b2 * last,
                    u2 = (b0 * x[1] + b1 * middle) + b2 * x[0];
            const V first = interleaveLow(zero, u0);
            y[0] = added[0] + ((first * h1 + u0) + zero);
            y[1] = added[1] + ((((first * h3 + u0 * h2) + nextLanes(u0, u2) * h1) + u2) + zero);
            added = echoes(f1, f2, imagParts(y[1]), realParts(y[1])), last = x[1];
            if constexpr (sizeof(T) == 4) Block<T, 4>{toFloat(y[0], y[1])}.store(dst + i);
            else y.store(dst + i);
        }
        added.store(echo), x2 = last[0], x1 = last[1], y2 = y[1][0], y1 = y[1][1], since = 2;
    }
};
