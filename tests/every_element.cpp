// Every element of a long vector is what the same call gives for that element alone: at odd addresses, in place, in
// every floating-point mode. Runs all functions that treat elements one by one: CMakeLists.txt lists them by their
// headers, their signatures say what to pass.
#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <set>
#include <typeindex>

#include "support/fenced.h"
#include "support/float_modes.h"
#include "zols.h"

namespace {

constexpr size_t length = 300;  // some rounds of every loop, and a tail
std::mt19937_64 dice;

// Writes a number of any kind and size.
template <class T> void draw(char* to) {
    using Limits = std::numeric_limits<T>;
    constexpr T infinity = Limits::infinity(), nan = Limits::quiet_NaN();
    constexpr T special[] = {0, T(-0.0), 1, T(-1), Limits::min(), Limits::max(), Limits::lowest(),
                             Limits::denorm_min(), infinity, T(-infinity), nan, T(-nan)};
    uint64_t kind = dice() % 4, which = dice(), bits = dice();
    T number;
    if (kind == 0) number = special[which % std::size(special)];
    else if constexpr (std::is_integral_v<T>) number = T(int64_t(bits) >> which % 64);
    else number = std::ldexp(T(int64_t(bits)), kind == 1 ? int(which % 2100) - 1113 : kind == 2 ? -60 : -48);
    std::memcpy(to, &number, sizeof number);
}
// Scale factors, rounding modes and the like are small, as a rule.
void drawSetting(char* to) {
    if (dice() % 8 == 0) return draw<int>(to);
    int setting = int(dice() % 16) - 6;
    std::memcpy(to, &setting, sizeof setting);
}

// Whether two numbers are the same, any NaN being equal to any other.
template <class T> bool same(const char* a, const char* b) {
    T x, y;
    std::memcpy(&x, a, sizeof x), std::memcpy(&y, b, sizeof y);
    return sameBits(x, y) || (x != x && y != y);
}

// What a call gets for one parameter: a vector, or a number that serves all elements.
struct Argument {
    std::type_index type;
    bool vector, written;
    size_t size, part;  // bytes of an element, and of its real part
    void (*draw)(char* to);
    bool (*same)(const char* a, const char* b);
    std::vector<char> bytes = {};  // the last element ends them
    Argument* place = nullptr;     // the destination in which this source lies

    char* at(size_t i) {
        return place ? place->at(i) : bytes.data() + bytes.size() - (vector ? length - i : 1) * size;
    }
};
using Arguments = std::vector<Argument>;
using Function = std::function<ZolResult(Arguments&, size_t first)>;

template <class A> Argument argument() {
    using T = std::remove_const_t<std::remove_pointer_t<A>>;
    using P = Part<T>;
    return {typeid(T), std::is_pointer_v<A>, std::is_same_v<A, T*>, sizeof(T), sizeof(P),
            std::is_same_v<A, int> ? drawSetting : draw<P>, same<P>};
}
template <class A> A passed(Argument& x, size_t first) {
    if constexpr (std::is_pointer_v<A>) return reinterpret_cast<A>(x.at(first));
    else {
        A value;
        std::memcpy(&value, x.at(first), sizeof value);
        return value;
    }
}

// Eight calls that are accepted: at even and odd addresses, with destinations of their own and in place.
void expectSameAlone(Arguments together, const Function& function) {
    std::vector<Argument*> from, to;
    auto indexOf = [&](Argument* x) { return size_t(x - together.data()); };
    size_t lengthAt = 0;  // behind the last vector
    for (Argument& x : together)
        if (x.vector) (x.written ? to : from).push_back(&x), lengthAt = indexOf(&x) + 1;
    auto call = [&](Arguments& x, size_t first, uint32_t count) {
        std::memcpy(x[lengthAt].at(0), &count, sizeof count);
        return function(x, first);
    };
    for (size_t accepted = 0, refused = 0; accepted < 8;) {
        ASSERT_LT(refused, 1000u);
        for (Argument& x : together) {
            x.bytes.assign(accepted % 2 + x.size * (x.vector ? length : 1), 0), x.place = nullptr;
            for (size_t i = accepted % 2; i < x.bytes.size(); i += x.part) x.draw(&x.bytes[i]);
        }
        if (accepted & 2)
            for (size_t i = 0; i < to.size() && !from.empty(); ++i)
                if (Argument& source = *from[(i + accepted / 4) % from.size()]; source.type == to[i]->type)
                    to[i]->bytes = source.bytes, source.place = to[i];
        Arguments alone = together;
        for (Argument& x : alone) {
            x.place = nullptr;
            x.bytes.reserve(x.bytes.size() + 1), x.bytes.insert(x.bytes.begin(), 0);  // odd addresses become even ones
        }

        std::set<ZolResult> results;
        for (size_t i = 0; i < length; ++i) results.insert(call(alone, i, 1));
        ZolResult result = call(together, 0, length);
        ASSERT_TRUE(results.count(result) && (result || results.size() == 1)) << "returns " << result;
        ++(result < 0 ? refused : accepted);
        for (Argument* x : to)
            for (size_t i = 0; i < length * x->size; i += x->part)
                ASSERT_TRUE(x->same(x->at(0) + i, alone[indexOf(x)].at(0) + i))
                    << "element " << i / x->size << " of call " << accepted;
    }
}

void expectSameAlone(const std::string& name, Arguments arguments, Function function) {
    SCOPED_TRACE(name);
    for (Argument& x : arguments)
        if (name.find("24") != name.npos && x.vector && x.size == 1) x.size = 3;  // packed samples
    inEveryFloatMode([&] { expectSameAlone(arguments, function); }, 0xFFC0);
}

template <class... A> void expectSameAlone(const char* name, ZolResult (*function)(A...)) {
    expectSameAlone(name, {argument<A>()...}, [function](Arguments& x, size_t first) {
        return [&]<size_t... i>(std::index_sequence<i...>) {
            return function(passed<A>(x[i], first)...);
        }(std::index_sequence_for<A...>());
    });
}

TEST(EveryElement, IsWhatTheSameCallGivesForItAlone) {
#define FUNCTION(name) expectSameAlone(#name, name);
#include "element_functions.inc"
}

}  // namespace
