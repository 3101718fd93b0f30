/*
 * Checks shapes by the points they contain and by the pixels they leave: widened touch areas,
 * paint on a mesh, recorded strokes, and animations put together from listed frames. Positions
 * depend on where each object stands, so the expected numbers are on the stage or inside the
 * captured picture, not in the object's own units.
 */
#include "engine/draw_fixture.h"
#include "engine/files/file.h"
#include "lib/ui_fixture.h"
#include "skeleton/data/skeleton_json.h"
#include "skeleton/pose/skeleton.h"
#include "spare/graphics/poly_tools.h"
#include "spare/skeletons/frame_list.h"
#include "spare/strokes/mesh_canvas.h"
#include "strokes/drawing/record_data_mesh.h"

namespace ruxi::spare {
namespace {

using SpareShapesTest = UiTest;

TEST_F(SpareShapesTest, ATouchAreaGrowsByStripsAlongItsEdges) {
    const Ref<Group> target = create<Group>(500, 500);
    const Poly box = Poly::createByWH(200, 200, target);
    // A negative amount widens. The box reaches 100 from its centre and the strips 30 further, so
    // 125 is inside and 135 is not.
    const ExtraTouchArea wider = createExtraTouchArea(box, target, -30);
    for (const Vec2 way : {Vec2{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
        EXPECT_TRUE(wider.contains(Vec2{500, 500} + way * 125));
        EXPECT_FALSE(wider.contains(Vec2{500, 500} + way * 135));
    }
    EXPECT_FALSE(createExtraTouchArea(box, target, 30).contains({625, 500}));
    // Without an amount there are no strips, just the box.
    EXPECT_EQ(createExtraTouchArea(box, target, 0).arrays.size(), 1u);

    const Ref<Group> dots = debugDraw(box), area = debugDrawMesh(box);
    EXPECT_EQ(area->contentBounds(), (Bounds{400, 400, 600, 600}));
    engine.advance(120);
    // The dots appear one after another, while the filled area removes itself after some time.
    EXPECT_TRUE(dots->child(1)->isVisible && !dots->child(2)->isVisible);
    engine.advance(5000);
    EXPECT_TRUE(area->isRemoved());
}

TEST_F(SpareShapesTest, APaintingBendsWithItsMesh) {
    const Ref<MeshCanvas> canvas = create<MeshCanvas>(
        200, 200, std::vector<MeshVertex>{{0, 0, 0, 0}, {200, 0, 1, 0}, {200, 200, 1, 1}, {0, 200, 0, 1}},
        convertToMesh(Poly::createByWH(1, 1, nullptr)).indices);
    canvas->translate(500, 500);
    canvas->setBrush(std::make_shared<BaseBrush>(BrushLook{"default", 40, {1, 0, 0, 1}}));
    // Lands 150 from the left edge, three quarters of the width. Once the right edge is pulled out
    // to 400, the same paint must show at 0.75 * 400 = 300, and 150 must be empty.
    tap({550, 500});
    canvas->mesh().setVertex(1, {400, 0, 1, 0});
    canvas->mesh().setVertex(2, {400, 200, 1, 1});
    const Pixels pixels = *captureObject(*canvas);
    expectColour(pixelAt(pixels, 300, 100), {1, 0, 0, 1});
    EXPECT_EQ(pixelAt(pixels, 150, 100).a, 0);
}

TEST_F(SpareShapesTest, APartIsSketchedWithOnePenOutlinesOverColours) {
    const Ref<RecordDataMesh> part = create<RecordDataMesh>("part.json", Folder::temporary);
    // A missing file is no error and gives an empty part.
    EXPECT_EQ(part->count(), 0);
    ASSERT_TRUE(writeFile("sketch.json",
                          R"({"offset":[12,-8],"bounds":{"xMin":-92,"xMax":92,"yMin":-92,"yMax":92},
        "outline":[[{"s":6,"c":[0,0,1,1],"p":[0,-80,0,-40,0,40,0,80]}]],
        "color":[[{"s":40,"c":[1,0,0,1],"p":[-80,0,-40,0,40,0,80,0]}]]})",
                          Folder::temporary));
    const Ref<RecordDataMesh> sketched = create<RecordDataMesh>("sketch.json", Folder::temporary);
    sketched->createMesh();
    // The recorded offset is taken away, so the origin lies at its opposite.
    EXPECT_EQ(sketched->localToContent({}), Vec2(-12, 8));
    const Pixels pixels = *captureObject(*sketched);
    // Where the strokes cross, the outline is on top. The colour stroke was recorded with a width
    // of 40, yet it has already ended at 113, only 8 below a red pixel.
    expectColour(pixelAt(pixels, 105, 100), {0, 0, 1, 1});
    expectColour(pixelAt(pixels, 130, 105), {1, 0, 0, 1});
    EXPECT_EQ(pixelAt(pixels, 130, 113).a, 0);
}

TEST(FrameListTest, KeysOfAddedAnimationsMakeANewOne) {
    const auto file = SkeletonJson().readSkeletonData(R"({
        "bones":[{"name":"root"},{"name":"pupil","parent":"root"}],
        "slots":[{"name":"lid","bone":"root"}], "skins":{"default":{"lid":{"shut":{}}}}, "events":{"blink":{}},
        "animations":{"look-up":{
            "bones":{"root":{"translate":[{"x":1},{"time":5,"x":3}]},
                     "pupil":{"translate":[{"x":2},{"time":5,"x":95}]}},
            "slots":{"lid":{"attachment":[{},{"time":5,"name":"shut"}]}},
            "events":[{"time":2,"name":"blink"}]}}})");
    const auto data = std::make_shared<SkeletonData>(file->clone());
    // The list is not in order of time, and its last two entries name no key that exists, so the
    // animation ends shortly before the second key's full second.
    const std::vector<ListedFrame> frames{
        {30, "look-up-2", {10, 4}}, {0, "look-up"}, {60, "look-up-3"}, {90, "nod"}};
    // Nothing can be found before the animation is added, which gives an empty result and no
    // error.
    EXPECT_TRUE(generateAnimation(*data, "made", frames)->timelines.empty());

    data->addAnimation(file->findAnimation("look-up"));
    const auto made =
        generateAnimation(*data, "made", frames, {.flipX = true, .tether = {{1, {10, 30}, {5, 0}}}});
    EXPECT_EQ(data->findAnimation("made"), made);
    EXPECT_FALSE(file->findAnimation("made"));
    EXPECT_DOUBLE_EQ(made->duration, 0.999);
    EXPECT_EQ(made->getTimelines(TimelineType::translate).size(), 2u);
    ASSERT_EQ(made->events.size(), 1u);
    // The event at 2 lies between the two keys and moves to the time of the first.
    EXPECT_EQ(made->events[0].time, 0);

    Skeleton skeleton(data);
    std::vector<Event> fired;
    // Runs from the middle over the end to the middle of the next round, so the event at 0 is
    // passed once.
    made->apply(skeleton, made->duration * 0.5, made->duration * 1.5, true, &fired);
    EXPECT_EQ(fired.size(), 1u);
    // Halfway between the flipped keys: the first is -1, the second -(3 + 10) with its offset. The
    // y goes from 0 to 4 and is not flipped.
    EXPECT_NEAR(skeleton.bones[0].pose.x, (-1 - 13) / 2.0, 1e-9);
    EXPECT_NEAR(skeleton.bones[0].pose.y, 2, 1e-9);
    EXPECT_NEAR(skeleton.bones[1].pose.x, (-12 - 25) / 2.0, 1e-9);
    EXPECT_FALSE(skeleton.slots[0].attachment);
    // Reversed, the animation begins with its last key, where the lid is shut.
    reversed(*made)->apply(skeleton, 0, 0, false);
    EXPECT_EQ(skeleton.slots[0].attachment, data->getAttachment("lid", "shut"));
}

}  // namespace
}  // namespace ruxi::spare
