// Sines and cosines. Angles of ordinary size lose their multiples of pi, which leaves an odd
// polynomial, or go to the nearest row of the circle; all others take the exact way there.
#include <cmath>
#include <numbers>

#include "transcend/circle.h"
#include "transcend/frame.h"

namespace {

template <class V> struct SinCos { V sine, cosine; };

Vec<float> join(Vec<double> low, Vec<double> high) { return toFloat(low, high); }
SinCos<Vec<float>> join(SinCos<Vec<double>> low, SinCos<Vec<double>> high) {
    return {toFloat(low.sine, high.sine), toFloat(low.cosine, high.cosine)};
}

// Only the sign bit of -0.0 is set, so the result can be xored into a number to flip its sign.
template <class T> Vec<T> signOf(Vec<T> x) { return x & Vec<T>(T(-0.0)); }

// The nearest whole number, and the sign bit where it is odd.
template <class T> struct Nearest {
    // For floats the shifter is 1.5 * 2^23, where neighbouring numbers are 1 apart, so the
    // addition itself rounds. 2.7 becomes 12582915, which leaves n = 3. This holds only while |x|
    // is below a third of the shifter.
    Vec<T> n, odd;
    explicit Nearest(Vec<T> x) {
        constexpr T shifter = T(1.5) / std::numeric_limits<T>::epsilon();  // leaves no room for a fraction
        Vec<T> shifted = x + shifter;
        n = shifted - shifter;
        // The lowest bit of the shifted number tells odd from even, since the shifter is even.
        // Moved to the sign bit it can be xored into a sine, because sin(r + n pi) is -sin r for
        // odd n.
        odd = as<T>(as<typename Vec<T>::Int>(shifted) << int(8 * sizeof(T) - 1));
    }
};

// --- Angles modulo pi.

template <size_t parts, size_t terms, class T> struct OddSeries {
    double limit;             // for angles up to here
    std::array<T, parts> pi;  // in parts: multiples of the first two are exact
    std::array<T, terms> c;   // the sine of |r| <= pi/2, by r, r^3, r^5 ...
};

// Sizes and T come from the two arrays, so both must have the same element type; the limit stays a
// double even for floats.
template <size_t parts, size_t terms, class T>
OddSeries(double, std::array<T, parts>, std::array<T, terms>) -> OddSeries<parts, terms, T>;

// Floats may have constants of double precision.
template <const auto& K> struct ModuloPi {
    static constexpr size_t registers = 6, registersOfBoth = 4;  // measured
    using T = typename std::remove_cvref_t<decltype(K.c)>::value_type;
    using V = Vec<T>;

    // The largest part goes first, so that it cancels the leading bits of the angle and the
    // smaller parts then correct what is left. With no parts from `firstPart` on, r comes back
    // unchanged.
    static V less(V r, V n, size_t firstPart) {
        for (size_t i = firstPart; i < K.pi.size(); ++i) r = r - n * K.pi[i];
        return r;
    }
    // Results for cosines and for sines are rounded in this order each.
    static V series(V r, bool cubeFirst = false) {
        // Horner's scheme from the last coefficient down to c[1]. c[0] stays out of the sum and is
        // multiplied by r alone, so the largest term is added last. `cubeFirst` changes only the
        // grouping of the product, and with it the last digits.
        V square = r * r, sum = K.c.back();
        for (size_t i = K.c.size() - 2; i > 0; --i) sum = sum * square + K.c[i];
        return r * K.c[0] + (cubeFirst ? sum * (square * r) : (sum * square) * r);
    }

    // Of a - n pi. The quarter turn to the cosine is made while everything is still exact.
    static V sineOf(V a, V n) { return series(less(a, n, 0), true); }
    static SinCos<V> sinCosOf(V a, V n) {
        // Only the first two parts are subtracted here. Sine and cosine go separate ways from this
        // r, and each takes off the remaining parts for itself.
        V r = (a - n * K.pi[0]) - n * K.pi[1], half = copySign(V(T(0.5)), r);
        // Going a quarter turn towards zero keeps the angle within pi/2. For a = 1, n is 0 and
        // turned is -0.5708, whose sine is -0.5403; the sign is flipped where r is positive,
        // giving cos 1 = 0.5403. For negative r the turn goes up and no flip is needed. n + half
        // makes the remaining parts of pi follow the same quarter turn.
        V turned = r - copySign(V((K.pi[0] + K.pi[1]) / 2), r);
        return {series(less(r, n, 2)), series(less(turned, n + half, 2)) ^ signOf(~r)};
    }

    // When the constants are doubles and the angles floats, each half of the register is widened
    // and worked out alone, and the results are rounded to float only in `join`.
    template <class L> static auto apply(auto formula, Vec<L> a, Vec<L> n) {
        if constexpr (std::is_same_v<L, T>) return formula(a, n);
        else return join(formula(lowToDouble(a), lowToDouble(n)), formula(highToDouble(a), highToDouble(n)));
    }

    // Works on |x| and puts the sign back on the sine alone, as the cosine is even. For x = -4, n
    // is 1 and r is 0.8584 with the sine 0.7568; the odd n and the negative x each flip it, so it
    // stays 0.7568. Lanes past the limit get a result that must not be used, and are returned.
    template <class L> static auto sinCos(Vec<L> x, Vec<L>& sine, Vec<L>& cosine) {
        Vec<L> a = abs(x);
        Nearest<L> turns(a * L(1 / std::numbers::pi));
        auto both = apply(sinCosOf, a, turns.n);
        sine = both.sine ^ turns.odd ^ signOf(x);
        // The series need not give exactly 1 at a quarter turn, so zero is set by hand.
        cosine = select(x == L(0), Vec<L>(1), both.cosine ^ turns.odd);
        return beyond(x, L(K.limit));
    }
    // cos x = sin(x + pi/2). For doubles the negative angle is taken.
    template <class L> static auto cosine(Vec<L> x, Vec<L>& cosine) {
        constexpr L quarter = L(std::numbers::pi / 2);
        // The rounded sum only chooses n. The angle itself is reduced from `a` by n - 1/2
        // multiples of pi, so the rounding of `quarter` doesn't get into r. For the float 4,
        // turned is 5.5708, n is 2 and r = 4 - 1.5 pi = -0.7124, whose sine is cos 4 = -0.6536.
        Vec<L> a = sizeof(L) == 4 ? abs(x) : -abs(x), turned = a + quarter;
        Nearest<L> turns(turned * L(1 / std::numbers::pi));
        // The comparison also holds for angles so small that they vanish in the sum; their cosine
        // rounds to 1 as well.
        cosine = select(turned == quarter, Vec<L>(1), apply(sineOf, a, turns.n - L(0.5)) ^ turns.odd);
        return beyond(x, L(K.limit));
    }
};

// Each list adds up to pi, the parts falling in size. More parts keep more digits of r where the
// angle is close to a multiple of pi.
constexpr std::array floatPi = {3.140625f, 0.0009675026f, 1.5099067e-07f, 5.126688e-12f};
// The last part takes in both last parts of floatPi: 1.5099067e-07 + 5.126688e-12 is about
// 1.509958e-07. doublePi3 shortens doublePi in the same way.
constexpr std::array floatPi3 = {3.140625f, 0.0009675026f, 1.509958e-07f};
constexpr std::array doublePi = {3.141592502593994, 1.5099578831723193e-07, 1.078060505991553e-14,
                                 6.564007085747001e-22};
constexpr std::array doublePi3 = {3.141592502593994, 1.5099578831723193e-07, 1.0780605716316238e-14};
// Used for float angles only, where a double has bits to spare and two parts are enough.
constexpr std::array doublePi2 = {3.1415926535846666, 5.126688303189038e-12};

// The single functions and both together differ here and there in the last digits.
// LA: up to 2.9 units off.
constexpr OddSeries floatLA = {1e4, floatPi,
    std::array{1.0f, -0.1666666f, 0.008333063f, -0.00019809602f, 2.6057805e-06f}};
// polarToCart for floats takes its limit and parts of pi from here too, so a change reaches
// further than the sines and cosines.
constexpr OddSeries floatBothLA = {1e4, floatPi,
    std::array{1.0f, -0.16666661f, 0.0083330665f, -0.00019809602f, 2.6057805e-06f}};
// HA: up to 0.61.
constexpr OddSeries floatHA = {1e4, doublePi2,
    std::array{1.0, -0.1666665955042783, 0.00833306624608569, -0.00019809602902257352, 2.605780638722852e-06}};
// EP: up to 2540.
constexpr OddSeries floatEP = {1e4, floatPi3, std::array{0.9998853f, -0.16592096f, 0.0075766016f}};
// The first coefficient isn't 1, so in both float EP series the sine of a tiny r comes out as
// 0.9998853 r, about 1.15e-4 of it too small.
constexpr OddSeries floatCosineEP = {1e4, floatPi3, std::array{0.9998853f, -0.1659212f, 0.0075766016f}};
// LA: up to 3.7.
constexpr OddSeries sineLA = {0x1p24, doublePi,
    std::array{1.0, -0.16666666666666186, 0.008333333333285542, -0.00019841269825056256,
               2.7557316600552628e-06, -2.505188027386288e-08, 1.6048095404959637e-10, -7.373344533110665e-13}};
// The limit is 2^23 + pi/2: `cosine` turns -|x| by pi/2, so the angle that picks n stays within
// 2^23.
constexpr OddSeries cosineLA = {8388609.570796328, doublePi,
    std::array{1.0, -0.16666666666666183, 0.00833333333328519, -0.00019841269824944275,
               2.755731658449074e-06, -2.505187912674299e-08, 1.6048055576979365e-10, -7.37280909726507e-13}};
// Also gives polarToCart for doubles its limit and parts of pi.
constexpr OddSeries bothLA = {0x1p23, doublePi,
    std::array{1.0, -0.16666666666666183, 0.008333333333285186, -0.00019841269824944237,
               2.755731658449074e-06, -2.505187912674299e-08, 1.6048055576979365e-10, -7.37280909726507e-13}};
// EP: up to 6.2e7.
constexpr std::array doubleEP = {1.0, -0.16666658839437162, 0.008333046645248707, -0.0001980808536178708,
                                 2.602272538419318e-06};
// The three share their coefficients and differ in the limit, which follows that of the LA series
// for the same function.
constexpr OddSeries sineEP = {0x1p24, doublePi3, doubleEP};
constexpr OddSeries cosineEP = {8388609.570796328, doublePi3, doubleEP};
constexpr OddSeries bothEP = {0x1p23, doublePi3, doubleEP};

// --- Angles by the nearest row of the circle. Up to 0.51 units off.

struct ByRow {
    static constexpr size_t registers = 4, registersOfBoth = 3;
    using V = Vec<double>;
    // The circle is entered with |x|, and the same angles read a quarter turn further give the
    // cosine. Only the sine takes the sign of x.
    static auto sinCos(V x, V& sine, V& cosine) {
        auto angles = circle::near(abs(x));
        sine = angles.sines() ^ signOf(x), cosine = angles.sines(circle::quarterTurn);
        return beyond(x, 65536.00349206588);
    }
    // Goes through sinCos, so a cosine asked for alone has the same digits as one asked for with
    // its sine.
    static auto cosine(V x, V& cosine) {
        V sine;
        return sinCos(x, sine, cosine);
    }
};

// --- What is left of a register: angles of any size.

struct FourAngles {
    // Floats are widened to two registers of doubles, reduced there and rounded at the end.
    // `sines` takes the same argument as that of circle::Angles, which lets anyAngles treat both
    // types alike.
    circle::Angles low, high;
    Vec<float> sines(int further = 0) const { return toFloat(low.sines(further), high.sines(further)); }
};
auto exact(Vec<double> a) { return circle::exact(a); }
auto exact(Vec<float> a) { return FourAngles{exact(lowToDouble(a)), exact(highToDouble(a))}; }

// Settles the lanes in `left` except infinities and NaNs, which it returns.
template <class T> [[gnu::noinline]]
Vec<typename Vec<T>::Int> anyAngles(Vec<typename Vec<T>::Int> left, Vec<T> x, Vec<T>* sine, Vec<T>* cosine) {
    // The lanes in `left` are past a limit far above 1, so raising small angles to 1 changes only
    // lanes whose results the selects below drop.
    auto angles = exact(max(abs(x), Vec<T>(1)));
    // A null pointer means that this result isn't wanted. Lanes outside `left` keep what the
    // caller had there, so the target must hold values already.
    if (sine) *sine = select(left, angles.sines() ^ signOf(x), *sine);
    if (cosine) *cosine = select(left, angles.sines(circle::quarterTurn), *cosine);
    return beyond(x, std::numeric_limits<T>::max());
}

template <class T> MathErrCode noNumber(T x, T& result) {
    // Infinity minus itself is NaN, and a NaN stays one. Only infinity counts as a domain error; a
    // NaN that comes in passes without a code.
    result = x - x;
    return std::isinf(x) ? mathErrDomain : mathErrNone;
}

// --- The kernels.

template <class T, class Way> struct Sine {
    // The three steps narrow down the lanes: `fast` returns those past the limit of Way, `second`
    // settles the finite ones among them and returns the rest, and `rare` makes these NaN.
    static constexpr size_t registers = Way::registers;
    using V = Vec<T>;
    // The sine comes from the code for both, its cosine unused, so a change to Way::sinCos also
    // changes the single sine.
    auto fast(V x, V& sine) const { V cosine; return Way::sinCos(x, sine, cosine); }
    auto second(Vec<typename V::Int> left, V x, V& sine) const { return anyAngles<T>(left, x, &sine, nullptr); }
    MathErrCode rare(T x, T& sine) const { return noNumber(x, sine); }
};
template <class T, class Way> struct Cosine {
    static constexpr size_t registers = Way::registers;
    using V = Vec<T>;
    // Unlike the sine, the cosine has a function of its own in Way; in ModuloPi it takes another
    // path than the cosine of sinCos.
    auto fast(V x, V& cosine) const { return Way::cosine(x, cosine); }
    auto second(Vec<typename V::Int> left, V x, V& cosine) const { return anyAngles<T>(left, x, nullptr, &cosine); }
    MathErrCode rare(T x, T& cosine) const { return noNumber(x, cosine); }
};
template <class T, class Way> struct SineAndCosine {
    static constexpr size_t registers = Way::registersOfBoth;
    using V = Vec<T>;
    auto fast(V x, V& sine, V& cosine) const { return Way::sinCos(x, sine, cosine); }
    auto second(Vec<typename V::Int> left, V x, V& sine, V& cosine) const { return anyAngles(left, x, &sine, &cosine); }
    // Both results become NaN. The code is the same for either, so returning the second loses
    // nothing.
    MathErrCode rare(T x, T& sine, T& cosine) const { return noNumber(x, sine), noNumber(x, cosine); }
};

// --- Points by magnitude and angle. Nobody relies on their last digits, so that angles may lose all
// multiples of pi/2. For what is left, sin r = r + r^3 sineRest(r^2) and cos r = 1 + r^2 cosineRest(r^2).

Vec<float> sineRest(Vec<float> square) { return polynomial(square, -0.16666654f, 0.008332106f, -0.00019507884f); }
// Both rests are meant for |r| up to pi/4, a square of at most about 0.617; `Point` reduces its
// angles that far.
Vec<float> cosineRest(Vec<float> square) { return polynomial(square, -0.49999893f, 0.04165616f, -0.0013595929f); }
Vec<double> sineRest(Vec<double> square) {
    return polynomial(square, -0.1666666666666663, 0.00833333333332184, -0.00019841269829358544,
                      2.7557313538527625e-06, -2.5050734392597754e-08, 1.5895433550505043e-10);
}
Vec<double> cosineRest(Vec<double> square) {
    return polynomial(square, -0.49999999999999484, 0.04166666666650359, -0.0013888888871751454,
                      2.480157902344914e-05, -2.7555297306149077e-07, 2.063363771292445e-09);
}

// Up to 3.1 units off.
template <class T, const auto& K> struct Point {
    using V = Vec<T>;
    auto fast(V size, V angle, V& re, V& im) const {
        // Half the shifter of `Nearest`, so neighbouring numbers are 1/2 apart and the lowest bit
        // counts quarter turns. The two lowest bits are their number modulo 4, for negative angles
        // as well.
        constexpr T shifter = T(0.75) / std::numeric_limits<T>::epsilon();  // leaves room for halves
        V shifted = angle * T(1 / std::numbers::pi) + shifter;
        // Takes only the parts of pi from K, not its coefficients. The multiples are halves here,
        // which leaves r within pi/4.
        V r = ModuloPi<K>::less(angle, shifted - shifter, 0), square = r * r;
        V sine = r + r * square * sineRest(square), cosine = T(1) + square * cosineRest(square);
        constexpr int toSign = 8 * sizeof(T) - 1;
        auto quarters = as<typename V::Int>(shifted), odd = quarters << toSign < 0;
        // The second lowest bit, set for two or three quarter turns, goes to the sign and negates
        // both coordinates through `size`. For the angle 4 the nearest half is 1.5, so three
        // quarters: r is -0.7124, re = size * sin r = -0.6536 size and im = -size * cos r =
        // -0.7568 size.
        size = size ^ signOf(as<T>(quarters << (toSign - 1)));
        re = size * select(odd, -sine, cosine), im = size * select(odd, cosine, sine);
        // Only the angle is tested. An infinite or NaN size simply goes through the products.
        return beyond(angle, T(K.limit));
    }
    auto second(Vec<typename V::Int> left, V size, V angle, V& re, V& im) const {
        // anyAngles reads these in the lanes it doesn't settle, so they need a value; the zeros
        // are dropped again by the selects on re and im.
        V sine(0), cosine(0);
        auto others = anyAngles(left, angle, &sine, &cosine);
        re = select(left, size * cosine, re), im = select(left, size * sine, im);
        return others;
    }
    MathErrCode rare(T size, T angle, T& re, T& im) const {
        // `re` first holds the NaN made from the angle, then its product with the size. Both
        // coordinates end up NaN, even for size 0.
        MathErrCode code = noNumber(angle, re);
        return re = im = size * re, code;
    }
};

}  // namespace

// In this and the next five tables the order is LA, HA, EP, and the flavour constants used below
// index it.
constexpr FlavourTable<MathOfOne<float>> own_zols_sSin_Q5_ttab = {
    kernel<Sine<float, ModuloPi<floatLA>>>,
    kernel<Sine<float, ModuloPi<floatHA>>>,
    kernel<Sine<float, ModuloPi<floatEP>>>};
constexpr FlavourTable<MathOfOne<float>> own_zols_sCos_Q5_ttab = {
    kernel<Cosine<float, ModuloPi<floatLA>>>,
    kernel<Cosine<float, ModuloPi<floatHA>>>,
    kernel<Cosine<float, ModuloPi<floatCosineEP>>>};
constexpr FlavourTable<MathToTwo<float>> own_zols_sSinCos_Q5_ttab = {
    kernel<SineAndCosine<float, ModuloPi<floatBothLA>>>,
    kernel<SineAndCosine<float, ModuloPi<floatHA>>>,
    kernel<SineAndCosine<float, ModuloPi<floatEP>>>};
// For doubles HA goes by the rows of the circle in all three tables; LA and EP reduce modulo pi.
constexpr FlavourTable<MathOfOne<double>> own_zols_dSin_Q5_ttab = {
    kernel<Sine<double, ModuloPi<sineLA>>>,
    kernel<Sine<double, ByRow>>,
    kernel<Sine<double, ModuloPi<sineEP>>>};
constexpr FlavourTable<MathOfOne<double>> own_zols_dCos_Q5_ttab = {
    kernel<Cosine<double, ModuloPi<cosineLA>>>,
    kernel<Cosine<double, ByRow>>,
    kernel<Cosine<double, ModuloPi<cosineEP>>>};
constexpr FlavourTable<MathToTwo<double>> own_zols_dSinCos_Q5_ttab = {
    kernel<SineAndCosine<double, ModuloPi<bothLA>>>,
    kernel<SineAndCosine<double, ByRow>>,
    kernel<SineAndCosine<double, ModuloPi<bothEP>>>};

// The parameter `kernel` stands for a table entry here and hides the template of that name within
// the macro.
#define ONE(name, T, kernel) \
    ZolResult name(const T* pSrc, T* pDst, int len) { return kernel(pSrc, pDst, len); }
// The suffix goes with the entry: for floats A11 is EP, A21 LA and A24 HA; for doubles A26 is EP,
// A50 LA and A53 HA.
ONE(q5_zolsSin_32f_A21, float, own_zols_sSin_Q5_ttab[flavourLA])
ONE(q5_zolsSin_32f_A24, float, own_zols_sSin_Q5_ttab[flavourHA])
ONE(q5_zolsSin_64f_A50, double, own_zols_dSin_Q5_ttab[flavourLA])
ONE(q5_zolsSin_64f_A53, double, own_zols_dSin_Q5_ttab[flavourHA])
ONE(q5_zolsCos_32f_A24, float, own_zols_sCos_Q5_ttab[flavourHA])
ONE(q5_zolsCos_64f_A26, double, own_zols_dCos_Q5_ttab[flavourEP])
ONE(q5_zolsCos_64f_A50, double, own_zols_dCos_Q5_ttab[flavourLA])
ONE(q5_zolsCos_64f_A53, double, own_zols_dCos_Q5_ttab[flavourHA])

#define BOTH(name, T, kernel) \
    ZolResult name(const T* pSrc, T* pDstSin, T* pDstCos, int len) { return kernel(pSrc, pDstSin, pDstCos, len); }
BOTH(q5_zolsSinCos_32f_A11, float, own_zols_sSinCos_Q5_ttab[flavourEP])
BOTH(q5_zolsSinCos_32f_A21, float, own_zols_sSinCos_Q5_ttab[flavourLA])
BOTH(q5_zolsSinCos_64f_A26, double, own_zols_dSinCos_Q5_ttab[flavourEP])
BOTH(q5_zolsSinCos_64f_A50, double, own_zols_dSinCos_Q5_ttab[flavourLA])
BOTH(q5_zolsSinCos_64f_A53, double, own_zols_dSinCos_Q5_ttab[flavourHA])

ZolResult polarToCart(const float* magnitude, const float* angle, float* re, float* im, int n) {
    // The LA constants serve every caller, as there is no choice of accuracy here. The versions
    // below for complex numbers run the same kernel, with `z` taking both results.
    return runKernel(Point<float, floatBothLA>(), n, magnitude, angle, re, im);
}
ZolResult polarToCart(const double* magnitude, const double* angle, double* re, double* im, int n) {
    return runKernel(Point<double, bothLA>(), n, magnitude, angle, re, im);
}
ZolResult polarToCart(const float* magnitude, const float* angle, Cplx32f* z, int n) {
    return runKernel(Point<float, floatBothLA>(), n, magnitude, angle, z);
}
ZolResult polarToCart(const double* magnitude, const double* angle, Cplx64f* z, int n) {
    return runKernel(Point<double, bothLA>(), n, magnitude, angle, z);
}
