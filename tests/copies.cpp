// Plans and states copied byte by byte, when the memory where they were built is gone: those that hold addresses are
// refused, the others work on. Memory that holds no object is refused, too.
#include <gtest/gtest.h>
#include <sys/mman.h>
#include <xmmintrin.h>

#include <algorithm>
#include <cstring>

#include "zols.h"

namespace {

struct Any {  // goes where a pointer of any type goes
    void* p;
    template <class T> operator T*() const { return static_cast<T*>(p); }
};

// Both the space in which each object is built and the size of the work buffer.
constexpr size_t room = 1 << 17;
alignas(64) uint8_t buffer[room], numbers[4096];
// Where the object starts. Inits that take `address` store it there, and for the others the test
// has already set it to the start of the memory.
void* built;
const Any work{buffer}, x{numbers}, address{&built};  // where some Inits tell it
const float taps[] = {1, 0.5f, 0.25f, 1, 0.5f, 0.25f, 1, 0.5f, 0.25f, 1, 0.5f, 0.25f};
const double taps64[] = {1, 0.5, 0.25, 1, 0.5, 0.25, 1, 0.5};
const int delays[] = {1, 40, 1, 40};
// The resampling calls read and advance this time. They set it to 0 within the argument, so that
// the original and its copy start from the same moment.
double moment;
int count;

// One row for each kind of object: how to build it and how to use it. The lambdas capture nothing,
// which lets them convert to plain function pointers, so what they share lives in the variables
// above. Rows may repeat an Init with another call, because each entry point has to recognise a
// bad object by itself.
const struct {
    const char* name;
    // A 0 means that the first word isn't checked, and that the second test skips the row.
    uint32_t kind;  // the first word, where the inner interface fixes it
    // Whether a copy must give the same results as the original; otherwise it must be refused.
    bool works;
    ZolResult (*build)(Any memory), (*call)(Any object);  // the call changes x
} cases[] = {
    {"FFT of 4 points", 5, true, [](Any at) { return zolsFFTInit_C_32fc(address, 2, scaleNone, 0, at, work); },
     [](Any plan) { return zolsFFTFwd_CToC_32fc_I(x, plan, work); }},
    {"FFT of 256 points", 5, false, [](Any at) { return zolsFFTInit_C_32fc(address, 8, scaleNone, 0, at, work); },
     [](Any plan) { return zolsFFTFwd_CToC_32fc_I(x, plan, work); }},
    {"FFT of 4 halves", 4, false, [](Any at) { return zolsFFTInit_C_16fc(address, 2, scaleNone, 0, at, work); },
     [](Any plan) { return zolsFFTFwd_CToC_16fc(x, x, plan, work); }},
    {"DFT of 20 points", 15, true, [](Any at) { return zolsDFTInit_C_32fc(20, scaleNone, 0, at, work); },
     [](Any plan) { return zolsDFTFwd_CToC_32fc(x, x, plan, work); }},
    {"DFT of 16 points", 15, false, [](Any at) { return zolsDFTInit_C_32fc(16, scaleNone, 0, at, work); },
     [](Any plan) { return zolsDFTFwd_CToC_32fc(x, x, plan, work); }},
    {"DFT of 17 samples", 17, false, [](Any at) { return zolsDFTInit_R_32f(17, scaleNone, 0, at, work); },
     [](Any plan) { return zolsDFTFwd_RToPerm_32f(x, x, plan, work); }},
    {"DFT of 9 halves", 12, true, [](Any at) { return zolsDFTInit_C_16fc(9, scaleNone, 0, at, work); },
     [](Any plan) { return zolsDFTFwd_CToC_16fc(x, x, plan, work); }},
    {"DFT of 100 halves", 12, false, [](Any at) { return zolsDFTInit_C_16fc(100, scaleNone, 0, at, work); },
     [](Any plan) { return zolsDFTFwd_CToC_16fc(x, x, plan, work); }},
    {"DCT of 8 numbers", 23, true, [](Any at) { return zolsDCTFwdInit_32f(address, 8, 0, at, work); },
     [](Any plan) { return zolsDCTFwd_32f_I(x, plan, work); }},
    {"DCT of 9 numbers", 23, false, [](Any at) { return zolsDCTFwdInit_32f(address, 9, 0, at, work); },
     [](Any plan) { return zolsDCTFwd_32f_I(x, plan, work); }},
    {"DCT of 16 numbers", 23, false, [](Any at) { return zolsDCTFwdInit_32f(address, 16, 0, at, work); },
     [](Any plan) { return zolsDCTFwd_32f_I(x, plan, work); }},
    {"Hilbert transform of 9 samples", 0x434D4146, true, [](Any at) { return zolsHilbertInit_32f32fc(9, 0, at, work); },
     [](Any plan) { return zolsHilbert_32f32fc(x, x, plan, work); }},
    {"Hilbert transform of 100 samples", 0x434D4145, false,
     [](Any at) { return zolsHilbertInit_64f64fc(100, 0, at, work); },
     [](Any plan) { return zolsHilbert_64f64fc(x, x, plan, work); }},
    {"wavelet analysis", 45, false, [](Any at) { return zolsWTFwdInit_32f(at, taps, 4, 0, taps, 4, 0); },
     [](Any state) { return zolsWTFwd_32f(taps, x, work, 4, state); }},
    {"wavelet synthesis", 54, false, [](Any at) { return zolsWTInvInit_32f(at, taps, 4, 0, taps, 4, 0); },
     [](Any state) { return zolsWTInv_32f(taps, taps, 4, x, state); }},
    {"delay lines of a wavelet", 54, false, [](Any at) { return zolsWTInvInit_32f(at, taps, 4, 0, taps, 4, 0); },
     [](Any state) { return zolsWTInvGetDlyLine_32f(state, x, x); }},
    {"FIR filter", 0, false, [](Any at) { return zolsFIRSRInit_32f(taps, 4, methodAuto, at); },
     [](Any plan) { return zolsFIRSR_32f(x, x, 99, plan, nullptr, nullptr, work); }},
    {"FIR filter between rates", 0, false, [](Any at) { return zolsFIRMRInit_64f(taps64, 4, 2, 0, 3, 0, at); },
     [](Any plan) { return zolsFIRMR_64f(x, x, 9, plan, nullptr, nullptr, work); }},
    {"FIR filter between equal rates", 0, false, [](Any at) { return zolsFIRMRInit_32f(taps, 4, 1, 0, 1, 0, at); },
     [](Any plan) { return zolsFIRMR_32f(x, x, 9, plan, nullptr, nullptr, work); }},
    {"adaptive filter", 0x4C4D5331, false, [](Any at) { return zolsFIRLMSInit_32f(address, taps, 4, nullptr, 0, at); },
     [](Any state) { return zolsFIRLMS_32f(taps, taps, x, 9, state, 0.5f); }},
    {"taps of an adaptive filter", 0x4C4D5300, false,
     [](Any at) { return zolsFIRLMSInit32f_16s(address, taps, 4, nullptr, 0, at); },
     [](Any state) { return zolsFIRLMSGetTaps32f_16s(state, x); }},
    {"sparse filter", 0, false, [](Any at) { return zolsFIRSparseInit_32f(address, taps, delays, 2, nullptr, at); },
     [](Any state) { return zolsFIRSparse_32f(x, x, 99, state); }},
    {"delay line of a sparse filter", 0, false,
     [](Any at) { return zolsFIRSparseInit_32f(address, taps, delays, 2, nullptr, at); },
     [](Any state) { return zolsFIRSparseGetDlyLine_32f(state, x); }},
    {"sparse filter with feedback", 0, false,
     [](Any at) { return zolsIIRSparseInit_32f(address, taps, delays, 2, 2, nullptr, at); },
     [](Any state) { return zolsIIRSparse_32f(x, x, 99, state); }},
    {"IIR filter of order 2", 0x49493031, true, [](Any at) { return zolsIIRInit_32f(address, taps, 2, nullptr, at); },
     [](Any state) { return zolsIIR_32f_I(x, 99, state); }},
    {"IIR filter of order 2 for integers", 0x49493035, false,
     [](Any at) { return zolsIIRInit32f_16s(address, taps, 2, nullptr, at); },
     [](Any state) { return zolsIIR32f_16s_ISfs(x, 99, state, 0); }},
    {"IIR filter of order 3", 0x49493133, false,
     [](Any at) { return zolsIIRInit_64f(address, taps64, 3, nullptr, at); },
     [](Any state) { return zolsIIR_64f_I(x, 99, state); }},
    {"IIR filter of two sections", 0x49493032, false,
     [](Any at) { return zolsIIRInit_BiQuad_32f(address, taps, 2, nullptr, at); },
     [](Any state) { return zolsIIR_32f_I(x, 99, state); }},
    {"IIR filter of a section in direct form I", 0x49493239, false,
     [](Any at) { return zolsIIRInit_BiQuad_DF1_32f(address, taps, 1, nullptr, at); },
     [](Any state) { return zolsIIR_32f_I(x, 99, state); }},
    {"zero-phase filter of order 2", 0x49493031, false,
     [](Any at) { return zolsIIRIIRInit_32f(address, taps, 2, nullptr, at); },
     [](Any state) { return zolsIIRIIR_32f_I(x, 99, state); }},
    {"random numbers", 39, true, [](Any at) { return zolsRandUniformInit_32f(at, 0, 1, 5); },
     [](Any state) { return zolsRandUniform_32f(x, 99, state); }},
    {"resampling by any factor", 0, true, [](Any at) { return zolsResamplePolyphaseInit_32f(4, 16, 0.9f, 9, at, 0); },
     [](Any plan) { return zolsResamplePolyphase_32f(taps + 4, 3, x, 1.5, 1, &(moment = 0), &count, plan); }},
    {"resampling by a ratio", 0, true,
     [](Any at) { return zolsResamplePolyphaseFixedInit_32f(2, 3, 4, 0.9f, 9, at, 0); },
     [](Any plan) { return zolsResamplePolyphaseFixed_32f(taps + 4, 3, x, 1, &(moment = 0), &count, plan); }},
};

TEST(Copies, WorkOrAreRefused) {
    const unsigned mode = _mm_getcsr();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        // Four rooms in one mapping: the original in the first, the copy in the second, and the
        // shifted copy from 16 bytes into the third, which ends in the fourth.
        auto* old = static_cast<uint8_t*>(
            mmap(nullptr, 4 * room, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0));
        // The copy keeps the original's alignment, since a room is a multiple of the page size.
        // The shifted one loses alignment to 32 and 64 bytes, so parts placed by rounding
        // addresses up would be looked for elsewhere.
        auto *copy = old + room, *shifted = copy + room + 16;
        built = old;
        ASSERT_EQ(c.build(Any{old}), zolOk);
        EXPECT_TRUE(!c.kind || !memcmp(built, &c.kind, sizeof c.kind));
        // Copied before the first call, because filters and random generators change their state
        // as they run. A later copy would continue from there and couldn't repeat the original's
        // output.
        memcpy(copy, old, room), memcpy(shifted, old, room);
        // An Init may place its object some way into the memory, so the copies have to be
        // addressed at the same offset.
        const ptrdiff_t at = static_cast<uint8_t*>(built) - old;
        // Loads the same input each time, the taps followed by zeros, and returns the result code
        // with all 4096 bytes. Comparing two calls thus compares everything they left in
        // `numbers`.
        auto call = [&](uint8_t* memory) {
            memset(numbers, 0, sizeof numbers), memcpy(numbers, taps, sizeof taps);
            const ZolResult result = c.call(Any{memory + at});
            return std::pair(result, std::vector(numbers, numbers + sizeof numbers));
        };
        const auto before = call(old);
        ASSERT_EQ(before.first, zolOk);
        // With the original unmapped, an address left over in a copy leads to a crash instead of
        // quietly finding the old data.
        munmap(old, room);
        if (c.works) {
            // Both the result code and the output must match those of the original, byte for byte.
            EXPECT_EQ(call(copy), before);
        } else {
            EXPECT_EQ(call(copy).first, zolErrWrongObject);
            EXPECT_EQ(call(shifted).first, zolErrWrongObject);
            // The taps are still at the front of the data, so the refused call hasn't replaced
            // them with results.
            EXPECT_EQ(memcmp(numbers, taps, sizeof taps), 0);
        }
        // The first room is gone already; this releases the other three.
        munmap(copy, 3 * room);
    }
    _mm_setcsr(mode);  // plans for halves have switched denormals off
}

TEST(Copies, SmallNumbersAreNoObject) {
    alignas(64) static uint32_t memory[room / 4];
    // Each word is 60, so sizes and orders read from here look plausible, while two words together
    // make a 64-bit address of 0x3C0000003C.
    std::fill(std::begin(memory), std::end(memory), 60);
    for (const auto& c : cases) {
        if (!c.kind) continue;
        SCOPED_TRACE(c.name);
        // The right first word gets the memory past a check of the kind alone, so the refusal has
        // to come from the rest. Only this word is set anew for each case, as a refused call has
        // no reason to change the others.
        memory[0] = c.kind;
        // Filled with ones, so that the counts below reveal a changed byte in the work buffer or
        // in the data.
        memset(buffer, 1, sizeof buffer), memset(numbers, 1, sizeof numbers);
        EXPECT_EQ(c.call(Any{memory}), zolErrWrongObject);
        EXPECT_EQ(std::count(buffer, std::end(buffer), 1), sizeof buffer);
        EXPECT_EQ(std::count(numbers, std::end(numbers), 1), sizeof numbers);
    }
}

}  // namespace
