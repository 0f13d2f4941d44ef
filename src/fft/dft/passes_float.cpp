// Passes of interleaved floats.
#include "fft/dft/interleaved_passes.h"

INTERLEAVED_PASSES(float)
