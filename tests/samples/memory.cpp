/*
 * Exercises the allocators of the signal library and some helpers of its core: processor features,
 * pointer alignment and denormal modes. Each element type has an allocator taking an int and one
 * taking an int64_t; one template checks both, while the refusals are checked by hand. The mode
 * test changes the control register of the thread and has to put it back.
 */
#include <gtest/gtest.h>
#include <xmmintrin.h>

#include "zolcore.h"
#include "zols.h"

namespace {

// Both allocations exist before the loop body runs, and each is freed in its own pass. Writing the
// last element touches the far end of the block.
template <class T> void allocates(T* (*allocate)(int), T* (*allocateLong)(int64_t)) {
    for (int len : {1, 7, 1000})
        for (T* p : {allocate(len), allocateLong(len)}) {
            ASSERT_NE(p, nullptr);
            EXPECT_EQ(reinterpret_cast<uintptr_t>(p) % 64, 0u);
            p[len - 1] = {};
            zolsFree(p);
        }
}
TEST(Memory, IsAlignedAndRefusedWhereItCannotBe) {
    allocates(zolsMalloc_8u, zolsMalloc_8u_L), allocates(zolsMalloc_8s, zolsMalloc_8s_L);
    allocates(zolsMalloc_16u, zolsMalloc_16u_L), allocates(zolsMalloc_16s, zolsMalloc_16s_L);
    allocates(zolsMalloc_32u, zolsMalloc_32u_L), allocates(zolsMalloc_32s, zolsMalloc_32s_L);
    allocates(zolsMalloc_64s, zolsMalloc_64s_L), allocates(zolsMalloc_32f, zolsMalloc_32f_L);
    allocates(zolsMalloc_64f, zolsMalloc_64f_L), allocates(zolsMalloc_8sc, zolsMalloc_8sc_L);
    allocates(zolsMalloc_16sc, zolsMalloc_16sc_L), allocates(zolsMalloc_32sc, zolsMalloc_32sc_L);
    allocates(zolsMalloc_64sc, zolsMalloc_64sc_L), allocates(zolsMalloc_32fc, zolsMalloc_32fc_L);
    allocates(zolsMalloc_64fc, zolsMalloc_64fc_L);
    EXPECT_EQ(zolsMalloc_8u(0), nullptr);
    EXPECT_EQ(zolsMalloc_64fc(-1), nullptr);
    EXPECT_EQ(zolsMalloc_16s(1 << 30), nullptr) << "2^31 bytes";
    EXPECT_EQ(zolsMalloc_64fc(1 << 27), nullptr) << "2^31 bytes";
    // Byte counts cut to 32 bits would leave just 16 here and the request would seem small; the
    // 64-bit case below wraps in the same way.
    EXPECT_EQ(zolsMalloc_64fc((1 << 28) + 1), nullptr) << "16 bytes more than 2^32";
    EXPECT_EQ(zolsMalloc_8u_L(0), nullptr);
    EXPECT_EQ(zolsMalloc_8u_L(INT64_MAX), nullptr);
    EXPECT_EQ(zolsMalloc_16s_L(INT64_MAX), nullptr);
    EXPECT_EQ(zolsMalloc_64fc_L((int64_t(1) << 60) + 1), nullptr) << "16 bytes more than 2^64";
    zolsFree(nullptr);
}

TEST(Memory, GivesMoreThanTwoGigabytes) {
    double* p = zolsMalloc_64f_L((int64_t(1) << 28) + 1);
    ASSERT_NE(p, nullptr);
    // This is the last element, starting exactly 2^31 bytes into the block.
    p[int64_t(1) << 28] = 1;
    zolsFree(p);
}

TEST(Core, KnowsTheProcessor) {
    EXPECT_EQ(ownGetFeature(1 << 6 | 1 << 7), 1) << "what this library is built for";
    EXPECT_EQ(ownGetFeature(uint64_t(1) << 63 | 1), 0);
}

TEST(Core, AlignsPointersAndSwitchesDenormalModes) {
    // Alignment rounds up and leaves aligned addresses alone; 64 bytes keep base + 32 inside the
    // block.
    char* base = static_cast<char*>(zolMalloc(64));
    EXPECT_EQ(zolAlignPtr(base, 32), base);
    EXPECT_EQ(zolAlignPtr(base + 1, 32), base + 32);
    zolFree(base);

    // before starts at 1 so that the 0 expected from the first call must really have been written.
    unsigned mode = _mm_getcsr(), before = 1;
    zolSetFlushToZero(1, &before);
    zolSetDenormAreZeros(1);
    EXPECT_EQ(before, 0u);
    // Bit 15 flushes results to zero and bit 6 treats denormal inputs as zeros.
    EXPECT_EQ(_mm_getcsr() & 0x8040, 0x8040u);
    zolSetFlushToZero(0, &before);
    zolSetFlushToZero(0, nullptr);
    zolSetDenormAreZeros(0);
    EXPECT_EQ(before, 1u);
    EXPECT_EQ(_mm_getcsr(), mode);
}

}  // namespace
