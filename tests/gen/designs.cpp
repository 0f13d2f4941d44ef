// Filter designs, judged by their response.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <complex>
#include <vector>

#include "gen/matrix.h"
#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols/design.h"

namespace {

using Point = std::complex<long double>;
const long double pi = std::acos(-1.0L);

// The frequency response, with f in cycles per sample. At 0 it is the plain sum of the taps; at
// 0.5 the taps enter with alternating signs.
Point response(const double* taps, int count, double f) {
    Point sum = 0;
    for (int i = 0; i < count; ++i) sum += (long double)taps[i] * std::polar(1.0L, -2 * pi * f * i);
    return sum;
}

// The taps from the prototype's poles, mapped one by one.
std::vector<double> direct(double f, double ripple, int n, bool chebyshev, bool high) {
    // The tangent bends the edge so that the mapping below puts it exactly at f: for f = 0.25, w
    // is 4, and (4 + 4i) / (4 - 4i) is i, a quarter turn. With expm1, a ripple of 1e-20 does not
    // vanish in the subtraction of 1.
    const long double w = 4 * std::tan(pi * f), level = std::sqrt(std::expm1(ripple * std::log(10.0L) / 10));
    const long double u = chebyshev ? std::asinh(1 / level) / n : 0;
    // Both polynomials start as 1 and gain one factor per pole. The coefficients in a stay complex
    // until the end, because the imaginary parts cancel only when both poles of each conjugate
    // pair are in.
    std::vector<Point> a = {1};
    std::vector<long double> b = {1};
    for (int i = 0; i < n; ++i) {
        // Spreads the angles over the left half plane, where poles are stable: 135 and 225 degrees
        // for n = 2, and 180 degrees for n = 1.
        const long double angle = (2 * i + 1) * pi / (2 * n) + pi / 2;
        // Chebyshev poles lie on an ellipse whose axes come from u; Butterworth poles lie on the
        // unit circle.
        Point p =
            chebyshev ? Point(std::cos(angle) * std::sinh(u), std::sin(angle) * std::cosh(u)) : std::polar(1.0L, angle);
        // Moves the edge from 1 to w. Dividing instead of multiplying swaps low and high
        // frequencies.
        p = high ? w / p : w * p;
        const Point root = (4.0L + p) / (4.0L - p);
        a.push_back(0), b.push_back(0);
        // Multiplies by the new factor in place. Going down from the top, element k - 1 still has
        // its old value when k needs it. The zeros go to frequency 0.5 for a low pass, so n = 2
        // gives 1, 2, 1, and to 0 for a high pass.
        for (int k = i + 1; k > 0; --k)
            a[size_t(k)] -= a[size_t(k - 1)] * root, b[size_t(k)] += b[size_t(k - 1)] * (high ? -1.0L : 1.0L);
    }
    // Evaluates both polynomials where the pass band ends away from the edge: at frequency 0 as
    // plain sums, or at 0.5 with the odd terms negated.
    long double above = 0, below = 0;
    for (int k = 0; k <= n; ++k)
        above += b[size_t(k)] * (high && k % 2 ? -1 : 1), below += a[size_t(k)].real() * (high && k % 2 ? -1 : 1);
    // An even-order Chebyshev response is at the bottom of its ripple there, an odd-order one at
    // 1.
    const long double gain = chebyshev && n % 2 == 0 ? std::pow(10.0L, -(long double)ripple / 20) : 1;
    std::vector<double> taps;
    for (long double x : b) taps.push_back(double(x * gain * below / above));
    for (Point x : a) taps.push_back(double(x.real()));
    return taps;
}

TEST(IIRDesign, MeetsItsDefinition) {
    const NoFloatExceptions expected;
    int size;
    // Sized for the highest order and then used for all the lower ones too.
    ASSERT_EQ(zolsIIRGenGetBufferSize(12, &size), zolOk);
    EXPECT_EQ(size, 16800);
    Fenced<uint8_t> buffer(size_t(size), 1);
    for (int n = 1; n <= 12; ++n)
        for (bool high : {false, true})
            for (IIRDesignType type : {designButterworth, designChebyshev1})
                for (double f : {0.001, 0.1, 0.25, 0.4, 0.4999})
                    for (double ripple : {1e-20, 0.5, 29.0}) {
                        // Butterworth ignores the ripple, so one value is enough.
                        if (type == designButterworth && ripple != 0.5) continue;
                        SCOPED_TRACE(testing::Message()
                                     << n << (high ? " high " : " low ") << type << " " << f << " " << ripple);
                        Fenced<double> taps(size_t(2 * n + 2), 1);
                        auto design = high ? zolsIIRGenHighpass_64f : zolsIIRGenLowpass_64f;
                        ASSERT_EQ(design(f, ripple, n, taps, type, buffer), zolOk);
                        std::vector<double> t, want = direct(f, ripple, n, type == designChebyshev1, high);
                        double largest = 0;
                        for (size_t i = 0; i < taps.length(); ++i)
                            t.push_back(taps.get(i)), largest = std::max(largest, std::fabs(want[i]));
                        // The error is measured against the largest tap, as small taps come out of
                        // cancellation between larger terms.
                        for (size_t i = 0; i < t.size(); ++i) ASSERT_NEAR(t[i], want[i], 1e-11 * largest) << i;
                        // The n + 1 numerator taps come first, then the denominator, scaled to
                        // start with exactly 1.
                        EXPECT_EQ(t[size_t(n) + 1], 1.0);
                        if (f < 0.1 || f > 0.4 || ripple == 1e-20) continue;  // beyond, doubles can't carry order 12
                        auto gain = [&](double at) {
                            return double(
                                std::abs(response(t.data(), n + 1, at) / response(t.data() + n + 1, n + 1, at)));
                        };
                        // A Butterworth filter passes half the power at its edge. A Chebyshev
                        // filter is down by its ripple: 0.5 dB gives about 0.944.
                        const double atEdge = type == designButterworth ? std::sqrt(0.5) : std::pow(10, -ripple / 20);
                        EXPECT_NEAR(gain(f), atEdge, 1e-6);
                        double least = 1, most = 0;
                        for (int i = 0; i <= 50; ++i) {
                            // Samples the whole pass band at 51 points, from 0 to f or from f to
                            // 0.5.
                            const double g = gain(high ? f + (0.5 - f) * i / 50 : f * i / 50);
                            least = std::min(least, g), most = std::max(most, g);
                        }
                        EXPECT_GT(least, atEdge - 1e-6) << "the whole pass band";
                        EXPECT_LT(most, 1 + 1e-6);
                        // One point in the stop band, halfway between the edge and its far end,
                        // has to lie below the gain at the edge.
                        EXPECT_LT(gain(high ? f * 0.5 : f + (0.5 - f) * 0.5), atEdge);
                    }
}

TEST(IIRDesign, RefusesWhatItCantBuild) {
    Fenced<uint8_t> buffer(16800);
    // Room for order 12, which takes 2 * 12 + 2 taps; the 7 shows whether a refused call wrote
    // anything.
    double taps[26] = {7};
    auto low = [&](double f, double ripple, int n, IIRDesignType type) {
        return zolsIIRGenLowpass_64f(f, ripple, n, taps, type, buffer);
    };
    // Frequency, ripple and order are all wrong here, and the frequency is reported. Two lines on,
    // the order is reported ahead of the ripple.
    EXPECT_EQ(low(0, 99, 0, designChebyshev1), zolErrBadDesignFrequency);
    EXPECT_EQ(low(NAN, 1, 1, designChebyshev1), zolErrBadDesignFrequency);
    EXPECT_EQ(low(0.1, 99, 13, designChebyshev1), zolErrBadDesignOrder);
    for (double ripple : {0.0, 29.000001, 1e-31, double(NAN)})
        EXPECT_EQ(low(0.1, ripple, 4, designChebyshev1), zolErrBadDesignRp);
    EXPECT_EQ(low(0.1, 1, 4, 2), zolErrBadArgument);
    EXPECT_EQ(taps[0], 7);
    // Has to come after the check of taps[0], since this call succeeds and writes taps.
    EXPECT_EQ(low(0.1, NAN, 4, designButterworth), zolOk) << "which reads no ripple";
}

TEST(FIRDesign, IsTheWindowedIdealResponse) {
    const NoFloatExceptions expected;
    for (int n : {5, 6, 31, 64, 101})
        for (int kind = 0; kind < 4; ++kind)
            for (double f : {0.0999, 0.24999, 0.25, 0.43})
                for (WinType window : {99, int(winBartlett), int(winBlackmanOpt), int(winHamming), int(winHann)}) {
                    SCOPED_TRACE(testing::Message() << n << " kind " << kind << " " << f << " window " << window);
                    int size;
                    ASSERT_EQ(zolsFIRGenGetBufferSize(n, &size), zolOk);
                    Fenced<uint8_t> buffer(size_t(size), 1);
                    Fenced<double> taps(size_t(n), 1);
                    const double low = 0.07;
                    auto design = [&](int normal) {
                        return kind == 0 ? zolsFIRGenLowpass_64f(f, taps, n, window, normal, buffer)
                             : kind == 1 ? zolsFIRGenHighpass_64f(f, taps, n, window, normal, buffer)
                             : kind == 2 ? zolsFIRGenBandpass_64f(low, f, taps, n, window, normal, buffer)
                                         : zolsFIRGenBandstop_64f(low, f, taps, n, window, normal, buffer);
                    };
                    ASSERT_EQ(design(0), zolOk);
                    for (int i = 0; i < n; ++i) {
                        // k counts from the middle of the filter and t runs from -1 to 1 across
                        // it. For n = 6, k goes from -2.5 to 2.5 and is never 0. For n = 5, alpha
                        // is -0.5.
                        const long double k = i - (n - 1) / 2.0L, t = 2 * k / (n - 1), c = std::cos(pi * t),
                                          alpha = -0.25L / std::pow(std::cos(pi / (n - 1)), 2);
                        auto sinc = [&](long double f) { return k == 0 ? 2 * f : std::sin(2 * pi * f * k) / (pi * k); };
                        // The taps that pass everything, from which the high pass and band stop
                        // subtract what they block. For whole k they are 1 in the middle and 0
                        // elsewhere, but not for the half steps of an even n.
                        const long double all = k == 0 ? 1 : std::sin(pi * k) / (pi * k);
                        long double ideal = kind == 0   ? sinc(f)
                                            : kind == 1 ? all - sinc(f)
                                            : kind == 2 ? sinc(f) - sinc(low)
                                                        : all - sinc(f) + sinc(low);
                        // An even number of symmetric taps cancels at frequency 0.5, which a high
                        // pass has to let through, so this case needs another formula.
                        if (kind == 1 && n % 2 == 0) ideal = -std::cos(2 * pi * f * k) / (pi * k);  // antisymmetric
                        const long double w = window == winBartlett  ? 1 - std::fabs(t)
                                              : window == winHann    ? 0.5L + 0.5L * c
                                              : window == winHamming ? 0.54L + 0.46L * c
                                              : window == winBlackmanOpt
                                                  ? (1 + alpha) / 2 + c / 2 - alpha / 2 * std::cos(2 * pi * t)
                                                  : 1;
                        ASSERT_NEAR(taps.get(size_t(i)), double(ideal * w), 2e-15) << i;
                    }
                    // Kept now because the next design call overwrites taps. Scaling may change
                    // the size of this tap but not its sign.
                    const double middle = taps.get(size_t(n) / 2);
                    ASSERT_EQ(design(1), zolOk);
                    EXPECT_GE(taps.get(size_t(n) / 2) * middle, 0) << "never turned over";
                    std::vector<double> t;
                    for (int i = 0; i < n; ++i) t.push_back(taps.get(size_t(i)));
                    // Where a normalised filter has gain 1: at 0.5 for the high pass, in the
                    // middle of the band for the band pass, at 0 for the other two.
                    const double at = kind == 1 ? 0.5 : kind == 2 ? (low + f) / 2 : 0;
                    // If the response at this point is nearly 0, scaling it to 1 makes the taps
                    // huge, and their rounding errors would swamp the tolerance.
                    if (std::all_of(t.begin(), t.end(), [](double x) { return std::fabs(x) < 1e6; })) {
                        EXPECT_NEAR(double(std::abs(response(t.data(), n, at))), 1, 1e-12);
                    }
                }
    int size;
    for (auto [taps, bytes] : {std::pair(7, 80), {8, 112}, {100, 848}})
        EXPECT_TRUE(zolsFIRGenGetBufferSize(taps, &size) == zolOk && size == bytes) << size;
    size = 1;
    EXPECT_EQ(zolsFIRGenGetBufferSize(1 << 28, &size), zolErrSizeOverflow);
    EXPECT_EQ(zolsFIRGenGetBufferSize(4, &size), zolErrBadLength);
    EXPECT_EQ(size, 1);
    double taps[5];
    uint8_t buffer[99];
    // A frequency of 0.5 and a band with equal edges both share the error code for a bad length.
    EXPECT_EQ(zolsFIRGenLowpass_64f(0.5, taps, 5, 0, 0, buffer), zolErrBadLength);
    EXPECT_EQ(zolsFIRGenBandpass_64f(0.2, 0.2, taps, 5, 0, 0, buffer), zolErrBadLength);
}

// --- The matrices behind the designs.

TEST(Matrix, InvertsOrRefuses) {
    // The determinant is 9, so want holds nine times the inverse in whole numbers.
    const double a[] = {4, 7, 2, 3, 6, 1, 2, 5, 3}, want[] = {13, -11, -5, -7, 8, 2, 3, -6, 3};
    double scratch[9], inverse[9];
    ASSERT_EQ(q5_ownInvert_Matrx_64f(a, 24, 8, scratch, inverse, 24, 8, 3), zolOk);
    for (int i = 0; i < 9; ++i) EXPECT_NEAR(inverse[i], want[i] / 9, 1e-14);
    // Steps are in bytes, first between rows, then between elements. Swapping 24 and 8 reads the
    // matrix transposed, so its inverse is transposed too and element 1 is want[3] / 9.
    ASSERT_EQ(q5_ownInvert_Matrx_64f(a, 8, 24, scratch, inverse, 24, 8, 3), zolOk) << "the transpose";
    EXPECT_NEAR(inverse[1], want[3] / 9, 1e-15);
    // The tiny matrix has an inverse in theory, but its determinant of 1e-18 has to count as
    // singular.
    const double singular[] = {1, 2, 1, 2}, tiny[] = {1e-9, 0, 0, 1e-9};
    EXPECT_EQ(q5_ownInvert_Matrx_64f(singular, 16, 8, scratch, inverse, 16, 8, 2), zolErrSingularMatrix);
    EXPECT_EQ(q5_ownInvert_Matrx_64f(tiny, 16, 8, scratch, inverse, 16, 8, 2), zolErrSingularMatrix);
    EXPECT_EQ(q5_ownInvert_Matrx_64f(a, 12, 8, scratch, inverse, 24, 8, 3), zolErrBadMatrixStep);
}

TEST(Matrix, FindsEigenvaluesAndEnds) {
    // The trace of two is 5 and its determinant -2, which gives (5 ± sqrt(33)) / 2, the smaller
    // one first. A quarter turn has the eigenvalues -i and i.
    double re[4], im[4], two[] = {1, 2, 3, 4}, turn[] = {0, -1, 1, 0}, nearly[] = {1.5, 1e-6, 1e-6, 1};
    q5_ownEigenVal_64f(two, 2, re, im);
    EXPECT_NEAR(re[0], (5 - std::sqrt(33)) / 2, 1e-14);
    EXPECT_NEAR(re[1], (5 + std::sqrt(33)) / 2, 1e-14);
    q5_ownEigenVal_64f(nearly, 2, re, im);  // already diagonal: differences must not cancel
    EXPECT_NEAR(re[0] + re[1], 2.5, 1e-14);
    q5_ownEigenVal_64f(turn, 2, re, im);
    EXPECT_TRUE(im[0] == -1 && im[1] == 1 && re[0] == 0);
    double cycle[] = {0, 0, 0, 1, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0};  // double steps alone turn round for ever
    q5_ownEigenVal_64f(cycle, 4, re, im);
    // The fourth power of a cyclic shift of four is the identity, so each eigenvalue has size 1.
    // Only the size is checked, which leaves their order open.
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(std::hypot(re[i], im[i]), 1, 1e-10) << "roots of unity";
    double bad[16];
    // With NaN no comparison can report convergence, so the test is first that the call returns at
    // all, and then that NaN comes out.
    std::fill_n(bad, 16, double(NAN));
    q5_ownEigenVal_64f(bad, 4, re, im);
    EXPECT_TRUE(std::isnan(re[0]));
}

}  // namespace
