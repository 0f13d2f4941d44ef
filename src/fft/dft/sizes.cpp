/*
 * Adds up the bytes of the plan, init and work buffers in one walk down the cases of add(): up to
 * 16 points, powers of two, several factors, one short prime, or a convolution. sizesOf() starts
 * the totals and checks them at the end. For a convolution add() calls it again with the inner
 * length, which has no prime factors but 2, 3 and 5, so this goes one level deep.
 */
#include "fft/dft/sizes.h"

#include <algorithm>
#include <bit>
#include <iterator>
#include <utility>

#include "core/checks.h"
#include "core/complex.h"
#include "core/memory.h"
#include "fft/fft.h"

namespace dft {
namespace {

constexpr uint64_t up64(uint64_t bytes) { return roundedUp(bytes, 64); }

// What differs between the precisions.
template <class T> struct Limits {
    static constexpr bool isFloat = sizeof(T) == 4;
    static constexpr uint64_t head = isFloat ? 768 : 832, point = 2 * sizeof(T), turn = isFloat ? 16 : 24;
    static constexpr int lanes = isFloat ? 4 : 2, divisor = isFloat ? 50 : 90, together = isFloat ? 2000 : 500;
};

// The factors of a length, the last one that of the first stage; none if a prime is too large.
struct Factors {
    int count = 0, at[32];
    void add(int factor) { at[count++] = factor; }
};
// Keeps the power of two in front, where 2 can still become 6 or 8, and swaps it to the end last.
// For 24 points, floats get 2, 4, 3, then 8, 3 and finally 3, 8; doubles join 2 with 3 and get 4,
// 6.
template <class T> Factors factorsOf(int n) {
    constexpr bool isFloat = Limits<T>::isFloat;
    Factors f;
    int rest = n;
    for (; rest % 4 == 0; rest /= 4) f.add(4);
    // Appending a 4 and overwriting the first entry puts the 2 in front, even if the list was
    // empty.
    if (rest % 2 == 0) f.add(4), f.at[0] = 2, rest /= 2;
    auto joinsTwo = [&](int p) {
        return p == 3 && f.count && f.at[0] == 2 && !(isFloat && f.count > 1 && f.at[1] == 4);
    };
    if (rest >= 9)
        for (int d = 3; d * d <= rest;) {
            if (rest % d == 0) {
                rest /= d;
                if (joinsTwo(d)) f.at[0] = 6;
                else f.add(d);
            } else if ((d += 2) > Limits<T>::divisor) {
                return {};
            }
        }
    int largest = isFloat ? (n % 4 ? 50 : 150) : (n % 2 ? 90 : 150);
    if (!f.count || rest > largest) return {};
    if (!isFloat && joinsTwo(rest)) f.at[0] = 6;
    else f.add(rest);
    if (f.count > 2 && f.at[1] == 4 && f.at[0] != 6) {
        f.at[0] *= 4;
        std::copy(f.at + 2, f.at + f.count--, f.at + 1);
    }
    int first = f.at[0];
    if (first == 6 || (first <= 16 && std::has_single_bit(unsigned(first)))) std::swap(f.at[0], f.at[f.count - 1]);
    return f;
}

// For 60 floats, with factors 5, 3, 4, the plan gets 512 bytes for 5·12 points, 128 for 3·4 and 64
// for 5 places; work gets 640.
template <class T> void addComposite(Sizes& sizes, int n, const Factors& f) {
    using L = Limits<T>;
    uint64_t rest = uint64_t(n), places = 1, built = 0, extra = 0;
    for (int i = 0; i + 1 < f.count; ++i) {
        uint64_t p = uint64_t(f.at[i]);
        rest /= p;
        bool last = i + 2 == f.count;
        // In the last round rest is the first stage's factor itself, so it is looked at here too.
        // Equal factors in a row count one table.
        for (uint64_t q : {p, last ? rest : 0})
            if (q % 2 && q > 13) {
                if (q != built) sizes.plan += up64(L::turn * q);
                if (q == p) built = q;
                extra = std::max(extra, q);
            }
        if (p > 13 && rest % L::lanes == 0) extra = std::max(extra, L::lanes * p);
        sizes.plan += up64(L::point * p * rest);
        // Stays at 1 while p·rest is above the limit: 3000 floats, with factors 5, 3, 5, 5, 8,
        // count 3·5 = 15 places.
        if (!last) places = p * rest <= uint64_t(L::together) ? places * p : 1;
    }
    sizes.plan += up64(4 * places);
    sizes.work += up64(L::point * (uint64_t(n) + extra) + 128);
}

// The least length of a convolution for n points.
int convolutionFor(int n) {
    constexpr int lengths[] = {
        128,  144,  160,  192,  200,  256,  288,  320,  384,  400,  512,  576,  640,  768,  800,  1024,
        1152, 1280, 1536, 1600, 2048, 2304, 2560, 3072, 3200, 4096, 4608, 5120, 6144, 6400, 8192};
    // A cyclic convolution needs this many points to keep its ends apart: 101 points need 201 and
    // get 256.
    int64_t least = 2 * int64_t(n) - 1;
    return least <= 8192 ? *std::lower_bound(std::begin(lengths), std::end(lengths), least)
                         : int(std::bit_ceil(uint64_t(least)));
}

template <class T> ZolResult addFft(Sizes& sizes, int order, FftData data) {
    int plan, init, work;
    auto query = data == FftData::real ? Fft<T>::getSize : Fft<ComplexOf<T>>::getSize;
    if (ZolResult bad = query(order, scaleNone, hintNone, &plan, &init, &work)) return bad;
    sizes.plan += up64(uint64_t(plan)), sizes.init += up64(uint64_t(init)), sizes.work += up64(uint64_t(work));
    return zolOk;
}

template <class T> ZolResult add(Sizes& sizes, int n, FftData data) {
    using L = Limits<T>;
    if (n <= 16) return zolOk;
    if (std::has_single_bit(unsigned(n))) return addFft<T>(sizes, std::countr_zero(unsigned(n)), data);
    if (n > largestLength<T>) return zolErrBadLength;
    sizes.init += up64(L::point * uint64_t(n));
    bool halved = data == FftData::real && n % 2 == 0;
    // From here on n is the number of complex points, two samples each; init has already counted
    // the full length.
    if (halved) {
        sizes.plan += 2 * up64(L::point * uint64_t((n + 3) / 4 + !L::isFloat));
        if ((n /= 2) <= 16) return zolOk;
    }
    if (Factors f = factorsOf<T>(n); f.count > 1) {
        addComposite<T>(sizes, n, f);
        return zolOk;
    }
    if (n <= L::divisor) {
        sizes.plan += up64(L::turn * uint64_t(n));
        sizes.work += up64((data == FftData::real && !halved ? sizeof(T) : L::point) * uint64_t(n));
        return zolOk;
    }
    // Halved lengths are within this bound already. It keeps the convolution to 2^27 points for
    // floats and 2^26 for doubles.
    if (!halved && n > largestLength<T> / 2) return zolErrBadLength;
    const int convolution = convolutionFor(n);
    Sizes inner;
    if (ZolResult bad = sizesOf<T>(convolution, FftData::complex, inner)) return bad;
    // run counts in init as well as in work, so work holds inner.work twice: by itself and within
    // run.
    uint64_t points = L::point * uint64_t(convolution), run = up64(points + up64(inner.work) + 64);
    sizes.plan += up64(up64(L::point * uint64_t(n)) + up64(points) + up64(inner.plan));
    sizes.init += up64(up64(2 * uint64_t(n)) + up64(inner.init) + run);
    sizes.work += up64(inner.work) + run;
    return zolOk;
}

}  // namespace

template <class T> ZolResult sizesOf(int n, FftData data, Sizes& sizes) {
    sizes = {.plan = Limits<T>::head};
    if (ZolResult bad = add<T>(sizes, n, data)) return bad;
    // A count of zero stays zero. The sums have 64 bits because they can pass the range of int
    // before the check below.
    for (uint64_t* bytes : {&sizes.plan, &sizes.init, &sizes.work})
        if (*bytes) *bytes += 64;
    return require(std::max({sizes.plan, sizes.init, sizes.work}) <= INT32_MAX, zolErrBadLength);
}
template ZolResult sizesOf<float>(int n, FftData data, Sizes& sizes);
template ZolResult sizesOf<double>(int n, FftData data, Sizes& sizes);

}  // namespace dft
