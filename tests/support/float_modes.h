// Runs a body in unusual floating-point modes of the caller, and checks that it finds them unchanged.
#pragma once

#include <gtest/gtest.h>
#include <xmmintrin.h>

// `kept` names the bits to check: control bits and the flag for invalid operations; the others may stay raised.
template <class Body> void inEveryFloatMode(Body body, const unsigned kept = 0xFFC1) {
    const unsigned before = _mm_getcsr();
    for (unsigned mode : {0x1F80u, 0x3F80u | 0x8040u, 0x5F80u | 1u, 0x7F80u | 0x8040u}) {
        _mm_setcsr(mode);
        body();
        unsigned after = _mm_getcsr();
        _mm_setcsr(before);
        ASSERT_EQ(after & kept, mode & kept) << std::hex << mode;
        if (testing::Test::HasFatalFailure()) return;
    }
}
