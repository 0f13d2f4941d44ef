// Butterworth and Chebyshev filters: analog prototypes, mapped to discrete time as state matrices.
#include <cmath>
#include <numbers>

#include "core/checks.h"
#include "core/complex.h"
#include "core/entry.h"
#include "core/scalar.h"
#include "gen/matrix.h"
#include "zols/design.h"

namespace {

constexpr double pi = std::numbers::pi;

// Poles with a cut-off at 1: on a circle, or on an ellipse that grows with the ripple.
void prototype(Cplx64f* poles, size_t n, IIRDesignType type, double ripple) {
    double re = 1, im = 1;
    if (type == designChebyshev1) {
        const double level = std::sqrt(std::expm1(ripple * std::log(10.) / 10)), u = std::asinh(1 / level) / double(n);
        re = std::sinh(u), im = std::cosh(u);
    }
    for (size_t i = 0; i < n; ++i) {
        const double angle = double(2 * i + 1) * pi / double(2 * n) + pi / 2;
        const bool real = 2 * i + 1 == n;
        poles[i] = {real ? -re : q5_zolsCosOne(angle) * re, real ? 0 : q5_zolsSinOne(angle) * im};
    }
}

// `zero`: that of the filter, -1 for a low-pass and 1 for a high-pass.
ZolResult design(double frequency, double ripple, int order, double* taps, IIRDesignType type, uint8_t* buffer,
                 int zero) {
    const bool chebyshev = type == designChebyshev1;
    if (ZolResult bad =
            firstError(pointers(taps, buffer), require(frequency > 0 && frequency < 0.5, zolErrBadDesignFrequency),
                       require(order >= 1 && order <= largestDesign, zolErrBadDesignOrder),
                       require(!chebyshev || (ripple >= 1e-30 && ripple <= 29), zolErrBadDesignRp),
                       require(chebyshev || type == designButterworth, zolErrBadArgument)))
        return bad;
    constexpr size_t most = largestDesign * largestDesign;
    const size_t n = size_t(order);
    Cplx64f poles[largestDesign];
    double a[most], scratch[most], inverse[most], re[largestDesign], im[largestDesign];
    prototype(poles, n, type, ripple);
    q5_State_Space_Transform(poles, a, order);
    if (zero == 1) {
        q5_ownInvert_Matrx_64f(a, 8 * order, 8, scratch, inverse, 8 * order, 8, order);
        std::copy_n(inverse, n * n, a);
    }
    const double cutOff = 4 * q5_zolsTanOne(pi * frequency);  // of the analog filter, at two samples a second
    for (size_t i = 0; i < n * n; ++i) a[i] *= cutOff;
    q5_Bilinear_Transform(a, order, 2);
    q5_ownEigenVal_64f(a, order, re, im);

    // Polynomials from their roots.
    Cplx64f below[largestDesign + 1] = {{1, 0}};
    double above[largestDesign + 1] = {1};
    for (size_t i = 0; i < n; ++i)
        for (size_t k = i + 1; k > 0; --k) {
            below[k] = below[k] + -(below[k - 1] * Cplx64f{re[n - 1 - i], im[n - 1 - i]});
            above[k] -= above[k - 1] * zero;
        }
    // The gain where the zeros are not: 1, or for even Chebyshev filters the bottom of the ripple.
    double gain = chebyshev && n % 2 == 0 ? q5_zolsPowOne(10, -ripple / 20) : 1, sumAbove = 0, sumBelow = 0;
    for (size_t k = 0; k <= n; ++k) {
        const double sign = zero == 1 && k % 2 ? -1 : 1;
        sumAbove += sign * above[k], sumBelow += sign * below[k].re;
    }
    auto out = anywhere(taps);
    for (size_t k = 0; k <= n; ++k) out[k] = above[k] * (gain * sumBelow) / sumAbove, out[n + 1 + k] = below[k].re;
    return zolOk;
}

}  // namespace

ENTRY(ZolResult, zolsIIRGenGetBufferSize)(int order, int* pBufferSize) {
    if (ZolResult bad =
            firstError(pointers(pBufferSize), require(order >= 1 && order <= largestDesign, zolErrBadDesignOrder)))
        return bad;
    *pBufferSize = 16800;
    return zolOk;
}
ENTRY_WITH_CALLS(ZolResult, zolsIIRGenLowpass_64f)
(double rFreq, double rp, int order, double* pTaps, IIRDesignType designType, uint8_t* pBuffer) {
    return design(rFreq, rp, order, pTaps, designType, pBuffer, -1);
}
ENTRY_WITH_CALLS(ZolResult, zolsIIRGenHighpass_64f)
(double rFreq, double rp, int order, double* pTaps, IIRDesignType designType, uint8_t* pBuffer) {
    return design(rFreq, rp, order, pTaps, designType, pBuffer, 1);
}
