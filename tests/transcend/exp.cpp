/*
 * Checks every kernel in both exponential tables at the edges of its range, with infinities, NaN
 * and both zeros. Each argument is passed alone, so the returned code belongs to it.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "transcend/vector_math.h"

namespace {

TEST(Exp, SpecialValues) {
    auto expectAll = []<class T>(const FlavourTable<MathOfOne<T>>& table, T largest, T smallest) {
        T inf = INFINITY, tiny = std::numeric_limits<T>::denorm_min();
        // The smallest argument still gives a nonzero result but already reports underflow; one
        // step lower gives zero.
        struct { T x, result; ZolResult code; } cases[] = {
            {0, 1, 0}, {T(-0.0), 1, 0}, {inf, inf, 0}, {-inf, 0, 0}, {NAN, NAN, 0},
            {std::nextafter(largest, inf), inf, mathErrOverflow}, {2000, inf, mathErrOverflow},
            {smallest, tiny, mathErrUnderflow}, {std::nextafter(smallest, -inf), 0, mathErrUnderflow},
        };
        for (auto kernel : table) {
            T y;
            for (auto [x, result, code] : cases) {
                EXPECT_EQ(kernel(&x, &y, 1), code) << x;
                EXPECT_TRUE(std::isnan(result) ? std::isnan(y) : y == result && !std::signbit(y))
                    << x << " gives " << y;
            }
            // The last argument before overflow: finite and without a code, while its upper
            // neighbour above gives infinity.
            EXPECT_EQ(kernel(&largest, &y, 1), 0);
            EXPECT_TRUE(std::isfinite(y));
        }
    };
    expectAll(own_zols_sExp_Q5_ttab, 88.7228317f, -103.972076f);
    expectAll(own_zols_dExp_Q5_ttab, 709.78271289338397, -745.13321910194111);
}

}  // namespace
