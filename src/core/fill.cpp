/*
 * Repeats the value over a 16-byte pattern and stores that across the vector, the last 16 bytes
 * first, so that the stores from the front may stop at the last whole step.
 */
#include "core/copy.h"

template <class T> void fill(T value, T* dst, size_t n) {
    size_t bytes = n * sizeof(T), i = 0;
    auto* out = reinterpret_cast<uint8_t*>(dst);
    auto pattern = as<uint8_t>(repeated(value));
    if (bytes < 16) return storeBytes(out, pattern, bytes);
    // With 40 bytes this writes 24 to 39 and the last loop 0 to 31. The overlap agrees, as element
    // sizes divide 16.
    pattern.store(out + bytes - 16);
    if (sizeof(T) <= 8 && bytes >= 2048) {
        // The processor's string instruction fills cache lines twice as fast as stores from registers.
        size_t words = bytes / 8;
        // Repeats only the low 8 bytes of the pattern, hence the limit on the element size. Up to
        // 7 bytes beyond the last word are already written.
        asm volatile("rep stosq" : "+D"(out), "+c"(words) : "a"(as<uint64_t>(pattern)[0]) : "memory");
        return;
    }
    for (; i + 64 <= bytes; i += 64)
        for (size_t k = 0; k < 64; k += 16) pattern.store(out + i + k);
    for (; i + 16 <= bytes; i += 16) pattern.store(out + i);
}
template void fill(uint8_t, uint8_t*, size_t);
template void fill(int8_t, int8_t*, size_t);
template void fill(uint16_t, uint16_t*, size_t);
template void fill(int16_t, int16_t*, size_t);
template void fill(uint32_t, uint32_t*, size_t);
template void fill(int32_t, int32_t*, size_t);
template void fill(uint64_t, uint64_t*, size_t);
template void fill(int64_t, int64_t*, size_t);
template void fill(float, float*, size_t);
template void fill(double, double*, size_t);
template void fill(Cplx16s, Cplx16s*, size_t);
template void fill(Cplx32s, Cplx32s*, size_t);
template void fill(Cplx64s, Cplx64s*, size_t);
template void fill(Cplx32f, Cplx32f*, size_t);
template void fill(Cplx64f, Cplx64f*, size_t);
