#include "strokes/cells/painted_cells.h"

#include <algorithm>

namespace ruxi {

namespace {

constexpr int sectorCount = 10;

struct Step {
    int down, across;
};

// For each sector, the steps to the nearby cells in it.
std::vector<std::vector<Step>> nearSteps(const Sectors& sectors, const GridInfo& info) {
    constexpr int near = 2;
    std::vector<std::vector<Step>> steps(sectors.count());
    for (int down = -near; down <= near; ++down)
        for (int across = -near; across <= near; ++across)
            if (const auto sector = sectors.sectorOf({across * info.width, down * info.height}))
                steps[*sector].push_back({down, across});
    return steps;
}

}  // namespace

std::vector<GridCell> PaintedCells::painted() const {
    std::vector<GridCell> cells;
    for (int id = 1; id <= grid_.count(); ++id)
        if (isPainted_[id]) cells.push_back(*grid_.gridInId(id));
    return cells;
}

void PaintedCells::mark(Vec2 point) {
    if (const auto cell = grid_.gridInPos(point)) isPainted_[cell->id] = true;
}

void PaintedCells::erase(Vec2 point, double brushSize) {
    const auto cell = grid_.gridInPos(point);
    if (!cell || !isPainted_[cell->id]) return;
    for (const GridCell& near : grid_.getNeighbor(cell->row, cell->column, brushSize))
        isPainted_[near.id] = false;
}

std::vector<GridCell> PaintedCells::rim(double reach, const std::function<bool(Vec2)>& counts) const {
    std::vector<GridCell> candidates = painted();
    if (counts) std::erase_if(candidates, [&counts](const GridCell& cell) { return !counts(cell.centre); });
    std::vector<char> isCandidate(isPainted_.size());
    for (const GridCell& cell : candidates) isCandidate[cell.id] = true;

    // Most sectors are closed by a neighbour; only the others need a look at every cell.
    const Sectors sectors(sectorCount, reach);
    const auto steps = nearSteps(sectors, grid_.gridInfo());
    const auto isClosedNearby = [&](int sector, const GridCell& cell) {
        for (const Step& step : steps[sector])
            if (const auto near = grid_.gridInIdx(cell.row + step.down, cell.column + step.across))
                if (isCandidate[near->id]) return true;
        return false;
    };
    const auto isOnRim = [&](const GridCell& cell) {
        for (int sector = 0; sector < sectorCount; ++sector)
            if (!isClosedNearby(sector, cell) && sectors.isOpen(sector, cell, candidates)) return true;
        return false;
    };
    std::vector<GridCell> cells;
    std::ranges::copy_if(candidates, std::back_inserter(cells), isOnRim);
    return cells;
}

}  // namespace ruxi
