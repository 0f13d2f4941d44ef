// What callers may do with the floating-point unit, and tests with them: other modes, and trapped exceptions.
#pragma once

#include <gtest/gtest.h>
#include <xmmintrin.h>

#include <cfenv>
#include <cstdint>

// Fails the test at the end of a scope in which ordinary numbers have raised an exception. So do variables that are
// computed with before they are set: signalling NaNs lie where the next functions will have theirs.
class NoFloatExceptions {
public:
    [[gnu::noinline]] explicit NoFloatExceptions(const char* where = "") : where(where) {
        volatile uint32_t stack[4096];
        for (volatile uint32_t& bits : stack) bits = 0x7FA00000;
        std::feclearexcept(FE_ALL_EXCEPT);
    }
    ~NoFloatExceptions() { EXPECT_FALSE(std::fetestexcept(FE_INVALID | FE_DIVBYZERO | FE_OVERFLOW)) << where; }
    NoFloatExceptions(const NoFloatExceptions&) = delete;

private:
    const char* const where;
};

// Runs a body in unusual modes of the caller, and checks that it finds them unchanged.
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
