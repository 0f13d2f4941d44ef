// Roots of unity for tables.
#pragma once

#include "fft/points.h"

namespace dft {

// exp(-2πi k/n) for k = 0 to n - 1.
template <class T> void makeCircle(size_t n, Point<T>* circle);

}  // namespace dft
