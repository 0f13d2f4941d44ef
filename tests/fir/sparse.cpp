// Sparse filters against the sums that define them, bit for bit, in memory of the size that they ask for.
#include <gtest/gtest.h>

#include <algorithm>
#include <climits>
#include <random>
#include <vector>

#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/fir.h"

namespace {

// One order of additions: the longest delay first.
void add(float& sum, float tap, float x) { sum += tap * x; }
// Each part's two products are combined before they join the sum. Another grouping would round
// differently and fail the comparison of bits.
void add(Cplx32f& sum, Cplx32f tap, Cplx32f x) {
    sum.re += tap.re * x.re - tap.im * x.im, sum.im += tap.re * x.im + tap.im * x.re;
}

// x and y: what came before, the newest one last. Outputs go behind y.
template <class T> using Taps = std::vector<std::pair<int, T>>;
// Runs the filter the plain way, with every input and output kept in one growing array each. The
// past argument holds the earlier inputs, newest first, and behind them the earlier outputs, also
// newest first.
template <class T> std::vector<T> expected(const Taps<T>& taps, const Taps<T>& back, Fenced<T>& past, Fenced<T>& src) {
    // Delays ascend, so the last one is the longest and tells how much history is needed. A filter
    // without feedback needs no earlier outputs.
    const size_t order = size_t(taps.back().first), backOrder = back.empty() ? 0 : size_t(back.back().first);
    std::vector<T> x, y;
    // Turns the history round, so that time runs forward through x. For order 3 it pushes past[2],
    // past[1], past[0], and the first input lands at x[3].
    for (size_t i = order; i-- > 0;) x.push_back(past.get(i));
    for (size_t i = backOrder; i-- > 0;) y.push_back(past.get(order + i));
    for (size_t n = 0; n < src.length(); ++n) {
        T sum = {};
        x.push_back(src.get(n));
        // Going down from the last tap adds the longest delay first. With delays 3 and 7 the first
        // output takes x[0], which is past[6], then x[4], which is past[2].
        for (size_t i = taps.size(); i-- > 0;) add(sum, taps[i].second, x[order + n - size_t(taps[i].first)]);
        // Feedback joins after all the forward taps. Its delays must be at least 1, since y does
        // not yet hold the output being computed.
        for (size_t i = back.size(); i-- > 0;) add(sum, back[i].second, y[backOrder + n - size_t(back[i].first)]);
        y.push_back(sum);
    }
    // Drops the earlier outputs, leaving one output for each input.
    y.erase(y.begin(), y.begin() + ptrdiff_t(backOrder));
    return y;
}

// make(taps, delays, past, memory) builds a state, run(src, dst, len, state) filters.
template <class T, class Make, class Run>
void check(std::vector<int> delays, std::vector<int> backDelays, int bytes, Make make, Run run) {
    SCOPED_TRACE(testing::PrintToString(delays) + " " + testing::PrintToString(backDelays));
    const size_t order = size_t(delays.back()), backOrder = backDelays.empty() ? 0 : size_t(backDelays.back());
    // Long enough for the stream to pass the longest delay three times; the extra 40 leave
    // something to filter when both orders are 0.
    const size_t count = delays.size() + backDelays.size(), n = 3 * std::max(order, backOrder) + 40;
    Fenced<T> taps(count, 1), past(order + backOrder, 3), src(n, 1), dst(n, 3);
    Fenced<int> positions(count, 1);
    std::mt19937 random{unsigned(order)};
    Taps<T> forward, back;
    for (size_t i = 0; i < count; ++i) {
        // Taps and delays lie in one array each, the forward ones first and the feedback ones
        // behind them, as the IIR Init takes them.
        const bool feeds = i >= delays.size();
        const int delay = feeds ? backDelays[i - delays.size()] : delays[i];
        // Fills the tap float by float, so one loop serves float with one part and Cplx32f with
        // two.
        for (size_t k = 0; k < sizeof(T) / 4; ++k) {
            // The numerator lies between -1000 and 1000, so each part stays below 1/count and the
            // sizes of real taps add up to less than 1. Feedback therefore can't make the outputs
            // grow without bound.
            const float part = (float(random() % 2001) - 1000.f) / (1001.f * float(count));
            std::memcpy(reinterpret_cast<char*>(taps.data()) + i * sizeof(T) + 4 * k, &part, 4);
        }
        positions.set(i, delay);
        (feeds ? back : forward).emplace_back(delay, taps.get(i));
    }
    const std::vector<T> want = expected(forward, back, past, src);

    // Lengths just below, at and just above the orders, taken in rotation: order 7 starts with 1,
    // 8, 6, 7. The max calls keep a length from becoming 0, which the filters refuse.
    const size_t whole[] = {n}, pieces[] = {1, order + 1, std::max<size_t>(order, 2) - 1, std::max<size_t>(order, 1),
                                            backOrder + 1, 2, std::max<size_t>(backOrder, 1), 17};
    for (bool cut : {false, true}) {
        for (bool inPlace : {false, true}) {
            SCOPED_TRACE(testing::Message() << (cut ? "cut" : "whole") << (inPlace ? ", in place" : ""));
            // Whatever address the memory starts at, the state inside must lie on a multiple of
            // 16, and the reported size has to cover the bytes skipped for that.
            for (size_t shift : {0, 7, 15}) {
                Fenced<uint8_t> memory(size_t(bytes), shift);
                auto* state = make(taps, positions, past, memory);
                ASSERT_EQ(reinterpret_cast<uintptr_t>(state) % 16, 0u);
                // Wipes out the results of the round before, which would otherwise pass for new
                // ones.
                dst.randomize();
                if (inPlace) dst.copyFrom(src);
                const T* from = inPlace ? dst.data() : src.data();
                for (size_t i = 0, k = 0, len; i < n; i += len, ++k) {
                    // No history is passed between the pieces: the state alone has to carry it.
                    len = std::min(n - i, cut ? pieces[k % std::size(pieces)] : whole[0]);
                    ASSERT_EQ(run(from + i, dst.data() + i, int(len), state), zolOk);
                }
                for (size_t i = 0; i < n; ++i)
                    ASSERT_TRUE(sameBits(dst.get(i), want[i])) << i;
                // True for Forward, which has a getPast member. The lambda that builds IIR states
                // has none, so this part is left out for it.
                if constexpr (requires(Make m) { m.getPast; }) {
                    Fenced<T> line(order, 1);
                    ASSERT_EQ(make.getPast(state, line), zolOk);
                    // The line comes back newest first. Since n exceeds order, all of it stems
                    // from this stream and none from the history set at the start.
                    for (size_t i = 0; i < order; ++i) ASSERT_TRUE(sameBits(line.get(i), src.get(n - 1 - i))) << i;
                }
            }
        }
    }
}

// Builds a FIR state for check. Init gets no history; the setPast call that follows supplies it,
// so the set call is tested on the way and getPast stays at hand for the end of the stream.
template <class State, class T> struct Forward {
    ZolResult (*init)(State**, const T*, const int*, int, const T*, uint8_t*);
    ZolResult (*getPast)(const State*, T*);
    ZolResult (*setPast)(State*, const T*);
    int count;
    State* operator()(const T* taps, const int* delays, const T* past, uint8_t* memory) const {
        State* state = nullptr;
        EXPECT_EQ(init(&state, taps, delays, count, nullptr, memory), zolOk);
        EXPECT_EQ(setPast(state, past), zolOk);
        return state;
    }
};

TEST(FIRSparse, SumsInOneOrderHoweverTheStreamIsCut) {
    const NoFloatExceptions expected;
    for (std::vector<int> delays : std::vector<std::vector<int>>{
             {0}, {1}, {3, 7}, {0, 1, 2, 40}, {0, 600, 1300}, {0, 5, 6, 7, 8, 9, 31, 32, 33, 100}}) {
        // A lone delay of 0 has order 0, which the size call refuses, so 1 is asked for instead.
        const int count = int(delays.size()), order = std::max(1, delays.back());
        int bytes;
        ASSERT_EQ(zolsFIRSparseGetStateSize_32f(count, order, &bytes), zolOk);
        check<float>(delays, {}, bytes, Forward<FIRSparseState_32f, float>{zolsFIRSparseInit_32f,
                     zolsFIRSparseGetDlyLine_32f, zolsFIRSparseSetDlyLine_32f, count}, zolsFIRSparse_32f);
        ASSERT_EQ(zolsFIRSparseGetStateSize_32fc(count, order, &bytes), zolOk);
        check<Cplx32f>(delays, {}, bytes, Forward<FIRSparseState_32fc, Cplx32f>{zolsFIRSparseInit_32fc,
                       zolsFIRSparseGetDlyLine_32fc, zolsFIRSparseSetDlyLine_32fc, count}, zolsFIRSparse_32fc);
    }
}

TEST(IIRSparse, FeedsBackInOneOrderHoweverTheStreamIsCut) {
    const NoFloatExceptions expected;
    for (std::vector<int> delays : std::vector<std::vector<int>>{{0}, {2, 3}, {0, 700}}) {
        // The shortest feedback delay limits how many outputs can be computed at once: with 1 each
        // waits for the one before, with 33 up to 33 are independent. The sets cover short, long
        // and adjacent delays.
        for (std::vector<int> back : std::vector<std::vector<int>>{
                 {1}, {1, 2, 5}, {2}, {3}, {7, 8}, {1, 900}, {33, 34, 1000}, {4, 31, 32, 33, 34, 35}}) {
            const int count = int(delays.size()), backCount = int(back.size());
            int bytes;
            ASSERT_EQ(zolsIIRSparseGetStateSize_32f(count, backCount, delays.back(), back.back(), &bytes), zolOk);
            // Unlike Forward, this passes the history straight to Init, earlier inputs first and
            // earlier outputs behind them.
            auto make = [=](const float* taps, const int* positions, const float* past, uint8_t* memory) {
                IIRSparseState_32f* state = nullptr;
                EXPECT_EQ(zolsIIRSparseInit_32f(&state, taps, positions, count, backCount, past, memory), zolOk);
                return state;
            };
            check<float>(delays, back, bytes, make, zolsIIRSparse_32f);
        }
    }
}

TEST(FIRSparse, ReportsSizesAndRefusesWhatDoesNotFit) {
    int size = 0;
    const struct { int count, order, bytes, bytesC; } sizes[] = {
        {1, 1, 128, 144}, {5, 100, 1008, 1904}, {3, 7, 208, 320}};
    for (auto& s : sizes) {
        EXPECT_TRUE(zolsFIRSparseGetStateSize_32f(s.count, s.order, &size) == zolOk && size == s.bytes) << size;
        EXPECT_TRUE(zolsFIRSparseGetStateSize_32fc(s.count, s.order, &size) == zolOk && size == s.bytesC) << size;
    }
    // No feedback and orders of 0 are accepted here, while the FIR size call refuses order 0.
    EXPECT_TRUE(zolsIIRSparseGetStateSize_32f(1, 0, 0, 0, &size) == zolOk && size == 128) << size;
    EXPECT_TRUE(zolsIIRSparseGetStateSize_32f(3, 5, 10, 21, &size) == zolOk && size == 432) << size;

    EXPECT_EQ(zolsFIRSparseGetStateSize_32f(0, 0, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsFIRSparseGetStateSize_32f(0, 1, &size), zolErrBadTapCount);
    EXPECT_EQ(zolsFIRSparseGetStateSize_32f(1, 0, &size), zolErrBadTapCount);
    EXPECT_EQ(zolsFIRSparseGetStateSize_32f(1, 268435441, &size), zolErrStateTooLarge);
    EXPECT_EQ(zolsFIRSparseGetStateSize_32fc(1, INT_MAX, &size), zolErrStateTooLarge);
    EXPECT_EQ(zolsIIRSparseGetStateSize_32f(0, 0, -1, 0, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsIIRSparseGetStateSize_32f(0, 0, -1, 0, &size), zolErrBadFilterOrder);
    EXPECT_EQ(zolsIIRSparseGetStateSize_32f(1, -1, -1, 0, &size), zolErrBadFilterOrder);
    EXPECT_EQ(zolsIIRSparseGetStateSize_32f(1, 0, 0, -1, &size), zolErrBadSparsePositions);
    EXPECT_EQ(zolsIIRSparseGetStateSize_32f(1, 1, INT_MAX, INT_MAX, &size), zolErrStateTooLarge);
    // 432 is what the last successful call left, so none of the refusals above wrote to size. A
    // successful call added in between would change the number expected here.
    EXPECT_EQ(size, 432);

    // A refused Init writes nothing.
    const float taps[4] = {1, 1, 1, 1};
    // The FIR filter takes the first two delays of a row, the IIR filter the other two as well, as
    // feedback. Delays must ascend strictly, from 0 forward and from 1 for feedback. In the last
    // two rows the feedback delays 0, 2 and 2, 2 are at fault, and that is reported ahead of the
    // size.
    const struct { int delays[4]; ZolResult forward, withFeedback; } refused[] = {
        {{2, 2, 1, 2}, zolErrBadSparsePositions, zolErrBadSparsePositions},
        {{5, 3, 1, 2}, zolErrBadSparsePositions, zolErrBadSparsePositions},
        {{-1, 3, 1, 2}, zolErrBadSparsePositions, zolErrBadSparsePositions},
        {{0, INT_MAX, 1, 2}, zolErrStateTooLarge, zolErrStateTooLarge},
        {{0, INT_MAX, 0, 2}, zolErrStateTooLarge, zolErrBadSparsePositions},
        {{0, INT_MAX, 2, 2}, zolErrStateTooLarge, zolErrBadSparsePositions},
    };
    FIRSparseState_32f* fir = nullptr;
    IIRSparseState_32f* iir = nullptr;
    uint8_t memory[512] = {};
    for (auto& r : refused) {
        EXPECT_EQ(zolsFIRSparseInit_32f(&fir, taps, r.delays, 2, nullptr, memory), r.forward);
        EXPECT_EQ(zolsIIRSparseInit_32f(&iir, taps, r.delays, 2, 2, nullptr, memory), r.withFeedback);
    }
    EXPECT_EQ(zolsFIRSparseInit_32f(&fir, taps, refused[0].delays, 0, nullptr, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsFIRSparseInit_32f(&fir, taps, refused[0].delays, 0, nullptr, memory), zolErrBadTapCount);
    // Init refuses zero feedback taps, though the size call accepts them.
    EXPECT_EQ(zolsIIRSparseInit_32f(&iir, taps, refused[0].delays, 2, 0, nullptr, memory), zolErrBadFilterOrder);
    EXPECT_TRUE(!fir && !iir && std::all_of(memory, std::end(memory), [](uint8_t byte) { return !byte; }));

    float x = 1;
    const int delays[] = {0, 3, 1, 2};
    // Leftover bytes of 0x7F read as huge floats, so the output of 1 below shows that Init itself
    // cleared the history.
    std::fill(memory, std::end(memory), uint8_t(0x7F));
    ASSERT_EQ(zolsFIRSparseInit_32f(&fir, taps, delays, 2, nullptr, memory), zolOk);
    EXPECT_TRUE(zolsFIRSparse_32f(&x, &x, 1, fir) == zolOk && x == 1) << "zeros came before";
    EXPECT_EQ(zolsFIRSparse_32f(&x, nullptr, 0, fir), zolErrNullPointer);
    EXPECT_EQ(zolsFIRSparse_32f(&x, &x, 0, fir), zolErrBadLength);
    EXPECT_EQ(zolsFIRSparseGetDlyLine_32f(fir, nullptr), zolErrNullPointer);
    // The state tells its kind, so a FIR state passed to the IIR filter is refused.
    EXPECT_EQ(zolsIIRSparse_32f(&x, &x, 1, reinterpret_cast<IIRSparseState_32f*>(fir)), zolErrWrongObject);
    // This reuses the memory of the FIR state, so fir must not be used from here on.
    ASSERT_EQ(zolsIIRSparseInit_32f(&iir, taps, delays, 2, 2, nullptr, memory), zolOk);
    EXPECT_EQ(zolsIIRSparse_32f(&x, &x, 0, nullptr), zolErrNullPointer);
    EXPECT_EQ(zolsIIRSparse_32f(&x, &x, 0, iir), zolErrBadLength);
}

}  // namespace
