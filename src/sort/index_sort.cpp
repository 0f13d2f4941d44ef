// Sorts by comparison that also tell where each element came from. The order of equal elements is part of the
// interface, so the steps below are too, every < and <= of them.
#include <bit>

#include "core/checks.h"
#include "core/entry.h"
#include "sort/keys.h"

namespace {

// Keys in ascending order; those of descending sorts are complements.
template <class K, bool floats, bool descending> class IndexSort {
public:
    IndexSort(K* keys, int* index) : keys{keys}, index{index} {}

    void run(ptrdiff_t lo, ptrdiff_t hi, int levels) {
        while (hi - lo >= 9) {
            if (levels-- == 0) return heapSort(lo, hi);  // only crafted data come this far
            ptrdiff_t leftEnd, rightBegin;
            floats ? splitFloats(lo, hi, leftEnd, rightBegin) : splitIntegers(lo, hi, leftEnd, rightBegin);
            if (leftEnd - lo < hi - rightBegin) run(lo, leftEnd, levels), lo = rightBegin;
            else run(rightBegin, hi, levels), hi = leftEnd;
        }
        // The last of the greatest goes to the end.
        for (; hi > lo; --hi) {
            ptrdiff_t last = lo;
            for (ptrdiff_t i = lo + 1; i <= hi; ++i)
                if (!(at(i) < at(last))) last = i;
            exchange(last, hi);
        }
    }

private:
    Anywhere<K> keys;
    Anywhere<int> index;

    K at(ptrdiff_t i) const {
        constexpr K negativeZero = descending ? 0 : -1, positiveZero = ~negativeZero;
        const K k = keys[size_t(i)];
        return floats && k == negativeZero ? positiveZero : k;  // both zeros are equal
    }
    void exchange(ptrdiff_t i, ptrdiff_t j) {
        const K k = keys[size_t(i)];
        const int from = index[size_t(i)];
        keys[size_t(i)] = keys[size_t(j)], index[size_t(i)] = index[size_t(j)];
        keys[size_t(j)] = k, index[size_t(j)] = from;
    }
    void inOrder(ptrdiff_t i, ptrdiff_t j) {
        if (at(j) < at(i)) exchange(i, j);
    }

    void splitIntegers(ptrdiff_t lo, ptrdiff_t hi, ptrdiff_t& leftEnd, ptrdiff_t& rightBegin) {
        const ptrdiff_t middle = lo + (hi - lo + 1) / 2;
        if (descending ? at(hi - 1) < at(hi) : at(lo) < at(lo + 1))
            descending ? exchange(hi - 1, hi) : exchange(lo, lo + 1);
        inOrder(lo, middle), inOrder(lo, hi), inOrder(middle, hi);
        const K pivot = at(middle);
        ptrdiff_t i = lo + 1, j = hi;
        for (;; exchange(i, j)) {
            while (i < j && !(pivot < at(i))) ++i;
            while (j > i && pivot < at(j)) --j;
            if (i == j) break;
        }
        for (leftEnd = i - 1; leftEnd > lo && at(leftEnd) == pivot; --leftEnd) {}
        rightBegin = i;
    }

    void splitFloats(ptrdiff_t lo, ptrdiff_t hi, ptrdiff_t& leftEnd, ptrdiff_t& rightBegin) {
        const ptrdiff_t middle = lo + (hi - lo + 1) / 2;
        inOrder(lo, hi), inOrder(middle, hi), inOrder(lo, middle);
        const K pivot = at(middle);
        ptrdiff_t i = lo + 1, j = hi;
        for (;; exchange(i++, j--)) {
            while (i < j && !(pivot < at(i))) ++i;
            while (j > i && pivot < at(j)) --j;
            if (i >= j) break;
        }
        for (leftEnd = i; leftEnd > lo && !(at(leftEnd) < pivot); --leftEnd) {}
        for (rightBegin = j; rightBegin < hi && !(pivot < at(rightBegin)); ++rightBegin) {}
    }

    void heapSort(ptrdiff_t lo, ptrdiff_t hi) {
        auto sink = [&](ptrdiff_t i, ptrdiff_t end) {  // places count from lo
            for (ptrdiff_t child; (child = 2 * i + 1) < end; i = child) {
                if (child + 1 < end && at(lo + child) < at(lo + child + 1)) ++child;
                if (!(at(lo + i) < at(lo + child))) return;
                exchange(lo + i, lo + child);
            }
        };
        const ptrdiff_t n = hi - lo + 1;
        for (ptrdiff_t i = n / 2; i-- > 0; ) sink(i, n);
        for (ptrdiff_t end = n; --end > 0; ) exchange(lo, lo + end), sink(0, end);
    }
};

template <bool descending, class T> ZolResult sort(T* samples, int* index, int len) {
    if (ZolResult bad = firstError(pointers(samples, index), length(len))) return bad;
    each(size_t(len), [](size_t i) { return int(i); }, index);
    sortAsKeys<descending>(samples, size_t(len), [=]<class K>(K* keys, size_t n) {
        IndexSort<K, std::is_floating_point_v<T>, descending>(keys, index)
            .run(0, ptrdiff_t(n) - 1, 16 * std::bit_width(n));
    });
    return zolOk;
}

}  // namespace

#define SORT_INDEX(ascending, descending, T) \
    ENTRY_WITH_CALLS(ZolResult, ascending)(T * pSrcDst, int* pDstIdx, int len) { \
        return sort<false>(pSrcDst, pDstIdx, len); \
    } \
    ENTRY_WITH_CALLS(ZolResult, descending)(T * pSrcDst, int* pDstIdx, int len) { \
        return sort<true>(pSrcDst, pDstIdx, len); \
    }
SORT_INDEX(zolsSortIndexAscend_8u_I, zolsSortIndexDescend_8u_I, uint8_t)
SORT_INDEX(zolsSortIndexAscend_16s_I, zolsSortIndexDescend_16s_I, int16_t)
SORT_INDEX(zolsSortIndexAscend_16u_I, zolsSortIndexDescend_16u_I, uint16_t)
SORT_INDEX(zolsSortIndexAscend_32s_I, zolsSortIndexDescend_32s_I, int32_t)
SORT_INDEX(zolsSortIndexAscend_32f_I, zolsSortIndexDescend_32f_I, float)
SORT_INDEX(zolsSortIndexAscend_64f_I, zolsSortIndexDescend_64f_I, double)
