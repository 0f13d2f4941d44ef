// The byte counts that size queries report, which are part of the interface. They follow from the way a length divides,
// by rules of their own: what a plan really holds is smaller.
#pragma once

#include "fft/dft/plan.h"
#include "zols/types.h"

namespace dft {

// Powers of two have limits of their own, those of the FFT.
template <class T> inline constexpr int largestLength = sizeof(T) == 4 ? (1 << 27) - 1 : (1 << 26) - 1;

struct Sizes { uint64_t plan = 0, init = 0, work = 0; };

// For n points or samples, n > 0; T is float or double. Returns what size queries do for a length that is too large.
template <class T> ZolResult sizesOf(int n, FftData data, Sizes& sizes);

}  // namespace dft
