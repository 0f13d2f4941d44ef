// Missing and empty vectors are refused before anything is written. Runs the functions that CMakeLists.txt lists by
// their headers; their signatures say what to pass.
#include <gtest/gtest.h>

#include <algorithm>
#include <tuple>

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
    for (char byte : memory) ASSERT_EQ(byte, 1) << "something was written";
}

}  // namespace
