// What tests of transforms share: memory for plans, and the factor of a scaling flag.
#pragma once

#include <gtest/gtest.h>

#include <cmath>

#include "support/fenced.h"
#include "zols/types.h"

// Memory behind a multiple of 64, where a plan has the least room.
struct Memory {
    explicit Memory(int size) : size(size_t(size)), behind((63 - this->size) % 64), bytes(this->size, behind) {}
    ~Memory() {
        for (size_t i = 0; i < behind; ++i) EXPECT_EQ(bytes.data()[size + i], 0) << "written behind the memory";
    }
    operator uint8_t*() { return size ? bytes.data() : nullptr; }
    size_t size, behind;
    Fenced<uint8_t> bytes;
};

// What a transform with this flag multiplies its results by.
inline long double factor(int flag, bool inverse, size_t n) {
    if (flag == scaleBySqrtN) return 1 / std::sqrt((long double)n);
    return flag == (inverse ? scaleInvByN : scaleFwdByN) ? 1.0L / n : 1;
}
