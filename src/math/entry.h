// Scaled functions of one vector, and their twins in place.
#pragma once

#include "core/entry.h"

#define SCALED_FUNCTION(name, inPlace, T, function) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len, int scaleFactor) { \
        return function(pSrc, pDst, len, scaleFactor); \
    } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len, int scaleFactor) { \
        return name(pSrcDst, pSrcDst, len, scaleFactor); \
    }
