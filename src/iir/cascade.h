// A cascade of sections, one per lane: the same operations in the same order as sample by sample.
#pragma once

#include <algorithm>

#include "iir/section.h"

template <class T> class Cascade {
public:
    size_t count;
    Section<T>* sections;

    void run(const T* src, T* dst, size_t n) {
        // In parts that stay in the first-level cache for the later sections. Few samples aren't worth the lanes'
        // start and end; the processor then overlaps the sections by itself.
        constexpr size_t few = 24;
        while (n) {
            size_t part = std::min<size_t>(n, 1024);
            if (part < few) inTurn(src, dst, part);
            else inLanes(src, dst, part);
            src += part, dst += part, n -= part;
        }
    }
    void getDelays(T* to) const {
        for (size_t i = 0; i < count; ++i)
            anywhere(to)[2 * i] = sections[i].d0, anywhere(to)[2 * i + 1] = sections[i].d1;
    }
    void setDelays(const T* from) {
        for (size_t i = 0; i < count; ++i)
            sections[i].d0 = anywhere(from)[2 * i], sections[i].d1 = anywhere(from)[2 * i + 1];
    }
    void clearDelays() {
        for (size_t i = 0; i < count; ++i) sections[i].d0 = sections[i].d1 = T{};
    }

private:
    using P = Part<T>;
    using Lanes = std::conditional_t<isComplex<T>, Split<T>, Vec<P>>;
    using Mask = Vec<typename Vec<P>::Int>;
    static constexpr size_t N = Vec<P>::lanes;

    void inTurn(const T* src, T* dst, size_t n) {
        if (n == 1) {
            T x = *anywhere(src);
            for (size_t i = 0; i < count; ++i) x = sections[i].next(x);
            *anywhere(dst) = x;
            return;
        }
        for (size_t i = 0; i < count; ++i, src = dst) sections[i].run(src, dst, n);
    }

    void inLanes(const T* src, T* dst, size_t n) {
        constexpr size_t most = isComplex<T> ? 1 : 2;  // registers of sections at a time
        size_t registers = (count + N - 1) / N, idle = registers * N - count;
        Section<T>* s = sections;
        for (size_t first = registers % most; registers; first = 0, src = dst) {
            size_t taken = first ? first : most;
            if (taken == 1) lanes<1>(s, idle, src, dst, n);
            else lanes<most>(s, idle, src, dst, n);
            s += taken * N - idle, registers -= taken, idle = 0;
        }
    }

    static Lanes select(Mask mask, Lanes a, Lanes b) {
        if constexpr (isComplex<T>) return {::select(mask, a.re, b.re), ::select(mask, a.im, b.im)};
        else return ::select(mask, a, b);
    }
    static Lanes previous(Lanes a, Lanes b) {
        if constexpr (isComplex<T>) return {previousLanes(a.re, b.re), previousLanes(a.im, b.im)};
        else return previousLanes(a, b);
    }
    static Lanes repeated(T x) {
        if constexpr (isComplex<T>) return {Vec<P>(x.re), Vec<P>(x.im)};
        else return x;
    }
    static T last(Lanes x) {
        if constexpr (isComplex<T>) return {x.re[N - 1], x.im[N - 1]};
        else return x[N - 1];
    }

    // One number of each section, from its place in the first one; lanes without a section hold 0.
    static Lanes gathered(const Section<T>* s, size_t idle, T Section<T>::*value) {
        P parts[isComplex<T> ? 2 : 1][N] = {};
        for (size_t l = idle; l < N; ++l) {
            T x = s[l - idle].*value;
            if constexpr (isComplex<T>) parts[0][l] = x.re, parts[1][l] = x.im;
            else parts[0][l] = x;
        }
        if constexpr (isComplex<T>) return {Vec<P>::load(parts[0]), Vec<P>::load(parts[1])};
        else return Vec<P>::load(parts[0]);
    }

    static void scatter(Lanes x, Section<T>* s, size_t idle, T Section<T>::*value) {
        P parts[isComplex<T> ? 2 : 1][N];
        if constexpr (isComplex<T>) x.re.store(parts[0]), x.im.store(parts[1]);
        else x.store(parts[0]);
        for (size_t l = idle; l < N; ++l) {
            if constexpr (isComplex<T>) s[l - idle].*value = {parts[0][l], parts[1][l]};
            else s[l - idle].*value = parts[0][l];
        }
    }

    // R registers of sections, the first `idle` lanes without one. A section works two samples behind the one before
    // it, so that no lane waits for another. n is larger than what the last one is behind.
    template <size_t R> static void lanes(Section<T>* s, size_t idle, const T* src, T* dst, size_t n) {
        using Int = typename Mask::Lane;
        struct Bank { Lanes b0, b1, b2, a1, a2, d0, d1; };
        auto bank = [&](size_t r) -> Bank {
            const Section<T>* own = r ? s + r * N - idle : s;
            auto all = [&](T Section<T>::*value) { return gathered(own, r ? 0 : idle, value); };
            return {all(&Section<T>::b0), all(&Section<T>::b1), all(&Section<T>::b2), all(&Section<T>::a1),
                    all(&Section<T>::a2), all(&Section<T>::d0), all(&Section<T>::d1)};
        };
        Bank c[R];
        Lanes y1[R], y2[R];
        Mask start[R];
#pragma GCC unroll 2  // or the registers would lie in memory
        for (size_t r = 0; r < R; ++r) {
            Int from[N];
            for (size_t l = 0; l < N; ++l) from[l] = r * N + l < idle ? Int(1) << 30 : Int(2 * (r * N + l - idle));
            c[r] = bank(r), y1[r] = y2[r] = repeated(T{}), start[r] = Mask::load(from);
        }
        Int mask[N] = {};
        mask[idle] = -1;
        const Mask first = Mask::load(mask);

        auto in = anywhere(src);
        auto out = anywhere(dst);
        auto step = [&](T x, auto edge, size_t t) __attribute__((always_inline)) {
            Lanes before = repeated(x);
#pragma GCC unroll 2
            for (size_t r = 0; r < R; ++r) {
                Lanes u = previous(before, y2[r]);
                before = y2[r];
                if (r == 0) u = select(first, repeated(x), u);
                Lanes y = c[r].d0 + c[r].b0 * u;
                Lanes d0 = (c[r].d1 + c[r].b1 * u) + c[r].a1 * y, d1 = c[r].b2 * u + c[r].a2 * y;
                if (edge) {  // sections that have not begun, or are done, stand still
                    Mask now = Mask(Int(t)) - start[r], on = (now > Mask(Int(-1))) & (Mask(Int(n)) > now);
                    d0 = select(on, d0, c[r].d0), d1 = select(on, d1, c[r].d1);
                }
                y2[r] = y1[r], y1[r] = y, c[r].d0 = d0, c[r].d1 = d1;
            }
            return last(before);
        };
        const size_t behind = 2 * (R * N - idle);
        for (size_t t = 0; t < behind; ++t) step(in[t], std::true_type(), t);
        for (size_t t = behind; t < n; ++t) out[t - behind] = step(in[t], std::false_type(), t);
        for (size_t t = n; t < n + behind; ++t) out[t - behind] = step(T{}, std::true_type(), t);

#pragma GCC unroll 2
        for (size_t r = 0; r < R; ++r) {
            Section<T>* own = r ? s + r * N - idle : s;
            scatter(c[r].d0, own, r ? 0 : idle, &Section<T>::d0), scatter(c[r].d1, own, r ? 0 : idle, &Section<T>::d1);
        }
    }
};
