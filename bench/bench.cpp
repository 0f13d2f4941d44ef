// Runs the benchmarks:  zolsp_bench LIBRARY [--against LIBRARY] [part of a function's name …]
#include "bench.h"

#include <dlfcn.h>
#include <sys/mman.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <random>

namespace {

// A static inside a function exists from its first use. The benchmarks are static objects of
// several files, whose constructors run in no fixed order before main, so a plain global vector
// might not be built yet when they register.
std::vector<Bench*>& all() {
    static std::vector<Bench*> benches;
    return benches;
}

double now() {
    return std::chrono::duration<double, std::nano>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
double timed(const Call& call, long times) {
    double start = now();
    for (long i = 0; i < times; ++i) call();
    return (now() - start) / double(times);
}
// Takes a copy because nth_element reorders it. v must not be empty; an even count gives the upper
// of the two middle values.
double median(std::vector<double> v) {
    std::nth_element(v.begin(), v.begin() + long(v.size() / 2), v.end());
    return v[v.size() / 2];
}

// samples[i][round]: calls alternate, so that a busy moment of the machine meets all of them.
std::vector<std::vector<double>> alternate(const std::vector<Call>& calls, int rounds) {
    std::vector<long> times;
    for (auto& call : calls) {
        // One untimed call first, so that cold caches and untouched pages don't distort the choice
        // of n.
        call();
        // Doubles the calls in a sample until it lasts 100 µs, so that reading the clock hardly
        // counts. A call of 30 ns stops at n = 4096, which takes about 123 µs.
        long n = 1;
        while (timed(call, n) * double(n) < 1e5 && n < 1 << 24) n *= 2;
        times.push_back(n);
    }
    std::vector<std::vector<double>> samples(calls.size());
    for (int round = 0; round < rounds; ++round)
        for (size_t i = 0; i < calls.size(); ++i) {
            // Each round starts one call further on, so no call keeps the same predecessor's place
            // in the order: with three calls, round 0 runs 0, 1, 2 and round 1 runs 1, 2, 0.
            size_t k = (i + size_t(round)) % calls.size();
            samples[k].push_back(timed(calls[k], times[k]));
        }
    return samples;
}

// The median over the rounds of b's time divided by a's, and how many rounds agree on who is faster.
struct Ratio {
    double value;
    double agreement;
};
// Divides times of the same round, so a slow spell of the machine largely cancels out. Both
// vectors need the same, nonzero length.
Ratio ratio(const std::vector<double>& a, const std::vector<double>& b) {
    std::vector<double> quotients;
    for (size_t i = 0; i < a.size(); ++i) quotients.push_back(b[i] / a[i]);
    double middle = median(quotients);
    auto same = std::count_if(quotients.begin(), quotients.end(), [&](double q) { return (q > 1) == (middle > 1); });
    return {middle, double(same) / double(a.size())};
}

// Index 0 is our call and index i is rival i - 1. Times are the minimum over the rounds, but the
// printed ratio is the median against the rival with the lowest minimum.
void compareWithRivals(Bench& bench, Size size) {
    std::vector<Call> calls = {bench.own};
    for (auto& [who, call] : bench.rivals) calls.push_back(call);
    auto samples = alternate(calls, 21);
    auto best = [&](size_t i) { return *std::min_element(samples[i].begin(), samples[i].end()); };
    size_t fastest = 1;
    for (size_t i = 2; i < calls.size(); ++i)
        if (best(i) < best(fastest)) fastest = i;
    printf("%-28s %10s %12.1f %10.4f", bench.name.c_str(), size.text().c_str(), best(0), best(0) / double(size.n));
    if (calls.size() > 1)
        printf(" %8.2f  %s", ratio(samples[0], samples[fastest]).value, bench.rivals[fastest - 1].first.c_str());
    puts("");
}

// Stays silent unless the medians differ by more than 3% and at least 35 of the 41 rounds agree on
// the direction. The ratio is earlier time over present time, so above 1 means that the library
// has become faster.
void compareWithEarlier(Bench& bench, Size size, const Call& earlier) {
    auto samples = alternate({bench.own, earlier}, 41);
    Ratio r = ratio(samples[0], samples[1]);
    if ((r.value < 0.97 || r.value > 1.03) && r.agreement > 0.85)
        printf("%-28s %10s %12.1f %12.1f %8.2f\n", bench.name.c_str(), size.text().c_str(), median(samples[0]),
               median(samples[1]), r.value);
}

// RTLD_NOW binds symbols at loading rather than during a timed call; RTLD_LOCAL keeps the equal
// names of two libraries apart.
void* open(const char* path) {
    void* library = dlopen(path, RTLD_NOW | RTLD_LOCAL);
    if (!library) fprintf(stderr, "%s\n", dlerror()), exit(1);
    return library;
}

}  // namespace

Bench::Bench(const char* functionName, std::vector<Size> theSizes) : name(functionName), sizes(std::move(theSizes)) {
    all().push_back(this);
}

void* Bench::find(const char* function) { return dlsym(library, function); }

// Hands out blocks by order of request. prepareWith() sets the count back to 0, so a second
// prepare() that asks in the same order gets the same arrays.
void* Bench::allocate(size_t bytes) {
    size_t number = used++;
    return number < memory.size() ? memory[number].start : allocate(memory, bytes);
}
void* Bench::allocate(std::vector<Block>& blocks, size_t bytes) {
    // Large arrays in large pages; starts staggered, so that equal lengths don't collide in the cache.
    size_t stagger = blocks.size() % 4 * 1344, unit = bytes < 1 << 20 ? 64 : 2 << 20;
    // aligned_alloc wants a multiple of the alignment. The stagger runs through 0, 1344, 2688 and
    // 4032 bytes, multiples of 64, so starts stay aligned to 64.
    size_t size = (bytes + stagger + unit - 1) / unit * unit;
    void* p = std::aligned_alloc(unit, size);
    if (!p) fputs("out of memory\n", stderr), exit(1);
    if (unit > 64) madvise(p, size, MADV_HUGEPAGE);
    blocks.push_back({p, static_cast<char*>(p) + stagger});
    return blocks.back().start;
}

double Bench::random(double low, double high) {
    static std::minstd_rand generator;
    return low + (high - low) * (double(generator()) / double(generator.max()));
}

void Bench::release() {
    // The calls hold pointers into the blocks, so they go first. Blocks are freed by base, since
    // start may lie past it.
    own = nullptr;
    rivals.clear();
    for (auto* blocks : {&memory, &objects}) {
        for (auto& block : *blocks) free(block.base);
        blocks->clear();
    }
}

int main(int argc, char** argv) {
    if (argc < 2) return fputs("usage: zolsp_bench LIBRARY [--against LIBRARY] [part of a name ...]\n", stderr), 2;
    void* library = open(argv[1]);
    void* earlier = argc > 3 && !strcmp(argv[2], "--against") ? open(argv[3]) : nullptr;
    std::vector<std::string> filters(argv + (earlier ? 4 : 2), argv + argc);

    // Registration order depends on how the program was linked; sorting by name makes the output
    // stable.
    std::sort(all().begin(), all().end(), [](Bench* a, Bench* b) { return a->name < b->name; });
    if (earlier)
        printf("%-28s %10s %12s %12s %8s\n", "differences above the noise", "size", "now ns", "earlier ns", "speed-up");
    else
        printf("%-28s %10s %12s %10s %8s\n", "function", "size", "ns", "ns/element",
               "ratio to the best rival (above 1: ours is faster)");
    for (Bench* bench : all()) {
        auto selects = [&](const std::string& part) { return bench->name.find(part) != std::string::npos; };
        if (!filters.empty() && std::none_of(filters.begin(), filters.end(), selects)) continue;
        for (Size size : bench->sizes) {
            Call before;
            if (earlier) {
                if (!dlsym(earlier, bench->name.c_str())) break;
                // The earlier library goes first and its call is saved, because the next
                // prepareWith() replaces own and refills the shared arrays. Plans and states come
                // from objects instead, so both libraries' stay alive side by side.
                bench->prepareWith(earlier, size);
                before = bench->own;
            }
            bench->prepareWith(library, size);
            if (bench->result < 0)
                printf("%-28s %10s returns %d\n", bench->name.c_str(), size.text().c_str(), bench->result);
            else
                earlier ? compareWithEarlier(*bench, size, before) : compareWithRivals(*bench, size);
            fflush(stdout);
            bench->release();
        }
    }
}
