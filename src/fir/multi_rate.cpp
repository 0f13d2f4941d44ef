// Polyphase FIR filters between two sampling rates: each of the `up` outputs of an iteration has taps of its own, and
// its samples move on by `down` with every iteration. So samples are dealt out to `down` streams, where the outputs
// with the same taps are a sliding product.
#include "core/checks.h"
#include "core/entry.h"
#include "filter/slide.h"
#include "fir/history.h"
#include "fir/plan.h"
#include "fir/turn.h"

namespace {

// What a filter takes, in bytes. The sizes are part of the interface, and more than enough.
template <class Tap, class T> struct Needs {
    int64_t plan, buffer;

    Needs(int64_t taps, int64_t up, int64_t down) {
        constexpr int64_t sample = sizeof(T), tap = sizeof(Tap);
        const bool packed = !isComplex<T> && hasManyTaps(taps, up, down);
        const int64_t row = (taps + up - 1) / up, span = roundedUp(3 * down + taps, up);  // taps of an output, of four

        // Samples that a line holds: those of a row, and those that follow.
        const int64_t ofStream = (row + down - 1) / down, missing = roundedUp(ofStream, 4) - ofStream;
        const int64_t following = 4 * down * ((packed ? span / up : row) / (4 * down) + 1) + 1 + down * missing;
        const int64_t line = row + following + 1;

        const int64_t slots = isComplex<Tap> ? std::max(up * roundedUp(row, 2), span) : span;
        const int64_t table = (isComplex<Tap> ? 8 : 4) * sample * slots;  // of the taps, as outputs take them
        int64_t places, work, head;
        if (packed) {
            places = roundedUp(4 * up + 4, 16), work = sample * std::max<int64_t>(4 * span, 4096), head = 176;
        } else {
            places = 16 * up + 16, work = std::max(32 * slots, 4096 * sample);
            if constexpr (isComplex<T> && !isComplex<Tap>) {
                work += std::max(16 * up * roundedUp(2 * row, 16), up == 2 && down == 1 ? 64 * row + 192 : 0);
                head = 240;
            } else {
                head = sizeof(Part<T>) == 4 ? 160 : isComplex<T> ? 175 : 191;
            }
        }
        const int64_t state = head + roundedUp(tap * taps, 16) + table + places + work + roundedUp(sample * line, 16);
        plan = roundedUp(state, 64) + roundedUp(tap * taps, 64) + 191;
        buffer = roundedUp(32 * row, 128) + roundedUp(16 * line, 64) + 65599;
    }
    ZolResult check() const { return require(plan <= INT32_MAX && buffer <= INT32_MAX, zolErrStateTooLarge); }

private:
    // In the precision of the samples, as just this decides some sizes.
    static bool hasManyTaps(int64_t taps, int64_t up, int64_t down) {
        const Part<T> part = Part<T>(taps) / Part<T>(taps + 3 * down);
        return up == 1 ? part > 0.5 : part > 0.3;
    }
};

template <class Tap, class T> struct Plan : PlanHead {
    int32_t up, down;
    int32_t history;  // samples before a block; taps of a row
    int32_t most;     // iterations at a time
    // For each output of an iteration: its taps, those for the oldest samples first, their number, and the number of
    // the oldest sample, counted from the beginning of the history.
    const Tap* rows;
    const int32_t *count, *first;
    const int32_t* places;  // of each such sample among the streams

    static constexpr int32_t together = 4;  // outputs of an iteration that are formed before they are written

    // Iterations at a time: as many as the first-level cache holds, if the buffer has room for them.
    void divide(int64_t buffer) {
        const int64_t all = (buffer - 256) / int64_t(sizeof(T)), quick = 24576 / int64_t(sizeof(T)) / (up + down + 1);
        const int64_t fits = (all - tail() * down) / (down + together);
        most = int32_t(std::min(fits, std::max<int64_t>(quick / 32 * 32, 64)));
    }
    // Samples of a stream that are older than a block, and all. Samples begin at stream 0.
    int64_t tail() const { return (int64_t(history) + down - 1) / down; }
    int64_t room() const { return most + tail(); }
    // Where a sample stands, the oldest one of the history being number 0.
    int64_t place(int64_t number) const {
        const int64_t i = number + tail() * down - history;
        return i % down * room() + i / down;
    }
};

// Deals the samples of n iterations out to streams that are `room` apart.
template <class S, class T> void deal(const S* x, size_t n, size_t down, T* streams, size_t room) {
    if (down == 1) return toWorking(x, streams, n);
    if constexpr (std::is_same_v<S, T>) return turnOver(x, down, streams, room, n, down);
    for (size_t s = 0; s < down; ++s)
        for (size_t i = 0; i < n; ++i) toWorking(x + i * down + s, streams + s * room + i, 1);
}

template <class Tap, class T>
ZolResult init(const Tap* taps, int count, int up, int upPhase, int down, int downPhase, uint8_t* memory,
               ZolResult (*initOneRate)(const Tap*, int, FilterMethod, uint8_t*)) {
    if (ZolResult bad = firstError(
            require(count >= 1, zolErrBadTapCount), require(up >= 0 && down >= 0, zolErrBadRateFactor),
            require(upPhase >= 0 && upPhase < up && downPhase >= 0 && downPhase < down, zolErrBadRatePhase),
            pointers(taps, memory))) return bad;
    if (up == 1 && down == 1) return initOneRate(taps, count, methodAuto, memory);
    const Needs<Tap, T> needs(count, up, down);
    if (ZolResult bad = firstError(require(4 * uint64_t(down) * uint64_t(up) + uint64_t(downPhase) < INT32_MAX,
                                           zolErrTableOffsetOverflow),
                                   needs.check())) return bad;

    using P = Plan<Tap, T>;
    Memory pieces(memory);
    P& plan = *pieces.take<P>(1);
    const int64_t row = (int64_t(count) + up - 1) / up;
    Tap* const rows = pieces.take<Tap>(uint64_t(row * up));
    int32_t *const counts = pieces.take<int32_t>(uint64_t(up)), *const first = pieces.take<int32_t>(uint64_t(up)),
            *const places = pieces.take<int32_t>(uint64_t(row + down));
    plan = {{identity(planId<Tap, T>(Rates::two), &plan), count}, up, down, int32_t(row), 0, rows, counts, first,
            places};
    plan.divide(needs.buffer);
    for (int64_t p = 0; p < up; ++p) {
        // The output's place among samples and zeros, seen from sample 0; the oldest sample that a tap meets; that tap.
        const int64_t at = p * down + downPhase - upPhase, early = at - count + 1,
                      oldest = early > 0 ? (early + up - 1) / up : -(-early / up);
        int64_t tap = at - oldest * up, n = 0;
        for (; tap >= 0; tap -= up) rows[p * row + n++] = anywhere(taps)[size_t(tap)];
        counts[p] = int32_t(n), first[p] = int32_t(row + oldest);
    }
    for (int64_t i = 0; i < row + down; ++i) places[i] = int32_t(plan.place(i));
    return zolOk;
}

template <class Tap, class T, class S>
void filter(const S* x, S* y, size_t n, const Plan<Tap, T>& plan, const S* past, S* next, uint8_t* buffer) {
    const size_t up = size_t(plan.up), down = size_t(plan.down), history = size_t(plan.history),
                 tail = size_t(plan.tail()), room = size_t(plan.room()), most = size_t(plan.most);
    Memory memory(buffer);
    T *const streams = memory.take<T>(down * room), *const out = memory.take<T>(most * plan.together);
    for (size_t i = 0; i < history; ++i) readHistory(past ? past + i : past, streams + plan.places[i], 1);
    writeHistory(past, x, n * down, next, history);
    if (x == y && up > down) {  // at the end of the destination, outputs never catch up with them
        x = y + n * (up - down);
        move(y, y + n * (up - down), n * down);
    }

    for (size_t some; n; n -= some, x += some * down, y += some * up) {
        some = std::min(n, most);
        deal(x, some, down, streams + tail, room);
        auto form = [&](size_t p, T* to, size_t n) {
            const Listed places{plan.places + plan.first[p]};
            slide(plan.rows + p * history, size_t(plan.count[p]), places, streams, to, n);
        };
        size_t p = 0;
        if constexpr (std::is_same_v<S, T>)
            if (up == 1) form(p++, y, some);  // nothing to put together
        for (size_t group; p < up; p += group) {
            group = std::min<size_t>(up - p, plan.together);
            S* const results = reinterpret_cast<S*>(out);
            for (size_t i = 0; i < group; ++i) {
                form(p + i, out + i * most, some);
                fromWorking(out + i * most, results + i * most, some);
            }
            turnOver(results, most, y + p, up, group, some);
        }
        if (n > some)
            for (size_t s = 0; s < down; ++s) move(streams + s * room + some, streams + s * room, tail);
    }
}

template <class Tap, class T, class S, class Opaque, class OneRate>
ZolResult run(const S* x, S* y, int n, const Opaque* memory, const S* past, S* next, uint8_t* buffer,
              ZolResult (*oneRate)(const S*, S*, int, const OneRate*, const S*, S*, uint8_t*)) {
    if (ZolResult bad = firstError(pointers(memory, x, y, buffer), length(n))) return bad;
    const PlanHead& head = *planIn<const PlanHead>(memory);
    if (isKind(planId<Tap, T>(Rates::one), &head)) {  // its delay line has a sample less
        const bool any = head.taps > 1;
        const ZolResult result = oneRate(x, y, n, reinterpret_cast<const OneRate*>(memory), past ? past + any : past,
                                         next ? next + any : next, buffer);
        if (next && any) copy(next + 1, next, 1);
        return result;
    }
    if (!isKind(planId<Tap, T>(Rates::two), &head)) return zolErrWrongObject;
    filter(x, y, size_t(n), static_cast<const Plan<Tap, T>&>(head), past, next, buffer);
    return zolOk;
}

template <class Tap, class T = Tap> ZolResult getSize(int taps, int up, int down, int* planSize, int* bufferSize) {
    if (up == 0 || down == 0) return zolErrBadRateFactor;
    const Needs<Tap, T> needs(taps, up, down);
    if (ZolResult bad = needs.check()) return bad;
    *planSize = int(needs.plan), *bufferSize = int(needs.buffer);
    return zolOk;
}
ZolResult sizeArguments(int taps, int up, int down, int* planSize, int* bufferSize) {
    return firstError(require(taps >= 1, zolErrBadTapCount), require(up >= 0 && down >= 0, zolErrBadRateFactor),
                      pointers(planSize, bufferSize));
}

}  // namespace

ENTRY_WITH_CALLS(ZolResult, zolsFIRMRGetSize)
(int tapsLen, int up, int down, DataType dataType, int* pSpecSize, int* pBufSize) {
    if (ZolResult bad = sizeArguments(tapsLen, up, down, pSpecSize, pBufSize)) return bad;
    if (up == 1 && down == 1) return zolsFIRSRGetSize(tapsLen, dataType, pSpecSize, pBufSize);
    switch (dataType) {
        case dt32f: return getSize<float>(tapsLen, up, down, pSpecSize, pBufSize);
        case dt64f: return getSize<double>(tapsLen, up, down, pSpecSize, pBufSize);
        case dt32fc: return getSize<Cplx32f>(tapsLen, up, down, pSpecSize, pBufSize);
        case dt64fc: return getSize<Cplx64f>(tapsLen, up, down, pSpecSize, pBufSize);
        default: return zolErrBadDataType;
    }
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRMRGetSize32f_32fc)
(int tapsLen, int up, int down, int* pSpecSize, int* pBufSize) {
    if (ZolResult bad = sizeArguments(tapsLen, up, down, pSpecSize, pBufSize)) return bad;
    if (up == 1 && down == 1) return zolsFIRSRGetSize32f_32fc(tapsLen, pSpecSize, pBufSize);
    return getSize<float, Cplx32f>(tapsLen, up, down, pSpecSize, pBufSize);
}

#define FIR_INIT(name, Tap, T, oneRate)                                                                               \
    ENTRY_WITH_CALLS(ZolResult, name)(const Tap* pTaps, int tapsLen, int up, int upPhase, int down, int downPhase,    \
                                      uint8_t* pSpec) {                                                               \
        return init<Tap, T>(pTaps, tapsLen, up, upPhase, down, downPhase, pSpec, oneRate);                            \
    }
FIR_INIT(zolsFIRMRInit_32f, float, float, zolsFIRSRInit_32f)
FIR_INIT(zolsFIRMRInit_64f, double, double, zolsFIRSRInit_64f)
FIR_INIT(zolsFIRMRInit_32fc, Cplx32f, Cplx32f, zolsFIRSRInit_32fc)
FIR_INIT(zolsFIRMRInit_64fc, Cplx64f, Cplx64f, zolsFIRSRInit_64fc)
FIR_INIT(zolsFIRMRInit32f_32fc, float, Cplx32f, zolsFIRSRInit32f_32fc)

// Samples of S, worked on as T.
#define FIR(name, Opaque, Tap, T, S, oneRate)                                                                         \
    ENTRY_WITH_CALLS(ZolResult, name)(const S* pSrc, S* pDst, int numIters, const Opaque* pSpec, const S* pDlySrc,    \
                                      S* pDlyDst, uint8_t* pBuf) {                                                    \
        return run<Tap, T>(pSrc, pDst, numIters, pSpec, pDlySrc, pDlyDst, pBuf, oneRate);                             \
    }
FIR(zolsFIRMR_32f, FIRMRPlan_32f, float, float, float, zolsFIRSR_32f)
FIR(zolsFIRMR_64f, FIRMRPlan_64f, double, double, double, zolsFIRSR_64f)
FIR(zolsFIRMR_32fc, FIRMRPlan_32fc, Cplx32f, Cplx32f, Cplx32f, zolsFIRSR_32fc)
FIR(zolsFIRMR_64fc, FIRMRPlan_64fc, Cplx64f, Cplx64f, Cplx64f, zolsFIRSR_64fc)
FIR(zolsFIRMR32f_32fc, FIRMRPlan32f_32fc, float, Cplx32f, Cplx32f, zolsFIRSR32f_32fc)
FIR(zolsFIRMR_16s, FIRMRPlan_32f, float, float, int16_t, zolsFIRSR_16s)
FIR(zolsFIRMR_16sc, FIRMRPlan_32fc, Cplx32f, Cplx32f, Cplx16s, zolsFIRSR_16sc)
