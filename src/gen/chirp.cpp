// magn sin(pi/2 n²/len), from frequency 0 to half the sampling rate. n² mod 4 len, a whole number, tells the phase
// exactly.
#include <numbers>

#include "core/checks.h"
#include "core/entry.h"
#include "gen/from_index.h"
#include "transcend/vector_math.h"
#include "zols/generate.h"

namespace {

constexpr size_t block = 512;

void sines(const double* x, double* y, size_t n) { q5_zolsSin_64f_A53(x, y, int(n)); }
void sines(const float* x, float* y, size_t n) { q5_zolsSin_32f_A24(x, y, int(n)); }

template <class D> ZolResult chirp(D* dst, int length, D magn) {
    if (ZolResult bad = firstError(pointers(dst), ::length(length), require(!(magn < 0), zolErrBadJaehneMagnitude)))
        return bad;
    const size_t len = size_t(length);
    if (len == 1) {
        *anywhere(dst) = 0;
        return zolOk;
    }
    using V = Vec<double>;
    using T = std::conditional_t<std::is_same_v<D, double> || std::is_same_v<D, int32_t>, double, float>;
    const double quarter = double(len);
    // Unsigned types swing about magn, from 0 to 2 magn; the others swing about 0.
    const T size = T(magn), middle = std::is_unsigned_v<D> ? size : 0;
    for (size_t n = 0; n < len; n += block) {
        // n is below 2^31, so n² fits 64 bits and the remainder is exact. With len = 1000 and n =
        // 512, 262144 leaves 2144; for j = 1 the formula adds (1024 + 1) * 1 and gets 3169, which
        // is also what 513² leaves.
        const V square = double(uint64_t(n) * n % (4 * len)), twice = 2 * double(n);
        const V turn = 4 * quarter, turns = 0.25 / quarter, unit = std::numbers::pi / 2 / quarter;
        const size_t m = std::min(block, len - n);
        T x[block];
        fromIndex(x, m, [=](V j) __attribute__((always_inline)) {
            V q = square + (twice + j) * j;  // (n + j)², less whole turns; exact
            // 4 len stands for a whole turn. Taking off the nearest multiple leaves an angle from
            // -pi to pi: 3169 of 4000 becomes -831.
            return (q - turn * round<Round::nearest>(q * turns)) * unit;
        });
        sines(x, x, m);
        for (size_t j = 0; j < m; ++j) x[j] = x[j] * size + middle;
        if constexpr (std::is_integral_v<D>) toIntegers(x, dst + n, m);
        else std::memcpy(dst + n, x, m * sizeof(D));
    }
    return zolOk;
}

}  // namespace

#define CHIRP(name, D) \
    ENTRY_WITH_CALLS(ZolResult, name)(D* pDst, int len, D magn) { return chirp(pDst, len, magn); }
CHIRP(zolsVectorJaehne_64f, double)
CHIRP(zolsVectorJaehne_32f, float)
CHIRP(zolsVectorJaehne_32s, int32_t)
CHIRP(zolsVectorJaehne_16s, int16_t)
CHIRP(zolsVectorJaehne_16u, uint16_t)
CHIRP(zolsVectorJaehne_8u, uint8_t)
