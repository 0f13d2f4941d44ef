// Benchmarks: one BENCH a function. It prepares data for `n` elements, gives the library's call
// and the rivals that do the same job; all are timed in turn, many short samples each.
//
//     BENCH(zolsAdd_32f, perVector<float>()) {
//         auto a = data<float>(n), b = data<float>(n), d = data<float>(n);
//         ours([=](auto* add) { return [=] { add(a, b, d, int(n)); }; });
//         rival("loop", [=] { for (size_t i = 0; i < n; ++i) d[i] = a[i] + b[i]; });
//     }
//
// Where a second number counts, as that of a filter's taps, sizes are pairs, {{8192, 16}, {8192, 512}}; it is `m`.
//
// A family is one file, and what its rivals need is a line in it, the package and the libraries to link:
//
//     // Needs libfftw3-dev: fftw3 fftw3f
//
// Rivals are held to SSE4.2 like the library: those in headers by this program's flags, others by the means that they
// offer, in the file that uses them (see fft.cpp) or in the environment that script/bench sets.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <type_traits>
#include <vector>

#include "core/element.h"
#include "zols.h"

using Call = std::function<void()>;

struct Size {
    Size(size_t theN, size_t theM = 0) : n(theN), m(theM) {}
    std::string text() const { return m ? std::to_string(n).append(" ").append(std::to_string(m)) : std::to_string(n); }
    size_t n, m;
};

// Stands in for a function and keeps what it returns.
template <class Function> struct Trial;
template <class Result, class... Arguments> struct Trial<Result(Arguments...)> {
    static inline Result (*function)(Arguments...);
    static inline Result result;
    static Result call(Arguments... arguments) { return result = function(arguments...); }
};

class Bench {
public:
    Bench(const char* name, std::vector<Size> sizes);
    virtual ~Bench() = default;
    virtual void prepare(size_t n) = 0;

    const std::string name;
    const std::vector<Size> sizes;

    // Used by the runner: the library whose functions `ours` finds, and what prepare() collected.
    void* library = nullptr;
    void prepareWith(void* lib, Size size) { library = lib, used = 0, rivals.clear(), m = size.m, prepare(size.n); }
    Call own;
    ZolResult result = zolOk;  // of our first call: a refused one would look fast
    std::vector<std::pair<std::string, Call>> rivals;
    void release();
    void* find(const char* function);

protected:
    size_t m = 0;  // the second number of a size

    // n elements between low and high, in memory that lives until the measurement is done.
    template <class T> T* data(size_t count, double low = -1, double high = 1) {
        auto* p = static_cast<T*>(allocate(count * sizeof(T)));
        for (size_t i = 0; i < count * sizeof(T) / sizeof(Part<T>); ++i) parts(p)[i] = Part<T>(random(low, high));
        return p;
    }
    template <class Function, class Make> void ours(Function* function, Make make) {
        own = make(function);
        if constexpr (std::is_same_v<typename std::function<Function>::result_type, ZolResult>) {
            using Tried = Trial<Function>;
            Tried::function = function, Tried::result = zolOk;
            make(Tried::call)();
            result = Tried::result;
        }
    }
    void rival(const char* who, Call call) { rivals.emplace_back(who, std::move(call)); }

    // Memory of a plan or a state. Each library has its own: they may lay it out differently.
    uint8_t* object(int bytes) { return static_cast<uint8_t*>(allocate(objects, size_t(bytes))); }

    void* allocate(size_t bytes);
    static double random(double low, double high);

private:
    struct Block { void *base, *start; };
    std::vector<Block> memory, objects;
    static void* allocate(std::vector<Block>& blocks, size_t bytes);
    size_t used = 0;  // a second prepare() gets the same arrays, so that only the library differs
};

// Another function of the library under measurement, for set-up: function(zolsFFTInit_C_32fc).
#define FUNCTION(name) reinterpret_cast<decltype(::name)*>(find(#name))

#define BENCH(function, ...)                                                                     \
    static struct Bench_##function final : Bench {                                               \
        Bench_##function() : Bench(#function, __VA_ARGS__) {}                                    \
        template <class Make> void ours(Make make) { Bench::ours(FUNCTION(function), make); }    \
        void prepare(size_t n) override;                                                         \
    } bench_##function;                                                                          \
    void Bench_##function::prepare(size_t n)

// Elements of T whose vectors lie in the first-level cache, in the second-level cache, in memory.
template <class T> std::vector<Size> perVector() {
    return {(8 << 10) / sizeof(T), (128 << 10) / sizeof(T), (64 << 20) / sizeof(T)};
}
