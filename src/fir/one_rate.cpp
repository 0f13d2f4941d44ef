// FIR filters: every output is a sum of the last samples, product by product or by FFT.
#include <bit>

#include "core/checks.h"
#include "core/entry.h"
#include "filter/fft_filter.h"
#include "filter/slide.h"
#include "fir/history.h"
#include "fir/plan.h"

namespace {

// Real taps filter complex samples as two real signals in one: transforms see all parts, and taps with zeros between.
template <class Tap, class T> constexpr int spread = sizeof(T) / sizeof(Tap);

// What a filter of so many taps takes, in bytes. The sizes of plan and buffer are part of the interface; there is room
// for several copies of the taps.
template <class Tap, class T> struct Needs {
    // The transform has 2^order points, more than twice the taps as transforms see them and at
    // most four times. For 64 float taps on float samples bit_width gives 7, so order is 8 and
    // there are 256 points; 63 taps get 128.
    int order, fftPlan = 0, scratch = 0, work = 0;
    int64_t block, tapRoom, plan = 0, buffer = 0;

    explicit Needs(int64_t taps)
        : order(std::bit_width(uint64_t(spread<Tap, T> * taps)) + 1), block(int64_t(sizeof(Tap)) << order),
          tapRoom(std::is_same_v<Tap, float>    ? 16 * ((taps + 6) & ~3)
                  : std::is_same_v<Tap, double> ? roundedUp(16 * ((taps + 2) & ~1), 64)
                                                : roundedUp(32 * taps, 64)) {
        // A failure here leaves `plan` at 0, and check() turns that into an error, as a
        // constructor has no result to return.
        if (Fft<Tap>::getSize(order, scaleInvByN, hintNone, &fftPlan, &scratch, &work)) return;
        constexpr int64_t sample = sizeof(T);
        // At most 63 bytes go to reaching a multiple of 64, and 128 to the Plan: 191. The rest
        // follows init's layout. Its last piece serves first to set up the transform and then to
        // run it on the taps, so the larger need decides.
        plan = 191 + tapRoom + fftPlan + block + std::max(scratch, work);
        // By FFT, a filter takes the window, a block and `work` from here. The integer filter
        // takes its history and two blocks of 8192 bytes instead, which the 32768 cover.
        buffer = roundedUp(2 * taps * sample, 64) + roundedUp((2 * taps - 2) * sample, 64) + 32768 + block + work;
    }
    ZolResult check() const {
        return require(plan && plan <= INT32_MAX && buffer <= INT32_MAX, zolErrStateTooLarge);
    }
};

template <class Tap, class T = Tap> ZolResult getSize(int taps, int* planSize, int* bufferSize) {
    const Needs<Tap, T> needs(taps);
    if (ZolResult bad = needs.check()) return bad;
    *planSize = int(needs.plan), *bufferSize = int(needs.buffer);
    return zolOk;
}

// Lengths from which transforms take over.
struct Threshold { int taps; size_t samples; };
// Both numbers must be reached: with methodAuto, 64 float taps filter 127 float samples directly
// and 128 by FFT.
template <class Tap, class T> constexpr Threshold threshold =
    isComplex<Tap> ? Threshold{18, 256} : isComplex<T> ? Threshold{64, 256} : Threshold{sizeof(T) == 4 ? 64 : 38, 128};
constexpr int tooFewTaps = 3;  // for transforms, even if the caller asks for them

// The plan holds addresses of arrays that lie behind it in the caller's memory, so its bytes can't
// be copied elsewhere and used there.
template <class Tap, class T> struct Plan : PlanHead {
    FilterMethod method;
    const Tap* reversed;  // for the oldest sample first
    // Stays empty when init prepares no transform, which is for methodDirect or at most tooFewTaps
    // taps. byFft refuses in just these cases, so the two conditions must change together.
    FftFilter<Tap> fft;

    // Products that take no longer than another block of transforms.
    size_t asLongAsABlock() const { return size_t(fft.n) * (isComplex<T> ? 8 : 16); }
    bool byFft(size_t n) const {
        if (taps <= tooFewTaps || method == methodDirect) return false;
        return method == methodFFT || (taps >= threshold<Tap, T>.taps && n >= threshold<Tap, T>.samples);
    }
};

// Writes the plan's head last: if a transform can't be set up or run, the function returns before
// the memory gets its identity.
template <class Tap, class T> ZolResult init(const Tap* taps, int count, FilterMethod method, uint8_t* memory) {
    if (ZolResult bad = firstError(length(count), pointers(taps, memory),
                                   require(method >= methodAuto && method <= methodFFT, zolErrBadMethod))) return bad;
    const Needs<Tap, T> needs(count);
    if (ZolResult bad = needs.check()) return bad;

    using P = Plan<Tap, T>;
    // The 128 is also the distance to the spectrum below and a part of the 191 in Needs. A larger
    // Plan would run into its own spectrum.
    static_assert(sizeof(P) <= 128);
    P* plan = planIn<P>(memory);
    Tap* const spectrum = reinterpret_cast<Tap*>(reinterpret_cast<uint8_t*>(plan) + 128);
    Tap* const reversed = spectrum + (ptrdiff_t(1) << needs.order);
    uint8_t* const fftPlan = reinterpret_cast<uint8_t*>(reversed) + needs.tapRoom;
    uint8_t* const scratch = fftPlan + needs.fftPlan;

    const size_t n = size_t(count);
    // Reversed, a sliding product can walk taps and samples upwards together: taps {a, b, c}
    // become {c, b, a}, and c meets the oldest sample.
    for (size_t i = 0; i < n; ++i) reversed[n - 1 - i] = anywhere(taps)[i];
    FftFilter<Tap> fft{};
    if (method != methodDirect && count > tooFewTaps) {
        constexpr ptrdiff_t apart = spread<Tap, T>;
        // With the zeros between them, 64 real taps for complex samples span 2 * 63 + 1 = 127
        // places, in a block of 512.
        const ptrdiff_t block = ptrdiff_t(1) << needs.order, all = apart * (count - 1) + 1;
        typename Fft<Tap>::Plan* transform;
        if (ZolResult bad = Fft<Tap>::init(&transform, needs.order, scaleInvByN, hintNone, fftPlan, scratch))
            return bad;
        // Clears the padding and also the places between spread taps. Real parts lie an even
        // distance from each other, so an odd place that isn't zero would mix real and imaginary
        // parts.
        zero(spectrum, size_t(block));
        for (ptrdiff_t i = 0; i < count; ++i) spectrum[apart * i] = anywhere(taps)[size_t(i)];
        FftFilter<Tap>::turnBack(spectrum, all, block);
        // The transform replaces the taps in place; direct products, which a plan with a transform
        // still needs for short inputs and leftovers, use `reversed`.
        if (ZolResult bad = Fft<Tap>::forward(spectrum, spectrum, transform, scratch)) return bad;
        fft = {transform, spectrum, block, all};
    }
    *plan = {{identity(planId<Tap, T>(Rates::one), plan), count}, method, reversed, fft};
    return zolOk;
}

// y[i] = sum of taps[j] x[i + j], last outputs first: y may be x or begin behind it.
template <class Tap, class T> void slideFromEnd(const Tap* taps, size_t count, const T* x, T* y, size_t n) {
    constexpr size_t tile = slideAtOnce<T>;
    // Outputs beyond the last whole tile come first, then the tiles from back to front. For 2 *
    // tile + 3 outputs that is 3, tile, tile. An output at or behind its first sample thus
    // overwrites only what the outputs still to come don't read.
    size_t i = n / tile * tile;
    slide(taps, count, Every<1>(), x + i, y + i, n - i);
    while (i) i -= tile, slide(taps, count, Every<1>(), x + i, y + i, tile);
}

// Samples as transforms see them.
template <class Tap, class T> auto* seen(T* x) {
    if constexpr (spread<Tap, T> == 1) return x;
    else return parts(x);
}

// `past` has the samples before x. In place, each block is replaced when those behind it are done.
template <class Tap, class T>
ZolResult filterByFft(const T* x, T* y, size_t n, const Plan<Tap, T>& plan, const T* past, Memory memory) {
    constexpr ptrdiff_t apart = spread<Tap, T>;
    const FftFilter<Tap>& fft = plan.fft;
    // New samples per block: 64 float taps with 256 points give 256 - 64 + 1 = 193. Complex
    // samples give (512 - 127 + 1) / 2 = 193 too. It always exceeds the number of taps.
    const size_t taps = size_t(plan.taps), reach = taps - 1, inBlock = size_t((fft.n - fft.taps + 1) / apart);
    // A short leftover is cheaper directly. With 64 float taps, 1000 samples leave 1000 % 193 =
    // 35, and 35 * 64 = 2240 is less than 256 * 16 = 4096. It must go before the blocks, which in
    // place would overwrite the `reach` samples it looks back on. At least one whole block
    // precedes it, so these lie within x.
    if (const size_t rest = n % inBlock; n > inBlock && rest * taps < plan.asLongAsABlock()) {
        n -= rest;
        slideFromEnd(plan.reversed, taps, x + n - reach, y + n, rest);
    }

    Tap* const block = memory.take<Tap>(uint64_t(fft.n));
    // Takes no bytes, just the address behind the block: what is left of the buffer is the work
    // area.
    uint8_t* const work = memory.take<uint8_t>(0);
    const ptrdiff_t end = apart * ptrdiff_t(n), step = apart * ptrdiff_t(inBlock);
    // The last member points just behind the history, where sample 0 would follow it.
    const Signal<Tap> signal{seen<Tap>(x), end, seen<Tap>(past + reach)};
    Tap* const to = seen<Tap>(y);
    if (x != y) return fft.run(signal, 0, to, end, block, work);
    // Starts at the last block, which may be short: with step 193 and end 1100 it begins at 965
    // and has 135 outputs. Going forwards, a block would find the samples before it already
    // replaced by outputs.
    for (ptrdiff_t i = (end - 1) / step * step; i >= 0; i -= step)
        if (ZolResult bad = fft.run(signal, i, to + i, std::min(step, end - i), block, work)) return bad;
    return zolOk;
}

// The first `reach` outputs need history and come from the window, where past and new samples
// adjoin; the others read x itself. With 5 taps and 100 samples, outputs 4 to 99 come from x and 0
// to 3 from the window. With 2 samples, both come from the window.
template <class Tap, class T>
ZolResult filter(const T* x, T* y, size_t n, const Plan<Tap, T>& plan, const T* past, T* next, uint8_t* buffer) {
    const size_t taps = size_t(plan.taps), reach = taps - 1, first = std::min(reach, n);
    Memory memory(buffer);
    T* const window = memory.take<T>(2 * taps);
    readHistory(past, window, reach);
    // Comes after `past` is read, as `next` may be the same array, and before any output, as y may
    // be x.
    writeHistory(past, x, n, next, reach);
    if (plan.byFft(n)) return filterByFft(x, y, n, plan, window, memory);
    // Saved before y is written: in place, the outputs below replace these samples, and the last
    // slide still needs them.
    copy(x, window + reach, first);
    slideFromEnd(plan.reversed, taps, x, y + first, n - first);
    slide(plan.reversed, taps, Every<1>(), window, y, first);
    return zolOk;
}

// Integers are filtered as floats, a block after the other, always directly.
template <class Tap, class T, class S>
ZolResult filter(const S* x, S* y, size_t n, const Plan<Tap, T>& plan, const S* past, S* next, uint8_t* buffer) {
    // 2048 floats or 1024 complex samples.
    constexpr size_t block = 8192 / sizeof(T);
    const size_t taps = size_t(plan.taps), reach = taps - 1;
    Memory memory(buffer);
    T *const window = memory.take<T>(reach + block), *const out = memory.take<T>(block);
    readHistory(past, window, reach);
    writeHistory(past, x, n, next, reach);
    for (size_t some; n; n -= some, x += some, y += some) {
        some = std::min(n, block);
        // The whole block is converted before any of its outputs is stored, so y may be x.
        toWorking(x, window + reach, some);
        slide(plan.reversed, taps, Every<1>(), window, out, some);
        fromWorking(out, y, some);
        // The newest `reach` samples become the history of the next block. This also holds for a
        // block shorter than `reach`: part of the old history then moves down with it.
        move(window + some, window, reach);
    }
    return zolOk;
}

template <class Tap, class T, class S, class Opaque>
ZolResult run(const S* x, S* y, int n, const Opaque* memory, const S* past, S* next, uint8_t* buffer) {
    if (ZolResult bad = firstError(pointers(memory, x, y, buffer), length(n))) return bad;
    // Finds the plan by the same rounding as init, so the caller has to pass the address that init
    // got.
    const auto& plan = *planIn<const Plan<Tap, T>>(memory);
    // The identifier depends on Tap and T but not on S, so the 16-bit filters accept the plans
    // made for floats.
    if (!isKind(planId<Tap, T>(Rates::one), &plan)) return zolErrWrongObject;
    return filter(x, y, size_t(n), plan, past, next, buffer);
}

}  // namespace

ENTRY_WITH_CALLS(ZolResult, zolsFIRSRGetSize)(int tapsLen, DataType dataType, int* pSpecSize, int* pBufSize) {
    // Pointers are checked only once the type is known, so an unknown data type is reported even
    // if pointers are null.
    auto ask = [=](ZolResult (*query)(int, int*, int*)) {
        const ZolResult bad = pointers(pSpecSize, pBufSize);
        return bad ? bad : query(tapsLen, pSpecSize, pBufSize);
    };
    if (ZolResult bad = length(tapsLen)) return bad;
    switch (dataType) {
        case dt32f: return ask(getSize<float>);
        case dt64f: return ask(getSize<double>);
        case dt32fc: return ask(getSize<Cplx32f>);
        case dt64fc: return ask(getSize<Cplx64f>);
        default: return zolErrBadDataType;
    }
}
ENTRY_WITH_CALLS(ZolResult, zolsFIRSRGetSize32f_32fc)(int tapsLen, int* pSpecSize, int* pBufSize) {
    if (ZolResult bad = firstError(length(tapsLen), pointers(pSpecSize, pBufSize))) return bad;
    return getSize<float, Cplx32f>(tapsLen, pSpecSize, pBufSize);
}

// There is no 16-bit variant: those filters run with the float and Cplx32f plans.
#define FIR_INIT(name, Tap, T)                                                                                        \
    ENTRY_WITH_CALLS(ZolResult, name)(const Tap* pTaps, int tapsLen, FilterMethod algType, uint8_t* pSpec) {          \
        return init<Tap, T>(pTaps, tapsLen, algType, pSpec);                                                          \
    }
FIR_INIT(zolsFIRSRInit_32f, float, float)
FIR_INIT(zolsFIRSRInit_64f, double, double)
FIR_INIT(zolsFIRSRInit_32fc, Cplx32f, Cplx32f)
FIR_INIT(zolsFIRSRInit_64fc, Cplx64f, Cplx64f)
FIR_INIT(zolsFIRSRInit32f_32fc, float, Cplx32f)

// Samples of S, worked on as T.
#define FIR(name, Opaque, Tap, T, S)                                                                                  \
    ENTRY_WITH_CALLS(ZolResult, name)(const S* pSrc, S* pDst, int numIters, const Opaque* pSpec, const S* pDlySrc,    \
                                      S* pDlyDst, uint8_t* pBuf) {                                                    \
        return run<Tap, T>(pSrc, pDst, numIters, pSpec, pDlySrc, pDlyDst, pBuf);                                      \
    }
FIR(zolsFIRSR_32f, FIRSRPlan_32f, float, float, float)
FIR(zolsFIRSR_64f, FIRSRPlan_64f, double, double, double)
FIR(zolsFIRSR_32fc, FIRSRPlan_32fc, Cplx32f, Cplx32f, Cplx32f)
FIR(zolsFIRSR_64fc, FIRSRPlan_64fc, Cplx64f, Cplx64f, Cplx64f)
FIR(zolsFIRSR32f_32fc, FIRSRPlan32f_32fc, float, Cplx32f, Cplx32f)
FIR(zolsFIRSR_16s, FIRSRPlan_32f, float, float, int16_t)
FIR(zolsFIRSR_16sc, FIRSRPlan_32fc, Cplx32f, Cplx32f, Cplx16s)
