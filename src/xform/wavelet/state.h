// What both directions of the wavelet transform share: states of two channels, their sizes and delay lines.
#pragma once

#include "core/checks.h"
#include "core/entry.h"
#include "xform/wavelet/channel.h"

namespace wavelets {

// A state lies where the caller put it, at any address, and is read and written by copies; its channels follow.
template <class C, class D, int32_t number> struct State {
    using Channel = C;
    using Data = D;  // of the signal
    static constexpr uint32_t kind = number;
    static constexpr bool converts = !std::is_same_v<D, float>;

    Identity id;
    // Absolute addresses in the memory behind the state; bytes copied elsewhere would still point
    // to the old place.
    Channel* channels[2];  // low and high

    ZolResult check(const void* place) const {
        // The order guards the reads: the pointers are followed only if the kind fits and neither
        // is null. A state whose taps init refused has null channels and ends here as
        // zolErrWrongObject.
        const bool built = isKind(kind, place) && channels[0] && channels[1];
        return require(built && channels[0]->isSound() && channels[1]->isSound(), zolErrWrongObject);
    }
};
template <class S> S read(const S* state) {
    S own;
    copy(state, &own, 1);
    return own;
}

// --- Sizes. They are part of the interface; the channels need less.
template <class Channel> int64_t channelBytes(Taps taps) {
    auto up = [](int64_t bytes) { return roundedUp(bytes, 16); };
    auto delays = [=](int64_t n) { return n ? 16 + up(8 * n) : 0; };
    // An offset of -1 counts as 0. Of 5 taps, 2 are odd and 3 even. With offset 0, such an
    // analysis channel takes 112 + 32 + 48 + 32 + 64 = 288 bytes.
    const int64_t n = taps.count, offset = std::max(taps.offset, 0), odd = n / 2, even = n - odd;
    if constexpr (std::is_same_v<Channel, Analysis>)
        return 112 + up(4 * n) + 16 * even + up(4 * n) + delays(n) + delays(offset);
    else return 128 + up(4 * n) + 32 * even + up(4 * even) + up(4 * odd) + delays(even) + delays(offset / 2);
}
template <class Channel> int64_t stateBytes(bool converts, Taps low, Taps high) {
    // Summed in 64 bits so that check can compare the total with INT32_MAX before anyone narrows
    // it to int. Two channels of 288 bytes give 624, rounded up to 640, plus 64: 704 bytes, or
    // 4800 with conversion.
    const int64_t channels = channelBytes<Channel>(low) + channelBytes<Channel>(high);
    return (converts ? 4096 : 0) + roundedUp(channels + 48, 64) + 64;
}

template <class Channel> ZolResult check(bool converts, Taps low, Taps high) {
    if (ZolResult bad = firstError(length(low.count), length(high.count),
                                   require(low.offset >= -1 && high.offset >= -1, zolErrBadWaveletOffset))) return bad;
    return require(stateBytes<Channel>(converts, low, high) <= INT32_MAX, zolErrSizeOverflow);
}

template <class Channel> ZolResult getSize(DataType type, Taps low, Taps high, int* size) {
    const bool known = type == dt32f || type == dt8u || type == dt16u || type == dt16s, converts = type != dt32f;
    if (ZolResult bad = firstError(pointers(size), require(known, zolErrBadDataType))) return bad;
    const ZolResult bad = check<Channel>(converts, low, high);
    // Bad counts or offsets still write a size, the fixed part without channels, along with the
    // error. Only an overflow leaves *size untouched.
    if (!bad) *size = int(stateBytes<Channel>(converts, low, high));
    else if (bad != zolErrSizeOverflow) *size = converts ? 4160 : 64;
    return bad;
}

// --- Init and delay lines.

template <class S> ZolResult init(S* state, Taps low, Taps high) {
    using Channel = typename S::Channel;
    if (ZolResult bad = pointers(state, low.values, high.values)) return bad;
    const ZolResult bad = check<Channel>(S::converts, low, high);
    // An overflow leaves the caller's memory unwritten, whereas other refusals go on to store an
    // empty state and return their error at the end.
    if (bad == zolErrSizeOverflow) return bad;
    // Refused taps leave a state without channels, lest the next call follow whatever the memory holds.
    Memory memory(reinterpret_cast<char*>(state) + sizeof(S), 16);
    S built{};
    // Both channels draw on the same memory, low first and high behind it. The state itself is
    // copied into place last, once its pointers are known.
    if (!bad) built.channels[0] = Channel::build(memory, low), built.channels[1] = Channel::build(memory, high);
    built.id = identity(S::kind, state);
    copy(&built, state, 1);
    return bad;
}

// Applies op to each delay line together with the caller's array for it. The state must pass its
// check before its channels are followed; op then works on the lines in the caller's memory, not
// on copies.
template <class S, class Delays, class Op> ZolResult withLines(S* state, Delays* low, Delays* high, Op op) {
    if (ZolResult bad = pointers(state)) return bad;
    const auto own = read(state);
    if (ZolResult bad = firstError(own.check(state), pointers(low, high))) return bad;
    op(own.channels[0]->line, low), op(own.channels[1]->line, high);
    return zolOk;
}

}  // namespace wavelets

// Get and set move keep samples per channel, oldest first, starting where the line now begins. The
// caller's arrays must have that length: 5 taps with offset 2 make 6 samples in analysis and 3 in
// synthesis.
#define WAVELET_STATE(nameInit, nameGet, nameSet, State) \
    ENTRY_WITH_CALLS(ZolResult, nameInit)(State* pState, const float* pTapsLow, int lenLow, int offsLow, \
                                          const float* pTapsHigh, int lenHigh, int offsHigh) { \
        return wavelets::init(pState, {pTapsLow, lenLow, offsLow}, {pTapsHigh, lenHigh, offsHigh}); \
    } \
    ENTRY_WITH_CALLS(ZolResult, nameGet)(const State* pState, float* pDlyLow, float* pDlyHigh) { \
        return wavelets::withLines(pState, pDlyLow, pDlyHigh, \
                                   [](auto& line, float* to) { copy(line.samples(), to, line.keep); }); \
    } \
    ENTRY_WITH_CALLS(ZolResult, nameSet)(State* pState, const float* pDlyLow, const float* pDlyHigh) { \
        return wavelets::withLines(pState, pDlyLow, pDlyHigh, \
                                   [](auto& line, const float* from) { copy(from, line.samples(), line.keep); }); \
    }
