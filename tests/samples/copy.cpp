/*
 * Checks copying, moving, setting and zeroing for real and complex element types. `sweep` runs the
 * four operations one after another on the same destination, each overwriting what the last one
 * left. Separate tests cover what it doesn't: fills beyond 5 MiB, moves between overlapping
 * vectors, a vector of more than 2^32 bytes, and calls with bad arguments.
 */
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cmath>

#include "support/fenced.h"
#include "zols.h"

namespace {

// Every length around the register's size, wherever the destination starts.
template <class T, class Copy, class Set, class Zero>
void sweep(Copy copy, Copy move, Set set, Zero zero, T val) {
    for (size_t len : {1, 2, 3, 5, 8, 15, 16, 17, 64, 65, 200})
        for (size_t shift = 0; shift < 16; ++shift)
            for (Fence fence : {Fence::before, Fence::behind}) {
                SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
                // The source is placed the same way throughout; the destination varies in shift
                // and in the side its fence is on.
                Fenced<T> src(len), dst(len, shift, fence);
                ASSERT_EQ(copy(src, dst, int(len)), zolOk);
                ASSERT_TRUE(dst == src);
                ASSERT_EQ(set(val, dst, int(len)), zolOk);
                // Compares bits, as == would never accept a NaN and would take -0.0 for 0.
                for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(dst.get(i), val)) << i;
                ASSERT_EQ(zero(dst, int(len)), zolOk);
                for (size_t i = 0; i < len; ++i) ASSERT_TRUE(sameBits(dst.get(i), T{})) << i;
                // The destination is all zero by now, so a match must come from the move and not
                // from the earlier copy.
                ASSERT_EQ(move(src, dst, int(len)), zolOk);
                ASSERT_TRUE(dst == src);
            }
}

TEST(Copy, CopiesMovesSetsAndZeroesEveryByte) {
    sweep<uint8_t>(zolsCopy_8u, zolsMove_8u, zolsSet_8u, zolsZero_8u, 0x5A);
    // The bytes of these values differ from each other, and so do the two parts of the complex
    // ones, so a value stored in the wrong order shows.
    sweep<int16_t>(zolsCopy_16s, zolsMove_16s, zolsSet_16s, zolsZero_16s, 0x1234);
    sweep<int32_t>(zolsCopy_32s, zolsMove_32s, zolsSet_32s, zolsZero_32s, 0x12345678);
    sweep<int64_t>(zolsCopy_64s, zolsMove_64s, zolsSet_64s, zolsZero_64s, 0x123456789ABCDEF0);
    sweep<float>(zolsCopy_32f, zolsMove_32f, zolsSet_32f, zolsZero_32f, -NAN);
    sweep<double>(zolsCopy_64f, zolsMove_64f, zolsSet_64f, zolsZero_64f, -0.0);
    sweep<Cplx16s>(zolsCopy_16sc, zolsMove_16sc, zolsSet_16sc, zolsZero_16sc, {1, -1});
    sweep<Cplx32s>(zolsCopy_32sc, zolsMove_32sc, zolsSet_32sc, zolsZero_32sc, {1, -1});
    sweep<Cplx64s>(zolsCopy_64sc, zolsMove_64sc, zolsSet_64sc, zolsZero_64sc, {1, -1});
    sweep<Cplx32f>(zolsCopy_32fc, zolsMove_32fc, zolsSet_32fc, zolsZero_32fc, {1.5f, -0.0f});
    sweep<Cplx64f>(zolsCopy_64fc, zolsMove_64fc, zolsSet_64fc, zolsZero_64fc, {1.5, -0.0});
}

TEST(Copy, LargeFillsAreWholeAtEveryAlignment) {
    // 1310721 elements, one more than fills 5 MiB.
    constexpr size_t len = (5 << 20) / 4 + 1;
    for (size_t shift : {0, 1, 6}) {
        Fenced<int32_t> dst(len, shift);
        ASSERT_EQ(zolsSet_32s(0x01020304, dst, len), zolOk);
        for (size_t i = 0; i < len; ++i) ASSERT_EQ(dst.get(i), 0x01020304) << shift << " " << i;
    }
}

TEST(Copy, MovesWhereVectorsOverlap) {
    // Negative distances move down and positive ones up, so neither copying forwards nor backwards
    // suits all of them.
    for (int distance : {-9, -1, 0, 1, 9}) {
        int16_t data[200], expected[200];
        // 331 is odd, so the 200 numbers stay distinct even after the cast wraps them.
        for (int i = 0; i < 200; ++i) data[i] = expected[i] = int16_t(i * 331);
        // Reads from `data`, not from `expected`, whose own elements are already being
        // overwritten. At distance 1, elements 51 to 150 get what 50 to 149 held.
        for (int i = 0; i < 100; ++i) expected[50 + distance + i] = data[50 + i];
        ASSERT_EQ(zolsMove_16s(data + 50, data + 50 + distance, 100), zolOk);
        EXPECT_FALSE(memcmp(data, expected, sizeof data)) << distance;
    }
}

// More than 2^32 bytes without the memory: 64 MiB of a file, mapped again and again.
TEST(Copy, ReachesTheEndOfHugeVectors) {
    // 66 windows of 64 MiB are 4429185024 bytes, a little over 2^32 = 4294967296.
    constexpr size_t window = 64 << 20, windows = 66, bytes = window * windows;
    int file = memfd_create("huge", 0);
    ASSERT_EQ(ftruncate(file, window), 0);
    constexpr int room = MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE;
    // Reserves the whole address range first, without access or memory. MAP_FIXED replaces
    // whatever is mapped at its address, so the windows may only go where this range lies.
    auto* base = static_cast<char*>(mmap(nullptr, bytes, PROT_NONE, room, -1, 0));
    ASSERT_NE(base, MAP_FAILED);
    // Each window maps the file from offset 0, so they all share the same 64 MiB.
    for (size_t i = 0; i < windows; ++i)
        mmap(base + i * window, window, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_FIXED, file, 0);
    auto* vector = reinterpret_cast<Cplx64f*>(base);
    // 16 bytes an element make 276824064 elements, which fits an int although the size in bytes
    // doesn't.
    constexpr int len = bytes / sizeof(Cplx64f);

    ASSERT_EQ(zolsSet_64fc({1, 2}, vector, len), zolOk);
    EXPECT_EQ(vector[len - 1].im, 2);
    ASSERT_EQ(zolsZero_64fc(vector, len), zolOk);
    EXPECT_EQ(vector[len - 1].im, 0);
    // One call removes the windows too, since they lie within the reserved range.
    munmap(base, bytes);
    close(file);
}

TEST(Copy, ChecksPointersThenLength) {
    float a = 1, b = 2;
    // The length is bad too, but the null pointer takes precedence.
    EXPECT_EQ(zolsCopy_32f(nullptr, &b, 0), zolErrNullPointer);
    EXPECT_EQ(zolsMove_32f(&a, nullptr, 1), zolErrNullPointer);
    EXPECT_EQ(zolsCopy_32f(&a, &b, 0), zolErrBadLength);
    EXPECT_EQ(zolsSet_32f(1, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsSet_32f(1, &b, -1), zolErrBadLength);
    EXPECT_EQ(zolsZero_32f(&b, 0), zolErrBadLength);
    EXPECT_EQ(b, 2);
}

}  // namespace
