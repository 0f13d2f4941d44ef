// From a number known at run time to one known at compile time.
#pragma once

#include <type_traits>

// Calls body with the one of the choices that equals `number`, if any:
//     pick<4, 8, 16>(radix, [&](auto radix) { lastPass<radix>(work); });
template <int... choices, class Body> [[gnu::always_inline]] inline void pick(int number, Body body) {
    (void)((number == choices && (body(std::integral_constant<int, choices>()), true)) || ...);
}
