// How an exported function is defined.
#pragma once

#include "core/flatten.h"
#include "zols.h"

// Begins the definition of q5_NAME (q5: built for SSE4.2), and exports it as NAME, which users and other families call.
// The signature must be that of the prototype in the public header, or it doesn't compile.
// All that it calls is inlined, so that few elements take no longer than in a plain loop. An in-place function may call
// its out-of-place twin by the public name: that stays a call, and saves a second copy of the loop. Those of
// floating-point vectors and of the FFT don't, as it would cost them time.
#define ENTRY(result, name) ENTRY_WITH_CALLS(FLATTEN result, name)

// The same for set-up, for what works on objects, and for what would grow too large: its calls stay calls.
#define ENTRY_WITH_CALLS(result, name)                                                           \
    extern "C" decltype(::name) q5_##name;                                                       \
    extern "C" __attribute__((visibility("default"), alias("q5_" #name))) decltype(::name) name; \
    result q5_##name
