// Whole vectors in, one result out: at every kind of address, next to unreadable pages, for many lengths.
#pragma once

#include <gtest/gtest.h>

#include <numeric>
#include <vector>

#include "support/fenced.h"
#include "zols.h"

inline const std::vector<size_t> lengths = [] {
    std::vector<size_t> n(150);
    std::iota(n.begin(), n.end(), 1);
    n.insert(n.end(), {255, 256, 511, 512, 1029, 4133, 32768, 32771, 70001});
    return n;
}();

// call(x, y, n, &result) must give the same bits everywhere, and what check(x, y, n, result) says: x and y take an
// index.
template <class R, class S, class T, class Call, class Check> void everywhere(Call call, Check check) {
    for (size_t n : lengths) {
        R first{};
        for (size_t shift : {0, 1, 2, 4, 8, 11}) {
            Fenced<S> x(n, shift, shift % 3 ? Fence::before : Fence::behind);
            Fenced<T> y(n, shift * 5 % 16, shift % 3 ? Fence::before : Fence::behind);
            y.randomize(2);
            R result;
            std::memset(static_cast<void*>(&result), 0, sizeof result);
            ASSERT_EQ(call(x.data(), y.data(), int(n), &result), zolOk);
            if (shift) ASSERT_TRUE(sameBits(result, first)) << n << " elements, shift " << shift;
            else check([&](size_t i) { return x.get(i); }, [&](size_t i) { return y.get(i); }, n, first = result);
            if (testing::Test::HasFatalFailure()) return;
        }
    }
}
