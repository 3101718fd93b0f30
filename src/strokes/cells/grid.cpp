#include "strokes/cells/grid.h"

#include <charconv>

#include "engine/display/shape.h"

namespace ruxi {

CellIndex Grid::getIndexInPostion(Vec2 point) const {
    return {static_cast<int>(std::ceil((point.y - centre.y) / gridH)),
            static_cast<int>(std::ceil((point.x - centre.x) / gridW))};
}

Vec2 Grid::getGridPostionInIndex(CellIndex cell) const {
    return centre + Vec2{(cell.column - 0.5) * gridW, (cell.row - 0.5) * gridH};
}

void Grid::debugDraw(Group& parent, Vec2 size, const Colour& colour, double lineWidth) const {
    const auto addLine = [&](Vec2 from, Vec2 to) {
        createIn<Line>(parent, {centre + from, centre + to}, lineWidth)->setFillColor(colour);
    };
    const CellIndex last = getIndexInPostion(centre + size);
    for (int row = 0; row <= last.row; ++row) addLine({0, row * gridH}, {size.x, row * gridH});
    for (int column = 0; column <= last.column; ++column)
        addLine({column * gridW, 0}, {column * gridW, size.y});
}

std::string Grid::getIdInIndex(CellIndex cell) {
    return std::to_string(cell.row) + "," + std::to_string(cell.column);
}

CellIndex Grid::getIndexInId(std::string_view id) {
    CellIndex cell;
    const char* const end = id.data() + id.size();
    const char* const comma = std::from_chars(id.data(), end, cell.row).ptr;
    if (comma != end) std::from_chars(comma + 1, end, cell.column);
    return cell;
}

std::vector<CellIndex> Grid::getRegion(CellIndex cell, int radius) {
    std::vector<CellIndex> square;
    square.reserve((2 * radius + 1) * (2 * radius + 1));
    for (int row = cell.row - radius; row <= cell.row + radius; ++row)
        for (int column = cell.column - radius; column <= cell.column + radius; ++column)
            square.push_back({row, column});
    return square;
}

CellSet Grid::spread(const CellSet& cells, int radius) {
    const std::vector<CellIndex> steps = getRegion({}, radius);
    CellSet wider;
    for (const CellIndex cell : cells)
        for (const CellIndex step : steps) wider.insert({cell.row + step.row, cell.column + step.column});
    return wider;
}

}  // namespace ruxi
