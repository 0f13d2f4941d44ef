// Benchmarks: one BENCH a function. It prepares data for `n` elements, gives the library's call
// and the rivals that do the same job; all are timed in turn, many short samples each.
//
//     BENCH(zolsAdd_32f, perVector<float>()) {
//         auto a = data<float>(n), b = data<float>(n), d = data<float>(n);
//         ours([=](auto* add) { return [=] { add(a, b, d, int(n)); }; });
//         rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = a[i] + b[i]; });
//     }
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "core/element.h"
#include "zols.h"

using Call = std::function<void()>;

class Bench {
public:
    Bench(const char* name, std::vector<size_t> sizes);
    virtual ~Bench() = default;
    virtual void prepare(size_t n) = 0;

    const std::string name;
    const std::vector<size_t> sizes;

    // Used by the runner: the library whose functions `ours` finds, and what prepare() collected.
    void* library = nullptr;
    void prepareWith(void* lib, size_t n) { library = lib, used = 0, rivals.clear(), prepare(n); }
    Call own;
    std::vector<std::pair<std::string, Call>> rivals;
    void release();
    void* find(const char* function);

protected:
    // n elements between low and high, in memory that lives until the measurement is done.
    template <class T> T* data(size_t count, double low = -1, double high = 1) {
        auto* p = static_cast<T*>(allocate(count * sizeof(T)));
        for (size_t i = 0; i < count * sizeof(T) / sizeof(Part<T>); ++i) parts(p)[i] = Part<T>(random(low, high));
        return p;
    }
    void rival(const char* who, Call call) { rivals.emplace_back(who, std::move(call)); }

    void* allocate(size_t bytes);
    static double random(double low, double high);

private:
    struct Block { void *base, *start; };
    std::vector<Block> memory;
    size_t used = 0;  // a second prepare() gets the same arrays, so that only the library differs
};

// Another function of the library under measurement, for set-up: function(zolsFFTInit_C_32fc).
#define FUNCTION(name) reinterpret_cast<decltype(::name)*>(find(#name))

#define BENCH(function, ...)                                                              \
    static struct Bench_##function final : Bench {                                        \
        Bench_##function() : Bench(#function, __VA_ARGS__) {}                             \
        template <class Make> void ours(Make make) { own = make(FUNCTION(function)); }    \
        void prepare(size_t n) override;                                                  \
    } bench_##function;                                                                   \
    void Bench_##function::prepare(size_t n)

// Elements of T whose vectors lie in the first-level cache, in the second-level cache, in memory.
template <class T> std::vector<size_t> perVector() {
    return {(8 << 10) / sizeof(T), (128 << 10) / sizeof(T), (64 << 20) / sizeof(T)};
}
