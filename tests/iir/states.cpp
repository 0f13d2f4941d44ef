// What callers of filters see besides the filtered signal: sizes, refusals, delay lines, scaled results.
#include <gtest/gtest.h>
#include <xmmintrin.h>

#include <algorithm>
#include <climits>
#include <cmath>
#include <vector>

#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/iir.h"

namespace {

const float inf = INFINITY;

// Pins the exact byte counts, so that a change to the layout of a state shows up here. The
// expected sizes are written as numbers, or as a sum for the filters that run both ways, and not
// computed from the library's types.
TEST(IIRState, SizesArePartOfTheInterface) {
    struct { ZolResult (*get)(int, int*); int count, bytes; } cases[] = {
        {zolsIIRGetStateSize_32f, 1, 4840},        {zolsIIRGetStateSize32f_16s, 1, 8936},
        {zolsIIRGetStateSize_32f, 2, 4888},
        {zolsIIRGetStateSize_32fc, 1, 9712},       {zolsIIRGetStateSize32fc_16sc, 1, 17904},
        {zolsIIRGetStateSize_BiQuad_32fc, 1, 10496}, {zolsIIRGetStateSize32fc_BiQuad_16sc, 1, 18688},
        {zolsIIRGetStateSize_64f, 1, 9360},        {zolsIIRGetStateSize64f_32f, 1, 17552},
        {zolsIIRGetStateSize_BiQuad_64f, 1, 9472}, {zolsIIRGetStateSize64f_BiQuad_DF1_32s, 1, 16896},
        {zolsIIRGetStateSize_64fc, 1, 18576},      {zolsIIRGetStateSize64fc_32sc, 1, 34976},
        {zolsIIRGetStateSize_BiQuad_64fc, 1, 19232}, {zolsIIRGetStateSize64fc_BiQuad_16sc, 1, 35616},
        {zolsIIRGetStateSize_BiQuad_32f, 3, 5288}, {zolsIIRGetStateSize_BiQuad_DF1_32f, 3, 688},
        {zolsIIRGetStateSize64f_32s, 1, 17552},    {zolsIIRGetStateSize64f_16s, 1, 17552},
        {zolsIIRGetStateSize32f_BiQuad_16s, 1, 9016}, {zolsIIRGetStateSize64f_BiQuad_32f, 1, 17664},
        {zolsIIRGetStateSize64f_BiQuad_32s, 1, 17664}, {zolsIIRGetStateSize64f_BiQuad_16s, 1, 17664},
        {zolsIIRGetStateSize64fc_32fc, 1, 34976},  {zolsIIRGetStateSize64fc_16sc, 1, 34976},
        {zolsIIRGetStateSize64fc_BiQuad_32fc, 1, 35616}, {zolsIIRGetStateSize64fc_BiQuad_32sc, 1, 35616},
        {zolsIIRIIRGetStateSize_32f, 1, 4840 + 52 + 8192}, {zolsIIRIIRGetStateSize64f_32f, 1, 17552 + 56 + 8192},
        {zolsIIRIIRGetStateSize_64f, 1, 9360 + 104 + 16384},
    };
    for (auto& c : cases) {
        // The -1 shows that a successful call really writes the size.
        int size = -1;
        EXPECT_EQ(c.get(c.count, &size), zolOk);
        EXPECT_EQ(size, c.bytes) << &c - cases;
        EXPECT_EQ(c.get(0, &size), zolErrBadFilterOrder);
        EXPECT_EQ(c.get(INT_MAX, &size), zolErrStateTooLarge) << &c - cases;
        // Neither of the two refusals may have touched the size from the successful call.
        EXPECT_EQ(size, c.bytes);
        EXPECT_EQ(c.get(1, nullptr), zolErrNullPointer);
    }
}

// A refused init has to leave both the memory and the state pointer as they were. That is checked
// once after several refusals; from the first successful init on, the memory changes.
TEST(IIRState, RefusedInitsWriteNothing) {
    Fenced<uint8_t> memory(50000), before(50000);
    before.copyFrom(memory);
    IIRState_32f* state = nullptr;
    // In noA0 the order is 1, so a0 is the third number, and -0 counts as zero too. In sections
    // the second group of six starts with b0 = 0 but has a valid a0 of 1.
    float noA0[] = {1, 2, -0.0f, 3}, sections[] = {1, 0, 0, 1, 0, 0, 0, 1, 0, 1, 0, 0};
    EXPECT_EQ(zolsIIRInit_32f(&state, noA0, 1, nullptr, memory), zolErrZeroDivisor);
    EXPECT_EQ(zolsIIRInit_BiQuad_32f(&state, sections, 2, nullptr, memory), zolErrZeroDivisor)
        << "no b0 in the second one";
    // The order is judged before the taps: this array has four numbers, and reading an a0 for such
    // an order would go far beyond it.
    EXPECT_EQ(zolsIIRInit_32f(&state, noA0, INT_MAX, nullptr, memory), zolErrStateTooLarge);
    EXPECT_EQ(zolsIIRInit_32f(&state, noA0, 0, nullptr, memory), zolErrBadFilterOrder);
    // With a null pointer and a bad order at once, the pointer is reported.
    EXPECT_EQ(zolsIIRInit_32f(&state, nullptr, 0, nullptr, memory), zolErrNullPointer);
    EXPECT_TRUE(memory == before && !state);
    EXPECT_EQ(zolsIIRInit_BiQuad_DF1_32f(&state, sections, 2, nullptr, memory), zolOk) << "which needs no b0";
    // The same kind of section that the float form accepts above is refused by this one, which
    // works on 32-bit integers.
    const double noB0[] = {0, 1, 0, 1, 0, 0};
    IIRState64f_32s* integers;
    EXPECT_EQ(zolsIIRInit64f_BiQuad_DF1_32s(&integers, noB0, 1, nullptr, memory), zolErrZeroDivisor);

    float x = 1;
    int16_t i = 1;
    IIRState32f_16s* other;
    // States of different types share the plain memory that callers provide, so a cast can hand
    // over the wrong one. The functions must notice it at run time.
    EXPECT_EQ(zolsIIR32f_16s_ISfs(&i, 1, reinterpret_cast<IIRState32f_16s*>(state), 0), zolErrWrongObject);
    // This init reuses the memory of the previous state, so from here on the old pointer leads to
    // a state of another type.
    ASSERT_EQ(zolsIIRInit32f_BiQuad_16s(&other, sections, 1, nullptr, memory), zolOk);
    EXPECT_EQ(zolsIIR_32f_I(&x, 1, reinterpret_cast<IIRState_32f*>(other)), zolErrWrongObject);
    // A null delay line is allowed, so the type of the state is the only thing left to refuse
    // here, and likewise in the next call.
    EXPECT_EQ(zolsIIRSetDlyLine_32f(reinterpret_cast<IIRState_32f*>(other), nullptr), zolErrWrongObject);
    integers = reinterpret_cast<IIRState64f_32s*>(other);
    EXPECT_EQ(zolsIIRSetDlyLine64f_DF1_32s(integers, nullptr), zolErrWrongObject);
    EXPECT_EQ(zolsIIR32f_16s_ISfs(&i, 0, other, 0), zolErrBadLength);
    // Null is reported ahead of the bad length, as the same call with a valid pointer gives
    // zolErrBadLength.
    EXPECT_EQ(zolsIIR32f_16s_ISfs(nullptr, 0, other, 0), zolErrNullPointer);
}

// H = 0.5 + 0.25 / z, whatever the taps are scaled with.
TEST(IIRState, TapsAreDividedByAnyA0) {
    Fenced<uint8_t> memory(20000);
    // The values reach both ends of the float range. 1e-42 and 1e-39 are subnormal, and their
    // reciprocals would overflow a float; the square of 1e-23 underflows to 0, that of 3e38
    // overflows. The tolerance of 1e-3 allows for coarse taps: 1e-42 is 714 of the smallest steps,
    // and its quarter rounds to 178 of them, giving 0.2493 instead of 0.25.
    for (float a0 : {1.0f, 1e-42f, 1e-39f, 1e-23f, 1e19f, 3e38f})
        for (bool sections : {false, true}) {
            // One array serves two readings. As order 2, only the first six taps count; as two
            // sections, the second group of six is y = x, with b0 = a0 because a section without
            // b0 would be refused. Either way an impulse gives 0.5, then 0.25.
            Cplx32f taps[12] = {{a0 / 2, 0}, {a0 / 4, 0}, {}, {a0, 0}, {}, {}, {a0, 0}, {}, {}, {a0, 0}},
                    x[] = {{1, 0}, {0, 0}};
            // The same filter as order 3: four taps b, then a0 at index 4.
            float real[] = {a0 / 2, a0 / 4, 0, 0, a0, 0, 0, 0}, y[] = {1, 0};
            IIRState_32fc* state;
            ASSERT_EQ((sections ? zolsIIRInit_BiQuad_32fc : zolsIIRInit_32fc)(&state, taps, 2, nullptr, memory), zolOk);
            ASSERT_EQ(zolsIIR_32fc_I(x, 2, state), zolOk);
            EXPECT_TRUE(std::abs(x[0].re - 0.5f) < 1e-3f && std::abs(x[1].re - 0.25f) < 1e-3f) << a0 << " " << x[0].re;
            IIRState_32f* third;
            ASSERT_EQ(zolsIIRInit_32f(&third, real, 3, nullptr, memory), zolOk);
            ASSERT_EQ(zolsIIR_32f_I(y, 2, third), zolOk);
            EXPECT_TRUE(std::abs(y[0] - 0.5f) < 1e-3f && std::abs(y[1] - 0.25f) < 1e-3f) << a0 << " " << y[0];
        }
}

// y = x, filtered with scale factors of every size.
TEST(IIRState, IntegersAreScaledRoundedAndSaturated) {
    // Both states are in use at the same time, so each needs memory of its own.
    Fenced<uint8_t> memory(20000), wide(20000);
    IIRState32f_16s* state;
    IIRState64f_32s* state32;
    const float same[] = {1, 0, 1, 0}, notANumber[] = {1, 0, NAN, 0};
    const double same64[] = {1, 0, 1, 0};
    ASSERT_EQ(zolsIIRInit32f_16s(&state, same, 1, nullptr, memory), zolOk);
    ASSERT_EQ(zolsIIRInit64f_32s(&state32, same64, 1, nullptr, wide), zolOk);
    // 3 and 5 become halves when divided by 2, and 20000 leaves the range of 16 bits when doubled.
    const int16_t src[] = {3, 5, -3, 20000, -20000, 0};
    // A scale factor s means multiplication by 2^-s. Halving gives 1.5 and 2.5, which round to
    // even as 2 and 2, or upward as 2 and 3, while -1.5 goes up to -1. Factors such as 2^200 are
    // beyond a float, yet a zero must stay 0 and not become the NaN of zero times infinity.
    struct { int scaleFactor; int16_t want[6]; unsigned rounding = _MM_ROUND_NEAREST;
    } cases[] = {
        {0, {3, 5, -3, 20000, -20000, 0}},
        {1, {2, 2, -2, 10000, -10000, 0}},
        {1, {2, 3, -1, 10000, -10000, 0}, _MM_ROUND_UP},
        {-1, {6, 10, -6, 32767, -32768, 0}},
        {INT_MAX, {}},
        {INT_MIN, {32767, 32767, -32768, 32767, -32768, 0}},
        {-200, {32767, 32767, -32768, 32767, -32768, 0}},
    };
    for (auto& c : cases) {
        int16_t dst[6];
        // The rounding mode belongs to the thread, so it is changed only around the call. The
        // result is kept and asserted after the mode is back, because a failing ASSERT leaves the
        // function at once.
        _MM_SET_ROUNDING_MODE(c.rounding);
        const ZolResult result = zolsIIR32f_16s_Sfs(src, dst, 6, state, c.scaleFactor);
        _MM_SET_ROUNDING_MODE(_MM_ROUND_NEAREST);
        ASSERT_EQ(result, zolOk);
        for (int i = 0; i < 6; ++i) EXPECT_EQ(dst[i], c.want[i]) << c.scaleFactor << " " << i;
        int32_t dst32[] = {3, 5, -3, 20000, -20000, 0};
        ASSERT_EQ(zolsIIR64f_32s_ISfs(dst32, 6, state32, c.scaleFactor), zolOk);
        // Here even 3 and -3 saturate at the limits of 32 bits. Negating INT_MIN would overflow an
        // int, so this factor can't be handled by a plain change of sign.
        if (c.scaleFactor == INT_MIN) {
            EXPECT_TRUE(dst32[0] == INT32_MAX && dst32[2] == INT32_MIN && dst32[5] == 0);
        }
    }
    // NaN passes the check for a zero divisor. Every output is then NaN, and it is stored as the
    // largest integer.
    int16_t x = 1;
    ASSERT_EQ(zolsIIRInit32f_16s(&state, notANumber, 1, nullptr, memory), zolOk) << "a NaN isn't 0";
    ASSERT_EQ(zolsIIR32f_16s_ISfs(&x, 1, state, 0), zolOk);
    EXPECT_EQ(x, 32767);
}

// Delay lines come back as they were given; then they are the state of the recursion.
TEST(IIRState, DelayLinesGoInAndOut) {
    Fenced<uint8_t> memory(20000);
    IIRState_32f* state;
    // The -0 and the comparison of bits show that a line is handed back unaltered, without passing
    // through any arithmetic.
    const float taps[] = {1, 2, 3, 1, 0.5f, 0.25f}, given[] = {0.1f, -0.0f}, next[] = {2, 4};
    float line[4], x[] = {1, 0, 0};
    // Taps of one section and of a filter of order 2 have the same layout, so both inits can share
    // all the numbers; only the count differs, 2 for the order and 1 for the sections.
    for (auto init : {zolsIIRInit_32f, zolsIIRInit_BiQuad_32f}) {
        ASSERT_EQ(init(&state, taps, init == zolsIIRInit_32f ? 2 : 1, given, memory), zolOk);
        ASSERT_EQ(zolsIIRGetDlyLine_32f(state, line), zolOk);
        EXPECT_TRUE(sameBits(line[0], given[0]) && sameBits(line[1], given[1]));
        // The line holds what is still to be added to later outputs: y = b0 x + d0, then d0 = b1 x
        // - a1 y + d1 and d1 = b2 x - a2 y. From {2, 4} an input of 1 gives y = 3, d0 = 2 - 1.5 +
        // 4 = 4.5 and d1 = 3 - 0.75 = 2.25.
        ASSERT_EQ(zolsIIRSetDlyLine_32f(state, next), zolOk);
        x[0] = 1;
        ASSERT_EQ(zolsIIR_32f_I(x, 1, state), zolOk);  // 3
        ASSERT_EQ(zolsIIRGetDlyLine_32f(state, line), zolOk);
        EXPECT_TRUE(line[0] == 4.5f && line[1] == 2.25f) << line[0] << " " << line[1];
        // Continuing with 2: y = 2 + 4.5 = 6.5, d0 = 4 - 3.25 + 2.25 = 3 and d1 = 6 - 1.625 =
        // 4.375.
        x[0] = 2;
        ASSERT_EQ(zolsIIR_32f_I(x, 1, state), zolOk);
        ASSERT_EQ(zolsIIRGetDlyLine_32f(state, line), zolOk);
        EXPECT_TRUE(x[0] == 6.5f && line[0] == 3 && line[1] == 4.375f) << x[0] << " " << line[0] << " " << line[1];
    }
    // This form keeps past signals instead of sums, four per section: the last two inputs, then
    // the last two outputs, the older one first. The inputs 1 and 2 give the outputs 1 and 2 + 2 -
    // 0.5 = 3.5.
    ASSERT_EQ(zolsIIRInit_BiQuad_DF1_32f(&state, taps, 1, nullptr, memory), zolOk);
    x[0] = 1, x[1] = 2;
    ASSERT_EQ(zolsIIR_32f_I(x, 2, state), zolOk);
    ASSERT_EQ(zolsIIRGetDlyLine_32f(state, line), zolOk);
    EXPECT_TRUE(line[0] == 1 && line[1] == 2 && line[2] == 1 && line[3] == 3.5f);

    // Of every length; null stands for zeros.
    const struct { decltype(&zolsIIRInit_32f) init; int count; size_t delays; } forms[] = {
        {zolsIIRInit_32f, 1, 1}, {zolsIIRInit_32f, 5, 5}, {zolsIIRInit_BiQuad_32f, 3, 6},
        {zolsIIRInit_BiQuad_DF1_32f, 2, 8}};
    // 18 taps are enough for the largest case, three sections of six.
    const std::vector<float> ones(18, 1);
    for (auto& form : forms) {
        Fenced<float> numbers(form.delays), now(form.delays);
        // The buffer gets other contents first, so that it can't match unless the getter fills it.
        now.randomize(2);
        ASSERT_EQ(form.init(&state, ones.data(), form.count, numbers, memory), zolOk);
        ASSERT_EQ(zolsIIRGetDlyLine_32f(state, now), zolOk);
        EXPECT_TRUE(now == numbers) << &form - forms;
        ASSERT_EQ(zolsIIRSetDlyLine_32f(state, nullptr), zolOk);
        ASSERT_EQ(zolsIIRGetDlyLine_32f(state, now), zolOk);
        for (size_t i = 0; i < form.delays; ++i) EXPECT_EQ(now.get(i), 0) << &form - forms;
    }

    // Of integer data, as integers.
    IIRState64f_32s* integers;
    const double halfAndTwice[] = {0.5, 0, 0, 1, 0, 0, 2, 0, 0, 1, 0, 0};
    // 5 and 7 become 2.5 and 3.5 in the first section, which the line reports as 2 and 4. The
    // second section doubles the unrounded values, giving 5 and 7; from 2 and 4 it would have made
    // 4 and 8.
    const int32_t past[] = {1, 2, 3, 4, 5, 6, 7, 8}, want[] = {5, 7, 2, 4, 2, 4, 5, 7};  // 2.5 and 3.5, to even
    int32_t in[] = {5, 7}, out[8];
    ASSERT_EQ(zolsIIRInit64f_BiQuad_DF1_32s(&integers, halfAndTwice, 2, nullptr, memory), zolOk);
    ASSERT_EQ(zolsIIRSetDlyLine64f_DF1_32s(integers, past), zolOk);
    ASSERT_EQ(zolsIIRGetDlyLine64f_DF1_32s(integers, out), zolOk);
    EXPECT_TRUE(std::equal(past, past + 8, out));
    // Scaling comes last: the outputs are 10 and 14, while the line keeps 5 and 7 from before the
    // scale factor.
    ASSERT_EQ(zolsIIR64f_32s_ISfs(in, 2, integers, -1), zolOk);
    EXPECT_TRUE(in[0] == 10 && in[1] == 14);
    ASSERT_EQ(zolsIIRGetDlyLine64f_DF1_32s(integers, out), zolOk);
    EXPECT_TRUE(std::equal(want, want + 8, out));
    ASSERT_EQ(zolsIIRSetDlyLine64f_DF1_32s(integers, nullptr), zolOk);
    ASSERT_EQ(zolsIIRGetDlyLine64f_DF1_32s(integers, out), zolOk);
    EXPECT_EQ(std::count(out, out + 8, 0), 8);
    double line64[4];
    // The getter for lines in the tap type refuses this state, whose line consists of integers.
    EXPECT_EQ(zolsIIRGetDlyLine64f_32s(integers, line64), zolErrWrongObject);
}

// With y = x all other taps are 0, but 0 times infinity is NaN, which feedback would carry on
// forever. Setting a line, given as zeros or as null, must remove every trace of it, for each
// order from 1 to 9.
TEST(IIRState, ANewDelayLineEndsWhatInfinitiesLeft) {
    Fenced<uint8_t> memory(20000);
    IIRState_32f* state;
    for (int order = 1; order < 10; ++order) {
        std::vector<float> taps(2 * size_t(order) + 2);
        taps[0] = taps[size_t(order) + 1] = 1;
        ASSERT_EQ(zolsIIRInit_32f(&state, taps.data(), order, nullptr, memory), zolOk);
        const float zeros[9] = {};
        for (const float* line : {zeros, static_cast<const float*>(nullptr)}) {
            float x[] = {inf, 1, 2, 3, 4, 5}, y[] = {1, 2, 3, 4, 5, 6};
            // Spoils the state; these outputs don't matter and aren't checked.
            ASSERT_EQ(zolsIIR_32f_I(x, 6, state), zolOk);
            ASSERT_EQ(zolsIIRSetDlyLine_32f(state, line), zolOk);
            ASSERT_EQ(zolsIIR_32f_I(y, 6, state), zolOk);
            for (int i = 0; i < 6; ++i) EXPECT_EQ(y[i], float(i + 1)) << order;
        }
    }
}

TEST(IIRState, ChannelsAreFilteredOneAfterTheOther) {
    Fenced<uint8_t> a(20000), b(20000), c(20000);
    IIRState_32f* states[3];
    // y[t] = 2 x[t] + x[t-1], so each result shows whether the previous input of its own channel
    // was remembered.
    const float section[] = {2, 1, 0, 1, 0, 0};
    ASSERT_EQ(zolsIIRInit_BiQuad_32f(&states[0], section, 1, nullptr, a), zolOk);
    ASSERT_EQ(zolsIIRInit_BiQuad_32f(&states[1], section, 1, nullptr, b), zolOk);
    ASSERT_EQ(zolsIIRInit_BiQuad_DF1_32f(&states[2], section, 1, nullptr, c), zolOk);
    float x[] = {1, 2, 3, 4, 5, 6}, *channels[] = {x, x + 2, x + 4};
    EXPECT_EQ(zolsIIR_32f_IP(channels, 1, 0, states), zolErrBadChannelNumber);
    // The third state has the other form and is refused only when its turn comes. By then {1, 2}
    // has become {2, 5} and {3, 4} has become {6, 11}, while the third channel is untouched.
    EXPECT_EQ(zolsIIR_32f_IP(channels, 2, 3, states), zolErrWrongObject);
    EXPECT_TRUE(x[1] == 5 && x[3] == 11 && x[4] == 5) << "those before the refused one";
    float y[4] = {}, *apart[] = {y, y + 2};
    // The states go on from the inputs 2 and 4 of the earlier call: the first channel starts with
    // 2·2 + 2 = 6, and the second ends with 2·11 + 6 = 28.
    EXPECT_EQ(zolsIIR_32f_P(const_cast<const float**>(channels), apart, 2, 2, states), zolOk);
    EXPECT_TRUE(y[0] == 6 && y[3] == 28) << "goes on";
    channels[1] = nullptr;
    // A null channel is also found only in its turn, so the first one is filtered already: 2·2 + 5
    // = 9.
    EXPECT_EQ(zolsIIR_32f_IP(channels, 1, 2, states), zolErrNullPointer);
    EXPECT_EQ(x[0], 9);
    // Read as order 1, the third number of the section is a0, and it is 0.
    ASSERT_EQ(zolsIIRInit_32f(&states[0], section, 1, nullptr, a), zolErrZeroDivisor);
    const float order[] = {2, 0, 1, 0};
    ASSERT_EQ(zolsIIRInit_32f(&states[0], order, 1, nullptr, a), zolOk);
    EXPECT_EQ(zolsIIR_32f_IP(channels, 1, 1, states), zolErrWrongObject) << "sections alone";

    IIRState64f_32s* integers[2];
    // y[t] = x[t] + x[t-1]. These states take over the memory of the first two float states; the
    // third one lives on in c and serves as the wrong object below.
    const double sums[] = {1, 1, 1, 0};
    ASSERT_EQ(zolsIIRInit64f_32s(&integers[0], sums, 1, nullptr, a), zolOk);
    ASSERT_EQ(zolsIIRInit64f_32s(&integers[1], sums, 1, nullptr, b), zolOk);
    const int32_t in[] = {3, 5, 10, 7}, *from[] = {in, in + 2};
    int32_t out[4] = {}, *to[] = {out, out + 2};
    int scaleFactors[] = {-2, 1};
    auto* other = reinterpret_cast<IIRState64f_32s*>(states[2]);
    EXPECT_EQ(zolsIIR64f_32s_PSfs(from, to, 1, 1, &other, scaleFactors), zolErrWrongObject);
    EXPECT_EQ(zolsIIR64f_32s_PSfs(from, to, 1, 0, integers, scaleFactors), zolErrBadChannelCount);
    EXPECT_EQ(zolsIIR64f_32s_PSfs(from, to, 2, 2, integers, scaleFactors), zolOk);
    // Each channel has its own scale factor: (3 + 5)·4 = 32, and (10 + 7) / 2 = 8.5, which rounds
    // to the even 8.
    EXPECT_TRUE(out[1] == 32 && out[3] == 8);
    EXPECT_EQ(zolsIIR64f_32s_IPSfs(to, 2, 1, integers, scaleFactors), zolOk);
    // The state remembers the input 5, so the channel {12, 32} gives (12 + 5)·4 = 68 and (32 +
    // 12)·4 = 176.
    EXPECT_TRUE(out[0] == 68 && out[1] == 176);
}

// --- Zero phase.

// A signal filtered and reversed: from rest, or as after a long constant signal.
std::vector<long double> filteredBack(const std::vector<long double>& taps, const std::vector<long double>& x,
                                      size_t constant) {
    // The leading copies of the first element bring the filter to the state that it would have
    // after a long constant input; with none of them it starts from rest. Their outputs are cut
    // off on return.
    std::vector<long double> in(constant + x.size(), x[0]), y;
    std::copy(x.begin(), x.end(), in.end() - ptrdiff_t(x.size()));
    for (size_t t = 0; t < in.size(); ++t) {
        long double sum = taps[0] * in[t];
        for (size_t k = 1; k < 4 && k <= t; ++k) sum += taps[k] * in[t - k] - taps[4 + k] * y[t - k];
        y.push_back(sum / taps[4]);
    }
    return {y.rbegin(), y.rend() - ptrdiff_t(constant)};
}

// Compares filtering in both directions with a reference that extends the signal and runs
// filteredBack() twice. As each run reverses its result, the second one restores the original
// order.
template <class State, class T, class D> void zeroPhase(ZolResult (*getSize)(int, int*),
                                                        ZolResult (*init)(State**, const T*, int, const T*, uint8_t*),
                                                        ZolResult (*setDelays)(State*, const T*),
                                                        ZolResult (*getDelays)(const State*, T*),
                                                        ZolResult (*filter)(const D*, D*, int, State*),
                                                        ZolResult (*inPlace)(D*, int, State*), double tolerance) {
    const T taps[] = {T(0.2), T(0.1), T(0.05), T(0.3), 2, T(-0.8), T(0.4), T(-0.1)}, rest[3] = {};
    // 10 is the shortest length allowed for order 3, since the reflection reaches 9 elements
    // inwards from either end.
    for (int n : {10, 100, 1024, 1025, 3000}) {
        int size;
        ASSERT_EQ(getSize(3, &size), zolOk);
        Fenced<uint8_t> memory(size_t(size), 1);
        State* state;
        ASSERT_EQ(init(&state, taps, 3, rest, memory), zolOk);
        Fenced<D> x(size_t(n), 1), out{size_t(n)};
        std::vector<long double> ends;  // both reflected
        auto at = [&](int i) { return (long double)x.get(size_t(i)); };
        // Nine elements are added at each end, turned about the end point, so that value and slope
        // continue: the one before x[0] is 2 x[0] - x[1], the one after x[n-1] is 2 x[n-1] -
        // x[n-2].
        for (int i = -9; i < n + 9; ++i)
            ends.push_back(i < 0 ? 2 * at(0) - at(-i) : i < n ? at(i) : 2 * at(n - 1) - at(2 * n - 2 - i));
        // Calls 0 and 2 use a line of zeros, given by init and by the setter. Calls 1 and 3 find
        // it used up and start as after a long constant input. 200 elements are enough for that,
        // as the poles of these taps let the start fade far below the tolerance.
        for (int call = 0; call < 4; ++call) {
            const size_t constant = call % 2 * 200;  // a delay line serves one call
            if (call == 2) {
                // Starts with other values than rest, so the comparison can't succeed unless the
                // getter writes.
                T line[] = {1, 2, 3};
                ASSERT_EQ(setDelays(state, rest), zolOk);
                ASSERT_EQ(getDelays(state, line), zolOk);
                EXPECT_TRUE(std::equal(line, line + 3, rest));
            }
            // The line given by the caller matters for the forward run only; the way back starts
            // from the settled state in every call.
            const std::vector<long double> all(taps, std::end(taps)),
                want = filteredBack(all, filteredBack(all, ends, constant), 200);
            ASSERT_EQ(filter(x, out, n, state), zolOk);
            // The first nine elements of want belong to the reflected start, hence the offset.
            for (int i = 0; i < n; ++i)
                ASSERT_NEAR(out.get(size_t(i)), want[size_t(i + 9)], tolerance) << n << " " << i << " " << constant;
        }
        // Call 3 left no line behind, so this call has the same starting conditions, and its
        // result has to be identical.
        ASSERT_EQ(inPlace(x, n, state), zolOk);
        EXPECT_TRUE(x == out) << "in place";
        for (int tooShort : {9, -1}) EXPECT_EQ(filter(x, out, tooShort, state), zolErrTooShortForOrder);
    }
}
TEST(IIRIIR, FiltersBothWaysWithoutTransients) {
    const NoFloatExceptions expected;
    zeroPhase(zolsIIRIIRGetStateSize_32f, zolsIIRIIRInit_32f, zolsIIRIIRSetDlyLine_32f, zolsIIRIIRGetDlyLine_32f,
              zolsIIRIIR_32f, zolsIIRIIR_32f_I, 1e-6);
    zeroPhase(zolsIIRIIRGetStateSize_64f, zolsIIRIIRInit_64f, zolsIIRIIRSetDlyLine_64f, zolsIIRIIRGetDlyLine_64f,
              zolsIIRIIR_64f, zolsIIRIIR_64f_I, 1e-14);
    zeroPhase(zolsIIRIIRGetStateSize64f_32f, zolsIIRIIRInit64f_32f, zolsIIRIIRSetDlyLine64f_32f,
              zolsIIRIIRGetDlyLine64f_32f, zolsIIRIIR64f_32f, zolsIIRIIR64f_32f_I, 1e-6);
}
TEST(IIRIIR, ConstantsStayConstantAtLowFrequencies) {
    Fenced<uint8_t> memory(40000);
    IIRIIRState_32f* state;
    // The taps a add up to about 0.00003 only, so the settled state depends on a difference of
    // nearly equal numbers. The gain isn't 1 with taps rounded like this, which is why the test
    // asks for an even output and not for a certain value.
    const float b = 2.6e-6f, taps[] = {b, 2 * b, b, 0.7f, -1.39378f, 0.69381f};  // 0.001 of the rate
    ASSERT_EQ(zolsIIRIIRInit_32f(&state, taps, 2, nullptr, memory), zolOk);
    std::vector<float> x(2000, 1.0f);
    ASSERT_EQ(zolsIIRIIR_32f_I(x.data(), 2000, state), zolOk);
    const auto [least, most] = std::minmax_element(x.begin(), x.end());
    EXPECT_LT(*most - *least, 3e-5f * *most);
}
TEST(IIRIIR, NeedsAStateOfItsOwn) {
    Fenced<uint8_t> memory(40000);
    const float taps[] = {1, 0.5f, 1, 0};
    float x[10] = {}, line;
    IIRState_32f* plain;
    ASSERT_EQ(zolsIIRInit_32f(&plain, taps, 1, nullptr, memory), zolOk);
    // A state for filtering one way is not accepted for both ways, although the order is the same.
    auto* state = reinterpret_cast<IIRIIRState_32f*>(plain);
    EXPECT_EQ(zolsIIRIIR_32f_I(x, 10, state), zolErrWrongObject);
    ASSERT_EQ(zolsIIRIIRInit_32f(&state, taps, 1, nullptr, memory), zolOk);
    // Null replaces the 7 by the default. Unlike in the one-way filters, this isn't zero: with
    // y[t] = x[t] + 0.5 x[t-1] a constant 1 leaves 0.5 to be added to the next output.
    line = 7, zolsIIRIIRSetDlyLine_32f(state, &line);
    zolsIIRIIRSetDlyLine_32f(state, nullptr);
    ASSERT_EQ(zolsIIRIIRGetDlyLine_32f(state, &line), zolOk);
    EXPECT_EQ(line, 0.5f) << "after a long input of 1";
}

}  // namespace
