// Products added to what the destination holds.
#include "arith/complex_product.h"
#include "core/checks.h"
#include "core/entry.h"
#include "core/exact.h"
#include "core/float_mode.h"
#include "core/scalar.h"

namespace {

// Adds a[i] b[i] to sums[i] for floating-point vectors. The sums are passed to the loop twice, as
// destination and as last source.
template <class T>
ZolResult addProduct(const T* a, const T* b, T* sums, int len) {
    if (ZolResult bad = firstError(pointers(a, b, sums), length(len))) return bad;
    // Complex vectors count two parts an element. The cast comes before the doubling, which could
    // overflow an int.
    size_t n = size_t(len) * (isComplex<T> ? 2 : 1);
    eachVec(n, [](auto x, auto y, auto d) {
        // Here the lanes hold real and imaginary parts in turn, and a complex product needs both
        // of a pair, so it can't be formed lane by lane.
        if constexpr (isComplex<T>) return addComplexProduct(x, y, d);
        else return x * y + d;
    }, parts(sums), parts(a), parts(b), parts(sums));
    return zolOk;
}

// For real types only: val multiplies each lane by itself, which would be wrong for interleaved
// complex parts.
template <class T>
ZolResult addProductConstant(const T* src, T val, T* sums, int len) {
    if (ZolResult bad = firstError(pointers(src, sums), length(len))) return bad;
    eachVec(size_t(len), [val](Vec<T> x, Vec<T> d) { return x * val + d; }, sums, src, sums);
    return zolOk;
}

// A 16-bit number and a product of two leave room in 32 bits for the half that rounding adds, but for s = 31.
struct ProductSum : Widened<int16_t, int32_t> {
    using Widened::Widened;
    // The largest sum is 2^30 + 32767. With s = 30 rounding adds 2^29, which still fits; with s =
    // 31 it adds 2^30 and would pass 2^31 - 1, so the base class takes over.
    Vec<int16_t> dividedBy(int s) const {
        return s < 31 ? narrow<int16_t>(shiftRounded(low.x, s), shiftRounded(high.x, s)) : Widened::dividedBy(s);
    }
};

ZolResult addProductScaled(const int16_t* a, const int16_t* b, int16_t* sums, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(a, b, sums), length(len))) return bad;
    // 31 is the last scale factor that can leave anything but 0: (2^30 + 32767) / 2^31 is just
    // above a half.
    eachScaled<31>(scaleFactor, size_t(len), [](Vec<int16_t> x, Vec<int16_t> y, Vec<int16_t> d) {
        // As pairs: x y + d 1.
        Vec<int16_t> one = 1;
        // For x = 300, y = 200, d = -5 a pair gives 300 * 200 + -5 * 1 = 59995 in 32 bits. The
        // factor 1 also keeps the pair's sum from overflowing.
        return ProductSum(multiplyAddPairs(interleaveLow(x, d), interleaveLow(y, one)),
                          multiplyAddPairs(interleaveHigh(x, d), interleaveHigh(y, one)));
    }, sums, a, b, sums);
    return zolOk;
}

// Adds 16-bit products to 32-bit sums. The scaling rule is chosen once, before the loop.
ZolResult addProductWidened(const int16_t* a, const int16_t* b, int32_t* sums, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(a, b, sums), length(len))) return bad;
    withScale<int32_t, 32>(scaleFactor, [=](auto rule) {
        eachBlock<8>(size_t(len), [rule](Block<int16_t, 8> x, Block<int16_t, 8> y, Block<int32_t, 8> d) {
            // A product reaches 2^30, and with a sum near 2^31 it needs more than 32 bits. Sum
            // therefore goes to the rule unreduced, to be scaled first and saturated after.
            Vec<int32_t> low = multiplyLow(x[0], y[0]), high = multiplyHigh(x[0], y[0]);
            return Block<int32_t, 8>{rule(Sum(low, d[0])), rule(Sum(high, d[1]))};
        }, sums, a, b, sums);
    });
    return zolOk;
}

// In doubles, as the interface says. Sums that they don't hold exactly saturate unless scaled down.
ZolResult addProductScaled32(const int32_t* a, const int32_t* b, int32_t* sums, int len, int scaleFactor) {
    if (ZolResult bad = firstError(pointers(a, b, sums), length(len))) return bad;
    // Factors below -32 change nothing: a sum of 1 already becomes 2^32 there and saturates. Above
    // 62 all results are 0.
    auto scale = scaleFactor > 62 ? 0 : powerOfTwo<double>(-std::max(scaleFactor, -32));
    // Must live until the loop is done: the products, the sums and the conversion to integers all
    // round by the mode it sets.
    RoundsToNearest scope;
    eachVec(size_t(len), [scale](Vec<int32_t> x, Vec<int32_t> y, Vec<int32_t> d) {
        auto sum = [scale](Vec<double> x, Vec<double> y, Vec<double> d) {
            // Clamped before the conversion, which can't represent larger numbers. A double holds
            // both bounds exactly.
            return max(min((x * y + d) * scale, Vec<double>(INT32_MAX)), Vec<double>(INT32_MIN));
        };
        return toInt(sum(lowToDouble(x), lowToDouble(y), lowToDouble(d)),
                     sum(highToDouble(x), highToDouble(y), highToDouble(d)));
    }, sums, a, b, sums);
    return zolOk;
}

}  // namespace

// pSrcDst is both the addend and the destination, so these have no separate in-place forms.
#define ADD_PRODUCT(name, T) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, T* pSrcDst, int len) { \
        return addProduct(pSrc1, pSrc2, pSrcDst, len); \
    }
ADD_PRODUCT(zolsAddProduct_32f, float)
ADD_PRODUCT(zolsAddProduct_64f, double)
ADD_PRODUCT(zolsAddProduct_32fc, Cplx32f)
ADD_PRODUCT(zolsAddProduct_64fc, Cplx64f)

#define ADD_PRODUCT_CONSTANT(name, T) \
    ENTRY(ZolResult, name)(const T* pSrc, T val, T* pSrcDst, int len) { \
        return addProductConstant(pSrc, val, pSrcDst, len); \
    }
ADD_PRODUCT_CONSTANT(zolsAddProductC_32f, float)
ADD_PRODUCT_CONSTANT(zolsAddProductC_64f, double)

#define ADD_PRODUCT_SCALED(name, T, D, add) \
    ENTRY(ZolResult, name)(const T* pSrc1, const T* pSrc2, D* pSrcDst, int len, int scaleFactor) { \
        return add(pSrc1, pSrc2, pSrcDst, len, scaleFactor); \
    }
ADD_PRODUCT_SCALED(zolsAddProduct_16s_Sfs, int16_t, int16_t, addProductScaled)
ADD_PRODUCT_SCALED(zolsAddProduct_16s32s_Sfs, int16_t, int32_t, addProductWidened)
ADD_PRODUCT_SCALED(zolsAddProduct_32s_Sfs, int32_t, int32_t, addProductScaled32)
