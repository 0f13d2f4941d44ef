// Sorts of values and indexes, against the standard library's.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>
#include <vector>

#include "support/fenced.h"
#include "zols/sort.h"

namespace {

const float inf = INFINITY, nan = NAN;

// Whether a stands before b in an ascending sort: by value, floating-point numbers as std::strong_order has them.
template <class T> bool before(T a, T b) {
    // This is a total order: -0 stands before +0, NaNs with the sign bit set before -infinity and
    // the other NaNs behind +infinity. Plain < would break the strict weak ordering that std::sort
    // requires as soon as a NaN turned up.
    if constexpr (std::is_floating_point_v<T>) return std::strong_order(a, b) < 0;
    else return a < b;
}

// Data that sorts stumble over.
template <class T> void arrange(Fenced<T>& x, int kind) {
    // The length is the seed, so a failure can be repeated from the length and kind in its
    // message.
    std::mt19937_64 random(x.length());
    const size_t n = x.length();
    for (size_t i = 0; i < n; ++i) {
        uint64_t r = random();
        T value = T(0);
        if (kind == 0) std::memcpy(&value, &r, sizeof value);  // any bits, NaNs among them
        else if (kind == 1) value = T(r % 3);
        else if (kind == 2) value = T(i / (n / 100 + 1));
        else if (kind == 3) value = T((n - i) / (n / 100 + 1));
        else if (kind == 4) value = T(std::min(i, n - i) % 101);
        else if (kind == 5) value = i ? T(0) : T(1);
        else if (kind == 7) value = T(i >= n / 2 ? 2 * (i - n / 2) + 2 : i % 2 ? n / 2 + i : i + 1);  // halves badly
        else if (std::is_floating_point_v<T>) value = T(r % 2 ? -0.0 : 0.0);
        x.set(i, value);
    }
}
template <class T> std::vector<T> sorted(const Fenced<T>& x, bool descending) {
    std::vector<T> all;
    for (size_t i = 0; i < x.length(); ++i) all.push_back(x.get(i));
    // Descending swaps the operands instead of negating the result, since !before(a, b) would be
    // true for equal elements and no valid ordering. An unstable sort is enough: elements that
    // compare equal here have the same bits.
    std::sort(all.begin(), all.end(), [=](T a, T b) { return descending ? before(b, a) : before(a, b); });
    return all;
}
// Lengths 1 to 130 come without a gap, so that a change of method at some small length is met from
// both sides. The longer ones are samples, some of them next to each other, such as 255, 256 and
// 257.
std::vector<size_t> lengths() {
    std::vector<size_t> n(130);
    std::iota(n.begin(), n.end(), 1);
    n.insert(n.end(), {255, 256, 257, 300, 600, 601, 1000, 2499, 2501, 10007, 100003});
    return n;
}

template <class T, class Sort> void sorts(const char* name, bool descending, Sort sort) {
    for (size_t n : lengths())
        for (int kind = 0; kind < 7; ++kind) {
            // One- and two-byte types sort the length of 100003 with random bits only, which saves
            // time. Kind 7 isn't used here at all, as the loop ends at 6.
            if (sizeof(T) < 4 && n > 11000 && kind) continue;
            Fenced<T> x(n, 1);
            arrange(x, kind);
            auto want = sorted(x, descending);
            ASSERT_EQ(sort(x.data(), int(n)), zolOk);
            // Bits are compared rather than values, because == would let -0 and +0 change places
            // and would fail on NaNs that are in the right place.
            for (size_t i = 0; i < n; ++i)
                ASSERT_TRUE(sameBits(x.get(i), want[i])) << name << " " << n << " kind " << kind << " " << i;
        }
    // The pointer is judged before the length: null with length 0 reports the pointer, and only a
    // valid pointer with length 0 reports the length.
    EXPECT_EQ(sort(nullptr, 0), zolErrNullPointer);
    T x;
    EXPECT_EQ(sort(&x, 0), zolErrBadLength);
}
// Both calls are joined by a comma into a single expression, so uses of the macro can be chained
// with commas. The suffix is pasted into the function names: 32f gives zolsSortAscend_32f_I and
// zolsSortDescend_32f_I.
#define SORTS(T, types) \
    sorts<T>(#types, false, zolsSortAscend_##types##_I), sorts<T>(#types, true, zolsSortDescend_##types##_I)
TEST(Sort, OrdersValuesOfEveryType) {
    SORTS(uint8_t, 8u), SORTS(int16_t, 16s), SORTS(uint16_t, 16u), SORTS(int32_t, 32s), SORTS(float, 32f),
        SORTS(double, 64f);
}

// With a buffer of exactly the size that the query reports.
template <class T, class Length, class Size>
void radixSorts(const char* name, DataType type, ZolResult (*size)(Length, DataType, Size*),
                ZolResult (*ascending)(T*, Length, uint8_t*), ZolResult (*descending)(T*, Length, uint8_t*)) {
    for (bool down : {false, true})
        sorts<T>(name, down, [&](T* x, int n) {
            Size bytes = 0;
            // sorts() ends with calls of length 0, for which the query would refuse. The size then
            // stays 0, and the sort itself has to report the error that sorts() expects.
            if (n > 0) size(n, type, &bytes);
            Fenced<uint8_t> buffer(size_t(bytes), 1);
            return (down ? descending : ascending)(x, n, buffer);
        });
    T x;
    EXPECT_EQ(ascending(&x, 1, nullptr), zolErrNullPointer);
}
#define RADIX(T, types) \
    radixSorts<T>(#types, dt##types, zolsSortRadixGetBufferSize, zolsSortRadixAscend_##types##_I, \
                  zolsSortRadixDescend_##types##_I)
#define RADIX_LONG(T, types) \
    radixSorts<T>(#types, dt##types, zolsSortRadixGetBufferSize_L, zolsSortRadixAscend_##types##_I_L, \
                  zolsSortRadixDescend_##types##_I_L)
TEST(SortRadix, OrdersValuesOfEveryType) {
    RADIX(uint8_t, 8u), RADIX(uint16_t, 16u), RADIX(int16_t, 16s), RADIX(uint32_t, 32u), RADIX(int32_t, 32s);
    RADIX(float, 32f), RADIX(double, 64f), RADIX(uint64_t, 64u), RADIX(int64_t, 64s);
}
TEST(SortRadix, TakesLongLengths) {
    RADIX_LONG(int32_t, 32s), RADIX_LONG(float, 32f), RADIX_LONG(double, 64f), RADIX_LONG(uint64_t, 64u),
        RADIX_LONG(int64_t, 64s);
}

template <class T, class I, class Size> void radixIndex(const char* name, DataType type,
                                                        ZolResult (*size)(I, DataType, Size*),
                                                        ZolResult (*ascending)(const T*, I, I*, I, uint8_t*),
                                                        ZolResult (*descending)(const T*, I, I*, I, uint8_t*)) {
    for (size_t n : lengths())
        for (int kind = 0; kind < 7; ++kind)
            for (int step : {1, 2, -1}) {
                // Steps other than 1 run only for lengths whose last two digits are at most 3,
                // such as 1, 102 or 2501. Above 3000 elements only kinds 0 and 1 remain.
                if ((step != 1 && n % 100 > 3) || (kind > 1 && n > 3000)) continue;
                Fenced<T> x(n * size_t(std::abs(step)), 1);
                arrange(x, kind);
                // With a negative stride the pointer names the last element in memory, which is
                // element 0 of the sequence. For n = 5 and step -1, element(0) is x[4] and
                // element(4) is x[0]; with step 2, element(3) is x[6].
                const T* first = step < 0 ? x.data() + (n - 1) : x.data();
                auto element = [&](I i) { return x.get(step < 0 ? n - 1 - size_t(i) : size_t(i) * size_t(step)); };
                for (bool down : {false, true}) {
                    Size bytes;
                    ASSERT_EQ(size(I(n), type, &bytes), zolOk);
                    Fenced<uint8_t> buffer(size_t(bytes), 1);
                    Fenced<I> index(n, 1);
                    ASSERT_EQ((down ? descending : ascending)(first, I(step * int(sizeof(T))), index, I(n), buffer),
                              zolOk);
                    std::vector<I> want(n);
                    std::iota(want.begin(), want.end(), I(0));
                    // Equal elements keep ascending indexes in the descending sort too, because
                    // the operands are swapped and the result isn't reversed. That leaves exactly
                    // one right answer, so the indexes can be compared directly.
                    std::stable_sort(want.begin(), want.end(), [&](I a, I b) {
                        return down ? before(element(b), element(a)) : before(element(a), element(b));
                    });
                    for (size_t i = 0; i < n; ++i)
                        ASSERT_EQ(index.get(i), want[i])
                            << name << " " << n << " kind " << kind << " step " << step << " " << i;
                }
            }
    T x{};
    I at;
    uint8_t buffer;
    for (I stride : {I(sizeof(T)) - 1, 1 - I(sizeof(T)), std::numeric_limits<I>::min()})
        EXPECT_EQ(ascending(&x, stride, &at, 1, &buffer), zolErrBadLength) << stride;
    EXPECT_EQ(ascending(&x, I(sizeof(T)), nullptr, 0, &buffer), zolErrNullPointer);
}
#define INDEX(T, types) \
    radixIndex<T>(#types, dt##types, zolsSortRadixIndexGetBufferSize, zolsSortRadixIndexAscend_##types, \
                  zolsSortRadixIndexDescend_##types)
TEST(SortRadix, IndexesKeepTheOrderOfEqualElements) {
    INDEX(uint8_t, 8u), INDEX(uint16_t, 16u), INDEX(int16_t, 16s), INDEX(uint32_t, 32u), INDEX(int32_t, 32s);
    INDEX(float, 32f), INDEX(double, 64f), INDEX(uint64_t, 64u), INDEX(int64_t, 64s);
    radixIndex<uint64_t, int64_t>("64u long", dt64u, zolsSortRadixIndexGetBufferSize_L, zolsSortRadixIndexAscend_64u_L,
                                  zolsSortRadixIndexDescend_64u_L);
    radixIndex<int64_t, int64_t>("64s long", dt64s, zolsSortRadixIndexGetBufferSize_L, zolsSortRadixIndexAscend_64s_L,
                                 zolsSortRadixIndexDescend_64s_L);
}

TEST(SortRadix, SizesArePartOfTheInterface) {
    int size = 9;
    uint64_t wide = 9;
    // For one element the value sort needs a fixed part plus one element, as 1024 + 1 for 8u and
    // 81920 + 8 for 64s. The index sort adds 4 bytes, one int, whatever the type.
    struct { DataType type; int values, indexes; } cases[] = {
        {dt8u, 1025, 1028}, {dt16s, 2050, 2052}, {dt32f, 20484, 20484}, {dt64s, 81928, 40964}, {dt64f, 40968, 40964}};
    for (auto& c : cases) {
        EXPECT_TRUE(zolsSortRadixGetBufferSize(1, c.type, &size) == zolOk && size == c.values) << size;
        EXPECT_TRUE(zolsSortRadixIndexGetBufferSize(1, c.type, &size) == zolOk && size == c.indexes) << size;
    }
    EXPECT_EQ(zolsSortRadixGetBufferSize(0, 99, &size), zolErrBadLength);
    EXPECT_EQ(zolsSortRadixGetBufferSize(INT32_MAX, dt64u, &size), zolErrSizeOverflow);
    // The 40964 is left over from the last case of the loop. An overflow leaves the output alone,
    // whereas a bad data type sets it to 0, as the next two lines show.
    EXPECT_EQ(size, 40964) << "untouched";
    EXPECT_EQ(zolsSortRadixGetBufferSize(1, dt32fc, &size), zolErrBadDataType);
    EXPECT_EQ(size, 0);
    EXPECT_EQ(zolsSortRadixGetBufferSize_L(int64_t(1) << 60, dt64u, &wide), zolErrSizeOverflow);
    EXPECT_EQ(wide, 9u);
    EXPECT_EQ(zolsSortRadixGetBufferSize_L(int64_t(1) << 40, dt64u, &wide), zolOk);
    EXPECT_EQ(wide, (uint64_t(8) << 40) + 81920);
    // Exactly, most * 8 + 81920 is 2^63 + 1528. In doubles, most * 8 rounds to 2^63 - 80896 and
    // the sum to 2^63, which still passes; one element more gives 2^63 + 2048.
    const int64_t most = (int64_t(1) << 60) - 10049;  // the limit of 2^63, in double precision
    EXPECT_EQ(zolsSortRadixGetBufferSize_L(most, dt64u, &wide), zolOk);
    EXPECT_EQ(wide, uint64_t(most) * 8 + 81920);
    EXPECT_EQ(zolsSortRadixGetBufferSize_L(most + 1, dt64u, &wide), zolErrSizeOverflow);
    EXPECT_TRUE(zolsSortRadixIndexGetBufferSize_L(1, dt64u, &wide) == zolOk && wide == 81928) << wide;
    EXPECT_TRUE(zolsSortRadixGetBufferSize_L(1, dt32f, &wide) == zolOk && wide == 40964) << wide;
    EXPECT_EQ(zolsSortRadixIndexGetBufferSize(1, dt32fc, &size), zolErrBadDataType);
    EXPECT_EQ(zolsSortRadixGetBufferSize_L(1, dt16s, &wide), zolErrBadDataType);
    EXPECT_EQ(zolsSortRadixIndexGetBufferSize_L(1, dt64f, &wide), zolErrBadDataType);
}

template <class T> void indexed(const char* name, bool descending, ZolResult (*sort)(T*, int*, int)) {
    for (size_t n : lengths())
        for (int kind = 0; kind < 8; ++kind) {
            Fenced<T> x(n, 1), source(n);
            Fenced<int> index(n, 1);
            arrange(x, kind), source.copyFrom(x);
            ASSERT_EQ(sort(x, index, int(n)), zolOk);
            std::vector<bool> seen(n);
            for (size_t i = 0; i < n; ++i) {
                // A negative index turns into a huge size_t and fails the range check. With n
                // indexes in range and none seen twice, each source position is used once.
                const size_t from = size_t(index.get(i));
                ASSERT_TRUE(from < n && !seen[from]) << "a permutation";
                seen[from] = true;
                ASSERT_TRUE(sameBits(x.get(i), source.get(from))) << name << " " << n << " kind " << kind << " " << i;
                if (i == 0) continue;
                T a = x.get(i - 1), b = x.get(i);
                if (descending) std::swap(a, b);
                // Equal values may stand in either order, zeros of different sign included, so
                // this is looser than the check in sorts(). NaNs are never equal to anything and
                // must therefore follow the total order.
                ASSERT_TRUE(a == b || !before(b, a)) << name << " " << n << " kind " << kind << " " << i;
            }
        }
}
TEST(SortIndex, TellsWhereEveryElementCameFrom) {
#define INDEXED(T, types) \
    indexed<T>(#types, false, zolsSortIndexAscend_##types##_I), \
        indexed<T>(#types, true, zolsSortIndexDescend_##types##_I)
    INDEXED(uint8_t, 8u), INDEXED(int16_t, 16s), INDEXED(uint16_t, 16u), INDEXED(int32_t, 32s), INDEXED(float, 32f),
        INDEXED(double, 64f);
}

// Programs may rely on the order of equal elements.
TEST(SortIndex, EqualElementsComeOutInAFixedOrder) {
    // The keys are taken by value because the sort reorders them in place, and the same vectors
    // serve several calls.
    auto expect = [](auto sort, auto keys, std::vector<int> want) {
        std::vector<int> index(keys.size());
        ASSERT_EQ(sort(keys.data(), index.data(), int(keys.size())), zolOk);
        EXPECT_EQ(index, want);
    };
    const std::vector<int16_t> few = {5, 3, 5, 3};
    const std::vector<int32_t> keys = {3, 1, 3, 3, 1, 2, 3, 2, 3, 3, 2};
    const std::vector<uint8_t> bytes(keys.begin(), keys.end());
    const std::vector<float> floats(keys.begin(), keys.end());
    // The order is fixed but not stable: ascending, the two 3s come out as 3, 1. It also depends
    // on the type, as the int and float results for the same keys differ below.
    expect(zolsSortIndexAscend_16s_I, few, {3, 1, 0, 2});
    expect(zolsSortIndexDescend_16s_I, few, {0, 2, 1, 3});
    expect(zolsSortIndexAscend_32s_I, keys, {4, 1, 5, 7, 10, 3, 6, 2, 8, 9, 0});
    expect(zolsSortIndexDescend_32s_I, keys, {0, 8, 2, 3, 6, 9, 10, 7, 5, 4, 1});
    expect(zolsSortIndexDescend_8u_I, bytes, {0, 8, 2, 3, 6, 9, 10, 7, 5, 4, 1});
    expect(zolsSortIndexAscend_32f_I, floats, {4, 1, 10, 7, 5, 3, 6, 2, 8, 9, 0});
    expect(zolsSortIndexDescend_32f_I, floats, {0, 6, 2, 3, 9, 8, 10, 5, 7, 4, 1});
    const std::vector<int32_t> more = {2, 2, 1, 2, 1, 1, 1, 3, 1, 1, 2, 2, 3, 1};  // every step leaves its mark
    expect(zolsSortIndexAscend_32s_I, more, {5, 13, 2, 8, 4, 9, 6, 0, 3, 1, 10, 11, 12, 7});
    expect(zolsSortIndexDescend_32s_I, more, {7, 12, 0, 3, 11, 10, 1, 6, 8, 9, 5, 4, 13, 2});
    expect(zolsSortIndexAscend_32f_I, std::vector<float>(more.begin(), more.end()),
           {13, 9, 2, 8, 4, 5, 6, 0, 3, 1, 10, 11, 12, 7});
    // The zeros count as equal here and stay where they are, whereas the sorts of plain values put
    // -0 first.
    expect(zolsSortIndexAscend_32f_I, std::vector<float>{0.0f, -0.0f}, {0, 1});
    expect(zolsSortIndexAscend_64f_I, std::vector<double>(500, 7.0), [] {
        std::vector<int> all(500);
        std::iota(all.begin(), all.end(), 0);
        return all;
    }());
}

// --- The largest values of a stream.

template <class T> struct TopK {
    ZolResult (*init)(T*, int64_t*, int64_t);
    // The arguments are the block, the place of its first element, the stride in bytes, the number
    // of elements, the values and places kept so far with their capacity, the mode and the buffer.
    ZolResult (*take)(const T*, int64_t, int64_t, int64_t, T*, int64_t*, int64_t, int, uint8_t*);
    DataType type;
};
template <class T> void largest(TopK<T> f) {
    std::mt19937 random(1);
    for (int mode : {0, 1, 2})
        for (size_t room : {1, 3, 20, 700, 3000})
            for (int different : {5, 1000000}) {
                Fenced<T> values(room, 1);
                Fenced<int64_t> places(room, 1);
                ASSERT_EQ(f.init(values, places, int64_t(room)), zolOk);
                ASSERT_EQ(places.get(room - 1), -1);
                std::vector<std::pair<T, int64_t>> all;
                int64_t place = 100;
                for (size_t n : {1, 2, 10, 601, 5000, 3}) {
                    // Odd block lengths are read with a gap of one element, even ones densely. The
                    // gaps hold random values too, so a function that ignored the stride would
                    // list wrong elements.
                    const size_t step = n % 2 + 1;
                    Fenced<T> block(step * n, 1);
                    for (size_t i = 0; i < step * n; ++i)
                        block.set(i, T(int(random() % unsigned(different)) - different / 2));
                    for (size_t i = 0; i < n; ++i) all.push_back({block.get(step * i), place + int64_t(i)});
                    int64_t bytes;
                    ASSERT_EQ(zolsTopKGetBufferSize(int64_t(n), int64_t(room), f.type, mode, &bytes), zolOk);
                    Fenced<uint8_t> buffer(size_t(bytes), 1);
                    ASSERT_EQ(f.take(block, place, int64_t(step * sizeof(T)), int64_t(n), values, places, int64_t(room),
                                     mode, buffer), zolOk);
                    place += int64_t(n);
                    // New elements are appended behind the older ones, so the stable sort leaves
                    // the earliest place first among equal values. With only five different
                    // values, most of the list depends on this rule.
                    std::stable_sort(all.begin(), all.end(), [](auto& a, auto& b) { return a.first > b.first; });
                    for (size_t i = 0; i < room; ++i) {
                        // Slots that nothing has filled yet keep place -1, and their values aren't
                        // looked at. A capacity of 3000 still has 2386 such slots after the first
                        // 614 elements.
                        ASSERT_EQ(places.get(i), i < all.size() ? all[i].second : -1)
                            << mode << " " << room << " " << n << " " << i;
                        if (i < all.size()) {
                            ASSERT_EQ(values.get(i), all[i].first);
                        }
                    }
                }
            }
}
TEST(TopK, KeepsTheLargestOfAStream) {
    largest<int32_t>({zolsTopKInit_32s, zolsTopK_32s, dt32s});
    largest<float>({zolsTopKInit_32f, zolsTopK_32f, dt32f});
}
TEST(TopK, SpecialValuesAndRefusals) {
    float x[] = {-inf, nan, -3.4028234664e38f, inf, -0.0f, 0.0f}, values[4];
    int64_t places[4], size = 7;
    uint8_t buffer[30000];
    ASSERT_EQ(zolsTopKInit_32f(values, places, 4), zolOk);
    ASSERT_EQ(zolsTopK_32f(x, 0, 4, 6, values, places, 4, 0, buffer), zolOk);
    // One slot stays empty although three elements are left over: -infinity, the NaN and the
    // lowest finite float don't get in, even with room to spare.
    EXPECT_TRUE(places[0] == 3 && places[1] == 4 && places[2] == 5 && places[3] == -1)
        << "zeros are equal; the rest isn't listed";
    // Slot 2 has the place of the +0 but carries the sign of the -0 ahead of it, so a listed value
    // needn't have the bits of the element at its place.
    EXPECT_TRUE(std::signbit(values[2])) << "as the first zero";
    ASSERT_EQ(zolsTopKInit_32f(values, places, 4), zolOk);
    ASSERT_EQ(zolsTopK_32f(x, 0, 4, 6, values, places, 4, 2, buffer), zolOk);
    EXPECT_TRUE(places[0] == 1 && places[1] == 3 && places[2] == 5 && places[3] == 4) << "by bits";
    const float more[16] = {nan};  // and +0, ahead of the -0 that is listed last
    // The lists aren't initialized again, so this block continues the stream at place 6. Its NaN
    // goes behind the equal one at place 1 and pushes out the -0 at place 4; its zeros come too
    // late to displace the one at place 5.
    ASSERT_EQ(zolsTopK_32f(more, 6, 4, 16, values, places, 4, 2, buffer), zolOk);
    EXPECT_TRUE(places[0] == 1 && places[1] == 6 && places[2] == 3 && places[3] == 5) << "in a long block, too";
    EXPECT_EQ(zolsTopKGetBufferSize(0, 5, dt32s, 0, nullptr), zolErrBadLength);
    EXPECT_EQ(zolsTopKGetBufferSize(10, 3, dt64f, 0, &size), zolErrBadDataType);
    EXPECT_EQ(zolsTopKGetBufferSize(10, 3, dt32s, 3, &size), zolErrBadArgument);
    EXPECT_EQ(zolsTopKGetBufferSize(int64_t(1) << 62, 3, dt32s, 2, &size), zolErrSizeOverflow);
    EXPECT_EQ(size, 7);
    EXPECT_TRUE(zolsTopKGetBufferSize(10, 3, dt32s, 0, &size) == zolOk && size == 840);
    EXPECT_TRUE(zolsTopKGetBufferSize(2, 5, dt32s, 1, &size) == zolOk && size == 816);
    EXPECT_TRUE(zolsTopKGetBufferSize(10, 3, dt32f, 2, &size) == zolOk && size == 20792);
}

}  // namespace
