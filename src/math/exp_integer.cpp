// e to the power of integers, times 2^-scaleFactor. So few of them give anything but 0 or the largest
// number that every call makes a table of their results.
#include <array>
#include <cmath>
#include <numbers>

#include "core/checks.h"
#include "core/loops.h"
#include "core/scalar.h"
#include "math/entry.h"

namespace {

constexpr int firstPower = -26, lastPower = 50;
constexpr auto powersOfE = [] {
    constexpr __float128 e = 2.718281828459045235360287471352662497757Q;
    std::array<double, lastPower - firstPower + 1> powers{};
    __float128 up = 1, down = 1;
    for (int x = 0; x <= lastPower; ++x, up *= e) powers[x - firstPower] = double(up);
    for (int x = 0; x >= firstPower; --x, down /= e) powers[x - firstPower] = double(down);
    return powers;
}();

// e^x 2^-s.
double scaledPower(int64_t x, int s) {
    if (x >= firstPower && x <= lastPower) return powersOfE[size_t(x - firstPower)] * powerOfTwo<double>(-s);
    return double(std::exp((long double)x - s * std::numbers::ln2_v<long double>));
}

template <class T> ZolResult exponential(const T* src, T* dst, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(src, dst), length(len))) return bad;
    constexpr T most = std::numeric_limits<T>::max();
    constexpr int size = 26;  // from e^x 2^-s < 1/2 to above 2^31
    T results[size];
    int64_t first = int64_t(std::floor((double(scaleFactor) - 1) * std::numbers::ln2)) - 1;
    for (int i = 0; i < size; ++i) {
        double y = scaledPower(first + i, scaleFactor) + 0.5;
        results[i] = y < most ? T(y) : most;
    }
    each(size_t(len), [&](T x) { return results[std::clamp<int64_t>(x - first, 0, size - 1)]; }, dst, src);
    return zolOk;
}

}  // namespace

SCALED_FUNCTION(zolsExp_16s_Sfs, zolsExp_16s_ISfs, int16_t, exponential)
SCALED_FUNCTION(zolsExp_32s_Sfs, zolsExp_32s_ISfs, int32_t, exponential)
