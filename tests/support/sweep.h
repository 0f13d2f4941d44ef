// Element-wise functions against their definition, at every length around a register and a block of
// them, at even and odd addresses, out of place and in. Element types come from the signature:
//     sweep(zolsAdd_32f, [](float a, float b) { return a + b; });
//     sweep(zolsAddC_16s_ISfs, int16_t(3), definition, scaleFactor);
// A definition with one parameter more also gets what the destination held before.
#pragma once

#include <gtest/gtest.h>

#include "support/fenced.h"
#include "zols.h"

namespace sweeps {

template <class Body> void lengthsAndAddresses(Body body) {
    for (size_t len : {1, 2, 3, 4, 5, 7, 8, 15, 16, 17, 31, 33, 67})
        for (size_t shift : {0, 1, 4}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            body(len, shift);
            if (testing::Test::HasFatalFailure()) return;
        }
}

template <class D, class Want> void expectEach(const Fenced<D>& out, Want want) {
    for (size_t i = 0; i < out.length(); ++i) ASSERT_TRUE(sameBits(out.get(i), D(want(i)))) << "element " << i;
}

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
        ASSERT_EQ(function(a, b, out, int(len), rest...), zolOk);
        sweeps::expectEach(out, wanted);
        if constexpr (std::is_same_v<A, D>) {
            before.copyFrom(a), out.copyFrom(a);
            ASSERT_EQ(function(out, b, out, int(len), rest...), zolOk);
            sweeps::expectEach(out, wanted);
        }
        if constexpr (std::is_same_v<B, D>) {
            before.copyFrom(b), out.copyFrom(b);
            ASSERT_EQ(function(a, out, out, int(len), rest...), zolOk);
            sweeps::expectEach(out, wanted);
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
        ASSERT_EQ(function(a, out, int(len), rest...), zolOk);
        sweeps::expectEach(out, [&](size_t i) { return want(a.get(i), b.get(i)); });
    });
}

// function(pSrc, val, pDst, len, rest...)
template <class T, sweeps::Value V, class D, class Want, class... Rest>
void sweep(ZolResult (*function)(const T*, V, D*, int, Rest...), std::type_identity_t<V> val, Want want, std::type_identity_t<Rest>... rest) {
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<T> a(len, shift);
        Fenced<D> before(len), out(len, shift);
        before.randomize(9), out.copyFrom(before);
        ASSERT_EQ(function(a, val, out, int(len), rest...), zolOk);
        sweeps::expectEach(out, [&](size_t i) {
            if constexpr (std::is_invocable_v<Want, T, V, D>) return want(a.get(i), val, before.get(i));
            else return want(a.get(i), val);
        });
    });
}

// function(val, pSrcDst, len, rest...)
template <sweeps::Value V, class T, class Want, class... Rest>
void sweep(ZolResult (*function)(V, T*, int, Rest...), std::type_identity_t<V> val, Want want, std::type_identity_t<Rest>... rest) {
    sweeps::lengthsAndAddresses([&](size_t len, size_t shift) {
        Fenced<T> a(len, shift), out(len, shift);
        out.copyFrom(a);
        ASSERT_EQ(function(val, out, int(len), rest...), zolOk);
        sweeps::expectEach(out, [&](size_t i) { return want(a.get(i), val); });
    });
}
