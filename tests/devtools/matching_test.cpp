/*
 * Plays the matching games of the levels with simulated fingers, both as stations of a test yard
 * and as sections of the road. The fixture drives the car to a game, which takes the car away, and
 * a game counts as finished once the car can be controlled again. Helpers build on one another:
 * moveFinger makes a path of touches, pull and carry make a drag of it, and match, build and load
 * solve whole games. Simulated time passes only through ticks and waits, so the sounds and places
 * checked depend on the waits chosen.
 */
#include "engine/app/inspect.h"
#include "engine/base/random.h"
#include "engine/physics/world.h"
#include "engine/time/clock.h"
#include "engine/time/frames.h"
#include "levels/games/matching/match_card.h"
#include "levels/games/matching/train_match.h"
#include "levels/games/mini_games.h"
#include "lib/system/screen.h"
#include "monkey.h"
#include "yard_fixture.h"

namespace ruxi::devtools {
namespace {

using namespace levels;
using Names = std::vector<std::string>;

const Names wagons = {"slot1", "slot2", "slot3"}, loads = {"pumpkin", "cheese", "present", "apples"};

// Notes the sounds in order of request. Loops get a prefix, so that starting, stopping and playing
// the same name can be told apart.
class HeardSounds : public GameSounds {
  public:
    void play(const std::string& name) override { heard.push_back(name); }
    void truckMove(const std::string& name) override { heard.push_back("loop " + name); }
    void truckStop(const std::string& name) override { heard.push_back("stop " + name); }
    Names heard;
};

struct MatchingTest : YardFixture {
    void openSection(int number) {
        openRoad({{"road/levelstart", "road/level" + std::to_string(number), "road/levelend"}, false});
    }
    // A station of the yard, or the game of a section, with the camera on it.
    void arriveAt(const std::string& station) {
        if (station == "train" || station == "lorry") {
            openSection(station == "train" ? 7 : 10);
            driveTo("arrival", -200);
        } else {
            open("trials/matching");
            driveTo(station, -100);
        }
        wait(2500);
        // The game must hold the car by now. Otherwise getsCarBack() would be true at once and
        // prove nothing.
        ASSERT_FALSE(host->isCarControllable());
    }
    // Of what happens meanwhile.
    Names soundsOf(const std::function<void()>& doing) {
        const Ref<HeardSounds> sounds = new HeardSounds;
        // The recorder hears only what is requested while doing() runs, so a caller has to include
        // the wait for later sounds in it.
        const Ref<GameSounds> usual = std::exchange(ctx().host->sndMgr, sounds);
        doing();
        ctx().host->sndMgr = usual;
        return sounds->heard;
    }

    // Goes in 20 equal steps with a frame after each, so drags and scrolling see a movement and
    // not a jump. From x = 100 to 300 the finger passes 110, 120 and so on.
    void moveFinger(long finger, Vec2 to) {
        const Vec2 from = touches().placeOf(finger);
        for (int step = 1; step <= 20; ++step) {
            touches().move(finger, from + (to - from) * (step / 20.0), engineTime());
            engine.tick();
        }
    }
    // Up first, and then to the goal. The finger stays down.
    void pull(const Ref<DisplayObject>& object, Vec2 to, long finger = 1) {
        touches().press(finger, object->worldPlace(), engineTime());
        // Smaller y is higher. From y = 1400 to a goal at 1300 the finger first rises to 1100 and
        // then comes down; for a goal at 700 it rises straight to that height.
        moveFinger(finger, {object->worldPlace().x, std::min(to.y, object->worldPlace().y - 300)});
        moveFinger(finger, to);
    }
    void letGo(long finger = 1) { touches().release(finger, touches().placeOf(finger), engineTime()); }
    // The wait after letting go leaves time for the object to land or fly back before the next
    // step looks at it.
    void carry(const Ref<DisplayObject>& object, Vec2 to) {
        pull(object, to);
        letGo();
        wait(350);
    }

    Vec2 placeOf(const std::string& name) const { return object(name)->worldPlace(); }
    Ref<DisplayObject> cardOn(const std::string& place) const {
        Ref<DisplayObject> last;
        // Cards are siblings of the place and not its children, so they are found by distance. If
        // several lie within 5 units, the last in child order is taken; with none the result is
        // null.
        for (const Ref<DisplayObject>& child : object(place)->parent()->children())
            if (child.as<MatchCard>() && distance(child->worldPlace(), placeOf(place)) < 5) last = child;
        return last;
    }
    // The cell "shape07" belongs to the card "shade07".
    Ref<DisplayObject> cellFor(const std::string& place) const {
        // Cutting five letters from "shade07" leaves "07", which gives "picker/shape07". A card
        // must lie on the place, but the cell may be absent, and then the result is null.
        return findShown("picker/shape" + cardOn(place)->name.substr(5));
    }
    bool showsShape(const std::string& place) const { return cardOn(place).as<Group>()->child(1)->isVisible; }

    void match(const Names& places) {
        // A shape whose cell is not shown is passed over. So the call also works on a
        // half-finished game, and naming a place twice does no harm.
        for (const std::string& place : places) {
            wait(1000);
            if (const Ref<DisplayObject> cell = cellFor(place)) carry(cell, placeOf(place));
        }
    }
    void build() {
        for (const auto& [cell, brick] :
             {std::pair{"gate", "brick1"}, {"block", "brick2"}, {"roof", "brick3"}})
            if (const Ref<DisplayObject> shown = findShown(std::string("picker/") + cell))
                carry(shown, placeOf(brick));
    }
    // Some may lie under others, or tumble out again.
    void load() {
        // Cargo that already touches the bed is left alone, so a later round picks up just what
        // missed it or fell out.
        for (int round = 0; round < 5; ++round)
            for (const std::string& name : loads)
                if (!object("bed")->contentBounds().meets(object(name)->contentBounds())) {
                    // Let go 250 units above the bed, so that the cargo drops into it.
                    carry(object(name), placeOf("bed") - Vec2{0, 250});
                    wait(500);
                }
    }
    void finish(const std::string& game) {
        if (game == "train") match(wagons);
        if (game == "lorry") load();
        if (game == "bricks") build();
        if (game == "match") match({"goal1", "goal2"});
        if (game == "stones") match({"hollow1", "hollow2", "hollow3"});
    }
    bool getsCarBack() {
        // Looks once a second and gives up after 20 seconds.
        for (int second = 0; second < 20 && !host->isCarControllable(); ++second) wait(1000);
        return host->isCarControllable();
    }

    Monkey monkeyFor(const std::string& game, unsigned seed) {
        return {engine, seed, {.targets = game == "lorry" ? loads : Names{"picker"}}};
    }
};

TEST_F(MatchingTest, BothSectionsArePlayedByFingersFromStartToGoal) {
    for (const auto& [section, game] : {std::pair{7, "train"}, {10, "lorry"}}) {
        SCOPED_TRACE(game);
        openSection(section);
        hold(1, 20000);
        ASSERT_FALSE(host->isCarControllable());
        const Ref<DisplayObject> tail = object(section == 7 ? "tail" : "lorry");
        // Taken before the game is finished. The later check adds the tail's own movement to this
        // edge, scaled by this zoom, so a camera that moves meanwhile does not enter the sum. An
        // edge at 200 and a way of 1000 at zoom 0.5 give 700.
        const double left = tail->contentBounds().xMin, tailStart = tail->x;
        const double zoom = tail->worldXScale();
        finish(game);
        ASSERT_TRUE(getsCarBack());
        EXPECT_FALSE(findShown("picker"));
        EXPECT_FALSE(section == 7 ? cardOn("slot2")->isVisible : object("cheese")->isVisible);

        // There is room to leave the widest screen too.
        run("lh_joint_ctrl,pattern=wheel_joint,isMotorEnabled=bool#true,motorSpeed=float#-300", tail->name);
        wait(8000);
        // The tail's left edge has to be 1152 + 50 units right of the centre, which is beyond the
        // right edge of a screen 2304 wide.
        EXPECT_GT(left + (tail->x - tailStart) * zoom, screen().CX + 2304 / 2 + 50);
        hold(1, 30000);
        EXPECT_EQ(host->unansweredCalls(), Names{"finish"});
    }
}

TEST_F(MatchingTest, EveryGameCanBeFinishedAfterAMinuteOfMindlessFingers) {
    const unsigned seed = testing::UnitTest::GetInstance()->random_seed();
    // The seed changes with the test run, so it is put into the trace for repeating a failure.
    SCOPED_TRACE("seed " + std::to_string(seed));
    for (const std::string game : {"train", "lorry", "bricks", "match", "stones"}) {
        SCOPED_TRACE(game);
        arriveAt(game);
        // The fingers may happen to win, which ends this early. Calling finish() is still right
        // then, as it passes over what is done.
        monkeyFor(game, seed).playUntil([this] { return host->isCarControllable(); }, 60000);
        wait(1000);
        EXPECT_FALSE(findShown("piece"));
        finish(game);
        EXPECT_TRUE(getsCarBack());
    }
}

TEST_F(MatchingTest, LeavingInMidDragOrDepartureLeavesNothingBehind) {
    // Returns counts of live objects, frame listeners, physics bodies and stage children after the
    // level is closed. The game is left either after 100 random finger steps, perhaps in mid-drag,
    // or 1500 ms after it was solved. For the train that is 1850 ms after the last drop, as
    // carry() waits 350 ms itself, so the train is already on its way.
    const auto visit = [&](const std::string& game, bool finishes) {
        arriveAt(game);
        Monkey monkey = monkeyFor(game, 1);
        for (int step = 0; step < 100 && !finishes; ++step) monkey.step();
        if (finishes) finish(game);
        wait(finishes ? 1500 : 0);
        close();
        // Fingers still down would otherwise be carried into the next visit.
        touches().cancelAll();
        wait(1000);
        return std::tuple(RefCounted::liveObjects(), enterFrame().count(), physics::bodyCount(),
                          stage().count());
    };
    for (const std::string game : {"train", "lorry", "bricks", "match", "stones"}) {
        const auto before = visit(game, true);  // makes what lasts for the whole run
        EXPECT_EQ(visit(game, false), before) << game;
        EXPECT_EQ(visit(game, true), before) << game;
    }
}

TEST_F(MatchingTest, AShapeThatIsNotPlacedFliesBackWithOneSound) {
    arriveAt("train");
    // Three ways to miss: the wrong wagon, open space, and a touch cancelled right over the
    // correct place. The last shows that a cancelled drag does not count as a drop.
    const struct {
        Vec2 to;
        bool isTakenAway;
        const char* sound;
    } cases[] = {{placeOf("slot2"), false, "wrong1"},
                 {{700, 200}, false, "drop_block"},
                 {placeOf("slot1"), true, "drop_block"}};
    for (const auto& drop : cases) {
        const Names heard = soundsOf([&] {
            pull(cellFor("slot1"), drop.to);
            drop.isTakenAway ? touches().cancel(1) : letGo();
            wait(350);
        });
        EXPECT_EQ(heard, (Names{"select_block", drop.sound}));
        EXPECT_FALSE(findShown("piece") || showsShape("slot1"));
    }
    // The second "slot1" finds no cell any more and is skipped, so one drag is heard and not two.
    EXPECT_EQ(soundsOf([&] { match({"slot1", "slot1"}); }), (Names{"select_block", "place_block", "right1"}));
    EXPECT_TRUE(showsShape("slot1"));
}

TEST_F(MatchingTest, TheTrainStarts1400MillisecondsAfterTheLastDrop) {
    arriveAt("train");
    match({"slot1", "slot2"});
    pull(cellFor("slot3"), placeOf("slot3"));
    // carry() is avoided here because its wait of 350 ms would use up part of the delay being
    // measured.
    letGo();
    EXPECT_EQ(soundsOf([&] { wait(1350); }), Names{});
    const std::string loop = "minigame_train_move";
    EXPECT_EQ(soundsOf([&] { wait(8000); }),
              (Names{"minigame_train_beep", "loop " + loop, "minigame_end", "stop " + loop}));
}

TEST_F(MatchingTest, TheHouseIsNotFinishedWhileAFingerHoldsABrick) {
    arriveAt("bricks");
    // The second finger keeps the roof, so its cell is hidden and build() passes over it, placing
    // just the other two bricks.
    pull(findShown("picker/roof"), placeOf("brick3"), 2);
    build();
    EXPECT_TRUE(object("brick1")->isVisible && object("brick2")->isVisible);
    EXPECT_FALSE(getsCarBack());
    letGo(2);
    EXPECT_TRUE(getsCarBack());
}

TEST_F(MatchingTest, AShelfWithManyBricksScrollsToItsLast) {
    open("trials/matching");
    std::string list = "brick2";
    for (int more = 0; more < 11; ++more) list += ",brick2";
    run("insert_game,id=many,script=toy_brick,list={" + list + "};mini_game_play,id=many");
    wait(2000);
    const Ref<DisplayObject> last = findShown("picker/block");
    // Makes sure that the cell found starts beyond the right edge. Without this the test could
    // pass with no scrolling at all.
    ASSERT_GT(last->worldPlace().x, screen().R);
    for (int swipe = 0; swipe < 3; ++swipe) {
        touches().press(1, {screen().CX + 500, last->worldPlace().y}, engineTime());
        moveFinger(1, {screen().CX - 500, last->worldPlace().y});
        letGo();
        wait(1500);
    }
    EXPECT_LT(last->contentBounds().xMax, findShown("picker")->contentBounds().xMax);
    pull(last, {700, 700});
    EXPECT_TRUE(findShown("piece") && !last->isVisible);
}

TEST_F(MatchingTest, TwoGoalsThatDrewOneShapeAreBothMatched) {
    int seed = 0;
    do {
        ASSERT_LT(seed, 200);
        // The shapes are drawn while the level opens, so the seed has to be set before that. Seeds
        // from 1 to 200 are tried until both goals get the same card.
        random().seed(++seed);
        open("trials/matching");
    } while (cardOn("goal1")->name != cardOn("goal2")->name);
    driveTo("match", -100);
    wait(2500);
    finish("match");
    EXPECT_TRUE(showsShape("goal1") && showsShape("goal2"));
    EXPECT_TRUE(getsCarBack());
}

TEST_F(MatchingTest, FingersLiftCargoTogetherWhileDraggingIsOn) {
    openSection(10);
    driveTo("arrival", -600);
    // Gives each name a finger of its own, counted from 1, and pulls it straight up to y = 500.
    // What is then above 600 counts as lifted. The places are read before the touches are
    // cancelled, since the cargo falls afterwards; the wait at the start lets it settle from the
    // call before.
    const auto liftedBy = [&](const Names& names) {
        wait(2000);
        Names lifted;
        for (long finger = 0; const std::string& name : names)
            pull(object(name), {placeOf(name).x, 500}, ++finger);
        for (const std::string& name : names)
            if (placeOf(name).y < 600) lifted.push_back(name);
        touches().cancelAll();
        return lifted;
    };
    const Names two = {"pumpkin", "cheese"};
    EXPECT_EQ(liftedBy(two), Names{});
    const Names heard = soundsOf([&] {
        // Enabling twice must not make a finger's press count twice: two objects give two select
        // sounds and not four.
        run("enable_drag;enable_drag");
        EXPECT_EQ(liftedBy(two), two);
    });
    EXPECT_EQ(heard, (Names{"select_block", "select_block", "place_block1", "place_block1"}));
    run("disable_drag");
    EXPECT_EQ(liftedBy(two), Names{});
    run("enable_drag,force=-1");
    EXPECT_EQ(liftedBy(two), Names{});
}

// A train with other shapes and a choice of landing. fades_ is set after the base constructor has
// run, so initMatchType() gives the right answer only to calls made later, such as from init().
class NumberTrain : public TrainMatch {
  public:
    NumberTrain(LevelPiece* piece, LevelContext& context, bool fades)
        : TrainMatch(piece, context), fades_(fades) {}

  private:
    MatchType initMatchType() const override {
        return {trainMatchList("flat_shape"), fades_ ? Landing::fadesAway : Landing::standsInWagon};
    }
    bool fades_;
};

TEST_F(MatchingTest, AShapeMayStandInItsWagonOrFadeAway) {
    for (const bool fades : {false, true}) {
        arriveAt("train");
        // The level's own game is removed first, so that two games do not answer for the same
        // slots.
        ctx().insertedGames.removeAll();
        GameObjects objects;
        // With one slot in the list, a single match completes the game and sends the train off.
        for (const char* name : {"tail", "wagon3", "slot3", "end"}) objects.add(object(name));
        const Ref<MiniGameBase> game = new NumberTrain(pieceOf(object("tail")), ctx(), fades);
        ctx().insertedGames.add(game);
        game->init(objects, {});
        game->play();
        match({"slot3"});
        EXPECT_FALSE(showsShape("slot3"));

        const double before = placeOf("wagon3").x;
        wait(2500);
        const Bounds wagon = object("wagon3")->contentBounds();
        EXPECT_GT(wagon.centre().x, before + 100);
        const Ref<DisplayObject> piece = findShown("piece");
        // The loose piece is gone if it fades. Otherwise it must have travelled with the wagon,
        // which the checks below find by its middle and its lower edge.
        ASSERT_EQ(!piece, fades);
        if (fades) continue;
        EXPECT_NEAR(piece->worldPlace().x, wagon.centre().x, 5);
        EXPECT_NEAR(piece->contentBounds().yMax, wagon.yMax, 10);
    }
}

TEST_F(MatchingTest, AFaultyTrainIsAnErrorOfTheLevel) {
    const std::pair<const char*, const char*> cases[] = {
        {"tail,slot1", "There is no match object for num1"},
        {"wagon1,slot1", "train_tail"},
        {"tail,wagon1,slot1,slot1,slot1,slot1,slot1,slot1", "no shape is left for the wagon num1"}};
    openSection(7);
    for (const auto& [list, words] : cases) {
        // Starts empty for each case, so an order that raises no error fails the search below.
        std::string message;
        try {
            run(std::string("insert_game,id=faulty,script=train_match,list={") + list + "}", "tail");
        } catch (const ProgramError& error) {
            message = error.what();
        }
        EXPECT_NE(message.find(words), std::string::npos) << message;
    }
}

}  // namespace
}  // namespace ruxi::devtools
