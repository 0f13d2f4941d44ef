// The passes of interleaved points.
#pragma once

#include "fft/dft/any_pass.h"

// Instantiates the pass templates for one element type, and is used outside any namespace because
// it opens dft itself. Only passes that read the source come in two directions, since reading it
// backwards makes the whole transform inverse. Only those that can come last also store through a
// scaled place; a first pass with others behind it writes unscaled points.
#define INTERLEAVED_PASSES(T)                                                                                     \
    namespace dft {                                                                                               \
    template void runAtOnce<false>(int, Interleaved<const T>, Interleaved<T>);                                    \
    template void runAtOnce<true>(int, Interleaved<const T>, Interleaved<T>);                                     \
    template void runAtOnce<false>(int, Interleaved<const T>, Scaled<Interleaved<T>>);                            \
    template void runAtOnce<true>(int, Interleaved<const T>, Scaled<Interleaved<T>>);                             \
    template void runFirst<false>(int, Interleaved<const T>, Interleaved<T>, size_t);                             \
    template void runFirst<true>(int, Interleaved<const T>, Interleaved<T>, size_t);                              \
    template void runLater(int, Interleaved<const T>, Interleaved<T>, size_t, size_t, const T*);                  \
    template void runLater(int, Interleaved<const T>, Scaled<Interleaved<T>>, size_t, size_t, const T*);          \
    }
