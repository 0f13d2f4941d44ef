// What the library's other families use of the discrete Fourier transform: the objects behind its plans, which
// transform any length in memory that their owner lays out.
//     Memory memory(mine, 16);
//     dft::Transform<float> points(n, memory);               // complex points; chooses how
//     points.fill(scratch);                                  // scratchPoints() points
//     float* result = points.alternate<false>(a, b, work);   // in a or b, n points each; work: workPoints()
#pragma once

#include "fft/dft/real_transform.h"
#include "zols/dft.h"
