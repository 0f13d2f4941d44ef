// How thresholds are exported: with a level (and what else a form takes), out of place and in place.
#pragma once

#include "core/checks.h"
#include "core/entry.h"
#include "core/loops.h"

// Written as !(level < 0) so that a NaN level passes; level >= 0 would refuse it.
template <class T> constexpr ZolResult notNegative(T level) { return require(!(level < 0), zolErrNegativeLevel); }

// function is pasted as text and looked up where the macro is used, so each source file supplies
// its own byRelation.
#define THRESHOLD_BY_RELATION(name, inPlace, T, function) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len, Part<T> level, CmpOp relOp) { \
        return function(pSrc, pDst, len, level, relOp); \
    } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len, Part<T> level, CmpOp relOp) { \
        return function(pSrcDst, pSrcDst, len, level, relOp); \
    }

#define THRESHOLD(name, inPlace, T, function) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len, Part<T> level) { \
        return function(pSrc, pDst, len, level); \
    } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len, Part<T> level) { return function(pSrcDst, pSrcDst, len, level); }

// The level is a Part<T> but the value a whole T: a complex sample is compared by magnitude with a
// real level and replaced by a complex value.
#define THRESHOLD_WITH_VALUE(name, inPlace, T, function) \
    ENTRY(ZolResult, name)(const T* pSrc, T* pDst, int len, Part<T> level, T value) { \
        return function(pSrc, pDst, len, level, value); \
    } \
    ENTRY(ZolResult, inPlace)(T* pSrcDst, int len, Part<T> level, T value) { \
        return function(pSrcDst, pSrcDst, len, level, value); \
    }
