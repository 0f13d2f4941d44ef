// Runs of bits, copied between any places within bytes.
#include "core/checks.h"
#include "core/copy.h"
#include "core/entry.h"

namespace {

// The two ways to count bits: `forward` brings those from number `count` on to the front, `back` is
// its opposite.
struct FromLowest {
    template <class B> static B forward(B bits, int count) { return bits >> count; }
    template <class B> static B back(B bits, int count) { return bits << count; }
};
struct FromHighest {
    template <class B> static B forward(B bits, int count) { return bits << count; }
    template <class B> static B back(B bits, int count) { return bits >> count; }
};

template <class Order> ZolResult copyBits(const uint8_t* src, int srcOffset, uint8_t* dst, int dstOffset, int len) {
    ZolResult offsets = require(srcOffset >= 0 && dstOffset >= 0, zolErrBadLength);
    if (ZolResult bad = firstError(pointers(src, dst), length(len), offsets)) return bad;
    int from = srcOffset % 8, to = dstOffset % 8;

    // Up to 8 bits, all into one byte. Only bytes that hold bits of the run are read.
    auto few = [&](int count) {
        uint8_t bits = Order::forward(*src, from), mask = Order::back(Order::forward(uint8_t(0xFF), 8 - count), to);
        if (from + count > 8) bits |= Order::back(src[1], 8 - from);
        *dst = uint8_t((*dst & ~mask) | (Order::back(bits, to) & mask));
        src += (from + count) / 8, from = (from + count) % 8;
        dst += (to + count) / 8, to = (to + count) % 8;
        len -= count;
    };
    if (to) few(std::min(len, 8 - to));
    size_t bytes = size_t(len) / 8;
    if (from == 0) {
        copy(src, dst, bytes);
    } else {
        eachVec(bytes, [from](Vec<uint8_t> x, Vec<uint8_t> next) {
            return Order::forward(x, from) | Order::back(next, 8 - from);
        }, dst, src, src + 1);
    }
    src += bytes, dst += bytes;
    if (len % 8) few(len % 8);
    return zolOk;
}

}  // namespace

#define COPY_BITS(name, Order) \
    ENTRY(ZolResult, name)(const uint8_t* pSrc, int srcBitOffset, uint8_t* pDst, int dstBitOffset, int len) { \
        return copyBits<Order>(pSrc, srcBitOffset, pDst, dstBitOffset, len); \
    }
COPY_BITS(zolsCopyBE_1u, FromLowest)
COPY_BITS(zolsCopyLE_1u, FromHighest)
