// What callers may do with the floating-point unit, and tests with them: other modes, and trapped exceptions.
#pragma once

#include <gtest/gtest.h>
#include <xmmintrin.h>

#include <cfenv>

// Fails the test at the end of a scope in which ordinary numbers have raised an exception.
class NoFloatExceptions {
public:
    explicit NoFloatExceptions(const char* where = "") : where(where) { std::feclearexcept(FE_ALL_EXCEPT); }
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
