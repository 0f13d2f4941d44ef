// zolSP: signal processing on plain arrays. This header brings the whole interface, valid in C99
// and C++; each family can also be had alone.
#ifndef ZOLS_H
#define ZOLS_H

#include "zols/add.h"
#include "zols/add_product.h"
#include "zols/convert.h"
#include "zols/convolution.h"
#include "zols/copy.h"
#include "zols/design.h"
#include "zols/dft.h"
#include "zols/divide.h"
#include "zols/extremes.h"
#include "zols/fft.h"
#include "zols/fir.h"
#include "zols/functions.h"
#include "zols/generate.h"
#include "zols/iir.h"
#include "zols/layout.h"
#include "zols/logic.h"
#include "zols/memory.h"
#include "zols/multiply.h"
#include "zols/polar.h"
#include "zols/resample.h"
#include "zols/search.h"
#include "zols/sort.h"
#include "zols/statistics.h"
#include "zols/threshold.h"
#include "zols/transform.h"
#include "zols/types.h"
#include "zols/wavelet.h"
#include "zols/window.h"

#endif
