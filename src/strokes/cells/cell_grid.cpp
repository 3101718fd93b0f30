#include "strokes/cells/cell_grid.h"

#include "engine/display/shape.h"
#include "strokes/cells/grid.h"

namespace ruxi {

namespace {

Grid endlessGrid(const GridInfo& info) {
    return {{info.region.xMin, info.region.yMin}, info.width, info.height};
}

}  // namespace

CellGrid::CellGrid(const GridInfo& info)
    : info_(info),
      rows_(static_cast<int>(std::ceil(info.region.height() / info.height))),
      columns_(static_cast<int>(std::ceil(info.region.width() / info.width))) {}

std::vector<GridCell> CellGrid::cells() const {
    std::vector<GridCell> all;
    for (int id = 1; id <= count(); ++id) all.push_back(*gridInId(id));
    return all;
}

std::optional<GridCell> CellGrid::gridInIdx(int row, int column) const {
    if (row < 1 || row > rows_ || column < 1 || column > columns_) return std::nullopt;
    return GridCell{(row - 1) * columns_ + column, row, column,
                    endlessGrid(info_).getGridPostionInIndex({row, column})};
}

std::optional<GridCell> CellGrid::gridInId(int id) const {
    if (id < 1 || id > count()) return std::nullopt;
    return gridInIdx((id - 1) / columns_ + 1, (id - 1) % columns_ + 1);
}

std::optional<GridCell> CellGrid::gridInPos(Vec2 point) const {
    // A place far outside would not fit an index.
    const Bounds& region = info_.region;
    if (!region.united(Vec2{region.xMax + info_.width, region.yMax + info_.height}).contains(point))
        return std::nullopt;
    const CellIndex index = endlessGrid(info_).getIndexInPostion(point);
    return gridInIdx(index.row, index.column);
}

std::vector<GridCell> CellGrid::getNeighbor(int row, int column, double size) const {
    const int reach = static_cast<int>(size / info_.width) / 2 + 1;
    std::vector<GridCell> block;
    for (const CellIndex index : Grid::getRegion({row, column}, reach))
        if (const auto cell = gridInIdx(index.row, index.column)) block.push_back(*cell);
    return block;
}

void CellGrid::drawLines(Group& group, double lineWidth) const {
    endlessGrid(info_).debugDraw(group, {info_.region.width(), info_.region.height()}, {0, 0, 0, 0.5},
                                 lineWidth);
}

Sectors::Sectors(int count, double reach) {
    for (int ray = 0; ray <= count; ++ray) {
        const double angle = 2 * pi * ray / count;
        rays_.push_back(Vec2{std::cos(angle), std::sin(angle)} * reach);
    }
}

bool Sectors::holds(int sector, Vec2 offset) const {
    constexpr double rounding = 1e-6;  // must not move a point off an edge
    const Vec2 first = rays_[sector], second = rays_[sector + 1];
    return cross(first, offset) > rounding && cross(offset, second) > rounding &&
           cross(second - first, offset - first) > rounding;
}

std::optional<int> Sectors::sectorOf(Vec2 offset) const {
    for (int sector = 0; sector < count(); ++sector)
        if (holds(sector, offset)) return sector;
    return std::nullopt;
}

bool Sectors::isOpen(int sector, const GridCell& cell, std::span<const GridCell> cells) const {
    const Bounds box = Bounds{}.united(rays_[sector]).united(rays_[sector + 1]);
    bool isAnyOutside = false;
    for (const GridCell& other : cells) {
        const Vec2 offset = other.centre - cell.centre;
        if (!box.contains(offset))
            isAnyOutside = true;
        else if (holds(sector, offset))
            return false;
    }
    return isAnyOutside;
}

}  // namespace ruxi
