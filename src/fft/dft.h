// What the library's other families use of the discrete Fourier transform: the objects behind its plans, which
// transform any length in memory that their owner lays out.
//     Memory memory(mine, 16);
//     dft::Transform<float> points(n, memory);               // complex points; chooses how
//     points.fill(scratch);                                  // scratchPoints() points
//     float* result = points.alternate<false>(a, b, work);   // in a or b, n points each; work: workPoints()
//
// How a transform runs, and where to read it, in dft/:
//     plan.h, plan.cpp     Init chooses a method by the length (powers of two: the FFT) and fills its tables
//     complex.h, real.h    the exports: checks, then that method; half precision via floats (half.cpp)
//     at_once.h            short lengths: one butterfly (any_butterfly.h)
//     transform.h          all others: in passes, or as a convolution
//     passes.h             how a length is divided, and its passes in turn; each is one of one_pass.h or primes.h
//     convolution.h        lengths with large primes: through transforms of other lengths
//     real_transform.h     real data: even lengths as half as many points, odd ones in rows (rows.h) if they divide
#pragma once

#include "fft/dft/real_transform.h"
#include "zols/dft.h"
