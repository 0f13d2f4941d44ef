// Bytes are counted, few of them sorted in wider lanes.
#pragma once

#include "core/convert.h"
#include "sort/sort_keys.h"

template <bool descending> void sortBytes(uint8_t* a, size_t n) {
    if (n <= 256) {
        int16_t wide[256];
        constexpr int16_t turn = descending ? -1 : 0;
        for (size_t i = 0; i < n; ++i) wide[i] = int16_t(a[i] ^ turn);
        sortKeys(wide, n);
        for (size_t i = 0; i < n; ++i) a[i] = uint8_t(wide[i] ^ turn);
        return;
    }
    // Four tables, so that equal neighbours don't wait for each other. Pieces keep their counters within 32 bits.
    uint32_t counts[4][256];
    uint64_t all[256] = {};
    for (size_t done = 0; done < n; ) {
        const size_t end = std::min(n, done + (size_t(1) << 31));
        std::memset(counts, 0, sizeof counts);
        size_t i = done;
        for (; i + 4 <= end; i += 4)
            ++counts[0][a[i]], ++counts[1][a[i + 1]], ++counts[2][a[i + 2]], ++counts[3][a[i + 3]];
        for (; i < end; ++i) ++counts[0][a[i]];
        for (size_t v = 0; v < 256; ++v) all[v] += uint64_t(counts[0][v]) + counts[1][v] + counts[2][v] + counts[3][v];
        done = end;
    }
    for (size_t i = 0; i < 256; ++i) {
        const size_t v = descending ? 255 - i : i;
        std::memset(a, int(v), all[v]), a += all[v];
    }
}
