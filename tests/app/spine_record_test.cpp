/*
 * Writes the files of a small character into a temporary resource folder and checks what the role
 * classes make of them: the steps of a lesson with their places and views, the cells they cover,
 * mixed characters and partial renders. The constructor lays down a common set, and a test
 * replaces single files before it creates a role. What counts is what lies on disk at the moment a
 * role or a Combination reads it, so the order of write() and create matters.
 */
#include <gtest/gtest.h>

#include <fstream>

#include "app/courses/spine_partial_render.h"
#include "app/courses/spine_record.h"
#include "engine/app/engine.h"
#include "engine/files/folders.h"
#include "lib/config/app.h"
#include "strokes/records/drawing_info.h"

namespace ruxi {

namespace {

// A role with a drawn arm of three steps, a drawn head and a hat that is a picture.
class SpineRecordTest : public testing::Test {
  protected:
    SpineRecordTest() {
        // The arm's drawOrder of 10 puts it before the head with 20. "draw":"0" makes the hat a
        // picture that is not drawn by the child.
        write("export/bones.json", R"({
            "bones":[["head"],["arm"],["hat"]],"dict":{"head":["head"],"arm":["arm"],"hat":["hat"]},
            "config":{"head":{"drawOrder":"20"},"arm":{"drawOrder":"10","drawScale":"1.5"},"hat":{"draw":"0"}}})");
        // In a skeleton y points upwards and adds up along the parents: the hat stands at 100 + 50
        // = 150.
        write("export/skeleton.json", R"({
            "bones":[{"name":"root"},{"name":"head","parent":"root","y":100},{"name":"arm","parent":"root","x":200},
                     {"name":"hat","parent":"head","y":50}],
            "slots":[{"name":"head;fixed=1","bone":"head","attachment":"head"},{"name":"arm","bone":"arm","attachment":"arm"},
                     {"name":"hat","bone":"hat","attachment":"hat"}],
            "skins":{"default":{"head;fixed=1":{"head":{"width":9,"height":9}},"arm":{"arm":{"width":9,"height":9}},
                                "hat":{"hat":{"width":9,"height":9}}}}})");
        write("record_data/head.json",
              recording(R"([{"p":[-80,-80,80,80]}])", R"([{"p":[0,0,4,4]}],[{"p":[0,0,5,5]}])"));
        // The second step lies 59 from the first view's middle, the third 61, the last within the third.
        write("record_data/arm.json",
              recording(
                  R"([{"p":[-1,0,1,0]}],[{"p":[49,0,69,0]}],[{"p":[61,-90,61,90]}],[{"p":[61,-80,61,-40]}])",
                  ""));
        // The stream makes no folders; it relies on write() having created "assets" above.
        std::ofstream(root + "/resources/assets/image_info.json") << "{}";
        setBaseFolders(root, root + "/resources");
        app().pf.isTablet = false;
    }
    // Takes the steps without their outer brackets, separated by commas. An empty text gives a
    // part without steps.
    static std::string recording(const std::string& outline, const std::string& color) {
        return R"({"outline":[)" + outline + R"(],"color":[)" + color + R"(],"offset":[0,0]})";
    }
    void write(const std::string& name, const std::string& text) {
        const std::filesystem::path file = root + "/resources/assets/spine/shape/elf/" + name;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
    }

    // Declared before `engine`, whose initialiser already uses it.
    const std::string root = testing::TempDir() + "ruxi-record";
    Engine engine{{.headless = true, .home = root}};
};

TEST_F(SpineRecordTest, TheLessonLiesWhereTheCharacterStands) {
    const Ref<SpineRecord> role = create<SpineRecord>("elf");
    role->x = 1000;
    role->y = 500;
    role->xScale = role->yScale = 2;
    const CourseLesson lesson = role->getRecordData(2);
    // The arm has four steps and the head one. Steps after the first carry their number behind an
    // "@".
    EXPECT_EQ(lesson.bonesToDraw(), (std::vector<std::string>{"arm", "arm@2", "arm@3", "arm@4", "head"}));
    ASSERT_EQ(lesson.color.size(), 2u);
    // The arm's bone stands at 1000 + 2 * 200 = 1400, and the points -1 and 1 lie two to either
    // side of it.
    EXPECT_EQ(lesson.outline[0][0].points, (std::vector<StrokePoint>{{1398, 500}, {1402, 500}}));
    // The head's bone stands at 500 - 2 * 100 = 300, and the corners at -80 and 80 lie 160 away
    // from it in both directions.
    EXPECT_EQ(lesson.outline[4][0].points, (std::vector<StrokePoint>{{840, 140}, {1160, 460}}));
    // The arm's own drawScale of 1.5, times 2.
    EXPECT_EQ(lesson.outlineAnchors[0].drawScale, 3);
    EXPECT_EQ(lesson.colorAnchors[1].place, (Vec2{1000, 300}));
    EXPECT_EQ(lesson.colorAnchors[1].boneName, "head");
    ASSERT_EQ(lesson.photoList.size(), 1u);
    EXPECT_EQ(lesson.photoList[0].path, "assets/spine/shape/elf/images/hat.png");
    EXPECT_EQ(lesson.photoList[0].place, (Vec2{1000, 200}));

    // The name of a step finds the part it belongs to, and an unknown name gives an empty list.
    EXPECT_EQ(role->getTargetParts("arm@3").size(), 1u);
    EXPECT_EQ(role->getTargetParts("leg").size(), 0u);
    // Read from the name of the slot, "head;fixed=1".
    EXPECT_EQ(role->customData.getTargetCustomData(role->skeleton.slots[0])->value("fixed"), "1");

    const CourseLesson again = readCourseLesson(toJson(lesson));
    EXPECT_EQ(again.outline, lesson.outline);
    EXPECT_EQ(again.bonesToDraw(), lesson.bonesToDraw());
    EXPECT_EQ(again.photoList[0].place, lesson.photoList[0].place);
    CourseLesson gapped = lesson;
    // An emptied step drops out when the lesson is read, but the steps after it keep their
    // numbers.
    gapped.outline[1].clear();
    EXPECT_EQ(readCourseLesson(toJson(gapped)).bonesToDraw(),
              (std::vector<std::string>{"arm", "arm@3", "arm@4", "head"}));
    EXPECT_EQ(readCourseLesson(Json::array()).outline.size(), 0u);
}

TEST_F(SpineRecordTest, TheViewMovesOnlyForStepsThatLieElsewhere) {
    const Ref<SpineRecord> role = create<SpineRecord>("elf");
    const CourseLesson lesson = role->getRecordData();
    // The second step spans 49 to 69, so its middle at 59 is still near enough and the view stays
    // at the bone's 200. The third at 61 is too far and moves the view to 200 + 61 = 261, where
    // the fourth leaves it.
    EXPECT_EQ(lesson.outlineAnchors[1].place, (Vec2{200, 0}));
    EXPECT_EQ(lesson.outlineAnchors[2].place, (Vec2{261, 0}));
    EXPECT_EQ(lesson.outlineAnchors[3].place, (Vec2{261, 0}));
}

TEST_F(SpineRecordTest, OutlinesCoverCellsOfACanvas) {
    const Ref<SpineRecord> role = create<SpineRecord>("elf");
    const Ref<Group> canvas = create<Group>(100, 0);
    std::vector<Vec2> places;
    const std::set<std::string> cells = role->getGrids(*canvas, [&](Vec2 place) {
        places.push_back(place);
        // The arm's first stroke runs across this limit: 768 - 100 + 200 = 868, less and plus 1,
        // gives a point on each side.
        return place.x > 768 + 100 ? "right" : "left";
    });
    EXPECT_EQ(cells, (std::set<std::string>{"left", "right"}));
    // Four outlines of the arm and one of the head, with two points each.
    EXPECT_EQ(places.size(), 10u);  // colours do not count
    // The 100 in x is the place of the canvas, the 100 in y the height of the head's bone.
    EXPECT_EQ(places[0], (Vec2{768 - 100 - 80, 1024 - 100 - 80}));
}

TEST_F(SpineRecordTest, AMixedCharacterCanBeOpenedAgainWhileItIsShown) {
    // A second skeleton of the same character, which offers the arm as "arm@1".
    write("export/skeleton-1.json", R"({"bones":[{"name":"root"},{"name":"arm","parent":"root"}],
        "slots":[{"name":"arm","bone":"arm","attachment":"arm@1"}],
        "skins":{"default":{"arm":{"arm@1":{"width":9,"height":9}}}}})");
    const Ref<SpineRecord> role =
        createCombinedRole(Combination(roleFolder("elf")), CombinationKey{"head", "arm@1", "hat"});
    // Opened from the mixed role's file while `role` is still alive. The variant keeps its own
    // name but is found under "arm".
    const Ref<SpineRecord> twin = create<SpineRecord>(role->getJsonFile());
    EXPECT_EQ(twin->getTargetParts("arm").at(0)->name, "arm@1");
}

TEST_F(SpineRecordTest, APartialRenderShowsWhatBelongsToItsBones) {
    write("export/bones.json", R"({"bones":[["head"],["arm"]],"dict":{"head":["head"],"arm":["arm"]},
        "config":{"head":{"subcore":"1"}}})");
    const Combination role(roleFolder("elf"));
    // Replaces the file after `role` has read it, so the two combinations differ: the second one
    // knows of the hat. Swapping these steps would make them alike.
    write("export/bones.json", R"({"bones":[["head"]],"dict":{"head":["head"]},
        "config":{"head":{"subcore":"1"},"hat":{"pass":"1"}}})");
    const Combination withHat(roleFolder("elf"));
    const Partial wire{"root", RenderMode::wire}, noArm{"arm", RenderMode::none};
    // Without partials nothing is shown, and renderFixed adds the head, whose slot is marked as
    // fixed. A bone brings its children, so "head" shows the hat too. With wires on the root, the
    // arm and the hat are there without a view while the fixed head keeps its picture. A "none"
    // takes the arm out of what the root would bring.
    const struct {
        PartialRenderOptions options;
        const char* shown;  // an empty part in brackets
    } cases[] = {
        {{}, ""},
        {{.renderFixed = true}, "head "},
        {{{{"head"}}}, "head hat "},
        {{getTargetPartials(role, "head")}, "head "},
        {{getTargetPartials(withHat, "head")}, "head hat "},
        {{getAllPartials(role)}, "head arm "},
        {{{wire}}, "head (arm) (hat) "},
        {{{noArm, {"root"}}}, "head hat "},
    };
    for (const auto& each : cases) {
        std::string shown;
        for (const RolePart& part : create<SpinePartialRender>("elf", each.options)->parts())
            shown += part.view ? part.object->name + " " : "(" + part.object->name + ") ";
        EXPECT_EQ(shown, each.shown);
    }

    const auto render = create<SpinePartialRender>("elf", PartialRenderOptions{{{"head"}}});
    std::vector<std::string> outlines;
    // parts() holds the head as well as the hat here, but eachPart() passes over fixed ones.
    render->eachPart([&](const RolePart& part) { outlines.push_back(part.outlinePath); });
    EXPECT_EQ(outlines, std::vector<std::string>{"assets/spine/shape_ext/elf/hat.png"});  // the head is fixed
    render->centreContents();
    EXPECT_EQ(render->contentBounds().centre(), (Vec2{0, 0}));
}

TEST_F(SpineRecordTest, AMeshIsShownEvenAsAWire) {
    // A triangle 40 wide and 30 high. Unlike the plain pictures above, a mesh keeps its view in
    // wire mode, so the render has the full width.
    write("export/skeleton.json", R"({"bones":[{"name":"root"}],
        "slots":[{"name":"cape","bone":"root","attachment":"cape"}],
        "skins":{"default":{"cape":{"cape":{"type":"mesh","vertices":[0,0,40,0,0,30],"uvs":[0,0,1,0,0,1],
                                            "triangles":[0,1,2]}}}}})");
    const auto render = create<SpinePartialRender>("elf", PartialRenderOptions{{{"root", RenderMode::wire}}});
    ASSERT_EQ(render->parts().size(), 1u);
    EXPECT_EQ(render->parts()[0].contourPath, "assets/spine/shape_ext/elf/path/cape.txt");
    EXPECT_EQ(render->contentBounds().width(), 40);
}

TEST_F(SpineRecordTest, ADrawPlayerKeepsItsPartsInDrawingOrderAndLooksAtTheirOrigins) {
    write("record_data/arm.json",
          R"({"offset": [12, -8], "outline":[[{"p":[0,0,9,0]}],[{"p":[90,0,99,0]}]]})");
    EXPECT_EQ(loadPartOffset(roleFolder("elf") + "/record_data/arm.json"), (Vec2{12, -8}));
    // A file that does not exist counts as no offset.
    EXPECT_EQ(loadPartOffset(roleFolder("elf") + "/record_data/none.json"), (Vec2{0, 0}));
    const Ref<SpineDrawPlayer> role = create<SpineDrawPlayer>("elf");
    const CourseLesson lesson = role->getRecordData();
    // Unlike SpineRecord this follows the slots, head first, and gives the arm one name for both
    // of its steps.
    EXPECT_EQ(lesson.bonesToDraw(), (std::vector<std::string>{"head", "arm"}));
    // The offset is taken away from the bone's place: 200 - 12 = 188 and 0 + 8 = 8. The second
    // step's first point then lies at 188 + 90 = 278.
    EXPECT_EQ(lesson.outlineAnchors[2].place, (Vec2{188, 8}));
    EXPECT_EQ(lesson.outline[2][0].points[0], (StrokePoint{278, 8}));
    EXPECT_TRUE(role->getTargetParts("arm@2").empty());
}

}  // namespace

}  // namespace ruxi
