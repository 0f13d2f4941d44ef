/*
 * Fills a table of roots of unity, calculating in double and rounding to T at the end. If n
 * divides by 4, only the first eighth is calculated and mirrored to a quarter, then to a half; the
 * conjugates always come last, as they read the first half.
 */
#include "fft/dft/circle.h"

#include <numbers>

#include "core/scalar.h"

namespace dft {

template <class T> void makeCircle(size_t n, Point<T>* circle) {
    // From the nearest quarter of the circle on, so that angles stay small and exact.
    auto at = [=, step = std::numbers::pi / (2 * double(n))](size_t k) -> Point<T> {
        // 4k/n rounded, at most 2 as k <= n/2. For n = 12, k = 2: quarter 1, remainder 8 - 12 =
        // -4, so -30 degrees from 90.
        size_t quarter = (4 * k + n / 2) / n;
        const auto [cosine, sine] = pointAt(double(ptrdiff_t(4 * k - quarter * n)) * step);
        switch (quarter) {
            case 0: return {T(cosine), T(-sine)};
            case 1: return {T(-sine), T(-cosine)};
            default: return {T(-cosine), T(sine)};
        }
    };
    if (n % 4 == 0) {
        for (size_t k = 0; k <= n / 8; ++k) {
            Point<T> w = circle[k] = at(k);
            circle[n / 4 - k] = {-w.im, -w.re};
        }
        for (size_t k = 0; k <= n / 4; ++k) circle[n / 2 - k] = {-circle[k].re, circle[k].im};
    } else {
        for (size_t k = 0; k <= n / 2; ++k) circle[k] = at(k);
    }
    for (size_t k = n / 2 + 1; k < n; ++k) circle[k] = {circle[n - k].re, -circle[n - k].im};
}
template void makeCircle(size_t n, Point<float>* circle);
template void makeCircle(size_t n, Point<double>* circle);

}  // namespace dft
