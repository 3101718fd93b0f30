/*
 * Writes a small path file, has it drawn as dots with a round number of pixels for the brush, and
 * checks the captured pixels.
 */
#include "spare/skeletons/dotted_contour.h"

#include <fstream>

#include "engine/draw_fixture.h"
#include "strokes/strokes_fixture.h"

namespace ruxi::spare {
namespace {

using DottedContourTest = StrokesTest;

TEST_F(DottedContourTest, APathFileIsDottedAroundItsOrigin) {
    // Straight edges: each handle lies on its anchor.
    std::ofstream(testing::TempDir() + "triangle.txt")
        << "[[[[-100,0],[-100,0],[-100,0]], [[0,-60],[0,-60],[0,-60]], [[60,0],[60,0],[60,0]]]]";
    const Ref<Group> group = create<Group>(500, 500);
    const BaseBrush brush(BrushLook{"default", 10, {1, 0, 0, 1}});
    const Pixels pixels = *captureObject(*createDottedContourByPSD(*group, "triangle.txt", brush));
    const auto alphaAt = [&](int x, int y) {
        return pixelAt(pixels, pixels.width / 2 + x, pixels.height / 2 + y).a;
    };
    int dots = 0;
    // Each step from clear to opaque starts a dot: 6 in 120 pixels, so about 20 apart. This edge
    // exists only because the path is closed from its last anchor to its first.
    for (int x = -70; x < 50; ++x) dots += alphaAt(x, 0) < 0.5 && alphaAt(x + 1, 0) >= 0.5;
    EXPECT_EQ(dots, 6);
    EXPECT_EQ(alphaAt(0, -25), 0);
    EXPECT_EQ(alphaAt(85, 0), 0);
}

}  // namespace
}  // namespace ruxi::spare
