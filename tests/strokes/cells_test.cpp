#include <gtest/gtest.h>

#include "engine/display/group.h"
#include "strokes/cells/painted_cells.h"
#include "strokes/line/round_line.h"

namespace ruxi {

namespace {

const GridInfo info{{-500, -350, 550, 350}, 100, 100};

// Rows of "#" for painted cells, divided by "/".
PaintedCells cellsOf(const std::string& picture) {
    PaintedCells cells({{0, 0, 1000, 1000}, 50, 50});
    Vec2 place{25, 25};
    for (const char sign : picture) {
        if (sign == '#') cells.mark(place);
        place = sign == '/' ? Vec2{25, place.y + 50} : place + Vec2{50, 0};
    }
    return cells;
}

TEST(CellGridTest, ACellOwnsItsLowerAndRightEdges) {
    const CellGrid grid(info);
    EXPECT_EQ(grid.columns(), 11);
    EXPECT_EQ(grid.gridInId(14), (GridCell{14, 2, 3, {-250, -200}}));
    EXPECT_FALSE(grid.gridInId(78));
    EXPECT_FALSE(grid.gridInPos({-500, -350}));
    EXPECT_EQ(grid.gridInPos({-400, -250})->id, 1);
    EXPECT_EQ(grid.gridInPos({-399.5, -349.5})->id, 2);
    EXPECT_EQ(grid.getNeighbor(1, 1, 0).size(), 4u);
    EXPECT_EQ(grid.getNeighbor(4, 4, 250).size(), 25u);
}

TEST(CellGridTest, ItsLinesStopAtTheEdgesOfTheRegion) {
    const Ref<Group> lines = create<Group>();
    CellGrid(GridInfo{{10, 10, 130, 110}}).drawLines(*lines, 0);
    EXPECT_EQ(lines->count(), 3 + 4);
    EXPECT_EQ(lines->child(2)->contentBounds(), (Bounds{10, 110, 130, 110}));
    EXPECT_EQ(lines->child(6)->contentBounds(), (Bounds{160, 10, 160, 110}));
    lines->removeSelf();
}

TEST(CellGridTest, SectorsTurnClockwiseAndOwnNoEdge) {
    const Sectors sectors(10, 1536);
    const std::pair<Vec2, std::optional<int>> cases[] = {{{100, 10}, 0}, {{10, 100}, 2}, {{-100, -10}, 5},
                                                         {{0, -100}, 7}, {{100, 0}, {}}, {{2000, 10}, {}}};
    for (const auto& [point, sector] : cases)
        EXPECT_EQ(sectors.sectorOf(point), sector) << point.x << "," << point.y;
}

TEST(PaintedCellsTest, TheRimIsWhatHasAnOpenDirection) {
    const std::pair<std::string, std::string> cases[] = {
        {"#", ""},
        {"##", "##"},
        {"###/#.#/###", "###/#.#/###"},
        {"#####/#####/#####/#####/#####", "#####/##.##/##.##/##.##/#####"},
        {"########/########/########/########/########/########",
         "########/##....##/##....##/##....##/##....##/########"}};
    for (const auto& [painted, rim] : cases)
        EXPECT_EQ(cellsOf(painted).rim(1536), cellsOf(rim).painted()) << painted;
    EXPECT_EQ(cellsOf("####").rim(1536, [](Vec2 centre) { return centre.x < 100; }), cellsOf("##").painted());
}

TEST(PaintedCellsTest, TheEraserClearsOnlyFromAPaintedCell) {
    PaintedCells cells = cellsOf(".#####");
    cells.erase({25, 25}, 125);
    EXPECT_EQ(cells.painted().size(), 5u);
    cells.erase({75, 25}, 125);
    EXPECT_EQ(cells.painted(), cellsOf("....##").painted());
}

TEST(RoundLineTest, SmallMovesAddUpAndACurveRunsToTheMidpoint) {
    RoundLine line({0, 0});
    EXPECT_TRUE(line.moveTo({3, 3}, 30).empty());
    const std::vector<Vec2> places = line.moveTo({40, 0}, 30);
    ASSERT_EQ(places.size(), 6u);  // five steps, and one beyond
    EXPECT_NEAR(places[4].x, 20, 1e-9);
}

}  // namespace

}  // namespace ruxi
