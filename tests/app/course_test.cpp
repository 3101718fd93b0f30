/*
 * Drives the step-by-step drawing course in a headless engine, from the first picture through
 * demonstration, tracing, undo and colouring to saving, replay and reopening. Most tests share a
 * fixture: open() enters the drawing scene and fills page, lesson and pen, which the tracing and
 * waiting helpers then read, so it has to come before them. Input arrives as play scripts or as
 * direct touches, and engine time is moved on by hand. Saving goes through file work that has to
 * be finished before the saved drawings are counted or read. The undo rules and the sharing out of
 * records are checked as plain functions, without an engine.
 */
#include <gtest/gtest.h>

#include <fstream>
#include <random>
#include <set>
#include <sstream>

#include "app/courses/spine_record.h"
#include "app/drawings/saved_drawings.h"
#include "app/scenes.h"
#include "app/tools/reference_diagram.h"
#include "app/tools/wheel_tutorial.h"
#include "app/ui/scene_items/gallery.h"
#include "app/ui/scene_tutorial_draw/course_steps.h"
#include "app/ui/scene_tutorial_draw/custom_page.h"
#include "app/ui/scene_tutorial_draw/side_button.h"
#include "app/ui/scene_tutorial_draw/tutorial_player.h"
#include "engine/app/engine.h"
#include "engine/app/inspect.h"
#include "engine/app/play.h"
#include "engine/device/events.h"
#include "engine/display/touches.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "engine/files/listing.h"
#include "engine/time/clock.h"
#include "lib/assets/course_info.h"
#include "lib/config/app.h"
#include "lib/graphics/display.h"
#include "lib/scenes/scene_helper.h"
#include "lib/start/set_up.h"
#include "lib/start/start.h"
#include "lib/system/screen.h"
#include "skeleton/data/skeleton_cache.h"
#include "strokes/records/draw_data_reader.h"
#include "strokes/replay/record_compare_preview.h"
#include "test_run.h"

namespace ruxi::tutorial_draw {

namespace {

// CourseSteps holds the record count of each step and the index of the current one. In "all of the
// step before", {{1, 0}, 1} loses its record to become {{0, 0}, 0}: the position moves back, and
// the step is shown again because nothing is left of it. When a single stroke goes, the count
// stays at 1, since the record still has others. With no steps at all the result must stay empty,
// whatever was undone.
TEST(CourseUndoTest, GoesBackWhenAStepHasNothingLeftToTakeBack) {
    const struct {
        const char* what;
        CourseSteps before;
        bool wasRecorded;
        Undone undone;
        CourseSteps after;
        bool goesBack, showsAgain;
    } cases[] = {
        {"a new stroke", {{1, 0}, 1}, false, Undone::lastPending, {{1, 0}, 1}, false, false},
        {"one of the step before", {{1, 0}, 1}, true, Undone::stroke, {{1, 0}, 0}, true, false},
        {"all of the step before", {{1, 0}, 1}, true, Undone::record, {{0, 0}, 0}, true, true},
        {"one of its two records", {{2, 0}, 1}, true, Undone::record, {{1, 0}, 0}, true, false},
        {"a recorded one of this step", {{1, 1}, 1}, true, Undone::stroke, {{1, 1}, 1}, false, false},
        {"the last of this step", {{1, 1}, 1}, true, Undone::record, {{1, 0}, 1}, false, true},
        {"an empty canvas", {{0, 0}, 0}, true, Undone::nothing, {{0, 0}, 0}, false, false},
        {"no steps", {}, true, Undone::record, {}, false, false},
    };
    for (const auto& each : cases) {
        // Each row is a pure call, so rows do not depend on their order; the text in `what` names
        // the one that fails.
        const CourseUndo result = undoInCourse(each.before, each.wasRecorded, each.undone);
        EXPECT_EQ(result.steps, each.after) << each.what;
        EXPECT_EQ(result.goesBack, each.goesBack) << each.what;
        EXPECT_EQ(result.showsAgain, each.showsAgain) << each.what;
    }
}

TEST(CourseUndoTest, EachStepKeepsItsOwnRecords) {
    // A record of one stroke with one point; x is there to tell the records apart.
    const auto record = [](int x) { return StrokeSteps{{.points = {StrokePoint::rounded({1.0 * x, 0})}}}; };
    // Records are dealt out in order by the counts: 2 to "arm", 1 to "arm@2" and 0 to "head". A
    // part with no records is left out instead of being listed empty.
    EXPECT_EQ(drawnParts({{2, 1, 0}, 2}, {"arm", "arm@2", "head"}, {record(1), record(2), record(3)}),
              (std::vector<PartData>{{"arm", {record(1), record(2)}}, {"arm@2", {record(3)}}}));
}

// The first object of a class below a group.
template <class T>
Ref<T> findBelow(const Group& group) {
    // Searches depth first: a child is tested before its own contents, and all that lies below it
    // is searched before its next sibling. The starting group itself is not tested. With several
    // matches the result therefore depends on child order.
    for (const Ref<DisplayObject>& child : group.children()) {
        if (const Ref<T> found = child.as<T>()) return found;
        if (const Ref<Group> inner = child.as<Group>())
            if (const Ref<T> found = findBelow<T>(*inner)) return found;
    }
    // Null also ends the search of an inner group, so the caller's loop moves on to the next
    // sibling.
    return nullptr;
}

// The steps of which something is left.
int stepsOf(const std::string& stream) {
    // Undone strokes are dropped first, then a step counts if a brush record came since the
    // previous step end. Brush, brush, step end, step end gives 1, because the second end has no
    // stroke before it. Strokes after the last step end are not counted.
    int steps = 0;
    bool hasStroke = false;
    DrawDataReader reader(withoutUndone(stream));
    for (DrawRecord record = reader.read(); record.kind != DrawRecord::Kind::end; record = reader.read()) {
        if (record.kind == DrawRecord::Kind::brush) hasStroke = true;
        // The exchange hands back the flag and clears it at once, so one stroke cannot count for
        // two steps.
        if (record.kind == DrawRecord::Kind::stepEnd) steps += std::exchange(hasStroke, false);
    }
    return steps;
}

// The engine is declared before the references, so it is built first and destroyed after page and
// pen have been released.
struct CourseTest : testing::Test {
    // The fixed seed makes the engine's random choices repeat from run to run, and the home folder
    // keeps saved drawings inside the test directory.
    Engine engine{{.headless = true, .home = testing::TempDir() + "ruxi-course", .seed = 5}};
    Ref<CustomPage> page;
    // A copy taken when the page was opened; it is empty if the page has no player.
    CourseLesson lesson;
    Ref<PlayerCanvas> pen;  // what the demonstration is drawn on

    CourseTest() {
        enterScenes();
        setUpApp({});
    }
    // A failed assertion here ends this helper but not the test that called it, so later
    // expectations may fail as a consequence. The script is printed to show which one failed
    // first.
    void play(const std::string& text) {
        std::istringstream lines(text);
        ASSERT_EQ(Play(engine).run(lines), 0) << text;
    }
    // Going home first leaves a page that is still open, so a test can call this repeatedly and
    // start from a new page each time. The scene must contain a CustomPage once the given time has
    // passed, because the page is dereferenced right after the search.
    void open(const TutorialDrawParams& params, double time = 1000) {
        gotoScene(scene_info::home());
        engine.tick();
        gotoScene(scene_info::tutorial_draw(params));
        engine.advance(time);
        page = findBelow<CustomPage>(scenes().current()->view());
        const Ref<TutorialPlayer> player = findBelow<TutorialPlayer>(*page);
        // A page without a course has no player, as after a character that fails its check. Then
        // lesson is empty and pen is null, and trace() must not be used.
        lesson = player ? player->getData() : CourseLesson();
        pen = player ? findBelow<PlayerCanvas>(*player) : nullptr;
    }
    MultitouchCanvas& canvas() const { return page->canvasLayer().outlineCanvas(); }
    void waitForMyTurn() {
        // The canvas refuses drawing during the demonstration, so being drawable marks the child's
        // turn. The limit of 1000 ticks keeps a stuck demonstration from hanging the run; it is
        // not reported here, but shows in the checks that follow.
        for (int i = 0; i < 1000 && !page->canvasLayer().getCurrentCanvas().isDrawable(); ++i) engine.tick();
    }
    void next() {
        play("tap \"next_step\"");
        waitForMyTurn();
    }
    // Follows the blue lines where they are seen.
    void trace(int step) {
        // Lesson points are turned into screen places by the demonstration's canvas, so the finger
        // follows the lines under the zoom of the moment. Moves go to every twelfth point: a
        // stroke of 30 points is pressed at 0 and moved to 1, 13 and 25. The end of a stroke may
        // thus be cut short, but its beginning is exact.
        for (const StrokeStep& stroke : lesson.outline.at(step)) {
            touches().press(1, pen->shownAt(stroke.points[0].place()), engineTime());
            for (std::size_t i = 1; i < stroke.points.size(); i += 12)
                touches().move(1, pen->shownAt(stroke.points[i].place()), engineTime());
            // Lifting the finger where it last was adds no further movement to the stroke.
            touches().release(1, touches().placeOf(1), engineTime());
        }
        // Time moves on once after the whole step, not between its strokes.
        engine.advance(400);
    }
    void traceAll() {
        // The press comes before each tracing, since the first picture also waits for one. After
        // the last step no press follows, which leaves the course uncompleted; a caller that wants
        // the colouring page has to call next() once more.
        for (int step = 0; step < std::ssize(lesson.outline); ++step) {
            next();
            trace(step);
        }
    }
    bool looksAt(int step) const {
        // The scale must match exactly. In a zoomed view the anchor must also appear at the middle
        // of the screen; the centre is subtracted first because canvas coordinates have their
        // origin there. At scale 1 the anchor's place is not looked at.
        const LessonAnchor anchor = lesson.viewOf(step);
        const Vec2 centre{screen().CX, screen().CY};
        return page->canvasLayer().xScale == anchor.drawScale &&
               (anchor.drawScale == 1 ||
                distance(canvas().localToContent(anchor.place - centre), centre) < 0.01);
    }
};

TEST_F(CourseTest, AChildTakesACourseAndDecoratesAHouse) {
    ASSERT_TRUE(startProgram({}, "home"));
    systemEvents().emit(SystemEvent::applicationStart);
    // The script does the drawing and saving, and what follows checks its results on disk, so a
    // change to the script can change the expected count and order.
    std::ifstream lines(sourceFile("tests/app/course_test.play"));
    ASSERT_EQ(Play(engine).run(lines), 0);

    const std::vector<SavedDrawing> drawings = SavedDrawings().all();
    ASSERT_EQ(drawings.size(), 2u);
    const DrawingDocument animal = loadDrawing(drawings[1].dataDir + "data.json").value();
    EXPECT_EQ(animal.fromTpl, "animal");
    EXPECT_EQ(animal.info.attachments.size(), 1u);
    EXPECT_TRUE(fileExists(drawings[1].dataDir + "course.json"));

    // The play ends on the reopened house.
    const auto house = [] {
        return findBelow<Image>(*findBelow<CanvasManager>(scenes().current()->view()))->contentBounds();
    };
    const Bounds reopened = house();
    open({.objectFile = "assets/psd/objects/1/layout.json"});
    EXPECT_EQ(reopened, house());
}

TEST_F(CourseTest, WhatIsTracedLiesOnTheLessonOfEveryRole) {
    // Counts the drawings kept so far, because those of earlier courses stay in the same home
    // folder during the loop.
    std::size_t kept = 0;
    for (const CourseInfo& course : courseInfo("")) {
        SCOPED_TRACE(course.name);
        open({.character = Character{.typeName = course.name}});
        traceAll();
        // Pending file work is finished before counting, so a save that was started too early
        // would be noticed here. The drawing may be kept only by the press that completes the
        // course.
        finishFileWork();
        EXPECT_EQ(SavedDrawings().all().size(), kept);
        const Ref<MyScene> scene = scenes().current().as<MyScene>();
        EXPECT_TRUE(scene->holdsUnsavedWork());
        next();
        EXPECT_FALSE(scene->holdsUnsavedWork());
        EXPECT_TRUE(page->canvasLayer().colorCanvas().isDrawable());
        EXPECT_LE(page->canvasLayer().getRecordBoundWithTransform().yMax, Worktable::drawingBounds().yMax);

        // It is kept without another stroke.
        finishFileWork();
        ASSERT_EQ(SavedDrawings().all().size(), ++kept);
        // Index 0 must be the drawing just completed, as its strokes are compared with the current
        // lesson.
        const std::string stream = readFile(SavedDrawings().all()[0].dataDir + "draw.pack").value();
        DrawDataReader reader(stream);
        std::vector<StrokePoint> drawn, shown;  // where each stroke begins
        for (DrawRecord record = reader.read(); record.kind != DrawRecord::Kind::end;
             record = reader.read()) {
            // An error record is not the end record, so the loop would not stop at it by itself.
            ASSERT_NE(record.kind, DrawRecord::Kind::error);
            if (record.kind == DrawRecord::Kind::brush) drawn.push_back(StrokePoint::rounded(record.place));
        }
        for (const StrokeSteps& step : lesson.outline)
            for (const StrokeStep& stroke : step) shown.push_back(stroke.points[0]);
        // Only the beginnings are compared, because trace() skips points further along. Equal
        // lists also prove that number and order of strokes are the same.
        EXPECT_EQ(drawn, shown);
        EXPECT_EQ(stepsOf(stream + '\x8e'), std::ssize(lesson.outline));  // a last single byte is not read
    }
}

TEST_F(CourseTest, UndoAfterTheLastDemonstrationGoesToTheStepBefore) {
    open({.character = wholeCharacters("face3")[0]});
    // Steps 0 to last - 1 are traced, each with an extra dot, and the last one is merely
    // demonstrated. Undo then finds nothing in the current step and must take the dot from the
    // step before.
    const int last = static_cast<int>(lesson.outline.size()) - 1;
    for (int step = 0; step < last; ++step) {
        next();
        trace(step);
        play("tap 768,1024\nwait 400ms");  // one dot more
    }
    next();
    play("tap \"undo\"");
    // The canvas is closed while the view travels back, so the position is checked after waiting
    // for the turn.
    EXPECT_FALSE(canvas().isDrawable());
    waitForMyTurn();
    EXPECT_TRUE(looksAt(last - 1));
    play("expect no \"next_step\"");

    // With its last stroke gone, the step is shown again.
    for (std::size_t i = 0; i < lesson.outline[last - 1].size(); ++i) play("tap \"undo\"");
    play("wait 50ms\nexpect \"crayon\"");
    waitForMyTurn();
    trace(last - 1);
    next();
    EXPECT_TRUE(looksAt(last));
    // One record for each finished step; the step that was emptied and traced anew must not count
    // twice.
    EXPECT_EQ(canvas().recordCount(), last);
}

TEST_F(CourseTest, OtherFingersChangeNothingOutOfTurn) {
    // The page is opened with little time passed and the start button not pressed, so neither the
    // choice of a crayon nor a tap on the canvas may have an effect yet.
    open({.character = wholeCharacters("animal")[0]}, 100);
    const std::string crayon = page->canvasLayer().brush().name;
    const Vec2 fatCrayon = findShown("icon-2")->contentBounds().centre();
    touches().press(1, fatCrayon, engineTime());
    touches().release(1, fatCrayon, engineTime());
    play("tap 700,700\nwait 1000ms");
    EXPECT_EQ(page->canvasLayer().brush().name, crayon);
    EXPECT_TRUE(page->canvasLayer().hasNoRecord());

    // A finger rests on the canvas while another presses the button, and then draws on.
    next();
    trace(0);
    // Finger 2 goes down while drawing is allowed and moves after the press has ended the turn.
    // Neither its line nor the tap may reach the canvas: one record remains, that of step 0, and
    // nothing waits to be recorded.
    play("press 300,1500 finger 2\ntap \"next_step\"\nmove 400,1500 finger 2\nmove 500,1500 finger 2");
    play("tap 700,700\nrelease finger 2");
    waitForMyTurn();
    play("wait 1000ms\nexpect no \"next_step\"");
    EXPECT_EQ(canvas().recordCount(), 1);
    EXPECT_FALSE(canvas().hasUnrecordedSteps());
}

TEST_F(CourseTest, TheFirstPictureShowsHowToGoOnAndTakesATapItself) {
    open({.character = wholeCharacters("animal")[0]});
    const Ref<Image> button = findBelow<Image>(*findShown("next_step").as<Group>());
    // The set is sorted, so its ends are the narrowest and widest moments of the pulsing button. A
    // smallest width of 100 calls for a largest above 110.
    std::set<double> widths;
    for (int i = 0; i < 100; ++i, engine.tick()) widths.insert(button->contentWidth());
    EXPECT_GT(*widths.rbegin(), 1.1 * *widths.begin());
    play("tap 768,900\nwait 100ms\nexpect no \"role\"");
    EXPECT_FALSE(findShown("next_step"));
}

TEST_F(CourseTest, TheNextButtonIsThereAsSoonAsTheFirstStrokeEnds) {
    open({.character = wholeCharacters("animal")[0]});
    next();
    // No wait follows the drag, so the button has to be on screen by the time the stroke is
    // finished.
    play("drag 400,900 900,1200 over 800ms");
    EXPECT_LE(findShown("next_step")->contentBounds().centre().x, screen().R - 1);
}

TEST_F(CourseTest, AButtonGoesOnBreathingAfterItHasMadeRoom) {
    Context context;
    const auto button = create<SideButton>({"assets/images/scene/draw/next_step.png"}, context);
    const Ref<Image> picture = findBelow<Image>(*button);
    button->setBreath();
    button->hide();
    // Hiding and showing come after the breathing was set, and must not end it. The width on
    // screen divided by the picture's own width gives the current scale, which would be 1 if the
    // button stood still.
    button->show(0);
    engine.advance(800);
    EXPECT_NEAR(picture->contentWidth() / picture->width(), 1.06, 0.005);
}

TEST_F(CourseTest, AnyMixOfStrokesUndosAndPressesEndsInAColouringPage) {
    for (const unsigned seed : {1, 2, 3}) {
        SCOPED_TRACE(seed);
        // The seed picks both the character and the order of moves, so a failing run can be
        // repeated from the traced number.
        open({.character = wholeCharacters("photo")[seed]});
        std::mt19937 dice(seed);
        // The next button is listed twice, which makes it twice as likely as any other entry.
        // Lines with "try" are for buttons that may not be there at that moment.
        const std::vector<std::string> moves = {"try tap \"undo\"",
                                                "try tap \"next_step\"",
                                                "try tap \"next_step\"",
                                                "tap 700,900",
                                                "wait 150ms",
                                                "wait 900ms",
                                                "press 500,800 finger 2\nmove 600,900 finger 2\nmove 700,800 "
                                                "finger 2\ntry tap \"undo\"\nrelease finger 2",
                                                "drag 600,1000 900,1100 over 100ms"};
        int turns = 0;
        while (findBelow<TutorialPlayer>(*page) && ++turns < 3000) play(moves[dice() % moves.size()]);
        EXPECT_TRUE(page->canvasLayer().colorCanvas().isDrawable());
        // At least one recorded step per lesson step is needed. There may be more, since returning
        // to a step by undo and drawing on can give it a second record.
        EXPECT_GE(stepsOf(page->saver().packer()->stream() + '\x8e'), std::ssize(lesson.outline))
            << "a step was skipped";
        EXPECT_FALSE(canvas().hasUnrecordedSteps());
    }
}

TEST_F(CourseTest, ACourseThatIsLeftEarlyIsNotKept) {
    // In the zoom, in the demonstration, and at the child's turn.
    for (const int time : {0, 400, 3000}) {
        open({.character = wholeCharacters("photo")[0]});
        next();
        trace(0);
        play("tap \"next_step\"\nwait " + std::to_string(time) + "ms");
        page->onHomeBack.emit();
        play("wait 1500ms\nexpect scene home\nexpect no \"crayon\"");
        // Without this a save still under way could be missed, and the empty list would prove
        // nothing.
        finishFileWork();
        EXPECT_TRUE(SavedDrawings().all().empty());
    }
}

TEST_F(CourseTest, ALessonWithoutStepsCompletesAtTheFirstPress) {
    // A body without a face is no character of the course list, so the page is made by hand.
    const SkeletonFile body = registerSkeleton("assets/spine/shape/photo/export/bare.json", Json::parse(R"({
        "bones":[{"name":"body"}],"slots":[{"name":"body","bone":"body","attachment":"body"}],
        "skins":{"default":{"body":{"body":{"width":900,"height":900}}}}})"));
    // The scene and the sound live in this test, while page belongs to the fixture and outlives
    // them; hence the page is removed from its parent before the test ends.
    MyScene scene;
    DrawingSound sound;
    page = create<CustomPage>(scene, sound,
                              TutorialDrawParams{.character = Character{.spineJsonPath = body.path}});
    play("wait 600ms\ntap \"next_step\"\nwait 400ms\nexpect no \"next_step\"");
    play("drag 600,900 900,1000 over 100ms\nwait 1000ms\nexpect \"next\"");
    EXPECT_FALSE(page->canvasLayer().colorCanvas().isEmpty());
    page->removeSelf();
}

TEST_F(CourseTest, ThePlayerTakesAnotherLessonAndZoomsBack) {
    open({.character = wholeCharacters("photo")[0]});
    next();
    // Makes sure the view is zoomed, as the reset to 1 would otherwise show nothing. No time
    // passes between the reset and its check, so it has to take effect at once.
    ASSERT_GT(page->canvasLayer().xScale, 1);
    const Ref<TutorialPlayer> player = findBelow<TutorialPlayer>(*page);
    player->resetDrawScale({}, true);
    EXPECT_EQ(page->canvasLayer().xScale, 1);

    // The second entry lists step 0, so the index is 1 as soon as the lesson is set.
    lesson.wheelData = {{{1}}, {{0, 2}}};
    player->setData(lesson);
    EXPECT_TRUE(pen->isEmpty());
    EXPECT_EQ(player->getDrawingWheelIndex(), 1);
    player->playStep(2);
    engine.advance(5000);
    EXPECT_EQ(player->getDrawingWheelIndex(), std::nullopt);

    std::vector<RecordList> layers = player->createRecordData(lesson, {0, 0, 300, 400});
    EXPECT_EQ(layers, (std::vector{lesson.outline, lesson.color}));
    std::vector<StrokePoint>& points = layers[0][0][0].points;
    // Copies, because points refers into layers and is changed by the next call.
    const StrokePoint first = points[0], second = points[1];
    TutorialPlayer::tranlsatePoint(points, 1, {-7, 2.5});
    EXPECT_EQ(points[0], first);
    // Places are whole numbers, so a shift of 2.5 ends up as 3: (10, 20) becomes (3, 23). The
    // point before the index stays as it was.
    EXPECT_EQ(points[1].place(), second.place() + Vec2(-7, 3));
}

TEST_F(CourseTest, ThePictureOfABodyStaysUnderTheStrokes) {
    open({.character = wholeCharacters("photo")[1]});
    const Bounds body = findShown("role/body@1")->contentBounds();
    // Expresses the picture's bounds in the coordinates of the stroke canvas, which cancels the
    // zoom and position of the view and lets lesson, replay and reopened page share one measure.
    // The screen centre is added because the canvas has its origin there: a body 10 right of the
    // centre must give a box centred at x = 10.
    const auto expectInPlace = [&](const DisplayObject& shown, const DisplayObject& strokes,
                                   const char* when) {
        const Bounds box =
            *shown.boundsThrough(strokes.contentTransform().inverse() * shown.contentTransform());
        EXPECT_NEAR(distance(box.centre() + Vec2{screen().CX, screen().CY}, body.centre()), 0, 0.5) << when;
        EXPECT_NEAR(box.width(), body.width(), 0.5) << when;
    };
    traceAll();
    expectInPlace(*findBelow<Image>(*findBelow<TutorialPlayer>(*page)), canvas(), "in the lesson");
    // A yes to an invitation saves what is seen.
    bool isKept = false;
    scenes().current().as<MyScene>()->onConnect([&](bool isSafe) { isKept = isSafe; }, "far");
    // The answer is read after the file work is finished, as it tells whether the drawing has been
    // kept.
    finishFileWork();
    ASSERT_TRUE(isKept);
    const std::string folder = SavedDrawings().all().at(0).dataDir;
    EXPECT_EQ(loadDrawing(folder + "data.json")->info.photos.size(), 1u);
    // The thumbnail is 64 wider than the body but at most 896: a body of 700 gives 764, one of 900
    // gives 896 instead of 964.
    EXPECT_NEAR(decodePicture(readFile(folder + "thumb.png").value())->width,
                std::min(body.width() + 64, 896.0), 1);
    next();
    expectInPlace(*findBelow<Image>(page->canvasLayer()), canvas(), "when it is complete");
    EXPECT_EQ(page->canvasLayer().toData().photos.size(), 1u);
    // The strokes lie within the body.
    EXPECT_NEAR(page->captureDraw()->width(), body.width() + 64, 1);

    play("tap \"drop\"\nwait 800ms\ntap \"back\"\nwait 1500ms");
    // The gallery reads saved drawings, so the save has to be complete before it is entered.
    finishFileWork();
    gotoScene(scene_info::gallery());
    play("wait 1000ms\ntap \"drawing 1/video\"\nwait 500ms");
    const Ref<RecordPlayer> upper = findBelow<RecordPlayer>(stage());
    expectInPlace(*findBelow<Image>(*upper->parent()), upper->canvas(), "in the replay");
    const Ref<PlayerCanvas> lower = findBelow<PlayerCanvas>(*findBelow<MultitouchRecordPreview>(stage()));
    expectInPlace(*findBelow<Image>(*lower->parent()->parent()), *lower, "in the replay of the drawing");
    play("tap \"ui7-icon-x\"\nwait 500ms");

    const SavedDrawing drawing = SavedDrawings().all().at(0);
    open({.dataDir = drawing.dataDir, .type = drawing.type}, 2000);
    expectInPlace(*findBelow<Image>(page->canvasLayer()), canvas(), "reopened");
}

TEST_F(CourseTest, ACharacterThatFailsItsCheckGivesAnEmptySheet) {
    const std::string folder = "assets/spine/shape/";
    // The refused cases include an unknown type, a path used as a type, the skeleton of another
    // type, a variant number out of range and a part named twice. The accepted one after the loop
    // shows that variant numbers as such are allowed.
    for (const Character& character : {
             Character{},
             Character{.typeName = "walker"},
             Character{.typeName = "../shape/animal"},
             Character{.typeName = "animal", .spineJsonPath = folder + "human/export/skeleton.json"},
             Character{.typeName = "animal", .spineJsonPath = folder + "animal/export/bones.json"},
             Character{.typeName = "animal", .combinationKey = {"eye@1"}},
             Character{.typeName = "animal", .combinationKey = {"view", "eye@99"}},
             Character{.typeName = "animal", .combinationKey = {"view", "eye", "mouth", "mouth"}},
         })
        EXPECT_FALSE(character.isValid()) << character.typeName << " " << character.spineJsonPath;
    EXPECT_TRUE((Character{.typeName = "animal", .combinationKey = {"view@7", "eye", "mouth@1"}}.isValid()));
    // The variant is read as a number, so "02" means the same as "2".
    EXPECT_EQ(variantSkeletonFile("animal", "eye@02"), wholeCharacters("animal")[2].spineJsonPath);
    EXPECT_EQ(variantSkeletonFile("animal", "eye@0"), wholeCharacters("animal")[0].spineJsonPath);

    // A refused character still opens a page to draw on, only without a player, so pen stays null.
    open({.character = Character{.typeName = "walker"}});
    EXPECT_FALSE(pen);
    EXPECT_TRUE(canvas().isDrawable());
}

TEST_F(CourseTest, TheTemplatesOpenOnThePageLastSwipedTo) {
    gotoScene(scene_info::items());
    // A drag that starts on a template must turn the page and not open the template. After closing
    // and reopening, "template 5" is tapped without another swipe, so the gallery has to come up
    // on the page reached by the drag, not on page 7, which was chosen by its dot.
    play(R"(
        wait 500ms
        tap "add_new"
        wait 400ms
        drag "template 2" 200,600 over 200ms
        wait 600ms
        expect scene items
        tap "page 7"
        expect "template 28"
        tap "close"
        wait 400ms
        expect no "templates"
        tap "add_new"
        wait 400ms
        tap "template 5"
        wait 1500ms
        expect scene tutorial_draw
    )");
}

TEST_F(CourseTest, ADoubleTapOnACrossOpensNothingThatLiesBelow) {
    gotoScene(scene_info::items());
    play("wait 500ms\ntap \"animal\"\nwait 400ms");
    // The place is read before the first tap, because the cross is gone afterwards. The second tap
    // hits the same spot 240 ms later and must not reach the cards that are now uncovered.
    const Vec2 cross = findShown("close")->worldPlace();
    const std::string tap = "tap " + std::to_string(cross.x) + "," + std::to_string(cross.y);
    play(tap + "\nwait 240ms\n" + tap + "\nwait 1000ms\nexpect scene items\nexpect no \"close\"");
}

TEST_F(CourseTest, AGalleryKeepsItsDotsOnItsBackdrop) {
    Context context;
    const std::string backdrop = "assets/images/scene/items/animal.png";
    create<items::Gallery>({.width = 1000,
                            .height = 1300,
                            .cellImage = "assets/images/scene/gallery/frame1.png",
                            .items = objectsList(),
                            .pageImage = backdrop,
                            .column = 1,
                            .row = 1},
                           context);
    // With one picture to a page the row of dots is long. It has to lie below the picture and
    // still above the lower edge of the backdrop, which is centred on the screen.
    const Bounds dot = findShown("page 14")->contentBounds();
    EXPECT_GT(dot.yMin, findShown("template 1")->contentBounds().yMax);
    EXPECT_LT(dot.yMax, screen().CY + recordedSize(backdrop)->height / 2);
}

TEST_F(CourseTest, InTestModeACardLeadsToTheRecorder) {
    app().config.testMode = true;
    // The scene is entered here only if it is not known yet, so that the card has somewhere to
    // lead.
    if (!scenes().isKnown(scene_info::select.name))
        scenes().enter(scene_info::select.name, [] { return Ref<Scene>(new MyScene); });
    gotoScene(scene_info::items());
    play("wait 500ms\nexpect text \"animal : 动物\"\ntap \"record\"\nwait 1000ms\nexpect scene select");

    // No course for older children has a picture.
    app().config.age_suffix = "3+";
    app().config.testMode = false;
    gotoScene(scene_info::items());
    play("wait 1500ms\nexpect text \"car_100 : \"");
}

TEST_F(CourseTest, TheReferenceCardIgnoresTouchesWhileItIsMovedAside) {
    Context context;
    const auto card = create<ReferenceDiagram>({"assets/images/scene/items/animal.png"}, context);
    // The share of the card's width that lies left of the screen's right edge: a card 500 wide
    // that starts 60 before the edge gives 0.12.
    const auto seen = [&] { return (screen().R - card->contentBounds().xMin) / card->width(); };
    EXPECT_NEAR(seen(), 0.12, 0.001);
    play("tap 1520,350\nwait 400ms");
    EXPECT_NEAR(seen(), 0.92, 0.001);
    const double home = card->y;
    // Had the tap during the adjustment been accepted, the card would have slid shut, and the
    // share after resuming would not be 0.92 again. Its height on the screen must return exactly.
    card->adjust();
    play("wait 400ms\ntap \"reference\"\nwait 400ms");
    EXPECT_LT(card->y, home);
    card->resumeFromAdjust();
    play("wait 400ms");
    EXPECT_NEAR(seen(), 0.92, 0.001);
    EXPECT_EQ(card->y, home);
}

TEST_F(CourseTest, APaintedWheelIsSavedUnderABareNameOnly) {
    // The inner folder exists, so "inner/front" is refused for its name and not because there is
    // nowhere to write.
    makeFolder("wheels/inner");
    const auto save = [](const char* name) {
        return create<WheelTutorial>({name, 40, 40, 8})->saveToFile("wheels").value_or("refused");
    };
    EXPECT_EQ(save("front"), "wheels/front.png");
    EXPECT_TRUE(fileExists("wheels/front.png"));
    for (const char* name : {"", "../front", "inner/front"}) EXPECT_EQ(save(name), "refused") << name;
}

TEST_F(CourseTest, OnAPaintedWheelOnlyTheChosenCanvasTakesFingers) {
    const Ref<WheelTutorial> wheel = create<WheelTutorial>(
        {.name = "front", .width = 400, .height = 400, .brush = std::make_shared<BaseBrush>()});
    wheel->translate(700, 700);
    wheel->setCurrentCanvas(2);
    wheel->setDrawable(true);
    play("drag 600,700 800,700 over 100ms");
    // record() is called on both canvases, so the empty list of canvas 1 shows that the drag did
    // not reach it, not that its strokes were left unrecorded.
    wheel->currentCanvas().record();
    EXPECT_EQ(wheel->currentCanvas().getRecordData().size(), 1u);
    wheel->setCurrentCanvas(1);
    wheel->currentCanvas().record();
    EXPECT_TRUE(wheel->currentCanvas().getRecordData().empty());
}

// The picture of a child who draws all over a wide sheet is made smaller for colouring.
TEST(CourseViewTest, TheCrayonsReachTheEdgesOfAWideWindow) {
    Engine engine{{.headless = true, .width = 1366, .height = 731, .home = testing::TempDir() + "ruxi-wide"}};
    enterScenes();
    setUpApp({});
    gotoScene(scene_info::tutorial_draw({.character = wholeCharacters("human")[0]}));
    engine.advance(1000);
    const Ref<CustomPage> page = findBelow<CustomPage>(scenes().current()->view());
    ASSERT_TRUE(findBelow<TutorialPlayer>(*page));
    const Bounds edges = screen().bounds();
    // Each turn tries the button and then draws far past the lower edge, which makes the picture
    // much taller than the sheet. The bound of 100 stops the test if the course does not come to
    // an end.
    for (int turns = 0; findBelow<TutorialPlayer>(*page); ++turns) {
        ASSERT_LT(turns, 100);
        std::istringstream turn(
            "try tap \"next_step\"\nwait 500ms\n"
            "drag 768,20 900,2000 over 100ms\ndrag 600,1000 900,1100 over 100ms");
        ASSERT_EQ(Play(engine).run(turn), 0);
    }
    const Bounds canvas = page->canvasLayer().colorCanvas().contentBounds();
    EXPECT_LE(canvas.xMin, edges.xMin);
    EXPECT_GE(canvas.xMax, edges.xMax);

    // For the stickers all of it lies above the tray.
    page->canvasLayer().prepareToAttach();
    engine.advance(500);
    const Bounds painting = page->canvasLayer().getRecordBoundWithTransform();
    EXPECT_GE(painting.yMin, edges.yMin);
    EXPECT_LE(painting.yMax, Worktable::drawingBounds().yMax + 0.01);
}

// What lies beyond the edge of a zoomed view cannot be traced. Phones zoom in furthest.
TEST(CourseViewTest, EveryStepIsSeenWholeOnAPhone) {
    Engine engine{{.headless = true,
                   .width = 540,
                   .height = 1200,
                   .home = testing::TempDir() + "ruxi-view",
                   .seed = 5}};
    setUpApp({});
    // Set after the app is set up and before a role is created, so that the lessons are made for a
    // phone.
    app().pf.isTablet = false;
    const Vec2 centre{screen().CX, screen().CY};
    for (const CourseInfo& course : courseInfo("")) {
        for (const Character& character : wholeCharacters(course.name)) {
            const Ref<SpineRecord> role = character.createRole();
            // The role is scaled, centred and moved before its lesson is taken, because the points
            // are compared with the screen below.
            zoomObject(*role, {screen().RW - 100, screen().RH - 380});
            role->centreContents();
            role->translate(centre.x, centre.y);
            const CourseLesson lesson = role->getRecordData();
            for (int step = 0; step < std::ssize(lesson.outline); ++step) {
                const auto [place, zoom, part] = lesson.viewOf(step);
                // Starts as the screen and grows with each point that falls outside, so equality
                // at the end means that the whole step is visible. With zoom 2, a point 50 right
                // of the anchor is seen 100 right of the centre; without zoom, points are used as
                // they are.
                Bounds needed = screen().bounds();
                for (const StrokeStep& stroke : lesson.outline[step])
                    for (const StrokePoint& point : stroke.points)
                        needed = needed.united(zoom == 1 ? point.place()
                                                         : centre + (point.place() - place) * zoom);
                EXPECT_EQ(needed, screen().bounds()) << character.spineJsonPath << " " << part;
            }
        }
    }
}

}  // namespace

}  // namespace ruxi::tutorial_draw
