// Bytes swapped, runs of bits copied, NaN replaced.
#include <gtest/gtest.h>
#include <xmmintrin.h>

#include <algorithm>
#include <cmath>

#include "support/fenced.h"
#include "zols.h"

namespace {

// Builds the expected bytes with reverse_copy, one unit of `width` bytes at a time, and checks
// `out` against them. `in` then works on that swapped result and must bring back the source, as
// swapping twice changes nothing. T is only the type the functions take: 24-bit units pass as
// uint8_t with width 3.
template <class T, class Out, class In> void swaps(Out out, In in, size_t width) {
    for (size_t len : {1, 2, 3, 4, 5, 8, 9, 15, 16, 17, 20, 31, 33, 48, 67, 200})
        for (size_t shift = 0; shift < 16; ++shift) {
            SCOPED_TRACE(testing::Message() << "len " << len << " shift " << shift);
            // `len` counts swapped units, the buffers count T: 5 units of 3 bytes are 15 uint8_t,
            // 5 units of 8 bytes are 5 uint64_t.
            size_t elements = len * width / sizeof(T);
            Fenced<T> src(elements), dst(elements, shift), expected(elements);
            for (size_t i = 0; i < len; ++i) {
                auto* first = reinterpret_cast<uint8_t*>(src.data()) + i * width;
                std::reverse_copy(first, first + width, reinterpret_cast<uint8_t*>(expected.data()) + i * width);
            }
            ASSERT_EQ(out(src, dst, int(len)), zolOk);
            ASSERT_TRUE(dst == expected);
            ASSERT_EQ(in(dst, int(len)), zolOk);
            ASSERT_TRUE(dst == src);
        }
}

TEST(SwapBytes, ReversesEveryElement) {
    swaps<uint16_t>(zolsSwapBytes_16u, zolsSwapBytes_16u_I, 2);
    swaps<uint8_t>(zolsSwapBytes_24u, zolsSwapBytes_24u_I, 3);
    swaps<uint32_t>(zolsSwapBytes_32u, zolsSwapBytes_32u_I, 4);
    swaps<uint64_t>(zolsSwapBytes_64u, zolsSwapBytes_64u_I, 8);
}

TEST(SwapBytes, LargeVectorsAreWholeAtEveryAlignment) {
    // 5 MiB / 3 + 1 = 1747627 units, 5242881 bytes: one byte more than 5 MiB, so the end is no
    // round address.
    constexpr size_t len = (5 << 20) / 3 + 1;
    Fenced<uint8_t> src(3 * len);
    for (size_t shift : {0, 1, 2, 7}) {
        Fenced<uint8_t> dst(3 * len, shift);
        ASSERT_EQ(zolsSwapBytes_24u(src, dst, len), zolOk);
        for (size_t i = 0; i < len; ++i)
            for (size_t k = 0; k < 3; ++k) ASSERT_EQ(dst[3 * i + k], src[3 * i + 2 - k]) << shift << " " << i;
    }
}

TEST(SwapBytes, ChecksPointersThenLength) {
    uint8_t a[3] = {}, b[3] = {};
    // Both arguments are bad here, and the null pointer must be the one reported.
    EXPECT_EQ(zolsSwapBytes_24u(a, nullptr, 0), zolErrNullPointer);
    EXPECT_EQ(zolsSwapBytes_24u(a, b, 0), zolErrBadLength);
    EXPECT_EQ(zolsSwapBytes_16u_I(nullptr, 1), zolErrNullPointer);
}

// Bit number i, counted within bytes from the lowest or from the highest.
int bit(const uint8_t* bytes, size_t i, bool fromHighest) {
    // The shift binds tighter than &, so this shifts first and masks last. Bit 10 lies in byte 1,
    // shifted by 2 when counted from the lowest and by 5 from the highest.
    return bytes[i / 8] >> (fromHighest ? 7 - i % 8 : i % 8) & 1;
}

TEST(CopyBits, MovesRunsBetweenAnyPlaces) {
    for (bool fromHighest : {false, true}) {
        // The LE function counts bits from the highest of each byte, the BE function from the
        // lowest.
        auto copy = fromHighest ? zolsCopyLE_1u : zolsCopyBE_1u;
        for (size_t from = 0; from < 10; ++from)
            for (size_t to = 0; to < 10; ++to)
                for (size_t len : {1, 2, 7, 8, 9, 15, 16, 17, 48, 49, 130, 263, 1000}) {
                    SCOPED_TRACE(testing::Message() << len << " bits from " << from << " to " << to);
                    // Offsets of 8 and 9 must act as 0 and 1 within the same first byte. The
                    // buffers are sized for the reduced offset, so a function that skipped a whole
                    // byte would leave them: 7 bits from offset 9 get a single byte.
                    size_t s = from % 8, d = to % 8;
                    Fenced<uint8_t> src((s + len + 7) / 8), dst((d + len + 7) / 8), before(dst.length());
                    // `before` keeps the old content, as the bits around the run in its first and
                    // last byte have to survive.
                    dst.randomize(9), before.copyFrom(dst);
                    ASSERT_EQ(copy(src, int(from), dst, int(to), int(len)), zolOk);
                    // Walks all bits of the destination, not just the run. With d = 3 and s = 1,
                    // bit 5 must equal source bit 5 - 3 + 1 = 3.
                    for (size_t i = 0; i < 8 * dst.length(); ++i) {
                        bool inside = i >= d && i < d + len;
                        int expected = inside ? bit(src, i - d + s, fromHighest) : bit(before, i, fromHighest);
                        ASSERT_EQ(bit(dst, i, fromHighest), expected) << i << (fromHighest ? " from the highest" : "");
                    }
                }
    }
}

TEST(CopyBits, ChecksBeforeItWrites) {
    // The source is all ones and the destination zero, so a bit written despite an error would
    // show.
    uint8_t a = 255, out = 0;
    EXPECT_EQ(zolsCopyBE_1u(nullptr, 0, &out, 0, 0), zolErrNullPointer);
    EXPECT_EQ(zolsCopyBE_1u(&a, 0, &out, 0, 0), zolErrBadLength);
    EXPECT_EQ(zolsCopyBE_1u(&a, -1, &out, 0, 1), zolErrBadLength);
    EXPECT_EQ(zolsCopyLE_1u(&a, 0, &out, -1, 1), zolErrBadLength);
    EXPECT_EQ(out, 0);
}

// Puts NaNs at `where` and `where / 2` among ordinary numbers and infinities, and expects `value`
// at just those two places.
template <class T, class Replace> void replaces(Replace replace) {
    using L = std::numeric_limits<T>;
    T inf = L::infinity(), quiet = L::quiet_NaN(), signalling = inf;
    // The lowest byte of infinity is 0, so adding 1 can't carry. For float 0x7F800000 becomes
    // 0x7F800001: a fraction that isn't zero, with the quiet bit clear.
    ++reinterpret_cast<char&>(signalling);  // the next bits after infinity
    for (size_t len : {1, 2, 3, 4, 5, 7, 8, 9, 16, 17, 33})
        for (size_t where = 0; where < len; ++where)
            for (T value : {T(-0.0), -quiet}) {
                Fenced<T> x(len, where % 3), expected(len);
                // Infinities have the same exponent bits as NaNs but must stay. They go in before
                // `expected` is copied, the NaNs after it.
                x.set(len / 2, inf), x.set(len - 1, -inf);
                expected.copyFrom(x);
                // At `where` 0 both indices are 0 and the quiet NaN overwrites the signalling one,
                // which is first met at `where` 2.
                x.set(where, where % 2 ? -quiet : signalling), x.set(where / 2, quiet);
                expected.set(where, value), expected.set(where / 2, value);
                ASSERT_EQ(replace(x, int(len), value), zolOk);
                ASSERT_TRUE(x == expected) << where << " of " << len;
            }
}

TEST(ReplaceNan, ReplacesNothingElse) {
    // Bit 0 of this register is the sticky flag for invalid operations, which an ordinary
    // comparison or sum with a signalling NaN would set.
    unsigned mode = _mm_getcsr();
    replaces<float>(zolsReplaceNAN_32f_I);
    replaces<double>(zolsReplaceNAN_64f_I);
    EXPECT_EQ(_mm_getcsr() & 1, mode & 1) << "signalling NaNs raise no flag";
    float x = NAN;
    EXPECT_EQ(zolsReplaceNAN_32f_I(nullptr, 0, 1), zolErrNullPointer);
    EXPECT_EQ(zolsReplaceNAN_32f_I(&x, 0, 1), zolErrBadLength);
    EXPECT_TRUE(std::isnan(x));
}

}  // namespace
