// Passes of interleaved doubles.
#include "fft/dft/interleaved_passes.h"

INTERLEAVED_PASSES(double)
