// A channel of a wavelet transform: its filters and the end of what it has seen.
#pragma once

#include <algorithm>

#include "core/copy.h"
#include "core/memory.h"
#include "xform/wavelet/filter.h"

namespace wavelets {

// The samples before a call, and behind them those of the call that outputs need together with them. In many short
// calls they wander through the room, so that few calls must move them.
struct Line {
    float* room;        // 2 keep + more numbers
    size_t keep, more;  // samples of the line, and at least so many behind it
    size_t begin = 0;

    float* samples() const { return room + begin; }
    float* end() const { return samples() + keep; }

    void append(const float* x, size_t n) {
        const size_t some = n < keep ? n : std::min(n, more);
        if (begin + some > keep + more) move(samples(), room, keep), begin = 0;
        copy(x, end(), some);
    }
    void pass(const float* x, size_t n) {  // the samples that were appended, when their call is done
        if (n < keep) begin += n;
        else copy(x + (n - keep), room, keep), begin = 0;
    }
};

// Output m of a call is a sum over `count` of its samples, from sample step m - reach on.
struct Branch {
    const float* taps;  // for the oldest sample first
    size_t count;
    ptrdiff_t reach;

    // Outputs `from` to `from + n` of the call that brings the samples x.
    template <size_t step> void run(const Line& line, const float* x, size_t from, size_t n, float* y) const {
        const ptrdiff_t at = ptrdiff_t(step * from) - reach;
        const size_t begun = size_t(std::max<ptrdiff_t>(0, ptrdiff_t(step) - 1 - at)) / step;  // outputs, in the line
        const size_t early = std::min(n, (begun + 3) / 4 * 4);  // in whole registers
        if (early) filter<step>(taps, count, line.end() + at, y, early);
        if (early < n) filter<step>(taps, count, x + (at + ptrdiff_t(step * early)), y + early, n - early);
    }
};

// What a caller says of a channel.
struct Taps {
    const float* values;
    int count, offset;
};

// Analysis has one branch: all taps, two samples a step. Synthesis has two, for the even outputs and the odd ones:
// every second tap, one sample a step.
template <size_t branches> struct Channel {
    Line line;
    Branch branch[branches];

    bool isSound() const { return branch[0].taps && line.room && line.begin <= line.keep + line.more; }

    static Channel* build(Memory& memory, Taps taps) {
        constexpr ptrdiff_t step = branches;
        const ptrdiff_t n = taps.count, offset = branches == 2 && taps.offset < 0 ? 1 : taps.offset;
        Channel* c = memory.take<Channel>(1);
        for (ptrdiff_t r = 0; r < step; ++r) {
            const ptrdiff_t first = (r + offset) % step, count = (n - first + step - 1) / step;
            float* own = memory.take<float>(uint64_t(count));
            for (ptrdiff_t j = 0; j < count; ++j) own[j] = anywhere(taps.values)[first + step * (count - 1 - j)];
            c->branch[r] = {own, size_t(count), count - 1 + (offset + first - r) / step};
        }
        const size_t keep = size_t(std::max<ptrdiff_t>(0, (n + offset - 1) / step));
        const size_t more = size_t((n - 1) / step) + 3 * (2 / branches);  // for the last output that begins in the
                                                                          // line, and three in the same register
        c->line = {memory.take<float>(2 * keep + more), keep, more};
        zero(c->line.samples(), keep);
        return c;
    }
};
using Analysis = Channel<1>;
using Synthesis = Channel<2>;

}  // namespace wavelets
