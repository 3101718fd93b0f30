/*
 * Checks small helpers one by one, mostly with results that can be worked out by hand. The first
 * half needs no stage: signals chosen by pattern, a layered tree, lists, text fields and plane
 * geometry. The second half builds objects on the stage of UiTest and checks where they end up
 * after dragging, loading, scaling or measuring across nested groups.
 */
#include "engine/display/capture.h"
#include "engine/files/file.h"
#include "lib/graphics/pictures.h"
#include "lib/system/screen.h"
#include "lib/ui_fixture.h"
#include "spare/helpers/fields.h"
#include "spare/helpers/images.h"
#include "spare/helpers/lists.h"
#include "spare/helpers/objects.h"
#include "spare/helpers/plane.h"
#include "spare/helpers/signal_patterns.h"
#include "spare/helpers/tree.h"
#include "spare/touch/mtouch_dragger.h"

namespace ruxi::spare {
namespace {

TEST(SignalHubTest, APatternReachesTheNamesThatContainAMatch) {
    SignalHub hub;
    std::string heard;
    const int owner = 0;
    // The owner's address is what identifies these listeners later; its value does not matter.
    for (const std::string name : {"door_open", "door_shut", "trapdoor"})
        hub[name].add([name, &heard](const Values&) { heard += name + " "; }, &owner);
    hub["door_shut"].add([&heard](const Values&) { heard += "bang "; });
    const auto emit = [&](const std::string& pattern) {
        heard.clear();
        emit_pattern(hub, pattern);
        return heard;
    };
    EXPECT_EQ(emit("^door"), "door_open door_shut bang ");
    // Only listeners added with this owner go. The one that says bang was added without an owner
    // and stays.
    remove_pattern(hub, "shut", &owner);
    EXPECT_EQ(emit("door"), "door_open bang trapdoor ");
    // Clearing asks for no owner, so both names with an underscore fall silent.
    clear_pattern(hub, "_");
    EXPECT_EQ(emit("door"), "trapdoor ");
}

struct Limb {
    std::string name, parent;
};
using Limbs = Tree<Limb>;

// In layer order, each name followed by that of its parent.
std::string shapeOf(const Limbs& tree) {
    std::string shape;
    // The parent is an index into the same list, not the name kept in the limb.
    for (const auto& [limb, parent] : tree.nodes())
        shape += limb.name + (parent == Limbs::noParent ? "" : tree.nodes()[parent].data.name) + " ";
    return shape;
}

TEST(SpareHelpersTest, ATreeKeepsItsLayersWhenPartsAreExchanged) {
    // Given branch by branch, the limbs are stored by layers, so D moves behind C. The order by
    // branches remains available from preorder.
    Limbs tree({{"A", ""}, {"B", "A"}, {"D", "B"}, {"C", "A"}, {"E", "C"}});
    EXPECT_EQ(shapeOf(tree), "A BA CA DB EC ");
    EXPECT_EQ(tree.preorder()[2].name, "D");
    // Looked up anew for each step, because every exchange can shift the indices.
    const auto at = [&](const char* name) {
        return tree.find([&](const Limb& limb) { return limb.name == name; }).value();
    };
    // The removed branch comes back as a tree of its own, with C as root. X hangs below A, where C
    // was, though its own record names C; it also comes before B.
    const Limbs old = tree.replaceSubTree(at("C"), Limbs({{"X", "C"}, {"Y", "X"}}));
    EXPECT_EQ(shapeOf(old), "C EC ");
    EXPECT_EQ(shapeOf(tree), "A XA BA YX DB ");
    // B has only one child, so the position 7 means behind the last one.
    tree.insertSubTree(at("B"), 7, old);
    EXPECT_EQ(shapeOf(tree), "A XA BA YX DB CB EC ");
    // The root cannot be exchanged: the result is empty and the tree stays as it was.
    EXPECT_EQ(shapeOf(tree.replaceSubTree(at("A"), old)), "");
    // Only the node's data changes. D and C stay below it, now under the name Z.
    tree.assign(at("B"), {"Z", "A"});
    EXPECT_EQ(shapeOf(tree), "A XA ZA YX DZ CZ EC ");
}

TEST(SpareHelpersTest, ListsAndFields) {
    // Starts at index 2 and takes five items, beginning again at the front after the last.
    EXPECT_EQ(wraprange<int>({1, 2, 3}, 2, 5), (std::vector{3, 1, 2, 3, 1}));
    // The 3 is dropped, since it cannot fill a record of two keys.
    EXPECT_EQ(packRecords<int>({1, 2, 3}, {"x", "y"}),
              (std::vector<std::map<std::string, int>>{{{"x", 1}, {"y", 2}}}));
    // A count beyond the end gives the fields there are, and a leading separator makes no empty
    // field.
    EXPECT_EQ(getFields("a b c d", ' ', 1, 8), "b c d");
    EXPECT_EQ(getFields(" a b", ' ', 0, 0), "a");
    EXPECT_EQ(getFields("a b", ' ', 2), "");
    EXPECT_EQ(setField("a b c", ' ', 1, "x"), "a x c");
    Toggler<char> toggler{'a', 'b'};
    EXPECT_EQ(toggler.toggle(), 'a');
    EXPECT_EQ(toggler.toggle(), 'b');
    EXPECT_EQ(concatPairs({{"a", "1"}, {"b", "2"}}), "a=1, b=2");
    // Names become lower case, the entry with the number of tags is left out, and none moves from
    // 0 to that number.
    EXPECT_EQ(getTagArray({{"NONE", 0}, {"Ground", 1}, {"NUMBER_OF_TAGS", 2}}),
              (std::map<int, std::string>{{1, "ground"}, {2, "none"}}));
}

TEST(SpareHelpersTest, AnglesFiguresAndBoxes) {
    // Full turns are removed until the angle lies within half a turn; 540 becomes 180, not -180.
    for (const auto& [angle, folded] : {std::pair{190, -170}, {-190, 170}, {540, 180}, {-720, 0}})
        EXPECT_EQ(angleTranslate(angle), folded);
    EXPECT_NEAR(angleAtVectors({5, 5}, {6, 5}, {0, 0}, {-1, 1}), 135, 1e-9);
    // The flag is also true for a value that lies exactly on the limit.
    EXPECT_EQ(clamp2(10, 0, 10), (Clamped{10, true}));
    EXPECT_EQ(clamp2(-1, 0, 10), (Clamped{0, true}));
    EXPECT_EQ(clamp2(3, 0, 10), (Clamped{3, false}));
    // The size is the cross product with its sign turned: -(10 * -2) = 20. The second point gives
    // -0.1, which becomes -1 and not 0, so a point close to the line still has a side.
    EXPECT_EQ(judgePointSide({0, 0}, {10, 0}, {3, -2}), 20);
    EXPECT_EQ(judgePointSide({0, 0}, {10, 0}, {3, 0.01}), -1);
    // The edges cross at (5, 5). The point (5, 1) lies between the two wings, within the outer box
    // but outside the figure.
    const std::vector<Vec2> bowTie = {{0, 0}, {10, 10}, {10, 0}, {0, 10}};
    EXPECT_TRUE(isPointInPolygon({1, 5}, bowTie));
    EXPECT_FALSE(isPointInPolygon({5, 1}, bowTie));
    // Clockwise is meant with y pointing up, and the repeated first point does no harm.
    EXPECT_TRUE(isClockwise(std::vector<Vec2>{{0, 0}, {0, 5}, {5, 5}, {0, 0}}));
    EXPECT_EQ(segmentsIntersection({{5, -5}, {5, 20}}, {{2, 0}, {12, 10}}), Vec2(5, 3));
    // Segments that overlap along one line have no single point to return.
    EXPECT_FALSE(segmentsIntersection({{0, 0}, {10, 0}}, {{5, 0}, {20, 0}}));
    EXPECT_LT(distance(applyRectangleShape({4, 2}, {10, 10}, 90)[0], {11, 8}), 1e-9);
    // The box reaches 2 into the other from the right, the shortest way out, so its centre moves
    // from (10, 4) to (12, 4).
    EXPECT_EQ(rejectBB({8, 2, 12, 6}, {0, 0, 10, 10}), Vec2(12, 4));
    // Two samples are taken at 0 and 0.5; the end point is not included.
    EXPECT_EQ(sampleBezier({{0, 0}, {4, 8}, {8, 0}}, 2), (std::vector<Vec2>{{0, 0}, {4, 4}}));
}

using SpareObjectsTest = UiTest;

TEST_F(SpareObjectsTest, AllFingersDragASmallPictureAlsoFromBesideIt) {
    const Ref<Group> table = create<Group>(500, 500);
    table->scale(2, 2);
    int ends = 0;
    const std::string small = "assets/images/logo/logo.png";
    const Ref<DisplayObject> toy = newImageButton<MTouchDragger>(*table, small, {.onEnded = [&] { ++ends; }});
    // Guards the first press: 82 from the centre is beside the picture only if its half height is
    // below 80.
    ASSERT_LT(recordedSize(small)->height, 160);
    press(1, {500, 500 + 2 * 82});
    press(2, {500, 500});
    moveBy(1, 100, 0);
    moveBy(2, 40, 600);
    lift(1);
    touches().cancel(2);
    // The moves add up to (140, 600), which is (70, 300) inside the table scaled by 2. A cancelled
    // touch counts as an end like a lifted one.
    EXPECT_EQ(Vec2(toy->x, toy->y), Vec2(70, 300));
    EXPECT_EQ(ends, 2);
}

TEST_F(SpareObjectsTest, PicturesComeOutOfSheetsAndGoIntoFiles) {
    const std::string sheet = "assets/images/sprite/pasters/deco";
    const SheetFile file = readSheetFile(sheet).value();
    const auto& [name, index] = *file.frameIndex.rbegin();
    for (const char* ending : {".png", ".json"})
        EXPECT_EQ(createImageFrame(stage(), name, sheet + ending)->width(), file.frames[index].width);
    EXPECT_THROW(createImageFrame(stage(), "no such frame", sheet), ProgramError);

    const Ref<Image> background = addFullScreenBackground(stage(), "assets/images/buttons/back.png");
    EXPECT_EQ(background->contentBounds(), screen().bounds());

    const std::string picture = "assets/images/buttons/back.png";
    ASSERT_TRUE(copyResourceImageFile(picture, "copy.png"));
    EXPECT_EQ(decodePicture(readFile("copy.png").value())->width, recordedSize(picture)->width);
}

TEST_F(SpareObjectsTest, ObjectsArriveOneByOneAndAFailedBuildLeavesNothing) {
    const Ref<Group> row = create<Group>();
    const ObjectMaker maker = [&] { return createIn<Rect>(*row, 0, -row->count(), 10, 10); };
    {
        // The context ends after 150 with the third object still to come, and waiting longer must
        // not bring it. The two alphas still differ later, so the appearing is not completed
        // either.
        Context context;
        delayLoad(context, {maker, maker, maker});
        engine.advance(150);
    }
    engine.advance(500);
    ASSERT_EQ(row->count(), 2);
    EXPECT_GT(row->child(0)->alpha, row->child(1)->alpha);
    sortChildren(*row, [](const DisplayObject& one, const DisplayObject& other) { return one.y < other.y; });
    EXPECT_EQ(row->child(0)->y, -1);

    const int count = stage().count();
    // The group made before the failure must be gone again, along with the error.
    EXPECT_FALSE(trycallDisplayFunction([] {
        create<Group>();
        create<Image>("missing.png");
    }));
    EXPECT_EQ(stage().count(), count);
}

TEST_F(SpareObjectsTest, OneObjectIsMeasuredInTheFrameOfAnother) {
    const Ref<Group> frame = create<Group>(), inner = createIn<Group>(*frame);
    frame->scale(2, 4);
    frame->rotate(30);
    inner->scale(1, -0.5);
    inner->rotate(15);
    const Ref<Rect> other = create<Rect>(0, 0, 10, 10);
    // The result is the second object's value relative to the first: 0 - (30 + 15) = -45, and for
    // scales 1 / 2 and 1 / -2.
    EXPECT_EQ(getLocalRotation(*inner, *other), -45);
    EXPECT_EQ(getLocalRotation(*inner, *inner->parent()), -15);
    EXPECT_EQ(getLocalScale(*inner, *other), Vec2(0.5, -0.5));
    EXPECT_EQ(getLocalScale(*other, *inner), Vec2(2, -2));
    frame->x = 100;
    inner->y = 10;
    // Positions are simply added up; the frame's scale and rotation are not applied.
    EXPECT_EQ(getOffsetFromParent(*inner), Vec2(100, 10));

    const Ref<Group> table = create<Group>(100, 50);
    table->scale(2, 2);
    const Ref<Rect> box = createIn<Rect>(*table, 5, 0, 10, 40);
    box->scale(1, 2);
    // The distance on the stage is (4, 20), divided by the box's own scale of (1, 2) but not by
    // the table's.
    EXPECT_EQ(getRelativePos(*box, {114, 70}), Vec2(4, 10));
    // The radius is 10, half the box's width as it appears on the stage.
    EXPECT_TRUE(checkPointInCircle({110, 59}, *box));
    EXPECT_FALSE(checkPointInCircle({110, 61}, *box));
    setPositionAndDirection(*other, *box);
    EXPECT_EQ(Vec2(other->x, other->yScale), Vec2(5, 2));
    // With true the values on the stage are combined with those already there: x is 5 + 110 and
    // yScale is 2 * 4.
    setPositionAndDirection(*other, *box, true);
    EXPECT_EQ(Vec2(other->x, other->yScale), Vec2(115, 8));
}

TEST_F(SpareObjectsTest, AScaledObjectKeepsItsAnchorInPlace) {
    const Ref<Group> frame = create<Group>(100, 100);
    frame->scale(2, 2);
    const Ref<Rect> box = createIn<Rect>(*frame, 0, 0, 10, 10);
    // The anchor is the lower left corner, at (90, 110) on the stage. From there the box grows to
    // 60 by 40.
    anchorScale(*box, {3, 2}, {0, 1});
    EXPECT_EQ(box->contentBounds(), (Bounds{90, 70, 150, 110}));
}

}  // namespace
}  // namespace ruxi::spare
