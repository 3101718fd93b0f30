#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/geometry.h"

namespace ruxi::physics::liquid {

// Finds the points near a place. The grid wraps around, so its cost doesn't depend on how far the points
// are scattered; in return the caller may be handed some that lie far away.
class CellGrid {
  public:
    struct Pair {
        std::int32_t first, second;
    };

    void sort(std::span<const Vec2> points, double cellSize);
    // All pairs of the sorted points that are less than a cell's size apart, each once.
    void findPairs(std::vector<Pair>& pairs) const;

    // Calls `visit` with the index of every point in a box, at most once each.
    template <class Visit>
    void forEachIn(const Bounds& box, Visit visit) const {
        const int left = lineOf(box.xMin), right = std::min(lineOf(box.xMax), left + columns - 1);
        const int top = lineOf(box.yMin), bottom = std::min(lineOf(box.yMax), top + rows - 1);
        for (int row = top; row <= bottom; ++row)
            for (int column = left; column <= right; ++column)
                for (const Entry& entry : entriesOf(cellAt(column, row)))
                    if (box.contains(entry.point)) visit(entry.index);
    }

  private:
    static constexpr int columns = 128, rows = 64;
    struct Entry {
        Vec2 point;
        std::int32_t index, cell;
    };

    int lineOf(double coordinate) const { return static_cast<int>(std::floor(coordinate / cellSize_)); }
    static int cellAt(int column, int row) { return (row & (rows - 1)) * columns + (column & (columns - 1)); }
    std::span<const Entry> entriesOf(int cell) const {
        return {entries_.data() + starts_[cell], entries_.data() + starts_[cell + 1]};
    }

    double cellSize_ = 1;
    std::vector<Entry> entries_;  // by cell
    std::vector<std::int32_t> starts_, cells_;
};

}  // namespace ruxi::physics::liquid
