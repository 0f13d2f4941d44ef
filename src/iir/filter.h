// Filtering, whatever the types of data and taps, and the exports of a family.
#pragma once

#include <cmath>

#include "core/convert.h"
#include "core/entry.h"
#include "iir/state.h"

// --- Between data and taps. The counts are in parts of complex samples.

template <class T, class D> void iirRead(const D* src, T* work, size_t n) {
    eachBlock<perBlock<D, T>>(n, [](const auto& x) { return widened<T>(x); }, work, src);
}

template <class T, class D> void iirWrite(const T* work, D* dst, size_t n, T factor) {
    eachBlock<perBlock<D, T>>(n, [=](const auto& x) {
        // Float data ignore the factor, which iirRun sets to 1 for them. Integer data are scaled
        // while still in the type of the taps, before they become D.
        if constexpr (std::is_same_v<D, float>) return stored<D>(x);
        else return stored<D>(mapped(x, [=](Vec<T> y) { return y * factor; }));
    }, dst, work);
}

// 2^-scaleFactor, as far as T reaches.
template <class T> T iirFactor(int scaleFactor) {
    using Limits = std::numeric_limits<T>;
    // A scaleFactor of 3 gives 0.125. For float the clamp is to -127 and 149, so the factor stays
    // between 2^127 and 2^-149, finite and above zero. It comes before the negation, which would
    // overflow for INT_MIN.
    return std::ldexp(T(1), -std::clamp(scaleFactor, 1 - Limits::max_exponent, Limits::digits - Limits::min_exponent));
}

// dst may be src.
template <class State, class D = typename State::Data>
void iirRun(State& state, const D* src, D* dst, size_t n, int scaleFactor = 0) {
    using T = typename State::Tap;
    // Without a conversion there is no trip through state.work, for which iirInit reserves no
    // samples in this case.
    if constexpr (std::is_same_v<D, T>) {
        state.run(src, dst, n);
    } else {
        // Groups compute in doubles but read and write floats themselves, so these data skip the
        // work area as well.
        if constexpr (std::is_same_v<D, float>)
            if (state.method == IirMethod::groups) return state.groups.run(src, dst, n);
        constexpr size_t perSample = isComplex<D> ? 2 : 1;
        // The 1 becomes a Part<T> here too, as iirWrite needs: it deduces its T from both work and
        // factor.
        const auto factor = std::is_integral_v<Part<D>> ? iirFactor<Part<T>>(scaleFactor) : 1;
        // Samples pass through state.work in blocks: 2500 become 1024, 1024 and 452. The delay
        // line stays in the state from block to block, and a block is read whole before any of it
        // is written, which is what lets dst be src.
        for (size_t part; n; src += part, dst += part, n -= part) {
            part = std::min(n, iirBlock);
            iirRead(parts(src), parts(state.work), perSample * part);
            state.run(state.work, state.work, part);
            iirWrite(parts(state.work), parts(dst), perSample * part, factor);
        }
    }
}

// --- The exports, all alike.

template <class State, class D = typename State::Data>
ZolResult iirFilter(const D* src, D* dst, int len, State* state, int scaleFactor = 0) {
    if (ZolResult bad = firstError(pointers(state, src, dst), length(len))) return bad;
    if (!state->isKnown()) return zolErrWrongObject;
    iirRun(*state, src, dst, size_t(len), scaleFactor);
    return zolOk;
}

// Channel after channel, each checked just before it is filtered.
template <class State, class D = typename State::Data>
ZolResult iirChannels(const D* const* src, D* const* dst, int len, int channels, State* const* states,
                      const int* scaleFactors = nullptr) {
    // Callers must have checked that states[0] is not null and is known: an unknown state has form
    // 0, and two of those would match below.
    const uint32_t form = states[0]->form();
    for (size_t c = 0; c < size_t(channels); ++c) {
        // An error in channel 2 leaves channels 0 and 1 filtered and their delay lines advanced.
        if (ZolResult bad = pointers(states[c], src[c], dst[c])) return bad;
        if (states[c]->form() != form) return zolErrWrongObject;
        iirRun(*states[c], src[c], dst[c], size_t(len), scaleFactors ? scaleFactors[c] : 0);
    }
    return zolOk;
}

template <class State, class T = typename State::Tap> ZolResult iirSetDelays(State* state, const T* delays) {
    // Null delays are allowed: setDelays then restores what the filter begins with.
    if (ZolResult bad = pointers(state)) return bad;
    if (!state->showsDelays()) return zolErrWrongObject;
    state->setDelays(delays);
    return zolOk;
}
template <class State, class T = typename State::Tap> ZolResult iirGetDelays(const State* state, T* delays) {
    if (ZolResult bad = pointers(state, delays)) return bad;
    if (!state->showsDelays()) return zolErrWrongObject;
    state->getDelays(delays);
    return zolOk;
}

#define IIR_SIZE(name, State, form) \
    ENTRY(ZolResult, name)(int count, int* pBufferSize) { return iirGetStateSize<State>(form, count, pBufferSize); }
// The count is the order for IirForm::anyOrder and the number of sections otherwise. The state is
// built inside pBuf, which must therefore outlast it, and *ppState is set only on success.
#define IIR_INIT(name, State, form) \
    ENTRY_WITH_CALLS(ZolResult, name)(State** ppState, const State::Tap* pTaps, int count, \
                                      const State::Tap* pDlyLine, uint8_t* pBuf) { \
        return iirInit(ppState, pTaps, count, pDlyLine, pBuf, form); \
    }
// The delay line is in the type of the taps, whatever the data are.
#define IIR_DELAYS(nameSet, nameGet, State) \
    ENTRY_WITH_CALLS(ZolResult, nameSet)(State* pState, const State::Tap* pDlyLine) { \
        return iirSetDelays(pState, pDlyLine); \
    } \
    ENTRY_WITH_CALLS(ZolResult, nameGet)(const State* pState, State::Tap* pDlyLine) { \
        return iirGetDelays(pState, pDlyLine); \
    }
#define IIR_FILTER(name, inPlace, State) \
    ENTRY_WITH_CALLS(ZolResult, name)(const State::Data* pSrc, State::Data* pDst, int len, State* pState) { \
        return iirFilter(pSrc, pDst, len, pState); \
    } \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(State::Data* pSrcDst, int len, State* pState) { \
        return name(pSrcDst, pSrcDst, len, pState); \
    }
#define IIR_FILTER_SCALED(name, inPlace, State) \
    ENTRY_WITH_CALLS(ZolResult, name)(const State::Data* pSrc, State::Data* pDst, int len, State* pState, \
                                      int scaleFactor) { \
        return iirFilter(pSrc, pDst, len, pState, scaleFactor); \
    } \
    ENTRY_WITH_CALLS(ZolResult, inPlace)(State::Data* pSrcDst, int len, State* pState, int scaleFactor) { \
        return name(pSrcDst, pSrcDst, len, pState, scaleFactor); \
    }
