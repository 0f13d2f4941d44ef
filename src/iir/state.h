// Filter states: one object for every type of taps, one row for every pair of tap and data type.
#pragma once

#include <array>

#include "core/checks.h"
#include "iir/cascade.h"
#include "iir/form_one.h"
#include "iir/groups.h"
#include "iir/recursion.h"
#include "zols/iir.h"

// How a state filters, settled at Init.
enum class IirMethod : int32_t { recursion, groups, cascade, formOne };

template <class T> struct IirFilter {
    uint32_t kind;
    IirMethod method;
    Recursion<T> recursion;
    Groups groups;
    Cascade<T> cascade;
    FormOne<T> formOne;
    T* work;          // iirBlock samples in the type of the taps, where the data have another
    T* steady;        // for the zero-phase filter alone: its delay line after a long input of 1, otherwise null
    size_t delays;    // numbers in the delay line

    // Calls op with what filters.
    template <class Op> [[gnu::always_inline]] void with(Op op) {
        if constexpr (!isComplex<T>) {
            if (method == IirMethod::groups) return op(groups);
            if (method == IirMethod::formOne) return op(formOne);
        }
        if (method == IirMethod::cascade) op(cascade);
        else op(recursion);
    }
    [[gnu::noinline]] void run(const T* src, T* dst, size_t n) {
        with([=](auto& filter) { filter.run(src, dst, n); });
    }
    void getDelays(T* to) const {
        const_cast<IirFilter*>(this)->with([=](const auto& filter) { filter.getDelays(to); });
    }
    void setDelays(const T* from) {  // null: zeros
        with([=](auto& filter) { from ? filter.setDelays(from) : filter.clearDelays(); });
    }
};

inline constexpr size_t iirBlock = 1024;

// The first word of a state: "II" and a serial number of two digits.
constexpr uint32_t iirKind(int serial) { return 0x49493030 + uint32_t(serial / 10 << 8 | serial % 10); }

// The row of a state: taps of T filter data of D. Then the serial numbers of its forms: any order, sections, sections
// in direct form I.
template <class T, class D, int anyOrder, int sections, int formOne = 0> struct IirState : IirFilter<T> {
    using Tap = T;
    using Data = D;
    static constexpr uint32_t orderKind = iirKind(anyOrder), sectionsKind = iirKind(sections),
                              formOneKind = formOne ? iirKind(formOne) : 0;
    // Look-ahead in doubles pays for filters of second order on anything but doubles.
    static constexpr bool inGroups = !isComplex<T> && !std::is_same_v<D, double>;
    bool isPlain() const { return this->kind == orderKind || this->kind == sectionsKind; }
    bool isKnown() const { return isPlain() || (formOneKind && this->kind == formOneKind); }
};
struct IIRState_32f       : IirState<float,   float,    1,  2, 29> {};
struct IIRState32f_16s    : IirState<float,   int16_t,  5,  6> {};
struct IIRState_32fc      : IirState<Cplx32f, Cplx32f,  3,  4> {};
struct IIRState32fc_16sc  : IirState<Cplx32f, Cplx16s,  7,  8> {};
struct IIRState_64f       : IirState<double,  double,  13, 14> {};
struct IIRState64f_32f    : IirState<double,  float,   17, 18> {};
struct IIRState64f_32s    : IirState<double,  int32_t, 21, 22, 30> {};
struct IIRState64f_16s    : IirState<double,  int16_t, 25, 26> {};
struct IIRState_64fc      : IirState<Cplx64f, Cplx64f, 15, 16> {};
struct IIRState64fc_32fc  : IirState<Cplx64f, Cplx32f, 19, 20> {};
struct IIRState64fc_32sc  : IirState<Cplx64f, Cplx32s, 23, 24> {};
struct IIRState64fc_16sc  : IirState<Cplx64f, Cplx16s, 27, 28> {};

enum class IirForm { anyOrder, sections, formOne };

// --- Sizes. They are part of the interface; `converting` states hold two work areas of 1024 samples.
template <class T> constexpr int64_t iirBytes(IirForm form, int64_t n, bool converting) {
    auto up = [](int64_t bytes, int64_t step) { return (bytes + step - 1) / step * step; };
    const int64_t areas = (converting ? 2 : 1) * int64_t(iirBlock * sizeof(T));
    const bool order = form == IirForm::anyOrder;
    if constexpr (std::is_same_v<T, float>) {
        if (form == IirForm::formOne) return 576 + up(20 * n, 16) + 16 * n;
        return order ? 680 + up(4 * (2 * n + 1), 16) + up(4 * (n + 1), 16) + 32 * n + areas
                     : 616 + up(20 * n, 16) + up(8 * n, 16) + 160 * n + areas;
    } else if constexpr (std::is_same_v<T, double>) {
        if (form == IirForm::formOne) return 16544 + up(40 * n, 16) + 304 * n;
        return order ? 1088 + 64 * n + up(8 * (n + 1), 16) + areas : 960 + up(40 * n, 16) + 272 * n + areas;
    } else if constexpr (std::is_same_v<T, Cplx32f>) {
        return order ? 1328 + up(8 * (n + 1), 32) + up(8 * (2 * n + 1), 32) + 128 * n + areas
                     : 1024 + up(40 * n, 32) + up(16 * n, 32) + 1184 * n + areas;
    } else {
        return order ? 1904 + (converting ? 304 : 288) * n + areas : 1712 + 1136 * n + areas;
    }
}

template <class State> constexpr int64_t iirBytes(IirForm form, int64_t n) {
    return iirBytes<typename State::Tap>(form, n, !std::is_same_v<typename State::Tap, typename State::Data>);
}

template <class State> ZolResult iirGetStateSize(IirForm form, int count, int* size) {
    if (ZolResult bad = firstError(pointers(size), require(count >= 1, zolErrBadFilterOrder))) return bad;
    int64_t bytes = iirBytes<State>(form, count);
    if (bytes > INT32_MAX) return zolErrStateTooLarge;
    *size = int(bytes);
    return zolOk;
}

// --- Init.

template <class T> T quotient(T x, T a) { return x / a; }
template <FloatingComplex C> C quotient(C x, C a) {  // in a wider type, where squares neither over- nor underflow
    using Wide = std::conditional_t<std::is_same_v<C, Cplx32f>, double, long double>;
    const Wide re = a.re, im = a.im, square = re * re + im * im;
    return {Part<C>((x.re * re + x.im * im) / square), Part<C>((x.im * re - x.re * im) / square)};
}

// Decides everything before it writes. Taps are divided by their a0.
template <class State>
ZolResult iirInit(State** address, const typename State::Tap* taps, int count, const typename State::Tap* delays,
                  uint8_t* buffer, IirForm form) {
    using T = typename State::Tap;
    if (ZolResult bad = firstError(pointers(taps, address, buffer), require(count >= 1, zolErrBadFilterOrder),
                                   require(iirBytes<State>(form, count) <= INT32_MAX, zolErrStateTooLarge))) return bad;
    const size_t n = size_t(count);
    const T none{};
    auto tap = anywhere(taps);
    if (form == IirForm::anyOrder) {
        if (tap[n + 1] == none) return zolErrZeroDivisor;
    } else {
        const bool needsB0 = form == IirForm::sections || std::is_same_v<T, double>;
        for (size_t i = 0; i < n; ++i)
            if (tap[6 * i + 3] == none || (needsB0 && tap[6 * i] == none)) return zolErrZeroDivisor;
    }

    Memory memory(buffer, 32);
    State& state = *memory.take<State>(1);
    state = State{};
    auto section = [&](size_t i) -> std::array<T, 5> {  // b0, b1, b2, -a1, -a2
        auto weight = [=](size_t k) { return quotient<T>(tap[6 * i + k], tap[6 * i + 3]); };
        return {weight(0), weight(1), weight(2), -weight(4), -weight(5)};
    };
    const bool one = n == 1 && form == IirForm::sections, order = form == IirForm::anyOrder;
    state.delays = order ? n : form == IirForm::sections ? 2 * n : 4 * n;
    if (State::inGroups && form != IirForm::formOne && state.delays <= 2) {
        if constexpr (State::inGroups) {
            const size_t a0 = order ? n + 1 : 3, last = state.delays;  // the highest index of a weight
            const double scale = tap[a0];
            auto weight = [&](size_t i) { return double(tap[i]) / scale; };
            if (last == 2) state.groups = Groups(2, weight(0), weight(1), weight(2), -weight(a0 + 1), -weight(a0 + 2));
            else state.groups = Groups(1, weight(0), weight(1), 0, -weight(a0 + 1), 0);
        }
        state.method = IirMethod::groups;
    } else if (order || one) {
        Recursion<T>& r = state.recursion = Recursion<T>::in(memory, state.delays);
        r.clear();
        if (one) {
            auto [b0, b1, b2, a1, a2] = section(0);
            r.b[0] = b0, r.b[1] = b1, r.b[2] = b2, r.a[1] = a1, r.a[2] = a2;
        } else {
            auto weight = [=](size_t i) { return quotient<T>(tap[i], tap[n + 1]); };
            for (size_t i = 0; i <= n; ++i) r.b[i] = weight(i);
            for (size_t i = 1; i <= n; ++i) r.a[i] = -weight(n + 1 + i);
        }
        state.method = IirMethod::recursion;
    } else if (form == IirForm::sections) {
        state.cascade = {n, memory.take<Section<T>>(n)};
        for (size_t i = 0; i < n; ++i) {
            auto [b0, b1, b2, a1, a2] = section(i);
            state.cascade.sections[i] = {b0, b1, b2, a1, a2, none, none};
        }
        state.method = IirMethod::cascade;
    } else {
        state.formOne = {n, memory.take<FormOneSection<T>>(n)};
        for (size_t i = 0; i < n; ++i) {
            auto [b0, b1, b2, a1, a2] = section(i);
            state.formOne.sections[i] = {b0, b1, b2, a1, a2, {}};
        }
        state.method = IirMethod::formOne;
    }
    state.work = memory.take<T>(std::is_same_v<T, typename State::Data> ? 0 : iirBlock);
    state.setDelays(delays);
    state.kind = form == IirForm::anyOrder ? State::orderKind
               : form == IirForm::sections ? State::sectionsKind : State::formOneKind;
    *address = &state;
    return zolOk;
}
