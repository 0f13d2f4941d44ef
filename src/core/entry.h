// How an exported function is defined.
#pragma once

#include "zols.h"

// Begins the definition of q5_NAME, which the library calls, and exports it as NAME, which users
// call. The signature must be that of the prototype in the public header, or it doesn't compile.
#define ENTRY(result, name)                                                                      \
    extern "C" decltype(::name) q5_##name;                                                       \
    extern "C" __attribute__((visibility("default"), alias("q5_" #name))) decltype(::name) name; \
    result q5_##name
