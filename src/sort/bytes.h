// Bytes are sorted by counting, short vectors of them in wider lanes.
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
    uint32_t counts[4][256] = {};  // four tables, so that equal neighbours don't wait for each other
    size_t i = 0;
    for (; i + 4 <= n; i += 4) ++counts[0][a[i]], ++counts[1][a[i + 1]], ++counts[2][a[i + 2]], ++counts[3][a[i + 3]];
    for (; i < n; ++i) ++counts[0][a[i]];
    for (size_t k = 0; k < 256; ++k) {
        const size_t v = descending ? 255 - k : k;
        const size_t all = size_t(counts[0][v]) + counts[1][v] + counts[2][v] + counts[3][v];
        std::memset(a, int(v), all), a += all;
    }
}
