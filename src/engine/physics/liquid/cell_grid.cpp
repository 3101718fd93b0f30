/*
 * Sorts points into cells by counting, then pairs up those that lie close together. findPairs()
 * reads the entries and the cell size that sort() left, so sort() must come first and again after
 * points move. Entries hold copies of the points, which keeps the search within one array.
 */
#include "engine/physics/liquid/cell_grid.h"

#include <numeric>

namespace ruxi::physics::liquid {

void CellGrid::sort(std::span<const Vec2> points, double cellSize) {
    const int count = static_cast<int>(points.size());
    cellSize_ = cellSize;
    starts_.assign(columns * rows + 1, 0);
    cells_.resize(count);
    for (int i = 0; i < count; ++i) {
        cells_[i] = cellAt(lineOf(points[i].x), lineOf(points[i].y));
        ++starts_[cells_[i]];
    }
    // These are the ends of the cells, until each has been filled from the back.
    std::partial_sum(starts_.begin(), starts_.end(), starts_.begin());
    entries_.resize(count);
    // Counts of 2, 0, 1 have become the ends 2, 2, 3; counting down while filling leaves the
    // starts 0, 2, 2. Going backwards keeps the points of a cell in their order.
    for (int i = count - 1; i >= 0; --i) entries_[--starts_[cells_[i]]] = {points[i], i, cells_[i]};
}

void CellGrid::findPairs(std::vector<Pair>& pairs) const {
    const double reachSquared = cellSize_ * cellSize_;
    std::size_t count = 0;
    const auto pairUp = [&](const Entry& entry, std::span<const Entry> others) {
        // Makes room for all candidates beforehand, as the loop writes each pair before it knows
        // whether to keep it.
        if (pairs.size() < count + others.size()) pairs.resize(count + others.size() + entries_.size());
        // Without a branch, which would be mispredicted every other time.
        for (const Entry& other : others) {
            const Vec2 way = other.point - entry.point;
            pairs[count] = {entry.index, other.index};
            count += dot(way, way) < reachSquared;
        }
    };
    for (const Entry& entry : entries_) {
        const int column = entry.cell % columns, row = entry.cell / columns;
        pairUp(entry, {&entry + 1, entries_.data() + starts_[entry.cell + 1]});
        pairUp(entry, entriesOf(cellAt(column + 1, row)));
        // The other four neighbours look at this cell from their side, so no pair comes twice.
        for (int side = -1; side <= 1; ++side) pairUp(entry, entriesOf(cellAt(column + side, row + 1)));
    }
    pairs.resize(count);
}

}  // namespace ruxi::physics::liquid
