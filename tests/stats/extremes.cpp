// The largest and the smallest elements, their places and their bits.
#include <cerrno>
#include <cmath>
#include <functional>

#include "stats/everywhere.h"
#include "support/float_modes.h"

namespace {

// The magnitude saturates for integers: -32768 gives 32767 in 16 bits. The detour through int64_t
// matters for the smallest 32-bit value, whose absolute value doesn't fit into an int.
template <class T> T sizeOf(T x) {
    if constexpr (std::is_floating_point_v<T>) return std::fabs(x);
    else return T(std::min<int64_t>(std::abs(int64_t(x)), std::numeric_limits<T>::max()));
}
const auto itself = [](auto x) { return x; };
const auto magnitude = [](auto x) { return sizeOf(x); };

template <class T> struct Found {
    T value;
    int index;
};
// NaNs don't count; of equal elements the first does.
template <class T, class Ahead, class F> Found<T> extreme(const std::vector<T>& x, Ahead ahead, F f) {
    // Index -1 means that nothing has been found, so the NaN is never compared with anything. If
    // it is still -1 at the end, all elements were NaNs, and the expected answer is NaN at index
    // 0.
    Found<T> best{std::numeric_limits<T>::quiet_NaN(), -1};
    // x[i] == x[i] is false for NaNs only. Since ahead is strict, a later equal element doesn't
    // replace the first, and of two zeros the earlier one also determines the sign.
    for (size_t i = 0; i < x.size(); ++i)
        if (x[i] == x[i] && (best.index < 0 || ahead(f(x[i]), best.value))) best = {f(x[i]), int(i)};
    if (best.index < 0) best.index = 0;
    return best;
}
template <class T> void expectSame(T value, T want, size_t n) {
    // Any NaN will do where one is expected, whatever its sign or payload.
    if (want != want) ASSERT_NE(value, value) << n;
    else ASSERT_EQ(value, want) << n;
}

// Vectors whose extremes stand anywhere, and more than once; NaNs, infinities and zeros of both signs among them.
template <class T, class Body> void forVectors(Body body) {
    for (size_t n : lengths)
        for (int kind = 0; kind < 6; ++kind) {
            std::vector<T> x(n);
            Fenced<T> fenced(n, kind % 3);
            fenced.randomize(unsigned(kind));
            for (size_t i = 0; i < n; ++i) {
                if constexpr (std::is_floating_point_v<T>) {
                    const T odd[] = {T(NAN), T(-NAN), T(INFINITY), -T(INFINITY), T(0), T(-0.0), 1};
                    // The remainder passes through all values from 0 to 6, and the kind decides
                    // how far into the table it reaches: kind 2 gets only the two NaNs, kind 3
                    // adds the infinities, kind 4 a zero, and kind 5 uses all seven. Kinds 0 and 1
                    // keep the random data.
                    if (kind > 1) fenced.set(i, odd[(i * 7919 + n) % 7 * size_t(kind - 1) / 4]);
                }
                x[i] = fenced.get(i);
            }
            body(x, fenced.data(), int(n));
            // An ASSERT inside the body returns from the body alone, so the loops have to be left
            // here.
            if (testing::Test::HasFatalFailure()) return;
        }
}

template <class T> using Value = ZolResult (*)(const T*, int, T*);
template <class T> using WithIndex = ZolResult (*)(const T*, int, T*, int*);
template <class T, class Ahead, class F>
void check(Value<T> value, WithIndex<T> withIndex, Ahead ahead, F f) {
    forVectors<T>([&](auto& x, const T* src, int n) {
        auto want = extreme(x, ahead, f);
        T alone, first, withoutIndex;
        int index;
        ASSERT_EQ(value(src, n, &alone), zolOk);
        ASSERT_EQ(withIndex(src, n, &first, &index), zolOk);
        // The index is optional for a single extreme, and leaving it out mustn't change the value.
        ASSERT_EQ(withIndex(src, n, &withoutIndex, nullptr), zolOk);
        ASSERT_EQ(index, want.index) << n;
        // Only the function with an index is held to the sign of a zero; the plain one may return
        // either, since expectSame compares by value.
        if (want.value == 0) { ASSERT_TRUE(sameBits(first, want.value)) << n; }  // a zero with its sign
        expectSame(alone, want.value, size_t(n)), expectSame(first, want.value, size_t(n));
        expectSame(withoutIndex, want.value, size_t(n));
    });
    T x{};
    int index;
    EXPECT_EQ(withIndex(nullptr, 1, &x, &index), zolErrNullPointer);
    EXPECT_EQ(withIndex(&x, 0, &x, &index), zolErrBadLength);
}

}  // namespace

TEST(Extremes, AreFoundWithTheirFirstPlace) {
    auto both = []<class T>(Value<T> max, WithIndex<T> maxIndx, Value<T> min, WithIndex<T> minIndx, auto f) {
        check<T>(max, maxIndx, std::greater<T>(), f), check<T>(min, minIndx, std::less<T>(), f);
    };
    both(zolsMax_16s, zolsMaxIndx_16s, zolsMin_16s, zolsMinIndx_16s, itself);
    both(zolsMax_32s, zolsMaxIndx_32s, zolsMin_32s, zolsMinIndx_32s, itself);
    both(zolsMax_32f, zolsMaxIndx_32f, zolsMin_32f, zolsMinIndx_32f, itself);
    both(zolsMax_64f, zolsMaxIndx_64f, zolsMin_64f, zolsMinIndx_64f, itself);
    both(zolsMaxAbs_16s, zolsMaxAbsIndx_16s, zolsMinAbs_16s, zolsMinAbsIndx_16s, magnitude);
    both(zolsMaxAbs_32s, zolsMaxAbsIndx_32s, zolsMinAbs_32s, zolsMinAbsIndx_32s, magnitude);
    both(zolsMaxAbs_32f, zolsMaxAbsIndx_32f, zolsMinAbs_32f, zolsMinAbsIndx_32f, magnitude);
    both(zolsMaxAbs_64f, zolsMaxAbsIndx_64f, zolsMinAbs_64f, zolsMinAbsIndx_64f, magnitude);
}

TEST(Extremes, ComeInPairs) {
    auto pair = []<class T>(ZolResult (*minMax)(const T*, int, T*, T*),
                            ZolResult (*minMaxIndx)(const T*, int, T*, int*, T*, int*)) {
        forVectors<T>([&](auto& x, const T* src, int n) {
            auto least = extreme(x, std::less<T>(), itself), most = extreme(x, std::greater<T>(), itself);
            T low, high, first, second;
            int from, to;
            ASSERT_EQ(minMax(src, n, &low, &high), zolOk);
            ASSERT_EQ(minMaxIndx(src, n, &first, &from, &second, &to), zolOk);
            ASSERT_EQ(from, least.index) << n;
            ASSERT_EQ(to, most.index) << n;
            for (T value : {low, first}) expectSame(value, least.value, size_t(n));
            for (T value : {high, second}) expectSame(value, most.value, size_t(n));
            // Unlike the functions for a single extreme, the paired ones insist on both index
            // pointers.
            ASSERT_EQ(minMaxIndx(src, n, &low, nullptr, &high, &to), zolErrNullPointer);
            minMax(src, n, &low, &low);  // one place for both
            // With one address for both results, the value written last remains. That is the
            // minimum for all tested types but uint32_t, where it is the maximum.
            expectSame(low, std::is_same_v<T, uint32_t> ? most.value : least.value, size_t(n));
        });
    };
    pair(zolsMinMax_8u, zolsMinMaxIndx_8u), pair(zolsMinMax_16u, zolsMinMaxIndx_16u);
    pair(zolsMinMax_16s, zolsMinMaxIndx_16s), pair(zolsMinMax_32u, zolsMinMaxIndx_32u);
    pair(zolsMinMax_32s, zolsMinMaxIndx_32s), pair(zolsMinMax_32f, zolsMinMaxIndx_32f);
    pair(zolsMinMax_64f, zolsMinMaxIndx_64f);
}

// A NaN beside the maximum norm hides nothing, either.
TEST(Extremes, MaximumNormsPassOverNaNs) {
    for (size_t n : {1, 5, 40})
        for (size_t at = 0; at < n; ++at) {
            std::vector<float> x(n, NAN), zero(n);
            std::vector<Cplx32f> z(n, Cplx32f{NAN, 1}), origin(n);
            float norm;
            errno = 0;
            zolsNorm_Inf_32fc32f(z.data(), int(n), &norm);
            // If every element is a NaN the norm is one too, and errno must stay 0.
            EXPECT_TRUE(std::isnan(norm) && errno == 0);
            // One number among the NaNs decides the norm: |-2| = 2, and the complex 3 - 4i has
            // magnitude 5. The differences are taken against zeros and so give the same results.
            x[at] = -2, z[at] = {3, -4};
            zolsNorm_Inf_32f(x.data(), int(n), &norm);
            EXPECT_EQ(norm, 2);
            zolsNormDiff_Inf_32f(x.data(), zero.data(), int(n), &norm);
            EXPECT_EQ(norm, 2);
            zolsNorm_Inf_32fc32f(z.data(), int(n), &norm);
            EXPECT_EQ(norm, 5);
            zolsNormDiff_Inf_32fc32f(z.data(), origin.data(), int(n), &norm);
            EXPECT_EQ(norm, 5);
        }
}

TEST(MaxOrder, CountsBits) {
    auto expect = []<class T>(auto function, std::vector<T> x, int order, ZolResult result = zolOk) {
        inEveryFloatMode([&] {
            // No case expects 77, so an output that was never written shows up as a wrong order.
            int found = 77;
            EXPECT_EQ(function(x.data(), int(x.size()), &found), result) << double(x[0]);
            EXPECT_EQ(found, order) << double(x[0]);
        }, 0xFFFF);
    };
    // For integers the order is the bit length of the largest magnitude: 4 is 100 in binary and
    // gives 3, while 32768 needs 16 bits.
    expect(zolsMaxOrder_16s, std::vector<int16_t>{-32768}, 16),
        expect(zolsMaxOrder_16s, std::vector<int16_t>{0, 3, -4}, 3);
    expect(zolsMaxOrder_32s, std::vector<int32_t>{0}, 0), expect(zolsMaxOrder_32s, std::vector{1, INT32_MIN}, 32);
    const float inf = INFINITY, nan = NAN;
    // For floats the order is the exponent e in |x| = m * 2^e with m from 0.5 up to but not
    // including 1: 1 gives 1, 0.5 gives 0, 3 gives 2. Subnormal input gives -126 instead of its
    // true exponent.
    struct { std::vector<float> x; int order; ZolResult result; } floats[] = {
        {{1}, 1, zolOk}, {{.5f}, 0, zolOk}, {{-3, 2}, 2, zolOk}, {{-0.f, 0}, 0, zolOk}, {{0x1p-149f}, -126, zolOk},
        {{0x1p-126f}, -125, zolOk}, {{inf, 2}, 2, zolWarnInfOrNanInput}, {{nan}, 0, zolWarnInfOrNanInput},
    };
    for (auto& [x, order, result] : floats) {
        expect(zolsMaxOrder_32f, x, order, result);
        // 0x1p-149f is subnormal as a float but a normal number as a double, so the expected order
        // doesn't carry over.
        if (x[0] != 0x1p-149f && x[0] != 0x1p-126f)
            expect(zolsMaxOrder_64f, std::vector<double>(x.begin(), x.end()), order, result);
    }
    expect(zolsMaxOrder_64f, std::vector{0x1p-1022}, -1021), expect(zolsMaxOrder_64f, std::vector{0x1p-1030}, -1022);
    expect(zolsMaxOrder_64f, std::vector{0x1.fffffffffffffp1023, -double(inf)}, 1024, zolWarnInfOrNanInput);
    // Beside a subnormal number an infinity brings the order to 0, while a NaN leaves it at -1022.
    // Both cases return the warning.
    expect(zolsMaxOrder_64f, std::vector{0x1p-1030, double(inf)}, 0, zolWarnInfOrNanInput);
    expect(zolsMaxOrder_64f, std::vector{0x1p-1030, double(nan)}, -1022, zolWarnInfOrNanInput);

    int order;
    // The length is judged first here: null with length 0 reports the length, and null is reported
    // only once the length is valid.
    EXPECT_EQ(zolsMaxOrder_32f(nullptr, 0, &order), zolErrBadLength);
    EXPECT_EQ(zolsMaxOrder_32f(nullptr, 1, &order), zolErrNullPointer);
}

TEST(MaxEvery, SecondOperandWinsTies) {
    const float nan = NAN;
    // The first operand is chosen only if it is strictly ahead of the second. Any comparison with
    // a NaN is false, so {nan, 1} gives 1 and {1, nan} gives the NaN.
    struct { float a, b, more, less; } cases[] = {
        {1, 2, 2, 1}, {2, 1, 2, 1}, {0.f, -0.f, -0.f, -0.f}, {-0.f, 0.f, 0.f, 0.f}, {nan, 1, 1, 1}, {1, nan, nan, nan},
    };
    for (auto& [a, b, more, less] : cases)
        for (size_t n : {1, 4, 11}) {
            std::vector<float> x(n, a), y(n, b), out(n);
            EXPECT_EQ(zolsMaxEvery_32f(x.data(), y.data(), out.data(), uint32_t(n)), zolOk);
            for (float r : out) EXPECT_TRUE(sameBits(r, more)) << a << " " << b;
            // This call overwrites y, the second operand, so it has to come after the maximum,
            // which still needs y as it was.
            EXPECT_EQ(zolsMinEvery_32f_I(x.data(), y.data(), int(n)), zolOk);
            for (float r : y) EXPECT_TRUE(sameBits(r, less)) << a << " " << b;
        }
}

// In place, and into a vector of its own where there is such a function.
template <class T, class Length, class... Apart>
void every(const T& (*chosen)(const T&, const T&), ZolResult (*inPlace)(const T*, T*, Length), Apart... apart) {
    Fenced<T> x(37, 1), y(37), out(37, 1);
    y.randomize(2);
    std::vector<T> want;
    for (size_t i = 0; i < 37; ++i) want.push_back(chosen(x.get(i), y.get(i)));
    auto check = [&](ZolResult result) {
        ASSERT_EQ(result, zolOk);
        for (size_t i = 0; i < 37; ++i) ASSERT_EQ(out.get(i), want[i]) << i;
    };
    (check(apart(x, y, out, 37)), ...);
    // The in-place function runs twice with the operands exchanged, and out is refilled before
    // each call because it is both operand and result.
    out.copyFrom(y), check(inPlace(x, out, 37));
    out.copyFrom(x), check(inPlace(y, out, 37));
}
TEST(MaxEvery, TakesEveryType) {
    every(std::max<uint8_t>, zolsMaxEvery_8u_I, zolsMaxEvery_8u);
    every(std::min<uint8_t>, zolsMinEvery_8u_I, zolsMinEvery_8u);
    every(std::max<uint16_t>, zolsMaxEvery_16u_I, zolsMaxEvery_16u);
    every(std::min<uint16_t>, zolsMinEvery_16u_I, zolsMinEvery_16u);
    every(std::max<int16_t>, zolsMaxEvery_16s_I);
    every(std::min<int16_t>, zolsMinEvery_16s_I);
    every(std::max<int32_t>, zolsMaxEvery_32s_I);
    every(std::min<int32_t>, zolsMinEvery_32s_I);
    every(std::max<float>, zolsMaxEvery_32f_I, zolsMaxEvery_32f);
    every(std::min<float>, zolsMinEvery_32f_I, zolsMinEvery_32f);
    every(std::max<double>, zolsMaxEvery_64f_I, zolsMaxEvery_64f);
    every(std::min<double>, zolsMinEvery_64f_I, zolsMinEvery_64f);
}
