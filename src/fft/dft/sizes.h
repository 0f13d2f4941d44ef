// The byte counts that size queries report, which are part of the interface. They follow from the way a length divides,
// by rules of their own: what a plan really holds is smaller.
#pragma once

#include <cstddef>
#include <cstdint>

namespace dft {

enum class Data { complex, split, real };

// How a length divides. Powers of two are transformed by an FFT plan, up to 16 beside the others.
enum class Class { few, powerOfTwo, composite, prime, chirp, none };

struct Sizes {
    Class kind = Class::none;
    uint64_t plan = 0, init = 0, work = 0;
    int convolution = 0;  // the longest one that a chirp has room for
};

// For n points or samples, n > 0; T is float or double.
template <class T> Sizes sizesOf(int n, Data data);

}  // namespace dft
