/*
 * Sizes and builds filter states inside one buffer of the caller's. The size query and init both
 * go through Transform and stateBytes, so they agree on the transform and on which tap counts are
 * too large. init lays out the state, its copies of the taps, the delay line and the work areas in
 * turn, then tries to add the spectrum of long taps.
 */
#include "uncalled/state.h"

#include <bit>

#include "core/checks.h"
#include "core/memory.h"

namespace {

constexpr uint32_t floats = 0x46493031, doubles = 0x46493133;
constexpr size_t stage = 8192;  // bytes

// The transform that a state's taps are long enough for, and what it needs.
template <class T> struct Transform {
    int order = 0, plan = 0, init = 0, work = 0;
    size_t length = 0;
    explicit Transform(int taps) {
        if (taps < 64) return;
        // The length is more than twice and at most four times the tap count: 64 to 127 taps get
        // 256 points, 128 get 512.
        order = std::bit_width(unsigned(taps)) + 1;
        if (Fft<T>::getSize(order, scaleInvByN, hintNone, &plan, &init, &work) == zolOk) length = size_t(1) << order;
    }
};

// Has to cover every take in init, so a new one there needs its bytes here. Summed in 64 bits,
// since the direct part alone is 48 bytes a float tap and passes INT32_MAX by 45 million taps.
template <class T> int64_t stateBytes(int taps) {
    const Transform<T> fft(taps);
    const int64_t n = taps, size = sizeof(T), length = int64_t(fft.length);
    const int64_t direct =
        size == 4 ? roundedUp(12 * n + 16, 16) + 16 * ((n + 6) & -4) + 5 * roundedUp(4 * n, 16) + 16576
                  : roundedUp(24 * n + 32, 32) + 64 * ((n + 2) / 2) + 33024;
    return direct + fft.plan + fft.init + fft.work + 2 * roundedUp(size * length, 16);
}

template <class T> ZolResult getStateSize(int taps, int* size) {
    if (ZolResult bad = firstError(pointers(size), require(taps >= 1, zolErrBadTapCount))) return bad;
    const int64_t bytes = stateBytes<T>(taps);
    if (bytes > INT32_MAX) return zolErrStateTooLarge;
    *size = int(bytes);
    return zolOk;
}

// D: what the delay line comes as.
template <class State, class T, class D>
ZolResult init(State** address, const T* taps, int tapsLen, const D* past, uint8_t* buffer, uint32_t id) {
    if (ZolResult bad = firstError(pointers(address, taps, buffer), require(tapsLen >= 1, zolErrBadTapCount)))
        return bad;
    if (stateBytes<T>(tapsLen) > INT32_MAX) return zolErrStateTooLarge;
    // Copy c of the taps starts c slots in, so each copy gets n + lanes - 1 slots, rounded up to
    // whole registers: 5 float taps get 8, and the last copy fills slots 3 to 7.
    const size_t n = size_t(tapsLen), lanes = State::lanes, room = (n + 2 * lanes - 2) / lanes * lanes;
    const Transform<T> fft(tapsLen);
    Memory memory(buffer, sizeof(T) == 4 ? 16 : 32);
    State& state = *memory.take<State>(1);
    state = State{};
    state.id = id;
    state.tapsLen = tapsLen, state.padded = int32_t((n + 3) / 4 * 4 + 1), state.fftLen = -1;
    state.shifted = memory.take<T>(lanes * room), state.taps = memory.take<T>(lanes * n);
    state.line = memory.take<T>(n);
    for (T*& staged : state.staged) staged = memory.take<T>(stage / sizeof(T));

    // The slots around each shifted copy stand for taps of zero, so nothing the buffer held before
    // may stay there.
    zero(state.shifted, lanes * room);
    for (size_t i = 0; i < n; ++i) {
        const T tap = anywhere(taps)[i];
        // The taps and past samples given start at the newest sample, shifted and line at the
        // oldest, hence n - 1 - i in both. state.taps keeps the given order.
        for (size_t c = 0; c < lanes; ++c) state.shifted[c * room + c + n - 1 - i] = state.taps[i * lanes + c] = tap;
        state.line[i] = past ? T(anywhere(past)[n - 1 - i]) : T(0);
    }
    *address = &state;

    if (!fft.length) return zolOk;
    auto plan = memory.take<uint8_t>(size_t(fft.plan)), scratch = memory.take<uint8_t>(size_t(fft.init));
    // The state is complete but for its transform and already handed out, so a failure from here
    // on still returns zolOk and leaves fftLen at -1.
    if (Fft<T>::init(&state.plan, fft.order, scaleInvByN, hintNone, plan, scratch) != zolOk) return zolOk;
    state.spectrum = memory.take<T>(fft.length), state.block = memory.take<T>(fft.length);
    state.work = fft.work > 0 ? memory.take<uint8_t>(size_t(fft.work)) : nullptr, state.workSize = fft.work;
    for (size_t i = 0; i < fft.length; ++i) state.spectrum[i] = i < n ? T(anywhere(taps)[i]) : T(0);
    if (Fft<T>::forward(state.spectrum, state.spectrum, state.plan, state.work) == zolOk)
        state.fftLen = int32_t(fft.length);
    return zolOk;
}

}  // namespace

ZolResult q5_ownsFIRGetStateSize_32f(int tapsLen, int* pSize) { return getStateSize<float>(tapsLen, pSize); }
ZolResult q5_zolsFIRGetStateSize_32f(int tapsLen, int* pSize) { return q5_ownsFIRGetStateSize_32f(tapsLen, pSize); }
ZolResult q5_zolsFIRGetStateSize_64f(int tapsLen, int* pSize) { return getStateSize<double>(tapsLen, pSize); }

ZolResult q5_ownsFIRInit_32f(FIRState_32f** ppState, const float* pTaps, int tapsLen, const void* pDlyLine,
                             uint8_t* pMem, uint32_t id) {
    if (id == floats) return init(ppState, pTaps, tapsLen, static_cast<const float*>(pDlyLine), pMem, id);
    return init(ppState, pTaps, tapsLen, static_cast<const int16_t*>(pDlyLine), pMem, id);
}
ZolResult q5_zolsFIRInit_32f(FIRState_32f** ppState, const float* pTaps, int tapsLen, const float* pDlyLine,
                             uint8_t* pMem) {
    return q5_ownsFIRInit_32f(ppState, pTaps, tapsLen, pDlyLine, pMem, floats);
}
ZolResult q5_zolsFIRInit_64f(FIRState_64f** ppState, const double* pTaps, int tapsLen, const double* pDlyLine,
                             uint8_t* pMem) {
    return init(ppState, pTaps, tapsLen, pDlyLine, pMem, doubles);
}
