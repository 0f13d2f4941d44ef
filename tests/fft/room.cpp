// What plans of any length take, by their own numbers: never more than the sizes that they report. They are laid out
// here, but not filled, which is quick enough for many thousands of lengths.
#include <gtest/gtest.h>
#include <sys/mman.h>

#include "fft/dft/exported.h"
#include "xform/dct/plan.h"

namespace {

// Address space for the longest plan, of which little is ever touched.
struct Space {
    static constexpr size_t bytes = size_t(1) << 32;
    void* begin = mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    ~Space() { munmap(begin, bytes); }
};

// T: its numbers; tables: the memory that it was laid out in.
template <class T, class Transform>
void expectToFit(const Transform& transform, const Memory& tables, const dft::Room& room) {
    constexpr size_t point = 2 * sizeof(T);
    EXPECT_LE(tables.taken(), room.tables);
    EXPECT_LE(transform.workPoints() * point, room.work);
    EXPECT_LE(transform.scratchPoints() * point, room.scratch);
}
// Odd numbers of samples that aren't parted into rows go point by point, which several passes can't.
template <class T> void expectNoPasses(const dft::RealTransform<T>& samples, int n) {
    EXPECT_TRUE(n % 2 == 0 || samples.dataPlace() || !samples.workPoints());
}

template <class Plan, FftData data> void checkDft(int n, void* memory) {
    using T = typename Plan::T;
    const dft::Method method = dft::methodOf<T>(n, data);
    dft::Sizes sizes;
    if (method == dft::Method::fft || method == dft::Method::atOnce || dft::sizesOf<T>(n, data, sizes)) return;
    auto* plan = static_cast<Plan*>(memory);
    Memory tables(plan + 1);
    const dft::Room room = dft::roomOf<Plan>(sizes);
    plan->longer = {n, tables, room};
    expectToFit<T>(plan->longer, tables, room);
    if constexpr (data == FftData::real) expectNoPasses(plan->longer, n);
}

template <class T> void checkDct(int n, void* memory) {
    dct::Sizes sizes;
    if (dct::methodOf(n) < dct::Method::points || dct::sizesOf<T>(n, sizes)) return;
    auto* plan = new (memory) dct::Plan<T>{};
    plan->n = n;
    dft::Room room = dct::roomOf<T>(n, sizes);
    Memory tables = dct::layOut(*plan, room);
    // The data stand in the same buffer, partly in what the transform works with.
    room.work += size_t(n + 1) * sizeof(T);
    auto check = [&](const auto& transform) {
        constexpr size_t point = 2 * sizeof(T);
        // Where the buffer for Init is too small, the rest of the plan's memory serves.
        if (const size_t scratch = transform.scratchPoints() * point; scratch > room.scratch)
            tables.take<uint8_t>(scratch), room.scratch = scratch;
        expectToFit<T>(transform, tables, room);
        const size_t arrays = plan->points && !transform.dataPlace() ? 2 : 1;  // passes go to and fro between two
        EXPECT_LE(transform.dataPlace() * point + (arrays * size_t(n) + n % 2) * sizeof(T), room.work);
    };
    if (plan->points) check(*plan->points);
    else check(*plan->samples), expectNoPasses(*plan->samples, n);
}

TEST(Dft, PlansOfEveryLengthKeepToTheirSizes) {
    const Space space;
    ASSERT_NE(space.begin, MAP_FAILED);
    for (int n = 17; n < 1 << 27 && !HasFailure(); n += 1 + n / 1000) {
        SCOPED_TRACE(n);
        checkDft<DFTPlan_C_32fc, FftData::complex>(n, space.begin);
        checkDft<DFTPlan_C_64fc, FftData::complex>(n, space.begin);
        checkDft<DFTPlan_R_32f, FftData::real>(n, space.begin);
        checkDft<DFTPlan_R_64f, FftData::real>(n, space.begin);
        checkDct<float>(n, space.begin);
        checkDct<double>(n, space.begin);
    }
}

}  // namespace
