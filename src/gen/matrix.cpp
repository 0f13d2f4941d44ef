/*
 * Inverts matrices, finds eigenvalues, builds a matrix whose eigenvalues are given poles, and
 * carries it over to discrete time. A filter design goes from q5_State_Space_Transform, which
 * fills the matrix, to q5_Bilinear_Transform, which replaces it by way of the inverse, and ends
 * with q5_ownEigenVal_64f, which reads off the new poles. Nothing is kept between calls. The
 * bilinear step has its work space on the stack, sized for largestDesign, so a higher order would
 * overrun it.
 */
#include "gen/matrix.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace {

constexpr double epsilon = std::numeric_limits<double>::epsilon();

// Of n rows of n numbers each, which are overwritten. 0 where no row has a number above epsilon left; `singular` tells.
double determinant(double* b, size_t n, bool& singular) {
    // The pivot is sought along row k, so columns are swapped, and each swap flips the sign. For
    // rows (1, 2) and (3, 4) the pivot is 2: row 0 becomes (1, 0.5), 3 - 0.5 * 4 = 1 is left, and
    // the result is -2 * 1.
    double result = 1;
    for (size_t k = 0; k < n; ++k) {
        size_t pivot = k;
        for (size_t j = k + 1; j < n; ++j)
            if (std::fabs(b[k * n + j]) > std::fabs(b[k * n + pivot])) pivot = j;
        const double value = b[k * n + pivot];
        if (std::fabs(value) <= epsilon) return singular = true, 0;
        if (pivot != k) {
            for (size_t i = k; i < n; ++i) std::swap(b[i * n + k], b[i * n + pivot]);
            result = -result;
        }
        result *= value;
        for (size_t j = k; j < n; ++j) b[k * n + j] /= value;
        for (size_t i = k + 1; i < n; ++i) {
            // A copy, because the first step of the inner loop turns this element into 0.
            const double f = b[i * n + k];
            for (size_t j = k; j < n; ++j) b[i * n + j] -= b[k * n + j] * f;
        }
    }
    return result;
}

}  // namespace

ZolResult q5_ownInvert_Matrx_64f(const double* pSrc, int srcStride1, int srcStride2, double* pBuffer, double* pDst,
                                 int dstStride1, int dstStride2, int order) {
    if (!pSrc || !pDst || !pBuffer) return zolErrNullPointer;
    if (order < 1) return zolErrBadLength;
    for (int step : {srcStride1, srcStride2, dstStride1, dstStride2})
        if (step < 1 || step % 8) return zolErrBadMatrixStep;
    const size_t n = size_t(order);
    auto source = [=](size_t i, size_t j) { return pSrc[i * size_t(srcStride1 / 8) + j * size_t(srcStride2 / 8)]; };
    if (n == 1) {
        if (!(std::fabs(*pSrc) > epsilon)) return zolErrSingularMatrix;
        *pDst = 1 / *pSrc;
        return zolOk;
    }
    // Elimination destroys its input, so it gets a copy. pSrc is read again for each minor while
    // pDst is being filled: the two must not overlap.
    for (size_t i = 0; i < n * n; ++i) pBuffer[i] = source(i / n, i % n);
    bool singular = false;
    const double whole = determinant(pBuffer, n, singular);
    if (singular || std::fabs(whole) <= epsilon) return zolErrSingularMatrix;
    const double scale = 1 / whole;
    for (size_t c = 0; c < n; ++c)
        for (size_t r = 0; r < n; ++r) {
            double* minor = pBuffer;  // without row c and column r
            for (size_t i = 0; i < n; ++i)
                for (size_t j = 0; j < n; ++j)
                    if (i != c && j != r) *minor++ = source(i, j);
            // A singular minor is no error but a cofactor of 0, so the flag isn't looked at again.
            // Leaving out row c and column r for element (r, c) does the transposing: for order 2,
            // element (0, 1) is -source(0, 1) * scale.
            const double d = determinant(pBuffer, n - 1, singular);
            pDst[r * size_t(dstStride1 / 8) + c * size_t(dstStride2 / 8)] = ((r + c) % 2 ? -d : d) * scale;
        }
    return zolOk;
}

// Elimination to upper Hessenberg form, then Francis' double steps.
int q5_ownEigenVal_64f(double* pMatrix, int order, double* pRe, double* pIm) {
    constexpr double tolerance = 5e-14;
    const int n = order;
    auto h = [=](int i, int j) -> double& { return pMatrix[i * n + j]; };

    // Clears column m - 1 below row m. Each row operation is paired with its inverse on the
    // columns, which keeps the eigenvalues. With the largest element as pivot no multiplier
    // exceeds 1 in size.
    for (int m = 1; m < n - 1; ++m) {
        double x = 0;
        int pivot = m;
        for (int j = m; j < n; ++j)
            if (std::fabs(h(j, m - 1)) > std::fabs(x)) x = h(j, m - 1), pivot = j;
        if (pivot != m) {
            for (int j = m - 1; j < n; ++j) std::swap(h(pivot, j), h(m, j));
            for (int i = 0; i < n; ++i) std::swap(h(i, pivot), h(i, m));
        }
        for (int i = m + 1; x != 0 && i < n; ++i) {
            // The multiplier stays where a 0 belongs; the double steps clear such places before
            // they read them.
            const double y = h(i, m - 1) /= x;
            if (y == 0) continue;
            for (int j = m; j < n; ++j) h(i, j) -= y * h(m, j);
            for (int j = 0; j < n; ++j) h(j, m) += y * h(j, i);
        }
    }
    double norm = n > 0 ? std::fabs(h(0, 0)) : 0;
    for (int i = 1; i < n; ++i)
        for (int j = i - 1; j < n; ++j) norm += std::fabs(h(i, j));

    double shifted = 0;  // by exceptional steps
    // Rows 0 to last are still unsolved. l becomes the first row of the lowest block that no
    // negligible subdiagonal element splits. One or two rows give their eigenvalues at once; a
    // larger block takes another double step.
    for (int last = n - 1, steps = 0; last >= 0; ) {
        int l = last;
        for (; l >= 1; --l) {
            // h(0, 0) isn't a slip: the textbook's h(l, l) would change the last digits of some designs.
            double s = std::fabs(h(l - 1, l - 1)) + std::fabs(h(0, 0));
            if (s == 0) s = norm;
            if (std::fabs(s * tolerance) >= std::fabs(h(l, l - 1))) break;
        }
        double x = h(last, last);
        if (l == last) {
            pRe[last] = x + shifted, pIm[last] = 0;
            --last, steps = 0;
            continue;
        }
        double y = h(last - 1, last - 1), w = h(last, last - 1) * h(last - 1, last);
        if (l == last - 1) {
            double p = 0.5 * (y - x), q = p * p + w, z = std::sqrt(std::fabs(q));
            x += shifted;
            if (q >= 0) {
                // The two offsets from x have the product -w. The larger is a sum without
                // cancellation, the other a quotient: rows (2, 1) and (1, 2) have p = 0, w = 1 and
                // z = 1, which gives 3 and 2 - 1 / 1 = 1.
                z = p < 0 ? p - z : p + z;
                pRe[last - 1] = pRe[last] = x + z;
                if (z != 0) pRe[last] = x - w / z;
                pIm[last - 1] = pIm[last] = 0;
            } else {
                pRe[last - 1] = pRe[last] = x + p;
                pIm[last] = z, pIm[last - 1] = -z;
            }
            last -= 2, steps = 0;
            continue;
        }
        // The return value is the same as on success, so only the NaNs tell. Values from last + 1
        // on were found and remain.
        if (++steps > 30) {
            for (int i = 0; i <= last; ++i) pRe[i] = pIm[i] = std::numeric_limits<double>::quiet_NaN();
            return 0;
        }
        if (steps % 10 == 0) {  // shifts that no symmetry of the matrix can stall
            // What leaves the diagonal here is added back to each eigenvalue found later.
            shifted += x;
            for (int i = 0; i <= last; ++i) h(i, i) -= x;
            const double s = std::fabs(h(last, last - 1)) + std::fabs(h(last - 1, last - 2));
            x = y = 0.75 * s, w = -0.4375 * s * s;
        }
        // The start of a double step: the first column of the product of both shifted matrices, up
        // to a factor. It is real even for a conjugate pair of shifts. m moves up until the
        // element to its left hardly matters, at most to l. h(m + 1, m) isn't 0, or the search for
        // l would have stopped there.
        double p = 0, q = 0, r = 0;
        int m = last - 2;
        for (;; --m) {
            const double z = h(m, m);
            double s = y - z;
            r = x - z;
            p = (r * s - w) / h(m + 1, m) + h(m, m + 1);
            q = ((h(m + 1, m + 1) - r) - s) - z;
            r = h(m + 2, m + 1);
            s = (std::fabs(p) + std::fabs(q)) + std::fabs(r);
            p /= s, q /= s, r /= s;
            if (m == l) break;
            const double u = std::fabs(h(m, m - 1)) * (std::fabs(r) + std::fabs(q));
            const double v =
                (std::fabs(p) * tolerance) * ((std::fabs(z) + std::fabs(h(m - 1, m - 1))) + std::fabs(h(m + 1, m + 1)));
            if (v >= u) break;
        }
        for (int i = m + 2; i <= last; ++i) {
            h(i, i - 2) = 0;
            if (i != m + 2) h(i, i - 3) = 0;
        }
        // Each k reflects three rows and the same three columns, or two at the end, and so pushes
        // the bulge one place down. After k = m, the vector to reflect is what the previous
        // reflection left in column k - 1.
        for (int k = m; k < last; ++k) {
            const bool three = k != last - 1;
            double t = 1;
            if (k != m) {
                p = h(k, k - 1), q = h(k + 1, k - 1), r = three ? h(k + 2, k - 1) : 0;
                t = (std::fabs(q) + std::fabs(p)) + std::fabs(r);
                if (t != 0) p /= t, q /= t, r /= t;
            }
            double s = std::sqrt((r * r + q * q) + p * p);
            // With the sign of p, p + s can't cancel. Before scaling, (3, 4, 0) has s = 5, a =
            // 1.6, b = 0.8 and q = 0.5; then g = 3 + 0.5 * 4 = 5, and taking off g * (a, b, c)
            // leaves (-5, 0, 0).
            if (p < 0) s = -s;
            if (s == 0) continue;
            if (k != m) h(k, k - 1) = -s * t;
            else if (l != m) h(k, k - 1) = -h(k, k - 1);
            p += s;
            const double a = p / s, b = q / s, c = r / s;
            q /= p, r /= p;
            for (int j = k; j <= last; ++j) {
                double g = h(k, j) + q * h(k + 1, j);
                if (three) g += r * h(k + 2, j), h(k + 2, j) -= g * c;
                h(k + 1, j) -= g * b, h(k, j) -= g * a;
            }
            for (int i = l; i <= std::min(last, k + 3); ++i) {
                double g = a * h(i, k) + b * h(i, k + 1);
                if (three) g += c * h(i, k + 2), h(i, k + 2) -= g * r;
                h(i, k + 1) -= g * q, h(i, k) -= g;
            }
        }
    }
    return 0;
}

void q5_State_Space_Transform(Cplx64f* pPoles, double* pA, int order) {
    const size_t n = size_t(order);
    Cplx64f pairs[largestDesign], real = {};
    size_t count = 0;
    double sum = 0;
    for (size_t i = 0; i < n; ++i) sum += pPoles[i].re * pPoles[i].re + pPoles[i].im * pPoles[i].im;
    const double tolerance = double(n) * (1e6 * epsilon) * std::sqrt(sum) + epsilon;
    for (size_t i = 0; i < n; ++i) {
        const Cplx64f p = pPoles[i];
        if (std::sqrt(p.re * p.re + p.im * p.im) * tolerance >= std::fabs(p.im)) {
            real = {p.re, 0};
        } else {  // by their real parts, equal ones in the order in which they came
            size_t at = count++;
            for (; at && p.re < pairs[at - 1].re; --at) pairs[at] = pairs[at - 1];
            pairs[at] = p;
        }
    }
    for (size_t i = 0; i + 1 < count; i += 2)
        if (pairs[i].im > pairs[i + 1].im) std::swap(pairs[i], pairs[i + 1]);
    std::copy_n(pairs, count, pPoles);
    if (count < n) pPoles[count] = real;

    // Each section has the block [[2 re, -|p|], [|p|, 0]] on the diagonal, and takes in the one before it.
    std::fill_n(pA, n * n, 0.);
    auto a = [=](size_t i, size_t j) -> double& { return pA[i * n + j]; };
    size_t s = n % 2;
    if (s) a(0, 0) = real.re;
    for (size_t k = 0; k + 1 < count; k += 2, s += 2) {
        const Cplx64f p = pairs[k], q = pairs[k + 1];
        // For a conjugate pair the product is |p|². Poles -3 ± 4i give w = 5 and the block (-6,
        // -5), (5, 0), whose polynomial x² + 6x + 25 has them as roots. A root of 0 is replaced by
        // 1 as it is a divisor.
        const double product = p.re * q.re - p.im * q.im, root = std::sqrt(std::fabs(product)),
                     w = root == 0 ? 1 : root;
        // This link lies below the diagonal blocks and so leaves the eigenvalues alone.
        if (s) a(s, s - 1) = s == 1 ? 1 : 1 / a(s - 1, s - 2);
        a(s, s) = p.re + q.re, a(s, s + 1) = -(product / w), a(s + 1, s) = w;
    }
}

void q5_Bilinear_Transform(double* pA, int order, double fs) {
    constexpr size_t most = largestDesign * largestDesign;
    double plus[most], minus[most], inverse[most], scratch[most];
    const size_t n = size_t(order);
    // An eigenvalue s becomes (1 + s * half) / (1 - s * half), which takes the left half plane
    // into the unit circle: with fs = 2, -1 becomes 0.75 / 1.25 = 0.6.
    const double half = 0.5 / fs;
    for (size_t i = 0; i < n * n; ++i) {
        const double one = i % (n + 1) == 0;
        plus[i] = pA[i] * half + one, minus[i] = one - pA[i] * half;
    }
    q5_ownInvert_Matrx_64f(minus, 8 * order, 8, scratch, inverse, 8 * order, 8, order);
    for (size_t i = 0; i < n; ++i)
        for (size_t j = 0; j < n; ++j) {
            double sum = 0;
            for (size_t k = 0; k < n; ++k) sum += inverse[i * n + k] * plus[k * n + j];
            pA[i * n + j] = sum;
        }
}
