// How an exported function is defined.
#pragma once

#include "core/flatten.h"
#include "zols.h"

// Begins the definition of q5_NAME, and exports it as NAME, which users call, and other families, too. The signature
// must be that of the prototype in the public header, or it doesn't compile.
// What it calls becomes part of it, so that few elements take no longer than in a plain loop. Functions in place call
// the one with a destination of its own, which stays a call; but not those of floating-point vectors and the FFT, where
// that would show.
#define ENTRY(result, name) ENTRY_WITH_CALLS(FLATTEN result, name)

// The same for set-up, for what works on objects, and for what would grow too large: its calls stay calls.
#define ENTRY_WITH_CALLS(result, name)                                                           \
    extern "C" decltype(::name) q5_##name;                                                       \
    extern "C" __attribute__((visibility("default"), alias("q5_" #name))) decltype(::name) name; \
    result q5_##name
