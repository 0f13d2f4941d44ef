// The median filter against sorted windows.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <random>
#include <vector>

#include "support/fenced.h"
#include "zols/sort.h"

namespace {

// The parameters are source, destination, length, mask size, incoming delay line, outgoing delay
// line and work buffer. The in-place form drops the destination and keeps the rest in the same
// order.
template <class T> using Filter = ZolResult(const T*, T*, int, int, const T*, T*, uint8_t*);

template <class T> void check(const char* name, DataType type, Filter<T>* filter,
                              ZolResult (*inPlace)(T*, int, int, const T*, T*, uint8_t*)) {
    std::mt19937 random(1);
    for (int mask : {1, 3, 4, 5, 7, 9, 11, 15, 17, 31, 63, 101, 127, 129, 255, 257, 1001, 5001})
        for (int n : {1, 2, 20, 300, 2100}) {
            if (mask > 300 && n == 20) continue;
            SCOPED_TRACE(testing::Message() << name << " mask " << mask << " length " << n);
            // An even mask is rounded down to the next odd one and answered with a warning, so 4
            // works as 3. A delay line holds m - 1 elements, none at all for mask 1.
            const size_t m = size_t(mask - (mask % 2 == 0)), past = m - 1, len = size_t(n);
            int size;
            ASSERT_EQ(zolsFilterMedianGetBufferSize(mask, type, &size), mask % 2 ? zolOk : zolWarnEvenMask);
            ASSERT_EQ(size, int(16 * m));
            Fenced<uint8_t> buffer(size_t(size), 1, n > 300 ? Fence::before : Fence::behind);
            Fenced<T> src(len, 1), dst(len, 1), again(len, 1), line(past, 1), cut(len),
                lines[2] = {Fenced<T>(past), Fenced<T>(past, 1)};
            if (n % 3 == 0)
                for (size_t i = 0; i < len; ++i) src.set(i, T(random() % 5));  // many equals
            for (bool before : {true, false}) {  // at first lines[1] doesn't hold its end yet
                std::vector<T> all;
                // The delay line and the source form one sequence, so the window for output i
                // starts at all[i] and ends with src[i]. Without a delay line the first source
                // element stands in for what came before it.
                for (size_t i = 0; i < past; ++i) all.push_back(before ? line.get(i) : src.get(0));
                for (size_t i = 0; i < len; ++i) all.push_back(src.get(i));
                const T* given = before ? line.data() : nullptr;
                ASSERT_EQ(filter(src, dst, n, mask, given, lines[0], buffer), mask % 2 ? zolOk : zolWarnEvenMask);
                for (size_t i = 0; i < len; ++i) {
                    std::vector<T> window(all.begin() + long(i), all.begin() + long(i + m));
                    std::nth_element(window.begin(), window.begin() + long(m / 2), window.end());
                    ASSERT_EQ(dst.get(i), window[m / 2]) << i;
                }
                if (m > 1) {
                    // The outgoing line is the tail of old line and source together: with mask 5
                    // and two elements it keeps the last two old values, then both new ones.
                    for (size_t i = 0; i < past; ++i) ASSERT_EQ(lines[0].get(i), all[all.size() - past + i]) << i;
                }
                again.copyFrom(src);
                T* next = before ? lines[1].data() : nullptr;
                ASSERT_EQ(inPlace(again, n, mask, given, next, buffer), mask % 2 ? zolOk : zolWarnEvenMask);
                ASSERT_TRUE(again == dst && (!next || lines[0] == lines[1]));
                // In pieces, with one delay line for both ends.
                for (int i = 0, part = 1; i < n; i += part, part = std::min(n - i, part * 3)) {
                    // Pieces triple until the rest is shorter: 20 elements go as 1, 3, 9, 7. From
                    // the second piece on, the same call reads and writes lines[1], so the filter
                    // must accept equal pointers there.
                    const T* from = i ? lines[1].data() : given;
                    filter(src.data() + i, cut.data() + i, part, mask, from, lines[1], buffer);
                }
                ASSERT_TRUE(cut == dst);
            }
        }
}
TEST(FilterMedian, IsTheMiddleOfEveryWindow) {
    check(" 8u", dt8u, zolsFilterMedian_8u, zolsFilterMedian_8u_I);
    check("16s", dt16s, zolsFilterMedian_16s, zolsFilterMedian_16s_I);
    check("32s", dt32s, zolsFilterMedian_32s, zolsFilterMedian_32s_I);
    check("32f", dt32f, zolsFilterMedian_32f, zolsFilterMedian_32f_I);
    check("64f", dt64f, zolsFilterMedian_64f, zolsFilterMedian_64f_I);
}
TEST(FilterMedian, NaNsHaveAPlaceAndRefusalsAnOrder) {
    float x[40], y[40];
    uint8_t buffer[16 * 11];
    for (int i = 0; i < 40; ++i) x[i] = i % 5 ? float(i % 7) : NAN;
    ASSERT_EQ(zolsFilterMedian_32f(x, y, 40, 11, nullptr, nullptr, buffer), zolOk);
    // The middle is the sixth of eleven, so NaNs gathered at one end can't reach it. Outputs below
    // index 10 are left out because their windows still repeat x[0], itself a NaN.
    for (int i = 11; i < 40; ++i) EXPECT_TRUE(y[i] >= 0 && y[i] < 7) << "two or three of eleven don't reach the middle";
    // Several arguments are bad at once here, which pins the order of the checks: source and
    // destination, then length, then mask, and the buffer last.
    EXPECT_EQ(zolsFilterMedian_32f(x, nullptr, 0, 0, nullptr, nullptr, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsFilterMedian_32f(x, y, 0, 0, nullptr, nullptr, nullptr), zolErrBadLength);
    EXPECT_EQ(zolsFilterMedian_32f(x, y, 1, 0, nullptr, nullptr, nullptr), zolErrBadMaskSize);
    EXPECT_EQ(zolsFilterMedian_32f(x, y, 1, 3, nullptr, nullptr, nullptr), zolErrNullPointer);
    int size = 3;
    EXPECT_EQ(zolsFilterMedianGetBufferSize(INT32_MAX, dt32f, &size), zolErrSizeOverflow);
    EXPECT_EQ(zolsFilterMedianGetBufferSize(INT32_MIN, dt32f, &size), zolErrBadMaskSize);
    EXPECT_EQ(zolsFilterMedianGetBufferSize(3, dt16u, &size), zolErrBadDataType);
    EXPECT_EQ(size, 3);
}

}  // namespace
