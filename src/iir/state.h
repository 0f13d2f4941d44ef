// Filter states: one object for every type of taps, one row for every pair of tap and data type.
#pragma once

#include "core/checks.h"
#include "iir/cascade.h"
#include "iir/form_one.h"
#include "iir/groups.h"
#include "iir/recursion.h"
#include "zols/iir.h"

// How a state filters, settled at Init.
enum class IirMethod : int32_t { recursion, groups, cascade, formOne };

template <class T> struct IirFilter {
    using Wide = std::conditional_t<isComplex<T>, Cplx64f, double>;
    Identity id;
    IirMethod method;
    uint32_t delays;  // numbers in the delay line
    Recursion<Wide> recursion;
    Groups groups;
    Cascade<T> cascade;
    FormOne<T> formOne;
    T* work;          // iirBlock samples in the type of the taps, where the data have another
    T* steady;        // for the zero-phase filter alone: its delay line after a long input of 1, otherwise null

    // Calls op with the filter that the method chose.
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
    void setDelays(const T* from) {  // null: what a filter begins with
        if (!from) from = steady;
        with([=](auto& filter) { from ? filter.setDelays(from) : filter.clearDelays(); });
    }
};

inline constexpr size_t iirBlock = 1024;

// The kind of a state: "II" and a serial number of two digits.
constexpr uint32_t iirKind(int serial) { return 0x49493030 + uint32_t(serial / 10 << 8 | serial % 10); }

// The row of a state: taps of T filter data of D. Then the serial numbers of its forms: any order, sections, sections
// in direct form I.
template <class T, class D, int anyOrder, int sections, int formOne = 0> struct IirState : IirFilter<T> {
    using Tap = T;
    using Data = D;
    static constexpr uint32_t orderKind = iirKind(anyOrder), sectionsKind = iirKind(sections),
                              formOneKind = formOne ? iirKind(formOne) : 0;
    // The highest order that looks ahead. Where the data are doubles, two poles that lie close together would move.
    static constexpr size_t inGroups = isComplex<T> ? 0 : std::is_same_v<D, double> ? 1 : 2;
    uint32_t form() const { return isKind(this->id.kind, this) ? this->id.kind : 0; }  // its kind; 0 if it was moved
    bool isPlain() const { return form() == orderKind || form() == sectionsKind; }
    bool isKnown() const { return isPlain() || (formOneKind && form() == formOneKind); }
    // Integer data show their direct form I through functions of their own.
    bool showsDelays() const { return std::is_integral_v<D> ? isPlain() : isKnown(); }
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
    const int64_t areas = (converting ? 2 : 1) * int64_t(iirBlock * sizeof(T));
    const bool order = form == IirForm::anyOrder;
    if constexpr (std::is_same_v<T, float>) {
        if (form == IirForm::formOne) return 576 + roundedUp(20 * n, 16) + 16 * n;
        return order ? 680 + roundedUp(4 * (2 * n + 1), 16) + roundedUp(4 * (n + 1), 16) + 32 * n + areas
                     : 616 + roundedUp(20 * n, 16) + roundedUp(8 * n, 16) + 160 * n + areas;
    } else if constexpr (std::is_same_v<T, double>) {
        if (form == IirForm::formOne) return 16544 + roundedUp(40 * n, 16) + 304 * n;
        return order ? 1088 + 64 * n + roundedUp(8 * (n + 1), 16) + areas
                     : 960 + roundedUp(40 * n, 16) + 272 * n + areas;
    } else if constexpr (std::is_same_v<T, Cplx32f>) {
        return order ? 1328 + roundedUp(8 * (n + 1), 32) + roundedUp(8 * (2 * n + 1), 32) + 128 * n + areas
                     : 1024 + roundedUp(40 * n, 32) + roundedUp(16 * n, 32) + 1184 * n + areas;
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

// Filters are built from taps divided by their a0, those for outputs negated. Of any order:
template <class State>
void iirBuild(State& state, const typename State::Tap* taps, size_t order, Memory& memory) {
    using Wide = typename State::Wide;
    auto tap = anywhere(taps);
    auto b = [=](size_t i) { return quotient(converted<Wide>(tap[i]), converted<Wide>(tap[order + 1])); };
    auto a = [=](size_t i) { return -b(order + 1 + i); };
    if constexpr (State::inGroups > 0)
        if (order <= State::inGroups) {
            state.groups = order == 1 ? Groups(1, b(0), b(1), 0, a(1), 0) : Groups(2, b(0), b(1), b(2), a(1), a(2));
            state.method = IirMethod::groups;
            return;
        }
    auto& r = state.recursion = Recursion<Wide>::in(memory, order);
    r.clear();
    for (size_t i = 0; i <= order; ++i) r.b[i] = b(i), r.a[i] = a(i);
    state.method = IirMethod::recursion;
}
// Sections, of either form:
template <class Section, class T> Section* iirSections(const T* taps, size_t n, Memory& memory) {
    auto tap = anywhere(taps);
    Section* const sections = memory.take<Section>(n);
    for (size_t i = 0; i < n; ++i) {
        auto weight = [=](size_t k) { return quotient<T>(tap[6 * i + k], tap[6 * i + 3]); };
        sections[i] = {weight(0), weight(1), weight(2), -weight(4), -weight(5)};
    }
    return sections;
}

template <class T> bool iirCanDivide(const T* taps, size_t n, IirForm form) {
    auto tap = anywhere(taps);
    const T none{};
    if (form == IirForm::anyOrder) return tap[n + 1] != none;
    const bool needsB0 = form == IirForm::sections || std::is_same_v<T, double>;
    for (size_t i = 0; i < n; ++i)
        if (tap[6 * i + 3] == none || (needsB0 && tap[6 * i] == none)) return false;
    return true;
}

// Decides everything before it writes.
template <class State>
ZolResult iirInit(State** address, const typename State::Tap* taps, int count, const typename State::Tap* delays,
                  uint8_t* buffer, IirForm form) {
    using T = typename State::Tap;
    if (ZolResult bad = firstError(pointers(taps, address, buffer), require(count >= 1, zolErrBadFilterOrder),
                                   require(iirBytes<State>(form, count) <= INT32_MAX, zolErrStateTooLarge))) return bad;
    const size_t n = size_t(count);
    if (!iirCanDivide(taps, n, form)) return zolErrZeroDivisor;

    Memory memory(buffer, 32);
    State& state = *memory.take<State>(1);
    state = State{};
    uint32_t kind;
    if (form == IirForm::anyOrder) {
        iirBuild(state, taps, n, memory);
        state.delays = uint32_t(n), kind = State::orderKind;
    } else if (form == IirForm::sections) {
        if (n == 1) iirBuild(state, taps, 2, memory);  // a single section has the taps of a filter of order 2
        else state.cascade = {n, iirSections<Section<T>>(taps, n, memory)}, state.method = IirMethod::cascade;
        state.delays = uint32_t(2 * n), kind = State::sectionsKind;
    } else {
        state.formOne = {n, iirSections<FormOneSection<T>>(taps, n, memory)}, state.method = IirMethod::formOne;
        state.delays = uint32_t(4 * n), kind = State::formOneKind;
    }
    state.work = memory.take<T>(std::is_same_v<T, typename State::Data> ? 0 : iirBlock);
    state.setDelays(delays);
    const bool holdsAddresses = state.method != IirMethod::groups || std::is_integral_v<typename State::Data>;
    state.id = identity(kind, holdsAddresses ? &state : nullptr);
    *address = &state;
    return zolOk;
}
