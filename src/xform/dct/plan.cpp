// Sizes and set-up of plans for cosine transforms.
#include "xform/dct/plan.h"

#include <bit>

#include "core/checks.h"
#include "core/entry.h"
#include "xform/dct/even.h"

namespace dct {
namespace {

// The byte counts that size queries report, which are part of the interface. They are those of other methods: what a
// plan really holds is smaller.
struct Sizes { int64_t plan, init, work; };
constexpr int64_t slack = 64;  // for addresses that are no multiples of 64

template <class T> ZolResult sizesOf(int n, Sizes& sizes) {
    constexpr int64_t number = sizeof(T), head = 128 + slack;
    constexpr int largestPower = sizeof(T) == 4 ? 1 << 27 : 1 << 26, largest = largestPower / 4 - 1;
    const Method method = methodOf(n);
    int plan = 0, init = 0, work = 0;
    if (method == Method::straight) {
        sizes = {slack + (sizeof(T) == 4 ? 96 : 104), 0, 0};
    } else if (method == Method::fft) {
        if (n > largestPower) return zolErrBadLength;
        if (ZolResult bad = Fft<T>::getSize(std::countr_zero(unsigned(n)), scaleNone, hintNone, &plan, &init, &work))
            return bad;
        sizes = {plan + number * n + head, init ? init + slack : 0, work + number * n + slack};
    } else if (n <= largestFew<T>) {
        sizes = {4 * number * n + head, 0, number * n + slack};
    } else {
        if (n > largest) return zolErrBadLength;
        int64_t points = n % 2 ? n : n / 2;
        int order = std::bit_width(uint64_t(2 * points - 2));
        if (ZolResult bad = Fft<ComplexOf<T>>::getSize(order, scaleNone, hintNone, &plan, &init, &work)) return bad;
        int64_t length = int64_t(1) << order;
        sizes = {plan + 2 * number * (3 * points + length) + head, std::max(init, work) + slack,
                 work + 2 * number * length + slack};
    }
    return zolOk;
}

template <class T> ZolResult getSize(int n, int* planSize, int* initSize, int* bufferSize) {
    Sizes sizes;
    if (ZolResult bad = firstError(length(n), pointers(planSize, initSize, bufferSize))) return bad;
    if (ZolResult bad = sizesOf<T>(n, sizes)) return bad;
    *planSize = int(sizes.plan), *initSize = int(sizes.init), *bufferSize = int(sizes.work);
    return zolOk;
}

template <class T> void makeCosines(int n, T* table) {
    for (int i = 0; i < 4 * n; ++i)
        table[i] = i % (2 * n) == n ? 0 : T(q5_zolsCosOne(std::numbers::pi / 2 * double(i) / double(n)));
}

template <class T> void build(Plan<T>& plan, const Sizes& sizes, uint8_t* initBuffer) {
    const int n = plan.n;
    const Method method = methodOf(n);
    const bool few = method != Method::fft && n <= largestFew<T>;
    Memory memory(&plan + 1, few ? 16 : 64);
    if (method == Method::sums) {
        T* table = memory.take<T>(4 * size_t(n));
        makeCosines(n, table), plan.table = table;
        return;
    }
    if (method != Method::samples) {
        T* table = memory.take<T>(factorSize<T>(size_t(n)));
        makeFactors(size_t(n), table), plan.table = table;
    }
    if (method == Method::fft) {
        typename Fft<ComplexOf<T>>::Plan* fft;
        Fft<ComplexOf<T>>::init(&fft, std::countr_zero(unsigned(n)) - 1, scaleNone, hintNone, memory.take<uint8_t>(0), initBuffer);
        plan.fft = fft;
        return;
    }
    // What the transform may take: of the plan's memory, and of the buffer beside the data.
    const dft::Room room = {uint64_t(sizes.plan - slack) - sizeof plan, uint64_t(sizes.work - slack) - size_t(n + 1) * sizeof(T),
                            uint64_t(sizes.init - slack)};
    auto fill = [&](auto& transform) {
        // The roots for long transforms don't fit the buffer, but what is left of the plan's memory.
        alignas(64) T onStack[2 * largestFew<T>];
        bool fits = transform.scratchPoints() * 2 * sizeof(T) <= room.scratch;
        transform.fill(few ? onStack : fits ? aligned64<T>(initBuffer) : memory.take<T>(0));
    };
    if (method == Method::points) {
        auto* points = memory.take<dft::Transform<T>>(1);
        *points = dft::Transform<T>(n / 2, memory, room);
        fill(*points);
        plan.points = points;
    } else {
        auto* samples = memory.take<dft::RealTransform<T>>(1);
        *samples = dft::RealTransform<T>(n, memory, room);
        fill(*samples);
        plan.samples = samples;
    }
}

template <class P, class T = typename P::T> ZolResult init(P** address, int n, uint8_t* memory, uint8_t* initBuffer) {
    if (ZolResult bad = firstError(length(n), pointers(address, memory))) return bad;
    P* plan = aligned64<P>(memory);
    plan->id = 0;  // whatever stood here before, a failed call leaves no plan
    Sizes sizes;
    if (ZolResult bad = sizesOf<T>(n, sizes)) return bad;
    if (sizes.init && !initBuffer) return zolErrNullPointer;
    static_assert(sizeof(P) <= 96, "the smallest plans have no room for more");
    *plan = P{};
    plan->n = n, plan->needsBuffer = sizes.work;
    plan->first = T(1 / q5_zolsSqrtOne(double(n))), plan->gain = T(q5_zolsSqrtOne(2 / double(n)));
    if (methodOf(n) != Method::straight) build<T>(*plan, sizes, initBuffer);
    plan->id = P::kind;
    *address = plan;
    return zolOk;
}

}  // namespace
}  // namespace dct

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
