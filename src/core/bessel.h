// The weights of the Kaiser window, for the window itself and for the filters of the resamplers.
#pragma once

#include <iterator>

#include "core/loops.h"

// I0(beta sqrt z) / I0(beta) for 0 <= z <= 1: the power series, a polynomial of z. All its terms are positive, so
// nothing cancels. Terminates for any beta, NaN included: 234 terms for 308, some 500 for the largest.
class BesselRatio {
public:
    // Terms below `precision` of the sum are left out.
    BesselRatio(double beta, double precision) {
        double term = 1, sum = 0, quarter = beta * beta / 4;
        do {
            c[terms++] = term, sum += term;
            term *= quarter / (double(terms) * double(terms));
        } while (terms < std::size(c) && !(term <= sum * precision));
        for (size_t k = 0; k < terms; ++k) c[k] /= sum;
        finite = sum <= std::numeric_limits<double>::max();
    }
    bool isFinite() const { return finite; }  // I0(beta) is, up to a beta of 713.9

    // Four registers at once: one alone would wait for its own sums.
    Block<double, 8> operator()(const Block<double, 8>& z) const {
        Block<double, 8> sum;
        for (auto& s : sum.v) s = c[terms - 1];
        for (size_t k = terms - 1; k-- > 0; )
#pragma GCC unroll 4
            for (size_t r = 0; r < 4; ++r) sum[r] = sum[r] * z.v[r] + Vec<double>(c[k]);
        return sum;
    }

private:
    double c[640];
    size_t terms = 0;
    bool finite;
};
