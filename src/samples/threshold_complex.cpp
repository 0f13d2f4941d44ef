// Thresholds of the magnitudes of complex samples.
#include <cmath>

#include "core/complex.h"
#include "core/copy.h"
#include "core/float_mode.h"
#include "samples/threshold.h"

namespace {

// A level, with which magnitudes are compared by their squares.
template <class T, bool scaled = false> class Level {
public:
    const Vec<T> square;
    explicit Level(T level, T scale = 1) : square(level * scale * (level * scale)), scale(scale) {}
    // re² + im² in the places of both parts.
    Vec<T> squares(Vec<T> z) const {
        if (scaled) z = z * scale;
        z = z * z;
        return z + swapPairs(z);
    }
    template <class C> Vec<T> squares(Split<C> z) const {
        if (scaled) z = {z.re * scale, z.im * scale};
        return z.re * z.re + z.im * z.im;
    }

private:
    const Vec<T> scale;
};
template <> class Level<int16_t> {
public:
    const Vec<uint32_t> square;
    explicit Level(int16_t level) : square(uint32_t(level * level)) {}
    // Up to 2^31, hence without a sign.
    Vec<uint32_t> squares(Vec<int16_t> z) const { return as<uint32_t>(multiplyAddPairs(z, z)); }
};

// Where the level's square would leave the range of its type, level and samples are scaled first:
// squares of samples may still do so, but on the right side.
template <class T, class Run> void withLevel(T level, const Run& run) {
    if constexpr (std::is_floating_point_v<T>) {
        constexpr T r = sizeof(T) == 4 ? T(0x1p63) : T(0x1p511);  // its square and 1 / r² are ordinary numbers
        if (level < 1 / r || level > r) return run(Level<T, true>(level, level > r ? 1 / r / r : r * r));
    }
    run(Level<T>(level));
}

// The value for samples beyond the level: above it, where a NaN counts as such, or below it.
template <bool above, class C> ZolResult replace(const C* src, C* dst, int len, Part<C> level, C value) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len), notNegative(level))) return bad;
    using V = Vec<Part<C>>;
    using Mask = typename V::Int;
    const V v = repeated(value);
    withLevel(level, [&](auto l) {
        eachVec(2 * size_t(len), [=](V z) {
            auto square = l.squares(z);
            return above ? select(as<Mask>(square <= l.square), z, v) : select(as<Mask>(square < l.square), v, z);
        }, parts(dst), parts(src));
    });
    return zolOk;
}

// The point at the distance of the level in the direction of z, which may have any size but 0.
template <class C> [[gnu::noinline]] C onto(Part<C> level, C z) {
    using T = Part<C>;
    long double re = z.re, im = z.im, square = re * re + im * im;
    if (std::isinf(square)) {
        re = std::copysign(std::isinf(re) ? 1 : 0, re), im = std::copysign(std::isinf(im) ? 1 : 0, im);
        square = re * re + im * im;
    }
    long double factor = level / std::sqrt(square);
    return {T(re * factor), T(im * factor)};
}

// Moves samples outwards to the level, or inwards. What is so far from it that a square or the
// quotient would lose precision is moved one by one.
template <bool outwards, class C> void moveToLevel(const C* src, C* dst, size_t n, Part<C> level) {
    using T = Part<C>;
    if (outwards && std::isnan(level)) return fill(C{level, level}, dst, n);
    withLevel(level, [&](auto l) {
        constexpr T far = sizeof(T) == 4 ? T(0x1p120) : T(0x1p1000);
        // Limited first, so that nothing overflows or underflows: callers may trap it.
        const Vec<T> least(std::max(l.square[0], std::numeric_limits<T>::min() * far) / far);
        const Vec<T> most(std::min(l.square[0], std::numeric_limits<T>::max() / far) * far);
        eachBlock<Split<C>::N, 2>(n, [=](Split<C> z) -> typename Split<C>::Samples {
            Vec<T> square = l.squares(z);
            auto moves = outwards ? ~(l.square <= square) : l.square < square;
            if (!any(moves)) return z;
            Vec<T> factor = sqrt(l.square / square);
            Split<C> moved(select(moves, z.re * factor, z.re), select(moves, z.im * factor, z.im));
            auto odd = moves & (outwards ? square < least : most <= square);
            if (!any(odd)) return moved;
            if (outwards) {
                auto zero = (z.re == Vec<T>(0)) & (z.im == Vec<T>(0));
                moved = {select(zero, Vec<T>(level), moved.re), select(zero, z.im, moved.im)};
                odd = odd & ~zero;
            }
            return oneByOne(signBits(odd), Split<C>(z.re, z.im), moved, [=](C one) { return onto(level, one); });
        }, dst, src);
    });
}

// Rounds the size of moved parts up where samples move outwards, down where they move inwards. The
// slack is a little less than 1, or more than 0, so that whole numbers stay what they are.
template <bool outwards> void moveToLevel(const Cplx16s* src, Cplx16s* dst, size_t n, int16_t level) {
    const FloatMode toNearest;
    const Level<int16_t> l(level);
    const Vec<double> levelSquare(level * level), slack(outwards ? 1 - 23527 * 0x1p-49 : 1.25e-11);
    auto factor = [=](Vec<double> square) { return sqrt(levelSquare / abs(square)); };
    auto moved = [=](Vec<double> z, Vec<double> factor) {
        return round<Round::zero>(z * factor + copySign(slack, z));
    };
    auto movedPair = [=](Vec<int32_t> z, Vec<double> f) {
        return toInt(moved(lowToDouble(z), interleaveLow(f, f)), moved(highToDouble(z), interleaveHigh(f, f)));
    };
    eachVec(2 * n, [=](Vec<int16_t> z) {
        Vec<uint32_t> square = l.squares(z);
        auto moves = outwards ? square < l.square : square > l.square;
        if (!any(moves)) return z;
        auto asSigned = as<int32_t>(square);  // 2^31 turns into its opposite, which `factor` undoes
        auto result = narrow<int16_t>(movedPair(widenLow(z), factor(lowToDouble(asSigned))),
                                      movedPair(widenHigh(z), factor(highToDouble(asSigned))));
        if (outwards) result = select(as<int16_t>(square == Vec<uint32_t>(0)), repeated(Cplx16s{level, 0}), result);
        return select(as<int16_t>(moves), result, z);
    }, parts(dst), parts(src));
}

template <class C> ZolResult byRelation(const C* src, C* dst, int len, Part<C> level, CmpOp relation) {
    ZolResult known = require(relation == cmpLess || relation == cmpGreater, zolErrBadArgument);
    if (ZolResult bad = firstError(pointers(src, dst), length(len), known, notNegative(level))) return bad;
    size_t n = size_t(len);
    if (relation == cmpLess) level == 0 ? copy(src, dst, n) : moveToLevel<true>(src, dst, n, level);
    else level == 0 ? zero(dst, n) : moveToLevel<false>(src, dst, n, level);
    return zolOk;
}
template <class C> ZolResult lower(const C* src, C* dst, int len, Part<C> level) {
    return byRelation(src, dst, len, level, cmpLess);
}
template <class C> ZolResult upper(const C* src, C* dst, int len, Part<C> level) {
    return byRelation(src, dst, len, level, cmpGreater);
}

}  // namespace

THRESHOLD_BY_RELATION(zolsThreshold_16sc, zolsThreshold_16sc_I, Cplx16s, byRelation)
THRESHOLD_BY_RELATION(zolsThreshold_32fc, zolsThreshold_32fc_I, Cplx32f, byRelation)
THRESHOLD_BY_RELATION(zolsThreshold_64fc, zolsThreshold_64fc_I, Cplx64f, byRelation)

THRESHOLD(zolsThreshold_LT_16sc, zolsThreshold_LT_16sc_I, Cplx16s, lower)
THRESHOLD(zolsThreshold_LT_32fc, zolsThreshold_LT_32fc_I, Cplx32f, lower)
THRESHOLD(zolsThreshold_LT_64fc, zolsThreshold_LT_64fc_I, Cplx64f, lower)

THRESHOLD(zolsThreshold_GT_16sc, zolsThreshold_GT_16sc_I, Cplx16s, upper)
THRESHOLD(zolsThreshold_GT_32fc, zolsThreshold_GT_32fc_I, Cplx32f, upper)
THRESHOLD(zolsThreshold_GT_64fc, zolsThreshold_GT_64fc_I, Cplx64f, upper)

THRESHOLD_WITH_VALUE(zolsThreshold_LTVal_16sc, zolsThreshold_LTVal_16sc_I, Cplx16s, replace<false>)
THRESHOLD_WITH_VALUE(zolsThreshold_LTVal_32fc, zolsThreshold_LTVal_32fc_I, Cplx32f, replace<false>)
THRESHOLD_WITH_VALUE(zolsThreshold_LTVal_64fc, zolsThreshold_LTVal_64fc_I, Cplx64f, replace<false>)

THRESHOLD_WITH_VALUE(zolsThreshold_GTVal_16sc, zolsThreshold_GTVal_16sc_I, Cplx16s, replace<true>)
THRESHOLD_WITH_VALUE(zolsThreshold_GTVal_32fc, zolsThreshold_GTVal_32fc_I, Cplx32f, replace<true>)
THRESHOLD_WITH_VALUE(zolsThreshold_GTVal_64fc, zolsThreshold_GTVal_64fc_I, Cplx64f, replace<true>)
