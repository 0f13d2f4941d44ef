#include <gtest/gtest.h>
#include <xmmintrin.h>

#include "zolcore.h"
#include "zols.h"

namespace {

TEST(Memory, IsAlignedAndRefusedWhereItCannotBe) {
    for (int len : {1, 7, 1000}) {
        Cplx64f* p = zolsMalloc_64fc(len);
        ASSERT_NE(p, nullptr);
        EXPECT_EQ(reinterpret_cast<uintptr_t>(p) % 64, 0u);
        p[len - 1] = {1, 2};
        zolsFree(p);
    }
    EXPECT_EQ(zolsMalloc_8u(0), nullptr);
    EXPECT_EQ(zolsMalloc_64fc(-1), nullptr);
    EXPECT_EQ(zolsMalloc_16s(1 << 30), nullptr) << "2^31 bytes";
    EXPECT_EQ(zolsMalloc_64fc(1 << 27), nullptr) << "2^31 bytes";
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
    p[int64_t(1) << 28] = 1;
    zolsFree(p);
}

TEST(Core, KnowsTheProcessor) {
    EXPECT_EQ(ownGetFeature(1 << 6 | 1 << 7), 1) << "what this library is built for";
    EXPECT_EQ(ownGetFeature(uint64_t(1) << 63 | 1), 0);
}

TEST(Core, AlignsPointersAndSwitchesDenormalModes) {
    char* base = static_cast<char*>(zolMalloc(64));
    EXPECT_EQ(zolAlignPtr(base, 32), base);
    EXPECT_EQ(zolAlignPtr(base + 1, 32), base + 32);
    zolFree(base);

    unsigned mode = _mm_getcsr(), before = 1;
    zolSetFlushToZero(1, &before);
    zolSetDenormAreZeros(1);
    EXPECT_EQ(before, 0u);
    EXPECT_EQ(_mm_getcsr() & 0x8040, 0x8040u);
    zolSetFlushToZero(0, &before);
    zolSetFlushToZero(0, nullptr);
    zolSetDenormAreZeros(0);
    EXPECT_EQ(before, 1u);
    EXPECT_EQ(_mm_getcsr(), mode);
}

}  // namespace
