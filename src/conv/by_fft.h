// Convolution by FFT, all of it in the caller's buffer: the plan is built at every call.
#pragma once

#include <bit>

#include "core/checks.h"
#include "core/memory.h"
#include "filter/fft_filter.h"

// The least order with 2^order >= n.
constexpr int orderFor(int64_t n) { return int(std::bit_width(uint64_t(n - 1))); }

// A plan with all it needs, and blocks of 2^order samples, one after the other.
template <class T> class FftWorkspace {
public:
    typename Fft<T>::Plan* plan = nullptr;
    uint8_t* work = nullptr;
    T* blocks = nullptr;

    // The buffer's bytes, wherever it begins; 0 if a result other than zolOk says that there can't be one.
    static ZolResult getSize(int order, int blockCount, int* size) {
        FftWorkspace space;
        ZolResult bad = space.layOut(order, blockCount, nullptr);
        *size = bad ? 0 : int(space.bytes);
        return bad;
    }
    ZolResult build(int order, int blockCount, uint8_t* buffer) {
        if (ZolResult bad = firstError(layOut(order, blockCount, buffer), pointers(buffer))) return bad;
        return Fft<T>::init(&plan, order, scaleInvByN, hintNone, planMemory, scratch);
    }

private:
    ZolResult layOut(int order, int blockCount, void* buffer) {
        int planSize, scratchSize, workSize;
        ZolResult bad = Fft<T>::getSize(order, scaleInvByN, hintNone, &planSize, &scratchSize, &workSize);
        if (bad) return bad;
        Memory memory(buffer);
        planMemory = memory.take<uint8_t>(uint64_t(planSize)), scratch = memory.take<uint8_t>(uint64_t(scratchSize));
        work = memory.take<uint8_t>(uint64_t(workSize)), blocks = memory.take<T>(uint64_t(blockCount) << order);
        bytes = memory.taken() + 64;
        return require(bytes <= INT32_MAX, zolErrSizeOverflow);
    }
    uint8_t *planMemory = nullptr, *scratch = nullptr;
    uint64_t bytes = 0;
};

// The blocks that convolve signals of two lengths: a single one for the whole result, or, where one signal is much
// longer, overlapping ones 4 to 8 times as long as the other.
struct ConvolutionBlocks {
    bool overlap;
    int order;
    ConvolutionBlocks(int64_t longer, int64_t shorter)
        : overlap(longer >= 3 * shorter), order(overlap ? orderFor(2 * shorter) + 1 : orderFor(longer + shorter - 1)) {}
};

// y[i] = sum of taps[j] x[from + i - j], n outputs of the whole result. x isn't shorter than the taps, which
// writeTaps(T*) writes down.
template <class T, class WriteTaps>
ZolResult convolveByFft(Signal<T> x, ptrdiff_t taps, WriteTaps writeTaps, ptrdiff_t from, T* y, ptrdiff_t n,
                        uint8_t* buffer) {
    const ConvolutionBlocks blocks(x.length, taps);
    const ptrdiff_t size = ptrdiff_t(1) << blocks.order;
    FftWorkspace<T> space;
    if (ZolResult bad = space.build(blocks.order, 2, buffer)) return bad;
    T *spectrum = space.blocks, *block = spectrum + size;
    writeTaps(spectrum);
    zero(spectrum + taps, size_t(size - taps));
    if (blocks.overlap) FftFilter<T>::turnBack(spectrum, taps, size);
    if (ZolResult bad = Fft<T>::forward(spectrum, spectrum, space.plan, space.work)) return bad;

    FftFilter<T> filter{space.plan, spectrum, size, taps};
    if (blocks.overlap) return filter.run(x, from, y, n, block, space.work);
    if (ZolResult bad = filter.circle(x.read(0, size, block), block, block, space.work)) return bad;
    copy(block + from, y, size_t(n));
    return zolOk;
}
