// Element types: complex records seen as their parts, and memory at any address.
#pragma once

#include <cstddef>
#include <type_traits>

#include "zols/types.h"

// The type of a sample's real part: float for float and for Cplx32f.
template <class T> struct PartOf { using type = T; };
template <class T> requires requires(T t) { t.re; } struct PartOf<T> { using type = decltype(T::re); };
template <class T> using Part = typename PartOf<std::remove_const_t<T>>::type;

template <class T> inline constexpr bool isComplex = !std::is_same_v<Part<T>, std::remove_const_t<T>>;

// A complex vector as what it is in memory: a real vector of twice the length.
template <class T> const Part<T>* parts(const T* p) { return reinterpret_cast<const Part<T>*>(p); }
template <class T> requires(!std::is_const_v<T>) Part<T>* parts(T* p) { return reinterpret_cast<Part<T>*>(p); }

// Callers may pass any address, even one that the element's type forbids. Elements read and
// written through this pointer need no alignment; loops over it still become vector code.
template <class T> struct Anywhere {
    typedef T Element __attribute__((aligned(1)));  // `auto` would drop the attribute, so a plain pointer won't do
    Element* p;
    Element& operator[](size_t i) const { return p[i]; }
    Element& operator*() const { return *p; }
};
// Records forget the attribute: complex elements are read and written part by part.
template <class C> requires isComplex<C> struct Anywhere<const C> {
    const C* p;
    C operator[](size_t i) const {
        Anywhere<const Part<C>> part{parts(p + i)};
        return {part[0], part[1]};
    }
    C operator*() const { return (*this)[0]; }
};
template <class C> requires isComplex<C> struct Anywhere<C> {
    struct Element {
        C* p;
        operator C() const { return *Anywhere<const C>{p}; }
        void operator=(C z) const {
            Anywhere<Part<C>> part{parts(p)};
            part[0] = z.re, part[1] = z.im;
        }
    };
    C* p;
    Element operator[](size_t i) const { return {p + i}; }
    Element operator*() const { return {p}; }
};
template <class T> Anywhere<T> anywhere(T* p) { return {p}; }
