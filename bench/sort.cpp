// Needs libhwy-dev: hwy_contrib hwy
// Needs libboost-dev:
#include <hwy/contrib/sort/vqsort.h>
#include <hwy/targets.h>

#include <algorithm>
#include <boost/sort/pdqsort/pdqsort.hpp>
#include <boost/sort/spreadsort/spreadsort.hpp>
#include <cstring>
#include <numeric>

#include "bench.h"
#include "core/vec.h"

namespace {

// Every call sorts another part of a large random array: the processor would learn the branches of a short one.
constexpr size_t poolFor(size_t n) { return std::max<size_t>(n, 1 << 18); }
// Walks through the pool in pieces of n and returns to 0 when the next whole piece would not fit.
// With n = 100000 and a pool of 262144 the offsets are 100000, 0, 100000 and so on. With n =
// 1000000 the pool is just one piece, so the offset stays 0.
struct Turn {
    // size is computed from n, so n has to come first. Turn{n} sets n alone and leaves the others
    // to their initialisers.
    size_t n, size = poolFor(n), from = 0;
    size_t next() { return from = from + 2 * n <= size ? from + n : 0; }
};
// Sorting works in place, so a fresh copy goes into a and the pool stays unsorted. The copy is
// part of each contender's call alike. Each closure has its own Turn, which starts anew, so all
// contenders meet the same sequence of pieces.
template <class T, class Sort> Call sortsFresh(const T* pool, T* a, size_t n, Sort sort) {
    return [=, turn = Turn{n}]() mutable { std::memcpy(a, pool + turn.next(), n * sizeof(T)), sort(a, n); };
}

template <class T> std::vector<std::pair<const char*, void (*)(T*, size_t)>> sorts() {
    // HWY_SSE4 is a single bit, and one less is the mask of all bits below it. The setting holds
    // for the whole process, so it is made before vqsort can be called.
    hwy::DisableTargets(HWY_SSE4 - 1);  // lower bits are later instruction sets
    return {{"std::sort", [](T* a, size_t n) { std::sort(a, a + n); }},
            {"pdqsort", [](T* a, size_t n) { boost::sort::pdqsort_branchless(a, a + n); }},
            {"spreadsort", [](T* a, size_t n) { boost::sort::spreadsort::spreadsort(a, a + n); }},
            {"vqsort", [](T* a, size_t n) {
                 // Made once for each element type, at the first sort, so that later calls do not
                 // pay for it.
                 static hwy::Sorter sorter;
                 sorter(a, n, hwy::SortAscending());
             }}};
}

std::vector<Size> lengths() { return {10, 100, 1000, 1000000}; }

BENCH(zolsSortAscend_32f_I, lengths()) {
    auto pool = data<float>(poolFor(n)), a = data<float>(n);
    // The inner lambda adapts the function, which takes an int length, to the pointer and size_t
    // that sortsFresh passes.
    ours([=](auto* sort) { return sortsFresh(pool, a, n, [=](float* a, size_t n) { sort(a, int(n)); }); });
    for (auto [who, sort] : sorts<float>()) rival(who, sortsFresh(pool, a, n, sort));
}

BENCH(zolsSortAscend_64f_I, lengths()) {
    auto pool = data<double>(poolFor(n)), a = data<double>(n);
    ours([=](auto* sort) { return sortsFresh(pool, a, n, [=](double* a, size_t n) { sort(a, int(n)); }); });
    for (auto [who, sort] : sorts<double>()) rival(who, sortsFresh(pool, a, n, sort));
}

BENCH(zolsSortRadixAscend_32s_I, lengths()) {
    // The limits stay inside int32_t, which ends near 2.147e9, yet use all four of its bytes.
    auto pool = data<int32_t>(poolFor(n), -2e9, 2e9), a = data<int32_t>(n);
    int bytes;
    // The work buffer depends on length and element type, so its size is asked for with the same n
    // that the sort gets.
    FUNCTION(zolsSortRadixGetBufferSize)(int(n), dt32s, &bytes);
    auto buffer = data<uint8_t>(size_t(bytes));
    ours([=](auto* sort) {
        return sortsFresh(pool, a, n, [=](int32_t* a, size_t n) { sort(a, int(n), buffer); });
    });
    for (auto [who, sort] : sorts<int32_t>()) rival(who, sortsFresh(pool, a, n, sort));
}

// The order of the elements, which stay where they are.
BENCH(zolsSortRadixIndexAscend_32f, {1000, 1000000}) {
    auto pool = data<float>(poolFor(n));
    auto index = data<int32_t>(n);
    int bytes;
    FUNCTION(zolsSortRadixIndexGetBufferSize)(int(n), dt32f, &bytes);
    auto buffer = data<uint8_t>(size_t(bytes));
    ours([=](auto* sort) {
        // Only index is written, so the keys can be read straight from the pool without a copy.
        return [=, turn = Turn{n}]() mutable { sort(pool + turn.next(), sizeof(float), index, int(n), buffer); };
    });
    rival("std::sort", [=, turn = Turn{n}]() mutable {
        const float* x = pool + turn.next();
        // The last call left index in sorted order of another piece, so it is numbered from 0
        // again.
        std::iota(index, index + n, 0);
        std::sort(index, index + n, [=](int a, int b) { return x[a] < x[b]; });
    });
}

// n samples, a window of m.
void medianOf5(const float* x, float* y, size_t n) {
    using V = Vec<float>;
    // Each pass gives four medians and reads up to x[i + 7]. So n must be a multiple of 4, and x
    // must hold n + 4 samples.
    for (size_t i = 0; i < n; i += 4) {
        // Drops the smallest and the largest of a to d; low and high are the two left, not
        // necessarily in that order. For 5 1 4 2 3 they are 2 and 4.
        V a = V::load(x + i), b = V::load(x + i + 1), c = V::load(x + i + 2), d = V::load(x + i + 3),
          e = V::load(x + i + 4), low = max(min(a, b), min(c, d)), high = min(max(a, b), max(c, d));
        // The median of five is now the median of low, high and e: max(2, min(4, 3)) = 3 in the
        // example.
        max(min(low, high), min(max(low, high), e)).store(y + i);
    }
}
// Keeps the window sorted and replaces one sample per step instead of sorting again. x must hold n
// + size samples, as the last step still takes in x[n - 1 + size].
void sortedWindow(const float* x, float* y, size_t n, size_t size) {
    std::vector<float> window(x, x + size);
    std::sort(window.begin(), window.end());
    for (size_t i = 0; i < n; ++i) {
        y[i] = window[size / 2];
        auto out = std::lower_bound(window.begin(), window.end(), x[i]);
        auto in = std::lower_bound(window.begin(), window.end(), x[i + size]);
        // Only the samples between the two places move, by one towards the gap. If 3 leaves 1 3 5
        // 7 and 6 enters, out is at 3 and in at 7; 5 moves left, in steps back, and the result is
        // 1 5 6 7.
        if (out < in) std::move(out + 1, in, out), --in;
        else std::move_backward(in, out, out + 1);
        *in = x[i + size];
    }
}

BENCH(zolsFilterMedian_32f, {{4096, 5}, {4096, 31}, {4096, 255}}) {
    auto x = data<float>(n + m), y = data<float>(n);
    int bytes;
    FUNCTION(zolsFilterMedianGetBufferSize)(int(m), dt32f, &bytes);
    auto buffer = data<uint8_t>(size_t(bytes));
    ours([=, size = int(m)](auto* filter) {
        // A window of size samples that ends at x[size - 1] begins at x[0], which is the first
        // window of the rivals too.
        return [=] { filter(x + size - 1, y, int(n), size, x, nullptr, buffer); };
    });
    if (m == 5) rival("loop", [=] { medianOf5(x, y, n); });
    else rival("sorted window", [=, size = m] { sortedWindow(x, y, n, size); });
}

}  // namespace
