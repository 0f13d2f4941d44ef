// Cosine transforms of every length against the sums that define them, in memory of the size that they ask for.
#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <memory>
#include <numbers>
#include <vector>

#include "fft/memory.h"
#include "support/float_modes.h"
#include "zols/transform.h"

namespace {

// Checks cosine transforms by running a forward plan, feeding its output to the inverse one, and
// comparing both with directly computed sums. A table of function pointers lets the same templates
// serve both directions and both number types. Transform asks for the sizes, allocates exactly
// that much, builds the plan and then runs it out of place and in place. Further tests pin the
// reported sizes and the order in which bad arguments are refused.
template <class T, class Plan> struct Functions {
    ZolResult (*getSize)(int, AlgHint, int*, int*, int*);
    ZolResult (*init)(Plan**, int, AlgHint, uint8_t*, uint8_t*);
    ZolResult (*run)(const T*, T*, const Plan*, uint8_t*);
    ZolResult (*inPlace)(T*, const Plan*, uint8_t*);
};
#define DCT(direction, type) \
    {zolsDCT##direction##GetSize_##type, zolsDCT##direction##Init_##type, zolsDCT##direction##_##type, \
     zolsDCT##direction##_##type##_I}
constexpr Functions<float, DCTFwdPlan_32f> forward32 = DCT(Fwd, 32f);
constexpr Functions<float, DCTInvPlan_32f> inverse32 = DCT(Inv, 32f);
constexpr Functions<double, DCTFwdPlan_64f> forward64 = DCT(Fwd, 64f);
constexpr Functions<double, DCTInvPlan_64f> inverse64 = DCT(Inv, 64f);

// A plan in memory that ends where its reported size does.
template <class T, class Plan> struct Transform {
    Functions<T, Plan> f;
    // Bytes for the plan, for the buffer of init and for the buffer of each run, in the order in
    // which getSize reports them.
    int sizes[3];
    Plan* plan = nullptr;
    std::unique_ptr<FencedMemory> memory, buffer;

    Transform(Functions<T, Plan> f, int n) : f(f) {
        // EXPECT and not ASSERT, because a fatal assertion returns from its function and can't be
        // used in a constructor.
        EXPECT_EQ(f.getSize(n, hintNone, &sizes[0], &sizes[1], &sizes[2]), zolOk);
        memory = std::make_unique<FencedMemory>(sizes[0]), buffer = std::make_unique<FencedMemory>(sizes[2]);
        // This buffer is gone when the constructor ends, so a plan that still pointed into it
        // would fail in the runs.
        FencedMemory initBuffer(sizes[1]);
        EXPECT_EQ(f.init(&plan, n, hintNone, *memory, initBuffer), zolOk);
    }
    void operator()(Fenced<T>& src, Fenced<T>& dst) {
        ASSERT_EQ(f.run(src, dst, plan, *buffer), zolOk);
        // The copy is taken after the first run, so a run that changed its source would also show
        // as a difference here.
        Fenced<T> same(src.length());
        same.copyFrom(src);
        ASSERT_EQ(f.inPlace(same, plan, *buffer), zolOk);
        EXPECT_TRUE(same == dst) << "in place";
    }
};

template <class T, class F, class I> void check(const F& forward, const I& inverse, int length) {
    SCOPED_TRACE(testing::Message() << length << " numbers of " << sizeof(T) << " bytes");
    using Exact = long double;
    const size_t n = size_t(length), step = n > 300 ? n / 20 : 1;
    Fenced<T> x(n, n % 2), y(n, 1), back(n);
    // The temporary plan lives until the end of the statement; the inverse then starts from the
    // computed y, so back collects the errors of both directions.
    Transform(forward, length)(x, y);
    Transform(inverse, length)(y, back);

    std::vector<Exact> cosine(4 * n);
    // Cosines of multiples of pi / 2n repeat after 4n entries, so the index (2i + 1)k can be
    // reduced modulo 4n without any loss of precision.
    for (size_t i = 0; i < 4 * n; ++i) cosine[i] = std::cos(std::numbers::pi_v<Exact> * i / (2 * n));
    Exact squares = 0, error = 0;
    for (size_t i = 0; i < n; ++i) {
        squares += Exact(x.get(i)) * x.get(i);
        error = std::max(error, std::abs(Exact(back.get(i)) - x.get(i)));
    }
    // Long transforms are sampled, as each sum takes n steps: for n = 1024 the step is 51 and k
    // runs 0, 1, 2, 3, 4, 55, 106 and so on.
    for (size_t k = 0; k < n; k += k < 4 ? 1 : step) {
        Exact sum = 0;
        for (size_t i = 0; i < n; ++i) sum += x.get(i) * cosine[(2 * i + 1) * k % (4 * n)];
        // The factor is sqrt(1/n) for k = 0 and sqrt(2/n) otherwise, which makes the transform
        // orthonormal, so its inverse needs no further scaling.
        error = std::max(error, std::abs(sum * std::sqrt((k ? 2 : 1) / Exact(n)) - y.get(k)));
    }
    // The bound follows the root mean square of the input, which an orthonormal transform keeps.
    // The 3 leaves room at n = 1, where the logarithm is 0.
    EXPECT_LE(error, std::sqrt(squares / n) * 2 * std::numeric_limits<T>::epsilon() * (std::log2(n) + 3));
}

TEST(DCT, EveryLengthBothWays) {
    const NoFloatExceptions expected;
    std::vector<int> lengths = {211,  225,  251,  302,  334,  337,  358,  453,   512,   1000,  1021,  1024,
                                1125, 2042, 2048, 3062, 4096, 4099, 8198, 16382, 30030, 32767, 65536, 65537,
                                62637, 98313};  // 3 rows whose own transforms need more than the buffer has
    for (int n = 1; n <= 200; ++n) lengths.push_back(n);
    for (int n : lengths) {
        check<float>(forward32, inverse32, n);
        check<double>(forward64, inverse64, n);
        if (testing::Test::HasFailure()) return;
    }
}

template <class T, class Plan>
void checkSizes(const Functions<T, Plan>& f, std::vector<std::array<int, 4>> known, int64_t ofAll, int largest) {
    int size[3];
    for (auto [n, plan, init, work] : known) {
        EXPECT_EQ(f.getSize(n, hintNone, &size[0], &size[1], &size[2]), zolOk);
        EXPECT_EQ((std::array{size[0], size[1], size[2]}), (std::array{plan, init, work})) << n;
    }
    int64_t all = 0;  // so that a change at any length shows
    for (int n = 1; n < 3000; ++n) {
        EXPECT_EQ(f.getSize(n, hintNone, &size[0], &size[1], &size[2]), zolOk);
        // The cast makes the whole addition 64 bits wide.
        all += int64_t(size[0]) + size[1] + size[2];
    }
    EXPECT_EQ(all, ofAll);
    for (int n : {largest, largest / 4 - 1}) {  // of powers of two, and of all others
        EXPECT_EQ(f.getSize(n, hintNone, &size[0], &size[1], &size[2]), zolOk);
        // A size that overflowed an int could come out negative, so the largest lengths must still
        // report positive ones.
        EXPECT_GT(std::min({size[0], size[1], size[2]}), 0);
    }
    Plan* plan = nullptr;
    uint8_t memory[256];
    // For largest = 1 << 27 these are 1 << 28 and 33554433, each just past the limit of its kind,
    // and then two lengths that aren't positive.
    for (int n : {2 * largest, largest / 4 + 1, 0, -1}) {
        // A length that isn't positive is reported before null pointers, but one that is too large
        // only after them.
        EXPECT_EQ(f.getSize(n, hintNone, nullptr, nullptr, nullptr), n > 0 ? zolErrNullPointer : zolErrBadLength);
        EXPECT_EQ(f.getSize(n, hintNone, &size[0], &size[1], &size[2]), zolErrBadLength) << n;
        // 256 bytes are enough only because init has to refuse the length before it writes a plan.
        EXPECT_EQ(f.init(&plan, n, hintNone, memory, memory), zolErrBadLength) << n;
    }
    EXPECT_EQ(plan, nullptr);
}

TEST(DCT, SizesAreKept) {
    // Each row is a length and its plan, init and work sizes. Length 8 needs no buffers, 1024 only
    // one for the runs, and the prime 101 needs both.
    checkSizes(forward32, {{1, 160, 0, 0}, {8, 160, 0, 0}, {3, 240, 0, 76}, {35, 752, 0, 204},
                           {101, 7352, 2176, 4224}, {1024, 13376, 0, 8320}}, 494883220, 1 << 27);
    checkSizes(inverse32, {{4, 160, 0, 0}, {15, 432, 0, 124}}, 494883220, 1 << 27);
    checkSizes(forward64, {{1, 168, 0, 0}, {8, 168, 0, 0}, {3, 288, 0, 88}, {45, 1632, 0, 424}}, 977173984,
               1 << 26);
    checkSizes(inverse64, {{2, 168, 0, 0}, {6, 384, 0, 112}}, 977173984, 1 << 26);
}

TEST(DCT, RefusesWhatItCannotUse) {
    alignas(64) uint8_t memory[4096], buffer[4096];
    float x[16] = {}, y[16];
    DCTFwdPlan_32f *none = nullptr, *plan = none;
    EXPECT_EQ(zolsDCTFwdInit_32f(nullptr, 0, hintNone, nullptr, nullptr), zolErrBadLength);
    EXPECT_EQ(zolsDCTFwdInit_32f(nullptr, 16, hintNone, memory, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsDCTFwdInit_32f(&plan, 16, hintNone, nullptr, nullptr), zolErrNullPointer);
    // A null init buffer is fine for 16 numbers; the call for 36 below shows that it isn't for
    // every length.
    ASSERT_EQ(zolsDCTFwdInit_32f(&plan, 16, hintNone, memory, nullptr), zolOk);

    EXPECT_EQ(zolsDCTFwd_32f(x, y, none, buffer), zolErrNullPointer);
    EXPECT_EQ(zolsDCTFwd_32f(nullptr, y, plan, buffer), zolErrNullPointer);
    EXPECT_EQ(zolsDCTFwd_32f(x, nullptr, plan, buffer), zolErrNullPointer);
    EXPECT_EQ(zolsDCTFwd_32f(x, y, plan, nullptr), zolErrNullPointer);
    // The buffer is null too, so this also shows that the kind of the plan is checked before the
    // buffer.
    EXPECT_EQ(zolsDCTInv_32f(x, y, reinterpret_cast<DCTInvPlan_32f*>(plan), nullptr), zolErrWrongObject);

    // This uses the memory of the working plan on purpose: the failed init has to invalidate what
    // was there, as the last check expects.
    EXPECT_EQ(zolsDCTFwdInit_32f(&none, 36, hintNone, memory, nullptr), zolErrNullPointer) << "its size isn't 0";
    EXPECT_EQ(none, nullptr);
    EXPECT_EQ(zolsDCTFwd_32f(x, y, plan, buffer), zolErrWrongObject) << "a failed call leaves no plan";
}

}  // namespace
