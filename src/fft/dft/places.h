// Where passes read and write: the library's places of points (fft/points.h), one or two points at a time as they lie
// in memory, and a factor on the way.
#pragma once

#include "fft/dft/any_butterfly.h"

namespace dft {

template <class T> inline constexpr size_t joinedLength = Vec<T>::lanes / 2;  // one double or two float points

// Written times a factor.
template <class Place> struct Scaled {
    using T = typename Place::T;
    static constexpr size_t bytes = Place::bytes;
    Place to;
    T factor;

    Scaled operator+(ptrdiff_t points) const { return {to + points, factor}; }
    void storeJoined(Vec<T> z) const { to.storeJoined(z * Vec<T>(factor)); }
};

template <class P> P* shifted(P* p, size_t bytes) {
    return reinterpret_cast<P*>(reinterpret_cast<uintptr_t>(p) + bytes);
}
// The same place with all its pointers changed.
template <class P, class Move> Interleaved<P> moved(Interleaved<P> place, Move move) { return {move(place.at)}; }
template <class P, class Move> TwoArrays<P> moved(TwoArrays<P> place, Move move) {
    return {move(place.re), move(place.im)};
}
template <class Place, class Move> Scaled<Place> moved(Scaled<Place> place, Move move) {
    return {moved(place.to, move), place.factor};
}

inline Vec<float> lowest(const float* p) { return Vec<float>(_mm_set_ss(*anywhere(p))); }
inline Vec<double> lowest(const double* p) { return Vec<double>(_mm_set_sd(*anywhere(p))); }

// A single point, which takes half a register of floats.
inline Vec<double> loadPoint(Interleaved<const double> from) { return from.loadJoined(); }
inline Vec<double> loadPoint(TwoArrays<const double> from) { return from.loadJoined(); }
inline Vec<float> loadPoint(Interleaved<const float> from) {
    double z;
    std::memcpy(&z, from.at, 8);
    return held(as<float>(Vec<double>(_mm_set_sd(z))));
}
inline Vec<float> loadPoint(TwoArrays<const float> from) {
    return held(interleaveLow(lowest(from.re), lowest(from.im)));
}
inline void storePoint(Interleaved<double> to, Vec<double> z) { to.storeJoined(z); }
inline void storePoint(TwoArrays<double> to, Vec<double> z) { to.storeJoined(z); }
inline void storePoint(Interleaved<float> to, Vec<float> z) { _mm_storel_pi(reinterpret_cast<__m64*>(to.at), z); }
inline void storePoint(TwoArrays<float> to, Vec<float> z) { *anywhere(to.re) = z[0], *anywhere(to.im) = z[1]; }
template <class Place, class T> void storePoint(Scaled<Place> to, Vec<T> z) {
    storePoint(to.to, z * Vec<T>(to.factor));
}

// A real number as a point.
template <class T> Vec<T> realPoint(const T* p) { return held(lowest(p)); }

inline Vec<float> upper(Vec<float> z) { return highHalves(z, z); }
inline Vec<double> upper(Vec<double> z) { return z; }

// Places at equal distances in bytes. Addressing modes add 4 or 8 distances for free, if the compiler doesn't know how
// the first four places are related.
template <class Place> struct Rows {
    size_t distance;
    Place p0, p1, p2, p3;

    Place operator()(int j) const {
        size_t bytes = size_t(j & ~3) * distance;
        return moved((j & 3) == 0 ? p0 : (j & 3) == 1 ? p1 : (j & 3) == 2 ? p2 : p3,
                     [=](auto* a) { return shifted(a, bytes); });
    }
};
template <class Place> Rows<Place> rowsAt(Place p, size_t& distance) {
    size_t d = distance = Strides::hidden(distance);
    auto hidden = [](size_t bytes) {
        return [=](auto* a) {
            a = shifted(a, bytes);
            asm("" : "+r"(a));
            return a;
        };
    };
    Place p1 = moved(p, hidden(d)), p2 = moved(p, hidden(2 * d)), p3 = moved(p1, hidden(2 * d));
    return {d, p, p1, p2, p3};
}

}  // namespace dft
