// Analytic signals of every length against the sums that define them, in memory of the size that they ask for.
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/transform.h"

namespace {

// Checks analytic signals, whose real part is the input and whose imaginary part is the input with
// its waves shifted by a quarter turn. transform asks for the sizes, builds a plan in memory of
// that size and runs it twice, the second time in place. check compares the output with a circular
// convolution whose weights have a closed form, and a second test uses pure cosines. The rest pins
// sizes, limits and refusals.
template <class X, class Z, class P> struct Functions {
    using T = X;
    using C = Z;
    using Plan = P;
    ZolResult (*getSize)(int, AlgHint, int*, int*);
    ZolResult (*init)(int, AlgHint, Plan*, uint8_t*);
    ZolResult (*run)(const T*, C*, const Plan*, uint8_t*);
};
constexpr Functions<float, Cplx32f, HilbertPlan_32f32fc> floats = {
    zolsHilbertGetSize_32f32fc, zolsHilbertInit_32f32fc, zolsHilbert_32f32fc};
constexpr Functions<double, Cplx64f, HilbertPlan_64f64fc> doubles = {
    zolsHilbertGetSize_64f64fc, zolsHilbertInit_64f64fc, zolsHilbert_64f64fc};

// Transforms in memory that ends where its reported size does, from one vector to another and in place.
template <class F> void transform(F f, Fenced<typename F::T>& x, Fenced<typename F::C>& z) {
    const size_t n = x.length();
    int planSize, bufferSize;
    ASSERT_EQ(f.getSize(int(n), hintNone, &planSize, &bufferSize), zolOk);
    // The remainders vary the second argument of Fenced with the length, so plan and buffer aren't
    // placed alike for every n.
    Fenced<uint8_t> memory(planSize, n % 3), buffer(bufferSize, n % 5);
    auto* plan = reinterpret_cast<typename F::Plan*>(memory.data());
    ASSERT_EQ(f.init(int(n), hintNone, plan, buffer), zolOk);
    ASSERT_EQ(f.run(x, z, plan, buffer), zolOk);
    // In place, n real numbers fill the first half of the memory that n complex results will take,
    // so the output overtakes input still to be read unless the function takes care.
    Fenced<typename F::C> same(n, n % 2);
    memcpy(same.data(), x.data(), n * sizeof(typename F::T));
    ASSERT_EQ(f.run(reinterpret_cast<typename F::T*>(same.data()), same, plan, buffer), zolOk);
    EXPECT_TRUE(same == z) << "in place";
}

// Sample i's part in the imaginary part of sample i + d: the sum of 2/n sin(2 pi k d / n) over k > 0 below n/2.
long double weight(size_t d, size_t n) {
    // The constant and, for even n, the wave at n/2 are left out, as their sines vanish at every
    // sample: both n = 3 and n = 4 have one wave.
    const size_t waves = (n - 1) / 2;
    // Reducing by 2n half steps, a full turn, keeps the angle small and the cosines precise.
    auto angle = [=](size_t halves) { return std::numbers::pi_v<long double> * (halves % (2 * n)) / n; };
    // The closed form saves a sum over all waves for each d. For n = 4 and d = 1 it gives 1.4142 /
    // (4 * 0.7071) = 0.5, the same as 2/4 sin(pi/2). At d = 0 it would divide by zero, and all
    // sines are 0.
    return d ? (std::cos(angle(d)) - std::cos(angle((2 * waves + 1) * d))) / (n * std::sin(angle(d))) : 0;
}

template <class F> void check(F f, size_t n) {
    using T = typename F::T;
    SCOPED_TRACE(testing::Message() << n << " numbers of " << sizeof(T) << " bytes");
    Fenced<T> x(n, n % 2);
    Fenced<typename F::C> z(n, n % 2 ? 8 : 1);  // floats at multiples of 16 too, where long outputs may stream
    transform(f, x, z);
    std::vector<long double> weights(n);
    for (size_t d = 0; d < n; ++d) weights[d] = weight(d, n);
    long double squares = 0, error = 0;
    for (size_t i = 0; i < n; ++i) squares += (long double)(x.get(i)) * x.get(i);
    // Above 300 numbers only some outputs are checked, as each one costs n products: for n = 1000
    // every 50th.
    for (size_t i = 0; i < n; i += n > 300 ? n / 20 : 1) {
        long double sum = 0;
        // Adding n before subtracting j keeps the unsigned index from wrapping; the remainder
        // makes the convolution circular.
        for (size_t j = 0; j < n; ++j) sum += x.get(j) * weights[(i + n - j) % n];
        // The real part is held to the same bound and not to equality with the input.
        error = std::max({error, std::abs(sum - z.get(i).im), std::abs((long double)(z.get(i).re) - x.get(i))});
    }
    EXPECT_LE(error, std::sqrt(squares / n) * 4 * std::numeric_limits<T>::epsilon() * (std::log2(n) + 3));
}

TEST(Hilbert, EveryLength) {
    const NoFloatExceptions expected;
    std::vector<size_t> lengths = {225,  256,   453,   1000,  1009,    1024,  2018,
                                   2049, 4099, 30030, 65536, 65537, 1 << 18, 531441};
    // Short lengths come after the long ones in the list, and the loop stops at the first length
    // that fails.
    for (size_t n = 1; n <= 200; ++n) lengths.push_back(n);
    for (size_t n : lengths) {
        check(floats, n), check(doubles, n);
        if (testing::Test::HasFailure()) return;
    }
}

// A cosine gets its sine: one rotating phasor, no negative frequency.
TEST(Hilbert, CosinesAndSines) {
    for (size_t n : {3, 4, 5, 24, 1000, 1009})
        for (size_t k : {size_t(1), (n - 1) / 2}) {
            Fenced<double> x(n);
            Fenced<Cplx64f> z(n);
            // The remainder keeps the angle below one turn, so that its rounding error doesn't
            // grow with i * k.
            auto angle = [=](size_t i) { return 2 * std::numbers::pi * double(i * k % n) / double(n); };
            for (size_t i = 0; i < n; ++i) x.set(i, std::cos(angle(i)));
            transform(doubles, x, z);
            for (size_t i = 0; i < n; ++i) ASSERT_NEAR(z.get(i).im, std::sin(angle(i)), 1e-14) << n << " " << k;
        }
}

template <class F> void checkSizes(F f, std::vector<std::array<int, 3>> known, int tooLarge) {
    int plan, buffer;
    for (auto [n, planSize, bufferSize] : known) {
        EXPECT_EQ(f.getSize(n, hintNone, &plan, &buffer), zolOk);
        EXPECT_EQ((std::array{plan, buffer}), (std::array{planSize, bufferSize})) << n;
    }
    // The first byte is a mark. A refused init must leave it alone, and real plans wouldn't fit
    // into 8 bytes.
    uint8_t memory[8] = {7}, work[8] = {7};
    auto* at = reinterpret_cast<typename F::Plan*>(memory);
    plan = buffer = 7;
    for (int n : {0, INT32_MAX, tooLarge}) {
        // INT32_MAX counts as a bad length, while the smaller tooLarge is a valid length whose
        // memory can't be expressed.
        const ZolResult status = n == tooLarge ? zolErrSizeOverflow : zolErrBadLength;
        EXPECT_EQ(f.getSize(n, hintNone, &plan, &buffer), status) << n;
        EXPECT_EQ(f.init(n, hintNone, at, work), status) << n;
    }
    // Refused calls must leave the sizes as well as both memories as they were.
    EXPECT_EQ((std::array<int, 4>{plan, buffer, memory[0], work[0]}), (std::array{7, 7, 7, 7}));
    // Null pointers are reported before the bad length 0.
    EXPECT_EQ(f.getSize(0, hintNone, &plan, nullptr), zolErrNullPointer);
    EXPECT_EQ(f.init(0, hintNone, at, nullptr), zolErrNullPointer);
}

TEST(Hilbert, SizesAreKept) {
    // Each row is a length, its plan size and its buffer size. Even length 1 asks for a buffer of
    // 16 bytes.
    checkSizes(floats, {{1, 1712, 16}, {17, 2352, 272}, {1000, 21040, 8208}, {1009, 90032, 49552}}, 120'000'000);
    checkSizes(doubles, {{1, 1840, 16}, {17, 2736, 400}, {1000, 39856, 16208}, {1009, 171952, 98704}}, 60'000'000);
}

TEST(Hilbert, RefusesWhatItCannotUse) {
    alignas(64) uint8_t memory[1840], buffer[16];
    auto* plan = reinterpret_cast<HilbertPlan_32f32fc*>(memory);
    ASSERT_EQ(zolsHilbertInit_32f32fc(2, hintNone, plan, buffer), zolOk);
    const float x[2] = {3, -4};
    Cplx32f z[2];
    EXPECT_EQ(zolsHilbert_32f32fc(nullptr, z, plan, buffer), zolErrNullPointer);
    EXPECT_EQ(zolsHilbert_32f32fc(x, nullptr, plan, buffer), zolErrNullPointer);
    EXPECT_EQ(zolsHilbert_32f32fc(x, z, nullptr, buffer), zolErrNullPointer);
    EXPECT_EQ(zolsHilbert_32f32fc(x, z, plan, nullptr), zolErrNullPointer) << "of every length";
    double y[2] = {};
    Cplx64f other[2];
    // Both are Hilbert plans, but one for floats isn't accepted as one for doubles.
    EXPECT_EQ(zolsHilbert_64f64fc(y, other, reinterpret_cast<HilbertPlan_64f64fc*>(plan), buffer), zolErrWrongObject);
}

}  // namespace
