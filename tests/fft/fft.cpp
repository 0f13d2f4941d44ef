/*
 * Tests the FFT functions against an exact reference transform, for split, interleaved and real
 * data in float and double. A Kind struct gathers the functions for one plan type, Built turns it
 * into a ready plan, and Signal supplies input with its known spectrum. The template tests run a
 * plan out of place, compare that result with the exact one within rounding, and then demand the
 * same result in place and at other memory shifts. Separate tests cover huge sizes by sampling,
 * pin small float results and memory sizes to fixed numbers, and fix the order in which bad
 * arguments are refused.
 */
#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <complex>
#include <memory>
#include <numbers>
#include <vector>

#include "core/packed.h"
#include "fft/fft.h"
#include "fft/memory.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

// The functions of each kind of plan, side by side.
#define KIND(kind, T, C)                                                                      \
    struct kind {                                                                             \
        using Real = T;                                                                       \
        using Element = C;                                                                    \
        using Plan = FFTPlan_##kind;                                                          \
        static constexpr auto getSize = zolsFFTGetSize_##kind;                                \
        static constexpr auto init = zolsFFTInit_##kind;                                      \
        static constexpr auto getBufferSize = q5_ownsFFTGetBufSize_##kind;
// Closes the struct that KIND leaves open, so the two macros only work as a pair. Index 0 is
// forward and 1 is inverse, which lets a bool called inverse pick the function.
#define COMPLEX(kind)                                                                         \
        static constexpr decltype(&zolsFFTFwd_CToC_##kind) run[] = {zolsFFTFwd_CToC_##kind, zolsFFTInv_CToC_##kind}; \
        static constexpr decltype(&zolsFFTFwd_CToC_##kind##_I) runInPlace[] = {               \
            zolsFFTFwd_CToC_##kind##_I, zolsFFTInv_CToC_##kind##_I};                          \
    };
// Also closes KIND's struct. The first index is the direction; the second must follow the numeric
// values of Packing, because the tests index with int(form).
#define REAL(T)                                                                               \
        static constexpr decltype(&zolsFFTFwd_RToPerm_##T) run[][3] = {                       \
            {zolsFFTFwd_RToPerm_##T, zolsFFTFwd_RToPack_##T, zolsFFTFwd_RToCCS_##T},          \
            {zolsFFTInv_PermToR_##T, zolsFFTInv_PackToR_##T, zolsFFTInv_CCSToR_##T}};         \
        static constexpr decltype(&zolsFFTFwd_RToPerm_##T##_I) runInPlace[][3] = {            \
            {zolsFFTFwd_RToPerm_##T##_I, zolsFFTFwd_RToPack_##T##_I, zolsFFTFwd_RToCCS_##T##_I}, \
            {zolsFFTInv_PermToR_##T##_I, zolsFFTInv_PackToR_##T##_I, zolsFFTInv_CCSToR_##T##_I}}; \
    };
// Element is complex for interleaved kinds and equal to Real for split ones. The helpers run and
// runInPlace branch on that to choose the argument list.
KIND(C_32fc, float, Cplx32f) COMPLEX(32fc)
KIND(C_64fc, double, Cplx64f) COMPLEX(64fc)
KIND(C_32f, float, float) COMPLEX(32f)
KIND(C_64f, double, double) COMPLEX(64f)
KIND(R_32f, float, float) REAL(32f)
KIND(R_64f, double, double) REAL(64f)

// A plan and its buffer in exactly the memory that GetSize asked for.
template <class Kind> struct Built {
    // Uses EXPECT because a gtest ASSERT returns from its function and cannot stand in a
    // constructor. A failed init therefore leaves plan null and the test goes on.
    Built(int order, int flag) {
        int sizes[3];
        EXPECT_EQ(Kind::getSize(order, flag, hintNone, &sizes[0], &sizes[1], &sizes[2]), zolOk);
        // Lives only until the constructor ends, so a plan that still needed its init buffer
        // during a transform would be using memory that is gone. The plan memory and the work
        // buffer stay as long as the object.
        FencedMemory initBuffer(sizes[1]);
        memory = std::make_unique<FencedMemory>(sizes[0]);
        work = std::make_unique<FencedMemory>(sizes[2]);
        EXPECT_EQ(Kind::init(&plan, order, flag, hintNone, *memory, initBuffer), zolOk);
    }
    std::unique_ptr<FencedMemory> memory, work;
    typename Kind::Plan* plan = nullptr;
};

// A signal and its exact spectrum.
struct Signal {
    // The seed is the order, so each size gets the same signal on every run. Values are drawn as
    // float, so float and double plans receive exactly the same input and can share one spectrum.
    explicit Signal(int order, bool real = false) : x(size_t(1) << order), spectrum(x.size()) {
        std::mt19937 random(static_cast<unsigned>(order));
        std::uniform_real_distribution<float> any(-1, 1);
        for (Exact& z : x) z = {any(random), real ? 0 : any(random)};
        transform(x.data(), x.size(), 1, spectrum.data());
    }
    // Keep x declared first: spectrum takes its size from x.size(), and members are initialised in
    // the order of declaration.
    std::vector<Exact> x, spectrum;
};

// Big sizes try a single scaling to save time, alternating with the order. For n = 8192 the bit
// width is 14, so the inverse is scaled; for n = 65536 it is 17, so the forward transform is.
std::vector<int> flags(size_t n) {
    if (n > 4096) return {std::bit_width(n) % 2 ? scaleFwdByN : scaleInvByN};
    return {scaleNone, scaleFwdByN, scaleInvByN, scaleBySqrtN};
}

// Callers place the other array at shift ^ 8, so source and destination never share a shift: 0
// goes with 8, 1 with 9, and 8 with 0.
std::vector<size_t> shifts(size_t n) {
    if (n > 1 << 14) return {8};
    return {0, 1, 8};
}

// Within rounding: in units of epsilon times the root mean square of the exact values.
template <class T> void expectClose(const std::vector<Exact>& result, const std::vector<Exact>& exact) {
    // Taken from exact, so result must be at least as long. For half spectra it is n/2 + 1 bins,
    // and the logarithm below is then not a whole number.
    size_t n = exact.size();
    long double error = 0, power = 0, worst = 0, order = std::log2((long double)n);
    for (size_t k = 0; k < n; ++k) {
        long double e = std::norm(result[k] - exact[k]);
        // A NaN would slip past std::max, but it also enters error, and a comparison with NaN is
        // false, so the first check below still fails.
        error += e, power += std::norm(exact[k]), worst = std::max(worst, e);
    }
    long double unit = std::numeric_limits<T>::epsilon() * std::sqrt(power / n);
    // The mean error may grow with the square root of the number of stages, the worst one
    // linearly. For 1024 values the limits are about 3.3 and 28 units. If the exact values are all
    // zero, both limits are zero too.
    EXPECT_LE(std::sqrt(error / n), unit * std::sqrt(order + 1));
    EXPECT_LE(std::sqrt(worst), unit * 2 * (order + 4));
}

// Takes complex kinds only; real plans have another table layout. Split functions want both source
// parts before both destination parts.
template <class Kind, class C> ZolResult run(bool inverse, Data<C>& src, Data<C>& dst, Built<Kind>& built) {
    if constexpr (isComplex<C>) return Kind::run[inverse](src.z, dst.z, built.plan, *built.work);
    else return Kind::run[inverse](src.re, src.im, dst.re, dst.im, built.plan, *built.work);
}
template <class Kind, class C> ZolResult runInPlace(bool inverse, Data<C>& data, Built<Kind>& built) {
    if constexpr (isComplex<C>) return Kind::runInPlace[inverse](data.z, built.plan, *built.work);
    else return Kind::runInPlace[inverse](data.re, data.im, built.plan, *built.work);
}

// One plan serves both directions, all shifts and both ways of calling, so a transform that
// changed its plan would show up in a later comparison.
template <class Kind> void complexTransforms(const Signal& signal) {
    size_t n = signal.x.size();
    for (int flag : flags(n)) {
        Built<Kind> built(int(std::log2(n)), flag);
        for (bool inverse : {false, true}) {
            SCOPED_TRACE(testing::Message() << typeid(Kind).name() << " n " << n << " flag " << flag << " inverse "
                                            << inverse);
            std::vector<Exact> exact(n), result(n);
            // The inverse transform of a signal is its forward spectrum read backwards, which
            // saves a second exact transform. With n = 8, bin 3 comes from bin 5, and the modulo
            // keeps bin 0 in place.
            for (size_t k = 0; k < n; ++k)
                exact[inverse ? (n - k) % n : k] = signal.spectrum[k] * factor(flag, inverse, n);
            for (size_t shift : shifts(n)) {
                Data<typename Kind::Element> src(n, shift), dst(n, shift ^ 8);
                for (size_t i = 0; i < n; ++i) src.set(i, signal.x[i]);
                ASSERT_EQ(run(inverse, src, dst, built), zolOk);
                // Only the first shift is measured against the exact values. Its output stays in
                // result, and the other shifts must equal it, so memory position may not change
                // the numbers.
                if (shift == shifts(n)[0]) {
                    for (size_t k = 0; k < n; ++k) result[k] = dst.get(k);
                    expectClose<typename Kind::Real>(result, exact);
                }
                // Overwrites src, so it has to come after the out of place run that reads it.
                ASSERT_EQ(runInPlace(inverse, src, built), zolOk);
                EXPECT_TRUE(src == dst) << "in place, shift " << shift;
                for (size_t k = 0; k < n; ++k) ASSERT_EQ(dst.get(k), result[k]) << "shift " << shift;
            }
            if constexpr (!isComplex<typename Kind::Element>) {  // one array in place
                Data<typename Kind::Element> z(n, 0);
                Fenced<typename Kind::Real> im(n);
                for (size_t i = 0; i < n; ++i) z.set(i, signal.x[i]);
                // The real parts are replaced in place while the imaginary parts go to a separate
                // array. The transform must cope with overlap in just one of the two parts.
                ASSERT_EQ(Kind::run[inverse](z.re, z.im, z.re, im, built.plan, *built.work), zolOk);
                for (size_t k = 0; k < n; ++k) ASSERT_EQ(Exact(z.re.get(k), im.get(k)), result[k]) << k;
            }
        }
    }
}

TEST(Fft, ComplexTransformsAreExactToRounding) {
    const NoFloatExceptions expected;
    // The signal is built once per order and shared by the four kinds, because the exact spectrum
    // need not be found again for each.
    for (int order : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 16, 17, 18, 19}) {
        Signal signal(order);
        complexTransforms<C_32fc>(signal);
        complexTransforms<C_64fc>(signal);
        complexTransforms<C_32f>(signal);
        complexTransforms<C_64f>(signal);
    }
}

// Demands equal values, not closeness: for these orders both layouts have to round in the same
// way. Changing the order of operations in just one of them breaks this test.
TEST(Fft, SmallDoubleTransformsAreTheSameForSplitData) {
    for (int order : {1, 2, 3, 4, 5})
        for (bool inverse : {false, true}) {
            Signal signal(order);
            size_t n = signal.x.size();
            Data<Cplx64f> z(n, 0);
            Data<double> parts(n, 0);
            for (size_t i = 0; i < n; ++i) z.set(i, signal.x[i]), parts.set(i, signal.x[i]);
            Built<C_64fc> interleaved(order, scaleBySqrtN);
            Built<C_64f> split(order, scaleBySqrtN);
            runInPlace(inverse, z, interleaved), runInPlace(inverse, parts, split);
            for (size_t k = 0; k < n; ++k) EXPECT_EQ(z.get(k), parts.get(k)) << "order " << order << " bin " << k;
        }
}

// The bins 0 to n/2 that a packed spectrum holds, and the other way round.
template <class T> std::vector<Exact> unpacked(Packing form, Fenced<T>& packed, size_t n) {
    // For n > 1 the result has n/2 + 1 bins: bin 0, the pairs, and bin n/2. With n = 8 that is 1 +
    // 3 + 1. Bins 0 and n/2 are real, so each is read from one slot.
    PackedSpectrum at = packedSpectrum(form, n);
    std::vector<Exact> bins = {packed.get(0)};
    for (size_t k = 0, i = at.firstPair; k < at.pairs; ++k, i += 2) bins.emplace_back(packed.get(i), packed.get(i + 1));
    // With n = 1, bin 0 is also bin n/2 and is already in the list.
    if (n > 1) bins.push_back(packed.get(at.half));
    return bins;
}
// Takes the full spectrum but reads bins 0 to n/2. In the ccs form the imaginary slots of bins 0
// and n/2 stay NaN, so an inverse that used them would spoil its samples.
template <class T> void pack(Packing form, const std::vector<Exact>& bins, Fenced<T>& packed, size_t n) {
    PackedSpectrum at = packedSpectrum(form, n);
    for (size_t i = 0; i < packed.length(); ++i) packed.set(i, NAN);  // where nothing is written, nothing may be read
    packed.set(0, T(bins[0].real()));
    for (size_t k = 0; k < at.pairs; ++k) {
        packed.set(at.firstPair + 2 * k, T(bins[k + 1].real()));
        packed.set(at.firstPair + 2 * k + 1, T(bins[k + 1].imag()));
    }
    if (n > 1) packed.set(at.half, T(bins[n / 2].real()));
}

template <class Kind> void realTransforms(const Signal& signal) {
    using T = typename Kind::Real;
    size_t n = signal.x.size();
    for (int flag : flags(n)) {
        Built<Kind> built(int(std::log2(n)), flag);
        for (Packing form : {Packing::perm, Packing::pack, Packing::ccs})
            for (size_t shift : shifts(n)) {
                SCOPED_TRACE(testing::Message() << typeid(Kind).name() << " n " << n << " flag " << flag << " form "
                                                << int(form) << " shift " << shift);
                // The ccs form stores n/2 + 1 whole complex bins, hence n + 2 slots, or 2 for the
                // single bin of n = 1. The other forms fit in n because they leave out the two
                // imaginary parts that are zero.
                size_t slots = form == Packing::ccs ? (n == 1 ? 2 : n + 2) : n;
                Fenced<T> x(n, shift), spectrum(slots, shift ^ 8), both(slots, shift), back(n, shift);
                // both starts as a copy of the samples but has room for the spectrum, which the in
                // place transform needs in the ccs form.
                for (size_t i = 0; i < n; ++i) x.set(i, T(signal.x[i].real())), both.set(i, x.get(i));

                // Half is enough: for real input the remaining bins are conjugates of these.
                std::vector<Exact> exact(signal.spectrum.begin(), signal.spectrum.begin() + ptrdiff_t(n / 2 + 1));
                for (Exact& bin : exact) bin *= factor(flag, false, n);
                ASSERT_EQ(Kind::run[0][int(form)](x, spectrum, built.plan, *built.work), zolOk);
                expectClose<T>(unpacked(form, spectrum, n), exact);
                // These slots are the imaginary parts of bins 0 and n/2 in the ccs form, and must
                // be a positive zero. The form is tested first because with n = 1 the other forms
                // have no slot 1.
                for (size_t i : {size_t(1), slots - 1})
                    ASSERT_TRUE(form != Packing::ccs || sameBits(spectrum.get(i), T(0)));
                ASSERT_EQ(Kind::runInPlace[0][int(form)](both, built.plan, *built.work), zolOk);
                EXPECT_TRUE(both == spectrum);

                std::vector<Exact> samples(n), exactSamples(signal.x);
                // The packed input below is the unscaled spectrum, whose inverse is n times the
                // signal before scaling. A factor of 1/n thus gives back the signal itself.
                for (Exact& z : exactSamples) z *= factor(flag, true, n) * n;
                // Reuses spectrum as input, so the checks of the forward result must be done by
                // now. The copy into both has to be made before the in place run replaces it.
                pack(form, signal.spectrum, spectrum, n);
                both.copyFrom(spectrum);
                ASSERT_EQ(Kind::run[1][int(form)](spectrum, back, built.plan, *built.work), zolOk);
                for (size_t i = 0; i < n; ++i) samples[i] = back.get(i);
                expectClose<T>(samples, exactSamples);
                ASSERT_EQ(Kind::runInPlace[1][int(form)](both, built.plan, *built.work), zolOk);
                for (size_t i = 0; i < n; ++i) ASSERT_TRUE(sameBits(both.get(i), back.get(i))) << i;
                // Only the ccs form has slots past the samples. They still hold bin n/2 and a NaN,
                // and since NaN never equals itself the comparison goes by bits.
                for (size_t i = n; i < slots; ++i)
                    ASSERT_TRUE(sameBits(both.get(i), spectrum.get(i))) << "written beyond the samples";
            }
    }
}

TEST(Fft, RealTransformsAreExactToRounding) {
    const NoFloatExceptions expected;
    for (int order : {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 17, 18, 19}) {
        // The flag makes the imaginary parts zero, as the half spectrum check relies on conjugate
        // symmetry.
        Signal signal(order, true);
        realTransforms<R_32f>(signal);
        realTransforms<R_64f>(signal);
    }
}

// Transforms from here on take three sweeps over the memory. Single bins make waves that are known at once.
TEST(Fft, HugeTransformsKeepEveryBin) {
    constexpr int order = 26;
    constexpr size_t n = size_t(1) << order;
    int sizes[3];
    zolsFFTGetSize_R_64f(order, scaleNone, hintNone, &sizes[0], &sizes[1], &sizes[2]);
    std::unique_ptr<uint8_t[]> memory[3];
    // Leaves the memory unfilled, so the plan may not count on finding zeros there. The three
    // blocks are plan, init buffer and work buffer, in the order GetSize reports them.
    for (int i : {0, 1, 2}) memory[i] = std::make_unique_for_overwrite<uint8_t[]>(size_t(sizes[i]));
    FFTPlan_R_64f* plan;
    ASSERT_EQ(zolsFFTInit_R_64f(&plan, order, scaleNone, hintNone, memory[0].get(), memory[1].get()), zolOk);

    std::mt19937 random(1);
    std::vector<double> spectrum(n);
    std::vector<size_t> bins(100);
    // Picks k from 1 to n/2 - 1, staying clear of the two real bins, and writes its real part at
    // slot 2k. A value of 0.5 together with its implied conjugate gives a cosine of height 1. A
    // bin drawn twice adds up here and is also counted twice in the sum below.
    for (size_t& k : bins) spectrum[2 * (k = 1 + random() % (n / 2 - 1))] += 0.5;
    const auto samples = std::make_unique_for_overwrite<double[]>(n);
    ASSERT_EQ(zolsFFTInv_PermToR_64f(spectrum.data(), samples.get(), plan, memory[2].get()), zolOk);
    for (int i = 0; i < 2000; ++i) {
        size_t at = random() % n;
        double sum = 0;
        // Reducing at * k modulo n in integers keeps the angle below one turn, so no precision is
        // lost to large arguments. The product stays under 2^51.
        for (size_t k : bins) sum += std::cos(2 * std::numbers::pi * double(at * k % n) / n);
        ASSERT_NEAR(samples[at], sum, 1e-12) << "sample " << at;
    }
}

// From order 21 on, real floats find the factors of their bins as products, one for each stretch of 1024 bins.
TEST(Fft, LargeHalfSpectraKeepEveryBinOfAStretch) {
    constexpr int order = 21;
    constexpr size_t n = size_t(1) << order;
    Built<R_32f> built(order, scaleNone);
    std::vector<std::pair<size_t, std::complex<double>>> bins;
    // Takes the first and last bins of a stretch, and 1024, which is bin 0 of the next one.
    // Weights differ between neighbours, such as 2, 3 and 4 for k = 1, 2 and 3, so swapped bins
    // change the sum. No bin occurs twice.
    for (size_t stretch : {0, 1, 77, 511, 512, 1023})
        for (size_t k : {1, 2, 3, 1022, 1023, 1024}) bins.push_back({stretch * 1024 + k, {1.0 + double(k % 7), -2}});
    // The last entry is 1023 * 1024 + 1024 = 1048576, which is n/2 and cannot carry the imaginary
    // part -2.
    bins.pop_back();  // bin n/2 is real
    Fenced<float> spectrum(n, 0), samples(n, 0);
    for (size_t i = 0; i < n; ++i) spectrum.set(i, 0);
    for (auto [k, bin] : bins) spectrum.set(2 * k, float(bin.real())), spectrum.set(2 * k + 1, float(bin.imag()));
    ASSERT_EQ(zolsFFTInv_PermToR_32f(spectrum, samples, built.plan, *built.work), zolOk);
    std::mt19937 random(1);
    for (int i = 0; i < 2000; ++i) {
        size_t at = random() % n;
        double sum = 0;
        // A bin and its conjugate partner together add twice the real part of the rotated bin.
        for (auto [k, bin] : bins)
            sum += 2 * (bin * std::polar(1.0, 2 * std::numbers::pi * double(at * k % n) / n)).real();
        ASSERT_NEAR(samples.get(at), sum, 1e-4) << "sample " << at;
    }
    // Comes last because it overwrites the spectrum with samples.
    ASSERT_EQ(zolsFFTInv_PermToR_32f_I(spectrum, built.plan, *built.work), zolOk);
    EXPECT_TRUE(spectrum == samples) << "in place";
}

// A checksum of the results of both directions for numbers of many sizes, most of them zeros.
template <class Run> uint32_t checksum(int count, Run run) {
    // All 64 numbers are drawn whatever count is, so every order and layout sees the same input
    // sequence.
    std::mt19937 random(1);
    uint32_t sum = 0;
    for (int i = 0; i < 200; ++i) {
        float data[64];
        for (float& x : data) {
            int down = int(random() % 20), value = int(random() % 2001) - 1000;
            // Values run from -1000 to 1000, divided by up to 2^19, and about three in four become
            // zero. A negative value times false gives -0, so the signs of zeros matter to the sum
            // as well.
            x = std::ldexp(float(value), -down) * (random() % 4 == 0);
        }
        // Even rounds go forward, odd rounds inverse.
        run(data, i % 2);
        // The bits are hashed, not the values, so 0 and -0 differ. The rotation makes the position
        // of each result count.
        for (int k = 0; k < count; ++k) sum = std::rotl((sum ^ std::bit_cast<uint32_t>(data[k])) * 0x9E3779B1, 15);
    }
    return sum;
}

TEST(Fft, SmallFloatTransformsAreFixedToTheLastBit) {
    // Order 0 has equal sums with and without scaling, as the square root of 1 is 1. Orders 4 and
    // 5 give no real sums, and the loop skips them.
    struct { int order; uint32_t interleaved[2], split[2], real[2] = {}; } sums[] = {  // unscaled and scaled
        {0, {0x47D5200C, 0x47D5200C}, {0x47D5200C, 0x47D5200C}, {0xEE62C126, 0xEE62C126}},
        {1, {0x59DF28F1, 0x73AC7D02}, {0x9D10370C, 0x31EB073A}, {0xE83F94C3, 0xC9E01686}},
        {2, {0xC730E037, 0xF4951737}, {0x47D061CD, 0xF6ECBF95}, {0x07FE8EDF, 0xFCA2BF56}},
        {3, {0x1BCA36E3, 0x510C5492}, {0xD9A9928D, 0x2634DEFF}, {0xF23AD4B0, 0xB6B30A8A}},
        {4, {0x2E74484E, 0xC065145F}, {0x83530A18, 0xBEEC10A3}},
        {5, {0xBB7B3523, 0x14C6D536}, {0x6B7CDAF6, 0xB767DAC6}},
    };
    for (auto& want : sums)
        for (int scaled : {0, 1}) {
            SCOPED_TRACE(testing::Message() << "order " << want.order << (scaled ? " scaled" : ""));
            int flag = scaled ? scaleBySqrtN : scaleNone, n = 1 << want.order;
            Built<C_32fc> interleaved(want.order, flag);
            Built<C_32f> split(want.order, flag);
            Built<R_32f> real(want.order, flag);
            // The count is 2n floats, at most the 64 that checksum provides. Plans this small need
            // no work buffer, so null is passed.
            EXPECT_EQ(want.interleaved[scaled], checksum(2 * n, [&](float* x, bool inverse) {
                C_32fc::runInPlace[inverse](reinterpret_cast<Cplx32f*>(x), interleaved.plan, nullptr);
            }));
            EXPECT_EQ(want.split[scaled], checksum(2 * n, [&](float* x, bool inverse) {
                C_32f::runInPlace[inverse](x, x + n, split.plan, nullptr);
            }));
            if (want.order > 3) continue;
            EXPECT_EQ(want.real[scaled], checksum(n, [&](float* x, bool inverse) {
                R_32f::runInPlace[inverse][0](x, real.plan, nullptr);
            }));
        }
}

TEST(Fft, SizesArePartOfTheInterface) {
    // The columns are plan, init buffer and work buffer. Sizes do not simply grow with the order:
    // the work buffer of C_64fc drops from 1048640 at order 24 to 131136 at order 25, so a buffer
    // for one order may not do for a smaller one.
    struct { decltype(&zolsFFTGetSize_C_32fc) getSize; int order, plan, init, buffer; } cases[] = {
        {zolsFFTGetSize_C_64fc, 0, 208, 0, 0},          {zolsFFTGetSize_C_64fc, 5, 208, 0, 0},
        {zolsFFTGetSize_C_64fc, 11, 35200, 4224, 32832}, {zolsFFTGetSize_C_64fc, 17, 1212800, 262272, 32832},
        {zolsFFTGetSize_C_64f, 18, 2165120, 524416, 65600}, {zolsFFTGetSize_C_64fc, 19, 4230528, 1048704, 131136},
        {zolsFFTGetSize_C_64fc, 24, 135333248, 33554560, 1048640},
        {zolsFFTGetSize_C_64fc, 25, 269649280, 67108992, 131136},
        {zolsFFTGetSize_C_64f, 27, 1078494592, 268435584, 131136},
        {zolsFFTGetSize_R_64f, 5, 208, 0, 0},           {zolsFFTGetSize_R_64f, 6, 768, 0, 0},
        {zolsFFTGetSize_R_64f, 17, 2163072, 262272, 1048640}, {zolsFFTGetSize_R_64f, 18, 3309952, 524416, 32832},
        {zolsFFTGetSize_R_64f, 19, 2189696, 1048704, 65600}, {zolsFFTGetSize_R_64f, 28, 1082705280, 536871040, 131136},
        {zolsFFTGetSize_C_32fc, 5, 208, 0, 0},          {zolsFFTGetSize_C_32fc, 6, 960, 0, 576},
        {zolsFFTGetSize_C_32f, 11, 18816, 2176, 16448}, {zolsFFTGetSize_C_32fc, 18, 1442176, 262272, 131136},
        {zolsFFTGetSize_C_32fc, 19, 2364288, 524416, 262208}, {zolsFFTGetSize_C_32fc, 20, 4232576, 1048704, 131136},
        {zolsFFTGetSize_C_32f, 28, 1078235520, 268435584, 131136},
        {zolsFFTGetSize_R_32f, 4, 208, 0, 0},           {zolsFFTGetSize_R_32f, 5, 384, 0, 0},
        {zolsFFTGetSize_R_32f, 6, 512, 0, 0},           {zolsFFTGetSize_R_32f, 7, 1472, 0, 576},
        {zolsFFTGetSize_R_32f, 11, 17792, 2176, 8256},  {zolsFFTGetSize_R_32f, 29, 1080349056, 536871040, 131136},
    };
    for (auto& c : cases) {
        int plan, init, buffer;
        // The hint 77 shows that an arbitrary hint is accepted.
        ASSERT_EQ(c.getSize(c.order, scaleNone, 77, &plan, &init, &buffer), zolOk);
        EXPECT_EQ(std::tie(plan, init, buffer), std::tie(c.plan, c.init, c.buffer)) << c.order;
    }
}

// Calls carry several errors at once, and the code returned tells which check comes first. The
// parameter largest is the highest order the kind supports.
template <class Kind> void refusals(int largest) {
    int a = -1, b = -1, c = -1;
    auto getSize = [&, get = Kind::getSize](int order, int flag, int* p) {
        return get(order, flag, hintNone, &a, &b, p);
    };
    // The sequence for sizes is: order outside 0 to 30, null pointer, bad flag, and last an order
    // above the limit of this kind.
    EXPECT_EQ(getSize(-1, 3, nullptr), zolErrBadOrder);
    EXPECT_EQ(getSize(31, 3, nullptr), zolErrBadOrder);
    EXPECT_EQ(getSize(30, 3, nullptr), zolErrNullPointer);
    EXPECT_EQ(getSize(30, 3, &c), zolErrBadScaleFlag);
    EXPECT_EQ(getSize(largest + 1, scaleNone, &c), zolErrBadOrder);
    // The refused calls must have left the outputs alone.
    EXPECT_EQ(a, -1);
    EXPECT_EQ(getSize(largest, scaleNone, &c), zolOk);

    std::vector<uint8_t> memory(40000), init(5000);
    typename Kind::Plan* plan = nullptr;
    // For init the sequence is null plan pointer, bad order, null memory, and only then the flag,
    // as the loop further down shows.
    EXPECT_EQ(Kind::init(nullptr, 99, 3, 0, nullptr, nullptr), zolErrNullPointer);
    EXPECT_EQ(Kind::init(&plan, largest + 1, 3, 0, nullptr, nullptr), zolErrBadOrder);
    EXPECT_EQ(Kind::init(&plan, -1, 3, 0, nullptr, nullptr), zolErrBadOrder);
    EXPECT_EQ(Kind::init(&plan, 3, 3, 0, nullptr, nullptr), zolErrNullPointer);
    EXPECT_EQ(plan, nullptr);

    // Memory that held a plan holds none after a failure.
    using Z = typename Kind::Element;
    Z data[64] = {};
    std::vector<uint8_t> buffer(65600);
    // For real kinds run decays to a pointer to the three forms, and run[0] is perm. For split
    // kinds src stands for the imaginary source and dst for the real destination, with data
    // filling the outer two places.
    auto transform = [&, run = Kind::run[0]](typename Kind::Plan* p, Z* src, Z* dst, uint8_t* work) {
        if constexpr (requires { run[0](src, dst, p, work); }) return run[0](src, dst, p, work);
        else if constexpr (isComplex<Z>) return run(src, dst, p, work);
        else return run(data, src, dst, data, p, work);
    };
    for (auto [order, flag, error] : {std::tuple(3, 0, zolErrBadScaleFlag), {3, 16, zolErrBadScaleFlag},
                                      {11, scaleNone, zolErrNullPointer}}) {
        // Builds a working plan first, so that the failed init below has something to destroy.
        // Order 3 needs neither an init buffer nor a work buffer; order 11 does need an init
        // buffer, hence its null pointer error.
        ASSERT_EQ(Kind::init(&plan, 3, scaleNone, 0, memory.data(), nullptr), zolOk);
        EXPECT_EQ(transform(plan, data, data, nullptr), zolOk);
        auto* before = plan;
        EXPECT_EQ(Kind::init(&plan, order, flag, 0, memory.data(), nullptr), error);
        EXPECT_EQ(plan, before);
        // All other pointers are null too, so this also shows that the plan's identity is checked
        // before them.
        EXPECT_EQ(transform(plan, nullptr, nullptr, nullptr), zolErrWrongObject);
    }
    EXPECT_EQ(transform(nullptr, nullptr, nullptr, nullptr), zolErrNullPointer);
    // Order 7 needs a work buffer, so a null one is refused. The data array is too short for 128
    // elements, but each call below stops at a null pointer.
    ASSERT_EQ(Kind::init(&plan, 7, scaleNone, 0, memory.data(), nullptr), zolOk);
    EXPECT_EQ(transform(plan, nullptr, data, buffer.data()), zolErrNullPointer);
    EXPECT_EQ(transform(plan, data, nullptr, buffer.data()), zolErrNullPointer);
    EXPECT_EQ(transform(plan, data, data, nullptr), zolErrNullPointer);

    int size = -1;
    EXPECT_EQ(Kind::getBufferSize(plan, nullptr), zolErrNullPointer);
    EXPECT_EQ(Kind::getBufferSize(nullptr, &size), zolErrNullPointer);
    ASSERT_EQ(Kind::getBufferSize(plan, &size), zolOk);
    // The comma runs getSize first and then compares the c it has filled in.
    EXPECT_EQ((Kind::getSize(7, scaleNone, 0, &a, &b, &c), c), size);
    *reinterpret_cast<uint32_t*>(plan) ^= 1;  // the identifier
    EXPECT_EQ(Kind::getBufferSize(plan, &size), zolErrWrongObject);
}

// Sizes are returned as int: the C_32f plan at order 28 takes 1078235520 bytes, and twice that
// would not fit. Real kinds reach one order further than complex ones of the same precision.
TEST(Fft, RefusesInTheOrderOfTheContract) {
    refusals<C_32fc>(28);
    refusals<C_64fc>(27);
    refusals<C_32f>(28);
    refusals<C_64f>(27);
    refusals<R_32f>(29);
    refusals<R_64f>(28);
}

TEST(Fft, KindsOfPlansAreToldApart) {
    std::vector<uint8_t> memory(1000);
    FFTPlan_C_32fc* plan;
    ASSERT_EQ(zolsFFTInit_C_32fc(&plan, 2, scaleNone, hintNone, memory.data(), nullptr), zolOk);
    // Going through void* lets one valid plan be passed as another kind. The data pointers are
    // null, so the kind must be checked before them.
    void* other = plan;
    EXPECT_EQ(zolsFFTFwd_CToC_32f_I(nullptr, nullptr, static_cast<FFTPlan_C_32f*>(other), nullptr), zolErrWrongObject);
    EXPECT_EQ(zolsFFTFwd_CToC_64fc_I(nullptr, static_cast<FFTPlan_C_64fc*>(other), nullptr), zolErrWrongObject);
    EXPECT_EQ(zolsFFTInv_CCSToR_64f_I(nullptr, static_cast<FFTPlan_R_64f*>(other), nullptr), zolErrWrongObject);
    EXPECT_EQ(zolsFFTFwd_CToC_16fc(nullptr, nullptr, static_cast<FFTPlan_C_16fc*>(other), nullptr), zolErrWrongObject);
}

}  // namespace
