// What convolution and correlation read from their arguments.
#pragma once

#include "core/checks.h"

// Lengths of two signals, whose convolution must fit 2^31 - 1 samples.
constexpr ZolResult bothLengths(int len1, int len2) {
    return firstError(length(len1), length(len2), require(int64_t(len1) + len2 - 1 <= INT32_MAX, zolErrBadLength));
}

constexpr FilterMethod methodOf(int algType) { return algType & 0xFF; }
constexpr CorrNorm normOf(int algType) { return algType & 0xFF00; }
constexpr ZolResult method(int algType) { return require(methodOf(algType) <= methodFFT, zolErrBadMethod); }
constexpr ZolResult norm(int algType) { return require(normOf(algType) <= normUnbiased, zolErrBadMethod); }

// query(T()) for the sample type that a size query asks for.
template <class Query> ZolResult forType(DataType type, Query query) {
    switch (type) {
        case dt32f: return query(float());
        case dt64f: return query(double());
        case dt32fc: return query(Cplx32f());
        case dt64fc: return query(Cplx64f());
        default: return zolErrBadDataType;
    }
}
