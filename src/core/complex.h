// Complex numbers, one at a time or, in split format, in registers. Products have one formula, so that both give the
// same bits.
#pragma once

#include "core/loops.h"

// The complex type whose parts are T.
template <class T> using ComplexOf = std::conditional_t<std::is_same_v<T, float>, Cplx32f, Cplx64f>;

// As many samples as fill a register with their real parts. Loops over blocks convert from and to it:
//     eachBlock<Split<C>::N>(n, [](Split<C> z) -> typename Split<C>::Samples { return {-z.im, z.re}; }, dst, src);
template <class C> struct Split {
    static constexpr size_t N = 16 / sizeof(Part<C>);
    using Samples = Block<C, N>;

    Vec<Part<C>> re, im;

    Split() = default;
    Split(Vec<Part<C>> re, Vec<Part<C>> im) : re(re), im(im) {}
    Split(Samples z) : re(evens(z[0], z[1])), im(odds(z[0], z[1])) {}
    operator Samples() const { return {interleaveLow(re, im), interleaveHigh(re, im)}; }
};

template <class C> Split<C> operator+(Split<C> a, Split<C> b) { return {a.re + b.re, a.im + b.im}; }
template <class C> Split<C> operator-(Split<C> a, Split<C> b) { return {a.re - b.re, a.im - b.im}; }
template <class C> Split<C> operator*(Split<C> a, Split<C> b) {
    return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re};
}
template <class C> concept FloatingComplex = isComplex<C> && std::is_floating_point_v<Part<C>>;
template <FloatingComplex C> C operator+(C a, C b) { return {a.re + b.re, a.im + b.im}; }
template <FloatingComplex C> C operator*(C a, C b) { return {a.re * b.re - a.im * b.im, a.re * b.im + a.im * b.re}; }
template <FloatingComplex C> C operator-(C a) { return {-a.re, -a.im}; }
template <FloatingComplex C> bool operator==(C a, C b) { return a.re == b.re && a.im == b.im; }

// op(z) for the samples whose bits are set in `which`, the others as they are in `rest`. Long formulas pass a
// copy, Split<C>(z.re, z.im): g++ would keep z itself in memory from its first use on.
template <class C, class Op> Split<C> oneByOne(int which, Split<C> z, Split<C> rest, Op op) {
    if (!which) return rest;
    C in[Split<C>::N], out[Split<C>::N];
    typename Split<C>::Samples(z).store(in);
    typename Split<C>::Samples(rest).store(out);
    for (size_t i = 0; i < Split<C>::N; ++i)
        if (which >> i & 1) out[i] = op(in[i]);
    return Split<C>::Samples::load(out);
}
