// Thresholds of real samples.
#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>

#include "support/fenced.h"
#include "zols.h"

namespace {

// Every length around a register and a block of them. Ordinary samples lie on both sides of the
// level; special ones and the level itself wander through all places.
template <class T, class Out, class In, class Rule, class... Args>
void sweep(Out outOfPlace, In inPlace, Rule rule, Args... args) {
    using L = std::numeric_limits<T>;
    using Wide = std::conditional_t<std::is_integral_v<T>, int64_t, T>;
    // The arguments are negated in a wider type because the lowest int32_t has no positive
    // counterpart; the cast back wraps it to itself. A relation constant among the arguments
    // simply becomes one more sample.
    std::vector<T> special = {0, T(args)..., T(-Wide(args))..., L::max(), L::lowest(), T(L::lowest() + 1)};
    // Pushing both signs also adds -0.0 and a NaN with its sign flipped.
    if (L::has_infinity)
        for (T x : {L::infinity(), L::quiet_NaN(), T(0)}) special.push_back(x), special.push_back(-x);
    size_t next = 0;
    for (size_t len : {1, 2, 3, 4, 5, 7, 8, 9, 15, 16, 17, 33, 67})
        for (size_t shift : {0, 1, 8}) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            Fenced<T> src(len), out(len, shift);
            // Every third place takes a special value, the others lie from -50 to 49. next is not
            // reset between buffers, so each one starts at a different point of the list.
            for (size_t i = 0; i < len; ++i)
                src.set(i, i % 3 ? T(rand() % 100 - 50) : special[next++ % special.size()]);
            // The level and other extra arguments follow the length in the order the caller of
            // sweep gave them.
            ASSERT_EQ(outOfPlace(src, out, int(len), args...), zolOk);
            for (size_t i = 0; i < len; ++i)
                ASSERT_TRUE(sameBits(out.get(i), rule(src.get(i)))) << src.get(i) << " gives " << out.get(i);
            // Has to come last: it overwrites src, which rule needed above, and out is already
            // verified.
            ASSERT_EQ(inPlace(src, int(len), args...), zolOk);
            ASSERT_TRUE(src == out);
        }
}

// Written so that a NaN sample fails the comparison and becomes the level. With level 0, a sample
// of -0.0 becomes +0.0 for the same reason. For integers quiet_NaN() is 0, which merely repeats
// the second level.
template <class T, class O, class I> void lower(O out, I in) {
    for (T level : {T(20), T(0), std::numeric_limits<T>::quiet_NaN()})
        sweep<T>(out, in, [=](T x) { return x > level ? x : level; }, level);
}
// Mirror of lower: NaN samples again become the level, and a NaN level replaces everything.
template <class T, class O, class I> void upper(O out, I in) {
    for (T level : {T(20), T(0), std::numeric_limits<T>::quiet_NaN()})
        sweep<T>(out, in, [=](T x) { return x < level ? x : level; }, level);
}
// The general form, given a relation, must follow the same rules as the dedicated ones in lower
// and upper.
template <class T, class O, class I> void relation(O out, I in) {
    for (T level : {T(20), std::numeric_limits<T>::quiet_NaN()}) {
        sweep<T>(out, in, [=](T x) { return x > level ? x : level; }, level, cmpLess);
        sweep<T>(out, in, [=](T x) { return x < level ? x : level; }, level, cmpGreater);
    }
}
// A sample equal to the level stays. NaN on either side fails the comparison and yields 99, so a
// NaN level replaces every sample.
template <class T, class O, class I> void valueBelow(O out, I in) {
    for (T level : {T(20), std::numeric_limits<T>::quiet_NaN()})
        sweep<T>(out, in, [=](T x) { return level <= x ? x : T(99); }, level, T(99));
}
// Here a failed comparison keeps the sample, so NaN samples survive and a NaN level changes
// nothing, the opposite of valueBelow.
template <class T, class O, class I> void valueAbove(O out, I in) {
    for (T level : {T(20), std::numeric_limits<T>::quiet_NaN()})
        sweep<T>(out, in, [=](T x) { return level < x ? T(99) : x; }, level, T(99));
}
// With levels -20 and 30, -50 gives 98, 40 gives 99 and 30 stays. With both levels at 30 only 30
// itself is kept. NaN counts as below. Each level is passed directly before its replacement value.
template <class T, class O, class I> void twoSides(O out, I in) {
    for (T low : {T(-20), T(30)}) {
        T high = 30, below = 98, above = 99;
        sweep<T>(out, in, [=](T x) { return !(low <= x) ? below : high < x ? above : x; }, low, below, high, above);
    }
}
// Pushes samples away from zero to at least the level, keeping their sign: with level 20, -5 gives
// -20 and 0 gives 20. For floating types -0.0 gives -20, and NaN becomes the level with the sign
// of the NaN.
template <class T, class O, class I> void raised(O out, I in) {
    for (T level : {T(20), T(0), std::numeric_limits<T>::max()})
        sweep<T>(out, in, [=](T x) {
            // Branching on the sign avoids taking the magnitude of the lowest integer, which does
            // not fit the type; with the level at its maximum that integer stays as it is.
            if constexpr (std::is_integral_v<T>) return x < 0 ? std::min(x, T(-level)) : std::max(x, level);
            else return std::copysign(std::abs(x) > level ? std::abs(x) : level, x);
        }, level);
}
// Limits samples to the range from -level to level; NaN becomes +level. The lower bound is written
// 0 - level because at level 0 that is +0.0, where -level would be -0.0.
template <class T, class O, class I> void clamped(O out, I in) {
    for (T level : {T(20), T(0), std::numeric_limits<T>::max()})
        sweep<T>(out, in, [=](T x) { return !(x < level) ? level : x > -level ? x : T(0 - level); }, level);
}
// Magnitudes are taken in double, which holds the lowest int32_t exactly. Negative levels are
// accepted, and like level 0 they match no magnitude, so all samples stay; NaN stays too.
template <class T, class O, class I> void valueWithin(O out, I in) {
    for (T level : {T(20), T(0), T(-3), std::numeric_limits<T>::max(), std::numeric_limits<T>::lowest()})
        sweep<T>(out, in, [=](T x) { return std::abs(double(x)) < double(level) ? T(99) : x; }, level, T(99));
}

TEST(Threshold, ReplacesWhatIsBeyondTheLevel) {
    lower<int16_t>(zolsThreshold_LT_16s, zolsThreshold_LT_16s_I);
    lower<int32_t>(zolsThreshold_LT_32s, zolsThreshold_LT_32s_I);
    lower<float>(zolsThreshold_LT_32f, zolsThreshold_LT_32f_I);
    lower<double>(zolsThreshold_LT_64f, zolsThreshold_LT_64f_I);
    upper<int16_t>(zolsThreshold_GT_16s, zolsThreshold_GT_16s_I);
    upper<int32_t>(zolsThreshold_GT_32s, zolsThreshold_GT_32s_I);
    upper<float>(zolsThreshold_GT_32f, zolsThreshold_GT_32f_I);
    upper<double>(zolsThreshold_GT_64f, zolsThreshold_GT_64f_I);
    relation<int16_t>(zolsThreshold_16s, zolsThreshold_16s_I);
    relation<float>(zolsThreshold_32f, zolsThreshold_32f_I);
    relation<double>(zolsThreshold_64f, zolsThreshold_64f_I);
}

TEST(Threshold, WritesValues) {
    valueBelow<int16_t>(zolsThreshold_LTVal_16s, zolsThreshold_LTVal_16s_I);
    valueBelow<float>(zolsThreshold_LTVal_32f, zolsThreshold_LTVal_32f_I);
    valueBelow<double>(zolsThreshold_LTVal_64f, zolsThreshold_LTVal_64f_I);
    valueAbove<int16_t>(zolsThreshold_GTVal_16s, zolsThreshold_GTVal_16s_I);
    valueAbove<float>(zolsThreshold_GTVal_32f, zolsThreshold_GTVal_32f_I);
    valueAbove<double>(zolsThreshold_GTVal_64f, zolsThreshold_GTVal_64f_I);
    twoSides<int16_t>(zolsThreshold_LTValGTVal_16s, zolsThreshold_LTValGTVal_16s_I);
    twoSides<int32_t>(zolsThreshold_LTValGTVal_32s, zolsThreshold_LTValGTVal_32s_I);
    twoSides<float>(zolsThreshold_LTValGTVal_32f, zolsThreshold_LTValGTVal_32f_I);
    twoSides<double>(zolsThreshold_LTValGTVal_64f, zolsThreshold_LTValGTVal_64f_I);
}

TEST(Threshold, BoundsMagnitudes) {
    raised<int16_t>(zolsThreshold_LTAbs_16s, zolsThreshold_LTAbs_16s_I);
    raised<int32_t>(zolsThreshold_LTAbs_32s, zolsThreshold_LTAbs_32s_I);
    raised<float>(zolsThreshold_LTAbs_32f, zolsThreshold_LTAbs_32f_I);
    raised<double>(zolsThreshold_LTAbs_64f, zolsThreshold_LTAbs_64f_I);
    clamped<int16_t>(zolsThreshold_GTAbs_16s, zolsThreshold_GTAbs_16s_I);
    clamped<int32_t>(zolsThreshold_GTAbs_32s, zolsThreshold_GTAbs_32s_I);
    clamped<float>(zolsThreshold_GTAbs_32f, zolsThreshold_GTAbs_32f_I);
    clamped<double>(zolsThreshold_GTAbs_64f, zolsThreshold_GTAbs_64f_I);
    valueWithin<int16_t>(zolsThreshold_LTAbsVal_16s, zolsThreshold_LTAbsVal_16s_I);
    valueWithin<int32_t>(zolsThreshold_LTAbsVal_32s, zolsThreshold_LTAbsVal_32s_I);
    valueWithin<float>(zolsThreshold_LTAbsVal_32f, zolsThreshold_LTAbsVal_32f_I);
    valueWithin<double>(zolsThreshold_LTAbsVal_64f, zolsThreshold_LTAbsVal_64f_I);
}

// The order is missing pointer, then bad length, then the relation or level. Each call with
// several wrong arguments must report the earliest of these.
TEST(Threshold, ChecksBeforeItWrites) {
    int16_t a = 1, out = 5;
    float x = 1, y = 5;
    EXPECT_EQ(zolsThreshold_16s(&a, nullptr, 0, 0, 7), zolErrNullPointer);
    EXPECT_EQ(zolsThreshold_16s(&a, &out, 0, 0, 7), zolErrBadLength);
    for (CmpOp relation : {-1, 1, 2, 3, 5}) EXPECT_EQ(zolsThreshold_16s(&a, &out, 1, 0, relation), zolErrBadArgument);
    // The lower level 5 lies above the upper level 4; equal levels are accepted, as twoSides
    // shows.
    EXPECT_EQ(zolsThreshold_LTValGTVal_16s(&a, &out, 1, 5, 0, 4, 0), zolErrLevelsReversed);
    EXPECT_EQ(zolsThreshold_LTValGTVal_32f(&x, &y, 0, 5, 0, 4, 0), zolErrBadLength);
    EXPECT_EQ(zolsThreshold_LTAbs_16s(&a, &out, 0, -1), zolErrBadLength);
    EXPECT_EQ(zolsThreshold_LTAbs_16s_I(&out, 1, -1), zolErrNegativeLevel);
    EXPECT_EQ(zolsThreshold_GTAbs_32f(&x, &y, 1, -1), zolErrNegativeLevel);
    // Must stand before the next calls, which succeed and write to y.
    EXPECT_TRUE(out == 5 && y == 5);
    // Negative zero compares equal to zero, so it is no negative level.
    EXPECT_EQ(zolsThreshold_GTAbs_32f(&x, &y, 1, -0.0f), zolOk);
    // A NaN level is not reversed against 4, and since no sample reaches it, the lower replacement
    // 7 is written.
    EXPECT_EQ(zolsThreshold_LTValGTVal_32f(&x, &y, 1, NAN, 7, 4, 0), zolOk);
    EXPECT_EQ(y, 7);
}

}  // namespace
