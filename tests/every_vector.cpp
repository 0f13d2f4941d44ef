// Missing and empty vectors are refused before anything is written, and ordinary numbers raise no exception. Runs the
// functions that CMakeLists.txt lists by their headers; their signatures say what to pass.
#include <gtest/gtest.h>

#include <algorithm>
#include <tuple>

#include "core/element.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

alignas(64) char memory[256];  // serves as every vector

// All numbers are `number`; the argument at `missing` is null.
template <class... A> ZolResult call(ZolResult (*function)(A...), int number, size_t missing) {
    size_t at = 0;
    auto pass = [&]<class P>(std::type_identity<P>) -> P {
        const bool given = at++ != missing;
        if constexpr (std::is_pointer_v<P>) return given ? reinterpret_cast<P>(memory) : nullptr;
        else if constexpr (std::is_arithmetic_v<P>) return P(number);
        else return {};
    };
    return std::apply(function, std::tuple<A...>{pass(std::type_identity<A>())...});
}

template <class... A> void expectRefusals(const char* name, ZolResult (*function)(A...)) {
    const bool pointers[] = {std::is_pointer_v<A>...};
    for (size_t i = 0; i < sizeof...(A); ++i)
        if (pointers[i]) {
            EXPECT_EQ(call(function, 4, i), zolErrNullPointer) << name << ", argument " << i;
        }
    EXPECT_EQ(call(function, 0, sizeof...(A)), zolErrBadLength) << name;
}

TEST(EveryVector, MissingOrEmptyIsRefused) {
    std::fill(memory, std::end(memory), 1);
#define FUNCTION(name) expectRefusals(#name, name);
#include "vector_functions.inc"
#undef FUNCTION
    for (char byte : memory) ASSERT_EQ(byte, 1) << "something was written";
}

// Vectors of 30, 41, 32, 43 …, levels and constants of 16, lengths and the like of 4.
template <class... A> void expectNoException(const char* name, ZolResult (*function)(A...)) {
    alignas(64) char vectors[sizeof...(A)][256] = {};
    size_t at = 0;
    auto pass = [&]<class P>(std::type_identity<P>) -> P {
        char* vector = vectors[at++];
        if constexpr (std::is_pointer_v<P>) {
            using T = std::remove_const_t<std::remove_pointer_t<P>>;
            if constexpr (requires { sizeof(T); })
                for (size_t i = 0; i < 256 / sizeof(Part<T>); ++i)
                    reinterpret_cast<Part<T>*>(vector)[i] = Part<T>(30 + i + i % 2 * 10);
            return reinterpret_cast<P>(vector);
        } else if constexpr (std::is_floating_point_v<P>) return 16;
        else if constexpr (std::is_arithmetic_v<P>) return 4;
        else if constexpr (std::is_class_v<P>) return {16, 16};
        else return {};
    };
    const std::tuple<A...> arguments{pass(std::type_identity<A>())...};
    const NoFloatExceptions expected(name);
    std::apply(function, arguments);
}

TEST(EveryVector, OfOrdinaryNumbersRaisesNoException) {  // callers may trap them
#define FUNCTION(name) expectNoException(#name, name);
#include "vector_functions.inc"
}

}  // namespace
