/*
 * Plays whole two-player games on one device against a partner that is just a scripted end of a
 * memory link, after first checking the scoring by itself. A test joins a game, then mixes taps
 * here with signals and strokes from the far end, and lets simulated time pass by waiting. It
 * judges the outcome by the shown tree, the strokes on the canvases, the saved drawings and the
 * messages that reached the far end. Reading the far end's story empties it, so a check covers
 * just what came since the last reading.
 */
#include "app/drawings/saved_drawings.h"
#include "app/ui/two_device/entry_menu.h"
#include "app/ui/two_device/game_canvas.h"
#include "app/ui/two_device/spine_coorperation.h"
#include "app/ui/two_device/star_bars.h"
#include "engine/files/file.h"
#include "engine/files/file_work.h"
#include "lib/config/app.h"
#include "lib/config/texts.h"
#include "lib/media/sound_list.h"
#include "lib/scenes/my_scene.h"
#include "link_fixture.h"
#include "strokes/records/drawing_info.h"

namespace ruxi::two_device {
namespace {

using connect::Mode;

// The numbers fit an id of row, then column, each being the distance from the origin divided by
// the cell size and rounded up. (115 - 100) / 15 gives column 1 and (200 - 200) / 15 gives row 0,
// so a point on the far edge still belongs to the cell. That row reaches from 185 to 200, hence
// the centre at 192.5.
TEST(GameScore, CellsOwnTheirFarEdgesAndNeighboursCount) {
    const Grid grid{{100, 200}, 15, 15};
    EXPECT_EQ(grid.getIdInPosition({115, 200}), "0,1");
    EXPECT_EQ(grid.getIdInPosition({99.8, 185}), "-1,0");
    EXPECT_EQ(Grid::getIndexInId("-12,7"), (CellIndex{-12, 7}));
    const CellRecord cell = grid.gridInPosition({115, 200});
    EXPECT_EQ(cell.id, "0,1");
    EXPECT_EQ(cell.index, (CellIndex{0, 1}));
    EXPECT_EQ(cell.centre, (Vec2{107.5, 192.5}));

    // Each cell brings its eight neighbours, and the two blocks of nine share six cells: 9 + 9 - 6
    // = 12. Of the two cells scored next, (1,2) is painted and (2,2) is not, which makes 0.5. With
    // no cells to score the result is 0, not a division by zero.
    const CellSet painted = Grid::spread({{0, 0}, {0, 1}}, 1);
    EXPECT_EQ(painted.size(), 12u);
    EXPECT_EQ(calcScore({{1, 2}, {2, 2}}, painted), 0.5);
    EXPECT_EQ(calcScore({}, painted), 0);
}

TEST(GameScore, StarsAlwaysDifferAndATieGoesToTheOwnDrawing) {
    // The own share comes first, the partner's second. Scores of 0.96 and 1.0 become 1 and 0.95,
    // so a slightly lower own score can still take the lead. A missing own score gives 0, and the
    // partner's 0.0 is then lifted to 0.05 to keep the two apart.
    const std::tuple<Scores, double, double> cases[] = {{{0.60, 0.62}, 0.60, 0.67},
                                                        {{0.96, 1.0}, 1, 0.95},
                                                        {{0.2, 0.7}, 0.25, 0.75},
                                                        {{std::nullopt, 0.0}, 0, 0.05}};
    for (const auto& [scores, own, partners] : cases) {
        EXPECT_NEAR(starShares(scores)[0], own, 1e-9);
        EXPECT_NEAR(starShares(scores)[1], partners, 1e-9);
    }
}

struct Games : LinkFixture {
    Mode mode = Mode::pingpong;

    // "far" invites, and the child says yes.
    void join(Mode game, RemoteDrawParams params = {}) {
        // say() builds its signals from this mode, so it must be set before the partner speaks.
        mode = game;
        if (params.partnerScreen.x == 0) params.partnerScreen = {1536, 2048};
        // These two modes get a character with the invitation, which replaces one passed by the
        // test.
        if (game == Mode::vs || game == Mode::cooperation)
            params.courseInfo = wholeCharacters("animal").at(0);
        if (params.configIndex == 0) params.configIndex = 1;
        far->ask({.mode = game, .game = params});
        tap("alert-2");
        wait(1500);
        // A failed ASSERT leaves only this helper; the calling test runs on.
        ASSERT_EQ(scenes().currentName(), screenOf(game));
        // Throws away the answer to the invitation, so that the next story() starts with the game
        // itself.
        far->story();
    }
    // Sends an event of the current game as the partner. Props and faces carry their name or
    // position in the bytes; without bytes it goes out as a plain signal. The short wait lets it
    // arrive before the next check.
    void say(const std::string& event, const std::string& bytes = "") {
        if (bytes.empty())
            far->signal(signalOf(mode, event));
        else
            far->send("near", {Command::bytes, signalOf(mode, event), bytes});
        wait(50);
    }
    // The stroke runs from x 400 to 800 at this height. Unlifted, it leaves the partner's finger
    // down on the canvas.
    void partnerDraws(double y, bool isLifted = true) {
        far->stroke(y, "", isLifted);
        wait(50);
    }
    // Tests rely on these numbers: the right edge at 800 and the top at 900 come back as the
    // bounds of the drawing.
    void draw() { play("drag 400,900 800,1000 over 100ms\nwait 100ms"); }
    void finish() {
        tap("finish");
        tap("alert-2");
    }
    // The partner ends first, so the own finish completes the game. The saving must be done and
    // the result page must have had time to build before a test looks at it.
    void finishBoth() {
        say("remote_end");
        finish();
        finishFileWork();
        wait(2000);
    }

    static Ref<GameCanvas> canvas(const char* name = "canvas", const Group& root = *currentView()) {
        for (const Ref<DisplayObject>& child : root.children()) {
            // The first child of that name settles the search in its group, even if it is no
            // GameCanvas and the answer is null.
            if (child->name == name) return child.as<GameCanvas>();
            if (const Ref<Group> group = child.as<Group>())
                if (const Ref<GameCanvas> found = canvas(name, *group)) return found;
        }
        return nullptr;
    }
    static int strokes(const char* name = "canvas") {
        // Brings the recorded steps up to date before they are read. One step may hold several
        // strokes, so their sizes are added up.
        canvas(name)->record();
        int count = 0;
        for (const StrokeSteps& step : canvas(name)->getRecordData()) count += static_cast<int>(step.size());
        return count;
    }
    static int count(const std::string& name) {
        const std::string tree = treeText(*currentView());
        int found = 0;
        // The quotes belong to the search, so "face" does not match a longer name that contains
        // it.
        for (std::size_t at = 0; (at = tree.find('"' + name + '"', at + 1)) != tree.npos;) ++found;
        return found;
    }
    // Reads from the disk, so the drawing must have been written before.
    static DrawingInfo saved(std::size_t index) {
        return loadDrawing(SavedDrawings().all().at(index).dataDir + "data.json").value().info;
    }
};

TEST_F(Games, PingpongHearsThePartnerOnlyInItsTurn) {
    join(Mode::pingpong);
    say("remote_end");  // nothing is drawn yet
    partnerDraws(100);
    partnerDraws(200, false);
    say("remote_next");
    play("expect no \"mask\"\nexpect \"finish\"\nexpect no \"result\"");

    // It is this child's turn now, so neither the stroke nor the three signals may change
    // anything.
    partnerDraws(300);
    for (const char* event : {"remote_undo", "remote_end", "remote_next"}) say(event);
    draw();
    tap("next");
    EXPECT_EQ(far->story(), "touches pingpong_draw_remote_next ");
    say("remote_undo");  // into an earlier turn
    // The partner's two, of which the second was never lifted, and the own one.
    EXPECT_EQ(strokes(), 3);

    say("remote_end");
    say("remote_end");
    EXPECT_EQ(count("result"), 1);
}

TEST_F(Games, TheQuestionStopsATurnsClockAndATapThatIsCutOffLeavesItsDot) {
    join(Mode::pingpong);
    partnerDraws(100);
    say("remote_next");
    // About 31.5 seconds of the turn pass outside the question. With the 18 seconds of the press
    // that makes 49.5, still without a mask, and 2 more seconds bring it. Had the 30 seconds under
    // the question counted, the turn would have ended long before.
    wait(30000);
    draw();
    tap("undo");
    tap("finish");
    wait(30000);
    tap("alert-1");
    play(
        "press 700,700\nwait 18000ms\nexpect no \"mask\"\nwait 2000ms\nexpect \"mask\"\nmove "
        "900,900\nrelease");
    EXPECT_EQ(far->story(), "touches pingpong_draw_remote_undo touches pingpong_draw_remote_next ");
    // The partner's stroke and the dot of the cut-off press; the own drag was undone, and the move
    // after the cut adds nothing.
    EXPECT_EQ(strokes(), 2);
    play("expect no \"next\"");
}

TEST_F(Games, ARefusalWipesOnlyThisTurnAlsoUnderTheFinger) {
    join(Mode::tutorial, {.isStudent = true});
    // All three come before the student has had a turn and must be ignored.
    for (const char* early : {"student_review_pass", "student_undo_current_step", "teacher_end"}) say(early);
    play("expect \"mask\"\nexpect no \"result\"\nexpect no \"tv\"");
    partnerDraws(100);
    say("teacher_next");
    say("teacher_undo");
    draw();
    say("student_review_pass");
    say("teacher_next");
    draw();
    play("press 300,600\nmove 500,600\nmove 700,600");
    // Arrives while the finger is down: the finished stroke and the one under way both go, and the
    // later moves must not start it again. The stroke of the turn that was passed stays, so each
    // canvas ends with one.
    say("student_undo_current_step");
    play("move 900,600\nrelease\nwait 100ms\nexpect no \"undo\"");
    EXPECT_EQ(strokes(), 1);
    EXPECT_EQ(strokes("other-canvas"), 1);
}

TEST_F(Games, WhatCrossesARefusalOrAPassEndsTheSameOnBothDevices) {
    join(Mode::tutorial, {.isStudent = true});
    say("teacher_next");
    draw();
    draw();  // the teacher has refused already, and did not wipe this one
    far->story();
    say("student_undo_current_step");
    // One undo goes out for each stroke wiped here, so the teacher's copy loses the second one
    // too.
    EXPECT_EQ(far->story(), "tutorial_draw_student_undo tutorial_draw_student_undo ");
    draw();
    say("student_review_pass");
    say("teacher_end");
    finishFileWork();
    wait(1000);

    join(Mode::tutorial);
    draw();
    tap("next");
    partnerDraws(100);
    say("student_complete");
    tap("pass");
    partnerDraws(200);  // the pass has not arrived yet
    wait(3000);
    partnerDraws(300);
    for (const char* late : {"student_undo", "student_complete"}) say(late);
    play("expect no \"pass\"");
    // The stroke at 200 crossed the pass and counts; the one at 300 came three seconds later and
    // does not, nor does the late undo take any away.
    EXPECT_EQ(strokes("other-canvas"), 2);
}

TEST_F(Games, AStudentMayHandBackWithoutAReviewAndAfterwardsChooseForBoth) {
    join(Mode::tutorial);
    say("student_next");
    say("sync_complete");  // too early
    draw();
    tap("next");
    partnerDraws(100);
    play("expect \"mask\"");
    // No student_complete came before this, so the teacher gets the turn back without a review.
    say("student_next");
    play("expect no \"mask\"\nexpect no \"pass\"");
    EXPECT_EQ(canvas()->alpha, 1);

    draw();
    tap("next");
    partnerDraws(200);
    say("student_complete");
    tap("pass");
    finish();
    finishFileWork();
    play("wait 2000ms\nexpect \"result\"");
    far->story();
    say("sync_restart");
    tap("alert-1");  // who teaches this time
    // The answer to the question goes out as a fresh invitation from this device.
    EXPECT_EQ(far->story(), "request ");
    say("sync_restart");  // once is enough
    EXPECT_EQ(far->story(), "");
    say("sync_complete");
    play("wait 2000ms\nexpect scene home");
}

TEST_F(Games, InTheSimulatorAGameAlsoBeginsHereWithTheCharacterOfTheInvitation) {
    app().pf.isSimulator = true;
    tap("remote-draw");
    tap("cooperation");
    tap("device-far");
    wait(2000);
    ASSERT_EQ(scenes().currentName(), screenOf(Mode::cooperation));
    // story() is also what fills far->messages, which is read next.
    far->story();
    const LinkMessage& sent = far->messages.at(0);
    const RemoteDrawParams theirs = connect::readRequest(sent.data, sent.bytes).request.value().game;
    const RemoteDrawParams ours = scenes().current().as<MyScene>()->info<RemoteDrawParams>();
    EXPECT_TRUE(ours.courseInfo && ours.courseInfo == theirs.courseInfo);
    // The two children get halves 1 and 2, whichever way round.
    EXPECT_EQ(ours.configIndex + theirs.configIndex, 3);
}

TEST_F(Games, FinishingEndsAStrokeUnderTheQuestionButNotThePartners) {
    join(Mode::vs);
    wait(4000);
    partnerDraws(100, false);
    // Finger 5 stays down while the other finger draws and taps its way through the question.
    play("press 300,600 finger 5\nmove 400,600 finger 5\nmove 500,600 finger 5");
    draw();
    finish();
    play("move 1200,600 finger 5\nrelease finger 5\nwait 100ms");
    EXPECT_EQ(far->story(), "touches vs_draw_remote_end ");
    // The 800 comes from draw(); the move to 1200 came after the end and is not recorded.
    EXPECT_EQ(canvas()->getRecordBound()->xMax, 800);
    EXPECT_EQ(canvas("other-canvas")->getFingerCount(), 1);
}

TEST_F(Games, TimeUpClosesTheListOfTvs) {
    join(Mode::cooperation);
    // The partner never says that it has ended, yet the result must come and take the list away.
    tap("tv");
    play("wait 500ms\nexpect \"device-tv\"\nwait 35000ms\nexpect \"result\"\nexpect no \"device-tv\"");
}

TEST_F(Games, TimeUpClosesTheQuestionAndWaitsForThePartnersLastStrokes) {
    join(Mode::cooperation);
    partnerDraws(100, false);
    wait(4000);
    draw();
    tap("finish");
    wait(30000);
    play("expect no \"alert\"\nexpect \"mask\"\nexpect no \"result\"");
    // Nobody confirmed the question; running out of time sends the end by itself.
    EXPECT_EQ(far->story(), "touches cooperation_draw_remote_end ");
    partnerDraws(200);
    say("remote_end");
    play("expect \"result\"");
    partnerDraws(300);
    say("remote_undo");
    EXPECT_EQ(strokes("other-canvas"), 2);
    EXPECT_TRUE(app().config.canConnect);
    finishFileWork();
    ASSERT_EQ(SavedDrawings().all().size(), 1u);
    EXPECT_EQ(SavedDrawings().all()[0].type, "remote_cooperation_draw");
    // Both children share one saved drawing, so its pack must be larger than the stream of the own
    // canvas alone.
    EXPECT_GT(readFile(SavedDrawings().all()[0].dataDir + "draw.pack")->size(),
              canvas()->packer()->stream().size());
}

TEST_F(Games, EachPropPlaysOnceAndOnlyGoodFacesLand) {
    join(Mode::vs);
    wait(4000);
    say("magic_props", "art");
    say("magic_props", "octopus");
    say("magic_props", "art");
    say("magic_props", "../tada");
    // The second "art" is refused because it has been played, and the last name is no prop, so the
    // octopus stays.
    play("expect \"prop-octopus\"\nexpect no \"prop-art\"");
    tap("tada");
    tap("tada");
    EXPECT_EQ(far->story(), "vs_draw_magic_props ");
    draw();
    finishBoth();

    const std::string good = connectEmojis()[2];
    // Not an emoji, no position, half a position, a word in place of a number, and a number that
    // is not finite.
    for (const std::string& bad : {std::string("assets/images/buttons/back.png,0,0"), good, good + ",1",
                                   good + ",x,1", good + ",1,nan"})
        say("emoji", bad);
    EXPECT_EQ(count("face"), 0);
    say("emoji", good + ",99999,-7");
    // Too far to the right is held at the edge, (620 - 96) / 2 = 262, while -7 lies within the
    // range and stays.
    EXPECT_EQ(findShown("one/face")->x, (620 - 96) / 2);
    EXPECT_EQ(findShown("one/face")->y, -7);
    for (int i = 0; i < 60; ++i) say("emoji", good + ",0,0");
    // 61 faces were sent, but no more than 50 stand at once.
    EXPECT_EQ(count("face"), 50);
    play("wait 7000ms\nexpect no \"face\"");
}

TEST_F(Games, PropsAreHeardByAChildWhoComesFromTheFruitMachine) {
    gotoScene(scene_info::mini_game({.typeName = "animal", .gameName = "fruit_machine"}));
    wait(1500);
    join(Mode::vs);
    wait(4000);
    say("magic_props", "art");
    wait(1000);
    EXPECT_TRUE(SoundLoader.isPlaying("fruit_machine_oil"));
}

TEST_F(Games, LeavingAtOnceLosesNoDrawingAndEachHasItsOwnBounds) {
    join(Mode::vs);
    wait(4000);
    draw();
    partnerDraws(500);
    say("remote_end");
    finish();
    // Leaves 200 ms after the end without finishFileWork(), so the way home itself must not lose
    // the saving.
    play("wait 200ms\ntap \"result/back\"\nwait for scene home");
    ASSERT_EQ(SavedDrawings().all().size(), 2u);
    EXPECT_EQ(saved(0).type, "remote_vs_draw");
    // The partner's stroke at 500 is stored 1024 lower, at 1524; the own one keeps its 900.
    EXPECT_EQ(saved(0).bounds->yMin, 1024 + 500);
    EXPECT_EQ(saved(1).bounds->yMin, 900);
    EXPECT_EQ(far->story(), "touches vs_draw_remote_end lost ");
}

// Both children lose the drawing then, also when only the partner has drawn.
TEST_F(Games, WhoeverLeavesAPartnerIsAskedFirst) {
    // Nothing may reach the partner while the question is still open.
    const auto tapBack = [this] {
        tap("back");
        play("expect \"alert\"");
        EXPECT_EQ(far->story(), "");
    };
    for (const Mode game : {Mode::tutorial, Mode::pingpong, Mode::cooperation, Mode::vs}) {
        join(game);
        EXPECT_TRUE(scenes().current().as<MyScene>()->holdsUnsavedWork());
        tap("drop");
        tapBack();
        tap("alert-2");
        play("wait 1000ms\nexpect scene " + screenOf(game));
        tapBack();
        tap("alert-1");
        EXPECT_EQ(far->story(), "lost ");
        play("wait 3000ms\nexpect scene home");
    }
    join(Mode::cooperation);
    tap("drop");
    tapBack();
    // The question is left unanswered here, and the end of the time has to close it.
    play("wait 40000ms\nexpect \"result\"\nexpect no \"alert\"");
}

TEST_F(Games, AnEmptyCanvasIsNoFailureButAFullDiskIs) {
    join(Mode::vs);
    wait(4000);
    partnerDraws(500);
    wait(65000);  // the partner never says that it has ended
    play("expect \"reward2/reward\"\nexpect no \"alert\"\nexpect no \"ribbons\"");
    EXPECT_TRUE(SavedDrawings().all().empty());

    // A file of this name keeps the folder from being created, so saving fails. The child is told,
    // and the ribbons still follow.
    ASSERT_TRUE(writeFile("data", "in the way of the folder"));
    join(Mode::pingpong);
    partnerDraws(100);
    say("remote_end");
    play("wait for \"alert\"");
    tap("alert-1");
    play("wait for \"ribbons\"");
}

TEST_F(Games, AnInvitationOverALostGameLeavesNoDeadPage) {
    join(Mode::pingpong);
    far->disconnect("near");
    play("wait 100ms\nexpect \"alert\"");
    // The new invitation arrives while the dialog about the lost partner is still open, and is
    // then withdrawn.
    other->ask({});
    wait(100);
    other->signal("dual_draw_master_cancel");
    play("wait 3000ms\nexpect no \"alert\"\nexpect scene home\nexpect no \"loading\"");
}

TEST_F(Games, AMenuWithoutAHandlerSaysThatTheGameIsNotReady) {
    bool isClosed = false;
    Context owner;
    showEntryMenu(*currentView(), owner, "entry", {.onClose = [&] { isClosed = true; }});
    tap("vs");
    // The text says that the game is still being developed.
    play("expect text \"游戏正在开发中\"");
    tap("alert-1");
    tap("entry/close");
    EXPECT_TRUE(isClosed);
    play("expect no \"entry\"");
}

TEST_F(Games, TheButtonThatEndsATurnPulsesWhenNothingHappens) {
    join(Mode::pingpong);
    say("remote_next");
    draw();
    // With the 100 ms at the end of draw() this makes 1.8 seconds of rest; the pulse, which starts
    // by shrinking, must begin within the next 450 ms.
    wait(1700);
    EXPECT_EQ(findShown("next")->xScale, 1);
    wait(450);
    EXPECT_LT(findShown("next")->xScale, 1);
}

TEST_F(Games, ARoleWithoutHalvesIsAnsweredNo) {
    // Goes around join(), since no dialog appears that could be tapped.
    far->ask(
        {.mode = Mode::cooperation,
         .game = {
             .partnerScreen = {1536, 2048}, .courseInfo = wholeCharacters("photo").at(0), .configIndex = 1}});
    wait(200);
    EXPECT_EQ(far->story().find("cooperation_draw_answer_no"), 0u);
}

TEST_F(Games, EveryHalfOfEveryRoleHasSomethingToDraw) {
    for (const auto& [role, halves] : roleConfig())
        for (const Character& character : wholeCharacters(role))
            for (const int half : {1, 2}) {
                const Ref<SpineCoorperation> shown = SpineCoorperation::of(character, half);
                EXPECT_TRUE(shown->getDrawRegion()) << character.spineJsonPath << " " << half;
                // Takes each figure away again, so that they do not pile up over all the roles.
                shown->removeSelf();
            }
}

}  // namespace
}  // namespace ruxi::two_device
