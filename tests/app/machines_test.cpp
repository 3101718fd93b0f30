/*
 * Plays whole games on the machines through scripts of taps, drags and waits, then checks what the
 * program shows, plays and keeps in memory. The fixture starts the program once per test, and
 * open() brings a machine on screen, also in place of another one. Time passes as the scripts wait
 * or the engine is ticked, so the waits in a script decide which moment of a game a check meets.
 * The helpers walk the display tree for visible objects, and the characters found there are
 * compared by the names of their parts.
 */
#include <fstream>
#include <set>

#include "app/animations/color_salute.h"
#include "app/animations/splats.h"
#include "app/courses/spine_record.h"
#include "app/machines_fixture.h"
#include "app/ui/scene_mini_game/light_run.h"
#include "app/ui/scene_mini_game/mini_game_entry_select.h"
#include "engine/display/helpers.h"
#include "engine/display/touches.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "lib/assets/course_info.h"
#include "lib/config/app.h"
#include "lib/media/sound_list.h"
#include "test_run.h"

namespace ruxi::mini_game {
namespace {

// The objects of a class, back to front. One that blinks counts as shown.
template <class T>
std::vector<Ref<T>> allShown(const Group& group = stage()) {
    // The walk is depth first, and an object comes before its own children. A hidden object is
    // skipped together with all that lies inside it. The group passed in is neither tested for
    // visibility nor added itself.
    std::vector<Ref<T>> found;
    for (const Ref<DisplayObject>& child : group.children()) {
        if (!child->isVisible) continue;
        if (const Ref<T> wanted = child.as<T>()) found.push_back(wanted);
        if (const Ref<Group> inner = child.as<Group>())
            std::ranges::move(allShown<T>(*inner), std::back_inserter(found));
    }
    return found;
}

// A set drops order and duplicates, so two roles compare equal when the same part names occur in
// both.
std::set<std::string> partsOf(const SpineRole& role) {
    std::set<std::string> names;
    for (const RolePart& part : role.parts()) names.insert(part.object->name);
    return names;
}

// The popup has to be open, since its group is dereferenced without a check, and at(0) throws when
// no record is shown in it.
std::set<std::string> partsInPopup() {
    return partsOf(*allShown<SpineRecord>(*findShown("mini_game_complete").as<Group>()).at(0));
}

// The last test of this file gets "01" from a tap with the same x at y 540. At y 1750 the answer
// has to come from much further down the screen.
TEST_F(MachinesTest, TheVendingMachinesNextShelfPeepsOut) {
    open("vending_machine");
    play("wait 1000ms\ntap 330,1750\nexpect text \"07\"");
}

// --- All machines

struct MachineRoads : MachinesTest, testing::WithParamInterface<const char*> {};

// The script of the machine is cut into three pieces, so that the program can be inspected between
// them: up to the popup, up to the first tap on "next_step", and the rest. Both marks have to be
// in the file. Without one of them find() gives npos, and the substr() that starts there throws.
TEST_P(MachineRoads, leadFromTheCatalogueToACourseWithTheCharacterOfThePopup) {
    std::ostringstream file;
    file << std::ifstream(sourceFile(std::string("tests/app/") + GetParam() + "_test.play")).rdbuf();
    const std::string lines = file.str();
    const std::size_t course = lines.find("# The course"), firstStep = lines.find("tap \"next_step\"");
    // play() asserts inside a function of its own, which ends only that function. The macro passes
    // the failure on, so that the popup isn't read when the game never reached it.
    ASSERT_NO_FATAL_FAILURE(play(lines.substr(0, course)));
    const std::set<std::string> won = partsInPopup();
    ASSERT_NO_FATAL_FAILURE(play(lines.substr(course, firstStep - course)));
    // The course is compared before its first step is tapped, with the set that was read while the
    // popup was still open.
    EXPECT_EQ(partsOf(*allShown<SpineRecord>().at(0)), won);
    play(lines.substr(firstStep));
}
// Each name also picks the script, for example tests/app/pinball_test.play.
INSTANTIATE_TEST_SUITE_P(Machines, MachineRoads,
                         testing::Values("vending_machine", "fruit_machine", "slot_machine", "egg_machine",
                                         "pinball"));

// One case has the "../" in the name of the game and the other in the name of the role, so both
// names have to be checked before they are used.
TEST_F(MachinesTest, anUnknownMachineOrRoleLeadsToTheCatalogue) {
    for (const auto& [game, role] :
         {std::pair{"../scene_home", "animal"}, {"slot_machine", "../shape/animal"}}) {
        // The capture surrounds just open(), and it has to be fetched before the next case begins
        // another one. The message is expected to quote the refused name, hence the quotation mark
        // before the dots.
        testing::internal::CaptureStderr();
        EXPECT_FALSE(open(game, role));
        EXPECT_NE(testing::internal::GetCapturedStderr().find("\"../"), std::string::npos);
        // Walking back to the home scene also gives the second case the same start as the first.
        play("expect scene items\ntap \"back\"\nwait 2000ms\nexpect scene home");
    }
}

// Each case stops a game at another moment, leaves by the back button and compares what remains
// with a count taken beforehand.
TEST_F(MachinesTest, goingBackFromAnyStateLeavesNothingBehind) {
    // The scripts build on each other: a character is chosen, then "pig" is tapped, then the coin
    // is dragged to 1254,680. Cases can therefore stop after any of these steps.
    const std::string choose = "tap \"character 1\"\nwait 400ms\n", pig = choose + "tap \"pig\"\n",
                      pay = pig + "wait 900ms\ndrag \"coin\" 1254,680 over 100ms\n",
                      pull = "tap \"trigger\"\n";
    // Two taps on the test square pick item3, the one that brings the OilSplats in the light ring
    // tests.
    const std::string paint = "tap 1500,2000\ntap 1500,2000\n" + pull;
    const std::string launch = "drag \"stick\" 1388,1900 over 200ms\nwait 500ms\n";
    // The waits after the same pull differ so that leaving meets different phases. Cases with
    // finger 2 keep it down while the back button is tapped.
    const std::pair<const char*, std::string> cases[] = {
        {"vending_machine", ""},
        {"vending_machine", choose},
        {"vending_machine", pig + "wait 900ms\npress \"coin\" finger 2"},
        {"vending_machine", pay},
        {"vending_machine", pay + "wait 3500ms"},
        {"vending_machine", pay + "wait 3500ms\ntap \"card\"\nwait 400ms"},
        {"slot_machine", pull},
        {"slot_machine", pull + "wait 2000ms"},
        {"slot_machine", pull + "wait 5800ms"},
        {"slot_machine", pull + "wait 8000ms"},
        {"slot_machine", pull + "wait 12000ms\ntap \"btn_again\""},
        {"fruit_machine", pull + "wait 4000ms"},
        {"fruit_machine", paint + "wait 7500ms"},
        {"fruit_machine", paint + "wait 13000ms"},
        {"egg_machine", pull + "wait 2000ms"},
        {"egg_machine", pull + "wait 8000ms"},
        {"pinball", "press \"stick\" finger 2"},
        {"pinball", launch + "press \"left-region\" finger 2"},
        {"pinball", launch + "wait 20000ms"},
        {"pinball2", "press \"stick\" finger 2"},
        {"pinball2", launch},
    };
    const auto leave = [&] { play("tap \"back\"\nwait 3000ms\nexpect scene items"); };
    for (const char* game : {"vending_machine", "slot_machine"})
        open(game);  // sounds that machines share stay loaded
    leave();
    // The count is taken after two machines were opened and left, so that what stays loaded for
    // good is part of it and doesn't look like a leak of the first case.
    const int objects = RefCounted::liveObjects();
    for (const auto& [game, lines] : cases) {
        SCOPED_TRACE(game + (": " + lines));
        open(game);
        play(lines);
        leave();
        // The finger stays down during the whole way back, so leaving is tried with a touch in
        // progress. It lifts here, which keeps the next case from starting with it.
        if (touches().isPressed(2)) play("release finger 2");
        // Fewer objects than at the start are fine; only growth is a failure.
        EXPECT_LE(RefCounted::liveObjects(), objects);
        // A listener left here would go on working for a machine that is gone.
        EXPECT_TRUE(enterFrame().isEmpty());
        EXPECT_FALSE(physics::isRunning() || physics::bodyCount() || physics::jointCount());
        EXPECT_FALSE(SoundLoader.findSound("game_common_success1"));
        // Channels 1 and 2 are left out of this check.
        for (int channel = 3; channel <= soundChannelCount; ++channel)
            EXPECT_FALSE(soundOn(channel).isActive());
    }
}

// Listens on each tick for the known sounds of a machine and writes their names down in the order
// heard, which is then compared with the expected line.
TEST_F(MachinesTest, eachStepOfAGameHasItsSound) {
    const std::string choose = "tap \"character 1\"\nwait 400ms\ntap \"pig\"\nwait 900ms\n";
    // Six taps pick the snail, which gives no character, so no success sound is expected in that
    // case.
    std::string toTheSnail;
    for (int taps = 0; taps < 6; ++taps) toTheSnail += "tap 1500,2000\n";
    const struct {
        std::string game, lines, sounds;
    } cases[] = {
        {"slot_machine", "press \"trigger\"",
         "switch spin select spin select spin select stop stop stop success1"},
        {"fruit_machine", toTheSnail + "press \"trigger\"", "switch spin stop stop stop"},
        {"vending_machine", choose + "drag \"coin\" 1254,680 over 100ms", "switch processing"},
    };
    for (const auto& [game, lines, sounds] : cases) {
        // The success sound has no machine in its id, while the others are put together, for
        // example "slot_machine_spin3".
        std::vector<std::string> ids = {"game_common_success1"};
        for (const char* name : {"spin1", "spin2", "spin3", "spin4", "spin5", "spin6", "switch", "switch2",
                                 "select", "stop", "processing"})
            ids.push_back(game + "_" + name);
        open(game);
        play(lines);
        std::string heard;  // a run of spin sounds counts as one
        // The condition never holds, so the full 15000 ms are listened to and a sound too many is
        // noticed as well. The result of advanceUntil() says nothing here.
        advanceUntil(
            [&] {
                for (const std::string& id : ids) {
                    if (SoundLoader.plays(id).empty()) continue;
                    // Stopping the sound makes it count once; otherwise it would be found again on
                    // each tick until it ended.
                    SoundLoader.stop(id);
                    // What follows the last underscore is the name: "game_common_success1" becomes
                    // "success1".
                    const std::string name = id.substr(id.rfind('_') + 1);
                    // After " switch spin" a further "spin4" adds nothing, but after " select" it
                    // starts a new " spin".
                    if (!name.starts_with("spin"))
                        heard += " " + name;
                    else if (!heard.ends_with("spin"))
                        heard += " spin";
                }
                return false;
            },
            15000);
        EXPECT_EQ(heard, " " + sounds);
    }
}

// Finger 1 goes down first on "btn_next", yet finger 2 lifts first from "btn_again". The game
// therefore has to stay in its scene, and a new pull has to lead to another result.
TEST_F(MachinesTest, ofTwoFingersOnThePopupsButtonsTheFirstToLiftDecides) {
    open("slot_machine");
    play("tap \"trigger\"");
    ASSERT_TRUE(advanceToResult());
    play(R"(press "btn_next"
            press "btn_again" finger 2
            release finger 2
            release
            wait 3000ms
            expect scene mini_game
            tap "trigger")");
    EXPECT_TRUE(advanceToResult());
}

TEST_F(MachinesTest, theRemoteButtonLeavesThePopupOpen) {
    Context owner;
    int calls = 0;
    // The popup is made directly, without a game behind it, so that the calls of its callback can
    // be counted.
    const Ref<MiniGameEntrySelect> popup = create<MiniGameEntrySelect>(
        {.preview = Character{"animal"}.createRole(), .onRemote = [&] { ++calls; }}, owner);
    play("tap \"btn_remote\"\nwait 400ms\ntap \"btn_remote\"");
    // The second tap can only count if the first one left the button in place.
    EXPECT_EQ(calls, 2);
    // The callback refers to a local variable, so the popup has to go before the test ends.
    popup->removeSelf();
}

// --- The slot machine

TEST_F(MachinesTest, theSlotMachineGivesWhatItsMiddleRowShows) {
    // Each course has parts of its own on the reels, so the whole game is played once for each.
    for (const CourseInfo& course : courseInfo(app().config.age_suffix)) {
        SCOPED_TRACE(course.name);
        const Ref<Machine> machine = open("slot_machine", course.name);
        EXPECT_TRUE(enterFrame().isEmpty()) << "standing reels let the screen rest";
        play("tap \"trigger\"\nwait 3000ms\ntap \"trigger\"");
        ASSERT_TRUE(advanceToResult());

        // The indicator marks the height of the middle row, and the parts are sorted by their
        // distance from it.
        const Vec2 middle = findShown("indicator")->worldPlace();
        std::vector<std::string> row;
        int inWindow = 0;
        for (const Ref<SpineRole>& part : allShown<SpineRole>(*findShown("group").as<Group>())) {
            const double offset = std::abs(part->worldPlace().y - middle.y);
            // A distance below 1 means that the reel has come to rest exactly on the row. The
            // variant's name belongs to the parent of the part, not to the part itself.
            if (offset < 1) row.push_back(part->parent()->name);
            if (offset < 361) ++inWindow;
        }
        EXPECT_EQ(row.size(), course.name == "human" || course.name == "face3" ? 4u : 3u);
        // Three rows are visible: 4 reels show 12 parts and 3 reels show 9.
        EXPECT_EQ(inWindow, 3 * std::ssize(row));
        const Character& result = *machine->currentRoleInfo();
        EXPECT_TRUE(result.isValid());
        // Each variant of the row has to occur exactly once in the result, in whatever place.
        for (const std::string& variant : row)
            EXPECT_EQ(std::ranges::count(result.combinationKey, variant), 1);
    }
}

// --- The light ring

struct LightRing : MachinesTest {
    // The test square picks the item, one further with each tap.
    Ref<Machine> runTo(int taps, const std::string& item) {
        // Opens the light ring, picks the item by taps and follows the light field by field. After
        // stepPastMin + 1 changes, the item has 5000 ms to appear in the display.
        const Ref<Machine> machine = open("fruit_machine");
        for (int i = 0; i < taps; ++i) play("tap 1500,2000");
        play("tap \"trigger\"");
        for (int steps = 0; steps <= RunLengths::stepPastMin; ++steps) ticksToNextField();
        EXPECT_TRUE(advanceUntil([&] { return static_cast<bool>(findShown("show/" + item)); }, 5000));
        return machine;
    }
    // Gives null when no light is shown, which the tests take as the end of a run without a prize.
    static Ref<DisplayObject> light() {
        for (const Ref<Rect>& rect : allShown<Rect>())
            if (rect->name == "light") return rect;
        return nullptr;
    }
    // Returns the ticks until another object is the light, counting the tick that brings the
    // change. The light going out or coming on is a change too. The limit of 1000 ends the loop
    // when nothing moves.
    int ticksToNextField() {
        const Ref<DisplayObject> lit = light();
        int ticks = 0;
        for (; light() == lit && ticks < 1000; ++ticks) engine.tick();
        return ticks;
    }
};

TEST_F(LightRing, itemsPlayTheirPrankAndSendTheLightOn) {
    using namespace animations;
    // Each row holds the taps that pick an item and what is expected after it: the rest, the speed
    // and direction of the light, and how many splats or salutes are shown.
    const struct {
        int taps;
        const char* item;
        double rest;  // ms that the light stays
        int ticksPerField;
        Vec2 way;  // to the next field
        std::size_t paint, ink, salutes;
    } cases[] = {
        {1, "item2", 2400, 2, {1, 0}, 0, 0, 0},  {2, "item3", 8400, 3, {0, 1}, 1, 0, 0},
        {3, "item4", 0, 3, {0, -1}, 0, 0, 0},    {4, "item5", 8400, 3, {0, -1}, 0, 1, 0},
        {5, "item6", 7400, 3, {0, -1}, 0, 0, 1},
    };
    for (const auto& [taps, item, rest, ticksPerField, way, paint, ink, salutes] : cases) {
        SCOPED_TRACE(item);
        const Ref<Machine> machine = runTo(taps, item);
        const Vec2 place = light()->worldPlace();
        // The first call measures how long the light rests on the item. Ticks times tickTime gives
        // milliseconds, with 100 to spare either way.
        EXPECT_NEAR(ticksToNextField() * tickTime, rest, 100);
        const Vec2 step = light()->worldPlace() - place;
        // The product equals the length only if the step goes the expected way. For a way of {0,
        // -1}, a step of {0, -150} gives 150, a sideways one 0 and the opposite one -150.
        EXPECT_NEAR(dot(step, way), step.length(), 1);
        // The second call begins on a fresh field, so it measures the running speed without the
        // rest.
        EXPECT_EQ(ticksToNextField(), ticksPerField);
        EXPECT_EQ(allShown<OilSplats>().size(), paint);
        EXPECT_EQ(allShown<InkSplats>().size(), ink);
        EXPECT_EQ(allShown<ColorSalute>().size(), salutes);

        // Unless the snail comes first, the game ends with the character in the display.
        ASSERT_TRUE(advanceUntil([&] { return machine->currentRoleInfo() || !light(); }, 300000));
        // Here the light went out without a prize, so there is no popup to compare with.
        if (!machine->currentRoleInfo()) continue;
        EXPECT_EQ(partsOf(*allShown<SpineRecord>(*findShown("show").as<Group>()).at(0)), partsInPopup());
    }
}

TEST_F(LightRing, theTicksOfAQuickRunDoNotAddUp) {
    runTo(1, "item2");
    // The first of the nine changes waits out the rest on item2, and the others bring the light
    // back into its run.
    for (int field = 0; field < 9; ++field) ticksToNextField();
    double power = 0;  // of all that is heard at once; a tick of its own has 1
    // Squared volumes are added up as powers: four ticks at volume 0.3 give 4 * 0.09 = 0.36, which
    // lies between the limits. The lower limit makes sure that something is heard at all.
    for (int note = 1; note <= 6; ++note)
        for (const SoundPlay& tick : SoundLoader.plays("fruit_machine_spin" + std::to_string(note)))
            power += tick.volume() * tick.volume();
    EXPECT_GT(power, 0.2);
    EXPECT_LT(power, 1);
}

TEST_F(LightRing, theSnailGivesNothingAndTheLeverWorksAgain) {
    const Ref<Machine> machine = runTo(6, "item1");
    // By now the snail's turn is over, the light is gone and nothing listens for frames any more.
    play("wait 8200ms\nexpect no \"light\"");
    EXPECT_FALSE(machine->currentRoleInfo());
    EXPECT_TRUE(enterFrame().isEmpty());
    // The test list goes on with the octopus.
    play("tap \"trigger\"\nwait 13000ms\nexpect \"show/item5\"");
    // One InkSplats is what item5 brings in the table above too.
    EXPECT_EQ(allShown<animations::InkSplats>().size(), 1u);
}

// --- The vending machine

struct Vending : MachinesTest {
    // The machine is a member with an initialiser, so it is already open when this body runs,
    // although it is declared further down.
    Vending() { play("tap \"character 3\"\nwait 400ms\ntap \"pig\""); }
    // Takes the card and names the skeleton file of the character won. Without a character the
    // result is empty, so the comparison fails instead of reading through null.
    std::string bought() {
        play("wait 3500ms\ntap \"card\"");
        return machine->currentRoleInfo() ? machine->currentRoleInfo()->spineJsonPath : "";
    }
    Ref<Machine> machine = open("vending_machine");
};

// Finger 2 holds the coin at the place where it would pay, and then another character is chosen.
// Lifting the finger must not buy anything.
TEST_F(Vending, choosingTakesTheCoinFromAFingerThatHoldsIt) {
    play(R"(wait 1000ms
            press "coin" finger 2
            move 1254,680 finger 2
            tap "character 4"
            release finger 2
            wait 4000ms
            expect no "card"
            tap "pig"
            wait 1000ms)");
    // The coin is back at the bottom, far from the 680 where the finger held it.
    EXPECT_GT(findShown("coin")->worldPlace().y, 1050);
    play("drag \"coin\" 1254,680 over 100ms");
    // The files count from 0, so "character 4" comes from skeleton-3.json.
    EXPECT_TRUE(bought().ends_with("skeleton-3.json"));
}

TEST_F(Vending, aCoinPaidBeforeThePawRestsStillLocksTheChoice) {
    // The coin is paid after 500 ms instead of the usual 1000 ms. The later tap on "character 1"
    // must leave "character 3" chosen, which comes from skeleton-2.json.
    play("wait 500ms\ndrag \"coin\" 1254,680 over 50ms\nwait 800ms\ntap \"character 1\"\nexpect text \"03\"");
    EXPECT_TRUE(bought().ends_with("skeleton-2.json"));
}

TEST_F(Vending, theCoinNeverSinksBelowThePawAndReturnsWhenItsTouchIsCancelled) {
    play("wait 1000ms\npress \"coin\"");
    const Ref<DisplayObject> coin = findShown("coin");
    // This place is in the coordinates of the coin's parent, while the scripts and worldPlace()
    // use those of the screen. The two must not be mixed.
    const Vec2 home{coin->x, coin->y};
    play("move 900,1800");
    EXPECT_LT(coin->x, home.x - 100);
    // Sideways the coin follows the finger, but below its resting height y is held, hence the
    // exact comparison.
    EXPECT_EQ(coin->y, home.y);
    play("move 1254,680");
    EXPECT_LT(distance(coin->worldPlace(), {1254, 680}), 10) << "it is under the finger again";
    // The coin is cancelled right where a release would pay. The release that follows must
    // therefore bring no card, and the coin has to go home.
    cancelAllTouchEvent(*coin);
    play("release\nwait 4000ms\nexpect no \"card\"");
    EXPECT_LT(distance({coin->x, coin->y}, home), 0.01);
}

TEST_F(Vending, theCardEndsUpWholeAndGoesWithTheNextGame) {
    play("wait 1000ms\ndrag \"coin\" 1254,680 over 100ms\nwait 3600ms");
    const Bounds card = findShown("card")->contentBounds();
    EXPECT_GT(card.height(), 280);
    // The tap goes 20 below the upper edge of the card: with yMin at 1500.7 it lands at y 1520.
    play("tap 550," + std::to_string(static_cast<int>(card.yMin) + 20));
    play("wait 400ms\ntap \"btn_again\"\nwait 400ms\nexpect no \"card\"");
}

TEST_F(MachinesTest, theShelvesTakeNoTouchUntilTheyHaveScrolledToTheirFirstPage) {
    // open() isn't used here, because its 2000 ms would already be past the moment under test.
    gotoScene(scene_info::mini_game({.typeName = "animal", .gameName = "vending_machine"}));
    // The same tap is tried twice, first at 600 ms, where it must have no effect, and then 600 ms
    // later, where it must choose "01".
    play("wait 600ms\ntap 330,540\nexpect no \"indicator\"\nwait 600ms\ntap 330,540\nexpect text \"01\"");
}

}  // namespace
}  // namespace ruxi::mini_game
