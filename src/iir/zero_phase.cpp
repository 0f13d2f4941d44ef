// Forwards, then backwards through the same filter: twice its attenuation, and no shift. Both ends are extended by an
// odd reflection, and each pass starts as after a long constant signal, so that the ends ring as little as possible.
#include "core/entry.h"
#include "core/flip.h"
#include "iir/filter.h"

// Filter states of any order alone, with `steady` and the areas behind it.
struct IIRIIRState_32f    : IirState<float,  float,   1,  1> {};
struct IIRIIRState_64f    : IirState<double, double, 13, 13> {};
// Taps and delay lines are double while samples are float, so the two kinds of area behind this
// state have different element sizes.
struct IIRIIRState64f_32f : IirState<double, float,  17, 17> {};

namespace {

// Divides the memory behind the filter state into four arrays. Since steady is taken first, its
// address is enough to find the others again: init starts from the end of iirBytes, and
// filterBothWays later starts from state->steady. Another order would break that.
template <class State> struct Areas {
    typename State::Tap *steady, *start;  // delay lines
    typename State::Data *front, *back;   // the extensions, three times the order each

    Areas(void* begin, size_t order) {
        Memory memory(begin, 32);
        steady = memory.take<typename State::Tap>(order), start = memory.take<typename State::Tap>(order);
        front = memory.take<typename State::Data>(3 * order), back = memory.take<typename State::Data>(3 * order);
    }
};

// Counts in 64 bits so that a huge order can be compared with INT32_MAX before the result is
// narrowed. The total is more than Areas takes: with double taps, float samples and order 4, 32 +
// 8384 bytes follow iirBytes, while the four arrays need 160 besides alignment.
template <class State> int64_t stateBytes(int order) {
    return iirBytes<State>(IirForm::anyOrder, order) + int64_t(sizeof(typename State::Tap)) * order +
           int64_t(sizeof(typename State::Data)) * 2 * (6 * int64_t(order) + 1024);
}

template <class State> ZolResult getStateSize(int order, int* size) {
    if (ZolResult bad = firstError(pointers(size), require(order >= 1, zolErrBadFilterOrder),
                                   require(stateBytes<State>(order) <= INT32_MAX, zolErrStateTooLarge))) return bad;
    *size = int(stateBytes<State>(order));
    return zolOk;
}

// The delay line after a long input of 1.
template <class T> void steadyState(const T* taps, size_t n, T* z) {
    // Taps are the n + 1 feed-forward ones, then the n + 1 feedback ones. Dividing by the first
    // feedback tap means that callers needn't normalise them.
    auto weight = [=, tap = anywhere(taps)](size_t i) { return double(tap[i]) / double(tap[n + 1]); };
    const double b0 = weight(0);
    auto a = [=](size_t k) { return weight(n + 1 + k); };
    auto difference = [=](size_t k) { return weight(k + 1) - b0 * a(k + 1); };
    double sum = 0, gain = 1, rest = 0;
    for (size_t k = 0; k < n; ++k) sum += difference(k), gain += a(k + 1);
    // With a constant input of 1 each delay equals its successor plus difference(k) - first * a(k
    // + 1), and adding these up gives the first delay. For taps 1, 1, 2, -1 the difference is 0.75
    // and the gain 0.5, so first is 1.5; the output 0.5 + 1.5 = 2 is the filter's gain for
    // constants.
    const double first = sum / gain;
    // Runs from the last delay down, as each contains the sum of those behind it. An order of 1
    // skips the loop; an order of 0 would wrap k, which init rules out.
    for (size_t k = n; --k > 0; ) z[k] = T(rest += difference(k) - first * a(k + 1));
    z[0] = T(first);
}

template <class State, class T = typename State::Tap>
ZolResult init(State** address, const T* taps, int order, const T* delays, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(taps, address, buffer), require(order >= 1, zolErrBadFilterOrder),
                                   require(stateBytes<State>(order) <= INT32_MAX, zolErrStateTooLarge))) return bad;
    if (ZolResult bad = iirInit(address, taps, order, delays, buffer, IirForm::anyOrder)) return bad;
    State& state = **address;
    // Only iirInit has set *address, so the state can't be touched earlier. The areas begin right
    // after the bytes that iirInit was given to use.
    state.steady = Areas<State>(buffer + iirBytes<State>(IirForm::anyOrder, order), size_t(order)).steady;
    steadyState(taps, size_t(order), state.steady);
    state.id = identity(State::orderKind, &state);
    if (!delays) state.setDelays(nullptr);
    return zolOk;
}

template <class State, class D = typename State::Data>
ZolResult filterBothWays(const D* src, D* dst, int len, State* state) {
    if (ZolResult bad = pointers(state, src, dst)) return bad;
    if (!state->isKnown() || !state->steady) return zolErrWrongObject;
    // A negative length counts as 0 and so ends as too short. At least one sample more than the
    // extension is needed, because in[more] is read: order 2 takes 7 samples or more.
    const size_t order = state->delays, more = 3 * order, n = size_t(std::max(len, 0));
    if (n <= more) return zolErrTooShortForOrder;

    Areas<State> areas(state->steady, order);
    auto in = anywhere(src);
    // Both extensions are finished before any filtering, as dst may be src. At order 1, an input
    // beginning 5, 7, 8, 10 gets 0, 2, 3 in front, which leads up to the 5.
    for (size_t k = 0; k < more; ++k) {
        areas.front[k] = 2 * in[0] - in[more - k];
        areas.back[k] = 2 * in[n - 1] - in[n - 2 - k];
    }
    // The filter is linear, so delays that suit a constant 1 suit any constant once multiplied by
    // it. Source and target may both be areas.start.
    auto startFrom = [&](const typename State::Tap* delays, D first) {
        for (size_t i = 0; i < order; ++i) areas.start[i] = delays[i] * first;
        state->setDelays(areas.start);
    };
    // The forward pass uses the state's present delays, which are therefore taken as those for an
    // input of 1. They serve one call, since the end of this function puts the steady ones back.
    state->getDelays(areas.start);
    startFrom(areas.start, areas.front[0]);
    iirRun(*state, areas.front, areas.front, more);
    iirRun(*state, src, dst, n);
    iirRun(*state, areas.back, areas.back, more);

    // Reversed, the filtered back extension comes before the reversed signal and leads the second
    // pass into it. The front extension has done its work by now and is dropped.
    flip(areas.back, more), flip(dst, n);
    startFrom(state->steady, areas.back[0]);
    iirRun(*state, areas.back, areas.back, more);
    iirRun(*state, dst, dst, n);
    flip(dst, n);
    state->setDelays(state->steady);
    return zolOk;
}

}  // namespace

#define ZERO_PHASE_STATE(nameSize, nameInit, nameSet, nameGet, State) \
    ENTRY(ZolResult, nameSize)(int order, int* pBufferSize) { return getStateSize<State>(order, pBufferSize); } \
    ENTRY_WITH_CALLS(ZolResult, nameInit)(State** ppState, const State::Tap* pTaps, int order, \
                                          const State::Tap* pDlyLine, uint8_t* pBuf) { \
        return init(ppState, pTaps, order, pDlyLine, pBuf); \
    } \
    IIR_DELAYS(nameSet, nameGet, State)
#define ZERO_PHASE_FILTER(name, inPlace, State) \
    ENTRY_WITH_CALLS(ZolResult, name)(const State::Data* pSrc, State::Data* pDst, int len, State* pState) { \
        return filterBothWays(pSrc, pDst, len, pState); \
    } \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(State::Data* pSrcDst, int len, State* pState) { \
        return name(pSrcDst, pSrcDst, len, pState); \
    }
ZERO_PHASE_STATE(zolsIIRIIRGetStateSize_32f, zolsIIRIIRInit_32f, zolsIIRIIRSetDlyLine_32f, zolsIIRIIRGetDlyLine_32f,
                 IIRIIRState_32f)
ZERO_PHASE_STATE(zolsIIRIIRGetStateSize_64f, zolsIIRIIRInit_64f, zolsIIRIIRSetDlyLine_64f, zolsIIRIIRGetDlyLine_64f,
                 IIRIIRState_64f)
ZERO_PHASE_STATE(zolsIIRIIRGetStateSize64f_32f, zolsIIRIIRInit64f_32f, zolsIIRIIRSetDlyLine64f_32f,
                 zolsIIRIIRGetDlyLine64f_32f, IIRIIRState64f_32f)
ZERO_PHASE_FILTER(zolsIIRIIR_32f, zolsIIRIIR_32f_I, IIRIIRState_32f)
ZERO_PHASE_FILTER(zolsIIRIIR_64f, zolsIIRIIR_64f_I, IIRIIRState_64f)
ZERO_PHASE_FILTER(zolsIIRIIR64f_32f, zolsIIRIIR64f_32f_I, IIRIIRState64f_32f)
