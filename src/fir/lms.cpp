// Adaptive filters and their states.
#include "fir/lms.h"

#include <algorithm>

#include "core/checks.h"
#include "core/convert.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/memory.h"
#include "zols/fir.h"

namespace {

// Samples of D; taps and delay line are floats for all of them.
template <class D> struct LmsState {
    using Data = D;
    static constexpr uint32_t kind = std::is_same_v<D, float> ? 0x4C4D5331 : 0x4C4D5300;
    static constexpr size_t block = 2048, lead = 4;  // samples converted at a time; room before the oldest one

    Identity id;
    int32_t taps, index;
    float *weights, *past;  // past: as the caller gave it, with its index; new samples go behind it

    size_t length() const { return size_t(taps); }
    void setPast(const D* from, int at) {
        index = at;
        if (from) toFloat(from, past, length());
        else zero(past, length());
    }
    static void toFloat(const float* from, float* to, size_t n) { copy(from, to, n); }
    static void toFloat(const int16_t* from, float* to, size_t n) { toFloats(from, to, n); }
};

}  // namespace

struct FIRLMSState_32f : LmsState<float> {};
struct FIRLMSState32f_16s : LmsState<int16_t> {};

namespace {

// Part of the interface.
template <class State> int64_t stateBytes(int64_t taps) {
    const int64_t line = 4 * ((8 * taps + 27) & -16), staged = 16 * taps + 16384;
    return 64 + 48 + roundedUp(4 * taps, 16) +
           (std::is_same_v<typename State::Data, float> ? line : std::max(staged, line));
}

template <class State> ZolResult getStateSize(int taps, int* size) {
    if (ZolResult bad = firstError(pointers(size), require(taps >= 1, zolErrBadTapCount),
                                   require(stateBytes<State>(taps) <= INT32_MAX, zolErrStateTooLarge))) return bad;
    *size = int(stateBytes<State>(taps));
    return zolOk;
}

template <class State, class D = typename State::Data>
ZolResult init(State** address, const float* taps, int count, const D* past, int index, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(address, buffer), require(count >= 1, zolErrBadTapCount),
                                   require(stateBytes<State>(count) <= INT32_MAX, zolErrStateTooLarge))) return bad;
    const size_t n = size_t(count);
    Memory memory(Memory(buffer).take<uint8_t>(0), 16);
    State& state = *memory.take<State>(1);
    state = State{};
    state.taps = count;
    state.weights = memory.take<float>(n);
    state.past = memory.take<float>(0) + State::lead;
    zero(state.weights, (n + 3) / 4 * 4);
    zero(state.past - State::lead, State::lead);
    float* oldest = LmsTaps(state.weights, n).first();
    for (size_t i = 0; taps && i < n; ++i) oldest[i] = anywhere(taps)[n - 1 - i];
    state.setPast(past, index);
    state.id = identity(State::kind, &state);
    *address = &state;
    return zolOk;
}

template <class State> ZolResult getTaps(const State* state, float* taps) {
    if (ZolResult bad = pointers(state, taps)) return bad;
    if (!isKind(State::kind, state)) return zolErrWrongObject;
    const size_t n = state->length();
    const float* oldest = LmsTaps(state->weights, n).first();
    for (size_t i = 0; i < n; ++i) anywhere(taps)[i] = oldest[n - 1 - i];
    return zolOk;
}

template <class State, class D = typename State::Data> ZolResult getPast(const State* state, D* past, int* index) {
    if (ZolResult bad = pointers(state, past, index)) return bad;
    if (!isKind(State::kind, state)) return zolErrWrongObject;
    each(state->length(), [](float x) { return D(x); }, past, state->past);
    *index = state->index;
    return zolOk;
}

template <class State, class D = typename State::Data> ZolResult setPast(State* state, const D* past, int index) {
    if (ZolResult bad = pointers(state)) return bad;
    if (!isKind(State::kind, state)) return zolErrWrongObject;
    state->setPast(past, index);
    return zolOk;
}

template <class State, class D = typename State::Data>
ZolResult filter(const D* src, const D* reference, D* dst, int len, State* state, float mu) {
    if (ZolResult bad = firstError(pointers(state, src, reference, dst), length(len))) return bad;
    if (!isKind(State::kind, state)) return zolErrWrongObject;
    const size_t taps = state->length();
    const LmsTaps weights(state->weights, taps);
    float* past = state->past;
    const int32_t oldest = state->index % state->taps;
    std::rotate(past, past + (oldest < 0 ? oldest + state->taps : oldest), past + taps);
    state->index = 0;

    size_t n = size_t(len);
    const float rate = mu + mu;
    // Floats are read in place, once the windows, with the zeros that pad the taps, have left the delay line.
    constexpr bool direct = std::is_same_v<D, float>;
    for (size_t part; n; src += part, reference += part, dst += part, n -= part) {
        part = std::min(n, direct ? taps + weights.lead() : State::block);
        State::toFloat(src, past + taps, part);
        adapt(weights, past + 1, reference, dst, part, rate);
        if constexpr (direct) {
            if (n > part) {
                adapt(weights, src + part - taps + 1, reference + part, dst + part, n - part, rate);
                copy(src + n - taps, past, taps);
                return zolOk;
            }
        }
        move(past + part, past, taps);
    }
    return zolOk;
}

}  // namespace

#define FIR_LMS(State, T, sizeQuery, initialise, taps, pastOut, pastIn, name) \
    ENTRY(ZolResult, sizeQuery)(int tapsLen, int, int* pSize) { return getStateSize<State>(tapsLen, pSize); } \
    ENTRY_WITH_CALLS(ZolResult, initialise)(State** ppState, const float* pTaps, int tapsLen, const T* pDlyLine, \
                                            int dlyIndex, uint8_t* pBuffer) { \
        return init(ppState, pTaps, tapsLen, pDlyLine, dlyIndex, pBuffer); \
    } \
    ENTRY_WITH_CALLS(ZolResult, taps)(const State* pState, float* pOutTaps) { return getTaps(pState, pOutTaps); } \
    ENTRY_WITH_CALLS(ZolResult, pastOut)(const State* pState, T* pDlyLine, int* pDlyIndex) { \
        return getPast(pState, pDlyLine, pDlyIndex); \
    } \
    ENTRY_WITH_CALLS(ZolResult, pastIn)(State* pState, const T* pDlyLine, int dlyIndex) { \
        return setPast(pState, pDlyLine, dlyIndex); \
    } \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, const T* pRef, T* pDst, int len, State* pState, float mu) { \
        return filter(pSrc, pRef, pDst, len, pState, mu); \
    }
FIR_LMS(FIRLMSState_32f, float, zolsFIRLMSGetStateSize_32f, zolsFIRLMSInit_32f, zolsFIRLMSGetTaps_32f,
        zolsFIRLMSGetDlyLine_32f, zolsFIRLMSSetDlyLine_32f, zolsFIRLMS_32f)
FIR_LMS(FIRLMSState32f_16s, int16_t, zolsFIRLMSGetStateSize32f_16s, zolsFIRLMSInit32f_16s, zolsFIRLMSGetTaps32f_16s,
        zolsFIRLMSGetDlyLine32f_16s, zolsFIRLMSSetDlyLine32f_16s, zolsFIRLMS32f_16s)
