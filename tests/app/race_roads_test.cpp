#include "app/race_fixture.h"
#include "engine/display/touches.h"
#include "engine/time/clock.h"
#include "levels/games/matching/match_card.h"
#include "lib/media/sound_list.h"
#include "lib/system/screen.h"

namespace ruxi::car {

namespace {

struct Outing {
    const char* name;
    int width, height;  // of the window
    OpenedCar (*car)();
};

// A child that holds the right pedal, and plays whatever game stops it. All it needs must be on the screen.
struct RaceRoadsTest : RaceTest, testing::WithParamInterface<Outing> {
    RaceRoadsTest() : RaceTest(GetParam().width, GetParam().height) {}

    static bool hasCar() { return game().carControllable(); }
    static Vec2 placeOf(const std::string& name) { return object(name)->worldPlace(); }
    // Of the panel of a game.
    static Ref<DisplayObject> control(const std::string& name) {
        const std::string panels = "panels";
        game().levelContext().host->ui.miniGameGroup->name = panels;
        const Ref<DisplayObject> found = findShown(panels + "/" + name);
        return found && found->worldPlace().y < screen().B ? found : nullptr;
    }

    void press(Vec2 place) {
        EXPECT_TRUE(screen().bounds().contains(place)) << place.x << ", " << place.y;
        touches().press(1, place, engineTime());
    }
    void slideTo(Vec2 to, int ticks = 20) {
        const Vec2 from = touches().placeOf(1);
        for (int tick = 1; tick <= ticks; ++tick) {
            touches().move(1, from + (to - from) * (1.0 * tick / ticks), engineTime());
            engine.tick();
        }
    }
    void holdUntil(const std::function<bool()>& condition, double limit) {
        advanceUntil(condition, limit);
        touches().release(1, touches().placeOf(1), engineTime());
        engine.tick();
    }
    void carry(Vec2 from, Vec2 to) {
        EXPECT_TRUE(screen().bounds().contains(to)) << to.x << ", " << to.y;
        press(from);
        slideTo({from.x, std::min(to.y, from.y - 300)});
        slideTo(to);
        holdUntil(hasCar, 0);
        engine.advance(1300);
    }
    void push(const std::string& button, double time, const std::function<bool()>& condition = hasCar) {
        if (!control(button)) return;
        press(control(button)->worldPlace());
        holdUntil(condition, time);
    }

    void steer() {
        const Vec2 hub = control("wheel")->worldPlace();
        press(hub - Vec2{0, 250});
        slideTo(hub + Vec2{216, -125});
        holdUntil(hasCar, 20000);
    }
    void crank() {
        const Vec2 hub = control("base")->worldPlace(), arm = control("knob")->worldPlace() - hub;
        press(hub + arm);
        for (int tick = 1; tick < 1200 && !hasCar(); ++tick) {
            const double angle = std::atan2(arm.y, arm.x) + radians(6.0 * tick);
            slideTo(hub + Vec2{std::cos(angle), std::sin(angle)} * distance({}, arm), 1);
        }
        holdUntil(hasCar, 0);
    }
    void moveParcel() {
        push("button_right", 6000);
        if (game().levelContext().variables["open"].toText() == "true") push("button_grab", 100);
        engine.advance(1500);
        push("button_grab", 100);
        push("button_left", 6000, [] { return findShown("magnet_full") != nullptr; });
    }
    void fillTrain() {
        for (const char* wagon : {"slot1", "slot2", "slot3"})
            for (const Ref<DisplayObject>& card : object(wagon)->parent()->children()) {
                if (!card.as<levels::MatchCard>() || distance(card->worldPlace(), placeOf(wagon)) > 5)
                    continue;
                if (const Ref<DisplayObject> cell = findShown("picker/shape" + card->name.substr(5)))
                    carry(cell->worldPlace(), placeOf(wagon));
            }
    }
    void loadLorry() {
        for (const char* name : {"pumpkin", "cheese", "present", "apples"}) {
            const Ref<DisplayObject> load = findTouchable(name), bed = object("bed");
            if (load && !bed->contentBounds().meets(load->contentBounds()))
                carry(load->worldPlace(), bed->worldPlace() - Vec2{0, 250});
        }
    }
    void paintKite() {
        for (const char* part : {"top-left", "top-right", "bottom-left", "bottom-right", "bow"}) tap(part);
        tap("next");
        tap("confirm");
    }
    static Ref<DisplayObject> object(const std::string& name) {
        return game().levelContext().host->levelLoader->loaders().at(1)->getSpriteByUniqueName(name);
    }

    void playGame() {
        if (control("wheel"))
            steer();
        else if (control("knob"))
            crank();
        else if (control("button_grab"))
            moveParcel();
        else if (findShown("picker"))
            fillTrain();
        else if (findShown("pumpkin"))
            loadLorry();
        else if (findTouchable("top-left"))
            paintKite();
    }
    void driveOn() {
        press(findTouchable("right")->worldPlace());
        holdUntil([] { return !hasCar(); }, 20000);
    }
    void playToTheFinish() {
        for (int turn = 0; turn < 12 && !game().gameFinished; ++turn) {
            hasCar() ? driveOn() : playGame();
            engine.advance(4000);
        }
        EXPECT_TRUE(findTouchable("refresh")) << "the car is at " << chassis().x << ", " << chassis().y;
    }
};

TEST_P(RaceRoadsTest, everySectionIsDrivenAndPlayedToTheFinish) {
    for (int section = 1; section <= sectionCount; ++section) {
        SCOPED_TRACE("section " + std::to_string(section));
        drive(GetParam().car(), std::to_string(section));
        playToTheFinish();
    }
}

TEST_P(RaceRoadsTest, theCraneCarriesTheFarthestParcelOverTheOthers) {
    drive(GetParam().car(), "9");
    driveOn();
    engine.advance(4000);
    push("button_left", 9000);
    push("button_grab", 100);
    engine.advance(1000);
    push("button_right", 9000);
    EXPECT_NEAR(object("magnet")->x, object("lorry")->x, 20);
}

TEST_P(RaceRoadsTest, aPauseTakesTheFingerOffAGameWhichThenGoesOn) {
    const struct {
        const char *section, *held;
        Vec2 grip, way;     // of the finger, from the middle of what it holds
        const char* moved;  // comes to rest without a finger
    } cases[] = {{"7", "picker", {}, {0, -500}, "tail"},
                 {"8", "wheel", {0, -250}, {216, 125}, "ferry"},
                 {"9", "button_left", {}, {}, "magnet"},
                 {"10", "cheese", {}, {0, -500}, "cheese"},
                 {"11", "knob", {}, {100, 100}, "cabin"}};
    for (const auto& [section, held, grip, way, moved] : cases) {
        SCOPED_TRACE(held);
        drive(GetParam().car(), section);
        driveOn();
        engine.advance(4000);
        const double height = placeOf(moved).y;
        press(findTouchable(held)->worldPlace() + grip);
        slideTo(touches().placeOf(1) + way);
        play({"press \"drop\" finger 2", "release finger 2", "wait 600ms", "press \"pauseButton\" finger 2",
              "release finger 2"});
        holdUntil(hasCar, 1000);
        tap("play_pause/play");

        engine.advance(500);
        const Vec2 place = placeOf(moved);
        engine.advance(1000);
        EXPECT_NEAR(placeOf(moved).x, place.x, 30);
        EXPECT_NEAR(placeOf(moved).y, height, 200);
        EXPECT_FALSE(findShown("piece") || SoundLoader.isPlaying("car_mini_boatmove"));
        playToTheFinish();
    }
}

INSTANTIATE_TEST_SUITE_P(, RaceRoadsTest,
                         testing::Values(Outing{"upright", 768, 1024, whollyPaintedCar},
                                         Outing{"wide", 1366, 700, dotCar},
                                         Outing{"tall", 540, 1200, lowCar}),
                         [](const auto& outing) { return outing.param.name; });

}  // namespace

}  // namespace ruxi::car
