#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <complex>
#include <memory>
#include <numbers>
#include <vector>

#include "core/packed.h"
#include "support/fenced.h"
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
#define COMPLEX(kind) \
        static constexpr decltype(&zolsDFTFwd_CToC_##kind) run[] = {zolsDFTFwd_CToC_##kind, zolsDFTInv_CToC_##kind}; };
#define REAL(T)                                                                         \
        static constexpr decltype(&zolsDFTFwd_RToPerm_##T) run[][3] = {                 \
            {zolsDFTFwd_RToPerm_##T, zolsDFTFwd_RToPack_##T, zolsDFTFwd_RToCCS_##T},    \
            {zolsDFTInv_PermToR_##T, zolsDFTInv_PackToR_##T, zolsDFTInv_CCSToR_##T}}; };
KIND(C_32fc, float, Cplx32f) COMPLEX(32fc)
KIND(C_64fc, double, Cplx64f) COMPLEX(64fc)
KIND(C_32f, float, float) COMPLEX(32f)
KIND(C_64f, double, double) COMPLEX(64f)
KIND(R_32f, float, float) REAL(32f)
KIND(R_64f, double, double) REAL(64f)

// Memory behind a multiple of 64, where a plan has the least room.
struct Memory {
    explicit Memory(int size) : size(size_t(size)), behind((63 - this->size) % 64), bytes(this->size, behind) {}
    operator uint8_t*() { return size ? bytes.data() : nullptr; }
    size_t size, behind;
    Fenced<uint8_t> bytes;
};

// A plan and its buffer in exactly the memory that GetSize asked for.
template <class Kind> struct Built {
    Built(int n, int flag) {
        int sizes[3];
        EXPECT_EQ(Kind::getSize(n, flag, hintNone, &sizes[0], &sizes[1], &sizes[2]), zolOk);
        Memory initBuffer(sizes[1]);
        memory = std::make_unique<Memory>(sizes[0]), work = std::make_unique<Memory>(sizes[2]);
        EXPECT_EQ(Kind::init(n, flag, hintNone, *memory, initBuffer), zolOk);
        plan = reinterpret_cast<const typename Kind::Plan*>(static_cast<uint8_t*>(*memory));
    }
    std::unique_ptr<Memory> memory, work;
    const typename Kind::Plan* plan;
};

using Exact = std::complex<long double>;

// Points and their exact spectrum; of long ones only some bins.
struct Signal {
    explicit Signal(size_t n) : x(n), turns(n) {
        std::mt19937 random(static_cast<unsigned>(n));
        std::uniform_real_distribution<float> any(-1, 1);
        for (Exact& z : x) z = {any(random), any(random)};
        for (size_t k = 0; k < n; ++k) turns[k] = std::polar(1.0L, -2 * std::numbers::pi_v<long double> * k / n);
        for (size_t k = 0; k < n; ++k)
            if (n <= 300 || k < 2 || n - k < 3 || random() % n < 30) bins.push_back(k);
    }
    void makeReal() { for (Exact& z : x) z = z.real(); }
    // The spectrum of a real signal.
    void makeSymmetric() {
        size_t n = x.size();
        for (size_t k = 0; k <= n / 2; ++k) x[(n - k) % n] = 2 * k % n ? std::conj(x[k]) : x[k].real();
    }
    // Bin k of the forward or of the inverse transform.
    Exact bin(size_t k, bool inverse) const {
        size_t n = x.size();
        Exact sum = 0;
        if (inverse) k = (n - k) % n;
        for (size_t j = 0, at = 0; j < n; ++j, at = at + k < n ? at + k : at + k - n)
            sum += Exact(x[j].real() * turns[at].real() - x[j].imag() * turns[at].imag(),
                         x[j].real() * turns[at].imag() + x[j].imag() * turns[at].real());
        return sum;
    }
    std::vector<Exact> x, turns;
    std::vector<size_t> bins;
};

const int flags[] = {scaleFwdByN, scaleInvByN, scaleBySqrtN, scaleNone};
long double factor(int flag, bool inverse, size_t n) {
    if (flag == scaleBySqrtN) return 1 / std::sqrt((long double)n);
    return flag == (inverse ? scaleInvByN : scaleFwdByN) ? 1.0L / n : 1;
}

// get(k) beside the exact bins, within rounding.
template <class T, class Get> void expectClose(const Signal& signal, bool inverse, long double factor, size_t below, Get get) {
    size_t n = signal.x.size();
    long double power = 0, worst = 0;
    for (Exact z : signal.x) power += std::norm(z);
    for (size_t k : signal.bins) {
        if (k >= below) continue;
        Exact off = get(k) - signal.bin(k, inverse) * factor;
        worst = std::max({worst, std::abs(off.real()), std::abs(off.imag())});
    }
    // The root mean square of the result is sqrt(power).
    EXPECT_LE(worst, 8 * std::numeric_limits<T>::epsilon() * (1 + std::log2(n)) * std::sqrt(power) * factor);
}

// Complex data in the form that a kind of plan takes.
template <class C> struct Data {
    Data(size_t n, size_t shift) : z(n, shift) {}
    Exact get(size_t i) { return {z.get(i).re, z.get(i).im}; }
    void set(size_t i, Exact v) { z.set(i, {Part<C>(v.real()), Part<C>(v.imag())}); }
    bool operator==(const Data& other) const { return z == other.z; }
    Fenced<C> z;
};
template <class T> requires(!isComplex<T>) struct Data<T> {
    Data(size_t n, size_t shift) : re(n, shift), im(n, shift / 2) {}
    Exact get(size_t i) { return {re.get(i), im.get(i)}; }
    void set(size_t i, Exact v) { re.set(i, T(v.real())), im.set(i, T(v.imag())); }
    bool operator==(const Data& other) const { return re == other.re && im == other.im; }
    Fenced<T> re, im;
};
template <class Kind, class C> ZolResult run(bool inverse, Data<C>& src, Data<C>& dst, Built<Kind>& built) {
    if constexpr (isComplex<C>) return Kind::run[inverse](src.z, dst.z, built.plan, *built.work);
    else return Kind::run[inverse](src.re, src.im, dst.re, dst.im, built.plan, *built.work);
}

template <class Kind> void complexTransforms(const Signal& signal) {
    using C = typename Kind::Element;
    size_t n = signal.x.size();
    int flag = flags[n % 4];
    Built<Kind> built(int(n), flag);
    for (bool inverse : {false, true}) {
        SCOPED_TRACE(testing::Message() << typeid(Kind).name() << " n " << n << " flag " << flag << " inverse " << inverse);
        Data<C> first(n, 0);
        for (size_t shift : {0, 8, 1}) {
            Data<C> src(n, shift), dst(n, shift ^ 8);
            for (size_t i = 0; i < n; ++i) src.set(i, signal.x[i]);
            ASSERT_EQ(run(inverse, src, dst, built), zolOk);
            if (!shift) {
                expectClose<typename Kind::Real>(signal, inverse, factor(flag, inverse, n), n, [&](size_t k) { return dst.get(k); });
                for (size_t k = 0; k < n; ++k) first.set(k, dst.get(k));
            }
            for (size_t k = 0; k < n; ++k) ASSERT_EQ(dst.get(k), first.get(k)) << "shift " << shift << " bin " << k;
            ASSERT_EQ(run(inverse, src, src, built), zolOk);
            EXPECT_TRUE(src == dst) << "in place, shift " << shift;
        }
    }
}

const Packing forms[] = {Packing::perm, Packing::pack, Packing::ccs};

template <class Kind> void realTransforms(const Signal& real, const Signal& symmetric) {
    using T = typename Kind::Real;
    size_t n = real.x.size();
    int flag = flags[n / 2 % 4];
    Built<Kind> built(int(n), flag);
    for (int i = 0; i < 3; ++i)
        for (size_t shift : {0, 1}) {
            SCOPED_TRACE(testing::Message() << typeid(Kind).name() << " n " << n << " flag " << flag << " form " << i << " shift " << shift);
            PackedSpectrum at = packedSpectrum(forms[i], n);
            size_t slots = forms[i] == Packing::ccs ? n + 2 - n % 2 : n;
            Fenced<T> samples(n, shift), bins(slots, shift), inPlace(slots, shift);
            for (size_t j = 0; j < n; ++j) samples.set(j, T(real.x[j].real())), inPlace.set(j, samples.get(j));
            ASSERT_EQ(Kind::run[0][i](samples, bins, built.plan, *built.work), zolOk);
            auto bin = [&](size_t k) -> Exact {
                if (k == 0) return bins.get(0);
                if (2 * k == n) return bins.get(at.half);
                return {bins.get(at.firstPair + 2 * (k - 1)), bins.get(at.firstPair + 2 * k - 1)};
            };
            expectClose<T>(real, false, factor(flag, false, n), n / 2 + 1, bin);
            if (forms[i] == Packing::ccs) {
                EXPECT_TRUE(sameBits(bins.get(1), T(0)));
                EXPECT_TRUE(n % 2 || sameBits(bins.get(n + 1), T(0)));
            }
            ASSERT_EQ(Kind::run[0][i](inPlace, inPlace, built.plan, *built.work), zolOk);
            EXPECT_TRUE(inPlace == bins) << "to bins in place";

            bins.set(0, T(symmetric.x[0].real()));
            if (n % 2 == 0) bins.set(at.half, T(symmetric.x[n / 2].real()));
            for (size_t k = 1; k <= at.pairs; ++k)
                bins.set(at.firstPair + 2 * (k - 1), T(symmetric.x[k].real())), bins.set(at.firstPair + 2 * k - 1, T(symmetric.x[k].imag()));
            if (forms[i] == Packing::ccs) {  // never read
                bins.set(1, std::numeric_limits<T>::quiet_NaN());
                if (n % 2 == 0) bins.set(n + 1, std::numeric_limits<T>::quiet_NaN());
            }
            inPlace.copyFrom(bins);
            ASSERT_EQ(Kind::run[1][i](bins, samples, built.plan, *built.work), zolOk);
            expectClose<T>(symmetric, true, factor(flag, true, n), n, [&](size_t k) { return Exact(samples.get(k)); });
            ASSERT_EQ(Kind::run[1][i](inPlace, inPlace, built.plan, *built.work), zolOk);
            for (size_t j = 0; j < n; ++j) ASSERT_TRUE(sameBits(inPlace.get(j), samples.get(j))) << "to samples in place, " << j;
        }
}

void allTransforms(size_t n) {
    Signal signal(n), real(n), symmetric(n);
    real.makeReal(), symmetric.makeSymmetric();
    complexTransforms<C_32fc>(signal);
    complexTransforms<C_64fc>(signal);
    complexTransforms<C_32f>(signal);
    complexTransforms<C_64f>(signal);
    realTransforms<R_32f>(real, symmetric);
    realTransforms<R_64f>(real, symmetric);
}

TEST(Dft, EveryLengthIsExactToRounding) {
    for (size_t n = 1; n <= 300; ++n) allTransforms(n);
}

// With small and large prime factors, large primes, and lengths whose convolution doesn't fit two arrays.
TEST(Dft, LargeLengthsAreExactToRounding) {
    for (size_t n : {578, 867, 1000, 1001, 1009, 1125, 1536, 2018, 2310, 3027, 4096, 4913, 9601, 10007, 44100, 66666, 131071})
        allTransforms(n);
}

}  // namespace
