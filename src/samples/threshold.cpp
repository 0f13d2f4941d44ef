// Thresholds of real samples. Where an element or a level is a NaN, the order of the operands decides.
#include "core/entry.h"
#include "samples/threshold.h"

namespace {

// All thresholds here end up in this function: rule maps a vector of samples to a vector of
// results, and levels carries the caller's own verdict on its levels, zolOk where any level will
// do.
template <class T, class Rule> ZolResult replace(const T* src, T* dst, int len, ZolResult levels, Rule rule) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), levels)) return bad;
    eachVec(size_t(len), rule, dst, src);
    return zolOk;
}

// 0 - level, wrapping. A zero is positive in every rounding mode.
template <class T> T opposite(T level) {
    // Negating 0.0 would give -0.0, hence the separate case. Integers are negated in 64 bits,
    // where the least int32_t does not overflow; converted back, -2^31 is itself again.
    if constexpr (std::is_floating_point_v<T>) return level == 0 ? T(0) : -level;
    else return T(-int64_t(level));
}

// Raises samples below the level to it: with level 5, 3 becomes 5 and 7 stays. The operands of max
// must not be swapped, as a NaN in either makes their order count.
template <class T> ZolResult lower(const T* src, T* dst, int len, T level) {
    return replace(src, dst, len, zolOk, [l = Vec<T>(level)](Vec<T> x) { return max(x, l); });
}

template <class T> ZolResult upper(const T* src, T* dst, int len, T level) {
    return replace(src, dst, len, zolOk, [l = Vec<T>(level)](Vec<T> x) { return min(x, l); });
}

template <class T> ZolResult byRelation(const T* src, T* dst, int len, T level, CmpOp relation) {
    ZolResult known = require(relation == cmpLess || relation == cmpGreater, zolErrBadArgument);
    // Once the relation is known to be one of the two, whatever is not cmpLess below is
    // cmpGreater. lower and upper repeat the checks of pointers and length.
    if (ZolResult bad = firstError(pointers(src, dst), length(len), known)) return bad;
    return relation == cmpLess ? lower(src, dst, len, level) : upper(src, dst, len, level);
}

// With level 10 and value 0, 9 becomes 0 and 10 stays. A NaN sample fails l <= x and is replaced;
// a test written as x < l would keep it.
template <class T> ZolResult valueBelow(const T* src, T* dst, int len, T level, T value) {
    const Vec<T> l(level), v(value);
    return replace(src, dst, len, zolOk, [=](Vec<T> x) { return select(l <= x, x, v); });
}

// A NaN sample fails l < x and is kept, unlike in valueBelow. So is a sample equal to the level.
template <class T> ZolResult valueAbove(const T* src, T* dst, int len, T level, T value) {
    const Vec<T> l(level), v(value);
    return replace(src, dst, len, zolOk, [=](Vec<T> x) { return select(l < x, v, x); });
}

// Levels -5 and 5 keep -5 to 5, while -6 gets valueBelow and 6 gets valueAbove. A NaN sample fails
// the outer test and gets valueBelow.
template <class T> ZolResult valuesOutside(const T* src, T* dst, int len, T low, T valueBelow, T high, T valueAbove) {
    const Vec<T> l(low), below(valueBelow), h(high), above(valueAbove);
    // Equal levels are allowed, and so is a NaN level, for which low > high is false.
    return replace(src, dst, len, require(!(low > high), zolErrLevelsReversed),
                   [=](Vec<T> x) { return select(l <= x, select(h < x, above, x), below); });
}

// Pushes samples away from zero: with level 3, -1 becomes -3 and 0 becomes 3. Floating-point
// samples get their sign bit back by OR, so -0.0 becomes -3. Integers are split by sign instead of
// using abs, as the least one has no positive counterpart.
template <class T> ZolResult lowerMagnitude(const T* src, T* dst, int len, T level) {
    const Vec<T> l(level), minus(opposite(level)), sign(T(-0.0));
    return replace(src, dst, len, notNegative(level), [=](Vec<T> x) {
        if constexpr (std::is_floating_point_v<T>) return max(abs(x), l) | (x & sign);
        else return select(x < Vec<T>(0), min(x, minus), max(x, l));
    });
}

template <class T> ZolResult upperMagnitude(const T* src, T* dst, int len, T level) {
    const Vec<T> l(level), minus(opposite(level));
    // Clamps to -level through level: with level 3, -7 passes min unchanged and is raised to -3,
    // and 5 is cut to 3. A negative level would make the bounds cross.
    return replace(src, dst, len, notNegative(level), [=](Vec<T> x) { return max(min(x, l), minus); });
}

// The least integer, whose opposite is itself, is never within.
template <class T> ZolResult valueWithin(const T* src, T* dst, int len, T level, T value) {
    const Vec<T> l(level), minus(opposite(level)), v(value);
    // Both bounds are strict: for integers, level 3 replaces -2 to 2 and keeps -3 and 3. A
    // negative level needs no check, since nothing matches it: with -3, x < -3 and 3 < x exclude
    // each other.
    return replace(src, dst, len, zolOk, [=](Vec<T> x) {
        if constexpr (std::is_floating_point_v<T>) return select(abs(x) < l, v, x);
        else return select((x < l) & (minus < x), v, x);
    });
}

}  // namespace

THRESHOLD_BY_RELATION(zolsThreshold_16s, zolsThreshold_16s_I, int16_t, byRelation)
THRESHOLD_BY_RELATION(zolsThreshold_32f, zolsThreshold_32f_I, float, byRelation)
THRESHOLD_BY_RELATION(zolsThreshold_64f, zolsThreshold_64f_I, double, byRelation)

THRESHOLD(zolsThreshold_LT_16s, zolsThreshold_LT_16s_I, int16_t, lower)
THRESHOLD(zolsThreshold_LT_32s, zolsThreshold_LT_32s_I, int32_t, lower)
THRESHOLD(zolsThreshold_LT_32f, zolsThreshold_LT_32f_I, float, lower)
THRESHOLD(zolsThreshold_LT_64f, zolsThreshold_LT_64f_I, double, lower)

THRESHOLD(zolsThreshold_GT_16s, zolsThreshold_GT_16s_I, int16_t, upper)
THRESHOLD(zolsThreshold_GT_32s, zolsThreshold_GT_32s_I, int32_t, upper)
THRESHOLD(zolsThreshold_GT_32f, zolsThreshold_GT_32f_I, float, upper)
THRESHOLD(zolsThreshold_GT_64f, zolsThreshold_GT_64f_I, double, upper)

THRESHOLD_WITH_VALUE(zolsThreshold_LTVal_16s, zolsThreshold_LTVal_16s_I, int16_t, valueBelow)
THRESHOLD_WITH_VALUE(zolsThreshold_LTVal_32f, zolsThreshold_LTVal_32f_I, float, valueBelow)
THRESHOLD_WITH_VALUE(zolsThreshold_LTVal_64f, zolsThreshold_LTVal_64f_I, double, valueBelow)

THRESHOLD_WITH_VALUE(zolsThreshold_GTVal_16s, zolsThreshold_GTVal_16s_I, int16_t, valueAbove)
THRESHOLD_WITH_VALUE(zolsThreshold_GTVal_32f, zolsThreshold_GTVal_32f_I, float, valueAbove)
THRESHOLD_WITH_VALUE(zolsThreshold_GTVal_64f, zolsThreshold_GTVal_64f_I, double, valueAbove)

THRESHOLD(zolsThreshold_LTAbs_16s, zolsThreshold_LTAbs_16s_I, int16_t, lowerMagnitude)
THRESHOLD(zolsThreshold_LTAbs_32s, zolsThreshold_LTAbs_32s_I, int32_t, lowerMagnitude)
THRESHOLD(zolsThreshold_LTAbs_32f, zolsThreshold_LTAbs_32f_I, float, lowerMagnitude)
THRESHOLD(zolsThreshold_LTAbs_64f, zolsThreshold_LTAbs_64f_I, double, lowerMagnitude)

THRESHOLD(zolsThreshold_GTAbs_16s, zolsThreshold_GTAbs_16s_I, int16_t, upperMagnitude)
THRESHOLD(zolsThreshold_GTAbs_32s, zolsThreshold_GTAbs_32s_I, int32_t, upperMagnitude)
THRESHOLD(zolsThreshold_GTAbs_32f, zolsThreshold_GTAbs_32f_I, float, upperMagnitude)
THRESHOLD(zolsThreshold_GTAbs_64f, zolsThreshold_GTAbs_64f_I, double, upperMagnitude)

THRESHOLD_WITH_VALUE(zolsThreshold_LTAbsVal_16s, zolsThreshold_LTAbsVal_16s_I, int16_t, valueWithin)
THRESHOLD_WITH_VALUE(zolsThreshold_LTAbsVal_32s, zolsThreshold_LTAbsVal_32s_I, int32_t, valueWithin)
THRESHOLD_WITH_VALUE(zolsThreshold_LTAbsVal_32f, zolsThreshold_LTAbsVal_32f_I, float, valueWithin)
THRESHOLD_WITH_VALUE(zolsThreshold_LTAbsVal_64f, zolsThreshold_LTAbsVal_64f_I, double, valueWithin)

#define THRESHOLD_OF_TWO_SIDES(name, inPlace, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len, T levelLT, T valueLT, T levelGT, T valueGT) { \
        return valuesOutside(pSrc, pDst, len, levelLT, valueLT, levelGT, valueGT); \
    } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len, T levelLT, T valueLT, T levelGT, T valueGT) { \
        return valuesOutside(pSrcDst, pSrcDst, len, levelLT, valueLT, levelGT, valueGT); \
    }
THRESHOLD_OF_TWO_SIDES(zolsThreshold_LTValGTVal_16s, zolsThreshold_LTValGTVal_16s_I, int16_t)
THRESHOLD_OF_TWO_SIDES(zolsThreshold_LTValGTVal_32s, zolsThreshold_LTValGTVal_32s_I, int32_t)
THRESHOLD_OF_TWO_SIDES(zolsThreshold_LTValGTVal_32f, zolsThreshold_LTValGTVal_32f_I, float)
THRESHOLD_OF_TWO_SIDES(zolsThreshold_LTValGTVal_64f, zolsThreshold_LTValGTVal_64f_I, double)
