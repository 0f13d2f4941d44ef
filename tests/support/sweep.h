// Element-wise functions against their definition, at every length around a register and a block of
// them, at even and odd addresses, out of place and in. Element types come from the signature:
//     sweep(zolsAdd_32f, [](float a, float b) { return a + b; });
//     sweep(zolsAddC_16s_ISfs, int16_t(3), definition, scaleFactor);
// A definition with one parameter more also gets what the destination held before; one that can warn
// gives a Warned<T>.
#pragma once

#include <gtest/gtest.h>

#include "support/fenced.h"
#include "zols.h"

template <class T> struct Warned {
    T value;
    ZolResult warning;
};

namespace sweeps {

template <class Body> void lengthsAndAddresses(Body body) {
    for (size_t len : {1, 2, 3, 4, 5, 7, 8, 15, 16, 17, 31, 33, 67})
        for (size_t shift : {0, 1, 4}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            body(len, shift);
            if (testing::Test::HasFatalFailure()) return;
        }
}

// What a call returned and wrote.
template <class D, class Want> void expectEach(ZolResult result, const Fenced<D>& out, Want want) {
    ZolResult warning = zolOk;
    for (size_t i = 0; i < out.length(); ++i) {
        auto wanted = want(i);
        if constexpr (requires { wanted.warning; }) {
            warning = std::max(warning, wanted.warning);
            ASSERT_TRUE(sameBits(out.get(i), D(wanted.value))) << "element " << i;
        } else {
            ASSERT_TRUE(sameBits(out.get(i), D(wanted))) << "element " << i;
        }
    }
    ASSERT_EQ(result, warning);
}

template <class D, class Want> void expectEach(const Fenced<D>& out, Want want) { expectEach(zolOk, out, want); }

template <class T> concept Value = !std::is_pointer_v<T>;

}  // namespace sweeps

// function(pSrc1, pSrc2, pDst, len, rest...)
template <class A, class B, class D, class Want, class... Rest>
void sweep(ZolResult (*function)(const A*, const B*, D*, int, Rest...), Want want, std::type_identity_t<Rest>... rest) {
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<A> a(len, shift);
        Fenced<B> b(len);
        Fenced<D> before(len), out(len, shift);
        b.randomize(7), before.randomize(9), out.copyFrom(before);
        auto wanted = [&](size_t i) {
            if constexpr (std::is_invocable_v<Want, A, B, D>) return want(a.get(i), b.get(i), before.get(i));
            else return want(a.get(i), b.get(i));
        };
        sweeps::expectEach(function(a, b, out, int(len), rest...), out, wanted);
        if constexpr (std::is_same_v<A, D>) {
            before.copyFrom(a), out.copyFrom(a);
            sweeps::expectEach(function(out, b, out, int(len), rest...), out, wanted);
        }
        if constexpr (std::is_same_v<B, D>) {
            before.copyFrom(b), out.copyFrom(b);
            sweeps::expectEach(function(a, out, out, int(len), rest...), out, wanted);
        }
    });
}

// function(pSrc, pSrcDst, len, rest...)
template <class A, class T, class Want, class... Rest>
void sweep(ZolResult (*function)(const A*, T*, int, Rest...), Want want, std::type_identity_t<Rest>... rest) {
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<A> a(len, shift);
        Fenced<T> b(len), out(len, shift);
        b.randomize(7), out.copyFrom(b);
        auto wanted = [&](size_t i) { return want(a.get(i), b.get(i)); };
        sweeps::expectEach(function(a, out, int(len), rest...), out, wanted);
    });
}

// function(pSrc, val, pDst, len, rest...)
template <class T, sweeps::Value V, class D, class Want, class... Rest>
void sweep(ZolResult (*function)(const T*, V, D*, int, Rest...), std::type_identity_t<V> val, Want want,
           std::type_identity_t<Rest>... rest) {
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<T> a(len, shift);
        Fenced<D> before(len), out(len, shift);
        before.randomize(9), out.copyFrom(before);
        sweeps::expectEach(function(a, val, out, int(len), rest...), out, [&](size_t i) {
            if constexpr (std::is_invocable_v<Want, T, V, D>) return want(a.get(i), val, before.get(i));
            else return want(a.get(i), val);
        });
    });
}

// function(val, pSrcDst, len, rest...)
template <sweeps::Value V, class T, class Want, class... Rest>
void sweep(ZolResult (*function)(V, T*, int, Rest...), std::type_identity_t<V> val, Want want,
           std::type_identity_t<Rest>... rest) {
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<T> a(len, shift), out(len, shift);
        out.copyFrom(a);
        sweeps::expectEach(function(val, out, int(len), rest...), out, [&](size_t i) { return want(a.get(i), val); });
    });
}
