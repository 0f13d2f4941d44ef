// Sizes and set-up of plans for cosine transforms.
#include "xform/dct/plan.h"

#include <bit>

#include "core/checks.h"
#include "core/entry.h"
#include "xform/dct/even.h"

namespace dct {

// Sizes, lays out and fills the plans that the cosine transforms read. Size queries and init both
// go through sizesOf, so a length that one refuses is refused by the other with the same code.
// init aligns the plan within the caller's memory; build then has layOut place the tables and the
// inner transform behind it and fills them, within the room that the reported sizes leave. The
// plan's identity is written after all that, so the order of steps in init matters.
template <class T> ZolResult sizesOf(int n, Sizes& sizes) {
    constexpr int64_t number = sizeof(T), slack = 64, head = 128 + slack;
    constexpr int largestPower = sizeof(T) == 4 ? 1 << 27 : 1 << 26, largest = largestPower / 4 - 1;
    const Method method = methodOf(n);
    int plan = 0, init = 0, work = 0;
    if (method == Method::straight) {
        sizes = {slack + (sizeof(T) == 4 ? 96 : 104), 0, 0};
    } else if (method == Method::fft) {
        if (n > largestPower) return zolErrBadLength;
        // Sized as a real transform of n points, although layOut places a complex one of n/2.
        if (ZolResult bad = Fft<T>::getSize(std::countr_zero(unsigned(n)), scaleNone, hintNone, &plan, &init, &work))
            return bad;
        // If the transform needs no Init buffer, the query reports 0 instead of the bare slack,
        // and init then accepts a null one.
        sizes = {plan + number * n + head, init ? init + slack : 0, work + number * n + slack};
    } else if (n <= largestFew<T>) {
        // For 15 floats this gives 4 * 4 * 15 + 192 = 432 bytes, of which the table of cosines
        // takes 240.
        sizes = {4 * number * n + head, 0, number * n + slack};
    } else {
        if (n > largest) return zolErrBadLength;
        int64_t points = n % 2 ? n : n / 2;
        // The order of the smallest power of two that holds 2 * points - 1. For n = 50 there are
        // 25 points, bit_width(48) is 6, and the length 64 covers 49.
        int order = std::bit_width(uint64_t(2 * points - 2));
        if (ZolResult bad = Fft<ComplexOf<T>>::getSize(order, scaleNone, hintNone, &plan, &init, &work)) return bad;
        int64_t length = int64_t(1) << order;
        sizes = {plan + 2 * number * (3 * points + length) + head, std::max(init, work) + slack,
                 work + 2 * number * length + slack};
    }
    return zolOk;
}
template ZolResult sizesOf<float>(int n, Sizes& sizes);
template ZolResult sizesOf<double>(int n, Sizes& sizes);

template <class T> Memory layOut(Plan<T>& plan, const dft::Room& room) {
    const int n = plan.n;
    const Method method = methodOf(n);
    Memory memory(&plan + 1, method != Method::fft && n <= largestFew<T> ? 16 : 64);
    if (method == Method::sums) plan.table = memory.take<T>(4 * size_t(n));
    else if (method != Method::samples) plan.table = memory.take<T>(factorSize<T>(size_t(n)));
    if (method == Method::fft) {
        using Points = Fft<ComplexOf<T>>;
        int size, initSize, workSize;
        // Two numbers make one complex point, so the order is one less than that of n: n = 64 asks
        // for order 5, which is 32 points.
        Points::getSize(std::countr_zero(unsigned(n)) - 1, scaleNone, hintNone, &size, &initSize, &workSize);
        plan.fft = reinterpret_cast<typename Points::Plan*>(memory.take<uint8_t>(size_t(size)));
    } else if (method == Method::points) {
        plan.points = memory.take<dft::Transform<T>>(1);
        *plan.points = {n / 2, memory, room};
    } else if (method == Method::samples) {
        plan.samples = memory.take<dft::RealTransform<T>>(1);
        *plan.samples = {n, memory, room};
    }
    // The caller needs this remainder: build lends it as scratch when the Init buffer is too
    // small.
    return memory;
}
template Memory layOut(Plan<float>& plan, const dft::Room& room);
template Memory layOut(Plan<double>& plan, const dft::Room& room);

namespace {

template <class T> ZolResult getSize(int n, int* planSize, int* initSize, int* bufferSize) {
    Sizes sizes;
    if (ZolResult bad = firstError(length(n), pointers(planSize, initSize, bufferSize))) return bad;
    // Errors return before the first write, so a failed query leaves the three results as they
    // were.
    if (ZolResult bad = sizesOf<T>(n, sizes)) return bad;
    *planSize = int(sizes.plan), *initSize = int(sizes.init), *bufferSize = int(sizes.work);
    return zolOk;
}

// At i = n and 3n the angle is an odd multiple of π/2, which has no exact double, so the computed
// cosine would be a tiny number instead of 0. For n = 3 these are entries 3 and 9 of 12.
template <class T> void makeCosines(int n, T* table) {
    for (int i = 0; i < 4 * n; ++i)
        table[i] = i % (2 * n) == n ? 0 : T(q5_zolsCosOne(std::numbers::pi / 2 * double(i) / double(n)));
}

// Has the pointers set first, then fills what they point to. The tests for null below rely on init
// having cleared the plan, because layOut sets just the pointers that the method needs.
template <class T> void build(Plan<T>& plan, const dft::Room& room, uint8_t* initBuffer) {
    const int n = plan.n;
    Memory rest = layOut(plan, room);
    if (methodOf(n) == Method::sums) return makeCosines(n, plan.table);
    if (plan.table) makeFactors(size_t(n), plan.table);
    if (plan.fft) {
        // plan.fft goes in twice: by address, to receive the plan, and by value, as the memory to
        // build it in.
        Fft<ComplexOf<T>>::init(&plan.fft, std::countr_zero(unsigned(n)) - 1, scaleNone, hintNone,
                                reinterpret_cast<uint8_t*>(plan.fft), initBuffer);
        return;
    }
    auto fill = [&](auto& transform) {
        // The roots for long transforms don't fit the buffer, but what is left of the plan's memory.
        alignas(64) T onStack[scratchOfFew<T>];
        bool fits = transform.scratchPoints() * 2 * sizeof(T) <= room.scratch;
        // Up to largestFew the reported Init size is 0, so initBuffer may be null here and the
        // stack has to serve.
        transform.fill(n <= largestFew<T> ? onStack : fits ? aligned64<T>(initBuffer) : rest.take<T>(0));
    };
    if (plan.points) fill(*plan.points);
    else fill(*plan.samples);
}

template <class P, class T = typename P::T> ZolResult init(P** address, int n, uint8_t* memory, uint8_t* initBuffer) {
    if (ZolResult bad = firstError(length(n), pointers(address, memory))) return bad;
    P* plan = aligned64<P>(memory);
    plan->id = {};  // whatever stood here before, a failed call leaves no plan
    Sizes sizes;
    if (ZolResult bad = sizesOf<T>(n, sizes)) return bad;
    if (sizes.init && !initBuffer) return zolErrNullPointer;
    static_assert(sizeof(P) <= 96, "the smallest plans have no room for more");
    *plan = P{};
    // Any work size but 0 makes this true; straight lengths report 0 and so run with a null
    // buffer.
    plan->n = n, plan->needsBuffer = sizes.work;
    plan->first = T(1 / q5_zolsSqrtOne(double(n))), plan->gain = T(q5_zolsSqrtOne(2 / double(n)));
    if (methodOf(n) != Method::straight) build<T>(*plan, roomOf<T>(n, sizes), initBuffer);
    // A straight plan has no pointers into its own memory, and no address goes into its identity.
    plan->id = identity(P::kind, methodOf(n) == Method::straight ? nullptr : plan);
    *address = plan;
    return zolOk;
}

}  // namespace
}  // namespace dct

// The hints are unnamed because nothing depends on them: the inner transforms get hintNone.
#define DCT_PLAN(getSizeName, initName, Plan)                                                                          \
    ENTRY_WITH_CALLS(ZolResult, getSizeName)(int len, AlgHint, int* pSpecSize, int* pInitBufSize, int* pWorkBufSize) { \
        return dct::getSize<Plan::T>(len, pSpecSize, pInitBufSize, pWorkBufSize);                                      \
    }                                                                                                                  \
    ENTRY_WITH_CALLS(ZolResult, initName)(Plan** ppPlan, int len, AlgHint, uint8_t* pSpecMem, uint8_t* pInitBuf) {     \
        return dct::init(ppPlan, len, pSpecMem, pInitBuf);                                                             \
    }
DCT_PLAN(zolsDCTFwdGetSize_32f, zolsDCTFwdInit_32f, DCTFwdPlan_32f)
DCT_PLAN(zolsDCTInvGetSize_32f, zolsDCTInvInit_32f, DCTInvPlan_32f)
DCT_PLAN(zolsDCTFwdGetSize_64f, zolsDCTFwdInit_64f, DCTFwdPlan_64f)
DCT_PLAN(zolsDCTInvGetSize_64f, zolsDCTInvInit_64f, DCTInvPlan_64f)
