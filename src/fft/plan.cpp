// Sizes of plans, and their set-up.
#include <array>
#include <bit>

#include "core/checks.h"
#include "core/entry.h"
#include "fft/butterfly.h"
#include "fft/fft.h"
#include "fft/plan.h"

namespace {

// --- Sizes. They are part of the interface: callers may have reserved these bytes. They follow rules of their own, and
// plans hold less.

struct Bytes {
    // In 64 bits, since shifts and sums are done before the results are narrowed to int. The bytes
    // lost to alignment and those of the plan itself are not in here; getSize adds them.
    int64_t tables, buffer;
};

// Large transforms are counted level by level: each divides its points into 2^partBits parts, one of which is the next
// level's, and fills a buffer of 2^bufferBits points.
struct Level { int partBits, bufferBits; };
template <class T> constexpr Level levelOf(int order) {
    if (sizeof(T) == 4) return order < 20 ? Level{4, 10} : Level{8, 14};
    return order < 19 ? Level{6, 10} : Level{8, 13};
}

// Counts for a complex transform, so real plans pass order - 1. That can be -1 for a single
// sample, which is why the small orders must return before the shift. Floats of order 6 get 576 +
// 128 = 704 bytes of tables and a buffer of 64 · 8 = 512.
template <class T> constexpr Bytes complexBytes(int order) {
    constexpr int64_t point = 2 * sizeof(T);
    constexpr int firstLarge = fftLimits<T>.firstLargeOrder, bitsOfBlock = sizeof(T) == 4 ? 12 : 10;
    if (order <= smallOrder) return {0, 0};
    int64_t n = int64_t(1) << order;
    if (order < firstLarge) return {roundedUp(point * n + point, 64) + roundedUp(n + 4, 64), point * n};
    Bytes bytes = {order == firstLarge ? roundedUp(n + 4, 64) : (n >> bitsOfBlock) * 4 + (1 << bitsOfBlock) + 64,
                   order == firstLarge ? 0 : 2 * point << bitsOfBlock};
    // Floats of order 28 go through 28 and 20 and stop at 12, adding 4 << 28 and 4 << 20 bytes of
    // tables. The buffer is the largest that one level needs, not their sum, here 8 << 14 = 131072
    // bytes. The points left at the end add a table and a claim to the buffer of their own.
    do {
        const Level level = levelOf<T>(order);
        bytes.tables += (point / 2) << order;
        bytes.buffer = std::max(bytes.buffer, point << level.bufferBits);
        order -= level.partBits;
    } while (order >= firstLarge);
    return {bytes.tables + roundedUp((point << order) + point, 64), std::max(bytes.buffer, point << order)};
}

// Below the limit this is a point for each of n/4 bins, the count that binFactors takes: floats of
// order 20 need 2 MiB per table, while order 21 reports just 8192 + 4096 bytes.
template <class T> constexpr int64_t binBytes(int order) {  // of each of two tables
    int64_t n = int64_t(1) << order;
    if (order < fftLimits<T>.firstComposedBins) return roundedUp(int64_t(sizeof(T)) * n / 2, 64);
    return 8192 + n / (sizeof(T) == 4 ? 512 : 128);
}

template <class T, FftData data>
ZolResult getSize(int order, int flag, int* planSize, int* initSize, int* bufferSize) {
    constexpr bool real = data == FftData::real;
    // The cast turns negative orders into huge ones, so one comparison covers both ends. An order
    // that lies within 30 but above the limit of its type is listed last, after the pointers and
    // the flag.
    if (ZolResult bad = firstError(require(unsigned(order) <= 30, zolErrBadOrder),
                                   pointers(planSize, initSize, bufferSize), require(isFlag(flag), zolErrBadScaleFlag),
                                   require(order <= fftLimits<T>.largestOrder + real, zolErrBadOrder))) return bad;
    int64_t n = int64_t(1) << order;
    Bytes bytes = complexBytes<T>(order - real);
    // These plans must stay without tables: 208 bytes hold the plan and its alignment and nothing
    // else. So no method with tables may take such an order, and the `atOnce` limits in
    // largestOrders must not drop below them.
    bool small = order <= (real ? fftLimits<T>.smallRealOrder : smallOrder);
    *planSize = small ? 208 : int(bytes.tables + (real ? 2 * binBytes<T>(order) : 0) + 256);
    *initSize = order <= 10 ? 0 : int(roundedUp(sizeof(T) * (n / 4 + 1), 64) + 64);
    *bufferSize = bytes.buffer ? int(bytes.buffer + 64) : 0;
    return zolOk;
}

// --- Tables.

// A quarter wave of sines, enough for the plans up to this order.
inline constexpr int circleOrder = 12;
template <class T> constexpr auto quarterWave = [] {
    constexpr int n = 1 << circleOrder;
    // One more than a quarter of the circle, so that both ends, sine 0 and sine 1, can be read:
    // root() looks up i and quarter - i, and either may be the last entry.
    std::array<T, n / 4 + 1> sines{};
    for (int i = 0; i <= n / 4; ++i) sines[i] = T(sineOf(i, n));
    return sines;
}();

// The roots of unity of a circle of 2^order points, from a quarter wave of sines.
template <class T> class Circle {
public:
    // Fills quarter + 1 values of the caller's memory and keeps pointing there, so the memory must
    // last as long as the circle. The tables of a plan receive copies of the roots, hence nothing
    // in a finished plan refers to it.
    Circle(int order, T* memory) : order(order), sines(memory) {
        size_t quarter = size_t(1) << order >> 2;
        double step = std::numbers::pi / (2 * double(quarter));
        // Half of the quarter is enough: the cosine of an angle is the sine of what it lacks to a
        // right angle, so each point fills two entries and no angle exceeds π/4. In the middle
        // both writes meet at the same entry.
        for (size_t i = 0; i <= quarter / 2; ++i) {
            const Cplx64f point = pointAt(i * step);
            memory[i] = T(point.im), memory[quarter - i] = T(point.re);
        }
    }
    constexpr Circle() : order(circleOrder), sines(quarterWave<T>.data()) {}

    // exp(-2πi k/n), n = 2^bits. Without branches, which would be mispredicted half of the time.
    constexpr Point<T> root(size_t k, int bits) const {
        // Moves k to the finer circle, so bits must not exceed order. Whole turns drop out below,
        // and k may be 2^bits or more. On the circle of order 12, root(3, 3) becomes k = 1536: one
        // quarter turn and i = 512, which gives -sines[512] for both parts, about -0.707 - 0.707i.
        k <<= order - bits;
        size_t quarter = size_t(1) << order >> 2, i = k & (quarter - 1), turns = k >> (order - 2) & 3;
        if (turns % 2 == 0) i = quarter - i;
        return {sines[i] * signs[(turns + 1) / 2 % 2], sines[quarter - i] * signs[1 - turns / 2]};
    }

private:
    static constexpr T signs[] = {1, -1};
    int order;
    const T* sines;
};

// What the passes of 2^order points read, for one transform or `width` side by side.
template <class T> PassTables<T> passTables(int order, int width, const Circle<T>& circle, Memory& memory) {
    constexpr size_t V = Vec<T>::lanes;
    // With a single transform the lanes of a register belong to V successive q, and q advances by
    // V. Side by side, the lanes belong to different transforms at the same q and need the same
    // root V times.
    size_t step = width > 1 ? 1 : V;  // from one q of the twiddles to the next; lanes differ by one or not at all
    int first = firstBits(width), columnBits = order - first;
    uint32_t* places = memory.take<uint32_t>(size_t(1) << columnBits);
    // A pass from s to s · radix points has s · (radix - 1) roots, that is s · radix - s. Summed
    // over the passes, everything cancels but the last size less the first.
    T* twiddles = memory.take<T>(2 * V / step * ((size_t(1) << order) - (size_t(1) << first)));
    // Has to come before the loops below, which move `twiddles` along: the tables need its start.
    PassTables<T> tables = {order, {twiddles}, places};

    // Reverses the order of the column's digits, one digit per later pass, above the bits of the
    // first pass. If five bits were split into 3 and 2, column 10111 in binary would have the
    // digits 5 and 3, and its place would be (5 + 3 · 8) << first.
    for (size_t column = 0; column < size_t(1) << columnBits; ++column) {
        size_t place = 0;
        for (int left = columnBits, at = first; left; ) {
            int bits = laterBits(left, width);
            left -= bits;
            place |= (column >> left & ((1 << bits) - 1)) << at;
            at += bits;
        }
        places[column] = uint32_t(place);
    }
    for (int done = first; done < order; ) {
        // Here laterBits sees the same numbers of remaining bits as in the loop for the places, so
        // both get the same radices in the same order. A change to one loop alone would send
        // points to places that the twiddles don't fit.
        int bits = laterBits(order - done, width), radix = 1 << bits;
        size_t s = size_t(1) << done;
        done += bits;
        // The order of these loops is the layout: for each q the factors j = 1 to radix - 1, each
        // as V real parts and then V imaginary ones. j = 0 would be a factor of 1 and has no
        // entry.
        for (size_t q = 0; q < s; q += step)
            for (int j = 1; j < radix; ++j, twiddles += 2 * V)
                for (size_t i = 0; i < V; ++i) {
                    Point<T> w = circle.root(size_t(j) * (q + i % step), done);
                    twiddles[i] = w.re, twiddles[V + i] = w.im;
                }
    }
    return tables;
}

// Unlike the other methods, this one gets the full order for real data too, and keeps the factors
// that join their bins in its own tables instead of in the plan's `bins`.
template <class T, FftData data>
SignalTables<T> signalTables(int order, const Circle<T>& circle, Memory& memory) {
    constexpr int V = Vec<T>::lanes;
    constexpr bool real = data == FftData::real;
    const Matrix m = matrixOfSignals<T, data>(order);
    // For `columns` columns that have the bins of so many rows, rows · columns = 2^bits.
    auto turns = [&](int rows, int columns, int bits) {
        // Column 0 would turn by nothing and is left out, as is k = 0, so a reader must start at k
        // = 1, c = 1. Each entry fills one register, real parts in the lower half and imaginary
        // parts in the upper.
        T *table = memory.take<T>(size_t((rows / 2 - 1) * (columns - 1) * V)), *turn = table;
        for (int k = 1; k < rows / 2; ++k)
            for (int c = 1; c < columns; ++c, turn += V) {
                Point<T> w = circle.root(size_t(c * givenBin(k, rows)), bits);
                std::fill_n(turn, V / 2, w.re), std::fill_n(turn + V / 2, V / 2, w.im);
            }
        return table;
    };
    // The matrix is split twice. With 16 rows, a middle of 8 and 8 columns, the first turns are
    // those of 128 rows by 8 columns on a circle of 2^10, the second those of 16 by 8 on one of
    // 2^7. The sizes are powers of two, so counting trailing zeros gives their logarithms.
    const int rows = m.rows * m.middle;
    SignalTables<T> tables = {};
    tables.turns = turns(rows, m.columns, std::countr_zero(unsigned(m.registers())));
    if (m.middle > 1) tables.middle = turns(m.rows, m.middle, std::countr_zero(unsigned(rows)));
    if constexpr (real) {
        // Stored slot after slot within k, with roots on the circle of all real samples, not on
        // the smaller one of the registers.
        T* factors = memory.take<T>(size_t(rows / 2 * m.columns * factorSize<T>));
        tables.factors = factors;
        auto root = [&](int k) { return circle.root(size_t(k), order); };
        for (int k = 0; k < rows / 2; ++k)
            for (int slot = 0; slot < m.columns; ++slot, factors += factorSize<T>)
                putFactor(factors, joinedBin(k, slot, rows, m.columns), root);
    }
    return tables;
}

// Rows of exp(-2πi ak/n), k = 0 to columns - 1, for a = step, 2 step and so on or from 0 on.
template <class T>
Blocks<const T> powers(size_t from, size_t to, size_t step, size_t columns, int order, const Circle<T>& circle,
                       Memory& memory) {
    // `columns` has to be a multiple of V, as points are written in whole blocks. The result
    // points to row `from`: row a starts (a - from) · columns points further on.
    constexpr size_t V = Vec<T>::lanes;
    T* table = memory.take<T>(2 * (to - from) * columns);
    Blocks<const T> result{table};
    for (size_t a = from; a < to; ++a)
        for (size_t k = 0; k < columns; k += V, table += 2 * V)
            for (size_t i = 0; i < V; ++i) {
                Point<T> w = circle.root(a * step * (k + i), order);
                table[i] = w.re, table[V + i] = w.im;
            }
    return result;
}

template <class T, FftData data>
const SweepTables<T>* sweepTables(int order, const Circle<T>& circle, Memory& memory) {
    // Three sweeps if, with two, `line` columns would not fit the buffer.
    bool three = order >= fftLimits<T>.firstLargeOrder &&
                 int64_t(2 * sizeof(T) * line<T>) << (order + 1) / 2 > complexBytes<T>(order).buffer;
    // Columns of 2048 points are best, if the buffer holds a line of them for transforms in place.
    constexpr int longFrom = sizeof(T) == 4 && data != FftData::split ? 18 : 20;
    // Three sweeps take order / 3 bits for rows and for columns and leave the rest to the groups:
    // order 22 becomes 7, 8 and 7. Two sweeps of order 18 would be 9 and 9, or 11 and 7 where long
    // columns start at 18; then groupBits is 0 and m is 1.
    int rowBits = three ? order / 3 : std::max((order + 1) / 2, order >= longFrom ? 11 : 0);
    int columnBits = three ? rowBits : order - rowBits;
    int groupBits = order - rowBits - columnBits;
    size_t p = size_t(1) << rowBits, m = size_t(1) << groupBits, rows = m << columnBits;
    auto table = [&](size_t from, size_t to, size_t step) { return powers(from, to, step, p, order, circle, memory); };
    // Lies in the plan's memory like the tables it points to. Clearing it matters, because the
    // early return below leaves several members unset.
    SweepTables<T>& tables = *memory.take<SweepTables<T>>(1) = {};
    tables.shape = {rowBits, groupBits, columnBits};
    tables.down = passTables(rowBits, 1, circle, memory);
    tables.across = passTables(columnBits, line<T>, circle, memory);
    // The whole table has one factor per point, so this means up to 512 KiB: order 16 for floats,
    // 15 for doubles. Of the three kinds of data just split ones use sweeps for so few points, and
    // never three of them.
    if (2 * sizeof(T) << order <= 1 << 19) {  // beyond, products cost less than memory
        tables.all = table(0, rows, 1);
        return &tables;
    }
    // Row a is taken apart into a multiple of rows / 4, one of 16 and a rest, and the product of
    // their factors is its own. Of 512 rows, row 300 is 2 · 128 + 2 · 16 + 12. Corners start at
    // row 1, so the multiple 2 is their second row. With three sweeps, p replaces 16.
    tables.corners = table(1, 4, rows / 4);
    tables.fine = table(0, three ? p : 16, 1);
    tables.coarse = three ? table(0, m / 4, p) : table(0, rows / 64, 16);
    if (three) {
        tables.groups = passTables(groupBits, line<T>, circle, memory);
        Point<T>* turns = memory.take<Point<T>>(rows);
        // Rows and columns have equally many bits here, so `rows` is 2^(rowBits + groupBits) and i
        // goes round this circle exactly once.
        for (size_t i = 0; i < rows; ++i) turns[i] = circle.root(i, rowBits + groupBits);
        tables.turns = turns;
    }
    return &tables;
}

// Forward and inverse.
template <class T> void binFactors(int order, const Circle<T>& circle, Memory& memory, BinFactors<T>* bins) {
    size_t count = size_t(1) << order >> 2;
    if (order < fftLimits<T>.firstComposedBins) {
        Point<T>*forward = memory.take<Point<T>>(count), *inverse = memory.take<Point<T>>(count);
        for (size_t i = 0; i < count; ++i) {
            // Entry i belongs to bin i + 1; bin 0 has none. The forward factor is derived from
            // this root, so the root must be stored first.
            inverse[i] = circle.root(i + 1, order);
            forward[i] = binFactor(inverse[i]);
        }
        bins[0] = {forward, nullptr}, bins[1] = {inverse, nullptr};
    } else {
        // Entry i, again for bin i + 1, is fine[i % binsInTable] · coarse[i / binsInTable]: the 1
        // is in the fine table alone. These are plain roots, not passed through binFactor, which
        // is why both directions can share them.
        Point<T>*fine = memory.take<Point<T>>(binsInTable), *coarse = memory.take<Point<T>>(count / binsInTable);
        for (size_t i = 0; i < binsInTable; ++i) fine[i] = circle.root(i + 1, order);
        for (size_t i = 0; i < count / binsInTable; ++i) coarse[i] = circle.root(i * binsInTable, order);
        bins[0] = bins[1] = {fine, coarse};
    }
}

template <class T, FftData data, class Plan>
ZolResult init(Plan** planAddress, int order, int flag, uint8_t* memory, uint8_t* initBuffer) {
    constexpr bool real = data == FftData::real;
    bool orderFits = order >= 0 && order <= fftLimits<T>.largestOrder + real;
    // Failures up to here leave the caller's memory untouched; later ones have already cleared the
    // identity. None of them sets *planAddress.
    if (ZolResult bad = firstError(pointers(planAddress), require(orderFits, zolErrBadOrder), pointers(memory)))
        return bad;
    Plan* plan = aligned64<Plan>(memory);
    plan->id = {};  // whatever stood here before, a failed call leaves no plan
    if (!isFlag(flag)) return zolErrBadScaleFlag;
    // The same limit as in getSize, which reports 0 bytes up to order 10. Orders 11 and 12 ask for
    // the buffer too, although they read their sines from the constant table.
    if (order > 10 && !initBuffer) return zolErrNullPointer;

    // Aligning to 64 can cost up to 63 of the 208 bytes, which leaves 145 for the plan.
    static_assert(sizeof(Plan) <= 208 - 63, "the smallest plans have no room for more");
    *plan = Plan{};
    plan->order = order;
    for (bool inverse : {false, true}) plan->scale[inverse] = scaleOf<T>(flag, inverse, 1 << order);
    plan->bufferBytes = int32_t(complexBytes<T>(order - real).buffer);
    const Method how = methodOf<T, data>(order);
    if (how != Method::atOnce) {
        // The 64 bytes that getSize adds to the size of this buffer are for this alignment.
        Circle<T> circle = order <= circleOrder ? Circle<T>() : Circle<T>(order, aligned64<T>(initBuffer));
        // Tables follow the plan in the same block, and the plan holds their addresses. Copying
        // its bytes elsewhere would leave the copy pointing into the old block.
        Memory tables(plan + 1);
        if (how == Method::signals) plan->signals = signalTables<T, data>(order, circle, tables);
        else if (how == Method::passes) plan->passes = passTables(order - real, 1, circle, tables);
        else plan->sweeps = sweepTables<T, data>(order - real, circle, tables);
        if (real && how != Method::signals) binFactors(order, circle, tables, plan->bins);
    }
    plan->id = identity(planId<T>(data), how == Method::atOnce ? nullptr : plan);
    *planAddress = plan;
    return zolOk;
}

template <class T, FftData data> ZolResult getBufferSize(const FftPlan<T>* plan, int* size) {
    if (ZolResult bad = pointers(plan, size)) return bad;
    // Complex and split plans of one precision have the same layout, so the identity is what tells
    // them apart. It is read after the check for null pointers.
    if (!isKind(planId<T>(data), plan)) return zolErrWrongObject;
    *size = plan->bufferBytes ? plan->bufferBytes + 64 : 0;
    return zolOk;
}

}  // namespace

#define PLAN(size, initialise, bufferSize, Plan, T, data)                                                   \
    ENTRY_WITH_CALLS(ZolResult, size)(int order, int flag, AlgHint, int* pSpecSize, int* pInitBufSize,      \
                                      int* pWorkBufSize) {                                                  \
        return getSize<T, data>(order, flag, pSpecSize, pInitBufSize, pWorkBufSize);                        \
    }                                                                                                       \
    ENTRY_WITH_CALLS(ZolResult, initialise)(Plan** ppPlan, int order, int flag, AlgHint, uint8_t* pSpecMem, \
                                            uint8_t* pInitBuf) {                                            \
        return init<T, data>(ppPlan, order, flag, pSpecMem, pInitBuf);                                      \
    }                                                                                                       \
    ZolResult bufferSize(const Plan* pPlan, int* pSize) { return getBufferSize<T, data>(pPlan, pSize); }
PLAN(zolsFFTGetSize_C_32fc, zolsFFTInit_C_32fc, q5_ownsFFTGetBufSize_C_32fc, FFTPlan_C_32fc, float, FftData::complex)
PLAN(zolsFFTGetSize_C_64fc, zolsFFTInit_C_64fc, q5_ownsFFTGetBufSize_C_64fc, FFTPlan_C_64fc, double, FftData::complex)
PLAN(zolsFFTGetSize_C_32f, zolsFFTInit_C_32f, q5_ownsFFTGetBufSize_C_32f, FFTPlan_C_32f, float, FftData::split)
PLAN(zolsFFTGetSize_C_64f, zolsFFTInit_C_64f, q5_ownsFFTGetBufSize_C_64f, FFTPlan_C_64f, double, FftData::split)
PLAN(zolsFFTGetSize_R_32f, zolsFFTInit_R_32f, q5_ownsFFTGetBufSize_R_32f, FFTPlan_R_32f, float, FftData::real)
PLAN(zolsFFTGetSize_R_64f, zolsFFTInit_R_64f, q5_ownsFFTGetBufSize_R_64f, FFTPlan_R_64f, double, FftData::real)
