// The nearest entry of an ascending table.
#include <array>

#include "core/checks.h"
#include "core/element.h"
#include "core/entry.h"

namespace {

// A binary search for G values at once, without branches that depend on them.
template <size_t G>
void findSome(const uint16_t* values, uint16_t* found, int* index, const uint16_t* pTable, size_t n) {
    auto table = anywhere(pTable);
    // Each at[g] ends at the last entry that is not above v[g], or at 0 if there is none. The
    // values are copied before any result is stored.
    std::array<uint32_t, G> at{}, v;
    for (size_t g = 0; g < G; ++g) v[g] = anywhere(values)[g];
    // The steps depend on n alone, so all G searches go together: 5 entries take spans of 5, 3 and
    // 2. at[g] + span never exceeds n, which keeps half inside the table.
    for (size_t span = n; span > 1; span -= span / 2)
#pragma GCC unroll 8
        for (size_t g = 0; g < G; ++g) {
            uint32_t half = at[g] + uint32_t(span / 2);
            at[g] = table[half] <= v[g] ? half : at[g];
        }
#pragma GCC unroll 8
    for (size_t g = 0; g < G; ++g) {
        // Needs n of at least 1, or n - 1 would wrap. At the last entry high is that entry itself.
        int x = int(v[g]), low = table[at[g]], high = table[std::min<size_t>(at[g] + 1, n - 1)];
        // A tie goes to the lower entry: in {10, 20}, 15 gives index 0 and 16 gives index 1. x <
        // high prevents a step past the end, and a value up to table[0] gets index 0 even if that
        // entry is repeated.
        at[g] = x <= table[0] ? 0 : at[g] + (x - low > high - x && x < high);
        anywhere(found)[g] = table[at[g]], anywhere(index)[g] = int(at[g]);
    }
}

}  // namespace

ENTRY(ZolResult, zolsFindNearestOne_16u)(uint16_t inpVal, uint16_t* pOutVal, int* pOutIndex, const uint16_t* pTable,
                                         int tblLen) {
    if (ZolResult bad = firstError(pointers(pOutVal, pOutIndex, pTable), length(tblLen))) return bad;
    findSome<1>(&inpVal, pOutVal, pOutIndex, pTable, size_t(tblLen));
    return zolOk;
}
ENTRY(ZolResult, zolsFindNearest_16u)(const uint16_t* pVals, uint16_t* pOutVals, int* pOutIndexes, int len,
                                      const uint16_t* pTable, int tblLen) {
    // Both lengths are checked, as the table is read even for a single value.
    if (ZolResult bad = firstError(pointers(pVals, pOutVals, pOutIndexes, pTable), length(len), length(tblLen)))
        return bad;
    const size_t n = size_t(len);
    size_t i = 0;
    // Full groups of eight share their steps through the table; up to seven values are left for
    // the next loop.
    for (; i + 8 <= n; i += 8) findSome<8>(pVals + i, pOutVals + i, pOutIndexes + i, pTable, size_t(tblLen));
    for (; i < n; ++i) findSome<1>(pVals + i, pOutVals + i, pOutIndexes + i, pTable, size_t(tblLen));
    return zolOk;
}
