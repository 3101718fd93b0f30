/*
 * Plays recordings back and checks what is drawn, where, and in which order the events come.
 * RecordPlayer takes lists of steps, MultitouchCanvasPlayer takes a packed stream, and the
 * previews read files saved under data/a. In most tests the players' events add letters to one
 * string, so their order is compared as text. The tests move time on themselves with engine.tick()
 * and engine.advance(), so what is awaited needs enough of these calls first.
 */
#include <gtest/gtest.h>

#include "engine/app/engine.h"
#include "engine/device/events.h"
#include "engine/display/touches.h"
#include "engine/files/file.h"
#include "engine/files/listing.h"
#include "lib/config/app.h"
#include "lib/storage/data_manager.h"
#include "strokes/drawing/record_data_mesh.h"
#include "strokes/drawing/sticker.h"
#include "strokes/replay/multitouch_canvas_player.h"
#include "strokes/replay/record_compare_preview.h"
#include "strokes/replay/record_player.h"
#include "test_run.h"

namespace ruxi {

namespace {

// Points lie 10 units apart, going right. With 0 points the stroke is there but empty.
StrokeStep line(Vec2 from, int points) {
    StrokeStep step{.brush = {"brush_test04", 26, {1, 0, 0, 1}}};
    for (int i = 0; i < points; ++i) step.points.push_back(StrokePoint::rounded(from + Vec2{i * 10.0, 0}));
    return step;
}

struct ReplayTest : testing::Test {
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-replay"}};
    std::string heard;  // s: a stroke, S: a step, A: all

    void listenTo(StrokePlayer& player) {
        player.onSubStepComplete.add([this] { heard += 's'; });
        player.onStepComplete.add([this] { heard += 'S'; });
        player.onAllComplete.add([this] { heard += 'A'; });
    }
    // Looks before each tick, so it returns 0 if the text is already there. The text must match
    // exactly between two ticks: one that is passed over within a single tick is missed, and the
    // search fails after 2000 ticks with -1.
    int ticksUntil(const std::string& heardThen) {
        for (int ticks = 0; ticks < 2000; ++ticks, engine.tick())
            if (heard == heardThen) return ticks;
        ADD_FAILURE() << heard << " instead of " << heardThen;
        return -1;
    }
};

// Three steps give three letters, with A in place of S for the last one. Empty strokes add no s of
// their own, not even beside a real one.
TEST_F(ReplayTest, AnEmptyStepIsOverAtOnceAndStillCounts) {
    const StrokeStep none = line({}, 0);
    const RecordList records = {{}, {none, line({300, 300}, 5), none}, {none}};
    const auto player = createIn<RecordPlayer>(stage(), {.crayon = create<Group>()}, records);
    listenTo(*player);
    player->reset();
    player->play();
    ticksUntil("SSA");
    // One past the last step, which is how a finished player stands.
    EXPECT_EQ(player->getCurrentStepIndex(), 3);
    EXPECT_GT(player->canvas().texture()->count(), 0);
}

TEST_F(ReplayTest, ACourseIsDemonstratedStepByStep) {
    const Ref<Group> page = create<Group>(100, 200);
    const Ref<Group> crayon = createIn<Group>(*page);
    const RecordList records = {{line({300, 300}, 10), line({300, 400}, 12)}, {line({500, 500}, 1)}};
    // The crayon lies beside the player on the page, not inside it, so its place must be converted
    // through the player's scale.
    const auto player =
        createIn<RecordPlayer>(*page, {.manualStep = true, .crayon = crayon}, records, Colour{0, 0, 1});
    player->scale(0.5, 0.5);
    listenTo(*player);
    player->play();
    EXPECT_EQ(ticksUntil("s"), 3);  // 5 points in each, and the end
    // The last of 10 points is at 300 + 9 * 10 = 390. Recorded places count from a corner and the
    // player from its centre at (768, 1024), so the crayon is at (-189, -362). The page's own
    // offset does not enter, as both share the page.
    EXPECT_EQ((Vec2{crayon->x, crayon->y}), (Vec2{(390 - 768) * 0.5, (300 - 1024) * 0.5}));
    // The 12 points take 3 ticks at 5 a tick, and the rest before them takes about 6.
    EXPECT_NEAR(ticksUntil("sS"), 6 + 3, 1);  // after a rest
    EXPECT_FALSE(crayon->isVisible);
    // With manualStep the player stays after a step, however long, until playNextStep().
    engine.advance(1000);
    EXPECT_EQ(heard, "sS");
    EXPECT_EQ(player->getCurrentStepIndex(), 1);

    std::vector<int> counts = {player->canvas().texture()->count()};
    // Counts at the very moment the end is told, not some ticks later.
    player->onAllComplete.add([&] { counts.push_back(player->canvas().texture()->count()); });
    player->playNextStep();
    ticksUntil("sSA");
    EXPECT_FALSE(crayon->isVisible);
    EXPECT_EQ(counts[1], counts[0] + 1);  // the last dot is there when the end is told
    player->play();                       // a finished one is finished again
    EXPECT_EQ(heard, "sSAA");

    // More steps than there are: it stops at the first one, and the crayon goes back to where that
    // one begins.
    player->undo(5);
    EXPECT_EQ(player->getCurrentStepIndex(), 0);
    EXPECT_EQ((Vec2{crayon->x, crayon->y}), (Vec2{(300 - 768) * 0.5, (300 - 1024) * 0.5}));
    player->playNextStep();
    ticksUntil("sSAAsS");
    // New data clears the canvas. Without any steps, play() tells the end at once, before any
    // tick.
    player->setData({});
    EXPECT_EQ(player->canvas().texture()->count(), 0);
    player->play();
    EXPECT_EQ(heard, "sSAAsSA");
}

TEST_F(ReplayTest, TheCrayonWaitsWhereTheFirstStrokeBeginsAlsoOnAPlayerThatWasMoved) {
    const Ref<Group> crayon = create<Group>();
    const auto player = create<RecordPlayer>({.crayon = crayon}, RecordList{{line({300, 300}, 5)}});
    player->translate(768, 900);
    engine.advance(200);
    // Nothing has been played yet. The place is 300 - 768 + 768 = 300 across and 300 - 1024 + 900
    // = 176 down, so the player's new position must be taken into account.
    EXPECT_EQ((Vec2{crayon->x, crayon->y}), (Vec2{300, 176}));
}

TEST_F(ReplayTest, WithoutDetailAStrokeTakesOneTick) {
    const RecordList records = {{line({300, 300}, 50), line({300, 400}, 50), line({300, 500}, 50)}};
    const auto player = create<RecordPlayer>({.noDetail = true}, records);
    listenTo(*player);
    player->play();
    // One tick for each stroke leaves none for a rest between them.
    EXPECT_EQ(ticksUntil("ssA"), 3);
    EXPECT_EQ(player->canvas().texture()->count(), 3);  // one pass each
}

TEST_F(ReplayTest, AShortStrokeEndsWithADot) {
    // One or two points have no smoothed line, so the dot is the only batch. From three points on,
    // the line makes a batch of its own before the dot.
    for (const auto& [points, batches] : {std::pair{1, 1}, {2, 1}, {3, 2}, {4, 2}}) {
        const auto player = create<RecordPlayer>({}, RecordList{{line({300, 300}, points)}});
        player->play();
        engine.advance(100);
        EXPECT_EQ(player->canvas().texture()->count(), batches) << points;
    }
}

TEST_F(ReplayTest, ARecordingIsMagnifiedAboutAPlace) {
    const auto player = create<RecordPlayer>({}, RecordList{{line({100, 100}, 1), line({310, 400}, 1)}});
    player->translate(768, 1024);
    // Magnifies twice and brings (300, 400) to the centre. The stroke at (310, 400) is 10 to the
    // right of it and so lands 20 to the right, at 768 + 20 = 788.
    player->canvas().setRecordDrawInfo(2, Vec2{300, 400});
    // Starts with the second stroke. The one at (100, 100) must not be drawn, or it would widen
    // the bounds.
    player->setCurrentStep(0, 1);
    player->play();
    engine.advance(300);
    EXPECT_EQ(player->canvas().getRecordBound(), (Bounds{788, 1024, 788, 1024}));
    // With a factor of 1 the place no longer matters, and points stay where they are.
    player->canvas().setRecordDrawInfo(1, Vec2{300, 400});
    EXPECT_EQ(player->canvas().shownAt({310, 400}), (Vec2{310, 400}));
}

TEST_F(ReplayTest, AFingerPaintsOnAPlayersCanvasWhereItIsShown) {
    const auto canvas = create<PlayerCanvas>(400, 400);
    canvas->translate(500, 500);
    canvas->scale(2, 2);
    canvas->takeFingers({});
    touches().press(1, {600, 700}, 0);
    touches().release(1, {600, 700}, 0);
    // The touch is (100, 200) away from the canvas's centre on the screen. The scale of 2 halves
    // that to (50, 100), and recorded places add (768, 1024).
    EXPECT_EQ(canvas->getRecordBound().value().centre(), (Vec2{768 + 50, 1024 + 100}));
}

TEST_F(ReplayTest, AFingerPaintsOverADrawnPartThatHasABrush) {
    const std::string eye = "assets/spine/shape/animal/record_data/eye-left.json";
    const auto part = create<RecordDataMesh>(eye, Folder::resource, BaseBrush());
    // Without a brush there is just the drawn part. A brush adds a second child, the canvas that
    // takes the finger.
    EXPECT_EQ(create<RecordDataMesh>(eye)->count(), 1);
    ASSERT_EQ(part->count(), 2);
    touches().press(1, {part->x, part->y}, 0);
    touches().release(1, {part->x, part->y}, 0);
    EXPECT_FALSE(part->child(1).as<PlayerCanvas>()->isEmpty());
}

TEST_F(ReplayTest, AStreamIsDrawnAgainAsItWasWhereverItIsShown) {
    // Both layers write to this one packer, so the stream keeps the order in which their strokes
    // were mixed.
    const Ref<DrawDataPacker> packer = packStream();
    std::array<Ref<MultitouchCanvas>, 2> page;
    // Layers count from 1, the array from 0.
    for (const int layer : {1, 2}) {
        page[layer - 1] = create<MultitouchCanvas>({.layerIndex = layer, .packer = packer});
        page[layer - 1]->translate(768, 1024);
    }
    const auto draw = [](MultitouchCanvas& canvas, double y) {
        const Ref<CanvasStroke> stroke = canvas.beginStroke(BaseBrush({"brush_test04", 26, {}}), {300, y});
        for (int i = 1; i < 30; ++i) canvas.moveStroke(*stroke, {300.0 + i * 10, y + i});
        canvas.endStroke(*stroke);
    };
    draw(*page[0], 300);
    draw(*page[1], 400);
    draw(*page[0], 500);
    // Takes back the stroke at 400, although the last one drawn belongs to the other layer.
    page[1]->undo();  // across the other layer's stroke
    page[0]->record();
    draw(*page[1], 600);

    // Moved, shrunk and turned, so the bounds below match only if recorded places do not depend on
    // where the player is shown.
    const Ref<Group> corner = create<Group>(100, 100);
    corner->scale(0.25, 0.25);
    corner->rotation = 90;
    const auto player =
        createIn<MultitouchCanvasPlayer>(*corner, {.numCanvas = 2, .drawSpeed = 20}, packer->stream());
    listenTo(*player);
    player->play();
    // Three strokes, the recorded step, the last stroke and the end. The undo has no letter.
    // Unlike RecordPlayer above, this player also tells the last stroke before the end.
    ticksUntil("sssSsA");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(player->canvasList()[i]->getRecordBound(), page[i]->getRecordBound()) << i;
        EXPECT_EQ(player->canvasList()[i]->texture()->count(), 0) << "dabs that nobody can take back";
    }
}

struct PreviewTest : ReplayTest {
    // The base class is built first, so the Engine is already running when the folder is made.
    PreviewTest() { makeFolder("data/a"); }

    void save(const char* name, std::string_view text) {
        EXPECT_TRUE(saveFile(std::string("data/a/").append(name), text));
    }
    // Writes the document and the stream that belongs to it. Each step is a stroke of one point
    // followed by record(), so 0 steps leave a stream without strokes.
    void saveDrawing(int steps) {
        DrawingInfo info;
        info.attachments = {{.filename = "assets/images/scene/game/win/ribbon1.png"},
                            {.filename = "/etc/passwd"}};
        save("data.json", encodeJson({{"info", toJson(info)}}));
        const Ref<DrawDataPacker> packer = packStream();
        const auto canvas = create<MultitouchCanvas>({.packer = packer});
        for (int i = 0; i < steps; ++i) {
            canvas->endStroke(*canvas->beginStroke({}, {300, 300.0 + i}));
            canvas->record();
        }
        save("draw.pack", packer->stream());
        canvas->removeSelf();
    }
    // Holds the same list twice, one for each of the two layers, so a course of 2 has four steps
    // to play.
    void saveCourse(int steps) {
        const RecordList records(steps, {line({300, 300}, 10)});
        const Json data = Json::array({toJson(records), toJson(records)});
        save("course.json", encodeJson({{"info", {{"data", data}}}}));
    }
};

TEST_F(PreviewTest, CourseAndDrawingTakeTurnsUntilBothAreDone) {
    struct Case {
        int course, drawing;
    };
    // Uneven and empty sides make sure that the longer one goes on alone and that neither waits
    // for a partner that has nothing left.
    for (const auto& [course, drawing] : {Case{3, 3}, {5, 1}, {1, 5}, {0, 2}, {2, 0}}) {
        saveCourse(course);
        saveDrawing(drawing);
        const auto preview = create<RecordComparePreview>("data/a/data.json");
        preview->play();
        const auto isDone = [&preview] {  // the sticker comes last
            bool isFound = false;
            // A std::function, because the search calls itself for each group inside a group.
            // isFound gathers with |=, so a later image cannot undo a find.
            const std::function<void(Group&)> search = [&](Group& group) {
                for (const Ref<DisplayObject>& child : group.children()) {
                    if (const Ref<Group> inner = child.as<Group>()) search(*inner);
                    const Ref<Image> image = child.as<Image>();
                    isFound |=
                        image && image->fill.picture == Picture("assets/images/scene/game/win/ribbon1.png");
                }
            };
            search(*preview);
            return isFound;
        };
        int ticks = 0;
        // The limit turns a preview that never ends into a failure instead of an endless loop.
        for (; ticks < 1500 && !isDone(); ++ticks) engine.tick();
        EXPECT_LT(ticks, 1500) << course << " steps and " << drawing;
        preview->onClose([&preview] { preview->removeSelf(); });
        engine.advance(300);
        EXPECT_TRUE(preview->isRemoved());
    }
}

TEST_F(PreviewTest, TheButtonLeadsThroughStepsAndLayers) {
    saveCourse(2);
    const auto preview =
        create<RecordPreview>({.manualStep = true, .manualStepButton = true}, "data/a/course.json");
    preview->onStepComplete.add([this] { heard += 'S'; });
    preview->onBigStepComplete.add([this] { heard += 'B'; });
    preview->onAllComplete.add([this] { heard += 'A'; });
    preview->moveIn({0, 500}, [&] { preview->play(); });
    // The first layer ends with B in place of S, and the second with A. Each round first waits and
    // compares, then presses the button for the next step. The last text is repeated because a
    // press after the end must change nothing.
    for (const char* then : {"S", "SB", "SBS", "SBSA", "SBSA"}) {
        engine.advance(1000);
        EXPECT_EQ(heard, then);
        touches().press(1, {1500, 1024}, 0);
        touches().release(1, {1500, 1024}, 0);
    }
    // The preview was moved in from 500 below and must have come to rest in its place.
    EXPECT_EQ(preview->y, 0);
}

TEST_F(PreviewTest, TheDrawingTurnsWithTheDeviceTheShortWay) {
    // A drawing at 270 looks like one at -90, but the number shows which way it was turned. The
    // case with a rotation of 10 already starts in the orientation it is told, so it must not turn
    // at all.
    const struct {
        bool isPhone;
        std::vector<const char*> turns;
        double rotation;
        ReplayPopupOptions options = {};
    } cases[] = {
        {true, {"landscapeLeft", "landscapeRight"}, 90},
        {true, {"portraitUpsideDown", "landscapeLeft"}, 270},
        {false, {"portraitUpsideDown", "landscapeLeft"}, 90},
        {false, {"portraitUpsideDown", "portrait", "landscapeLeft"}, -90},
        {true, {"landscapeLeft"}, 10, {.rotation = 10, .orientation = "landscapeLeft"}},
        {false, {"landscapeLeft"}, 90, {.orientationDir = -1}},
    };
    // Each case is copied, because its options are changed below while the table is const.
    for (auto [isPhone, turns, rotation, options] : cases) {
        app().pf.isPhone = isPhone;
        options.isBare = true;
        const auto preview = create<RecordPreview>(options, "data/a/none.json");
        preview->addOrientationListener();
        for (const char* turn : turns) {
            programEvents("orientation").emit({.text = turn});
            engine.advance(300);
        }
        // The first child carries the rotation, not the preview itself.
        EXPECT_EQ(preview->children()[0]->rotation, rotation) << turns.back();
        preview->removeSelf();
    }
}

TEST_F(PreviewTest, WhatCannotBeReadIsDoneAtOnce) {
    // Unreadable files raise errors on purpose here, and these must not fail the test.
    expectUnhandledErrors();
    saveDrawing(1);
    const std::string whole = *readFile("data/a/data.json");
    // The order matters: data.json is restored in every round, draw.pack is not. Its cases
    // therefore come last, so that the first three meet an intact stream.
    const struct {
        const char *name, *text;
    } cases[] = {
        {"data.json", nullptr}, {"data.json", "{"}, {"data.json", "[1]"}, {"draw.pack", "\x02\x90\x90\x90"},
        {"draw.pack", nullptr},
    };
    for (const auto& [name, text] : cases) {
        save("data.json", whole);
        // No text means that the file is missing. The cast to void gives both branches the same
        // type.
        text ? save(name, text) : void(deleteFile(std::string("data/a/") + name));
        const auto preview = create<MultitouchRecordPreview>({.isBare = true}, "data/a/data.json");
        bool isDone = false;
        preview->onAllComplete.add([&] { isDone = true; });
        preview->play();
        // A single tick has to be enough, so whoever waits for the end is not left waiting.
        engine.tick();
        EXPECT_TRUE(isDone) << name << " " << (text ? text : "missing");
        preview->removeSelf();
    }
}

}  // namespace

}  // namespace ruxi
