/*
 * Divides a length into radices, then sizes and fills the tables for them. passesOf() expects a
 * length that hasPasses() would accept. The caller points `tables` at tableSize() elements before
 * fillTable(). Both walk the passes in the order in which runPasses() reads them, so a change of
 * layout must reach all three.
 */
#include "fft/dft/passes.h"

#include <bit>
#include <iterator>

namespace dft {
namespace {

struct Choice {
    int count = 0, cost = 0;
    uint8_t radix[20];
};
// The cheapest factorisation n = r0 r1 …, with radices from entry `from` of their table on.
Choice cheapest(int n, size_t from = 0) {
    Choice best;
    if (n == 1) return best;
    // Stands for "impossible", above any real sum. For 48 points, 12 · 4 costs 84 + 59 + 2 · 15 =
    // 173 and beats 8 · 6 with 179.
    best.cost = 1 << 20;
    for (size_t i = from; i < std::size(radices); ++i)
        if (n % radices[i].points == 0) {
            // Going on from entry i, not from 0, tries each set of radices in one order only.
            Choice rest = cheapest(n / radices[i].points, i);
            rest.cost += radices[i].cost + costOfAny;
            if (rest.cost < best.cost) rest.radix[rest.count++] = uint8_t(radices[i].points), best = rest;
        }
    return best;
}

}  // namespace

template <class T> bool hasPasses(int n) {
    // Such a prime is refused alone but taken as a factor: for floats 61 fails, 122 passes.
    if (n > largestAlone<T> && n <= largestPrime && isPrimeRadix(n)) return false;
    n >>= std::countr_zero(unsigned(n));
    for (int p = 3; n > 1 && p <= largestPrime; p += 2)
        while (n % p == 0) n /= p;
    return n == 1;
}

template <class T> Passes<T> passesOf(int n) {
    Passes<T> passes;
    passes.n = n;
    uint8_t primes[20];
    int count = 0, rest = n, cost = 0;
    for (int p = 3, left = n >> std::countr_zero(unsigned(n)); left > 1 && p <= largestPrime; p += 2)
        for (; left % p == 0; left /= p)
            if (p > 13) primes[count++] = uint8_t(p), rest /= p, cost += 130 + 10 * p + costOfAny;
    Choice small;
    // No single-pass length has a prime factor above 13, so `primes` is empty then.
    if (isSinglePass<T>(n)) small.count = 1, small.radix[0] = uint8_t(n);
    else small = cheapest(rest);
    std::sort(small.radix, small.radix + small.count, [](int a, int b) {
        return a % 2 != b % 2 ? a % 2 == 0 : a > b;  // even ones first, so that floats come in whole registers
    });
    std::copy_n(primes, count, std::copy_n(small.radix, small.count, passes.radix));
    passes.count = small.count + count, passes.cost = small.cost + cost;
    return passes;
}

template <class T> size_t tableSize(const Passes<T>& passes) {
    size_t size = 0, s = 1;
    // Here s is the product of the earlier radices. Passes 12, 4 need nothing for the first and 2
    // · 3 · 12 = 72 elements for the second.
    for (int i = 0; i < passes.count; s *= passes.radix[i++])
        size += twiddlesOf<T>(passes.radix[i], s) + (passes.isNewPrime(i) ? primeTableSize<T>(passes.radix[i]) : 0);
    return size;
}

template <class T> void fillTable(const Passes<T>& passes, Roots<T> root) {
    constexpr size_t held = joinedLength<T>;
    T* at = passes.tables;
    size_t s = 1, n = size_t(passes.n);
    for (int i = 0; i < passes.count; s *= passes.radix[i++]) {
        size_t r = passes.radix[i];
        // Equal primes are neighbours, so they share one table.
        if (passes.isNewPrime(i)) {
            makePrimeTable(int(r), at, [&](size_t k) { return root(k * (n / r)); });
            at += primeTableSize<T>(int(r));
        }
        if (s == 1) continue;
        // A short first step makes registers overlap, just as laterPass() reads them: with s = 5
        // and two points held, q is 0, 1, 3 and column 1 is stored twice.
        for (size_t q = 0, step = (s - 1) % held + 1; q < s; q += step, step = held)
            for (size_t j = 1; j < r; ++j)
                for (size_t l = 0; l < held; ++l, at += 2) {
                    // The index stays below n, as q + l < s and j < r, so it needs no reduction.
                    Point<T> w = root((q + l) * j * (n / s / r));
                    at[0] = w.re, at[1] = w.im;
                }
    }
}

#define OF(T)                                                                \
    template bool hasPasses<T>(int n);                                       \
    template Passes<T> passesOf(int n);                                      \
    template size_t tableSize(const Passes<T>& passes);                      \
    template void fillTable(const Passes<T>& passes, Roots<T> root);
// The templates are defined here alone, so each element type must be listed.
OF(float)
OF(double)

}  // namespace dft
