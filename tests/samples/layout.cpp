/*
 * Checks the routines that rearrange complex samples against plain element-by-element references:
 * conjugating, reversing, splitting into real and imaginary arrays, joining again, and completing
 * a spectrum from its packed half. The templates take the library functions as arguments, so one
 * body serves several element types and the tests mostly just name the functions. Results of a
 * checked call often feed the next one, so the order of calls inside a template matters. A last
 * test covers refused arguments and the order in which they are refused.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "support/fenced.h"
#include "zols.h"

namespace {

constexpr size_t lengths[] = {1, 2, 3, 4, 5, 7, 8, 9, 15, 16, 17, 31, 33, 64, 67};

// Reference conjugate. The floating branch flips the sign bit instead of comparing, so zeros and
// NaN have a defined result too: an imaginary part of 0.0 becomes -0.0.
template <class C> C conj(C z) {
    // Negation happens in int, so -32768 becomes 32768 without overflow and is then capped at
    // 32767.
    if constexpr (std::is_same_v<C, Cplx16s>) return {z.re, int16_t(std::min(-z.im, 32767))};
    else return {z.re, std::copysign(z.im, std::signbit(z.im) ? Part<C>(1) : Part<C>(-1))};
}

template <class C, class Conj, class ConjI, class ConjFlip, class ToReal, class ToCplx, class Split>
void sweep(Conj conjugate, ConjI inPlace, ConjFlip flipped, ToReal toReal, ToCplx toCplx, Split real, Split imag) {
    using T = Part<C>;
    for (size_t len : lengths)
        for (size_t shift : {0, 1, 4, 8}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            Fenced<C> z(len), out(len, shift);
            // The second set wins where the places coincide: with len 1 or 2 both hit the last
            // sample, and the NaN pair first survives at len 3, in place 1.
            if constexpr (std::is_floating_point_v<T>) {
                z.set(len / 2, {T(std::nan("7")), T(std::nan("3"))});
                z.set(len - 1, {-0.0, 0.0});
            }
            // Reads z and out as they are at each call, so z must stay untouched while out is
            // refilled and overwritten.
            auto expectConjugates = [&] {
                for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), conj(z.get(i)))) << i;
            };
            ASSERT_EQ(conjugate(z, out, int(len)), zolOk);
            expectConjugates();
            // out holds conjugates by now; without a fresh copy the next call would turn them
            // back.
            out.copyFrom(z);
            ASSERT_EQ(inPlace(out, int(len)), zolOk);
            expectConjugates();
            out.copyFrom(z);
            ASSERT_EQ(conjugate(out, out, int(len)), zolOk);
            expectConjugates();
            ASSERT_EQ(flipped(z, out, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), conj(z.get(len - 1 - i)))) << i;

            // The shifts are crossed between the two pairs, so the joint split and the separate
            // ones meet different placements and must still agree.
            Fenced<T> re(len, shift), im(len), re2(len), im2(len, shift);
            ASSERT_EQ(toReal(z, re, im, int(len)), zolOk);
            ASSERT_EQ(real(z, re2, int(len)), zolOk);
            ASSERT_EQ(imag(z, im2, int(len)), zolOk);
            ASSERT_TRUE(re == re2 && im == im2);
            for (size_t i = 0; i < len; ++i) {
                ASSERT_TRUE(sameBits(re.get(i), z.get(i).re)) << i;
                ASSERT_TRUE(sameBits(im.get(i), z.get(i).im)) << i;
            }
            ASSERT_EQ(toCplx(re, im, out, int(len)), zolOk);
            ASSERT_TRUE(out == z);
            // One missing source stands for zeros in that part; both missing is an error, checked
            // in the last test.
            ASSERT_EQ(toCplx(re, nullptr, out, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), {z.get(i).re, 0})) << i;
            ASSERT_EQ(toCplx(nullptr, im, out, int(len)), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(out.get(i), {0, z.get(i).im})) << i;
        }
}

TEST(Layout, ConjugatesSplitsAndJoins) {
    sweep<Cplx16s>(zolsConj_16sc, zolsConj_16sc_I, zolsConjFlip_16sc, zolsCplxToReal_16sc, zolsRealToCplx_16s,
                   zolsReal_16sc, zolsImag_16sc);
    sweep<Cplx32f>(zolsConj_32fc, zolsConj_32fc_I, zolsConjFlip_32fc, zolsCplxToReal_32fc, zolsRealToCplx_32f,
                   zolsReal_32fc, zolsImag_32fc);
    sweep<Cplx64f>(zolsConj_64fc, zolsConj_64fc_I, zolsConjFlip_64fc, zolsCplxToReal_64fc, zolsRealToCplx_64f,
                   zolsReal_64fc, zolsImag_64fc);
}

TEST(Layout, SplitsAndJoinsLargeVectorsAtEveryAlignment) {
    // 5 MiB of floats is 1310720, and the 3 extra leave a remainder after blocks of four or more.
    constexpr size_t len = (5 << 20) / sizeof(float) + 3;
    Fenced<Cplx32f> z(len);
    // im gets its own shift: shift 4 with apart 16 gives 4 for re and 20 for im.
    for (size_t shift : {0, 1, 4, 8, 12})
        for (size_t apart : {0, 16, 4}) {
            Fenced<float> re(len, shift), im(len, shift + apart);
            ASSERT_EQ(zolsCplxToReal_32fc(z, re, im, len), zolOk);
            for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(z.get(i), {re.get(i), im.get(i)})) << i;
            Fenced<Cplx32f> joined(len, shift);
            ASSERT_EQ(zolsRealToCplx_32f(re, im, joined, len), zolOk);
            ASSERT_TRUE(joined == z) << shift;
        }
}

// Packs a symmetric spectrum by the definition of each form, then has it completed again.
template <class C, class Complete, class CompleteI>
void completes(const char* form, Complete complete, CompleteI inPlace) {
    for (size_t n : lengths) {
        SCOPED_TRACE(testing::Message() << form << " of " << n);
        Fenced<C> bins(n);
        // Only ccs stores the imaginary parts of bin 0 and bin n/2. The other forms drop them, so
        // they must be zero in bins or the completed spectrum could not match.
        bool ccs = form == std::string("ccs");
        if (!ccs) bins.set(0, {bins.get(0).re, 0});
        if (!ccs && n % 2 == 0) bins.set(n / 2, {bins.get(n / 2).re, 0});
        // The upper half mirrors the lower: for n = 5, bin 3 is the conjugate of bin 2 and bin 4
        // that of bin 1. For n of 1 or 2 nothing is mirrored.
        for (size_t k = n / 2 + 1; k < n; ++k) bins.set(k, conj(bins.get(n - k)));

        std::vector<Part<C>> packed;
        for (size_t k = 0; k <= n / 2; ++k) packed.push_back(bins.get(k).re), packed.push_back(bins.get(k).im);
        // For n = 4 the list R0 I0 R1 I1 R2 I2 loses I2 and I0, leaving R0 R1 I1 R2 for pack; perm
        // then moves the last value forward, giving R0 R2 R1 I1. For odd n both forms are the
        // same.
        if (!ccs) {
            bool even = n % 2 == 0;
            if (even) packed.pop_back();
            packed.erase(packed.begin() + 1);
            if (even && form == std::string("perm")) std::rotate(packed.begin() + 1, packed.end() - 1, packed.end());
        }
        Fenced<Part<C>> src(packed.size());
        memcpy(src.data(), packed.data(), packed.size() * sizeof packed[0]);
        Fenced<C> out(n), same(std::max(n, (packed.size() + 1) / 2));
        ASSERT_EQ(complete(src, out, int(n)), zolOk);
        ASSERT_TRUE(out == bins);
        // Completion overwrites its own packed input here, so the buffer is refilled for each of
        // the two ways of working in place.
        for (bool samePointers : {false, true}) {
            memcpy(same.data(), packed.data(), packed.size() * sizeof packed[0]);
            ASSERT_EQ(samePointers ? complete(parts(same.data()), same, int(n)) : inPlace(same, int(n)), zolOk);
            ASSERT_FALSE(memcmp(same.data(), bins.data(), n * sizeof(C)));
        }
    }
}

// The string selects how the input is packed and must fit the functions beside it; anything but
// "ccs" and "perm" is packed as "pack".
TEST(Layout, CompletesPackedSpectra) {
    completes<Cplx32f>("perm", zolsConjPerm_32fc, zolsConjPerm_32fc_I);
    completes<Cplx64f>("perm", zolsConjPerm_64fc, zolsConjPerm_64fc_I);
    completes<Cplx32f>("pack", zolsConjPack_32fc, zolsConjPack_32fc_I);
    completes<Cplx64f>("pack", zolsConjPack_64fc, zolsConjPack_64fc_I);
    completes<Cplx32f>("ccs", zolsConjCcs_32fc, zolsConjCcs_32fc_I);
    completes<Cplx64f>("ccs", zolsConjCcs_64fc, zolsConjCcs_64fc_I);
}

// Calls with two wrong arguments pin the order of checks: a missing destination comes before a bad
// length, which for joining comes before two missing sources.
TEST(Layout, ChecksBeforeItWrites) {
    float a = 1, b = 2;
    Cplx32f z = {3, 4}, out = {5, 6};
    EXPECT_EQ(zolsConj_32fc(&z, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsConj_32fc(&z, &out, 0), zolErrBadLength);
    EXPECT_EQ(zolsConjFlip_32fc(nullptr, &out, 1), zolErrNullPointer);
    EXPECT_EQ(zolsConjPack_32fc(nullptr, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsConjCcs_32fc_I(&out, 0), zolErrBadLength);
    EXPECT_EQ(zolsRealToCplx_32f(nullptr, nullptr, &out, 0), zolErrBadLength) << "before the pair of sources";
    EXPECT_EQ(zolsRealToCplx_32f(nullptr, nullptr, &out, 1), zolErrNullPointer);
    EXPECT_EQ(zolsRealToCplx_32f(&a, &b, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsCplxToReal_32fc(&z, &a, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsReal_32fc(&z, &a, 0), zolErrBadLength);
    EXPECT_TRUE(sameBits(out, {5, 6}) && a == 1);
}

}  // namespace
