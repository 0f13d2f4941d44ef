// Half-precision transforms give what float transforms give, rounded.
#include <gtest/gtest.h>
#include <xmmintrin.h>

#include <memory>
#include <vector>

#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

// Transforms the same half-precision data directly and through float FFTs whose results are
// converted back, rounded to nearest, and asks for equal bits. The fixture keeps the thread's
// MXCSR from before any plan is built, since a successful Init leaves both denormal bits set, and
// the first test writes it back before it computes anything. The second test checks reported
// sizes, then passes arguments that are wrong in several ways at once, so that the check that
// comes first shows.
constexpr unsigned denormalModes = 0x8040;

// Building a plan switches denormals off; tests give the thread's mode back.
struct FftOfHalves : testing::Test {
    const unsigned before = _mm_getcsr() & ~_MM_EXCEPT_MASK;  // without what earlier tests raised
    ~FftOfHalves() { _mm_setcsr(before); }
};

// Owns the memory that a plan lives in, so the plan is valid only as long as this object. The
// buffer for Init is gone when the constructor returns; transforms must work without it.
struct Plan {
    Plan(int order, int flag) {
        int sizes[3];
        EXPECT_EQ(zolsFFTGetSize_C_16fc(order, flag, hintNone, &sizes[0], &sizes[1], &sizes[2]), zolOk);
        // One byte more than asked for, so that Init gets a start shifted by one and still has its
        // full size behind it.
        Fenced<uint8_t> init(size_t(sizes[1]) + 1);
        memory = std::make_unique<Fenced<uint8_t>>(sizes[0], 1);
        buffer = std::make_unique<Fenced<uint8_t>>(sizes[2], 63);
        uint8_t* pInitBuf = sizes[1] ? init.data() + 1 : nullptr;
        EXPECT_EQ(zolsFFTInit_C_16fc(&plan, order, flag, hintNone, *memory, pInitBuf), zolOk);
        EXPECT_EQ(static_cast<void*>(plan), memory->data());
    }
    std::unique_ptr<Fenced<uint8_t>> memory, buffer;
    FFTPlan_C_16fc* plan = nullptr;
};

TEST_F(FftOfHalves, EqualFloatTransformsRounded) {
    const NoFloatExceptions expected;
    for (int order : {0, 1, 2, 3, 4, 5, 6, 7, 10, 11, 12, 17, 18})
        for (int flag : {scaleFwdByN, scaleInvByN, scaleBySqrtN, scaleNone}) {
            int n = 1 << order, sizes[3];
            Plan built(order, flag);
            zolsFFTGetSize_C_32fc(order, flag, hintNone, &sizes[0], &sizes[1], &sizes[2]);
            std::vector<uint8_t> memory(sizes[0]), init(sizes[1]), buffer(sizes[2]);
            FFTPlan_C_32fc* floatPlan;
            ASSERT_EQ(zolsFFTInit_C_32fc(&floatPlan, order, flag, hintNone, memory.data(), init.data()), zolOk);

            _mm_setcsr(before);
            // Real and imaginary parts alternate, hence 2 * n. The mask below keeps sign and
            // fraction and takes the exponent from bit 1 of i: parts 0 and 1 become denormal,
            // parts 2 and 3 get 0x3400, a magnitude from 0.25 to just below 0.5.
            Fenced<uint16_t> src(2 * n, 1), dst(2 * n, 1);
            std::vector<Cplx32f> floats(n);
            std::vector<uint16_t> want(2 * n);
            // Every other point is so small that its halves are denormal.
            for (int i = 0; i < 2 * n; ++i) src.set(i, uint16_t((src.get(i) & 0x83FF) | (i & 2 ? 0x3400 : 0)));
            for (bool inverse : {false, true}) {
                SCOPED_TRACE(testing::Message() << "order " << order << " flag " << flag << " inverse " << inverse);
                ASSERT_EQ(zolsConvert_16f32f(src, &floats[0].re, 2 * n), zolOk);
                auto transformFloats = inverse ? zolsFFTInv_CToC_32fc_I : zolsFFTFwd_CToC_32fc_I;
                ASSERT_EQ(transformFloats(floats.data(), floatPlan, buffer.data()), zolOk);
                ASSERT_EQ(zolsConvert_32f16f(&floats[0].re, want.data(), 2 * n, roundNearest), zolOk);
                auto transform = inverse ? zolsFFTInv_CToC_16fc : zolsFFTFwd_CToC_16fc;
                // The caller's denormal modes may neither change the result nor be changed by the
                // call.
                for (unsigned mode : {0u, denormalModes}) {
                    _mm_setcsr(before | mode);
                    ASSERT_EQ(transform(src, dst, built.plan, *built.buffer), zolOk);
                    EXPECT_EQ(_mm_getcsr() & denormalModes, mode);
                    _mm_setcsr(before);
                    EXPECT_FALSE(std::memcmp(dst, want.data(), 4 * size_t(n)));
                }
            }
            // dst still holds the last pass, an inverse transform, so only the inverse can be
            // compared here. It overwrites src and therefore comes last.
            ASSERT_EQ(zolsFFTInv_CToC_16fc(src, src, built.plan, *built.buffer), zolOk);
            EXPECT_TRUE(src == dst) << "in place";
        }
}

TEST_F(FftOfHalves, RefuseInTheOrderOfTheContract) {
    int a = -1, b = -1, c = -1;
    struct { int order, plan, init, buffer; } sizes[] = {
        {0, 232, 0, 8}, {5, 232, 0, 256}, {6, 984, 0, 1088}, {11, 18840, 2176, 32832},
        {27, 539365784, 134217856, 1074004032}};
    for (auto& s : sizes) {
        EXPECT_EQ(zolsFFTGetSize_C_16fc(s.order, scaleNone, 77, &a, &b, &c), zolOk);
        EXPECT_EQ(std::tie(a, b, c), std::tie(s.plan, s.init, s.buffer)) << s.order;
    }
    a = b = c = -1;
    // Null pointers are refused first, then orders such as 31 and -1, then the flag, and only
    // after it order 28, one above the largest in the table.
    EXPECT_EQ(zolsFFTGetSize_C_16fc(31, 3, 0, &a, &b, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsFFTGetSize_C_16fc(31, 3, 0, &a, &b, &c), zolErrBadOrder);
    EXPECT_EQ(zolsFFTGetSize_C_16fc(-1, 3, 0, &a, &b, &c), zolErrBadOrder);
    EXPECT_EQ(zolsFFTGetSize_C_16fc(28, 3, 0, &a, &b, &c), zolErrBadScaleFlag);
    EXPECT_EQ(zolsFFTGetSize_C_16fc(28, scaleNone, 0, &a, &b, &c), zolErrBadOrder);
    EXPECT_EQ(std::tuple(a, b, c), std::tuple(-1, -1, -1));

    std::vector<uint8_t> memory(20000);
    uint16_t data[64] = {};
    FFTPlan_C_16fc *none = nullptr, *plan = nullptr;
    struct {
        FFTPlan_C_16fc** ppPlan;
        int order, flag;
        uint8_t* memory;
        ZolResult result;
        bool switchesModes;
    } cases[] = {
        {nullptr, 31, 3, memory.data(), zolErrNullPointer, false},
        {&none, 31, 3, nullptr, zolErrNullPointer, false},
        {&none, 31, 3, memory.data(), zolErrBadOrder, false},
        {&none, -1, 3, memory.data(), zolErrBadOrder, false},
        {&none, 28, 3, memory.data(), zolErrBadScaleFlag, false},
        {&none, 28, scaleNone, memory.data(), zolErrBadOrder, true},
        {&none, 11, scaleNone, memory.data(), zolErrNullPointer, true},
    };
    for (auto& c : cases) {
        // A good plan goes into the memory before each refusal, so that the check behind the loop
        // can tell whether a failed Init leaves it usable.
        ASSERT_EQ(zolsFFTInit_C_16fc(&plan, 5, scaleNone, 0, memory.data(), nullptr), zolOk);
        EXPECT_EQ(_mm_getcsr() & denormalModes, denormalModes);
        _mm_setcsr(before);
        EXPECT_EQ(zolsFFTInit_C_16fc(c.ppPlan, c.order, c.flag, 0, c.memory, nullptr), c.result) << &c - cases;
        // The modes switch after the flag is checked but before order 28 or a missing init buffer
        // is refused, so these two failures change them too.
        EXPECT_EQ((_mm_getcsr() & denormalModes) != 0, c.switchesModes) << &c - cases;
        EXPECT_EQ(none, nullptr);
    }
    // plan still points to the start of memory. The null source goes unreported, so the plan is
    // checked before the data.
    EXPECT_EQ(zolsFFTFwd_CToC_16fc(nullptr, data, plan, nullptr), zolErrWrongObject) << "a failed Init left a plan";
    EXPECT_EQ(zolsFFTFwd_CToC_16fc(nullptr, data, nullptr, nullptr), zolErrNullPointer);
    ASSERT_EQ(zolsFFTInit_C_16fc(&plan, 0, scaleNone, 0, memory.data(), nullptr), zolOk);
    EXPECT_EQ(zolsFFTInv_CToC_16fc(nullptr, data, plan, memory.data()), zolErrNullPointer);
    EXPECT_EQ(zolsFFTInv_CToC_16fc(data, nullptr, plan, memory.data()), zolErrNullPointer);
    EXPECT_EQ(zolsFFTInv_CToC_16fc(data, data, plan, nullptr), zolErrNullPointer);
}

}  // namespace
