// Must not compile: the definition differs from the public header.
#include "core/entry.h"
ENTRY(ZolResult, zolsAdd_32f)(const float*, const float*, float*, long) { return zolOk; }
