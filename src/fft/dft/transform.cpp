/*
 * Sets up a transform in two steps: the constructor chooses passes or a convolution and takes the
 * memory, then fill() writes the tables. Whether the convolution pointer is set decides the way in
 * the other methods too.
 */
#include "fft/dft/transform.h"

#include "fft/dft/circle.h"
#include "fft/dft/plan.h"

namespace dft {

template <class T> Transform<T>::Transform(int n, Memory& memory, Room room) {
    if (methodOf<T>(n, FftData::complex) == Method::convolution) {
        convolution = memory.take<Convolution<T>>(1);
        *convolution = Convolution<T>(n, memory, room);
    } else {
        passes = passesOf<T>(n);
        passes.tables = memory.take<T>(tableSize(passes));
    }
}

template <class T> void Transform<T>::fill(T* scratch, Roots<T> root) {
    if (convolution) return convolution->fill(scratch);
    // Without roots from the owner, they are made in scratch first. If the passes have no table,
    // scratchPoints() is 0 and makeCircle() is skipped.
    if (!root.circle) {
        Point<T>* circle = reinterpret_cast<Point<T>*>(scratch);
        if (scratchPoints()) makeCircle(size_t(passes.n), circle);
        root = {circle};
    }
    fillTable(passes, root);
}
template <class T> size_t Transform<T>::scratchPoints() const {
    return convolution ? convolution->scratchPoints() : tableSize(passes) ? size_t(passes.n) : 0;
}
template <class T> size_t Transform<T>::workPoints() const {
    return convolution ? convolution->workPoints() : passes.count > 1 ? size_t(passes.n) : 0;
}

template class Transform<float>;
template class Transform<double>;

}  // namespace dft
