// Filters with few taps far apart, without and with feedback, and their states.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"
#include "core/memory.h"
#include "filter/slide.h"
#include "zols/fir.h"

namespace {

// Taps, the one with the longest delay first, and the samples that they still need: the last `order` ones. These begin
// in the first half of a line that has room for as many again.
template <class T> struct SparseTaps {
    // The sample size, 4 or 8, is part of the number, so a state for float isn't taken for one for
    // Cplx32f.
    static constexpr uint32_t kind = 0x53505300 + sizeof(T);
    Identity id;
    // `longest` is the longest delay and thus the length of the history. `begin` is where the
    // history starts in the line; it stays between 0 and `longest`, so history and line end never
    // cross.
    int32_t count, longest, begin;
    T* taps;  // what else there is follows them: sizes leave no room for more addresses

    size_t order() const { return size_t(longest); }
    // Of the taps' samples, seen from the oldest one.
    int32_t* positions() const { return reinterpret_cast<int32_t*>(taps + count); }
    // Computed rather than stored, so it must agree with where init's second take() lands: behind
    // the positions, at a multiple of 16.
    T* line() const { return reinterpret_cast<T*>(roundedUp(reinterpret_cast<uintptr_t>(positions() + count), 16)); }

    // Expects delays that increase, as the last one is taken for the longest. Delays {0, 3, 10}
    // give the positions {0, 7, 10}, and taps[0] is the tap for delay 10.
    void init(Memory& memory, const T* from, const int* delays, int n) {
        count = n, longest = anywhere(delays)[size_t(n) - 1];
        // Taps and positions are taken as one piece, because positions() expects them to adjoin
        // without a gap.
        taps = reinterpret_cast<T*>(memory.take<uint8_t>(size_t(n) * (sizeof(T) + sizeof(int32_t))));
        memory.take<T>(2 * order());  // line()
        for (size_t i = 0, j = size_t(n); j-- > 0; ++i)
            taps[i] = anywhere(from)[j], positions()[i] = longest - anywhere(delays)[j];
        // The identity is bound to this address, and `taps` points into the same buffer, so a
        // state can't be moved after this.
        id = identity(kind, this);
    }

    // As callers see them: the newest sample first.
    void setPast(const T* from) {
        // The line is refilled from its front, so whatever append() had advanced to is forgotten.
        // Without an array, the past is silence.
        begin = 0;
        if (!from) return zero(line(), order());
        for (size_t i = 0, j = order(); j-- > 0; ++i) line()[i] = anywhere(from)[j];
    }
    // Undoes setPast: to[0] is the sample at begin + order - 1, the newest one.
    void getPast(T* to) const {
        for (size_t i = 0, j = order(); j-- > 0; ++i) anywhere(to)[i] = line()[size_t(begin) + j];
    }

    // Puts up to `order` new samples behind the past ones and returns where these began. They move to the front only
    // when the line is full, so that short blocks don't pay for long delays.
    T* append(const T* x, size_t n) {
        // Needs n <= order. With order 10 and blocks of 4, `begin` goes 0, 4, 8; the next block
        // would end at 22 of 20 places, so the last 10 samples move to the front first and `begin`
        // becomes 4.
        if (size_t(begin) + n > order()) move(line() + begin, line(), order()), begin = 0;
        T* past = line() + begin;
        copy(x, past + order(), n);
        begin += int32_t(n);
        return past;
    }
    // Needs at least `order` samples before `end`; the callers come here only with blocks longer
    // than that.
    void keepLast(const T* end) { begin = 0, copy(end - order(), line(), order()); }
};

// dst doesn't overlap src.
template <class T> void filterForward(SparseTaps<T>& f, const T* src, T* dst, size_t n) {
    // The first `order` outputs reach back into the line, the others only into src. With order 10
    // and 25 samples, 10 go through the line, 15 are read from src, and src[15] to src[24] are
    // kept. A block of up to `order` samples is done after append(), which has already kept it.
    const size_t order = f.order(), first = std::min(n, order);
    slide(f.taps, size_t(f.count), Listed{f.positions()}, f.append(src, first), dst, first);
    if (n == first) return;
    slide(f.taps, size_t(f.count), Listed{f.positions()}, src, dst + order, n - order);
    f.keepLast(src + n);
}

// In place, each part is first copied to the stack, since filterForward still reads samples whose
// places already hold outputs. The state carries the history from part to part.
template <class T> void filter(SparseTaps<T>& f, const T* src, T* dst, size_t n) {
    if (src != dst) return filterForward(f, src, dst, n);
    constexpr size_t most = 512;
    T block[most];
    for (size_t part; n; dst += part, n -= part) {
        part = std::min(n, most);
        copy(dst, block, part);
        filterForward(f, block, dst, part);
    }
}

// Adds to the n outputs behind `order` past ones what comes back of earlier outputs.
void addBack(const SparseTaps<float>& f, float* past, size_t n) {
    // On entry, y holds the sums of the forward taps, and the `order` values before it are
    // finished outputs. Taps are stored longest delay first, so the last position gives the
    // shortest delay: delays {1, 5} have the positions {0, 4}, and 5 - 4 = 1.
    const int32_t* const positions = f.positions();
    const size_t count = size_t(f.count), shortest = f.order() - size_t(positions[count - 1]);
    float* y = past + f.order();
    // With delays this short, hardly any outputs could be formed together, so they are formed one
    // by one. The tap with the shortest delay is added last, as its output is the most recent.
    if (shortest < 4) {
        auto returned = [&](size_t i, size_t j) { return anywhere(past)[i + size_t(positions[j])]; };
        // For a delay of 1 this is the output just before the block; from then on `last` is handed
        // from one output to the next.
        float last = returned(0, count - 1);
        for (size_t i = 0; i < n; ++i) {
            float sum = anywhere(y)[i];
            for (size_t j = 0; j + 1 < count; ++j) sum += f.taps[j] * returned(i, j);
            if (shortest > 1) last = returned(i, count - 1);  // else `last` has it, without store forwarding
            anywhere(y)[i] = last = sum + f.taps[count - 1] * last;
        }
        return;
    }
    // Outputs closer together than the shortest delay don't depend on each other.
    for (size_t i = 0; i < n; i += shortest)
        slide<true>(f.taps, count, Listed{positions}, past + i, y + i, std::min(shortest, n - i));
}
// Turns the forward sums in dst into outputs. The first `order` are completed within the line,
// where past outputs precede them, and then copied back. So the line keeps finished outputs, not
// forward sums, even if the block ends there. The others find their past in dst itself.
void feedBack(SparseTaps<float>& f, float* dst, size_t n) {
    const size_t order = f.order(), first = std::min(n, order);
    float* past = f.append(dst, first);
    addBack(f, past, first);
    copy(past + order, dst, first);
    if (n == first) return;
    // dst now begins with `order` finished outputs, which serve as the past of those behind them.
    addBack(f, dst, n - order);
    f.keepLast(dst + n);
}

// Whether delays rise strictly and start at `least` or later: {0, 3, 7} passes for 0 but not for
// 1, and {2, 2} fails for both. Strictness makes the last delay the longest, which the line's
// length rests on.
bool increase(const int* delays, int count, int least) {
    for (int64_t i = 0, last = int64_t(least) - 1; i < count; last = anywhere(delays)[size_t(i++)])
        if (anywhere(delays)[size_t(i)] <= last) return false;
    return true;
}

// Sizes are part of the interface.
template <class T> int64_t stateBytes(int64_t count, int64_t order) {
    // Computed in 64 bits, so that counts and orders near the limit of int reach fits() without
    // wrapping.
    constexpr int64_t size = sizeof(T);
    return 64 + roundedUp(size * count, 16) + roundedUp(4 * count, 16) + roundedUp(2 * size * order, 16) +
           4 * size * count;
}
// For both halves of a recursive filter: 4 bytes for each tap and for each position, and 8 for
// each unit of order, as a line holds two floats per delay step.
int64_t stateBytes(int64_t count1, int64_t count2, int64_t order1, int64_t order2) {
    return 80 + 2 * roundedUp(4 * count1, 16) + 2 * roundedUp(4 * count2, 16) +
           roundedUp(8 * (order1 + order2) + 8, 16);
}
ZolResult fits(int64_t bytes) { return require(bytes <= INT32_MAX, zolErrStateTooLarge); }

}  // namespace

struct FIRSparseState_32f : SparseTaps<float> {};
struct FIRSparseState_32fc : SparseTaps<Cplx32f> {};
struct IIRSparseState_32f {
    // `forward` must stay first: its identity is checked against the address of the whole state.
    SparseTaps<float> forward, back;
};

namespace {

// `order` stands for the longest delay. init repeats the sum with the last delay it is given, so
// the caller must ask with at least that value.
template <class T> ZolResult getStateSize(int count, int order, int* size) {
    if (ZolResult bad = firstError(pointers(size), require(count >= 1 && order >= 1, zolErrBadTapCount),
                                   fits(stateBytes<T>(count, order)))) return bad;
    *size = int(stateBytes<T>(count, order));
    return zolOk;
}

template <class State, class T>
ZolResult init(State** address, const T* taps, const int* delays, int count, const T* past, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(address, taps, delays, buffer), require(count >= 1, zolErrBadTapCount)))
        return bad;
    // Must precede the size check, which takes the last delay for the longest.
    if (!increase(delays, count, 0)) return zolErrBadSparsePositions;
    if (ZolResult bad = fits(stateBytes<T>(count, anywhere(delays)[size_t(count) - 1]))) return bad;
    Memory memory(buffer, 16);
    State& state = *memory.take<State>(1);
    // The arrays follow the state in the buffer. setPast comes after, since it needs the order and
    // the line that init establishes.
    state.init(memory, taps, delays, count);
    state.setPast(past);
    *address = &state;
    return zolOk;
}

}  // namespace

// Defines the five entry points of a sample type. Those that take a state check its kind before
// they touch its lines, so memory that init hasn't prepared is refused with an error.
#define FIR_SPARSE(State, T, sizeQuery, initialise, pastOut, pastIn, name) \
    ENTRY(ZolResult, sizeQuery)(int nzTapsLen, int order, int* pStateSize) { \
        return getStateSize<T>(nzTapsLen, order, pStateSize); \
    } \
    ENTRY_WITH_CALLS(ZolResult, initialise)(State** ppState, const T* pNZTaps, const int* pNZTapPos, int nzTapsLen, \
                                            const T* pDlyLine, uint8_t* pBuffer) { \
        return init(ppState, pNZTaps, pNZTapPos, nzTapsLen, pDlyLine, pBuffer); \
    } \
    ENTRY_WITH_CALLS(ZolResult, pastOut)(const State* pState, T* pDlyLine) { \
        if (ZolResult bad = pointers(pState, pDlyLine)) return bad; \
        if (!isKind(State::kind, pState)) return zolErrWrongObject; \
        pState->getPast(pDlyLine); \
        return zolOk; \
    } \
    ENTRY_WITH_CALLS(ZolResult, pastIn)(State* pState, const T* pDlyLine) { \
        if (ZolResult bad = pointers(pState)) return bad; \
        if (!isKind(State::kind, pState)) return zolErrWrongObject; \
        pState->setPast(pDlyLine); \
        return zolOk; \
    } \
    ENTRY_WITH_CALLS(ZolResult, name)(const T* pSrc, T* pDst, int len, State* pState) { \
        if (ZolResult bad = firstError(pointers(pState, pSrc, pDst), length(len))) return bad; \
        if (!isKind(State::kind, pState)) return zolErrWrongObject; \
        filter<T>(*pState, pSrc, pDst, size_t(len)); \
        return zolOk; \
    }
FIR_SPARSE(FIRSparseState_32f, float, zolsFIRSparseGetStateSize_32f, zolsFIRSparseInit_32f,
           zolsFIRSparseGetDlyLine_32f, zolsFIRSparseSetDlyLine_32f, zolsFIRSparse_32f)
FIR_SPARSE(FIRSparseState_32fc, Cplx32f, zolsFIRSparseGetStateSize_32fc, zolsFIRSparseInit_32fc,
           zolsFIRSparseGetDlyLine_32fc, zolsFIRSparseSetDlyLine_32fc, zolsFIRSparse_32fc)

ENTRY(ZolResult, zolsIIRSparseGetStateSize_32f)(int nzTapsLen1, int nzTapsLen2, int order1, int order2,
                                                int* pStateSize) {
    if (ZolResult bad = firstError(pointers(pStateSize),
                                   require(nzTapsLen1 >= 1 && nzTapsLen2 >= 0, zolErrBadFilterOrder),
                                   require(order1 >= 0 && order2 >= 0, zolErrBadSparsePositions),
                                   fits(stateBytes(nzTapsLen1, nzTapsLen2, order1, order2)))) return bad;
    *pStateSize = int(stateBytes(nzTapsLen1, nzTapsLen2, order1, order2));
    return zolOk;
}
ENTRY_WITH_CALLS(ZolResult, zolsIIRSparseInit_32f)(IIRSparseState_32f** ppState, const float* pNZTaps,
                                                   const int* pNZTapPos, int nzTapsLen1, int nzTapsLen2,
                                                   const float* pDlyLine, uint8_t* pBuffer) {
    if (ZolResult bad = firstError(pointers(ppState, pNZTaps, pNZTapPos, pBuffer),
                                   require(nzTapsLen1 >= 1 && nzTapsLen2 >= 1, zolErrBadFilterOrder))) return bad;
    // Positions, like taps, come in one array: first those of the inputs, then those of the
    // outputs.
    const int* backDelays = pNZTapPos + nzTapsLen1;
    // An input may count without delay, but an output can only depend on earlier ones, so feedback
    // delays start at 1.
    if (!increase(pNZTapPos, nzTapsLen1, 0) || !increase(backDelays, nzTapsLen2, 1)) return zolErrBadSparsePositions;
    if (ZolResult bad = fits(stateBytes(nzTapsLen1, nzTapsLen2, anywhere(pNZTapPos)[size_t(nzTapsLen1) - 1],
                                        anywhere(backDelays)[size_t(nzTapsLen2) - 1]))) return bad;
    Memory memory(pBuffer, 16);
    IIRSparseState_32f& state = *memory.take<IIRSparseState_32f>(1);
    // Both halves draw on the same memory one after the other, and each gets an identity bound to
    // its own address.
    state.forward.init(memory, pNZTaps, pNZTapPos, nzTapsLen1);
    state.back.init(memory, pNZTaps + nzTapsLen1, backDelays, nzTapsLen2);
    state.forward.setPast(pDlyLine);
    // The caller's delay line has the past inputs first, as many as the longest forward delay,
    // then the past outputs, each part with the newest first.
    state.back.setPast(pDlyLine ? pDlyLine + state.forward.order() : nullptr);
    *ppState = &state;
    return zolOk;
}
ENTRY_WITH_CALLS(ZolResult, zolsIIRSparse_32f)(const float* pSrc, float* pDst, int len, IIRSparseState_32f* pState) {
    if (ZolResult bad = firstError(pointers(pState, pSrc, pDst), length(len))) return bad;
    if (!isKind(pState->forward.kind, pState) || !isKind(pState->back.kind, &pState->back)) return zolErrWrongObject;
    // Leaves the forward sums in pDst, where feedBack completes them in place. The feedback taps
    // are added, not subtracted, so their signs must suit that.
    filter(pState->forward, pSrc, pDst, size_t(len));
    feedBack(pState->back, pDst, size_t(len));
    return zolOk;
}
