// Random numbers: the sum of a linear congruential and a subtract-with-borrow generator.
#include <cmath>

#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"
#include "transcend/vector_math.h"
#include "zols/generate.h"

namespace {

template <class W> struct RandomWords {  // uint32_t or uint64_t
    static constexpr W factor = sizeof(W) == 4 ? W(69069) : W(6364136223846793005);
    // With 1013904243, where textbooks have 1013904223.
    static constexpr W term = sizeof(W) == 4 ? W(1013904243) : W(1442695040888963407);
    using Signed = std::make_signed_t<W>;

    // All arithmetic wraps at the word size. borrow is 0 or all ones, so that it serves both as a
    // summand of -1 and as a mask.
    W congruential, y1, y2, y3, borrow;

    RandomWords() = default;
    // Members are initialised in the order of their declaration, so y2 can build on y1 and y3 on
    // y2. The seed sets these three alone; the congruential part starts from the same number each
    // time.
    explicit RandomWords(W seed)
        : congruential(1131199209), y1(seed), y2(next(y1)), y3(next(y2)), borrow(W(-1)) {}

    // op(i, raw value) for i < n. Two congruential steps at once: their chain would be the longest otherwise.
    template <class Op> [[gnu::always_inline]] void run(size_t n, Op op) {
        size_t i = 0;
        for (; i + 2 <= n; i += 2) {
            // Both new values come from the old one, since f(fx + t) + t = f²x + (ft + t): f = 3,
            // t = 1 and x = 2 give 22 either way. a has to be drawn before b, because lagged()
            // moves the state on.
            const W first = next(congruential);
            congruential = congruential * (factor * factor) + (term * factor + term);
            const W a = lagged() + first, b = lagged() + congruential;
            op(i, Signed(a)), op(i + 1, Signed(b));
        }
        // An odd rest takes a single step, so the state after n values doesn't depend on how n was
        // split into calls.
        if (i < n) congruential = next(congruential), op(i, Signed(lagged() + congruential));
    }

private:
    static constexpr W next(W w) { return w * factor + term; }
    // The difference of the two older words, less the last borrow. If the sign bit of t is set,
    // the new borrow is all ones and another 18 comes off: y2 = 5 and y3 = 9 without a borrow give
    // -4, then -22, modulo the word size.
    W lagged() {
        W t = y2 - y3 + borrow;
        borrow = W(Signed(t) >> (8 * sizeof(W) - 1));
        y3 = y2, y2 = y1;
        return y1 = t + (borrow & W(-18));
    }
};

// States lie where the caller put them, even at an odd address: calls work on a copy. Their sizes are part of the
// interface.
template <class T, uint32_t number, size_t size> struct UniformState {
    using Value = T;
    static constexpr uint32_t kind = number;
    static constexpr size_t bytes = size;
    Identity id;
    double mean, scale;
    RandomWords<std::conditional_t<std::is_same_v<T, double>, uint64_t, uint32_t>> words;
};
template <class T, uint32_t number, size_t size> struct GaussState {
    using Value = T;
    static constexpr uint32_t kind = number;
    static constexpr size_t bytes = size;
    Identity id;
    // 1 after a call that used just one value of its last pair; the next call begins with the
    // other.
    int32_t hasSpare;
    T mean, deviation;
    RandomWords<uint32_t> words;
    double u, f;  // of the spare value
};

}  // namespace

struct RandUniState_8u : UniformState<uint8_t, 37, 56> {};
struct RandUniState_16s : UniformState<int16_t, 38, 56> {};
struct RandUniState_32f : UniformState<float, 39, 56> {};
struct RandUniState_64f : UniformState<double, 40, 80> {};
struct RandGaussState_8u : GaussState<uint8_t, 41, 64> {};
struct RandGaussState_16s : GaussState<int16_t, 42, 64> {};
struct RandGaussState_32f : GaussState<float, 43, 72> {};
struct RandGaussState_64f : GaussState<double, 44, 80> {};

namespace {

// Reports the fixed size, which may exceed sizeof. The assertion keeps the copies to and from the
// caller's memory within that size.
template <class State> ZolResult getSize(int* size) {
    static_assert(sizeof(State) <= State::bytes);
    if (ZolResult bad = pointers(size)) return bad;
    *size = State::bytes;
    return zolOk;
}

template <class T> T toValue(double x) {  // rounded in the caller's mode and saturated
    using Limits = std::numeric_limits<T>;
    if constexpr (std::is_floating_point_v<T>) return T(x);
    else return T(std::lrint(std::clamp<double>(x, Limits::min(), Limits::max())));
}

// --- Uniform.

template <class State, class T = typename State::Value>
ZolResult initUniform(State* state, T low, T high, uint32_t seed) {
    if (ZolResult bad = pointers(state)) return bad;
    // Raw values are signed, from -2^31 to 2^31 - 1 for 32-bit words, so a scale of width * 2^-32
    // spreads them over half the width on either side of the mean. For 0 to 10, the lowest gives
    // -5 + 5 = 0 and the highest just under 10.
    constexpr double words = sizeof(State::words.y1) == 4 ? 0x1p-32 : 0x1p-64;
    State s = {};
    s.id = identity(State::kind, nullptr);
    const auto sum = low + high, width = high - low;  // in the type of the numbers
    // Halves are taken first where the sum or the width overflows: from -1.5e308 to 1.5e308 the
    // width is infinite as a double, but half of it isn't.
    s.mean = std::isfinite(double(sum)) ? double(sum) * 0.5 : double(low) * 0.5 + double(high) * 0.5;
    s.scale = std::isfinite(double(width)) ? double(width) * words
                                           : (double(high) * 0.5 - double(low) * 0.5) * (2 * words);
    s.words = decltype(s.words)(seed);
    std::memcpy(static_cast<void*>(state), &s, sizeof s);
    return zolOk;
}

// Works on a copy of the words: for the compiler, stores to dst could change the state.
template <class State, class T = typename State::Value> ZolResult uniform(T* dst, int len, State* state) {
    if (ZolResult bad = firstError(pointers(dst, state), length(len))) return bad;
    State s;
    std::memcpy(static_cast<void*>(&s), state, sizeof s);
    if (!isKind(State::kind, &s)) return zolErrWrongObject;
    auto out = anywhere(dst);
    s.words.run(size_t(len), [=, scale = s.scale, mean = s.mean](size_t i, auto raw) {
        out[i] = toValue<T>(double(raw) * scale + mean);
    });
    // The next call goes on from here. Errors return earlier and leave the state as it was.
    std::memcpy(static_cast<void*>(state), &s, sizeof s);
    return zolOk;
}

// --- Gaussian, by the polar method: points of a square that lie within the circle give two independent values each.

template <class State, class T = typename State::Value>
ZolResult initGauss(State* state, T mean, T deviation, uint32_t seed) {
    if (ZolResult bad = pointers(state)) return bad;
    // Zeroed, so hasSpare is 0 and the first call draws a fresh pair.
    State s = {};
    s.id = identity(State::kind, nullptr), s.mean = mean, s.deviation = deviation;
    s.words = RandomWords<uint32_t>(seed);
    std::memcpy(static_cast<void*>(state), &s, sizeof s);
    return zolOk;
}

// A spare value goes out first. Then come batches: gather accepted points, take all their
// logarithms in one call, and scale both coordinates of a point by their common factor f.
template <class State, class T = typename State::Value> ZolResult gauss(T* dst, int len, State* state) {
    if (ZolResult bad = firstError(pointers(dst, state), length(len))) return bad;
    State s;
    std::memcpy(static_cast<void*>(&s), state, sizeof s);
    if (!isKind(State::kind, &s)) return zolErrWrongObject;

    constexpr size_t most = 128;  // points at a time
    double u[2 * most], square[most], f[most];
    auto value = [mean = double(s.mean), deviation = double(s.deviation)](double u, double f) {
        return toValue<T>(u * deviation * f + mean);
    };
    auto out = anywhere(dst);
    size_t n = size_t(len), i = 0;
    if (s.hasSpare) out[i++] = value(s.u, s.f), s.hasSpare = 0;
    while (i < n) {
        const size_t pairs = std::min(most, (n - i + 1) / 2);
        for (size_t k = 0; k < pairs; ) {  // without branches: a point that is refused is overwritten by the next
            double x[2];
            s.words.run(2, [&](size_t j, int32_t raw) { x[j] = raw * 0x1p-31; });
            u[2 * k] = x[1], u[2 * k + 1] = x[0];
            const double sum = square[k] = x[0] * x[0] + x[1] * x[1];
            // Moves on only for a point inside the circle, about 79 in 100. The centre is refused
            // too, as it would mean the logarithm of 0 and a division by 0.
            k += (sum < 1) & (sum != 0);
        }
        q5_zolsLn_64f_A53(square, f, int(pairs));
        // The logarithm of a number below 1 is negative, so the root is real: a square of 0.5
        // gives sqrt(0.693 * 2 / 0.5), about 1.665.
        for (size_t k = 0; k < pairs; ++k) f[k] = std::sqrt(f[k] * -2 / square[k]);
        const size_t m = std::min(2 * pairs, n - i);
        for (size_t k = 0; k < m; ++k) out[i + k] = value(u[k], f[k / 2]);
        // Only the last batch can be odd. Five values take three points: u[0] to u[4] go out, and
        // u[5] stays with f[2] for the next call.
        if (m % 2) s.hasSpare = 1, s.u = u[m], s.f = f[pairs - 1];
        i += m;
    }
    std::memcpy(static_cast<void*>(state), &s, sizeof s);
    return zolOk;
}

}  // namespace

// The calls belong in this order: ask for the size, initialise memory of that size, then draw as
// often as needed. Each draw checks the kind that the initialisation stored.
#define UNIFORM(nameSize, nameInit, name, State) \
    ENTRY(ZolResult, nameSize)(int* pSize) { return getSize<State>(pSize); } \
    ENTRY_WITH_CALLS(ZolResult, nameInit)(State* pState, State::Value low, State::Value high, uint32_t seed) { \
        return initUniform(pState, low, high, seed); \
    } \
    ENTRY(ZolResult, name)(State::Value* pDst, int len, State* pState) { return uniform(pDst, len, pState); }
#define GAUSS(nameSize, nameInit, name, State) \
    ENTRY(ZolResult, nameSize)(int* pSize) { return getSize<State>(pSize); } \
    ENTRY_WITH_CALLS(ZolResult, nameInit)(State* pState, State::Value mean, State::Value stdDev, uint32_t seed) { \
        return initGauss(pState, mean, stdDev, seed); \
    } \
    ENTRY_WITH_CALLS(ZolResult, name)(State::Value* pDst, int len, State* pState) { return gauss(pDst, len, pState); }
UNIFORM(zolsRandUniformGetSize_8u, zolsRandUniformInit_8u, zolsRandUniform_8u, RandUniState_8u)
UNIFORM(zolsRandUniformGetSize_16s, zolsRandUniformInit_16s, zolsRandUniform_16s, RandUniState_16s)
UNIFORM(zolsRandUniformGetSize_32f, zolsRandUniformInit_32f, zolsRandUniform_32f, RandUniState_32f)
UNIFORM(zolsRandUniformGetSize_64f, zolsRandUniformInit_64f, zolsRandUniform_64f, RandUniState_64f)
GAUSS(zolsRandGaussGetSize_8u, zolsRandGaussInit_8u, zolsRandGauss_8u, RandGaussState_8u)
GAUSS(zolsRandGaussGetSize_16s, zolsRandGaussInit_16s, zolsRandGauss_16s, RandGaussState_16s)
GAUSS(zolsRandGaussGetSize_32f, zolsRandGaussInit_32f, zolsRandGauss_32f, RandGaussState_32f)
GAUSS(zolsRandGaussGetSize_64f, zolsRandGaussInit_64f, zolsRandGauss_64f, RandGaussState_64f)
