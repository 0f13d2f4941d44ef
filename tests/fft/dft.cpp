/*
 * Checks discrete Fourier transforms of complex, split and real data against sums formed directly
 * from the definition. A Signal supplies the points and the exact bins; Built asks for the sizes,
 * initializes a plan and keeps it together with its work buffer, and the transform templates run
 * that plan in both directions, at several alignments and in place. Further tests pin the last
 * bits of short lengths, the buffer sizes, the order in which bad arguments are reported, and half
 * precision, which must equal the rounded float result. Sizes come first, then the plan, then the
 * runs, and the plan's memory must outlive them.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <complex>
#include <memory>
#include <numbers>
#include <vector>

#include "core/packed.h"
#include "fft/memory.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

// The functions of each kind of plan, side by side.
#define KIND(kind, T, C)                                        \
    struct kind {                                               \
        using Real = T;                                         \
        using Element = C;                                      \
        using Plan = DFTPlan_##kind;                            \
        static constexpr auto getSize = zolsDFTGetSize_##kind;  \
        static constexpr auto init = zolsDFTInit_##kind;
// Completes the struct that KIND leaves open, so the two macros are used as a pair. run is indexed
// by direction: 0 is forward, 1 is inverse.
#define COMPLEX(kind) \
        static constexpr decltype(&zolsDFTFwd_CToC_##kind) run[] = {zolsDFTFwd_CToC_##kind, zolsDFTInv_CToC_##kind}; };
// Indexed by direction and then by packing, in the order perm, pack, ccs. The array forms below
// must keep the same order, since one index serves both.
#define REAL(T)                                                                         \
        static constexpr decltype(&zolsDFTFwd_RToPerm_##T) run[][3] = {                 \
            {zolsDFTFwd_RToPerm_##T, zolsDFTFwd_RToPack_##T, zolsDFTFwd_RToCCS_##T},    \
            {zolsDFTInv_PermToR_##T, zolsDFTInv_PackToR_##T, zolsDFTInv_CCSToR_##T}}; };
// A complex Element means that real and imaginary parts alternate in one array; in the C_ kinds a
// plain float or double means that they lie in two arrays. The function run tells them apart by
// this type.
KIND(C_32fc, float, Cplx32f) COMPLEX(32fc)
KIND(C_64fc, double, Cplx64f) COMPLEX(64fc)
KIND(C_32f, float, float) COMPLEX(32f)
KIND(C_64f, double, double) COMPLEX(64f)
KIND(R_32f, float, float) REAL(32f)
KIND(R_64f, double, double) REAL(64f)

// A plan and its buffer in exactly the memory that GetSize asked for.
template <class Kind> struct Built {
    // sizes holds the bytes of the plan, of the init buffer and of the work buffer, in this order.
    // The init buffer ends with the constructor, so a finished plan can't depend on it.
    Built(int n, int flag) {
        int sizes[3];
        EXPECT_EQ(Kind::getSize(n, flag, hintNone, &sizes[0], &sizes[1], &sizes[2]), zolOk);
        FencedMemory initBuffer(sizes[1]);
        memory = std::make_unique<FencedMemory>(sizes[0]), work = std::make_unique<FencedMemory>(sizes[2]);
        EXPECT_EQ(Kind::init(n, flag, hintNone, *memory, initBuffer), zolOk);
        // The plan is the start of the memory itself, not a separate object, and so lives just as
        // long as the member memory.
        plan = reinterpret_cast<const typename Kind::Plan*>(static_cast<uint8_t*>(*memory));
    }
    // Pointers, because the sizes are known only after getSize has run in the constructor's body.
    std::unique_ptr<FencedMemory> memory, work;
    const typename Kind::Plan* plan;
};

// Points and their exact spectrum; of long ones only some bins.
struct Signal {
    // Seeded with the length, so a failure repeats and all signals of one length start from the
    // same points.
    explicit Signal(size_t n) : x(n), turns(n) {
        std::mt19937 random(static_cast<unsigned>(n));
        // Drawn as floats, so that the points are exact in both precisions and the error measured
        // is that of the transform alone.
        std::uniform_real_distribution<float> any(-1, 1);
        for (Exact& z : x) z = {any(random), any(random)};
        for (size_t k = 0; k < n; ++k) turns[k] = std::polar(1.0L, -2 * std::numbers::pi_v<long double> * k / n);
        // An exact bin costs n steps, so beyond 300 points only bins 0 and 1, the last two and
        // about 30 random ones are compared.
        for (size_t k = 0; k < n; ++k)
            if (n <= 300 || k < 2 || n - k < 3 || random() % n < 30) bins.push_back(k);
    }
    void makeReal() { for (Exact& z : x) z = z.real(); }
    // The spectrum of a real signal.
    void makeSymmetric() {
        size_t n = x.size();
        // Point n - k becomes the conjugate of point k. Where both are the same point, at 0 and
        // for even n at n / 2, 2 * k % n is 0 and the imaginary part is dropped: with n = 8 these
        // are points 0 and 4.
        for (size_t k = 0; k <= n / 2; ++k) x[(n - k) % n] = 2 * k % n ? std::conj(x[k]) : x[k].real();
    }
    // Bin k of the forward or of the inverse transform.
    Exact bin(size_t k, bool inverse) const {
        size_t n = x.size();
        Exact sum = 0;
        // Turning the other way is the same as taking forward bin n - k, so one table of turns
        // serves both directions. The remainder keeps bin 0 at 0.
        if (inverse) k = (n - k) % n;
        // at is j * k modulo n without a multiplication. As k < n, one subtraction is enough to
        // wrap: n = 5 and k = 3 give 0, 3, 1, 4, 2.
        for (size_t j = 0, at = 0; j < n; ++j, at = at + k < n ? at + k : at + k - n)
            sum += Exact(x[j].real() * turns[at].real() - x[j].imag() * turns[at].imag(),
                         x[j].real() * turns[at].imag() + x[j].imag() * turns[at].real());
        return sum;
    }
    std::vector<Exact> x, turns;
    std::vector<size_t> bins;
};

// Chosen by the length modulo 4, so that neighbouring lengths go through all scalings.
const int flags[] = {scaleFwdByN, scaleInvByN, scaleBySqrtN, scaleNone};

// get(k) against the exact bins, within rounding.
template <class T, class Get>
void expectClose(const Signal& signal, bool inverse, long double factor, size_t below, Get get) {
    size_t n = signal.x.size();
    // The bound grows with the logarithm of the length: 1024 points may be off by 8 * (1 + 10) =
    // 88 epsilons of the root mean square, scaled by the same factor as the result.
    long double power = 0, worst = 0;
    for (Exact z : signal.x) power += std::norm(z);
    for (size_t k : signal.bins) {
        // Real transforms store the bins up to n / 2 alone; get must not be asked for others.
        if (k >= below) continue;
        Exact off = get(k) - signal.bin(k, inverse) * factor;
        worst = std::max({worst, std::abs(off.real()), std::abs(off.imag())});
    }
    // The root mean square of the result is sqrt(power).
    EXPECT_LE(worst, 8 * std::numeric_limits<T>::epsilon() * (1 + std::log2(n)) * std::sqrt(power) * factor);
}

// Hides the two signatures from the callers: one pointer for each side with alternating parts, two
// with split ones. The choice is made at compile time, as only one of the calls compiles for a
// given Kind.
template <class Kind, class C> ZolResult run(bool inverse, Data<C>& src, Data<C>& dst, Built<Kind>& built) {
    if constexpr (isComplex<C>) return Kind::run[inverse](src.z, dst.z, built.plan, *built.work);
    else return Kind::run[inverse](src.re, src.im, dst.re, dst.im, built.plan, *built.work);
}

// One plan serves both directions and all runs. The result at shift 0 is held against the exact
// bins, and the other shifts must then reproduce it exactly, so alignment may not change any
// value.
template <class Kind> void complexTransforms(const Signal& signal) {
    using C = typename Kind::Element;
    size_t n = signal.x.size();
    int flag = flags[n % 4];
    Built<Kind> built(int(n), flag);
    for (bool inverse : {false, true}) {
        SCOPED_TRACE(testing::Message() << typeid(Kind).name() << " n " << n << " flag " << flag
                                        << " inverse " << inverse);
        Data<C> first(n, 0);
        // Shift 0 has to come first, since it fills first, which the later rounds compare with.
        for (size_t shift : {0, 8, 1}) {
            // Source and destination differ in alignment: shifts 0, 8 and 1 go with 8, 0 and 9.
            Data<C> src(n, shift), dst(n, shift ^ 8);
            for (size_t i = 0; i < n; ++i) src.set(i, signal.x[i]);
            ASSERT_EQ(run(inverse, src, dst, built), zolOk);
            if (!shift) {
                expectClose<typename Kind::Real>(signal, inverse, factor(flag, inverse, n), n,
                                                 [&](size_t k) { return dst.get(k); });
                for (size_t k = 0; k < n; ++k) first.set(k, dst.get(k));
            }
            for (size_t k = 0; k < n; ++k) ASSERT_EQ(dst.get(k), first.get(k)) << "shift " << shift << " bin " << k;
            // This overwrites src, so it comes after the run into dst; the next round makes a new
            // source.
            ASSERT_EQ(run(inverse, src, src, built), zolOk);
            EXPECT_TRUE(src == dst) << "in place, shift " << shift;
        }
        if constexpr (!isComplex<C>) {  // one array in place
            Data<C> z(n, 0);
            // Only one of the two arrays is in place: the real parts going forward, the imaginary
            // parts going back. The other result goes to memory of its own.
            Fenced<C> other(n), &re = inverse ? other : z.re, &im = inverse ? z.im : other;
            for (size_t i = 0; i < n; ++i) z.set(i, signal.x[i]);
            ASSERT_EQ(Kind::run[inverse](z.re, z.im, re, im, built.plan, *built.work), zolOk);
            for (size_t k = 0; k < n; ++k) ASSERT_EQ(Exact(re.get(k), im.get(k)), first.get(k)) << "bin " << k;
        }
    }
}

const Packing forms[] = {Packing::perm, Packing::pack, Packing::ccs};

// Goes forward from real samples to packed bins, then refills the bins from a symmetric spectrum
// and goes back to samples. Each way runs with separate memory first, and the run in place must
// then give the same.
template <class Kind> void realTransforms(const Signal& real, const Signal& symmetric) {
    using T = typename Kind::Real;
    size_t n = real.x.size();
    // Halved first, because n % 4 would give even lengths only two of the four flags.
    int flag = flags[n / 2 % 4];
    Built<Kind> built(int(n), flag);
    for (int i = 0; i < 3; ++i)
        for (size_t shift : {0, 1}) {
            SCOPED_TRACE(testing::Message() << typeid(Kind).name() << " n " << n << " flag " << flag
                                            << " form " << i << " shift " << shift);
            PackedSpectrum at = packedSpectrum(forms[i], n);
            // ccs also stores the imaginary parts that are zero, one for odd and two for even
            // lengths: 7 samples take 8 slots, 8 samples take 10.
            size_t slots = forms[i] == Packing::ccs ? n + 2 - n % 2 : n;
            Fenced<T> samples(n, shift), bins(slots, shift), inPlace(slots, shift);
            // inPlace has the length of the bins, which may exceed n; the samples fill its first n
            // slots.
            for (size_t j = 0; j < n; ++j) samples.set(j, T(real.x[j].real())), inPlace.set(j, samples.get(j));
            ASSERT_EQ(Kind::run[0][i](samples, bins, built.plan, *built.work), zolOk);
            // Reads bin k from the packed form. Bins 0 and n / 2 are real and have one slot each,
            // so they must be sorted out before the formula for pairs, by which bin 3 lies at
            // firstPair + 4 and firstPair + 5.
            auto bin = [&](size_t k) -> Exact {
                if (k == 0) return bins.get(0);
                if (2 * k == n) return bins.get(at.half);
                return {bins.get(at.firstPair + 2 * (k - 1)), bins.get(at.firstPair + 2 * k - 1)};
            };
            expectClose<T>(real, false, factor(flag, false, n), n / 2 + 1, bin);
            if (forms[i] == Packing::ccs) {
                // Compared by bits, so that -0.0 doesn't pass for 0.
                EXPECT_TRUE(sameBits(bins.get(1), T(0)));
                EXPECT_TRUE(n % 2 || sameBits(bins.get(n + 1), T(0)));
            }
            ASSERT_EQ(Kind::run[0][i](inPlace, inPlace, built.plan, *built.work), zolOk);
            EXPECT_TRUE(inPlace == bins) << "to bins in place";

            // From here on bins is the source of the inverse transform; the forward result in it
            // is no longer needed.
            bins.set(0, T(symmetric.x[0].real()));
            if (n % 2 == 0) bins.set(at.half, T(symmetric.x[n / 2].real()));
            for (size_t k = 1; k <= at.pairs; ++k) {
                const size_t slot = at.firstPair + 2 * (k - 1);
                bins.set(slot, T(symmetric.x[k].real())), bins.set(slot + 1, T(symmetric.x[k].imag()));
            }
            if (forms[i] == Packing::ccs) {  // never read
                // A NaN that took part in the sums would spread to the samples and show in the
                // comparisons below.
                bins.set(1, std::numeric_limits<T>::quiet_NaN());
                if (n % 2 == 0) bins.set(n + 1, std::numeric_limits<T>::quiet_NaN());
            }
            // Before the run, inPlace still holds the forward result and must get the new
            // spectrum.
            inPlace.copyFrom(bins);
            ASSERT_EQ(Kind::run[1][i](bins, samples, built.plan, *built.work), zolOk);
            expectClose<T>(symmetric, true, factor(flag, true, n), n, [&](size_t k) { return Exact(samples.get(k)); });
            ASSERT_EQ(Kind::run[1][i](inPlace, inPlace, built.plan, *built.work), zolOk);
            // Only the first n slots are samples. With ccs inPlace is longer than that, so the two
            // can't be compared as a whole.
            for (size_t j = 0; j < n; ++j)
                ASSERT_TRUE(sameBits(inPlace.get(j), samples.get(j))) << "to samples in place, " << j;
        }
}

void allTransforms(size_t n) {
    Signal signal(n), real(n), symmetric(n);
    // Real samples suit the forward transform, whose other half of bins follows by symmetry. A
    // symmetric spectrum suits the inverse one, as its samples come out real.
    real.makeReal(), symmetric.makeSymmetric();
    complexTransforms<C_32fc>(signal);
    complexTransforms<C_64fc>(signal);
    complexTransforms<C_32f>(signal);
    complexTransforms<C_64f>(signal);
    realTransforms<R_32f>(real, symmetric);
    realTransforms<R_64f>(real, symmetric);
}

TEST(Dft, EveryLengthIsExactToRounding) {
    const NoFloatExceptions expected;
    // Up to 300 points a Signal lists all of its bins, so these lengths are compared in full.
    for (size_t n = 1; n <= 300; ++n) allTransforms(n);
}

// With small and large prime factors, large primes, lengths whose convolution doesn't fit two arrays, and 865, whose
// convolution has the fewest points that will do.
TEST(Dft, LargeLengthsAreExactToRounding) {
    // For example, 2310 is 2 * 3 * 5 * 7 * 11, 4913 is 17 cubed, 2018 is twice the prime 1009, and
    // 131071 is itself a prime.
    for (size_t n : {578, 865, 867, 1000, 1001, 1009, 1125, 1536, 2018, 2310, 3027, 4096, 4913, 9601, 10007, 44100,
                     66666, 64833, 131071})
        allTransforms(n);
}

// --- Short lengths, to the last bit.

// The spectrum of n points, only the one at 1 being 1: the cosines and sines that transforms work with.
template <class Kind> std::vector<Exact> turnsOf(size_t n, bool inverse) {
    // Without scaling, so that the bins are the cosines and sines themselves and can be compared
    // bit for bit.
    Built<Kind> built(int(n), scaleNone);
    Data<typename Kind::Element> data(n, 0);
    for (size_t i = 0; i < n; ++i) data.set(i, i == 1);
    EXPECT_EQ(run(inverse, data, data, built), zolOk);
    std::vector<Exact> bins;
    for (size_t k = 0; k < n; ++k) bins.push_back(data.get(k));
    return bins;
}

TEST(Dft, PrimeLengthsUseTheirOwnCosinesAndSines) {
    // Each list holds the cosine and sine of k / n of a full turn for k = 1 to (n - 1) / 2. The
    // length follows from its size: one entry means 3 points, six entries mean 13.
    const std::vector<Exact> lengths[] = {
        {{-0.5, 0.8660254037844386}},
        {{0.30901699437494745, 0.9510565162951535}, {-0.8090169943749473, 0.5877852522924732}},
        {{0.6234898018587336, 0.7818314824680298}, {-0.22252093395631434, 0.9749279121818236},
         {-0.900968867902419, 0.43388373911755823}},
        {{0.8412535328311812, 0.5406408174555976}, {0.41541501300188644, 0.9096319953545183},
         {-0.142314838273285, 0.9898214418809328}, {-0.654860733945285, 0.7557495743542583},
         {-0.9594929736144974, 0.28173255684142967}},
        {{0.8854560256532099, 0.4647231720437685}, {0.5680647467311559, 0.8229838658936564},
         {0.120536680255323, 0.992708874098054}, {-0.35460488704253545, 0.9350162426854148},
         {-0.7485107481711012, 0.6631226582407952}, {-0.970941817426052, 0.23931566428755768}}};
    for (auto& turns : lengths)
        for (bool inverse : {false, true}) {
            size_t n = 2 * turns.size() + 1;
            // number matters only for its type, to which the constants are rounded before the
            // comparison.
            auto expect = [&](auto number, const std::vector<Exact>& bins) {
                using T = decltype(number);
                for (size_t k = 1; k <= n / 2; ++k) {
                    Exact w(T(double(turns[k - 1].real())), T(double(turns[k - 1].imag())));
                    // Inverse bin k and forward bin n - k are both cosine plus i times sine; the
                    // bins mirrored to them are the conjugates.
                    EXPECT_EQ(bins[inverse ? k : n - k], w) << n << " points, bin " << k;
                    EXPECT_EQ(bins[inverse ? n - k : k], std::conj(w)) << n << " points, bin " << k;
                }
            };
            expect(0.0, turnsOf<C_64fc>(n, inverse)), expect(0.0, turnsOf<C_64f>(n, inverse));
            expect(0.0f, turnsOf<C_32fc>(n, inverse)), expect(0.0f, turnsOf<C_32f>(n, inverse));
        }
}

// Of a constant signal only rounding is left, which tells in what order sums were formed.
TEST(Dft, ShortSumsKeepTheirOrder) {
    // Units for the tables: 8 * d is 2^-52, the epsilon of double, and 8 * f is 2^-23, the epsilon
    // of float.
    constexpr long double d = 0x1p-55, f = 0x1p-26;
    // What is left in bins 1 to (n - 1) / 2, by precision and by layout: points for alternating
    // parts, parts for split ones. The values depend on the order of additions, so regrouping a
    // sum in a short transform can change them.
    const struct { size_t n; std::vector<long double> points64, parts64, points32, parts32; } lengths[] = {
        {3, {0}, {0}, {0}, {0}},
        {5, {8 * d, 8 * d}, {8 * d, 8 * d}, {0, 0}, {0, 0}},
        {7, {16 * d, 16 * d, 16 * d}, {16 * d, 16 * d, 16 * d}, {0, 8 * f, 0}, {8 * f, 0, 2 * f}},
        {11, {8 * d, 16 * d, 24 * d, 16 * d, 20 * d}, {8 * d, 16 * d, 24 * d, 16 * d, 20 * d}, {8 * f, 0, 0, 0, 0},
         {8 * f, 0, 0, -4 * f, -2 * f}},
        {13, {24 * d, 8 * d, 16 * d, 16 * d, 16 * d, 12 * d}, {-8 * d, 16 * d, 16 * d, 16 * d, 16 * d, 13 * d},
         {0, -8 * f, -8 * f, -8 * f, 0, -8 * f}, {-32 * f, -24 * f, -8 * f, -8 * f, -8 * f, -9 * f}}};
    for (auto& length : lengths) {
        size_t n = length.n;
        // The first parameter only carries the type; its value isn't used.
        auto complex = [&]<class Kind>(Kind, const std::vector<long double>& rest) {
            for (bool inverse : {false, true}) {
                Built<Kind> built(int(n), scaleNone);
                Data<typename Kind::Element> data(n, 0);
                for (size_t i = 0; i < n; ++i) data.set(i, 1);
                ASSERT_EQ(run(inverse, data, data, built), zolOk);
                EXPECT_EQ(data.get(0), Exact(n));
                // Bins k and n - k share an entry: with 7 points, bin 5 looks up min(5, 2) - 1 =
                // 1.
                for (size_t k = 1; k < n; ++k)
                    EXPECT_EQ(data.get(k), Exact(rest[std::min(k, n - k) - 1]))
                        << typeid(Kind).name() << n << " points, bin " << k;
            }
        };
        auto real = [&]<class Kind>(Kind, const std::vector<long double>& rest) {
            Built<Kind> built(int(n), scaleNone);
            Fenced<typename Kind::Real> data(n);
            for (size_t i = 0; i < n; ++i) data.set(i, 1);
            // Perm form, in which the real part of bin k lies at 2 * k - 1 for these odd lengths.
            // They need no work buffer, so null is accepted.
            ASSERT_EQ(Kind::run[0][0](data, data, built.plan, nullptr), zolOk);
            for (size_t k = 1; k <= n / 2; ++k)
                EXPECT_EQ(data.get(2 * k - 1), rest[k - 1]) << n << " samples, bin " << k;
        };
        // Real transforms share the tables of the split kinds.
        complex(C_64fc(), length.points64), complex(C_64f(), length.parts64), real(R_64f(), length.parts64);
        complex(C_32fc(), length.points32), complex(C_32f(), length.parts32), real(R_32f(), length.parts32);
    }
}

TEST(Dft, LongerSplitDataGiveTheSameBits) {
    // Begins above the short lengths, because the tables of the previous test differ between the
    // two layouts, at 13 points for instance.
    for (size_t n : {17, 20, 60, 97, 100, 159, 1000, 1009})
        for (bool inverse : {false, true}) {
            auto agree = [&]<class Points, class Parts>(Points, Parts) {
                Signal signal(n);
                Built<Points> points(int(n), scaleBySqrtN);
                Built<Parts> parts(int(n), scaleBySqrtN);
                Data<typename Points::Element> z(n, 0);
                Data<typename Parts::Element> apart(n, 0);
                for (size_t i = 0; i < n; ++i) z.set(i, signal.x[i]), apart.set(i, signal.x[i]);
                run(inverse, z, z, points), run(inverse, apart, apart, parts);
                for (size_t k = 0; k < n; ++k) ASSERT_EQ(z.get(k), apart.get(k)) << n << " points, bin " << k;
            };
            agree(C_32fc(), C_32f()), agree(C_64fc(), C_64f());
        }
}

// --- Plans.

template <class Kind> std::vector<int> sizesOf(int n) {
    std::vector<int> sizes(3);
    EXPECT_EQ(Kind::getSize(n, scaleNone, hintNone, &sizes[0], &sizes[1], &sizes[2]), zolOk) << n;
    return sizes;
}

// In all, so that a change at any length shows.
template <class Kind> int64_t sizesOfAll() {
    // 64 bits are needed, as the sum for C_64fc is already 2833331456, beyond the range of int.
    int64_t sum = 0;
    for (int n = 1; n < 5000; ++n)
        for (int bytes : sizesOf<Kind>(n)) sum += bytes;
    return sum;
}

TEST(Dft, SizesArePartOfTheInterface) {
    using Sizes = std::vector<int>;
    // These lengths need neither an init buffer nor a work buffer, and one plan size serves them
    // all.
    for (int n : {1, 8, 15, 16}) {
        EXPECT_EQ(sizesOf<C_64fc>(n), (Sizes{896, 0, 0}));
        EXPECT_EQ(sizesOf<R_32f>(n), (Sizes{832, 0, 0}));
    }
    EXPECT_EQ(sizesOf<C_64fc>(17), (Sizes{1344, 384, 384}));
    EXPECT_EQ(sizesOf<C_64f>(18), (Sizes{1280, 384, 512}));
    EXPECT_EQ(sizesOf<C_64fc>(32), (Sizes{1152, 0, 0}));
    EXPECT_EQ(sizesOf<C_64fc>(40), (Sizes{1600, 704, 832}));
    EXPECT_EQ(sizesOf<R_64f>(46), (Sizes{1984, 832, 448}));
    EXPECT_EQ(sizesOf<C_32fc>(17), (Sizes{1152, 256, 256}));
    EXPECT_EQ(sizesOf<C_32f>(18), (Sizes{1088, 256, 384}));
    EXPECT_EQ(sizesOf<R_32f>(17), (Sizes{1152, 256, 192}));
    EXPECT_EQ(sizesOf<C_32fc>(67), (Sizes{4992, 4608, 3968}));
    EXPECT_EQ(sizesOf<C_32fc>(360), (Sizes{4544, 2944, 3072}));
    EXPECT_EQ(sizesOfAll<C_64fc>(), 2833331456);
    EXPECT_EQ(sizesOfAll<C_32fc>(), 1655852544);
    EXPECT_EQ(sizesOfAll<R_64f>(), 2328316544);
    EXPECT_EQ(sizesOfAll<R_32f>(), 1341024768);
    // Half precision needs the float plan's sizes and some more for the plan and the work buffer;
    // the init buffer stays the same.
    Sizes floats = sizesOf<C_32fc>(100), halves(3);
    EXPECT_EQ(zolsDFTGetSize_C_16fc(100, scaleNone, hintNone, &halves[0], &halves[1], &halves[2]), zolOk);
    EXPECT_EQ(halves, (Sizes{floats[0] + 48, floats[1], floats[2] + 1600}));
}

TEST(Dft, LengthsEndWhereSizesFitAnInt) {
    auto result = [](auto getSize, int n) {
        int a, b, c;
        return getSize(n, scaleNone, hintNone, &a, &b, &c);
    };
    // Neighbouring lengths: the last that fits and the first that doesn't.
    EXPECT_EQ(result(zolsDFTGetSize_C_32fc, 66796792), zolOk);
    EXPECT_EQ(result(zolsDFTGetSize_C_32fc, 66796793), zolErrBadLength);
    EXPECT_EQ(result(zolsDFTGetSize_R_64f, 33402676), zolOk);
    EXPECT_EQ(result(zolsDFTGetSize_C_64f, 33402677), zolErrBadLength);
    EXPECT_EQ(result(zolsDFTGetSize_R_64f, 2 * 16777259), zolErrBadLength);
    EXPECT_EQ(result(zolsDFTGetSize_C_16fc, 88473600), zolOk);
    EXPECT_EQ(result(zolsDFTGetSize_C_16fc, 89579520), zolErrBadLength);
    EXPECT_EQ(result(zolsDFTGetSize_C_64fc, 67108863), zolErrBadLength);
    // One more than the length refused just above, yet accepted: as a power of two it needs less,
    // so the limit isn't a matter of length alone.
    EXPECT_EQ(result(zolsDFTGetSize_C_64fc, 1 << 26), zolOk);
    EXPECT_EQ(result(zolsDFTGetSize_C_32fc, 1 << 29), zolErrBadOrder);
}

TEST(Dft, RefusesInTheOrderOfTheContract) {
    int a = -1, b = -1;
    // Each call has several faults, and the result shows which one is looked at first: null
    // pointers, then a length of 0, then the scale flag, and only then whether the sizes fit.
    EXPECT_EQ(zolsDFTGetSize_C_32fc(0, 3, hintNone, &a, nullptr, &b), zolErrNullPointer);
    EXPECT_EQ(zolsDFTGetSize_R_64f(0, 3, hintNone, &a, &b, &b), zolErrBadLength);
    EXPECT_EQ(zolsDFTGetSize_C_16fc((1 << 27) - 1, 3, hintNone, &a, &b, &b), zolErrBadScaleFlag);
    // The refused calls left the caller's variable as it was.
    EXPECT_EQ(a, -1);

    std::vector<uint8_t> memory(1 << 16), init(1 << 16);
    uint8_t* spec = memory.data();
    // Tells whether spec holds a plan of the given kind without running it: the plan is checked
    // before the data pointers, so a good one gets a different error for the nulls.
    auto refused = [&]<class Plan>(auto run, const Plan*) {
        return run(nullptr, nullptr, reinterpret_cast<const Plan*>(spec), nullptr) == zolErrWrongObject;
    };
    auto inits = [&](auto init, auto run, auto* plan, int tooLong, int noMethod, uint8_t* scratch) {
        EXPECT_EQ(init(0, 3, hintNone, nullptr, scratch), zolErrNullPointer);
        EXPECT_EQ(init(0, 3, hintNone, spec, scratch), zolErrBadLength);
        // Pairs of faults fix the order again. A missing scratch buffer is reported ahead of the
        // length for noMethod, but behind it for tooLong.
        const struct { int n, flag; uint8_t* scratch; ZolResult result; } cases[] = {
            {17, 3, scratch, zolErrBadScaleFlag},      {tooLong, 1, nullptr, zolErrBadLength},
            {17, 1, nullptr, zolErrNullPointer},       {noMethod, 1, nullptr, zolErrNullPointer},
            {noMethod, 1, scratch, zolErrBadLength},   {2048, 1, nullptr, zolErrNullPointer},
            {1 << 30, 1, scratch, zolErrBadOrder}};
        for (auto& c : cases) {
            // Each case starts over from a good plan of 15 points, which needs no scratch buffer.
            ASSERT_EQ(init(15, scaleNone, hintNone, spec, nullptr), zolOk);
            EXPECT_FALSE(refused(run, plan));
            EXPECT_EQ(init(c.n, c.flag, hintNone, spec, c.scratch), c.result) << c.n;
            // A failed init destroys the plan that stood in the memory, except in half precision
            // with a bad flag, which is refused before anything is written there.
            bool untouched = c.flag == 3 && std::is_same_v<decltype(plan), DFTPlan_C_16fc*>;
            EXPECT_EQ(refused(run, plan), !untouched) << "whether the plan that stood there survived " << c.n;
        }
    };
    DFTPlan_C_32fc* floats = nullptr;
    DFTPlan_R_64f* reals = nullptr;
    DFTPlan_C_16fc* halves = nullptr;
    inits(zolsDFTInit_C_32fc, zolsDFTFwd_CToC_32fc, floats, (1 << 27) + 1, (1 << 27) - 1, init.data());
    inits(zolsDFTInit_R_64f, zolsDFTInv_PackToR_64f, reals, (1 << 26) + 1, (1 << 26) - 1, init.data());
    inits(zolsDFTInit_C_16fc, zolsDFTInv_CToC_16fc, halves, (1 << 27) + 1, (1 << 27) - 1, init.data());

    ASSERT_EQ(zolsDFTInit_C_64f(18, scaleNone, hintNone, spec, init.data()), zolOk);
    auto plan = reinterpret_cast<const DFTPlan_C_64f*>(spec);
    double x[18] = {};
    EXPECT_EQ(zolsDFTFwd_CToC_64f(x, x, x, x, nullptr, spec), zolErrNullPointer);
    // A plan of split data is no plan for alternating parts, and this is noticed ahead of the null
    // data.
    EXPECT_EQ(zolsDFTFwd_CToC_64fc(nullptr, nullptr, reinterpret_cast<const DFTPlan_C_64fc*>(spec), spec),
              zolErrWrongObject);
    EXPECT_EQ(zolsDFTInv_CToC_64f(x, x, x, nullptr, plan, spec), zolErrNullPointer);
    EXPECT_EQ(zolsDFTInv_CToC_64f(x, x, x, x, plan, nullptr), zolErrNullPointer);
}

// --- Half precision.

TEST(Dft, HalvesEqualFloatsRounded) {
    const NoFloatExceptions expected;
    for (int n : {1, 2, 3, 15, 16, 17, 48, 100, 256, 1009}) {
        int sizes[3], flag = flags[n % 4];
        ASSERT_EQ(zolsDFTGetSize_C_16fc(n, flag, hintNone, &sizes[0], &sizes[1], &sizes[2]), zolOk);
        // The shifts of 1 and 63 bytes let the plan and the work buffer lie at unaligned places.
        Fenced<uint8_t> memory(sizes[0], 1), init(sizes[1], 0), buffer(sizes[2], 63);
        ASSERT_EQ(zolsDFTInit_C_16fc(n, flag, hintNone, memory, sizes[1] ? init.data() : nullptr), zolOk);
        auto plan = reinterpret_cast<const DFTPlan_C_16fc*>(memory.data());
        // The reference: the same length and scaling in float, with its result rounded to halves.
        Built<C_32fc> floats(n, flag);
        // The loop below keeps the sign and the ten fraction bits and sets the exponent anew:
        // 0x3400 gives sizes from 0.25 to below 0.5, and 0 gives denormals.
        Fenced<uint16_t> src(2 * size_t(n), 1), dst(2 * size_t(n), 1), want(2 * size_t(n));
        std::vector<Cplx32f> points(static_cast<size_t>(n));
        // Every other point is so small that its halves are denormal.
        for (size_t i = 0; i < src.length(); ++i) src.set(i, uint16_t((src.get(i) & 0x83FF) | (i & 2 ? 0x3400 : 0)));
        for (bool inverse : {false, true}) {
            // Repeated for each direction, since the float transform overwrites points. A point is
            // two numbers, hence 2 * n.
            zolsConvert_16f32f(src, &points[0].re, 2 * n);
            ASSERT_EQ(C_32fc::run[inverse](points.data(), points.data(), floats.plan, *floats.work), zolOk);
            zolsConvert_32f16f(&points[0].re, want, 2 * n, roundNearest);
            auto run = inverse ? zolsDFTInv_CToC_16fc : zolsDFTFwd_CToC_16fc;
            // The expected values were formed outside, in the normal mode, so the caller's mode
            // must not influence the result.
            inEveryFloatMode([&] { ASSERT_EQ(run(src, dst, plan, buffer), zolOk); });
            for (size_t i = 0; i < dst.length(); ++i) ASSERT_EQ(dst.get(i), want.get(i)) << n << " points, part " << i;
        }
        // Unlike the float transforms of short lengths, this one insists on a work buffer even for
        // a single point.
        EXPECT_EQ(zolsDFTFwd_CToC_16fc(src, dst, plan, nullptr), zolErrNullPointer);
    }
}

TEST(Dft, HalvesWithoutAPlanTakeSomeLengths) {
    int taken = 0, sum = 0;
    for (int n = -1; n <= 4200; ++n) {
        // At least one point, so that the buffers aren't empty for n = -1 and 0.
        Fenced<uint16_t> src(2 * size_t(std::max(n, 1))), dst(src.length());
        for (size_t i = 0; i < src.length(); ++i) src.set(i, i == 2 ? 0x3C00 : 0);  // 1 at point 1
        // Multiples of 8 go forward, all others go back.
        const bool inverse = n % 8;  // each way some of the lengths
        ZolResult result = (inverse ? zolsDFTInv_Direct_CToC_16fc : zolsDFTFwd_Direct_CToC_16fc)(src, dst, n);
        if (result == zolErrBadLength) continue;
        ASSERT_EQ(result, zolOk);
        ++taken, sum += n;
        std::vector<Cplx32f> bins(static_cast<size_t>(n));
        zolsConvert_16f32f(dst, &bins[0].re, 2 * n);
        for (int k = 0; k < n; ++k) {
            // With a single 1 at point 1, bin k is the cosine and sine of k / n of a turn,
            // clockwise when going forward.
            const double turn = (inverse ? 2 : -2) * std::numbers::pi * k / n;
            // Halves between 0.5 and 1 lie 2^-11 apart, so the tolerance is one such step.
            ASSERT_NEAR(bins[size_t(k)].re, std::cos(turn), 0x1p-11) << k << " of " << n;
            ASSERT_NEAR(bins[size_t(k)].im, std::sin(turn), 0x1p-11) << k << " of " << n;
        }
    }
    // Refused lengths were skipped without a check, so the count and the sum together pin down
    // which are taken.
    EXPECT_TRUE(taken == 58 && sum == 50956) << taken << " lengths, in all " << sum;
    uint16_t x[8] = {};
    // Eight numbers are enough even for 4096 points, because the null pointer is found before any
    // data are touched.
    for (int n : {4, 144, 180, 972, 3240, 4096})
        EXPECT_EQ(zolsDFTFwd_Direct_CToC_16fc(x, nullptr, n), zolErrNullPointer);
    for (int n : {5, 100, 145, 250, 4095}) EXPECT_EQ(zolsDFTFwd_Direct_CToC_16fc(x, x, n), zolErrBadLength);
}

}  // namespace
