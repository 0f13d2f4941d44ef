// Hamming distances of rows of bytes: how many bits differ.
#include <array>
#include <bit>
#include <cstring>

#include "core/checks.h"
#include "core/element.h"
#include "core/entry.h"

namespace {

// A row against G others, which begin `step` bytes apart.
template <size_t G>
std::array<size_t, G> distances(const uint8_t* row, const uint8_t* others, size_t step, size_t bytes) {
    std::array<size_t, G> bits{};
    // memcpy lets both loads start at any address. On a little-endian machine the earliest bytes
    // are the lowest ones, so shifting right by 8 * seen drops just those already counted.
    auto compare = [&]<class Word>(Word, size_t i, size_t seen) {  // but for the first `seen` bytes
#pragma GCC unroll 4
        for (size_t g = 0; g < G; ++g) {
            Word a, b;
            std::memcpy(&a, row + i, sizeof a), std::memcpy(&b, others + g * step + i, sizeof b);
            // A byte's a ^ b is promoted to int, and popcount takes unsigned types only, hence the
            // casts.
            bits[g] += size_t(std::popcount(Word(Word(a ^ b) >> 8 * seen)));
        }
    };
    size_t i = 0;
    for (; i + 8 <= bytes; i += 8) compare(uint64_t(), i, 0);
    // The tail is taken from the last 8 bytes, which overlap the word before: with 13 bytes, i is
    // 8, the word starts at 5 and its first 3 bytes are dropped. Rows below 8 bytes are too short
    // for that and go byte by byte.
    if (i && i < bytes) compare(uint64_t(), bytes - 8, 8 - bytes % 8);
    else
        for (; i < bytes; ++i) compare(uint8_t(), i, 0);
    return bits;
}

ZolResult refused(int srcLen, int patternLen, int patternSize, AlgHint hint) {
    return firstError(length(patternLen), length(srcLen), length(patternSize),
                      require(patternSize < 65536, zolErrBadLength),
                      require(hint >= hintNone && hint <= hintAccurate, zolErrBadArgument));
}

}  // namespace

ENTRY(ZolResult, zolsPatternMatchGetBufferSize)(int srcLen, int patternLen, int patternSize, AlgHint hint,
                                                int* pBufferSize) {
    if (ZolResult bad = firstError(pointers(pBufferSize), refused(srcLen, patternLen, patternSize, hint))) return bad;
    *pBufferSize = 4;
    return zolOk;
}

ENTRY(ZolResult, zolsPatternMatch_8u16u)(const uint8_t* pSrc, int srcStep, int srcLen, const uint8_t* pPattern,
                                         int patternStep, int patternLen, int patternSize, uint16_t* pDst, AlgHint hint,
                                         uint8_t* pBuffer) {
    if (ZolResult bad = firstError(pointers(pPattern, pSrc, pDst, pBuffer),
                                   require(patternStep > 0 && srcStep > 0, zolErrBadRowStep),
                                   refused(srcLen, patternLen, patternSize, hint)))
        return bad;
    // Widened first, so that the offsets below are multiplied in size_t and not in int.
    const size_t step = size_t(srcStep), rows = size_t(srcLen);
    for (size_t p = 0; p < size_t(patternLen); ++p) {
        const uint8_t* pattern = pPattern + p * size_t(patternStep);
        // Results are packed without gaps: pattern p against source row s goes to pDst[p * srcLen
        // + s].
        auto row = [&, dst = pDst + p * rows]<size_t G>(size_t s, std::array<size_t, G> bits) {
            // A row may have 65535 bytes, or 524280 bits, so counts are capped: 8192 bytes that
            // differ in every bit give 65535, not 0.
            for (size_t g = 0; g < G; ++g) anywhere(dst)[s + g] = uint16_t(std::min<size_t>(bits[g], UINT16_MAX));
        };
        size_t s = 0;
        for (; s + 4 <= rows; s += 4) row(s, distances<4>(pattern, pSrc + s * step, step, size_t(patternSize)));
        for (; s < rows; ++s) row(s, distances<1>(pattern, pSrc + s * step, step, size_t(patternSize)));
    }
    return zolOk;
}
