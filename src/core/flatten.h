// FLATTEN before a function: all that it calls is inlined.
#pragma once

#ifdef __SANITIZE_ADDRESS__  // its checks would take the compiler minutes
#define FLATTEN
#else
#define FLATTEN __attribute__((flatten))
#endif
