// Prints the largest error of every function of vector math at each of its accuracies, in units in
// the last place and as correct bits, over dense samples of its whole range.
#include <cstdio>

#include "support/accuracy.h"
#include "transcend/vector_math.h"

namespace {

constexpr size_t count = 200000;

// call(flavour) gives the function of one source and one destination that exact() judges.
template <class T, class Call, class Exact>
void print(const char* name, Call call, Exact exact, std::initializer_list<std::vector<T>> samples) {
    printf("%-20s", name);
    for (int flavour : {flavourHA, flavourLA, flavourEP}) {
        WorstCase<T> worst;
        for (auto& x : samples)
            if (auto w = worstCase(x, call(flavour), exact); !(w.units <= worst.units)) worst = w;
        printf("  %10.3g %4.1f", worst.units, worst.bits());
    }
    puts("");
}

template <class Call> auto from(const FlavourTable<Call>& table) {
    return [&table](int flavour) { return table[flavour]; };
}

template <class T> std::vector<T> around(T last) { return dense<T>(-last, last, count); }
template <class T> std::vector<T> sizes(T first, T last) { return everySize<T>(first, last, count); }

// Sine and cosine, from the functions of one result and of both.
template <class T, class One, class Two> void printSinCos(const char* const (&names)[4], One& sine, One& cosine, Two& both) {
    auto sin = [](auto x) { return std::sin(x); };
    auto cos = [](auto x) { return std::cos(x); };
    auto half = [&both](bool second) {
        return [&both, second](int flavour) {
            return [call = both[flavour], second](const T* x, T* y, int n) {
                std::vector<T> other(static_cast<size_t>(n));
                return second ? call(x, other.data(), y, n) : call(x, y, other.data(), n);
            };
        };
    };
    auto samples = {around<T>(10), around<T>(30000), sizes<T>(T(1e-30), T(1e30))};
    print<T>(names[0], from(sine), sin, samples);
    print<T>(names[1], from(cosine), cos, samples);
    print<T>(names[2], half(false), sin, samples);
    print<T>(names[3], half(true), cos, samples);
}

}  // namespace

int main() {
    auto exp = [](auto x) { return std::exp(x); };
    auto ln = [](auto x) { return std::log(x); };
    auto atan = [](auto x) { return std::atan(x); };

    printf("%-20s  %15s  %15s  %15s\n", "worst: units, bits", "24 or 53 bits", "21 or 50 bits", "11 or 26 bits");
    print<float>("exp 32f", from(own_zols_sExp_Q5_ttab), exp, {around(88.f), around(1.f)});
    print<double>("exp 64f", from(own_zols_dExp_Q5_ttab), exp, {around(709.), around(1.)});
    print<float>("ln 32f", from(own_zols_sLn_Q5_ttab), ln, {sizes(1e-38f, 3e38f), sizes(0.5f, 2.f)});
    print<double>("ln 64f", from(own_zols_dLn_Q5_ttab), ln, {sizes(1e-307, 1e308), sizes(0.5, 2.)});
    for (long double y : {0.3L, -2.5L, 1.5L, -0.5L})
        print<double>(("x^" + std::to_string(double(y)).substr(0, 4) + " 64f").c_str(),
                      [y](int flavour) {
                          return [=](const double* x, double* r, int n) { return own_zols_dPowx_Q5_ttab[flavour](x, r, n, double(y)); };
                      },
                      [y](long double x) { return std::pow(x, (long double)(double(y))); }, {sizes(1e-100, 1e100), sizes(0.5, 2.)});
    print<double>("sqrt 64f", from(own_zols_dSqrt_Q5_ttab), [](auto x) { return std::sqrt(x); }, {sizes(1e-307, 1e308)});
    print<float>("cbrt 32f", from(own_zols_sCbrt_Q5_ttab), [](auto x) { return std::cbrt(x); }, {sizes(1e-38f, 3e38f)});
    print<double>("magnitude 64fc",
                  [](int flavour) {
                      return [=](const double* x, double* r, int n) {
                          std::vector<Cplx64f> z;
                          for (int i = 0; i < n; ++i) z.push_back({x[i], 0.7});
                          return own_zols_zAbs_Q5_ttab[flavour](z.data(), r, n);
                      };
                  },
                  [](long double x) { return std::hypot(x, (long double)(0.7)); }, {around(3.), sizes(1e-10, 1e10)});
    print<double>("sinh 64f", from(own_zols_dSinh_Q5_ttab), [](auto x) { return std::sinh(x); }, {around(710.), around(2.), sizes(1e-300, 1.)});
    print<double>("cosh 64f", from(own_zols_dCosh_Q5_ttab), [](auto x) { return std::cosh(x); }, {around(710.), around(2.)});
    print<float>("atan 32f", from(own_zols_sAtan_Q5_ttab), atan, {around(10.f), sizes(1e-38f, 3e38f)});
    print<double>("atan 64f", from(own_zols_dAtan_Q5_ttab), atan, {around(10.), sizes(1e-300, 1e300)});
    for (float x : {0.7f, -0.7f})
        print<float>(x > 0 ? "atan2 32f, right" : "atan2 32f, left",
                     [x](int flavour) {
                         return [=](const float* y, float* r, int n) {
                             return own_zols_sAtan2_Q5_ttab[flavour](y, std::vector<float>(size_t(n), x).data(), r, n);
                         };
                     },
                     [x](double y) { return std::atan2(y, double(x)); }, {around(10.f), sizes(1e-37f, 3e37f)});
    printSinCos<float>({"sin 32f", "cos 32f", "sin of both 32f", "cos of both 32f"}, own_zols_sSin_Q5_ttab, own_zols_sCos_Q5_ttab, own_zols_sSinCos_Q5_ttab);
    printSinCos<double>({"sin 64f", "cos 64f", "sin of both 64f", "cos of both 64f"}, own_zols_dSin_Q5_ttab, own_zols_dCos_Q5_ttab, own_zols_dSinCos_Q5_ttab);
}
